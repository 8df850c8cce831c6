using System.Collections;

namespace Lorvex.Stages;

/// <summary>From the menu into a fight, as a player would go there: by mouse and keys.</summary>
public sealed class PlayStage : Stage
{
    public override string Shows => "menu, \"Offline\", and a soldier who walks, looks, aims and shoots";

    public override string Size => "960x540";

    public override void Build()
    {
        foreach (var (_, begin) in LXStartUp.Table.Before) begin();
        foreach (var (_, begin) in LXStartUp.Table.After) begin();
        Scenes.Load(LXScenes.BootScene);
    }

    static bool InMenu => LXGameState.Current == LXGameState.State.Menu && !LXIntro.Active && !LXLoader.Busy;

    static LXBrain? Me => LXBattle.Instance is { } battle && battle ? battle.Possessed : null;

    int film;

    /// <summary>Lets time pass, and with -lxfilm n saves every n-th frame.</summary>
    IEnumerator Pass(float seconds)
    {
        var every = Switches.Number("-lxfilm", 0);
        for (var until = Time.Now + seconds; Time.Now < until;)
        {
            yield return null;
            if (every > 0 && film++ % every == 0) yield return Picture($"film-{film / every:0000}");
        }
    }

    IEnumerator Hold(Key key, float seconds)
    {
        Inject.Hold(key, true);
        yield return Pass(seconds);
        Inject.Hold(key, false);
        yield return null;
    }

    public override IEnumerator Play()
    {
        yield return Wait.Until(static () => InMenu);
        Quality.Samples = 1;
        // the row "Offline"
        Inject.Click(new Vector2(344, 707) * (Window.Height / 1080f));
        yield return Wait.Until(static () => LXLoader.Busy);
        yield return Wait.Until(static () => !LXLoader.Busy && Me);
        yield return Pass(1);
        yield return Picture("1-first-look");

        var from = Me!.Here;
        yield return Hold(Key.W, 2);
        Check(Vector3.Distance(Me.Here.Flat, from.Flat) > 1.5f, $"he walked only {Vector3.Distance(Me.Here.Flat, from.Flat):0.0} m in two seconds");
        yield return Picture("2-walked");
        Inject.Look(new Vector2(300, 0));
        yield return Pass(0.3f);
        yield return Picture("3-looked");
        Inject.Hold(Key.Mouse1, true);
        yield return Pass(1);
        yield return Picture("4-aims");
        yield return Hold(Key.Mouse0, 0.6f);
        yield return Picture("5-shoots");
        Inject.Hold(Key.Mouse1, false);
        yield return Pass(0.5f);
    }
}
