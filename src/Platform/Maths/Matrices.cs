namespace Lorvex.Platform;

/// <summary>Row vectors: <c>Vector3.Transform(point, matrix)</c>; <c>a * b</c> does a first.</summary>
public static class Matrices
{
    /// <summary>Scales, turns, then moves.</summary>
    public static Matrix4x4 Pose(Vector3 position, Quaternion rotation, Vector3 scale)
    {
        // three matrices multiplied would cost more, and nodes ask thousands of times a frame
        var turn = Matrix4x4.CreateFromQuaternion(rotation);
        return Matrix4x4.Create(turn.X * scale.X, turn.Y * scale.Y, turn.Z * scale.Z, new Vector4(position, 1));
    }

    extension(Matrix4x4 matrix)
    {
        /// <summary>Undoes it; what is squashed flat can't be undone and gives the identity.</summary>
        public Matrix4x4 Inverted => Matrix4x4.Invert(matrix, out var inverse) ? inverse : Matrix4x4.Identity;
    }
}
