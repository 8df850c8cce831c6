namespace Lorvex;

/// <summary>Parts what somebody wears at a joint, and closes both sides with flesh.</summary>
public static partial class LXDismember
{
    /// <summary>A corner that follows the lost limb by more than this goes with it.</summary>
    const float Follows = 0.5f;

    /// <summary>Where a mesh comes apart: its triangles on each side by material, and rings of corners along the cut.</summary>
    sealed record Cut(int[][] Lost, int[][] Left, List<int[]> Rims);

    /// <summary>None when nothing of it follows the limb.</summary>
    static Cut? Find(Mesh mesh, bool[] ofLimb)
    {
        // seams double corners: what lies in one place goes together
        var places = new HashSet<Vector3>();
        for (var i = 0; i < mesh.Weights.Length; i++)
        {
            var (weight, pull) = (mesh.Weights[i], 0f);
            if (ofLimb[weight.Bone0]) pull += weight.Weights.X;
            if (ofLimb[weight.Bone1]) pull += weight.Weights.Y;
            if (ofLimb[weight.Bone2]) pull += weight.Weights.Z;
            if (ofLimb[weight.Bone3]) pull += weight.Weights.W;
            if (pull > Follows) places.Add(mesh.Positions[i]);
        }
        if (places.Count == 0) return null;
        bool[] gone = [.. mesh.Positions.Select(places.Contains)];

        var (lost, left) = (new int[mesh.Parts.Length][], new int[mesh.Parts.Length][]);
        // an edge belongs to the cut when a triangle stays on its other side
        var (edges, stays) = (new List<(int From, int To)>(), new HashSet<(Vector3, Vector3)>());
        for (var part = 0; part < lost.Length; part++)
        {
            var (corners, going, staying) = (mesh.Parts[part], new List<int>(), new List<int>());
            for (var i = 0; i < corners.Length; i += 3)
            {
                var (a, b, c) = (corners[i], corners[i + 1], corners[i + 2]);
                var goes = gone[a] || gone[b] || gone[c];
                (goes ? going : staying).AddRange([a, b, c]);
                foreach (var (from, to) in ((int, int)[])[(a, b), (b, c), (c, a)])
                    if (!goes) stays.Add((mesh.Positions[to], mesh.Positions[from]));
                    else if (!gone[from] && !gone[to]) edges.Add((from, to));
            }
            (lost[part], left[part]) = ([.. going], [.. staying]);
        }
        edges.RemoveAll(edge => !stays.Contains((mesh.Positions[edge.From], mesh.Positions[edge.To])));
        return new(lost, left, Rings(mesh, edges));
    }

    static List<int[]> Rings(Mesh mesh, List<(int From, int To)> edges)
    {
        var next = edges.ToLookup(edge => mesh.Positions[edge.From]).ToDictionary(static from => from.Key, static from => new Stack<(int From, int To)>(from));
        var reached = edges.Select(edge => mesh.Positions[edge.To]).ToHashSet();
        var rings = new List<int[]>();
        // an open row begins at its end
        foreach (var start in next.Keys.OrderBy(reached.Contains).ToArray())
        {
            var ring = new List<int>();
            for (var at = start; next.TryGetValue(at, out var ways) && ways.TryPop(out var edge); at = mesh.Positions[edge.To]) ring.Add(edge.From);
            if (ring.Count > 2) rings.Add([.. ring]);
        }
        return rings;
    }

    /// <summary>How far flesh swells out of a cut, and its unevenness, by the width of the cut.</summary>
    const float Swell = 0.16f, Uneven = 0.12f;

    /// <summary>Adds one more part to a mesh: flesh across each ring.</summary>
    static void Close(Mesh mesh, List<int[]> rims, bool limb, int bone)
    {
        var (places, normals, weights) = (new List<Vector3>(), new List<Vector3>(), new List<BoneWeight>());
        var (picture, flesh) = (new List<Vector2>(), new List<int>());
        foreach (var rim in rims)
        {
            var (first, count, centre, outward) = (mesh.Positions.Length + places.Count, rim.Length, Vector3.Zero, Vector3.Zero);
            foreach (var corner in rim) centre += mesh.Positions[corner] / count;
            for (var i = 0; i < count; i++) outward += Vector3.Cross(mesh.Positions[rim[(i + 1) % count]] - centre, mesh.Positions[rim[i]] - centre);
            outward = outward.Normalised * (limb ? 1 : -1);
            var wide = rim.Average(corner => Vector3.Distance(mesh.Positions[corner], centre));

            var right = (mesh.Positions[rim[0]] - centre).Normalised;
            var up = Vector3.Cross(outward, right);

            // the rim, a swollen ring half way in, and the middle
            foreach (var corner in rim) Add(mesh.Positions[corner], (mesh.Positions[corner] - centre).Normalised * 0.5f + outward, corner);
            for (var i = 0; i < count; i++)
            {
                var at = Vector3.Lerp(mesh.Positions[rim[i]], centre, 0.45f);
                Add(at + outward * (wide * (Swell + (Perlin.Noise(i * 0.9f, count) - 0.5f) * Uneven)), outward + (at - centre).Normalised * ((i % 3 - 1) * 0.15f), rim[i]);
            }
            Add(centre + outward * (wide * Swell * 0.4f), outward, -1);
            for (var i = 0; i < count; i++)
            {
                var (a, b, middle) = (first + i, first + (i + 1) % count, first + 2 * count);
                Triangle(a, b, a + count);
                Triangle(b, b + count, a + count);
                Triangle(a + count, b + count, middle);
            }
            for (var i = first - mesh.Positions.Length; i < places.Count; i++)
            {
                var off = (places[i] - centre) / (2 * wide);
                picture.Add(new Vector2(0.5f) + new Vector2(Vector3.Dot(off, right), Vector3.Dot(off, up)));
            }
        }
        var more = places.Count;
        mesh.Positions = [.. mesh.Positions, .. places];
        if (mesh.Normals.Length > 0) mesh.Normals = [.. mesh.Normals, .. normals];
        if (mesh.Tangents.Length > 0) mesh.Tangents = [.. mesh.Tangents, .. Enumerable.Repeat(new Vector4(1, 0, 0, 1), more)];
        if (mesh.Colors.Length > 0) mesh.Colors = [.. mesh.Colors, .. Enumerable.Repeat(Vector4.One, more)];
        if (mesh.Uv.Length > 0) mesh.Uv = [.. mesh.Uv, .. picture];
        if (mesh.Uv2.Length > 0) mesh.Uv2 = [.. mesh.Uv2, .. new Vector2[more]];
        if (mesh.Uv3.Length > 0) mesh.Uv3 = [.. mesh.Uv3, .. new Vector2[more]];
        if (mesh.Weights.Length > 0) mesh.Weights = [.. mesh.Weights, .. weights];
        mesh.Parts = [.. mesh.Parts, [.. flesh]];

        void Add(Vector3 at, Vector3 normal, int like)
        {
            places.Add(at);
            normals.Add(normal.Normalised);
            if (mesh.Weights.Length > 0) weights.Add(like < 0 ? BoneWeight.Only(bone) : mesh.Weights[like]);
        }
        void Triangle(int a, int b, int c) => flesh.AddRange(limb ? [b, a, c] : [a, b, c]);
    }

    /// <summary>What followed the limb follows the stump from now on.</summary>
    static void Follow(Mesh mesh, bool[] ofLimb, int stump)
    {
        for (var i = 0; i < mesh.Weights.Length; i++)
        {
            var weight = mesh.Weights[i];
            mesh.Weights[i] = new(Of(weight.Bone0), Of(weight.Bone1), Of(weight.Bone2), Of(weight.Bone3), weight.Weights);
        }
        int Of(int bone) => ofLimb[bone] ? stump : bone;
    }

    /// <summary>Forgets corners that no triangle uses.</summary>
    static void Trim(Mesh mesh)
    {
        var used = mesh.Parts.SelectMany(static part => part).Distinct().Order().ToArray();
        var place = new int[mesh.Positions.Length];
        for (var i = 0; i < used.Length; i++) place[used[i]] = i;
        (mesh.Positions, mesh.Normals, mesh.Tangents) = (Of(mesh.Positions), Of(mesh.Normals), Of(mesh.Tangents));
        (mesh.Uv, mesh.Uv2, mesh.Uv3) = (Of(mesh.Uv), Of(mesh.Uv2), Of(mesh.Uv3));
        (mesh.Colors, mesh.Weights) = (Of(mesh.Colors), Of(mesh.Weights));
        mesh.Parts = [.. mesh.Parts.Select(part => part.Select(corner => place[corner]).ToArray())];
        mesh.Changed();

        T[] Of<T>(T[] list) => list.Length == 0 ? list : [.. used.Select(corner => list[corner])];
    }
}
