namespace Lorvex.Art;

/// <summary>
/// The pose in which people are modelled, arms and legs a little apart so that cloth has room, and how every place on them
/// follows the joints.
/// </summary>
static class Figure
{
    public static readonly Skeleton.Pose Pose = Spread();

    static Skeleton.Pose Spread()
    {
        var pose = new Skeleton.Pose();
        foreach (var (side, s) in (ReadOnlySpan<(string, float)>)[("Left", -1), ("Right", 1)])
        {
            pose[side + "Arm"] = Rotations.Euler(-10, 0, 20 * s);
            pose[side + "ForeArm"] = Rotations.Euler(-22, 0, 0);
            // fingers that touch would grow together
            foreach (var (finger, apart) in (ReadOnlySpan<(string, float)>)[("Thumb", -10), ("Index", -7), ("Middle", -1),
                ("Ring", 5), ("Pinky", 12)])
                pose[$"{side}Hand{finger}1"] = Rotations.Euler(apart, 0, 0);
            pose[side + "UpLeg"] = Rotations.Euler(0, 0, 5 * s);
            pose[side + "Foot"] = Rotations.Euler(0, 0, -5 * s);
        }
        return pose.Settle();
    }

    /// <summary>From the modelled pose into each joint.</summary>
    public static readonly Matrix4x4[] BindPoses = [.. Skeleton.Bones.Select((_, i) => Matrix4x4.Invert(Pose.Matrix(i), out var inverse)
        ? inverse : throw new InvalidOperationException())];

    /// <summary>Where a joint of the right side (or the middle) is.</summary>
    public static Vector3 At(string joint) => Pose.At(joint);

    // ---- following the joints ----

    /// <summary>A stretch of flesh between two joints, how thick it is, and the joint that turns it.</summary>
    sealed record Stretch(int Bone, Vector3 A, Vector3 B, float Thick);

    static readonly Stretch[] stretches = [.. Stretches()];

    static IEnumerable<Stretch> Stretches()
    {
        Stretch Of(string bone, string to, float thick, float from = 0, float end = 1) =>
            new(Skeleton.Place(bone), Vector3.Lerp(At(bone), At(to), from), Vector3.Lerp(At(bone), At(to), end), thick);

        yield return new(Skeleton.Place("Hips"), new(0, 0.88f, 0), new(0, 1.02f, 0), 0.165f);
        yield return Of("Spine", "Spine1", 0.15f);
        yield return Of("Spine1", "Spine2", 0.155f);
        yield return new(Skeleton.Place("Spine2"), At("Spine2"), new(0, 1.42f, 0), 0.165f);
        yield return Of("Neck", "Head", 0.06f);
        yield return Of("Head", "HeadTop_End", 0.09f, 0.15f);
        foreach (var side in new[] { "Left", "Right" })
        {
            yield return Of(side + "Shoulder", side + "Arm", 0.07f, 0.25f, 0.85f);
            yield return Of(side + "Arm", side + "ForeArm", 0.055f, 0.04f);
            yield return Of(side + "ForeArm", side + "Hand", 0.045f);
            yield return Of(side + "Hand", side + "HandMiddle1", 0.036f, 0.05f, 0.9f);
            yield return Of(side + "UpLeg", side + "Leg", 0.088f, 0.05f);
            yield return Of(side + "Leg", side + "Foot", 0.06f);
            yield return Of(side + "Foot", side + "ToeBase", 0.045f);
            yield return Of(side + "ToeBase", side + "Toe_End", 0.035f, 0.25f);
            foreach (var finger in new[] { "Thumb", "Index", "Middle", "Ring", "Pinky" })
                for (var joint = 1; joint < 4; joint++)
                    yield return Of($"{side}Hand{finger}{joint}", $"{side}Hand{finger}{joint + 1}", finger == "Thumb"
                        && joint == 1 ? 0.016f : 0.0095f);
        }
    }

    /// <summary>How a place is shared among the joints near it; <paramref name="only"/> leaves out those that must not pull it.</summary>
    public static BoneWeight Follow(Vector3 p, Predicate<string>? only = null)
    {
        Span<(int Bone, float Pull)> best = [(0, 0), (0, 0), (0, 0), (0, 0)];
        foreach (var stretch in stretches)
        {
            if (only != null && !only(Skeleton.Bones[stretch.Bone].Name)) continue;
            var along = stretch.B - stretch.A;
            var t = Math.Clamp(Vector3.Dot(p - stretch.A, along) / along.LengthSquared(), 0, 1);
            var near = MathF.Max(0.05f, Vector3.Distance(p, stretch.A + along * t) / stretch.Thick);
            var pull = 1 / (near * near * near * near * near);
            for (var i = 0; i < 4; i++)
                if (pull > best[i].Pull)
                {
                    for (var k = 3; k > i; k--) best[k] = best[k - 1];
                    best[i] = (stretch.Bone, pull);
                    break;
                }
        }
        // a faint pull from afar only costs
        var least = best[0].Pull * 0.04f;
        var weights = new Vector4(best[0].Pull, MathF.Max(0, best[1].Pull - least), MathF.Max(0, best[2].Pull - least),
            MathF.Max(0, best[3].Pull - least));
        weights /= Vector4.Dot(weights, Vector4.One);
        return new(best[0].Bone, weights.Y > 0 ? best[1].Bone : 0, weights.Z > 0 ? best[2].Bone : 0,
            weights.W > 0 ? best[3].Bone : 0, weights);
    }

    /// <summary>All of a stiff thing follows one joint.</summary>
    public static BoneWeight Stiff(string bone) => BoneWeight.Only(Skeleton.Place(bone));

    // ---- where limbs can come off ----

    static readonly string[] cuts =
        [.. new[] { "Arm", "ForeArm", "Hand", "UpLeg", "Leg", "Foot" }.SelectMany(part => new[] { "Left" + part, "Right" + part }),
            "Head"];

    static readonly bool[][] beyond = [.. cuts.Select(cut => Skeleton.Bones.Select((_, i) =>
    {
        for (; i >= 0; i = Skeleton.Bones[i].Parent)
            if (Skeleton.Bones[i].Name == cut)
                return true;
        return false;
    }).ToArray())];

    /// <summary>Draws edges where the strongest joint changes from trunk to limb, so that a severed limb ends in a clean ring.</summary>
    public static Shape ScoreLimbs(this Shape shape, int firstMark = 0)
    {
        for (var cut = 0; cut < cuts.Length; cut++)
        {
            var limb = beyond[cut];
            var root = At(cuts[cut]);
            float Side(Vector3 p)
            {
                if (Vector3.Distance(p, root) > 0.3f) return 1;
                var weight = Follow(p);
                var inside = 0f;
                var outside = 0f;
                for (var i = 0; i < 4; i++)
                {
                    var bone = i switch { 0 => weight.Bone0, 1 => weight.Bone1, 2 => weight.Bone2, _ => weight.Bone3 };
                    if (limb[bone]) inside = MathF.Max(inside, weight.Weights[i]);
                    else outside = MathF.Max(outside, weight.Weights[i]);
                }
                return outside - inside;
            }
            if (shape.Corners.Exists(corner => Side(corner.Position) < 0)) shape.Score(firstMark + cut, Side);
        }
        return shape;
    }
}

/// <summary>
/// A limb or trunk as a row of ovals along an axis: how far each reaches outward, inward, forward and back. Gives the distance to
/// its surface.
/// </summary>
sealed class Tube
{
    const int Steps = 48;

    readonly Vector3 start, along, side, front;
    readonly float length;
    readonly Vector4[] ovals = new Vector4[Steps + 1];

    /// <summary>Rows: share of the way from <paramref name="a"/> to <paramref name="b"/>, then the four reaches in metres.</summary>
    public Tube(Vector3 a, Vector3 b, Vector3 ahead, params (float At, float Out, float In, float Front, float Back)[] rows)
    {
        start = a;
        length = Vector3.Distance(a, b);
        along = (b - a) / length;
        front = ahead.OnPlane(along).Normalised;
        side = Vector3.Cross(along, front);
        if (side.X < 0) side = -side;
        for (var i = 0; i <= Steps; i++)
        {
            var t = (float)i / Steps;
            var row = Math.Clamp(Array.FindLastIndex(rows, one => one.At <= t), 0, rows.Length - 2);
            Vector4 Row(int at)
            {
                var one = rows[Math.Clamp(at, 0, rows.Length - 1)];
                return new(one.Out, one.In, one.Front, one.Back);
            }
            // smooth through all rows, and never beyond them
            var p0 = Row(row - 1);
            var p1 = Row(row);
            var p2 = Row(row + 1);
            var p3 = Row(row + 2);
            var s = Math.Clamp((t - rows[row].At) / (rows[row + 1].At - rows[row].At), 0, 1);
            var value = 0.5f * (2 * p1 + (p2 - p0) * s + (2 * p0 - 5 * p1 + 4 * p2 - p3) * s * s + (3 * p1 - p0 - 3 * p2 + p3) * s * s * s);
            ovals[i] = Vector4.Clamp(value, Vector4.Min(p1, p2) * 0.97f, Vector4.Max(p1, p2) * 1.03f);
        }
    }

    /// <summary>Place along the axis in metres, and angle around it: 0 ahead, a quarter turn to the outside.</summary>
    public (float Along, float Angle, float Off) Around(Vector3 p)
    {
        var to = p - start;
        var (x, z) = (Vector3.Dot(to, side), Vector3.Dot(to, front));
        return (Vector3.Dot(to, along), MathF.Atan2(x, z), MathF.Sqrt(x * x + z * z));
    }

    public float Distance(Vector3 p, float thicker = 0)
    {
        var to = p - start;
        var (y, x, z) = (Vector3.Dot(to, along), Vector3.Dot(to, side), Vector3.Dot(to, front));
        var at = Math.Clamp(y / length, 0, 1) * Steps;
        var low = Math.Min((int)at, Steps - 1);
        var oval = Vector4.Lerp(ovals[low], ovals[low + 1], at - low) + new Vector4(thicker);
        var rx = x > 0 ? oval.X : oval.Y;
        var rz = z > 0 ? oval.Z : oval.W;
        var kx = x / rx;
        var kz = z / rz;
        var size = MathF.Sqrt(kx * kx + kz * kz);
        var flat = size < 1e-4f ? -MathF.Min(rx, rz) : size * (size - 1) / MathF.Sqrt(kx / rx * (kx / rx) + kz / rz * (kz / rz));
        var over = MathF.Max(-y, y - length) - thicker;
        return over <= 0 ? MathF.Max(flat, over) : flat <= 0 ? over : MathF.Sqrt(flat * flat + over * over);
    }
}
