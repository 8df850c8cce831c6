namespace Lorvex;

/// <summary>Which clips a pose is mixed from.</summary>
public sealed partial class Gait
{
    /// <summary>One clip's share; a stance has a clock of its own, gaits go by the common stride.</summary>
    record struct Share(LXMoveLib.Clip Clip, float Weight, bool Stance);

    // bodies are posed one after another
    static readonly Share[] mix = new Share[12];
    static int mixed;

    /// <summary>Of whoever was posed last.</summary>
    internal static string Mixture => string.Concat(mix.Take(mixed).Select(static share => $" {share.Clip.Name}:{share.Weight:0.00}"));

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
        var first = (int)place % 8;
        var share = place - MathF.Floor(place);
        Mix(gait[first] ?? gait[0], (1 - share) * weight, stance: false);
        Mix(gait[(first + 1) % 8] ?? gait[0], share * weight, stance: false);
    }

    static float Nominal(LXMoveLib.Clip?[]? gait, float otherwise) => gait?[0] is { Speed: > 0.3f } clip ? clip.Speed : otherwise;

    /// <summary>Slower than this share of a clip's own speed, he looks more and more like somebody who stands.</summary>
    const float Slow = 0.6f;

    void ChooseClips(float speed)
    {
        mixed = 0;
        var angle = (walk.Heading.Inverted * walk.Pace).Heading;
        var stroll = Nominal(LXMoveLib.Walk, 1.45f);
        var run = MathF.Max(Nominal(LXMoveLib.Run, 3.4f), stroll + 0.5f);
        var sprint = MathF.Max(Nominal(LXMoveLib.Sprint, 5.6f), run + 0.5f);
        var low = Math.Clamp(walk.Crouch / 0.9f, 0, 1);

        if (low < 1)
        {
            var idle = Math.Clamp(1 - speed / (Slow * stroll), 0, 1);
            Mix(walk.Aims ? LXMoveLib.IdleAim : LXMoveLib.Idle, (1 - low) * idle, stance: true);
            var rest = (1 - low) * (1 - idle);
            var (slower, faster, share) = speed <= stroll || LXMoveLib.Run == null ? (LXMoveLib.Walk, null, 0)
                : speed <= run || LXMoveLib.Sprint == null ? (LXMoveLib.Walk, LXMoveLib.Run, (speed - stroll) / (run - stroll))
                : (LXMoveLib.Run, LXMoveLib.Sprint, (speed - run) / (sprint - run));
            share = Math.Clamp(share, 0, 1);
            MixGait(slower, angle, rest * (1 - share));
            MixGait(faster, angle, rest * share);
        }
        if (low > 0)
        {
            var idle = Math.Clamp(1 - speed / (Slow * Nominal(LXMoveLib.Crouch, 1.05f)), 0, 1);
            Mix(walk.Aims ? LXMoveLib.IdleCrouchAim : LXMoveLib.IdleCrouch, low * idle, stance: true);
            MixGait(LXMoveLib.Crouch ?? LXMoveLib.Walk, angle, low * (1 - idle));
        }
        if (flight <= 0 || LXMoveLib.JumpLoop == null) return;
        // in the air the gaits still say which foot is next
        for (var i = 0; i < mixed; i++) mix[i].Weight *= 1 - 0.99f * flight;
        Mix(LXMoveLib.JumpLoop, flight, stance: true);
    }

    /// <summary>The clips' rotations of all parts; their hips come back.</summary>
    Vector3 SampleClips(Quaternion[] turns)
    {
        var hip = Vector3.Zero;
        var weights = 0f;
        Array.Clear(turns);
        foreach (ref readonly var share in mix.AsSpan(0, mixed)) weights += Add(share, turns, ref hip);
        if (weights < 0.001f) weights = Add(new Share(LXMoveLib.Idle!, 1, true), turns, ref hip);
        foreach (ref var turn in turns.AsSpan()) turn = turn.Length() > 1e-5f ? Quaternion.Normalize(turn) : Quaternion.Identity;
        return hip / weights;
    }

    float Add(in Share share, Quaternion[] sums, ref Vector3 hip)
    {
        var clip = share.Clip;
        var at = clip.At(share.Stance ? (float)(idleTime / clip.Length % 1) : Stride + clip.Offset);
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
