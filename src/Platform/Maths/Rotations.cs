namespace Lorvex.Platform;

/// <summary>
/// Rotations as designers think of them: degrees, x right, y up, z forward, left-handed. Positive pitch looks down,
/// positive yaw turns right, positive roll lifts the right side. <c>a * b</c> turns by b first, <c>rotation * vector</c>
/// turns a vector.
/// </summary>
public static class Rotations
{
    extension(Quaternion rotation)
    {
        public Vector3 Forward => Vector3.Transform(Vector3.UnitZ, rotation);
        public Vector3 Up => Vector3.Transform(Vector3.UnitY, rotation);
        public Vector3 Right => Vector3.Transform(Vector3.UnitX, rotation);

        /// <summary>Undoes it.</summary>
        public Quaternion Inverted => Quaternion.Conjugate(rotation);

        public static Vector3 operator *(Quaternion turn, Vector3 vector) => Vector3.Transform(vector, turn);
    }

    /// <summary>Roll about z first, then pitch about x, then yaw about y, in degrees.</summary>
    public static Quaternion Euler(float pitch, float yaw, float roll) =>
        Quaternion.CreateFromYawPitchRoll(yaw * Angles.ToRadians, pitch * Angles.ToRadians, roll * Angles.ToRadians);

    public static Quaternion Euler(Vector3 degrees) => Euler(degrees.X, degrees.Y, degrees.Z);

    /// <summary>The angles that <see cref="Euler(Vector3)"/> takes, each 0..360.</summary>
    public static Vector3 ToEuler(this Quaternion rotation)
    {
        var right = rotation.Right;
        var up = rotation.Up;
        var forward = rotation.Forward;
        var level = MathF.Sqrt(right.Y * right.Y + up.Y * up.Y);
        var pitch = MathF.Atan2(-forward.Y, level);
        // straight up or down, yaw and roll are the same turn: call all of it yaw
        var (yaw, roll) = level > 1e-5f
            ? (MathF.Atan2(forward.X, forward.Z), MathF.Atan2(right.Y, up.Y))
            : (MathF.Atan2(-right.Z, right.X), 0);
        return new Vector3(Angles.Wrap(pitch * Angles.ToDegrees), Angles.Wrap(yaw * Angles.ToDegrees),
            Angles.Wrap(roll * Angles.ToDegrees));
    }

    /// <summary>A turn about an axis, in degrees.</summary>
    public static Quaternion Around(Vector3 axis, float degrees) =>
        Quaternion.CreateFromAxisAngle(axis.Normalised, degrees * Angles.ToRadians);

    /// <summary>Looks along a direction, as upright as it can. No direction: no turn.</summary>
    public static Quaternion Look(Vector3 forward, Vector3 up)
    {
        var z = forward.Normalised;
        if (z == Vector3.Zero) return Quaternion.Identity;
        var x = Vector3.Cross(up, z).Normalised;
        if (x == Vector3.Zero) return FromTo(Vector3.UnitZ, z);
        var y = Vector3.Cross(z, x);
        return Quaternion.CreateFromRotationMatrix(new Matrix4x4(x.X, x.Y, x.Z, 0, y.X, y.Y, y.Z, 0, z.X, z.Y, z.Z, 0, 0, 0, 0, 1));
    }

    public static Quaternion Look(Vector3 forward) => Look(forward, Vector3.UnitY);

    /// <summary>The shortest turn from one direction to another.</summary>
    public static Quaternion FromTo(Vector3 from, Vector3 to)
    {
        (from, to) = (from.Normalised, to.Normalised);
        if (from == Vector3.Zero || to == Vector3.Zero) return Quaternion.Identity;
        // built from the half-way direction, which stays exact however small the turn is
        var half = (from + to).Normalised;
        if (half != Vector3.Zero) return Quaternion.Normalize(new Quaternion(Vector3.Cross(from, half), Vector3.Dot(from, half)));
        var side = Vector3.Cross(from, Vector3.UnitX).Normalised;
        return new Quaternion(side != Vector3.Zero ? side : Vector3.UnitY, 0);
    }

    /// <summary>The shorter way, t 0..1.</summary>
    public static Quaternion Slerp(Quaternion from, Quaternion to, float t) => SlerpBeyond(from, to, Math.Clamp(t, 0, 1));

    /// <summary>The same, but t may lead past either end.</summary>
    public static Quaternion SlerpBeyond(Quaternion from, Quaternion to, float t) => Quaternion.Normalize(Quaternion.Slerp(from, to, t));

    /// <summary>At most so many degrees of the way.</summary>
    public static Quaternion Toward(Quaternion from, Quaternion to, float degrees)
    {
        var angle = Angle(from, to);
        return angle <= degrees ? to : SlerpBeyond(from, to, degrees / angle);
    }

    /// <summary>How far apart, 0..180 degrees.</summary>
    public static float Angle(Quaternion a, Quaternion b)
    {
        var between = a.Inverted * b;
        return 2 * MathF.Atan2(new Vector3(between.X, between.Y, between.Z).Length(), MathF.Abs(between.W)) * Angles.ToDegrees;
    }

    /// <summary>Splits it so that <c>rotation = swing * twist</c>: the twist turns about the axis, the swing tilts it.</summary>
    public static (Quaternion Swing, Quaternion Twist) Split(this Quaternion rotation, Vector3 axis)
    {
        axis = axis.Normalised;
        var along = axis * Vector3.Dot(new Vector3(rotation.X, rotation.Y, rotation.Z), axis);
        var twist = new Quaternion(along, rotation.W);
        // half a turn across the axis has no twist to speak of
        if (twist.Length() < 1e-6f) return (rotation, Quaternion.Identity);
        twist = Quaternion.Normalize(twist);
        return (rotation * twist.Inverted, twist);
    }
}
