namespace Lorvex.Art;

/// <summary>What people in villages have behind their houses.</summary>
static class Outbuildings
{
    public static readonly Dictionary<string, Action<House>> All = new()
    {
        ["bench"] = Bench, ["hayrick"] = Hayrick, ["kennel"] = Kennel, ["ladder"] = Ladder, ["privy"] = Privy,
        ["scrap"] = Scrap, ["shed"] = Shed,
            ["washing"] = Washing, ["woodpile"] = Woodpile,
    };

    const string Grey = "wood walls|grey planks";
    const string Timber = "wood walls|timber";
    const string Slate = "roof slate stone|slate";
    static readonly Vector2 sheet = new(1.1f, 1.6f);

    /// <summary>By the gate, for the evening.</summary>
    static void Bench(House yard)
    {
        yard.Beam(Timber, new(-0.9f, 0.45f, 0), new(0.9f, 0.43f, 0.02f), 0.3f, 0.05f);
        foreach (var x in new[] { -0.65f, 0.65f }) yard.Rod("wood post|timber", new(x, -0.3f, 0), new(x, 0.42f, 0), 0.08f, 9);
        yard.Stop(Timber, new(0, 0.23f, 0), new(1.8f, 0.46f, 0.3f));
    }

    static void Hayrick(House yard)
    {
        var rick = Solids.Lathe(18, (1.55f, -0.2f), (1.75f, 0.5f), (1.7f, 1.1f), (1.25f, 1.9f), (0.6f, 2.5f), (0, 2.75f)).Turn(-90, 0, 0)
            .Bend(at => at * (1 + 0.16f * Noise.Rough(at * 1.3f, 3)) + new Vector3(0.1f * at.Y, 0, 0)).Smooth(70);
        yard.Put("hay sand|hay", rick, loose: false);
        yard.Rod("wood post|timber", new(0.2f, 2.3f, 0), new(0.32f, 3.3f, 0.05f), 0.04f);
        yard.Solids.Add(("hay sand", new(Model.SolidShape.Cylinder, new(0.05f, 1, 0), Quaternion.Identity, new(3.1f, 2.2f, 3.1f))));
    }

    static void Kennel(House yard)
    {
        yard.Wall(new(0.4f, 0.55f), new(-0.4f, 0.55f), 0, 0.7f, 0.03f, Grey, Timber, Timber, [new(0.4f, 0.05f, 0.36f, 0.48f)]);
        yard.Wall(new(-0.4f, -0.55f), new(0.4f, -0.55f), 0, 0.7f, 0.03f, Grey, Timber, Timber, []);
        foreach (var (from, to) in new[] { (new Vector2(-0.4f, 0.52f), new Vector2(-0.4f, -0.52f)),
            (new(0.4f, -0.52f), new(0.4f, 0.52f)) }) yard.Wall(from, to, 0, 0.7f, 0.03f, Grey, Timber, Timber, []);
        foreach (var side in new[] { -1, 1 }) yard.Beam(Slate, new(side * 0.27f, 0.83f, -0.7f), new(side * 0.27f, 0.83f, 0.7f), 0.66f,
            0.02f, new(side * 0.5f, 1, 0));
        // his chain still lies there
        for (var i = 0; i < 12; i++) yard.Beam("metal chain|rust", new(0.3f + i * 0.09f, 0.02f, 0.8f + 0.12f * MathF.Sin(i)),
            new(0.39f + i * 0.09f, 0.02f, 0.8f + 0.12f * MathF.Sin(i + 1)), 0.02f, 0.02f);
    }

    /// <summary>It leans on the wall ahead of it: somebody mended his roof.</summary>
    static void Ladder(House yard)
    {
        const float tall = 3;
        const float lean = 0.24f;
        foreach (var x in new[] { -0.22f, 0.22f }) yard.Rod("wood post|timber", new(x, -0.05f, 0), new(x, tall, tall * lean), 0.032f);
        for (var height = 0.3f; height < tall - 0.1f; height += 0.32f)
            yard.Rod("wood post|timber", new(-0.23f, height, height * lean), new(0.23f, height, height * lean), 0.018f);
    }

    static void Privy(House yard)
    {
        yard.Wall(new(0.6f, 0.6f), new(-0.6f, 0.6f), 0.1f, 2.15f, 0.03f, Grey, Timber, Timber, [new(0.6f, 0.1f, 0.75f, 1.85f)]);
        yard.Wall(new(-0.6f, -0.6f), new(0.6f, -0.6f), 0.1f, 1.9f, 0.03f, Grey, Timber, Timber, []);
        foreach (var (from, to) in new[] { (new Vector2(-0.6f, 0.57f), new Vector2(-0.6f, -0.57f)), (new(0.6f, -0.57f), new(0.6f, 0.57f)) })
            yard.Wall(from, to, 0.1f, 2.15f, 0.03f, Grey, Timber, Timber, [], u => 1.9f + 0.25f * (from.X < 0 ? 1.14f - u : u) / 1.14f);
        yard.Beam(Slate, new(0, 1.9f, -0.8f), new(0, 2.24f, 0.85f), 1.5f, 0.02f);
        yard.Block(Timber, new(-0.58f, -0.4f, -0.58f), new(0.58f, 0.14f, 0.58f), solid: true);
        yard.Block(Timber, new(-0.57f, 0.14f, -0.57f), new(0.57f, 0.55f, -0.05f), solid: true);
        // the door with its little heart hangs open
        var hinge = new Vector3(-0.38f, 0.12f, 0.62f);
        yard.Beam(Grey, hinge + new Vector3(-0.12f, 0, 0.34f), hinge + new Vector3(-0.14f, 1.8f, 0.36f), 0.72f, 0.03f, new(1, 0, 0.35f));
        yard.Quad("wood hole|charred", new(-0.47f, 1.62f, 0.98f), new(-0.53f, 1.62f, 0.83f), new(-0.53f, 1.75f, 0.83f),
            new(-0.47f, 1.75f, 0.98f), new(1, 0, -0.35f));
    }

    /// <summary>Tyres, a barrel, a bathtub: it may come in useful.</summary>
    static void Scrap(House yard)
    {
        foreach (var (x, y, z, lean) in new[] { (-0.7f, 0.11f, 0.1f, 0f), (-0.68f, 0.33f, 0.12f, 3), (-0.72f, 0.55f, 0.08f, -3),
            (-0.1f, 0.36f, 0.75f, 68) })
            yard.Put("metal tyre|rubber", Solids.Lathe(18, (0.2f, -0.1f), (0.33f, -0.1f), (0.37f, -0.05f), (0.37f, 0.05f), (0.33f, 0.1f),
                (0.2f, 0.1f), (0.18f, 0)).Turn(90 - lean, 0, 0).Move(x, y, z), loose: false);
        yard.Put("metal barrel|blue iron", Solids.Lathe(18, (0, -0.05f), (0.29f, -0.05f), (0.3f, 0.28f), (0.29f, 0.3f), (0.3f, 0.58f),
            (0.29f, 0.85f), (0.26f, 0.83f), (0, 0.83f)).Turn(-90, 0, 0).Move(0.25f, 0, -0.2f), loose: false);
        yard.Put("metal bath|white iron", Solids.Cushion(new(0.7f, 0.5f, 1.5f), 0.2f).Turn(0, 18, 172).Move(1.2f, 0.24f, 0.2f),
            loose: false);
        for (var i = 0; i < 6; i++) yard.Beam(i % 2 == 0 ? "metal pieces|rust" : Timber, new(0.4f + i * 0.11f, 0.05f + i * 0.02f, 0.9f),
            new(-0.4f + i * 0.2f, 0.06f + i * 0.03f, 2.1f), 0.08f, 0.03f);
        yard.Stop("metal barrel", new(-0.7f, 0.33f, 0.1f), new(0.7f, 0.66f, 0.7f));
        yard.Stop("metal barrel", new(0.25f, 0.42f, -0.2f), new(0.55f, 0.85f, 0.55f));
        yard.Stop("metal barrel", new(1.2f, 0.25f, 0.2f), new(0.75f, 0.5f, 1.5f), Rotations.Euler(0, 18, 0));
    }

    /// <summary>For hens, tools and a motorcycle; one can go in, at the front, and through a board at the back.</summary>
    static void Shed(House yard)
    {
        const float x = 2.1f;
        const float z = 1.5f;
        const float tall = 2.1f;
        const float high = 2.65f;
        yard.Wall(new(x, z), new(-x, z), 0, high, 0.04f, Grey, Timber, Timber, [new(1.3f, 0, 1.2f, 1.95f), new(3.1f, 1, 0.6f, 0.5f)]);
        yard.Wall(new(-x, -z), new(x, -z), 0, tall, 0.04f, Grey, Timber, Timber, [new(3.2f, 0, 0.9f, 1.75f)]);
        foreach (var side in new[] { -1, 1 })
        {
            var (from, to) = side < 0 ? (new Vector2(-x, z - 0.04f), new Vector2(-x, 0.04f - z)) : (new(x, 0.04f - z), new(x, z - 0.04f));
            yard.Wall(from, to, 0, high, 0.04f, Grey, Timber, Timber, [], u => tall + (high - tall) * (side < 0 ? 2.92f - u : u) / 2.92f);
        }
        yard.Slope(Slate, new(x + 0.25f, tall - 0.04f, -z - 0.3f), new(-x - 0.25f, tall - 0.04f, -z - 0.3f),
            new(x + 0.25f, high + 0.07f, z + 0.35f), new(-x - 0.25f, high + 0.07f, z + 0.35f), sheet, [new(1.1f, -0.2f, 0.9f)], 0.04f);
        yard.Block("concrete base|concrete", new(-x, -0.8f, -z), new(x, 0.01f, z), solid: true);
        yard.Beam(Grey, new(x - 0.62f, 0.04f, z + 0.55f), new(x - 0.66f, 1.9f, z + 0.5f), 1.1f, 0.035f, new(1, 0, 0.25f));
        // a workbench, shelves, a heap of something
        yard.Block(Timber, new(-x + 0.1f, 0.8f, -1), new(-x + 0.7f, 0.86f, 1), solid: true);
        foreach (var at in new[] { -0.9f, 0.9f }) yard.Beam(Timber, new(-x + 0.6f, 0, at), new(-x + 0.6f, 0.8f, at), 0.07f, 0.07f);
        yard.Block("metal box|green iron", new(-x + 0.15f, 0.86f, -0.5f), new(-x + 0.5f, 1.1f, 0), solid: false);
    }

    /// <summary>Somebody hung out the sheets, and then it began.</summary>
    static void Washing(House yard)
    {
        foreach (var x in new[] { -2f, 2 })
        {
            yard.Rod("wood post|timber", new(x, -0.5f, 0), new(x * 1.03f, 2, 0), 0.05f);
            yard.Stop("wood post", new(x, 1, 0), new(0.12f, 2, 0.12f));
        }
        float Line(float x) => 1.93f - 0.14f * (1 - x * x / 4);
        for (var i = 0; i < 8; i++) yard.Beam("metal wire|iron", new(-2 + i * 0.5f, Line(-2 + i * 0.5f), 0),
            new(-1.5f + i * 0.5f, Line(-1.5f + i * 0.5f), 0), 0.008f, 0.008f);
        foreach (var (from, wide, tall, cloth) in new[] { (-1.7f, 1.3f, 1.25f, "linen"), (-0.2f, 0.5f, 0.65f, "blue accent"),
            (0.5f, 0.9f, 1.1f, "linen") })
            for (var i = 0; i < 8; i++)
            {
                Vector3 At(int k, float down) => new(from + k * wide / 8, Line(from + k * wide / 8) - down,
                    0.05f * down * MathF.Sin(k * 1.5f + from) + 0.12f * down * down);
                foreach (var side in new[] { -1, 1 })
                {
                    yard.Quad("cloth bag|" + cloth, At(i, 0), At(i + 1, 0), At(i + 1, tall / 2), At(i, tall / 2), new(0, 0, side));
                    yard.Quad("cloth bag|" + cloth, At(i, tall / 2), At(i + 1, tall / 2), At(i + 1, tall), At(i, tall), new(0, 0, side));
                }
            }
    }

    /// <summary>Split for a winter that nobody spent here.</summary>
    static void Woodpile(House yard)
    {
        for (var row = 0; row < 9; row++)
            for (var i = 0; i < 17; i++)
            {
                var top = 8.5f - MathF.Pow(MathF.Abs(i - 7) / 9f, 4) * 7;
                if (row > top) continue;
                var at = new Vector3((i - 8) * 0.15f + row % 2 * 0.07f, 0.07f + row * 0.13f, 0);
                yard.Repeat("log", 7, at, 0, () =>
                {
                    var radius = yard.Chance(0.065f, 0.085f);
                    var turn = yard.Chance(0, 360);
                    yard.Put("wood logs|timber", Solids.Extrude(yard.Chance() < 0.5f
                        ? Solids.Circle(radius, 7) : [new(-radius, -radius * 0.6f), new(radius, -radius * 0.6f),
                            new(radius * 0.5f, radius * 0.7f), new(-radius * 0.4f, radius * 0.8f)], yard.Chance(0.42f, 0.5f), 0.004f)
                        .Turn(0, 0, turn).Move(at + new Vector3(0, 0, yard.Chance(-0.03f, 0.03f))), loose: false);
                });
            }
        yard.Beam(Slate, new(-1.4f, 1.2f, 0), new(1.2f, 1.18f, 0), 0.75f, 0.02f);
        // so that the wind leaves it there
        foreach (var x in new[] { -0.95f, 0.1f, 0.85f })
            yard.Beam("brick pieces|brick", new(x, 1.24f, -0.05f), new(x + 0.22f, 1.235f, 0.06f), 0.12f, 0.07f);
        yard.Stop("wood logs", new(0, 0.6f, 0), new(2.6f, 1.2f, 0.48f));
    }
}
