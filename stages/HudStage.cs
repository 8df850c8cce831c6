using System.Collections;

namespace Lorvex.Stages;

/// <summary>The readouts of a battle: several hundred rectangles, sixty texts, turned and scaled parts.</summary>
public sealed class HudStage : Stage
{
    public override string Shows => "300 rectangles, 60 lines of text, turned and scaled parts, as a battle shows them";

    BattleReadouts readouts = null!;

    public override void Build()
    {
        new Node("eye") { Position = new Vector3(0, 1.6f, -5) }.Add<Camera>();
        new Node("sun").Add<Light>().Kind = LightKind.Sun;
        readouts = new Node("readouts").Add<BattleReadouts>();
    }

    public override IEnumerator Play()
    {
        yield return Wait.Seconds(2);
        yield return Picture("hud");

        // as in play: every frame is drawn
        Pictures.DrawOnlyAsked = false;
        yield return Wait.Frames(60);
        Result = $"{readouts.Best * 1000:0.00} ms, {readouts.Garbage} bytes a frame";
        Check(readouts.Garbage == 0, $"{readouts.Garbage} bytes of garbage a frame");
    }
}
