using System.Collections;

namespace Lorvex.Stages;

/// <summary>The least scene: a few lit shapes.</summary>
public sealed class HelloStage : Stage
{
    public override string Shows => "a few lit shapes";

    public override void Build()
    {
        var eye = new Node("eye").Add<Camera>();
        eye.Node.Position = new Vector3(0, 1.6f, -5);
        var sun = new Node("sun").Add<Light>();
        sun.Kind = LightKind.Sun;
    }

    public override IEnumerator Play()
    {
        yield return Wait.Seconds(0.5);
        yield return Picture("shapes");
    }
}
