using System.Runtime.CompilerServices;

namespace Lorvex.Platform;

/// <summary>A ray as boxes like it.</summary>
readonly struct BoxRay(Vector3 from, Vector3 direction)
{
    readonly Vector3 from = from;

    // a zero would make "nothing times infinity" where the ray runs along a side
    readonly Vector3 inverse = Vector3.One / new Vector3(Full(direction.X), Full(direction.Y), Full(direction.Z));

    static float Full(float value) => MathF.Abs(value) < 1e-20f ? 1e-20f : value;

    /// <summary>How far along the ray the box begins; more than the length = missed.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public float Enter(Vector3 min, Vector3 max, float length)
    {
        var one = (min - from) * inverse;
        var two = (max - from) * inverse;
        var near = Vector3.MinNative(one, two);
        var far = Vector3.MaxNative(one, two);
        var enter = MathF.Max(MathF.Max(near.X, near.Y), MathF.Max(near.Z, 0));
        var leave = MathF.Min(MathF.Min(far.X, far.Y), MathF.Min(far.Z, length));
        return enter <= leave * 1.000001f ? enter : float.MaxValue;
    }
}

/// <summary>
/// Finds boxes quickly: a tree of boxes in boxes, in one flat array, two brothers side by side. Items come, go and move
/// one by one; <see cref="Rebuild"/> brings it into good shape again. The same nodes serve large meshes, whose leaves hold
/// several triangles.
/// </summary>
sealed class BoxTree
{
    /// <summary>Deeper than this no tree grows, so that a search needs no more room than that.</summary>
    public const int Depth = 64;

    public struct Node
    {
        public Vector3 Min;

        /// <summary>The first of two children; of a leaf its item, or its first place in the order of a mesh.</summary>
        public int First;

        public Vector3 Max;

        /// <summary>0 inside the tree; of a leaf how many it holds.</summary>
        public int Count;
    }

    Node[] nodes = new Node[64];

    /// <summary>Of a pair of brothers: their parent.</summary>
    int[] parents = new int[32];

    /// <summary>Of an item: its leaf, -1 = not in the tree.</summary>
    int[] leaves = [];

    readonly Stack<int> freePairs = [];
    int used = 2;
    int changes;

    /// <summary>Does every child stand behind its parent?</summary>
    bool orderly = true;

    public int Count { get; private set; }
    public ReadOnlySpan<Node> Nodes => nodes;
    public Bounds Bounds => Count == 0 ? Bounds.None : new Bounds(nodes[0].Min, nodes[0].Max);

    public bool Holds(int item) => item < leaves.Length && leaves[item] >= 0;

    public void Add(int item, in Bounds box)
    {
        if (item >= leaves.Length)
        {
            var old = leaves.Length;
            Array.Resize(ref leaves, Math.Max(item + 1, old * 2));
            Array.Fill(leaves, -1, old, leaves.Length - old);
        }
        changes++;
        if (Count++ == 0)
        {
            Set(0, item, box);
            return;
        }
        orderly = false;

        // down to where it costs the least
        var place = 0;
        var depth = 0;
        while (nodes[place].Count == 0)
        {
            ref var node = ref nodes[place];
            (node.Min, node.Max) = (Vector3.MinNative(node.Min, box.Min), Vector3.MaxNative(node.Max, box.Max));
            var left = node.First;
            place = Growth(left, box) <= Growth(left + 1, box) ? left : left + 1;
            depth++;
        }

        // what stood there and the newcomer become brothers
        var pair = NewPair(place);
        Move(place, pair);
        Set(pair + 1, item, box);
        nodes[place] = new Node { First = pair, Min = Vector3.MinNative(nodes[pair].Min, box.Min), Max = Vector3.MaxNative(nodes[pair].Max, box.Max) };
        if (depth > Depth - 4) Rebuild();
    }

    public void Remove(int item)
    {
        var leaf = leaves[item];
        leaves[item] = -1;
        changes++;
        if (--Count == 0) return;

        // the brother takes the parent's place
        orderly = false;
        var parent = parents[leaf >> 1];
        var pair = leaf & ~1;
        Move(leaf ^ 1, parent);
        freePairs.Push(pair);
        Refit(parent);
    }

    public void Change(int item, in Bounds box)
    {
        var leaf = leaves[item];
        (nodes[leaf].Min, nodes[leaf].Max) = (box.Min, box.Max);
        Refit(leaf);
    }

    /// <summary>The same for one of many: <see cref="Tighten"/> when all are done, before anybody searches.</summary>
    public void Shift(int item, in Bounds box)
    {
        var leaf = leaves[item];
        (nodes[leaf].Min, nodes[leaf].Max) = (box.Min, box.Max);
    }

    public void Tighten()
    {
        if (!orderly)
        {
            Rebuild();
            return;
        }
        // children stand behind their parents: one pass from the end
        for (var i = used - 1; i >= 0; i--)
        {
            ref var node = ref nodes[i];
            if (node.Count > 0 || node.First == 0) continue;
            ref var left = ref nodes[node.First];
            ref var right = ref nodes[node.First + 1];
            (node.Min, node.Max) = (Vector3.MinNative(left.Min, right.Min), Vector3.MaxNative(left.Max, right.Max));
        }
    }

    /// <summary>All items whose boxes touch this one: valid until this thread asks again.</summary>
    public ReadOnlySpan<int> Find(in Bounds box)
    {
        found ??= new int[64];
        if (Count == 0) return [];
        var count = 0;
        Span<int> waiting = stackalloc int[Depth * 2];
        var (left, at) = (0, 0);
        while (true)
        {
            ref var node = ref nodes[at];
            if (Vector3.LessThanOrEqualAll(node.Min, box.Max) && Vector3.GreaterThanOrEqualAll(node.Max, box.Min))
            {
                if (node.Count == 0)
                {
                    waiting[left++] = node.First + 1;
                    at = node.First;
                    continue;
                }
                if (count == found.Length) Array.Resize(ref found, count * 2);
                found[count++] = node.First;
            }
            if (left == 0) return found.AsSpan(0, count);
            at = waiting[--left];
        }
    }

    [ThreadStatic] static int[]? found;

    /// <summary>Everything above a node that changed.</summary>
    void Refit(int node)
    {
        while (node != 0)
        {
            node = parents[node >> 1];
            ref var above = ref nodes[node];
            ref var left = ref nodes[above.First];
            ref var right = ref nodes[above.First + 1];
            var (min, max) = (Vector3.MinNative(left.Min, right.Min), Vector3.MaxNative(left.Max, right.Max));
            if (min == above.Min && max == above.Max) return;
            (above.Min, above.Max) = (min, max);
        }
    }

    float Growth(int node, in Bounds box)
    {
        ref var at = ref nodes[node];
        return Surface(Vector3.MinNative(at.Min, box.Min), Vector3.MaxNative(at.Max, box.Max)) - (at.Count == 0 ? Surface(at.Min, at.Max) : 0);
    }

    static float Surface(Vector3 min, Vector3 max)
    {
        var size = max - min;
        return size.X * size.Y + size.Y * size.Z + size.Z * size.X;
    }

    void Set(int node, int item, in Bounds box)
    {
        nodes[node] = new Node { Min = box.Min, Max = box.Max, First = item, Count = 1 };
        leaves[item] = node;
    }

    void Move(int from, int to)
    {
        nodes[to] = nodes[from];
        if (nodes[to].Count > 0) leaves[nodes[to].First] = to;
        else parents[nodes[to].First >> 1] = to;
    }

    int NewPair(int parent)
    {
        if (!freePairs.TryPop(out var pair))
        {
            pair = used;
            used += 2;
            if (used > nodes.Length)
            {
                Array.Resize(ref nodes, nodes.Length * 2);
                Array.Resize(ref parents, nodes.Length / 2);
            }
        }
        parents[pair >> 1] = parent;
        return pair;
    }

    // ---- building ----

    /// <summary>Brings the tree into shape if enough has changed since the last time.</summary>
    public void Tidy()
    {
        if (changes > 16 && changes * 4 > Count) Rebuild();
    }

    public void Rebuild()
    {
        changes = 0;
        if (Count < 3)
        {
            if (Count == 2) Refit(nodes[0].First);
            return;
        }
        orderly = true;
        // whoever rebuilds in every few steps must not leave garbage
        if (items.Length < Count) items = new int[nodes.Length];
        var boxes = building.Room(Count);
        var found = 0;
        for (var item = 0; item < leaves.Length; item++)
        {
            if (leaves[item] < 0) continue;
            (items[found], boxes[found++]) = (item, new Bounds(nodes[leaves[item]].Min, nodes[leaves[item]].Max));
        }

        building.Sort(Count);
        freePairs.Clear();
        used = building.Used;
        if (nodes.Length < used) Array.Resize(ref nodes, (int)BitOperations.RoundUpToPowerOf2((uint)used));
        if (parents.Length * 2 < nodes.Length) Array.Resize(ref parents, nodes.Length / 2);
        building.Nodes.AsSpan(0, used).CopyTo(nodes);
        for (var i = 0; i < used; i++)
        {
            ref var node = ref nodes[i];
            if (i == 1) continue;
            if (node.Count == 0) parents[node.First >> 1] = i;
            else
            {
                node.First = items[building.Order[node.First]];
                leaves[node.First] = i;
            }
        }
    }

    int[] items = [];
    readonly Building building = new(leafSize: 1, parallel: false);

    /// <summary>Sorts many boxes into nodes: big groups first, split where rays and boxes have the least to do.</summary>
    public sealed class Building(int leafSize, bool parallel)
    {
        const int Slots = 12;

        Bounds[] boxes = [];
        int used;

        /// <summary>The finished tree, and the order in which its leaves hold the boxes.</summary>
        public Node[] Nodes { get; private set; } = [];

        public int[] Order { get; private set; } = [];
        public int Used => used;

        /// <summary>To be filled with so many boxes.</summary>
        public Bounds[] Room(int count)
        {
            if (count <= boxes.Length && boxes.Length > 0) return boxes;
            // what grows by one now grows by one again
            var room = parallel ? count : (int)BitOperations.RoundUpToPowerOf2((uint)count);
            (boxes, Order, Nodes) = (new Bounds[room], new int[room], new Node[Math.Max(room * 2, 2)]);
            return boxes;
        }

        public void Sort(int count)
        {
            used = 2;
            for (var i = 0; i < count; i++) Order[i] = i;
            if (count > 0) Split(0, 0, count, 0);
        }

        void Split(int at, int first, int count, int depth)
        {
            var (around, centres) = (Bounds.None, Bounds.None);
            for (var i = first; i < first + count; i++)
            {
                ref var box = ref boxes[Order[i]];
                (around.Min, around.Max) = (Vector3.MinNative(around.Min, box.Min), Vector3.MaxNative(around.Max, box.Max));
                var centre = box.Min + box.Max;
                (centres.Min, centres.Max) = (Vector3.MinNative(centres.Min, centre), Vector3.MaxNative(centres.Max, centre));
            }
            Nodes[at].Min = around.Min;
            Nodes[at].Max = around.Max;
            if (count <= leafSize)
            {
                (Nodes[at].First, Nodes[at].Count) = (first, count);
                return;
            }

            var middle = Divide(first, count, centres, depth);
            var pair = Interlocked.Add(ref used, 2) - 2;
            (Nodes[at].First, Nodes[at].Count) = (pair, 0);
            if (parallel && count > 20_000) SplitBoth(pair, first, middle, count, depth);
            else
            {
                Split(pair, first, middle - first, depth + 1);
                Split(pair + 1, middle, first + count - middle, depth + 1);
            }
        }

        void SplitBoth(int pair, int first, int middle, int count, int depth) =>
            Parallel.Invoke(() => Split(pair, first, middle - first, depth + 1), () => Split(pair + 1, middle, first + count - middle, depth + 1));

        /// <summary>Twice the centre, as all here compare.</summary>
        float Centre(int box, int axis) => boxes[box].Min[axis] + boxes[box].Max[axis];

        void SortAll(int first, int count, int axis) => Order.AsSpan(first, count).Sort((a, b) => Centre(a, axis).CompareTo(Centre(b, axis)));

        int Divide(int first, int count, in Bounds centres, int depth)
        {
            var size = centres.Size;
            var axis = size.X >= size.Y && size.X >= size.Z ? 0 : size.Y >= size.Z ? 1 : 2;
            var half = first + count / 2;
            if (size[axis] <= 0) return half;

            // so deep that only even halves are sure to end in time
            if (depth > Depth - 28)
            {
                SortAll(first, count, axis);
                return half;
            }
            if (count <= 4)
            {
                for (var i = first + 1; i < first + count; i++)
                    for (var j = i; j > first && Centre(Order[j], axis) < Centre(Order[j - 1], axis); j--)
                        (Order[j], Order[j - 1]) = (Order[j - 1], Order[j]);
                return half;
            }

            // sort into slots along the longest side, then find the cheapest cut between two
            Span<int> counts = stackalloc int[Slots];
            Span<Bounds> around = stackalloc Bounds[Slots];
            counts.Clear();
            around.Fill(Bounds.None);
            var (start, scale) = (centres.Min[axis], Slots / size[axis] * 0.9999f);
            for (var i = first; i < first + count; i++)
            {
                ref var box = ref boxes[Order[i]];
                var slot = (int)((box.Min[axis] + box.Max[axis] - start) * scale);
                counts[slot]++;
                around[slot] = new Bounds(Vector3.MinNative(around[slot].Min, box.Min), Vector3.MaxNative(around[slot].Max, box.Max));
            }
            Span<float> costs = stackalloc float[Slots];
            var (sum, total) = (Bounds.None, 0);
            for (var i = 0; i < Slots - 1; i++)
            {
                total += counts[i];
                sum = new Bounds(Vector3.MinNative(sum.Min, around[i].Min), Vector3.MaxNative(sum.Max, around[i].Max));
                costs[i] = total == 0 ? 0 : Surface(sum.Min, sum.Max) * total;
            }
            var (cut, least) = (Slots / 2 - 1, float.MaxValue);
            (sum, total) = (Bounds.None, 0);
            for (var i = Slots - 1; i > 0; i--)
            {
                total += counts[i];
                sum = new Bounds(Vector3.MinNative(sum.Min, around[i].Min), Vector3.MaxNative(sum.Max, around[i].Max));
                var cost = costs[i - 1] + (total == 0 ? 0 : Surface(sum.Min, sum.Max) * total);
                if (total > 0 && total < count && cost < least) (cut, least) = (i - 1, cost);
            }

            var (left, right) = (first, first + count - 1);
            while (left <= right)
            {
                ref var box = ref boxes[Order[left]];
                if ((int)((box.Min[axis] + box.Max[axis] - start) * scale) <= cut) left++;
                else
                {
                    (Order[left], Order[right]) = (Order[right], Order[left]);
                    right--;
                }
            }
            return left == first || left == first + count ? half : left;
        }
    }
}
