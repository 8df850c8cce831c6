namespace Lorvex.Tests;

/// <summary>What a rider sees, and where bots drive.</summary>
public sealed class RidingTests : InWorld
{
    [Theory]
    [InlineData("M1114", 0)]
    [InlineData("Ural", 1)]
    [InlineData("Mi8", 1)]
    public void LeavingASeatsViewGivesBackTheGlass(string kind, int side)
    {
        var car = LXCar.Spawn(kind, default, Quaternion.Identity, side)!;
        var parts = car.Node.GetAllBelow<VisibleComponent>(inactive: true);
        var before = parts.ConvertAll(static part => part.Materials);
        var nodes = car.Node.GetAllBelow<Component>(inactive: true).Count;
        var view = new LXVehView();
        view.Open(car);
        Assert.Contains(parts.Zip(before), static pair => pair.First.Materials != pair.Second);
        view.Leave();
        Assert.All(parts.Zip(before), static pair => Assert.Same(pair.Second, pair.First.Materials));
        Assert.Equal(nodes, car.Node.GetAllBelow<Component>(inactive: true).Count);
    }

    /// <summary>He stands with his back to the goal: he turns round, and takes a gap that is wide enough, not one for men.</summary>
    [Theory]
    [InlineData("M1114")]
    [InlineData("BTR80")]
    public void BotsDriveWhereTheirVehicleFits(string kind)
    {
        new Node("floor").Add(new BoxCollider { Center = new(0, -0.5f, 0), Size = new(400, 1, 400) });
        Wall(new(-30, 0, 0), new(59, 3, 0.5f));
        Wall(new(16, 0, 0), new(30, 3, 0.5f));
        Wall(new(49, 0, 0), new(22, 3, 0.5f));
        Wall(new(0, 0, -47), new(60, 3, 0.5f));
        var car = LXCar.Spawn(kind, new(0, 0, -36), Rotations.Euler(0, 180, 0), 0)!;
        car.Testing = true;
        Seconds(1);
        var way = new DriveWay(new(car), car.Node.Position, new(0, 0, 50), []);
        WheelTrack? track = null;
        float? through = null;
        for (var frame = 0; frame < 2500 && track is not { Done: true }; frame++)
        {
            var looks = DriveWay.LooksAFrame;
            if (!way.Known) way.Search(ref looks);
            else
            {
                track ??= new(car, way);
                track.Lay(ref looks);
                var (throttle, steering, brake) = track.Follow();
                car.Drive(throttle, steering, brake);
            }
            var before = car.Node.Position;
            Frames();
            if (before.Z < 0 && car.Node.Position.Z >= 0) through = car.Node.Position.X;
        }
        Assert.InRange(through ?? 0, 32, 37);
        Assert.True((car.Node.Position - way.Goal).Flat.Length() < 8, $"he drove to {car.Node.Position}");
        Assert.Null(track!.Lost);

        static void Wall(Vector3 at, Vector3 size)
        {
            new Node("wall") { Position = at }.Add(new BoxCollider { Center = new(0, 1.5f, 0), Size = size });
        }
    }
}
