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

    // ---- angles in radians; good for turns of up to a million ----

    public static float Sin(float x) => (float)Sin((double)x);
    public static float Cos(float x) => (float)Cos((double)x);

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
