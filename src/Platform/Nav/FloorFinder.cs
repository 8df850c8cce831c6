namespace Lorvex.Platform;

/// <summary>
/// Finds where a walker has room in one tile: what is solid becomes slabs in columns a cell wide, their tops are floors,
/// and floors lose what lies too close to a wall or an edge. Each worker has one and uses it for tile after tile.
/// </summary>
sealed partial class FloorFinder
{
    struct Floor
    {
        public float Height, Ceiling;
        public byte Area;

        /// <summary>Too near to a wall or an edge.</summary>
        public bool Cramped;

        public bool Taken;
    }

    readonly NavMesh mesh;
    readonly Walker walker;

    /// <summary>Cells around the tile that are looked at too: walls there take room here.</summary>
    readonly int margin;

    readonly int side;
    readonly float evenUp, step;
    readonly (int X, int Z)[] tooNear;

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
        tooNear = [.. from x in Enumerable.Range(-around, 2 * around + 1) from z in Enumerable.Range(-around, 2 * around
            + 1) where TooNear(x + mesh.Shift, z + mesh.Shift) select (x, z)];
        lowest = new int[side * side];
        firstFloor = new int[side * side + 1];
        filling = new Slab[side * side];
    }

    /// <summary>Is a wall in a cell so far away too near? A slanting one ends on average a little before the cell's middle.</summary>
    bool TooNear(float x, float z)
    {
        var distance = MathF.Sqrt(x * x + z * z);
        return distance == 0 || distance + 0.5f * (MathF.Abs(x) + MathF.Abs(z)) / distance - 0.5f < walker.Radius / walker.Cell - 0.05f;
    }

    public void Fill(NavTile tile, List<Collider> solids, IReadOnlyList<NavBox> areas)
    {
        firstX = tile.X * NavTile.Cells - margin;
        firstZ = tile.Z * NavTile.Cells - margin;
        var corner = mesh.Corner + new Vector3(firstX, 0, firstZ) * walker.Cell;
        var box = new Bounds(corner, corner + new Vector3(side * walker.Cell, mesh.Box.Size.Y, side * walker.Cell));

        Array.Fill(lowest, -1);
        slabCount = 0;
        foreach (var solid in solids)
        {
            if (solid is GroundCollider { Grid: { } grid }) AddGround(grid, solid.Bounds, box);
            else AddFaces(solid, box);
        }
        FindFloors();
        KeepOffWalls();
        foreach (var area in areas) Mark(area, box);
        Collect(tile);
    }

    // ---- where one can stand ----

    void FindFloors()
    {
        floorCount = 0;
        for (var column = 0; column < lowest.Length; column++)
        {
            firstFloor[column] = floorCount;
            var under = float.MinValue;
            var underEven = false;
            for (var i = lowest[column]; i >= 0; i = slabs[i].Above)
            {
                ref readonly var slab = ref slabs[i];
                // a low thing with steep sides is stepped over
                var even = slab.Even || (underEven && slab.High - under <= step);
                under = slab.High;
                underEven = slab.Even;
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
        var (low, high) = CellsOf(area.Bounds);
        for (var z = low.Z; z <= high.Z; z++)
            for (var x = low.X; x <= high.X; x++)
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
        var right = Beside(floors[floor], column + 1);
        var ahead = Beside(floors[floor], column + side);
        return right < 0 || ahead < 0 ? floors[floor].Height : (floors[right].Height + floors[ahead].Height) / 2;
    }

    void Collect(NavTile tile)
    {
        var runs = new List<NavRun>();
        var heights = new List<byte>();
        Span<ushort> along = stackalloc ushort[NavTile.Largest];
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
                        along[to - x] = mesh.Pack(HeightOf(at, column + to - x));
                        run.To = (byte)to;
                        if (++to % NavTile.Largest == 0) break;
                        at = Beside(floors[at], column + to - x);
                        if (at < 0 || floors[at].Cramped || floors[at].Taken || floors[at].Area != run.Area) break;
                    }
                    NavTile.Pack(x, along[..(run.To - x + 1)], mesh.Unseen, heights);
                    runs.Add(run);
                }
            }
        tile.Take([.. runs], [.. heights]);
    }
}
