namespace Lorvex.Art;

/// <summary>A shape made ready for many short rays: for shading and for measuring.</summary>
public sealed class Rays
{
    struct Box
    {
        public Vector3 Min, Max;

        /// <summary>First triangle and how many, or the second of two boxes; the first one follows at once.</summary>
        public int First, Count;
    }

    readonly List<Box> boxes = [];
    readonly (Vector3 A, Vector3 AB, Vector3 AC)[] triangles;

    public Rays(params IEnumerable<Shape> shapes)
    {
        var all = shapes.SelectMany(shape => shape.Parts.Values.SelectMany(part => part.Chunk(3))
            .Select(t => (A: shape.Corners[t[0]].Position, B: shape.Corners[t[1]].Position, C: shape.Corners[t[2]].Position))).ToArray();
        Split(all, 0, all.Length);
        triangles = [.. all.Select(t => (t.A, t.B - t.A, t.C - t.A))];
    }

    void Split((Vector3 A, Vector3 B, Vector3 C)[] all, int first, int count)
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
        Array.Sort(all, first, count, Comparer<(Vector3 A, Vector3 B, Vector3 C)>.Create((s, t) => (s.A + s.B + s.C)[axis].CompareTo((t.A + t.B + t.C)[axis])));
        Split(all, first, count / 2);
        boxes[place] = boxes[place] with { First = boxes.Count, Count = 0 };
        Split(all, first + count / 2, count - count / 2);
    }

    /// <summary>Distance to the nearest triangle, from either side; infinity when nothing is within reach.</summary>
    public float Hit(Vector3 from, Vector3 direction, float reach = float.PositiveInfinity)
    {
        if (triangles.Length == 0) return float.PositiveInfinity;
        var (inverse, nearest) = (Vector3.One / direction, reach);
        var hit = false;
        Span<int> left = stackalloc int[64];
        var depth = 1;
        left[0] = 0;
        while (depth > 0)
        {
            var place = left[--depth];
            var box = boxes[place];
            var (t0, t1) = ((box.Min - from) * inverse, (box.Max - from) * inverse);
            var (near, far) = (Vector3.Min(t0, t1), Vector3.Max(t0, t1));
            if (MathF.Max(MathF.Max(near.X, near.Y), MathF.Max(near.Z, 0)) > MathF.Min(MathF.Min(far.X, far.Y), MathF.Min(far.Z, nearest))) continue;
            if (box.Count == 0)
            {
                left[depth++] = box.First;
                left[depth++] = place + 1;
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
                if (t <= 0 || t >= nearest) continue;
                (nearest, hit) = (t, true);
            }
        }
        return hit ? nearest : float.PositiveInfinity;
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
