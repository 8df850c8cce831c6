using System.Runtime.InteropServices;

namespace Lorvex.Platform;

/// <summary>For dozens of short looks from one place: what lies around it is looked for once.</summary>
public static partial class Physics
{
    /// <summary>
    /// Until it is disposed of, what this thread asks about ways within this box is answered from one list of what lies there. Only for
    /// these layers, and nothing may change its layer meanwhile.
    /// </summary>
    /// <param name="without">Who asks, if what he carries is not to be found.</param>
    public static Vicinity LookAround(in Bounds box, uint layers, Body? without = null)
    {
        (vicinity ??= new()).Begin(box, layers, without);
        return vicinity;
    }

    [ThreadStatic] static Vicinity? vicinity;

    public sealed class Vicinity : IDisposable
    {
        Bounds box = Bounds.None;
        uint layers;
        Body? without;

        /// <summary>How old both trees were when it was made.</summary>
        (int Standing, int Moving) age;

        readonly List<(Bounds Around, Collider What)> found = [];

        internal void Begin(in Bounds around, uint ofLayers, Body? but)
        {
            box = around;
            layers = ofLayers;
            without = but;
            age = (-1, -1);
        }

        public void Dispose()
        {
            box = Bounds.None;
            without = null;
            found.Clear();
        }

        /// <summary>All there is to meet between two places; false if it doesn't know that.</summary>
        internal bool Knows(Vector3 from, Vector3 to, Vector3 grow, uint ofLayers, out ReadOnlySpan<(Bounds Around, Collider What)> all)
        {
            all = default;
            if ((ofLayers & ~layers) != 0 || !Vector3.GreaterThanOrEqualAll(Vector3.Min(from, to) - grow, box.Min)
                || !Vector3.LessThanOrEqualAll(Vector3.Max(from, to) + grow, box.Max)) return false;
            if (age != (standing.Age, moving.Age)) Find();
            all = CollectionsMarshal.AsSpan(found);
            return true;
        }

        void Find()
        {
            found.Clear();
            foreach (var tree in (ReadOnlySpan<BoxTree>)[standing, moving])
                foreach (var slot in tree.Find(box))
                    if (colliders[slot]! is var collider && (layers >> collider.Node.Layer & 1) != 0
                        && (without == null || collider.carrier != without)) found.Add((collider.Around, collider));
            age = (standing.Age, moving.Age);
        }
    }
}
