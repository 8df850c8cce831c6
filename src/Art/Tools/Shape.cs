using System.Runtime.InteropServices;

namespace Lorvex.Art;

/// <summary>One corner of a shape in the making.</summary>
public record struct Corner(Vector3 Position, Vector3 Normal = default, Vector2 Uv = default)
{
    public Vector4 Color = Vector4.One;
    public BoneWeight Weight;

    /// <summary>A second place on a picture: wear and shade of its own over a material that repeats.</summary>
    public Vector2 Uv2;

    /// <summary>One bit for each scored line it lies on: <see cref="Simplifying.Simplify"/> keeps those lines.</summary>
    public int Marks;
}

/// <summary>
/// A mesh in the making: build small ones with <see cref="Solids"/> or <see cref="Fields"/>, move them, add them up. Each
/// triangle belongs to a material by name. Front sides as everywhere: where cross(b - a, c - a) points to.
/// </summary>
public sealed class Shape
{
    public List<Corner> Corners { get; init; } = [];

    /// <summary>Three corner numbers for each triangle, by material name.</summary>
    public readonly Dictionary<string, List<int>> Parts = [];

    List<int>? current;

    public int TriangleCount => Parts.Values.Sum(part => part.Count) / 3;
    public Bounds Bounds => Bounds.Of(Corners.Select(corner => corner.Position).ToArray());

    // ---- building ----

    /// <summary>What comes next is of this material.</summary>
    public Shape Use(string material)
    {
        if (!Parts.TryGetValue(material, out current)) Parts[material] = current = [];
        return this;
    }

    public int Corner(Vector3 position, Vector2 uv = default, Vector3 normal = default)
    {
        Corners.Add(new Corner(position, normal, uv));
        return Corners.Count - 1;
    }

    public void Triangle(int a, int b, int c)
    {
        if (current == null) Use("");
        current!.AddRange([a, b, c]);
    }

    public void Quad(int a, int b, int c, int d)
    {
        Triangle(a, b, c);
        Triangle(a, c, d);
    }

    /// <summary>Takes in another shape; its materials keep their names.</summary>
    public Shape Add(Shape other)
    {
        var first = Corners.Count;
        Corners.AddRange(other.Corners);
        foreach (var (material, triangles) in other.Parts)
        {
            Use(material);
            foreach (var corner in triangles) current!.Add(first + corner);
        }
        return this;
    }

    public Shape Add(Shape other, Vector3 at) => Add(other.Copy().Move(at));

    /// <summary>And its twin on the other side of x = 0.</summary>
    public Shape AddBoth(Shape other) => Add(other).Add(other.Copy().Mirror());

    /// <summary>
    /// Adds another one to the material in use, and lays its picture onto each side by itself: 0 along x, 1 y, 2 z. Corners between two
    /// sides are there twice: else the picture would be drawn out from one side to the next.
    /// </summary>
    public void AddSides(Shape other, Func<Corner, int, Corner> lay)
    {
        var made = new Dictionary<(int Corner, int Side), int>();
        foreach (var part in other.Parts.Values)
            for (var i = 0; i < part.Count; i += 3)
            {
                var (a, b, c) = (part[i], part[i + 1], part[i + 2]);
                var n = Vector3.Abs(other.Corners[a].Normal + other.Corners[b].Normal + other.Corners[c].Normal);
                var side = n.Y > n.X && n.Y > n.Z ? 1 : n.X > n.Z ? 0 : 2;
                Triangle(At(a, side), At(b, side), At(c, side));
            }

        int At(int number, int side)
        {
            if (made.TryGetValue((number, side), out var known)) return known;
            Corners.Add(lay(other.Corners[number], side));
            return made[(number, side)] = Corners.Count - 1;
        }
    }

    public Shape Copy() => new Shape().Add(this);

    /// <summary>All of it becomes one material.</summary>
    public Shape Of(string material)
    {
        var all = Parts.Values.SelectMany(part => part).ToList();
        Parts.Clear();
        Use(material);
        current!.AddRange(all);
        return this;
    }

    /// <summary>Without the corners that no triangle uses.</summary>
    public Shape Compact()
    {
        var to = new int[Corners.Count];
        var kept = new List<Corner>();
        foreach (var part in Parts.Values)
            foreach (ref var corner in CollectionsMarshal.AsSpan(part))
            {
                if (to[corner] == 0)
                {
                    kept.Add(Corners[corner]);
                    to[corner] = kept.Count;
                }
                corner = to[corner] - 1;
            }
        Corners.Clear();
        Corners.AddRange(kept);
        return this;
    }

    // ---- moving ----

    public Shape Change(Func<Corner, Corner> change)
    {
        foreach (ref var corner in CollectionsMarshal.AsSpan(Corners)) corner = change(corner);
        return this;
    }

    public Shape Move(Vector3 by) => Change(corner => corner with { Position = corner.Position + by });
    public Shape Move(float x, float y, float z) => Move(new Vector3(x, y, z));

    public Shape Turn(Quaternion by) => Change(corner => corner with { Position = by * corner.Position, Normal = by * corner.Normal });

    /// <summary>Degrees: roll about z first, then pitch about x, then yaw about y.</summary>
    public Shape Turn(float pitch, float yaw, float roll) => Turn(Rotations.Euler(pitch, yaw, roll));

    public Shape Scale(Vector3 by)
    {
        if (by.X * by.Y * by.Z < 0) TurnOver();
        return Change(corner => corner with { Position = corner.Position * by, Normal = (corner.Normal / by).Normalised });
    }

    public Shape Scale(float by) => Scale(new Vector3(by));

    /// <summary>To the other side of x = 0.</summary>
    public Shape Mirror() => Scale(new Vector3(-1, 1, 1));

    /// <summary>Bends space: every position through a function. Normals are worked out anew by <see cref="Finish.Smooth"/>.</summary>
    public Shape Bend(Func<Vector3, Vector3> to) => Change(corner => corner with { Position = to(corner.Position) });

    /// <summary>Inside out.</summary>
    public Shape Flip()
    {
        TurnOver();
        return Change(corner => corner with { Normal = -corner.Normal });
    }

    void TurnOver()
    {
        foreach (var part in Parts.Values)
            for (var i = 0; i < part.Count; i += 3) (part[i + 1], part[i + 2]) = (part[i + 2], part[i + 1]);
    }

    /// <summary>Takes away triangles by their middle: what lies inside something else only costs.</summary>
    public Shape Drop(Predicate<Vector3> hidden)
    {
        foreach (var part in Parts.Values)
        {
            var left = new List<int>(part.Count);
            for (var i = 0; i < part.Count; i += 3)
                if (!hidden((Corners[part[i]].Position + Corners[part[i + 1]].Position + Corners[part[i + 2]].Position) / 3))
                    left.AddRange([part[i], part[i + 1], part[i + 2]]);
            part.Clear();
            part.AddRange(left);
        }
        return this;
    }

    public Shape Tint(Vector4 color) => Change(corner => corner with { Color = color });

    // ---- ready ----

    /// <summary>The mesh; its parts stand in the order of <see cref="Parts"/>. Tangents come from the uv, where there is one.</summary>
    public Mesh ToMesh(string name = "", Matrix4x4[]? bindPoses = null)
    {
        var mesh = new Mesh
        {
            Name = name,
            Positions = [.. Corners.Select(corner => corner.Position)],
            Normals = [.. Corners.Select(corner => corner.Normal)],
            Uv = [.. Corners.Select(corner => corner.Uv)],
            Parts = [.. Parts.Values.Select(part => part.ToArray())],
        };
        if (Corners.Exists(corner => corner.Color != Vector4.One)) mesh.Colors = [.. Corners.Select(corner => corner.Color)];
        if (Corners.Exists(corner => corner.Uv2 != default)) mesh.Uv2 = [.. Corners.Select(corner => corner.Uv2)];
        if (bindPoses != null)
        {
            mesh.Weights = [.. Corners.Select(corner => corner.Weight)];
            mesh.BindPoses = bindPoses;
        }
        mesh.Tangents = this.Tangents();
        mesh.Changed();
        return mesh;
    }
}
