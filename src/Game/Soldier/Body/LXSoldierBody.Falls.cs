namespace Lorvex;

/// <summary>The physical drive: muscles in the joints of a soldier who falls or lies.</summary>
public sealed partial class LXSoldierBody
{
    const float FallSettle = 0.45f, FallMax = 1.6f;

    /// <summary>What a joint was last asked for: muscles tense slowly and give quickly.</summary>
    struct Motor
    {
        public Quaternion Pose;

        /// <summary>Spring, damper and greatest torque.</summary>
        public Vector3 Force;

        public bool Primed;
    }

    Motor[] motors = [];
    Vector3 fallDirection;

    /// <summary>Phase time at which trunk or head met the ground; -1 before that.</summary>
    float landedAt = -1;

    /// <summary>Spring, damper and greatest torque of the joints of somebody who falls or lies.</summary>
    static Vector3 MuscleOf(LXBodyPart region) => region switch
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
    void Tense(LXBone part, Quaternion pose, float smoothing, float authority, Vector3? strength = null)
    {
        if (!part.Joint || part.Severed) return;
        ref var motor = ref motors[part.Index];
        var own = strength ?? MuscleOf(part.Region);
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
    void Drive(LXBone part, Quaternion pose, float smoothing, float authority, Vector3? strength = null)
    {
        if (part.Lost) return;
        authority *= (1 + 0.3f * jolt) * Math.Clamp(part.Strength, 0, 1);
        if (part.IsLeg) authority *= 0.55f + 0.45f * SupportStrength;
        Tense(part, pose, smoothing, authority, strength);
    }

    void Relax(float authority)
    {
        foreach (var part in Body.Parts) Tense(part, part.RestRelative, 0.05f, authority);
    }

    /// <summary>Arms go out to where he falls, and give once he has landed.</summary>
    void Fall(float dt)
    {
        var (speed, chest) = (Body.CenterVelocity, Body.Chest.Node);
        var toward = speed.Flat.Length() > 0.2f ? speed.Flat : chest.Up.Flat.Length() > 0.1f ? chest.Up.Flat : fallDirection;
        fallDirection = Vectors.Slerp(fallDirection, toward.Normalised, Smooth.Share(1 / 0.12f, dt)).Normalised;
        if (phaseTime > 0.12f && landedAt < 0 && (Supported(Body.Chest, out _) || Supported(Body.Pelvis, out _) || Supported(Body.Head, out _))) landedAt = phaseTime;

        var brace = Math.Clamp(1 - 2 * (phaseTime - 0.9f), 0, 1) * (landedAt < 0 ? 1 : Math.Clamp(1 - (phaseTime - landedAt) / 0.35f, 0, 1));
        for (var side = 0; side < 2; side++)
        {
            var sx = Side(side);
            var shoulder = chest.Position + chest.Rotation * Body.UpperArms[side].Joint!.ToAnchor;
            var hand = shoulder + 0.58f * (0.75f * fallDirection - Vector3.UnitY * 0.55f + chest.Right * (0.25f * sx)).Normalised;
            if (SolveArm(side, hand, out var arm, out var elbow)) elbow = MathF.Max(elbow, -35);
            else (arm, elbow) = (Rotations.Euler(-20, 0, 18 * sx), -30);
            Drive(Body.UpperArms[side], arm, 0.05f, MathF.Max(brace, 0.06f));
            Drive(Body.Forearms[side], Rotations.Euler(elbow, 0, 0), 0.05f, MathF.Max(brace, 0.06f));
            Drive(Body.Hands[side], Rotations.Euler(18, 0, 0), 0.05f, MathF.Max(0.8f * brace, 0.06f));
            Drive(Body.Thighs[side], Rotations.Euler(-26, 0, 4 * sx), 0.06f, MathF.Max(0.45f * brace, 0.06f));
            Drive(Body.Shins[side], Rotations.Euler(40, 0, 0), 0.06f, MathF.Max(0.45f * brace, 0.06f));
            Drive(Body.Feet[side], Body.Feet[side].RestRelative, 0.06f, 0.06f);
        }
        // the chin goes to the chest when he falls on his back
        var forward = Vector3.Dot(fallDirection, chest.Forward.Flat.Normalised);
        Drive(Body.Head, Rotations.Euler(forward < -0.3f ? 34 : forward > 0.3f ? -24 : 14, 0, 0), 0.06f, MathF.Max(0.9f * brace, 0.1f));
        Drive(Body.Chest, Rotations.Euler(forward < -0.3f ? 18 : 4, 0, 0), 0.08f, MathF.Max(0.55f * brace, 0.06f));

        Body.TipOver(Id & 1);
        if (phaseTime > FallSettle && IsGrounded && ((landedAt >= 0 && speed.Length() < 1.6f) || phaseTime > FallMax)) Enter(LXBodyPhase.OnGround);
    }

    void Lie()
    {
        if (phaseTime < 2) Body.TipOver(Id & 1);
        var restless = struggle.Strength;
        if (restless > 0.01f)
        {
            Struggle(restless);
            return;
        }
        for (var side = 0; side < 2; side++)
        {
            var sx = Side(side);
            Drive(Body.Thighs[side], Rotations.Euler(-15, 0, 3 * sx), 0.25f, 0.3f);
            Drive(Body.Shins[side], Rotations.Euler(25, 0, 0), 0.25f, 0.3f);
            Drive(Body.Feet[side], Body.Feet[side].RestRelative, 0.2f, 0.15f);
            Drive(Body.UpperArms[side], Rotations.Euler(-15, 0, 12 * sx), 0.25f, 0.3f);
            Drive(Body.Forearms[side], Rotations.Euler(-30, 0, 0), 0.25f, 0.3f);
            Drive(Body.Hands[side], Rotations.Euler(-20, 0, 0), 0.2f, 0.3f);
        }
        Drive(Body.Chest, Rotations.Euler(6, 0, 0), 0.15f, 0.3f);
        Drive(Body.Head, Rotations.Euler(10, 0, 0), 0.12f, 0.3f);
    }

    /// <summary>How a shoulder and an elbow must bend for the hand to reach a point; false right at the shoulder.</summary>
    bool SolveArm(int side, Vector3 goal, out Quaternion arm, out float elbow)
    {
        const float Upper = 0.29f, Lower = 0.355f;
        (arm, elbow) = (Quaternion.Identity, -16);
        var chest = Body.Chest.Node;
        var shoulder = chest.Position + chest.Rotation * Body.UpperArms[side].Joint!.ToAnchor;
        var way = goal - shoulder;
        if (way.LengthSquared() < 1e-4f) return false;
        var hand = shoulder + way.Normalised * Math.Clamp(way.Length(), 0.12f, 0.59f);
        var joint = Limb.Joint(shoulder, ref hand, Upper, Lower, chest.Right * Side(side) - Vector3.UnitY * 0.4f - chest.Forward * 0.2f);
        var (upper, lower) = ((joint - shoulder).Normalised, (hand - joint).Normalised);
        var bend = lower.OnPlane(upper);
        if (bend.LengthSquared() < 0.01f) return false;
        arm = chest.Rotation.Inverted * Rotations.Look(bend, -upper);
        elbow = -Math.Clamp(Vectors.Angle(upper, lower), 8, 140);
        return true;
    }
}
