namespace Lorvex;

/// <summary>What was dug into a field or shot into it, and what men have put into their trenches.</summary>
sealed partial class TrenchWorks(LXField on) : FieldWork(on)
{
    /// <summary>Where the map's own trenches were cut.</summary>
    public readonly List<Segment> trenchSegs = [];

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

    /// <summary>Open ends and shelters: nothing is built across them.</summary>
    public readonly List<DetVec2> dugEnds = [];

    /// <summary>Is one of them so close? And a fire step?</summary>
    public bool NearEnd(DetVec2 at, float reach) => dugEnds.Exists(end => DetVec2.Distance(end, at) < reach);

    public bool NearStep(DetVec2 at, float reach) => plannedSteps.Exists(step => DetVec2.Distance(step.At, at) < reach);

    public float Gpre(DetVec2 uv) => Field.Height(kitH ?? Field.H!.Heights, uv.X, uv.Y);

    /// <summary>Does a covered room, or a trench of ready-made pieces, lie within so many metres?</summary>
    bool KitNear(DetVec2 uv, float r) => Ready ? CutNear(uv, r)
        : dugShelters.Exists(shelter => new Segment(shelter.At.X, shelter.At.Y, shelter.At.X + shelter.Out.X * LobbyLong,
            shelter.At.Y + shelter.Out.Y * LobbyLong).Distance(uv.X, uv.Y) < r + RoomHalf);

    /// <summary>Was the ground cut within so many metres along u and v?</summary>
    bool CutNear(DetVec2 uv, float r)
    {
        if (!Field.Plan.Dug || Field.Fine.lowered == null) return false;
        var i0 = Math.Max(0, (int)MathF.Floor((uv.X - r - Field.uMin) / Field.Cell));
        var i1 = Math.Min(Field.nu, (int)MathF.Ceiling((uv.X + r - Field.uMin) / Field.Cell));
        var j0 = Math.Max(0, (int)MathF.Floor((uv.Y - r - Field.vMin) / Field.Cell));
        var j1 = Math.Min(Field.nv, (int)MathF.Ceiling((uv.Y + r - Field.vMin) / Field.Cell));
        for (var i = i0; i <= i1; i++)
            for (var j = j0; j <= j1; j++)
                if (Field.Fine.lowered[i * (Field.nv + 1) + j])
                    return true;
        return false;
    }
}
