namespace Lorvex.Platform;

/// <summary>How the values of two touching things become one; of two different wishes the higher number wins.</summary>
public enum Combine { Average, Least, Greatest }

/// <summary>How a surface holds and bounces. Shared by whoever uses it.</summary>
public sealed record PhysicsMaterial
{
    /// <summary>Holds what stands still.</summary>
    public float StaticFriction { get; set; } = 0.6f;

    /// <summary>Slows what slides.</summary>
    public float Friction { get; set; } = 0.6f;

    /// <summary>0 stays down, 1 comes back as fast as it came.</summary>
    public float Bounce { get; set; }

    public Combine FrictionCombine { get; set; }
    public Combine BounceCombine { get; set; }

    /// <summary>For colliders without one of their own.</summary>
    public static readonly PhysicsMaterial Usual = new();

    internal static float Mix(float a, Combine combineA, float b, Combine combineB) =>
        (Combine)Math.Max((int)combineA, (int)combineB) switch
    {
        Combine.Average => (a + b) / 2,
        Combine.Least => MathF.Min(a, b),
        _ => MathF.Max(a, b),
    };
}
