namespace Lorvex.Platform;

// Vectors, turns and matrices for generating the world: worked out number by number, in a fixed order, so that the
// result has the same bits everywhere. They turn into the System.Numerics types by themselves, for drawing and physics.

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

    public static readonly DetVec3 Zero = default;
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

/// <summary>A turn; the same conventions as <see cref="Rotations"/>.</summary>
public record struct DetQuat(float X, float Y, float Z, float W)
{
    public override readonly string ToString() => $"<{X}, {Y}, {Z}, {W}>";

    public static readonly DetQuat Identity = new(0, 0, 0, 1);

    public static DetQuat Around(DetVec3 axis, float degrees)
    {
        var half = degrees * DetMath.ToRadians / 2;
        var along = axis.Normalised * (float)DetMath.Sin(half);
        return new(along.X, along.Y, along.Z, (float)DetMath.Cos(half));
    }

    /// <summary>Roll about z first, then pitch about x, then yaw about y, in degrees.</summary>
    public static DetQuat Euler(float pitch, float yaw, float roll) =>
        Around(new(0, 1, 0), yaw) * Around(new(1, 0, 0), pitch) * Around(new(0, 0, 1), roll);

    /// <summary>Looks along a direction, as upright as it can. No direction: no turn.</summary>
    public static DetQuat Look(DetVec3 forward, DetVec3 up)
    {
        var z = forward.Normalised;
        if (z == DetVec3.Zero) return Identity;
        var x = DetVec3.Cross(up, z).Normalised;
        // straight along "up": tip over from the horizontal
        if (x == DetVec3.Zero) x = DetVec3.Cross(DetVec3.Up, z).Normalised is var side && side != DetVec3.Zero ? side : new(1, 0, 0);
        var y = DetVec3.Cross(z, x);

        // from the largest of the four parts, so that nothing is divided by next to nothing
        var w4 = 1 + x.X + y.Y + z.Z;
        var x4 = 1 + x.X - y.Y - z.Z;
        var y4 = 1 - x.X + y.Y - z.Z;
        var z4 = 1 - x.X - y.Y + z.Z;
        var most = Math.Max(Math.Max(w4, x4), Math.Max(y4, z4));
        var by = 0.5f / MathF.Sqrt(most);
        if (most == w4) return new((y.Z - z.Y) * by, (z.X - x.Z) * by, (x.Y - y.X) * by, most * by);
        if (most == x4) return new(most * by, (x.Y + y.X) * by, (z.X + x.Z) * by, (y.Z - z.Y) * by);
        if (most == y4) return new((x.Y + y.X) * by, most * by, (y.Z + z.Y) * by, (z.X - x.Z) * by);
        return new((z.X + x.Z) * by, (y.Z + z.Y) * by, most * by, (x.Y - y.X) * by);
    }

    /// <summary>Turns by b first.</summary>
    public static DetQuat operator *(DetQuat a, DetQuat b) => new(
        a.W * b.X + a.X * b.W + a.Y * b.Z - a.Z * b.Y,
        a.W * b.Y - a.X * b.Z + a.Y * b.W + a.Z * b.X,
        a.W * b.Z + a.X * b.Y - a.Y * b.X + a.Z * b.W,
        a.W * b.W - a.X * b.X - a.Y * b.Y - a.Z * b.Z);

    public static DetVec3 operator *(DetQuat turn, DetVec3 vector)
    {
        var axis = new DetVec3(turn.X, turn.Y, turn.Z);
        var across = DetVec3.Cross(axis, vector) * 2;
        return vector + across * turn.W + DetVec3.Cross(axis, across);
    }

    public static implicit operator Quaternion(DetQuat a) => new(a.X, a.Y, a.Z, a.W);
    public static implicit operator DetQuat(Quaternion a) => new(a.X, a.Y, a.Z, a.W);
}

/// <summary>Where the three axes and the origin go.</summary>
public record struct DetMatrix(DetVec3 X, DetVec3 Y, DetVec3 Z, DetVec3 Origin)
{
    public override readonly string ToString() => $"{X} {Y} {Z} {Origin}";

    public static readonly DetMatrix Identity = new(new(1, 0, 0), new(0, 1, 0), new(0, 0, 1), default);

    /// <summary>Scales, turns, then moves.</summary>
    public static DetMatrix Pose(DetVec3 position, DetQuat rotation, DetVec3 scale) => new(
        rotation * new DetVec3(scale.X, 0, 0), rotation * new DetVec3(0, scale.Y, 0), rotation * new DetVec3(0, 0, scale.Z), position);

    public readonly DetVec3 Point(DetVec3 point) => Direction(point) + Origin;
    public readonly DetVec3 Direction(DetVec3 direction) => X * direction.X + Y * direction.Y + Z * direction.Z;

    /// <summary>Undoes it; what is squashed flat can't be undone and gives the identity.</summary>
    public readonly DetMatrix Inverted
    {
        get
        {
            var (a, b, c) = (DetVec3.Cross(Y, Z), DetVec3.Cross(Z, X), DetVec3.Cross(X, Y));
            var volume = DetVec3.Dot(X, a);
            if (volume == 0) return Identity;
            var back = new DetMatrix(new DetVec3(a.X, b.X, c.X) / volume, new DetVec3(a.Y, b.Y, c.Y) / volume,
                new DetVec3(a.Z, b.Z, c.Z) / volume, default);
            return back with { Origin = -back.Direction(Origin) };
        }
    }

    /// <summary>Does a first, as matrices of System.Numerics do.</summary>
    public static DetMatrix operator *(DetMatrix a, DetMatrix b) =>
        new(b.Direction(a.X), b.Direction(a.Y), b.Direction(a.Z), b.Point(a.Origin));

    public static implicit operator Matrix4x4(DetMatrix m) =>
        new(m.X.X, m.X.Y, m.X.Z, 0, m.Y.X, m.Y.Y, m.Y.Z, 0, m.Z.X, m.Z.Y, m.Z.Z, 0, m.Origin.X, m.Origin.Y, m.Origin.Z, 1);

    public static implicit operator DetMatrix(Matrix4x4 m) =>
        new(new(m.M11, m.M12, m.M13), new(m.M21, m.M22, m.M23), new(m.M31, m.M32, m.M33), new(m.M41, m.M42, m.M43));
}
