namespace Lorvex.Platform;

/// <summary>
/// The ground: heights at even steps along two level directions, edited in place. Drawing, collision, paths and digging
/// all read this one grid. Node (i, j) lies at <see cref="Origin"/> + i cells along <see cref="U"/> + j cells along
/// <see cref="V"/>; its height is the world's y. After editing, call <see cref="Changed(int, int, int, int)"/>.
/// </summary>
public sealed class HeightGrid
{
    public readonly int Rows, Columns;

    /// <summary>Metres between two nodes.</summary>
    public readonly float Cell;

    /// <summary>Where node (0, 0) stands; its height plays no part.</summary>
    public readonly Vector3 Origin;

    /// <summary>Level unit directions at a right angle: rows follow u, columns follow v.</summary>
    public readonly Vector3 U, V;

    public readonly float[] Heights;

    /// <summary>
    /// Nodes that something else covers (trench floors, cellars). A triangle is missing only where all three of its nodes are.
    /// </summary>
    public readonly bool[] Covered;

    /// <summary>Cells (by their first node) without ground: another grid, a finer one, has it.</summary>
    public readonly bool[] Elsewhere;

    /// <summary>Do corners taken in the order of the grid face up?</summary>
    internal readonly bool FacesUp;

    /// <summary>Told after each edit: first and last node of the changed window.</summary>
    public event Action<int, int, int, int>? Edited;

    /// <param name="rows">Nodes along u, one more than there are cells.</param>
    /// <param name="columns">Nodes along v.</param>
    public HeightGrid(int rows, int columns, float cell, Vector3 origin, Vector3 u, Vector3 v)
    {
        Rows = rows;
        Columns = columns;
        Cell = cell;
        Origin = origin;
        (U, V) = ((u with { Y = 0 }).Normalised, (v with { Y = 0 }).Normalised);
        FacesUp = Vector3.Cross(V, U).Y > 0;
        Heights = new float[rows * columns];
        Covered = new bool[rows * columns];
        Elsewhere = new bool[rows * columns];
    }

    /// <summary>Rows along x, columns along z.</summary>
    public HeightGrid(int rows, int columns, float cell, Vector3 origin = default)
        : this(rows, columns, cell, origin, Vector3.UnitX, Vector3.UnitZ) { }

    public ref float this[int i, int j] => ref Heights[i * Columns + j];

    public int Index(int i, int j) => i * Columns + j;

    /// <summary>Changes whenever the ground does.</summary>
    public int Version { get; private set; }

    /// <summary>Between the lowest and highest node ever seen: never too small, so that what asks needn't look at them all.</summary>
    public float Lowest { get; private set; }

    public float Highest { get; private set; }

    /// <summary>All of it was written.</summary>
    public void Changed()
    {
        (Lowest, Highest) = (float.MaxValue, float.MinValue);
        Changed(0, 0, Rows - 1, Columns - 1);
    }

    /// <summary>Nodes (i0, j0) to (i1, j1), both included, were written.</summary>
    public void Changed(int i0, int j0, int i1, int j1)
    {
        i0 = Math.Max(i0, 0);
        j0 = Math.Max(j0, 0);
        i1 = Math.Min(i1, Rows - 1);
        j1 = Math.Min(j1, Columns - 1);
        for (var i = i0; i <= i1; i++)
            for (var j = j0; j <= j1; j++)
            {
                var height = Heights[i * Columns + j];
                Lowest = MathF.Min(Lowest, height);
                Highest = MathF.Max(Highest, height);
            }
        Version++;
        Edited?.Invoke(i0, j0, i1, j1);
    }

    // ---- places ----

    /// <summary>In cells: node (i, j) is at (i, j).</summary>
    public Vector2 ToGrid(Vector3 point)
    {
        var (x, z) = (point.X - Origin.X, point.Z - Origin.Z);
        return new Vector2((x * U.X + z * U.Z) / Cell, (x * V.X + z * V.Z) / Cell);
    }

    public Vector3 Node(int i, int j)
    {
        var (u, v) = (i * Cell, j * Cell);
        return new Vector3(Origin.X + U.X * u + V.X * v, Heights[i * Columns + j], Origin.Z + U.Z * u + V.Z * v);
    }

    public bool Inside(Vector3 point) => Inside(ToGrid(point));

    bool Inside(Vector2 place) => place.X >= 0 && place.Y >= 0 && place.X <= Rows - 1 && place.Y <= Columns - 1;

    /// <summary>The two triangles of a cell (i, j): the half with its first node, and the other. Same sides up.</summary>
    public void Corners(int i, int j, bool farHalf, out Vector3 a, out Vector3 b, out Vector3 c)
    {
        if (farHalf) (a, b, c) = (Node(i, j + 1), Node(i + 1, j + 1), Node(i + 1, j));
        else (a, b, c) = (Node(i, j), Node(i, j + 1), Node(i + 1, j));
        if (!FacesUp) (b, c) = (c, b);
    }

    /// <summary>Is there ground in this half of a cell?</summary>
    public bool Solid(int i, int j, bool farHalf)
    {
        var first = i * Columns + j;
        return !Elsewhere[first] && !(Covered[first + 1] && Covered[first + Columns] && Covered[farHalf ? first + Columns + 1 : first]);
    }

    /// <summary>The height of the surface itself, on its triangles. Beyond the edge: that of the edge.</summary>
    public float HeightAt(Vector3 point)
    {
        Locate(point, out var i, out var j, out var u, out var v);
        return HeightIn(i, j, u, v, out _, out _);
    }

    /// <summary>On the triangle of a cell, and how much it rises along it: from the corner at its right angle.</summary>
    float HeightIn(int i, int j, float u, float v, out float alongU, out float alongV)
    {
        var first = i * Columns + j;
        var h01 = Heights[first + 1];
        var h10 = Heights[first + Columns];
        var far = u + v > 1;
        var corner = Heights[far ? first + Columns + 1 : first];
        (alongU, alongV) = far ? (corner - h01, corner - h10) : (h10 - corner, h01 - corner);
        return far ? corner - (1 - u) * alongU - (1 - v) * alongV : corner + u * alongU + v * alongV;
    }

    /// <summary>Is there ground, or a hole?</summary>
    public bool SolidAt(Vector3 point)
    {
        Locate(point, out var i, out var j, out var u, out var v);
        return Solid(i, j, u + v > 1);
    }

    /// <summary>All at once, for who asks about millions of points. False in a hole and beyond the edge.</summary>
    /// <param name="upright">1 where it is level, 0 on a wall.</param>
    public bool FloorAt(Vector3 point, out float height, out float upright)
    {
        height = 0;
        upright = 0;
        var place = ToGrid(point);
        if (!Inside(place)) return false;
        Locate(place, out var i, out var j, out var u, out var v);
        if (!Solid(i, j, u + v > 1)) return false;
        height = HeightIn(i, j, u, v, out var alongU, out var alongV);
        upright = Cell / MathF.Sqrt(Cell * Cell + alongU * alongU + alongV * alongV);
        return true;
    }

    /// <summary>Points up.</summary>
    public Vector3 NormalAt(Vector3 point)
    {
        Locate(point, out var i, out var j, out var u, out var v);
        Corners(i, j, u + v > 1, out var a, out var b, out var c);
        return Vector3.Cross(b - a, c - a).Normalised;
    }

    /// <summary>The cell under a point, and where in it, each 0..1.</summary>
    void Locate(Vector3 point, out int i, out int j, out float u, out float v) => Locate(ToGrid(point), out i, out j, out u, out v);

    void Locate(Vector2 place, out int i, out int j, out float u, out float v)
    {
        i = (int)Math.Clamp(MathF.Floor(place.X), 0, Rows - 2);
        j = (int)Math.Clamp(MathF.Floor(place.Y), 0, Columns - 2);
        (u, v) = (Math.Clamp(place.X - i, 0, 1), Math.Clamp(place.Y - j, 0, 1));
    }
}
