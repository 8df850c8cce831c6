namespace Lorvex;

/// <summary>
/// What holds a living body together. Who falls, lies or leaps is moved by them alone: each joint is pulled toward a pose
/// (Tense, Drive). Who is animated hangs on them from the waist up, so that a hit is seen in the part that it struck (Follow).
/// </summary>
public sealed class Muscles
{
    /// <summary>May upper bodies hang on muscles at all?</summary>
    public static bool Physical = true;

    /// <summary>How strongly each part holds its pose, in the order of the moves.</summary>
    internal static readonly float[] Grip = [1, 0.55f, 0.45f, 0.62f, 0.62f, 0.7f, 0.7f, 0.82f, 0.82f, 0.8f, 0.8f, 0.86f, 0.86f, 1, 1];

    /// <summary>What a joint was last asked for: muscles tense slowly and give quickly.</summary>
    struct Motor
    {
        public Quaternion Pose;

        /// <summary>Spring, damper and greatest torque.</summary>
        public Vector3 Force;

        public bool Primed;
    }

    Motor[] motors = [];

    public LXSkeleton Skeleton { get; private set; } = null!;

    /// <summary>The parts in the order of the moves: pelvis, chest, head, then pairs.</summary>
    public LXBone[] Parts { get; private set; } = [];

    /// <summary>How weak each part still is from a hit, 0..1.</summary>
    public readonly float[] Weakness = new float[LXMoveLib.Bones];

    /// <summary>How hurt each zone of the body is, 0..1.</summary>
    public readonly float[] Hurt = new float[LXHealth.Zones];

    /// <summary>1 right after a blast, quickly gone: all of them tense up.</summary>
    public float Jolt;

    readonly Pose before = new();

    public void Begin(LXSkeleton body)
    {
        Skeleton = body;
        Jolt = 0;
        Parts = [body.Pelvis, body.Chest, body.Head, .. body.UpperArms, .. body.Forearms, .. body.Hands, .. body.Thighs,
            .. body.Shins, .. body.Feet];
        motors = new Motor[body.Parts.Count];
    }

    public void Shift(Vector3 offset) => before.Shift(offset);

    public void Recover(float dt)
    {
        Jolt = MathF.Max(Jolt - dt / 0.22f, 0);
        foreach (ref var weakness in Weakness.AsSpan()) weakness = MathF.Max(weakness - dt / 1.1f, 0);
    }

    // ---- alone ----

    /// <summary>Spring, damper and greatest torque of the joints of somebody who falls or lies.</summary>
    static Vector3 Usual(LXBodyPart region) => region switch
    {
        LXBodyPart.Chest => new(450, 36, 140),
        LXBodyPart.Head => new(105, 11, 36),
        LXBodyPart.UpperArm => new(150, 15, 50),
        LXBodyPart.Forearm => new(115, 12, 38),
        LXBodyPart.Hand => new(40, 6, 15),
        LXBodyPart.Thigh or LXBodyPart.Shin => new(255, 22, 80),
        _ => new(45, 9, 18),
    };

    /// <param name="smoothing">Seconds in which it gets most of the way to a new pose.</param>
    /// <param name="authority">How much of his muscle he uses.</param>
    public void Tense(LXBone part, Quaternion pose, float smoothing, float authority, Vector3? strength = null)
    {
        if (!part.Joint || part.Severed) return;
        ref var motor = ref motors[part.Index];
        var own = strength ?? Usual(part.Region);
        var muscle = LXMuscle.Build(own.X, own.Y, own.Z, authority);
        var wanted = new Vector3(muscle.Spring, muscle.Damper, muscle.Strongest);
        if (motor.Primed)
        {
            motor.Force += (wanted - motor.Force) * Smooth.Share(wanted.X > motor.Force.X ? 10 : 24, Time.Delta);
            motor.Pose = smoothing > 0 ? Rotations.Slerp(motor.Pose, pose, Smooth.Share(1 / smoothing, Time.Delta)) : pose;
        }
        else motor = new Motor { Pose = pose, Force = wanted, Primed = true };
        LXMuscle.Apply(part, motor.Pose, motor.Force.X, motor.Force.Y, motor.Force.Z, 1);
    }

    /// <summary>As <see cref="Tense"/>, as far as the part can: wounds weaken it, and legs without ground.</summary>
    public void Drive(LXBone part, Quaternion pose, float smoothing, float authority, Vector3? strength = null)
    {
        if (part.Lost) return;
        authority *= (1 + 0.3f * Jolt) * Math.Clamp(part.Strength, 0, 1);
        if (part.IsLeg) authority *= 0.55f + 0.45f * Skeleton.SupportStrength;
        Tense(part, pose, smoothing, authority, strength);
    }

    public void Relax(float authority)
    {
        foreach (var part in Skeleton.Parts) Tense(part, part.RestRelative, 0.05f, authority);
    }

    /// <summary>Something else moves him now, and later the joints begin anew.</summary>
    public void LetGo()
    {
        foreach (ref var motor in motors.AsSpan()) motor.Primed = false;
        foreach (var part in Skeleton.Parts)
            if (part.Joint && !part.Lost)
                part.Joint.Muscle = Muscle.Limp;
    }

    /// <summary>How a shoulder and an elbow must bend for the hand to reach a point; false right at the shoulder.</summary>
    public bool SolveArm(int side, Vector3 goal, out Quaternion arm, out float elbow)
    {
        const float Upper = 0.29f;
        const float Lower = 0.355f;
        arm = Quaternion.Identity;
        elbow = -16;
        var chest = Skeleton.Chest.Node;
        var shoulder = Shoulder(side);
        var way = goal - shoulder;
        if (way.LengthSquared() < 1e-4f) return false;
        var hand = shoulder + way.Normalised * Math.Clamp(way.Length(), 0.12f, 0.59f);
        var joint = Limb.Joint(shoulder, ref hand, Upper, Lower, chest.Right * Pose.Side(side)
            - Vector3.UnitY * 0.4f - chest.Forward * 0.2f);
        var (upper, lower) = ((joint - shoulder).Normalised, (hand - joint).Normalised);
        var bend = lower.OnPlane(upper);
        if (bend.LengthSquared() < 0.01f) return false;
        arm = chest.Rotation.Inverted * Rotations.Look(bend, -upper);
        elbow = -Math.Clamp(Vectors.Angle(upper, lower), 8, 140);
        return true;
    }

    public Vector3 Shoulder(int side) =>
        Skeleton.Chest.Node.Position + Skeleton.Chest.Node.Rotation * Skeleton.UpperArms[side].Joint!.ToAnchor;

    // ---- below a pose ----

    public float HurtOf(int part) => part switch
    {
        >= LXMoveLib.UpperArm and < LXMoveLib.Thigh => Hurt[part % 2 == 1 ? LXHealth.LeftArm : LXHealth.RightArm],
        >= LXMoveLib.Thigh and < LXMoveLib.Foot => Hurt[part % 2 == 1 ? LXHealth.LeftLeg : LXHealth.RightLeg],
        _ => 0,
    };

    /// <summary>A part is struck: pushed at so many metres a second, and weak for a moment.</summary>
    public void Knock(int part, float weakness, Vector3 push)
    {
        Weakness[part] = MathF.Max(Weakness[part], weakness);
        Parts[part].Rigid.AddForce(push, Push.Velocity);
    }

    /// <summary>Brings all parts to their pose in this step.</summary>
    /// <param name="soft">From the waist up he hangs on his muscles; else every part is put where it belongs.</param>
    /// <param name="interpolated">Its movement is drawn smoothly.</param>
    public void Follow(Pose pose, bool soft, bool interpolated, float dt)
    {
        for (var i = 0; i < Parts.Length; i++)
        {
            if (Parts[i].Lost) continue;
            var body = Parts[i].Rigid;
            var hangs = soft && Physical && i is >= LXMoveLib.Chest and < LXMoveLib.Thigh;
            if (body.Kinematic == hangs)
            {
                body.Kinematic = !hangs;
                body.Interpolated = interpolated;
                // two hands on a small weapon would push each other off it, and neighbours would bend his arms
                Parts[i].Shape.PassesThrough = hangs ? 1u << LXLayers.Soldiers : 0;
            }
            // a badly hurt arm hangs
            if (hangs && body.Gravity != HurtOf(i) > 0.3f) body.Gravity = !body.Gravity;
            if (hangs) Pull(i, body, pose.Places[i], pose.Turns[i], dt);
            else body.MoveTo(pose.Places[i], pose.Turns[i]);
        }
        before.Copy(pose);
    }

    /// <summary>He is about to bring his whole body somewhere, from where it is now.</summary>
    public void Gather()
    {
        LetGo();
        before.Read(Parts);
        // he doesn't stumble over himself
        foreach (var part in Parts) part.Shape.PassesThrough = 1u << LXLayers.Soldiers;
    }

    /// <summary>All parts make for their pose, as far as the ground and what lies about let them.</summary>
    public void Strive(Pose pose, float dt)
    {
        for (var i = 0; i < Parts.Length; i++)
            if (!Parts[i].Lost)
                Pull(i, Parts[i].Rigid, pose.Places[i], pose.Turns[i], dt);
        before.Copy(pose);
    }

    /// <summary>Gives it the speed that brings it to its pose, as far as its strength goes.</summary>
    void Pull(int part, Body body, Vector3 place, Quaternion turn, float dt)
    {
        if (Vector3.Distance(body.Position, place) > 0.5f)
        {
            body.Teleport(place, turn);
            body.Velocity = Vector3.Zero;
            body.Spin = Vector3.Zero;
            return;
        }
        var strength = Math.Clamp(Grip[part] * (1 - 0.85f * Weakness[part]) * (1 - 0.45f * HurtOf(part)), 0, 1);
        // however weak it is, it comes along
        var far = Smooth.Step((Vector3.Distance(body.Position, place) - 0.2f) / 0.25f);
        strength = MathF.Max(strength, far);
        // it goes along with the pose, and back to it no faster than a man would: else it would beat against a wall beside him
        var along = place - before.Places[part];
        var behind = place + turn * body.CenterOfMass - body.WorldCenterOfMass - along;
        body.Velocity = Vector3.Lerp(body.Velocity, along / dt + (behind / dt).Clamped(1 + 5 * far), strength);

        var left = turn * body.Rotation.Inverted;
        if (left.W < 0) left = -left;
        var axis = new Vector3(left.X, left.Y, left.Z);
        var sine = axis.Length();
        var spin = sine > 1e-4f ? axis / sine * MathF.Min(2 * MathF.Atan2(sine, left.W) / dt, 16) : Vector3.Zero;
        body.Spin = Vector3.Lerp(body.Spin, spin, strength);
    }
}
