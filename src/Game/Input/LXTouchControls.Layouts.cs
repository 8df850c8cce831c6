namespace Lorvex;

/// <summary>
/// The buttons on the glass. Places and sizes are in layout units from the edges of the safe area: positive from the right
/// and from the bottom, negative from the left and from the top.
/// </summary>
public sealed partial class LXTouchControls
{
    public enum Mode { Hidden, Menu, Soldier, Spectate, Drone, Map, Phone, GM, Car, Heli, CarGun }

    /// <summary>Hold: as long as a finger stays. Tap: for one frame. Latch: on, and off with the next touch.</summary>
    public enum Kind { Hold, Tap, Latch }

    /// <summary>One of them. Its label is the text that it shows, and its name in the store.</summary>
    public sealed class Btn(string label, Key key, Kind kind, float x, float y, float r)
    {
        /// <summary>Smaller ones write smaller.</summary>
        const float Large = 0.45f;

        public string Label => label;
        public Key Key => key;
        public Kind Kind => kind;
        public bool Small => r < Large;

        /// <summary>In pixels from the top left, as the player placed it.</summary>
        public Rect Room { get; internal set; }

        internal bool Latched;
        internal int Finger = -1;

        /// <summary>How far the player moved it (shares of the screen), its size and how solid it is.</summary>
        internal Vector4 Hud = new(0, 0, 1, 1);

        (Mode, int) hudRead = (default, -1);

        internal Rect Usual => Place(x, y, r);

        internal void Lay()
        {
            if (hudRead != (Current, hudVer))
            {
                hudRead = (Current, hudVer);
                Hud = new(Prefs.GetFloat(HudKey(this) + ".x"), Prefs.GetFloat(HudKey(this) + ".y"), Prefs.GetFloat(HudKey(this) + ".s", 1),
                    Prefs.GetFloat(HudKey(this) + ".a", 1));
            }
            Room = Custom(Usual, Hud);
        }
    }

    static readonly Btn pause = new("II", Key.Escape, Kind.Tap, -0.6f, -0.6f, 0.38f),
        bag = new("SAC", Key.O, Kind.Tap, -1.5f, -0.6f, 0.38f);

    /// <summary>At every wheel; and what else a driver has.</summary>
    static readonly Btn[] steering =
    [
        new("VEH L", Key.None, Kind.Hold, -1, 1.2f, 0.62f),
        new("VEH R", Key.None, Kind.Hold, -2.45f, 1.2f, 0.62f),
    ],
    driving =
    [
        new("UTILISER", Key.E, Kind.Tap, 1.75f, 2.75f, 0.45f),
        .. steering,
        new("FREIN", Key.None, Kind.Hold, 2.45f, 1.2f, 0.62f),
        new("GAZ", Key.None, Kind.Hold, 1, 1.2f, 0.62f),
    ];

    static readonly Dictionary<Mode, Btn[]> layouts = new()
    {
        [Mode.Hidden] = [],
        [Mode.Menu] = [],
        [Mode.Soldier] =
        [
            pause, bag,
            new("FEU", Key.Mouse0, Kind.Hold, 1.5f, 1.9f, 0.85f),
            new("FEU ", Key.Mouse0, Kind.Hold, -1, -2, 0.6f),
            new("VISER", Key.Mouse1, Kind.Hold, 3.1f, 1, 0.55f),
            new("SOUFFLE", Key.F7, Kind.Hold, 4.3f, 0.75f, 0.4f),
            new("SAUT", Key.Space, Kind.Hold, 0.9f, 3.6f, 0.5f),
            new("RECH.", Key.R, Kind.Tap, 3, 2.5f, 0.45f),
            new("ACCR.", Key.LeftControl, Kind.Hold, 2.2f, 3.9f, 0.45f),
            new("LEAN L", Key.F13, Kind.Hold, 4.2f, 4.9f, 0.4f),
            new("LEAN R", Key.F14, Kind.Hold, 3.1f, 4.9f, 0.4f),
            new("COURIR", Key.LeftShift, Kind.Latch, -1.9f, 4.4f, 0.45f),
            new("UTILISER", Key.E, Kind.Tap, 4.3f, 1.9f, 0.45f),
            new("GRENADE", Key.G, Kind.Tap, 4.1f, 3.3f, 0.42f),
            new(Bandage, Key.Digit4, Kind.Tap, 0.6f, -2.4f, 0.38f),
            new("TIR B", Key.B, Kind.Tap, 1.5f, -1.5f, 0.38f),
            new("PRÊT", Key.Y, Kind.Tap, 2.4f, -1.5f, 0.38f),
            new("LEVER", Key.Z, Kind.Tap, 3.3f, -1.5f, 0.38f),
            new("DRONE X", Key.X, Kind.Tap, 1.5f, -0.6f, 0.38f),
            new("CARTE", Key.M, Kind.Tap, 0.6f, -0.6f, 0.38f),
            new("1", Key.Digit1, Kind.Tap, 1.45f, -2.4f, 0.3f),
            new("2", Key.Digit2, Kind.Tap, 2.15f, -2.4f, 0.3f),
            new("3", Key.Digit3, Kind.Tap, 2.85f, -2.4f, 0.3f),
            new("PELLE", Key.Period, Kind.Tap, 4.2f, -1.5f, 0.38f),
            new("EMOTE", Key.Comma, Kind.Tap, 5.1f, -1.5f, 0.38f),
            new("CONNECT", Key.Semicolon, Kind.Tap, 2.4f, -0.6f, 0.38f),
            new("LAMPE", Key.Quote, Kind.Tap, 0.6f, -1.5f, 0.38f),
            new("RENDRE", Key.F15, Kind.Tap, 3.75f, -2.4f, 0.38f),
            new("REC", Key.F10, Kind.Tap, -5.1f, -0.6f, 0.38f),
            new("VN", Key.F11, Kind.Tap, 4.65f, -2.4f, 0.38f),
            new("TEL", Key.F8, Kind.Tap, -2.4f, -0.6f, 0.38f),
        ],
        [Mode.Spectate] =
        [
            pause, bag,
            new("PRENDRE F", Key.F, Kind.Tap, 1.4f, 1.6f, 0.65f),
            new("SUIVRE C", Key.C, Kind.Tap, 2.9f, 1, 0.5f),
            new("MONTER E", Key.E, Kind.Hold, 0.8f, 3.3f, 0.45f),
            new("DESC. Q", Key.Q, Kind.Hold, 2, 3.3f, 0.45f),
            new("RAPIDE", Key.LeftShift, Kind.Hold, -1.9f, 4.4f, 0.45f),
            new("CARTE", Key.M, Kind.Tap, 0.6f, -1.6f, 0.38f),
        ],
        [Mode.Drone] =
        [
            pause, bag,
            new("EXPLOSER", Key.Mouse0, Kind.Hold, 1.6f, 1.6f, 0.75f),
            new("MONTÉE", Key.Space, Kind.Hold, 0.95f, 3.45f, 0.45f),
            new("DESCENTE", Key.LeftControl, Kind.Hold, 2.35f, 3.3f, 0.45f),
            new("TURBO", Key.LeftShift, Kind.Hold, -2.6f, 3.9f, 0.42f),
            new("LÂCHER X", Key.X, Kind.Tap, 0.6f, -1.5f, 0.38f),
            new("CONNECT", Key.Semicolon, Kind.Tap, 0.6f, -0.6f, 0.38f),
        ],
        [Mode.Phone] = [],
        [Mode.Map] = [new("FERMER", Key.M, Kind.Tap, 0.8f, -0.8f, 0.55f)],
        [Mode.GM] =
        [
            pause,
            new("MONTER E", Key.E, Kind.Hold, 0.8f, 2.2f, 0.55f),
            new("DESC. Q", Key.Q, Kind.Hold, 0.8f, 0.9f, 0.55f),
            new("RAPIDE", Key.LeftShift, Kind.Hold, -1.9f, 4.4f, 0.45f),
        ],
        [Mode.Car] =
        [
            pause, .. driving,
        ],
        [Mode.Heli] =
        [
            pause, .. driving,
            new("HELI H", Key.Space, Kind.Hold, 3.9f, 2.5f, 0.5f),
            new("HELI B", Key.LeftControl, Kind.Hold, 3.9f, 1.2f, 0.5f),
        ],
        [Mode.CarGun] =
        [
            pause,
            new("UTILISER", Key.E, Kind.Tap, 4.3f, 1.9f, 0.45f),
            .. steering,
            new("FEU", Key.Mouse0, Kind.Hold, 1.5f, 1.9f, 0.85f),
            new("VISER", Key.Mouse1, Kind.Hold, 3.1f, 1, 0.5f),
        ],
    };

    const string Bandage = "PANSEMENT 4";

    /// <summary>What a soldier needs at home.</summary>
    static readonly Btn[] atHome =
    [
        .. layouts[Mode.Soldier]
            .Where(static button => button.Label is "II" or "FEU" or "FEU " or "VISER" or "RECH." or "ACCR." or "COURIR" or "UTILISER"
            or "LEAN L" or "LEAN R" or "1" or "2" or "3" or "EMOTE" or "TEL" or "SOUFFLE"),
    ];

    /// <summary>What a passenger has no use for.</summary>
    static readonly string[] driverOnly = ["VEH L", "VEH R", "GAZ", "FREIN"];

    /// <summary>Behind the disc at the top: what is needed now and then.</summary>
    static readonly (string Label, Key Key, Action? Act)[] drawer =
    [
        ("X drone", Key.X, null), ("B mode tir", Key.B, null), ("R recharger", Key.R, null), ("E utiliser", Key.E, null),
        ("G grenade", Key.G, null), ("P pause", Key.Escape, null), ("1", Key.Digit1, null), ("2", Key.Digit2, null),
        ("3", Key.Digit3, null), ("4 pansement", Key.Digit4, null), ("ESPACE", Key.Space, null),
        ("SENSI -", Key.None, static () => ChangeSens(-0.15f)),
        ("SENSI +", Key.None, static () => ChangeSens(0.15f)),
        ("CALIB. MANETTE", Key.None, StartCalibration),
        ("LANGUE : FRANÇAIS", Key.None, static () => LXLang.Lang = (LXLang.Lang + 1) % LXLang.Names.Length),
        ("RÉAPPARAÎTRE", Key.None, LXNet.RequestRespawn),
    ];

    // ---- which of them are there now ----

    /// <summary>In these the lower left of the glass is a stick.</summary>
    static bool JoystickActive => Current is Mode.Soldier or Mode.Spectate or Mode.Drone or Mode.Phone or Mode.GM;

    public static Mode Current { get; private set; } = Mode.Menu;

    /// <summary>Wheel and pedals are on the glass: other readouts keep away from them.</summary>
    public static bool VehicleHud => !Desktop && InVehicle;

    static bool InVehicle => Current is Mode.Car or Mode.Heli or Mode.CarGun;

    static Mode DetectMode()
    {
        if (LXMap.Open) return Mode.Map;
        return ScreenOpen || LXRealism.DeadScreen || LXPlaying.Now is not { } activity ? Mode.Menu : activity.Glass;
    }

    static Btn[] Cur => Current == Mode.Soldier && LXBunker.On ? atHome : layouts[Current];

    /// <summary>One that is on the glass now.</summary>
    public static Btn? Find(string label) => Array.Find(Cur, button => button.Label == label);

    /// <summary>Neither drawn nor touched: the breath matters only to who aims, and pedals only to who drives.</summary>
    static bool Hidden(Btn button) =>
        (button.Key == Key.F7 && button.Finger < 0 && !Editing && !LXBreath.Aiming)
        || (Current == Mode.Car && LXNet.MySeat != 0 && driverOnly.Contains(button.Label));

    // ---- where they are ----

    /// <summary>Pixels of a layout unit.</summary>
    static float u = 48;

    static Rect Place(float x, float y, float r)
    {
        var safe = Window.SafeArea;
        var (left, top) = (safe.X, safe.Y);
        var centre = new Vector2(x >= 0 ? left + safe.Z - x * u : left - x * u, y >= 0 ? top + safe.W - y * u : top - y * u);
        return Rect.Around(centre, 2 * r * u, 2 * r * u);
    }

    /// <summary>As the player wants it, but never off the screen.</summary>
    internal static Rect Custom(Rect usual, Vector4 hud)
    {
        if (hud is { X: 0, Y: 0, Z: 1 }) return usual;
        var (screen, size) = (new Vector2(Window.Width, Window.Height), usual.Size * Math.Clamp(hud.Z, 0.5f, 2));
        var centre = Vector2.Clamp(usual.Center + new Vector2(hud.X, hud.Y) * screen, size / 2, screen - size / 2);
        return Rect.Around(centre, size.X, size.Y);
    }

    static Rect drawerToggle;

    static Rect DrawerRoom(int place)
    {
        const int across = 6;
        const float width = 1.45f, height = 0.75f, gap = 0.12f;
        var safe = Window.SafeArea;
        var pitch = (width + gap) * u;
        return new(safe.X + (safe.Z - across * pitch) / 2 + place % across * pitch, safe.Y + 1.2f * u + place / across * (height + gap) * u,
            width * u, height * u);
    }

    static void LayoutRects()
    {
        foreach (var button in Cur) button.Lay();
        var closed = Current is Mode.Menu or Mode.Hidden || InVehicle || LXBunker.On;
        if (closed) drawerOpen = false;
        drawerToggle = closed ? default : Place(-4.2f, -0.6f, 0.3f);
    }

    // ---- the store ----

    static string HudKey(Btn button) => $"lx.hud.{Current}.{button.Label.Replace(' ', '_')}";

    /// <summary>Every preference that holds a player's own layout: the profile takes them along.</summary>
    public static IEnumerable<string> HudSaveKeys() =>
        from layout in layouts
        from button in layout.Value
        from value in (string[])[".x", ".y", ".s", ".a"]
        select $"lx.hud.{layout.Key}.{button.Label.Replace(' ', '_')}{value}";
}
