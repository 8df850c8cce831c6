namespace Lorvex;

/// <summary>What lies at a place of the field: a trench, a road, a house, a base. Lists are short, so they are walked through.</summary>
public sealed partial class LXField
{
    /// <summary>The two main bases, on maps whose plan knows them.</summary>
    internal DetVec2 baseUV0, baseUV1;

    /// <summary>
    /// Within the playable rectangle, 12 m inside the ground's edges; more of it with a margin, less with a negative one.
    /// </summary>
    public bool Inside(Vector3 w, float margin)
    {
        ToUV(w, out var u, out var v);
        return u > uMin + 12 - margin && u < uMax - 12 + margin && v > vMin + 12 - margin && v < vMax - 12 + margin;
    }

    /// <summary>Metres from a place outside to the field's edge; 0 within it.</summary>
    internal float Beyond(Vector3 w)
    {
        var at = UV(w);
        return DetVec2.Distance(at, new(Math.Clamp(at.X, uMin, uMax), Math.Clamp(at.Y, vMin, vMax)));
    }

    /// <summary>Land that one sees beyond the map's edge, where nothing is solid.</summary>
    internal bool OnlySeen(Vector3 w) => Active && Beyond(w) > 0;

    /// <summary>Is a place, or anything within r metres, below the open ground?</summary>
    public bool InTrench(Vector3 w, float r)
    {
        if (H == null) return false;
        var at = UV(w);
        ReadOnlySpan<DetVec2> around = [at, new(at.X + r, at.Y), new(at.X - r, at.Y), new(at.X, at.Y + r), new(at.X, at.Y - r)];
        foreach (var place in around)
            if (HeightAt(place.X, place.Y) < y0 - 0.25f)
                return true;
        if (Trenches.dugLines.Count == 0 || Trenches.kitH == null) return false;
        foreach (var place in around)
            if (HeightAt(place.X, place.Y) < Trenches.Gpre(place) - 0.6f)
                return true;
        return false;
    }

    public bool NearBase(DetVec2 p, float r) => DetVec2.Distance(p, baseUV0) < r || DetVec2.Distance(p, baseUV1) < r;

    /// <summary>Where the four distant corners of the battle are heard from; none without a field.</summary>
    public Vector3[]? Corners()
    {
        var y = origin.Y + 25;
        return H == null ? null : [World(uMin, vMin, y), World(uMin, vMax, y), World(uMax, vMin, y), World(uMax, vMax, y)];
    }

    // ---- lines of field points: roads, belts of trees, trenches ----

    internal static float LengthOf(DetVec2[] line)
    {
        var length = 0f;
        for (var i = 1; i < line.Length; i++) length += DetVec2.Distance(line[i - 1], line[i]);
        return length;
    }

    /// <summary>The point so many metres along a line, and where the line leads there. Beyond the end it stays at the end.</summary>
    internal static DetVec2 Along(DetVec2[] line, float s, out DetVec2 dir)
    {
        dir = new(1, 0);
        for (var i = 1; i < line.Length; i++)
        {
            var from = line[i - 1];
            var way = line[i] - line[i - 1];
            var length = way.Length;
            if (length < 0.01f) continue;
            dir = way / length;
            if (s <= length) return from + dir * s;
            s -= length;
        }
        return line[^1];
    }

    /// <summary>The side of a line that looks toward +v, whichever way the line runs.</summary>
    internal static DetVec2 North(DetVec2 dir) => dir.X < 0 || dir.Y > 0 && MathF.Abs(dir.X) < 0.01f ? -dir.Side : dir.Side;

    /// <summary>The lowest and highest ground at a place and on a circle about it.</summary>
    internal (float Low, float High) Around(float u, float v, float radius)
    {
        var (low, high) = (HeightAt(u, v), HeightAt(u, v));
        for (var k = 0; k < 8; k++)
        {
            var angle = k * MathF.PI / 4;
            var h = HeightAt(u + radius * DetMath.Cos(angle), v + radius * DetMath.Sin(angle));
            (low, high) = (MathF.Min(low, h), MathF.Max(high, h));
        }
        return (low, high);
    }

    internal const float PropCell = 2;

    internal readonly HashSet<long> propCells = [];

    internal static long CellKey(int a, int b) => (long)a << 32 | (uint)b;

    internal static long CellAt(float u, float v, float size) => CellKey((int)MathF.Floor(u / size), (int)MathF.Floor(v / size));

    internal void Occupy(Vector3 w)
    {
        ToUV(w, out var u, out var v);
        propCells.Add(CellAt(u, v, PropCell));
    }

    /// <summary>Does anything stand in the square around a place?</summary>
    internal bool NearProps(float u, float v, float r) => NearProps(propCells, u, v, r);

    internal static bool NearProps(HashSet<long> taken, float u, float v, float r)
    {
        for (var i = (int)MathF.Floor((u - r) / PropCell); i <= (int)MathF.Floor((u + r) / PropCell); i++)
            for (var j = (int)MathF.Floor((v - r) / PropCell); j <= (int)MathF.Floor((v + r) / PropCell); j++)
                if (taken.Contains(CellKey(i, j)))
                    return true;
        return false;
    }

    /// <summary>On the floor, which in trenches and yards may be planks.</summary>
    internal Vector3 FloorAt(float u, float v)
    {
        var ground = OnGround(u, v);
        return Physics.Ray(ground + Vector3.UnitY * 1.2f, -Vector3.UnitY, 1.4f, out var hit, LXLayers.Ground) ? hit.Point : ground;
    }
}
