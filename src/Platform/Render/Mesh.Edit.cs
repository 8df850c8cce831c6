namespace Lorvex.Platform;

/// <summary>Working on meshes with code.</summary>
public sealed partial class Mesh
{
    /// <summary>With lists of its own, to be edited.</summary>
    public Mesh Copy()
    {
        var copy = new Mesh
        {
            Name = Name, Positions = [.. Positions], Normals = [.. Normals], Tangents = [.. Tangents], Colors = [.. Colors], Uv = [.. Uv], Uv2 = [.. Uv2], Uv3 = [.. Uv3],
            Parts = [.. Parts.Select(part => part.ToArray())], Weights = [.. Weights], BindPoses = [.. BindPoses],
        };
        copy.Changed();
        return copy;
    }

    /// <summary>Smooth over all triangles that share a corner, larger ones counting more.</summary>
    public void RecalculateNormals()
    {
        Normals = new Vector3[Positions.Length];
        foreach (var part in Parts)
            for (var i = 0; i + 2 < part.Length; i += 3)
            {
                var (a, b, c) = (part[i], part[i + 1], part[i + 2]);
                var normal = Vector3.Cross(Positions[b] - Positions[a], Positions[c] - Positions[a]);
                Normals[a] += normal;
                Normals[b] += normal;
                Normals[c] += normal;
            }
        foreach (ref var normal in Normals.AsSpan()) normal = normal.LengthSquared() > 1e-20f ? Vector3.Normalize(normal) : Vector3.UnitY;
    }

    /// <summary>Along growing u, for normal maps. Needs normals and uv.</summary>
    public void RecalculateTangents()
    {
        if (Uv.Length != Positions.Length || Normals.Length != Positions.Length) return;
        var (along, across) = (new Vector3[Positions.Length], new Vector3[Positions.Length]);
        foreach (var part in Parts)
            for (var i = 0; i + 2 < part.Length; i += 3)
            {
                var (a, b, c) = (part[i], part[i + 1], part[i + 2]);
                var (edge1, edge2) = (Positions[b] - Positions[a], Positions[c] - Positions[a]);
                var (uv1, uv2) = (Uv[b] - Uv[a], Uv[c] - Uv[a]);
                var area = uv1.X * uv2.Y - uv2.X * uv1.Y;
                if (MathF.Abs(area) < 1e-12f) continue;
                var (u, v) = ((edge1 * uv2.Y - edge2 * uv1.Y) / area, (edge2 * uv1.X - edge1 * uv2.X) / area);
                foreach (var corner in new ReadOnlySpan<int>([a, b, c]))
                {
                    along[corner] += u;
                    across[corner] += v;
                }
            }
        Tangents = new Vector4[Positions.Length];
        for (var i = 0; i < Tangents.Length; i++)
        {
            var normal = Normals[i];
            var tangent = along[i] - normal * Vector3.Dot(normal, along[i]);
            if (tangent.LengthSquared() < 1e-20f) tangent = Vector3.Cross(normal, MathF.Abs(normal.Y) > 0.9f ? Vector3.UnitX : Vector3.UnitY);
            tangent = Vector3.Normalize(tangent);
            Tangents[i] = new Vector4(tangent, Vector3.Dot(Vector3.Cross(normal, tangent), across[i]) < 0 ? -1 : 1);
        }
    }
}
