using System.Collections;

namespace Lorvex.Stages;

/// <summary>A battle that this machine hosts for itself: the player appears, bots fill both sides, who dies comes back.</summary>
public sealed class OfflineStage : Stage
{
    public override string Shows => "an offline battle: the player's soldier, bots on both sides, death and the next life";

    public override string Size => "960x540";

    const int BotsPerSide = 4;

    public override void Build()
    {
        foreach (var (_, begin) in LXStartUp.Table.Before) begin();
        foreach (var (_, begin) in LXStartUp.Table.After) begin();
        LXNet.HostOffline("Marko", LXScenes.BattleScene, capture: false, 0, BotsPerSide, BotsPerSide);
    }

    public override IEnumerator Play()
    {
        Quality.Samples = 1;
        yield return Wait.Until(static () => LXNet.MySoldier is { Alive: true } && !LXLoader.Busy);
        var me = LXNet.MySoldier!;
        var battle = LXBattle.Instance!;
        yield return Wait.Seconds(1);
        Check(battle.Possessed == me, "the player doesn't control his soldier");
        Check(me.Team == 0 && me.Name == "Marko", $"he is {me.Name} of side {me.Team}");
        Check(Vector3.Distance(me.Here, LXScene.BaseUA) < 40, "he didn't appear at his base");
        yield return Picture("my-soldier");

        yield return Wait.Seconds(6);
        Check(LXBattle.Alive(0) == BotsPerSide + 1 && LXBattle.Alive(1) == BotsPerSide, $"sides of {LXBattle.Alive(0)} and {LXBattle.Alive(1)}");
        Check(LXBrain.All.All(soldier => LXNet.HostBrain(LXNet.HostIdOf(soldier)) == soldier), "a soldier has no number");
        yield return Picture("full-sides");

        LXNet.Kill(me);
        LXNet.Me!.SpawnChoice = LXNet.BaseChoice;
        yield return Wait.Seconds(LXNet.RespawnDelay + 1);
        Check(LXNet.MySoldier is { Alive: true } next && next != me && battle.Possessed == next, "he didn't come back");
        yield return Picture("next-life");
        LXNet.Leave();
        Check(!LXNet.Active, "the battle goes on without him");
    }
}
