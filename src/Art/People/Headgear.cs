namespace Lorvex.Art;

/// <summary>The forms of what is worn on the head: masks, helmets, caps, glasses, headphones.</summary>
static class Headgear
{
    static Vector3 Half(Vector3 p) => new(MathF.Abs(p.X), p.Y, p.Z);

    /// <summary>A head under tight cloth: the face's form without its details.</summary>
    static float Covered(Vector3 p)
    {
        var (x, y, z) = (MathF.Abs(p.X), p.Y - Flesh.Centre.Y, p.Z - Flesh.Centre.Z);
        var q = new Vector3(x, y, z);
        var all = Fields.Egg(q, new(0, 0.030f, -0.008f), new(0.0815f, 0.0885f, 0.099f));
        all = Fields.Blend(all, Fields.Egg(q, new(0, -0.026f, 0.034f), new(0.067f, 0.080f, 0.062f)), 0.03f);
        all = Fields.Blend(all, Fields.Limb(q, new(0.050f, -0.056f, 0.002f), new(0.014f, -0.099f, 0.066f), 0.021f, 0.021f), 0.035f);
        all = Fields.Blend(all, Fields.Limb(q, new(0, 0.004f, 0.086f), new(0, -0.030f, 0.1025f), 0.0080f, 0.0115f), 0.026f);
        // lips and chin press through
        all = Fields.Blend(all, Fields.Egg(q, new(0, -0.0625f, 0.0800f), new(0.029f, 0.0120f, 0.0195f)), 0.012f);
        all = Fields.Blend(all, Fields.Egg(q, new(0, -0.0985f, 0.0760f), new(0.022f, 0.0130f, 0.0165f)), 0.014f);
        return Fields.Blend(all, Fields.Limb(q, new(0, -0.235f, -0.030f), new(0, -0.055f, -0.013f), 0.076f, 0.063f), 0.025f);
    }

    /// <summary>What a mask leaves free.</summary>
    public enum Free { Eyes, Holes, Face, Head, Mouth }

    /// <summary>How far outside of a mask's opening a place on the face lies.</summary>
    public static float Hidden(Vector3 p, Free free)
    {
        var q = Half(p) - Flesh.Centre;
        return free switch
        {
            Free.Holes => Fields.Egg(q, new(0.0325f, 0.004f, 0.090f), new(0.0185f, 0.0120f, 0.050f)),
            Free.Mouth => MathF.Min(Hidden(p, Free.Holes), Fields.Egg(q, new(0, -0.0625f, 0.090f), new(0.0270f, 0.0115f, 0.050f))),
            Free.Face => Fields.Egg(q, new(0, -0.020f, 0.090f), new(0.050f, 0.052f, 0.060f)),
            // drawn down: it ends below the eyes
            Free.Head => float.Lerp(-0.052f, -0.010f, Paints.Smooth(-0.07f, 0.07f, q.Z)) - q.Y,
            // and drawn up over the nose
            _ => Fields.Cut(Fields.Egg(q, new(0, 0.005f, 0.090f), new(0.057f, 0.0170f, 0.060f)),
                Fields.Egg(q, new(0, -0.021f, 0.100f), new(0.020f, 0.0150f, 0.05f)), 0.010f),
        };
    }

    /// <summary>A knitted mask, gathered at the neck.</summary>
    public static float Balaclava(Vector3 p, Free free = Free.Eyes)
    {
        var all = Covered(p);
        if (all > 0.03f) return all;
        var q = Half(p) - Flesh.Centre;
        // it hangs in rings around the neck and pulls from the nose to the ears
        all -= 0.0060f
            * MathF.Pow(0.5f + 0.5f * MathF.Cos((q.Y / 0.021f + 0.5f * MathF.Sin(MathF.Atan2(p.X, p.Z) * 2) + Noise.Hills(p * 22) * 0.5f)
                * MathF.Tau), 2) * Paints.Smooth(-0.085f, -0.125f, q.Y);
        // and is drawn from the nose over the cheeks, in creases that fork and die out
        var aside = q.X;
        var up = q.Y + 0.026f;
        var away = MathF.Sqrt(aside * aside + up * up);
        var crease = MathF.Pow(0.5f + 0.5f * MathF.Cos(MathF.Atan2(up, aside) * 8.5f + Noise.Hills(p * 26) * 3.2f), 3);
        all -= 0.0034f * crease * Paints.Smooth(0.016f, 0.034f, away) * Paints.Smooth(0.105f, 0.060f, away) * Paints.Smooth(0, 0.03f, q.Z)
            * Paints.Smooth(0.012f, -0.012f, q.Y);
        // pressed together under the chin
        all -= 0.0030f * MathF.Pow(0.5f + 0.5f * MathF.Cos((q.Y + q.Z * 0.45f + Noise.Hills(p * 18) * 0.006f) / 0.0135f * MathF.Tau), 2)
            * Paints.Smooth(-0.062f, -0.085f, q.Y) * Paints.Smooth(-0.125f, -0.105f, q.Y) * Paints.Smooth(0.028f, 0.046f, aside);
        all -= 0.0015f * Noise.Hills(p * 55);
        var eyes = Hidden(p, free);
        // the edge of the opening is a rolled seam
        all -= 0.0022f * MathF.Exp(-MathF.Pow((eyes - 0.003f) / 0.004f, 2));
        return Fields.Cut(all, eyes, 0.003f);
    }

    static readonly Vector3 helmetAt = new(0, 1.712f, 0.008f), helmetSize = new(0.1205f, 0.1370f, 0.1390f);

    /// <summary>Height of the rim by the angle around the head: brow, ears, nape.</summary>
    static float Rim(Vector3 p, bool highCut)
    {
        var around = MathF.Abs(MathF.Atan2(p.X, p.Z - helmetAt.Z)) * Angles.ToDegrees;
        var (brow, ear, nape) = highCut ? (1.741f, 1.738f, 1.672f) : (1.738f, 1.664f, 1.654f);
        return around < 95
            ? float.Lerp(brow, ear, Paints.Smooth(highCut ? 50 : 26, highCut ? 80 : 84, around))
            : float.Lerp(ear, nape, Paints.Smooth(highCut ? 112 : 95, highCut ? 138 : 150, around));
    }

    /// <summary>Metres above the edge of the deep helmet.</summary>
    public static float AboveRim(Vector3 p) => p.Y - Rim(p, highCut: false);

    /// <summary>A deep helmet is wider there: headphones fit below.</summary>
    static float Ears(Vector3 p)
    {
        var around = MathF.Abs(MathF.Atan2(p.X, p.Z - helmetAt.Z)) * Angles.ToDegrees;
        return 0.0095f * Paints.Smooth(1.768f, 1.680f, p.Y) * Paints.Smooth(28, 84, around) * Paints.Smooth(155, 100, around);
    }

    static float Bowl(Vector3 p, float thicker, bool highCut)
    {
        // a lip all round
        var shell = Fields.Egg(p, helmetAt, helmetSize + new Vector3(thicker)) - (highCut ? 0 : Ears(p));
        shell -= 0.0035f * Paints.Smooth(0.022f, 0, p.Y - Rim(p, highCut));
        return shell;
    }

    /// <summary>The side of the cover that nobody sees.</summary>
    public static bool UnderCover(Vector3 p) => Bowl(p, 0.002f, true) < 0;

    /// <summary>Rails and mounts, not the shell itself.</summary>
    public static bool StandsOut(Vector3 p) => Bowl(p, 0.0025f, true) > 0;

    /// <summary>A helmet's shell; high cut leaves room for headphones.</summary>
    public static float Helmet(Vector3 p, bool highCut)
    {
        var all = Bowl(p, 0, highCut);
        if (all > 0.04f) return all;
        all = Fields.Cut(all, Fields.Egg(p, helmetAt - new Vector3(0, 0.002f, 0), helmetSize - new Vector3(0.012f))
            - (highCut ? 0 : Ears(p)), 0.002f);
        all = Fields.Common(all, Rim(p, highCut) - p.Y, 0.003f);
        var q = Half(p);
        if (highCut)
        {
            // rails at the sides, a mount for goggles in front
            var rail = Fields.Common(Bowl(p, 0.008f, highCut),
                Fields.Box(q, new(0.115f, 1.757f, 0.005f), new(0.05f, 0.011f, 0.066f), 0.006f), 0.002f);
            all = MathF.Min(all, MathF.Max(rail, -Bowl(p, -0.004f, highCut)));
            var mount = Fields.Common(Bowl(p, 0.013f, highCut),
                Fields.Box(q, new(0, 1.786f, 0.13f), new(0.023f, 0.024f, 0.06f), 0.006f), 0.004f);
            mount = Fields.Cut(mount, Fields.Box(q, new(0, 1.782f, 0.16f), new(0.011f, 0.011f, 0.02f), 0.002f), 0.001f);
            all = MathF.Min(all, MathF.Max(mount, -Bowl(p, -0.004f, highCut)));
        }
        else
            // bolts that hold the lining
            foreach (var (x, z) in (ReadOnlySpan<(float, float)>)[(0.1065f, 0.045f), (0.1055f, -0.050f)])
                all = Fields.Blend(all, Fields.Ball(q, new(x + 0.009f, 1.700f, z), 0.0110f), 0.003f);
        return all;
    }

    /// <summary>Cloth over the shell, with a tuck at the back and loops for leaves.</summary>
    public static float HelmetCover(Vector3 p)
    {
        var outside = Bowl(p, 0.0065f, true);
        if (outside > 0.04f) return outside;
        var around = MathF.Atan2(p.X, p.Z);
        outside -= 0.0030f * MathF.Pow(0.5f + 0.5f * MathF.Cos(around * 9 + Noise.Hills(p * 16) * 3), 3)
            * Paints.Smooth(0.055f, 0.010f, p.Y - Rim(p, true));
        outside -= 0.0016f * Noise.Hills(p * 34);
        // a seam from ear to ear and one along the middle
        outside += 0.0018f * MathF.Exp(-MathF.Pow(p.X / 0.0022f, 2)) * Paints.Smooth(0.03f, 0, p.Z)
            - 0.0012f * MathF.Exp(-MathF.Pow((MathF.Abs(p.X) - 0.052f) / 0.0035f, 2));
        outside = Fields.Cut(outside, Bowl(p, -0.002f, true), 0.002f);
        return Fields.Common(outside, Rim(p, true) + 0.001f - p.Y, 0.003f);
    }

    /// <summary>
    /// One ear cup, with the arm that holds it on a helmet's rail, or flat enough to go under one; the other is its twin.
    /// </summary>
    public static float EarCup(Vector3 p, bool onRail)
    {
        var q = p - new Vector3(0.0965f, 1.690f, 0.006f);
        // tilted with the side of the head
        q = new(q.X + q.Y * 0.10f, q.Y, q.Z);
        var cushion = Fields.Box(q, new(-0.006f, 0, 0), new(0.011f, 0.040f, 0.0315f), 0.0100f);
        if (!onRail) return MathF.Min(cushion, Fields.Box(q, new(0.0055f, 0, 0), new(0.0075f, 0.0375f, 0.0285f), 0.0070f));
        var cup = Fields.Box(q, new(0.0125f, 0, 0), new(0.0125f, 0.0375f, 0.0285f), 0.0095f);
        cup = Fields.Blend(cup, Fields.Box(q, new(0.024f, -0.004f, 0), new(0.006f, 0.022f, 0.017f), 0.004f), 0.004f);
        var all = MathF.Min(cushion, cup);
        // battery lid, microphone, wire arm up to the helmet's rail
        all = Fields.Cut(all, Fields.Box(q, new(0.0305f, 0.002f, 0.0045f), new(0.002f, 0.010f, 0.002f), 0.0005f), 0.0005f);
        all = MathF.Min(all, Fields.Limb(q, new(0.018f, -0.020f, 0.028f), new(0.014f, -0.026f, 0.036f), 0.0055f, 0.005f));
        return MathF.Min(all, Fields.Limb(q, new(0.018f, 0.030f, -0.004f), new(0.021f, 0.074f, -0.002f), 0.0042f, 0.0042f));
    }

    /// <summary>A field cap with its peak, or a knitted one rolled up at the brow.</summary>
    public static float Cap(Vector3 p, bool peaked)
    {
        var q = Half(p) - Flesh.Centre;
        var all = Fields.Egg(q, new(0, 0.034f, -0.008f), new(0.0870f, peaked ? 0.0880f : 0.0930f, 0.1045f));
        if (all > 0.10f) return all;
        all += 0.0016f * MathF.Exp(-MathF.Pow((q.Y - 0.062f) / 0.003f, 2)) - 0.0018f * Noise.Hills(p * 30);
        if (!peaked) all -= 0.0045f * Paints.Smooth(0.050f, 0.044f, q.Y);
        all = Fields.Common(all, 0.020f + 0.18f * MathF.Min(0, q.Z + 0.02f) - q.Y, 0.004f);
        if (!peaked) return all;
        var bent = q.Y - 0.034f + q.X * q.X * 4.5f + (q.Z - 0.085f) * 0.24f;
        var peak = Fields.Common(MathF.Abs(bent) - 0.0026f, Fields.Egg(new(q.X, 0, q.Z), new(0, 0, 0.084f), new(0.074f, 1, 0.074f)),
            0.003f);
        return Fields.Blend(all, MathF.Max(peak, 0.035f - q.Z), 0.004f);
    }

    /// <summary>Frame of the goggles that sit tight on the face; <see cref="Lens"/> fills it.</summary>
    public static float Goggles(Vector3 p)
    {
        var q = Half(p) - Flesh.Centre;
        var body = Fields.Common(Fields.Shell(Fields.Egg(q, new(0, 0.004f, 0.012f), new(0.0850f, 0.110f, 0.0960f)), 0.024f),
            Outline(q, 0.076f, 0.0315f, 0.022f), 0.004f);
        return MathF.Max(Fields.Cut(body, Outline(q, 0.067f, 0.0225f, 0.017f), 0.002f), 0.012f - q.Z);
    }

    public static float Lens(Vector3 p)
    {
        var q = Half(p) - Flesh.Centre;
        return MathF.Max(MathF.Max(Fields.Shell(LensCurve(p), 0.0035f), Outline(q, 0.068f, 0.0235f, 0.017f)), 0.012f - q.Z);
    }

    /// <summary>How the glass is bent, without its outline: what it mirrors is only as even as this.</summary>
    public static float LensCurve(Vector3 p) => Fields.Egg(p - Flesh.Centre, new(0, 0.004f, 0.012f), new(0.0890f, 0.114f, 0.1010f));

    static float Outline(Vector3 q, float half, float high, float round) =>
        Fields.Cut(Fields.Box(new(q.X, q.Y - 0.004f, 0), default, new(half, high, 1), round),
            Fields.Egg(new(q.X, q.Y, 0), new(0, -0.030f, 0), new(0.0150f, 0.018f, 1)), 0.004f);

    /// <summary>Ballistic glasses: one pane from temple to temple, two angular lenses, a narrow visor, two large round ones.</summary>
    public enum Glasses { Shield, Pair, Visor, Round }

    /// <summary>Seen from the front: how far outside of the glass a place lies.</summary>
    static float Outline(Vector3 q, Glasses kind)
    {
        var (x, y) = (q.X, q.Y);
        switch (kind)
        {
            case Glasses.Pair:
                return Fields.Box(new(x, y - (x - 0.036f) * 0.12f, 0), new(0.0365f, 0.002f, 0), new(0.0275f, 0.0175f, 1), 0.0085f);
            case Glasses.Round:
                return Fields.Box(new(x, y, 0), new(0.0360f, -0.001f, 0), new(0.0275f, 0.0225f, 1), 0.0185f);
            case Glasses.Visor:
                var visor = Fields.Box(new(x, y - x * 0.06f, 0), new(0, 0.006f, 0), new(0.073f, 0.0165f, 1), 0.010f);
                return Fields.Cut(visor, Fields.Egg(new(x, y, 0), new(0, -0.014f, 0), new(0.0110f, 0.012f, 1)), 0.004f);
            default:
                var outline = Fields.Box(new(x, y, 0), new(0.033f, 0.003f, 0), new(0.040f, 0.0225f, 1), 0.014f);
                outline = MathF.Min(outline, Fields.Box(new(x, y, 0), new(0, 0.013f, 0), new(0.03f, 0.0125f, 1), 0.004f));
                // cut out for the nose
                return Fields.Cut(outline, Fields.Egg(new(x, y, 0), new(0, -0.021f, 0), new(0.0120f, 0.017f, 1)), 0.004f);
        }
    }

    public static float Pane(Vector3 p, Glasses kind = Glasses.Shield)
    {
        var q = Half(p) - Flesh.Centre;
        return MathF.Max(MathF.Max(Fields.Shell(PaneCurve(p), 0.0040f), Outline(q, kind)), 0.012f - q.Z);
    }

    public static float PaneCurve(Vector3 p) => Fields.Egg(p - Flesh.Centre, new(0, 0.004f, 0.020f), new(0.0800f, 0.105f, 0.0865f));

    /// <summary>Temples, with a bar along the brow or rims around the lenses.</summary>
    public static float Frame(Vector3 p, Glasses kind = Glasses.Shield)
    {
        var q = Half(p) - Flesh.Centre;
        var shell = Fields.Shell(Fields.Egg(q, new(0, 0.004f, 0.020f), new(0.0805f, 0.1055f, 0.0870f)), 0.0080f);
        var front = MathF.Abs(q.Y - 0.0245f) - 0.0038f;
        if (kind is Glasses.Pair or Glasses.Round)
            // rims, the bridge between them, and the hinge
            front = MathF.Min(MathF.Abs(Outline(q, kind) - 0.0005f) - 0.0026f,
                MathF.Max(MathF.Abs(q.Y - 0.010f) - 0.0028f, MathF.Min(q.X - 0.0105f, 0.062f - q.X)));
        var brow = MathF.Max(MathF.Max(shell, front), 0.012f - q.Z);
        // over the ear, and down behind it
        var overEar = new Vector3(0.0825f, 0.024f, -0.022f);
        var temple = Fields.Limb(q, new(0.0795f, kind == Glasses.Shield ? 0.020f : 0.012f, 0.026f), overEar, 0.0040f, 0.0036f);
        var hook = Fields.Limb(q, overEar, new(0.0690f, -0.006f, -0.044f), 0.0036f, 0.0034f);
        return MathF.Min(brow, MathF.Min(temple, hook));
    }
}
