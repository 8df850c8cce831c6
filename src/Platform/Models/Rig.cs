namespace Lorvex.Platform;

/// <summary>
/// The nodes of one figure by name, so that clips can pose them: a soldier's bones, but as well the arms,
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
}
