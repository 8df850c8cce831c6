using System.Runtime.CompilerServices;
using Jitter2.Collision;
using Jitter2.LinearMath;

namespace Lorvex.Platform;

/// <summary>One face of a mesh or of the ground, around the point that a query works at.</summary>
readonly struct Triangle(Vector3 a, Vector3 b, Vector3 c, byte sharp) : ISupportMappable
{
    public readonly Vector3 A = a, B = b, C = c;

    /// <summary>Edges ab, bc, ca that stick out: 1, 2, 4. Over the others, things must slide without a bump.</summary>
    public readonly byte Sharp = sharp;

    public Vector3 Normal => Vector3.Cross(B - A, C - A).Normalised;

    public void SupportMap(in JVector direction, out JVector result)
    {
        Vector3 toward = direction;
        var (a, b, c) = (Vector3.Dot(A, toward), Vector3.Dot(B, toward), Vector3.Dot(C, toward));
        result = a >= b && a >= c ? A : b >= c ? B : C;
    }

    public void GetCenter(out JVector point) => point = (A + B + C) / 3;

    /// <summary>Where a ray meets its front, or with <paramref name="both"/> either side.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static bool Ray(Vector3 a, Vector3 b, Vector3 c, Vector3 from, Vector3 direction, bool both, out float distance)
    {
        var ab = b - a;
        var ac = c - a;
        var normal = Vector3.Cross(ab, ac);
        distance = 0;
        var against = -Vector3.Dot(normal, direction);
        if (both ? against == 0 : against <= 0) return false;
        var start = from - a;
        var way = Vector3.Dot(start, normal);
        var around = Vector3.Cross(start, direction);
        var u = Vector3.Dot(ac, around);
        var v = -Vector3.Dot(ab, around);
        if (against < 0)
        {
            against = -against;
            way = -way;
            u = -u;
            v = -v;
        }
        // a hair of slack, so that no ray slips through between two neighbours: far from the middle places are rounded to that
        var slack = against * -1e-4f;
        if (way < 0 || u < slack || v < slack || u + v > against - slack) return false;
        distance = way / against;
        return true;
    }

    // ---- seen from the origin ----

    public Vector3 Nearest
    {
        get
        {
            var normal = Vector3.Cross(B - A, C - A);
            if (Holds(Vector3.Zero, normal)) return normal.LengthSquared() > 0
                ? normal * (Vector3.Dot(A, normal) / normal.LengthSquared()) : A;
            var ab = OnEdge(A, B);
            var bc = OnEdge(B, C);
            var ca = OnEdge(C, A);
            var best = ab.LengthSquared() < bc.LengthSquared() ? ab : bc;
            return ca.LengthSquared() < best.LengthSquared() ? ca : best;

            static Vector3 OnEdge(Vector3 from, Vector3 to)
            {
                var edge = to - from;
                return edge.LengthSquared() is > 0 and var square ? from + edge * Math.Clamp(-Vector3.Dot(from, edge) / square, 0, 1)
                    : from;
            }
        }
    }

    /// <summary>Does a point lie over the face, seen along its normal?</summary>
    bool Holds(Vector3 point, Vector3 normal) =>
        Vector3.Dot(Vector3.Cross(B - A, normal), point - A) <= 0 && Vector3.Dot(Vector3.Cross(C - B, normal), point - B) <= 0
            && Vector3.Dot(Vector3.Cross(A - C, normal), point - C) <= 0;

    /// <summary>
    /// Does a shape that leaves the origin end before it reaches the plane of the face? Asked of most, so that few need a closer look.
    /// </summary>
    public bool IsBeyond(in Solid moving, Quaternion rotation, Vector3 direction, float length)
    {
        var normal = Normal;
        if (Vector3.Dot(normal, direction) > 0) normal = -normal;
        var toward = Vector3.Transform(-normal, Quaternion.Conjugate(rotation));
        return -Vector3.Dot(normal, A) - Vector3.Dot(moving.Farthest(toward), toward) > -Vector3.Dot(normal, direction) * length;
    }

    /// <summary>Where a ball that leaves the origin first touches; the normal points at it. In which it starts isn't met.</summary>
    public bool MeetBall(float radius, Vector3 direction, float length, out Vector3 point, out Vector3 normal, out float distance,
        out bool inside)
    {
        var face = Normal;
        point = default;
        normal = face;
        distance = length;
        inside = false;
        var closing = -Vector3.Dot(face, direction);
        if (closing < 0)
        {
            normal = -normal;
            closing = -closing;
        }
        var height = -Vector3.Dot(normal, A);
        if (height - radius > closing * length || height < -radius) return false;
        if (height < radius)
        {
            inside = Nearest.LengthSquared() < radius * radius;
            if (inside) return false;
        }
        else if (closing > 0)
        {
            // flat on the face, as most do
            var reached = (height - radius) / closing;
            point = direction * reached - normal * radius;
            if (Holds(point, face))
            {
                distance = reached;
                return true;
            }
        }

        // else over an edge or a corner
        var met = MeetEdge(A, B, radius, direction, ref distance, ref point) | MeetEdge(B, C, radius, direction, ref distance, ref point)
            | MeetEdge(C, A, radius, direction, ref distance, ref point);
        if (met) normal = (direction * distance - point) / radius;
        return met;
    }

    /// <summary>A ray against a rounded stick between two corners.</summary>
    static bool MeetEdge(Vector3 from, Vector3 to, float radius, Vector3 direction, ref float distance, ref Vector3 point)
    {
        var edge = to - from;
        var square = edge.LengthSquared();
        var along = Vector3.Dot(edge, direction);
        var start = -Vector3.Dot(edge, from);
        var a = square - along * along;
        if (a > square * 1e-6f)
        {
            var b = -Vector3.Dot(from, direction) * square - start * along;
            var c = (from.LengthSquared() - radius * radius) * square - start * start;
            var root = b * b - a * c;
            if (root < 0) return false;
            var reached = (-b - MathF.Sqrt(root)) / a;
            var share = (start + along * reached) / square;
            if (share is >= 0 and <= 1)
            {
                if (reached < 0 || reached > distance) return false;
                distance = reached;
                point = from + edge * share;
                return true;
            }
            return MeetCorner(share < 0 ? from : to, radius, direction, ref distance, ref point);
        }
        return MeetCorner(from, radius, direction, ref distance, ref point) | MeetCorner(to, radius, direction, ref distance, ref point);
    }

    static bool MeetCorner(Vector3 corner, float radius, Vector3 direction, ref float distance, ref Vector3 point)
    {
        var middle = Vector3.Dot(corner, direction);
        var root = radius * radius - (corner - direction * middle).LengthSquared();
        if (root < 0) return false;
        var reached = middle - MathF.Sqrt(root);
        if (reached < 0 || reached > distance) return false;
        distance = reached;
        point = corner;
        return true;
    }
}
