namespace Lorvex.Art;

/// <summary>Sacks full of earth: sewn at one end, tied at the other, flat below, and never two alike.</summary>
static class Sandbags
{
    public static readonly float Long = LXMeasures.Sandbag.X, Tall = LXMeasures.Sandbag.Y, Deep = LXMeasures.Sandbag.Z;

    /// <summary>Along x; the origin is the middle of its underside.</summary>
    public static Shape Bag(Random random)
    {
        float Chance(float from, float to) => from + (to - from) * random.NextSingle();
        var full = Chance(0.92f, 1.08f);
        var droop = Chance(-0.012f, 0.012f);
        var turn = random.Next(2) == 0 ? 1 : -1;
        var lean = Chance(0, 9);
        var rings = new List<Vector3[]>();
        // a flat pillow, from the sewn end, whose corners stand out like ears, to the neck that was folded under it
        foreach (var (x, wide, tall) in new[] { (-0.53f, 0.86f, 0.1f), (-0.5f, 0.94f, 0.42f), (-0.43f, 0.97f, 0.8f), (-0.28f, 1, 0.97f),
            (0, 1, 1.02f), (0.26f, 0.99f, 0.98f), (0.41f, 0.94f, 0.84f), (0.48f, 0.84f, 0.56f), (0.51f, 0.66f, 0.2f) })
            rings.Add([.. Enumerable.Range(0, 14).Select(i =>
            {
                var (sin, cos) = MathF.SinCos(i * MathF.Tau / 14);
                // full sides; folds run into the neck
                var side = new Vector2(MathF.Sign(cos) * MathF.Pow(MathF.Abs(cos), 0.6f), MathF.Sign(sin)
                    * MathF.Pow(MathF.Abs(sin), 0.6f));
                var fold = 1 + 0.12f * MathF.Cos(i * 2.7f + lean) * Paints.Smooth(0.2f, 0.46f, x);
                var lump = 1 + 0.07f * Noise.Hills(new Vector3(x * 6 + lean, i * 0.9f, lean * 3));
                var y = side.Y * Tall / 2 * 1.16f * tall * fold * lump * full;
                return new Vector3(x * Long * turn, MathF.Max(y, -Tall * 0.5f) + Tall / 2 + droop * x * 2 - 0.02f
                    * Paints.Smooth(0.4f, 0.56f, x), side.X * Deep / 2 * wide * fold * lump);
            })]);
        return Plating.Outward(Solids.Loft(rings, caps: true, crease: 180)).Smooth(100);
    }

    /// <summary>Laid on each other, each course half a bag further and a little back; who laid them had no ruler.</summary>
    public static Shape Wall(int seed, float yard, params int[] courses)
    {
        var random = new Random(seed);
        var wall = new Shape();
        for (var course = 0; course < courses.Length; course++)
            for (var i = 0; i < courses[course]; i++)
            {
                var x = (i - (courses[course] - 1) / 2f) * Long * LXMeasures.BagBeside + (random.NextSingle() - 0.5f) * 0.05f;
                // one or two lie across
                var across = courses[course] > 2 && random.Next(7) == 0;
                wall.Add(Dyed(Bag(random).Turn(0, (across ? 84 : 0) + random.Next(-7, 8), 2 * random.NextSingle() - 1), random)
                    .Move(x, course * Tall * LXMeasures.BagAbove - yard, course * -0.02f + (random.NextSingle() - 0.5f) * 0.04f));
            }
        return wall;
    }

    /// <summary>Hemp, green plastic, and what rain and mud made of both.</summary>
    public static Shape Dyed(Shape bag, Random random)
    {
        var pale = 0.8f + 0.4f * random.NextSingle();
        var color = (random.Next(5) == 0 ? new Vector3(0.15f, 0.165f, 0.105f) : new(0.27f, 0.225f, 0.145f)) * pale;
        return bag.Of("sack").Change(corner => corner with
        {
            Uv = new Vector2(corner.Position.X, corner.Position.Y + corner.Position.Z) * 1.4f,
            Color = new(color * (0.7f + 0.3f * Paints.Smooth(0, 0.1f, corner.Position.Y)), 1),
        });
    }
}
