using System.Runtime.InteropServices;

namespace Lorvex.Platform;

/// <summary>
/// A spring inside the solver that turns a body toward a pose: newton metres a radian, newton metres for each radian a
/// second, and the most it can give. However stiff it is, it neither shakes nor explodes.
/// </summary>
public readonly record struct Muscle(float Spring, float Damper, float Strongest)
{
    public static readonly Muscle Limp = default;
}

public enum Freedom { Locked, Limited, Free }

/// <summary>
/// Hangs the body of its node on another, or on the world. Angles are those of this body as the other one sees it, from
/// where they were when it was connected: about <see cref="Axis"/>, then about <see cref="SecondAxis"/> and the third one.
/// Everything may change while running. It never breaks.
/// </summary>
public sealed class Joint : Component
{
    Body? to;
    Freedom place, turn, swing, tilt;
    Vector2 turnLimits;
    float swingLimit, tiltLimit, reach, reachSpring, reachDamper;
    Muscle muscle;
    Quaternion pose = Quaternion.Identity;

    [NotCopied] Body? own;
    [NotCopied] unsafe JointState* state;
    [NotCopied] JointConstraint? constraint;

    /// <summary>The body that hangs.</summary>
    public Body? Own => own ? own : own = Node.Get<Body>();

    /// <summary>What it hangs on; none = the world.</summary>
    public Body? To => to;

    /// <summary>Joins the two where and as they are now, at a point of the world.</summary>
    public void Connect(Body? other, Vector3 point)
    {
        Disconnect();
        to?.Joints.Remove(this);
        to = other ? other : null;
        Anchor = LocalPoint(Node, point);
        ToAnchor = other ? LocalPoint(other.Node, point) : point;
        Rest = pose = other ? Quaternion.Conjugate(other.Node.Rotation) * Node.Rotation : Node.Rotation;
        Physics.Join(this);

        // in metres, whatever the node's scale
        static Vector3 LocalPoint(Node node, Vector3 point) =>
            Vector3.Transform(point - node.Position, Quaternion.Conjugate(node.Rotation));
    }

    /// <summary>Where it holds this body: a point of its node, in metres.</summary>
    public Vector3 Anchor { get; set => Set(ref field, value); }

    /// <summary>Where it holds the other one: a point of its node, or of the world.</summary>
    public Vector3 ToAnchor { get; set => Set(ref field, value); }

    /// <summary>The two anchors in the world: apart only as far as the joint is pulled open.</summary>
    public Vector3 WorldAnchor => Own is { } body ? new Pose(body.Position, body.Rotation).ToWorld(Anchor) : Node.Position;

    public Vector3 WorldToAnchor => to != null ? new Pose(to.Position, to.Rotation).ToWorld(ToAnchor) : ToAnchor;

    /// <summary>This body's rotation in the other's when all angles are zero.</summary>
    public Quaternion Rest { get; set => Set(ref field, value); } = Quaternion.Identity;

    public Vector3 Axis { get; set => Set(ref field, value); } = Vector3.UnitX;
    public Vector3 SecondAxis { get; set => Set(ref field, value); } = Vector3.UnitY;

    // ---- limits, in degrees ----

    public void LimitTurn(float low, float high)
    {
        turn = low == 0 && high == 0 ? Freedom.Locked : Freedom.Limited;
        turnLimits = new Vector2(low, high) * Angles.ToRadians;
        Fit();
    }

    /// <summary>To both sides; 0 locks it.</summary>
    public void LimitSwing(float most)
    {
        swing = most == 0 ? Freedom.Locked : Freedom.Limited;
        swingLimit = most * Angles.ToRadians;
        Fit();
    }

    public void LimitTilt(float most)
    {
        tilt = most == 0 ? Freedom.Locked : Freedom.Limited;
        tiltLimit = most * Angles.ToRadians;
        Fit();
    }

    /// <summary>All three at once.</summary>
    public Freedom Turning
    {
        set
        {
            turn = swing = tilt = value;
            Fit();
        }
    }

    /// <summary>Are the anchors held together, kept within reach (<see cref="LimitReach"/>), or free?</summary>
    public Freedom Moving { get => place; set => Set(ref place, value); }

    /// <summary>A sling: free up to this length, then held by a spring; without a spring like a rope.</summary>
    public void LimitReach(float metres, float spring = 0, float damper = 0)
    {
        place = Freedom.Limited;
        reach = metres;
        reachSpring = spring;
        reachDamper = damper;
        Fit();
    }

    // ---- the muscle ----

    public unsafe Muscle Muscle
    {
        get => muscle;
        set
        {
            if (value == muscle) return;
            var pulled = muscle.Spring > 0;
            var pulls = value.Spring > 0;
            muscle = value;
            own?.WakeUp();
            if (pulled != pulls) FitSleep();
            if (state != null)
            {
                state->Spring = value.Spring;
                state->Damper = value.Damper;
                state->Strongest = value.Strongest;
            }
        }
    }

    /// <summary>The rotation the muscle wants: of this body in the other, or in the world.</summary>
    public unsafe Quaternion Pose
    {
        get => pose;
        set
        {
            // a sleeper wakes when he is asked to move, not when he is asked to stay
            if (muscle.Spring > 0 && MathF.Abs(Quaternion.Dot(pose, value)) < 0.9999f && own is { Asleep: true }) own.WakeUp();
            pose = value;
            if (state != null) state->Wanted = value;
        }
    }

    // ---- in the solver ----

    protected override void SwitchedOn() => Physics.Join(this);

    protected override void SwitchedOff()
    {
        Disconnect();
        own?.Joints.Remove(this);
        to?.Joints.Remove(this);
    }

    /// <summary>As soon as both bodies are in the world. What hung on one that was destroyed hangs on nothing, not on the world.</summary>
    internal unsafe void TryConnect()
    {
        if (constraint != null || !On || own?.Rigid == null || to is { Rigid: null }) return;
        state = (JointState*)NativeMemory.AlignedAlloc((nuint)sizeof(JointState), 64);
        *state = default;
        constraint = Physics.Solver.CreateConstraint<JointConstraint>(to?.Rigid ?? Physics.Solver.NullBody, own.Rigid);
        constraint.Data.JointState = state;
        state->Wanted = pose;
        state->Spring = muscle.Spring;
        state->Damper = muscle.Damper;
        state->Strongest = muscle.Strongest;
        Fit();
        FitSleep();
    }

    void FitSleep()
    {
        own?.ApplySleep();
        to?.ApplySleep();
    }

    internal unsafe void Disconnect()
    {
        if (constraint is { IsValid: true }) Physics.Solver.Remove(constraint);
        constraint = null;
        if (state != null) NativeMemory.AlignedFree(state);
        state = null;
    }

    void Set<T>(ref T setting, T value)
    {
        setting = value;
        Fit();
    }

    /// <summary>Hands the settings to the solver.</summary>
    internal unsafe void Fit()
    {
        if (state == null) return;
        state->Anchor1 = to != null ? ToAnchor - to.Middle : ToAnchor;
        state->Anchor2 = Anchor - own!.Middle;
        var third = Vector3.Cross(Axis, SecondAxis).Normalised;
        var first = Axis.Normalised;
        var frame = Rotations.Look(third, Vector3.Cross(third, first));
        state->Frame1 = Rest * frame;
        state->Frame2 = frame;
        state->SetTurning((turn, turnLimits.X, turnLimits.Y), (swing, swingLimit), (tilt, tiltLimit));
        state->Place = place;
        state->Reach = reach;
        state->ReachSpring = reachSpring;
        state->ReachDamper = reachDamper;
        if (own is { Kinematic: false }) own.WakeUp();
    }

    /// <summary>One side was moved by code: the other must not sleep on.</summary>
    internal void Feel(Body moved)
    {
        var other = moved == own ? to : own;
        if (other is { Kinematic: false, Asleep: true }) other.WakeUp();
    }

    /// <summary>What it pulled with is no number any more, and would never be one again.</summary>
    internal unsafe void Ease()
    {
        if (state != null) state->Ease();
    }

    internal bool Hangs(Body body) => own == body || to == body;
}
