/*
 * Builds a tree of boxes top down. The caller gets an array from Room, fills the first count
 * places, calls Sort with that count, then reads Nodes and Order. Split bounds its range of Order
 * and either makes a leaf or has Divide part the range in place, then claims two neighbouring
 * nodes and goes on into both. Boxes stay where they are; only their numbers in Order move.
 */
namespace Lorvex.Platform;

sealed partial class BoxTree
{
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
            // Arrays that are large enough come back with their old contents, so all count places
            // must be filled anew.
            if (count <= boxes.Length && boxes.Length > 0) return boxes;
            // what grows by one now grows by one again
            var room = parallel ? count : (int)BitOperations.RoundUpToPowerOf2((uint)count);
            boxes = new Bounds[room];
            Order = new int[room];
            // Leaves hold at least one box, so 5 boxes need at most 4 pairs; with the root and the
            // unused node 1 that makes 10, twice the count.
            Nodes = new Node[Math.Max(room * 2, 2)];
            return boxes;
        }

        public void Sort(int count)
        {
            // Node 0 is the root and node 1 stays unused, so pairs begin at even numbers and a
            // node's number >> 1 names its pair.
            used = 2;
            for (var i = 0; i < count; i++) Order[i] = i;
            if (count > 0) Split(0, 0, count, 0);
        }

        void Split(int at, int first, int count, int depth)
        {
            var around = Bounds.None;
            var centres = Bounds.None;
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
                Nodes[at].First = first;
                Nodes[at].Count = count;
                return;
            }

            var middle = Divide(first, count, centres, depth);
            // Two threads may claim at once. Add returns the new total: 2 becomes 4, so the root's
            // children are 2 and 3. Parents claim before their children do, so children have
            // higher numbers, which Tighten relies on.
            var pair = Interlocked.Add(ref used, 2) - 2;
            Nodes[at].First = pair;
            Nodes[at].Count = 0;
            // The halves share only the counter: their ranges of Order and their nodes are
            // separate.
            if (parallel && count > 20_000) SplitBoth(pair, first, middle, count, depth);
            else
            {
                Split(pair, first, middle - first, depth + 1);
                Split(pair + 1, middle, first + count - middle, depth + 1);
            }
        }

        void SplitBoth(int pair, int first, int middle, int count, int depth) =>
            Parallel.Invoke(() => Split(pair, first, middle - first, depth + 1),
                () => Split(pair + 1, middle, first + count - middle, depth + 1));

        /// <summary>Twice the centre, as all here compare.</summary>
        float Centre(int box, int axis) => boxes[box].Min[axis] + boxes[box].Max[axis];

        void SortAll(int first, int count, int axis) =>
            Order.AsSpan(first, count).Sort((a, b) => Centre(a, axis).CompareTo(Centre(b, axis)));

        int Divide(int first, int count, in Bounds centres, int depth)
        {
            var size = centres.Size;
            var axis = size.X >= size.Y && size.X >= size.Z ? 0 : size.Y >= size.Z ? 1 : 2;
            var half = first + count / 2;
            // All centres coincide, so no cut could part them; halving by count still ends.
            if (size[axis] <= 0) return half;

            // so deep that only even halves are sure to end in time
            if (depth > Depth - 28)
            {
                // From depth 37 on, 27 halvings remain until Depth, enough to bring 2^27 boxes
                // down to one each.
                SortAll(first, count, axis);
                return half;
            }
            if (count <= 4)
            {
                for (var i = first + 1; i < first + count; i++)
                    for (var j = i; j > first && Centre(Order[j], axis) < Centre(Order[j - 1], axis); j--)
                    {
                        (Order[j], Order[j - 1]) = (Order[j - 1], Order[j]);
                    }
                return half;
            }

            // sort into slots along the longest side, then find the cheapest cut between two
            Span<int> counts = stackalloc int[Slots];
            Span<Bounds> around = stackalloc Bounds[Slots];
            counts.Clear();
            around.Fill(Bounds.None);
            var start = centres.Min[axis];
            // The factor keeps the farthest centre in the last slot: 12 * 0.9999 is cut down to
            // 11, where a plain 12 would lie outside the arrays.
            var scale = Slots / size[axis] * 0.9999f;
            for (var i = first; i < first + count; i++)
            {
                ref var box = ref boxes[Order[i]];
                var slot = (int)((box.Min[axis] + box.Max[axis] - start) * scale);
                counts[slot]++;
                around[slot] = new Bounds(Vector3.MinNative(around[slot].Min, box.Min), Vector3.MaxNative(around[slot].Max, box.Max));
            }
            Span<float> costs = stackalloc float[Slots];
            var sum = Bounds.None;
            var total = 0;
            for (var i = 0; i < Slots - 1; i++)
            {
                total += counts[i];
                sum = new Bounds(Vector3.MinNative(sum.Min, around[i].Min), Vector3.MaxNative(sum.Max, around[i].Max));
                // Cost of everything up to slot i as one node: its surface times its boxes. The
                // pass from the other end adds the right side.
                costs[i] = total == 0 ? 0 : Surface(sum.Min, sum.Max) * total;
            }
            var cut = Slots / 2 - 1;
            var least = float.MaxValue;
            sum = Bounds.None;
            total = 0;
            for (var i = Slots - 1; i > 0; i--)
            {
                total += counts[i];
                sum = new Bounds(Vector3.MinNative(sum.Min, around[i].Min), Vector3.MaxNative(sum.Max, around[i].Max));
                var cost = costs[i - 1] + (total == 0 ? 0 : Surface(sum.Min, sum.Max) * total);
                // Both sides must hold a box; cut is the last slot that goes left.
                if (total > 0 && total < count && cost < least)
                {
                    cut = i - 1;
                    least = cost;
                }
            }

            var (left, right) = (first, first + count - 1);
            while (left <= right)
            {
                ref var box = ref boxes[Order[left]];
                // The same formula as in the counting, so each box lands on the side where its
                // cost was counted. After a swap left stays, as the box brought in is untested.
                if ((int)((box.Min[axis] + box.Max[axis] - start) * scale) <= cut) left++;
                else
                {
                    (Order[left], Order[right]) = (Order[right], Order[left]);
                    right--;
                }
            }
            // An empty side would hand the whole range on again, so the range is halved by count
            // instead.
            return left == first || left == first + count ? half : left;
        }
    }
}
