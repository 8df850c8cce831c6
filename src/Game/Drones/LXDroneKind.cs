namespace Lorvex;

/// <summary>What there is to fly. A new one is a row; its number travels over the network.</summary>
/// <param name="Power">Of its blast, against a rocket's.</param>
/// <param name="VehicleFactor">How much of that armour feels.</param>
public sealed record LXDroneKind(string Name, string Info, float Power, float VehicleFactor)
{
    public static readonly LXDroneKind[] All =
    [
        new("FPV anti-vehicle (heavy RPG)", "Heavy shaped charge: two hits destroy an armoured vehicle.", 1, 1),
        new("FPV infantry (frag)", "RPG fragmentation round (OG-7): wide blast against infantry and trenches, weak against armour.", 1.45f,
            0.35f),
        new("Thermal fibre-optic FPV (RPG)",
            "Fibre-optic cable: never loses signal and cannot be jammed, thermal camera. You can see the cable behind it.", 1, 1)
            { Fibre = true },
        new("DJI grenade dropper (4 grenades)",
            "DJI recon: assisted flight, stabilised camera (D-pad), zoom, thermal view, 4 grenades to drop.", 0.3f, 0) { Camera = true },
    ];

    /// <summary>It hangs on a cable: nobody jams it.</summary>
    public bool Fibre { get; init; }

    /// <summary>It looks and drops grenades, and bursts against nothing.</summary>
    public bool Camera { get; init; }

    public int Number => Array.IndexOf(All, this);

    public static LXDroneKind Get(int number) => All[Math.Clamp(number, 0, All.Length - 1)];
}
