namespace Lorvex;

/// <summary>
/// One built battlefield: its ground, and what stands, grows and was dug there. A rectangle between the two sides, the same on every
/// machine, with coordinates of its own in metres: u from the Ukrainian side toward the Russian one, v across. Heights are the world's.
/// Each battle gets a new one; the others ask through <see cref="LXTrenchField"/>.
/// </summary>
public sealed partial class LXField
{
    internal readonly MapPlan Plan;

    /// <summary>What others remember of it.</summary>
    internal readonly Belongings Belongings = new();

    // ---- who shapes it; what they made is theirs ----

    internal readonly TrenchWorks Trenches;
    internal readonly FineGround Fine;
    internal readonly Settlement Settlement;
    internal readonly Planting Planting;
    internal readonly CoverPlaces Covers;

    internal LXField(MapPlan plan)
    {
        Plan = plan;
        Trenches = new(this);
        Fine = new(this);
        Settlement = new(this);
        Planting = new(this);
        Covers = new(this);
    }

    // ---- the frame ----

    /// <summary>Where u and v are 0: the Ukrainian side's field point.</summary>
    Vector3 origin;

    /// <summary>Level directions toward the Russian side, and across.</summary>
    internal Vector3 U = Vector3.UnitZ, V = Vector3.UnitX;

    /// <summary>Metres between the two field points.</summary>
    internal float D;

    /// <summary>The field's level, around which its ground rises and falls.</summary>
    internal float y0;

    internal float uMin, uMax, vMin, vMax;

    /// <summary>Metres between two nodes of the ground.</summary>
    internal float Cell => Plan.Cell;

    /// <summary>Cells of the ground along u and v; there is one node more.</summary>
    internal int nu, nv;

    /// <summary>The ground. What is drawn, walked on and dug is this one grid.</summary>
    internal HeightGrid? H;

    /// <summary>The build is done: nobody looks at a field that still grows.</summary>
    bool ready;

    public bool Active => ready && H != null && Scenes.Current.Name == Plan.Scene;

    public float Mid => D / 2;

    /// <summary>The field within so many metres of its edges.</summary>
    internal Bounds Area(float inset) => Bounds.Of(
    [
        World(uMin + inset, vMin + inset, y0), World(uMax - inset, vMax - inset, y0), World(uMin + inset, vMax - inset, y0),
        World(uMax - inset, vMin + inset, y0),
    ]);

    // ---- between the world and the field ----

    public void ToUV(Vector3 w, out float u, out float v)
    {
        var (x, z) = (w.X - origin.X, w.Z - origin.Z);
        u = x * U.X + z * U.Z;
        v = x * V.X + z * V.Z;
    }

    public DetVec2 UV(Vector3 w)
    {
        ToUV(w, out var u, out var v);
        return new(u, v);
    }

    /// <summary>At a height of the world, not of the field.</summary>
    public Vector3 World(float u, float v, float y) => new(origin.X + U.X * u + V.X * v, y, origin.Z + U.Z * u + V.Z * v);

    /// <summary>On the ground.</summary>
    public Vector3 OnGround(float u, float v) => World(u, v, HeightAt(u, v));

    // ---- the ground ----

    /// <summary>
    /// The ground below or above a place; beyond the field that of its nearest edge. Without a field: the place's own height.
    /// </summary>
    public float HeightAt(Vector3 w)
    {
        if (H == null) return w.Y;
        ToUV(w, out var u, out var v);
        return HeightAt(u, v);
    }

    internal float HeightAt(float u, float v)
    {
        if (H == null) return y0;
        var ground = Fine.FineAt(u, v) ?? Height(H.Heights, u, v);
        return ground == belowSlabs ? onSlabs : ground;
    }

    /// <summary>Where concrete lies the ground is exactly so high, and one stands on the other height. NaN: there is none.</summary>
    internal float belowSlabs = float.NaN, onSlabs;

    /// <summary>Of what is walked on: between its nodes the ground has triangles.</summary>
    internal float SurfaceAt(Vector3 w)
    {
        ToUV(w, out var u, out var v);
        return Fine.FineAt(u, v) ?? H!.HeightAt(w);
    }

    /// <summary>Between the four nodes around a place, on any grid of the field's size.</summary>
    internal float Height(float[] heights, float u, float v)
    {
        var fu = (u - uMin) / Cell;
        var fv = (v - vMin) / Cell;
        var i = Math.Clamp((int)MathF.Floor(fu), 0, nu - 1);
        var j = Math.Clamp((int)MathF.Floor(fv), 0, nv - 1);
        var tu = Math.Clamp(fu - i, 0, 1);
        var tv = Math.Clamp(fv - j, 0, 1);
        var at = i * (nv + 1) + j;
        var a = heights[at] + tu * (heights[at + nv + 1] - heights[at]);
        var b = heights[at + 1] + tu * (heights[at + nv + 2] - heights[at + 1]);
        return a + tv * (b - a);
    }

    internal DetVec2 NodePlace(int node) => new(uMin + Cell * (node / (nv + 1)), vMin + Cell * (node % (nv + 1)));

    /// <summary>The node nearest to a place.</summary>
    internal int NodeAt(float u, float v)
    {
        var i = Math.Clamp((int)MathF.Round((u - uMin) / Cell), 0, nu);
        var j = Math.Clamp((int)MathF.Round((v - vMin) / Cell), 0, nv);
        return i * (nv + 1) + j;
    }

    internal static float Clamp01(float t) => Math.Clamp(t, 0, 1);

    /// <summary>No screen: only what is solid or steers somebody is made.</summary>
    internal static bool Headless => Engine.Headless && !LXOverrides.Now.SeenField;

    internal delegate void Shaping(int node, ref float height, float away);

    internal void EachNode(DetVec2 p, float reach, Shaping shape)
    {
        var ground = H!;
        var i0 = Math.Max(0, (int)MathF.Floor((p.X - reach - uMin) / Cell));
        var i1 = Math.Min(nu, (int)MathF.Ceiling((p.X + reach - uMin) / Cell));
        var j0 = Math.Max(0, (int)MathF.Floor((p.Y - reach - vMin) / Cell));
        var j1 = Math.Min(nv, (int)MathF.Ceiling((p.Y + reach - vMin) / Cell));
        for (var i = i0; i <= i1; i++)
            for (var j = j0; j <= j1; j++)
                shape(ground.Index(i, j), ref ground[i, j], new DetVec2(uMin + Cell * i - p.X, vMin + Cell * j - p.Y).Length);
    }

    internal Vector3 Toward(DetVec2 way) => U * way.X + V * way.Y;
}
