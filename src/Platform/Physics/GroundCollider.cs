/*
 * Lets a height grid be hit like any other collider, without building a mesh from it. Measure
 * listens to the grid's edits and stores the lowest and highest node of each block of cells; each
 * edit renews the blocks it touches and tells Physics which region changed. A ray marches over the
 * blocks first and over single cells only where its height comes within a block's range, while
 * Gather picks the cells under a box directly and marks their ridges. Both read the grid's heights
 * as they are at that moment, but rays and the outer box also depend on the blocks being up to
 * date.
 */
namespace Lorvex.Platform;

/// <summary>
/// The ground of a <see cref="HeightGrid"/>, where the grid says, whatever its node's pose. Follows each edit by itself
/// and wakes what lay there.
/// </summary>
public sealed class GroundCollider : SurfaceCollider
{
    /// <summary>Cells of one block: its lowest and highest node let a ray pass over all of them at once.</summary>
    const int Block = 16;

    /// <summary>An edge that the ground falls away behind by more than this, per metre, is a ridge.</summary>
    const float Ridge = 0.1f;

    /// <summary>
    /// The grid whose edits it listens to. It follows Grid only when Measure runs, so the two can
    /// differ for a while.
    /// </summary>
    [NotCopied] HeightGrid? heard;
    /// <summary>
    /// X is the lowest and Y the highest node of a block, row after row with blockColumns in each.
    /// </summary>
    [NotCopied] Vector2[] blocks = [];
    [NotCopied] int blockColumns;

    public HeightGrid? Grid { get; set => Set(ref field, value); }

    /// <summary>
    /// Moves the subscription to the current grid and builds all blocks anew. Scale plays no part,
    /// and the pose is none because the grid's nodes are already places in the world.
    /// </summary>
    internal override Pose Measure(Vector3 scale)
    {
        // Both comparisons with heard keep a repeated measuring from subscribing twice, which
        // would handle every edit twice.
        if (heard != null && heard != Grid) heard.Edited -= Edited;
        if (Grid != null && heard != Grid) Grid.Edited += Edited;
        heard = Grid;
        if (Grid == null) return Pose.None;
        // There is one cell less than nodes, and the last cell has index Columns - 2. 33 nodes
        // give 31 / 16 + 1 = 2 blocks, 34 nodes give 3.
        blockColumns = (Grid.Columns - 2) / Block + 1;
        blocks = new Vector2[((Grid.Rows - 2) / Block + 1) * blockColumns];
        MeasureBlocks(0, 0, Grid.Rows - 1, Grid.Columns - 1);
        return Pose.None;
    }

    protected override void Destroyed()
    {
        // The grid's event holds on to this collider; without this a grid that lives on would keep
        // it alive and go on calling it.
        if (heard != null) heard.Edited -= Edited;
        heard = null;
        base.Destroyed();
    }

    /// <summary>Is this place under the ground, though not so deep that it must be a cellar? Then where is up?</summary>
    internal bool Buries(Vector3 point, out float depth, out Vector3 up)
    {
        const float Cellar = 0.8f;
        depth = 0;
        up = default;
        if (Grid == null || !Grid.Inside(point)) return false;
        var under = Grid.HeightAt(point) - point.Y;
        // HeightAt gives a surface even over a hole, so SolidAt has to confirm that there is
        // ground.
        if (under is <= 0 or > Cellar || !Grid.SolidAt(point)) return false;
        up = Grid.NormalAt(point);
        // From the depth straight down to the distance to the slope's plane: 0.5 m under ground
        // with up.Y = 0.8 is 0.4 m deep.
        depth = under * up.Y;
        return true;
    }

    void Edited(int i0, int j0, int i1, int j1)
    {
        if (Grid == null) return;
        MeasureBlocks(i0, j0, i1, j1);
        // While it is off the blocks are still renewed, but there is nothing to tell Physics.
        if (Slot < 0) return;
        // the surface may have sunk: reach up to what lay on it
        var changed = Bounds.None;
        // All four corners, because a grid may be turned against the world's axes and two opposite
        // ones wouldn't span the box. It grows by a cell since nodes on the rim also shape the
        // triangles just outside the window.
        foreach (var (i, j) in ((int, int)[])[(i0, j0), (i0, j1), (i1, j0), (i1, j1)]) changed.Add(Grid.Node(i, j));
        changed = changed.Grown(Grid.Cell);
        Physics.Changed(this, new Bounds(changed.Min with { Y = Grid.Lowest - 2 }, changed.Max with { Y = Grid.Highest + 2 }));
    }

    /// <summary>
    /// Finds the blocks from nodes: node 16 belongs to block 0 through (16 - 1) / 16 and to block 1
    /// through 16 / 16. Each block is read anew in full, because an edit that lowers its highest
    /// node can't be told from the old range.
    /// </summary>
    void MeasureBlocks(int i0, int j0, int i1, int j1)
    {
        // a node on the rim belongs to both blocks
        for (var row = Math.Max(i0 - 1, 0) / Block; row <= Math.Min(i1, Grid!.Rows - 2) / Block; row++)
            for (var column = Math.Max(j0 - 1, 0) / Block; column <= Math.Min(j1, Grid.Columns - 2) / Block; column++)
            {
                var (low, high) = (float.MaxValue, float.MinValue);
                for (var i = row * Block; i <= Math.Min(row * Block + Block, Grid.Rows - 1); i++)
                    for (var j = column * Block; j <= Math.Min(column * Block + Block, Grid.Columns - 1); j++)
                    {
                        var height = Grid.Heights[i * Grid.Columns + j];
                        low = MathF.Min(low, height);
                        high = MathF.Max(high, height);
                    }
                blocks[row * blockColumns + column] = new Vector2(low, high);
            }
    }

    /// <summary>
    /// The given place is ignored once there is a grid. Heights come from the blocks, so Measure
    /// must have run before.
    /// </summary>
    internal override Bounds BoxAt(in Pose place)
    {
        if (Grid == null) return new Bounds(place.Position, place.Position);
        var (low, high) = (float.MaxValue, float.MinValue);
        foreach (var block in blocks) (low, high) = (MathF.Min(low, block.X), MathF.Max(high, block.Y));
        var bounds = Bounds.None;
        foreach (var (i, j) in ((int, int)[])[(0, 0), (0, Grid.Columns - 1), (Grid.Rows - 1, 0),
            (Grid.Rows - 1, Grid.Columns - 1)]) bounds.Add(Grid.Node(i, j));
        return new Bounds(bounds.Min with { Y = low }, bounds.Max with { Y = high });
    }

    // ---- rays ----

    /// <summary>Steps through the squares that a ray passes over.</summary>
    ref struct March
    {
        /// <summary>
        /// The next values tell how far along the ray the next border in each direction lies, the
        /// deltas how far apart such borders are. All count in the ray's own length, from its
        /// origin.
        /// </summary>
        readonly int stepI, stepJ;
        readonly float deltaI, deltaJ;
        float nextI, nextJ;
        public int I, J;

        /// <summary>
        /// Place and direction are in cells, size is the cells in one square. From 3 with way 0.5
        /// and size 16, the first border is at (16 - 3) / 0.5 = 26 and the following ones are 32
        /// apart. A direction without movement gets float.MaxValue and so never ends a square.
        /// </summary>
        public March(Vector2 from, Vector2 way, float start, float size)
        {
            var at = (from + way * start) / size;
            (I, J) = ((int)MathF.Floor(at.X), (int)MathF.Floor(at.Y));
            stepI = way.X < 0 ? -1 : 1;
            stepJ = way.Y < 0 ? -1 : 1;
            deltaI = size / MathF.Abs(way.X);
            deltaJ = size / MathF.Abs(way.Y);
            nextI = way.X == 0 ? float.MaxValue : ((I + (stepI > 0 ? 1 : 0)) * size - from.X) / way.X;
            nextJ = way.Y == 0 ? float.MaxValue : ((J + (stepJ > 0 ? 1 : 0)) * size - from.Y) / way.Y;
        }

        /// <summary>How far along the ray this square ends.</summary>
        public readonly float End => MathF.Min(nextI, nextJ);

        public void Next()
        {
            if (nextI <= nextJ)
            {
                I += stepI;
                nextI += deltaI;
            }
            else
            {
                J += stepJ;
                nextJ += deltaJ;
            }
        }
    }

    /// <summary>
    /// Start, length and distance all count in metres from the ray's origin. The first block with a
    /// hit decides, since blocks come in the order in which the ray passes them.
    /// </summary>
    bool Ray(Vector3 from, Vector3 direction, float start, float length, bool both, out float distance, out int triangle)
    {
        distance = 0;
        triangle = -1;
        var ground = Grid;
        if (ground == null) return false;
        var at = ground.ToGrid(from);
        // Cells passed for each metre of the ray. The upright part is left out, so a steep ray
        // moves slowly over the grid and a vertical one not at all.
        var way = new Vector2(Vector3.Dot(direction, ground.U), Vector3.Dot(direction, ground.V)) / ground.Cell;

        // only the part above the rectangle counts; straight up or down it has no end of its own
        length = MathF.Min(length, 1e9f);
        if (!Clip(at.X, way.X, ground.Rows - 1, ref start, ref length)
            || !Clip(at.Y, way.Y, ground.Columns - 1, ref start, ref length)) return false;

        var blockRows = blocks.Length / blockColumns;
        for (var outer = new March(at, way, start, Block); start <= length; outer.Next())
        {
            var end = MathF.Min(outer.End, length);
            // A ray that enters at the far rim starts in a square just outside: at 32 of 32 cells,
            // 32 / 16 is block 2 of 0..1. It is skipped and the next step leads in.
            if ((uint)outer.I < (uint)blockRows && (uint)outer.J < (uint)blockColumns)
            {
                var heights = blocks[outer.I * blockColumns + outer.J];
                var one = from.Y + direction.Y * start;
                var two = from.Y + direction.Y * end;
                // Between entry and exit the ray's height stays between these two, so a block
                // whose range lies wholly above or below can't be hit. The millimetre allows for
                // rounding.
                if (MathF.Min(one, two) <= heights.Y + 1e-3f && MathF.Max(one, two) >= heights.X - 1e-3f
                    && RayCells(ground, from, direction, at, way, start, end, both, out distance, out triangle))
                    return distance <= length;
            }
            start = outer.End;
        }
        return false;
    }

    /// <summary>
    /// Narrows start and end to where one coordinate stays within 0..most. At 3 with way 0.5 and
    /// most 32, that is from -6 to 58. Without movement the ray is either within all along or not
    /// at all.
    /// </summary>
    static bool Clip(float at, float way, float most, ref float start, ref float end)
    {
        if (way == 0) return at >= 0 && at <= most;
        var one = -at / way;
        var two = (most - at) / way;
        start = MathF.Max(start, MathF.Min(one, two));
        end = MathF.Min(end, MathF.Max(one, two));
        return start <= end;
    }

    static bool RayCells(HeightGrid ground, Vector3 from, Vector3 direction, Vector2 at, Vector2 way, float start, float end, bool both,
        out float distance, out int triangle)
    {
        distance = float.MaxValue;
        triangle = -1;
        var heights = ground.Heights;
        for (var inner = new March(at, way, start, 1); start <= end; inner.Next())
        {
            var (i, j) = (inner.I, inner.J);
            if ((uint)i < (uint)(ground.Rows - 1) && (uint)j < (uint)(ground.Columns - 1))
            {
                var first = i * ground.Columns + j;
                var h00 = heights[first];
                var h01 = heights[first + 1];
                var h10 = heights[first + ground.Columns];
                var h11 = heights[first + ground.Columns + 1];
                // For a vertical ray inner.End is float.MaxValue, so the span reaches without
                // limit in its direction and the triangles alone decide.
                var one = from.Y + direction.Y * start;
                var two = from.Y + direction.Y * inner.End;
                if (MathF.Min(one, two) <= MathF.Max(MathF.Max(h00, h01), MathF.Max(h10, h11)) + 1e-3f
                    && MathF.Max(one, two) >= MathF.Min(MathF.Min(h00, h01), MathF.Min(h10, h11)) - 1e-3f)
                    for (var half = 0; half < 2; half++)
                    {
                        if (!ground.Solid(i, j, half == 1)) continue;
                        ground.Corners(i, j, half == 1, out var a, out var b, out var c);
                        if (Triangle.Ray(a, b, c, from, direction, both, out var met) && met < distance)
                        {
                            distance = met;
                            // Cell and half in one number, which HitAt takes apart: with 10
                            // columns, the far half of cell (2, 3) is 23 * 2 + 1 = 47, and 47 / 2
                            // = 23 gives row 2 and column 3 again.
                            triangle = first * 2 + half;
                        }
                    }
                // Both halves were compared, and later cells lie farther along the ray, so this is
                // the nearest hit.
                if (triangle >= 0) return true;
            }
            start = inner.End;
        }
        return false;
    }

    internal override bool Meet(Vector3 from, Vector3 direction, float length, Also also, out Hit hit)
    {
        hit = default;
        if (!Ray(from, direction, 0, length, (also & Also.BackFaces) != 0, out var distance, out var triangle)) return false;
        hit = HitAt(from, direction, distance, triangle);
        return true;
    }

    /// <summary>
    /// The normal is that of the face and points up, even when the ray came from below.
    /// </summary>
    Hit HitAt(Vector3 from, Vector3 direction, float distance, int triangle)
    {
        Grid!.Corners(triangle / 2 / Grid.Columns, triangle / 2 % Grid.Columns, triangle % 2 == 1, out var a, out var b, out var c);
        return new Hit(this, from + direction * distance, Vector3.Cross(b - a, c - a).Normalised, distance);
    }

    /// <summary>
    /// Starts again a millimetre behind each hit, or it would find the same triangle for ever.
    /// Distances still count from the first origin, and it ends when the span is full.
    /// </summary>
    internal override int MeetAll(Vector3 from, Vector3 direction, float length, Also also, Span<Hit> hits)
    {
        var count = 0;
        var passed = 0f;
        while (count < hits.Length && Ray(from + direction * passed, direction, 0, length - passed, (also & Also.BackFaces) != 0,
            out var distance, out var triangle))
        {
            hits[count++] = HitAt(from, direction, passed + distance, triangle);
            passed += distance + 1e-3f;
        }
        return count;
    }

    // ---- areas ----

    internal override void Gather(in Bounds box, Triangles into)
    {
        var ground = Grid;
        if (ground == null) return;
        var middle = ground.ToGrid(box.Centre);
        var half = box.Size / 2 / ground.Cell;
        // How far the box reaches along the grid's own directions. With half sizes of 2 cells and
        // a grid turned by 45 degrees, that is 0.707 * 2 + 0.707 * 2 = 2.83 cells.
        var across = MathF.Abs(ground.U.X) * half.X + MathF.Abs(ground.U.Z) * half.Z;
        var along = MathF.Abs(ground.V.X) * half.X
            + MathF.Abs(ground.V.Z) * half.Z;
        // Clamped to the cells there are; for a box beside the grid the first index ends up past
        // the last and nothing is gathered.
        var i0 = Math.Max((int)MathF.Floor(middle.X - across), 0);
        var i1 = Math.Min((int)MathF.Floor(middle.X + across), ground.Rows - 2);
        var j0 = Math.Max((int)MathF.Floor(middle.Y - along), 0);
        var j1 = Math.Min((int)MathF.Floor(middle.Y + along), ground.Columns - 2);
        var heights = ground.Heights;
        for (var i = i0; i <= i1; i++)
            for (var j = j0; j <= j1; j++)
            {
                var first = i * ground.Columns + j;
                var h00 = heights[first];
                var h01 = heights[first + 1];
                var h10 = heights[first + ground.Columns];
                var h11 = heights[first + ground.Columns + 1];
                if (MathF.Max(MathF.Max(h00, h01), MathF.Max(h10, h11)) < box.Min.Y
                    || MathF.Min(MathF.Min(h00, h01), MathF.Min(h10, h11)) > box.Max.Y) continue;
                for (var side = 0; side < 2; side++)
                {
                    if (!ground.Solid(i, j, side == 1)) continue;
                    ground.Corners(i, j, side == 1, out var a, out var b, out var c);
                    // The corners are already in the world, so nothing is transformed.
                    into.Add(a, b, c, Ridges(ground, i, j, side == 1));
                }
            }
    }

    /// <summary>Which edges of a triangle the ground falls away behind.</summary>
    static byte Ridges(HeightGrid ground, int i, int j, bool farHalf)
    {
        // seen from the corner at the right angle, with the grid's steps going away from it
        var step = farHalf ? -1 : 1;
        // The far half starts at the opposite corner and steps backwards, so the same sums serve
        // both halves.
        if (farHalf) (i, j) = (i + 1, j + 1);
        var corner = ground[i, j];
        var slopeI = ground[i + step, j] - corner;
        var slopeJ = ground[i, j + step] - corner;
        var drop = Ridge * ground.Cell;

        // Extends the triangle's plane to the node across an edge and asks whether the ground
        // there lies lower by more than the drop. On level ground at 5 with cells of 2 m, a node
        // below 4.8 makes a ridge. Beyond the grid there is nothing, which counts as falling away.
        bool Falls(int di, int dj)
        {
            var ni = i + di * step;
            var nj = j + dj * step;
            return (uint)ni >= (uint)ground.Rows || (uint)nj >= (uint)ground.Columns || ground[ni, nj] < corner + di * slopeI
                + dj * slopeJ - drop;
        }

        // Each asks about the third corner of the neighbour across one edge: (-1, 1) for the edge
        // along j, (1, 1) for the diagonal, (1, -1) for the edge along i.
        var alongJ = Falls(-1, 1);
        var diagonal = Falls(1, 1);
        var alongI = Falls(1, -1);
        // near half: a is the right angle, then (i, j+1), (i+1, j); far half: b is, after (i, j+1) and before (i+1, j)
        int edges;
        // Bit 0 is the edge a-b, bit 1 b-c, bit 2 c-a. When b and c change places, bits 0 and 2
        // are exchanged and bit 1 stays: 1 becomes 4.
        if (farHalf) edges = (alongI ? 1 : 0) | (alongJ ? 2 : 0) | (diagonal ? 4 : 0);
        else edges = (alongJ ? 1 : 0) | (diagonal ? 2 : 0) | (alongI ? 4 : 0);
        // the grid may face the other way: corners b and c change places
        return ground.FacesUp ? (byte)edges : (byte)(edges >> 2 & 1 | edges & 2 | edges << 2 & 4);
    }
}
