namespace Lorvex;

/// <summary>The one way in which the game changes the mouse pointer.</summary>
public static class LXCursor
{
    public static bool Locked
    {
        get => Cursor.Locked;
        set => Cursor.Locked = value;
    }

    public static bool Visible
    {
        get => Cursor.Visible;
        set => Cursor.Visible = value;
    }

    /// <summary>Into the battle: held and hidden; or back to the screens.</summary>
    public static void Hold(bool hold) => (Locked, Visible) = (hold, !hold);
}

/// <summary>
/// Decides on a desktop whom the mouse belongs to: the soldier's eyes, or a screen that is open over the battle. Left Alt
/// frees it for as long as it is held.
/// </summary>
[Order(9000)]
public sealed class LXPc : Component
{
    bool freed;

    /// <summary>A soldier is played, but the mouse doesn't turn him now.</summary>
    public static bool Free { get; private set; }

    /// <summary>Screens over the battle that want the pointer: each adds its own question here when the program starts.</summary>
    public static readonly List<Func<bool>> Menus = [];

    public static bool MenuOpen()
    {
        foreach (var open in Menus)
            if (open())
                return true;
        return false;
    }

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
        var possessed = LXBattle.Instance is { Mode: LXBattle.ViewMode.Possessed };
        var wanted = MenuOpen() || (possessed && Input.Held(Key.LeftAlt));
        Free = wanted && possessed;
        if (wanted)
        {
            if (Device.Mobile && !LXCursor.Locked) return;
            LXCursor.Hold(false);
            freed = true;
        }
        else if (freed)
        {
            // only what we freed ourselves is held again, and a paused game needs the pointer
            freed = false;
            if (possessed && !LXGameState.Blocking) LXCursor.Hold(true);
        }
    }

    /// <summary>x steer, y throttle, for vehicles and free cameras; also for keyboards with Z and Q on top.</summary>
    public static Vector2 DriveKeys()
    {
        if (Device.Mobile || Engine.Headless) return Vector2.Zero;
        int Held(Key one, Key other, Key arrow) => LXTouch.GetKey(one) || LXTouch.GetKey(other) || LXTouch.GetKey(arrow) ? 1 : 0;
        return new Vector2(
            Held(Key.D, Key.D, Key.Right) - Held(Key.A, Key.Q, Key.Left),
            Held(Key.W, Key.Z, Key.Up) - Held(Key.S, Key.S, Key.Down));
    }
}
