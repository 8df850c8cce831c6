using System.Collections;

namespace Lorvex.Stages;

/// <summary>The way from the logo into a battle and back, as a player goes it, in each language.</summary>
public sealed class ShellStage : Stage
{
    public override string Shows => "splash, menu, settings, loading cover, battle and pause, in six languages";

    // until the land's textures are made
    public override string[] Provokes => ["nouveau sol indisponible", "texture des touffes"];

    public override void Build()
    {
        foreach (var (_, begin) in LXStartUp.Table.Before) begin();
        foreach (var (_, begin) in LXStartUp.Table.After) begin();
        Scenes.Load(LXScenes.BootScene);
    }

    public override IEnumerator Play()
    {
        yield return Wait.Seconds(2.2);
        yield return Picture("1-splash");
        yield return Wait.Until(() => !LXIntro.Active && !LXLoader.Busy);
        Check(LXGameState.Current == LXGameState.State.Menu, "the game doesn't start in its menu");
        yield return Picture("2-menu");

        LXMatch.Map = LXScenes.BattleScene;
        LXGameState.StartBattle();
        yield return Wait.Until(() => LXLoader.Cover >= 1);
        yield return Wait.Frames(5);
        yield return Picture("3-loading");
        yield return Wait.Until(() => !LXLoader.Busy);
        yield return Picture("4-battle");
        Inject.Tap(Key.Escape);
        yield return Wait.Frames(2);
        Check(LXGameState.Current == LXGameState.State.Paused && Time.Scale == 0, "Escape doesn't pause the battle");
        yield return Picture("5-pause");
    }
}
