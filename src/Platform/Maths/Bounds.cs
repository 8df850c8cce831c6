namespace Lorvex.Platform;

/// <summary>A box along the axes. The default one is a point at the origin; start from <see cref="None"/> to gather points.</summary>
public record struct Bounds(Vector3 Min, Vector3 Max)
{
    /// <summary>Holds nothing; grows to whatever is added.</summary>
    public static readonly Bounds None = new(new Vector3(float.MaxValue), new Vector3(float.MinValue));

    public static Bounds Around(Vector3 centre, Vector3 size) => new(centre - size / 2, centre + size / 2);

    public static Bounds Of(ReadOnlySpan<Vector3> points)
    {
        var bounds = None;
        foreach (var point in points) bounds.Add(point);
        return bounds;
    }

    public readonly Vector3 Centre => (Min + Max) / 2;
    public readonly Vector3 Size => Max - Min;
    public readonly bool Empty => Min.X > Max.X;

    public void Add(Vector3 point)
    {
        Min = Vector3.Min(Min, point);
        Max = Vector3.Max(Max, point);
    }

    public void Add(Bounds other)
    {
        Min = Vector3.Min(Min, other.Min);
        Max = Vector3.Max(Max, other.Max);
    }

    public readonly bool Contains(Vector3 point) => Vector3.Clamp(point, Min, Max) == point;

    public readonly bool Touches(Bounds other) =>
        Min.X <= other.Max.X && Max.X >= other.Min.X && Min.Y <= other.Max.Y && Max.Y >= other.Min.Y && Min.Z <= other.Max.Z
            && Max.Z >= other.Min.Z;

    public readonly Bounds Grown(float by) => new(Min - new Vector3(by), Max + new Vector3(by));

    /// <summary>The box around this one after it was moved, turned and scaled.</summary>
    public readonly Bounds Transformed(in Matrix4x4 matrix)
    {
        if (Empty) return this;
        var half = Size / 2;
        var centre = Vector3.Transform(Centre, matrix);
        var reach = (Vector4.Abs(matrix.X) * half.X + Vector4.Abs(matrix.Y) * half.Y + Vector4.Abs(matrix.Z) * half.Z).AsVector3();
        return new Bounds(centre - reach, centre + reach);
    }
}
