namespace Lorvex;

/// <summary>
/// Runs one battle: its two sides and its soldiers. What the player of this machine does in it is <see cref="LXPlaying"/>'s business.
/// </summary>
[Order(LXOrder.Battle)]
public sealed partial class LXBattle : Component
{
    public sealed class TeamSetup
    {
        /// <summary>Its soldiers are called by it and a number.</summary>
        public string Name = "";

        public Node? Base;

        /// <summary>Its soldiers attack.</summary>
        public bool Attack;
    }

    public static LXBattle? Instance { get; private set; }

    /// <summary>0 Ukraine, 1 Russia.</summary>
    public TeamSetup[] Teams = [new(), new()];

    /// <summary>Living soldiers at once, and riflemen that each side begins with besides its bots.</summary>
    public int MaxSoldiers = 36, StartingSquad;

    /// <summary>Short texts for the player of this machine: whoever has one calls it, the screens listen.</summary>
    public Action<string>? Notice;

    /// <summary>Seconds since the round began.</summary>
    public float BattleTime { get; private set; }

    /// <summary>What its player can do, as <see cref="LXPlaying"/> goes through it.</summary>
    internal LXActivity[]? Activities;

    /// <summary>The battle camera.</summary>
    public Camera? View { get; private set; }

    protected override void Wake()
    {
        Instance = this;
        Scenes.Work("weapons", ReadWeapons());
    }

    protected override void Start()
    {
        LXPrefs.Load();
        MaxSoldiers = LXPrefs.SoldierLimit;
        OnFoot.Eyes.First = LXPrefs.FirstPerson;
        View = Camera.Main;
        if (View) View!.Near = LXEyes.FarNear;
        Listener.Volume = Math.Clamp(LXPrefs.Volume, 0, 1);
        if (!Get<LXGameState>()) Node.Add<LXGameState>();
        if (!Engine.Headless)
        {
            Node.Add<LXSkinManager>();
            Node.Add<LXPlaying.Seeing>();
        }
        LXNet.PrepareBattle(this);
        FillSides();
        LXBattleHud.Attach(this);
        LXBaseCrate.Place();
        if (!LXScene.Bunker) LXBasePoint.BuildHomes(this);
        if (LXMatch.Mode == LXGameMode.Capture) LXFrontGame.Begin(this);
        ShowStart();
    }

    protected override void Frame()
    {
        if (LXGameState.Current == LXGameState.State.Menu) return;
        BattleTime += Time.Delta;
        TrackDeaths();
        if (!LXGameState.Stopped) LXPlaying.Frame(this);
    }

    public void ResetBattleClock() => BattleTime = 0;

    /// <summary>The first look at a battle: over Ukraine's base.</summary>
    public void ShowStart()
    {
        if (!Camera.Main) return;
        var from = Teams[0].Base is { } home && home ? home.Position : Camera.Main.Node.Position;
        LookFrom(from + new Vector3(0, 14, -14), from + new Vector3(0, 0, 30));
    }

    public static void LookFrom(Vector3 position, Vector3 target) =>
        Camera.Main?.Node.SetPose(position, Rotations.Look(target - position));

    protected override void Destroyed()
    {
        Time.Scale = 1;
        Time.StepDelta = 0.02f;
        if (Steering.FastTurn == OnFoot.Soldier?.Body) Steering.FastTurn = null;
        if (Instance != this) return;
        LXPlaying.Turn(null);
        Instance = null;
    }
}
