namespace Lorvex.Platform;

/// <summary>What a game asks of directions and places. The right of something is <c>Vector3.Cross(up, forward)</c>.</summary>
public static class Vectors
{
    /// <summary>Shorter than this a vector has no direction.</summary>
    const float Nothing = 1e-5f;

    extension(Vector3 vector)
    {
        /// <summary>One long; a vector too short to have a direction gives zero.</summary>
        public Vector3 Normalised => vector.Length() is > Nothing and var length ? vector / length : Vector3.Zero;

        /// <summary>Without its height.</summary>
        public Vector3 Flat => vector with { Y = 0 };

        /// <summary>Where it points, in degrees: 0 is +z, 90 is +x.</summary>
        public float Heading => MathF.Atan2(vector.X, vector.Z) * Angles.ToDegrees;

        /// <summary>How far it looks down, -90..90 degrees.</summary>
        public float Pitch => MathF.Atan2(-vector.Y, vector.Flat.Length()) * Angles.ToDegrees;

        /// <summary>As logs tell it: "(12.03, 0.25, -85.00)".</summary>
        public string Told(string format = "0.00") =>
            $"({vector.X.ToString(format)}, {vector.Y.ToString(format)}, {vector.Z.ToString(format)})";

        /// <summary>A place that needn't be known better: "(12, 0, -85)".</summary>
        public string InMetres => vector.Told("0");
    }

    extension(Vector2 vector)
    {
        /// <summary>One long; a vector too short to have a direction gives zero.</summary>
        public Vector2 Normalised => vector.Length() is > Nothing and var length ? vector / length : Vector2.Zero;
    }

    /// <summary>The part of it that lies in the plane with this normal.</summary>
    public static Vector3 OnPlane(this Vector3 vector, Vector3 normal) =>
        normal.LengthSquared() is > Nothing * Nothing and var square ? vector - normal * (Vector3.Dot(vector, normal) / square) : vector;

    public static Vector3 Clamped(this Vector3 vector, float longest) =>
        vector.Length() is var length && length > longest ? vector * (longest / length) : vector;

    /// <summary>At most so many metres of the way.</summary>
    public static Vector3 Toward(Vector3 from, Vector3 to, float distance)
    {
        var left = Vector3.Distance(from, to);
        return left <= distance || left == 0 ? to : from + (to - from) * (distance / left);
    }

    /// <summary>0..180 degrees.</summary>
    public static float Angle(Vector3 from, Vector3 to) =>
        MathF.Atan2(Vector3.Cross(from, to).Length(), Vector3.Dot(from, to)) * Angles.ToDegrees;

    /// <summary>-180..180 degrees; positive as a turn about the axis: to the right about up.</summary>
    public static float SignedAngle(Vector3 from, Vector3 to, Vector3 axis) =>
        Vector3.Dot(Vector3.Cross(from, to), axis) < 0 ? -Angle(from, to) : Angle(from, to);

    /// <summary>Turns one direction toward another, t 0..1; the length goes along.</summary>
    public static Vector3 Slerp(Vector3 from, Vector3 to, float t)
    {
        t = Math.Clamp(t, 0, 1);
        var length = float.Lerp(from.Length(), to.Length(), t);
        // what has no direction yet takes the other's
        var start = from.Normalised == Vector3.Zero ? to.Normalised : from.Normalised;
        return Rotations.Slerp(Quaternion.Identity, Rotations.FromTo(from, to), t) * start * length;
    }
}
