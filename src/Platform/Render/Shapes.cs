namespace Lorvex.Platform;

/// <summary>The built-in meshes; they live as long as the program. Copy one to change it.</summary>
public static class Shapes
{
    const int Around = 32;

    static readonly Dictionary<string, Mesh> made = [];

    /// <summary>1 along each side.</summary>
    public static Mesh Cube => Once("Cube", static mesh =>
    {
        foreach (var outward in new[] { Vector3.UnitX, -Vector3.UnitX, Vector3.UnitY, -Vector3.UnitY, Vector3.UnitZ, -Vector3.UnitZ })
        {
            var up = MathF.Abs(outward.Y) > 0.5f ? Vector3.UnitZ : Vector3.UnitY;
            mesh.AddQuad(outward / 2, Vector3.Cross(up, -outward), up, outward);
        }
    });

    /// <summary>1 x 1, seen from -z.</summary>
    public static Mesh Quad => Once("Quad", static mesh => mesh.AddQuad(Vector3.Zero, Vector3.UnitX, Vector3.UnitY, -Vector3.UnitZ));

    /// <summary>1 across.</summary>
    public static Mesh Sphere => Once("Sphere", static mesh => mesh.AddRound(24, (t, _) =>
    {
        var (sin, cos) = MathF.SinCos(t * MathF.PI);
        return (new Vector2(sin, -cos) / 2, new Vector2(sin, -cos));
    }));

    /// <summary>1 across, 2 tall, along y, with round ends.</summary>
    public static Mesh Capsule => Once("Capsule", static mesh => mesh.AddRound(25, (_, ring) =>
    {
        var upper = ring > 12;
        var (sin, cos) = MathF.SinCos((upper ? ring - 1 : ring) / 24f * MathF.PI);
        return (new Vector2(sin, -cos) / 2 + new Vector2(0, upper ? 0.5f : -0.5f), new Vector2(sin, -cos));
    }));

    /// <summary>1 across, 2 tall, along y.</summary>
    public static Mesh Cylinder => Once("Cylinder", static mesh =>
    {
        mesh.AddRound(1, (t, _) => (new Vector2(0.5f, t * 2 - 1), Vector2.UnitX));
        mesh.AddRound(1, (t, _) => (new Vector2(t / 2, -1), -Vector2.UnitY));
        mesh.AddRound(1, (t, _) => (new Vector2((1 - t) / 2, 1), Vector2.UnitY));
    });

    static Mesh Once(string name, Action<Mesh> fill)
    {
        lock (made)
        {
            if (made.TryGetValue(name, out var mesh) && mesh) return mesh;
            mesh = new Mesh { Name = name };
            mesh.Keep();
            fill(mesh);
            mesh.RecalculateTangents();
            mesh.Changed();
            return made[name] = mesh;
        }
    }

    static void AddQuad(this Mesh mesh, Vector3 centre, Vector3 right, Vector3 up, Vector3 normal)
    {
        var first = mesh.Positions.Length;
        mesh.Positions = [.. mesh.Positions, centre - (right + up) / 2, centre + (right - up) / 2, centre + (right + up) / 2, centre
            + (up - right) / 2];
        mesh.Normals = [.. mesh.Normals, normal, normal, normal, normal];
        mesh.Uv = [.. mesh.Uv, new(0, 0), new(1, 0), new(1, 1), new(0, 1)];
        mesh.Parts = [[.. mesh.Parts[0], first, first + 2, first + 1, first, first + 3, first + 2]];
    }

    /// <summary>Turns an outline (radius and height, with its normal), walked from below, about the y axis.</summary>
    static void AddRound(this Mesh mesh, int rings, Func<float, int, (Vector2 At, Vector2 Normal)> outline)
    {
        var positions = mesh.Positions.ToList();
        var normals = mesh.Normals.ToList();
        var uvs = mesh.Uv.ToList();
        var corners = mesh.Parts[0].ToList();
        var first = positions.Count;
        for (var ring = 0; ring <= rings; ring++)
        {
            var (at, normal) = outline((float)ring / rings, ring);
            for (var i = 0; i <= Around; i++)
            {
                var (sin, cos) = MathF.SinCos(i * MathF.Tau / Around);
                positions.Add(new Vector3(at.X * cos, at.Y, at.X * sin));
                normals.Add(new Vector3(normal.X * cos, normal.Y, normal.X * sin));
                uvs.Add(new Vector2((float)i / Around, (float)ring / rings));
                if (ring == rings || i == Around) continue;
                var corner = first + ring * (Around + 1) + i;
                corners.AddRange([corner, corner + Around + 1, corner + 1, corner + 1, corner + Around + 1, corner + Around + 2]);
            }
        }
        mesh.Positions = [.. positions];
        mesh.Normals = [.. normals];
        mesh.Uv = [.. uvs];
        mesh.Parts = [[.. corners]];
    }
}
