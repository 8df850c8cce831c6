namespace Lorvex.Art;

/// <summary>A shape made ready for many short rays: for shading and for measuring.</summary>
public sealed class Rays
{
    struct Box
    {
        public Vector3 Min, Max;

        /// <summary>First triangle and how many, or the second of two boxes; the first one follows at once.</summary>
        public int First, Count;

        /// <summary>The one that follows lies lower along this axis.</summary>
        public int Axis;
    }

    readonly Box[] boxes;
    readonly (Vector3 A, Vector3 AB, Vector3 AC)[] triangles;
    readonly int[] numbers;

    public Rays(params IEnumerable<Shape> shapes) : this(shapes.SelectMany(shape => shape.Parts.Values.SelectMany(part => part.Chunk(3))
        .Select(t => (shape.Corners[t[0]].Position, shape.Corners[t[1]].Position, shape.Corners[t[2]].Position))))
    {
    }

    public Rays(IEnumerable<(Vector3 A, Vector3 B, Vector3 C)> corners)
    {
        var all = corners.Select((t, i) => (t.A, t.B, t.C, i)).ToArray();
        var made = new List<Box>();
        Split(made, all, 0, all.Length);
        boxes = [.. made];
        triangles = [.. all.Select(t => (t.A, t.B - t.A, t.C - t.A))];
        numbers = [.. all.Select(t => t.i)];
    }

    static void Split(List<Box> boxes, (Vector3 A, Vector3 B, Vector3 C, int Number)[] all, int first, int count)
    {
        var (place, bounds) = (boxes.Count, Bounds.None);
        for (var i = first; i < first + count; i++)
        {
            bounds.Add(all[i].A);
            bounds.Add(all[i].B);
            bounds.Add(all[i].C);
        }
        boxes.Add(new Box { Min = bounds.Min, Max = bounds.Max, First = first, Count = count });
        if (count <= 6) return;
        var size = bounds.Size;
        var axis = size.X > size.Y && size.X > size.Z ? 0 : size.Y > size.Z ? 1 : 2;
        Array.Sort(all, first, count, Comparer<(Vector3 A, Vector3 B, Vector3 C, int Number)>.Create((s, t) => (s.A + s.B + s.C)[axis].CompareTo((t.A + t.B + t.C)[axis])));
        var half = Best(all.AsSpan(first, count));
        Split(boxes, all, first, half);
        boxes[place] = boxes[place] with { First = boxes.Count, Count = 0, Axis = axis };
        Split(boxes, all, first + half, count - half);
    }

    /// <summary>How many go into the first box, so that a ray meets as little as it can in both.</summary>
    static int Best(ReadOnlySpan<(Vector3 A, Vector3 B, Vector3 C, int Number)> all)
    {
        var behind = new float[all.Length];
        var bounds = Bounds.None;
        for (var i = all.Length - 1; i > 0; i--) behind[i] = Grow(ref bounds, all[i]);
        bounds = Bounds.None;
        var (best, least) = (all.Length / 2, float.MaxValue);
        for (var i = 1; i < all.Length; i++)
        {
            var cost = Grow(ref bounds, all[i - 1]) * i + behind[i] * (all.Length - i);
            if (cost < least) (best, least) = (i, cost);
        }
        return best;

        static float Grow(ref Bounds bounds, in (Vector3 A, Vector3 B, Vector3 C, int Number) t)
        {
            bounds.Add(t.A);
            bounds.Add(t.B);
            bounds.Add(t.C);
            var size = bounds.Size;
            return size.X * size.Y + size.Y * size.Z + size.Z * size.X;
        }
    }

    /// <summary>Distance to the nearest triangle, from either side; infinity when nothing is within reach.</summary>
    public float Hit(Vector3 from, Vector3 direction, float reach = float.PositiveInfinity) => Find(from, direction, out _, out _, reach);

    /// <summary>Says of a triangle whether it is solid at a place: leaves have holes.</summary>
    public delegate bool Solid(int triangle, Vector2 place);

    /// <summary>
    /// The same, with the triangle's number as it was handed in, and how much of its second and third corner there is at the
    /// place. <paramref name="any"/>: whether something is in the way is all that matters, not what is nearest.
    /// </summary>
    public float Find(Vector3 from, Vector3 direction, out int triangle, out Vector2 place, float reach = float.PositiveInfinity, Solid? solid = null, bool any = false)
    {
        (triangle, place) = (-1, default);
        if (triangles.Length == 0) return float.PositiveInfinity;
        var (inverse, nearest) = (Vector3.One / direction, reach);
        Span<int> left = stackalloc int[128];
        var depth = 1;
        left[0] = 0;
        while (depth > 0)
        {
            var at = left[--depth];
            var box = boxes[at];
            var (t0, t1) = ((box.Min - from) * inverse, (box.Max - from) * inverse);
            var (near, far) = (Vector3.Min(t0, t1), Vector3.Max(t0, t1));
            if (MathF.Max(MathF.Max(near.X, near.Y), MathF.Max(near.Z, 0)) > MathF.Min(MathF.Min(far.X, far.Y), MathF.Min(far.Z, nearest))) continue;
            if (box.Count == 0)
            {
                // the nearer one first: it may hide the other
                var (lower, upper) = (at + 1, box.First);
                left[depth++] = direction[box.Axis] > 0 ? upper : lower;
                left[depth++] = direction[box.Axis] > 0 ? lower : upper;
                continue;
            }
            for (var i = box.First; i < box.First + box.Count; i++)
            {
                var (a, ab, ac) = triangles[i];
                var p = Vector3.Cross(direction, ac);
                var scale = Vector3.Dot(ab, p);
                if (MathF.Abs(scale) < 1e-14f) continue;
                var to = from - a;
                var u = Vector3.Dot(to, p) / scale;
                if (u is < 0 or > 1) continue;
                var q = Vector3.Cross(to, ab);
                var v = Vector3.Dot(direction, q) / scale;
                if (v < 0 || u + v > 1) continue;
                var t = Vector3.Dot(ac, q) / scale;
                if (t <= 0 || t >= nearest || (solid != null && !solid(numbers[i], new Vector2(u, v)))) continue;
                (nearest, triangle, place) = (t, i, new Vector2(u, v));
                if (any) break;
            }
            if (any && triangle >= 0) break;
        }
        if (triangle < 0) return float.PositiveInfinity;
        triangle = numbers[triangle];
        return nearest;
    }

    /// <summary>The share of the half sphere above a point from which light comes, 0..1.</summary>
    public float Openness(Vector3 point, Vector3 normal, float reach, int rays = 48)
    {
        if (normal == Vector3.Zero) return 1;
        var (turn, from, open) = (Rotations.FromTo(Vector3.UnitY, normal), point + normal * 0.001f, 0f);
        for (var i = 0; i < rays; i++)
        {
            // evenly spread, more of them steep: a flat ray brings little light
            var (height, angle) = (MathF.Sqrt(1 - (i + 0.5f) / rays), i * 2.399963f);
            var (sin, cos) = MathF.SinCos(angle);
            var flat = MathF.Sqrt(1 - height * height);
            var distance = Hit(from, turn * new Vector3(cos * flat, height, sin * flat), reach);
            open += distance < reach ? distance / reach * 0.5f : 1;
        }
        return open / rays;
    }
}
