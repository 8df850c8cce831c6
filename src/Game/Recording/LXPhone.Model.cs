namespace Lorvex;

/// <summary>The telephone itself, as it lies in a hand or in the armory.</summary>
public sealed partial class LXPhone
{
    readonly record struct Look(Color Color, float Smoothness, bool Shines = false);

    /// <summary>Of its colour: a screen that is on.</summary>
    const float Shine = 0.9f;

    static readonly Look
        dark = new(new(0.08f, 0.08f, 0.09f), 0.6f),
        screen = new(new(0.12f, 0.2f, 0.32f), 0.95f, Shines: true),
        glass = new(new(0.02f, 0.02f, 0.03f), 0.95f),
        metal = new(new(0.45f, 0.46f, 0.48f), 0.8f);

    /// <summary>In metres. Round ones lie with their ends to the back.</summary>
    static readonly (Look Look, bool Round, Vector3 At, Vector3 Size)[] pieces =
    [
        (dark, false, default, new(0.075f, 0.155f, 0.008f)),
        (screen, false, new(0, 0, -0.0042f), new(0.069f, 0.147f, 0.0005f)),
        (dark, false, new(-0.016f, 0.05f, 0.0048f), new(0.03f, 0.036f, 0.0018f)),
        .. Lens(-0.024f, 0.06f), .. Lens(-0.024f, 0.042f), .. Lens(-0.008f, 0.051f),
        (metal, false, new(0.0385f, 0.03f, 0), new(0.0015f, 0.02f, 0.004f)),
    ];

    static (Look, bool, Vector3, Vector3)[] Lens(float x, float y) =>
    [
        (metal, true, new(x, y, 0.0062f), new(0.011f, 0.0008f, 0.011f)),
        (glass, true, new(x, y, 0.0068f), new(0.007f, 0.0006f, 0.007f)),
    ];

    /// <summary>Its screen turned a little aside from whoever stands before it.</summary>
    public static void Model(Node parent)
    {
        var materials = new Dictionary<Look, Material>();
        foreach (var (look, round, at, size) in pieces)
        {
            if (!materials.TryGetValue(look, out var material))
            {
                materials[look] = material = new Material("Standard") { Color = look.Color };
                material.Set("_Glossiness", look.Smoothness);
                if (look.Shines) material.Set("_EmissionColor", look.Color * Shine);
            }
            var turn = Rotations.Euler(round ? 90 : 0, 0, 0);
            new Node("LX phone part", parent) { LocalPosition = at, LocalScale = size, LocalRotation = turn }
                .Add(new MeshRenderer { Mesh = round ? Shapes.Cylinder : Shapes.Cube, Material = material });
        }
        parent.LocalRotation = Rotations.Euler(0, 160, 0);
    }
}
