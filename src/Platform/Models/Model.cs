namespace Lorvex.Platform;

/// <summary>
/// What a model file holds, as plain data: readable on any thread and without a window. <see cref="Spawn"/> makes nodes of it.
/// </summary>
public sealed class Model : Asset
{
    /// <summary>Parents stand before their children.</summary>
    public List<Part> Parts = [];

    public List<Clip> Clips = [];

    public sealed class Part
    {
        public string Name = "";

        /// <summary>Place of the parent in the list, -1 for the root.</summary>
        public int Parent = -1;

        public Vector3 Position;
        public Quaternion Rotation = Quaternion.Identity;
        public Vector3 Scale = Vector3.One;
        public Mesh? Mesh;
        public Material?[] Materials = [];

        /// <summary>Places of the bones, for a skinned mesh, in the order of its bind poses.</summary>
        public int[] Bones = [];

        /// <summary>
        /// Made with "new", as plain data: the template of what <see cref="Spawn"/> makes. Such a part has no mesh of its own.
        /// </summary>
        public Particles? Particles;

        /// <summary>Solid shapes that stop people and bullets, in the part's own space.</summary>
        public List<Solid> Solids = [];
    }

    public enum SolidShape { Box, Sphere, Capsule, Cylinder, Convex, Mesh }

    /// <summary>
    /// Box: size. Sphere: size.X across. Capsule and cylinder: size.X across, size.Y tall, along y. The others take the shape of a
    /// mesh.
    /// </summary>
    public sealed record Solid(SolidShape Shape, Vector3 Centre, Quaternion Rotation, Vector3 Size, Mesh? Mesh = null);

    /// <summary>Measured points in the model's space: "Muzzle", "Support", "RoundPosition" ...</summary>
    public Dictionary<string, Vector3> Points = [];

    /// <summary>Measured numbers and words: "Foot", "Radius", "BoltTravel" ...</summary>
    public Dictionary<string, float> Numbers = [];

    public override Asset Keep()
    {
        foreach (var part in Parts)
        {
            part.Mesh?.Keep();
            foreach (var solid in part.Solids) solid.Mesh?.Keep();
            foreach (var material in part.Materials) material?.Keep();
            part.Particles?.Mesh?.Keep();
            foreach (var material in part.Particles?.Materials ?? []) material?.Keep();
        }
        foreach (var clip in Clips) clip.Keep();
        return base.Keep();
    }

    /// <summary>Fresh nodes with renderers, particles and colliders; meshes and materials are shared.</summary>
    public Node Spawn(Node? under = null, bool active = true)
    {
        if (Parts.Count == 0) return new Node(Name, under, active);
        var nodes = new Node[Parts.Count];
        for (var i = 0; i < nodes.Length; i++)
        {
            var part = Parts[i];
            nodes[i] = new Node(part.Name, part.Parent < 0 ? under : nodes[part.Parent], part.Parent >= 0);
            nodes[i].SetLocalPose(part.Position, part.Rotation);
            nodes[i].LocalScale = part.Scale;
        }

        Dictionary<Thing, Thing>? particles = null;
        for (var i = 0; i < nodes.Length; i++)
        {
            var part = Parts[i];
            if (part.Particles != null) (particles ??= [])[part.Particles] = nodes[i].Add<Particles>();
            foreach (var solid in part.Solids) AddCollider(nodes[i], solid);
            if (part.Mesh == null) continue;
            if (part.Bones.Length > 0)
            {
                nodes[i].Add(new SkinnedRenderer
                {
                    Mesh = part.Mesh,
                    Materials = part.Materials,
                    Bones = [.. part.Bones.Select(bone => nodes[bone])],
                });
            }
            else
            {
                nodes[i].Add(new MeshRenderer { Mesh = part.Mesh, Materials = part.Materials });
            }
        }
        if (particles != null)
            foreach (var (template, copy) in particles) Node.CopyFields(template, copy, particles);
        nodes[0].Active = active;
        return nodes[0];
    }

    static void AddCollider(Node node, Solid solid)
    {
        // colliders don't turn in their node; the name goes along, because it says what a bullet hits
        if (solid.Rotation != Quaternion.Identity)
        {
            node = new Node(node.Name, node);
            node.SetLocalPose(solid.Centre, solid.Rotation);
            solid = solid with { Centre = default };
        }
        switch (solid.Shape)
        {
            case SolidShape.Box:
                node.Add(new BoxCollider { Center = solid.Centre, Size = solid.Size });
                break;
            case SolidShape.Sphere:
                node.Add(new SphereCollider { Center = solid.Centre, Radius = solid.Size.X / 2 });
                break;
            case SolidShape.Capsule or SolidShape.Cylinder:
                PillarCollider pillar = solid.Shape == SolidShape.Capsule ? new CapsuleCollider() : new CylinderCollider();
                pillar.Center = solid.Centre;
                pillar.Radius = solid.Size.X / 2;
                pillar.Height = solid.Size.Y;
                node.Add(pillar);
                break;
            case SolidShape.Convex:
                node.Add<ConvexCollider>().Mesh = solid.Mesh;
                break;
            case SolidShape.Mesh:
                node.Add<MeshCollider>().Mesh = solid.Mesh;
                break;
        }
    }
}
