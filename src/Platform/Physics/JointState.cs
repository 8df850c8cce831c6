/*
 * Solves a joint with impulses: pull at the anchors, turn for the muscle, stop for up to three
 * angle limits. Joint writes the settings; Prepare turns them into masses, biases and bounds for a
 * substep and applies the impulses remembered from the last one; Iterate, which needs Prepare's
 * results, corrects them and applies only the change. Body one is what is hung on, two is what
 * hangs; an impulse acts on two as it stands and on one reversed. The remembered impulses outlive
 * the substep, so they are zeroed when their part of the joint goes idle.
 */
using System.Runtime.CompilerServices;
using Jitter2;
using Jitter2.Dynamics;
using Jitter2.LinearMath;

namespace Lorvex.Platform;

/// <summary>
/// One joint as the solver works on it: anchors held together, angles kept within limits, a muscle. All in one
/// constraint, because a soldier has fourteen and each one on its own would fetch both bodies anew.
/// </summary>
unsafe struct JointState
{
    /// <summary>The share of an error that is mended within one step.</summary>
    const float Mend = 0.2f;

    /// <summary>
    /// How hard it pulls at most, in newtons for each kilogram that hangs on it: a man who is dragged against a wall can't
    /// follow, and a pull that grew on would tear him apart once he slips free.
    /// </summary>
    const float Hardest = 4000;

    // settings
    public Vector3 Anchor1, Anchor2;
    public Quaternion Frame1, Frame2, Wanted;
    public float Spring, Damper, Strongest;
    public Freedom Place;
    public float Reach, ReachSpring, ReachDamper;
    fixed int freedom[3];
    fixed float low[3];
    fixed float high[3];

    // worked out for a substep
    Vector3 arm1, arm2, wayBack, line;
    Symmetric hold, sum, drive;
    float holdSoft, lineMass, pullMost;
    Vector3 driveBias;
    float driveSoft, driveMost;
    /// <summary>
    /// Bit i is set when axis i has a stop in this substep: 5 means axes 0 and 2. Values of the
    /// other axes may be stale and must not be read.
    /// </summary>
    int rows;
    Vector3 axis0, axis1, axis2, ease0, ease1, ease2;
    Vector3 rowMass, rowBias, rowLow, rowHigh;

    // what was needed in the last substep is a good guess for this one
    Vector3 pull, turn, stop;

    public void Ease()
    {
        pull = turn = Vector3.Zero;
        // The line goes too: a NaN in it would survive being multiplied by a zero pull.
        stop = line = Vector3.Zero;
    }

    public void SetTurning((Freedom Freedom, float Low, float High) about, (Freedom Freedom, float Most) swing,
        (Freedom Freedom, float Most) tilt)
    {
        freedom[0] = (int)about.Freedom;
        low[0] = about.Low;
        high[0] = about.High;
        freedom[1] = (int)swing.Freedom;
        low[1] = -swing.Most;
        high[1] = swing.Most;
        freedom[2] = (int)tilt.Freedom;
        low[2] = -tilt.Most;
        high[2] = tilt.Most;
    }

    public void Prepare(ref RigidBodyData one, ref RigidBodyData two, in TimeStep time)
    {
        var rotation1 = Get(one.Orientation);
        var rotation2 = Get(two.Orientation);
        Symmetric inertia1 = Get(one.InverseInertiaWorld), inertia2 = Get(two.InverseInertiaWorld);
        sum = inertia1 + inertia2;
        var h = time.SubstepDt;
        // Turns an error into the speed that mends a fifth of it in a whole step. With a step of
        // 0.02 s this is 10 a second: a gap of 0.01 m asks for 0.1 m/s, which closes 0.002 m.
        var mend = Mend * time.InverseStepDt;

        // the muscle: an implicit spring, exact for any stiffness
        var strength = Damper + h * Spring;
        if (strength > 0 && Strongest > 0)
        {
            var off = rotation2 * Quaternion.Conjugate(rotation1 * Wanted);
            // Taking the spring at the end of the substep gives an impulse of -h * (Spring * off +
            // strength * spin). Solved for spin, that is this softness and the bias below. Spring
            // 100, damper 10 and h 0.01 make strength 11, and both factors 9.09.
            driveSoft = 1 / (h * strength);
            driveBias = Turn(off) * (Spring / strength);
            driveMost = Strongest * h;
            drive = (sum + driveSoft).Inverse();
        }
        else
        {
            driveMost = 0;
            turn = Vector3.Zero;
        }

        // Has to come before the warm start below, which reads the rows and axes chosen here.
        PrepareLimits(rotation1 * Frame1, rotation2 * Frame2, h, mend);

        // the anchors
        arm1 = Vector3.Transform(Anchor1, rotation1);
        arm2 = Vector3.Transform(Anchor2, rotation2);
        var mass1 = one.InverseMassVector.X;
        var mass2 = two.InverseMassVector.X;
        var gap = Get(two.Position) - Get(one.Position) + arm2 - arm1;
        // An impulse, hence the h: 10 kg hung on the world with h 0.005 allows 200 newton seconds.
        // A body with no inverse mass adds nothing, instead of a division by zero.
        pullMost = Hardest * h * ((mass1 > 0 ? 1 / mass1 : 0) + (mass2 > 0 ? 1 / mass2 : 0));
        if (Place == Freedom.Locked)
        {
            hold = (Symmetric.Lever(arm1, inertia1) + Symmetric.Lever(arm2, inertia2) + (mass1 + mass2)).Inverse();
            wayBack = gap * mend;
        }
        else if (Place == Freedom.Limited && gap.Length() is var length && length > Reach)
        {
            line = gap / MathF.Max(length, 1e-6f);
            var lever1 = Vector3.Cross(arm1, line);
            var lever2 = Vector3.Cross(arm2, line);
            var stiffness = ReachDamper + h * ReachSpring;
            // With neither spring nor damper it is a rope: no softness, and the excess length is
            // mended like any other error.
            holdSoft = stiffness > 0 ? 1 / (h * stiffness) : 0;
            lineMass = 1 / (mass1 + mass2 + Vector3.Dot(lever1, inertia1 * lever1) + Vector3.Dot(lever2, inertia2 * lever2) + holdSoft);
            // In this mode wayBack and pull are used as plain numbers along the line, in X only;
            // when locked they are whole vectors in the world.
            wayBack = new Vector3((length - Reach) * (stiffness > 0 ? ReachSpring / stiffness : mend), 0, 0);
        }
        else
        {
            // Free or slack. Iterate takes a zero lineMass as nothing to do, and the old pull must
            // not return when the line tightens.
            lineMass = 0;
            pull = Vector3.Zero;
        }

        // begin with what held last time
        var twist = turn;
        // A stop that was active but isn't now loses its impulse, or it would push again from an
        // old value on its next contact.
        if ((rows & 1) != 0) twist += axis0 * stop.X; else stop.X = 0;
        if ((rows & 2) != 0) twist += axis1 * stop.Y; else stop.Y = 0;
        if ((rows & 4) != 0) twist += axis2 * stop.Z; else stop.Z = 0;
        var force = Place == Freedom.Limited ? line * pull.X : pull;
        Apply(ref one, ref two, inertia1, inertia2, force, twist);
    }

    /// <summary>Angles about three axes midway between the two bodies, and which of them need a stop.</summary>
    void PrepareLimits(Quaternion frame1, Quaternion frame2, float h, float mend)
    {
        rows = 0;
        // Works because Free is 2, Locked 0 and Limited 1: the bits leave 2 only if all three are
        // free.
        if ((freedom[0] & freedom[1] & freedom[2]) == (int)Freedom.Free) return;

        var between = Quaternion.Conjugate(frame1) * frame2;
        // Both signs are the same rotation; this one is the shorter way round.
        if (between.W < 0) between = -between;
        var level = MathF.Sqrt(between.X * between.X + between.W * between.W);
        Vector3 angles;
        Quaternion half;
        if (level > 1e-4f)
        {
            // swing * twist, both as angles
            var swing = new Vector2(between.Y * between.W - between.Z * between.X, between.Z * between.W + between.Y * between.X) / level;
            var size = swing.Length();
            // Size is the sine of half the swing, level its cosine. A swing of 60 degrees about Y
            // has 0.5 and 0.866, so the factor is 2.094 and the angle 0.5 * 2.094 = 1.047 radians.
            // Near zero the factor tends to 2, without dividing by size.
            var angle = size > 1e-5f ? 2 * MathF.Atan2(size, level) / size : 2;
            angles = new Vector3(2 * MathF.Atan2(between.X, between.W), swing.X * angle, swing.Y * angle);
            // Adding the identity and normalising halves the swing, so the axes lie midway between
            // the bodies.
            half = Quaternion.Normalize(new Quaternion(0, swing.X, swing.Y, 1 + level));
        }
        else
        {
            // Swung by nearly half a turn, the twist can't be told from the swing; it counts as
            // zero and the swing as pi.
            angles = new Vector3(0, between.Y, between.Z) * MathF.PI;
            half = Quaternion.Normalize(new Quaternion(0, between.Y, between.Z, 1));
        }

        var frame = Matrix4x4.CreateFromQuaternion(frame1 * half);
        Row(0, new Vector3(frame.M11, frame.M12, frame.M13), angles.X, h, mend, ref axis0, ref ease0, ref rowMass.X, ref rowBias.X,
            ref rowLow.X, ref rowHigh.X);
        Row(1, new Vector3(frame.M21, frame.M22, frame.M23), angles.Y, h, mend, ref axis1, ref ease1, ref rowMass.Y, ref rowBias.Y,
            ref rowLow.Y, ref rowHigh.Y);
        Row(2, new Vector3(frame.M31, frame.M32, frame.M33), angles.Z, h, mend, ref axis2, ref ease2, ref rowMass.Z, ref rowBias.Z,
            ref rowLow.Z, ref rowHigh.Z);
    }

    void Row(int index, Vector3 about, float angle, float h, float mend, ref Vector3 axis, ref Vector3 ease, ref float mass,
        ref float bias, ref float least, ref float most)
    {
        // near a limit only: within a tenth of a radian
        const float Near = 0.1f;
        switch ((Freedom)freedom[index])
        {
            case Freedom.Free:
                return;
            case Freedom.Locked:
                bias = angle * mend;
                least = float.MinValue;
                most = float.MaxValue;
                break;
            default:
                if (angle > high[index] - Near)
                {
                    var over = angle - high[index];
                    // Past the limit, the excess is mended gradually. Short of it the bias is
                    // negative and permits just the speed that reaches the limit within this
                    // substep: 0.05 radians away with h 0.005, nothing happens below 10 radians a
                    // second. The stop may only push back, so the impulse stays at or below 0; the
                    // low side mirrors this.
                    bias = over > 0 ? over * mend : over / h;
                    least = float.MinValue;
                    most = 0;
                }
                else if (angle < low[index] + Near)
                {
                    var under = angle - low[index];
                    bias = under < 0 ? under * mend : under / h;
                    least = 0;
                    most = float.MaxValue;
                }
                else return;
                break;
        }
        rows |= 1 << index;
        axis = about;
        // How much the relative spin changes for a unit of impulse about this axis; Stop uses it
        // to keep spin current. The floor below covers two bodies that can't be turned about it.
        ease = sum * about;
        mass = 1 / MathF.Max(Vector3.Dot(about, ease), 1e-9f);
    }

    public void Iterate(ref RigidBodyData one, ref RigidBodyData two)
    {
        Symmetric inertia1 = Get(one.InverseInertiaWorld), inertia2 = Get(two.InverseInertiaWorld);
        var spin = Get(two.AngularVelocity) - Get(one.AngularVelocity);
        var twist = Vector3.Zero;

        if (driveMost > 0)
        {
            var before = turn;
            turn -= drive * (spin + driveBias + turn * driveSoft);
            // The whole impulse is limited, not this iteration's change, so the muscle's torque
            // over the substep stays within Strongest.
            if (turn.LengthSquared() > driveMost * driveMost) turn *= driveMost / turn.Length();
            twist = turn - before;
            spin += sum * twist;
        }
        if ((rows & 1) != 0) Stop(axis0, ease0, rowMass.X, rowBias.X, rowLow.X, rowHigh.X, ref stop.X, ref spin, ref twist);
        if ((rows & 2) != 0) Stop(axis1, ease1, rowMass.Y, rowBias.Y, rowLow.Y, rowHigh.Y, ref stop.Y, ref spin, ref twist);
        if ((rows & 4) != 0) Stop(axis2, ease2, rowMass.Z, rowBias.Z, rowLow.Z, rowHigh.Z, ref stop.Z, ref spin, ref twist);

        // the anchors have the last word
        var spin1 = Get(one.AngularVelocity) - inertia1 * twist;
        var spin2 = Get(two.AngularVelocity) + inertia2 * twist;
        var speed = Get(two.Velocity) + Vector3.Cross(spin2, arm2) - Get(one.Velocity) - Vector3.Cross(spin1, arm1);
        var force = Vector3.Zero;
        if (Place == Freedom.Locked)
        {
            var before = pull;
            pull -= hold * (speed + wayBack);
            if (pull.LengthSquared() > pullMost * pullMost) pull *= pullMost / pull.Length();
            force = pull - before;
        }
        else if (lineMass > 0)
        {
            var before = pull.X;
            // The line points from one's anchor to two's, so a negative pull draws them together.
            // The upper bound of 0 keeps a sling from pushing.
            pull.X = Math.Clamp(before - lineMass * (Vector3.Dot(speed, line) + wayBack.X + holdSoft * before), -pullMost, 0);
            force = line * (pull.X - before);
        }
        Apply(ref one, ref two, inertia1, inertia2, force, twist);
    }

    static void Stop(Vector3 axis, Vector3 ease, float mass, float bias, float least, float most, ref float sum, ref Vector3 spin,
        ref Vector3 twist)
    {
        var before = sum;
        // Clamping the sum rather than the change lets a later iteration take back what an earlier
        // one gave too much.
        sum = Math.Clamp(before - mass * (Vector3.Dot(spin, axis) + bias), least, most);
        var change = sum - before;
        twist += axis * change;
        spin += ease * change;
    }

    readonly void Apply(ref RigidBodyData one, ref RigidBodyData two, in Symmetric inertia1, in Symmetric inertia2, Vector3 force,
        Vector3 twist)
    {
        // what isn't dynamic isn't locked either: others may be reading it
        if (one.MotionType == MotionType.Dynamic)
        {
            Get(one.Velocity) -= force * one.InverseMassVector.X;
            Get(one.AngularVelocity) -= inertia1 * (Vector3.Cross(arm1, force) + twist);
        }
        if (two.MotionType == MotionType.Dynamic)
        {
            Get(two.Velocity) += force * two.InverseMassVector.X;
            Get(two.AngularVelocity) += inertia2 * (Vector3.Cross(arm2, force) + twist);
        }
    }

    /// <summary>A rotation as axis times angle, the shorter way.</summary>
    static Vector3 Turn(Quaternion rotation)
    {
        var axis = new Vector3(rotation.X, rotation.Y, rotation.Z);
        var size = axis.Length();
        if (size < 1e-5f) return axis * (rotation.W < 0 ? -2 : 2);
        // A negative W means more than half a turn, so the sign flips: 300 degrees about X (X 0.5,
        // W -0.866) comes out as -60 degrees, -1.047 in X.
        return axis * (2 * MathF.Atan2(rotation.W < 0 ? -size : size, MathF.Abs(rotation.W)) / size);
    }

    // the library's vectors are ours under another name
    [MethodImpl(MethodImplOptions.AggressiveInlining)] static ref Vector3 Get(in JVector vector) =>
        ref Unsafe.As<JVector, Vector3>(ref Unsafe.AsRef(in vector));
    [MethodImpl(MethodImplOptions.AggressiveInlining)] static Quaternion Get(in JQuaternion rotation) =>
        Unsafe.As<JQuaternion, Quaternion>(ref Unsafe.AsRef(in rotation));
    /// <summary>
    /// A copy, as for the rotation; only the vector version returns a reference, through which
    /// Apply writes the velocities. All three rely on both types having the same layout.
    /// </summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)] static Symmetric Get(in JSymmetricMatrix matrix) =>
        Unsafe.As<JSymmetricMatrix, Symmetric>(ref Unsafe.AsRef(in matrix));
}
