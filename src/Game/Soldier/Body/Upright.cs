namespace Lorvex;

/// <summary>Standing by muscle alone, where no clips carry him: he balances above his feet, and falls when he can't.</summary>
public sealed partial class Upright(LXSoldierBody man)
{
    // Spring, damper and greatest torque of the joints of somebody who stands.
    static readonly Vector3 firmChest = new(680, 58, 230), firmHead = new(110, 15, 38);
    static readonly Vector3 firmThigh = new(1000, 62, 300), firmShin = new(1150, 62, 290), firmFoot = new(620, 36, 170);
    static readonly Vector3 firmArm = new(255, 28, 84), firmForearm = new(200, 22, 61), firmHand = new(50, 9, 20);

    /// <summary>Turns the pelvis against the world.</summary>
    static readonly Muscle upright = new(7200, 720, 2000);

    /// <summary>Seconds that his hips were too low or tilted; and by his clock, until when he works to catch himself.</summary>
    float fallEvidence, catchUntil;

    /// <summary>Seconds without ground.</summary>
    internal float InAir { get; private set; }

    Joint? balance;

    internal void Stand(float dt)
    {
        man.Steering.Heed(dt);
        if (man.Arms.PickingUp) man.Arms.BendDown(dt);
        if (!TakeSteps(dt)) return;
        var speed = man.Steering.Wanted.Flat.Length();
        var running = Math.Clamp(speed / man.RunSpeed, 0, 1);
        var walking = Math.Clamp(speed / MathF.Max(man.WalkSpeed, 0.3f), 0, 1);
        var swing = swinging < 0 ? 0 : MathF.Sin(MathF.PI * Math.Clamp(stepTime / stepSeconds, 0, 1));

        // he sinks onto a leg that hurts, and sways with his steps
        var limps = swinging >= 0 && man.Skeleton.LegStrength(swinging) > man.Skeleton.LegStrength(1 - swinging) ? man.Limp * swing : 0;
        var height = man.StandHeight - 0.08f * (1 - man.Skeleton.SupportStrength) - 0.045f * running - 0.035f * limps
            - man.Knocks.Dip - 0.24f * man.Steering.Crouched - 0.1f * man.Arms.Reached - 0.05f * running * man.Steering.Hunched;
        height = float.Lerp(height, KneelHeight, kneel);
        var sway = swing * walking * -Pose.Side(swinging);
        var authority = man.Phase == LXBodyPhase.Staggering ? 0.64f + 0.36f * Math.Clamp(man.PhaseTime / 0.65f, 0, 1) : 1;
        Balance(height, man.Heading * Rotations.Euler(0, (3 + 4 * running) * sway, 3 * sway), authority);
        man.Footing.Go(man.Skeleton.CenterVelocity.Flat, dt);
        HoldPosture(speed, height, walking * swing);
        WatchFall(dt);
    }

    void Balance(float height, Quaternion turn, float authority)
    {
        var weight = man.Skeleton.CenterOfMass;
        var drift = man.Skeleton.CenterVelocity;
        var off = ((footGoals[0] + footGoals[1]) / 2 - weight).Flat;
        BalanceError = off.Length();
        Hold(turn, Feels[0] || Feels[1] ? authority * (0.55f + 0.45f * man.Skeleton.SupportStrength) : 0);
        if (!Feels[0] && !Feels[1]) return;

        var running = Math.Clamp(man.Steering.Wanted.Flat.Length() / MathF.Max(man.RunSpeed, 1), 0, 1);
        var gain = (man.Age < catchUntil ? 1.45f : 1) * (man.Played ? 1.15f : 1) * (1 + 0.4f * running);
        var aside = (9 * off.Clamped(0.24f) + 5 * (man.Steering.Wanted - drift).Flat).Clamped(6.5f * gain);
        var up = Math.Clamp(68 * (man.GroundHeight + height - man.Skeleton.Pelvis.Rigid.Position.Y)
            - 0.85f * Physics.Gravity.Y - 13 * drift.Y, 0, 13 + 13 * man.Skeleton.SupportStrength);
        man.Skeleton.Pelvis.Rigid.AddForce(man.Skeleton.TotalMass * authority * (aside + Vector3.UnitY * (MathF.Min(gain, 1.25f) * up)));
    }

    /// <param name="authority">0: he must do without.</param>
    internal void Hold(Quaternion turn, float authority)
    {
        if (!balance)
        {
            balance = man.Skeleton.Pelvis.Node.Add<Joint>();
            balance.Connect(null, man.Skeleton.Pelvis.Rigid.Position);
            balance.Moving = balance.Turning = Freedom.Free;
        }
        balance.Pose = turn;
        balance.Muscle = LXMuscle.Build(upright.Spring, upright.Damper, upright.Strongest, authority);
    }

    /// <summary>From now on his feet carry him.</summary>
    internal void Begin()
    {
        fallEvidence = 0;
        InAir = 0;
        kneel = 0;
        // he doesn't stumble over his own legs
        foreach (var part in man.Skeleton.Parts) part.Shape.PassesThrough = part.IsLeg ? 1u << LXLayers.Soldiers : 0;
        ReplantFeet();
    }

    internal void End()
    {
        balance?.Destroy();
        balance = null;
    }

    /// <summary>The same posture as with clips, only that his joints must bring him there.</summary>
    void HoldPosture(float speed, float height, float toesUp)
    {
        man.Pose.Read(man.Muscles.Parts);
        man.Pose.Turns[LXMoveLib.Chest] = man.Heading;
        // legs that are to carry him lower bend their knees
        ref var hips = ref man.Pose.Places[LXMoveLib.Pelvis].Y;
        hips = MathF.Min(hips, man.GroundHeight + height);
        for (var side = 0; side < 2; side++)
        {
            // the knee on the ground points down, and that foot stands on its toes
            var down = side == kneeling ? kneel : 0;
            man.Pose.Turns[LXMoveLib.Thigh + side] = man.Heading * Rotations.Euler(55 * down, 0, 0);
            man.Pose.Turns[LXMoveLib.Foot + side] = man.Heading * Rotations.Euler(side == swinging ? -10 * toesUp : 55 * down, 0, 0);
            man.Pose.PutLeg(side, footGoals[side] + man.Heading * new Vector3(0, LXBodyPlan.Ankle - FootLift + 0.01f, -0.05f));
        }
        // empty hands swing against the legs
        for (var side = 0; side < 2; side++)
            man.Arms.Hanging[side] = new Vector3(0.06f * Pose.Side(side), -0.62f, 0.08f + (side == swinging ? -0.16f : 0.16f) * toesUp);
        man.Trunk.Put();
        man.Arms.Put(speed);

        Hold(man.Skeleton.Chest, LXMoveLib.Chest, LXMoveLib.Pelvis, firmChest, 0.08f);
        Hold(man.Skeleton.Head, LXMoveLib.Head, LXMoveLib.Chest, firmHead, 0.12f);
        for (var side = 0; side < 2; side++)
        {
            Hold(man.Skeleton.Thighs[side], LXMoveLib.Thigh + side, LXMoveLib.Pelvis, firmThigh);
            Hold(man.Skeleton.Shins[side], LXMoveLib.Shin + side, LXMoveLib.Thigh + side, firmShin);
            Hold(man.Skeleton.Feet[side], LXMoveLib.Foot + side, LXMoveLib.Shin + side, firmFoot);
            Hold(man.Skeleton.UpperArms[side], LXMoveLib.UpperArm + side, LXMoveLib.Chest, firmArm, 0.04f);
            Hold(man.Skeleton.Forearms[side], LXMoveLib.Forearm + side, LXMoveLib.UpperArm + side, firmForearm, 0.04f);
            Hold(man.Skeleton.Hands[side], LXMoveLib.Hand + side, LXMoveLib.Forearm + side, firmHand, 0.05f);
        }

        void Hold(LXBone part, int own, int on, Vector3 strength, float smoothing = 0) =>
            man.Muscles.Drive(part, man.Pose.Turns[on].Inverted * man.Pose.Turns[own], smoothing, 1, strength);
    }

    /// <summary>Too low, too tilted or too long in the air: a moment of it he can catch, and a player more than a bot.</summary>
    void WatchFall(float dt)
    {
        var low = man.PelvisHeight < (man.Played ? 0.42f : 0.5f) - 0.12f * man.Steering.Crouched;
        if (low || man.Skeleton.Pelvis.Node.Up.Y < (man.Played ? 0.15f : 0.25f))
        {
            fallEvidence += dt;
            catchUntil = man.Age + 0.7f;
        }
        else
        {
            fallEvidence = MathF.Max(fallEvidence - 2 * dt, 0);
            if (BalanceError > 0.4f) catchUntil = man.Age + 0.7f;
        }
        InAir = man.IsGrounded ? 0 : InAir + dt;
        var sinks = InAir > (man.Played ? 1.5f : 0.8f) && man.Skeleton.Pelvis.Rigid.Velocity.Y < -1.6f
            && man.Skeleton.Pelvis.Rigid.Position.Y - man.GroundAt(man.Skeleton.Pelvis.Rigid.Position)
                < 0.62f - 0.2f * man.Steering.Crouched - 0.06f * man.Steering.Hunched;
        if (fallEvidence > (man.Played ? 1.7f : 0.75f) || sinks)
        {
            man.FallReason = fallEvidence > 0.4f ? "sank or tipped" : "lost footing";
            man.Enter(LXBodyPhase.Falling);
        }
        else if (man.Phase == LXBodyPhase.Staggering && man.PhaseTime > 1.1f)
        {
            man.Phase = LXBodyPhase.Walking;
            man.PhaseTime = 0;
        }
    }
}
