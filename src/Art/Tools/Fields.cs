namespace Lorvex.Art;

/// <summary>
/// Soft shapes as distances: how far a point is from the surface, negative inside. Mix them with <see cref="Blend"/> and
/// <see cref="Cut"/>, add noise for folds and dents, and let <see cref="Surface"/> put a mesh on them.
/// </summary>
public static class Fields
{
    public static float Ball(Vector3 p, Vector3 centre, float radius) => Vector3.Distance(p, centre) - radius;

    /// <summary>Close to right near the surface, which is where it matters.</summary>
    public static float Egg(Vector3 p, Vector3 centre, Vector3 radii)
    {
        var k = (p - centre) / radii;
        var length = k.Length();
        return length < 1e-4f ? -MathF.Min(radii.X, MathF.Min(radii.Y, radii.Z)) : length * (length - 1) / (k / radii).Length();
    }

    /// <summary>A limb: round at both ends, thicker at one.</summary>
    public static float Limb(Vector3 p, Vector3 a, Vector3 b, float radiusA, float radiusB)
    {
        var along = b - a;
        var to = p - a;
        var t = Math.Clamp(Vector3.Dot(to, along) / along.LengthSquared(), 0, 1);
        return (to - along * t).Length() - (radiusA + (radiusB - radiusA) * t);
    }

    /// <summary>A box with rounded edges; <paramref name="half"/> is measured to the outside.</summary>
    public static float Box(Vector3 p, Vector3 centre, Vector3 half, float round = 0)
    {
        var q = Vector3.Abs(p - centre) - half + new Vector3(round);
        return Vector3.Max(q, Vector3.Zero).Length() + MathF.Min(MathF.Max(q.X, MathF.Max(q.Y, q.Z)), 0) - round;
    }

    /// <summary>Both, with the hollow between them filled over a width of <paramref name="soft"/>.</summary>
    public static float Blend(float a, float b, float soft)
    {
        var h = MathF.Max(soft - MathF.Abs(a - b), 0) / soft;
        return MathF.Min(a, b) - h * h * soft * 0.25f;
    }

    /// <summary>Only what both have, with a rounded edge.</summary>
    public static float Common(float a, float b, float soft = 0.0001f) => -Blend(-a, -b, soft);

    /// <summary>The first without the second.</summary>
    public static float Cut(float a, float without, float soft = 0.0001f) => Common(a, -without, soft);

    /// <summary>A skin of some thickness around the surface.</summary>
    public static float Shell(float a, float thickness) => MathF.Abs(a) - thickness / 2;

    /// <summary>Which way the distance grows: the normal at the surface.</summary>
    public static Vector3 Slope(Func<Vector3, float> field, Vector3 p, float step = 0.001f)
    {
        var (a, b) = (new Vector3(1, -1, -1), new Vector3(-1, -1, 1));
        var (c, d) = (new Vector3(-1, 1, -1), new Vector3(1, 1, 1));
        return (a * field(p + a * step) + b * field(p + b * step) + c * field(p + c * step) + d * field(p + d * step)).Normalised;
    }
}
