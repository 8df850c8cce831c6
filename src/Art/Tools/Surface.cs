/*
 * Turns a distance field, negative inside and positive outside, into a mesh on a regular grid. Of
 * samples the field in blocks that the surface may reach, puts one corner into each cell where the
 * sign changes, then joins the four cells around a crossed grid edge with a quad. The samples in
 * values serve both later passes, and corners leads from a cell to its corner in the shape. Faces
 * have to wait until the corners of all blocks exist, since a quad may reach into a neighbouring
 * block.
 */
namespace Lorvex.Art;

/// <summary>Meshes from distance fields.</summary>
public static class Surface
{
    /// <summary>Cells to a block. Blocks far from the surface are passed over.</summary>
    const int Block = 8;

    /// <summary>
    /// The surface where <paramref name="field"/> is 0, inside some bounds, with triangles about as large as <paramref name="cell"/>. The
    /// field may grow up to <paramref name="steep"/> times as fast as the true distance.
    /// </summary>
    public static Shape Of(Func<Vector3, float> field, Bounds bounds, float cell, float steep = 1.4f)
    {
        bounds = bounds.Grown(cell * 2);
        var size = bounds.Size / cell;
        var nx = (int)size.X / Block + 1;
        var ny = (int)size.Y / Block + 1;
        // Rounds up to whole blocks: 20.5 cells give 20 / 8 + 1 = 3 blocks, so 24 cells and 25
        // grid points.
        var nz = (int)size.Z / Block + 1;
        var sx = nx * Block + 1;
        var sy = ny * Block + 1;
        var sz = nz * Block + 1;
        var values = new float[sx * sy * sz];
        // NaN means not yet worked out, as 0 is a valid distance.
        Array.Fill(values, float.NaN);
        int Place(int x, int y, int z) => (z * sy + y) * sx + x;
        Vector3 Point(int x, int y, int z) => bounds.Min + new Vector3(x, y, z) * cell;

        // distances where the surface may pass
        var near = new List<(int X, int Y, int Z)>();
        for (var z = 0; z < nz; z++)
            for (var y = 0; y < ny; y++)
                for (var x = 0; x < nx; x++)
                {
                    var middle = bounds.Min + (new Vector3(x, y, z) + new Vector3(0.5f)) * (Block * cell);
                    // From its middle to a corner a block measures 0.866 of its side. With cells
                    // of 0.01 and steep 1.4 the limit is about 0.097; a field that grows faster
                    // than steep can lose blocks here and leave holes.
                    if (MathF.Abs(field(middle)) > Block * cell * 0.87f * steep) continue;
                    near.Add((x * Block, y * Block, z * Block));
                    for (var k = 0; k <= Block; k++)
                        for (var j = 0; j <= Block; j++)
                            for (var i = 0; i <= Block; i++)
                            {
                                ref var value = ref values[Place(x * Block + i, y * Block + j, z * Block + k)];
                                // Neighbouring blocks share the grid points on their common side,
                                // which are worked out once.
                                if (float.IsNaN(value)) value = field(Point(x * Block + i, y * Block + j, z * Block + k));
                            }
                }

        // one corner for each cell that the surface crosses, in the middle of the crossings
        var shape = new Shape().Use("");
        // The key is the Place of the cell's lowest grid point.
        var corners = new Dictionary<int, int>();
        Span<(int X, int Y, int Z)> cube = [(0, 0, 0), (1, 0, 0), (0, 1, 0), (1, 1, 0), (0, 0, 1), (1, 0, 1), (0, 1, 1), (1, 1, 1)];
        Span<(int, int)> edges = [(0, 1), (2, 3), (4, 5), (6, 7), (0, 2), (1, 3), (4, 6), (5, 7), (0, 4), (1, 5), (2, 6), (3, 7)];
        Span<float> at = stackalloc float[8];
        foreach (var (bx, by, bz) in near)
            for (var z = bz; z < bz + Block; z++)
                for (var y = by; y < by + Block; y++)
                    for (var x = bx; x < bx + Block; x++)
                    {
                        var inside = 0;
                        for (var i = 0; i < 8; i++)
                        {
                            at[i] = values[Place(x + cube[i].X, y + cube[i].Y, z + cube[i].Z)];
                            if (at[i] < 0) inside++;
                        }
                        // A distance of exactly 0 counts as outside.
                        if (inside is 0 or 8) continue;
                        var sum = Vector3.Zero;
                        var count = 0;
                        foreach (var (a, b) in edges)
                        {
                            if (at[a] < 0 == at[b] < 0) continue;
                            // The signs differ, so this never divides by 0: -1 and 3 give 0.25, a
                            // quarter of the way from a to b.
                            var t = at[a] / (at[a] - at[b]);
                            sum += Vector3.Lerp(new(cube[a].X, cube[a].Y, cube[a].Z), new(cube[b].X, cube[b].Y, cube[b].Z), t);
                            count++;
                        }
                        var point = bounds.Min + (new Vector3(x, y, z) + sum / count) * cell;
                        // and from there onto the surface itself
                        var normal = Fields.Slope(field, point, cell * 0.3f);
                        // Half a cell is the most it may move, so that a poor distance can't throw
                        // the corner far off.
                        point -= normal * Math.Clamp(field(point), -cell * 0.5f, cell * 0.5f);
                        corners[Place(x, y, z)] = shape.Corner(point, default, normal);
                    }

        // a face around each grid edge that goes through the surface
        foreach (var (bx, by, bz) in near)
            for (var z = Math.Max(bz, 1); z < bz + Block; z++)
                for (var y = Math.Max(by, 1); y < by + Block; y++)
                    for (var x = Math.Max(bx, 1); x < bx + Block; x++)
                    {
                        // Grid edges are taken from their lower end, so blocks that touch don't
                        // make the same face twice.
                        var here = values[Place(x, y, z)] < 0;
                        // The four cells around the edge, counter-clockwise as seen from its far
                        // end.
                        Face(here, values[Place(x + 1, y, z)] < 0, Place(x, y - 1, z - 1), Place(x, y, z - 1),
                            Place(x, y, z), Place(x, y - 1, z));
                        Face(here, values[Place(x, y + 1, z)] < 0, Place(x - 1, y, z - 1), Place(x - 1, y, z),
                            Place(x, y, z), Place(x, y, z - 1));
                        Face(here, values[Place(x, y, z + 1)] < 0, Place(x - 1, y - 1, z), Place(x, y - 1, z),
                            Place(x, y, z), Place(x - 1, y, z));
                    }
        return shape.Weld(cell * 0.02f);

        void Face(bool here, bool there, int a, int b, int c, int d)
        {
            if (here == there) return;
            // cells at the very edge of the bounds may be missing
            if (!corners.TryGetValue(a, out var p) || !corners.TryGetValue(b, out var q) || !corners.TryGetValue(c, out var r)
                || !corners.TryGetValue(d, out var s)) return;
            // With the near end inside, the front looks along the axis; otherwise the order is
            // reversed.
            if (here) shape.Quad(p, q, r, s);
            else shape.Quad(p, s, r, q);
        }
    }
}
