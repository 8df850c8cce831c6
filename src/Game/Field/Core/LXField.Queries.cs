namespace Lorvex;

/// <summary>What lies at a place of the field: a trench, a road, a house, a base. Lists are short, so they are walked through.</summary>
public sealed partial class LXField
{
    /// <summary>A straight piece of a trench or a road, from (Ua, Va) to (Ub, Vb).</summary>
    internal readonly record struct Segment(float Ua, float Va, float Ub, float Vb)
    {
        /// <summary>How far a place is from it. A piece without length is a point.</summary>
        public float Distance(float u, float v)
        {
            var (du, dv) = (Ub - Ua, Vb - Va);
            var t = Clamp01(((u - Ua) * du + (v - Va) * dv) / MathF.Max(du * du + dv * dv, 0.0001f));
            return new DetVec2(u - Ua - du * t, v - Va - dv * t).Length;
        }
    }

    /// <summary>Where the map's own trenches were cut.</summary>
    readonly List<Segment> trenchSegs = [];

    readonly List<Segment> roads = [];

    /// <summary>The full width of each road.</summary>
    readonly List<float> roadW = [];

    readonly List<(float U, float V, float Radius)> housePads = [];

    /// <summary>The two main bases, on maps whose plan knows them.</summary>
    DetVec2 baseUV0, baseUV1;

    /// <summary>
    /// Within the playable rectangle, 12 m inside the ground's edges; more of it with a margin, less with a negative one.
    /// </summary>
    public bool Inside(Vector3 w, float margin)
    {
        ToUV(w, out var u, out var v);
        return u > uMin + 12 - margin && u < uMax - 12 + margin && v > vMin + 12 - margin && v < vMax - 12 + margin;
    }

    /// <summary>Is a place, or anything within r metres, below the open ground?</summary>
    public bool InTrench(Vector3 w, float r)
    {
        if (H == null) return false;
        var at = UV(w);
        ReadOnlySpan<DetVec2> around = [at, new(at.X + r, at.Y), new(at.X - r, at.Y), new(at.X, at.Y + r), new(at.X, at.Y - r)];
        foreach (var place in around)
            if (HeightAt(place.X, place.Y) < y0 - 0.25f)
                return true;
        if (dugLines.Count == 0 || kitH == null) return false;
        foreach (var place in around)
            if (HeightAt(place.X, place.Y) < Gpre(place) - 0.6f)
                return true;
        return false;
    }

    public bool OnRoad(float u, float v, float margin)
    {
        for (var i = 0; i < roads.Count; i++)
            if (roads[i].Distance(u, v) < roadW[i] * 0.5f + margin)
                return true;
        return false;
    }

    public bool NearHouse(float u, float v, float margin)
    {
        foreach (var (pu, pv, radius) in housePads)
            if ((u - pu) * (u - pu) + (v - pv) * (v - pv) < (radius + margin) * (radius + margin))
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
            var (from, way) = (line[i - 1], line[i] - line[i - 1]);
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
}
