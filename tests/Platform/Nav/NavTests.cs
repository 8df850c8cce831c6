/*
 * Checks Nav on a flat floor: building the mesh, searching ways, area costs and blocks that cut
 * the mesh while the world runs. A test sets up box colliders with Put, then calls Build, which
 * gathers what stands in the box and hands it to Nav, and then asks Path and measures the answer
 * with Length and Near. Colliders set after Build are not in the mesh until it is called again,
 * whereas a NavBlock takes effect as frames pass. The mesh and the costs belong to Nav, not to a
 * test.
 */
namespace Lorvex.Tests;

/// <summary>A level floor of 40 x 40 m around the origin, and what each test puts on it.</summary>
public class NavTests : InWorld
{
    /// <summary>
    /// Reaches well below and above the floor, whose top is at 0, so that the slab at 2.8 m in the
    /// stairs test is inside too.
    /// </summary>
    static readonly Bounds box = new(new Vector3(-20, -6, -20), new Vector3(20, 10, 20));
    /// <summary>
    /// Path slices this by the count it gets, so a way of more than 32 corners would throw.
    /// </summary>
    readonly Vector3[] corners = new Vector3[32];

    /// <summary>
    /// The heading is in degrees about the vertical; size is measured before turning.
    /// </summary>
    static BoxCollider Put(Vector3 centre, Vector3 size, float heading = 0)
    {
        var solid = new Node("solid") { Position = centre, Rotation = Rotations.Euler(0, heading, 0) }.Add(new BoxCollider { Size = size });
        return solid;
    }

    /// <summary>
    /// The centre lies half a metre down, which puts the walkable top at y = 0, the height all
    /// tests count from.
    /// </summary>
    static void PutFloor() => Put(new Vector3(0, -0.5f, 0), new Vector3(40, 1, 40));

    static bool Build(params NavBox[] areas)
    {
        var solids = new List<Collider>();
        Physics.FindStanding(box, solids);
        return Nav.Build(box, new Walker(), solids, areas);
    }

    PathKind Path(Vector3 from, Vector3 to, out Vector3[] way)
    {
        var kind = Nav.Path(from, to, corners, out var count);
        // A range of an array is a copy, so a way stays valid after the next search. The thicket
        // test keeps sixty of them.
        way = corners[..count];
        return kind;
    }

    /// <summary>
    /// Pairs each corner with the one before it; a way of one corner or none has length 0.
    /// </summary>
    static float Length(Vector3[] way) => way.Skip(1).Zip(way, Vector3.Distance).Sum();

    /// <summary>How near the way comes to a point, seen from above.</summary>
    static float Near(Vector3[] way, Vector3 point)
    {
        // With fewer than two corners this stays the result, and any upper limit on it fails. Each
        // leg is sampled in hundredths, so on a 30 m leg the nearest sample may lie 0.15 m along
        // from the true nearest point.
        var nearest = float.MaxValue;
        for (var i = 1; i < way.Length; i++)
            for (var t = 0f; t <= 1; t += 0.01f)
                nearest = MathF.Min(nearest, (Vector3.Lerp(way[i - 1], way[i], t) - point).Flat.Length());
        return nearest;
    }

    [Fact]
    public void WithoutAMeshThereIsNothingAndARemovedMapLeavesNoPathBehind()
    {
        Assert.Equal(PathKind.None, Path(Vector3.Zero, Vector3.One, out _));
        Assert.False(Nav.Nearest(Vector3.Zero, 100, out _));
        Assert.True(Nav.Bounds.Empty);

        PutFloor();
        Assert.True(Build());
        Assert.Equal(PathKind.Complete, Path(new Vector3(-15, 0, 0), new Vector3(15, 0, 0), out var way));
        Assert.Equal(30, Length(way), 0.1f);
        Assert.Equal(2, way.Length);
        // The mesh stops about 0.35 m short of each edge: 40 - 2 * 0.35 = 39.3.
        Assert.Equal(39.3f, Nav.Bounds.Size.X, 0.3f);

        Scenes.Clear();
        Assert.Equal(PathKind.None, Path(new Vector3(-15, 0, 0), new Vector3(15, 0, 0), out _));
        Assert.False(Nav.Nearest(Vector3.Zero, 100, out _));
        Assert.False(Build());
    }

    [Theory]
    [InlineData(0.9f, true)]
    [InlineData(0.5f, false)]
    public void ADoorLetsSomebodyThroughWhoFits(float width, bool fits)
    {
        // wherever the wall stands between the cells, and however it is turned
        for (var i = 0; i < 12; i++)
        {
            Scenes.Clear();
            PutFloor();
            // The two halves are 28 m wide and centred width / 2 + 14 from the gap, so for 0.9
            // their inner ends are at 0.45 on either side. They reach past the floor's edge, which
            // leaves the gap as the only way through. The shift of i * 0.05 moves the gap along
            // the wall.
            var turn = Rotations.Euler(0, i * 23, 0);
            for (var side = -1; side <= 1; side += 2)
                Put(Vector3.Transform(new Vector3(side * (width / 2 + 14) + i * 0.05f, 1.5f, 0), turn), new Vector3(28, 3, 0.2f), i * 23);
            Build();
            var (from, to) = (Vector3.Transform(new Vector3(3, 0, 8), turn), Vector3.Transform(new Vector3(3, 0, -8), turn));
            // For the narrow door any answer but Complete will do.
            Assert.True((Path(from, to, out var way) == PathKind.Complete) == fits, $"turned {i * 23}");
            if (fits) Assert.InRange(Near(way, Vector3.Transform(new Vector3(i * 0.05f, 0, 0), turn)), 0, 0.2f);
        }
    }

    [Fact]
    public void AWayThatEndsBeforeTheGoalEndsAsNearAsOneCanWalk()
    {
        PutFloor();
        // a closed yard around the goal
        foreach (var (x, z, wide, deep) in ((float, float, float, float)[])[(10, 5, 10, 0.3f), (10, -5, 10, 0.3f), (5, 0, 0.3f, 10),
            (15, 0, 0.3f, 10)]) Put(new Vector3(x, 1.5f, z), new Vector3(wide, 3, deep));
        Build();
        // The goal is inside the yard, whose near wall has its outer face at x = 4.85. The way has
        // to end about 0.35 m before that, straight across from the goal.
        Assert.Equal(PathKind.Partial, Path(new Vector3(-15, 0, 2), new Vector3(8, 0, 0), out var way));
        Assert.Equal(new Vector3(4.5f, 0, 0), way[^1], (a, b) => Vector3.Distance(a, b) < 0.2f);
    }

    [Fact]
    public void AGoalBeyondAllMapsLeadsNobodyOffTheMesh()
    {
        PutFloor();
        Build();
        // One goal is finite but far away, the others have infinity or NaN in all three
        // components.
        foreach (var goal in (Vector3[])[new(1e9f, 0, 0), new(float.PositiveInfinity), new(float.NaN)])
        {
            Assert.Equal(PathKind.Partial, Path(Vector3.Zero, goal, out var way));
            Assert.All(way, corner => Assert.True(Nav.Nearest(corner, 0.1f, out _), $"{corner} on the way to {goal}"));
        }
    }

    [Fact]
    public void TheTrenchIsPreferredWhenItCostsLess()
    {
        PutFloor();
        // The strip of area 3 covers z from 5.2 to 6.8 and x from -13 to 13. Straight across costs
        // 30 * 4 = 120; through the strip it is about 2 * 5.6 * 4 + 26 = 71, so the longer way
        // wins.
        Build(new NavBox(new Vector3(0, 0, 6), Quaternion.Identity, new Vector3(26, 3, 1.6f), 3));
        Nav.SetCost(0, 4);
        Nav.SetCost(3, 1);
        Assert.Equal(PathKind.Complete, Path(new Vector3(-15, 0, 0), new Vector3(15, 0, 0), out var way));
        Assert.True(Near(way, new Vector3(0, 0, 6)) < 0.9f, string.Join(" ", way));

        // The areas are a bit mask, here area 3 alone. Its edge is over 5 m away, so a reach of 10
        // finds it and a reach of 4 does not.
        Assert.True(Nav.Nearest(new Vector3(1, 0.9f, 0), 10, out var trench, areas: 1 << 3));
        Assert.Equal(new Vector3(1, 0, 5.3f), trench, (a, b) => Vector3.Distance(a, b) < 0.2f);
        Assert.False(Nav.Nearest(new Vector3(1, 0.9f, 0), 4, out _, areas: 1 << 3));
        // Costs are set on Nav itself, so the raised one is put back for whoever comes next.
        Nav.SetCost(0, 1);
    }

    [Fact]
    public void ABoxBlocksWhileItStandsStill()
    {
        PutFloor();
        // The two walls leave a gap from x = -4 to 4, wide enough for a straight way of two
        // corners. Any other kind of path counts as 0 corners below and fails.
        Put(new Vector3(-12, 1, 0), new Vector3(16, 2, 0.3f));
        Put(new Vector3(12, 1, 0), new Vector3(16, 2, 0.3f));
        Build();
        var (from, to) = (new Vector3(0, 0, -5), new Vector3(0, 0, 5));
        Assert.Equal(2, Path(from, to, out var way) == PathKind.Complete ? way.Length : 0);

        var block = new Node("car") { Position = new Vector3(-1, 0, 0), Rotation = Rotations.Euler(0, 30, 0) }.Add(new NavBlock
        {
            Center = new Vector3(0, 0.7f, 0),
            Size = new Vector3(3, 1.4f, 2),
        });
        // Two frames are too few for a new block to count as standing still, so the way is still
        // straight; after half a second it is cut out.
        Frames(2);
        Assert.Equal(2, Path(from, to, out way) == PathKind.Complete ? way.Length : 0);
        Seconds(0.5f);
        Assert.Equal(PathKind.Complete, Path(from, to, out way));
        Assert.InRange(Length(way), 10.2f, 14);
        Assert.True(Nav.Nearest(block.Node.Position, 3, out var beside));
        // Half the block's depth is 1 m, and the mesh keeps about 0.35 m off it.
        Assert.InRange(Vector3.Distance(beside, block.Node.Position), 1.2f, 1.6f);

        // it fills the gap: the way ends before it; then it drives off
        block.Size = new Vector3(12, 1.4f, 2);
        (block.Node.Position, block.Node.Rotation) = (Vector3.Zero, Quaternion.Identity);
        // Now 12 m wide, the block spans x from -6 to 6 and overlaps both walls. It has moved, so
        // it must stand still again before it cuts.
        Seconds(0.5f);
        Assert.Equal(PathKind.Partial, Path(from, to, out way));
        Assert.InRange(way[^1].Z, -4, -0.5f);
        // Reopening the floor does not wait for the block to rest: two frames are enough.
        block.Node.Position = new Vector3(0, 0, 15);
        Frames(2);
        Assert.Equal(2, Path(from, to, out way) == PathKind.Complete ? way.Length : 0);
    }

    [Fact]
    public void StairsLeadToTheFloorAbove()
    {
        PutFloor();
        // fourteen steps of 0.2 m along x, up to a slab that hangs over the floor
        for (var step = 1; step <= 14; step++) Put(new Vector3(step * 0.3f - 6, step * 0.1f, 0), new Vector3(0.3f, step * 0.2f, 1.6f));
        // The last step ends at x = -1.65 with its top at 2.8, just where the slab begins and just
        // as high.
        Put(new Vector3(2.35f, 2.7f, 0), new Vector3(8, 0.2f, 8));
        Build();
        var below = new Vector3(2, 0, 1);
        var above = new Vector3(2, 2.8f, 1);
        Assert.Equal(PathKind.Complete, Path(below, above, out var way));
        // Start and goal lie one above the other, so only a way that passes the lowest step, at x
        // = -5.7, has really used the stairs.
        Assert.InRange(Near(way, new Vector3(-5.7f, 0, 0)), 0, 1);
        Assert.Equal(2.8f, way[^1].Y, 0.05f);
        // From 1 m up, both the floor and the slab's top, 1.8 m higher, are within reach; the
        // nearer one must win.
        Assert.True(Nav.Nearest(below + new Vector3(0, 1, 0), 2, out var found));
        Assert.Equal(0, found.Y, 0.05f);
    }

    [Fact]
    public void WaysThroughAThicketTouchNothingAndAreTheSameEachTime()
    {
        PutFloor();
        var random = new Random(2);
        Vector3 Somewhere() => new(random.NextSingle() * 38 - 19, 0, random.NextSingle() * 38 - 19);
        for (var i = 0; i < 70; i++)
            Put(Somewhere() + Vector3.UnitY, new Vector3(0.2f + random.NextSingle() * 3, 2, 0.2f + random.NextSingle()), random.Next(360));
        // ToArray fixes the errands. Left lazy, each pass would draw new points from the
        // generator.
        var errands = Enumerable.Range(0, 60).Select(_ => (From: Somewhere(), To: Somewhere())).ToArray();
        Build();
        var ways = errands.Select(errand => (Kind: Path(errand.From, errand.To, out var way), Way: way)).ToArray();
        // Makes sure that the sweep below has real ways to test.
        Assert.True(ways.Count(found => found.Kind == PathKind.Complete) > 40);
        foreach (var (_, way) in ways)
            for (var i = 1; i < way.Length; i++)
            {
                var step = way[i] - way[i - 1];
                // The capsule spans heights 0.38 to 1.62, clear of the floor but within the height
                // of the boxes.
                Assert.False(Physics.Capsule(way[i - 1] + new Vector3(0, 0.5f, 0), way[i - 1] + new Vector3(0, 1.5f, 0), 0.12f, step,
                    step.Length(), out var hit), $"{way[i - 1]} to {way[i]} meets something at {hit.Point}");
            }
        // bodies fall among them and are buried: the floor is cut anew each time, and is as it was in the end
        for (var body = 0; body < 12; body++)
        {
            var block = new Node("body") { Position = Somewhere() }.Add(new NavBlock { Size = new Vector3(2.5f, 0.6f, 1.5f) });
            // Long enough for the block to cut the mesh, so that the searches run on a changed
            // floor before it is restored.
            Seconds(0.5f);
            foreach (var (from, to) in errands) Path(from, to, out _);
            block.Node.Destroy();
            Frames(2);
        }
        foreach (var ((from, to), (kind, before)) in errands.Zip(ways))
        {
            Assert.Equal(kind, Path(from, to, out var way));
            // A floor patched many times may give slightly different corners, so only the length
            // is compared, within 5 %. After a full Build the corners must be equal.
            Assert.InRange(Length(way), Length(before) * 0.95f - 0.01f, Length(before) * 1.05f + 0.01f);
        }
        Build();
        Assert.Equal(ways.Select(found => found.Way),
            errands.Select(errand => Path(errand.From, errand.To, out var way) == PathKind.None ? [] : way));
    }

    [Fact]
    public void TheWayAroundTheEndOfAWallIsHardlyLongerThanItMustBe()
    {
        var random = new Random(6);
        for (var i = 0; i < 40; i++)
        {
            Scenes.Clear();
            PutFloor();
            var end = new Vector3(random.NextSingle() * 16 - 8, 0, random.NextSingle() * 16 - 8);
            var heading = random.Next(360);
            Vector3 Beyond(float x, float z) => end + Vector3.Transform(new Vector3(x, 0, z), Rotations.Euler(0, heading, 0));
            // The wall is 60 m long and centred 30 m behind its end. The other end lies far off
            // the floor, so the way can only go round this one.
            Put(Beyond(0, -30) + new Vector3(0, 1.5f, 0), new Vector3(0.1f, 3, 60), heading);
            Build();
            var (from, to) = (Beyond(-1 - random.NextSingle() * 6, -random.NextSingle() * 5),
                Beyond(1 + random.NextSingle() * 6, -random.NextSingle() * 5));
            Assert.Equal(PathKind.Complete, Path(from, to, out var way));
            // A point 0.36 m past the end stands for the ideal turn. From (-1, -3) to (1, -3) in
            // the wall's frame that gives 2 * 3.5 = 7 m. It is an estimate, so a ratio just below
            // 1 passes too.
            var corner = Beyond(0, 0.36f);
            Assert.InRange(Length(way) / (Vector3.Distance(from, corner) + Vector3.Distance(corner, to)), 0.95f, 1.12f);
        }
    }
}
