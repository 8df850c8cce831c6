namespace Lorvex.Art;

/// <summary>
/// How people stand and go: 39 clips on the skeleton. Gaits are worked out from the ground up: a planted foot stays where it
/// is and rolls over heel and ball, the hips ride as high as the legs allow, the rest follows. The hips carry the
/// way gone, so that the game can measure the speed.
/// </summary>
static partial class Moves
{
    const int FrameRate = 60;

    /// <summary>A little less than the whole leg: nobody locks his knees.</summary>
    const float Reach = (LXBodyPlan.ThighLength + LXBodyPlan.ShinLength) * 0.993f;

    /// <param name="Speed">Metres a second over the ground.</param>
    /// <param name="Frames">Length of two steps, in 1/60 s.</param>
    /// <param name="Stance">Share of that which each foot stands.</param>
    /// <param name="Hips">Height of the hip joints, where the legs allow it.</param>
    /// <param name="Bounce">How far the hips rise and fall, for gaits that leave the ground.</param>
    /// <param name="Land">Degrees by which the toes are up when the foot lands.</param>
    /// <param name="Leave">Degrees by which the heel is up when it leaves.</param>
    /// <param name="Lift">Height of the ankle in mid-swing above its rest.</param>
    /// <param name="Lean">Degrees that the back leans into the way.</param>
    /// <param name="Swing">Degrees that the arms swing.</param>
    sealed record Gait(string Name, float Speed, int Frames, float Stance, float Hips, float Bounce, float Land, float Leave, float Lift,
        float Lean, float Swing, float Elbow);

    static readonly Gait[] gaits =
    [
        new("walk", 1.45f, 54, 0.60f, 0.89f, 0.000f, 22, 58, 0.11f, 7, 20, 18),
        new("run", 3.4f, 44, 0.37f, 0.875f, 0.035f, 6, 50, 0.26f, 9, 34, 80),
        new("sprint", 5.6f, 36, 0.26f, 0.865f, 0.040f, -6, 55, 0.38f, 14, 50, 95),
        new("walk_crouching", 1.05f, 70, 0.64f, 0.66f, 0.000f, 8, 30, 0.12f, 24, 10, 45),
    ];

    [Recipes]
    static IEnumerable<Recipe> All()
    {
        yield return new("Lorvex/Move/ybot", work => work.Save(Skeleton.ToModel("ybot", Prefix)));
        foreach (var (name, length, arms) in leisure)
            yield return new("Lorvex/Anims/" + name, work => Save(work, Idle(name, length, Stances.Straight, arms), true, figure: true));
        yield return new("Lorvex/Move/idle", work => Save(work, Idle("idle", 4.2f, Stances.Easy), true));
        yield return new("Lorvex/Move/idle_aiming", work => Save(work, Idle("idle_aiming", 3.6f, Stances.Aiming), true));
        yield return new("Lorvex/Move/idle_crouching", work => Save(work, Idle("idle_crouching", 4, Stances.Kneeling), true));
        yield return new("Lorvex/Move/idle_crouching_aiming",
            work => Save(work, Idle("idle_crouching_aiming", 3.6f, Stances.KneelingAiming), true));
        yield return new("Lorvex/Move/jump_up",
            work => Save(work, Leap("jump_up", 0.5f, t => (-0.18f * MathF.Sin(t * MathF.PI) + 0.12f * t * t, 0.35f * t)), false));
        yield return new("Lorvex/Move/jump_loop", work =>
            Save(work, Leap("jump_loop", 0.8f, t => (0.01f * MathF.Sin(t * MathF.Tau), 0.5f + 0.08f * MathF.Sin(t * MathF.Tau))), true));
        yield return new("Lorvex/Move/jump_down",
            work => Save(work, Leap("jump_down", 0.6f, t => (-0.26f * MathF.Sin(MathF.Sqrt(t) * MathF.PI), 0.35f * (1 - t))), false));
        foreach (var gait in gaits)
            for (var i = 0; i < LXMoveLib.Dirs.Length; i++)
            {
                var name = $"{gait.Name}_{LXMoveLib.Dirs[i]}";
                var angle = i <= 4 ? i * 45 : i * 45 - 360;
                yield return new("Lorvex/Move/" + name, work => Save(work, Go(name, gait, angle), true));
            }
    }

    const string Prefix = "mixamorig:";

    static void Save(Work work, (string Name, float Length, List<Skeleton.Pose> Frames) move, bool loops, bool figure = false)
    {
        var prefix = figure ? "" : Prefix;
        var clip = new Clip { Name = move.Name, Length = move.Length, FrameRate = (move.Frames.Count - 1) / move.Length, Loops = loops };
        clip.Tracks = [.. Skeleton.Bones.Select((bone, i) => new Clip.Track(prefix + bone.Name,
            [.. move.Frames.Select(pose => pose.Local[i])], i == 0 ? [.. move.Frames.Select(pose => pose.Hips)] : []))
            .Where(track => track.Positions.Length > 0 || track.Rotations.Any(turn => MathF.Abs(turn.W) < 0.999999f))];
        var model = figure ? Skeleton.ToModel(move.Name) : new Model();
        model.Clips.Add(clip);
        work.Save(model);
    }

    // ---- legs ----

    /// <summary>A foot's pose: ankle, heading in degrees, and pitch: positive with the toes down.</summary>
    readonly record struct Foot(Vector3 Ankle, float Heading, float Pitch);

    /// <summary>Where the ankle is when the shoe tips over its heel or its toes, which stay on the ground.</summary>
    static Vector3 Rolled(Vector3 flat, float heading, float pitch)
    {
        var pivot = LXMoveLib.Tread.Pivot(pitch);
        return flat + Rotations.Euler(0, heading, 0) * (pivot - Rotations.Euler(pitch, 0, 0) * pivot);
    }

    /// <summary>Bends hip, knee and ankle so that the foot is where it should be.</summary>
    static void Stand(Skeleton.Pose pose, string side, Foot foot)
    {
        pose.Settle();
        var hip = pose.At(side + "UpLeg");
        var away = foot.Ankle - hip;
        var distance = MathF.Min(away.Length(), Reach);
        var down = away.Normalised;
        // knees point where the toes do, and a little outward
        var ahead = Rotations.Euler(0, foot.Heading + (side == "Left" ? -6 : 6), 0).Forward.OnPlane(down).Normalised;
        const float Thigh = LXBodyPlan.ThighLength;
        const float Shin = LXBodyPlan.ShinLength;
        var cos = (Thigh * Thigh + distance * distance - Shin * Shin) / (2 * Thigh * distance);
        var sin = MathF.Sqrt(MathF.Max(0, 1 - cos * cos));
        var thigh = down * cos + ahead * sin;
        var knee = hip + thigh * Thigh;
        pose.TurnTo(side + "UpLeg", Along(thigh, ahead));
        pose.TurnTo(side + "Leg", Along(hip + down * distance - knee, ahead));
        pose.TurnTo(side + "Foot", Rotations.Euler(foot.Pitch, foot.Heading, 0));
        // the toes stay on the ground while the heel rises
        pose[side + "ToeBase"] = Rotations.Euler(-Math.Clamp(foot.Pitch, 0, 60), 0, 0);
    }

    /// <summary>A limb that hangs along y at rest, turned to point somewhere with its front ahead.</summary>
    static Quaternion Along(Vector3 down, Vector3 ahead)
    {
        var up = -down.Normalised;
        return Rotations.Look(ahead.OnPlane(up), up);
    }

    // ---- going ----

    /// <summary>Sideways one leg goes so far in front of the way and the other behind it, or they would go through one another.</summary>
    const float Lane = 0.14f;

    static (string, float, List<Skeleton.Pose>) Go(string name, Gait gait, float direction)
    {
        var length = gait.Frames / (float)FrameRate;
        var way = Rotations.Euler(0, direction, 0).Forward;
        // sideways the hips turn half into the way, so that the legs pass one another; backwards they turn half out of it
        var turned = MathF.Abs(direction) <= 90 ? direction * 0.42f : (direction - MathF.CopySign(180, direction)) * 0.42f;
        var ahead = MathF.Cos((direction - turned) * Angles.ToRadians);
        var aside = MathF.Abs(MathF.Sin((direction - turned) * Angles.ToRadians));
        var apart = gait.Name == "walk_crouching" ? 0.115f : float.Lerp(0.085f, 0.055f, (gait.Speed - 1.45f) / 4.15f);

        var feet = new Foot[gait.Frames + 1, 2];
        var low = new float[gait.Frames + 1];
        for (var frame = 0; frame <= gait.Frames; frame++)
        {
            low[frame] = float.MaxValue;
            for (var side = 0; side < 2; side++)
            {
                // the left foot lands early in the clip, the right one half a turn later
                var phase = (float)frame / gait.Frames + 0.92f + side * 0.5f;
                phase -= MathF.Floor(phase);
                var rest = Rotations.Euler(0, turned, 0) * new Vector3(side == 0 ? -apart : apart, LXBodyPlan.Ankle, 0);
                rest += rest.Flat.OnPlane(way).Normalised * (Lane * aside);
                var foot = Step(gait, phase, length, way, rest, turned, ahead, aside);
                feet[frame, side] = foot;
                // a leg reaches only so far: the hips come down to it
                var hip = Rotations.Euler(0, turned, 0) * new Vector3(side == 0 ? -LXBodyPlan.HipSide : LXBodyPlan.HipSide, 0, 0);
                var flat = (foot.Ankle - hip).Flat.Length();
                if (phase < gait.Stance || phase > 0.97f)
                    low[frame] = MathF.Min(low[frame], foot.Ankle.Y + MathF.Sqrt(MathF.Max(0.01f, Reach * Reach * 0.985f - flat * flat)));
            }
        }

        // the hips: up to the wanted height, softly under what the legs allow
        var height = new float[gait.Frames];
        for (var frame = 0; frame < gait.Frames; frame++)
        {
            // highest in the middle of the flight, lowest in the middle of each stance
            var bounce = -gait.Bounce * MathF.Cos(((float)frame / gait.Frames - 0.08f - gait.Stance / 2) * 2 * MathF.Tau);
            height[frame] = MathF.Min(gait.Hips + bounce, low[frame]);
        }
        // as low as anywhere near, and the middle of that: a smooth way that is never too high
        var near = gait.Frames / 12;
        height = Around(Around(height, all => all.Min()), all => all.Average());

        var frames = new List<Skeleton.Pose>();
        for (var frame = 0; frame <= gait.Frames; frame++)
        {
            var u = (float)frame / gait.Frames;
            var gone = way * (gait.Speed * length * u);
            // over the standing foot: the left one stands around a third of the clip
            var over = MathF.Cos((u - 0.08f - gait.Stance / 2) * MathF.Tau);
            // the left leg is ahead when it lands
            var stride = MathF.Cos((u - 0.08f) * MathF.Tau) * ahead;
            var pose = new Skeleton.Pose();
            var sway = gait.Speed > 3 ? 0.008f : 0.02f;
            var joints = new Vector3(0, height[frame % gait.Frames], 0) + Rotations.Euler(0, turned, 0) * new Vector3(-over * sway, 0, 0);
            var hips = Rotations.Euler(gait.Lean * 0.35f * ahead, turned + stride * 5, over * 3.5f * (1 - aside * 0.5f));
            pose["Hips"] = hips;
            // the middle of the hip joints is what the height is meant for
            pose.Hips = gone + joints + hips * (Skeleton.Bones[0].At - new Vector3(0, LXBodyPlan.Hip, 0));
            Trunk(pose, turned, stride * 5, gait.Lean, way, -over * 2.5f);
            for (var side = 0; side < 2; side++)
            {
                var foot = feet[frame, side];
                Stand(pose, side == 0 ? "Left" : "Right", foot with { Ankle = foot.Ankle + gone });
                Arm(pose, side, (side == 0 ? -1 : 1) * gait.Swing * MathF.Cos((u - 0.04f) * MathF.Tau) * MathF.Max(0.25f, MathF.Abs(ahead))
                    * MathF.Sign(ahead + 0.01f), gait.Elbow);
            }
            frames.Add(pose);
        }
        return (name, length, frames);

        float[] Around(float[] heights, Func<IEnumerable<float>, float> taken) =>
            [.. heights.Select((_, frame) => taken(Enumerable.Range(frame - near + gait.Frames, 2 * near + 1)
                .Select(other => heights[other % gait.Frames])))];
    }

    /// <summary>One foot at a moment of its cycle, seen from the point on the ground below the hips.</summary>
    static Foot Step(Gait gait, float phase, float length, Vector3 way, Vector3 rest, float heading, float ahead, float aside)
    {
        var travel = gait.Speed * length * gait.Stance;
        // who leans into his run has his feet further back
        var centre = gait.Speed > 3 ? -0.02f * gait.Speed : -0.045f;
        // forward: heel first, off the toes; backward the other way round
        var landing = ahead >= 0 ? -gait.Land * ahead : 22 * -ahead;
        var leaving = ahead >= 0 ? gait.Leave * (ahead * (1 - aside * 0.4f) + aside * 0.35f) : -12 * -ahead + aside * 12;
        if (phase <= gait.Stance)
        {
            var t = phase / gait.Stance;
            var flat = rest + way * (centre + travel / 2 - travel * t);
            var pitch = t < 0.16f ? landing * (1 - Paints.Smooth(0, 0.16f, t)) : leaving * Rise((t - 0.52f) / 0.48f);
            // the leg gives a little as it takes the weight: the lowest moment, the same in every gait
            var give = 0.002f * MathF.Max(0, 1 - MathF.Abs(t - 0.3f) * 8);
            return new Foot(Rolled(flat, heading, pitch) - new Vector3(0, give, 0), heading, pitch);
        }

        // through the air: from where the ground let go to where it will be met, at the ground's own speed at both ends
        var s = (phase - gait.Stance) / (1 - gait.Stance);
        var air = length * (1 - gait.Stance);
        var (from, to) = (Rolled(rest + way * (centre - travel / 2), heading, leaving),
            Rolled(rest + way * (centre + travel / 2), heading, landing));
        var slide = -way * (gait.Speed * air * 0.8f);
        float s2 = s * s, s3 = s2 * s;
        var at = from * (2 * s3 - 3 * s2 + 1) + slide * (s3 - 2 * s2 + s) + to * (3 * s2 - 2 * s3) + slide * (s3 - s2);
        // heels fly up behind a runner; a walker just clears the ground
        var early = MathF.Pow(s, gait.Speed > 3 ? 0.75f : 0.85f);
        var lift = gait.Lift * (MathF.Abs(ahead) > 0.5f && ahead > 0 ? 1 : 0.6f);
        at.Y += lift * MathF.Pow(MathF.Sin(early * MathF.PI), 1.3f);
        var heel = leaving + (gait.Speed > 3 && ahead > 0 ? 18 * MathF.Sin(MathF.Min(s * 2.2f, 1) * MathF.PI) : 0);
        return new Foot(at, heading, float.Lerp(heel, landing, Paints.Smooth(0.1f, 0.92f, s)));
    }

    /// <summary>Slow at first, then quicker: a heel that peels off.</summary>
    static float Rise(float t) => t <= 0 ? 0 : MathF.Pow(MathF.Min(t, 1), 1.7f);

    /// <summary>The back leans into the way and looks ahead again, whatever the hips do.</summary>
    static void Trunk(Skeleton.Pose pose, float turned, float twist, float lean, Vector3 way, float roll)
    {
        pose.Settle();
        var tilt = Rotations.Around(Vector3.Cross(Vector3.UnitY, way), lean * (way.Z > 0.3f ? 1 : 0.4f));
        // crouching means bending over, whichever way one goes
        if (lean > 20) tilt = Rotations.Euler(lean, 0, 0);
        foreach (var (bone, share) in (ReadOnlySpan<(string, float)>)[("Spine", 0.35f), ("Spine1", 0.65f), ("Spine2", 1)])
            pose.TurnTo(bone, Rotations.Slerp(pose.Turn("Hips"), tilt * Rotations.Euler(0, -twist * 0.8f + turned * 0.12f, roll), share));
        pose.TurnTo("Neck", Rotations.Slerp(pose.Turn("Spine2"), Quaternion.Identity, 0.5f));
        pose.TurnTo("Head", Quaternion.Identity);
    }

    static void Arm(Skeleton.Pose pose, int side, float swing, float elbow)
    {
        var (name, s) = side == 0 ? ("Left", -1f) : ("Right", 1f);
        pose[name + "Arm"] = Rotations.Euler(-swing * 0.9f + 4, 0, 1 * s);
        pose[name + "ForeArm"] = Rotations.Euler(-elbow - MathF.Max(0, swing) * 0.5f, -s * elbow * 0.2f, 0);
        foreach (var finger in (ReadOnlySpan<string>)["Index", "Middle", "Ring", "Pinky"])
            for (var joint = 1; joint < 4; joint++) pose[$"{name}Hand{finger}{joint}"] = Rotations.Euler(0, 0, -s * (joint == 2 ? 30 : 17));
        pose.Settle();
    }
}
