using System.Runtime.InteropServices;
using Jitter2.LinearMath;

namespace Lorvex.Platform;

/// <summary>
/// How a tyre holds while it slips: fully up to the first slip, less and less toward the second. Grip is a share of the
/// load on the wheel.
/// </summary>
public readonly record struct Grip(float FirstSlip, float Best, float LastSlip, float Sliding)
{
    public static readonly Grip Forward = new(0.4f, 1, 0.8f, 0.5f);
    public static readonly Grip Sideways = new(0.2f, 1, 0.5f, 0.75f);

    public float At(float slip) => float.Lerp(Best, Sliding, Math.Clamp((slip - FirstSlip) / MathF.Max(LastSlip - FirstSlip, 1e-4f), 0, 1));
    public static Grip operator *(Grip grip, float by) => grip with { Best = grip.Best * by, Sliding = grip.Sliding * by };
}

/// <summary>
/// A sprung wheel without a shape: feels for the ground below its node and carries the body above it. The node stands
/// where the wheel's middle is when the spring is pressed in all the way; z is forward. At rest the spring carries its
/// share of the weight at <see cref="RestAt"/>, whatever its strength.
/// </summary>
public sealed class Wheel : Component
{
    public float Radius = 0.4f;

    /// <summary>How far the spring lets it hang down, in metres.</summary>
    public float Travel = 0.3f;

    /// <summary>Metres a second at which it comes out of ground that it got into: an edge doesn't throw a truck back.</summary>
    const float ComesOut = 0.8f;

    /// <summary>Newtons a metre, and for each metre a second.</summary>
    public float Spring = 35_000, Damper = 4500;

    /// <summary>Where it rests: 0 pressed in, 1 hanging.</summary>
    public float RestAt = 0.5f;

    /// <summary>Kilograms that spin.</summary>
    public float Mass = 20;

    /// <summary>What slows it when it turns freely.</summary>
    public float Damping = 0.25f;

    public Grip Forward = Grip.Forward;
    public Grip Sideways = Grip.Sideways;

    /// <summary>How far above the ground its grip pulls at the body: more makes a tall car lean less.</summary>
    public float GripHeight;

    // ---- driven by code ----

    /// <summary>Degrees, positive to the right.</summary>
    public float Steering;

    /// <summary>Newton metres.</summary>
    public float Motor, Brake;

    // ---- read ----

    [field: NotCopied] public bool OnGround { get; private set; }

    /// <summary>What it stands on, while it does.</summary>
    [field: NotCopied] public Hit Ground { get; private set; }

    /// <summary>Radians a second, positive forward.</summary>
    [field: NotCopied] public float Turning { get; private set; }

    /// <summary>The middle of the visible wheel.</summary>
    public Vector3 Middle => Node.PointToWorld(Vector3.Zero) - Node.Up * hanging;

    [NotCopied] internal Body? Carrier;

    /// <summary>Braked, and the ground holds it.</summary>
    [NotCopied] internal bool Held;

    /// <summary>Its share of the weight at rest, in newtons.</summary>
    [NotCopied] internal float Share;

    [NotCopied] float hanging;
    [NotCopied] Pose inner;

    protected override void SwitchedOn()
    {
        hanging = Travel * RestAt;
        Carrier = Node.GetAbove<Body>();
        if (Carrier) Physics.Add(this);
    }

    protected override void SwitchedOff() => Physics.Remove(this);

    /// <summary>What it may touch, wherever it is turned.</summary>
    internal Bounds Reach => new Bounds(Node.Position, Node.Position).Grown(Radius * 2 + Travel);

    /// <summary>Once a step: what is below?</summary>
    internal void Feel(Predicate<Hit> fits)
    {
        var body = Carrier!;
        var turn = Quaternion.Conjugate(body.Now.Rotation);
        // inside a step the nodes stand where physics has them
        inner = new Pose(Vector3.Transform(Node.Position - body.Now.Position, turn), turn * Node.Rotation);
        var up = Node.Up;
        // from above the wheel, so that ground which has come too near is still seen
        OnGround = Physics.Ray(Node.Position + up * Radius, -up, Radius * 2 + Travel, out var hit, fits: fits);
        Ground = hit;
        var lowest = OnGround ? hit.Distance - Radius * 2 : Travel;
        for (var side = -1; side <= 1; side += 2) Feel(side * Rim, up, ref lowest, fits);
        if (!OnGround) hanging = Travel;
    }

    /// <summary>
    /// Sideways from its middle, in radii: there too a wheel meets ground, when it climbs out of a hole or rolls over one.
    /// </summary>
    const float Rim = 0.7f;

    void Feel(float beside, Vector3 up, ref float lowest, Predicate<Hit> fits)
    {
        var forward = Node.Forward * (beside * Radius);
        var below = MathF.Sqrt(1 - beside * beside) * Radius;
        if (!Physics.Ray(Node.Position + forward + up * Radius, -up, Radius + below + lowest, out var hit, fits: fits)) return;
        lowest = hit.Distance - Radius - below;
        // an edge pushes toward the axle
        var toAxle = (up * below - forward) / Radius;
        Ground = Vector3.Dot(hit.Normal, up) > Vector3.Dot(toAxle, up) ? hit : hit with { Normal = toAxle };
        OnGround = true;
    }

    internal Vector3 RestingOn => inner.Position;

    /// <summary>Four times a step: spring and tyre push the body.</summary>
    internal void Push(float seconds)
    {
        if (OnGround) Carry(seconds);
        else
        {
            Turning += Motor * seconds / SpinMass;
            var slowed = (Brake + Damping * MathF.Abs(Turning)) * seconds / SpinMass;
            Turning -= Math.Clamp(Turning, -slowed, slowed);
            Held = false;
        }
    }

    /// <summary>How hard it is to turn.</summary>
    float SpinMass => Mass * Radius * Radius / 2;

    /// <summary>The spring holds the body up; what it carries is what the tyre can hold on with.</summary>
    void Carry(float seconds)
    {
        var body = Carrier!;
        ref var data = ref body.Rigid!.Data;
        var place = new Pose(data.Position, data.Orientation);
        var hub = place.ToWorld(inner.Position - body.Middle);
        var rotation = place.Rotation * inner.Rotation;
        var up = Vector3.Transform(Vector3.UnitY, rotation);
        var normal = Ground.Normal;
        var lean = MathF.Max(Vector3.Dot(up, normal), 0.2f);
        var length = (Vector3.Dot(hub - Ground.Point, normal) - Radius) / lean;
        var point = hub - up * (length + Radius);
        // what gravity and pushes will add in this part of the step belongs to the speed that must be held
        var speed = SpeedAt(ref data, point) - (Ground.Body?.VelocityNear(point) ?? Vector3.Zero);
        var closing = -Vector3.Dot(speed, normal);

        // the spring carries its share at rest, more when pressed in
        hanging = Math.Clamp(length, 0, Travel);
        var load = length > Travel ? 0 : MathF.Max(Share + Spring * (Travel * RestAt - hanging) + Damper * closing, 0);
        var carry = load * seconds;
        // all the way in it stops hard
        if (length < 0) carry = MathF.Max(carry, (closing + MathF.Min(-length * 5, ComesOut)) / Ease(ref data, point, normal));
        Shove(ref data, point, normal * carry);
        if (load > 0) Hold(ref data, rotation, point, point + up * GripHeight, load * seconds, seconds);
    }

    /// <summary>The tyre drives, brakes and keeps its lane, as far as the load lets it.</summary>
    void Hold(ref Jitter2.Dynamics.RigidBodyData data, Quaternion rotation, Vector3 point, Vector3 grasp, float load, float seconds)
    {
        var normal = Ground.Normal;
        var spinMass = SpinMass;
        var heading =
            Vector3.Transform(Vector3.UnitZ, rotation * Quaternion.CreateFromAxisAngle(Vector3.UnitY, Steering * Angles.ToRadians))
            .OnPlane(normal).Normalised;
        var side = Vector3.Cross(normal, heading);
        var speed = SpeedAt(ref data, grasp) - (Ground.Body?.VelocityNear(point) ?? Vector3.Zero);
        var ahead = Vector3.Dot(speed, heading);
        var aside = Vector3.Dot(speed, side);
        // all wheels hold at once: each takes its part
        var part = 1f / Carrier!.WheelsDown;

        // along: motor and brake turn the wheel, the ground turns it with the car
        var easeAlong = Ease(ref data, grasp, heading) / part;
        var turned = Turning + Motor * seconds / spinMass;
        var brake = (Brake + Damping * MathF.Abs(Turning)) * seconds;
        var slipAlong = MathF.Abs(turned * Radius - ahead) / MathF.Max(MathF.Abs(ahead), 2);
        var most = Forward.At(slipAlong) * load;
        var along = Math.Clamp(-ahead / easeAlong, -most, most);
        Held = Brake > 0 && MathF.Abs(along) < most;
        if (MathF.Abs(spinMass * turned - along * Radius) <= brake) Turning = 0;
        else
        {
            Held = false;
            // the brake works against the way the ground turns it, also within this part of the step
            var ease = easeAlong + Radius * Radius / spinMass;
            var rolls = MathF.Sign(turned - (turned * Radius - ahead) / ease * Radius / spinMass);
            turned -= rolls * brake / spinMass;
            along = Math.Clamp((turned * Radius - ahead) / ease, -most, most);
            Turning = turned - along * Radius / spinMass;
            if (MathF.Sign(Turning) != rolls) Turning = 0;
        }

        // aside: hold, as far as the tyre can
        most = Sideways.At(MathF.Abs(aside) / MathF.Max(MathF.Abs(ahead), 2)) * load;
        var across = Math.Clamp(-aside * part / Ease(ref data, grasp, side), -most, most);
        Held &= MathF.Abs(across) < most;
        Shove(ref data, grasp, heading * along + side * across);
    }

    static Vector3 SpeedAt(ref Jitter2.Dynamics.RigidBodyData data, Vector3 point) =>
        (Vector3)data.Velocity + (Vector3)data.DeltaVelocity + Vector3.Cross((Vector3)data.AngularVelocity
            + (Vector3)data.DeltaAngularVelocity, point - (Vector3)data.Position);

    /// <summary>How much a push of one kg m/s changes the speed of the body at a point.</summary>
    static float Ease(ref Jitter2.Dynamics.RigidBodyData data, Vector3 point, Vector3 direction)
    {
        var lever = Vector3.Cross(point - (Vector3)data.Position, direction);
        return data.InverseMassVector.X + Vector3.Dot(lever, JVector.Transform(lever, data.InverseInertiaWorld));
    }

    static void Shove(ref Jitter2.Dynamics.RigidBodyData data, Vector3 point, Vector3 impulse)
    {
        data.Velocity += (JVector)(impulse * data.InverseMassVector.X);
        data.AngularVelocity += JVector.Transform(Vector3.Cross(point - (Vector3)data.Position, impulse), data.InverseInertiaWorld);
    }
}

public static partial class Physics
{
    static readonly List<Body> vehicles = [];
    static Body feeling = null!;
    static readonly Predicate<Hit> isGround = hit => hit.Body != feeling
        && (hit.Body is not { } other || other.Kinematic || other.Mass > 50)
        && (feeling.Colliders.Count == 0 || Meets(feeling.Colliders[0], hit.Collider));

    internal static void Add(Wheel wheel)
    {
        var body = wheel.Carrier!;
        if (body.Wheels.Count == 0) vehicles.Add(body);
        body.Wheels.Add(wheel);
    }

    internal static void Remove(Wheel wheel)
    {
        if (wheel.Carrier is not { } body || !body.Wheels.Remove(wheel)) return;
        if (body.Wheels.Count == 0) vehicles.Remove(body);
    }

    static void FeelGround()
    {
        foreach (var body in vehicles)
        {
            body.Rolling = false;
            if (body.Rigid == null || body.Kinematic) continue;
            var driven = false;
            foreach (var wheel in CollectionsMarshal.AsSpan(body.Wheels)) driven |= wheel.Motor != 0;
            if (driven) body.WakeUp();
            if (body.Asleep) continue;
            body.Rolling = true;
            feeling = body;
            body.WheelsDown = 0;
            var around = Bounds.None;
            foreach (var wheel in CollectionsMarshal.AsSpan(body.Wheels)) around.Add(wheel.Reach);
            using var vicinity = LookAround(around, AllLayers, without: body);
            foreach (var wheel in CollectionsMarshal.AsSpan(body.Wheels))
            {
                wheel.Feel(isGround);
                if (wheel.OnGround) body.WheelsDown++;
            }
            ShareWeight(body);
        }
        feeling = null!;
    }

    static void PushWheels(float seconds)
    {
        foreach (var body in vehicles)
        {
            // who wakes in the middle of a step doesn't know yet what is below
            if (!body.Rolling) continue;
            var held = body.WheelsDown > 2;
            foreach (var wheel in CollectionsMarshal.AsSpan(body.Wheels))
            {
                wheel.Push(seconds);
                held &= !wheel.OnGround || (wheel.Held && !wheel.Ground.Body);
            }
            Park(body, held);
        }
    }

    /// <summary>
    /// What braked wheels leave of the speed, each on its own, would let a parked car creep down its slope: the body as a
    /// whole stays where it stopped.
    /// </summary>
    static void Park(Body body, bool held)
    {
        ref var data = ref body.Rigid!.Data;
        if (!held) body.Parked = null;
        else
        {
            var up = Vector3.Transform(Vector3.UnitY, data.Orientation);
            var away = (Vector3)data.Position - (body.Parked ??= data.Position);
            data.Velocity -= (JVector)((Vector3)data.Velocity + (Vector3)data.DeltaVelocity + away * 5).OnPlane(up);
            data.AngularVelocity -= (JVector)(up * Vector3.Dot(data.AngularVelocity, up));
        }
    }

    /// <summary>Who carries how much, so that the body stands level: evenly, but more where the middle of its mass is.</summary>
    static void ShareWeight(Body body)
    {
        var wheels = CollectionsMarshal.AsSpan(body.Wheels);
        var count = wheels.Length;
        var sumX = 0f;
        var sumZ = 0f;
        var xx = 0f;
        var xz = 0f;
        var zz = 0f;
        foreach (var wheel in wheels)
        {
            var at = wheel.RestingOn - body.Middle;
            sumX += at.X;
            sumZ += at.Z;
            xx += at.X * at.X;
            xz += at.X * at.Z;
            zz += at.Z * at.Z;
        }
        // share = a + b x + c z, with all shares together 1 and no torque about the middle
        var spread = new Symmetric(count, sumX, sumZ, xx + 1e-3f, xz, zz + 1e-3f).Inverse();
        var (a, b, c) = (spread * Vector3.UnitX) is var solution ? (solution.X, solution.Y, solution.Z) : default;
        var weight = body.Gravity ? body.Mass * Gravity.Length() : 0;
        foreach (var wheel in wheels)
        {
            var at = wheel.RestingOn - body.Middle;
            wheel.Share = MathF.Max(a + b * at.X + c * at.Z, 0) * weight;
        }
    }
}
