using System.Collections;

namespace Lorvex.Stages;

/// <summary>The way from the logo into a battle and back, as a player goes it, in each language.</summary>
public sealed class ShellStage : Stage
{
    public override string Shows => "splash, menu, settings, loading cover, battle and pause, in six languages";

    public override void Build()
    {
        foreach (var (_, begin) in LXStartUp.Table.Before) begin();
        foreach (var (_, begin) in LXStartUp.Table.After) begin();
        Scenes.Load(LXScenes.BootScene);
    }

    public override IEnumerator Play()
    {
        yield return Wait.Seconds(2.2);
        yield return Picture("splash");
        yield return Wait.Until(static () => LXGameState.Current == LXGameState.State.Menu && !LXIntro.Active && !LXLoader.Busy);

        for (var i = 0; i < LXLang.Codes.Length; i++)
        {
            LXLang.Lang = i;
            var code = LXLang.Codes[i];
            yield return Wait.Frames(2);
            yield return Picture($"{code}-menu");
            foreach (var tab in LXSettings.Tabs)
            {
                LXSettings.Show(tab);
                yield return Wait.Frames(2);
                yield return Picture($"{code}-settings-{tab.ToLowerInvariant()}");
            }
            LXSettings.Hide();
        }
        LXLang.Lang = 0;

        LXMatch.Map = LXScenes.BattleScene;
        LXGameState.StartBattle();
        yield return Wait.Until(static () => LXLoader.Cover >= 1);
        yield return Wait.Frames(5);
        yield return Picture("loading");
        yield return Wait.Until(static () => !LXLoader.Busy);
        yield return Picture("battle");
        Inject.Tap(Key.Escape);
        yield return Wait.Frames(2);
        Check(LXGameState.Current == LXGameState.State.Paused && Time.Scale == 0, "Escape doesn't pause the battle");
        for (var i = 0; i < LXLang.Codes.Length; i++)
        {
            LXLang.Lang = i;
            yield return Wait.Frames(2);
            yield return Picture($"{LXLang.Codes[i]}-pause");
        }
    }
}
