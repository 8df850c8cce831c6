namespace Lorvex;

/// <summary>
/// The pose of an animated soldier, anew each step: his gait puts the legs; chest and head turn to what he looks at; his hands
/// hold what they hold; then his muscles bring the body there.
/// </summary>
public sealed partial class LXSoldierBody
{
    /// <summary>As he was when clips took him over.</summary>
    readonly Pose found = new();

    /// <summary>0..1, from the pose he was found in to that of the clips.</summary>
    float blendIn;

    /// <summary>How much of that way he comes in a second.</summary>
    float blendRate;

    /// <summary>0..1: the head lies on the rifle; the left shoulder is in front, so that its hand reaches the handguard.</summary>
    float cheek, bladed;

    /// <summary>Degrees a second by which a head turns on its shoulders.</summary>
    const float HeadSpeed = 140;

    /// <summary>Degrees down and to the right that the head is turned on his chest.</summary>
    Vector3 gaze;

    // Degrees by which a shot of a usual rifle throws the shoulder that it lies at: back, and to that side.
    const float ThrownBack = 4;
    const float ThrownAside = 6;

    /// <summary>Seconds after which the shoulder is thrown back farthest.</summary>
    const float ThrownIn = 0.04f;

    /// <summary>What of a shot his shoulder still takes up. Who looks through his own eyes sees it in the weapon.</summary>
    float Thrown()
    {
        if (!Armed || this == Now.FastTurn) return 0;
        var since = (float)(Time.Now - Rifle!.LastShotAt) / ThrownIn;
        return MathF.Min(Rifle.Def.Recoil, 2) * since * MathF.Exp(1 - since);
    }

    /// <summary>Degrees by which the steps turn his chest.</summary>
    float swing;

    /// <summary>0..1: bent down to what he picks up.</summary>
    float bowed;

    /// <summary>
    /// How he gathers way (positive ahead and to the right) or brakes, in metres a second squared: his weight goes along.
    /// </summary>
    Vector3 effort;

    bool AimPose => Aiming || Orders is { Active: true, Carry: LXCarry.Aim or LXCarry.Hip };

    void AnimPose(float dt)
    {
        var walk = new Walk
        {
            Root = root, Heading = heading, Pace = pace, PaceNow = paceNow, Climb = climb, AirTime = airTime, Throws = Throw.On,
            Crouch = crouchBlend, Limp = Limp, Aims = Armed && AimPose, Rise = airborne ? fallSpeed : 0,
            Plants = move.Kind is MoveKind.None or MoveKind.Jump && blendIn >= 1 && NearView(root),
        };
        var speed = walk.Speed;
        var hip = gait.Turn(walk, pose, dt);
        SwingArms();
        var sunk = PoseLeap() + hitDip + buckled + 0.02f * Limp + 0.09f * MathF.Abs(Pain(speed)) + 0.25f * Smooth.Step(bowed);
        var weight = Throw.Weight();
        pose.Turns[LXMoveLib.Pelvis] =
            Rotations.Euler(0, 0.5f * Throw.Twist().Turn, 0) * Rotations.Around(heading.Right, 10 * weight) * pose.Turns[LXMoveLib.Pelvis];
        hip += 0.01f * effort + new Vector3(0, -0.06f * MathF.Abs(weight), 0.15f * weight);
        gait.Stand(pose, root + heading * hip - Vector3.UnitY * sunk, dt);
        if (move.Kind is MoveKind.Vault or MoveKind.Climb) LiftFeet(dt);
        HearSteps(speed);

        PoseTrunk();
        if (Played) log.NoteHead(this, pose.Places[LXMoveLib.Head], pace, dt);
        TakeStock();
        Suffer(speed, dt);
        // they hang on the chest, wherever a hit or a hurt leg has thrown it
        PoseArms(speed);

        blendIn = MathF.Min(blendIn + blendRate * dt, 1);
        if (blendIn < 1) pose.ComeFrom(found, Smooth.Step(blendIn), muscles.Parts);
        muscles.Follow(pose, soft: blendIn >= 1 && nearPlayer && !Frozen, interpolated: !uninterpolated, dt);
    }

    /// <summary>Degrees by which the toes of a shoe are bent up.</summary>
    public float ToeBend(int side) => Animated ? gait.ToeBends[side] : 0;

    void HearSteps(float speed)
    {
        for (var side = 0; side < 2; side++)
        {
            if (!gait.Landed(side, out var place)) continue;
            StepsTaken++;
            LXAudio.Footstep(place, MathF.Max(speed, 0.7f), crouchBlend, this);
        }
    }

    // ---- trunk and head ----

    void PoseTrunk()
    {
        var look = LookTarget();

        var chest = pose.Turns[LXMoveLib.Chest];
        swing = (heading.Inverted * chest.Forward).Heading;
        var toLook = look - (pose.Waist + chest * (LXBodyPlan.ChestAt - new Vector3(0, LXBodyPlan.Waist, 0)));
        var up = Math.Clamp(MathF.Atan2(toLook.Y, MathF.Max(toLook.Flat.Length(), 0.3f)) * Angles.ToDegrees, -50, 50);
        // bots aim with their whole trunk
        var follow = !Played && Armed && AimPose ? 0.6f : 0.3f;
        // a runner leans into his way, and who crouches or picks something up bends over
        var low = dragBlend > 0 || (wound is { } at && at.Y < pose.Places[LXMoveLib.Chest].Y - 0.35f);
        bowed = Smooth.Toward(bowed, PickingUp || low ? 1 : 0, 2.5f * Time.Delta);
        var stoop = 42 * Smooth.Step(bowed) + 6 * hunchBlend + 10 * crouchBlend
            + 9 * Math.Clamp((Vector3.Dot(pace, heading.Forward) - 1.5f) / 3, 0, 1);
        effort += (heading.Inverted * (8 * (paceNow - pace)).Clamped(6) - effort) * Smooth.Share(6, Time.Delta);
        // up a slope he leans into it, down one he holds back
        stoop += 2.4f * effort.Z + 16 * Math.Clamp(climb / MathF.Max(pace.Length(), 0.8f), -0.5f, 0.7f);
        var (throwTurn, throwLean) = Throw.Twist();
        var shoulders = Armed && !Rifle!.Pistol && !Rifle.Launcher && Carry is LXCarry.Aim or LXCarry.HighReady or LXCarry.Hip;
        bladed = Smooth.Toward(bladed, shoulders ? 1 : 0, 4 * Time.Delta);
        var thrown = Thrown();
        var bend = stoop + throwLean + 12 * Throw.Weight() - follow * up + 7 * muscles.Jolt - ThrownBack * thrown;
        var aside = Rotations.Around(heading.Forward, -22 * leanBlend - 1.8f * effort.X);
        var turn = throwTurn + 18 * bladed + ThrownAside * thrown;
        chest = aside * Rotations.Around(heading.Right, bend) * Rotations.Euler(0, turn, 0) * chest;
        pose.PutChest(chest);

        var seen = chest.Inverted * (look - (pose.Neck + chest.Up * 0.15f));
        var yaw = seen.Heading;
        // who turns round looks over the shoulder that he turns by
        if (MathF.Abs(yaw) > 90) yaw = MathF.CopySign(yaw, (heading.Inverted * (look - pose.Neck)).X);
        var wish = 0.85f * new Vector3(Math.Clamp(seen.Pitch, -30, 35), Math.Clamp(yaw, -50, 50), 0);
        gaze += ((wish - gaze) * Smooth.Share(14, Time.Delta)).Clamped(HeadSpeed * Time.Delta);
        // the cheek goes to the stock
        cheek = Smooth.Toward(cheek, Aiming && Rifle is { Pistol: false, Launcher: false } ? 1 : 0, 4 * Time.Delta);
        var head = chest * Rotations.Euler(gaze.X + 18 * cheek, gaze.Y, 0);
        // the eyes stay level, whatever the chest does
        if (MathF.Abs(head.Forward.Y) < 0.95f)
            head = Rotations.Look(head.Forward, Rotations.Around(head.Forward, -14 * leanBlend - 16 * cheek) * Vector3.UnitY);
        pose.PutHead(head);
    }
}
