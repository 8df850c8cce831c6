namespace Lorvex;

/// <summary>What the trench works leave behind for everyone who asks about the ground.</summary>
sealed partial class TrenchWorks(LXField on) : FieldWork(on)
{
    /// <summary>The ground before any trench was cut.</summary>
    public float[]? kitH;

    /// <summary>Metres from each node to the nearest trench, up to 12.</summary>
    public float[]? kitDist;

    public readonly List<DetVec2[]> dugLines = [];

    /// <summary>The corners of the rectangle around each.</summary>
    readonly List<(DetVec2 Low, DetVec2 High)> dugAreas = [];

    void Dug(DetVec2[] line)
    {
        dugLines.Add(line);
        dugAreas.Add((new(line.Min(static p => p.X), line.Min(static p => p.Y)),
            new(line.Max(static p => p.X), line.Max(static p => p.Y))));
    }

    internal IReadOnlyList<DetVec2[]> DugLines => dugLines;
    internal IReadOnlyList<DetVec2> DugEnds => dugEnds;

    /// <summary>Open ends and shelters: nothing is built across them.</summary>
    readonly List<DetVec2> dugEnds = [];

    public float Gpre(DetVec2 uv) => Field.Height(kitH ?? H!.Heights, uv.X, uv.Y);

    /// <summary>Was the ground cut within so many metres along u and v?</summary>
    bool KitNear(DetVec2 uv, float r)
    {
        if (!Plan.Dug || Fine.lowered == null) return false;
        var (i0, i1) = (Math.Max(0, (int)MathF.Floor((uv.X - r - uMin) / Cell)),
            Math.Min(nu, (int)MathF.Ceiling((uv.X + r - uMin) / Cell)));
        var (j0, j1) = (Math.Max(0, (int)MathF.Floor((uv.Y - r - vMin) / Cell)),
            Math.Min(nv, (int)MathF.Ceiling((uv.Y + r - vMin) / Cell)));
        for (var i = i0; i <= i1; i++)
            for (var j = j0; j <= j1; j++)
                if (Fine.lowered[i * (nv + 1) + j])
                    return true;
        return false;
    }
}
