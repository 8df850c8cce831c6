namespace Lorvex;

/// <summary>
/// The pose of an animated soldier, anew each step: clips are mixed by speed, direction, crouch and aim; then the feet are
/// put on the ground that is really there, the hips come down to where both legs reach, and chest and head turn to what he
/// looks at.
/// </summary>
public sealed partial class LXSoldierBody
{
    const float LegLength = LXBodyPlan.ThighLength + LXBodyPlan.ShinLength;

    /// <summary>A leg this long stands without being locked.</summary>
    const float EasyReach = LegLength * 0.995f;

    /// <summary>World poses of the parts, in the order of the moves, and those that he had when clips took him over.</summary>
    readonly Vector3[] places = new Vector3[LXMoveLib.Bones], fromPlaces = new Vector3[LXMoveLib.Bones];

    readonly Quaternion[] turns = new Quaternion[LXMoveLib.Bones], fromTurns = new Quaternion[LXMoveLib.Bones];

    /// <summary>0..1, from the pose he was found in to that of the clips.</summary>
    float blendIn;

    /// <summary>How much of that way he comes in a second.</summary>
    float blendRate;

    /// <summary>0..1: where in its two steps every gait is.</summary>
    float stride;

    /// <summary>0..1: legs hang in the air; it takes a moment to leave the ground and to find it again.</summary>
    float flight;

    /// <summary>How far the hips come down so that the legs reach.</summary>
    float hipDrop;

    double idleTime;

    /// <summary>0..1: the head lies on the rifle; the left shoulder is in front, so that its hand reaches the handguard.</summary>
    float cheek, bladed;

    void AnimPose(float dt)
    {
        var speed = pace.Length();
        var idleness = Math.Clamp(1 - speed / 0.9f, 0, 1);
        flight = Smooth.Toward(flight, airTime > 0.12f ? 1 : 0, dt / 0.15f);
        ChooseClips(speed);
        KeepStep(speed, dt);
        SampleClips(out var hip, out var ankles);

        // the trunk keeps little of the clips' turning, and nothing of it when he stands
        turns[LXMoveLib.Pelvis] = Straighten(KeepTwist(turns[LXMoveLib.Pelvis], 0.35f * (1 - idleness)), 1 - 0.85f * idleness);
        turns[LXMoveLib.Chest] = Straighten(KeepTwist(turns[LXMoveLib.Chest], 0.15f * (1 - idleness)), 0.45f - 0.37f * idleness);
        for (var part = 0; part < LXMoveLib.Bones; part++) turns[part] = heading * turns[part];
        if (move.Kind != MoveKind.None) PoseLeap();

        // sway is halved, so that a rifle can be aimed from it
        var hips = root + heading * new Vector3(hip.X * 0.5f, hip.Y - hitDip - 0.02f * Limp, hip.Z * 0.15f);
        PoseLegs(hips, ankles, speed, dt);
        PoseTrunk();
        if (Played) NoteHead(speed, dt);
        VaryStride(speed);
        // they hang on the chest, wherever a hit or a hurt leg has thrown it
        PoseArms(speed);
        MoveParts(dt);

        for (var part = 0; part < LXMoveLib.Bones; part++) hitWeakness[part] = MathF.Max(hitWeakness[part] - dt / 1.1f, 0);
        hitTilt = MathF.Max(hitTilt - dt / 0.7f, 0);
    }

    // ---- legs ----

    static float Side(int side) => side == 0 ? -1 : 1;

    /// <summary>A point of the body plan, carried along by a part.</summary>
    Vector3 OnPart(int part, Vector3 partAt, Vector3 point) => places[part] + turns[part] * (point - partAt);

    Vector3 HipJoint(int side) => OnPart(LXMoveLib.Pelvis, LXBodyPlan.PelvisAt, new(Side(side) * LXBodyPlan.HipSide, LXBodyPlan.Hip, 0));

    void PoseLegs(Vector3 hips, Vector2 ankles, float speed, float dt)
    {
        var pelvis = hips + turns[LXMoveLib.Pelvis] * (LXBodyPlan.PelvisAt - new Vector3(0, LXBodyPlan.Hip, 0));
        places[LXMoveLib.Pelvis] = pelvis;

        // where the clips would put the feet, laid onto the ground
        Span<Vector3> knees = stackalloc Vector3[2], goals = stackalloc Vector3[2], normals = stackalloc Vector3[2];
        for (var side = 0; side < 2; side++)
        {
            knees[side] = HipJoint(side) - turns[LXMoveLib.Thigh + side] * Vector3.UnitY * LXBodyPlan.ThighLength;
            var ankle = knees[side] - turns[LXMoveLib.Shin + side] * Vector3.UnitY * LXBodyPlan.ShinLength;
            normals[side] = Vector3.UnitY;
            var ground = flight < 1 ? GroundUnder(ankle, out normals[side]) : root.Y;
            goals[side] = ankle with { Y = float.Lerp(ankles[side] + ground, ankle.Y, flight) };
        }
        var missing = Missing(goals);
        var shift = PlantFeet(dt, speed, goals, ankles);
        places[LXMoveLib.Pelvis] += shift;
        if (planting > 0.001f) missing = MathF.Max(missing, Missing(goals));

        // down quickly, up again slowly
        missing = Math.Clamp(missing, 0, 0.38f);
        hipDrop += (missing - hipDrop) * Smooth.Share(missing > hipDrop ? 60 : 10, dt);
        shift.Y -= hipDrop;
        places[LXMoveLib.Pelvis].Y -= hipDrop;

        for (var side = 0; side < 2; side++)
        {
            var hip = HipJoint(side);
            var ankle = goals[side];
            var toward = knees[side] + shift + heading.Forward * 0.05f - hip;
            var knee = Limb.Joint(hip, ref ankle, LXBodyPlan.ThighLength, LXBodyPlan.ShinLength, toward);
            PutLeg(side, hip, knee, ankle);
            if (flight <= 0 && ankles[side] < 0.16f)
                turns[LXMoveLib.Foot + side] = Rotations.Slerp(Quaternion.Identity, Rotations.FromTo(Vector3.UnitY, normals[side]), 0.7f) * turns[LXMoveLib.Foot + side];
            places[LXMoveLib.Foot + side] = ankle + turns[LXMoveLib.Foot + side] * (LXBodyPlan.FootAt(Side(side)) - new Vector3(Side(side) * LXBodyPlan.HipSide, LXBodyPlan.Ankle, 0));
            HearStep(side, ankles[side], speed);
        }

        float Missing(ReadOnlySpan<Vector3> goals) =>
            MathF.Max(0, MathF.Max(Vector3.Distance(goals[0], HipJoint(0)), Vector3.Distance(goals[1], HipJoint(1))) - EasyReach);
    }

    void PutLeg(int side, Vector3 hip, Vector3 knee, Vector3 ankle)
    {
        var (thigh, shin, sx) = (LXMoveLib.Thigh + side, LXMoveLib.Shin + side, Side(side));
        turns[thigh] = Rotations.FromTo(turns[thigh] * -Vector3.UnitY, knee - hip) * turns[thigh];
        turns[shin] = Rotations.FromTo(turns[shin] * -Vector3.UnitY, ankle - knee) * turns[shin];
        places[thigh] = hip + turns[thigh] * (LXBodyPlan.ThighAt(sx) - new Vector3(sx * LXBodyPlan.HipSide, LXBodyPlan.Hip, 0));
        places[shin] = knee + turns[shin] * (LXBodyPlan.ShinAt(sx) - new Vector3(sx * LXBodyPlan.HipSide, LXBodyPlan.Knee, 0));
    }

    /// <summary>Height and slope under one foot, as far as a leg can deal with it.</summary>
    float GroundUnder(Vector3 ankle, out Vector3 normal)
    {
        var ground = At(ankle, out normal);
        // before a step the foot goes onto it, not into it
        var ahead = At(ankle + heading.Forward * 0.13f, out var next);
        if (ahead < ground + 0.05f || normal.Y < 0.95f || next.Y < 0.95f) return ground;
        normal = next;
        return ahead;

        float At(Vector3 point, out Vector3 normal)
        {
            normal = Vector3.UnitY;
            if (!LXAnimMove.Ray(point with { Y = root.Y + 0.55f }, -Vector3.UnitY, 1.1f, out var floor, floor: true)) return root.Y;
            normal = floor.Normal.Y < 0 ? -floor.Normal : floor.Normal;
            return Math.Clamp(floor.Point.Y, root.Y - 0.4f, root.Y + StepUp);
        }
    }

    readonly bool[] lifted = new bool[2];

    void HearStep(int side, float ankle, float speed)
    {
        if (ankle > 0.16f) lifted[side] = true;
        if (ankle >= 0.125f || !lifted[side]) return;
        lifted[side] = false;
        if (speed <= 0.3f || flight > 0 || planting > 0.3f) return;
        StepsTaken++;
        LXAudio.Footstep(places[LXMoveLib.Foot + side] with { Y = root.Y }, speed, crouchBlend, this);
    }

    // ---- trunk and head ----

    void PoseTrunk()
    {
        var waist = OnPart(LXMoveLib.Pelvis, LXBodyPlan.PelvisAt, new(0, LXBodyPlan.Waist, 0));
        var fromWaist = LXBodyPlan.ChestAt - new Vector3(0, LXBodyPlan.Waist, 0);
        var look = LookTarget();

        var chest = turns[LXMoveLib.Chest];
        var toLook = look - (waist + chest * fromWaist);
        var up = Math.Clamp(MathF.Atan2(toLook.Y, MathF.Max(toLook.Flat.Length(), 0.3f)) * Angles.ToDegrees, -50, 50);
        // bots aim with their whole trunk
        var follow = !Played && Armed && (Aiming || AimPose) ? 0.6f : 0.3f;
        // a runner leans into his way, and who crouches bends over
        var stoop = 6 * hunchBlend + 10 * crouchBlend + 9 * Math.Clamp((Vector3.Dot(pace, heading.Forward) - 1.5f) / 3, 0, 1);
        var (throwTurn, throwLean) = ThrowTwist();
        bladed = Smooth.Toward(bladed, Armed && !Rifle!.Pistol && !Rifle.Launcher && Carry is LXCarry.Aim or LXCarry.HighReady or LXCarry.Hip ? 1 : 0, 4 * Time.Delta);
        chest = Rotations.Around(heading.Forward, -22 * leanBlend) * Rotations.Around(heading.Right, stoop + throwLean - follow * up + 7 * jolt) * Rotations.Euler(0, throwTurn + 18 * bladed, 0) * chest;
        turns[LXMoveLib.Chest] = chest;
        places[LXMoveLib.Chest] = waist + chest * fromWaist;

        var neck = places[LXMoveLib.Chest] + chest * (new Vector3(0, LXBodyPlan.Neck, 0) - LXBodyPlan.ChestAt);
        var seen = chest.Inverted * (look - (neck + chest.Up * 0.15f));
        var yaw = MathF.Atan2(seen.X, MathF.Max(seen.Z, 0.05f)) * Angles.ToDegrees;
        // the cheek goes to the stock
        cheek = Smooth.Toward(cheek, Aiming && Rifle is { Pistol: false, Launcher: false } ? 1 : 0, 4 * Time.Delta);
        var head = chest * Rotations.Euler(0.85f * Math.Clamp(seen.Pitch, -30, 35) + 18 * cheek, 0.85f * Math.Clamp(yaw, -50, 50), 0);
        // the eyes stay level, whatever the chest does
        if (MathF.Abs(head.Forward.Y) < 0.95f) head = Rotations.Look(head.Forward, Rotations.Around(head.Forward, -14 * leanBlend - 16 * cheek) * Vector3.UnitY);
        turns[LXMoveLib.Head] = head;
        places[LXMoveLib.Head] = neck + head * (LXBodyPlan.HeadAt - new Vector3(0, LXBodyPlan.Neck, 0));
    }

    // ---- from the pose to the body ----

    void MoveParts(float dt)
    {
        blendIn = MathF.Min(blendIn + blendRate * dt, 1);
        var blending = blendIn < 1;
        if (blending) BlendFromBody(Smooth.Step(blendIn));
        for (var i = 0; i < animParts.Length; i++)
        {
            if (animParts[i].Lost) continue;
            var body = animParts[i].Body;
            if (!blending && Muscled(i, body)) Pull(i, body, places[i], turns[i], dt);
            else body.MoveTo(places[i], turns[i]);
        }
    }

    /// <summary>Between the pose he was found in and that of the clips. Above the hips each part hangs on the one before it, so that no joint opens.</summary>
    void BlendFromBody(float share)
    {
        for (var i = 0; i < animParts.Length; i++)
        {
            turns[i] = Rotations.Slerp(fromTurns[i], turns[i], share);
            if (i is >= LXMoveLib.Chest and < LXMoveLib.Thigh && animParts[i] is { Lost: false, Joint: { } joint })
            {
                var on = i == LXMoveLib.Chest ? LXMoveLib.Pelvis : i < LXMoveLib.Forearm ? LXMoveLib.Chest : i - 2;
                places[i] = places[on] + turns[on] * joint.ToAnchor - turns[i] * joint.Anchor;
            }
            else places[i] = Vector3.Lerp(fromPlaces[i], places[i], share);
        }
    }
}
