namespace Lorvex;

/// <summary>Where soldiers may walk, and how they are built for it. A battle scene has one; the field fits it to its size.</summary>
public sealed class LXNavArea : Component
{
    public float AgentRadius = 0.36f;
    public float StepHeight = 0.2f;
    public float MaxSlope = 34;
    public Vector3 Size = new(300, 20, 300);

    public Walker Settings() => new(AgentRadius, Step: StepHeight, Slope: MaxSlope);
}

public static partial class LXTrenchField
{
    /// <summary>Where bots like to walk: a metre costs them a quarter of one in the open.</summary>
    public const int TrenchArea = 3;

    /// <summary>Makes the ways on foot for the whole field, once everything solid stands.</summary>
    static void RebuildNav()
    {
        const int SoldierLayer = 8;
        var area = Platform.World.First<LXNavArea>();
        var walker = area?.Settings() ?? new Walker();
        area?.Enabled = false;
        walker = walker with { Cell = city ? 0.22f : hosto ? 0.24f : 0.16f };
        // the kit's trenches are narrow
        if (kitSegs.Count > 0) walker = walker with { Radius = MathF.Min(walker.Radius, 0.3f) };

        var extent = Bounds.Of([World(uMin, vMin, 0), World(uMax, vMin, 0), World(uMin, vMax, 0), World(uMax, vMax, 0)]).Size;
        var middle = World((uMin + uMax) / 2, (vMin + vMax) / 2, y0);
        if (area)
        {
            area.Node.Position = middle with { Y = y0 - 8 };
            area.Size = extent with { Y = 20 };
        }

        // soldiers and what can be pushed leave no holes
        var box = Bounds.Around(middle, extent with { Y = 24 });
        var solids = new List<Collider>();
        Physics.FindStanding(box, solids, ~(1u << SoldierLayer));
        solids.RemoveAll(static solid => solid.Node.GetAbove<LXBone>());

        var trenches = new List<NavBox>();
        foreach (var segment in kitSegs) Add(segment, new Vector3(3.6f, 4, 0.6f));
        foreach (var segment in trenchSegs)
            if (!kitSegs.Contains(segment))
                Add(segment, new Vector3(2.3f, 3.4f, 1.2f));
        Nav.SetCost(0, 4);
        Nav.SetCost(TrenchArea, 1);
        if (!Nav.Build(box, walker, solids, trenches)) Log.Warn("[LX] champ de tranchées : navigation non construite");

        void Add(Segment segment, Vector3 around)
        {
            var (a, b) = (World(segment.Ua, segment.Va, y0 - 1), World(segment.Ub, segment.Vb, y0 - 1));
            var length = (b - a).Flat.Length();
            if (length >= 0.2f) trenches.Add(new NavBox((a + b) / 2, Rotations.Look((b - a).Flat), around + new Vector3(0, 0, length), TrenchArea));
        }
    }
}
