namespace Lorvex.Tests;

/// <summary>Bodies that vehicles and drones wear.</summary>
public sealed class ModelsTests : InWorld
{
    static LXVehicle Car(int team, float span = 3.2f)
    {
        var car = new Node("car") { Position = new(5, 1, -3) }.Add<LXVehicle>();
        car.Team = team;
        new Node("Model", car.Node).Add<MeshRenderer>().Mesh = Shapes.Cube;
        for (var i = 0; i < 4; i++)
        {
            var at = new Vector3(i % 2 == 0 ? -0.9f : 0.9f, 0.6f, i < 2 ? span / 2 : -span / 2);
            var wheel = new Node($"Wheel {i}", car.Node) { LocalPosition = at }.Add<Wheel>();
            (wheel.Radius, wheel.Travel) = (0.45f, 0.3f);
            new Node("Tyre and rim", new Node($"Wheel model {i}", car.Node) { LocalPosition = at - Vector3.UnitY * 0.15f });
        }
        return car;
    }

    [Fact]
    public void RussiaHasOneArmouredCarAtATime()
    {
        var (first, second) = (Car(1), Car(1));
        Assert.False(LXModels.ClaimTigr(Car(0)));
        Assert.True(LXModels.ClaimTigr(first));
        Assert.False(LXModels.ClaimTigr(second));
        Assert.True(LXModels.IsTigr(first) && !LXModels.IsTigr(second));
        first.Wrecked = true;
        Assert.True(LXModels.ClaimTigr(second));
        second.Node.DestroyNow();
        Assert.True(LXModels.ClaimTigr(Car(1)));
    }

    [Fact]
    public void AModelIsFittedOntoTheWheelsThatTurn()
    {
        var car = Car(1);
        Assert.True(LXModels.Reskin(car, "veh_tigr", ["Cupola"], null));
        var body = car.Node.Child("LX model")!;
        Assert.True(car.Node.Child("Model")!.Get<MeshRenderer>()!.ForcedOff);
        Assert.False(body.Find("look")!.Get<MeshRenderer>()!.ForcedOff);
        for (var i = 0; i < 4; i++)
        {
            var turning = car.Node.Child($"Wheel model {i}")!;
            Assert.False(turning.Child("Tyre and rim")!.Active);
            var wheel = Assert.Single(turning.GetAllBelow<MeshRenderer>()).WorldBounds;
            Assert.True(Vector3.Distance(wheel.Centre, turning.Position) < 0.02f, $"wheel {i} sits {wheel.Centre - turning.Position} off");
            Assert.InRange(wheel.Size.Y, 0.85f, 1);
        }
        Assert.False(LXModels.Reskin(Car(1, span: 0), "veh_tigr", [], null));
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    public void EveryDroneIsSeenInTheMiddleOfItsFrame(int kind)
    {
        var frame = new Node("frame") { Position = new(2, 30, 4), Layer = 5 };
        var drone = LXModels.Drone(frame, kind, out var top)!;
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
