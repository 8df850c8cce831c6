namespace Lorvex.Platform;

/// <summary>
/// A move, as local poses of named bones at even steps in time. Sampled at any time; mixing is the game's business.
/// <see cref="Rig"/> lays it onto nodes.
/// </summary>
public sealed class Clip : Asset
{
    public float Length;
    public float FrameRate = 30;
    public bool Loops = true;

    public Track[] Tracks = [];

    /// <summary>One key for each frame; positions may be missing (only the hips and loose pieces move), and so may rotations.</summary>
    public sealed record Track(string Bone, Quaternion[] Rotations, Vector3[] Positions)
    {
        public Quaternion Rotation(in Moment at) =>
            Rotations.Length == 0 ? Quaternion.Identity : Quaternion.Lerp(Rotations[Math.Min(at.Key, Rotations.Length - 1)],
                Rotations[Math.Min(at.Next, Rotations.Length - 1)], at.Between);

        public Vector3 Position(in Moment at) =>
            Positions.Length == 0 ? default : Vector3.Lerp(Positions[Math.Min(at.Key, Positions.Length - 1)],
                Positions[Math.Min(at.Next, Positions.Length - 1)], at.Between);
    }

    /// <summary>A time in the clip: the keys on both sides of it, and how far it lies between them.</summary>
    public readonly record struct Moment(int Key, int Next, float Between);

    /// <summary>Any time: a clip that loops begins again, also backwards; another one stays at its ends.</summary>
    public Moment At(double time)
    {
        var last = Math.Max(0, Tracks.Length == 0 ? 0 : Math.Max(Tracks[0].Rotations.Length, Tracks[0].Positions.Length) - 1);
        if (Length <= 0 || last == 0) return default;
        time = Loops ? time - Math.Floor(time / Length) * Length : Math.Clamp(time, 0, Length);
        var frame = time * FrameRate;
        var key = Math.Min((int)frame, last);
        if (key < last) return new Moment(key, key + 1, (float)(frame - key));
        // behind the last key a loop runs back to its first
        var left = Length * FrameRate - last;
        return Loops && left > 1e-3 ? new Moment(last, 0, (float)((frame - last) / left)) : new Moment(last, last, 0);
    }

    public Track? Find(string bone)
    {
        foreach (var track in Tracks)
            if (track.Bone == bone)
                return track;
        return null;
    }
}
