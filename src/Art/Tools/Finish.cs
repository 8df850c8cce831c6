/*
 * Prepares a triangle mesh for rendering. Weld merges equal corners, Smooth works out normals and
 * splits corners at hard edges, and Tangents derives directions from those normals and the uv. The
 * first two rewrite the shape's corners and indices in place and return the same shape; Tangents
 * only reads and gives one entry per corner, in corner order. So it belongs after Smooth, and its
 * result no longer fits once corners are rebuilt.
 */
using System.Runtime.InteropServices;

namespace Lorvex.Art;

/// <summary>What every shape needs at the end: shared corners, normals, tangents.</summary>
public static class Finish
{
    /// <summary>Joins corners that lie together and say the same of uv, colour and skin; drops triangles without area.</summary>
    public static Shape Weld(this Shape shape, float within = 0.00005f)
    {
        // Position counts by grid cell, uv and colour must be exactly equal. The normal isn't
        // compared and the first corner found is kept, so welding after Smooth would undo its hard
        // edges.
        var known = new Dictionary<(int, int, int, Vector2, Vector4), int>();
        var to = new int[shape.Corners.Count];
        var kept = new List<Corner>();
        for (var i = 0; i < to.Length; i++)
        {
            var corner = shape.Corners[i];
            var key = Key(corner.Position, within);
            ref var place = ref CollectionsMarshal.GetValueRefOrAddDefault(known,
                (key.Item1, key.Item2, key.Item3, corner.Uv, corner.Color), out var there);
            if (!there)
            {
                place = kept.Count;
                kept.Add(corner);
            }
            to[i] = place;
        }
        foreach (var part in shape.Parts.Values)
        {
            var left = new List<int>(part.Count);
            for (var i = 0; i < part.Count; i += 3)
            {
                var (a, b, c) = (to[part[i]], to[part[i + 1]], to[part[i + 2]]);
                // Corners merged into one place leave a triangle without area; it is dropped.
                if (a != b && b != c && c != a) left.AddRange([a, b, c]);
            }
            part.Clear();
            part.AddRange(left);
        }
        shape.Corners.Clear();
        shape.Corners.AddRange(kept);
        return shape;
    }

    /// <summary>
    /// Rounds to a grid of cells as wide as within: at 0.00005, x of 0.00003 and 0.00007 both give
    /// 1.
    /// </summary>
    static (int, int, int) Key(Vector3 p, float within) =>
        ((int)MathF.Round(p.X / within), (int)MathF.Round(p.Y / within), (int)MathF.Round(p.Z / within));

    /// <summary>
    /// Normals, weighted by area so that large faces stay flat and bevels take the light. Edges sharper than
    /// <paramref name="crease"/> degrees stay hard: their corners are doubled.
    /// </summary>
    public static Shape Smooth(this Shape shape, float crease = 40)
    {
        var limit = MathF.Cos(crease * Angles.ToRadians);
        // Copied out in full here, because the parts are emptied before they are filled again.
        var triangles = shape.Parts.SelectMany(part => part.Value.Chunk(3).Select(corners => (Part: part.Key, Corners: corners))).ToList();
        var areas = new Vector3[triangles.Count];
        var flats = new Vector3[triangles.Count];
        // Triangles meet by position, not by index, so corners split for their uv or colour still
        // get a common normal and no seam shows in the shading.
        var meeting = new Dictionary<(int, int, int), List<int>>();
        for (var i = 0; i < triangles.Count; i++)
        {
            var (a, b, c) = (At(triangles[i].Corners[0]), At(triangles[i].Corners[1]), At(triangles[i].Corners[2]));
            areas[i] = Vector3.Cross((b - a) * 1000, (c - a) * 1000); // in millimetres: tiny faces have a direction too
            flats[i] = areas[i].Normalised;
            foreach (var corner in triangles[i].Corners)
            {
                ref var list = ref CollectionsMarshal.GetValueRefOrAddDefault(meeting, Key(At(corner), 0.00005f), out _);
                (list ??= []).Add(i);
            }
        }

        var made = new Dictionary<(int, Vector3), int>();
        var corners = new List<Corner>();
        foreach (var part in shape.Parts.Values) part.Clear();
        for (var i = 0; i < triangles.Count; i++)
            foreach (var corner in triangles[i].Corners)
            {
                var normal = Vector3.Zero;
                // Each triangle compares neighbours with its own direction only. On a cube at 40
                // degrees the limit is about 0.77 and neighbouring faces give 0, so each of 8
                // shared corners becomes three, 24 in all.
                foreach (var other in meeting[Key(At(corner), 0.00005f)])
                    if (Vector3.Dot(flats[i], flats[other]) >= limit)
                        normal += areas[other];
                normal = normal.Normalised;
                // Steps of 1/500 let triangles share a corner despite tiny rounding differences in
                // the normal.
                var rounded = new Vector3(MathF.Round(normal.X * 500), MathF.Round(normal.Y * 500), MathF.Round(normal.Z * 500));
                if (!made.TryGetValue((corner, rounded), out var place))
                {
                    made[(corner, rounded)] = place = corners.Count;
                    corners.Add(shape.Corners[corner] with { Normal = normal });
                }
                shape.Parts[triangles[i].Part].Add(place);
            }
        // Only now may the old corners go: At and the copies above read them until the last
        // triangle.
        shape.Corners.Clear();
        shape.Corners.AddRange(corners);
        return shape;

        Vector3 At(int corner) => shape.Corners[corner].Position;
    }

    /// <summary>For normal maps. W says on which side the third axis lies.</summary>
    public static Vector4[] Tangents(this Shape shape)
    {
        var along = new Vector3[shape.Corners.Count];
        var across = new Vector3[shape.Corners.Count];
        foreach (var part in shape.Parts.Values)
            for (var i = 0; i < part.Count; i += 3)
            {
                var (a, b, c) = (shape.Corners[part[i]], shape.Corners[part[i + 1]], shape.Corners[part[i + 2]]);
                var ab = b.Position - a.Position;
                var ac = c.Position - a.Position;
                var uvB = b.Uv - a.Uv;
                var uvC = c.Uv - a.Uv;
                var area = uvB.X * uvC.Y - uvB.Y * uvC.X;
                if (MathF.Abs(area) < 1e-12f) continue;
                // Solves ab = u * uvB.X + v * uvB.Y, and likewise for ac: u and v are the ways
                // through space along which uv x and y grow. With uvB (1, 0) and uvC (0, 1) they
                // are simply ab and ac.
                var (u, v) = ((ab * uvC.Y - ac * uvB.Y) / area, (ac * uvB.X - ab * uvC.X) / area);
                for (var k = i; k < i + 3; k++)
                {
                    along[part[k]] = along[part[k]] + u;
                    across[part[k]] = across[part[k]] + v;
                }
            }
        return [.. shape.Corners.Select((corner, i) =>
        {
            var tangent = (along[i] - corner.Normal * Vector3.Dot(corner.Normal, along[i])).Normalised;
            // Without usable uv nothing was summed, so any direction square to the normal serves.
            // The axis switches when the normal is nearly upright, as the cross product would
            // otherwise shrink towards zero.
            if (tangent == Vector3.Zero)
                tangent = Vector3.Cross(corner.Normal, MathF.Abs(corner.Normal.Y) < 0.9f ? Vector3.UnitY : Vector3.UnitX).Normalised;
            // Mirrored uv gives -1; a corner without usable uv gets 1.
            return new Vector4(tangent, Vector3.Dot(Vector3.Cross(corner.Normal, tangent), across[i]) < 0 ? -1 : 1);
        })];
    }
}
