namespace Lorvex.Platform;

/// <summary>
/// A mesh bent by bones: <see cref="Bones"/> in the order of the mesh's bind poses. Any number of them may hang on one
/// skeleton, and each can be changed by itself; what looks alike is drawn together all the same (see Skins.cs).
/// </summary>
public sealed partial class SkinnedRenderer : VisibleComponent
{
    public Mesh? Mesh;

    /// <summary>To change one, hand over a new list.</summary>
    public Node[] Bones = [];

    // what Skins remembers of it
    [NotCopied] internal Garment? Garment;
    [NotCopied] internal Palette? Palette;
    [NotCopied] internal (Node[], Matrix4x4[]) PaletteOf;
    internal int BentFrame, BentCorner;
    internal Mesh? BentMesh;

    /// <summary>From the mesh to the world, for one bone in its present pose.</summary>
    Matrix4x4 ToWorld(int bone) => bone < Bones.Length && Bones[bone] ? Mesh!.BindPoses[bone] * Bones[bone].ToWorld : Node.ToWorld;

    public override Bounds WorldBounds
    {
        get
        {
            if (!Mesh || Mesh.CornerCount == 0) return Bounds.None;
            // a corner lies somewhere between the places that its bones would carry it to
            var bounds = Bounds.None;
            foreach (var (bone, box) in Mesh.BoneBoxes)
                if (bone < Bones.Length && Bones[bone]) bounds.Add(box.Transformed(Bones[bone].ToWorld));
            return bounds.Empty ? Mesh.Bounds.Transformed(Node.ToWorld) : bounds;
        }
    }

    /// <summary>A plain mesh of the present pose, in this node's space.</summary>
    public Mesh Bake()
    {
        var mesh = Mesh ? Mesh.Copy() : new Mesh();
        if (mesh.Weights.Length == 0) return mesh;
        var bones = new Matrix4x4[mesh.BindPoses.Length];
        var toLocal = Node.ToLocal;
        for (var i = 0; i < bones.Length; i++) bones[i] = ToWorld(i) * toLocal;
        for (var i = 0; i < mesh.Positions.Length; i++)
        {
            var w = mesh.Weights[i];
            var bend = bones[w.Bone0] * w.Weights.X + bones[w.Bone1] * w.Weights.Y + bones[w.Bone2] * w.Weights.Z
                + bones[w.Bone3] * w.Weights.W;
            mesh.Positions[i] = Vector3.Transform(mesh.Positions[i], bend);
            if (mesh.Normals.Length > i) mesh.Normals[i] = Vector3.TransformNormal(mesh.Normals[i], bend).Normalised;
            if (mesh.Tangents.Length > i)
                mesh.Tangents[i] = new Vector4(Vector3.TransformNormal(mesh.Tangents[i].AsVector3(), bend).Normalised, mesh.Tangents[i].W);
        }
        mesh.Weights = [];
        mesh.BindPoses = [];
        mesh.Changed();
        return mesh;
    }

    protected internal override void Draw(View view)
    {
        if (Mesh!.Weights.Length == Mesh.CornerCount && Mesh.BindPoses.Length > 0) Skins.Draw(this, view);
        else
            for (var part = 0; part < Mesh.PartCount; part++)
                view.Add(Mesh, part, part < Materials.Length ? Materials[part] : Material, Node.ToWorld, Overrides, Extra, Held);
    }
}

public sealed partial class Mesh
{
    (int Bone, Bounds Box)[] boneBoxes = [];
    int boneBoxesOf = -1;

    /// <summary>For each bone that bends something: a box around what it bends, in the bone's space.</summary>
    internal (int Bone, Bounds Box)[] BoneBoxes
    {
        get
        {
            if (boneBoxesOf == Version) return boneBoxes;
            var boxes = new Bounds[BindPoses.Length];
            Array.Fill(boxes, Bounds.None);
            for (var i = 0; i < Math.Min(Weights.Length, Positions.Length); i++)
            {
                var w = Weights[i];
                if (w.Weights.X > 0) boxes[w.Bone0].Add(Vector3.Transform(Positions[i], BindPoses[w.Bone0]));
                if (w.Weights.Y > 0) boxes[w.Bone1].Add(Vector3.Transform(Positions[i], BindPoses[w.Bone1]));
                if (w.Weights.Z > 0) boxes[w.Bone2].Add(Vector3.Transform(Positions[i], BindPoses[w.Bone2]));
                if (w.Weights.W > 0) boxes[w.Bone3].Add(Vector3.Transform(Positions[i], BindPoses[w.Bone3]));
            }
            boneBoxes = [.. boxes.Select((box, bone) => (bone, box)).Where(one => !one.box.Empty)];
            boneBoxesOf = Version;
            return boneBoxes;
        }
    }
}
