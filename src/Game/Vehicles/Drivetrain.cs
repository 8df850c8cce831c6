namespace Lorvex;

/// <summary>From pedals and steering wheel to the ground: wheels, tracks, and what one sees of them.</summary>
public sealed partial class Drivetrain
{
    // Newton metres for a car as light as LXVehKind.MassShare 1: fully braked, and only rolling.
    const float FullBrake = 6000;
    const float Rolling = 180;

    /// <summary>Share of it with the pedal down or nobody at the wheel.</summary>
    const float PedalBrake = 0.6f;

    /// <summary>Metres a second: who is faster than this the other way brakes first.</summary>
    const float TurnsBack = 0.6f;

    // Degrees that the front wheels turn at this speed and above, and how fast they turn.
    const float FastSteer = 11;
    const float FastAt = 20;
    const float SteerRate = 90;

    // Degrees a second that tracks turn the hull, slowly and fast, and the speed of that.
    const float TrackTurn = 32;
    const float FastTrackTurn = 16;
    const float FastTrackAt = 12;

    /// <summary>Metres a second backward from which steering turns tracks the other way, as it does wheels.</summary>
    const float RollsBack = 0.5f;

    // How tracks hold to the side, and while they turn the hull, standing and at that speed: then they must slide.
    const float TrackHold = 1.1f;
    const float TurningHold = 0.2f;
    const float FastTurningHold = 0.35f;

    /// <summary>Newton metres for each kilogram and each radian a second that is missing: the slack in a track's hold.</summary>
    const float TurnTorque = 30;

    /// <summary>Radians a second that the hull turns too slowly when both tracks pull with all they have.</summary>
    const float FullPull = 0.25f;

    /// <summary>Newtons for each metre a second that press a light car to the road.</summary>
    const float Downforce = 55;

    readonly LXCar car;
    readonly LXVehKind kind;

    /// <summary>What the driver wants: forward and to the right, -1..1.</summary>
    public float Throttle, Steering;

    public bool Braking;

    /// <summary>Degrees that its front wheels are turned, to the right.</summary>
    public float SteerAngle;

    /// <summary>Wheels on the ground in the last step.</summary>
    public int WheelsDown { get; private set; }

    public bool AllDown => WheelsDown == sprung;

    /// <summary>Metres, of the narrowest bend that it gets round. Wheels slide outward by a quarter; tracks turn on the spot.</summary>
    public float TurnRadius => kind.Tracked ? 5 : 1.25f * (Front - Rear) / MathF.Tan(kind.MaxSteer * Angles.ToRadians);

    /// <summary>Metres a second at which tracks still turn it round a bend of so many metres; wheels do that until they slide.</summary>
    public float FastestIn(float radius)
    {
        // what slides turns a little less than it should
        const float turns = 0.9f * Angles.ToRadians;
        const float less = (TrackTurn - FastTrackTurn) / FastTrackAt;
        return kind.Tracked ? turns * TrackTurn * radius / (1 + turns * less * radius) : float.PositiveInfinity;
    }

    /// <summary>Metres a second over the ground, negative backward.</summary>
    public float Ahead => Vector3.Dot(car.Body.Velocity, car.Node.Forward);

    /// <summary>Newton metres on all wheels together, and what slows them.</summary>
    float motor, brake;

    internal void Step()
    {
        if ((!car.DriverBrain && !car.Testing) || car.Wrecked)
        {
            Throttle = 0;
            Steering = 0;
            Braking = true;
        }
        var speed = Ahead;
        var most = float.Lerp(kind.MaxSteer, FastSteer, MathF.Min(MathF.Abs(speed) / FastAt, 1));
        SteerAngle = Smooth.Toward(SteerAngle, Steering * most, SteerRate * Time.StepDelta);
        UsePedals(speed);
        if (kind.Tracked) TurnHull(speed);

        WheelsDown = 0;
        Slip = 0;
        foreach (var hub in hubs)
        {
            if (hub.Spring is not { } wheel) continue;
            wheel.Steering = SteerAngle * hub.Steers;
            if (kind.Tracked) DriveTrack(wheel, hub.Side, speed);
            else
            {
                wheel.Motor = motor / sprung;
                wheel.Brake = brake * (hub.Steers > 0 ? 1.2f : 0.8f) / sprung;
            }
            // in the air or in mud it spins, but not for ever faster
            if (wheel.Turning * wheel.Radius * MathF.Sign(wheel.Motor) > kind.Top * 1.3f) wheel.Motor = 0;
            if (!wheel.OnGround) continue;
            WheelsDown++;
            Slip = MathF.Max(Slip, MathF.Abs(wheel.Turning * wheel.Radius - speed));
        }
        if (WheelsDown == 0) return;
        var body = car.Body;
        var up = car.Node.Up;
        body.AddForce(-up * (car.Speed * Downforce * kind.MassShare));
        if (!kind.Tracked) KeepLevel();
    }

    void UsePedals(float speed)
    {
        var full = FullBrake * kind.MassShare;
        var push = MathF.Abs(Throttle);
        var limit = Throttle > 0 ? kind.Top : kind.Reverse;
        var along = speed * MathF.Sign(Throttle);
        motor = 0;
        brake = 0;
        // tracks stand as soon as nothing turns them
        if (push < 0.05f) brake = Braking || kind.Tracked ? full * PedalBrake : Rolling * kind.MassShare;
        else if (along < -TurnsBack) brake = full * push;
        // the faster it is the less is left, until its top speed
        else if (along < limit)
            motor = Throttle * kind.Torque * (Throttle < 0 ? 0.7f : 1 - 0.65f * Math.Clamp(along / limit, 0, 1));
    }

    /// <summary>To turn, one track pulls more than the other; on the spot they pull against each other.</summary>
    void DriveTrack(Wheel wheel, int side, float speed)
    {
        var drives = MathF.Abs(Throttle) > 0.05f;
        // on the spot they also keep it there
        var share = Math.Clamp(drives ? Throttle - side * pull * 0.5f : -side * pull - speed / 2, -1, 1);
        var limit = share > 0 ? kind.Top : kind.Reverse;
        var along = speed * MathF.Sign(share);
        var left = along >= limit ? 0 : 1 - 0.65f * Math.Clamp(along / limit, 0, 1);
        wheel.Sideways = Grip.Sideways * sideHold;
        // what pulls against the way it goes mustn't tear at it
        var turnsOnly = !drives && MathF.Abs(Steering) > 0.05f;
        wheel.Motor = (drives ? brake > 0 : !turnsOnly) ? 0 : kind.Torque * share * left * (drives && along < 0 ? 0.3f : 1) / sprung;
        wheel.Brake = turnsOnly ? 0 : brake / sprung;
    }

    /// <summary>-1..1: how much more the left track pulls than the right one.</summary>
    float pull, sideHold;

    void TurnHull(float speed)
    {
        var fast = MathF.Min(MathF.Abs(speed) / FastTrackAt, 1);
        var up = car.Node.Up;
        var turns = MathF.Abs(Steering) > 0.05f;
        var wanted = float.Lerp(TrackTurn, FastTrackTurn, fast) * Steering * (speed < -RollsBack ? -1 : 1) * Angles.ToRadians;
        var missing = wanted - Vector3.Dot(car.Body.Spin, up);
        (pull, sideHold) = turns ? (Math.Clamp(missing / FullPull, -1, 1), float.Lerp(TurningHold, FastTurningHold, fast)) : (0, TrackHold);
        if (WheelsDown > 0) car.Body.AddTorque(up * (missing * kind.Mass * TurnTorque));
    }

    /// <summary>A bar between the two wheels of an axle: the one pressed in lifts the other.</summary>
    void KeepLevel()
    {
        const float stiffness = 36_000;
        foreach (var (left, right) in axles)
        {
            var force = (Hanging(left) - Hanging(right)) * stiffness * kind.MassShare / Math.Max(sprung, 4);
            if (left.OnGround) car.Body.AddForceAt(left.Node.Up * -force, left.Node.Position);
            if (right.OnGround) car.Body.AddForceAt(right.Node.Up * force, right.Node.Position);
        }

        // 0 pressed in, 1 hanging
        static float Hanging(Wheel wheel) => Vector3.Distance(wheel.Node.Position, wheel.Middle) / wheel.Travel;
    }
}
