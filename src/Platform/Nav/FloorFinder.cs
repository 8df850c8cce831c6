namespace Lorvex.Platform;

/// <summary>
/// Finds where a walker has room in one tile: what is solid becomes slabs in columns a cell wide, their tops are floors,
/// and floors lose what lies too close to a wall or an edge. Each worker has one and uses it for tile after tile.
/// </summary>
sealed class FloorFinder
{
    struct Slab
    {
        public float Low, High;

        /// <summary>Level enough to stand on?</summary>
        public bool Even;

        /// <summary>The next one in this column, -1 = none.</summary>
        public int Above;
    }

    struct Floor
    {
        public float Height, Ceiling;
        public byte Area;

        /// <summary>Too near to a wall or an edge.</summary>
        public bool Cramped;

        public bool Taken;
    }

    const float Unknown = float.MinValue;

    readonly NavMesh mesh;
    readonly Walker walker;

    /// <summary>Cells around the tile that are looked at too: walls there take room here.</summary>
    readonly int margin;

    readonly int side;
    readonly float evenUp, step;
    readonly (int X, int Z)[] tooNear;

    readonly int[] lowest;
    Slab[] slabs = new Slab[1 << 15];
    int slabCount;

    /// <summary>Of a closed shape, in each column: it is filled from its lowest to its highest face.</summary>
    readonly Slab[] filling;

    readonly int[] firstFloor;
    Floor[] floors = new Floor[1 << 15];
    int floorCount;

    readonly List<Vector3> triangles = [];

    /// <summary>The cell of the whole mesh that column 0 is.</summary>
    int firstX, firstZ;

    public FloorFinder(NavMesh mesh)
    {
        this.mesh = mesh;
        walker = mesh.Walker;
        step = walker.Step + 0.01f;
        evenUp = MathF.Cos(walker.Slope * Angles.ToRadians) - 1e-4f;
        var around = (int)(walker.Radius / walker.Cell) + 2;
        margin = around + 1;
        side = NavTile.Cells + 2 * margin;
        tooNear = [.. from x in Enumerable.Range(-around, 2 * around + 1) from z in Enumerable.Range(-around, 2 * around + 1) where TooNear(x + mesh.Shift, z + mesh.Shift) select (x, z)];
        (lowest, firstFloor, filling) = (new int[side * side], new int[side * side + 1], new Slab[side * side]);
    }

    /// <summary>Is a wall in a cell so far away too near? A slanting one ends on average a little before the cell's middle.</summary>
    bool TooNear(float x, float z)
    {
        var distance = MathF.Sqrt(x * x + z * z);
        return distance == 0 || distance + 0.5f * (MathF.Abs(x) + MathF.Abs(z)) / distance - 0.5f < walker.Radius / walker.Cell - 0.05f;
    }

    public void Fill(NavTile tile, List<Collider> solids, IReadOnlyList<NavBox> areas)
    {
        (firstX, firstZ) = (tile.X * NavTile.Cells - margin, tile.Z * NavTile.Cells - margin);
        var corner = mesh.Corner + new Vector3(firstX, 0, firstZ) * walker.Cell;
        var box = new Bounds(corner, corner + new Vector3(side * walker.Cell, mesh.Box.Size.Y, side * walker.Cell));

        Array.Fill(lowest, -1);
        slabCount = 0;
        foreach (var solid in solids)
        {
            if (solid is GroundCollider { Grid: { } grid }) AddGround(grid, box);
            else AddFaces(solid, box);
        }
        FindFloors();
        KeepOffWalls();
        foreach (var area in areas) Mark(area, box);
        Collect(tile);
    }

    // ---- what is solid ----

    void AddGround(HeightGrid grid, in Bounds box)
    {
        for (var z = 0; z < side; z++)
            for (var x = 0; x < side; x++)
            {
                var at = box.Min + new Vector3(x + 0.5f, 0, z + 0.5f) * walker.Cell;
                if (grid.FloorAt(at, out var height, out var upright) && height >= box.Min.Y && height <= box.Max.Y) Add(z * side + x, height, height, upright >= evenUp);
            }
    }

    void AddFaces(Collider solid, in Bounds box)
    {
        triangles.Clear();
        solid.AddTriangles(box, triangles);
        var closed = solid is SolidCollider;
        var (low, high) = ((X: side, Z: side), (X: -1, Z: -1));
        for (var i = 0; i < triangles.Count; i += 3)
        {
            var (a, b, c) = (triangles[i], triangles[i + 1], triangles[i + 2]);
            var up = Vector3.Cross(b - a, c - a).Normalised.Y;
            var (least, most) = Rasterise(ToCells(a), ToCells(b), ToCells(c), up >= evenUp, closed);
            (low, high) = ((Math.Min(low.X, least.X), Math.Min(low.Z, least.Z)), (Math.Max(high.X, most.X), Math.Max(high.Z, most.Z)));
        }
        if (!closed) return;

        for (var z = low.Z; z <= high.Z; z++)
            for (var x = low.X; x <= high.X; x++)
            {
                ref var fill = ref filling[z * side + x];
                if (fill.Above == 0) continue;
                Add(z * side + x, fill.Low, fill.High, fill.Even);
                fill = default;
            }
    }

    Vector3 ToCells(Vector3 point) => new((point.X - mesh.Corner.X) / walker.Cell - firstX, point.Y, (point.Z - mesh.Corner.Z) / walker.Cell - firstZ);

    /// <summary>Every cell that the triangle touches gets a slab as high as the part of the triangle in it. Tells which cells.</summary>
    ((int X, int Z) Least, (int X, int Z) Most) Rasterise(Vector3 a, Vector3 b, Vector3 c, bool even, bool closed)
    {
        var (min, max) = (Vector3.Min(a, Vector3.Min(b, c)), Vector3.Max(a, Vector3.Max(b, c)));
        var (least, most) = ((X: side, Z: side), (X: -1, Z: -1));
        if (max.X < 0 || max.Z < 0 || min.X >= side || min.Z >= side) return (least, most);

        // room for a triangle that was cut on four sides
        Span<Vector3> left = stackalloc Vector3[10], rest = stackalloc Vector3[10], row = stackalloc Vector3[10], cell = stackalloc Vector3[10];
        (left[0], left[1], left[2]) = (a, b, c);
        var leftCount = 3;
        for (var z = (int)MathF.Floor(MathF.Max(min.Z, 0)); z < side && z <= max.Z; z++)
        {
            if (min.Z < z) leftCount = Beyond(left, leftCount, z, 2, rest, left);
            var rowCount = Below(left, leftCount, z + 1, 2, row);
            if (rowCount == 0) continue;
            var (from, to) = (float.MaxValue, float.MinValue);
            foreach (var point in row[..rowCount]) (from, to) = (MathF.Min(from, point.X), MathF.Max(to, point.X));
            if (to < 0 || from >= side) continue;
            var (first, last) = ((int)MathF.Max(from, 0), Math.Min((int)to, side - 1));
            for (var x = first; x <= last; x++)
            {
                if (from < x) rowCount = Beyond(row, rowCount, x, 0, rest, row);
                var count = Below(row, rowCount, x + 1, 0, cell);
                if (count == 0) continue;
                var (low, high) = (float.MaxValue, float.MinValue);
                foreach (var point in cell[..count]) (low, high) = (MathF.Min(low, point.Y), MathF.Max(high, point.Y));
                // one stands in the middle of a cell, or not at all
                var stands = even && Covers(a, b, c, x + 0.5f, z + 0.5f);
                if (stands) high = (low + high) / 2;
                if (closed) Enclose(z * side + x, low, high, stands);
                else Add(z * side + x, low, high, stands);
            }
            (least, most) = ((Math.Min(least.X, first), Math.Min(least.Z, z)), (Math.Max(most.X, last), z));
        }
        return (least, most);
    }

    /// <summary>The part of a convex polygon on the near side of a line across x (axis 0) or z (axis 2).</summary>
    static int Below(ReadOnlySpan<Vector3> polygon, int count, float at, int axis, Span<Vector3> into) => Cut(polygon[..count], at, axis, 1, into);

    /// <summary>The part on the far side; may be written over the polygon itself.</summary>
    static int Beyond(ReadOnlySpan<Vector3> polygon, int count, float at, int axis, Span<Vector3> between, Span<Vector3> into)
    {
        var left = Cut(polygon[..count], at, axis, -1, between);
        between[..left].CopyTo(into);
        return left;
    }

    static int Cut(ReadOnlySpan<Vector3> polygon, float at, int axis, int sign, Span<Vector3> into)
    {
        if (polygon.Length == 0) return 0;
        var count = 0;
        var last = polygon[^1];
        var lastOut = ((axis == 0 ? last.X : last.Z) - at) * sign;
        foreach (var point in polygon)
        {
            var pointOut = ((axis == 0 ? point.X : point.Z) - at) * sign;
            if ((lastOut > 0) != (pointOut > 0)) into[count++] = last + (point - last) * (lastOut / (lastOut - pointOut));
            if (pointOut <= 0) into[count++] = point;
            (last, lastOut) = (point, pointOut);
        }
        return count;
    }

    static bool Covers(Vector3 a, Vector3 b, Vector3 c, float x, float z)
    {
        bool Inside(Vector3 from, Vector3 to) => (to.X - from.X) * (z - from.Z) - (to.Z - from.Z) * (x - from.X) <= 1e-4f;
        return Inside(a, b) && Inside(b, c) && Inside(c, a);
    }

    void Enclose(int column, float low, float high, bool even)
    {
        ref var fill = ref filling[column];
        if (fill.Above == 0) fill = new Slab { Low = low, High = high, Even = even, Above = 1 };
        else
        {
            if (high > fill.High - 0.01f) fill.Even = even || (fill.Even && high < fill.High + 0.01f);
            (fill.Low, fill.High) = (MathF.Min(fill.Low, low), MathF.Max(fill.High, high));
        }
    }

    /// <summary>Slabs that touch become one, even when its top is or lies no more than a step above what is.</summary>
    void Add(int column, float low, float high, bool even)
    {
        const float Joint = 0.02f;
        if (slabCount == slabs.Length) Array.Resize(ref slabs, slabCount * 2);
        var (below, next) = (-1, lowest[column]);
        while (next >= 0 && slabs[next].Low <= high + Joint)
        {
            ref var other = ref slabs[next];
            if (other.High >= low - Joint)
            {
                even = MathF.Abs(other.High - high) <= step ? even || other.Even : high > other.High ? even : other.Even;
                (low, high) = (MathF.Min(low, other.Low), MathF.Max(high, other.High));
                if (below < 0) lowest[column] = other.Above;
                else slabs[below].Above = other.Above;
            }
            else below = next;
            next = other.Above;
        }
        slabs[slabCount] = new Slab { Low = low, High = high, Even = even, Above = next };
        if (below < 0) lowest[column] = slabCount++;
        else slabs[below].Above = slabCount++;
    }

    // ---- where one can stand ----

    void FindFloors()
    {
        floorCount = 0;
        for (var column = 0; column < lowest.Length; column++)
        {
            firstFloor[column] = floorCount;
            var (under, underEven) = (Unknown, false);
            for (var i = lowest[column]; i >= 0; i = slabs[i].Above)
            {
                ref readonly var slab = ref slabs[i];
                // a low thing with steep sides is stepped over
                var even = slab.Even || (underEven && slab.High - under <= step);
                (under, underEven) = (slab.High, slab.Even);
                var ceiling = slab.Above < 0 ? float.MaxValue : slabs[slab.Above].Low;
                if (!even || ceiling - slab.High < walker.Height) continue;
                if (floorCount == floors.Length) Array.Resize(ref floors, floorCount * 2);
                floors[floorCount++] = new Floor { Height = slab.High, Ceiling = ceiling };
            }
        }
        firstFloor[^1] = floorCount;
    }

    /// <summary>The floor in another column that one walks onto from here, -1 = none.</summary>
    int Beside(in Floor floor, int column)
    {
        for (var i = firstFloor[column]; i < firstFloor[column + 1]; i++)
            if (MathF.Abs(floors[i].Height - floor.Height) <= step
                && MathF.Min(floors[i].Ceiling, floor.Ceiling) - MathF.Max(floors[i].Height, floor.Height) >= walker.Height - 0.01f)
                return i;
        return -1;
    }

    void KeepOffWalls()
    {
        for (var z = 1; z < side - 1; z++)
            for (var x = 1; x < side - 1; x++)
            {
                var column = z * side + x;
                for (var i = firstFloor[column]; i < firstFloor[column + 1]; i++)
                {
                    if (Beside(floors[i], column - 1) < 0) Clear(x - 1, z, floors[i].Height);
                    if (Beside(floors[i], column + 1) < 0) Clear(x + 1, z, floors[i].Height);
                    if (Beside(floors[i], column - side) < 0) Clear(x, z - 1, floors[i].Height);
                    if (Beside(floors[i], column + side) < 0) Clear(x, z + 1, floors[i].Height);
                }
            }
    }

    /// <summary>Nobody can be in this cell at this height: nor so near to it.</summary>
    void Clear(int x, int z, float height)
    {
        foreach (var (dx, dz) in tooNear)
        {
            if ((uint)(x + dx) >= (uint)side || (uint)(z + dz) >= (uint)side) continue;
            var column = (z + dz) * side + x + dx;
            for (var i = firstFloor[column]; i < firstFloor[column + 1]; i++)
                if (MathF.Abs(floors[i].Height - height) < walker.Height / 2)
                    floors[i].Cramped = true;
        }
    }

    void Mark(in NavBox area, in Bounds box)
    {
        var around = area.Bounds;
        if (!around.Touches(box)) return;
        var (low, high) = (ToCells(around.Min), ToCells(around.Max));
        for (var z = Math.Max((int)low.Z, 0); z <= Math.Min((int)high.Z, side - 1); z++)
            for (var x = Math.Max((int)low.X, 0); x <= Math.Min((int)high.X, side - 1); x++)
            {
                var column = z * side + x;
                var at = box.Min + new Vector3(x + 0.5f, 0, z + 0.5f) * walker.Cell;
                for (var i = firstFloor[column]; i < firstFloor[column + 1]; i++)
                    if (area.Holds(at with { Y = floors[i].Height }))
                        floors[i].Area = (byte)area.Area;
            }
    }

    // ---- rows without a gap ----

    /// <summary>Where one stands in a cell: in its middle, or at the corner ahead and to the right.</summary>
    float HeightOf(int floor, int column)
    {
        if (mesh.Shift == 0) return floors[floor].Height;
        var (right, ahead) = (Beside(floors[floor], column + 1), Beside(floors[floor], column + side));
        return right < 0 || ahead < 0 ? floors[floor].Height : (floors[right].Height + floors[ahead].Height) / 2;
    }

    void Collect(NavTile tile)
    {
        var runs = new List<NavRun>();
        var heights = new List<ushort>();
        for (var z = 0; z < NavTile.Cells; z++)
            for (var x = 0; x < NavTile.Cells; x++)
            {
                var column = (z + margin) * side + x + margin;
                for (var i = firstFloor[column]; i < firstFloor[column + 1]; i++)
                {
                    if (floors[i].Cramped || floors[i].Taken) continue;
                    var run = new NavRun((byte)z, (byte)x, (byte)x, floors[i].Area, heights.Count);
                    for (int at = i, to = x; ;)
                    {
                        floors[at].Taken = true;
                        heights.Add(mesh.Pack(HeightOf(at, column + to - x)));
                        run.To = (byte)to;
                        if (++to % NavTile.Largest == 0) break;
                        at = Beside(floors[at], column + to - x);
                        if (at < 0 || floors[at].Cramped || floors[at].Taken || floors[at].Area != run.Area) break;
                    }
                    runs.Add(run);
                }
            }
        tile.Take([.. runs], [.. heights]);
    }
}
