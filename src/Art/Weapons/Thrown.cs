using static Lorvex.Art.Metalwork;

namespace Lorvex.Art;

/// <summary>Hand grenades, upright. The pin's ring is a piece of its own: it is gone once they fly.</summary>
public static class Thrown
{
    public static IEnumerable<(string Path, Func<Workpiece> Build)> All =>
        [("Lorvex/Grenade/rgd5", Fragments), ("Lorvex/Private/grenade_m18", Smoke)];

    [Recipes]
    static IEnumerable<Recipe> Recipes() => All.Select(one => Workpiece.ToMake(one.Path, one.Build));

    static Shape Upright(int sides, params (float Radius, float Height)[] profile) =>
        Solids.Lathe(sides, profile).Smooth(45).Turn(-90, 0, 0);

    /// <summary>An egg of two pressed halves with a ribbed seam.</summary>
    static Workpiece Fragments()
    {
        var grenade = new Workpiece("body")
            .Add("shell green", Upright(24, (0, 0), (15, 0.4f), (17, 2), (22, 7), (26.4f, 15), (28.4f, 25), (28.8f, 33),
                (29.6f, 34), (29.6f, 40),
            (28.8f, 41), (28.4f, 48), (26.2f, 58), (21.5f, 67), (15, 73), (12, 75), (12, 78), (0, 78)));
        return grenade.Fuse(78, 12);
    }

    /// <summary>A can with holes in its lid and a pale band that tells the colour.</summary>
    static Workpiece Smoke()
    {
        var grenade = new Workpiece("body")
            .Add("shell green", Upright(28, (0, 1), (27, 1), (29, 0), (31, 0.6f), (31.5f, 3), (30.6f, 4.6f), (30.6f, 102), (31.5f, 103.5f),
            (31.5f, 106), (30, 107.4f), (28, 106.4f)))
            .Add("white", Upright(28, (28, 106.4f), (14, 106.6f), (14, 110), (0, 110)),
                Upright(28, (30.7f, 66), (30.9f, 66.4f), (30.9f, 80), (30.7f, 80.4f)));
        for (var i = 0; i < 4; i++) grenade.Add("rubber", Upright(8, (3.4f, 106.6f), (0, 107)).Move(21, 0, 0).Turn(0, 45 + i * 90, 0));
        return grenade.Fuse(110, 14);
    }

    /// <summary>The fuse's neck, the lever that the hand holds down along the side, pin and ring.</summary>
    static Workpiece Fuse(this Workpiece grenade, float foot, float radius)
    {
        grenade.Add("parts", Upright(14, (radius - 2, foot - 2), (radius - 2, foot + 4), (8, foot + 6), (8, foot + 22), (6.5f, foot + 24),
            (0, foot + 24)), Block(0, foot + 19, 2, 13, 12, 20, 1.5f));
        grenade.Add("shell green",
            Solids.Strap(Solids.Curve(3, new(0, foot + 25, -7), new(0, foot + 27, 3), new(0, foot + 25, 12), new(0, foot + 8, 19),
            new(0, foot - 12, 30), new(0, foot - 34, 33), new(0, foot - 54, 33.5f)), 12, 1.4f, Vector3.UnitY));
        grenade.Add("bright", Pin(-2, foot + 19, 1.3f, 22, 6, 0));
        var ring = Enumerable.Range(0, 17)
            .Select(i => new Vector3(0, MathF.Cos(i * MathF.Tau / 16) * 13, MathF.Sin(i * MathF.Tau / 16) * 13)).ToArray();
        return grenade.Begin("Ring").Add("bright", Solids.Tube(ring, 1.1f, 6, caps: false).Turn(0, 12, 0).Move(-12, foot + 7, -2));
    }
}
