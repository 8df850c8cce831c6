namespace Lorvex;

/// <summary>
/// The battlefield of the current map: a rectangle of generated ground between the two sides, the same on every machine.
/// It has coordinates of its own, in metres: u from the Ukrainian side toward the Russian one, v across. Heights are the
/// world's. Rebuilt for each battle (Build.cs); asked by everyone, and without a field every question still
/// has an answer.
/// </summary>
public static partial class LXTrenchField
{
    // ---- which map it is ----

    /// <summary>The city has a scene of its own; <see cref="urban"/> is its quarter in the ordinary battle scene.</summary>
    static bool city, urban;

    static bool hosto, sereb;

    /// <summary>The long maps: Andriivka and Hostomel.</summary>
    static bool strip;

    /// <summary>The maps with a trench front: Reviruro and Serebryanka.</summary>
    static bool marni;

    /// <summary>There is green countryside.</summary>
    static bool green => strip || marni;

    // ---- the frame ----

    /// <summary>Where u and v are 0: the Ukrainian side's field point.</summary>
    static Vector3 origin;

    /// <summary>Level directions toward the Russian side, and across.</summary>
    static Vector3 U = Vector3.UnitZ, V = Vector3.UnitX;

    /// <summary>Metres between the two field points.</summary>
    internal static float D;

    /// <summary>The field's level, around which its ground rises and falls.</summary>
    internal static float y0;

    internal static float uMin, uMax, vMin, vMax;

    /// <summary>Metres between two nodes of the ground.</summary>
    static float Cell = 0.7f;

    /// <summary>Cells of the ground along u and v; there is one node more.</summary>
    static int nu, nv;

    /// <summary>The ground. What is drawn, walked on and dug is this one grid.</summary>
    internal static HeightGrid? H;

    /// <summary>The build is done: nobody looks at a field that still grows.</summary>
    static bool ready;

    public static bool Active => ready && H != null && Scenes.Current.Name == (city ? LXScenes.EasternScene : LXScenes.BattleScene);
    public static bool CityActive => city && Active;
    public static bool StripActive => strip && Active;

    public static float Mid => D / 2;

    /// <summary>What the tablet shows of the city.</summary>
    public static Bounds CityArea => Bounds.Of([World(uMin + 20, vMin + 20, y0), World(uMax - 20, vMax - 20, y0), World(uMin + 20, vMax - 20, y0), World(uMax - 20, vMin + 20, y0)]);

    // ---- between the world and the field ----

    public static void ToUV(Vector3 w, out float u, out float v)
    {
        var (x, z) = (w.X - origin.X, w.Z - origin.Z);
        u = x * U.X + z * U.Z;
        v = x * V.X + z * V.Z;
    }

    public static DetVec2 UV(Vector3 w)
    {
        ToUV(w, out var u, out var v);
        return new(u, v);
    }

    /// <summary>At a height of the world, not of the field.</summary>
    public static Vector3 World(float u, float v, float y) => new(origin.X + U.X * u + V.X * v, y, origin.Z + U.Z * u + V.Z * v);

    /// <summary>On the ground.</summary>
    public static Vector3 OnGround(float u, float v) => World(u, v, HeightAt(u, v));

    // ---- the ground ----

    /// <summary>The ground below or above a place; beyond the field that of its nearest edge. Without a field: the place's own height.</summary>
    public static float HeightAt(Vector3 w)
    {
        if (H == null) return w.Y;
        ToUV(w, out var u, out var v);
        return HeightAt(u, v);
    }

    internal static float HeightAt(float u, float v) => H == null ? y0 : Height(H.Heights, u, v);

    /// <summary>Between the four nodes around a place, on any grid of the field's size.</summary>
    static float Height(float[] heights, float u, float v)
    {
        var (fu, fv) = ((u - uMin) / Cell, (v - vMin) / Cell);
        var i = Math.Clamp((int)MathF.Floor(fu), 0, nu - 1);
        var j = Math.Clamp((int)MathF.Floor(fv), 0, nv - 1);
        var (tu, tv) = (Math.Clamp(fu - i, 0, 1), Math.Clamp(fv - j, 0, 1));
        var at = i * (nv + 1) + j;
        var a = heights[at] + tu * (heights[at + nv + 1] - heights[at]);
        var b = heights[at + 1] + tu * (heights[at + nv + 2] - heights[at + 1]);
        return a + tv * (b - a);
    }

    /// <summary>The node nearest to a place.</summary>
    static int NodeAt(float u, float v)
    {
        var i = Math.Clamp((int)MathF.Round((u - uMin) / Cell), 0, nu);
        var j = Math.Clamp((int)MathF.Round((v - vMin) / Cell), 0, nv);
        return i * (nv + 1) + j;
    }

    static float Clamp01(float t) => Math.Clamp(t, 0, 1);
}
