namespace Lorvex;

/// <summary>Menu, playing or paused. One stands in each scene.</summary>
public sealed class LXGameState : Component
{
    public enum State { Menu, Playing, Paused }

    sealed class Memory
    {
        public State Current = State.Playing;
    }

    public static State Current
    {
        get => Scenes.Own<Memory>().Current;
        private set => Scenes.Own<Memory>().Current = value;
    }

    /// <summary>Nobody plays now: what is there for players waits.</summary>
    public static bool Blocking => Current != State.Playing;

    /// <summary>Nothing happens in the battle either: a pause stops only what isn't a war.</summary>
    public static bool Stopped => Blocking && (Current == State.Menu || Time.Scale == 0);

    /// <summary>The main menu: it has everything, and nothing lies behind it.</summary>
    static readonly LXScreen title = new(LXTakes.All) { Possible = static () => Current == State.Menu, Stays = true };

    internal static readonly LXScreen PauseScreen = new(LXTakes.All)
    {
        Possible = static () => Current == State.Paused,
        Back = static () => World.First<LXGameState>()?.Resume(),
    };

    LXBattle? director;
    ScreenCanvas? menu;

    bool MenuScene => !director;

    protected override void Wake() => LXPrefs.Load();

    protected override void Start()
    {
        director = Get<LXBattle>();
        Current = MenuScene ? State.Menu : State.Playing;
        BuildMenu();
        Show();
        if (!menu) return;
        // on his way home, or to a page, he doesn't see it
        if (LXBunker.RoutePending) (LXBunker.HiddenMenu = menu.Node).Active = false;
        Run(LXBunker.Route());
    }

    void BuildMenu()
    {
        LXLang.Changed = false;
        if (menu) menu.Node.Destroy();
        menu = MenuScene && !Engine.Headless ? LXMainMenu.Build(Node) : null;
    }

    protected override void Frame()
    {
        if (LXLang.Changed) BuildMenu();
    }

    public static void ToMenu()
    {
        if (LXLoader.Busy) return;
        Current = State.Playing;
        GoOn();
        LXScenes.ToMenu();
    }

    public void Pause()
    {
        if (Current != State.Playing || MenuScene || LXLoader.Busy) return;
        Current = State.Paused;
        if (!LXNet.Active)
        {
            Time.Scale = 0;
            Listener.Paused = true;
        }
        Show();
    }

    public void Resume()
    {
        if (Current != State.Paused) return;
        Current = State.Playing;
        GoOn();
        Show();
    }

    static void GoOn()
    {
        Time.Scale = 1;
        Listener.Paused = false;
    }

    void Show()
    {
        title.Open = PauseScreen.Open = true;
        if (menu) menu.Node.Active = Current == State.Menu;
    }

    // a pause never reaches into the next scene
    protected override void Destroyed() => GoOn();
}
