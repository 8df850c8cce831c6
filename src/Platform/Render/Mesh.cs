namespace Lorvex.Platform;

/// <summary>How strongly up to four bones pull a corner; the weights sum to 1.</summary>
public record struct BoneWeight(int Bone0, int Bone1, int Bone2, int Bone3, Vector4 Weights)
{
    public static BoneWeight Only(int bone) => new(bone, 0, 0, 0, Vector4.UnitX);
}

/// <summary>
/// Corners and triangles. Everything stays readable and editable: code measures, cuts and combines meshes. Lists other
/// than <see cref="Positions"/> may be empty. The front of (a, b, c) is where cross(b - a, c - a) points to.
/// After editing, call <see cref="Changed"/>.
/// </summary>
public sealed partial class Mesh : Asset
{
    public Vector3[] Positions = [];
    public Vector3[] Normals = [];

    /// <summary>W is the side of the bitangent, 1 or -1.</summary>
    public Vector4[] Tangents = [];

    /// <summary>Data, not sRGB: blend weights, dirt, tints; may exceed 1; missing = white.</summary>
    public Vector4[] Colors = [];

    public Vector2[] Uv = [];
    public Vector2[] Uv2 = [];
    public Vector2[] Uv3 = [];

    /// <summary>One list of corner numbers for each material.</summary>
    public int[][] Parts = [[]];

    /// <summary>
    /// Whoever made it can do so again: its corners are let go once the GPU has them. Fill all lists anew before the next change.
    /// </summary>
    public bool Passing;

    internal void LetGo()
    {
        (Positions, Normals, Tangents) = ([], [], []);
        (Colors, Uv, Uv2) = ([], [], []);
    }

    // ---- skin ----

    public BoneWeight[] Weights = [];

    /// <summary>From the mesh to each bone, in the pose it was modelled in.</summary>
    public Matrix4x4[] BindPoses = [];

    /// <summary>
    /// The same with fewer triangles, for when it looks small: equal parts and bones. None: this one serves for all distances.
    /// </summary>
    public Mesh? Rougher;

    public override Asset Keep()
    {
        Rougher?.Keep();
        return base.Keep();
    }

    public Bounds Bounds { get; private set; }

    /// <summary>Counts the changes: who holds a copy elsewhere compares it.</summary>
    public int Version { get; private set; }

    public void Changed()
    {
        Bounds = Bounds.Of(Positions);
        Moved = (++Version, Positions.Length, 0);
    }

    /// <summary>Only corners of this stretch were changed, and no triangle.</summary>
    public void Changed(int first, int count)
    {
        var bounds = Bounds;
        foreach (var corner in Positions.AsSpan(first, count)) bounds.Add(corner);
        Bounds = bounds;
        Version++;
        Moved = (Moved.Since, Math.Min(Moved.First, first), Math.Max(Moved.End, first + count));
    }

    /// <summary>Whoever knows the mesh as it was at that version only lacks this stretch of corners.</summary>
    internal (int Since, int First, int End) Moved;
}
