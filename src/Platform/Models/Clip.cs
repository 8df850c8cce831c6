namespace Lorvex.Platform;

/// <summary>
/// A move, as local poses of named bones at even steps in time. Sampled at any time; mixing is the game's business.
/// </summary>
public sealed partial class Clip : Asset
{
    public float Length;
    public float FrameRate = 30;
    public bool Loops = true;

    public Track[] Tracks = [];

    /// <summary>One key for each frame; positions may be missing (only the hips and loose pieces move), and so may rotations.</summary>
    public sealed record Track(string Bone, Quaternion[] Rotations, Vector3[] Positions);
}
