namespace Lorvex.Platform;

/// <summary>What is solid, as slabs in columns: the ground's height is asked, faces are cut along the cells.</summary>
partial class FloorFinder
{
    struct Slab
    {
        public float Low, High;

        /// <summary>Level enough to stand on?</summary>
        public bool Even;

        /// <summary>The next one in this column, -1 = none.</summary>
        public int Above;
    }

    /// <summary>Of each column; -1 = empty.</summary>
    readonly int[] lowest;

    Slab[] slabs = new Slab[1 << 15];
    int slabCount;

    /// <summary>Of a closed shape, in each column: it is filled from its lowest to its highest face.</summary>
    readonly Slab[] filling;

    void AddGround(HeightGrid grid, in Bounds around, in Bounds box)
    {
        // where people dug lie many small ones
        var (low, high) = CellsOf(around);
        for (var z = low.Z; z <= high.Z; z++)
            for (var x = low.X; x <= high.X; x++)
            {
                var at = box.Min + new Vector3(x + 0.5f, 0, z + 0.5f) * walker.Cell;
                if (grid.FloorAt(at, out var height, out var upright) && height >= box.Min.Y && height <= box.Max.Y)
                    Add(z * side + x, height, height, upright >= evenUp);
            }
    }

    void AddFaces(Collider solid, in Bounds box)
    {
        triangles.Clear();
        solid.AddTriangles(box, triangles);
        var closed = solid is SolidCollider;
        for (var i = 0; i < triangles.Count; i += 3)
        {
            var (a, b, c) = (triangles[i], triangles[i + 1], triangles[i + 2]);
            var up = Vector3.Cross(b - a, c - a).Normalised.Y;
            Rasterise(ToCells(a), ToCells(b), ToCells(c), up >= evenUp, closed);
        }
        if (!closed) return;

        var (low, high) = CellsOf(solid.Bounds);
        for (var z = low.Z; z <= high.Z; z++)
            for (var x = low.X; x <= high.X; x++)
            {
                ref var fill = ref filling[z * side + x];
                if (fill.Above == 0) continue;
                Add(z * side + x, fill.Low, fill.High, fill.Even);
                fill = default;
            }
    }

    /// <summary>The first and the last column under a box, and one more around: the box is rounded.</summary>
    ((int X, int Z) Low, (int X, int Z) High) CellsOf(in Bounds box)
    {
        var (low, high) = (ToCells(box.Min), ToCells(box.Max));
        return ((Math.Max((int)low.X - 1, 0), Math.Max((int)low.Z - 1, 0)),
            (Math.Min((int)high.X + 1, side - 1), Math.Min((int)high.Z + 1, side - 1)));
    }

    Vector3 ToCells(Vector3 point) => new((point.X - mesh.Corner.X) / walker.Cell - firstX, point.Y,
        (point.Z - mesh.Corner.Z) / walker.Cell - firstZ);

    /// <summary>Every cell that the triangle touches gets a slab as high as the part of the triangle in it.</summary>
    void Rasterise(Vector3 a, Vector3 b, Vector3 c, bool even, bool closed)
    {
        var (min, max) = (Vector3.Min(a, Vector3.Min(b, c)), Vector3.Max(a, Vector3.Max(b, c)));
        if (max.X < 0 || max.Z < 0 || min.X >= side || min.Z >= side) return;

        // room for a triangle that was cut on four sides
        Span<Vector3> left = stackalloc Vector3[10], rest = stackalloc Vector3[10], row = stackalloc Vector3[10], cell =
            stackalloc Vector3[10];
        left[0] = a;
        left[1] = b;
        left[2] = c;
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
                // two halves of a slope meet in a cell: both are as high there as its middle, or one would seem a step on the other
                if (even) high = HeightAt(a, b, c, x + 0.5f, z + 0.5f);
                low = MathF.Min(low, high);
                if (closed) Enclose(z * side + x, low, high, stands);
                else Add(z * side + x, low, high, stands);
            }
        }
    }

    /// <summary>The part of a convex polygon on the near side of a line across x (axis 0) or z (axis 2).</summary>
    static int Below(ReadOnlySpan<Vector3> polygon, int count, float at, int axis, Span<Vector3> into) =>
        Cut(polygon[..count], at, axis, 1, into);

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
            last = point;
            lastOut = pointOut;
        }
        return count;
    }

    static bool Covers(Vector3 a, Vector3 b, Vector3 c, float x, float z)
    {
        bool Inside(Vector3 from, Vector3 to) => (to.X - from.X) * (z - from.Z) - (to.Z - from.Z) * (x - from.X) <= 1e-4f;
        return Inside(a, b) && Inside(b, c) && Inside(c, a);
    }

    /// <summary>Of the plane through a triangle.</summary>
    static float HeightAt(Vector3 a, Vector3 b, Vector3 c, float x, float z)
    {
        var normal = Vector3.Cross(b - a, c - a);
        return a.Y - ((x - a.X) * normal.X + (z - a.Z) * normal.Z) / normal.Y;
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
        var below = -1;
        var next = lowest[column];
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
}
