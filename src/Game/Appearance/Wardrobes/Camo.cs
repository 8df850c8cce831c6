namespace Lorvex;

/// <summary>The camouflage of a squad, printed on cloth over its folds: squares, or for the Legion blots that run together.</summary>
public sealed record Camo(int Side, int Squad) : Dye(Side, Squad)
{
    internal static readonly Color[] MM14 = [Color.Hex(0x7D7A5A), Color.Hex(0x545A3C), Color.Hex(0x6A5A40), Color.Hex(0x2E3224)],
        EMR = [Color.Hex(0x7B8062), Color.Hex(0x414C33), Color.Hex(0x5C4B37), Color.Hex(0x25271E)],
        Multi = [Color.Hex(0xB3A383), Color.Hex(0x8A7656), Color.Hex(0x6D7050), Color.Hex(0x4E4232), Color.Hex(0xC9BC9C)];

    /// <summary>Where in the noise, 0..1, each next colour begins.</summary>
    internal static readonly float[] Squares = [0.4f, 0.52f, 0.62f], Blots = [0.36f, 0.47f, 0.56f, 0.66f];

    /// <summary>The width of a picture on which patterns are as large as they are meant to be.</summary>
    internal const float Wide = 1024;

    /// <summary>Pixels along a square there.</summary>
    const float Square = 6;

    /// <summary>Pixels along each patch of one colour.</summary>
    internal int Block(int width) => Side == 0 && Squad == 1 ? 2 : Math.Max(1, (int)MathF.Round(width / Wide * Square));

    protected override void Soak(byte[] pixels, int width)
    {
        var (colors, seed) = Side != 0 ? (Bands(EMR, Squares), Squad * 5 + 11)
            : Squad == 1 ? (Bands(Multi, Blots), 21) : (Bands(MM14, Squares), Squad + 3);
        var block = Block(width);
        var mean = MeanLight(pixels);
        var height = pixels.Length / 4 / width;
        for (var top = 0; top < height; top += block)
            for (var left = 0; left < width; left += block)
            {
                var printed = colors[(int)(Math.Clamp(Noise3(left, top, seed, width / Wide), 0, 1) * 255)].ToVector().AsVector3();
                for (var y = top; y < Math.Min(top + block, height); y++)
                    for (var x = left; x < Math.Min(left + block, width); x++)
                    {
                        var pixel = y * width + x;
                        Set(pixels, pixel, printed * Math.Clamp(0.55f * Light(pixels, pixel) / mean + 0.45f, 0.35f, 1.6f));
                    }
            }
    }

    // ---- noise ----

    /// <summary>0..1, always the same for these three.</summary>
    internal static float Hash(int x, int y, int seed)
    {
        unchecked
        {
            var mixed = (uint)x * 374761393 + (uint)y * 668265263 + (uint)seed * 1442695041;
            mixed = (mixed ^ mixed >> 13) * 1274126177;
            return (mixed >> 16 ^ mixed & 0xFFFF) / 65535f;
        }
    }

    /// <summary>Smooth between whole numbers.</summary>
    internal static float VNoise(float x, float y, int seed)
    {
        var (left, low) = ((int)MathF.Floor(x), (int)MathF.Floor(y));
        var across = Smooth.Step(x - left);
        return float.Lerp(float.Lerp(Hash(left, low, seed), Hash(left + 1, low, seed), across),
            float.Lerp(Hash(left, low + 1, seed), Hash(left + 1, low + 1, seed), across), Smooth.Step(y - low));
    }

    /// <summary>Coarse, middle and fine ones together, at a pixel.</summary>
    internal static float Noise3(float x, float y, int seed, float scale) => 0.55f * VNoise(x / (70 * scale), y / (70 * scale), seed)
        + 0.3f * VNoise(x / (26 * scale), y / (26 * scale), seed + 7) + 0.15f * VNoise(x / (9 * scale), y / (9 * scale), seed + 13);

    /// <summary>A colour for each of 256 values.</summary>
    internal static Color[] Bands(Color[] colors, float[] limits) => [.. Enumerable.Range(0, 256)
        .Select(value => colors[Math.Min(limits.TakeWhile(limit => value / 255f >= limit).Count(), colors.Length - 1)])];
}
