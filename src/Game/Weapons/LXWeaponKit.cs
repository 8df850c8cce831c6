namespace Lorvex;

/// <summary>
/// What a weapon looks like, and where things are on it. Its space has the grip as origin, z along the bore and y up.
/// </summary>
public sealed class LXWeaponKit
{
    public sealed record Piece(string Name, Mesh Mesh, Material?[] Materials, Vector3 Position);

    /// <summary>The first one is the receiver; "Magazine", "Bolt" and "Optic" are looked for by name.</summary>
    public readonly Piece[] Pieces;

    public readonly bool Measured;
    public readonly Vector3 Muzzle, Support, EjectionPort, FrontSight, RearSight, LensFront, LensRear;

    /// <summary>Of a built-in telescope; 0 without one.</summary>
    public readonly float LensRadius;

    public readonly float BoltTravel = 0.09f;

    // What flies out, and the grenade that a launcher is loaded with.
    public readonly Mesh? Case, Round;
    public readonly Material?[] CaseMaterials = [], RoundMaterials = [];
    public readonly Vector3 RoundPosition;

    public Mesh? Receiver => Pieces.Length > 0 ? Pieces[0].Mesh : null;
    public bool HasOptic => LensRadius > 0;

    /// <summary>Its rear sight is a notch that stands ahead of the cover, not a ring on it.</summary>
    public bool Notched => RearSight.Z > 0.13f;

    public LXWeaponKit(Model model)
    {
        var pieces = new List<Piece>();
        foreach (var part in model.Parts)
            if (part.Name == "Case")
            {
                Case = part.Mesh;
                CaseMaterials = part.Materials;
            }
            else if (part.Name == "Round")
            {
                Round = part.Mesh;
                RoundMaterials = part.Materials;
            }
            else if (part.Mesh != null) pieces.Add(new Piece(part.Name, part.Mesh, part.Materials, part.Position));
        Pieces = [.. pieces];

        Measured = model.Numbers.GetValueOrDefault("Measured") > 0;
        Muzzle = Point("Muzzle");
        Support = Point("Support");
        EjectionPort = Point("EjectionPort");
        FrontSight = Point("FrontSight");
        RearSight = Point("RearSight");
        LensFront = Point("LensFront");
        LensRear = Point("LensRear");
        LensRadius = model.Numbers.GetValueOrDefault("LensRadius");
        BoltTravel = model.Numbers.GetValueOrDefault("BoltTravel", BoltTravel);
        RoundPosition = Point("RoundPosition");

        Vector3 Point(string name) => model.Points.GetValueOrDefault(name);
    }
}
