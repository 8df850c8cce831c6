namespace Lorvex;

/// <summary>From pedals and steering wheel to the ground: wheels, tracks, and what one sees of them.</summary>
public sealed partial class LXDrivetrain(LXCar car)
{
    /// <summary>What the driver wants: forward and to the right, -1..1.</summary>
    public float Throttle, Steering;

    public bool Braking;

    /// <summary>Degrees that its front wheels are turned, to the right.</summary>
    public float SteerAngle;

    /// <summary>Wheels on the ground in the last step.</summary>
    public int WheelsDown;

    /// <summary>Metres a second over the ground, negative backward.</summary>
    public float Ahead => Vector3.Dot(car.Body.Velocity, car.Node.Forward);

    internal void Step() { }

    internal void Frame(float seconds) { }
}
