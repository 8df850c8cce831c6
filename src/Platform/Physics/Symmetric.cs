using System.Runtime.CompilerServices;

namespace Lorvex.Platform;

/// <summary>A 3 x 3 matrix that equals its mirror image: masses and inertias are such.</summary>
readonly struct Symmetric(float xx, float xy, float xz, float yy, float yz, float zz)
{
    readonly float xx = xx, xy = xy, xz = xz, yy = yy, yz = yz, zz = zz;

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static Vector3 operator *(in Symmetric m, Vector3 v) => new(
        m.xx * v.X + m.xy * v.Y + m.xz * v.Z,
        m.xy * v.X + m.yy * v.Y + m.yz * v.Z,
        m.xz * v.X + m.yz * v.Y + m.zz * v.Z);

    public static Symmetric operator +(in Symmetric a, in Symmetric b) =>
        new(a.xx + b.xx, a.xy + b.xy, a.xz + b.xz, a.yy + b.yy, a.yz + b.yz, a.zz + b.zz);

    /// <summary>Adds to the diagonal.</summary>
    public static Symmetric operator +(in Symmetric a, float value) => new(a.xx + value, a.xy, a.xz, a.yy + value, a.yz, a.zz + value);

    /// <summary>How much a push at the end of an arm moves that end by turning the body.</summary>
    public static Symmetric Lever(Vector3 arm, in Symmetric inertia)
    {
        // columns of the arm's cross matrix, through the inertia and back
        var x = inertia * new Vector3(0, arm.Z, -arm.Y);
        var y = inertia * new Vector3(-arm.Z, 0, arm.X);
        var z = inertia * new Vector3(arm.Y, -arm.X, 0);
        return new Symmetric(
            arm.Z * x.Y - arm.Y * x.Z,
            arm.Z * y.Y - arm.Y * y.Z,
            arm.Z * z.Y - arm.Y * z.Z,
            arm.X * y.Z - arm.Z * y.X,
            arm.X * z.Z - arm.Z * z.X,
            arm.Y * z.X - arm.X * z.Y);
    }

    public Symmetric Inverse()
    {
        var (a, b, c) = (yy * zz - yz * yz, xz * yz - xy * zz, xy * yz - xz * yy);
        var determinant = xx * a + xy * b + xz * c;
        var scale = MathF.Abs(determinant) > 1e-30f ? 1 / determinant : 0;
        return new Symmetric(a * scale, b * scale, c * scale, (xx * zz - xz * xz) * scale, (xy * xz - xx * yz) * scale,
            (xx * yy - xy * xy) * scale);
    }
}
