using System.Collections;

namespace Lorvex.Backstage;

/// <summary>What a player's hands do to screens: whatever they press, the game sees it as it sees him.</summary>
public abstract partial class Stage
{
    // Real seconds after which nobody waits for a button any more, and after which he clicks again: a slow frame may swallow a click.
    const double ButtonComes = 30;
    const double ClickWorks = 2;

    /// <summary>The menu is there and can be used.</summary>
    protected static bool InMenu => Scenes.Current.Name == LXScenes.MenuScene && !LXIntro.Active && !LXLoader.Busy;

    protected static IEnumerator Tap(Key key)
    {
        Inject.Hold(key, true);
        yield return Wait.Frames(2);
        Inject.Hold(key, false);
        yield return Wait.Frames(2);
    }

    protected virtual IEnumerator Hold(Key key, float seconds)
    {
        Inject.Hold(key, true);
        yield return Wait.Seconds(seconds);
        Inject.Hold(key, false);
    }

    /// <summary>A place on a screen of 1920 x 1080, from the top left, as hands find it: in pixels from the bottom left.</summary>
    protected static Vector2 OnScreen(float x, float y) => new Vector2(x, 1080 - y) * (Window.Height / 1080f);

    /// <summary>There; again, if something is to come of it, until it has.</summary>
    protected static IEnumerator Click(float x, float y, Func<bool>? until = null) => Click(OnScreen(x, y), until);

    static IEnumerator Click(Vector2 at, Func<bool>? until)
    {
        do
        {
            Inject.Click(at);
            yield return Wait.Frames(4);
            for (var patience = Time.Real + ClickWorks; until?.Invoke() == false && Time.Real < patience;) yield return null;
        }
        while (until?.Invoke() == false);
        if (until != null) yield return Wait.Real(0.4);
    }

    /// <summary>The button with this text, as soon as there is one; again, if something is to come of it, until it has.</summary>
    protected IEnumerator Press(string label, Func<bool>? until = null)
    {
        do
        {
            for (var patience = Time.Real + ButtonComes; LXTap.Find(label).Count == 0 && until?.Invoke() != true;)
            {
                yield return null;
                if (Time.Real < patience) continue;
                Check(false, $"there is no button \"{label}\"");
                yield break;
            }
            if (LXTap.Find(label) is not [var room, ..]) break;
            Inject.Click(room.Center with { Y = Window.Height - room.Center.Y });
            yield return Wait.Frames(4);
            for (var patience = Time.Real + ClickWorks; until?.Invoke() == false && Time.Real < patience;) yield return null;
        }
        while (until?.Invoke() == false);
        if (until != null) yield return Wait.Real(0.2);
    }
}
