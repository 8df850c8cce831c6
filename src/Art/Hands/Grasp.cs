namespace Lorvex.Art;

/// <summary>A gloved hand on a thing: the wrist as the thing sees it, and how its fifteen finger joints bend, thumb first.</summary>
sealed record HandPose(Vector3 Wrist, Quaternion Turn, Quaternion[] Joints)
{
    public static HandPose Between(HandPose a, HandPose b, float t) =>
        new(Vector3.Lerp(a.Wrist, b.Wrist, t), Rotations.Slerp(a.Turn, b.Turn, t),
        [.. a.Joints.Zip(b.Joints, (from, to) => Rotations.Slerp(from, to, t))]);

    /// <summary>The same hand when what it holds has moved.</summary>
    public HandPose On(Vector3 place, Quaternion turn) => this with { Wrist = place + turn * Wrist, Turn = turn * Turn };

    /// <summary>Of the other hand, on the other side.</summary>
    public HandPose Mirrored => new(Wrist with { X = -Wrist.X }, Mirror(Turn), [.. Joints.Select(Mirror)]);

    static Quaternion Mirror(Quaternion q) => new(q.X, -q.Y, -q.Z, q.W);
}

/// <summary>How a hand comes to a thing, as the thing sees it.</summary>
/// <param name="At">Where the middle of the palm goes.</param>
/// <param name="Fingers">Where they point before they bend.</param>
/// <param name="Palm">Where it faces.</param>
/// <param name="Thumb">Degrees that the thumb swings across the palm.</param>
/// <param name="Trigger">What the index finger reaches for instead.</param>
/// <param name="Most">Degrees that the knuckles bend at most: 0 for a flat hand.</param>
readonly record struct Reach(Vector3 At, Vector3 Fingers, Vector3 Palm, float Thumb = 35, Vector3? Trigger = null,
    float Most = 88, bool Touches = true)
{
    public Reach Mirrored => this with { At = Mirror(At), Fingers = Mirror(Fingers), Palm = Mirror(Palm),
        Trigger = Trigger is { } trigger ? Mirror(trigger) : null };
    static Vector3 Mirror(Vector3 v) => v with { X = -v.X };
}

/// <summary>
/// Lays hands on things: the palm comes up until it touches, then each finger bends, knuckle by knuckle, until it does. All is
/// worked out for right hands; left ones hold the mirrored thing.
/// </summary>
sealed class Grasp(IEnumerable<(Vector3 A, Vector3 B, Vector3 C)> triangles)
{
    /// <summary>Degrees by which joints bend at a time.</summary>
    const float Step = 3;

    /// <summary>From the bone to the glove's surface, by finger; gloves give a little.</summary>
    static readonly float[] thick = [0.0118f, 0.0102f, 0.0105f, 0.0099f, 0.0088f];

    /// <summary>The palm lies so far from the joints' plane.</summary>
    const float PalmDepth = 0.0165f;

    const float Give = 0.002f;

    /// <summary>Shares of what a knuckle may bend that the other two joints may.</summary>
    static readonly float[] most = [1, 1.15f, 0.75f];

    static readonly Vector3 wrist = Skeleton.At("RightHand");
    static readonly Vector3[][] joints = [.. new[] { "Thumb", "Index", "Middle", "Ring", "Pinky" }.Select(finger => Enumerable.Range(1, 4)
        .Select(joint => Skeleton.At($"RightHand{finger}{joint}") - wrist).ToArray())];

    readonly (Vector3 A, Vector3 B, Vector3 C)[] right = [.. triangles];
    readonly (Vector3 A, Vector3 B, Vector3 C)[] left =
        [.. triangles.Select(t => (t.A with { X = -t.A.X }, t.C with { X = -t.C.X }, t.B with { X = -t.B.X }))];

    public HandPose Left(Reach reach) => Hold(left, reach.Mirrored).Mirrored;
    public HandPose Right(Reach reach) => Hold(right, reach);

    static HandPose Hold((Vector3 A, Vector3 B, Vector3 C)[] thing, Reach reach)
    {
        // hanging, fingers point down and the palm of the right hand faces left
        var fingers = reach.Fingers.Normalised;
        var palm = reach.Palm.OnPlane(reach.Fingers).Normalised;
        var turn = Rotations.Look(Vector3.Cross(palm, fingers), -fingers);
        var hand = reach.At - turn * new Vector3(-PalmDepth, -0.073f, 0);
        var near = Near(thing, reach.At, 0.16f);
        if (reach.Touches) hand += palm * Gap(near, hand, turn, palm);
        var faces = Array.ConvertAll(near, static triangle => new Face(triangle));

        var bends = new Quaternion[15];
        Array.Fill(bends, Quaternion.Identity);
        for (var finger = 4; finger >= 0; finger--)
        {
            if (finger == 1 && reach.Trigger is { } trigger) Pull(faces, hand, turn, bends, trigger);
            else Close(faces, hand, turn, bends, finger, reach);
        }
        return new HandPose(hand, turn, bends);
    }

    static (Vector3 A, Vector3 B, Vector3 C)[] Near((Vector3 A, Vector3 B, Vector3 C)[] thing, Vector3 at, float within) =>
        [.. thing.Where(t => Distance(at, t) < within)];

    /// <summary>How far the palm can go on before it touches.</summary>
    static float Gap((Vector3 A, Vector3 B, Vector3 C)[] near, Vector3 hand, Quaternion turn, Vector3 palm)
    {
        const float away = 0.1f;
        var rays = new Rays(near);
        var gap = float.MaxValue;
        for (var along = 0.042f; along < 0.09f; along += 0.008f)
            for (var across = -0.032f; across < 0.026f; across += 0.008f)
                gap = MathF.Min(gap, rays.Hit(hand + turn * new Vector3(-PalmDepth, -along, across) - palm * away, palm) - away);
        return gap > away ? 0 : gap + Give;
    }

    // ---- fingers ----

    static Quaternion Bend(int finger, int joint, float degrees, float aside = 0)
    {
        if (finger > 0) return Rotations.Euler(aside, 0, 0) * Rotations.Euler(0, 0, -degrees);
        // thumbs bend across the palm
        var way = (joints[0][joint + 1] - joints[0][joint]).Normalised;
        var across = new Vector3(-0.75f, 0.1f, -0.65f).OnPlane(way);
        return Rotations.Around(Vector3.Cross(way, across), degrees) * Rotations.Around(-Vector3.UnitY, aside);
    }

    /// <summary>The finger's four joints where the hand is.</summary>
    static void Place(Vector3 hand, Quaternion turn, Quaternion[] bends, int finger, Span<Vector3> places)
    {
        places[0] = hand + turn * joints[finger][0];
        for (var i = 0; i < 3; i++)
        {
            turn *= bends[finger * 3 + i];
            places[i + 1] = places[i] + turn * (joints[finger][i + 1] - joints[finger][i]);
        }
    }

    /// <summary>A triangle, and the ball around it.</summary>
    readonly struct Face
    {
        public readonly (Vector3 A, Vector3 B, Vector3 C) Triangle;
        public readonly Vector3 Middle;
        public readonly float Radius;

        public Face((Vector3 A, Vector3 B, Vector3 C) triangle)
        {
            Triangle = triangle;
            Middle = (triangle.A + triangle.B + triangle.C) / 3;
            // a little more than needed, because numbers are rounded
            Radius = 0.00001f + MathF.Max(Vector3.Distance(triangle.A, Middle),
                MathF.Max(Vector3.Distance(triangle.B, Middle), Vector3.Distance(triangle.C, Middle)));
        }
    }

    /// <summary>How deep the glove and the thing overlap from this joint on, as a number below 0; above 0: they don't.</summary>
    static float Room(Face[] near, ReadOnlySpan<Vector3> places, int from, int finger)
    {
        var room = float.Epsilon;
        for (var i = from; i < 3; i++)
            foreach (var t in (ReadOnlySpan<float>)[0.2f, 0.55f, 0.9f])
            {
                // tips are round and thinner
                var at = Vector3.Lerp(places[i], places[i + 1], i == 2 ? t * 0.75f : t);
                var radius = thick[finger] * (1 - 0.07f * i) - Give;
                foreach (ref readonly var face in near.AsSpan())
                {
                    var touches = room + radius + face.Radius;
                    if (Vector3.DistanceSquared(at, face.Middle) < touches * touches)
                        room = MathF.Min(room, Distance(at, face.Triangle) - radius);
                }
            }
        return room;
    }

    static void Close(Face[] near, Vector3 hand, Quaternion turn, Quaternion[] bends, int finger, Reach reach)
    {
        Span<Vector3> places = stackalloc Vector3[4];
        Span<float> angles = [finger == 0 ? -20 : -12, 8, 4];
        var swing = finger == 0 ? reach.Thumb : 0;
        for (var joint = 0; joint < 3; joint++)
        {
            var highest = finger == 0 ? (joint == 0 ? 40 : 55) : reach.Most * most[joint];
            while (angles[joint] + Step <= highest)
            {
                angles[joint] += Step;
                for (var i = 0; i < 3; i++) bends[finger * 3 + i] = Bend(finger, i, angles[i], i == 0 ? swing : 0);
                Place(hand, turn, bends, finger, places);
                if (!reach.Touches || Room(near, places, joint, finger) > 0) continue;
                angles[joint] -= Step;
                break;
            }
        }
        for (var i = 0; i < 3; i++) bends[finger * 3 + i] = Bend(finger, i, angles[i], i == 0 ? swing : 0);
    }

    /// <summary>The index finger's tip goes to the trigger, through nothing.</summary>
    static void Pull(Face[] near, Vector3 hand, Quaternion turn, Quaternion[] bends, Vector3 trigger)
    {
        Span<Vector3> places = stackalloc Vector3[4];
        var best = float.MaxValue;
        var found = (0f, 0f, 0f);
        for (var aside = -24f; aside <= 16; aside += 4)
            for (var knuckle = -10f; knuckle <= 70; knuckle += 5)
                for (var middle = 0f; middle <= 95; middle += 5)
                {
                    Set(aside, knuckle, middle);
                    Place(hand, turn, bends, 1, places);
                    var off = Vector3.Distance(Vector3.Lerp(places[2], places[3], 0.7f), trigger + new Vector3(0.001f, 0, thick[1]));
                    if (off > best) continue;
                    off += 2 * MathF.Max(0, -Room(near, places, 0, 1));
                    if (off < best)
                    {
                        best = off;
                        found = (aside, knuckle, middle);
                    }
                }
        Set(found.Item1, found.Item2, found.Item3);

        void Set(float aside, float knuckle, float middle)
        {
            bends[3] = Bend(1, 0, knuckle, aside);
            bends[4] = Bend(1, 1, middle);
            bends[5] = Bend(1, 2, middle * 0.55f);
        }
    }

    // ---- distance ----

    static float Distance(Vector3 p, (Vector3 A, Vector3 B, Vector3 C) t)
    {
        var ab = t.B - t.A;
        var ac = t.C - t.A;
        var ap = p - t.A;
        var d1 = Vector3.Dot(ab, ap);
        var d2 = Vector3.Dot(ac, ap);
        if (d1 <= 0 && d2 <= 0) return ap.Length();
        var bp = p - t.B;
        var d3 = Vector3.Dot(ab, bp);
        var d4 = Vector3.Dot(ac, bp);
        if (d3 >= 0 && d4 <= d3) return bp.Length();
        var cp = p - t.C;
        var d5 = Vector3.Dot(ab, cp);
        var d6 = Vector3.Dot(ac, cp);
        if (d6 >= 0 && d5 <= d6) return cp.Length();
        var va = d3 * d6 - d5 * d4;
        var vb = d5 * d2 - d1 * d6;
        var vc = d1 * d4 - d3 * d2;
        // beside an edge, or over the face
        if (vc <= 0 && d1 >= 0 && d3 <= 0) return (ap - ab * (d1 / (d1 - d3))).Length();
        if (vb <= 0 && d2 >= 0 && d6 <= 0) return (ap - ac * (d2 / (d2 - d6))).Length();
        if (va <= 0 && d4 - d3 >= 0 && d5 - d6 >= 0) return (bp - (t.C - t.B) * ((d4 - d3) / (d4 - d3 + d5 - d6))).Length();
        var whole = 1 / (va + vb + vc);
        return (ap - ab * (vb * whole) - ac * (vc * whole)).Length();
    }
}
