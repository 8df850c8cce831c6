/*
 * Describes the right sleeve as a distance that is negative inside the cloth, along with the
 * relief and colour of its surface. Form joins two tubes at the elbow, adds folds, cuff and tab,
 * and hollows the wrist; Rolled takes that form and ends it below the elbow. Height and Color both
 * ask Seam, so grooves and dark lines fall together. Most places are told in metres from the elbow
 * and an angle around the lower tube, and the numbers of cuff and tab recur in form and surface,
 * so they must change together.
 */
using static Lorvex.Art.Paints;

namespace Lorvex.Art;

/// <summary>The right sleeve as its owner sees it: deep folds at the elbow, a cuff that is closed with a tab.</summary>
static class OwnSleeve
{
    /// <summary>
    /// Static fields are set in the order in which they stand: end and the tubes read these joints,
    /// and the lower tube reads end, so none may move above what it needs.
    /// </summary>
    static readonly Vector3 shoulder = Figure.At("RightArm"), elbow = Figure.At("RightForeArm"), wrist = Figure.At("RightHand");

    // Metres from the elbow to where the cuff ends, and how long the cuff is.
    static readonly float end = Vector3.Distance(elbow, wrist) - 0.022f;
    const float Cuff = 0.052f;

    static readonly Tube upper = new(shoulder, elbow, Vector3.UnitZ,
        (0.00f, 0.070f, 0.060f, 0.068f, 0.066f), (0.34f, 0.066f, 0.063f, 0.068f, 0.066f), (0.66f, 0.060f, 0.061f, 0.062f, 0.061f),
            (1.00f, 0.056f, 0.056f, 0.056f, 0.060f));

    /// <summary>
    /// This tube stops at end, not at the wrist, so 1.00 is the cuff's rim. The narrowing from 0.78
    /// to 0.82 is the step into the cuff; it is a share of the length while Cuff is in metres, so a
    /// change to one has to be carried over to the other.
    /// </summary>
    static readonly Tube lower = new(elbow, elbow + (wrist - elbow).Normalised * end, Vector3.UnitZ,
        (0.00f, 0.056f, 0.056f, 0.056f, 0.060f), (0.25f, 0.056f, 0.057f, 0.058f, 0.058f), (0.62f, 0.049f, 0.050f, 0.053f, 0.051f),
            (0.78f, 0.046f, 0.047f, 0.050f, 0.047f), (0.82f, 0.040f, 0.040f, 0.044f, 0.041f), (1.00f, 0.038f, 0.038f, 0.042f, 0.039f));

    public static readonly Bounds Within = Of();

    static Bounds Of()
    {
        var bounds = Bounds.None;
        foreach (var joint in new[] { shoulder, elbow, wrist }) bounds.Add(joint);
        // The widest radius in the tubes is 0.070, so 0.085 leaves 15 mm of room for folds.
        return bounds.Grown(0.085f);
    }

    public static float Form(Vector3 p)
    {
        var all = Fields.Blend(Fields.Blend(upper.Distance(p), lower.Distance(p), 0.02f), Fields.Ball(p, elbow, 0.0545f), 0.02f);
        if (all > 0.03f || all < -0.03f) return all;
        var (along, angle, _) = upper.Around(p);
        var (low, turn, _) = lower.Around(p);
        var onCuff = Smooth(end - Cuff - 0.004f, end - Cuff + 0.004f, low);

        var folds =
            0.0095f * Cloth.Pressed(along - 0.29f, angle, 0.07f, 0.034f, 0.3f) * Smooth(0.12f, 0.2f, along)
            + 0.0085f * Cloth.Pressed(low - 0.02f, turn, 0.06f, 0.027f, 1.3f) * Smooth(-0.05f, 0.02f, low)
            // pushed up before the cuff
            + 0.0080f * Cloth.Pressed(low - (end - Cuff - 0.035f), turn - 2.4f, 0.042f, 0.022f, 2.3f)
            + 0.0075f * Cloth.Drawn(low, turn, 4.2f, 0.7f) * Smooth(0.02f, 0.07f, low)
            + 0.0085f * Cloth.Drawn(along, angle, 3.2f, 0.3f) * Smooth(0.3f, 0.2f, along)
            + 0.0028f * Noise.Rough(p * 38, 2);
        // Subtracting pushes the cloth out. Off the cuff it is first drawn in by 3 mm, so folds of
        // 0.005 give 1.3 * 0.005 - 0.003 = 3.5 mm outward, and where there are none it sinks. On
        // the cuff only seven shallow gathers remain.
        all -= 1.3f * folds * (1 - onCuff) - 0.003f * (1 - onCuff) + 0.0012f * onCuff * Cloth.Crest(turn / MathF.Tau * 7);

        // the tab on the cuff, and its hem
        var tab = Smooth(0.015f, 0.0135f, MathF.Abs(low - (end - 0.026f))) * Smooth(0.052f, 0.050f, MathF.Abs((turn - 0.9f) * 0.04f));
        // Times 0.04 turns an angle into metres at a radius of 4 cm, so the tab reaches 0.052 /
        // 0.04 = 1.3 radians to each side of 0.9.
        all -= tab * 0.0018f + Smooth(0.0050f, 0.0042f, MathF.Abs(low - end + 0.005f)) * 0.0009f;

        // hollow at the wrist
        var way = (wrist - elbow).Normalised;
        // The hollow starts 45 mm before the rim and runs 60 mm past it, so that the cut opens the
        // end. It is narrower than the cuff's 0.038, which leaves a wall of cloth.
        return Fields.Cut(all, Fields.Limb(p, elbow + way * (end - 0.045f), elbow + way * (end + 0.06f), 0.0325f, 0.0355f), 0.003f);
    }

    /// <summary>The same one, turned up twice below the elbow.</summary>
    public static float Rolled(Vector3 p)
    {
        var all = Form(p);
        // Only points far outside may return early. Those deep inside still have to meet the cut
        // at the end, or a core would stay beyond the rolled edge.
        if (all > 0.03f) return all;
        var (low, turn, _) = lower.Around(p);
        // the edge of each turn runs a little askew
        var askew = low + 0.004f * MathF.Sin(turn + 0.7f) + 0.0015f * Noise.Hills(p * 60);
        // The turned-up cloth swells around 66 mm below the elbow, and the second term takes back
        // up to 2.8 mm in a thin line there, the groove between the turns.
        all -= 0.0085f * Cloth.Bell(askew - 0.066f, 0.022f) - 0.0028f * Smooth(0.0035f, 0.001f, MathF.Abs(askew - 0.066f));
        return Fields.Common(all, askew - 0.088f, 0.004f);
    }

    static (float Along, float Low, float Turn) On(Vector3 p) => (upper.Around(p).Along, lower.Around(p).Along, lower.Around(p).Angle);

    /// <summary>
    /// Gives metres to the nearest seam. Angles are multiplied by a radius of 45 mm for this: a
    /// turn of 2.6 is 0.1 * 0.045 = 4.5 mm from the long seam, which is met at 2.5 and at -2.5.
    /// </summary>
    static float Seam(Vector3 p)
    {
        var (_, low, turn) = On(p);
        // one long seam inside, the cuff's, the tab's, the hem's
        var seam = MathF.Abs(MathF.Abs(turn) - 2.5f) * 0.045f;
        seam = MathF.Min(seam, MathF.Abs(low - (end - Cuff)));
        seam = MathF.Min(seam, MathF.Abs(low - end + 0.010f));
        // The tab's edges count only within its own reach around the arm; elsewhere they would
        // draw a ring around the whole cuff.
        if (MathF.Abs((turn - 0.9f) * 0.04f) < 0.052f) seam = MathF.Min(seam, MathF.Abs(MathF.Abs(low - (end - 0.026f)) - 0.0122f));
        return seam;
    }

    public static float Height(Spot spot)
    {
        var seam = Seam(spot.At);
        // Stitches run 2.4 mm beside a seam. The sine over X + Y breaks them into dashes every 2.6
        // mm, whether the seam runs along X or Y.
        var stitches = Smooth(0.0007f, 0.0003f, MathF.Abs(seam - 0.0024f))
            * Smooth(-0.2f, 0.5f, MathF.Sin((spot.Flat.X + spot.Flat.Y) / 0.0026f * MathF.Tau));
        // ripstop: every few millimetres a thicker thread
        var (x, y) = (spot.Flat.X / 0.0058f, spot.Flat.Y / 0.0058f);
        // Distance to the nearest grid line, in cells of 5.8 mm: x = 3.9 is 0.1 from 4, on the
        // thread's slope between 0.06 and 0.13.
        var thick = Smooth(0.13f, 0.06f, MathF.Min(MathF.Abs(x - MathF.Round(x)), MathF.Abs(y - MathF.Round(y))));
        return 0.5f - 0.28f * Smooth(0.0013f, 0.0003f, seam) + 0.12f * stitches + 0.06f * thick + OwnHand.Weave(spot.Flat, 0.0012f) * 0.07f
            + 0.10f * Noise.Rough(spot.At * 120, 3);
    }

    public static Vector3 Color(Spot spot, Vector3 cloth)
    {
        var color = cloth * (1 - 0.28f * Smooth(0.0014f, 0.0004f, Seam(spot.At)));
        var (x, y) = (spot.Flat.X / 0.0058f, spot.Flat.Y / 0.0058f);
        // Uses the same 5.8 mm grid as Height, so that the darker lines lie on the raised threads.
        if (MathF.Min(MathF.Abs(x - MathF.Round(x)), MathF.Abs(y - MathF.Round(y))) < 0.08f) color *= 0.965f;
        var (_, low, _) = On(spot.At);
        // cuffs are dark with hands' dirt
        color = Mix(color, Hex(0x40372A), Smooth(end - 0.06f, end, low + Noise.Rough(spot.At * 40, 2) * 0.05f) * 0.35f);
        return Dyes.Weathered(color, spot, 0, 0.7f);
    }
}
