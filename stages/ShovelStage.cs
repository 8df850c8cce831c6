using System.Collections;

namespace Lorvex.Stages;

/// <summary>The player takes out his shovel, digs beside the base and puts it away.</summary>
public sealed class ShovelStage : Stage
{
    public override string Shows => "the shovel on the soldiers' backs and in the player's hands, and the hole it leaves";

    public override string Size => "960x540";

    public override void Build()
    {
        BeginGame();
        LXNet.HostOffline("Marko", LXScenes.BattleScene, capture: false, 0, 1, 1);
    }

    public override IEnumerator Play()
    {
        Quality.Samples = 1;
        yield return Wait.Until(static () => LXNet.MySoldier is { Alive: true } && !LXLoader.Busy);
        var me = LXNet.MySoldier!;
        yield return Wait.Seconds(1);
        Inject.Tap(Key.Period);
        yield return Wait.Seconds(0.5f);
        Check(LXDig.Digger == me && !me.Body.Armed, "he has no shovel in his hands");
        yield return Picture("out");
        Inject.Tap(Key.Mouse0);
        for (var i = 0; i < 3; i++)
        {
            yield return Wait.Seconds(0.16f);
            yield return Picture($"stroke-{i}");
        }
        LXNet.Leave();
    }
}
