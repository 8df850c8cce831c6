namespace Lorvex;

/// <summary>
/// Everything that a player does by a key. A row says what it is called, its logical key, the one on the keyboard or mouse that
/// stands for it at first, its button on a phone's glass, and what the host is asked for. Code asks <c>LXActions.Reload.Pressed</c>.
/// </summary>
public static class LXActions
{
    const LXTouchControls.Kind Hold = LXTouchControls.Kind.Hold, Latch = LXTouchControls.Kind.Latch;

    static readonly List<LXKeys.Action> rows = [];

    static LXKeys.Action Row(string name, Key code, Key usual = Key.None, string glass = "",
        LXTouchControls.Kind touch = LXTouchControls.Kind.Tap, LXWish host = default, Key also = Key.None, string icon = "",
        bool drone = false, bool bound = true)
    {
        var row = new LXKeys.Action(name, code, usual == Key.None ? code : usual)
        {
            Glass = glass, Touch = touch, Host = host, Also = also, Icon = icon, Drone = drone, Bound = bound,
        };
        rows.Add(row);
        return row;
    }

    /// <summary>On foot, in the order of the settings screen.</summary>
    public static readonly LXKeys.Action
        Forward = Row("Move forward", Key.W),
        Back = Row("Move back", Key.S),
        Left = Row("Move left", Key.A),
        Right = Row("Move right", Key.D),
        Sprint = Row("Sprint", Key.LeftShift, glass: "COURIR", touch: Latch, host: LXWish.Run),
        Crouch = Row("Crouch", Key.LeftControl, glass: "ACCR.", touch: Hold, host: LXWish.Crouch),
        Jump = Row("Jump", Key.Space, glass: "SAUT", touch: Hold, host: LXWish.Jump),
        Reload = Row("Reload", Key.R, glass: "RECH.", host: LXWish.Reload),
        Use = Row("Use / pick up", Key.E, glass: "UTILISER", host: LXWish.PickUp),
        Grenade = Row("Throw a grenade", Key.G, glass: "GRENADE", host: LXWish.Throw),
        LeanLeft = Row("Lean left", Key.F13, Key.Mouse3, glass: "LEAN L", touch: Hold, host: LXWish.LeanLeft),
        LeanRight = Row("Lean right", Key.F14, Key.Mouse4, glass: "LEAN R", touch: Hold, host: LXWish.LeanRight),
        Bandage = Row("Bandage", Key.Digit4, glass: "PANSEMENT 4", also: Key.I),
        Rest = Row("Rest the weapon", Key.C),
        Primary = Row("Primary weapon", Key.Digit1, glass: "1"),
        Sidearm = Row("Sidearm", Key.Digit2, glass: "2"),
        Launcher = Row("Launcher", Key.Digit3, glass: "3"),
        FireMode = Row("Fire mode", Key.B, glass: "TIR B"),
        Ready = Row("Weapon ready", Key.Y, glass: "PRÊT"),
        Raise = Row("Raise the weapon", Key.Z, glass: "LEVER"),
        Map = Row("Map", Key.M, glass: "CARTE"),
        LaunchDrone = Row("Launch a drone", Key.X, glass: "DRONE X", icon: "drone"),
        Tablet = Row("Tablet (fly the drone)", Key.Semicolon, glass: "CONNECT"),
        Shovel = Row("Shovel", Key.Period, glass: "PELLE", icon: "shovel"),
        Emotes = Row("Emotes", Key.Comma, glass: "EMOTE"),
        Light = Row("Weapon light", Key.Quote, glass: "LAMPE"),
        Phone = Row("Phone", Key.F8, glass: "TEL", icon: "phone"),
        Bag = Row("Bag", Key.O, glass: "SAC", icon: "backpack"),
        Surrender = Row("Surrender", Key.H, glass: "RENDRE", host: LXWish.Surrender),
        HelmetCam = Row("Helmet cam REC", Key.F10, glass: "REC"),
        NightVision = Row("Night vision", Key.F11, glass: "VN"),
        Jammer = Row("Drone jammer", Key.J),
        DroneCrate = Row("Drone crate", Key.U),
        Loadout = Row("Loadout", Key.L),
        Voice = Row("Voice chat (mic)", Key.F9),
        HoldBreath = Row("Hold breath (aiming)", Key.F7, Key.V, glass: "SOUFFLE", touch: Hold);

    /// <summary>While he flies a drone.</summary>
    public static readonly LXKeys.Action
        Climb = Row("Drone: climb", Key.Space, glass: "MONTÉE", touch: Hold, drone: true),
        Descend = Row("Drone: descend", Key.LeftControl, glass: "DESCENTE", touch: Hold, drone: true),
        Boost = Row("Drone: boost", Key.LeftShift, glass: "TURBO", touch: Hold, drone: true),
        Drop = Row("Drone: drop / leave", Key.X, glass: "LÂCHER X", drone: true),
        PutAway = Row("Drone: put the tablet away", Key.Semicolon, glass: "CONNECT", drone: true),
        RecordFlight = Row("Drone: record", Key.F10, drone: true),
        CameraUp = Row("DJI: camera up", Key.Keypad8, Key.PageUp, drone: true),
        CameraDown = Row("DJI: camera down", Key.Keypad2, Key.PageDown, drone: true),
        CameraZoom = Row("DJI: zoom", Key.Keypad5, Key.Z, drone: true),
        Thermal = Row("DJI: thermal", Key.Keypad0, Key.T, drone: true);

    /// <summary>These are on the same keys for everybody.</summary>
    public static readonly LXKeys.Action
        Fire = Row("Fire", Key.Mouse0, glass: "FEU", touch: Hold, host: LXWish.Fire, bound: false),
        Aim = Row("Aim", Key.Mouse1, glass: "VISER", touch: Hold, host: LXWish.Aim, bound: false),
        OverShoulder = Row("View over the shoulder", Key.F5, bound: false),
        GiveUp = Row("GIVE UP", Key.Backspace, bound: false),
        Pause = Row("PAUSE", Key.Escape, glass: "II", bound: false),
        CloseMap = Row("Close the map", Key.M, glass: "FERMER", bound: false),
        Detonate = Row("Drone: detonate", Key.Mouse0, glass: "EXPLOSER", touch: Hold, bound: false);

    /// <summary>Above a battle, with a free camera.</summary>
    public static readonly LXKeys.Action
        TakeSoldier = Row("Take control", Key.F, glass: "PRENDRE F", bound: false),
        Follow = Row("Follow", Key.C, glass: "SUIVRE C", bound: false),
        Rise = Row("Rise", Key.E, glass: "MONTER E", touch: Hold, bound: false),
        Sink = Row("Sink", Key.Q, glass: "DESC. Q", touch: Hold, bound: false),
        Fast = Row("Fast", Key.LeftShift, glass: "RAPIDE", touch: Hold, bound: false);

    /// <summary>In a vehicle. Those without a key are read as <see cref="LXTouch.Drive"/> and <see cref="LXTouch.Turret"/>.</summary>
    public static readonly LXKeys.Action
        SteerLeft = Row("Steer left", Key.None, glass: "VEH L", touch: Hold, bound: false),
        SteerRight = Row("Steer right", Key.None, glass: "VEH R", touch: Hold, bound: false),
        Throttle = Row("Throttle", Key.None, glass: "GAZ", touch: Hold, bound: false),
        Brake = Row("Brake", Key.None, glass: "FREIN", touch: Hold, bound: false),
        Lift = Row("Climb", Key.Space, glass: "HELI H", touch: Hold, bound: false),
        Lower = Row("Descend", Key.LeftControl, glass: "HELI B", touch: Hold, bound: false);

    /// <summary>Those that the player can put on other keys.</summary>
    internal static readonly LXKeys.Action[] Bound = [.. rows.Where(static row => row.Bound)];

    static readonly LXKeys.Action[] forHost = [.. rows.Where(static row => row.Host != default)];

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
