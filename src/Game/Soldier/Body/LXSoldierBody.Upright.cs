namespace Lorvex;

/// <summary>Standing by muscle alone, where no clips carry him: he balances above his feet, and falls when he can't.</summary>
public sealed partial class LXSoldierBody
{
    /// <summary>Spring, damper and greatest torque of the joints of somebody who stands.</summary>
    static readonly Vector3 firmChest = new(680, 58, 230), firmHead = new(110, 15, 38);

    static readonly Vector3 firmThigh = new(1000, 62, 300), firmShin = new(1150, 62, 290), firmFoot = new(620, 36, 170);
    static readonly Vector3 firmArm = new(255, 28, 84), firmForearm = new(200, 22, 61), firmHand = new(50, 9, 20);

    /// <summary>Turns the pelvis against the world.</summary>
    static readonly Muscle upright = new(7200, 720, 2000);

    /// <summary>Seconds that his hips were too low or tilted; and by his clock, until when he works to catch himself.</summary>
    float fallEvidence, catchUntil;

    Joint? balance;

    void StandByMuscles(float dt)
    {
        Control(dt);
        if (PickingUp) BendDown(dt);
        if (!TakeSteps(dt)) return;
        var speed = requestedVelocity.Flat.Length();
        var running = Math.Clamp(speed / RunSpeed, 0, 1);
        var walking = Math.Clamp(speed / MathF.Max(WalkSpeed, 0.3f), 0, 1);
        var swing = swinging < 0 ? 0 : MathF.Sin(MathF.PI * Math.Clamp(stepTime / stepSeconds, 0, 1));

        // he sinks onto a leg that hurts, and sways with his steps
        var limps = swinging >= 0 && LegStrength(swinging) > LegStrength(1 - swinging) ? Limp * swing : 0;
        var height = StandHeight - 0.08f * (1 - SupportStrength) - 0.045f * running - 0.035f * limps - hitDip - 0.24f * crouchBlend
            - 0.1f * reachBlend - 0.05f * running * hunchBlend;
        height = float.Lerp(height, KneelHeight, kneel);
        var sway = swing * walking * -Pose.Side(swinging);
        var authority = Phase == LXBodyPhase.Staggering ? 0.64f + 0.36f * Math.Clamp(phaseTime / 0.65f, 0, 1) : 1;
        Balance(height, heading * Rotations.Euler(0, (3 + 4 * running) * sway, 3 * sway), authority);
        paceNow = Skeleton.CenterVelocity.Flat;
        pace += (paceNow - pace) * Smooth.Share(8, dt);
        HoldPosture(speed, height, walking * swing);
        WatchFall(dt);
    }

    void Balance(float height, Quaternion turn, float authority)
    {
        var weight = Skeleton.CenterOfMass;
        var drift = Skeleton.CenterVelocity;
        var off = ((footGoals[0] + footGoals[1]) / 2 - weight).Flat;
        BalanceError = off.Length();
        StayUpright(turn, footContact[0] || footContact[1] ? authority * (0.55f + 0.45f * SupportStrength) : 0);
        if (!footContact[0] && !footContact[1]) return;

        var running = Math.Clamp(requestedVelocity.Flat.Length() / MathF.Max(RunSpeed, 1), 0, 1);
        var gain = (age < catchUntil ? 1.45f : 1) * (Played ? 1.15f : 1) * (1 + 0.4f * running);
        var aside = (9 * off.Clamped(0.24f) + 5 * (requestedVelocity - drift).Flat).Clamped(6.5f * gain);
        var up = Math.Clamp(68 * (groundHeight + height - Skeleton.Pelvis.Rigid.Position.Y) - 0.85f * Physics.Gravity.Y - 13 * drift.Y, 0,
            13 + 13 * SupportStrength);
        Skeleton.Pelvis.Rigid.AddForce(Skeleton.TotalMass * authority * (aside + Vector3.UnitY * (MathF.Min(gain, 1.25f) * up)));
    }

    /// <param name="authority">0: he must do without.</param>
    void StayUpright(Quaternion turn, float authority)
    {
        if (!balance)
        {
            balance = Skeleton.Pelvis.Node.Add<Joint>();
            balance.Connect(null, Skeleton.Pelvis.Rigid.Position);
            balance.Moving = balance.Turning = Freedom.Free;
        }
        balance.Pose = turn;
        balance.Muscle = LXMuscle.Build(upright.Spring, upright.Damper, upright.Strongest, authority);
    }

    /// <summary>From now on his feet carry him.</summary>
    void BeginWalking()
    {
        fallEvidence = 0;
        airTime = 0;
        kneel = 0;
        // he doesn't stumble over his own legs
        foreach (var part in Skeleton.Parts) part.Shape.PassesThrough = part.IsLeg ? 1u << LXLayers.Soldiers : 0;
        ReplantFeet();
    }

    void LoseBalance()
    {
        balance?.Destroy();
        balance = null;
    }

    /// <summary>The same posture as with clips, only that his joints must bring him there.</summary>
    void HoldPosture(float speed, float height, float toesUp)
    {
        pose.Read(muscles.Parts);
        pose.Turns[LXMoveLib.Chest] = heading;
        // legs that are to carry him lower bend their knees
        ref var hips = ref pose.Places[LXMoveLib.Pelvis].Y;
        hips = MathF.Min(hips, groundHeight + height);
        for (var side = 0; side < 2; side++)
        {
            // the knee on the ground points down, and that foot stands on its toes
            var down = side == kneeling ? kneel : 0;
            pose.Turns[LXMoveLib.Thigh + side] = heading * Rotations.Euler(55 * down, 0, 0);
            pose.Turns[LXMoveLib.Foot + side] = heading * Rotations.Euler(side == swinging ? -10 * toesUp : 55 * down, 0, 0);
            pose.PutLeg(side, footGoals[side] + heading * new Vector3(0, LXBodyPlan.Ankle - FootLift + 0.01f, -0.05f));
        }
        // empty hands swing against the legs
        for (var side = 0; side < 2; side++)
            hanging[side] = new Vector3(0.06f * Pose.Side(side), -0.62f, 0.08f + (side == swinging ? -0.16f : 0.16f) * toesUp);
        PoseTrunk();
        PoseArms(speed);

        Hold(Skeleton.Chest, LXMoveLib.Chest, LXMoveLib.Pelvis, firmChest, 0.08f);
        Hold(Skeleton.Head, LXMoveLib.Head, LXMoveLib.Chest, firmHead, 0.12f);
        for (var side = 0; side < 2; side++)
        {
            Hold(Skeleton.Thighs[side], LXMoveLib.Thigh + side, LXMoveLib.Pelvis, firmThigh);
            Hold(Skeleton.Shins[side], LXMoveLib.Shin + side, LXMoveLib.Thigh + side, firmShin);
            Hold(Skeleton.Feet[side], LXMoveLib.Foot + side, LXMoveLib.Shin + side, firmFoot);
            Hold(Skeleton.UpperArms[side], LXMoveLib.UpperArm + side, LXMoveLib.Chest, firmArm, 0.04f);
            Hold(Skeleton.Forearms[side], LXMoveLib.Forearm + side, LXMoveLib.UpperArm + side, firmForearm, 0.04f);
            Hold(Skeleton.Hands[side], LXMoveLib.Hand + side, LXMoveLib.Forearm + side, firmHand, 0.05f);
        }

        void Hold(LXBone part, int own, int on, Vector3 strength, float smoothing = 0) =>
            muscles.Drive(part, pose.Turns[on].Inverted * pose.Turns[own], smoothing, 1, strength);
    }

    /// <summary>Too low, too tilted or too long in the air: a moment of it he can catch, and a player more than a bot.</summary>
    void WatchFall(float dt)
    {
        var low = PelvisHeight < (Played ? 0.42f : 0.5f) - 0.12f * crouchBlend;
        if (low || Skeleton.Pelvis.Node.Up.Y < (Played ? 0.15f : 0.25f))
        {
            fallEvidence = fallEvidence + dt;
            catchUntil = age + 0.7f;
        }
        else
        {
            fallEvidence = MathF.Max(fallEvidence - 2 * dt, 0);
            if (BalanceError > 0.4f) catchUntil = age + 0.7f;
        }
        airTime = IsGrounded ? 0 : airTime + dt;
        var sinks = airTime > (Played ? 1.5f : 0.8f) && Skeleton.Pelvis.Rigid.Velocity.Y < -1.6f
            && Skeleton.Pelvis.Rigid.Position.Y - GroundAt(Skeleton.Pelvis.Rigid.Position)
                < 0.62f - 0.2f * crouchBlend - 0.06f * hunchBlend;
        if (fallEvidence > (Played ? 1.7f : 0.75f) || sinks)
        {
            FallReason = fallEvidence > 0.4f ? "sank or tipped" : "lost footing";
            Enter(LXBodyPhase.Falling);
        }
        else if (Phase == LXBodyPhase.Staggering && phaseTime > 1.1f)
        {
            Phase = LXBodyPhase.Walking;
            phaseTime = 0;
        }
    }
}
