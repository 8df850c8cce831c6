namespace Lorvex.Platform;

/// <summary>
/// From the world to the screen, for row vectors; x right, y up, z away from the eye. Depth is 1 at the near plane and 0
/// at the far one, whether the driver counts from 0 or from -1.
/// </summary>
static class Projection
{
    public static Matrix4x4 ToView(Vector3 eye, Quaternion turn)
    {
        var back = Quaternion.Conjugate(turn);
        var matrix = Matrix4x4.CreateFromQuaternion(back);
        matrix.Translation = Vector3.Transform(-eye, back);
        return matrix;
    }

    public static Matrix4x4 Perspective(float fieldOfView, float aspect, float near, float far)
    {
        var scale = 1 / MathF.Tan(fieldOfView * Angles.ToRadians / 2);
        var matrix = new Matrix4x4 { M11 = scale / aspect, M22 = scale, M34 = 1 };
        (matrix.M33, matrix.M43) = Gpu.ReversedDepth
            ? (-near / (far - near), far * near / (far - near))
            : (-(far + near) / (far - near), 2 * far * near / (far - near));
        return matrix;
    }

    public static Matrix4x4 Orthographic(float width, float height, float near, float far)
    {
        var matrix = new Matrix4x4 { M11 = 2 / width, M22 = 2 / height, M44 = 1 };
        (matrix.M33, matrix.M43) = Gpu.ReversedDepth ? (-1 / (far - near), far / (far - near))
            : (-2 / (far - near), (far + near) / (far - near));
        return matrix;
    }

    /// <summary>Clip space to 0..1 in all three.</summary>
    public static Matrix4x4 ClipToTexture => Gpu.ReversedDepth
        ? Matrix4x4.CreateScale(0.5f, 0.5f, 1) * Matrix4x4.CreateTranslation(0.5f, 0.5f, 0)
        : Matrix4x4.CreateScale(0.5f) * Matrix4x4.CreateTranslation(0.5f, 0.5f, 0.5f);
}
