namespace Lorvex.Platform;

/// <summary>Soft noise over a plane, for shaking hands and rolling fields alike: 0..1, on average 0.5, the same bits everywhere.</summary>
public static class Perlin
{
    static readonly byte[] mixed = Mix();

    /// <summary>Features are about one across; whole numbers always give 0.5. Repeats after 256.</summary>
    public static float Noise(float x, float y)
    {
        var (left, low) = (MathF.Floor(x), MathF.Floor(y));
        var (u, v) = (x - left, y - low);
        // wrapped before it becomes a whole number, so that huge and negative places work too
        var column = (int)(left - 256 * MathF.Floor(left / 256));
        var row = (int)(low - 256 * MathF.Floor(low / 256));
        int a = mixed[column & 255], b = mixed[column + 1 & 255];

        var s = Fade(u);
        var t = Fade(v);
        var below = Mixed(Slope(a + row, u, v), Slope(b + row, u - 1, v), s);
        var above = Mixed(Slope(a + row + 1, u, v - 1), Slope(b + row + 1, u - 1, v - 1), s);
        return Math.Clamp(0.5f + Strength * Mixed(below, above, t), 0, 1);

        static float Fade(float t) => t * t * t * (t * (t * 6 - 15) + 10);
        static float Mixed(float from, float to, float t) => from + (to - from) * t;
    }

    /// <summary>Spreads the values over the whole of 0..1; only the rarest peaks are cut.</summary>
    const float Strength = 0.6f;

    const float Diagonal = 1.41421356f;

    static readonly (float X, float Y)[] slopes = [(1, 1), (-1, 1), (1, -1), (-1, -1), (Diagonal, 0), (-Diagonal, 0), (0, Diagonal),
        (0, -Diagonal)];

    /// <summary>
    /// The height above a corner's own slope, one of eight directions. Looked up: a processor can't guess its way through chance.
    /// </summary>
    static float Slope(int corner, float x, float y)
    {
        var slope = slopes[mixed[corner & 255] & 7];
        return slope.X * x + slope.Y * y;
    }

    /// <summary>The numbers 0 to 255, shuffled by a small generator of our own: the runtime's may change.</summary>
    static byte[] Mix()
    {
        var numbers = new byte[256];
        for (var i = 0; i < 256; i++) numbers[i] = (byte)i;
        var state = 1914u;
        for (var i = 255; i > 0; i--)
        {
            state = state * 1664525 + 1013904223;
            var other = (int)((state >> 16) % (uint)(i + 1));
            (numbers[i], numbers[other]) = (numbers[other], numbers[i]);
        }
        return numbers;
    }
}
