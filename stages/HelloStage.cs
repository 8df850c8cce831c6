using System.Collections;

namespace Lorvex.Stages;

/// <summary>The least scene: a few things under a low sun, so that one sees at a glance that drawing works.</summary>
public sealed class HelloStage : Stage
{
    public override string Shows => "a few lit shapes under a low sun";

    Node eye = null!;

    public override void Build()
    {
        eye = new Node("eye")
        {
            Position = new Vector3(1.5f, 2.1f, -7),
            Rotation = Quaternion.CreateFromYawPitchRoll(-0.18f, 0.16f, 0),
        };
        eye.Add<Camera>().FieldOfView = 50;

        new Node("sun") { Rotation = Quaternion.CreateFromYawPitchRoll(-0.9f, 0.42f, 0) }.Add(new Light
        {
            Kind = LightKind.Sun,
            Shadows = true,
            Color = new Color(1, 0.86f, 0.7f),
            Intensity = 1.6f,
        });

        Surroundings.Scene.Fog = FogKind.Exponential;
        Surroundings.Scene.FogDensity = 0.006f;

        Put(Shapes.Cube, new Vector3(0, -0.5f, 0), new Vector3(300, 1, 300), new Color(0.36f, 0.31f, 0.25f), 0.1f);
        Put(Shapes.Sphere, new Vector3(-1.2f, 0.75f, 0.4f), new Vector3(1.5f), new Color(0.62f, 0.2f, 0.14f), 0.7f);
        Put(Shapes.Cube, new Vector3(1.2f, 0.5f, 1.2f), Vector3.One, new Color(0.45f, 0.47f, 0.34f),
            0.3f).Rotation = Quaternion.CreateFromYawPitchRoll(0.6f, 0, 0);
        Put(Shapes.Capsule, new Vector3(0.4f, 0.9f, -0.9f), new Vector3(0.45f, 0.9f, 0.45f), new Color(0.8f, 0.76f, 0.66f), 0.2f);
        Put(Shapes.Cylinder, new Vector3(2.7f, 0.6f, -0.2f), new Vector3(0.6f, 0.6f, 0.6f), new Color(0.9f, 0.75f, 0.5f), 0.8f, 1);
        for (var i = 0; i < 12; i++)
            Put(Shapes.Cube, new Vector3(i * 9 - 50, 2.5f + i % 3, 22 + i * i % 5 * 9), new Vector3(5, 5 + i % 3 * 2, 4),
                new Color(0.55f, 0.5f, 0.45f), 0.1f);
    }

    static Node Put(Mesh mesh, Vector3 place, Vector3 size, Color color, float smoothness, float metallic = 0)
    {
        var material = new Material("Standard") { Color = color };
        material.Set("_Glossiness", smoothness);
        material.Set("_Metallic", metallic);
        var node = new Node(mesh.Name) { Position = place, LocalScale = size };
        node.Add(new MeshRenderer { Mesh = mesh, Material = material });
        return node;
    }

    public override IEnumerator Play()
    {
        yield return Wait.Seconds(0.5);
        yield return Picture("shapes");
    }
}
