namespace Lorvex.Art;

/// <summary>The forms of what is worn over the uniform: armour, helmets, masks.</summary>
static class Gear
{
    static Vector3 Half(Vector3 p) => new(MathF.Abs(p.X), p.Y, p.Z);

    // ---- on the head ----

    /// <summary>A head under tight cloth: the face's form without its details.</summary>
    static float Covered(Vector3 p)
    {
        var (x, y, z) = (MathF.Abs(p.X), p.Y - Flesh.Centre.Y, p.Z - Flesh.Centre.Z);
        var q = new Vector3(x, y, z);
        var all = Fields.Egg(q, new(0, 0.030f, -0.008f), new(0.0815f, 0.0885f, 0.099f));
        all = Fields.Blend(all, Fields.Egg(q, new(0, -0.026f, 0.034f), new(0.067f, 0.080f, 0.062f)), 0.03f);
        all = Fields.Blend(all, Fields.Limb(q, new(0.050f, -0.056f, 0.002f), new(0.014f, -0.099f, 0.066f), 0.021f, 0.021f), 0.035f);
        all = Fields.Blend(all, Fields.Limb(q, new(0, 0.004f, 0.086f), new(0, -0.032f, 0.104f), 0.008f, 0.0125f), 0.018f);
        return Fields.Blend(all, Fields.Limb(q, new(0, -0.235f, -0.034f), new(0, -0.055f, -0.014f), 0.068f, 0.062f), 0.025f);
    }

    /// <summary>A knitted mask with one opening for the eyes, gathered at the neck.</summary>
    public static float Balaclava(Vector3 p)
    {
        var all = Covered(p);
        if (all > 0.03f) return all;
        var q = Half(p) - Flesh.Centre;
        // it hangs in rings around the neck and pulls from the nose to the ears
        all -= 0.0045f * MathF.Pow(0.5f + 0.5f * MathF.Cos((q.Y / 0.021f + 0.5f * MathF.Sin(MathF.Atan2(p.X, p.Z) * 2) + Noise.Hills(p * 22) * 0.5f) * MathF.Tau), 2) * Paints.Smooth(-0.085f, -0.125f, q.Y);
        all -= 0.0015f * Noise.Hills(p * 55);
        // the edge of the opening is a rolled seam
        var eyes = Fields.Egg(q, new(0, 0.005f, 0.090f), new(0.057f, 0.0170f, 0.060f));
        // it is drawn up over the nose
        eyes = Fields.Cut(eyes, Fields.Egg(q, new(0, -0.021f, 0.100f), new(0.020f, 0.0150f, 0.05f)), 0.010f);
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
            ? float.Lerp(brow, ear, Paints.Smooth(highCut ? 50 : 42, highCut ? 80 : 74, around))
            : float.Lerp(ear, nape, Paints.Smooth(highCut ? 112 : 95, highCut ? 138 : 150, around));
    }

    static float Bowl(Vector3 p, float thicker, bool highCut)
    {
        // flatter above the brow, and a lip all round
        var shell = Fields.Egg(p, helmetAt, helmetSize + new Vector3(thicker));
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
        all = Fields.Cut(all, Fields.Egg(p, helmetAt - new Vector3(0, 0.002f, 0), helmetSize - new Vector3(0.012f)), 0.002f);
        all = Fields.Common(all, Rim(p, highCut) - p.Y, 0.003f);
        var q = Half(p);
        if (highCut)
        {
            // rails at the sides, a mount for goggles in front
            var rail = Fields.Common(Bowl(p, 0.008f, highCut), Fields.Box(q, new(0.115f, 1.757f, 0.005f), new(0.05f, 0.011f, 0.066f), 0.006f), 0.002f);
            all = MathF.Min(all, MathF.Max(rail, -Bowl(p, -0.004f, highCut)));
            var mount = Fields.Common(Bowl(p, 0.013f, highCut), Fields.Box(q, new(0, 1.786f, 0.13f), new(0.023f, 0.024f, 0.06f), 0.006f), 0.004f);
            mount = Fields.Cut(mount, Fields.Box(q, new(0, 1.782f, 0.16f), new(0.011f, 0.011f, 0.02f), 0.002f), 0.001f);
            all = MathF.Min(all, MathF.Max(mount, -Bowl(p, -0.004f, highCut)));
        }
        else
            // bolts that hold the lining
            foreach (var (x, z) in (ReadOnlySpan<(float, float)>)[(0.112f, 0.045f), (0.112f, -0.050f)])
                all = Fields.Blend(all, Fields.Ball(q, new(x, 1.700f, z), 0.0065f), 0.002f);
        return all;
    }

    /// <summary>Cloth over the shell, with a tuck at the back and loops for leaves.</summary>
    public static float HelmetCover(Vector3 p)
    {
        var outside = Bowl(p, 0.0065f, true);
        if (outside > 0.04f) return outside;
        var around = MathF.Atan2(p.X, p.Z);
        outside -= 0.0030f * MathF.Pow(0.5f + 0.5f * MathF.Cos(around * 9 + Noise.Hills(p * 16) * 3), 3) * Paints.Smooth(0.055f, 0.010f, p.Y - Rim(p, true));
        outside -= 0.0016f * Noise.Hills(p * 34);
        // a seam from ear to ear and one along the middle
        outside += 0.0018f * MathF.Exp(-MathF.Pow(p.X / 0.0022f, 2)) * Paints.Smooth(0.03f, 0, p.Z) - 0.0012f * MathF.Exp(-MathF.Pow((MathF.Abs(p.X) - 0.052f) / 0.0035f, 2));
        outside = Fields.Cut(outside, Bowl(p, -0.002f, true), 0.002f);
        return Fields.Common(outside, Rim(p, true) + 0.001f - p.Y, 0.003f);
    }

    /// <summary>One ear cup with its arm; the other is its twin.</summary>
    public static float EarCup(Vector3 p)
    {
        var q = p - new Vector3(0.0965f, 1.690f, 0.006f);
        // tilted with the side of the head
        q = new(q.X + q.Y * 0.10f, q.Y, q.Z);
        var cushion = Fields.Box(q, new(-0.006f, 0, 0), new(0.011f, 0.040f, 0.0315f), 0.0100f);
        var cup = Fields.Box(q, new(0.0125f, 0, 0), new(0.0125f, 0.0375f, 0.0285f), 0.0095f);
        cup = Fields.Blend(cup, Fields.Box(q, new(0.024f, -0.004f, 0), new(0.006f, 0.022f, 0.017f), 0.004f), 0.004f);
        var all = MathF.Min(cushion, cup);
        // battery lid, microphone, wire arm up to the helmet's rail
        all = Fields.Cut(all, Fields.Box(q, new(0.0305f, 0.002f, 0.0045f), new(0.002f, 0.010f, 0.002f), 0.0005f), 0.0005f);
        all = MathF.Min(all, Fields.Limb(q, new(0.018f, -0.020f, 0.028f), new(0.014f, -0.026f, 0.036f), 0.0055f, 0.005f));
        return MathF.Min(all, Fields.Limb(q, new(0.018f, 0.030f, -0.004f), new(0.021f, 0.074f, -0.002f), 0.0042f, 0.0042f));
    }

    /// <summary>One curved pane from temple to temple.</summary>
    public static float Pane(Vector3 p)
    {
        var q = Half(p) - Flesh.Centre;
        var shell = Fields.Shell(Fields.Egg(q, new(0, 0.004f, 0.020f), new(0.0800f, 0.105f, 0.0865f)), 0.0040f);
        // cut out for the nose
        var outline = Fields.Box(new(q.X, q.Y, 0), new(0.033f, 0.003f, 0), new(0.040f, 0.0225f, 1), 0.014f);
        outline = MathF.Min(outline, Fields.Box(new(q.X, q.Y, 0), new(0, 0.013f, 0), new(0.03f, 0.0125f, 1), 0.004f));
        outline = Fields.Cut(outline, Fields.Egg(new(q.X, q.Y, 0), new(0, -0.021f, 0), new(0.0120f, 0.017f, 1)), 0.004f);
        return MathF.Max(MathF.Max(shell, outline), 0.012f - q.Z);
    }

    /// <summary>Brow bar and temples of the same glasses.</summary>
    public static float Frame(Vector3 p)
    {
        var q = Half(p) - Flesh.Centre;
        var shell = Fields.Shell(Fields.Egg(q, new(0, 0.004f, 0.020f), new(0.0805f, 0.1055f, 0.0870f)), 0.0080f);
        var brow = MathF.Max(MathF.Max(shell, MathF.Abs(q.Y - 0.0245f) - 0.0038f), 0.012f - q.Z);
        var temple = Fields.Limb(q, new(0.0795f, 0.020f, 0.026f), new(0.0835f, 0.008f, -0.055f), 0.0040f, 0.0036f);
        return MathF.Min(brow, temple);
    }

    // ---- on the trunk ----

    /// <summary>What differs between vests: height and width of the plate bags, how far they stand out in front and behind, how stout the rest is.</summary>
    readonly record struct Cut(float Bottom, float Top, float Half, float Neck, float Front, float Back, float Side, float SideTop, float Strap);

    static readonly Cut carrier = new(1.090f, 1.432f, 0.142f, 0.088f, 0.170f, 0.166f, 0.015f, 1.235f, 0.028f);
    static readonly Cut armour = new(1.050f, 1.450f, 0.158f, 0.112f, 0.176f, 0.172f, 0.022f, 1.270f, 0.040f);

    /// <summary>A stiff plate in a cloth bag: bent a little around the chest, leaning back where the chest does.</summary>
    static float Plate(Vector3 p, in Cut cut, bool front)
    {
        var (x, z) = (MathF.Abs(p.X), front ? p.Z : -p.Z);
        var face = (front ? cut.Front : cut.Back) - x * x * 1.7f - 0.34f * MathF.Max(0, p.Y - 1.335f) - 0.10f * MathF.Max(0, 1.20f - p.Y);
        // narrower above the arms, cut out below the throat
        var half = float.Lerp(cut.Half, cut.Neck, Paints.Smooth(1.31f, 1.405f, p.Y));
        var top = cut.Top - (front ? 0.018f : 0);
        var outline = Fields.Box(new(x, p.Y, 0), new(0, (top + cut.Bottom) / 2, 0), new(half, (top - cut.Bottom) / 2, 1), 0.024f);
        return MathF.Max(Fields.Common(z - face, outline, 0.018f), 0.02f - z);
    }

    /// <summary>Both plates and what holds them at the sides, without webbing: pouches lie on it.</summary>
    public static float Plates(Vector3 p, bool full) => Plates(p, full ? armour : carrier, Cloth.Trunk(p));

    static float Plates(Vector3 p, in Cut cut, float worn)
    {
        var side = Fields.Common(worn - cut.Side, MathF.Abs(p.Y - (cut.Bottom + cut.SideTop) / 2 - 0.005f) - (cut.SideTop - cut.Bottom) / 2 + 0.01f, 0.008f);
        return Fields.Blend(MathF.Min(Plate(p, cut, true), Plate(p, cut, false)), side, 0.012f);
    }

    /// <summary>Front, back and sides of a plate carrier with its shoulder straps. <paramref name="full"/>: one with a collar, that covers more.</summary>
    public static float Vest(Vector3 p, bool full)
    {
        var worn = Cloth.Trunk(p);
        if (worn > 0.12f || worn < -0.05f) return worn - 0.03f;
        var q = Half(p);
        var cut = full ? armour : carrier;
        var all = Plates(p, cut, worn);

        // over the shoulders, padded
        var aside = MathF.Abs(q.X - (full ? 0.100f : 0.086f) - 0.04f * MathF.Max(0, p.Y - 1.42f));
        var strap = Fields.Common(worn - (full ? 0.024f : 0.017f) * (1 - 0.35f * MathF.Pow(aside / cut.Strap, 4)), aside - cut.Strap, 0.008f);
        strap = MathF.Max(strap, 1.36f - p.Y);
        all = Fields.Blend(all, strap, 0.012f);
        if (full)
        {
            // a stiff collar, open in front
            var neck = Fields.Limb(q, new(0, 1.44f, -0.016f), new(0, 1.565f, 0.004f), 0.110f, 0.098f);
            var collar = MathF.Max(Fields.Common(Fields.Shell(neck, 0.016f), MathF.Max(p.Y - 1.540f, 1.45f - p.Y), 0.006f), p.Z - 0.055f);
            all = Fields.Blend(all, collar, 0.008f);
        }

        // rows of webbing: straps across, drawn in where they are sewn down
        var row = (p.Y - cut.Bottom) / 0.038f;
        var strapRow = MathF.Abs(row - MathF.Floor(row) - 0.5f) < 0.32f && p.Y < 1.33f;
        var pocket = p.X / 0.038f;
        var sewn = MathF.Abs(pocket - MathF.Floor(pocket) - 0.5f) > 0.44f;
        if (strapRow) all -= sewn ? 0.0008f : 0.0026f;
        return all + 0.0012f * Noise.Hills(p * 26);
    }

    // ---- finding the way over what is worn ----

    /// <summary>
    /// Where a flat thing of some height lies on what is worn, seen from outside at an angle (0 ahead, to the right positive): the place of its
    /// middle, and how it is turned.
    /// </summary>
    public static (Vector3 At, Quaternion Turn) On(Func<Vector3, float> worn, float degrees, float height, float aside = 0, float tall = 0)
    {
        var turn = Rotations.Euler(0, degrees, 0);
        var outward = turn.Forward;
        var (low, high) = (Reach(-0.4f * tall), Reach(0.4f * tall));
        if (tall == 0) return (low, turn);
        // hollows are bridged: it rests on what stands out most
        var lean = MathF.Atan2(Vector3.Dot(low - high, outward), 0.8f * tall) * Angles.ToDegrees;
        turn *= Rotations.Euler(-lean, 0, 0);
        var bridged = (low + high) / 2 + outward * MathF.Max(0, Vector3.Dot(Reach(0) - (low + high) / 2, outward));
        return (bridged, turn);

        Vector3 Reach(float up)
        {
            var at = Rotations.Euler(0, degrees, 0) * new Vector3(aside, 0, 0.5f) + new Vector3(0, height + up, 0);
            for (var i = 0; i < 60; i++)
            {
                var left = worn(at);
                if (left < 0.0003f) break;
                at -= outward * left * 0.8f;
            }
            return at;
        }
    }
}
