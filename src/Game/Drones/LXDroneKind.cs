namespace Lorvex;

/// <summary>What there is to fly. A new one is a row at the end: its place is its number, which players store and send.</summary>
/// <param name="Price">BRV; 0: everybody has it.</param>
public sealed record LXDroneKind(string Name, int Price)
{
    public static readonly LXDroneKind[] All =
    [
        new("FPV anti-vehicle (heavy RPG)", 0)
        {
            Info = "Heavy shaped charge: two hits destroy an armoured vehicle.",
            About = "Heavy drone carrying an RPG anti-tank warhead under its frame: two hits destroy an armoured vehicle.",
            Models = ["test_fpv_heavy", "test_fpv"],
            WholeName = true,
        },
        new("FPV infantry (frag)", 400)
        {
            Info = "RPG fragmentation round (OG-7): wide blast against infantry and trenches, weak against armour.",
            About = "RPG fragmentation round (OG-7): wide blast against infantry and trenches, weak against armour.",
            Power = 1.45f,
            VehicleFactor = 0.35f,
            Models = ["test_fpv"],
            Lens = new(0, 0.05f, 0.02f),
        },
        new("Thermal fibre-optic FPV (RPG)", 2000)
        {
            Info = "Fibre-optic cable: never loses signal and cannot be jammed, thermal camera. You can see the cable behind it.",
            About = "Fibre spool at the back: never loses signal, cannot be jammed. Thermal camera, RPG warhead mounted on top. "
                + "Everyone sees the thin cable behind it.",
            Fibre = true,
            Models = ["test_fpv_fiber"],
            Lens = new(0, 0.04f, 0.1f),
        },
        new("DJI grenade dropper (4 grenades)", 800)
        {
            Info = "DJI recon: assisted flight, stabilised camera (D-pad), zoom, thermal view, 4 grenades to drop.",
            About = "Assisted flight (hovers by itself), stabilised camera (D-pad), zoom up to 8x, thermal view, 4 grenades to drop on the "
                + "enemy.",
            Power = 0.3f,
            VehicleFactor = 0,
            Camera = true,
        },
    ];

    /// <summary>What is said of it at the crate.</summary>
    public string Info { get; init; } = "";

    /// <summary>The same at more length, where it is sold.</summary>
    public string About { get; init; } = "";

    /// <summary>What stands in brackets belongs to the heading above that, too.</summary>
    public bool WholeName { get; init; }

    /// <summary>Of its blast, against a rocket's.</summary>
    public float Power { get; init; } = 1;

    /// <summary>How much of that armour feels.</summary>
    public float VehicleFactor { get; init; } = 1;

    /// <summary>It hangs on a cable: nobody jams it.</summary>
    public bool Fibre { get; init; }

    /// <summary>It looks and drops grenades, and bursts against nothing.</summary>
    public bool Camera { get; init; }

    /// <summary>The first of these that there is; none: the one that anybody can buy, in grey.</summary>
    public string[] Models { get; init; } = [];

    /// <summary>Where on its frame its pilot looks out, in metres.</summary>
    public Vector3 Lens { get; init; } = new(0, 0.05f, 0.04f);

    public int Number => Array.IndexOf(All, this);

    /// <summary>In the shop.</summary>
    public string Item => "d:" + Number;

    public static LXDroneKind Get(int number) => All[Math.Clamp(number, 0, All.Length - 1)];
}
