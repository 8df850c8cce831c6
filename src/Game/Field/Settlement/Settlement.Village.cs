namespace Lorvex;

/// <summary>
/// A village between the fronts: its main street leads from one side to the other, a road crosses it, and a hamlet lies on each
/// flank.
/// </summary>
sealed partial class Settlement
{
    // Half the length of the main street, and how far out the hamlets lie.
    const float MainStreet = 46;
    const float Flank = 135;

    /// <summary>Where the town of the plain map stands: 1 on the side of +v, -1 on the other, 0 nowhere.</summary>
    int townSide;

    internal void PlanVillage()
    {
        LayRoads();
        var widest = 4f;
        var edge = (Field.Plan.Walls > 0 ? Field.Plan.Walls : 190) - 4;
        for (var side = -1; side <= 1; side += 2)
        {
            var main = new Lane([new(Field.Mid - MainStreet, 0), new(Field.Mid + MainStreet, 0)], side, 0, 2 * MainStreet, houses)
            {
                Setback = 4.5f, Gap = 2.5f, GapMore = 2, First = side > 0 ? 1 : 0, Stride = 2, Most = 6,
            };
            foreach (var plot in LineStreet(main, village)) widest = MathF.Max(widest, RadiusOf(plot.House));

            foreach (var flank in new[] { -Flank, Flank })
                if (flank * townSide <= 0)
                    LineStreet(new Lane([new(Field.Mid - 30, flank), new(Field.Mid + 42, flank)], side, 0, 72, houses)
                    {
                        Setback = 4, First = (flank > 0 ? 4 : 0) + (side < 0 ? 2 : 1), Stride = 3, Most = 3,
                    }, village);

            // the crossing stays free, and so do the hamlets' streets
            foreach (var (from, to) in new[] { (-edge, -Flank - 26), (26 - Flank, -42), (42, Flank - 26), (Flank + 26, edge) })
                if (from * townSide < 98 && to > from)
                    LineStreet(new Lane([new(Field.Mid, from), new(Field.Mid, to)], side, 0, to - from, houses) { Setback = 6, Gap = 4,
                        GapMore = 6,
                        First = side > 0 ? 2 : 0, Stride = 5 }, village);
        }
        LevelPads();
        villageEdge = 2 * widest + 11;
    }

    /// <summary>Poles beside each road, and on it the cars of those who left too late.</summary>
    internal void LineRoads()
    {
        foreach (var (width, line) in Field.Plan.Roads)
        {
            PlacePoles(line, width / 2 + 1.3f);
            LeaveCars(line, 60, width + 4);
        }
    }

    /// <summary>Half the village's width across the field; 0 without a village.</summary>
    internal float villageEdge;
}
