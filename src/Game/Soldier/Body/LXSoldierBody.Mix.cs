namespace Lorvex;

/// <summary>Which clips a pose is mixed from.</summary>
public sealed partial class LXSoldierBody
{
    /// <summary>One clip's share; a stance has a clock of its own, gaits go by the common stride.</summary>
    record struct Share(LXMoveLib.Clip Clip, float Weight, bool Stance);

    // bodies are posed one after another
    static readonly Share[] mix = new Share[12];
    static int mixed;

    static void Mix(LXMoveLib.Clip? clip, float weight, bool stance)
    {
        if (clip == null || weight <= 0.001f) return;
        for (var i = 0; i < mixed; i++)
            if (mix[i].Clip == clip && mix[i].Stance == stance)
            {
                mix[i].Weight += weight;
                return;
            }
        if (mixed < mix.Length) mix[mixed++] = new Share(clip, weight, stance);
    }

    /// <summary>The two clips of a gait on both sides of the way he goes; 0 degrees is ahead, 90 to the right.</summary>
    static void MixGait(LXMoveLib.Clip?[]? gait, float angle, float weight)
    {
        if (gait == null || weight <= 0.001f) return;
        var place = Angles.Wrap(angle) / 45;
        var (first, share) = ((int)place % 8, place - MathF.Floor(place));
        Mix(gait[first] ?? gait[0], (1 - share) * weight, stance: false);
        Mix(gait[(first + 1) % 8] ?? gait[0], share * weight, stance: false);
    }

    static float Nominal(LXMoveLib.Clip?[]? gait, float otherwise) => gait?[0] is { Speed: > 0.3f } clip ? clip.Speed : otherwise;

    const float SlowestRate = 0.55f;

    bool AimPose => Aiming || Orders is { Active: true, Carry: LXCarry.Aim or LXCarry.Hip };

    void ChooseClips(float speed)
    {
        mixed = 0;
        var angle = (heading.Inverted * pace).Heading;
        var walk = Nominal(LXMoveLib.Walk, 1.45f);
        var run = MathF.Max(Nominal(LXMoveLib.Run, 3.4f), walk + 0.5f);
        var sprint = MathF.Max(Nominal(LXMoveLib.Sprint, 5.6f), run + 0.5f);
        var low = Math.Clamp(crouchBlend / 0.9f, 0, 1);

        if (low < 1)
        {
            var idle = Math.Clamp(1 - speed / (SlowestRate * walk), 0, 1);
            Mix(AimPose ? LXMoveLib.IdleAim : LXMoveLib.Idle, (1 - low) * idle, stance: true);
            var rest = (1 - low) * (1 - idle);
            var (slower, faster, share) = speed <= walk || LXMoveLib.Run == null ? (LXMoveLib.Walk, null, 0)
                : speed <= run || LXMoveLib.Sprint == null ? (LXMoveLib.Walk, LXMoveLib.Run, (speed - walk) / (run - walk))
                : (LXMoveLib.Run, LXMoveLib.Sprint, (speed - run) / (sprint - run));
            share = Math.Clamp(share, 0, 1);
            MixGait(slower, angle, rest * (1 - share));
            MixGait(faster, angle, rest * share);
        }
        if (low > 0)
        {
            var idle = Math.Clamp(1 - speed / (SlowestRate * Nominal(LXMoveLib.Crouch, 1.05f)), 0, 1);
            Mix(AimPose ? LXMoveLib.IdleCrouchAim : LXMoveLib.IdleCrouch, low * idle, stance: true);
            MixGait(LXMoveLib.Crouch ?? LXMoveLib.Walk, angle, low * (1 - idle));
        }
        if (flight <= 0 || LXMoveLib.JumpLoop == null) return;
        for (var i = 0; i < mixed; i++) mix[i].Weight *= 1 - flight;
        Mix(LXMoveLib.JumpLoop, flight, stance: true);
    }

    /// <summary>0..1: his feet are where he stands at ease, and not where he walks.</summary>
    float settled = 1;

    /// <summary>Turns of the stride in a second.</summary>
    float strideRate = 1;

    /// <summary>The steps are as quick as the way needs them.</summary>
    void KeepStep(float speed, float dt)
    {
        var (weight, quickness, clipSpeed) = (0f, 0f, 0f);
        foreach (ref readonly var share in mix.AsSpan(0, mixed))
        {
            if (share.Stance) continue;
            weight += share.Weight;
            quickness += share.Weight / share.Clip.Length;
            clipSpeed += share.Weight * share.Clip.Speed;
        }
        idleTime += dt;
        settled = Smooth.Toward(settled, going ? 0 : 1, 4 * dt);
        if (weight > 0.001f)
        {
            // who goes slowly makes shorter steps too
            var share = clipSpeed > 0.3f * weight ? speed * weight / clipSpeed : 1;
            var rate = Math.Clamp(share < 1 ? MathF.Sqrt(share) : share, SlowestRate, 1.7f);
            strideRate = quickness / weight * rate * (1 - 0.2f * Limp) * (1 + 1.5f * hurry);
        }
        if (!going && speed > 0.15f && weight > 0.001f) SetOut();
        // a foot in the air comes down first
        else if (speed < 0.1f && Stands(0) && Stands(1)) going = false;
        if (!going) return;
        stride += strideRate * dt;
        stride -= MathF.Floor(stride);

        bool Stands(int side) => Step(side) is var step && InStep(step) < step.Stand;
    }

    /// <summary>The first step is that of the foot on whose side he goes, or else of the one that is farther behind.</summary>
    void SetOut()
    {
        going = true;
        var first = feet[0].Planted != feet[1].Planted ? feet[0].Planted ? 1 : 0 : Behind(0) > Behind(1) ? 0 : 1;
        var step = Step(first);
        stride = step.Land + step.Stand + (1 - step.Stand) * (feet[first].Planted ? 0 : feet[first].Done);
        stride -= MathF.Floor(stride);

        float Behind(int side) => Vector3.Dot(pace, heading.Right * (0.5f * Side(side)) - (feet[side].Place - root).Flat);
    }

    /// <summary>When a foot lands in the stride, and for what share of it it stands; the way that the clips go meanwhile.</summary>
    (float Land, float Stand, float Way) Step(int side)
    {
        var (land, stand, way, weight) = (0f, 0f, Vector3.Zero, 0f);
        foreach (ref readonly var share in mix.AsSpan(0, mixed))
        {
            if (share.Stance) continue;
            var tread = share.Clip.Treads[side];
            var start = tread.Land - share.Clip.Offset;
            // the nearest way round
            if (weight > 0) start += MathF.Round(land / weight - start);
            land += start * share.Weight;
            stand += tread.Stand * share.Weight;
            way += share.Clip.Velocity * (share.Clip.Length * tread.Stand * share.Weight);
            weight += share.Weight;
        }
        if (weight <= 0.001f) return (0, 1, 0);
        // slow steps are not slow in the air
        return (land / weight, MathF.Max(stand / weight, 1 - 0.45f * strideRate), way.Length() / weight);
    }

    /// <summary>Where in its own step a foot is: 0 it lands.</summary>
    float InStep((float Land, float Stand, float Way) step) => stride - step.Land - MathF.Floor(stride - step.Land);

    /// <summary>Clips whose feet stand for different times are each asked for the moment that corresponds, so all of them stand together.</summary>
    Wish Ask(int side, float speed)
    {
        var step = Step(side);
        var now = InStep(step);
        var stands = now < step.Stand || !going;
        var part = stands ? now / step.Stand : (now - step.Stand) / (1 - step.Stand);

        Vector3 place = default, middle = default, still = default;
        Vector2 turn = default, stillTurn = default;
        var (gaits, stances) = (0f, 0f);
        foreach (ref readonly var share in mix.AsSpan(0, mixed))
        {
            var (clip, tread) = (share.Clip, share.Clip.Treads[side]);
            var at = clip.At(share.Stance ? (float)(idleTime / clip.Length % 1) : tread.Land + (stands ? part * tread.Stand : tread.Stand + part * (1 - tread.Stand)));
            var (itsPlace, itsTurn) = (Vector3.Lerp(tread.Places[at.From], tread.Places[at.To], at.Between), Vector2.Lerp(tread.Turns[at.From], tread.Turns[at.To], at.Between));
            if (share.Stance) (still, stillTurn, stances) = (still + itsPlace * share.Weight, stillTurn + itsTurn * share.Weight, stances + share.Weight);
            else (place, middle, turn, gaits) = (place + itsPlace * share.Weight, middle + tread.Middle * share.Weight, turn + itsTurn * share.Weight, gaits + share.Weight);
        }
        if (gaits <= 0.001f) gaits = 0;
        else (place, middle, turn) = (place / gaits, middle / gaits, turn / gaits);
        if (stances > 0) (still, stillTurn) = (still / stances, stillTurn / stances);
        if (gaits <= 0) settled = 1;

        // steps as long as the way that he goes while the foot stands
        var standing = step.Stand / strideRate;
        var length = step.Way > 0 ? speed * standing / step.Way : 0;
        var centre = Vector3.Lerp(middle, still, stances > 0 ? settled : 0).Flat;
        var at2 = centre + (place - middle).Flat * length;
        var lift = float.Lerp(place.Y * Math.Clamp(0.4f + 0.6f * length, 0, 1.2f), still.Y, stances > 0 ? settled : 0);
        turn = Vector2.Lerp(turn with { Y = turn.Y * Math.Clamp(length, 0, 1) }, stillTurn, stances > 0 ? settled : 0);
        var left = stands ? 0 : (1 - part) * (1 - step.Stand) / strideRate;
        var (wanted, landing) = (root + heading * at2, root + heading * centre + (pace + new Vector3(0, climb, 0)) * (left + standing / 2));
        return new Wish(wanted, stands ? wanted : landing, heading.Forward.Heading + turn.X, turn.Y, MathF.Max(lift, 0), left, stands);
    }

    /// <summary>The clips' rotations of all parts; their hips come back.</summary>
    Vector3 SampleClips()
    {
        var (hip, weights) = (Vector3.Zero, 0f);
        Array.Clear(turns);
        foreach (ref readonly var share in mix.AsSpan(0, mixed)) weights += Add(share, turns, ref hip);
        if (weights < 0.001f) weights = Add(new Share(LXMoveLib.Idle!, 1, true), turns, ref hip);
        foreach (ref var turn in turns.AsSpan()) turn = turn.Length() > 1e-5f ? Quaternion.Normalize(turn) : Quaternion.Identity;
        return hip / weights;
    }

    float Add(in Share share, Quaternion[] sums, ref Vector3 hip)
    {
        var clip = share.Clip;
        var at = clip.At(share.Stance ? (float)(idleTime / clip.Length % 1) : stride + clip.Offset);
        hip += clip.HipAt(at) * share.Weight;
        for (var part = 0; part < sums.Length; part++)
        {
            var turn = clip.Sample(at, part);
            sums[part] += turn * (Quaternion.Dot(turn, sums[part]) < 0 ? -share.Weight : share.Weight);
        }
        return share.Weight;
    }

    /// <summary>Leaves the tilt and scales the turn about the vertical.</summary>
    static Quaternion KeepTwist(Quaternion rotation, float keep)
    {
        var (swing, twist) = rotation.Split(Vector3.UnitY);
        return swing * Rotations.Slerp(Quaternion.Identity, twist, keep);
    }

    /// <summary>Leaves the turn about the vertical and scales the tilt; 0 stands upright.</summary>
    static Quaternion Straighten(Quaternion rotation, float keep)
    {
        var (swing, twist) = rotation.Split(Vector3.UnitY);
        return Rotations.Slerp(Quaternion.Identity, swing, keep) * twist;
    }
}
