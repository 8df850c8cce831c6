namespace Lorvex;

/// <summary>Builds what one sees of a weapon: a node for each piece of its kit, found again by the piece's name.</summary>
public static class LXWeaponModel
{
    /// <summary>For a game without any models: boxes that can still be held and aimed.</summary>
    static readonly (string Name, Vector3 Centre, Vector3 Size, Color Color)[] blocks =
    [
        ("Receiver", new(0, 0.05f, 0.12f), new(0.045f, 0.06f, 0.3f), new(0.09f, 0.09f, 0.1f)),
        ("Barrel", new(0, 0.065f, 0.47f), new(0.018f, 0.018f, 0.4f), new(0.09f, 0.09f, 0.1f)),
        ("Stock", new(0, 0.03f, -0.16f), new(0.04f, 0.08f, 0.26f), new(0.25f, 0.17f, 0.1f)),
        ("Grip", new(0, -0.03f, 0), new(0.03f, 0.09f, 0.035f), new(0.25f, 0.17f, 0.1f)),
        ("Magazine", new(0, -0.02f, 0.13f), new(0.028f, 0.13f, 0.06f), new(0.09f, 0.09f, 0.1f)),
        ("Bolt", new(0.026f, 0.062f, 0.14f), new(0.008f, 0.016f, 0.07f), new(0.09f, 0.09f, 0.1f)),
    ];

    /// <summary>Stands for every weapon that has no model of its own.</summary>
    public static LXWeaponKit? Kit => LXWeaponList.Primaries.FirstOrDefault()?.Kit;

    public static void Build(Node root, LXWeaponKit? kit = null)
    {
        kit ??= Kit;
        if (kit == null)
        {
            foreach (var (name, centre, size, color) in blocks)
                Show(root, name, Shapes.Cube, [new Material("Standard") { Color = color }], centre).Node.LocalScale = size;
            return;
        }
        foreach (var piece in kit.Pieces) Show(root, piece.Name, piece.Mesh, piece.Materials, piece.Position);
    }

    public static MeshRenderer Show(Node root, string name, Mesh mesh, Material?[] materials, Vector3 at) =>
        new Node(name, root) { LocalPosition = at }.Add(new MeshRenderer { Mesh = mesh, Materials = materials });
}
