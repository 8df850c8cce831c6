using System.Runtime.CompilerServices;

namespace Lorvex.Platform;

public static partial class Physics
{
    /// <summary>
    /// What stands below a node that is still <see cref="Node.Apart"/>. Measured and sorted there, thousands of solid things join the
    /// scene without holding up a frame.
    /// </summary>
    public sealed class Arrival
    {
        readonly List<Collider> solids = [];
        readonly BoxTree tree = new();
        readonly int[] slots;

        /// <summary>On the thread that has built them, once they are complete.</summary>
        public Arrival(Node root)
        {
            Gather(root);
            tree.Rebuild();
            slots = new int[solids.Count];
        }

        /// <summary>What moves, is off or nowhere comes by itself.</summary>
        void Gather(Node node)
        {
            if (node.Get<Body>() != null) return;
            foreach (var component in node.Components)
            {
                if (component is not Collider { Enabled: true, Dead: false } solid) continue;
                Measure(solid);
                if (solid.Lost) continue;
                solid.AwaitedAt = node.PoseVersion;
                tree.AddLoose(solids.Count, solid.Around);
                solids.Add(solid);
            }
            foreach (var child in node.Children)
                if (child.Active)
                    Gather(child);
        }

        public int Count => solids.Count;

        /// <summary>At once after the node was activated in its scene: from now on they are met.</summary>
        [MethodImpl(Code.CalledOnce)]
        public void Enter()
        {
            for (var i = 0; i < slots.Length; i++)
            {
                var solid = solids[i];
                slots[i] = solid.Slot;
                solid.AwaitedAt = -1;
                // gone, or changed as it woke: it has been looked at, or will be
                if (solid.Slot < 0 || solid.Stale || standing.Holds(solid.Slot) || moving.Holds(solid.Slot)) tree.Remove(i);
            }
            standing.Take(tree, slots);
            // what lay there may lie on something else now
            foreach (var body in bodies) Forget(body);
        }
    }
}
