namespace Lorvex.Platform;

/// <summary>
/// Chance, for the whole process and from any thread. What must come out the same again draws from a <c>new Random(seed)</c>.
/// </summary>
public static class Rand
{
    [ThreadStatic] static Random? repeated;

    static Random Source => repeated ?? Random.Shared;

    /// <summary>From now on this thread's chance is the same in each run: for tests.</summary>
    public static void Repeat(int seed) => repeated = new Random(seed);

    /// <summary>Somebody's own chance: his whole life long he draws from it, and nobody else does.</summary>
    public static Random Own() => new(Source.Next());

    /// <summary>0 up to but not 1.</summary>
    public static float Value => Source.NextSingle();

    public static float Range(float from, float to) => from + (to - from) * Value;

    /// <summary>A whole number, without the last one.</summary>
    public static int Range(int from, int before) => before > from ? Source.Next(from, before) : from;

    /// <summary>A direction.</summary>
    public static Vector3 OnSphere
    {
        get
        {
            var height = Range(-1f, 1f);
            var (sin, cos) = MathF.SinCos(Value * MathF.Tau);
            var radius = MathF.Sqrt(1 - height * height);
            return new Vector3(cos * radius, height, sin * radius);
        }
    }

    /// <summary>Anywhere in the ball of radius 1.</summary>
    public static Vector3 InSphere => OnSphere * MathF.Cbrt(Value);

    /// <summary>Anywhere in the circle of radius 1.</summary>
    public static Vector2 InDisc
    {
        get
        {
            var (sin, cos) = MathF.SinCos(Value * MathF.Tau);
            return new Vector2(cos, sin) * MathF.Sqrt(Value);
        }
    }
}
