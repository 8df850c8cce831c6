namespace Lorvex;

/// <summary>The ways on foot, for bots.</summary>
public sealed partial class LXField
{
    /// <summary>Where bots like to walk: a metre costs them a quarter of one in the open.</summary>
    public const int TrenchArea = 3;

    readonly List<Collider> solids = [];

    /// <summary>Around everything that can be walked on.</summary>
    Bounds walkable;

    /// <summary>As large as the field, and made for who walks on it.</summary>
    void FitWalkArea()
    {
        var extent = Bounds.Of([World(uMin, vMin, 0), World(uMax, vMin, 0), World(uMin, vMax, 0), World(uMax, vMax, 0)]).Size;
        var middle = World((uMin + uMax) / 2, (vMin + vMax) / 2, y0);
        walkable = Bounds.Around(middle, extent with { Y = 24 });
        if (Platform.World.First<LXNavArea>() is not { } area) return;
        walker = area.Settings();
        area.Enabled = false;
        area.Node.Position = middle with { Y = y0 - 8 };
        area.Size = extent with { Y = 20 };
    }

    /// <summary>What feet meet: all but soldiers and what can be pushed, which would leave holes.</summary>
    void FindSolids()
    {
        using var then = settled!.Ask();
        Physics.FindStanding(walkable, solids, ~(1u << LXLayers.Soldiers));
        solids.RemoveAll(static solid => solid.Body && solid.Node.GetAbove<LXBone>());
    }

    Walker walker = new();

    /// <summary>Metres: trenches are narrow, and whoever walks through them keeps no closer to their walls than he must.</summary>
    const float InTrenches = 0.3f;

    /// <summary>Makes the ways on foot for the whole field.</summary>
    void RebuildNav()
    {
        walker = walker with { Cell = Plan.WaysCell };
        if (Trenches.kitInst.Count > 0) walker = walker with { Radius = MathF.Min(walker.Radius, InTrenches) };
        // no floor in shell holes, on roofs and in rooms without a door: who gets there climbs straight out, instead of waiting where
        // his way ends; a trench is climbed out of anyway
        walker.SmallestIsland = float.MaxValue;
        walker.Places = 1 << TrenchArea;

        var areas = new List<NavBox>();
        foreach (var segment in Trenches.trenchSegs) Add(segment, new Vector3(2.3f, 3.4f, 1.2f));
        foreach (var step in Trenches.fireSteps)
        {
            var (a, b) = (step.At - step.Ahead.Side * TrenchWorks.StepHalf, step.At + step.Ahead.Side * TrenchWorks.StepHalf);
            Add(new(a.X, a.Y, b.X, b.Y), new Vector3(2 * TrenchWorks.StepHalf, 3.4f, TrenchWorks.StepHalf));
        }
        Nav.SetCost(0, 4);
        Nav.SetCost(TrenchArea, 1);
        if (!Nav.Build(walkable, walker, solids, areas)) Log.Warn("[LX] champ de tranchées : navigation non construite");
        solids.Clear();

        void Add(Segment segment, Vector3 around)
        {
            var (a, b) = (World(segment.Ua, segment.Va, y0 - 1), World(segment.Ub, segment.Vb, y0 - 1));
            var length = (b - a).Flat.Length();
            if (length >= 0.2f)
                areas.Add(new NavBox((a + b) / 2, Rotations.Look((b - a).Flat), around + new Vector3(0, 0, length), TrenchArea));
        }
    }
}
