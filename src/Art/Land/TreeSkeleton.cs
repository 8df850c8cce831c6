namespace Lorvex.Art;

/// <summary>How a kind of tree grows. Lengths are shares of its height, angles degrees.</summary>
/// <param name="Clear">The share of the trunk that has no limbs.</param>
/// <param name="Angle">How far limbs lean away from what bears them, at the bottom and at the top of the crown.</param>
/// <param name="Reach">How long limbs are, at the bottom, in the middle and at the top of the crown.</param>
/// <param name="Rise">How they turn up again on their way, or hang.</param>
/// <param name="Spray">Metres of fine twigs at the end of everything.</param>
/// <param name="Flat">They spread level, in layers, and not to all sides.</param>
/// <param name="Stubs">Dead limbs that broke off below the crown.</param>
/// <param name="Red">The share of the trunk above which its bark is thin and red.</param>
sealed record Growth(string Bark, string Twigs, float Thick, float Clear, int Limbs, (float Low, float High) Angle,
    (float Low, float Middle, float High) Reach, float Rise, float Crooked, int Branches, int Sprays, float Spray,
    float Hang = 0, bool Flat = false, int Stubs = 0, float Red = 1);

/// <summary>Where each piece of wood of one tree runs, before anything is made of it.</summary>
sealed class TreeSkeleton
{
    /// <param name="Order">0 the trunk, 1 its limbs, 2 their branches.</param>
    /// <param name="Torn">It ends in splinters.</param>
    public sealed record Wood(Vector3[] Path, float[] Radii, int Order, bool Torn = false);

    /// <summary>A picture of fine twigs that grows out of a branch.</summary>
    public readonly record struct Spray(Vector3 Foot, Vector3 Way, Vector3 Side, float Length, int Picture);

    public readonly List<Wood> Woods = [];
    public readonly List<Spray> Sprays = [];

    public float Red => growth.Red;

    readonly Growth growth;
    readonly Random random;

    /// <summary>Whole limbs kept their leaves, others lost them: pictures 0 and 1, or 2 and 3.</summary>
    int pictures;

    /// <param name="broken">The share of the trunk that still stands.</param>
    /// <param name="stripped">The share of its limbs that shells tore off.</param>
    public TreeSkeleton(Growth growth, float height, int seed, float broken = 1, float stripped = 0)
    {
        this.growth = growth;
        random = new Random(seed);
        var trunk = Bough(Vector3.Zero, Vector3.UnitY, height, growth.Thick * height, 0, growth.Crooked * 0.25f, 0);
        if (broken < 1) trunk = Snap(trunk, broken);
        Woods.Add(trunk);

        // they go round the trunk, each a good third further
        var around = Chance(0, 360);
        for (var i = 0; i < growth.Limbs; i++)
        {
            var up = (i + Chance(0, 0.9f)) / growth.Limbs;
            var at = growth.Clear + (0.985f - growth.Clear) * up;
            around += 137.5f + Chance(-25, 25);
            var lost = random.NextSingle();
            var stub = Chance(0.08f, 0.35f);
            if (at > broken - 0.03f) continue;
            var (place, along, thick) = On(trunk, at / broken);
            var length = height * Chance(0.8f, 1.15f) * (up < 0.5f ? float.Lerp(growth.Reach.Low, growth.Reach.Middle, up * 2)
                : float.Lerp(growth.Reach.Middle, growth.Reach.High, up * 2 - 1));
            var limb = Bough(place, Away(along, float.Lerp(growth.Angle.Low, growth.Angle.High, up) + Chance(-9, 9), around), length,
                MathF.Min(thick * 0.62f, 0.012f + length * 0.022f), 1, growth.Crooked, growth.Rise);
            // of some only a stub is left
            if (lost < stripped) Woods.Add(Snap(limb, stub));
            else Branch(limb, length);
        }
        for (var i = 0; i < growth.Stubs; i++)
        {
            var (place, along, thick) = On(trunk, growth.Clear * (0.5f + 0.5f * i / growth.Stubs));
            Woods.Add(Snap(Bough(place, Away(along, Chance(75, 100), Chance(0, 360)), height * Chance(0.05f, 0.12f), thick * 0.3f, 2,
                growth.Crooked, 0), Chance(0.4f, 0.8f)));
        }
        if (broken >= 1) Crest(trunk, height * 0.2f, 5);
        if (growth.Stubs > 0) Sprays.RemoveAll(spray => spray.Foot.Y < growth.Clear * height);
        // what tore off most limbs left few twigs on the others, or a ball of leaves would hang in the air
        if (stripped > 0.5f) Sprays.RemoveAll(_ => Chance(0, 1) < stripped + 0.1f);
    }

    void Branch(Wood limb, float length)
    {
        pictures = Noise.At(Woods.Count, growth.Limbs) < 0.55f ? 0 : 2;
        Woods.Add(limb);
        var turn = Chance(0, 360);
        for (var i = 0; i < growth.Branches; i++)
        {
            var t = 0.25f + 0.72f * (i + Chance(0, 0.8f)) / growth.Branches;
            turn += 150 + Chance(-40, 40);
            var (place, along, thick) = On(limb, t);
            var reach = length * (0.62f - 0.4f * t) * Chance(0.75f, 1.2f);
            var branch = Bough(place, Away(along, Chance(32, 55), turn), reach, MathF.Min(thick * 0.7f, 0.006f + reach * 0.014f), 2,
                growth.Crooked, growth.Rise * 0.7f);
            Woods.Add(branch);
            Crest(branch, reach, growth.Sprays);
        }
        Crest(limb, length * 0.6f, growth.Sprays + 1);
    }

    /// <summary>Fine twigs on the outer part, the last one going straight on.</summary>
    void Crest(Wood wood, float length, int count)
    {
        var turn = Chance(0, 360);
        for (var i = 0; i < count; i++)
        {
            var t = i == count - 1 ? 0.93f : 0.3f + 0.6f * (i + Chance(0, 1)) / count;
            turn += 140 + Chance(-40, 40);
            var (place, along, _) = On(wood, t);
            var way = i == count - 1 ? along : Away(along, Chance(25, 50), turn);
            way = (way - Vector3.UnitY * growth.Hang * Chance(0.6f, 1.3f) + Vector3.UnitY * growth.Rise * 0.15f).Normalised;
            var across = Vector3.Cross(way, growth.Flat ? Vector3.UnitY + 0.55f * Rand() : Rand()).Normalised;
            Sprays.Add(new Spray(place, way, across,
                growth.Spray * Chance(0.7f, 1.15f) * MathF.Min(1, 0.45f + length * 0.45f), pictures + random.Next(2)));
        }
    }

    // ---- pieces ----

    float Chance(float from, float to) => from + random.NextSingle() * (to - from);
    Vector3 Rand() => new Vector3(Chance(-1, 1), Chance(-1, 1), Chance(-1, 1)) + new Vector3(0.001f, 0, 0);

    static Vector3 Away(Vector3 along, float degrees, float around)
    {
        var side = Vector3.Cross(along, MathF.Abs(along.Y) > 0.9f ? Vector3.UnitX : Vector3.UnitY).Normalised;
        return Rotations.Around(along, around) * (Rotations.Around(side, degrees) * along);
    }

    Wood Bough(Vector3 from, Vector3 way, float length, float thick, int order, float crooked, float rise)
    {
        var steps = order == 0 ? 12 : order == 1 ? 6 : 3;
        var path = new Vector3[steps + 1];
        var radii = new float[steps + 1];
        path[0] = from;
        radii[0] = thick;
        for (var i = 1; i <= steps; i++)
        {
            way = (way + Rand() * crooked * 0.5f + Vector3.UnitY * rise / steps * 1.6f).Normalised;
            if (order == 0) way = (way + Vector3.UnitY * 0.35f).Normalised;
            path[i] = path[i - 1] + way * length / steps;
            radii[i] = MathF.Max(thick * MathF.Pow(1 - (float)i / steps, 0.85f), 0.004f);
        }
        return new Wood(path, radii, order);
    }

    /// <summary>Only the first part of it, up to where it broke.</summary>
    static Wood Snap(Wood wood, float share)
    {
        var steps = Math.Max(2, (int)MathF.Ceiling(share * (wood.Path.Length - 1)));
        var path = new Vector3[steps + 1];
        var radii = new float[steps + 1];
        for (var i = 0; i <= steps; i++)
        {
            var (place, _, thick) = On(wood, share * i / steps);
            path[i] = place;
            radii[i] = thick;
        }
        return new Wood(path, radii, wood.Order, Torn: true);
    }

    static (Vector3 Place, Vector3 Along, float Thick) On(Wood wood, float t)
    {
        var at = Math.Clamp(t, 0, 0.9999f) * (wood.Path.Length - 1);
        var i = (int)at;
        return (Vector3.Lerp(wood.Path[i], wood.Path[i + 1], at - i), (wood.Path[i + 1] - wood.Path[i]).Normalised,
            float.Lerp(wood.Radii[i], wood.Radii[i + 1], at - i));
    }
}
