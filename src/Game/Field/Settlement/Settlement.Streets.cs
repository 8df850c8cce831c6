namespace Lorvex;

/// <summary>How houses come to stand along streets: one beside the other, their doors toward it, where nothing else is.</summary>
sealed partial class Settlement
{
    /// <summary>One side of a street.</summary>
    /// <param name="Side">1: the side that <see cref="LXField.North"/> tells.</param>
    /// <param name="From">Metres along it where the first house may begin, and where the last one ends.</param>
    public sealed record Lane(DetVec2[] Street, float Side, float From, float To, List<Model> Kinds)
    {
        /// <summary>Metres from the middle of the street to the front of a house, and how much they differ.</summary>
        public float Setback = 5, Ragged = 1.5f;

        /// <summary>Metres between two houses, and how much they differ.</summary>
        public float Gap = 3, GapMore = 4;

        /// <summary>Which kind comes first, and how many are passed over for the next.</summary>
        public int First, Stride = 1;

        public int Most = 60;

        /// <summary>The outline of what isn't theirs.</summary>
        public DetVec2[]? Except;
    }

    const int TriesOnALane = 90;

    // Metres that stay free between a wall and a road, and before a trench.
    const float ClearOfRoad = 0.6f;
    const float ClearOfTrench = 1.8f;

    /// <summary>Adds the houses of a lane to a plan, and tells which.</summary>
    public List<Plot> LineStreet(Lane lane, List<Plot> plan)
    {
        var placed = new List<Plot>();
        var s = lane.From + lane.GapMore * Draw();
        var kind = lane.First;
        for (var tries = TriesOnALane; tries > 0 && s < lane.To && placed.Count < lane.Most; tries--)
        {
            var house = lane.Kinds[kind % lane.Kinds.Count];
            var half = HalfOf(house);
            kind += lane.Stride;
            if (s + 2 * half.X > lane.To)
            {
                // a smaller one may fit
                s += 1;
                continue;
            }
            var at = LXField.Along(lane.Street, s + half.X, out var along);
            var back = LXField.North(along) * lane.Side;
            // no two of a kind side by side
            if (plan.Exists(other => other.House == house && DetVec2.Distance(other.At, at) < 4 * RadiusOf(house))) continue;
            var plot = new Plot(house, at + back * (lane.Setback + half.Y + lane.Ragged * Draw()), -back);
            if (!MayBuild(plot) || lane.Except != null && InPoly(lane.Except, plot.At))
            {
                s += 4;
                continue;
            }
            Build(plot, plan);
            placed.Add(plot);
            s += 2 * half.X + lane.Gap + lane.GapMore * Draw();
        }
        return placed;
    }

    /// <param name="free">Metres that stay free around it.</param>
    public void Build(Plot plot, List<Plot> plan, float free = 0)
    {
        plan.Add(plot);
        housePads.Add((plot.At.X, plot.At.Y, RadiusOf(plot.House) + free));
    }

    /// <summary>Of the circle around a model's plan.</summary>
    public static float RadiusOf(Model house) => house.Numbers.GetValueOrDefault("Radius", 5);

    /// <summary>Half of what it takes along the street, and away from it.</summary>
    public static DetVec2 HalfOf(Model house) =>
        house.Numbers.ContainsKey("SizeX") ? new(Planting.SizeOf(house).X / 2, Planting.SizeOf(house).Z / 2)
            : new(RadiusOf(house), RadiusOf(house));

    /// <summary>Nothing stands on a road, a trench, a point, on concrete or on another house, nor in the way of those who arrive.</summary>
    public bool MayBuild(Plot plot)
    {
        var half = HalfOf(plot.House);
        var radius = RadiusOf(plot.House);
        if (Field.NearBase(plot.At, radius + 20) || !InsideField(plot.At, radius + 6)) return false;
        foreach (var (_, spot) in Field.Plan.Points(Field))
        {
            var away = spot - plot.At;
            var front = MathF.Abs(DetVec2.Dot(away, plot.Front));
            var side = MathF.Abs(DetVec2.Dot(away, plot.Front.Side));
            if (MathF.Max(front - half.Y, side - half.X) < Field.Plan.ClearOfPoints) return false;
        }
        // pads are circles around rectangles: two may touch
        foreach (var (u, v, other) in housePads)
            if (DetVec2.Distance(new(u, v), plot.At) < 0.8f * other + 0.8f * radius + 1)
                return false;
        var across = (int)MathF.Ceiling(half.X / 2);
        var deep = (int)MathF.Ceiling(half.Y / 2);
        for (var i = -across; i <= across; i++)
            for (var j = -deep; j <= deep; j++)
            {
                var p = plot.At + plot.Front.Side * (half.X * i / across) + plot.Front * (half.Y * j / deep);
                if (OnRoad(p.X, p.Y, ClearOfRoad) || Trenches.NearDug(p, ClearOfTrench)
                    || Field.Plan.Bare?.Invoke(p, 2) == true) return false;
            }
        return true;
    }

    /// <summary>Within the walls of the map, and so far from them.</summary>
    bool InsideField(DetVec2 p, float margin) =>
        p.X > Field.uMin + LXField.Edge + margin && p.X < Field.uMax - LXField.Edge - margin && p.Y > Field.WallFrom + margin
            && p.Y < Field.WallTo - margin;
}
