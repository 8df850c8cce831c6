namespace Lorvex.Platform;

/// <summary>A turned box in the world that gives what one walks on in it another area.</summary>
public readonly record struct NavBox(Vector3 Centre, Quaternion Rotation, Vector3 Size, int Area = 0)
{
    public Bounds Bounds
    {
        get
        {
            var turned = Matrix4x4.CreateFromQuaternion(Rotation) * Matrix4x4.CreateTranslation(Centre);
            return Bounds.Around(Vector3.Zero, Size).Transformed(turned);
        }
    }

    /// <summary>Is the point in it, or no farther away than this?</summary>
    public bool Holds(Vector3 point, float around = 0)
    {
        var local = Vector3.Transform(point - Centre, Quaternion.Conjugate(Rotation));
        var half = Vector3.Abs(Size) / 2;
        return (local - Vector3.Clamp(local, -half, half)).LengthSquared() <= around * around;
    }

    /// <summary>Does it leave no room for somebody who stands at this point?</summary>
    public bool Blocks(Vector3 feet, Walker walker)
    {
        const float OverSteps = 0.2f;
        for (var up = OverSteps; up < walker.Height; up += 0.5f)
            if (Holds(feet + new Vector3(0, up, 0), walker.Radius))
                return true;
        return false;
    }
}
