namespace Lorvex;

/// <summary>
/// The film set: whoever makes videos stages a battle on this machine, flies a free camera over it, places soldiers and vehicles, draws
/// their ways and lets shells fall on cue. Each of that has a file of its own; this one is the switch, the maps and the frame.
/// </summary>
[Order(LXOrder.FilmSet), NoLayoutPass]
public sealed partial class LXCine : Component
{
    /// <summary>Begins the program as a film set; so does a program file whose name ends like <see cref="Edition"/>.</summary>
    static readonly string[] switches = ["-lxcine", TestSwitch, TapSwitch];

    const string Edition = ".cine";

    const string FpsKey = "lx.cine.fps";
    const int UsualFps = 120;

    // Seconds between two looks at whether the director's own soldier is in the picture; metres above it he waits.
    const double AsideSeconds = 0.5;
    const float Aside = 900;

    public static LXCine? Instance { get; private set; }

    /// <summary>This run makes films. It never changes.</summary>
    public static new bool On { get; } = switches.Any(Switches.Has) || IsEdition(Environment.ProcessPath);

    static bool IsEdition(string? program) =>
        program != null && (program.EndsWith(".exe") ? program[..^4] : program).EndsWith(Edition);

    /// <summary>A map stands, and is filmed.</summary>
    public static bool Active => On && Instance is { Picking: false } && LXBattle.Instance;

    /// <summary>Frames a second, in place of what players chose.</summary>
    public static int Fps
    {
        get => Prefs.GetInt(FpsKey, UsualFps);
        set
        {
            Prefs.SetInt(FpsKey, value);
            Prefs.Save();
            LXPerfMode.FilmFps = value;
            LXPerfMode.Reapply();
        }
    }

    /// <summary>Shells fall that nobody ordered.</summary>
    public static bool AmbientShells;

    // ---- what there is on the set ----

    public readonly FilmCamera Eye = new();
    public readonly HeldBots Bots = new();
    public readonly FilmCars Cars;
    public readonly FilmStrikes Strikes = new();
    public readonly FilmSky Sky = new();
    public readonly FilmReel Reel = new();
    public readonly FilmHands Hands;
    public readonly Staging Staging;
    public readonly FilmPanel Panel;

    /// <summary>There is nothing else to do meanwhile: a gamepad, too, goes from map to map.</summary>
    readonly LXScreen choice;

    public LXCine()
    {
        Cars = new(Bots);
        Hands = new(this);
        Staging = new(this);
        Panel = new(this);
        // it lies below all else for the whole run, in place of a pause
        new LXScreen(LXTakes.Nothing)
        {
            Back = Back, ComesAlong = true, Possible = () => this, NoticeAside = () => Panel.NoticeAside,
        }.Open = true;
        choice = new(LXTakes.Mouse | LXTakes.Focus) { Back = Back, ComesAlong = true, Possible = () => this && Picking };
        Picking = true;
    }

    public static void Boot()
    {
        if (!On || Engine.Headless || Instance) return;
        Instance = new Node("Lorvex Cine").Keep().Add<LXCine>();
        LXScenes.InPlaceOfMenu = ShowPicker;
        LXPerfMode.FilmFps = Fps;
        Log.Info("[LX] CINÉ : outil de tournage");
    }

    // ---- the map ----

    /// <summary>The director chooses a map.</summary>
    public bool Picking
    {
        get;
        internal set
        {
            field = value;
            choice.Open = value;
        }
    }

    /// <summary>Why he has to choose again.</summary>
    public string? PickError { get; private set; }

    /// <summary>In unscaled time.</summary>
    public double PickedAt { get; private set; }

    public void Pick(string map)
    {
        TakeDown();
        Time.Scale = 1;
        Listener.Paused = false;
        Picking = false;
        PickedAt = Time.Unscaled;
        // nobody's own hands are in a film
        LXOverrides.Now.SeenArms = false;
        var hosted = false;
        try
        {
            hosted = LXNet.HostCine(map);
            if (!hosted) Log.Warn($"[LX] CINÉ : carte {map} impossible : {LXNet.Status}");
        }
        catch (Exception error)
        {
            Log.Warn($"[LX] CINÉ : {error.Message}");
        }
        PickError = hosted ? null : "Impossible de lancer la carte" + (LXNet.Status is null or "" ? "" : $" ({LXNet.Status})");
        Picking = !hosted;
        Log.Info($"[LX] CINÉ : carte {map}");
    }

    /// <summary>The set is taken down: nothing of it is left for the next map.</summary>
    void TakeDown()
    {
        Staging.End();
        Bots.Clear();
        Cars.Clear();
        Strikes.Clear();
        Reel.End();
        Eye.Follows = null;
        Eye.Ready = false;
        Panel.Open = false;
    }

    /// <summary>In place of the menu. What is left of the battle behind it stands still until there is another.</summary>
    public static void ShowPicker()
    {
        if (Instance is not { } set || LXNet.Active) return;
        set.TakeDown();
        set.Picking = true;
        Time.Scale = 0;
        Listener.Paused = true;
    }

    /// <summary>A map that never comes.</summary>
    internal void GiveUp()
    {
        LXNet.Leave();
        Picking = true;
        PickError = "Chargement trop long : choisis à nouveau la carte";
    }

    // ---- every frame ----

    protected override void Frame()
    {
        if (Picking || LXBattle.Instance is not { } battle || !battle)
        {
            Hands.Forget();
            return;
        }
        if (!Eye.Ready && LXNet.MySoldier) Eye.Place(battle);
        Hands.Frame();
        HideOwnSoldier();
        Bots.Frame();
        Cars.Frame();
        Strikes.Frame();
        Sky.Frame();
        Reel.Frame();
    }

    void Back()
    {
        if (Picking)
        {
            if (LXBattle.Instance && LXNet.Active) Picking = false;
            else Engine.Quit();
        }
        else if (Staging.Mode != Staging.Pick.None) Staging.End();
        else
        {
            Panel.BubbleHidden = false;
            Panel.Open = !Panel.Open;
        }
    }

    double nextAside;

    /// <summary>
    /// The host needs a soldier for his player. Hidden only, he would still be shot at, and the others would fight over nothing: so he
    /// waits high above the set.
    /// </summary>
    void HideOwnSoldier()
    {
        if (Time.Unscaled < nextAside) return;
        nextAside = Time.Unscaled + AsideSeconds;
        if (LXNet.MySoldier is not { Alive: true } me || !me || !me.Node.Active) return;
        me.Body.Freeze();
        me.Teleport(me.Here + new Vector3(0, Aside, 0));
        me.Node.Active = false;
    }

    protected override void Late()
    {
        if (Picking || !Eye.Ready || !LXBattle.Instance || Camera.Main is not { } lens || !lens) return;
        Eye.Move(Time.UnscaledDelta);
        Eye.Show(lens);
        Strikes.Late();
        Reel.Late(lens);
    }

    protected override void DrawGui() => Panel.Draw();
}
