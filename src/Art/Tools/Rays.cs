using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Runtime.Intrinsics;

namespace Lorvex.Art;

/// <summary>A shape made ready for many short rays: for shading and for measuring.</summary>
public sealed class Rays
{
    /// <summary>Eight boxes side by side: one look tells which of them a ray meets. Missing ones are inside out.</summary>
    struct Boxes
    {
        public Vector256<float> MinX, MinY, MinZ, MaxX, MaxY, MaxZ;

        /// <summary>Of each box: more boxes, or ~ the eight triangles in it.</summary>
        public Inside Holds;
    }

    [InlineArray(8)]
    struct Inside
    {
        int first;
    }

    /// <summary>A corner of eight triangles and the two sides that begin there. What is missing has no area.</summary>
    struct Eight
    {
        public Vector256<float> X, Y, Z, FirstX, FirstY, FirstZ, SecondX, SecondY, SecondZ;
    }

    readonly List<Boxes> boxes = [];
    readonly List<Eight> eights = [];

    /// <summary>Of each triangle in the eights, as it was handed in.</summary>
    readonly List<int> numbers = [];

    public Rays(params IEnumerable<Shape> shapes) : this(shapes.SelectMany(shape => shape.Parts.Values.SelectMany(part => part.Chunk(3))
        .Select(t => (shape.Corners[t[0]].Position, shape.Corners[t[1]].Position, shape.Corners[t[2]].Position))))
    {
    }

    public Rays(IEnumerable<(Vector3 A, Vector3 B, Vector3 C)> corners)
    {
        var all = corners.Select((t, i) => (t.A, t.B, t.C, i)).ToArray();
        var bounds = Bounds.None;
        foreach (ref readonly var t in all.AsSpan()) Grow(ref bounds, t);
        Put([(0, all.Length, bounds)], all);
    }

    /// <summary>Opens the largest box until there are eight, and puts what is in them below.</summary>
    int Put(List<(int Start, int Count, Bounds Box)> few, (Vector3 A, Vector3 B, Vector3 C, int Number)[] all)
    {
        while (few.Count < 8)
        {
            var (largest, most) = (-1, -1f);
            for (var i = 0; i < few.Count; i++)
                if (few[i].Count > 8 && HalfSurface(few[i].Box) is var surface && surface > most)
                    (largest, most) = (i, surface);
            if (largest < 0) break;
            var (start, count, box) = few[largest];
            var half = Split(all.AsSpan(start, count), box.Size, out var first, out var second);
            few[largest] = (start, half, first);
            few.Add((start + half, count - half, second));
        }

        var place = boxes.Count;
        boxes.Add(default);
        var eight = new Boxes
        {
            MinX = Vector256.Create(float.PositiveInfinity), MinY = Vector256.Create(float.PositiveInfinity),
            MinZ = Vector256.Create(float.PositiveInfinity), MaxX = Vector256.Create(float.NegativeInfinity),
            MaxY = Vector256.Create(float.NegativeInfinity), MaxZ = Vector256.Create(float.NegativeInfinity),
        };
        for (var i = 0; i < few.Count; i++)
        {
            var (start, count, box) = few[i];
            (eight.MinX, eight.MinY, eight.MinZ) =
                (eight.MinX.WithElement(i, box.Min.X), eight.MinY.WithElement(i, box.Min.Y), eight.MinZ.WithElement(i, box.Min.Z));
            (eight.MaxX, eight.MaxY, eight.MaxZ) =
                (eight.MaxX.WithElement(i, box.Max.X), eight.MaxY.WithElement(i, box.Max.Y), eight.MaxZ.WithElement(i, box.Max.Z));
            eight.Holds[i] = count > 8 ? Put([few[i]], all) : ~eights.Count;
            if (count <= 8) Pack(all.AsSpan(start, count));
        }
        boxes[place] = eight;
        return place;
    }

    /// <summary>Sorts them along the longest side and says how many belong into the first half.</summary>
    static int Split(Span<(Vector3 A, Vector3 B, Vector3 C, int Number)> all, Vector3 size, out Bounds first, out Bounds second)
    {
        var axis = size.X > size.Y && size.X > size.Z ? 0 : size.Y > size.Z ? 1 : 2;
        all.Sort((s, t) => (s.A + s.B + s.C)[axis].CompareTo((t.A + t.B + t.C)[axis]));
        var half = Best(all);
        (first, second) = (Bounds.None, Bounds.None);
        foreach (ref readonly var t in all[..half]) Grow(ref first, t);
        foreach (ref readonly var t in all[half..]) Grow(ref second, t);
        return half;
    }

    void Pack(ReadOnlySpan<(Vector3 A, Vector3 B, Vector3 C, int Number)> few)
    {
        var eight = new Eight();
        for (var i = 0; i < 8; i++)
        {
            numbers.Add(i < few.Length ? few[i].Number : -1);
            if (i >= few.Length) continue;
            var (at, first, second) = (few[i].A, few[i].B - few[i].A, few[i].C - few[i].A);
            (eight.X, eight.Y, eight.Z) = (eight.X.WithElement(i, at.X), eight.Y.WithElement(i, at.Y), eight.Z.WithElement(i, at.Z));
            (eight.FirstX, eight.FirstY, eight.FirstZ) =
                (eight.FirstX.WithElement(i, first.X), eight.FirstY.WithElement(i, first.Y), eight.FirstZ.WithElement(i, first.Z));
            (eight.SecondX, eight.SecondY, eight.SecondZ) =
                (eight.SecondX.WithElement(i, second.X), eight.SecondY.WithElement(i, second.Y), eight.SecondZ.WithElement(i, second.Z));
        }
        eights.Add(eight);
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
            // eight cost as much as one
            var cost = Grow(ref bounds, all[i - 1]) * ((i + 7) / 8) + behind[i] * ((all.Length - i + 7) / 8);
            if (cost < least) (best, least) = (i, cost);
        }
        return best;
    }

    /// <summary>Takes in a triangle, and gives half the surface there is now.</summary>
    static float Grow(ref Bounds bounds, in (Vector3 A, Vector3 B, Vector3 C, int Number) t)
    {
        bounds.Add(t.A);
        bounds.Add(t.B);
        bounds.Add(t.C);
        return HalfSurface(bounds);
    }

    static float HalfSurface(in Bounds bounds)
    {
        var size = bounds.Size;
        return size.X * size.Y + size.Y * size.Z + size.Z * size.X;
    }

    /// <summary>Distance to the nearest triangle, from either side; infinity when nothing is within reach.</summary>
    public float Hit(Vector3 from, Vector3 direction, float reach = float.PositiveInfinity) => Find(from, direction, out _, out _, reach);

    /// <summary>Says of a triangle whether it is solid at a place: leaves have holes.</summary>
    public delegate bool Solid(int triangle, Vector2 place);

    /// <summary>
    /// The same, with the triangle's number as it was handed in, and how much of its second and third corner there is at the
    /// place. <paramref name="any"/>: whether something is in the way is all that matters, not what is nearest.
    /// </summary>
    [SkipLocalsInit]
    public float Find(Vector3 from, Vector3 direction, out int triangle, out Vector2 place, float reach = float.PositiveInfinity,
        Solid? solid = null, bool any = false)
    {
        (triangle, place) = (-1, default);
        var nearest = reach;
        var boxes = CollectionsMarshal.AsSpan(this.boxes);
        var eights = CollectionsMarshal.AsSpan(this.eights);
        var (dx, dy, dz) = (Vector256.Create(direction.X), Vector256.Create(direction.Y), Vector256.Create(direction.Z));
        var (ox, oy, oz) = (Vector256.Create(from.X), Vector256.Create(from.Y), Vector256.Create(from.Z));
        var (ix, iy, iz) =
            (Vector256.Create(Inverse(direction.X)), Vector256.Create(Inverse(direction.Y)), Vector256.Create(Inverse(direction.Z)));
        // through which of its two sides a ray comes into a box
        var (fromX, fromY, fromZ) = (ix[0] > 0, iy[0] > 0, iz[0] > 0);
        Span<(int Holds, float Enter)> left = stackalloc (int, float)[256];
        Span<float> enters = stackalloc float[8];
        var depth = 1;
        left[0] = (0, 0);
        while (depth > 0)
        {
            var (at, reached) = left[--depth];
            if (reached > nearest) continue;
            if (at >= 0)
            {
                ref readonly var box = ref boxes[at];
                var enter = Vector256.MaxNative(Vector256.MaxNative(((fromX ? box.MinX : box.MaxX) - ox) * ix,
                    ((fromY ? box.MinY : box.MaxY) - oy) * iy),
                    Vector256.MaxNative(((fromZ ? box.MinZ : box.MaxZ) - oz) * iz, Vector256<float>.Zero));
                var leave = Vector256.MinNative(Vector256.MinNative(((fromX ? box.MaxX : box.MinX) - ox) * ix,
                    ((fromY ? box.MaxY : box.MinY) - oy) * iy),
                    Vector256.MinNative(((fromZ ? box.MaxZ : box.MinZ) - oz) * iz, Vector256.Create(nearest)));
                enter.CopyTo(enters);
                var first = depth;
                for (var hit = Vector256.LessThanOrEqual(enter, leave).ExtractMostSignificantBits(); hit != 0; hit &= hit - 1)
                {
                    // the nearest one comes first: it may hide the others
                    var (number, slot) = (BitOperations.TrailingZeroCount(hit), depth++);
                    for (; slot > first && left[slot - 1].Enter < enters[number]; slot--) left[slot] = left[slot - 1];
                    left[slot] = (box.Holds[number], enters[number]);
                }
                continue;
            }

            ref readonly var eight = ref eights[~at];
            var (px, py, pz) = Cross(dx, dy, dz, eight.SecondX, eight.SecondY, eight.SecondZ);
            var scale = Vector256<float>.One / (eight.FirstX * px + eight.FirstY * py + eight.FirstZ * pz);
            var (x, y, z) = (ox - eight.X, oy - eight.Y, oz - eight.Z);
            var (qx, qy, qz) = Cross(x, y, z, eight.FirstX, eight.FirstY, eight.FirstZ);
            var (u, v) = ((x * px + y * py + z * pz) * scale, (dx * qx + dy * qy + dz * qz) * scale);
            var t = (eight.SecondX * qx + eight.SecondY * qy + eight.SecondZ * qz) * scale;
            var zero = Vector256<float>.Zero;
            var met = Vector256.GreaterThanOrEqual(u, zero) & Vector256.GreaterThanOrEqual(v, zero) & Vector256.LessThanOrEqual(u + v,
                Vector256<float>.One) & Vector256.GreaterThan(t, zero);
            for (var lanes = met.ExtractMostSignificantBits(); lanes != 0; lanes &= lanes - 1)
            {
                var lane = BitOperations.TrailingZeroCount(lanes);
                var (number, spot) = (numbers[~at * 8 + lane], new Vector2(u[lane], v[lane]));
                if (t[lane] >= nearest || (solid != null && !solid(number, spot))) continue;
                (nearest, triangle, place) = (t[lane], number, spot);
                if (any) return nearest;
            }
        }
        return triangle < 0 ? float.PositiveInfinity : nearest;
    }

    /// <summary>A way along an axis never leaves a box by its sides, but 0 times infinity is no number.</summary>
    static float Inverse(float way) => 1 / (MathF.Abs(way) < 1e-12f ? 1e-12f : way);

    static (Vector256<float>, Vector256<float>, Vector256<float>) Cross(Vector256<float> ax, Vector256<float> ay, Vector256<float> az,
        Vector256<float> bx, Vector256<float> by, Vector256<float> bz) =>
        (ay * bz - az * by, az * bx - ax * bz, ax * by - ay * bx);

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
