namespace Lorvex.Tests;

/// <summary>Bodies that drones wear.</summary>
public sealed class ModelsTests : InWorld
{
    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    public void EveryDroneIsSeenInTheMiddleOfItsFrame(int kind)
    {
        var frame = new Node("frame") { Position = new(2, 30, 4), Layer = 5 };
        var drone = LXModels.Drone(frame, LXDroneKind.Get(kind), out var top)!;
        var seen = Bounds.None;
        foreach (var part in drone.GetAllBelow<MeshRenderer>())
        {
            seen.Add(part.WorldBounds);
            Assert.Equal((5, ShadowMode.Off), (part.Node.Layer, part.Shadows));
        }
        Assert.InRange(seen.Max.Y - frame.Position.Y, top - 0.05f, top + 0.05f);
        Assert.InRange(seen.Size.X, 0.2f, 0.7f);
        Assert.Empty(drone.GetAllBelow<Collider>());
        // a camera drone carries nothing that goes off; the others turn their propellers against each other
        Assert.Equal(kind != 3, drone.Find(node => node.Name.Contains("arhead"))?.Active ?? false);
        if (kind != 3) Assert.Equal(0, drone.GetAllBelow<LXPovProp>().Sum(propeller => propeller.Dir));
        Assert.Equal(kind == 2, drone.Find("LX fiber out") != null);
    }

    /// <summary>Who shoots over sandbags hits nothing that he doesn't see, and who lies behind them is hidden and safe.</summary>
    [Theory]
    [InlineData("Trench/bags")]
    [InlineData("Trench/bags_2")]
    [InlineData("Trench/bags_3")]
    public void SandbagsStopBulletsWhereTheyAre(string name)
    {
        const float step = 0.1f;
        var bags = Resources.Get<Model>("Lorvex/Models/" + name)!.Spawn(null);
        var corners = bags.GetAllBelow<MeshRenderer>().SelectMany(static seen => seen.Mesh!.Positions).ToList();
        (float Left, float Right, float Top)[] blocks = Array.Find(LXMeasures.Piles, pile => name.EndsWith('/' + pile.Name)) is { } pile
            ? [.. pile.Blocks().Select(static block => (-block.Long / 2, block.Long / 2, block.Top))]
            : [.. bags.GetAllBelow<BoxCollider>().Select(static box => (box.Bounds.Min.X, box.Bounds.Max.X, box.Bounds.Max.Y))];
        for (var x = -1.8f; x < 1.8f; x += step)
        {
            var solid = blocks.Where(block => block.Left < x && block.Right > x).Select(static block => block.Top).DefaultIfEmpty(0).Max();
            // where a bag ends, one beside it counts
            var least = MathF.Min(Seen(x - 0.3f), MathF.Min(Seen(x), Seen(x + 0.3f)));
            Assert.True(solid < Seen(x) + 0.06f && solid > least - 0.15f, $"at {x:0.0} one sees {Seen(x):0.00} and hits {solid:0.00}");
        }

        float Seen(float x) =>
            corners.Where(corner => MathF.Abs(corner.X - x) < 0.16f).Select(static corner => corner.Y).DefaultIfEmpty(0).Max();
    }
}
