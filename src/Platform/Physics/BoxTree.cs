using System.Runtime.CompilerServices;

namespace Lorvex.Platform;

/// <summary>
/// Finds boxes quickly: a tree of boxes in boxes, in one flat array, two brothers side by side. Items come, go and move
/// one by one; <see cref="Rebuild"/> brings it into good shape again. The same nodes serve large meshes, whose leaves hold
/// several triangles.
/// </summary>
sealed partial class BoxTree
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

    /// <summary>Grows with all that comes, goes or moves in it.</summary>
    public int Age { get; private set; }

    public BoxTree() { }

    /// <summary>With room to <see cref="Copy"/> one of so many items.</summary>
    public BoxTree(int room) => nodes = new Node[Math.Max(room * 2, 2)];

    /// <summary>As the other is now, only to search in.</summary>
    public void Copy(BoxTree other)
    {
        if (nodes.Length < other.used) nodes = new Node[other.used];
        other.nodes.AsSpan(0, other.used).CopyTo(nodes);
        Count = other.Count;
    }

    public ReadOnlySpan<Node> Nodes => nodes;

    public bool Holds(int item) => item < leaves.Length && leaves[item] >= 0;

    public void Add(int item, in Bounds box)
    {
        if (item >= leaves.Length) Grow(item);
        changes++;
        Age++;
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
        nodes[place] = new Node { First = pair, Min = Vector3.MinNative(nodes[pair].Min, box.Min),
            Max = Vector3.MaxNative(nodes[pair].Max, box.Max) };
        if (depth > Depth - 4) Rebuild();
    }

    /// <summary>One of very many that come at once: found only after the next <see cref="Rebuild"/>.</summary>
    public void AddLoose(int item, in Bounds box)
    {
        // too few to build anything of
        if (Count < 3)
        {
            Add(item, box);
            return;
        }
        if (item >= leaves.Length) Grow(item);
        Count++;
        Age++;
        Set(NewPair(0), item, box);
    }

    /// <summary>Takes over what another tree holds, under these numbers, and keeps its shape. Nobody may use that one any more.</summary>
    [MethodImpl(Code.CalledOnce)]
    public void Take(BoxTree other, ReadOnlySpan<int> numbers)
    {
        if (other.Count == 0) return;
        var own = new List<(int Item, Bounds Box)>(Count);
        for (var item = 0; item < leaves.Length; item++)
            if (leaves[item] >= 0)
                own.Add((item, new Bounds(nodes[leaves[item]].Min, nodes[leaves[item]].Max)));

        nodes = other.nodes;
        parents = other.parents;
        used = other.used;
        Count = other.Count;
        Age++;
        changes = other.changes;
        orderly = other.orderly;
        freePairs.Clear();
        foreach (var pair in other.freePairs) freePairs.Push(pair);
        Array.Fill(leaves, -1);
        for (var item = 0; item < other.leaves.Length; item++)
        {
            var leaf = other.leaves[item];
            if (leaf < 0) continue;
            var number = nodes[leaf].First = numbers[item];
            if (number >= leaves.Length) Grow(number);
            leaves[number] = leaf;
        }
        foreach (var (item, box) in own) Add(item, box);
    }

    void Grow(int item)
    {
        var old = leaves.Length;
        Array.Resize(ref leaves, Math.Max(item + 1, old * 2));
        Array.Fill(leaves, -1, old, leaves.Length - old);
    }

    public void Remove(int item)
    {
        var leaf = leaves[item];
        leaves[item] = -1;
        changes++;
        Age++;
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
        Age++;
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
        Age++;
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
        var left = 0;
        var at = 0;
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
        return Surface(Vector3.MinNative(at.Min, box.Min), Vector3.MaxNative(at.Max, box.Max))
            - (at.Count == 0 ? Surface(at.Min, at.Max) : 0);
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
            items[found] = item;
            boxes[found++] = new Bounds(nodes[leaves[item]].Min, nodes[leaves[item]].Max);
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
}
