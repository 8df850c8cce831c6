/*
 * Holds the outline of the airfield's concrete as static shapes in plan coordinates and answers
 * whether a point lies on it. The taxiways are worked out once, from the two runway ends, when the
 * class is initialised. OnConcrete asks OnRunways first and then tests the apron and the pads
 * itself; levelling, planting, soot and shell damage go through it. RegisterAirfield hands these
 * shapes, and the models that HostoConcrete put up, to LXMapLayout.
 */
namespace Lorvex;

/// <summary>The airfield of Hostomel: where its concrete lies.</summary>
sealed partial class Hostomel
{
    const float RunwayHalf = 17;
    const float TaxiwayHalf = 7.5f;
    const float PadHalf = 11;

    /// <summary>
    /// Taxiways is computed from these two while static fields initialise in textual order, so they
    /// must stay declared above it.
    /// </summary>
    static readonly DetVec2 RunS = new(578.4f, -65.4f), RunN = new(1644.6f, -14.7f);

    static readonly DetVec2[] Apron =
    [
        new(759.3f, 42.6f), new(693.8f, 113.4f), new(592.2f, 217.8f), new(514.9f, 228.9f),
        new(379.5f, 119), new(413.4f, -40.2f), new(506.9f, -113.5f), new(635.1f, -87.7f),
    ];

    /// <summary>The military town.</summary>
    public static readonly DetVec2[] MilTown = [new(519.8f, 284.9f), new(444.8f, 421.7f), new(198.6f, 286.7f), new(273.6f, 149.9f)];

    internal static readonly DetVec2[] HostoPads = [new(1812, -85), new(1772, -85), new(1732, -85)];

    /// <summary>Belts of trees: half their width, and where they run.</summary>
    public static readonly (float Width, DetVec2[] Line)[] HostoBelts =
    [
        (6, [new(720, 360), new(1196, 285), new(1700, 220)]),
        (6, [new(760, 120), new(1200, 95), new(1640, 65)]),
        (5, [new(560, -150), new(1100, -130), new(1600, -110)]),
        (5, [new(1720, -150), new(1760, 160)]),
    ];

    /// <summary>One beside the runway, and three ways to it.</summary>
    static readonly Segment[] Taxiways = [.. PlanTaxiways()];

    /// <summary>
    /// The long one must be yielded first, because RaiseMasts takes Taxiways[0] for its row of
    /// masts.
    /// </summary>
    static IEnumerable<Segment> PlanTaxiways()
    {
        var d = (RunN - RunS).Normalised;
        yield return Between(120, 62, 760, 62);
        // Starts 15 m from the centre line, two inside the runway's edge at 17, and ends on the
        // middle of the long taxiway, so no gap opens at either end.
        foreach (var station in new[] { 120, 420, 760 }) yield return Between(station, 15, station, 62);

        Segment Between(float s0, float side0, float s1, float side1)
        {
            var (a, b) = (RunS + d * s0 + d.Side * side0, RunS + d * s1 + d.Side * side1);
            return new(a.X, a.Y, b.X, b.Y);
        }
    }

    /// <summary>
    /// A positive margin widens the concrete and a negative one shrinks it: at -0.6 the runway
    /// counts to 16.4 m from its middle. The apron keeps its full outline then, as InPoly gets no
    /// margin.
    /// </summary>
    public static bool OnConcrete(DetVec2 p, float margin)
    {
        if (OnRunways(p, margin)) return true;
        if (Settlement.InPoly(Apron, p) || margin > 0 && Settlement.PolyDist(Apron, p) < margin) return true;
        foreach (var pad in HostoPads)
            if (MathF.Abs(p.X - pad.X) < margin + PadHalf && MathF.Abs(p.Y - pad.Y) < margin + PadHalf)
                return true;
        return false;
    }

    /// <summary>Where planes roll from the apron into the air.</summary>
    static bool OnRunways(DetVec2 p, float margin)
    {
        if (new Segment(RunS.X, RunS.Y, RunN.X, RunN.Y).Distance(p.X, p.Y) < margin + RunwayHalf) return true;
        foreach (var taxiway in Taxiways)
            if (taxiway.Distance(p.X, p.Y) < margin + TaxiwayHalf)
                return true;
        return false;
    }

    /// <summary>For whoever changes the map by hand.</summary>
    public void RegisterAirfield()
    {
        // Finds nothing to add until HostoConcrete has made the node. The "LX " prefix is cut off
        // before the match, so "LX fuel tank" is matched as "fuel tank".
        foreach (var built in Field.root.Child(Airfield)?.Children.ToArray() ?? [])
            switch (built.Name["LX ".Length..])
            {
                case "hangar": LXMapLayout.Add(built, "HANGAR", "Antonov hangar"); break;
                case "tower": LXMapLayout.Add(built, "TOWER", "tower"); break;
                case "fuel tank": LXMapLayout.Add(built, "TANK", "fuel tank"); break;
                case var slab: LXMapLayout.AddRef(built, "CONCRETE", slab); break;
            }
        LXMapLayout.AddLine("RUNWAY", $"runway {2 * RunwayHalf} m", Field.OnLevel(RunS, RunN));
        foreach (var taxiway in Taxiways)
            LXMapLayout.AddLine("TAXIWAY", $"taxiway {2 * TaxiwayHalf} m",
                Field.OnLevel(new(taxiway.Ua, taxiway.Va), new(taxiway.Ub, taxiway.Vb)));
        LXMapLayout.AddLine("APRON", "apron (polygon)", Field.OnLevel(Apron));
        foreach (var pad in HostoPads) LXMapLayout.AddLine("HELIPAD", $"helipad {2 * PadHalf} m", Field.OnLevel(pad));
    }
}
