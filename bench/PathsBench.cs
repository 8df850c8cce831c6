namespace Lorvex.Bench;

/// <summary>Ways on foot over 400 x 400 m of rolling ground with 2,000 things in the way, open and with trenches across it.</summary>
public sealed class PathsBench : Bench
{
    const float Side = 400;

    Random random = null!;
    HeightGrid grid = null!;
    (Vector3 From, Vector3 To)[] ways = [];

    public override void Run()
    {
        Open("-headless");
        Scenes.Add("paths", static () => { });
        Nav.SetCost(0, 4);
        Nav.SetCost(3, 1);
        MeasureMesh(trenches: 0);
        MeasurePaths("over open ground");
        MeasureMesh(trenches: 5);
        MeasurePaths("across trenches");
        MeasureParking();
    }

    void MeasureMesh(int trenches)
    {
        Scenes.Load("paths");
        do Engine.RunFrame();
        while (Scenes.Loading);

        random = new Random(3);
        grid = new HeightGrid(501, 501, 0.8f);
        for (var i = 0; i < grid.Rows; i++)
            for (var j = 0; j < grid.Columns; j++)
                grid[i, j] = Perlin.Noise(i * 0.02f, j * 0.02f) * 8 + Perlin.Noise(i * 0.2f, j * 0.2f) * 0.5f;
        var areas = new List<NavBox>();
        for (var trench = 0; trench < trenches; trench++) Dig(grid, 40 + trench * 80, areas);
        grid.Changed();
        new Node("ground").Add<GroundCollider>().Grid = grid;
        for (var i = 0; i < 2000; i++)
        {
            var thing = new Node("thing") { Position = Somewhere() + new Vector3(0, 0.5f, 0),
                Rotation = Rotations.Euler(0, random.Next(360), 0) }.Add<BoxCollider>();
            thing.Size = new Vector3(0.5f + random.NextSingle() * 5, 2, 0.5f + random.NextSingle() * 3);
        }

        var box = new Bounds(new Vector3(0, -12, 0), new Vector3(Side, 20, Side));
        var solids = new List<Collider>();
        Physics.FindStanding(box, solids);
        var walker = new Walker();
        var cells = (int)(Side / walker.Cell);
        var heights = 0f;
        Compare($"a mesh with 2,000 things and {trenches} trenches", () => Nav.Build(box, walker, solids, areas),
            "asking the ground's height in every cell", () =>
        {
            for (var z = 0; z < cells; z++)
                for (var x = 0; x < cells; x++)
                    heights += grid.HeightAt(new Vector3(x, 0, z) * walker.Cell);
        }, rounds: 4);
    }

    Vector3 Somewhere()
    {
        var at = new Vector3(random.NextSingle() * Side, 0, random.NextSingle() * Side);
        return at with { Y = grid.HeightAt(at) };
    }

    /// <summary>Between points 200 m apart; what starts on top of a thing leads nowhere and doesn't count.</summary>
    void MeasurePaths(string where)
    {
        ways = new (Vector3, Vector3)[200];
        var corners = new Vector3[64];
        for (var i = 0; i < ways.Length;)
        {
            var start = Somewhere();
            var end = start + Rotations.Euler(0, random.Next(360), 0).Forward * 200;
            if (grid.Inside(end) && Nav.Path(start, end with { Y = grid.HeightAt(end) }, corners, out var count) == PathKind.Complete)
                ways[i++] = (corners[0], corners[count - 1]);
        }

        var length = 0f;
        void Look()
        {
            foreach (var (from, to) in ways) Physics.Ray(from + new Vector3(0, 6, 0), to - from, 200, out _);
        }
        Compare($"a path of 200 m {where}", () =>
        {
            length = 0;
            foreach (var (from, to) in ways)
            {
                Nav.Path(from, to, corners, out var count);
                for (var i = 1; i < count; i++) length += Vector3.Distance(corners[i - 1], corners[i]);
            }
        }, "a ray as long", Look, ways.Length, rounds: 10);
        Console.WriteLine($"    {length / ways.Length:0} m to walk");
        Compare("the nearest point, 3 m around", () =>
        {
            foreach (var (from, _) in ways) Nav.Nearest(from + new Vector3(0.3f, 0.5f, 0.2f), 3, out _);
        }, "a ray of 200 m", Look, ways.Length);
    }

    /// <summary>Cars drive off, and up again.</summary>
    void MeasureParking()
    {
        var cars = ways.Take(80).Select(way => new Node("car") { Position = way.From }.Add<NavBlock>()).ToArray();
        foreach (var car in cars) car.Size = new Vector3(2.4f, 1.5f, 5);
        Compare("the first question after a car was parked", () =>
        {
            var car = cars[random.Next(cars.Length)];
            car.Enabled = false;
            Nav.Nearest(ways[0].From, 5, out _);
            car.Enabled = true;
            while (!car.Standing) Engine.RunFrame();
            Nav.Nearest(ways[0].From, 5, out _);
        }, "as many frames", () =>
        {
            for (var i = 0; i < 16; i++) Engine.RunFrame();
        });
    }

    /// <summary>A trench along z with bends, 1.9 m deep; every fifty metres a ramp leads out of it for as long as a man.</summary>
    static void Dig(HeightGrid grid, float x, List<NavBox> areas)
    {
        var last = Vector3.Zero;
        for (var z = 10f; z < Side - 10; z += 0.4f)
        {
            var at = new Vector3(x + MathF.Abs(z % 14 - 7) * 0.6f, 0, z);
            var (i, j) = ((int)(at.X / grid.Cell), (int)(z / grid.Cell));
            var deep = MathF.Min(1.9f, MathF.Abs(z % 50 - 25) * 0.45f);
            var top = Perlin.Noise(i * 0.02f, j * 0.02f) * 8;
            for (var across = 0; across < 3; across++) grid[i + across, j] = MathF.Min(grid[i + across, j], top - deep);
            if (z % 7 > 0.4f) continue;
            var way = at - last;
            if (last != Vector3.Zero) areas.Add(new NavBox((at + last) / 2 + new Vector3(0.8f, top - 1, 0), Rotations.Look(way),
                new Vector3(2.3f, 3.4f, way.Length() + 1.2f), 3));
            last = at;
        }
    }
}
