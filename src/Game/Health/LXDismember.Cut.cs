using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Lorvex;

/// <summary>Parts what somebody wears at a joint.</summary>
public static partial class LXDismember
{
    /// <summary>Where a limb comes off, in the pose that clothes are made in; z points into the limb.</summary>
    /// <param name="RestTurn">How the limb's bone stands in that pose.</param>
    internal readonly record struct Plane(Vector3 Middle, Quaternion Turn, Quaternion RestTurn)
    {
        public static Plane At(Mesh worn, Node[] bones, int root, LXBodyPart region)
        {
            var rest = worn.BindPoses[root].Inverted;
            // a foot comes off across the shin, everything else across itself
            var way = Vector3.Zero;
            if (region == LXBodyPart.Foot)
                way = rest.Translation - worn.BindPoses[Array.IndexOf(bones, bones[root].Parent)].Inverted.Translation;
            else
                for (var i = 0; i < bones.Length; i++)
                    if (bones[i] && bones[i].Parent == bones[root])
                        way += (worn.BindPoses[i].Inverted.Translation - rest.Translation).Normalised;
            if (way.LengthSquared() < 1e-6f) way = Vector3.UnitY;
            return new(rest.Translation, Rotations.Look(way, MathF.Abs(way.Normalised.Y) > 0.9f ? Vector3.UnitZ : Vector3.UnitY),
                Quaternion.CreateFromRotationMatrix(rest));
        }
    }

    /// <summary>Where a limb comes off, and which of the bones that all he wears hangs on go with it.</summary>
    internal sealed record Joint(SkinnedRenderer First, int Root, int Stump, bool[] OfLimb, Plane Plane)
    {
        public static Joint? At(SkinnedRenderer[] pieces, Node bone, LXBone part)
        {
            // everything counts its bones alike
            if (Array.Find(pieces, static piece => piece && piece.Mesh is { Weights.Length: > 0 }) is not { Mesh: { } worn } first)
                return null;
            var bones = first.Bones;
            var root = Array.IndexOf(first.Bones, bone);
            var stump = Array.IndexOf(first.Bones, bone.Parent);
            return root < 0 || stump < 0 ? null
                : new(first, root, stump, Array.ConvertAll(bones, its => Below(its, bone)), Plane.At(worn, bones, root, part.Region));
        }
    }

    /// <summary>What becomes of a mesh: nothing, when nothing of it follows the limb.</summary>
    /// <param name="Left">On the body.</param>
    /// <param name="Lost">Where it flies.</param>
    /// <param name="Rim">Corners along the edge.</param>
    internal readonly record struct Halves(Mesh? Left, Mesh? Lost, List<Vector3> Rim);

    /// <summary>Parts each mesh at a joint. A frame has no time for that: another thread does it before.</summary>
    internal sealed class Parting(Joint joint, bool flies)
    {
        readonly Dictionary<Mesh, Halves> known = [];
        Wait looking = null!;

        /// <summary>Nobody may ask it before.</summary>
        public bool Ready => looking.Over;

        public static Parting? Prepare(SkinnedRenderer[] pieces, Node bone, LXBone part)
        {
            if (Joint.At(pieces, bone, part) is not { } joint) return null;
            Mesh[] worn = [.. pieces.Where(static piece => piece && piece.Mesh is { Weights.Length: > 0 })
                .Select(static piece => piece.Mesh!).Distinct()];
            var parting = new Parting(joint, flies: true);
            parting.looking = Wait.Work(() => Array.ForEach(worn, parting.Look));
            return parting;
        }

        void Look(Mesh mesh)
        {
            var rim = new List<Vector3>();
            known[mesh] = Find(mesh, joint.OfLimb, joint.Plane, rim) is not { } cut ? new(null, null, rim)
                : new(Leave(mesh, cut, joint.OfLimb, joint.Stump),
                    flies ? Trim(mesh, cut, Array.ConvertAll(joint.OfLimb, static its => !its), joint.Root) : null, rim);
        }

        /// <summary>Each piece gets halves of its own. What he has put on since is parted now.</summary>
        public Halves Of(Mesh mesh)
        {
            if (!known.ContainsKey(mesh)) Look(mesh);
            known.Remove(mesh, out var halves);
            return halves;
        }
    }

    /// <summary>A mesh in two: its triangles on each side by material, and its corners, moved where the edge runs.</summary>
    internal sealed record Cut(int[][] Lost, int[][] Left, Vector3[] Positions);

    // A corner goes with the limb when that pulls it by half; a little more or less so on its side of the joint, so that the edge
    // runs straight across. So much more at most, and metres for all of it.
    const float Sided = 0.42f;
    const float SidedMetres = 0.1f;

    // Metres from the joint in which the edge may lie, and by which it is frayed.
    const float EdgeNear = 0.16f;
    const float Frayed = 0.018f;

    /// <summary>None when nothing of it follows the limb. The corners along the edge join the rim.</summary>
    [MethodImpl(Code.CalledOnce)]
    static Cut? Find(Mesh mesh, bool[] ofLimb, Plane plane, List<Vector3> rim)
    {
        var axis = plane.Turn.Forward;
        var positions = mesh.Positions;
        var gone = new bool[positions.Length];
        var any = false;
        for (var i = 0; i < positions.Length; i++)
        {
            ref readonly var weight = ref mesh.Weights[i];
            var pull = (ofLimb[weight.Bone0] ? weight.Weights.X : 0) + (ofLimb[weight.Bone1] ? weight.Weights.Y : 0)
                + (ofLimb[weight.Bone2] ? weight.Weights.Z : 0) + (ofLimb[weight.Bone3] ? weight.Weights.W : 0);
            any |= gone[i] = pull > 0 && pull + Math.Clamp(Depth(i) / SidedMetres, -Sided, Sided) > 0.5f;
        }
        if (!any) return null;

        var lost = new int[mesh.Parts.Length][];
        var left = new int[mesh.Parts.Length][];
        // places that triangles of both sides touch: 1 the limb's, 2 the body's. Seams double corners, so they go by place
        var sides = new Dictionary<Vector3, int>();
        for (var part = 0; part < lost.Length; part++)
        {
            var corners = mesh.Parts[part];
            var going = 0;
            for (var i = 0; i + 2 < corners.Length; i += 3)
                if (Votes(corners, i) > 1) going += 3;
            lost[part] = new int[going];
            left[part] = new int[corners.Length / 3 * 3 - going];
            var (nextLost, nextLeft) = (0, 0);
            for (var i = 0; i + 2 < corners.Length; i += 3)
            {
                var votes = Votes(corners, i);
                ref var next = ref votes > 1 ? ref nextLost : ref nextLeft;
                corners.AsSpan(i, 3).CopyTo((votes > 1 ? lost : left)[part].AsSpan(next));
                next += 3;
                if (votes is 1 or 2)
                    foreach (var corner in corners.AsSpan(i, 3)) sides[positions[corner]] = 0;
            }
        }
        // a corner or two, and no whole triangle
        if (Array.TrueForAll(lost, static corners => corners.Length == 0)) return null;
        foreach (var corners in lost) Touch(corners, 1);
        foreach (var corners in left) Touch(corners, 2);

        var moved = (Vector3[])positions.Clone();
        for (var i = 0; i < moved.Length; i++)
            if (MathF.Abs(Depth(i)) < EdgeNear && sides.TryGetValue(positions[i], out var touched) && touched == 3)
            {
                var frayed = (Perlin.Noise(positions[i].X * 31 + 5, (positions[i].Y + positions[i].Z) * 31 + 5) - 0.5f) * 2 * Frayed;
                moved[i] += axis * (frayed - Depth(i));
                rim.Add(moved[i]);
            }
        return new(lost, left, moved);

        float Depth(int corner) => Vector3.Dot(positions[corner] - plane.Middle, axis);

        // of a triangle's corners: so many go
        int Votes(int[] corners, int first) =>
            (gone[corners[first]] ? 1 : 0) + (gone[corners[first + 1]] ? 1 : 0) + (gone[corners[first + 2]] ? 1 : 0);

        [MethodImpl(Code.CalledOnce)]
        void Touch(int[] corners, int side)
        {
            foreach (var corner in corners)
                if (MathF.Abs(Depth(corner)) < EdgeNear)
                {
                    ref var touched = ref CollectionsMarshal.GetValueRefOrNullRef(sides, positions[corner]);
                    if (!Unsafe.IsNullRef(ref touched)) touched |= side;
                }
        }
    }

    /// <summary>What stays on the body: what followed the limb there follows the stump from now on.</summary>
    static Mesh Leave(Mesh mesh, Cut cut, bool[] ofLimb, int stump)
    {
        // nobody edits what both share
        var left = new Mesh
        {
            Name = mesh.Name.Replace(Mark, "") + Mark, Positions = cut.Positions, Normals = mesh.Normals,
            Tangents = mesh.Tangents, Colors = mesh.Colors,
            Uv = mesh.Uv, Uv2 = mesh.Uv2, Uv3 = mesh.Uv3, Parts = cut.Left, BindPoses = mesh.BindPoses,
            Weights = Follow(mesh.Weights, ofLimb, stump),
        };
        left.Changed();
        return left;
    }

    /// <summary>What is pulled by one of these bones is pulled by another instead.</summary>
    static BoneWeight[] Follow(BoneWeight[] weights, bool[] these, int instead) => Array.ConvertAll(weights, weight => weight with
    {
        Bone0 = these[weight.Bone0] ? instead : weight.Bone0,
        Bone1 = these[weight.Bone1] ? instead : weight.Bone1,
        Bone2 = these[weight.Bone2] ? instead : weight.Bone2,
        Bone3 = these[weight.Bone3] ? instead : weight.Bone3,
    });

    /// <summary>What flies off, in the pose that it has now.</summary>
    [MethodImpl(Code.CalledOnce)]
    static void Take(SkinnedRenderer piece, Mesh lost, Node limb)
    {
        piece.Mesh = lost;
        var torn = piece.Bake();
        var place = piece.Node.ToWorld * limb.ToLocal;
        for (var i = 0; i < torn.Positions.Length; i++)
        {
            torn.Positions[i] = Vector3.Transform(torn.Positions[i], place);
            if (i < torn.Normals.Length) torn.Normals[i] = Vector3.TransformNormal(torn.Normals[i], place).Normalised;
            if (i < torn.Tangents.Length)
                torn.Tangents[i] = new(Vector3.TransformNormal(torn.Tangents[i].AsVector3(), place).Normalised, torn.Tangents[i].W);
        }
        torn.Name = lost.Name + " (gib)";
        torn.Changed();
        var seen = new Node(piece.Name, limb);
        seen.Add(new MeshRenderer { Mesh = torn, Materials = Torn(piece.Materials), Overrides = piece.Overrides });
        Own(seen, torn);
    }

    /// <summary>Only the limb's triangles and their corners. At its edge nothing of the body pulls any more.</summary>
    [MethodImpl(Code.CalledOnce)]
    static Mesh Trim(Mesh mesh, Cut cut, bool[] ofBody, int root)
    {
        var place = new int[mesh.Positions.Length];
        var used = new List<int>();
        var parts = new int[cut.Lost.Length][];
        for (var part = 0; part < parts.Length; part++)
        {
            parts[part] = new int[cut.Lost[part].Length];
            for (var i = 0; i < parts[part].Length; i++)
            {
                ref var number = ref place[cut.Lost[part][i]];
                if (number == 0)
                {
                    used.Add(cut.Lost[part][i]);
                    number = used.Count;
                }
                parts[part][i] = number - 1;
            }
        }
        return new Mesh
        {
            Name = mesh.Name, Positions = Of(cut.Positions), Normals = Of(mesh.Normals), Tangents = Of(mesh.Tangents),
            Colors = Of(mesh.Colors),
            Uv = Of(mesh.Uv), Uv2 = Of(mesh.Uv2), Uv3 = Of(mesh.Uv3), Parts = parts, BindPoses = mesh.BindPoses,
            Weights = Follow(Of(mesh.Weights), ofBody, root),
        };

        [MethodImpl(Code.CalledOnce)]
        T[] Of<T>(T[] list)
        {
            if (list.Length == 0) return list;
            var kept = new T[used.Count];
            for (var i = 0; i < kept.Length; i++) kept[i] = list[used[i]];
            return kept;
        }
    }
}
