/*
 * Reorders a mesh's triangles to follow the leaves of a box tree, so that a ray or a box needs to
 * look at only a few of them. The constructor does the lasting work in order: tree, corners in
 * leaf order, then edge marks that are read from those corners; the skin waits until it is first
 * asked for. Ray and Gather walk the tree with a small stack of waiting nodes, and the triangle
 * numbers that Ray gives out count in leaf order, as NormalOf expects. Mesh keeps one cooked
 * result for each version of itself, made under a lock.
 */
namespace Lorvex.Platform;

/// <summary>A mesh as physics reads it: triangles in a tree, flat edges marked, and the convex skin around it.</summary>
sealed class CookedMesh
{
    const int LeafSize = 4;

    /// <summary>More than this sticks out: 5 degrees.</summary>
    const float Sharp = 0.087f;

    /// <summary>
    /// A node with a Count is a leaf and First is its first triangle in leaf order; with Count 0
    /// its two children lie at First and First + 1.
    /// </summary>
    readonly BoxTree.Node[] nodes;
    readonly Vector3[] corners;
    /// <summary>
    /// For each place in leaf order, the number that triangle had in the mesh.
    /// </summary>
    readonly int[] numbers;
    /// <summary>
    /// Three bits for each triangle in leaf order: bit 0 for the edge from corner 0 to 1, bit 1 for
    /// 1 to 2, bit 2 for 2 to 0.
    /// </summary>
    readonly byte[] sharp;
    readonly Lazy<Vector3[]> skin;

    public readonly Bounds Bounds;

    /// <summary>The corners that a tight cloth over the mesh would touch.</summary>
    public Vector3[] Skin => skin.Value;

    public Vector3 SkinMiddle => Bounds.Centre;

    public CookedMesh(Mesh mesh)
    {
        var positions = mesh.Positions;
        var indices = mesh.Parts.Length == 1 ? mesh.Parts[0] : [.. mesh.Parts.SelectMany(part => part)];
        // The cast turns a negative index into a huge one, so a single comparison catches both
        // ends. One bad index empties the whole mesh, which keeps the lookups below in range.
        if (Array.Exists(indices, index => (uint)index >= (uint)positions.Length))
        {
            Log.Warn($"{mesh} has corners that don't exist: nothing touches it");
            indices = [];
        }
        // Indices left over after the last full triangle are dropped: 7 of them make 2 triangles.
        var count = indices.Length / 3;
        var build = new BoxTree.Building(LeafSize, parallel: true);
        var boxes = build.Room(count);
        for (var i = 0; i < count; i++)
        {
            var (a, b, c) = (positions[indices[i * 3]], positions[indices[i * 3 + 1]], positions[indices[i * 3 + 2]]);
            boxes[i] = new Bounds(Vector3.MinNative(a, Vector3.MinNative(b, c)), Vector3.MaxNative(a, Vector3.MaxNative(b, c)));
        }
        build.Sort(count);
        nodes = build.Nodes.AsSpan(0, build.Used).ToArray();
        numbers = build.Order;
        Bounds = count == 0 ? Bounds.None : new Bounds(nodes[0].Min, nodes[0].Max);

        // corners in the order of the leaves: what is tested together lies together
        corners = new Vector3[count * 3];
        for (var i = 0; i < count; i++)
            for (var corner = 0; corner < 3; corner++)
                corners[i * 3 + corner] = positions[indices[numbers[i] * 3 + corner]];
        sharp = FindSharpEdges();
        // Lazy lets one thread work it out while others that ask wait for the same array.
        skin = new Lazy<Vector3[]>(FindSkin);
    }

    /// <summary>
    /// Pairs each edge with the same edge of its neighbour. An edge is marked when it is first
    /// seen, and the mark is taken back once a neighbour turns out flat or rising; at a real bend
    /// both triangles keep theirs. An edge that finds no partner stays marked, so the rim of an
    /// open mesh counts as sharp.
    /// </summary>
    byte[] FindSharpEdges()
    {
        var count = corners.Length / 3;
        var edges = new byte[count];
        // Corners are matched by exact position, not by index, so triangles that don't share their
        // vertices still become neighbours.
        var places = new Dictionary<Vector3, int>(count);
        var numbered = new int[corners.Length];
        for (var i = 0; i < corners.Length; i++)
        {
            // -0 and 0 are one place
            var place = corners[i] + Vector3.Zero;
            if (!places.TryGetValue(place, out var number)) places[place] = number = places.Count;
            numbered[i] = number;
        }
        var open = new Dictionary<(int, int), int>(count * 3 / 2);
        for (var i = 0; i < corners.Length; i++)
        {
            var next = i % 3 == 2 ? i - 2 : i + 1;
            var (from, to) = (numbered[i], numbered[next]);
            // Neighbours with the same winding run along their common edge in opposite directions,
            // hence the search for (to, from).
            if (!open.Remove((to, from), out var other))
            {
                open[(from, to)] = i;
                edges[i / 3] |= (byte)(1 << i % 3);
                continue;
            }
            // does the neighbour fall away behind this face?
            var (a, b, c) = (corners[i], corners[next], corners[i / 3 * 3 + (i % 3 + 2) % 3]);
            // The neighbour's corner that isn't on the edge: for other = 7, the edge from 7 to 8,
            // this gives 6.
            var far = corners[other / 3 * 3 + (other % 3 + 2) % 3];
            // The product is the sine of the angle between this face and the line to the far
            // corner, negative when that corner lies behind the face.
            if (Vector3.Dot(Vector3.Cross(b - a, c - a).Normalised, (far - a).Normalised) < -Sharp) edges[i / 3] |= (byte)(1 << i % 3);
            else edges[other / 3] &= (byte)~(1 << other % 3);
        }
        return edges;
    }

    /// <summary>The farthest corner in each of many directions: enough of the skin, and never more than a solver likes.</summary>
    Vector3[] FindSkin()
    {
        const int Directions = 160;
        if (corners.Length == 0) return [];
        var places = new Vector3[corners.Length];
        // Back into the mesh's own order: Distinct keeps that order and ties below go to the
        // first, so the skin doesn't depend on how the tree was sorted.
        for (var i = 0; i < numbers.Length; i++) corners.AsSpan(i * 3, 3).CopyTo(places.AsSpan(numbers[i] * 3));
        var used = places.Distinct().ToArray();
        // So few are handed over whole, even those that lie inside the hull.
        if (used.Length <= 24) return used;
        var skin = new HashSet<Vector3>();
        for (var i = 0; i < Directions; i++)
        {
            // even steps along a spiral from pole to pole
            var y = 1 - (i + 0.5f) * 2 / Directions;
            var (sin, cos) = MathF.SinCos(i * 2.3999632f);
            var across = MathF.Sqrt(1 - y * y);
            var toward = new Vector3(cos * across, y, sin * across);
            var farthest = used[0];
            foreach (var place in used)
                if (Vector3.Dot(place, toward) > Vector3.Dot(farthest, toward)) farthest = place;
            skin.Add(farthest);
        }
        return [.. skin];
    }

    /// <summary>A ray in the mesh's own space; each crossing in turn lies beyond the one before.</summary>
    public bool Ray(Vector3 from, Vector3 direction, float length, bool both, out float distance, out int triangle)
    {
        // Shrinks with each hit, so boxes and triangles farther away drop out. Without a hit it
        // stays at the full length and the triangle at -1.
        distance = length;
        triangle = -1;
        if (corners.Length == 0) return false;
        var line = new BoxRay(from, direction);
        Span<int> waiting = stackalloc int[BoxTree.Depth * 2];
        var left = 0;
        var at = 0;
        if (line.Enter(nodes[0].Min, nodes[0].Max, length) == float.MaxValue) return false;
        while (true)
        {
            ref var node = ref nodes[at];
            if (node.Count > 0)
            {
                for (var i = node.First; i < node.First + node.Count; i++)
                    if (Triangle.Ray(corners[i * 3], corners[i * 3 + 1], corners[i * 3 + 2], from, direction, both, out var met)
                        && met < distance)
                    {
                        distance = met;
                        triangle = i;
                    }
            }
            else
            {
                var first = node.First;
                var second = node.First + 1;
                var one = line.Enter(nodes[first].Min, nodes[first].Max, distance);
                var two = line.Enter(nodes[second].Min, nodes[second].Max, distance);
                // The nearer child goes first, since a hit in it may spare the other. After the
                // swap, one at float.MaxValue means that both are missed.
                if (two < one) (first, second, one, two) = (second, first, two, one);
                if (one < float.MaxValue)
                {
                    if (two < float.MaxValue) waiting[left++] = second;
                    at = first;
                    continue;
                }
            }
            if (left == 0) return triangle >= 0;
            at = waiting[--left];
        }
    }

    /// <summary>
    /// Not normalised: its length is twice the triangle's area.
    /// </summary>
    public Vector3 NormalOf(int triangle) => Vector3.Cross(corners[triangle * 3 + 1] - corners[triangle * 3],
        corners[triangle * 3 + 2] - corners[triangle * 3]);

    /// <summary>Triangles in a box of the mesh's own space, brought into the world.</summary>
    public void Gather(in Bounds box, in Matrix4x4 toWorld, bool mirrored, Triangles into)
    {
        if (corners.Length == 0) return;
        Span<int> waiting = stackalloc int[BoxTree.Depth * 2];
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
                for (var i = node.First; i < node.First + node.Count; i++)
                {
                    var (a, b, c) = (corners[i * 3], corners[i * 3 + 1], corners[i * 3 + 2]);
                    // A leaf's box spans several triangles, so each is tried again by its own box.
                    // That is still coarse: a triangle may be added although only its box touches.
                    if (!Vector3.LessThanOrEqualAll(Vector3.MinNative(a, Vector3.MinNative(b, c)), box.Max)
                        || !Vector3.GreaterThanOrEqualAll(Vector3.MaxNative(a, Vector3.MaxNative(b, c)), box.Min)) continue;
                    (a, b, c) = (Vector3.Transform(a, toWorld), Vector3.Transform(b, toWorld), Vector3.Transform(c, toWorld));
                    // a mirror turns the faces around, and with them the order of the edges
                    if (mirrored) into.Add(a, c, b, (byte)(sharp[i] >> 2 & 1 | sharp[i] & 2 | sharp[i] << 2 & 4));
                    else into.Add(a, b, c, sharp[i]);
                }
            }
            if (left == 0) return;
            at = waiting[--left];
        }
    }
}

public sealed partial class Mesh
{
    readonly Lock cooking = new();
    CookedMesh? cooked;
    int cookedVersion;

    /// <summary>
    /// Prepares the mesh for colliders. Any thread may do it ahead of time; a collider that finds it undone does it itself.
    /// </summary>
    public void Cook() => Cooked();

    /// <summary>
    /// The lock is held while cooking, so a second thread waits and gets the finished result
    /// instead of making its own.
    /// </summary>
    internal CookedMesh Cooked()
    {
        lock (cooking)
        {
            if (cooked != null && cookedVersion == Version) return cooked;
            cooked = new CookedMesh(this);
            cookedVersion = Version;
            LetGo();
            return cooked;
        }
    }
}
