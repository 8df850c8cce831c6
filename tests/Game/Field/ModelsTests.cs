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
}
