namespace Lorvex;

/// <summary>How somebody looks who gets over a fence or up a wall: his hands hold on, and his feet go around what is in his way.</summary>
public sealed partial class Leaping
{
    /// <summary>
    /// One moment of a vault: his ankles, seen from the hips by somebody who looks ahead, and how much of his weight is on his left arm.
    /// </summary>
    readonly record struct Vaulting(float Done, float Props, Vector3 Right, Vector3 Left);

    /// <summary>He pushes himself off with the left foot, swings both legs past his right side, and lands on the right one.</summary>
    static readonly Vaulting[] swings =
    [
        new(0, 0, new(0, -0.78f, 0.02f), new(0, -0.78f, -0.12f)),
        new(0.17f, 0.25f, new(0.12f, -0.55f, 0.05f), new(0, -0.8f, -0.2f)),
        new(0.34f, 0.85f, new(0.42f, -0.26f, 0.08f), new(0.24f, -0.5f, -0.25f)),
        new(0.5f, 1, new(0.58f, -0.12f, 0.46f), new(0.68f, -0.2f, 0.06f)),
        new(0.66f, 0.8f, new(0.24f, -0.44f, 0.6f), new(0.56f, -0.38f, 0.36f)),
        new(0.82f, 0.25f, new(0.04f, -0.74f, 0.34f), new(0.14f, -0.7f, 0.26f)),
        new(1, 0, new(0, -0.8f, 0.16f), new(0, -0.74f, -0.08f)),
    ];

    Vaulting SwingNow()
    {
        var done = move.Progress;
        var next = 1;
        while (next < swings.Length - 1 && swings[next].Done < done) next++;
        var (from, to) = (swings[next - 1], swings[next]);
        var share = (done - from.Done) / (to.Done - from.Done);
        return new Vaulting(done, float.Lerp(from.Props, to.Props, share), Vector3.Lerp(from.Right, to.Right, share),
            Vector3.Lerp(from.Left, to.Left, share));
    }

    // Degrees by which he leans on his left arm as he swings over a fence, and how near his hips then come to it.
    const float LeansOver = 38;
    const float HipsOver = 0.34f;

    /// <summary>Turns hips and back; how much lower he carries his hips than the way of the leap comes back.</summary>
    internal float BendTrunk()
    {
        if (move.Kind is MoveKind.None or MoveKind.Jump) return 0;
        var done = move.Progress;
        var share = Math.Clamp(MathF.Min(done, 1 - done) * 7, 0, 1);
        var arc = MathF.Sin(MathF.PI * done);
        if (move.Kind == MoveKind.Climb)
        {
            Blend(LXMoveLib.Pelvis, man.Heading * Rotations.Euler(25 * arc, 0, 0));
            Blend(LXMoveLib.Chest, man.Heading * Rotations.Euler(34 * arc, 0, 0));
            return 0;
        }
        var props = SwingNow().Props;
        Blend(LXMoveLib.Pelvis, man.Heading * Rotations.Euler(16 * arc, 0, LeansOver * props));
        Blend(LXMoveLib.Chest, man.Heading * Rotations.Euler(26 * arc, 0, 0.9f * LeansOver * props));
        return props * Math.Clamp(man.Footing.Root.Y + LXBodyPlan.PelvisAt.Y - move.Hand.Y - HipsOver, 0, 0.4f);

        void Blend(int part, Quaternion turn) => man.Pose.Turns[part] = Rotations.Slerp(man.Pose.Turns[part], turn, share);
    }

    /// <summary>Where his ankles are during a leap.</summary>
    readonly Vector3[] lifted = new Vector3[2];

    // The toes are so far ahead of the ankle; and so high above what is below him he carries his ankles.
    const float Toes = 0.14f;
    const float Clear = LXBodyPlan.Ankle + 0.03f;

    internal void LiftFeet(float dt)
    {
        if (move.Kind == MoveKind.Climb) ClimbWithFeet(dt);
        else SwingLegs(dt);
    }

    void SwingLegs(float dt)
    {
        var swing = SwingNow();
        for (var side = 0; side < 2; side++)
        {
            var wish = man.Pose.HipJoint(side) + man.Heading * (side == 0 ? swing.Left : swing.Right);
            // the toes come up in time, and down when the heel is past it
            wish.Y = MathF.Max(wish.Y, Below(wish));
            lifted[side] += (wish - lifted[side]) * Smooth.Share(24, dt);
            // knees look up as the legs lie on the air
            man.Pose.Turns[LXMoveLib.Thigh + side] = man.Heading * Rotations.Euler(-60 * swing.Props, 0, 0);
            man.Pose.Turns[LXMoveLib.Foot + side] = man.Heading
                * Rotations.Euler(30 * swing.Props, 15 * swing.Props, LeansOver * swing.Props);
            man.Gait.Carry(man.Pose, side, lifted[side]);
        }
    }

    /// <summary>Where his feet push while he climbs.</summary>
    readonly Vector3[] holds = new Vector3[2];

    // Metres from the hip: a foot that is farther off looks for a new hold, so far below it and no farther ahead.
    const float Stretched = 0.88f;
    const float DrawnUp = 0.45f;
    const float Ahead = 0.55f;

    /// <summary>One after the other his feet push against the wall, until they come up there.</summary>
    void ClimbWithFeet(float dt)
    {
        var ahead = man.Heading.Forward;
        for (var side = 0; side < 2; side++)
        {
            var sx = Pose.Side(side);
            var leads = side == 1;
            var hip = man.Pose.HipJoint(side);
            // no knee bends so far that the foot comes up there yet
            var above = hip.Y - move.Hand.Y - Clear > (leads ? 0.14f : 0.3f);
            var behind = Vector3.Dot(hip - holds[side], ahead);
            if (above && (holds[side].Y < move.Hand.Y || behind > 0.35f)) holds[side] = OntoIt(hip, leads ? 0.3f : 0.12f);
            else if (!above && Vector3.Distance(hip, holds[side]) > Stretched && Pushes(1 - side)) holds[side] = Against(hip, holds[side]);

            var wish = holds[side];
            // up along the front first, then over the edge
            if (above && !move.Leans && lifted[side].Y < move.Hand.Y + Clear - 0.04f)
                wish -= ahead * MathF.Max(Vector3.Dot(wish - move.Front, ahead) + Toes + 0.05f, 0);
            lifted[side] += (wish - lifted[side]) * Smooth.Share(16, dt);
            if (move.Leans) lifted[side].Y = MathF.Max(lifted[side].Y, Under(lifted[side]) + LXBodyPlan.Ankle);

            // before a wall knees go apart, and toes point up it
            var apart = Math.Clamp((move.Hand.Y + 0.3f - hip.Y) * 4, 0, 1);
            man.Pose.Turns[LXMoveLib.Thigh + side] = Rotations.Look(Vector3.Lerp(ahead, man.Heading.Right * sx, 0.6f * apart));
            man.Pose.Turns[LXMoveLib.Foot + side] = man.Heading * Rotations.Euler(-25 * apart, 12 * sx * apart, 0);
            man.Gait.Carry(man.Pose, side, lifted[side]);
        }

        bool Pushes(int side) => Vector3.Distance(lifted[side], holds[side]) < 0.12f;

        Vector3 OntoIt(Vector3 hip, float farther)
        {
            var at = hip + ahead * MathF.Max(Vector3.Dot(move.Hand - hip, ahead) + Toes, farther);
            return at with { Y = Below(at) };
        }

        Vector3 Against(Vector3 hip, Vector3 before)
        {
            var from = hip - new Vector3(0, DrawnUp, 0);
            return Physics.Ray(from, ahead, Ahead + Toes, out var wall, LXLayers.Ground) ? wall.Point - ahead * Toes : before;
        }
    }

    /// <summary>No ankle may be lower here: the shoe would stick in something.</summary>
    float Below(Vector3 ankle)
    {
        var ahead = man.Heading.Forward;
        var heel = Under(ankle - ahead * Toes);
        var toes = Under(ankle + ahead * Toes);
        var soon = Under(ankle + ahead * (Toes + 0.25f));
        return MathF.Max(heel, MathF.Max(toes, soon)) + Clear;
    }

    float Under(Vector3 point) =>
        Physics.Ray(point with { Y = move.Hand.Y + 0.5f }, -Vector3.UnitY, 4, out var hit, LXLayers.Ground) ? hit.Point.Y : -1000;

    /// <summary>Metres from his shoulder.</summary>
    const float ArmReach = 0.66f;

    /// <summary>The hands go where he pulls himself up, or props himself as he passes over.</summary>
    internal bool HoldsOn(int side, out Vector3 hand)
    {
        if (ClimbsElsewhere)
        {
            hand = man.Skeleton.Hands[side].Node.Position;
            return true;
        }
        var climbs = move.Kind == MoveKind.Climb;
        hand = move.Hand + man.Heading.Right * (climbs ? 0.22f * Pose.Side(side) : side == 1 ? 0.36f : 0) + Vector3.UnitY * 0.05f;
        // the edge of a wall that leans back is too far yet: he leans on the wall
        if (move.Leans && man.Pose.Shoulder(side) is var shoulder && Vector3.Dot(hand - shoulder, man.Heading.Forward) > ArmReach)
            hand = Physics.Ray(shoulder, man.Heading.Forward - 0.35f * Vector3.UnitY, ArmReach, out var wall, LXLayers.Ground)
                ? wall.Point : shoulder + man.Heading * new Vector3(0, -0.2f, 0.45f);
        // the right hand makes way for the legs
        return GoesOver && move.Progress <= 0.7f && (climbs || side == 0 || (man.Animated && move.Progress < 0.3f));
    }

    /// <summary>He climbs or vaults over something: until he stands he has no weapon in his hands.</summary>
    public bool Climbs => ClimbsElsewhere || GoesOver;

    /// <summary>On a guest's machine: the host's soldier does.</summary>
    internal bool ClimbsElsewhere;
}
