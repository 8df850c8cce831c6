namespace Lorvex.Tests;

/// <summary>Getting in and out, on the host and for the copies on other machines.</summary>
public class CrewTests : InWorld
{
    public CrewTests()
    {
        var floor = new Node("floor").Add<BoxCollider>();
        (floor.Center, floor.Size) = (new Vector3(0, -0.5f, 0), new Vector3(400, 1, 400));
    }

    static LXBrain Rider(float x, int side = 0)
    {
        var soldier = Obedient(new(x, 0, 4), name: "Rider");
        soldier.Team = side;
        return soldier;
    }

    static List<(Collider, bool)> Solids(LXBrain soldier) => [.. soldier.Body.Body.Node.GetAllBelow<Collider>(inactive: true)
        .Concat(soldier.Primary ? soldier.Primary!.Node.GetAllBelow<Collider>(inactive: true) : []).Select(static solid => (solid, solid.Enabled))];

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void LeavingGivesBackWhatBoardingTook(bool dies)
    {
        var soldier = Rider(6);
        Seconds(1);
        // one that was off before stays off
        soldier.Body.Body.Neck.Enabled = false;
        var before = Solids(soldier);
        var car = LXCar.Spawn("M1114", default, Quaternion.Identity, 0)!;
        Assert.True(car.GetIn(soldier, 2));
        Assert.False(car.GetIn(soldier, 3));
        Assert.All(Solids(soldier), static solid => Assert.False(solid.Item2));
        car.Body.Velocity = new(0, 0, 8);
        Seconds(1);
        Assert.True(Vector3.Distance(car.SeatWorld(2), soldier.Here) < 0.05f, "he doesn't ride along");
        if (dies) soldier.Body.Kill();
        else car.GetOut(soldier);
        Frames(2);
        Assert.Equal(before, Solids(soldier));
        Assert.Equal((0, false), (car.Riders, soldier.Body.Frozen));
        Seconds(2);
        Assert.InRange(Vector3.Distance(car.SeatWorld(2).Flat, soldier.Here.Flat), 0.8f, 4);
        if (!dies) Assert.Equal(LXBodyPhase.Walking, soldier.Body.Phase);
    }

    [Fact]
    public void APlayerGetsTheGunOnlyIfHeAsksForItOrNothingElseIsLeft()
    {
        var car = LXCar.Spawn("M1114", default, Quaternion.Identity, 0)!;
        int Seated(bool player, int wanted = -1)
        {
            var soldier = Rider(10);
            soldier.PlayerControlled = player;
            return car.GetIn(soldier, wanted) ? car.SeatOf(soldier) : -1;
        }
        Assert.Equal([0, 2, 3, 4, 1, -1], [Seated(true), Seated(true, 0), Seated(true, 99), Seated(true), Seated(true), Seated(true)]);
        car.EmptyAll();
        Assert.Equal([0, 1, 3], [Seated(false), Seated(false), Seated(true, 3)]);
    }

    [Fact]
    public void NobodyStepsOutIntoAWall()
    {
        var car = LXCar.Spawn("M1114", default, Quaternion.Identity, 0)!;
        var soldier = Rider(10);
        car.GetIn(soldier, 0);
        var wall = new Node("wall").Add<BoxCollider>();
        (wall.Center, wall.Size) = (new(-1.7f, 1.5f, 0), new(0.5f, 3, 20));
        Frames();
        car.GetOut(soldier);
        Frames();
        Assert.True(soldier.Here.X > 1, $"he stands at {soldier.Here}");
    }

    [Fact]
    public void OnlyWhoStandsNearAnOwnVehicleWithRoomGetsIn()
    {
        var car = LXCar.Spawn("Tigr", default, Quaternion.Identity, 1)!;
        var (near, far, enemy) = (Rider(2, 1), Rider(30, 1), Rider(-2));
        Assert.Equal(car, LXCar.Near(near, out var seat));
        Assert.Equal(0, seat);
        Assert.Null(LXCar.Near(far, out _));
        Assert.Null(LXCar.Near(enemy, out _));
        for (var i = 0; i < 4; i++) car.GetIn(Rider(10, 1));
        Assert.Null(LXCar.Near(near, out _));
        car.EmptyAll();
        car.Wrecked = true;
        Assert.Null(LXCar.Near(near, out _));
    }

    [Fact]
    public void WhatAHostileClientSendsMovesNothing()
    {
        var car = LXCar.Spawn("M1114", default, Quaternion.Identity, 0)!;
        var soldier = LXSoldierTemplate.Spawn(new(10, 0, 0), 0, "Player");
        (soldier.Team, soldier.PlayerControlled) = (0, true);
        car.GetIn(soldier, 0);
        Seconds(1);
        var input = new LXInput { Throttle = 1e30f, Steer = -1e30f, SeatTo = 200, SeatAt = Time.Now };
        LXAntiCheat.Sanitize(new LXPlayer(), soldier, ref input);
        soldier.Input = input;
        Frames(5);
        Assert.Equal((0, 1, -1), (car.SeatOf(soldier), car.Drivetrain.Throttle, car.Drivetrain.Steering));
        soldier.Input = soldier.Input with { Throttle = float.NaN, SeatTo = -1, SeatAt = Time.Now };
        Seconds(1);
        Assert.True(car.Node.Position.Length() < 10 && car.SeatOf(soldier) == 0);
    }
}
