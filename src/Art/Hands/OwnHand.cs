using static Lorvex.Art.Paints;

namespace Lorvex.Art;

/// <summary>
/// A gloved right hand as its owner sees it, from a foot away: what others see of him is rougher. Places on it are told along
/// the hand (from the wrist to the knuckles), toward the thumb, and out of its back.
/// </summary>
static class OwnHand
{
    static readonly Vector3 wrist = Figure.At("RightHand");
    static readonly Vector3 along = (Figure.At("RightHandMiddle1") - wrist).Normalised, toThumb = Vector3.UnitZ.OnPlane(along).Normalised;
    static readonly Vector3 back = Vector3.Cross(along, toThumb) * MathF.Sign(Vector3.Cross(along, toThumb).X);

    static readonly Vector3[][] fingers = [.. new[] { "Thumb", "Index", "Middle", "Ring", "Pinky" }.Select(finger => Enumerable.Range(1, 4)
        .Select(joint => Figure.At($"RightHand{finger}{joint}")).ToArray())];

    static Vector3 Seen(Vector3 way) => new(Vector3.Dot(way, along), Vector3.Dot(way, toThumb), Vector3.Dot(way, back));

    /// <summary>
    /// The nearest finger (0 is the thumb), metres along it from its first joint, and metres to the joint that is nearest.
    /// </summary>
    static (int Finger, float Along, float Joint, float Off) Nearest(Vector3 p)
    {
        var best = (Finger: 0, Along: 0f, Joint: 1f, Off: float.MaxValue);
        for (var finger = 0; finger < 5; finger++)
        {
            var before = 0f;
            for (var i = 0; i < 3; i++)
            {
                var (a, b) = (fingers[finger][i], fingers[finger][i + 1]);
                var length = Vector3.Distance(a, b);
                var t = Vector3.Dot(p - a, b - a) / length;
                var on = Math.Clamp(t, i == 0 ? -0.02f : 0, length);
                var off = Vector3.Distance(p, a + (b - a) / length * on);
                if (off < best.Off) best = (finger, before + on, i < 2 && t > length / 2 ? t - length : t, off);
                before += length;
            }
        }
        return best;
    }

    // ---- form ----

    // Where the cuff begins and ends, in metres from the wrist, and the strap that closes it.
    const float CuffEnd = -0.052f;
    const float CuffStart = -0.004f;
    const float Strap = -0.024f;

    public static readonly Bounds Within = Of(0.05f);

    static Bounds Of(float room)
    {
        var bounds = Bounds.None;
        bounds.Add(wrist - along * 0.075f);
        foreach (var joint in fingers.SelectMany(finger => finger)) bounds.Add(joint);
        return bounds.Grown(room);
    }

    public static float Form(Vector3 p)
    {
        var hand = Flesh.Hand(p, 0.0016f);
        if (hand > 0.02f) return hand;
        var q = Seen(p - wrist);
        var above = Smooth(-0.3f, 0.5f, q.Z / 0.016f);

        // a hard guard over each knuckle, on one padded piece
        var pad = Smooth(0.013f, 0.009f, MathF.Abs(q.X - 0.092f + 0.06f * q.Y * q.Y / 0.04f))
            * Smooth(0.043f, 0.039f, MathF.Abs(q.Y + 0.006f)) * above;
        var caps = MathF.Pow(MathF.Abs(MathF.Cos((q.Y + 0.0055f) / 0.0215f * MathF.PI)), 0.5f);
        hand -= pad * (0.0012f + 0.0022f * caps);

        // cloth wrinkles over the joints, above and below
        var (_, _, joint, _) = Nearest(p);
        if (q.X > 0.10f) hand += 0.0005f * Cloth.Bell(joint, 0.006f) * MathF.Cos(joint / 0.0032f * MathF.PI);
        // the palm folds across, the back in the hollow before the knuckles
        hand += (1 - above) * 0.0011f * Cloth.Bell(q.X - 0.068f + q.Y * 0.35f, 0.0045f)
            + above * 0.0006f * MathF.Cos((q.X + 0.3f * q.Y) / 0.009f * MathF.PI) * Cloth.Bell(q.X - 0.035f, 0.022f);

        // the cuff, its strap and the tab on top
        var cuff = Smooth(CuffStart + 0.002f, CuffStart - 0.003f, q.X);
        hand -= cuff * 0.0018f;
        hand -= Smooth(0.0125f, 0.0108f, MathF.Abs(q.X - Strap)) * 0.0017f;
        hand -= Smooth(0.0105f, 0.0092f, MathF.Abs(q.X - Strap)) * Smooth(0.017f, 0.015f, MathF.Abs(q.Y - 0.004f)) * above * 0.0016f;
        hand += cuff * 0.0009f * MathF.Cos(MathF.Atan2(q.Y, q.Z) * 11 + q.X * 90)
            * Smooth(Strap + 0.012f, Strap + 0.019f, MathF.Abs(q.X - Strap) + Strap);
        return Fields.Common(hand, CuffEnd - q.X, 0.002f);
    }

    // ---- surface ----

    /// <summary>What a place is made of.</summary>
    enum Stuff { Cloth, Leather, Patch, Guard, Strap }

    /// <summary>
    /// How far a place is from the nearest seam: along the fingers, around the guard, the
    /// thumb, the palm and its patches, and the cuff.
    /// </summary>
    static float Seam(Spot spot, out Vector3 q, out Stuff stuff)
    {
        q = Seen(spot.At - wrist);
        var normal = Seen(spot.Normal);
        var (finger, alongFinger, _, _) = Nearest(spot.At);
        // thumbs are turned
        var above = finger == 0 ? normal.Z * 0.6f + normal.X * 0.1f - normal.Y * 0.2f : normal.Z;
        var seam = MathF.Abs(above + 0.28f) * 0.011f;
        var made = above < -0.28f ? Stuff.Leather : Stuff.Cloth;
        void Edge(float off, Stuff inside)
        {
            seam = MathF.Min(seam, MathF.Abs(off));
            if (off < 0) made = inside;
        }

        // the thumb has a piece of its own, and a patch where it wraps around things
        if (finger == 0) Edge(0.006f - alongFinger + 0.25f * q.Z, made == Stuff.Leather ? Stuff.Patch : made);
        if (finger == 0 && made != Stuff.Patch && alongFinger > 0.052f) Edge(0.052f - alongFinger, Stuff.Leather);
        var saddle = new Vector2(q.X - 0.052f, q.Y - 0.030f);
        if (finger != 0 || alongFinger < 0.03f) Edge(new Vector2(saddle.X, saddle.Y * 1.35f).Length() - 0.021f, Stuff.Patch);
        if (made == Stuff.Leather && q.X < 0.10f)
            Edge(MathF.Max(MathF.Abs(q.X - 0.078f) - 0.014f, MathF.Abs(q.Y + 0.004f) - 0.036f), Stuff.Patch);
        // the guard on the knuckles, finger tips, the cuff
        if (made == Stuff.Cloth && q.X < 0.115f) Edge(MathF.Abs(q.X - 0.092f) - 0.0135f, Stuff.Guard);
        if (finger > 0 && q.X > 0.12f) Edge((finger == 4 ? 0.055f : 0.070f) - alongFinger, Stuff.Leather);
        if (q.X < 0.03f) Edge(q.X - CuffStart, Stuff.Cloth);
        if (q.X < CuffStart) Edge(MathF.Abs(q.X - Strap) - 0.0118f, Stuff.Strap);
        stuff = made;
        return seam;
    }

    public static float Height(Spot spot)
    {
        var seam = Seam(spot, out _, out var stuff);
        var height = 0.5f - 0.34f * Smooth(0.0011f, 0.0002f, seam);
        // a row of stitches beside it
        height += 0.16f * Smooth(0.0006f, 0.0002f, MathF.Abs(seam - 0.0020f))
            * Smooth(-0.2f, 0.5f, MathF.Sin((spot.Flat.X + spot.Flat.Y) / 0.0021f * MathF.Tau));
        return height + stuff switch
        {
            // fine creases; where it grips, suede on top
            Stuff.Leather => 0.1f * Noise.Rough(spot.At * 420, 3) + Crease(spot.At) * 0.07f,
            Stuff.Patch => 0.12f + 0.09f * Noise.Rough(spot.At * 900, 3) + Crease(spot.At) * 0.05f,
            Stuff.Guard => 0.03f * Noise.Rough(spot.At * 300, 2),
            _ => Weave(spot.Flat, 0.0011f) * 0.14f,
        };
    }

    /// <summary>Folds that leather keeps from closing around things: across the hand, none of them straight.</summary>
    static float Crease(Vector3 at)
    {
        var q = Seen(at - wrist);
        return -Smooth(0.3f, 0, MathF.Abs(Noise.Rough(new Vector3(q.X * 170, q.Y * 50, q.Z * 50), 3)));
    }

    /// <summary>Threads that go over and under, -1..1.</summary>
    public static float Weave(Vector2 at, float thread)
    {
        var (x, y) = (at.X / thread * MathF.PI, at.Y / thread * MathF.PI);
        return MathF.Abs(MathF.Sin(x)) * (MathF.Sin(x / 2) * MathF.Sin(y / 2) > 0 ? 1 : 0.35f) + 0.5f * MathF.Abs(MathF.Sin(y)) - 0.7f;
    }

    /// <summary>Cloth on the back, leather in the palm, hard plastic on the knuckles.</summary>
    public static Vector3 Color(Spot spot, Vector3 cloth, Vector3 leather, Vector3 guard)
    {
        var seam = Seam(spot, out var q, out var stuff);
        var worn = Noise.Rough(spot.At * 55, 3);
        var color = stuff switch
        {
            Stuff.Leather => Mix(leather, leather * 1.45f + new Vector3(0.02f), Smooth(0.0f, 0.5f, worn + spot.Edge * 0.4f)),
            Stuff.Patch => Mix(leather * 0.72f, leather * 1.15f, Smooth(-0.3f, 0.4f, worn + Noise.Rough(spot.At * 300, 2) * 0.3f)),
            Stuff.Guard => Mix(guard, guard * 1.7f, Smooth(0.2f, 0.8f, spot.Edge + worn * 0.5f)),
            Stuff.Strap => guard * 1.1f,
            _ => cloth * (1 + 0.10f * Weave(spot.Flat, 0.0011f)),
        };
        // fingertips are handled most
        color = Mix(color, Hex(0x2E2922), Smooth(0.10f, 0.19f, q.X + worn * 0.05f) * 0.35f);
        color *= 1 - 0.45f * Smooth(0.0012f, 0.0003f, seam);
        color *= 1 + 0.05f * Noise.Hills(spot.At * 380);
        return Dyes.Weathered(color, spot, 0, 0.3f);
    }
}
