namespace Lorvex.Platform;

/// <summary>Who walks on the mesh, and how finely the world is looked at for him. Metres and degrees.</summary>
public sealed record Walker(float Radius = 0.36f, float Height = 1.8f, float Step = 0.2f, float Slope = 34, float Cell = 0.16f)
{
    /// <summary>Floors of fewer square metres that lead nowhere are left out, but for the largest one.</summary>
    public float SmallestIsland = 1;

    /// <summary>A bit for each area of which even small floors stay.</summary>
    public int Places = ~1;
}

public enum PathKind
{
    None,

    /// <summary>Leads as near to the goal as can be walked.</summary>
    Partial,

    Complete,
}

/// <summary>
/// Ways on foot. One mesh at a time, made from what stands in a box; it goes with its scene. Without one every question
/// is answered "none". Asking is for the main thread and leaves no garbage.
/// </summary>
public static class Nav
{
    public const int AllAreas = -1;

    static readonly float[] costs = [.. Enumerable.Repeat(1f, 32)];

    /// <summary>A worker may be replacing it: whoever asks reads it once.</summary>
    static volatile NavMesh? mesh;

    static NavMesh? Mesh => mesh is { Dead: false } ready ? ready : null;

    /// <summary>
    /// Replaces the whole mesh. Works on many cores; may itself be called from a worker, once the main thread gathered the colliders.
    /// </summary>
    /// <param name="solids">What is walked on and what is in the way; <see cref="Physics.FindStanding"/> finds them.</param>
    /// <param name="areas">A later box covers an earlier one; outside of all boxes lies area 0.</param>
    /// <returns>False when nobody can stand anywhere.</returns>
    public static bool Build(in Bounds box, Walker walker, IReadOnlyList<Collider> solids, IReadOnlyList<NavBox>? areas = null)
    {
        Physics.Synchronise();
        var made = new NavMesh(box, walker, solids, areas ?? [], costs);
        Clear();
        mesh = made;
        if (made.Bounds.Empty) Clear();
        return mesh != null;
    }

    static void Clear()
    {
        mesh?.Destroy();
        mesh = null;
    }

    /// <summary>Around everything that can be walked on; empty without a mesh.</summary>
    public static Bounds Bounds => Mesh?.Bounds ?? Bounds.None;

    /// <summary>What a metre in one of the areas 0..31 costs, more than 0; 1 until it is set.</summary>
    public static void SetCost(int area, float cost)
    {
        if (costs[area] == cost) return;
        costs[area] = cost;
        Mesh?.PricesChanged();
    }

    /// <summary>The nearest point where one can stand.</summary>
    /// <param name="areas">A bit for each area that counts.</param>
    public static bool Nearest(Vector3 point, float within, out Vector3 found, int areas = AllAreas)
    {
        found = point;
        return Mesh?.Find(point, within, new Wanted(areas), out found) != null;
    }

    /// <summary>
    /// The cheapest way between two points on the mesh or beside it: its corners, start and end included, as many as there
    /// is room for.
    /// </summary>
    public static PathKind Path(Vector3 from, Vector3 to, Span<Vector3> corners, out int count, int areas = AllAreas)
    {
        count = 0;
        return Mesh?.Path(from, to, areas, corners, out count) ?? PathKind.None;
    }

    /// <summary>
    /// How much work all paths so far were, in pieces of floor that were looked at: a thousand take about a fifth of a millisecond.
    /// </summary>
    public static long Effort => Mesh?.Effort ?? 0;

    /// <summary>The mesh as triangles that face up, a little above the floor: to look at it.</summary>
    public static void AddTriangles(int area, List<Vector3> into) => Mesh?.AddTriangles(area, into);

    // ---- what stands in the way for a while ----

    internal static readonly List<NavBlock> Blocks = [];

    internal static void Add(NavBlock block)
    {
        Blocks.Add(block);
        Mesh?.Changed(block.Box);
    }

    internal static void Remove(NavBlock block)
    {
        Blocks.Remove(block);
        Mesh?.Changed(block.Box);
    }
}
