namespace Lorvex.Platform;

// Vectors for generating the world: worked out number by number, in a fixed order, so that the result has the same bits
// everywhere. They turn into the System.Numerics types by themselves, for drawing and physics.

/// <summary>A place or direction on the map.</summary>
public record struct DetVec2(float X, float Y)
{
    // the usual one would print the sides of the sides of ...
    public override readonly string ToString() => $"<{X}, {Y}>";

    public static readonly DetVec2 Zero = default;

    public readonly float Length => MathF.Sqrt(X * X + Y * Y);

    /// <summary>One long; too short to have a direction: zero.</summary>
    public readonly DetVec2 Normalised => Length is > 1e-5f and var length ? this / length : default;

    /// <summary>A quarter turn from x toward y.</summary>
    public readonly DetVec2 Side => new(-Y, X);

    public static float Dot(DetVec2 a, DetVec2 b) => a.X * b.X + a.Y * b.Y;

    /// <summary>Positive if b lies from a in the direction from x toward y.</summary>
    public static float Cross(DetVec2 a, DetVec2 b) => a.X * b.Y - a.Y * b.X;

    public static float Distance(DetVec2 a, DetVec2 b) => (a - b).Length;

    /// <summary>From x toward y, in degrees.</summary>
    public readonly DetVec2 Turned(float degrees)
    {
        var angle = degrees * DetMath.ToRadians;
        var (sin, cos) = ((float)DetMath.Sin(angle), (float)DetMath.Cos(angle));
        return new(X * cos - Y * sin, X * sin + Y * cos);
    }

    public static DetVec2 operator +(DetVec2 a, DetVec2 b) => new(a.X + b.X, a.Y + b.Y);
    public static DetVec2 operator -(DetVec2 a, DetVec2 b) => new(a.X - b.X, a.Y - b.Y);
    public static DetVec2 operator -(DetVec2 a) => new(-a.X, -a.Y);
    public static DetVec2 operator *(DetVec2 a, float by) => new(a.X * by, a.Y * by);
    public static DetVec2 operator *(float by, DetVec2 a) => a * by;
    public static DetVec2 operator /(DetVec2 a, float by) => new(a.X / by, a.Y / by);
    public static implicit operator Vector2(DetVec2 a) => new(a.X, a.Y);
    public static implicit operator DetVec2(Vector2 a) => new(a.X, a.Y);
}

/// <summary>A place or direction in space.</summary>
public record struct DetVec3(float X, float Y, float Z)
{
    public override readonly string ToString() => $"<{X}, {Y}, {Z}>";

    public static readonly DetVec3 Up = new(0, 1, 0);

    public readonly float Length => MathF.Sqrt(X * X + Y * Y + Z * Z);

    /// <summary>One long; too short to have a direction: zero.</summary>
    public readonly DetVec3 Normalised => Length is > 1e-5f and var length ? this / length : default;

    public static float Dot(DetVec3 a, DetVec3 b) => a.X * b.X + a.Y * b.Y + a.Z * b.Z;
    public static DetVec3 Cross(DetVec3 a, DetVec3 b) => new(a.Y * b.Z - a.Z * b.Y, a.Z * b.X - a.X * b.Z, a.X * b.Y - a.Y * b.X);
    public static float Distance(DetVec3 a, DetVec3 b) => (a - b).Length;

    public static DetVec3 operator +(DetVec3 a, DetVec3 b) => new(a.X + b.X, a.Y + b.Y, a.Z + b.Z);
    public static DetVec3 operator -(DetVec3 a, DetVec3 b) => new(a.X - b.X, a.Y - b.Y, a.Z - b.Z);
    public static DetVec3 operator -(DetVec3 a) => new(-a.X, -a.Y, -a.Z);
    public static DetVec3 operator *(DetVec3 a, float by) => new(a.X * by, a.Y * by, a.Z * by);
    public static DetVec3 operator *(float by, DetVec3 a) => a * by;
    public static DetVec3 operator /(DetVec3 a, float by) => new(a.X / by, a.Y / by, a.Z / by);
    public static implicit operator Vector3(DetVec3 a) => new(a.X, a.Y, a.Z);
    public static implicit operator DetVec3(Vector3 a) => new(a.X, a.Y, a.Z);
}
