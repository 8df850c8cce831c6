namespace Lorvex;

/// <summary>
/// The player's own keys. An action has a logical key, such as R for Reload; <see cref="Phys"/> says which one on
/// the keyboard or mouse stands for it. Drones have bindings of their own while one is flown.
/// </summary>
public static class LXKeys
{
    /// <summary>Something that a player does by a key. All of them stand in <see cref="LXActions"/>.</summary>
    public sealed class Action(string name, Key code, Key usual)
    {
        /// <summary>As the settings call it.</summary>
        public string Name => name;

        /// <summary>The logical key: a button on the glass presses it, and what the player chose is stored by its number.</summary>
        public Key Code => code;

        /// <summary>On the keyboard or mouse, until the player chooses another.</summary>
        public Key Default => usual;

        /// <summary>A second key that does the same, unless the player has put something else on it.</summary>
        public Key Also { get; init; }

        /// <summary>It counts while he flies a drone; others may have the same key then.</summary>
        public bool Drone { get; init; }

        /// <summary>The player can put it on another key.</summary>
        public bool Bound { get; init; }

        /// <summary>What its button on the glass says. The player's own place for that button is stored by it.</summary>
        public string Glass { get; init; } = "";

        public LXTouchControls.Kind Touch { get; init; }

        /// <summary>The picture on that button, in place of its text.</summary>
        public string Icon { get; init; } = "";

        /// <summary>What the host is asked for by it.</summary>
        public LXWish Host { get; init; }

        /// <summary>
        /// The host hears when it was pressed, and the soldier who obeys asks <see cref="LXBrain.Asks"/>: its place among such presses in
        /// a datagram. 2, 3 and 4 are free. -1: the host doesn't hear that.
        /// </summary>
        public int Timed { get; init; }

        /// <summary>He needs his hands for it: who looks at his map or into his bag hasn't any left.</summary>
        public bool Hands { get; init; }

        /// <summary>His hands are off or full; or his mouse is an arrow, and its buttons are for what lies under it.</summary>
        bool Elsewhere => LXScreens.Take(LXTakes.Keys) || (Hands && LXScreens.Take(LXTakes.Hands))
            || (code == Key.Mouse0 && LXPc.Clicks) || (code == Key.Mouse1 && LXPc.Free);

        /// <summary>What can't be put on another key doesn't move with what can.</summary>
        bool Fixed => !Bound && code is < Key.Mouse0 or > Key.Mouse6;

        bool HasSecond => Also != Key.None && !Taken(Also);

        public bool Held => !Elsewhere && (Fixed ? LXTouch.held.Contains(code) || Input.Held(usual)
            : LXTouch.GetKey(code) || (HasSecond && LXTouch.GetKey(Also)));

        public bool Pressed => !Elsewhere && (Fixed ? LXTouch.down.Contains(code) || Input.Pressed(usual)
            : LXTouch.GetKeyDown(code) || (HasSecond && LXTouch.GetKeyDown(Also)));
    }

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

    /// <summary>The player has put something on it.</summary>
    internal static bool Taken(Key key) => (map ?? Load()).ContainsValue(key);

    public static Key Shown(Action action) => action.Bound ? MapOf(action)[action.Code] : action.Default;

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
        var bound = MapOf(action);
        var old = Shown(action);
        var owner = Array.Find(LXActions.Bound, other => other != action && other.Drone == action.Drone && bound[other.Code] == key);
        if (owner != null) Store(owner, old);
        Store(action, key);
        Prefs.Save();
        FindMoves();
        return owner;

        void Store(Action changed, Key to)
        {
            bound[changed.Code] = to;
            Prefs.SetInt(Pref(changed), (int)to);
        }
    }

    public static void ResetAll()
    {
        foreach (var action in LXActions.Bound) Prefs.Delete(Pref(action));
        Prefs.Save();
        Load();
    }

    /// <summary>These do the same for everybody: nothing else can be put on them.</summary>
    static readonly Key[] reserved =
    [
        Key.LeftAlt, Key.Tab, Key.F1, LXActions.Outside.Default, LXActions.GameMaster.Default, LXActions.GiveUp.Default,
        LXActions.Radio.Default,
    ];

    public static bool Reserved(Key key) => reserved.Contains(key);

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

    static readonly Action[] moves = [LXActions.Forward, LXActions.Back, LXActions.Left, LXActions.Right];
    static readonly Key[] arrows = [Key.Up, Key.Down, Key.Left, Key.Right];

    /// <summary>The arrows walk too, until the player puts something on one of them or chooses other keys for walking.</summary>
    public static bool MoveCustom { get; private set; }

    static void FindMoves() => MoveCustom = !Device.Mobile && (moves.Any(static move => Shown(move) != move.Code)
        || arrows.Any(static arrow => Taken(arrow) || droneMap.ContainsValue(arrow)));

    public static float MoveAxis(bool vertical) => vertical ? Held(LXActions.Forward) - Held(LXActions.Back)
        : Held(LXActions.Right) - Held(LXActions.Left);

    static int Held(Action action) => Platform.Input.Held(Phys(action.Code)) ? 1 : 0;

    // ---- the store ----

    /// <summary>A restored profile has brought others.</summary>
    public static void Reload() => Load();

    /// <summary>Every preference that holds a binding: the profile takes them along.</summary>
    public static IEnumerable<string> SaveKeys() => LXActions.Bound.Select(Pref);

    static string Pref(Action action) => (action.Drone ? "lx.bindd." : "lx.bind.") + (int)action.Code;

    static Dictionary<Key, Key> MapOf(Action action)
    {
        var soldier = map ?? Load();
        return action.Drone ? droneMap : soldier;
    }

    static Dictionary<Key, Key> Load()
    {
        // an older choice may be a key that does the same for everybody by now
        Dictionary<Key, Key> Read(bool drone) => LXActions.Bound.Where(action => action.Drone == drone)
            .ToDictionary(action => action.Code, action => Prefs.GetInt(Pref(action), -1) is >= 0 and <= (int)Key.Joystick19 and var key
                && !Reserved((Key)key) ? (Key)key : action.Default);
        droneMap = Read(drone: true);
        map = Read(drone: false);
        FindMoves();
        return map;
    }
}
