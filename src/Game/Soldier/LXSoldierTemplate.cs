namespace Lorvex;

/// <summary>The one soldier that all others are copies of.</summary>
public static class LXSoldierTemplate
{
    static Node? template;

    static Node Build()
    {
        // takes a moment, so not in the middle of the battle
        LXMoveLib.Load();
        var soldier = new Node("Soldier", active: false).Keep();
        var skeleton = soldier.Add<LXSkeleton>();
        skeleton.Assemble();
        var body = soldier.Add(new LXSoldierBody { Skeleton = skeleton });
        soldier.Add(new LXBrain { Body = body });
        return soldier;
    }

    /// <summary>A living soldier on his feet.</summary>
    public static LXBrain Spawn(Vector3 at, float heading = 0, string name = "Soldier")
    {
        if (!template) template = Build();
        var soldier = template.Copy(active: false);
        soldier.Name = name;
        soldier.SetPose(at, Rotations.Euler(0, heading, 0));
        soldier.Active = true;
        var brain = soldier.Get<LXBrain>()!;
        brain.Body.Initialize(brain.Body.Skeleton, at);
        return brain;
    }

    // ---- without a model ----

    /// <summary>How tall and wide a helmet is, and where it sits on the head.</summary>
    static readonly Vector3 helmetSize = new(0.27f, 0.2f, 0.29f), helmetAt = new(0, 0.08f, -0.005f);

    /// <summary>Plain shapes around his parts, where soldiers have no clothes: somebody must be seen. Once for each.</summary>
    /// <param name="tape">His squad's, around his arms and his helmet.</param>
    public static void Shapes(LXSkeleton body, Color tape)
    {
        if (body.Head.Node.Child("Helmet") != null) return;
        uniform ??= Plain("Clothing uniform LX", new(0.33f, 0.35f, 0.25f), 0.08f);
        skin ??= Plain("LX skin", new(0.72f, 0.56f, 0.45f), 0.2f);
        helmet ??= Plain("Helmet LX", new(0.3f, 0.32f, 0.24f), 0.25f);
        foreach (var part in body.Parts)
        {
            var bare = part.Region is LXBodyPart.Head or LXBodyPart.Hand;
            if (part.Shape is CapsuleCollider capsule)
                Add("Surface", part.Node, Platform.Shapes.Capsule, new(capsule.Radius * 2, capsule.Height / 2, capsule.Radius * 2),
                    bare ? skin : uniform);
            else if (part.Shape is BoxCollider box) Add("Surface", part.Node, Platform.Shapes.Cube, box.Size, bare ? skin : uniform);
        }
        var worn = Add("Helmet", body.Head.Node, Platform.Shapes.Sphere, helmetSize, helmet);
        worn.LocalPosition = helmetAt;
        armband ??= Plain("Armband LX", Color.White, 0.3f);
        Tape(worn, new(1.045f, 0.08f, 1.045f)).LocalPosition = new(0, -0.12f, 0);
        foreach (var arm in body.UpperArms)
            if (arm.Shape is CapsuleCollider sleeve) Tape(arm.Node, new(sleeve.Radius * 2.2f, 0.03f, sleeve.Radius * 2.2f));

        Node Tape(Node around, Vector3 size)
        {
            var strip = Add("LX tape", around, Platform.Shapes.Cylinder, size, armband!);
            var renderer = strip.Get<MeshRenderer>()!;
            renderer.Overrides = new();
            renderer.Shadows = ShadowMode.Off;
            renderer.Overrides.Set("_Color", tape);
            return strip;
        }

        static Node Add(string name, Node part, Mesh mesh, Vector3 size, Material material)
        {
            var shape = new Node(name, part) { LocalScale = size };
            shape.Add(new MeshRenderer { Mesh = mesh, Material = material });
            return shape;
        }
    }

    static Material? uniform, skin, helmet, armband;

    static Material Plain(string name, Color color, float gloss)
    {
        var material = new Material("Standard") { Name = name, Color = color };
        material.Set("_Glossiness", gloss);
        return (Material)material.Keep();
    }
}
