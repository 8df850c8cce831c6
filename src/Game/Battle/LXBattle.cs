namespace Lorvex;

/// <summary>Runs one battle: its two sides, its soldiers and the player's view of it.</summary>
[Order(-40)]
public sealed partial class LXBattle : Component
{
    /// <summary>A free camera, or the eyes of the soldier that the player controls.</summary>
    public enum ViewMode { Spectator, Possessed }

    public sealed class TeamSetup
    {
        public string Name = "";
        public Color Color;
        public Node? Base;

        /// <summary>Its soldiers attack.</summary>
        public bool Attack;
    }

    public static LXBattle? Instance { get; private set; }

    /// <summary>0 Ukraine, 1 Russia.</summary>
    public TeamSetup[] Teams = [new(), new()];

    public ViewMode Mode { get; internal set; }

    protected override void Wake() => Instance = this;

    protected override void Start()
    {
        LXCursor.Hold(false);
        if (!Get<LXGameState>()) Node.Add<LXGameState>();
        ShowStart();
    }

    /// <summary>The first look at a battle: over Ukraine's base toward Russia's.</summary>
    public void ShowStart()
    {
        if (!Camera.Main) return;
        var from = Teams[0].Base is { } home && home ? home.Position : Camera.Main.Node.Position;
        var way = Teams[1].Base is { } enemy && enemy ? (enemy.Position - from).Flat.Normalised : Vector3.UnitZ;
        LookFrom(from - way * 14 + new Vector3(0, 14, 0), from + way * 30);
    }

    public static void LookFrom(Vector3 position, Vector3 target) =>
        Camera.Main?.Node.SetPose(position, Rotations.Look(target - position));

    protected override void Destroyed()
    {
        Time.Scale = 1;
        Time.StepDelta = 0.02f;
        if (Instance == this) Instance = null;
    }
}
