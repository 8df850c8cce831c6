using Jitter2.Dynamics;
using Jitter2.LinearMath;

namespace Lorvex.Platform;

/// <summary>What a push means: newtons over a step, the same for any mass, a blow (kg m/s), or a change of speed.</summary>
public enum Push { Force, Acceleration, Impulse, Velocity }

/// <summary>
/// Moves its node, and all colliders below it, by the laws of physics; or, kinematic, as code says. Inside a physics step
/// the node stands where physics has it, in frames where it is drawn. Code that writes the node moves the body.
/// </summary>
public sealed partial class Body : Component
{
    float mass = 1;
    float drag;
    float spinDrag = 0.05f;
    bool gravity = true;
    bool kinematic;
    float sleepThreshold = 0.005f;
    Vector3? center;

    /// <summary>Metres from its middle at which its mass, put in one ring, would be as hard to spin.</summary>
    float reach = 1;

    /// <summary>Drawn between its last two steps instead of at the last one.</summary>
    public bool Interpolated;

    /// <summary>So fast or thin that it could pass a wall within one step: looks ahead.</summary>
    public bool Continuous;

    /// <summary>Radians a second.</summary>
    public float FastestSpin = 50;

    /// <summary>How fast it may be pushed out of what it is stuck in, in metres a second.</summary>
    public float FastestWayOut = 10;

    // ---- what physics knows of it ----

    [NotCopied] internal RigidBody? Rigid;
    [NotCopied] internal readonly List<Collider> Colliders = [];
    [NotCopied] internal readonly List<Joint> Joints = [];
    [NotCopied] internal readonly List<Wheel> Wheels = [];
    [NotCopied] internal int WheelsDown;
    [NotCopied] internal bool Rolling;

    /// <summary>Where it stopped, while its brakes hold it.</summary>
    [NotCopied] internal Vector3? Parked;

    [NotCopied] internal Pose Now = Pose.None;
    [NotCopied] internal Pose Before = Pose.None;

    /// <summary>What physics last wrote to the node: a node found elsewhere was moved by code.</summary>
    [NotCopied] internal Pose Written = Pose.None;

    /// <summary>The middle of its mass, in the node.</summary>
    [NotCopied] internal Vector3 Middle;

    [NotCopied] internal Pose? Goal;
    [NotCopied] internal bool HadGoal, SetsOut;

    /// <summary>Does a dynamic body hang on it or touch it in this step?</summary>
    [NotCopied] internal bool Felt;

    /// <summary>Its node is drawn between two steps and must go back before the next one.</summary>
    [NotCopied] internal bool Shown;

    /// <summary>Hangs below the node of another body: that one's moves must not shift it.</summary>
    [NotCopied] internal bool Nested;

    [NotCopied] internal Node? Above;
    [NotCopied] internal Vector3 ForceNow, TorqueNow;
    [NotCopied] internal bool Pushed;
    [NotCopied] internal bool MassStale;
    [NotCopied] internal bool Dozing;
    [NotCopied] internal int Slot = -1;

    /// <summary>Told of each pair of colliders that touch, after every step in which they do.</summary>
    public event ContactHandler? Touching;

    internal bool Listened => Touching != null;

    internal void Tell(in Contact contact) => Touching?.Invoke(contact);

    protected override void SwitchedOn() => Physics.Add(this);
    protected override void SwitchedOff() => Physics.Remove(this);

    // ---- settings ----

    public float Mass
    {
        get => mass;
        set
        {
            value = MathF.Max(value, 1e-4f);
            if (value == mass) return;
            mass = value;
            MassStale = true;
        }
    }

    /// <summary>The middle of its mass, in its node. Unless set, worked out from the colliders.</summary>
    public Vector3 CenterOfMass
    {
        get
        {
            Settle();
            return center ?? Middle;
        }
        set
        {
            center = value;
            MassStale = true;
        }
    }

    /// <summary>The same point in the world.</summary>
    public Vector3 WorldCenterOfMass
    {
        get
        {
            Settle();
            return Now.ToWorld(Middle);
        }
    }

    /// <summary>The share of its speed that air takes away a second.</summary>
    public float Drag
    {
        get => drag;
        set
        {
            drag = value;
            ApplyDrag();
        }
    }

    public float SpinDrag
    {
        get => spinDrag;
        set
        {
            spinDrag = value;
            ApplyDrag();
        }
    }

    internal void ApplyDrag()
    {
        if (Rigid != null) Rigid.Damping = (Math.Clamp(drag * Time.StepDelta, 0, 1), Math.Clamp(spinDrag * Time.StepDelta, 0, 1));
    }

    public bool Gravity
    {
        get => gravity;
        set
        {
            gravity = value;
            if (Rigid != null) Rigid.AffectedByGravity = value;
        }
    }

    /// <summary>Moved by code alone; pushes others and isn't pushed. May change several times a second.</summary>
    public bool Kinematic
    {
        get => kinematic;
        set
        {
            if (kinematic == value) return;
            kinematic = value;
            Goal = null;
            if (Rigid == null) return;
            Physics.Synchronise();
            Rigid.MotionType = KindOf(value);
            if (value) Stop();
            else CatchUp();
        }
    }

    /// <summary>
    /// What code moves is static to the library, though with a speed of its own: its kinematic bodies tie all that they
    /// touch together, and in a battle nobody would ever fall asleep.
    /// </summary>
    internal static MotionType KindOf(bool kinematic) => kinematic ? MotionType.Static : MotionType.Dynamic;

    /// <summary>The library hands out gravity at the end of a step: who comes later would hang in the air for one.</summary>
    internal void CatchUp()
    {
        if (gravity) Rigid!.Data.DeltaVelocity = Physics.Gravity * (Time.StepDelta / Physics.Substeps);
    }

    /// <summary>Energy per kilogram below which it may fall asleep.</summary>
    public float SleepThreshold
    {
        get => sleepThreshold;
        set
        {
            sleepThreshold = value;
            ApplySleep();
        }
    }

    internal void ApplySleep()
    {
        if (Rigid == null) return;
        // what is small may turn faster, unless a muscle slowly takes it somewhere
        var speed = MathF.Sqrt(2 * sleepThreshold);
        Rigid.DeactivationThreshold = (Joints.Exists(static joint => joint.Muscle.Spring > 0) ? speed * 2
            : MathF.Max(speed * 2, MathF.Min(speed / reach, 10)), speed);
        Rigid.DeactivationTime = TimeSpan.FromSeconds(0.5);
    }

    // ---- where it is ----

    /// <summary>Where physics has it; the node may be drawn a little behind.</summary>
    public Vector3 Position
    {
        get
        {
            Physics.Synchronise();
            return Rigid != null ? Now.Position : Node.Position;
        }
        set => Teleport(value, Rotation);
    }

    public Quaternion Rotation
    {
        get
        {
            Physics.Synchronise();
            return Rigid != null ? Now.Rotation : Node.Rotation;
        }
        set => Teleport(Position, value);
    }

    /// <summary>At once, without a trail and without pushing what is in between.</summary>
    public void Teleport(Vector3 position, Quaternion rotation)
    {
        if (Rigid == null)
        {
            Node.SetPose(position, rotation);
            return;
        }
        Physics.Synchronise();
        Physics.Place(this, new Pose(position, rotation));
        Physics.Write(this, Now);
    }

    /// <summary>Kinematic: moves there during the next step, pushing and carrying what it touches.</summary>
    public void MoveTo(Vector3 position, Quaternion rotation)
    {
        var goal = new Pose(position, rotation);
        if (Rigid == null || !kinematic) Teleport(position, rotation);
        else if (Physics.IsPlace(this, goal)) Goal = goal;
    }

    // ---- how it moves ----

    /// <summary>Of the middle of its mass, in metres a second.</summary>
    public Vector3 Velocity
    {
        get => Rigid == null || FellAsleep ? Vector3.Zero : Rigid.Velocity;
        set
        {
            if (Rigid == null || kinematic) return;
            Dozing = false;
            Rigid.Velocity = value;
        }
    }

    /// <summary>Radians a second about each axis of the world.</summary>
    public Vector3 Spin
    {
        get => Rigid == null || FellAsleep ? Vector3.Zero : Rigid.AngularVelocity;
        set
        {
            if (Rigid == null || kinematic) return;
            Dozing = false;
            Rigid.AngularVelocity = value;
        }
    }

    // the library keeps the speed of those that it puts to sleep
    bool FellAsleep => !kinematic && !Rigid!.IsActive;

    /// <summary>At a point of the world, without taking in changes first: safe on worker threads.</summary>
    internal Vector3 VelocityNear(Vector3 point)
    {
        ref var data = ref Rigid!.Data;
        return (Vector3)data.Velocity + Vector3.Cross(data.AngularVelocity, point - (Vector3)data.Position);
    }

    internal void Stop()
    {
        ref var data = ref Rigid!.Data;
        data.Velocity = JVector.Zero;
        data.AngularVelocity = JVector.Zero;
    }

    public void AddForce(Vector3 force, Push kind = Push.Force) => Add(force, Vector3.Zero, kind);

    public void AddForceAt(Vector3 force, Vector3 point, Push kind = Push.Force) =>
        Add(force, Vector3.Cross(point - WorldCenterOfMass, force), kind);

    /// <summary>Newton metres about each axis of the world.</summary>
    public void AddTorque(Vector3 torque, Push kind = Push.Force) => Add(Vector3.Zero, torque, kind);

    void Add(Vector3 force, Vector3 torque, Push kind)
    {
        if (Rigid == null || kinematic || (force == Vector3.Zero && torque == Vector3.Zero)) return;
        Settle();
        WakeUp();
        if (kind is Push.Force or Push.Acceleration)
        {
            if (!Pushed) Physics.Pushed.Add(this);
            Pushed = true;
            ForceNow += kind == Push.Force ? force : force * mass;
            TorqueNow += kind == Push.Force ? torque : Resist(torque);
            return;
        }
        ref var data = ref Rigid.Data;
        data.Velocity += (JVector)(kind == Push.Impulse ? force / mass : force);
        if (torque != Vector3.Zero) data.AngularVelocity += kind == Push.Impulse ? JVector.Transform(torque, data.InverseInertiaWorld)
            : (JVector)torque;
    }

    /// <summary>The torque that spins it up by so much a second.</summary>
    Vector3 Resist(Vector3 spin) =>
        spin != Vector3.Zero && JSymmetricMatrix.Inverse(Rigid!.Data.InverseInertiaWorld, out var inertia)
            ? JVector.Transform(spin, inertia) : Vector3.Zero;

    // ---- sleep ----

    public bool Asleep => !kinematic && (Dozing || Rigid is { IsActive: false });

    public void WakeUp()
    {
        Dozing = false;
        if (!kinematic && Rigid is { IsActive: false }) Rigid.SetActivationState(true);
    }

    /// <summary>Lies still until something touches or wakes it; what hangs together sleeps when all of it was put to sleep.</summary>
    public void Sleep()
    {
        if (Rigid == null || kinematic) return;
        Dozing = Physics.Sleepers = true;
        Stop();
        Rigid.SetActivationState(false);
        foreach (var other in Rigid.Island.Bodies)
            if (other.MotionType == MotionType.Dynamic && other.IsActive && other.Tag is Body { Dozing: false })
                return;
        Physics.Solver.ForceSleepIsland(Rigid.Island);
    }
}
