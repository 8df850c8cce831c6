namespace Lorvex;

/// <summary>What stands at a supply place: wooden ammunition boxes, stacked by people who were in a hurry.</summary>
public static class LXAmmoCrates
{
    /// <summary>Thickness of boards, and how far they stand out.</summary>
    const float Board = 0.025f;

    /// <summary>Length, height and depth of a long box for rockets, and of one for cartridges.</summary>
    static readonly Vector3 rockets = new(1.05f, 0.3f, 0.42f), cartridges = new(0.56f, 0.24f, 0.38f);

    /// <summary>Around all of them.</summary>
    static readonly Vector3 stack = new(1.9f, 0.9f, 1.1f);

    /// <summary>Where the foot of each stands, and how it is turned, in degrees.</summary>
    static readonly (Vector3 Size, Vector3 At, float Turn)[] boxes =
    [
        (rockets, new(-0.3f, 0, 0.24f), 1), (rockets, new(-0.28f, 0, -0.24f), -2), (rockets, new(-0.33f, 0.3f, 0.02f), 4),
        (cartridges, new(0.6f, 0, 0.2f), -3), (cartridges, new(0.62f, 0, -0.23f), 2), (cartridges, new(0.58f, 0.24f, 0.12f), 9),
        (cartridges, new(-0.16f, 0.6f, 0.03f), -12),
    ];

    static readonly Dictionary<Vector3, Mesh> meshes = [];

    /// <summary>What the boxes are made of: a mesh has a part for each.</summary>
    enum Stuff { Painted, Bare, Steel }

    static readonly Material?[] materials = new Material?[3];

    public static Node Build(Vector3 at, Quaternion turn)
    {
        var root = new Node("Supply crate");
        root.SetPose(at, turn);
        root.Add(new NavBlock { Center = stack.Y / 2 * Vector3.UnitY, Size = stack });
        foreach (var (size, foot, degrees) in boxes) Box(root, "Ammunition crate", size, foot, degrees);
        return root;
    }

    /// <param name="foot">The middle of its underside.</param>
    internal static void Box(Node on, string name, Vector3 size, Vector3 foot, float degrees = 0)
    {
        var box = new Node(name, on);
        box.SetLocalPose(foot, Rotations.Euler(0, degrees, 0));
        box.Add(new BoxCollider { Center = size.Y / 2 * Vector3.UnitY, Size = size });
        box.Add(new MeshRenderer { Mesh = MeshOf(size), Materials = [Of(Stuff.Painted), Of(Stuff.Bare), Of(Stuff.Steel)] });
    }

    static readonly Dictionary<Color, Material> paints = [];

    /// <summary>A band, a post or a board on such a box: one walks through it.</summary>
    internal static Node Bar(Node on, Vector3 at, Vector3 size, Color color)
    {
        if (!paints.TryGetValue(color, out var paint))
            paints[color] = paint = (Material)new Material("Standard") { Color = color }.Keep();
        var bar = new Node("bar", on) { LocalPosition = at, LocalScale = size };
        bar.Add(new MeshRenderer { Mesh = Shapes.Cube, Material = paint });
        return bar;
    }

    static Material Of(Stuff stuff) => materials[(int)stuff] ??= stuff switch
    {
        Stuff.Painted => Make("crate planks", new Color(0.55f, 0.57f, 0.39f), "planks", 0.12f),
        Stuff.Bare => Make("crate wood", new Color(0.72f, 0.62f, 0.46f), "planks", 0.1f),
        _ => Make("crate steel", new Color(0.36f, 0.36f, 0.33f), "steel", 0.35f),
    };

    static Material Make(string name, Color color, string surface, float gloss)
    {
        var material = new Material("Standard") { Name = name, Color = color };
        material.Texture = Resources.Get<Texture>("Lorvex/Surfaces/" + surface);
        material.Set("_BumpMap", Resources.Get<Texture>($"Lorvex/Surfaces/{surface}_normal"));
        material.Set("_Glossiness", gloss);
        return (Material)material.Keep();
    }

    /// <summary>A painted box with a lid; feet, battens and handles of bare wood; two steel latches in front.</summary>
    static Mesh MeshOf(Vector3 size)
    {
        if (meshes.TryGetValue(size, out var known)) return known;
        var (x, y, z) = (size.X, size.Y, size.Z);
        var inner = new Vector3(x, y - 3 * Board, z) - new Vector3(2 * Board, 0, 2 * Board);
        List<(Mesh, Matrix4x4)> pieces = [Piece(new(0, Board + inner.Y / 2, 0), inner), Piece(new(0, y - Board, 0), new(x, 2 * Board, z))];
        foreach (var side in (ReadOnlySpan<int>)[-1, 1])
        {
            var along = side * 0.34f * x;
            pieces.Add(Piece(new(along, Board / 2, 0), new(3 * Board, Board, z), Stuff.Bare));
            pieces.Add(Piece(new(along, y / 2 - Board, 0), new(3 * Board, y - 2 * Board, z), Stuff.Bare));
            // what one lifts it by
            pieces.Add(Piece(new(side * (x - Board) / 2, 0.55f * y, 0), new(Board, 2 * Board, 0.7f * z), Stuff.Bare));
            pieces.Add(Piece(new(side * 0.18f * x, y - 2.2f * Board, z / 2), new(0.04f, 0.09f, 0.012f), Stuff.Steel));
        }
        var mesh = Mesh.Combine([.. pieces]);
        mesh.Name = "ammunition crate";
        mesh.RecalculateTangents();
        mesh.Changed();
        return meshes[size] = (Mesh)mesh.Keep();
    }

    /// <summary>A board in true size, its grain along it.</summary>
    static (Mesh Mesh, Matrix4x4 Place) Piece(Vector3 middle, Vector3 size, Stuff stuff = Stuff.Painted)
    {
        var board = Shapes.Cube.Copy();
        var upright = size.Y > size.X;
        for (var i = 0; i < board.Positions.Length; i++)
        {
            var at = board.Positions[i] * size + middle;
            var outward = board.Normals[i];
            board.Positions[i] = at;
            board.Uv[i] = MathF.Abs(outward.X) > 0.5f ? new(at.Y, at.Z)
                : MathF.Abs(outward.Y) > 0.5f ? new(at.Z, at.X)
                : upright ? new(at.X, at.Y) : new(at.Y, at.X);
        }
        board.Parts = [.. Enumerable.Range(0, materials.Length).Select(part => part == (int)stuff ? board.Parts[0] : [])];
        return (board, Matrix4x4.Identity);
    }
}
