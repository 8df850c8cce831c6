namespace Lorvex.Platform;

/// <summary>
/// The nodes of one figure by name, so that clips and other figures can pose them: a soldier's bones, but as well the arms,
/// weapon, magazine and camera of a first-person view. Of equal names the first one counts. Makes no garbage.
/// </summary>
public sealed class Rig
{
    readonly Dictionary<string, int> places = [];
    readonly Dictionary<Clip, int[]> tracksOf = [];

    /// <summary>The root itself is not one of the bones.</summary>
    public Rig(Node root)
    {
        var bones = new List<Node>();
        Gather(root);
        Bones = [.. bones];
        Rest = [.. bones.Select(bone => (bone.LocalPosition, bone.LocalRotation))];

        void Gather(Node node)
        {
            foreach (var child in node.Children)
            {
                if (places.TryAdd(child.Name, bones.Count)) bones.Add(child);
                Gather(child);
            }
        }
    }

    public Node[] Bones { get; }

    /// <summary>The local poses that the bones had when the rig was made.</summary>
    public (Vector3 Position, Quaternion Rotation)[] Rest { get; }

    public Node? this[string name] => places.TryGetValue(name, out var place) ? Bones[place] : null;

    /// <summary>
    /// Lays the clip onto the bones that it moves, or only onto some of them; a weight below 1 mixes it into the pose that
    /// they have.
    /// </summary>
    public void Pose(Clip clip, double time, float weight = 1, IReadOnlySet<string>? only = null)
    {
        if (!tracksOf.TryGetValue(clip, out var bones))
            tracksOf[clip] = bones = [.. clip.Tracks.Select(track => places.GetValueOrDefault(track.Bone, -1))];
        var at = clip.At(time);
        for (var i = 0; i < bones.Length; i++)
        {
            var track = clip.Tracks[i];
            if (bones[i] < 0 || (only != null && !only.Contains(track.Bone))) continue;
            var bone = Bones[bones[i]];
            var (position, rotation) = (bone.LocalPosition, bone.LocalRotation);
            if (track.Positions.Length > 0) position = Vector3.Lerp(position, track.Position(at), weight);
            if (track.Rotations.Length > 0) rotation = weight >= 1 ? track.Rotation(at)
                : Quaternion.Lerp(rotation, track.Rotation(at), weight);
            bone.SetLocalPose(position, rotation);
        }
    }

    /// <summary>Takes over how another figure holds its bones: local rotations, of all equal names or only of some.</summary>
    public void CopyFrom(Rig other, float weight = 1, IReadOnlySet<string>? only = null)
    {
        foreach (var bone in Bones)
        {
            if (other[bone.Name] is not { } twin || only?.Contains(bone.Name) == false) continue;
            bone.LocalRotation = weight >= 1 ? twin.LocalRotation : Quaternion.Lerp(bone.LocalRotation, twin.LocalRotation, weight);
        }
    }

    /// <summary>Back to the pose that it was made with.</summary>
    public void Relax()
    {
        for (var i = 0; i < Bones.Length; i++) Bones[i].SetLocalPose(Rest[i].Position, Rest[i].Rotation);
    }
}
