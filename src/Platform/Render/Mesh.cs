namespace Lorvex.Platform;

/// <summary>How strongly up to four bones pull a corner; the weights sum to 1.</summary>
public record struct BoneWeight(int Bone0, int Bone1, int Bone2, int Bone3, Vector4 Weights)
{
    public static BoneWeight Only(int bone) => new(bone, 0, 0, 0, Vector4.UnitX);
}

/// <summary>What a mesh knows of each of its corners, and how they are joined. All lists but the places may be empty.</summary>
public sealed partial class Corners
{
    public Vector3[] Positions = [], Normals = [];
    public Vector4[] Tangents = [], Colors = [];
    public Vector2[] Uv = [], Uv2 = [], Uv3 = [];
    public int[][] Parts = [[]];

    /// <summary>How much of the lists counts, if they were lent: see <see cref="Lists.Used"/>.</summary>
    public (int Corners, int[] Numbers)? Used { private get; init; }

    public int Count => Used?.Corners ?? Positions.Length;

    /// <summary>Of all parts.</summary>
    public int Numbers => Used?.Numbers.Sum() ?? Parts.Sum(static part => part.Length);

    public ReadOnlySpan<int> Part(int part) => Parts[part].AsSpan(0, Used?.Numbers[part] ?? Parts[part].Length);
}

/// <summary>
/// Corners and triangles. Everything stays readable and editable: code measures, cuts and combines meshes. Lists other
/// than <see cref="Positions"/> may be empty. The front of (a, b, c) is where cross(b - a, c - a) points to.
/// After editing, call <see cref="Changed()"/>.
/// </summary>
public sealed partial class Mesh : Asset
{
    public Vector3[] Positions { get => Corners.Positions; set => Corners.Positions = value; }
    public Vector3[] Normals { get => Corners.Normals; set => Corners.Normals = value; }

    /// <summary>W is the side of the bitangent, 1 or -1.</summary>
    public Vector4[] Tangents { get => Corners.Tangents; set => Corners.Tangents = value; }

    /// <summary>Data, not sRGB: blend weights, dirt, tints; may exceed 1; missing = white.</summary>
    public Vector4[] Colors { get => Corners.Colors; set => Corners.Colors = value; }

    public Vector2[] Uv { get => Corners.Uv; set => Corners.Uv = value; }
    public Vector2[] Uv2 { get => Corners.Uv2; set => Corners.Uv2 = value; }
    public Vector2[] Uv3 { get => Corners.Uv3; set => Corners.Uv3 = value; }

    /// <summary>One list of corner numbers for each material.</summary>
    public int[][] Parts
    {
        get => Corners.Parts;
        set
        {
            PartCount = value.Length;
            Corners.Parts = value;
        }
    }

    // ---- corners that somebody else keeps ----

    Corners? corners = new();

    /// <summary>
    /// Makes the corners, the same each time, on any thread. Nobody keeps them then: they are there while somebody works with them, and
    /// go once the GPU has them. Set it last.
    /// </summary>
    public Func<Lists, Corners>? Source { private get; set; }

    internal Corners Corners { private get => corners ?? Fetch(); init
    {
        corners = value;
        PartCount = value.Parts.Length;
    } }

    Corners Fetch()
    {
        using var piece = Delays.Of("corners");
        lock (cooking) return corners ??= Source!(Lists.Own);
    }

    /// <summary>For whoever only looks at them as long as he has the lists.</summary>
    internal Corners Show(Lent lists)
    {
        using var piece = Delays.Of("corners");
        Func<Lists, Corners>? source;
        lock (cooking)
        {
            if (corners != null) return corners;
            source = Source;
        }
        return source!(lists);
    }

    /// <summary>Who only looked at its corners needs them no longer: they can be made again.</summary>
    public void LetGo()
    {
        if (Source != null) corners = null;
    }

    /// <summary>The rougher ones as well.</summary>
    internal void LetAllGo()
    {
        for (var mesh = this; mesh != null; mesh = mesh.Rougher) mesh.LetGo();
    }

    /// <summary>How many there are, without making them.</summary>
    public int CornerCount { get; private set; }

    /// <summary>The same of the <see cref="Parts"/>.</summary>
    public int PartCount { get; private set; } = 1;

    /// <summary>The <see cref="Source"/> makes others now.</summary>
    /// <param name="first">From there on so many are different, and no triangle.</param>
    public void Changed(in Bounds bounds, int first, int count)
    {
        corners = null;
        Bounds = bounds;
        Note(first, count);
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
        KeepOwn();
        Bounds = Bounds.Of(Positions);
        CornerCount = Positions.Length;
        Moved = (++Version, CornerCount, 0);
    }

    /// <summary>What was edited is nowhere else.</summary>
    void KeepOwn()
    {
        lock (cooking)
        {
            corners = Corners;
            Source = null;
        }
    }

    void Note(int first, int count)
    {
        Version++;
        CornerCount = Math.Max(CornerCount, first + count);
        Moved = (Moved.Since, Math.Min(Moved.First, first), Math.Max(Moved.End, first + count));
    }

    /// <summary>Whoever knows the mesh as it was at that version only lacks this stretch of corners.</summary>
    internal (int Since, int First, int End) Moved;
}
