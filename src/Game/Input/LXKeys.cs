namespace Lorvex;

/// <summary>
/// The player's own keys. The game asks for a logical key, such as R for Reload; <see cref="Phys"/> says which one on
/// the keyboard or mouse stands for it. Drones have bindings of their own while one is flown.
/// </summary>
public static class LXKeys
{
    public sealed record Action(string Name, Key Code, Key Default, bool Drone = false);

    public const Key Forward = Key.W, Back = Key.S, Left = Key.A, Right = Key.D;

    /// <summary>In the order of the settings screen.</summary>
    public static readonly Action[] All =
    [
        new("Move forward", Key.W, Key.W),
        new("Move back", Key.S, Key.S),
        new("Move left", Key.A, Key.A),
        new("Move right", Key.D, Key.D),
        new("Sprint", Key.LeftShift, Key.LeftShift),
        new("Crouch", Key.LeftControl, Key.LeftControl),
        new("Jump", Key.Space, Key.Space),
        new("Reload", Key.R, Key.R),
        new("Use / pick up", Key.E, Key.E),
        new("Throw a grenade", Key.G, Key.G),
        new("Lean left", Key.F13, Key.Mouse3),
        new("Lean right", Key.F14, Key.Mouse4),
        new("Bandage", Key.Digit4, Key.Digit4),
        new("Rest the weapon", Key.C, Key.C),
        new("Primary weapon", Key.Digit1, Key.Digit1),
        new("Sidearm", Key.Digit2, Key.Digit2),
        new("Launcher", Key.Digit3, Key.Digit3),
        new("Fire mode", Key.B, Key.B),
        new("Weapon ready", Key.Y, Key.Y),
        new("Raise the weapon", Key.Z, Key.Z),
        new("Map", Key.M, Key.M),
        new("Launch a drone", Key.X, Key.X),
        new("Tablet (fly the drone)", Key.Semicolon, Key.Semicolon),
        new("Shovel", Key.Period, Key.Period),
        new("Emotes", Key.Comma, Key.Comma),
        new("Weapon light", Key.Quote, Key.Quote),
        new("Phone", Key.F8, Key.F8),
        new("Bag", Key.O, Key.O),
        new("Surrender", Key.H, Key.H),
        new("Helmet cam REC", Key.F10, Key.F10),
        new("Night vision", Key.F11, Key.F11),
        new("Drone jammer", Key.J, Key.J),
        new("Drone crate", Key.U, Key.U),
        new("Loadout", Key.L, Key.L),
        new("Voice chat (mic)", Key.F9, Key.F9),
        new("Hold breath (aiming)", Key.F7, Key.V),
        new("Drone: climb", Key.Space, Key.Space, Drone: true),
        new("Drone: descend", Key.LeftControl, Key.LeftControl, Drone: true),
        new("Drone: boost", Key.LeftShift, Key.LeftShift, Drone: true),
        new("Drone: drop / leave", Key.X, Key.X, Drone: true),
        new("Drone: put the tablet away", Key.Semicolon, Key.Semicolon, Drone: true),
        new("Drone: record", Key.F10, Key.F10, Drone: true),
        new("DJI: camera up", Key.Keypad8, Key.PageUp, Drone: true),
        new("DJI: camera down", Key.Keypad2, Key.PageDown, Drone: true),
        new("DJI: zoom", Key.Keypad5, Key.Z, Drone: true),
        new("DJI: thermal", Key.Keypad0, Key.T, Drone: true),
    ];

    static Dictionary<Key, Key>? map;
    static Dictionary<Key, Key> droneMap = [];

    /// <summary>The player flies a drone.</summary>
    public static bool DroneContext => LXPlaying.Now is { DroneKeys: true };

    /// <summary>The key on the keyboard or mouse that stands for a logical one.</summary>
    public static Key Phys(Key code)
    {
        if (Device.Mobile) return code;
        var soldier = map ?? Load();
        return DroneContext && droneMap.TryGetValue(code, out var key) || soldier.TryGetValue(code, out key) ? key : code;
    }

    public static Key Shown(Action action) => MapOf(action)[action.Code];

    public static string Label(Key key) => key switch
    {
        Key.None => "-",
        Key.LeftShift => "L-Shift",
        Key.LeftControl => "L-Ctrl",
        _ => Keys.Name(key),
    };

    /// <summary>
    /// A key that another action of the same kind holds is swapped with it. Gives that one, so that the player can be told.
    /// </summary>
    public static Action? Bind(Action action, Key key)
    {
        var (bound, old) = (MapOf(action), Shown(action));
        var owner = Array.Find(All, other => other != action && other.Drone == action.Drone && bound[other.Code] == key);
        if (owner != null) Store(owner, old);
        Store(action, key);
        Prefs.Save();
        return owner;

        void Store(Action changed, Key to)
        {
            bound[changed.Code] = to;
            Prefs.SetInt(Pref(changed), (int)to);
        }
    }

    public static void ResetAll()
    {
        foreach (var action in All) Prefs.Delete(Pref(action));
        Prefs.Save();
        map = null;
    }

    /// <summary>For catching a new binding: what was pressed in this frame, but for the two main mouse buttons and joysticks.</summary>
    public static bool Pressed(out Key key)
    {
        for (key = Key.None + 1; key <= Key.Mouse6; key++)
            if (key is not (Key.Mouse0 or Key.Mouse1) && Platform.Input.Pressed(key))
                return true;
        key = Key.None;
        return false;
    }

    // ---- walking by other keys than W, A, S, D ----

    public static bool MoveCustom => !Device.Mobile && (Custom(Forward) || Custom(Back) || Custom(Left) || Custom(Right));

    public static float MoveAxis(bool vertical) => vertical ? Held(Forward) - Held(Back) : Held(Right) - Held(Left);

    static bool Custom(Key code) => (map ?? Load())[code] != code;
    static int Held(Key code) => Platform.Input.Held(Phys(code)) ? 1 : 0;

    // ---- the store ----

    /// <summary>Every preference that holds a binding: the profile takes them along.</summary>
    public static IEnumerable<string> SaveKeys() => All.Select(Pref);

    static string Pref(Action action) => (action.Drone ? "lx.bindd." : "lx.bind.") + (int)action.Code;

    static Dictionary<Key, Key> MapOf(Action action)
    {
        var soldier = map ?? Load();
        return action.Drone ? droneMap : soldier;
    }

    static Dictionary<Key, Key> Load()
    {
        Dictionary<Key, Key> Read(bool drone) => All.Where(action => action.Drone == drone)
            .ToDictionary(action => action.Code, action => Prefs.GetInt(Pref(action), -1) is >= 0 and <= (int)Key.Joystick19 and var key
                ? (Key)key : action.Default);
        droneMap = Read(drone: true);
        return map = Read(drone: false);
    }
}
