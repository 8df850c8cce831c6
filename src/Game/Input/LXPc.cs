namespace Lorvex;

/// <summary>The one way in which the game changes the mouse pointer.</summary>
public static class LXCursor
{
    static bool locked, visible = true;

    public static bool Locked
    {
        get => locked;
        set
        {
            locked = value;
            Apply();
        }
    }

    /// <summary>Into the battle: held and hidden; or back to the screens.</summary>
    public static void Hold(bool hold)
    {
        locked = hold;
        visible = !hold;
        Apply();
    }

    internal static void Apply()
    {
        // a mouse that plays a finger needs its place, and a gamepad has an arrow of its own
        Cursor.Locked = locked && !Device.TouchControls;
        Cursor.Visible = visible && !LXTouchControls.PadCursorShown;
    }
}

/// <summary>
/// Decides on a desktop whom the mouse belongs to: the soldier's eyes, or a screen that is open over the battle. Left Alt
/// frees it for as long as it is held.
/// </summary>
[Order(LXOrder.Mouse)]
public sealed class LXPc : Component
{
    bool freed;

    /// <summary>The mouse would turn what he plays, but not now.</summary>
    public static bool Free { get; private set; }

    /// <summary>A click is a screen's until it is let go, even if it has closed that screen: it pulls no trigger.</summary>
    public static bool Clicks { get; private set; }

    protected override void Wake()
    {
        if (FullScreen && !Switches.Has("-lxsize")) Window.FullScreen = true;
    }

    /// <summary>The player wants the whole screen.</summary>
    public static bool FullScreen
    {
        get => Prefs.GetInt("lx.fullscreen") != 0;
        set
        {
            Prefs.SetInt("lx.fullscreen", value ? 1 : 0);
            Prefs.Save();
            Window.FullScreen = value;
        }
    }

    protected override void Late()
    {
        var plays = LXPlaying.Now is { HoldsMouse: true };
        var wanted = LXScreens.Take(LXTakes.Mouse) || (plays && (Input.Held(Key.LeftAlt) || LXPlaying.Now!.LendsMouse));
        var before = Free;
        Free = wanted && plays;
        Clicks = Free || (Clicks && (before || LXTouch.mHeld[0] || Input.Held(Key.Mouse0)));
        if (wanted)
        {
            if (Device.Mobile && !LXCursor.Locked) return;
            LXCursor.Hold(false);
            freed = true;
        }
        else if (freed)
        {
            // only what we freed ourselves is held again
            freed = false;
            if (plays) LXCursor.Hold(true);
        }
    }
}
