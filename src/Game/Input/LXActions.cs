namespace Lorvex;

/// <summary>
/// Everything that a player does by a key. A row says what it is called, its logical key, the one on the keyboard or mouse that
/// stands for it at first, its button on a phone's glass, and what the host hears of it. Code asks <c>LXActions.Reload.Pressed</c>.
/// </summary>
public static class LXActions
{
    const LXTouchControls.Kind Hold = LXTouchControls.Kind.Hold;
    const LXTouchControls.Kind Latch = LXTouchControls.Kind.Latch;

    static readonly List<LXKeys.Action> rows = [];

    static LXKeys.Action Act(string name, Key code, Key usual = Key.None, string glass = "",
        LXTouchControls.Kind touch = LXTouchControls.Kind.Tap, LXWish host = default, int timed = -1, Key also = Key.None,
        string icon = "", bool drone = false, bool bound = true, bool hands = false)
    {
        var row = new LXKeys.Action(name, code, usual == Key.None ? code : usual)
        {
            Glass = glass, Touch = touch, Host = host, Timed = timed, Also = also, Icon = icon, Drone = drone, Bound = bound, Hands = hands,
        };
        rows.Add(row);
        return row;
    }

    /// <summary>On foot, in the order of the settings screen.</summary>
    public static readonly LXKeys.Action
        Forward = Act("Move forward", Key.W),
        Back = Act("Move back", Key.S),
        Left = Act("Move left", Key.A),
        Right = Act("Move right", Key.D),
        Sprint = Act("Sprint", Key.LeftShift, glass: "COURIR", touch: Latch, host: LXWish.Run),
        Crouch = Act("Crouch", Key.LeftControl, glass: "ACCR.", touch: Hold, host: LXWish.Crouch),
        Jump = Act("Jump", Key.Space, glass: "SAUT", touch: Hold, host: LXWish.Jump),
        Reload = Act("Reload", Key.R, glass: "RECH.", host: LXWish.Reload, hands: true),
        Use = Act("Use / pick up", Key.E, glass: "UTILISER", host: LXWish.PickUp, timed: 0, hands: true),
        Grenade = Act("Throw a grenade", Key.G, glass: "GRENADE", host: LXWish.Throw, hands: true),
        LeanLeft = Act("Lean left", Key.F13, Key.Mouse3, glass: "LEAN L", touch: Hold, host: LXWish.LeanLeft),
        LeanRight = Act("Lean right", Key.F14, Key.Mouse4, glass: "LEAN R", touch: Hold, host: LXWish.LeanRight),
        Bandage = Act("Bandage", Key.Digit4, glass: "PANSEMENT 4", also: Key.I),
        Rest = Act("Rest the weapon", Key.C, timed: 5, hands: true),
        Primary = Act("Primary weapon", Key.Digit1, glass: "1", hands: true),
        Sidearm = Act("Sidearm", Key.Digit2, glass: "2", hands: true),
        Launcher = Act("Launcher", Key.Digit3, glass: "3", hands: true),
        FireMode = Act("Fire mode", Key.B, glass: "TIR B", hands: true),
        Ready = Act("Weapon ready", Key.Y, glass: "PRÊT", hands: true),
        Raise = Act("Raise the weapon", Key.Z, glass: "LEVER", hands: true),
        Map = Act("Map", Key.M, glass: "CARTE"),
        LaunchDrone = Act("Launch a drone", Key.X, glass: "DRONE X", icon: "drone", hands: true),
        Tablet = Act("Tablet (fly the drone)", Key.Semicolon, glass: "CONNECT", hands: true),
        Shovel = Act("Shovel", Key.Period, glass: "PELLE", icon: "shovel", hands: true),
        Emotes = Act("Emotes", Key.Comma, glass: "EMOTE"),
        Light = Act("Weapon light", Key.Quote, glass: "LAMPE", hands: true),
        Phone = Act("Phone", Key.F8, glass: "TEL", icon: "phone"),
        Bag = Act("Bag", Key.O, glass: "SAC", icon: "backpack"),
        Surrender = Act("Surrender", Key.H, glass: "RENDRE", host: LXWish.Surrender, hands: true),
        HelmetCam = Act("Helmet cam REC", Key.F10, glass: "REC"),
        NightVision = Act("Night vision", Key.F11, glass: "VN"),
        Jammer = Act("Drone jammer", Key.J, hands: true),
        DroneCrate = Act("Drone crate", Key.U),
        Loadout = Act("Loadout", Key.L),
        Voice = Act("Voice chat (mic)", Key.F9),
        HoldBreath = Act("Hold breath (aiming)", Key.F7, Key.V, glass: "SOUFFLE", touch: Hold);

    /// <summary>While he flies a drone.</summary>
    public static readonly LXKeys.Action
        Climb = Act("Drone: climb", Key.Space, glass: "MONTÉE", touch: Hold, drone: true),
        Descend = Act("Drone: descend", Key.LeftControl, glass: "DESCENTE", touch: Hold, drone: true),
        Boost = Act("Drone: boost", Key.LeftShift, glass: "TURBO", touch: Hold, drone: true),
        Drop = Act("Drone: drop / leave", Key.X, glass: "LÂCHER X", drone: true),
        PutAway = Act("Drone: put the tablet away", Key.Semicolon, glass: "CONNECT", drone: true),
        RecordFlight = Act("Drone: record", Key.F10, drone: true),
        CameraUp = Act("DJI: camera up", Key.Keypad8, Key.PageUp, drone: true),
        CameraDown = Act("DJI: camera down", Key.Keypad2, Key.PageDown, drone: true),
        CameraZoom = Act("DJI: zoom", Key.Keypad5, Key.Z, drone: true),
        Thermal = Act("DJI: thermal", Key.Keypad0, Key.T, drone: true);

    /// <summary>These are on the same keys for everybody.</summary>
    public static readonly LXKeys.Action
        Fire = Act("Fire", Key.Mouse0, glass: "FEU", touch: Hold, host: LXWish.Fire, timed: 6, bound: false),
        Aim = Act("Aim", Key.Mouse1, glass: "VISER", touch: Hold, host: LXWish.Aim, bound: false),
        Radio = Act("Squad radio", Key.F12, bound: false),
        GiveUp = Act("GIVE UP", Key.Backspace, bound: false),
        Pause = Act("PAUSE", Key.Escape, glass: "II", bound: false),
        CloseMap = Act("Close the map", Key.M, glass: "FERMER", bound: false),
        Detonate = Act("Drone: detonate", Key.Mouse0, glass: "EXPLOSER", touch: Hold, bound: false),
        LetFall = Act("DJI: drop a grenade", Key.Mouse0, bound: false);

    /// <summary>Above a battle, with a free camera.</summary>
    public static readonly LXKeys.Action
        TakeSoldier = Act("Take control", Key.F, glass: "PRENDRE F", bound: false),
        Follow = Act("Follow", Key.C, glass: "SUIVRE C", bound: false),
        GameMaster = Act("Game master", Key.F2, bound: false),
        Rise = Act("Rise", Key.E, glass: "MONTER E", touch: Hold, bound: false),
        Sink = Act("Sink", Key.Q, glass: "DESC. Q", touch: Hold, bound: false),
        Fast = Act("Fast", Key.LeftShift, glass: "RAPIDE", touch: Hold, bound: false);

    /// <summary>In a vehicle. Those without a key are read as <see cref="LXTouch.Drive"/> and <see cref="LXTouch.turret"/>.</summary>
    public static readonly LXKeys.Action
        SteerLeft = Act("Steer left", Key.None, glass: "VEH L", touch: Hold, bound: false),
        SteerRight = Act("Steer right", Key.None, glass: "VEH R", touch: Hold, bound: false),
        Throttle = Act("Throttle", Key.None, glass: "GAZ", touch: Hold, bound: false),
        Brake = Act("Brake", Key.None, glass: "FREIN", touch: Hold, bound: false),
        Lift = Act("Climb", Key.Space, glass: "HELI H", touch: Hold, bound: false),
        Lower = Act("Descend", Key.LeftControl, glass: "HELI B", touch: Hold, bound: false),
        Outside = Act("View from outside", Key.F5, bound: false),
        // a keyboard has a number for each
        NextSeat = Act("Change seat", Key.F15, timed: 1, bound: false);

    /// <summary>Those that the player can put on other keys.</summary>
    internal static readonly LXKeys.Action[] Bound = [.. rows.Where(static row => row.Bound)];

    static readonly LXKeys.Action[] forHost = [.. rows.Where(static row => row.Host != default)];

    /// <summary>Those of which the host hears when they were pressed.</summary>
    internal static readonly LXKeys.Action[] Timed = [.. rows.Where(static row => row.Timed >= 0)];

    /// <summary>What he wants now of all that the host must know: held, or pressed in this frame where it is asked for once.</summary>
    internal static LXWish Wishes
    {
        get
        {
            LXWish all = default;
            foreach (var row in forHost)
                if ((row.Host & LXWish.Once) != 0 ? row.Pressed : row.Held)
                    all |= row.Host;
            return all;
        }
    }
}
