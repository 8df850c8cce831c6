using Jitter2.Collision;
using Jitter2.LinearMath;

namespace Lorvex.Platform;

/// <summary>What two convex shapes have to do with one another; the first stands, the second comes.</summary>
static class Closeness
{
    public static bool Contains(in Solid solid, Vector3 localPoint) => NarrowPhase.PointTest(solid, localPoint);

    public static bool Overlap<T>(in T standing, in Pose at, in Solid other, in Pose place) where T : ISupportMappable =>
        NarrowPhase.Overlap(standing, other, at.Rotation, place.Rotation, at.Position, place.Position);

    /// <summary>Where a moving shape first touches; the normal points at it. What overlaps from the start isn't met.</summary>
    public static bool Sweep<T>(in T standing, in Pose at, in Solid moving, in Pose start, Vector3 direction, float length,
        out Vector3 point, out Vector3 normal, out float distance, out bool inside) where T : ISupportMappable
    {
        point = default;
        normal = default;
        inside = false;
        if (!NarrowPhase.Sweep(standing, moving, at.Rotation, start.Rotation, at.Position, start.Position, JVector.Zero, direction,
                out var touched, out _, out var away, out distance)) return false;
        if (distance <= 0 || away == JVector.Zero)
        {
            inside = true;
            return false;
        }
        point = touched;
        normal = away;
        return distance <= length;
    }

    /// <summary>The shortest move that frees the second shape.</summary>
    public static bool WayOut<T>(in T standing, in Pose at, in Solid other, in Pose place, out Vector3 direction,
        out float depth) where T : ISupportMappable
    {
        var deep = NarrowPhase.MprEpa(standing, other, at.Rotation, place.Rotation, at.Position, place.Position, out _, out _,
            out var way, out depth);
        direction = way;
        return deep && depth > 0;
    }

    public static Vector3 Nearest(in Solid solid, in Pose at, Vector3 point) =>
        NarrowPhase.Distance(solid, SupportPrimitives.CreatePoint(), at.Rotation, Quaternion.Identity, at.Position, point, out var on,
            out _, out _, out _) ? on : point;
}
