using static Lorvex.Art.Paints;

namespace Lorvex.Art;

/// <summary>Faces, hands and eyes of men who sleep badly and wash seldom.</summary>
static class Skin
{
    static readonly Vector3 pale = Hex(0xAE9686), red = Hex(0x9A6C61), dark = Hex(0x745348), grime = Hex(0x4A3B2E);

    /// <param name="Tone">Of his skin where neither wind nor dirt got to it.</param>
    /// <param name="Beard">0 shaved this morning, 0.4 three days old.</param>
    /// <param name="Years">How deep the lines are, 0..1.</param>
    public readonly record struct Man(uint Tone, Vector3 Hair, float Beard, float Years);

    /// <summary>One of each side, by the name of the picture.</summary>
    public static readonly Dictionary<string, Man> Men = new()
    {
        ["face"] = new(0xB09886, Hex(0x37302A), 0.40f, 0.3f), ["ru_face"] = new(0xBCA79B, Hex(0x52463A), 0.38f, 0.2f),
    };

    public static Vector3 Face(Spot spot, Man man)
    {
        var hair = man.Hair;
        var q = spot.At - Flesh.Centre;
        var side = MathF.Abs(q.X);
        float Near(float x, float y, float z, float reach) =>
            Smooth(reach, reach * 0.2f, Vector3.Distance(new Vector3(side, q.Y, q.Z), new(x, y, z)));

        var color = Hex(man.Tone) * (1 + Noise.Rough(spot.At * 45, 3) * 0.10f + Noise.Hills(spot.At * 420) * 0.03f);
        // blood near the surface: nose, cheeks, ears, lids
        color = Mix(color, red, 0.55f * Near(0, -0.030f, 0.105f, 0.030f) + 0.40f * Near(0.044f, -0.022f, 0.072f, 0.036f)
            + 0.5f * Near(0.078f, 0, -0.015f, 0.03f) + 0.35f * Near(0.032f, -0.006f, 0.088f, 0.020f));
        // tired below the eyes, dark in their corners
        color = Mix(color, dark, 0.40f * Near(0.027f, -0.012f, 0.086f, 0.015f) + 0.35f * Near(0.016f, 0.008f, 0.086f, 0.011f));
        // lines: across the brow, beside the mouth, from the corners of the eyes
        var brows = Smooth(0.0013f, 0.0003f, MathF.Abs((q.Y - 0.048f + side * side * 1.6f + Noise.Hills(spot.At * 60) * 0.0014f) % 0.0088f
            - 0.0044f)) * Smooth(0.036f, 0.043f, q.Y) * Smooth(0.066f, 0.060f, q.Y) * Smooth(0.045f, 0.025f, side);
        var mouth = Smooth(0.0022f, 0.0004f, MathF.Abs(side - 0.0215f + (q.Y + 0.040f) * 0.42f)) * Smooth(-0.072f, -0.060f, q.Y)
            * Smooth(-0.028f, -0.036f, q.Y);
        var crow = Smooth(0.0011f, 0.0003f, MathF.Abs((q.Y - 0.006f) * 1.4f % 0.0058f)) * Near(0.058f, 0.004f, 0.062f, 0.016f);
        color *= 1 - man.Years * (q.Z > 0.03f ? 0.34f * brows + 0.42f * mouth + 0.30f * crow : 0);
        // lips
        var lips = Smooth(1.15f, 0.8f, new Vector2(side / 0.0245f, (q.Y + 0.0625f) / 0.0092f).Length()) * (q.Z > 0.07f ? 1 : 0);
        color = Mix(color, Hex(0x8C5F50), lips * 0.6f);
        color *= 1 - 0.55f * Smooth(0.0016f, 0.0004f, MathF.Abs(q.Y + 0.0624f + side * 0.03f)) * (side < 0.022f && q.Z > 0.07f ? 1 : 0);
        // lashes, thicker above
        var across = (side - Flesh.EyeSide) / 0.0132f;
        var above = (q.Y - Flesh.EyeHeight + 0.0018f) / 0.0038f;
        color *= 1 - Smooth(1.5f, 1.02f, new Vector2(across, above).Length()) * (above > 0 ? 0.75f : 0.3f) * (q.Z > 0.05f ? 1 : 0);
        // a beard grows from the ears around the mouth to the throat
        var cheek = float.Lerp(-0.047f, 0.014f, Smooth(0.044f, 0.010f, q.Z));
        var jaw = float.Lerp(-0.121f, -0.066f, Smooth(0.050f, -0.004f, q.Z));
        var beard = Smooth(cheek + 0.005f, cheek - 0.007f, q.Y + Noise.Hills(spot.At * 110) * 0.003f)
            * Smooth(jaw - 0.006f, jaw + 0.012f, q.Y) * Smooth(-0.013f, 0.002f, q.Z) * (1 - lips);
        var lip = Smooth(0.0115f, 0.0075f, MathF.Abs(q.Y + 0.0485f + side * 0.22f)) * Smooth(0.036f, 0.028f, side)
            * Smooth(0.05f, 0.07f, q.Z) * (1 - lips);
        var grown = man.Beard * MathF.Max(beard, lip);
        var strands = Noise.Hills(new(q.X * 520, q.Y * 210, q.Z * 520));
        color = Mix(color, hair * (1.05f + 0.35f * strands * grown),
            Math.Clamp(0.85f * grown * (0.80f + 0.30f * Noise.Hills(spot.At * 700)), 0, 1));
        // brows, and hair cut short
        var brow = Smooth(0.0045f, 0.0020f, MathF.Abs(q.Y - 0.0265f + MathF.Pow((side - 0.034f) / 0.05f, 2) * 0.022f)
            + Noise.Hills(spot.At * 500) * 0.0012f) * Smooth(0.009f, 0.016f, side) * Smooth(0.058f, 0.044f, side) * (q.Z > 0.04f ? 1 : 0);
        color = Mix(color, hair, brow * (0.75f + 0.25f * Noise.Hills(new(q.X * 900, q.Y * 300, 0))));
        var line = 0.072f - Smooth(0.035f, 0.065f, side) * 0.020f - Smooth(0.06f, 0.0f, q.Z) * 0.062f
            - Smooth(-0.02f, -0.07f, q.Z) * 0.055f;
        var scalp = Smooth(line - 0.006f, line + 0.006f, q.Y + Noise.Hills(spot.At * 130) * 0.004f)
            * Smooth(0.95f, 1.15f, side < 0.068f ? 2 : new Vector2((q.Z + 0.011f) / 0.0185f, (q.Y + 0.004f) / 0.033f).Length());
        color = Mix(color, hair * (1 + 0.4f * Noise.Hills(new(q.X * 500, q.Y * 260, q.Z * 500))),
            scalp * (0.80f + 0.14f * Noise.Rough(spot.At * 40, 2)));
        // soot and dried mud, most where a mask ends
        color = Mix(color, grime, Smooth(0.10f, 0.45f, Noise.Rough(spot.At * 34 + new Vector3(4), 4)) * 0.42f);
        color = Mix(color, grime, Smooth(0.35f, 1.1f, new Vector2(side / 0.062f, (q.Y - 0.005f) / 0.020f).Length())
            * Smooth(0.035f, 0.022f, MathF.Abs(q.Y)) * (0.42f + Noise.Rough(spot.At * 60, 2) * 0.5f));
        // a helmet keeps the sky from it already
        return 1.2f * Dyes.Shaded(Paler(color, spot), spot, 0.28f);
    }

    static readonly (Vector3 Tip, Vector3 Back)[] nails = [.. Nails()];

    static IEnumerable<(Vector3, Vector3)> Nails()
    {
        var along = (Figure.At("RightHandMiddle1") - Figure.At("RightHand")).Normalised;
        var back = Vector3.Cross(along, Vector3.UnitZ.OnPlane(along).Normalised);
        if (back.X < 0) back = -back;
        foreach (var finger in new[] { "Thumb", "Index", "Middle", "Ring", "Pinky" })
        {
            var tip = Figure.At($"RightHand{finger}4");
            var before = Figure.At($"RightHand{finger}3");
            yield return (tip - (tip - before).Normalised * 0.0085f + back * 0.007f, back);
        }
    }

    public static Vector3 Hand(Spot spot)
    {
        var color = pale * (0.97f + Noise.Rough(spot.At * 50, 3) * 0.12f);
        // red knuckles and finger tips, cracked skin
        foreach (var (tip, back) in nails)
        {
            var near = Vector3.Distance(spot.At, tip);
            color = Mix(color, red, Smooth(0.030f, 0.006f, near) * 0.35f);
            if (near < 0.0062f && Vector3.Dot(spot.Normal, back) > 0.35f) color = near > 0.0052f ? grime : Hex(0xC9A792);
        }
        // arms and hands are two pieces: towards the wrist both are clean and in full light
        var below = Smooth(-0.01f, 0.05f, Flesh.AlongHand(spot.At));
        // dirt sits in the creases; on the back of the hand it is rubbed thin, or it would look like bruises
        color = Mix(color, grime, Smooth(0.05f, 0.75f, Noise.Rough(spot.At * 70, 4) * 0.7f + (0.95f - spot.Shade) * 0.9f) * 0.5f * below);
        return Dyes.Shaded(Paler(color, spot), spot, 0.25f + 0.25f * below);
    }

    /// <summary>Darker skin looks more orange than it is, and a low sun does the rest: what lies in shade has less colour.</summary>
    static Vector3 Paler(Vector3 color, Spot spot) => Mix(color, new Vector3(Vector3.Dot(color, new(0.3f, 0.59f, 0.11f))), 0.2f + 0.3f
        * (1 - spot.Shade));

    public static Vector3 Eye(Spot spot)
    {
        var q = spot.At - Flesh.Centre - new Vector3(Flesh.EyeSide, Flesh.EyeHeight, Flesh.EyeAhead);
        var off = new Vector2(q.X, q.Y).Length();
        var white = Mix(Hex(0xAFA89C), Hex(0x97705F), Smooth(0.006f, 0.0105f, off));
        var iris = Mix(Hex(0x5C6E74), Hex(0x2E3A3E), Smooth(0.0035f, 0.0056f, off) + 0.3f * MathF.Sin(MathF.Atan2(q.Y, q.X) * 26));
        var color = Mix(iris, white, Smooth(0.0054f, 0.0061f, off));
        // the lid's shadow, and a glint
        return Mix(color, Hex(0x0B0C0D), Smooth(0.0027f, 0.0022f, off)) * (1 - 0.45f * Smooth(0.0005f, 0.0055f, q.Y))
            + new Vector3(0.5f) * Smooth(0.0011f, 0.0006f, new Vector2(q.X - 0.002f, q.Y - 0.0022f).Length());
    }
}
