/*
 * Checks that vehicles on wheels stand, brake, sleep, steer and drive as they should. Car builds a
 * body with its wheels below it and scales springs with the mass, so one setup serves from 2.1 to
 * 46 tonnes; Plane lays the ground. Each test then sets brakes or motors on the wheels, lets time
 * run and measures where the body is.
 */
namespace Lorvex.Tests;

public class WheelTests : InWorld
{
    /// <summary>Wheels 0.45 m in radius, their nodes 0.12 m above where the model has them.</summary>
    static Body Car(float tonnes, int wheels, Vector3 at, Quaternion turn)
    {
        var node = new Node("car") { Position = at, Rotation = turn };
        node.Add(new BoxCollider { Center = new Vector3(0, 1.2f, 0), Size = new Vector3(2, 1, 4) });
        var body = node.Add(new Body { Mass = tonnes * 1000, CenterOfMass = new Vector3(0, 0.7f, 0.3f) });
        // Even wheels go to X = -1 and odd ones to 1, in rows spread evenly from Z = 1.7 to -1.7:
        // eight wheels give rows at 1.7, 0.57, -0.57 and -1.7. The number must be even and at
        // least 4, since a single row would divide zero by zero.
        for (var i = 0; i < wheels; i++)
        {
            var wheel =
                new Node("wheel", node) { LocalPosition = new Vector3(i % 2 * 2 - 1, 0.57f, 1.7f - i / 2 * 3.4f / (wheels / 2 - 1)) }
                .Add<Wheel>();
            wheel.Radius = 0.45f;
            wheel.Travel = 0.28f;
            wheel.RestAt = 0.12f / 0.28f;
            wheel.Mass = 45;
            wheel.Spring = 80 * body.Mass / wheels;
            wheel.Damper = 8 * body.Mass / wheels;
            wheel.GripHeight = 0.25f;
            wheel.Forward = Grip.Forward * 1.6f;
            wheel.Sideways = Grip.Sideways * 1.8f;
        }
        return body;
    }

    /// <summary>
    /// The top of the box goes through the origin at any slope, so a car turned the same way can be
    /// placed by its height above it.
    /// </summary>
    static void Plane(float slope)
    {
        new Node("floor") { Rotation = Rotations.Euler(-slope, 0, 0) }.Add(new BoxCollider
        {
            Center = new Vector3(0, -0.5f, 0),
            Size = new Vector3(300, 1, 300),
        });
    }

    [Theory]
    [InlineData(2.1f, 4, 0)]
    [InlineData(2.6f, 4, 20)]
    [InlineData(13.6f, 8, 20)]
    [InlineData(46, 14, 20)]
    public void ItStandsAsModelledAndHoldsOnASlope(float tonnes, int wheels, float slope)
    {
        Plane(slope);
        var turn = Rotations.Euler(-slope, 0, 0);
        var car = Car(tonnes, wheels, Vector3.Transform(new Vector3(0, 0.05f, 0), turn), turn);
        // rolling when the brakes go on
        car.Velocity = Vector3.Transform(new Vector3(0, 0, -2), turn);
        // The brakes grow with the mass and are shared out: 2.6 tonnes on four wheels get 1500
        // each.
        foreach (var wheel in car.Node.GetAllBelow<Wheel>()) wheel.Brake = tonnes / 2.6f * 6000 / wheels;
        Seconds(2);
        // somebody keeps it awake
        car.SleepThreshold = 0;
        // It may have fallen asleep by now, and a sleeping car would pass the creep check without
        // its wheels holding anything.
        car.WakeUp();
        var there = car.Position;
        // Turned back by the slope, Y is the height above the floor, and 0 is where the model
        // stands.
        Assert.InRange(Vector3.Transform(there, Quaternion.Conjugate(turn)).Y, -0.03f, 0.03f);
        Assert.True(Rotations.Angle(car.Rotation, turn) < 1);
        Seconds(3);
        Assert.True(Vector3.Distance(car.Position, there) < 0.01f, $"crept {Vector3.Distance(car.Position, there)} m");
    }

    [Fact]
    public void AParkedCarThatIsPutElsewhereStandsThere()
    {
        Plane(0);
        var car = Car(13.6f, 8, Vector3.Zero, Quaternion.Identity);
        foreach (var wheel in car.Node.GetAllBelow<Wheel>()) wheel.Brake = 1000;
        Seconds(3);
        Assert.True(car.Asleep);
        // onto something higher than the ground it last felt
        new Node("ramp") { Position = new Vector3(20, 2.5f, 0) }.Add(new BoxCollider { Size = new Vector3(10, 5, 10) });
        // The box reaches up to 2.5 + 2.5 = 5, so the car is put exactly on top and should neither
        // sink nor jump.
        car.Teleport(new Vector3(20, 5, 0), Quaternion.Identity);
        Seconds(0.5f);
        Assert.True(Vector3.Distance(new Vector3(20, 5, 0), car.Position) < 0.05f, $"it is at {car.Position}");
        Assert.True(car.Velocity.Length() < 0.1f);
    }

    [Fact]
    public void ItDrivesWhereItIsSteered()
    {
        Plane(0);
        var car = Car(2.6f, 4, Vector3.Zero, Quaternion.Identity);
        var wheels = car.Node.GetAllBelow<Wheel>();
        foreach (var wheel in wheels)
        {
            wheel.Motor = 900;
            if (wheel.Node.LocalPosition.Z > 0) wheel.Steering = 12;
        }
        Seconds(3);
        Assert.True(car.Position is { X: > 1, Z: > 5 }, $"went to {car.Position}");
        Assert.True(car.Node.Up.Y > 0.98f);
        // no wheel spins freely: it turns as fast as the car drives
        Assert.Equal(car.Velocity.Length(), wheels.Average(wheel => wheel.Turning * wheel.Radius), 0.5f);
    }
}
