namespace Lorvex.Platform;

/// <summary>Working on meshes with code.</summary>
public sealed partial class Mesh
{
    /// <summary>With lists of its own, to be edited.</summary>
    public Mesh Copy()
    {
        var copy = new Mesh
        {
            Name = Name, Positions = [.. Positions], Normals = [.. Normals], Tangents = [.. Tangents], Colors = [.. Colors], Uv =
                [.. Uv], Uv2 = [.. Uv2], Uv3 = [.. Uv3],
            Parts = [.. Parts.Select(part => part.ToArray())], Weights = [.. Weights], BindPoses = [.. BindPoses],
        };
        copy.Changed();
        return copy;
    }

    /// <summary>
    /// One mesh of many, each put in its place; what mirrors turns its triangles round. The first parts of all become one, and so
    /// on. A list that only some of them have is filled up for the others.
    /// </summary>
    public static Mesh Combine(params ReadOnlySpan<(Mesh Mesh, Matrix4x4 Place)> pieces)
    {
        var count = 0;
        var normals = false;
        var tangents = false;
        var colors = false;
        var uv = false;
        var uv2 = false;
        var uv3 = false;
        var parts = 0;
        foreach (var (mesh, _) in pieces)
        {
            count += mesh.Positions.Length;
            normals = normals || mesh.Normals.Length > 0;
            tangents = tangents || mesh.Tangents.Length > 0;
            colors = colors
                || mesh.Colors.Length > 0;
            uv = uv || mesh.Uv.Length > 0;
            uv2 = uv2 || mesh.Uv2.Length > 0;
            uv3 = uv3 || mesh.Uv3.Length > 0;
            parts = Math.Max(parts, mesh.Parts.Length);
        }
        var all = new Mesh
        {
            Positions = new Vector3[count], Normals = new Vector3[normals ? count : 0], Tangents = new Vector4[tangents ? count : 0],
                Colors = new Vector4[colors ? count : 0],
            Uv = new Vector2[uv ? count : 0], Uv2 = new Vector2[uv2 ? count : 0], Uv3 = new Vector2[uv3 ? count : 0],
        };
        var corners = new List<int>[parts];
        for (var part = 0; part < parts; part++) corners[part] = [];

        var first = 0;
        foreach (var (mesh, place) in pieces)
        {
            var mirrored = place.GetDeterminant() < 0;
            Matrix4x4.Invert(place, out var back);
            var upright = Matrix4x4.Transpose(back);
            for (var i = 0; i < mesh.Positions.Length; i++)
            {
                all.Positions[first + i] = Vector3.Transform(mesh.Positions[i], place);
                if (normals) all.Normals[first + i] =
                    Vector3.TransformNormal(i < mesh.Normals.Length ? mesh.Normals[i] : Vector3.UnitY, upright).Normalised;
                if (colors) all.Colors[first + i] = i < mesh.Colors.Length ? mesh.Colors[i] : Vector4.One;
                if (!tangents) continue;
                var tangent = i < mesh.Tangents.Length ? mesh.Tangents[i] : new Vector4(1, 0, 0, -1);
                all.Tangents[first + i] = new Vector4(Vector3.TransformNormal(tangent.AsVector3(), place).Normalised, mirrored
                    ? -tangent.W : tangent.W);
            }
            if (mesh.Uv.Length > 0) mesh.Uv.CopyTo(all.Uv, first);
            if (mesh.Uv2.Length > 0) mesh.Uv2.CopyTo(all.Uv2, first);
            if (mesh.Uv3.Length > 0) mesh.Uv3.CopyTo(all.Uv3, first);
            for (var part = 0; part < mesh.Parts.Length; part++)
                for (var i = 0; i + 2 < mesh.Parts[part].Length; i += 3)
                {
                    var (a, b, c) = (mesh.Parts[part][i], mesh.Parts[part][i + 1], mesh.Parts[part][i + 2]);
                    if (mirrored) (b, c) = (c, b);
                    corners[part].AddRange(first + a, first + b, first + c);
                }
            first += mesh.Positions.Length;
        }
        all.Parts = [.. corners.Select(list => list.ToArray())];
        all.Changed();
        return all;
    }

    /// <summary>
    /// Cut along a grid into pieces with about so many triangles, each of which is drawn only when it is in view. For large things with one
    /// material that are seen from within.
    /// </summary>
    public IEnumerable<Mesh> InPieces(int triangles)
    {
        var corners = Parts[0];
        var ground = Bounds.Size.X * Bounds.Size.Z;
        var cell = MathF.Sqrt(ground * triangles * 3 / Math.Max(corners.Length, 1));
        foreach (var piece in corners.Chunk(3).GroupBy(triangle => (MathF.Floor(Positions[triangle[0]].X / cell),
            MathF.Floor(Positions[triangle[0]].Z / cell))))
        {
            var numbers = piece.SelectMany(static triangle => triangle).ToArray();
            var kept = numbers.Distinct().ToArray();
            var newOf = new Dictionary<int, int>(kept.Length);
            foreach (var corner in kept) newOf[corner] = newOf.Count;
            var mesh = new Mesh
            {
                Name = Name, Positions = Of(Positions), Normals = Of(Normals), Tangents = Of(Tangents), Colors = Of(Colors), Uv = Of(Uv),
                Uv2 = Of(Uv2), Uv3 = Of(Uv3), Parts = [Array.ConvertAll(numbers, corner => newOf[corner])],
            };
            mesh.Changed();
            yield return mesh;

            T[] Of<T>(T[] values) => values.Length == 0 ? [] : Array.ConvertAll(kept, corner => values[corner]);
        }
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
        if (Corners.UsualTangents(Lists.Own) is { Length: > 0 } tangents) Tangents = tangents;
    }

    /// <summary>They are what <see cref="RecalculateTangents"/> makes, but for a few slivers whose uv say nothing.</summary>
    internal bool HasUsualTangents
    {
        get
        {
            var usual = Corners.UsualTangents(Lists.Own);
            var tangents = Tangents;
            var others = 0;
            if (usual.Length != tangents.Length) return false;
            for (var i = 0; i < usual.Length; i++)
                if (usual[i].W != tangents[i].W || Vector3.Dot(usual[i].AsVector3(), tangents[i].AsVector3()) < SameWay) others++;
            return others <= usual.Length * FewSlivers;
        }
    }

    /// <summary>Cosine between two directions that nobody can tell apart.</summary>
    const float SameWay = 0.98f;

    const float FewSlivers = 0.005f;
}
