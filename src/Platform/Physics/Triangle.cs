using System.Runtime.CompilerServices;
using Jitter2.Collision;
using Jitter2.LinearMath;

namespace Lorvex.Platform;

/// <summary>One face of a mesh or of the ground, around the point that a query works at.</summary>
readonly struct Triangle(Vector3 a, Vector3 b, Vector3 c, int index, byte sharp) : ISupportMappable
{
    public readonly Vector3 A = a, B = b, C = c;
    public readonly int Index = index;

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

    public Triangle Moved(Vector3 by) => new(A + by, B + by, C + by, Index, Sharp);

    /// <summary>Where a ray meets its front, or with <paramref name="both"/> either side.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static bool Ray(Vector3 a, Vector3 b, Vector3 c, Vector3 from, Vector3 direction, bool both, out float distance)
    {
        var (ab, ac) = (b - a, c - a);
        var normal = Vector3.Cross(ab, ac);
        distance = 0;
        var against = -Vector3.Dot(normal, direction);
        if (both ? against == 0 : against <= 0) return false;
        var start = from - a;
        var way = Vector3.Dot(start, normal);
        var around = Vector3.Cross(start, direction);
        var u = Vector3.Dot(ac, around);
        var v = -Vector3.Dot(ab, around);
        if (against < 0) (against, way, u, v) = (-against, -way, -u, -v);
        // a hair of slack, so that no ray slips through between two neighbours
        var slack = against * -1e-6f;
        if (way < 0 || u < slack || v < slack || u + v > against - slack) return false;
        distance = way / against;
        return true;
    }
}
