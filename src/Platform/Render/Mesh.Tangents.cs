/*
 * Solves for the directions in which u and v grow on each triangle, sums them at its corners, then
 * makes each sum a unit tangent square to the normal, with a sign in W.
 */
namespace Lorvex.Platform;

public sealed partial class Corners
{
    /// <summary>
    /// Along growing u, for normal maps; none without normals and uv. Models don't keep them: that takes less than reading them.
    /// </summary>
    internal Vector4[] UsualTangents(Lists lists)
    {
        var count = Count;
        var positions = Positions;
        var normals = Normals;
        var uv = Uv;
        // One missing entry in either list is enough to give up on all corners.
        if (uv.Length < count || normals.Length < count) return [];
        using var meanwhile = new Lent();
        var along = meanwhile.Take<Vector3>(count);
        var across = meanwhile.Take<Vector3>(count);
        for (var number = 0; number < Parts.Length; number++)
        {
            var part = Part(number);
            for (var i = 0; i + 2 < part.Length; i += 3)
            {
                var (a, b, c) = (part[i], part[i + 1], part[i + 2]);
                var edge1 = positions[b] - positions[a];
                var edge2 = positions[c] - positions[a];
                var uv1 = uv[b] - uv[a];
                var uv2 = uv[c] - uv[a];
                var area = uv1.X * uv2.Y - uv2.X * uv1.Y;
                // Twice the signed uv area is the divisor below, so triangles with next to none
                // add nothing.
                if (MathF.Abs(area) < 1e-12f) continue;
                var (u, v) = ((edge1 * uv2.Y - edge2 * uv1.Y) / area, (edge2 * uv1.X - edge1 * uv2.X) / area);
                along[a] += u;
                along[b] += u;
                along[c] += u;
                across[a] += v;
                across[b] += v;
                across[c] += v;
            }
        }
        var tangents = lists.Take<Vector4>(count);
        for (var i = 0; i < count; i++)
        {
            var normal = normals[i];
            // Takes out the part along the normal. Where nothing is left, an axis crossed with the
            // normal stands in, X when the normal is nearly upright, since Y would then give
            // almost zero.
            var tangent = along[i] - normal * Vector3.Dot(normal, along[i]);
            if (tangent.LengthSquared() < 1e-20f)
                tangent = Vector3.Cross(normal, MathF.Abs(normal.Y) > 0.9f ? Vector3.UnitX : Vector3.UnitY);
            tangent = Vector3.Normalize(tangent);
            // W is -1 where cross(normal, tangent) runs against growing v, as with mirrored uv.
            tangents[i] = new Vector4(tangent, Vector3.Dot(Vector3.Cross(normal, tangent), across[i]) < 0 ? -1 : 1);
        }
        return tangents;
    }
}
