namespace Lorvex.Tests;

public class DetMathTests
{
    public static TheoryData<string, Func<double, double>, Func<double, double>, double, double> Functions => new()
    {
        { "sin", DetMath.Sin, Math.Sin, -1e6, 1e6 },
        { "cos", DetMath.Cos, Math.Cos, -7, 7 },
        { "tan", x => DetMath.Tan((float)x), x => Math.Tan((float)x), -1.5, 1.5 },
        { "atan2", x => DetMath.Atan2(x, 3 - x), x => Math.Atan2(x, 3 - x), -50, 50 },
        { "acos", x => DetMath.Acos((float)x), x => Math.Acos((float)x), -1, 1 },
        { "asin", x => DetMath.Asin((float)x), x => Math.Asin((float)x), -1, 1 },
        { "exp", DetMath.Exp, Math.Exp, -80, 80 },
        { "log", DetMath.Log, Math.Log, 1e-6, 100 },
        { "power", x => DetMath.Pow((float)x, 2.3f), x => Math.Pow((float)x, 2.3f), 0, 40 },
        { "whole power of a negative", x => DetMath.Pow((float)x, 3), x => Math.Pow((float)x, 3), -20, 0 },
    };

    [Theory, MemberData(nameof(Functions))]
    public void IsExactEnough(string what, Func<double, double> own, Func<double, double> known, double from, double to)
    {
        for (var i = 0; i <= 20_000; i++)
        {
            var x = from + (to - from) * i / 20_000;
            var expected = known(x);
            var actual = own(x);
            Assert.True(Math.Abs(expected - actual) <= 1e-7 * Math.Max(Math.Abs(expected), 1e-2),
                $"{what} of {x}: {actual}, not {expected}");
        }
    }

    [Fact]
    public void EdgesAreNumbers()
    {
        Assert.Equal(0, DetMath.Acos(1.0000001f));
        Assert.Equal(0, DetMath.Atan2(0f, 0f));
        Assert.Equal(1, DetMath.Pow(0, 0));
        Assert.Equal(2, DetMath.Round(2.5f));
        Assert.Equal(float.NaN, DetMath.Pow(-2, 0.5f));
    }

    /// <summary>
    /// The worlds of server and players are worked out apart and must agree in every bit: on another processor, with
    /// another compiler, in another year. If this number changes on purpose, every map changes.
    /// </summary>
    [Fact]
    public void SameBitsEverywhere()
    {
        var hash = 14695981039346656037;
        void Add(float value) => hash = (hash ^ BitConverter.SingleToUInt32Bits(value)) * 1099511628211;

        for (var i = 0; i < 5000; i++)
        {
            var (a, b) = (i * 0.37f - 900, 2000 - i * 1.13f);
            foreach (var value in (float[])[DetMath.Sin(a), DetMath.Cos(b), DetMath.Tan(a), DetMath.Atan2(a, b),
                DetMath.Acos(a / 1000), DetMath.Exp(a / 50),
                         DetMath.Log(MathF.Abs(b) + 1), DetMath.Pow(MathF.Abs(a), b / 1000), Perlin.Noise(a, b)]) Add(value);

            var turn = DetQuat.Euler(a, b, i) * DetQuat.Look(new(a, b, i), DetVec3.Up);
            var place = DetMatrix.Pose(new(a, 1, b), turn, new(1, 2, 3)).Inverted.Point(new(b, a, 7));
            Add(place.X);
            Add(place.Y);
            Add(place.Z);
        }
        Assert.Equal(15602850515921316770UL, hash);
    }

    [Fact]
    public void TurnsLikeTheOrdinaryOnes()
    {
        foreach (var (pitch, yaw, roll) in new[] { (20f, 130f, -40f), (-80, 300, 10), (0, 180, 0), (170, 5, 90) })
        {
            Assert.True(Rotations.Angle(Rotations.Euler(pitch, yaw, roll), DetQuat.Euler(pitch, yaw, roll)) < 0.01f);
            var forward = Rotations.Euler(pitch, yaw, roll).Forward;
            Assert.True(Rotations.Angle(Rotations.Look(forward, Vector3.UnitY), DetQuat.Look(forward, DetVec3.Up)) < 0.1f);
            var pose = DetMatrix.Pose(new(1, 2, 3), DetQuat.Euler(pitch, yaw, roll), new(1, 2, 0.5f));
            var known = Matrices.Pose(new(1, 2, 3), Rotations.Euler(pitch, yaw, roll), new(1, 2, 0.5f));
            Assert.True(Vector3.Distance(pose.Point(new(4, 5, 6)), Vector3.Transform(new(4, 5, 6), known)) < 1e-4f);
            Assert.True(Vector3.Distance((pose * pose.Inverted).Point(new(4, 5, 6)), new(4, 5, 6)) < 1e-4f);
        }
        Assert.True(Rotations.Angle(Rotations.Look(Vector3.UnitY), DetQuat.Look(DetVec3.Up, DetVec3.Up)) < 0.01f);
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
        foreach (var far in new[] { 1e9f, -1e9f, 3e20f, -300.5f }) Assert.InRange(Perlin.Noise(far, far), 0, 1);
        Assert.Equal(Perlin.Noise(-0.25f, -0.5f), Perlin.Noise(255.75f, 255.5f));
    }
}
