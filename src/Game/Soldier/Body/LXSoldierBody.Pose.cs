namespace Lorvex;

/// <summary>
/// The pose of an animated soldier, anew each step: clips are mixed by speed, direction, crouch and aim; then the feet are
/// put on the ground that is really there, the hips come down to where both legs reach, and chest and head turn to what he
/// looks at.
/// </summary>
public sealed partial class LXSoldierBody
{
    /// <summary>World poses of the parts, in the order of the moves; those of the step before; and those that he had when clips took him over.</summary>
    readonly Vector3[] places = new Vector3[LXMoveLib.Bones], lastPlaces = new Vector3[LXMoveLib.Bones], fromPlaces = new Vector3[LXMoveLib.Bones];

    readonly Quaternion[] turns = new Quaternion[LXMoveLib.Bones], fromTurns = new Quaternion[LXMoveLib.Bones];

    /// <summary>0..1, from the pose he was found in to that of the clips.</summary>
    float blendIn;

    /// <summary>How much of that way he comes in a second.</summary>
    float blendRate;

    /// <summary>0..1: where in its two steps every gait is.</summary>
    float stride;

    /// <summary>0..1: legs hang in the air; it takes a moment to leave the ground and to find it again.</summary>
    float flight;

    double idleTime;

    /// <summary>0..1: the head lies on the rifle; the left shoulder is in front, so that its hand reaches the handguard.</summary>
    float cheek, bladed;

    /// <summary>0..1: bent down to what he picks up.</summary>
    float bowed;

    void AnimPose(float dt)
    {
        var speed = pace.Length();
        var idleness = Math.Clamp(1 - speed / 0.9f, 0, 1);
        flight = Smooth.Toward(flight, airTime > 0.12f ? 1 : 0, dt / 0.15f);
        ChooseClips(speed);
        KeepStep(speed, dt);
        var hip = SampleClips();

        // the trunk keeps little of the clips' turning, and nothing of it when he stands
        turns[LXMoveLib.Pelvis] = Straighten(KeepTwist(turns[LXMoveLib.Pelvis], 0.35f * (1 - idleness)), 1 - 0.85f * idleness);
        turns[LXMoveLib.Chest] = Straighten(KeepTwist(turns[LXMoveLib.Chest], 0.15f * (1 - idleness)), 0.45f - 0.37f * idleness);
        for (var part = 0; part < LXMoveLib.Bones; part++) turns[part] = heading * turns[part];
        if (move.Kind != MoveKind.None) PoseLeap();

        var sunk = hitDip + 0.02f * Limp + 0.09f * MathF.Abs(Pain(speed)) + 0.25f * Smooth.Step(bowed);
        // sway is halved, so that a rifle can be aimed from it
        var hips = root + heading * new Vector3(hip.X * 0.5f, hip.Y - sunk, hip.Z * 0.15f);
        PoseLegs(hips, speed, dt);
        PoseTrunk();
        if (Played) NoteHead(speed, dt);
        TakeStock();
        VaryStride(speed);
        // they hang on the chest, wherever a hit or a hurt leg has thrown it
        PoseArms(speed);
        MoveParts(dt);

        for (var part = 0; part < LXMoveLib.Bones; part++) hitWeakness[part] = MathF.Max(hitWeakness[part] - dt / 1.1f, 0);
        hitTilt = MathF.Max(hitTilt - dt / 0.7f, 0);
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
        // a runner leans into his way, and who crouches or picks something up bends over
        bowed = Smooth.Toward(bowed, PickingUp ? 1 : 0, 2.5f * Time.Delta);
        var stoop = 42 * Smooth.Step(bowed) + 6 * hunchBlend + 10 * crouchBlend + 9 * Math.Clamp((Vector3.Dot(pace, heading.Forward) - 1.5f) / 3, 0, 1);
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
        places.CopyTo(lastPlaces, 0);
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
