namespace Lorvex;

/// <summary>Who carries a jammer is seen from afar: a box on his back with three antennas.</summary>
public static partial class LXJammers
{
    /// <summary>From the middle of the chest.</summary>
    static readonly Vector3 onBack = new(0, -0.04f, -0.21f);

    static readonly Color box = new(0.12f, 0.12f, 0.11f), panel = new(0.22f, 0.24f, 0.17f), lamp = new(1, 0.15f, 0.1f),
        rubber = new(0.05f, 0.05f, 0.05f);

    /// <summary>In metres and degrees.</summary>
    static readonly (Mesh Shape, Vector3 At, Vector3 Size, Vector3 Turn, Color Color, float Gloss)[] pieces =
    [
        (Shapes.Cube, default, new(0.27f, 0.32f, 0.11f), default, box, 0.15f),
        (Shapes.Cube, new(0, -0.02f, -0.065f), new(0.2f, 0.18f, 0.03f), default, panel, 0.15f),
        (Shapes.Cube, new(0.07f, 0.12f, -0.06f), new(0.02f, 0.02f, 0.01f), default, lamp, 0.8f),
        (Shapes.Cylinder, new(-0.09f, 0.33f, -0.02f), new(0.012f, 0.18f, 0.012f), new(8, 0, 10), rubber, 0.25f),
        (Shapes.Cylinder, new(0, 0.33f, -0.02f), new(0.012f, 0.18f, 0.012f), default, rubber, 0.25f),
        (Shapes.Cylinder, new(0.09f, 0.33f, -0.02f), new(0.012f, 0.18f, 0.012f), new(-8, 0, -10), rubber, 0.25f),
    ];

    static Material[]? paints;

    /// <summary>Now and then: who has got one, and who has lost it?</summary>
    static void ShowPacks()
    {
        foreach (var (soldier, jammer) in Now.Carried)
        {
            if (!soldier || !soldier.Body) continue;
            if (!soldier.Alive) RemovePack(jammer);
            else if (!jammer.Pack) (jammer.Pack = JammerPack(soldier.Body.Skeleton.Chest.Node)).LocalPosition = onBack;
        }
    }

    static void RemovePack(Jammer jammer)
    {
        if (jammer.Pack) jammer.Pack!.Destroy();
        jammer.Pack = null;
    }

    public static Node JammerPack(Node parent)
    {
        paints ??= [.. pieces.Select(static piece =>
        {
            var paint = new Material("Standard") { Color = piece.Color };
            paint.Set("_Glossiness", piece.Gloss);
            return (Material)paint.Keep();
        })];
        var pack = new Node("LX jammer pack", parent);
        foreach (var (i, (shape, at, size, turn, _, _)) in pieces.Index())
        {
            var piece = new Node("piece", pack) { LocalScale = size };
            piece.SetLocalPose(at, Rotations.Euler(turn.X, turn.Y, turn.Z));
            piece.Add(new MeshRenderer { Mesh = shape, Material = paints[i], Shadows = ShadowMode.Off });
        }
        return pack;
    }
}
