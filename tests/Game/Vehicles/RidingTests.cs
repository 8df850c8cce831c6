namespace Lorvex.Tests;

/// <summary>What a rider sees, and where bots drive.</summary>
public sealed class RidingTests : InWorld
{
    [Theory]
    [InlineData("M1114", 0)]
    [InlineData("Ural", 1)]
    [InlineData("Mi8", 1)]
    public void LeavingASeatsViewGivesBackGlassAndGauges(string kind, int side)
    {
        var car = LXCar.Spawn(kind, default, Quaternion.Identity, side)!;
        var parts = car.Node.GetAllBelow<VisibleComponent>(inactive: true);
        var (before, nodes) = (parts.ConvertAll(static part => part.Materials), car.Node.GetAllBelow<Component>(inactive: true).Count);
        var needles = Turns();
        var view = new LXVehView();
        for (var i = 0; i < 5; i++)
        {
            view.Open(car, LXCar.Driver);
            Frames();
        }
        Assert.Contains(parts.Zip(before), static pair => pair.First.Materials != pair.Second);
        Assert.NotEqual(needles, Turns());
        view.Leave();
        Frames();
        Assert.All(parts.Zip(before), static pair => Assert.Same(pair.Second, pair.First.Materials));
        Assert.Equal(needles, Turns());
        Assert.Equal(nodes, car.Node.GetAllBelow<Component>(inactive: true).Count);

        List<Quaternion> Turns() => parts.FindAll(static part => part.Node.Name.StartsWith("Needle"))
            .ConvertAll(static part => part.Node.LocalRotation);
    }

    /// <summary>Around a wall, through a gap that is wide enough, not through one for men.</summary>
    [Fact]
    public void BotsFindTheWayOnWhichTheirVehicleFits()
    {
        Wall(-60, -1);
        Wall(1, 30);
        Wall(38, 60);
        var car = LXCar.Spawn("M1114", new(0, 0, -40), Quaternion.Identity, 0)!;
        Frames();
        var (goal, at) = (new Vector3(0, 0, 50), car.Node.Position);
        var way = new LXDriveWay(car, at, goal, []);
        for (var (frame, looks) = (0, LXDriveWay.LooksAFrame); way.Searching(ref looks); frame++, looks = LXDriveWay.LooksAFrame)
            Assert.True(frame < 500, "he looks for it too long");
        float? through = null;
        for (var step = 0; step < 400 && way.Ahead(at, 0) is { } ahead; step++)
        {
            var next = at + (ahead - at).Flat.Normalised;
            if (at.Z < 0 && next.Z >= 0) through = next.X;
            at = next;
        }
        Assert.InRange(through ?? 0, 31.2f, 36.8f);
        Assert.True((at - goal).Flat.Length() < 25, $"it leads to {at}");

        static void Wall(float from, float to)
        {
            var wall = new Node("wall").Add<BoxCollider>();
            (wall.Center, wall.Size) = (new((from + to) / 2, 1.5f, 0), new(to - from, 3, 0.5f));
        }
    }
}
