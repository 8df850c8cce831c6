namespace Lorvex;

/// <summary>Chest and head: they turn to what he looks at, lean with his speed, and go along with shots, throws and aiming.</summary>
public sealed class Trunk(LXSoldierBody man)
{
    /// <summary>Where he looks.</summary>
    public Vector3 GazePoint;

    /// <summary>By his clock: when he looks at something else.</summary>
    float nextLook;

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
        if (!man.Armed || man == Steering.FastTurn) return 0;
        var since = (float)(Time.Now - man.Rifle!.LastShotAt) / ThrownIn;
        return MathF.Min(man.Rifle.Def.Recoil, 2) * since * MathF.Exp(1 - since);
    }

    /// <summary>Degrees by which the steps turn his chest.</summary>
    internal float Twist { get; private set; }

    /// <summary>0..1: bent down to what he picks up.</summary>
    internal float Bowed { get; private set; }

    /// <summary>
    /// How he gathers way (positive ahead and to the right) or brakes, in metres a second squared: his weight goes along.
    /// </summary>
    internal Vector3 Effort { get; private set; }

    internal bool AimPose => man.Arms.Aiming || man.Orders is { Active: true, Carry: LXCarry.Aim or LXCarry.Hip };

    internal void Put()
    {
        var look = LookTarget();

        var chest = man.Pose.Turns[LXMoveLib.Chest];
        Twist = (man.Heading.Inverted * chest.Forward).Heading;
        var toLook = look - (man.Pose.Waist + chest * (LXBodyPlan.ChestAt - new Vector3(0, LXBodyPlan.Waist, 0)));
        var up = Math.Clamp(MathF.Atan2(toLook.Y, MathF.Max(toLook.Flat.Length(), 0.3f)) * Angles.ToDegrees, -50, 50);
        // bots aim with their whole trunk
        var follow = !man.Played && man.Armed && AimPose ? 0.6f : 0.3f;
        // a runner leans into his way, and who crouches or picks something up bends over
        var low = man.Arms.Drags > 0 || (man.Arms.Wound is { } at && at.Y < man.Pose.Places[LXMoveLib.Chest].Y - 0.35f);
        Bowed = Smooth.Toward(Bowed, man.Arms.PickingUp || low ? 1 : 0, 2.5f * Time.Delta);
        var stoop = 42 * Smooth.Step(Bowed) + 6 * man.Steering.Hunched + 10 * man.Steering.Crouched
            + 9 * Math.Clamp((Vector3.Dot(man.Footing.Pace, man.Heading.Forward) - 1.5f) / 3, 0, 1);
        Effort += (man.Heading.Inverted * (8 * (man.Footing.PaceNow - man.Footing.Pace)).Clamped(6) - Effort) * Smooth.Share(6, Time.Delta);
        // up a slope he leans into it, down one he holds back
        stoop += 2.4f * Effort.Z + 16 * Math.Clamp(man.Footing.Climb / MathF.Max(man.Footing.Pace.Length(), 0.8f), -0.5f, 0.7f);
        var (throwTurn, throwLean) = man.Throw.Twist();
        var shoulders = man.Armed && !man.Rifle!.Def.Pistol && !man.Rifle.Def.Launcher
            && man.Arms.Carry is LXCarry.Aim or LXCarry.HighReady or LXCarry.Hip;
        bladed = Smooth.Toward(bladed, shoulders ? 1 : 0, 4 * Time.Delta);
        var thrown = Thrown();
        var bend = stoop + throwLean + 12 * man.Throw.Weight() - follow * up + 7 * man.Muscles.Jolt - ThrownBack * thrown;
        var aside = Rotations.Around(man.Heading.Forward, -22 * man.Steering.Leaning - 1.8f * Effort.X);
        var turn = throwTurn + 18 * bladed + ThrownAside * thrown;
        chest = aside * Rotations.Around(man.Heading.Right, bend) * Rotations.Euler(0, turn, 0) * chest;
        man.Pose.PutChest(chest);

        var seen = chest.Inverted * (look - (man.Pose.Neck + chest.Up * 0.15f));
        var yaw = seen.Heading;
        // who turns round looks over the shoulder that he turns by
        if (MathF.Abs(yaw) > 90) yaw = MathF.CopySign(yaw, (man.Heading.Inverted * (look - man.Pose.Neck)).X);
        var wish = 0.85f * new Vector3(Math.Clamp(seen.Pitch, -30, 35), Math.Clamp(yaw, -50, 50), 0);
        gaze += ((wish - gaze) * Smooth.Share(14, Time.Delta)).Clamped(HeadSpeed * Time.Delta);
        // the cheek goes to the stock
        cheek = Smooth.Toward(cheek, man.Arms.Aiming && man.Rifle is { Def.Pistol: false, Def.Launcher: false } ? 1 : 0, 4 * Time.Delta);
        var head = chest * Rotations.Euler(gaze.X + 18 * cheek, gaze.Y, 0);
        // the eyes stay level, whatever the chest does
        if (MathF.Abs(head.Forward.Y) < 0.95f)
            head = Rotations.Look(head.Forward, Rotations.Around(head.Forward, -14 * man.Steering.Leaning - 16 * cheek) * Vector3.UnitY);
        man.Pose.PutHead(head);
    }

    internal void LookAway() => nextLook = man.Age;

    /// <summary>Whom he was told to face, what alarmed him, the ground ahead when he walks; else he looks around.</summary>
    Vector3 LookTarget()
    {
        var head = man.Skeleton.Head.Rigid.Position;
        if (man.Orders is { Active: true, Face: true }) GazePoint = man.Orders.FaceTo;
        else if (man.Alarm.Level > 0.3f && man.Alarm.Fresh) GazePoint = man.Alarm.From;
        else if (man.Steering.Gathered.Length() > 0.7f * man.WalkSpeed) GazePoint = head + man.Heading.Forward * 3 - Vector3.UnitY * 0.55f;
        else if (man.Age >= nextLook)
        {
            nextLook = man.Age + man.Range(1.2f, 3.6f);
            GazePoint = head + man.Heading * Rotations.Euler(man.Range(-8, 16), man.Range(-60, 60), 0) * Vector3.UnitZ * 4;
        }
        return GazePoint;
    }
}
