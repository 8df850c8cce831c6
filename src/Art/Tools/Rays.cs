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

    /// <summary>A triangle on its way into a box: what it takes up, and its number as it was handed in.</summary>
    struct Piece
    {
        public Vector128<float> Min, Max;
        public int Number;

        public readonly Vector128<float> Middle => Min + Max;
    }

    public Rays(IEnumerable<(Vector3 A, Vector3 B, Vector3 C)> corners)
    {
        var all = corners.ToArray();
        var pieces = new Piece[all.Length];
        var whole = Room.None;
        for (var i = 0; i < all.Length; i++)
        {
            var (a, b, c) = (all[i].A.AsVector128(), all[i].B.AsVector128(), all[i].C.AsVector128());
            var (min, max) = (Vector128.Min(a, Vector128.Min(b, c)), Vector128.Max(a, Vector128.Max(b, c)));
            // a ray along its side meets it too, however numbers are rounded
            pieces[i] = new() { Min = min - Vector128.Abs(min) * 1e-6f, Max = max + Vector128.Abs(max) * 1e-6f, Number = i };
            whole.Add(pieces[i].Min, pieces[i].Max);
        }
        Put([(0, all.Length, whole)], pieces, all);
    }

    /// <summary>What some triangles take up.</summary>
    struct Room
    {
        public Vector128<float> Min, Max;

        public static Room None => new() { Min = Vector128.Create(float.PositiveInfinity), Max = Vector128.Create(float.NegativeInfinity) };

        public void Add(Vector128<float> min, Vector128<float> max) => (Min, Max) = (Vector128.Min(Min, min), Vector128.Max(Max, max));

        public readonly float HalfSurface
        {
            get
            {
                var size = Max - Min;
                return size[0] * size[1] + size[1] * size[2] + size[2] * size[0];
            }
        }
    }

    /// <summary>Opens the largest box until there are eight, and puts what is in them below.</summary>
    int Put(List<(int Start, int Count, Room Room)> few, Piece[] pieces, (Vector3 A, Vector3 B, Vector3 C)[] all)
    {
        while (few.Count < 8)
        {
            var largest = -1;
            var most = -1f;
            for (var i = 0; i < few.Count; i++)
                if (few[i].Count > 8 && few[i].Room.HalfSurface is var surface && surface > most)
                {
                    largest = i;
                    most = surface;
                }
            if (largest < 0) break;
            var (start, count, _) = few[largest];
            var half = Split(pieces.AsSpan(start, count), out var first, out var second);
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
            var (start, count, room) = few[i];
            eight.MinX = eight.MinX.WithElement(i, room.Min[0]);
            eight.MinY = eight.MinY.WithElement(i, room.Min[1]);
            eight.MinZ = eight.MinZ.WithElement(i, room.Min[2]);
            eight.MaxX = eight.MaxX.WithElement(i, room.Max[0]);
            eight.MaxY = eight.MaxY.WithElement(i, room.Max[1]);
            eight.MaxZ = eight.MaxZ.WithElement(i, room.Max[2]);
            eight.Holds[i] = count > 8 ? Put([few[i]], pieces, all) : ~eights.Count;
            if (count <= 8) Pack(pieces.AsSpan(start, count), all);
        }
        boxes[place] = eight;
        return place;
    }

    /// <summary>Into so many slices a box is cut to find out where it is best split.</summary>
    const int Slices = 16;

    /// <summary>
    /// Sorts them into two boxes of which a ray meets as little as it can, and says how many are in the first.
    /// </summary>
    [SkipLocalsInit]
    static int Split(Span<Piece> pieces, out Room first, out Room second)
    {
        var middles = Room.None;
        foreach (ref readonly var piece in pieces) middles.Add(piece.Middle, piece.Middle);
        var scale = Vector128.Create(Slices * 0.9999f) / Vector128.Max(middles.Max - middles.Min, Vector128.Create(1e-20f));

        Span<Room> slices = stackalloc Room[Slices * 3];
        Span<int> counts = stackalloc int[Slices * 3];
        slices.Fill(Room.None);
        counts.Clear();
        foreach (ref readonly var piece in pieces)
        {
            var slice = Vector128.ConvertToInt32((piece.Middle - middles.Min) * scale);
            for (var axis = 0; axis < 3; axis++)
            {
                slices[axis * Slices + slice[axis]].Add(piece.Min, piece.Max);
                counts[axis * Slices + slice[axis]]++;
            }
        }

        var best = -1;
        var at = 0;
        var least = float.MaxValue;
        Span<float> behind = stackalloc float[Slices];
        for (var axis = 0; axis < 3; axis++)
        {
            var room = Room.None;
            var count = 0;
            for (var i = Slices - 1; i > 0; i--)
            {
                count += counts[axis * Slices + i];
                room.Add(slices[axis * Slices + i].Min, slices[axis * Slices + i].Max);
                // eight cost as much as one
                behind[i] = count == 0 ? float.PositiveInfinity : room.HalfSurface * ((count + 7) / 8);
            }
            room = Room.None;
            count = 0;
            for (var i = 1; i < Slices; i++)
            {
                count += counts[axis * Slices + i - 1];
                room.Add(slices[axis * Slices + i - 1].Min, slices[axis * Slices + i - 1].Max);
                if (count == 0) continue;
                var cost = room.HalfSurface * ((count + 7) / 8) + behind[i];
                if (cost < least)
                {
                    best = axis;
                    at = i;
                    least = cost;
                }
            }
        }

        // all lie in one place: any half will do
        var half = best < 0 ? pieces.Length / 2 : 0;
        if (best >= 0)
            for (var i = 0; i < pieces.Length; i++)
                if ((int)((pieces[i].Middle - middles.Min) * scale)[best] < at)
                {
                    (pieces[half], pieces[i]) = (pieces[i], pieces[half]);
                    half++;
                }
        first = Room.None;
        second = Room.None;
        foreach (ref readonly var piece in pieces[..half]) first.Add(piece.Min, piece.Max);
        foreach (ref readonly var piece in pieces[half..]) second.Add(piece.Min, piece.Max);
        return half;
    }

    void Pack(ReadOnlySpan<Piece> few, (Vector3 A, Vector3 B, Vector3 C)[] all)
    {
        var eight = new Eight();
        for (var i = 0; i < 8; i++)
        {
            numbers.Add(i < few.Length ? few[i].Number : -1);
            if (i >= few.Length) continue;
            var (a, b, c) = all[few[i].Number];
            var first = b - a;
            var second = c - a;
            (eight.X, eight.Y, eight.Z) = (eight.X.WithElement(i, a.X), eight.Y.WithElement(i, a.Y), eight.Z.WithElement(i, a.Z));
            eight.FirstX = eight.FirstX.WithElement(i, first.X);
            eight.FirstY = eight.FirstY.WithElement(i, first.Y);
            eight.FirstZ = eight.FirstZ.WithElement(i, first.Z);
            eight.SecondX = eight.SecondX.WithElement(i, second.X);
            eight.SecondY = eight.SecondY.WithElement(i, second.Y);
            eight.SecondZ = eight.SecondZ.WithElement(i, second.Z);
        }
        eights.Add(eight);
    }

    /// <summary>Distance to the nearest triangle, from either side; infinity when nothing is within reach.</summary>
    public float Hit(Vector3 from, Vector3 direction, float reach = float.PositiveInfinity) => Find(from, direction, out _, out _, reach);

    /// <summary>Says of a triangle whether it is solid at a place: leaves have holes.</summary>
    public delegate bool Solid(int triangle, Vector2 place);

    /// <summary>
    /// The same, with the triangle's number as it was handed in, and how much of its second and third corner there is at the
    /// place. <paramref name="any"/>: whether something is in the way is all that matters, not what is nearest.
    /// </summary>
    [SkipLocalsInit, MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public float Find(Vector3 from, Vector3 direction, out int triangle, out Vector2 place, float reach = float.PositiveInfinity,
        Solid? solid = null, bool any = false)
    {
        triangle = -1;
        place = default;
        var nearest = reach;
        var boxes = CollectionsMarshal.AsSpan(this.boxes);
        var eights = CollectionsMarshal.AsSpan(this.eights);
        var dx = Vector256.Create(direction.X);
        var dy = Vector256.Create(direction.Y);
        var dz = Vector256.Create(direction.Z);
        var ox = Vector256.Create(from.X);
        var oy = Vector256.Create(from.Y);
        var oz = Vector256.Create(from.Z);
        var ix = Vector256.Create(Inverse(direction.X));
        var iy = Vector256.Create(Inverse(direction.Y));
        var iz = Vector256.Create(Inverse(direction.Z));
        // through which of its two sides a ray comes into a box
        var fromX = ix[0] > 0;
        var fromY = iy[0] > 0;
        var fromZ = iz[0] > 0;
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
                    var number = BitOperations.TrailingZeroCount(hit);
                    var slot = depth++;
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
            var met = Vector256.GreaterThanOrEqual(u, zero) & Vector256.GreaterThanOrEqual(v, zero)
                & Vector256.LessThanOrEqual(u + v, Vector256<float>.One) & Vector256.GreaterThan(t, zero)
                & Vector256.LessThan(t, Vector256.Create(nearest));
            for (var lanes = met.ExtractMostSignificantBits(); lanes != 0; lanes &= lanes - 1)
            {
                var lane = BitOperations.TrailingZeroCount(lanes);
                var number = numbers[~at * 8 + lane];
                var spot = new Vector2(u[lane], v[lane]);
                if (t[lane] >= nearest || (solid != null && !solid(number, spot))) continue;
                nearest = t[lane];
                triangle = number;
                place = spot;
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

    /// <summary>So many ways up, evenly spread, more of them steep: a flat ray brings little light.</summary>
    static Vector3[] Spread(int rays) => [.. Enumerable.Range(0, rays).Select(i =>
    {
        var height = MathF.Sqrt(1 - (i + 0.5f) / rays);
        var angle = i * 2.399963f;
        var (sin, cos) = MathF.SinCos(angle);
        var flat = MathF.Sqrt(1 - height * height);
        return new Vector3(cos * flat, height, sin * flat);
    })];

    static readonly Vector3[][] spreads = [.. Enumerable.Range(0, Most + 1).Select(Spread)];

    /// <summary>Rays that a place may be looked at with.</summary>
    const int Most = 48;

    /// <summary>The share of the half sphere above a point from which light comes, 0..1.</summary>
    public float Openness(Vector3 point, Vector3 normal, float reach, int rays = Most)
    {
        if (normal == Vector3.Zero) return 1;
        var turn = Rotations.FromTo(Vector3.UnitY, normal);
        var from = point + normal * 0.001f;
        var open = 0f;
        foreach (var way in spreads[rays])
        {
            var distance = Hit(from, turn * way, reach);
            open += distance < reach ? distance / reach * 0.5f : 1;
        }
        return open / rays;
    }
}
