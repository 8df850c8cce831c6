namespace Lorvex.Platform;

public sealed partial class Mesh
{
    /// <summary>Smaller ones cost little as they are.</summary>
    const int WorthIt = 1500;

    /// <summary>Along its longest side; corners that share a cell become one.</summary>
    const int Cells = 30;

    // Parts of the corners and triangles that may be left: with more of them it isn't worth its memory.
    const float MostCorners = 0.8f;
    const float MostTriangles = 0.85f;

    /// <summary>
    /// For who is far away: corners that lie close together, look the same way and show the same part of the picture become one. None
    /// where that wouldn't save enough.
    /// </summary>
    public Mesh? Simplified()
    {
        var size = MathF.Max(Bounds.Size.X, MathF.Max(Bounds.Size.Y, Bounds.Size.Z));
        if (Positions.Length < WorthIt || size <= 0) return null;

        var clusters = new Dictionary<long, int>(Positions.Length);
        var first = new List<int>();
        var clusterOf = new int[Positions.Length];
        for (var i = 0; i < Positions.Length; i++)
        {
            var key = Cluster(i, (Positions[i] - Bounds.Min) * (Cells / size));
            if (!clusters.TryGetValue(key, out var cluster))
            {
                clusters[key] = cluster = first.Count;
                first.Add(i);
            }
            clusterOf[i] = cluster;
        }
        if (first.Count > MostCorners * Positions.Length) return null;

        var parts = Parts.Select(part => Triangles(part, clusterOf)).ToArray();
        if (parts.Sum(static part => part.Length) > MostTriangles * Parts.Sum(static part => part.Length)) return null;
        var mesh = new Mesh
        {
            Name = Name, Positions = Of(Positions), Normals = Of(Normals), Tangents = Of(Tangents), Colors = Of(Colors), Uv = Of(Uv),
                Uv2 = Of(Uv2), Uv3 = Of(Uv3),
            Parts = parts, Weights = Of(Weights), BindPoses = BindPoses,
        };
        mesh.Changed();
        return mesh;

        T[] Of<T>(T[] values) => values.Length == Positions.Length ? [.. first.Select(i => values[i])] : [];
    }

    /// <summary>The cell in its bits 0 to 29, the place in the picture in eighths, and which way it looks.</summary>
    long Cluster(int corner, Vector3 cell)
    {
        var key = (long)cell.X | (long)cell.Y << 10 | (long)cell.Z << 20;
        if (Uv.Length > corner) key |= ((long)MathF.Floor(8 * Uv[corner].X) & 15) << 30 | ((long)MathF.Floor(8 * Uv[corner].Y) & 15) << 34;
        if (Normals.Length <= corner) return key;
        var way = Normals[corner];
        return key | (way.X >= 0 ? 1L << 38 : 0) | (way.Y >= 0 ? 1L << 39 : 0) | (way.Z >= 0 ? 1L << 40 : 0);
    }

    /// <summary>Without those that have shrunk to a line, and each only once.</summary>
    static int[] Triangles(int[] part, int[] clusterOf)
    {
        var kept = new List<int>(part.Length);
        var seen = new HashSet<(int, int, int)>();
        for (var i = 0; i + 2 < part.Length; i += 3)
        {
            var (a, b, c) = (clusterOf[part[i]], clusterOf[part[i + 1]], clusterOf[part[i + 2]]);
            if (a == b || b == c || c == a) continue;
            var turned = a < b && a < c ? (a, b, c) : b < c ? (b, c, a) : (c, a, b);
            if (seen.Add(turned)) kept.AddRange([a, b, c]);
        }
        return [.. kept];
    }
}
