namespace Lorvex.Platform;

/// <summary>Row vectors: <c>Vector3.Transform(point, matrix)</c>; <c>a * b</c> does a first.</summary>
public static class Matrices
{
    /// <summary>Scales, turns, then moves.</summary>
    public static Matrix4x4 Pose(Vector3 position, Quaternion rotation, Vector3 scale) =>
        Matrix4x4.CreateScale(scale) * Matrix4x4.CreateFromQuaternion(rotation) * Matrix4x4.CreateTranslation(position);

    public static Matrix4x4 Pose(Vector3 position, Quaternion rotation) => Pose(position, rotation, Vector3.One);

    extension(Matrix4x4 matrix)
    {
        /// <summary>Undoes it; what is squashed flat can't be undone and gives the identity.</summary>
        public Matrix4x4 Inverted => Matrix4x4.Invert(matrix, out var inverse) ? inverse : Matrix4x4.Identity;
    }
}
