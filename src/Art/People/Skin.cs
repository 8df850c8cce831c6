using static Lorvex.Art.Paints;

namespace Lorvex.Art;

/// <summary>Faces, hands and eyes of men who sleep badly and wash seldom.</summary>
static class Skin
{
    static readonly Vector3 pale = Hex(0xB08A72), red = Hex(0x9C6654), dark = Hex(0x7C5444), hair = Hex(0x37302A), grime = Hex(0x4A3B2E);

    public static Vector3 Face(Spot spot, bool fair)
    {
        var q = spot.At - Flesh.Centre;
        var side = MathF.Abs(q.X);
        float Near(float x, float y, float z, float reach) => Smooth(reach, reach * 0.2f, Vector3.Distance(new Vector3(side, q.Y, q.Z), new(x, y, z)));

        var color = pale * (1 + Noise.Rough(spot.At * 45, 3) * 0.10f + Noise.Hills(spot.At * 420) * 0.03f);
        // blood near the surface: nose, cheeks, ears, lids
        color = Mix(color, red, 0.55f * Near(0, -0.030f, 0.105f, 0.030f) + 0.40f * Near(0.044f, -0.022f, 0.072f, 0.036f) + 0.5f * Near(0.078f, 0, -0.015f, 0.03f) + 0.35f * Near(0.032f, -0.006f, 0.088f, 0.020f));
        // tired below the eyes, dark in their corners
        color = Mix(color, dark, 0.40f * Near(0.027f, -0.012f, 0.086f, 0.015f) + 0.35f * Near(0.016f, 0.008f, 0.086f, 0.011f));
        // lips
        var lips = Smooth(1.15f, 0.8f, new Vector2(side / 0.0245f, (q.Y + 0.0625f) / 0.0092f).Length()) * (q.Z > 0.07f ? 1 : 0);
        color = Mix(color, Hex(0x8C5F50), lips * 0.6f);
        color *= 1 - 0.55f * Smooth(0.0016f, 0.0004f, MathF.Abs(q.Y + 0.0624f + side * 0.03f)) * (side < 0.022f && q.Z > 0.07f ? 1 : 0);
        // lashes, thicker above
        var (across, above) = ((side - Flesh.EyeSide) / 0.0132f, (q.Y - Flesh.EyeHeight + 0.0018f) / 0.0038f);
        color *= 1 - Smooth(1.5f, 1.02f, new Vector2(across, above).Length()) * (above > 0 ? 0.75f : 0.3f) * (q.Z > 0.05f ? 1 : 0);
        // three days of beard
        var beard = Smooth(-0.034f, -0.055f, q.Y - (side < 0.02f ? 0.006f : 0) - side * 0.25f + 0.012f) * Smooth(-0.125f, -0.105f, q.Y) * Smooth(-0.005f, 0.025f, q.Z) * (1 - lips);
        color = Mix(color, hair * (fair ? 1.5f : 1.1f), beard * (0.30f + 0.25f * Noise.Hills(spot.At * 700)));
        // brows, and hair cut short
        var brow = Smooth(0.0045f, 0.0020f, MathF.Abs(q.Y - 0.0265f + MathF.Pow((side - 0.034f) / 0.05f, 2) * 0.022f) + Noise.Hills(spot.At * 500) * 0.0012f) * Smooth(0.009f, 0.016f, side) * Smooth(0.058f, 0.044f, side) * (q.Z > 0.04f ? 1 : 0);
        color = Mix(color, hair * (fair ? 1.5f : 1), brow * (0.75f + 0.25f * Noise.Hills(new(q.X * 900, q.Y * 300, 0))));
        var line = 0.072f - Smooth(0.035f, 0.065f, side) * 0.020f - Smooth(0.06f, 0.0f, q.Z) * 0.062f - Smooth(-0.02f, -0.07f, q.Z) * 0.055f;
        var scalp = Smooth(line - 0.006f, line + 0.006f, q.Y + Noise.Hills(spot.At * 130) * 0.004f) * Smooth(0.95f, 1.15f, side < 0.068f ? 2 : new Vector2((q.Z + 0.011f) / 0.0185f, (q.Y + 0.004f) / 0.033f).Length());
        color = Mix(color, hair * (fair ? 1.4f : 1) * (1 + 0.4f * Noise.Hills(new(q.X * 500, q.Y * 260, q.Z * 500))), scalp * (0.80f + 0.14f * Noise.Rough(spot.At * 40, 2)));
        // soot and dried mud, most where a mask ends
        color = Mix(color, grime, Smooth(0.10f, 0.45f, Noise.Rough(spot.At * 34 + new Vector3(4), 4)) * 0.42f);
        color = Mix(color, grime, Smooth(0.35f, 1.1f, new Vector2(side / 0.062f, (q.Y - 0.005f) / 0.020f).Length()) * Smooth(0.035f, 0.022f, MathF.Abs(q.Y)) * (0.42f + Noise.Rough(spot.At * 60, 2) * 0.5f));
        return Dyes.Shaded(color, spot, 0.5f);
    }

    static readonly (Vector3 Tip, Vector3 Back)[] nails = [.. Nails()];

    static IEnumerable<(Vector3, Vector3)> Nails()
    {
        var along = (Figure.At("RightHandMiddle1") - Figure.At("RightHand")).Normalised;
        var back = Vector3.Cross(along, Vector3.UnitZ.OnPlane(along).Normalised);
        if (back.X < 0) back = -back;
        foreach (var finger in new[] { "Thumb", "Index", "Middle", "Ring", "Pinky" })
        {
            var (tip, before) = (Figure.At($"RightHand{finger}4"), Figure.At($"RightHand{finger}3"));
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
        return Dyes.Shaded(color, spot, 0.25f + 0.25f * below);
    }

    public static Vector3 Eye(Spot spot)
    {
        var q = spot.At - Flesh.Centre - new Vector3(Flesh.EyeSide, Flesh.EyeHeight, Flesh.EyeAhead);
        var off = new Vector2(q.X, q.Y).Length();
        var white = Mix(Hex(0xAFA89C), Hex(0x97705F), Smooth(0.006f, 0.0105f, off));
        var iris = Mix(Hex(0x5C6E74), Hex(0x2E3A3E), Smooth(0.0035f, 0.0056f, off) + 0.3f * MathF.Sin(MathF.Atan2(q.Y, q.X) * 26));
        var color = Mix(iris, white, Smooth(0.0054f, 0.0061f, off));
        // the lid's shadow, and a glint
        return Mix(color, Hex(0x0B0C0D), Smooth(0.0027f, 0.0022f, off)) * (1 - 0.45f * Smooth(0.0005f, 0.0055f, q.Y)) + new Vector3(0.5f) * Smooth(0.0011f, 0.0006f, new Vector2(q.X - 0.002f, q.Y - 0.0022f).Length());
    }
}
