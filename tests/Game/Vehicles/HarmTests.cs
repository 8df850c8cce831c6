namespace Lorvex.Tests;

public sealed class HarmTests : InWorld
{
    public HarmTests() =>
        new Node("floor") { Position = new Vector3(0, -0.5f, 0), LocalScale = new Vector3(400, 1, 400) }.Add<BoxCollider>();

    static LXCar Park(string kind, Vector3 at = default)
    {
        var car = LXCar.Spawn(kind, at + new Vector3(0, 0.1f, 0), Quaternion.Identity, 0)!;
        Seconds(0.5f);
        return car;
    }

    /// <summary>What one hit of each costs, of a hundred.</summary>
    [Theory]
    [InlineData("M1114", "akm", 0.53f)]
    [InlineData("T90", "akm", 0.18f)]
    public void ARifleNeedsABeltForATruck(string kind, string rifle, float each)
    {
        var car = Park(kind);
        var weapon = LXWeaponList.Get(rifle)!;
        ((IStrikable)car).Struck(default, Vector3.UnitZ, weapon.Energy(weapon.MuzzleVelocity), null);
        Assert.Equal(each, 100 - car.Harm.Health, 0.02f);
    }

    /// <summary>What a drone's hit costs a tank: two of the heavy kind end it, splinters for men hardly scratch it.</summary>
    [Theory]
    [InlineData(0, 92)]
    [InlineData(1, 47)]
    [InlineData(3, 0)]
    public void ATankFearsSomeDronesOnly(int kind, float cost)
    {
        var car = Park("T90");
        var drone = LXDroneKind.Get(kind);
        ((IBlastable)car).Blast(car.Node.PointToWorld(car.BodyBox.Centre), drone.Power, drone.VehicleFactor, null);
        Assert.Equal(cost, 100 - car.Harm.Health, 1f);
    }

    /// <summary>Players' bullets count a little beside a man, and a closed hatch is less than that above his head.</summary>
    [Theory]
    [InlineData("T90", LXCar.Driver, true)]
    [InlineData("BMP2", 8, true)]
    [InlineData("M1114", LXCar.Gunner, false)]
    [InlineData("L200", 3, false)]
    public void WhoSitsBehindArmourIsSafe(string kind, int seat, bool safe)
    {
        new Node("Simulation").Add<LXCombat>();
        var player = Obedient(new(60, 0, 0));
        player.PlayerControlled = true;
        var car = Park(kind);
        var rider = Obedient(new(8, 0, 0));
        rider.Team = 1 - car.Team;
        Assert.True(car.GetIn(rider, seat));
        Frames(5);
        var head = rider.Body.Skeleton.Head.Node.Position;
        for (var i = 0; i < 12; i++)
        {
            var from = head + Rotations.Euler(-20, i * 30, 0).Forward * 20;
            LXBullets.NextZero = 20;
            LXBullets.Fire(player.Body, from, head - from, LXWeaponList.Get("akm")!);
        }
        Seconds(0.5f);
        Assert.Equal(safe, rider.Alive);

        LXHealth.AdminHeal(rider);
        if (!rider.Alive) Assert.True(car.GetIn(rider = Obedient(new(8, 0, 0)), seat));
        LXCombat.Detonate(car.Node.PointToWorld(car.BodyBox.Centre with { X = car.BodyBox.Max.X + 1 }), null, 1);
        Assert.Equal(safe, LXHealth.Peek(rider) is not { Wounded: true } && rider.Alive);
    }

    [Fact]
    public void ABlastFadesWithItsDistanceAndAWreckTakesNoMore()
    {
        var car = Park("M1114");
        var side = car.Node.PointToWorld(car.BodyBox.Centre with { X = car.BodyBox.Max.X });
        car.Harm.Blast(side + new Vector3(5.1f, 0, 0), 1, null);
        Assert.Equal(100, car.Harm.Health);
        car.Harm.Blast(side + new Vector3(2.5f, 0, 0), 1, null);
        Assert.Equal(35, car.Harm.Health, 3f);

        var driver = Obedient(new(3, 0, 0));
        Assert.True(car.GetIn(driver));
        car.Harm.Damage(50, null);
        Assert.Equal((true, 0), (car.Wrecked, car.Riders));
        Assert.False(car.GetIn(driver));
        car.Harm.Damage(50, null);
        Seconds(61);
        Assert.False(car);
    }

    /// <summary>Without a driver it is kept from jumping, but not when a mine lifts it.</summary>
    [Fact]
    public void ABlastThrowsAnEmptyVehicle()
    {
        var car = Park("M1114");
        var before = car.Node.Position.Y;
        car.Harm.Blast(car.Node.PointToWorld(car.BodyBox.Centre with { Y = 0 }), 0.55f, null);
        Seconds(0.25f);
        Assert.True(car.Node.Position.Y - before > 0.12f, $"{car.Node.Position.Y - before}");
    }

    /// <summary>It pushes him aside, and that is all.</summary>
    [Fact]
    public void NobodyIsRunOver()
    {
        var car = Park("M1114");
        var soldier = Obedient(new(0, 0, 6));
        soldier.Team = 1;
        Seconds(1);
        car.Testing = true;
        for (var i = 0; i < 60; i++)
        {
            car.Drive(0.1f, 0, false);
            car.Body.Velocity = new(0, 0, 12);
            Frames();
        }
        Assert.True(car.Node.Position.Z > 10 && soldier.Alive && soldier.Body.Phase <= LXBodyPhase.Staggering, $"{soldier.Body.Phase}");
        Assert.False(LXHealth.Peek(soldier) is { Wounded: true });
    }

    [Fact]
    public void AGunTurnsTheShortWayStopsAtItsLimitsAndPausesForABelt()
    {
        var car = Park("M1114");
        var gun = car.Turret!;
        var gunner = Obedient(new(3, 0, 0));
        car.GetIn(gunner, LXCar.Gunner);
        gun.SetTurret(170, 0);
        for (var i = 0; i < 20; i++)
        {
            gun.GunnerInput(gun.TurretPivotWorld + Rotations.Euler(-80, 190, 0).Forward * 100, fire: false);
            Frames();
            Assert.InRange(MathF.Abs(gun.Yaw), 169, 180.1f);
        }
        Assert.Equal(-170, gun.Yaw, 0.5f);

        var fired = 0;
        for (var i = 0; i < 3000 && !gun.Reloading; i++)
        {
            var before = gun.Ammo;
            gun.GunnerInput(gun.TurretPivotWorld + car.Node.Forward * 100, fire: true);
            Frames();
            if (gun.Ammo < before) fired++;
        }
        Assert.Equal((car.Kind.Magazine, 0), (fired, gun.Ammo));
        Assert.InRange(gun.Pitch, car.Kind.MinPitch, car.Kind.MaxPitch);
    }

    /// <summary>His finger is off again before anybody asks whether it lies on the trigger.</summary>
    [Theory]
    [InlineData("M1114")]
    [InlineData("T64")]
    public void AShortPullFiresOneShot(string kind)
    {
        var car = Park(kind);
        var gunner = Obedient(new(4, 0, 0));
        car.GetIn(gunner, LXCar.Gunner);
        gunner.PlayerControlled = true;
        gunner.Input = new() { AimPoint = car.Node.PointToWorld(new(0, 2, 100)) };
        gunner.TriggerPulled = Time.Now;
        for (var i = 0; i < 30; i++)
        {
            LXCar.Ride(gunner);
            Frames();
        }
        Assert.Equal(car.Kind.Magazine - 1, car.Turret!.Ammo);
    }

    /// <summary>
    /// Who has just got out isn't hunted, however long he only sat there; his jeep's end comes two minutes later, once, and nobody answers
    /// for it who has scratched it before.
    /// </summary>
    [Fact]
    public void AnAbandonedVehicleIsHunted()
    {
        var car = Park("M1114");
        var passenger = Obedient(new(3, 0, 0));
        car.Harm.Damage(1, passenger);
        var blasts = new List<LXSoldierBody?>();
        LXCombat.ShotFired += (_, by) => blasts.Add(by);
        car.GetIn(passenger, 2);
        car.LastUsed = Time.Now - 121;
        car.GetOut(passenger);
        LXGerbera.Tidy();
        Assert.Null(World.First<LXGerbera>());
        car.LastUsed = Time.Now - 121;
        LXGerbera.Tidy();
        Assert.NotNull(World.First<LXGerbera>());
        Assert.False(LXGerbera.Strike(car));
        Seconds(12);
        Assert.True(car.Wrecked);
        Assert.Null(World.First<LXGerbera>());
        Assert.Equal([null, null], blasts);
    }

    /// <summary>However late: also if he takes a new one, and the old one is cleared away for it.</summary>
    [Theory]
    [InlineData(4, false)]
    [InlineData(9.1f, false)]
    [InlineData(9.1f, true)]
    public void WhoGetsIntoAHuntedVehicleIsSafe(float after, bool intoNewOne)
    {
        var car = Park("M1114");
        Assert.True(LXGerbera.Strike(car));
        Seconds(after);
        if (intoNewOne)
        {
            car.Node.DestroyNow();
            car = Park("M1114");
        }
        var driver = Obedient(new(3, 0, 0));
        Assert.True(car.GetIn(driver));
        Seconds(6);
        Assert.Equal((false, 100, true), (car.Wrecked, car.Harm.Health, driver.Alive));
        // and when it is left again, it is hunted again
        car.GetOut(driver);
        Assert.True(LXGerbera.Strike(car));
    }

    /// <summary>His host tells him only how it sets out.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AGuestSeesItPassWhoHasGotIn(bool gotIn)
    {
        LXNet.Session = new(LXSessionKind.Guest) { InBattle = true };
        var car = LXCar.Spawn("M1114", default, Quaternion.Identity, 0, puppet: true)!;
        using var told = new MemoryStream();
        using var body = new BinaryWriter(told);
        body.Vec(new(0, 161, -420));
        body.Vec(Vector3.UnitY);
        body.Write(9f);
        using (var reader = LXNet.Borrow(told.ToArray())) LXGerbera.Hear(reader.It);
        Seconds(8);
        if (gotIn) car.Seat(Obedient(new(3, 0, 0)), LXCar.Driver);
        Seconds(3);
        Assert.Equal(gotIn, World.First<LXGerbera>() is { Node.Position.Y: > 20 });
    }
}
