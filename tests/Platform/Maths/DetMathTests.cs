/*
 * Holds the game's own sine, cosine, arctangent and noise against the platform's maths, against a
 * hash of their exact bits, and against the range and spread that noise must have. The first check
 * allows a small error, while the hash allows none.
 */
namespace Lorvex.Tests;

public class DetMathTests
{
    /// <summary>
    /// Each row has a name, our function, the known one and the range to walk. The atan2 row feeds
    /// x and 3 - x, so a single number moves the point along a slanting line.
    /// </summary>
    public static TheoryData<string, Func<double, double>, Func<double, double>, double, double> Functions => new()
    {
        { "sin", DetMath.Sin, Math.Sin, -1e6, 1e6 },
        { "cos", DetMath.Cos, Math.Cos, -7, 7 },
        { "atan2", x => DetMath.Atan2(x, 3 - x), x => Math.Atan2(x, 3 - x), -50, 50 },
    };

    [Theory, MemberData(nameof(Functions))]
    public void IsExactEnough(string what, Func<double, double> own, Func<double, double> known, double from, double to)
    {
        for (var i = 0; i <= 20_000; i++)
        {
            var x = from + (to - from) * i / 20_000;
            var expected = known(x);
            var actual = own(x);
            // The error may be a 1e-7th of the expected value, but near zero the floor of 0.01
            // takes over, so that an expected 0 still allows 1e-9.
            Assert.True(Math.Abs(expected - actual) <= 1e-7 * Math.Max(Math.Abs(expected), 1e-2),
                $"{what} of {x}: {actual}, not {expected}");
        }
    }

    [Fact]
    public void NowhereLiesStraightAhead() => Assert.Equal(0, DetMath.Atan2(0f, 0f));

    /// <summary>
    /// The worlds of server and players are worked out apart and must agree in every bit: on another processor, with
    /// another compiler, in another year. If this number changes on purpose, every map changes.
    /// </summary>
    [Fact]
    public void SameBitsEverywhere()
    {
        var hash = 14695981039346656037;
        // Takes the raw bits, so even 0 and -0 differ. Multiplying after each value makes the
        // order count too: swapping two calls changes the result.
        void Add(float value) => hash = (hash ^ BitConverter.SingleToUInt32Bits(value)) * 1099511628211;

        for (var i = 0; i < 5000; i++)
        {
            var (a, b) = (i * 0.37f - 900, 2000 - i * 1.13f);
            foreach (var value in (float[])[DetMath.Sin(a), DetMath.Cos(b), DetMath.Atan2(a, b), Perlin.Noise(a, b)]) Add(value);
            var place = new DetVec2(a, b).Turned(i).Normalised;
            Add(place.X);
            Add(place.Y);
        }
        Assert.Equal(12048764100262929517UL, hash);
    }

    [Fact]
    public void NoiseIsSmoothAndEven()
    {
        var sum = 0.0;
        var low = 0;
        var high = 0;
        var below = 1f;
        var above = 0f;
        const int Samples = 400_000;
        for (var i = 0; i < Samples; i++)
        {
            var (x, y) = (i * 0.317f - 50_000, i * 0.0713f - 9000);
            var value = Perlin.Noise(x, y);
            sum += value;
            below = Math.Min(below, value);
            above = Math.Max(above, value);
            if (value < 0.3f) low++;
            if (value > 0.7f) high++;
            Assert.InRange(Perlin.Noise(x + 1 / 64f, y) - value, -0.05f, 0.05f);
        }
        Assert.Equal(0.5, sum / Samples, 0.01);
        Assert.InRange(below, 0, 0.1f);
        Assert.InRange(above, 0.9f, 1);
        Assert.True(low > Samples / 20 && high > Samples / 20, $"{low} {high} {below} {above}");
        // 3e20 is far beyond what an int or a long can hold, so a plain cast to a grid cell would
        // not do here.
        foreach (var far in new[] { 1e9f, -1e9f, 3e20f, -300.5f }) Assert.InRange(Perlin.Noise(far, far), 0, 1);
        // The noise repeats every 256 units, below zero as well: -0.25 + 256 = 255.75 and -0.5 +
        // 256 = 255.5.
        Assert.Equal(Perlin.Noise(-0.25f, -0.5f), Perlin.Noise(255.75f, 255.5f));
    }
}
