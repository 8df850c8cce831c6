namespace Lorvex;

/// <summary>
/// Arms and legs that an explosion tore off. What the soldier wore on them flies off with them, and both wounds are closed.
/// Each machine cuts its own models: only the loss itself is told to others.
/// </summary>
public static partial class LXDismember
{
    const int MaxGibs = 40;

    /// <summary>Seconds.</summary>
    const float GibLife = 150;

    /// <summary>Limbs that lie about, the oldest first.</summary>
    public static readonly List<Node> Gibs = [];

    /// <summary>Limbs seen torn off since the start.</summary>
    public static int Count { get; private set; }

    const string Mark = " (cut)";

    /// <summary>Made for one soldier alone.</summary>
    internal static bool IsCut(Mesh mesh) => mesh.Name.EndsWith(Mark);

    /// <summary>Cuts the model's pieces at this bone. Without a flight only the stump is made: he lost it before anybody saw him.</summary>
    internal static void Split(IEnumerable<SkinnedRenderer> pieces, Node bone, LXBone part, bool flies)
    {
        var limb = flies ? new Node("LX " + bone.Name + " (torn off)") : null;
        limb?.SetPose(bone.Position, bone.Rotation);
        var box = Bounds.None;
        foreach (var piece in pieces)
        {
            if (!piece || piece.Mesh is not { Weights.Length: > 0 } mesh) continue;
            var ofLimb = piece.Bones.Select(joint => Below(joint, bone)).ToArray();
            var stump = Array.IndexOf(piece.Bones, bone.Parent);
            if (stump < 0 || Find(mesh, ofLimb) is not { } cut) continue;
            Material?[] materials = [.. Enumerable.Range(0, mesh.Parts.Length).Select(i => i < piece.Materials.Length ? piece.Materials[i] : piece.Material), Flesh];

            if (limb != null && !piece.ForcedOff)
            {
                var torn = piece.Bake();
                var place = piece.Node.ToWorld * limb.ToLocal;
                for (var i = 0; i < torn.Positions.Length; i++)
                {
                    torn.Positions[i] = Vector3.Transform(torn.Positions[i], place);
                    if (i < torn.Normals.Length) torn.Normals[i] = Vector3.TransformNormal(torn.Normals[i], place).Normalised;
                    if (i < torn.Tangents.Length) torn.Tangents[i] = new(Vector3.TransformNormal(torn.Tangents[i].AsVector3(), place).Normalised, torn.Tangents[i].W);
                }
                (torn.Name, torn.Parts) = (mesh.Name + " (gib)", cut.Lost);
                Close(torn, cut.Rims, limb: true, 0);
                Trim(torn);
                box.Add(torn.Bounds);
                var seen = new Node(piece.Name, limb).Add<MeshRenderer>();
                (seen.Mesh, seen.Materials, seen.Overrides) = (torn, materials, piece.Overrides);
                Own(seen.Node, torn);
            }

            var left = mesh.Copy();
            (left.Name, left.Parts) = (mesh.Name.Replace(Mark, "") + Mark, cut.Left);
            Follow(left, ofLimb, stump);
            Close(left, cut.Rims, limb: false, stump);
            Trim(left);
            (piece.Mesh, piece.Materials) = (left, materials);
            Own(piece.Node, left);
        }
        if (limb == null) return;
        if (box.Empty) limb.Destroy();
        else Launch(limb, bone, part, box);
    }

    /// <summary>A mesh made for one piece alone goes with it, or with the next cut.</summary>
    sealed class Made : Component
    {
        public Mesh? Mesh;

        protected override void Destroyed() => Mesh?.Destroy();
    }

    static void Own(Node piece, Mesh mesh)
    {
        var made = piece.Get<Made>() ?? piece.Add<Made>();
        made.Mesh?.Destroy();
        made.Mesh = mesh;
    }

    static bool Below(Node? node, Node root)
    {
        for (; node; node = node.Parent)
            if (node == root) return true;
        return false;
    }
}
