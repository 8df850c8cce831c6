namespace Lorvex;

/// <summary>
/// The animated drive. A point on the ground moves (Footing); above it, anew each step, his gait puts the legs, trunk and arms do what
/// they do, and his muscles bring the body there. Taking him over from physics, and handing him back, takes one step.
/// </summary>
public sealed partial class LXSoldierBody
{
    /// <summary>Seconds in which somebody who was helped gets up by himself; then clips take him as he is.</summary>
    const float UpAgain = 4;

    bool downed;

    /// <summary>As he was when clips took him over.</summary>
    readonly Pose found = new();

    /// <summary>0..1, from the pose he was found in to that of the clips.</summary>
    float blendIn;

    /// <summary>How much of that way he comes in a second.</summary>
    float blendRate;

    /// <summary>Of that way, in a second, who doesn't lie.</summary>
    const float FindsHisFeet = 4;

    /// <summary>Clips have only just taken him over.</summary>
    internal bool TakenOver => blendIn == 0;

    /// <summary>He lay when they did.</summary>
    internal bool GetsUp => Animated && blendIn < 1 && blendRate < FindsHisFeet;

    /// <summary>When he was last helped up, or thrown down.</summary>
    public double ReviveAt = -10;

    public bool Animated => Skeleton && Skeleton.Animated;

    /// <summary>He lies wounded: his legs don't obey, and physics has him.</summary>
    public bool Downed
    {
        get => downed;
        set
        {
            if (value == downed) return;
            downed = value;
            if (!Skeleton) return;
            foreach (var part in Skeleton.Parts)
                if (part.IsLeg)
                    part.Strength = value ? 0.04f : 1;
            if (!value) ReviveAt = Time.Now;
        }
    }

    /// <summary>True when clips have moved him in this step.</summary>
    bool AnimDrive(float dt)
    {
        var rises = Time.Now - ReviveAt < UpAgain && Phase > LXBodyPhase.Staggering;
        if (!LXOverrides.Now.Animated || Frozen || downed || rises || Skeleton.Pelvis.Lost || Skeleton.Chest.Lost || Skeleton.Head.Lost
            || !LXMoveLib.Load())
        {
            if (Animated) AnimExit();
            return false;
        }
        if (!Animated) AnimEnter();
        if (Phase > LXBodyPhase.Staggering)
        {
            Phase = LXBodyPhase.Walking;
            PhaseTime = 0;
        }

        Footing.Remember();
        Steering.Heed(dt);
        if (Pain.Ducks) Steering.Duck(0.9f, 9 * dt);
        if (Arms.PickingUp) Arms.BendDown(dt);

        // his soles feel for the ground a dozen times
        using var vicinity = Physics.LookAround(new Bounds(Footing.Root, Footing.Root + 2 * Vector3.UnitY).Grown(1.2f), LXAnimMove.Mask);
        if (!Leap.Step()) Footing.Move(dt);
        // not if he fell off the world just now
        if (Animated) AnimPose(dt);
        return true;
    }

    void AnimEnter()
    {
        if (Age > 3) Log.Info($"[LX] anim : {Name} repris par l'animation (phase {Phase})");
        var pelvis = Skeleton.Pelvis.Rigid.Position;
        Footing.StandBelow(pelvis);
        Gait.Rise();
        // from the ground he comes up over one knee
        var lying = pelvis.Y - Footing.Root.Y < 0.6f;
        if (lying) Steering.Duck(1, 1);
        Muscles.LetGo();
        Upright.End();
        ComeFromHere(lying ? 1.3f : FindsHisFeet);
        foreach (var part in Skeleton.Parts)
        {
            if (!part.Lost) part.Rigid.Kinematic = true;
            part.Feels = false;
            // nobody stumbles over the legs of others
            part.Shape.PassesThrough = part.IsLeg ? 1u << LXLayers.Soldiers : 0;
        }
        Skeleton.GroundNeck(false);
        Skeleton.Animated = true;
        Skeleton.AnimVelocity = Footing.Pace;
    }

    /// <summary>What clips want of him now he doesn't do at once.</summary>
    void ComeFromHere(float rate)
    {
        found.Read(Muscles.Parts);
        blendIn = 0;
        blendRate = rate;
    }

    void AnimExit()
    {
        Skeleton.Animated = false;
        if (Frozen) return;
        Muscles.LetGo();
        var velocity = Footing.Velocity;
        foreach (var part in Skeleton.Parts)
        {
            part.Rigid.Kinematic = false;
            part.Rigid.Gravity = true;
            part.Feels = true;
            // who is felled by a shot falls the way it went
            part.Rigid.Velocity = part.IsLeg ? velocity : velocity + 2 * Steering.Shoved;
            part.Rigid.Spin = Vector3.Zero;
            part.Shape.PassesThrough = 0;
        }
        Upright.Begin();
    }

    void AnimPose(float dt)
    {
        var walk = new Walk
        {
            Root = Footing.Root, Heading = Heading, Pace = Footing.Pace, PaceNow = Footing.PaceNow,
            Climb = Footing.Climb, AirTime = Footing.AirTime, Throws = Throw.On,
            Crouch = Steering.Crouched, Limp = Limp, Aims = Armed && Trunk.AimPose, Rise = Footing.Rise,
            Plants = Leap.Kind is Leaping.MoveKind.None or Leaping.MoveKind.Jump && blendIn >= 1 && Onlookers.CloseUp(Footing.Root),
        };
        var speed = walk.Speed;
        var hip = Gait.Turn(walk, Pose, dt);
        Arms.Hang();
        var sunk = Leap.BendTrunk() + Knocks.Dip + 0.02f * Limp + 0.09f * MathF.Abs(Pain.OfStep(speed))
            + 0.25f * Smooth.Step(Trunk.Bowed);
        var weight = Throw.Weight();
        Pose.Turns[LXMoveLib.Pelvis] =
            Rotations.Euler(0, 0.5f * Throw.Twist().Turn, 0) * Rotations.Around(Heading.Right, 10 * weight) * Pose.Turns[LXMoveLib.Pelvis];
        hip += 0.01f * Trunk.Effort + new Vector3(0, -0.06f * MathF.Abs(weight), 0.15f * weight);
        Gait.Stand(Pose, Footing.Root + Heading * hip - Vector3.UnitY * sunk, dt);
        if (Leap.GoesOver) Leap.LiftFeet(dt);
        HearSteps(speed);

        Trunk.Put();
        if (Played) WalkLog.NoteHead(this, Pose, dt);
        Pain.TakeStock();
        Pain.Show(speed, dt);
        // they hang on the chest, wherever a hit or a hurt leg has thrown it
        Arms.Put(speed);

        blendIn = MathF.Min(blendIn + blendRate * dt, 1);
        if (blendIn < 1) Pose.ComeFrom(found, Smooth.Step(blendIn), Muscles.Parts);
        Muscles.Follow(Pose, soft: blendIn >= 1 && Onlookers.Near && !Frozen, interpolated: !Onlookers.Coarse, dt);
    }

    /// <summary>Degrees by which the toes of a shoe are bent up.</summary>
    public float ToeBend(int side) => Animated ? Gait.ToeBends[side] : 0;

    void HearSteps(float speed)
    {
        for (var side = 0; side < 2; side++)
        {
            if (!Gait.Landed(side, out var place)) continue;
            StepsTaken++;
            LXAudio.Footstep(place, MathF.Max(speed, 0.7f), Steering.Crouched);
        }
    }
}
