namespace Lorvex.Art;

/// <summary>What shows of the people themselves: head and hands.</summary>
static class Flesh
{
    // ---- hands ----

    static readonly Vector3 wrist = Figure.At("RightHand"), elbow = Figure.At("RightForeArm"), knuckle = Figure.At("RightHandMiddle1");

    /// <summary>From the wrist to the knuckles, towards the thumb, out of the back of the hand.</summary>
    static readonly Vector3 along = (knuckle - wrist).Normalised, toThumb = Vector3.UnitZ.OnPlane(along).Normalised,
        back = Vector3.Cross(along, toThumb) * MathF.Sign(Vector3.Cross(along, toThumb).X);

    static readonly (Vector3 A, Vector3 B, float RadiusA, float RadiusB)[] bones = [.. Bones()];

    static IEnumerable<(Vector3, Vector3, float, float)> Bones()
    {
        var names = new[] { "Thumb", "Index", "Middle", "Ring", "Pinky" };
        var thick = new[] { 0.0115f, 0.0095f, 0.0098f, 0.0092f, 0.0080f };
        for (var finger = 0; finger < 5; finger++)
            for (var joint = 1; joint < 4; joint++)
            {
                var (a, b) = (Figure.At($"RightHand{names[finger]}{joint}"), Figure.At($"RightHand{names[finger]}{joint + 1}"));
                var (from, to) = (thick[finger] * (1.06f - joint * 0.04f), thick[finger] * (1.02f - joint * 0.06f));
                if (finger == 0 && joint == 1) from *= 1.35f;
                // the tip is round: stop a radius before its end
                if (joint == 3) b -= (b - a).Normalised * to;
                yield return (a, b, from, to);
            }
    }

    /// <summary>Around each finger, the thumb first.</summary>
    static readonly (Vector3 Middle, float Radius)[] balls = [.. bones.Chunk(3).Select(static finger =>
    {
        var middle = (finger[0].A + finger[^1].B) / 2;
        return (middle, finger.Max(bone => MathF.Max(Vector3.Distance(bone.A, middle) + bone.RadiusA,
            Vector3.Distance(bone.B, middle) + bone.RadiusB)));
    })];

    /// <summary>The right hand with a hand's breadth of forearm; <paramref name="glove"/> is how much thicker it is in a glove.</summary>
    public static float Hand(Vector3 p, float glove)
    {
        var to = p - wrist;
        var (x, y, z) = (Vector3.Dot(to, along), Vector3.Dot(to, toThumb), Vector3.Dot(to, back));

        var spread = Paints.Smooth(-0.01f, 0.08f, x);
        var palm = Fields.Box(new(x, y + 0.006f, z), new(0.047f, 0, 0),
            new(0.052f, float.Lerp(0.028f, 0.042f, spread), 0.0145f - 0.002f * spread), 0.0125f);
        // the balls of thumb and little finger
        palm = Fields.Blend(palm, Fields.Egg(new(x, y, z), new(0.036f, 0.022f, -0.010f), new(0.034f, 0.017f, 0.014f)), 0.015f);
        palm = Fields.Blend(palm, Fields.Egg(new(x, y, z), new(0.042f, -0.030f, -0.007f), new(0.036f, 0.015f, 0.012f)), 0.015f);
        var arm = Fields.Limb(new(x, y, z * 1.28f), new(-0.11f, 0, 0), new(0.005f, 0, 0), 0.035f, 0.0285f);
        var all = Fields.Blend(palm, arm, 0.028f);
        if (all > 0.14f) return all;

        var fingers = float.MaxValue;
        var thumb = float.MaxValue;
        for (var finger = 0; finger < balls.Length; finger++)
        {
            // too far away to blend with the palm
            if (Vector3.Distance(p, balls[finger].Middle) - balls[finger].Radius > all + 0.02f) continue;
            foreach (var (a, b, radiusA, radiusB) in bones.AsSpan(finger * 3, 3))
            {
                var bone = Fields.Limb(p, a, b, radiusA, radiusB);
                if (finger == 0) thumb = thumb > 1 ? bone : Fields.Blend(thumb, bone, 0.004f);
                else fingers = MathF.Min(fingers, bone);
            }
        }
        // knuckles stand out a little
        all = Fields.Blend(Fields.Blend(all, thumb, 0.016f), fingers, 0.007f);
        return all - glove - 0.0012f * Paints.Smooth(0.01f, 0.016f, z) * (0.5f + 0.5f * MathF.Cos(y / 0.0225f * MathF.Tau))
            * Paints.Smooth(0.02f, 0.008f, MathF.Abs(x - 0.09f));
    }

    /// <summary>Lines of edges around the knuckles and finger joints, so that fingers bend there.</summary>
    public static Shape ScoreFingers(this Shape hand)
    {
        var lines = new (int Joint, float Past)[] { (0, 0.010f), (1, -0.0045f), (1, 0.0045f), (2, 0) };
        for (var i = 0; i < lines.Length; i++)
        {
            var (joint, past) = lines[i];
            hand.Score(FirstMark + i, p =>
            {
                // how far along its finger the place lies, seen from the joint
                var nearest = 0.03f;
                var along = -1f;
                for (var bone = 0; bone < bones.Length; bone++)
                {
                    var (a, b, _, _) = bones[bone];
                    var t = Math.Clamp(Vector3.Dot(p - a, b - a) / (b - a).LengthSquared(), 0, 1);
                    var distance = Vector3.Distance(p, Vector3.Lerp(a, b, t));
                    if (distance > nearest) continue;
                    var length = (b - a).Length();
                    var on = bone % 3;
                    nearest = distance;
                    along = on < joint ? (t - 1) * length : on > joint ? t * length + 0.02f : t * length;
                }
                return along - past;
            });
        }
        return hand;
    }

    /// <summary>Behind those of the limbs.</summary>
    const int FirstMark = 20;

    static readonly Tube forearm = new(elbow, wrist, Vector3.UnitZ, (0.00f, 0.040f, 0.041f, 0.044f, 0.045f),
        (0.25f, 0.042f, 0.042f, 0.048f, 0.044f), (0.6f, 0.033f, 0.034f, 0.040f, 0.036f), (1.00f, 0.024f, 0.024f, 0.030f, 0.030f));

    /// <summary>Bare below a rolled sleeve, the right one, with a woven band around the wrist: there the hand begins.</summary>
    public static float Forearm(Vector3 p) =>
        MathF.Min(forearm.Distance(p), Fields.Common(MathF.Min(Hand(p, 0.0035f), forearm.Distance(p) - 0.0035f), BesideBand(p), 0.002f));

    /// <summary>Metres from the edge of that band; less than 0: on it.</summary>
    public static float BesideBand(Vector3 p) =>
        MathF.Abs(Vector3.Dot(new Vector3(MathF.Abs(p.X), p.Y, p.Z) - wrist, (wrist - elbow).Normalised) + 0.006f) - 0.011f;

    /// <summary>How far a place lies towards the finger tips, from the wrist of its side.</summary>
    public static float AlongHand(Vector3 p) => Vector3.Dot(new Vector3(MathF.Abs(p.X), p.Y, p.Z) - wrist, along);

    /// <summary>Its cuff lies over the wrist, or under a sleeve.</summary>
    public static float Glove(Vector3 p)
    {
        var along = AlongHand(p);
        return Fields.Common(Hand(p, 0.0014f + 0.0040f * Paints.Smooth(0.004f, -0.008f, along)), -0.032f - along, 0.003f);
    }

    /// <summary>A guard over the knuckles of a glove.</summary>
    public static float Knuckles(Vector3 p)
    {
        var along = (knuckle - wrist).Normalised;
        var back = Vector3.Cross((knuckle - wrist).Normalised, Vector3.UnitZ);
        if (back.X < 0) back = -back;
        var to = p - knuckle - back * 0.014f;
        var outline = Fields.Box(new(Vector3.Dot(to, along), Vector3.Dot(to, Vector3.UnitZ.OnPlane(along).Normalised),
            Vector3.Dot(to, back)), new(0, 0.002f, 0), new(0.015f, 0.043f, 0.014f), 0.008f);
        return Fields.Common(Hand(p, 0.0060f), outline, 0.003f);
    }

    // ---- head ----

    /// <summary>Seen from the middle of the head: 11.5 cm below the crown, 1 cm before the neck's top.</summary>
    public static readonly Vector3 Centre = new(0, 1.695f, 0.020f);

    public const float EyeHeight = 0.005f;
    public const float EyeSide = 0.032f;
    public const float EyeAhead = 0.076f;

    /// <summary>What one sees of it.</summary>
    public static Shape Eyeball()
    {
        const float radius = 0.0122f;
        var profile = Enumerable.Range(0, 6).Select(i => i * MathF.PI / 8)
            .Select(angle => (MathF.Sin(angle) * radius, MathF.Cos(angle) * radius)).Reverse();
        return Solids.Lathe(8, [.. profile]).Move(Centre + new Vector3(EyeSide, EyeHeight, EyeAhead));
    }

    /// <summary>A man's head with a neck that reaches into the collar. Hair is cut to the skin.</summary>
    public static float Head(Vector3 p)
    {
        var (x, y, z) = (MathF.Abs(p.X), p.Y - Centre.Y, p.Z - Centre.Z);
        var q = new Vector3(x, y, z);

        var skull = Fields.Egg(q, new(0, 0.030f, -0.010f), new(0.0765f, 0.085f, 0.094f));
        var forehead = Fields.Egg(q, new(0, 0.030f, 0.022f), new(0.064f, 0.066f, 0.066f));
        var all = Fields.Blend(skull, forehead, 0.02f);
        // face narrows to the chin
        var face = Fields.Egg(q, new(0, -0.025f, 0.038f), new(0.058f, 0.074f, 0.052f));
        all = Fields.Blend(all, face, 0.025f);
        var jaw = Fields.Limb(q, new(0.0445f, -0.056f, 0.004f), new(0.014f, -0.101f, 0.068f), 0.0145f, 0.0140f);
        all = Fields.Blend(all, jaw, 0.034f);
        all = Fields.Blend(all, Fields.Egg(q, new(0, -0.098f, 0.073f), new(0.021f, 0.014f, 0.0145f)), 0.014f);
        // neck, its muscles, the nape
        var neck = Fields.Limb(q, new(0, -0.235f, -0.034f), new(0, -0.055f, -0.016f), 0.060f, 0.0515f);
        all = Fields.Blend(all, neck, 0.022f);
        all = Fields.Blend(all, Fields.Limb(q, new(0.012f, -0.20f, 0.018f), new(0.047f, -0.07f, -0.020f), 0.012f, 0.011f), 0.02f);
        if (all > 0.05f) return all;

        // cheekbones and brow, eye sockets between them
        all = Fields.Blend(all, Fields.Limb(q, new(0.034f, -0.024f, 0.070f), new(0.060f, -0.010f, 0.036f), 0.013f, 0.010f), 0.018f);
        all = Fields.Blend(all, Fields.Limb(q, new(0.008f, 0.024f, 0.0855f), new(0.046f, 0.024f, 0.064f), 0.0085f, 0.008f), 0.012f);
        all = Fields.Cut(all, Fields.Egg(q, new(EyeSide, 0.004f, 0.0945f), new(0.019f, 0.0125f, 0.0135f)), 0.014f);
        // nose
        var bridge = Fields.Limb(q, new(0, 0.016f, 0.0835f), new(0, -0.030f, 0.1045f), 0.0055f, 0.0085f);
        var wings = Fields.Egg(q, new(0.0105f, -0.033f, 0.0935f), new(0.0075f, 0.0075f, 0.0095f));
        all = Fields.Blend(all, Fields.Blend(bridge, wings, 0.008f), 0.013f);
        all = Fields.Cut(all, Fields.Egg(q, new(0.0062f, -0.0405f, 0.0975f), new(0.0032f, 0.0035f, 0.005f)), 0.003f);
        // mouth: two lips and the line between them
        all = Fields.Blend(all, Fields.Egg(q, new(0, -0.0605f, 0.0745f), new(0.029f, 0.0175f, 0.0175f)), 0.016f);
        all = Fields.Blend(all, Fields.Egg(q, new(0.006f, -0.0578f, 0.0872f), new(0.0190f, 0.0038f, 0.0050f)), 0.006f);
        all = Fields.Blend(all, Fields.Egg(q, new(0, -0.0675f, 0.0866f), new(0.0180f, 0.0050f, 0.0054f)), 0.005f);
        all = Fields.Cut(all, Fields.Limb(q, new(0, -0.0622f, 0.0950f), new(0.0225f, -0.0634f, 0.0850f), 0.0015f, 0.0010f), 0.003f);
        // eyelids over the balls
        var lids = Fields.Ball(q, new(EyeSide, EyeHeight, EyeAhead), 0.0137f);
        var slit = Fields.Egg(q, new(EyeSide, EyeHeight - 0.0018f, EyeAhead + 0.013f), new(0.0125f, 0.0031f, 0.012f));
        all = Fields.Cut(Fields.Blend(all, lids, 0.005f), slit, 0.0015f);
        // ears
        var ear = new Vector3(q.X - 0.0755f + (q.Z + 0.012f) * 0.42f, q.Y + 0.003f, q.Z + 0.012f + 0.18f * (q.Y + 0.003f));
        var shell = Fields.Egg(ear, new(0, 0.002f, 0),
            new(0.0060f, ear.Y > 0.002f ? 0.028f : 0.025f, 0.0150f * (ear.Y > 0.002f ? 1.15f : 0.95f)));
        // a bowl with a rim around it, and the flap before the hole
        shell = Fields.Cut(shell, Fields.Egg(ear, new(0.0070f, 0.002f, 0.0015f), new(0.0050f, 0.0205f, 0.0100f)), 0.004f);
        shell = Fields.Blend(shell, Fields.Egg(ear, new(0.0015f, -0.004f, 0.0105f), new(0.0040f, 0.0065f, 0.0035f)), 0.004f);
        return Fields.Blend(all, shell, 0.007f);
    }
}
