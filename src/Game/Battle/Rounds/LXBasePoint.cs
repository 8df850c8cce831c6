namespace Lorvex;

/// <summary>A place that a side can own, with a flag in its colours: a capture point "A" to "E", or a side's home.</summary>
public sealed class LXBasePoint : Component
{
    sealed class Memory
    {
        public readonly List<LXBasePoint> All = [];
    }

    /// <summary>Every point that is switched on.</summary>
    public static List<LXBasePoint> All => Scenes.Own<Memory>().All;

    public const float MaxCredits = 8;

    static readonly Color neutral = new(0.82f, 0.82f, 0.78f);

    public string Label = "A";

    /// <summary>The side that holds it, -1 nobody.</summary>
    public int Owner = -1;

    public bool HomeBase;
    public int HomeTeam = -1;

    /// <summary>Metres around it that count as on it.</summary>
    public float Radius = 8;

    /// <summary>What the cloth hangs on; the wind turns it.</summary>
    public Node? Flag;

    /// <summary>Respawns left here.</summary>
    public float Credits = MaxCredits;

    /// <summary>+1 fully side 0's, -1 fully side 1's.</summary>
    public float Control;

    /// <summary>Who of each side stood on it when they were last counted.</summary>
    public readonly int[] Present = [0, 0];

    /// <summary>A side's home: whoever appears there costs it nothing.</summary>
    public bool Unlimited => HomeBase && HomeTeam >= 0 && HomeTeam == Owner;

    MeshRenderer cloth = null!;
    Material plain = null!;
    int painted = int.MinValue;
    float sway;

    public static LXBasePoint Build(Node? parent, string label, Vector3 at, int owner, bool home)
    {
        var node = new Node(home ? label : "Point " + label, parent) { Position = at };
        var pole = new Node("Flagpole", node) { LocalPosition = new Vector3(0, 3.5f, 0), LocalScale = new Vector3(0.08f, 3.5f, 0.08f) };
        var wood = new Material("Standard") { Color = new Color(0.32f, 0.31f, 0.29f) };
        pole.Add(new MeshRenderer { Mesh = Shapes.Cylinder, Material = wood });
        pole.Add<CylinderCollider>();

        var flag = new Node("Flag", node) { LocalPosition = new Vector3(0, 6.4f, 0) };
        var plain = new Material("Standard") { Color = neutral };
        var cloth = new Node("Cloth", flag) { LocalPosition = new Vector3(0.75f, 0, 0), LocalScale = new Vector3(1.5f, 0.95f, 0.01f) }
            .Add(new MeshRenderer { Mesh = Shapes.Cube, Material = plain });

        return node.Add(new LXBasePoint
        {
            Label = label,
            Owner = owner,
            HomeBase = home,
            HomeTeam = home ? owner : -1,
            Radius = home ? 22 : 12,
            Flag = flag,
            cloth = cloth,
            plain = plain,
        });
    }

    /// <summary>Both sides have one in every battle, also where there is nothing to take.</summary>
    internal static void BuildHomes(LXBattle battle)
    {
        for (var side = 0; side < 2; side++)
        {
            var team = battle.Teams[side];
            var at = team.Base is { } marker && marker ? marker.Position : battle.BasePoint(side);
            LXFrontline.Hide(Build(null, team.Name + " base", at, side, home: true));
        }
    }

    protected override void SwitchedOn() => All.Add(this);
    protected override void SwitchedOff() => All.Remove(this);

    protected override void Start()
    {
        if (Control == 0) Control = Full(Owner);
        sway = Rand.Range(0f, 6f);
    }

    static float Full(int owner) => owner switch { 0 => 1, 1 => -1, _ => 0 };

    /// <summary>Whoever owns it owns it wholly, and nobody has come by it yet.</summary>
    internal void BeginRound()
    {
        Control = Full(Owner);
        Credits = 0;
        HomeTeam = HomeBase ? Owner : -1;
        SetOwner(Owner);
    }

    public void SetOwner(int side)
    {
        Owner = side;
        Paint();
    }

    void Paint()
    {
        if (!Flag || painted == Owner) return;
        painted = Owner;
        cloth.Material = Owner is 0 or 1 ? LXEmote.FlagOf(Owner) : plain;
    }

    /// <summary>Where a soldier of its side appears.</summary>
    public Vector3 Spawn()
    {
        if (HomeBase && LXTrenchField.HamletSpawn(HomeTeam >= 0 ? HomeTeam : Owner) is { } yard) return yard;
        var spread = MathF.Min(0.5f * Radius, 5);
        var aside = Rand.InDisc * spread;
        return Node.Position + new Vector3(aside.X, 0.1f, aside.Y);
    }

    protected override void Frame()
    {
        if (!Flag) return;
        Paint();
        var a = 1.3f * (float)Time.Now + sway;
        Flag.LocalRotation = Rotations.Euler(0, 9 * MathF.Sin(a) + 3 * MathF.Sin(2.7f * a), 0);
    }
}
