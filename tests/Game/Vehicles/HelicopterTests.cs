namespace Lorvex.Tests;

/// <summary>Up, and out of it.</summary>
public sealed class HelicopterTests : InWorld
{
    static LXCar Ready()
    {
        new Node("floor").Add(new BoxCollider { Center = new Vector3(0, -0.5f, 0), Size = new Vector3(900, 1, 900) });
        var heli = LXCar.Spawn("Mi8", default, Quaternion.Identity, 1)!;
        heli.Testing = true;
        return heli;
    }

    [Fact]
    public void ItRisesToTheHeightThatItsPilotWantsAndHoldsIt()
    {
        var heli = Ready();
        // with its rotors turning it stands on its wheels
        Seconds(6);
        Assert.InRange(heli.Rotors!.Height, -0.05f, 0.05f);
        for (var press = 0; press < 3; press++)
        {
            heli.Rotors.Climb(up: true, down: false);
            heli.Rotors.Climb(up: false, down: false);
        }
        Assert.Equal(30, heli.Rotors.Wanted);
        Seconds(16);
        for (var i = 0; i < 10; i++)
        {
            Seconds(0.5f);
            Assert.InRange(heli.Rotors.Height, 29, 31);
        }
        Assert.True(heli.Node.Position.Flat.Length() < 1, "it drifts away");
        // without a pilot it comes down whole
        heli.Testing = false;
        Seconds(25);
        Assert.True(heli is { Wrecked: false, Rotors.Height: < 1 }, $"it is {heli.Rotors.Height:0.0} m high");
    }

    /// <summary>A tree holds it up, or it slips past: nothing breaks.</summary>
    [Theory]
    [InlineData(0.06f)]
    [InlineData(1)]
    public void ATreeBreaksNoHelicopter(float throttle)
    {
        var heli = Ready();
        new Node("tree") { Position = new(0.5f, 0, 60) }.Add(new CapsuleCollider { Center = new(0, 10, 0), Radius = 0.3f, Height = 20 });
        heli.Rotors!.Climb(up: true, down: false);
        Seconds(10);
        heli.Drive(throttle, 0, false);
        Seconds(throttle < 1 ? 25 : 8);
        Assert.True(heli.Node.Position.Z > 40, $"it has come only {heli.Node.Position.Z:0} m far");
        Assert.True(heli is { Wrecked: false, Harm.Health: 100 }, $"{heli.Harm.Health}");
    }

    /// <summary>Whether a tree stands below its middle or aside.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void WithoutAPilotItComesDownThroughATree(float aside)
    {
        var heli = Ready();
        new Node(Planting.Trunk) { Position = new(aside, 0, 0) }.Add(new CapsuleCollider
        {
            Center = new(0, 3, 0),
            Radius = 0.3f,
            Height = 6,
        });
        Seconds(4);
        heli.Body.Teleport(new(0, 20, 0), Quaternion.Identity);
        heli.Testing = false;
        Seconds(15);
        Assert.InRange(heli.Node.Position.Y, -0.1f, 0.6f);
    }

    [Theory]
    [InlineData(7.05f, true)]
    [InlineData(6.9f, false)]
    public void ACanopyOpensOnlyWhereThereIsTimeForIt(float high, bool opens)
    {
        Ready();
        var soldier = Obedient(new(30, 0, 0));
        LXChute.OnHeliExit(soldier, new(30, high, 0));
        Assert.Equal(opens, soldier.Body.Steering.Chute);
    }

    /// <summary>Who presses twice is in his seat again: the next time he jumps, he needs a canopy that lasts.</summary>
    [Fact]
    public void WhoGetsInAgainHasNoCanopyOpen()
    {
        var heli = Ready();
        var soldier = Obedient(new(30, 0, 0));
        soldier.Team = 1;
        heli.Body.Teleport(new(0, 60, 0), Quaternion.Identity);
        heli.Body.Kinematic = true;
        new Node("motor pool").Add<LXMotorPool>();
        foreach (var aboard in (bool[])[true, false, true])
        {
            if (aboard) Assert.True(heli.GetIn(soldier));
            else heli.GetOut(soldier);
            Seconds(0.1f);
            Assert.Equal(!aboard, soldier.Body.Steering.Chute);
        }
    }

    /// <summary>
    /// Low over the ground one steps down from one's own door, higher one jumps; nobody stands on the roof, below the rotor.
    /// </summary>
    [Theory]
    [InlineData(3, 0)]
    [InlineData(4.5f, 0)]
    [InlineData(6, 6)]
    public void WhoLeavesItInTheAirStandsOnTheGroundOrFalls(float height, float feet)
    {
        var heli = Ready();
        var men = Enumerable.Range(0, heli.Seats.Length).Select(static i => Obedient(new(30, 0, i))).ToList();
        foreach (var man in men)
        {
            man.Team = 1;
            Assert.True(heli.GetIn(man));
        }
        heli.Body.Teleport(new(0, height, 0), Quaternion.Identity);
        heli.Body.Kinematic = true;
        Frames(3);
        heli.EmptyAll();
        Assert.All(men, man =>
        {
            Assert.InRange(man.Here.Y - LXBodyPlan.PelvisAt.Y, feet - 0.4f, feet + 0.2f);
            Assert.True(MathF.Abs(man.Here.X) > heli.BodyBox.Size.X / 2, $"he stands below it at {man.Here}");
            Assert.DoesNotContain(men, other => other != man && Vector3.Distance(other.Here, man.Here) < 0.4f);
        });
    }
}
