namespace Lorvex;

/// <summary>The few houses that each side's main base stands among: two rows, and a yard between them where soldiers arrive.</summary>
sealed partial class Settlement
{
    // Metres from a base to the middle of its hamlet, away from the enemy; from there to each house, along u and v.
    const float HamletBack = 26;
    const float HamletAlong = 9;
    const float HamletAcross = 12;

    // Half of the yard where soldiers appear.
    const float YardAlong = 6;
    const float YardAcross = 2.5f;

    /// <summary>Field coordinates of their middles; none where a side has no hamlet.</summary>
    readonly DetVec2?[] hamlets = new DetVec2?[2];

    internal void BaseHamlets()
    {
        for (var side = 0; side < 2; side++)
        {
            var home = side == 0 ? Field.baseUV0 : Field.baseUV1;
            var at = home + new DetVec2(side == 0 ? -HamletBack : HamletBack, 0);
            hamlets[side] = at = at with { X = Math.Clamp(at.X, Field.uMin + 14, Field.uMax - 14) };
            for (var i = 0; i < 4; i++)
            {
                var across = i < 2 ? -1 : 1;
                var along = i % 2 == 0 ? -1 : 1;
                var house = houses[(2 * side + i) % houses.Count];
                Build(new Plot(house, at + new DetVec2(along * HamletAlong, across * HamletAcross), new(0, -across)), village, free: 1);
            }
            // nothing lies about in the yard
            housePads.Add((at.X, at.Y, YardAlong + 1));
            LayLane(at, home);
        }
        LevelPads();
    }

    // ---- what others ask ----

    /// <summary>The middle of a side's hamlet, where soldiers appear there, and the place of its supply crate.</summary>
    public Vector3? HamletCentre(int side) => Hamlet(side) is { } at ? Field.World(at.X, at.Y, 0) : null;

    /// <summary>On the ground of its yard, never on a roof or in a thing that stands there.</summary>
    public Vector3? HamletSpawn(int side)
    {
        if (Hamlet(side) is not { } yard) return null;
        var at = Vector3.Zero;
        for (var tries = 0; tries < 12; tries++)
        {
            at = Field.FloorAt(yard.X + Rand.Range(-YardAlong, YardAlong), yard.Y + Rand.Range(-YardAcross, YardAcross))
                + Vector3.UnitY * 0.05f;
            if (!Physics.AnyInCapsule(at + Vector3.UnitY * 0.45f, at + Vector3.UnitY * 1.5f, 0.4f, LXLayers.Solid)) break;
        }
        return at;
    }

    public (Vector3 At, Vector3 Facing)? HamletCrate(int side) =>
        Hamlet(side) is { } at ? (Field.World(at.X - 9, at.Y - 4.5f, 0), Field.V) : null;

    DetVec2? Hamlet(int side) => side is 0 or 1 ? hamlets[side] : null;

    /// <summary>Where hamlets and supply crates stand near the bases.</summary>
    public void FindHamlets(List<Vector3> places)
    {
        for (var side = 0; side < 2; side++)
        {
            if (HamletCentre(side) is { } middle) places.Add(middle);
            if (HamletCrate(side) is { } crate) places.Add(crate.At);
        }
    }
}
