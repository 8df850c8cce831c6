using static Lorvex.Art.Gear;

namespace Lorvex.Art;

/// <summary>What vehicles roll on. Built around the axle, which runs along x; the outside looks to -x, as on the left.</summary>
static class Wheels
{
    static readonly Quaternion outside = Rotations.Euler(0, -90, 0);

    /// <summary>Turned on a lathe: radius, and how far out it lies.</summary>
    public static Shape Turned(int sides, params (float Radius, float Out)[] profile) => Solids.Lathe(sides, profile).Smooth(42)
        .Turn(outside);

    /// <summary>Things in a ring around the axle; each is built at the top.</summary>
    public static Shape Ring(int count, Shape top, float start = 0)
    {
        var all = new Shape().Use("");
        for (var i = 0; i < count; i++) all.Add(top.Copy().Turn(Rotations.Euler((i + start) * 360f / count, 0, 0)));
        return all;
    }

    /// <summary>A tyre for mud: lugs to both sides in turn, which reach over the shoulder.</summary>
    /// <param name="lean">Degrees by which lugs are set askew.</param>
    public static Shape Tyre(float radius, float wide, float rim, int lugs, float deep = 14, float lean = 18)
    {
        var half = wide / 2;
        var body = radius - deep;
        var tyre = Of("rubber", Turned(28, (rim, -half * 0.8f), (rim + 14, -half * 0.9f), ((rim + body) / 2, -half),
            (body - 30, -half * 0.97f),
            (body, -half * 0.74f), (body, half * 0.74f), (body - 30, half * 0.97f), ((rim + body) / 2 + 12, half),
                ((rim + body) / 2, half * 0.96f), (rim + 30, half * 0.95f), (rim + 14, half * 0.86f),
            (rim, half * 0.8f)));
        var tall = MathF.Tau * radius / lugs * 0.46f;
        foreach (var side in new[] { -1, 1 })
        {
            var lug = Solids.Loft([
                [new(0, body - 6, -tall / 2), new(0, body - 6, tall / 2), new(0, radius, tall * 0.4f), new(0, radius, -tall * 0.4f)],
                [new(half * 0.84f, body - 8, -tall / 2), new(half * 0.84f, body - 8, tall / 2), new(half * 0.84f, radius - 4, tall * 0.4f),
                    new(half * 0.84f, radius - 4, -tall * 0.4f)],
                [new(half, body - 52, -tall / 2), new(half, body - 52, tall / 2), new(half * 0.98f, body - 26, tall * 0.4f),
                    new(half * 0.98f, body - 26, -tall * 0.4f)]], caps: false, crease: 30);
            lug.Bend(p => p + new Vector3(0, 0, p.X * MathF.Tan(lean * Angles.ToRadians)));
            if (side < 0) lug.Mirror();
            tyre.With("rubber", Ring(lugs, lug.Smooth(30), side < 0 ? 0 : 0.5f));
        }
        return tyre;
    }

    /// <summary>A pressed rim that lies deep in its tyre, held by nuts; heavy ones have a ring of bolts around.</summary>
    public static Shape Rim(string paint, float rim, float wide, int nuts, float dish = 0.5f, int bolts = 0)
    {
        var half = wide / 2;
        var lip = half * 0.82f;
        var deep = half * (0.82f - 1.3f * dish);
        var disc = Of(paint, Turned(28, (rim + 6, lip - 12), (rim + 10, lip), (rim - 6, lip + 4), (rim - 14, lip - 16),
            (rim - 26, deep + 26), (rim - 44, deep), (rim * 0.66f, deep - 4), (rim * 0.54f, deep + 20), (rim * 0.4f, deep + 22),
            (rim * 0.38f, deep + 16), (0, deep + 16)),
            Turned(20, (rim, -half * 0.8f), (rim - 8, -half * 0.8f), (rim * 0.5f, -half * 0.5f), (0, -half * 0.5f)).Flip());
        disc.With("iron", Turned(12, (rim * 0.3f, deep + 10), (rim * 0.28f, deep + 46), (rim * 0.2f, deep + 62), (0, deep + 64)),
            Ring(nuts, Turned(6, (13, 0), (12, 15), (0, 16)).Move(-deep - 20, rim * 0.47f, 0)));
        if (bolts > 0) disc.With("iron", Ring(bolts, Turned(5, (9, 0), (8, 10), (0, 11)).Move(-lip + 14, rim - 20, 0)));
        // holes in the disc
        return disc.With("black", Ring(Math.Max(5, nuts - 2), Turned(8, (rim * 0.07f, 0), (0, 1)).Move(-deep - 2, rim * 0.75f, 0), 0.5f));
    }

    /// <summary>Of a tank: two discs with rubber around, a cap in the middle.</summary>
    public static Shape RoadWheel(string paint, float radius, float wide, int ribs, float tyre = 45)
    {
        var half = wide / 2;
        var rim = radius - tyre;
        var wheel = Of(paint, Turned(20, (rim, half * 0.94f), (rim - 22, half * 0.94f), (rim - 34, half * 0.62f),
            (rim * 0.5f, half * 0.34f),
            (rim * 0.38f, half * 0.5f), (rim * 0.36f, half * 0.96f), (rim * 0.3f, half * 1.06f), (0, half * 1.08f)),
            Turned(16, (0, -half * 0.9f), (rim, -half * 0.9f), (rim, half * 0.9f)));
        foreach (var side in new[] { -1, 1 })
        {
            // a gap between them, where the horns of the belt run
            var (from, to) = (side * half * 0.14f, side * half);
            var (near, far) = side > 0 ? (from, to) : (to, from);
            wheel.With("rubber", Turned(22, (rim - 4, near), (radius - 8, near), (radius, near + 8), (radius, far - 8), (radius - 8, far),
                (rim - 4, far)));
        }
        if (ribs > 0) wheel.With(paint, Ring(ribs, Solids.Box(half * 0.5f, rim * 0.52f, 18, 0).Move(-half * 0.45f, rim * 0.68f, 0)));
        return wheel.With("iron", Ring(8, Turned(6, (10, 0), (9, 9), (0, 10)).Move(-half * 0.9f, rim * 0.22f, 0)));
    }

    /// <summary>Arms, springs and an axle below the floor, for those who look.</summary>
    public static void Axles(this Coach coach, float aside, float radius, float floor, params float[] axles)
    {
        foreach (var z in axles)
        {
            coach.Add("iron", Solids.Cylinder(46, aside * 2 - 160, 10, 4).Turn(0, 90, 0).Move(0, radius, z),
                Solids.Lathe(14, (0, -130), (90, -110), (150, -50), (150, 50), (90, 110), (0, 130)).Move(60, radius, z));
            coach.Both("iron", Solids.Cylinder(38, MathF.Max(120, floor - radius + 60), 10, 3).Turn(90, 0, 0)
                .Move(aside - 210, (floor + radius) / 2, z), Solids.Box(70, 26, 640, 4).Move(aside - 300, radius + 78, z));
        }
    }
}
