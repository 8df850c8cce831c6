namespace Lorvex.Platform;

/// <summary>
/// Arithmetic for whatever decides where something stands in the world: the same bits on every machine. The
/// processors and libraries of this world agree only on + - * / and the square root, so everything here is built from
/// those, one number at a time. Code that generates the world uses this and the Det types, never MathF or the lengths,
/// products and transforms of System.Numerics.
/// </summary>
public static class DetMath
{
    public const double ToRadians = Math.PI / 180;
    public const double ToDegrees = 180 / Math.PI;

    /// <summary>To the nearest, halves to even.</summary>
    public static float Round(float x) => MathF.Round(x);

    // ---- angles in radians; good for turns of up to a million ----

    public static float Sin(float x) => (float)Sin((double)x);
    public static float Cos(float x) => (float)Cos((double)x);
    public static float Tan(float x) => (float)(Sin((double)x) / Cos((double)x));

    public static double Sin(double x) => Wave(x, 0);
    public static double Cos(double x) => Wave(x, 1);

    public static float Atan2(float y, float x) => (float)Atan2((double)y, x);

    public static double Atan2(double y, double x)
    {
        if (x == 0 && y == 0) return 0;
        // always the flat angle, then the eighth of the circle it belongs to
        var steep = Math.Abs(y) > Math.Abs(x);
        var angle = steep ? Math.PI / 2 - Atan(Math.Abs(x) / Math.Abs(y)) : Atan(Math.Abs(y) / Math.Abs(x));
        if (x < 0) angle = Math.PI - angle;
        return y < 0 ? -angle : angle;
    }

    /// <summary>What lies a hair beyond -1..1, from rounding, counts as the end.</summary>
    public static float Acos(float x)
    {
        double near = Math.Clamp(x, -1, 1);
        return (float)Atan2(Math.Sqrt((1 - near) * (1 + near)), near);
    }

    public static float Asin(float x)
    {
        double near = Math.Clamp(x, -1, 1);
        return (float)Atan2(near, Math.Sqrt((1 - near) * (1 + near)));
    }

    // ---- powers ----

    public static float Exp(float x) => (float)Exp((double)x);
    public static float Log(float x) => (float)Log((double)x);

    /// <summary>A negative number can only be raised to a whole power.</summary>
    public static float Pow(float x, float power)
    {
        if (power == 0 || x == 1) return 1;
        if (x == 0) return power > 0 ? 0 : float.PositiveInfinity;
        if (x > 0) return (float)Exp(power * Log((double)x));
        if (power != Math.Floor(power)) return float.NaN;
        var size = (float)Exp(power * Log(-(double)x));
        return power % 2 == 0 ? size : -size;
    }

    public static double Exp(double x)
    {
        if (double.IsNaN(x)) return x;
        if (x > 709) return double.PositiveInfinity;
        if (x < -708) return 0;
        // 2^n times a small power, whose series ends soon
        var n = Math.Round(x * (1 / Ln2));
        var r = x - n * Ln2High - n * Ln2Low;
        var sum = 1.0;
        for (var i = 13; i > 0; i--) sum = 1 + sum * (r / i);
        return sum * BitConverter.Int64BitsToDouble((long)n + 1023 << 52);
    }

    public static double Log(double x)
    {
        if (!(x > 0)) return x == 0 ? double.NegativeInfinity : double.NaN;
        if (double.IsPositiveInfinity(x)) return x;
        var tiny = x < 1e-300;
        if (tiny) x *= 1L << 60;
        // x = m * 2^n with m near 1
        var bits = BitConverter.DoubleToInt64Bits(x);
        var n = (int)(bits >> 52) - 1023;
        var m = BitConverter.Int64BitsToDouble((bits & 0xFFFFFFFFFFFFF) | 1023L << 52);
        if (m > 1.4142135623730951)
        {
            m /= 2;
            n++;
        }
        var s = (m - 1) / (m + 1);
        var square = s * s;
        var sum = 0.0;
        for (var i = 21; i > 0; i -= 2) sum = sum * square + 1.0 / i;
        return 2 * s * sum + (tiny ? n - 60 : n) * Ln2;
    }

    const double Ln2 = 0.6931471805599453;
    const double Ln2High = 0.6931471803691238; // its last 21 bits are zero: a whole number times it is exact
    const double Ln2Low = 1.9082149292705877e-10;

    /// <summary>The sine, or the sine so many quarter turns later.</summary>
    static double Wave(double x, int quarters)
    {
        if (!double.IsFinite(x)) return double.NaN;
        // what is left of x after whole quarter turns; a quarter turn in two pieces, so that nothing is lost
        var n = Math.Round(x * (2 / Math.PI));
        var r = x - n * QuarterHigh - n * QuarterLow;
        var square = r * r;
        var quarter = (int)(n - 4 * Math.Floor(n / 4)) + quarters & 3;
        var wave = (quarter & 1) == 0
            ? r * (1 - square / 6 * (1 - square / 20 * (1 - square / 42 * (1 - square / 72
                * (1 - square / 110 * (1 - square / 156 * (1 - square / 210)))))))
            : 1 - square / 2 * (1 - square / 12 * (1 - square / 30 * (1 - square / 56 * (1 - square / 90
                * (1 - square / 132 * (1 - square / 182 * (1 - square / 240)))))));
        return quarter < 2 ? wave : -wave;
    }

    const double QuarterHigh = 1.5707963267341256; // its last 20 bits are zero
    const double QuarterLow = 6.077100506506192e-11;

    /// <summary>For 0..1.</summary>
    static double Atan(double x)
    {
        // halving the angle twice leaves a series that ends soon
        x /= 1 + Math.Sqrt(1 + x * x);
        x /= 1 + Math.Sqrt(1 + x * x);
        var square = x * x;
        var sum = 0.0;
        for (var i = 21; i > 0; i -= 2) sum = 1.0 / i - sum * square;
        return 4 * x * sum;
    }
}
