namespace Lorvex;

/// <summary>
/// Where trees may stand: belts before and behind the trenches, rows along fields, clusters, whole woods. Every chance is
/// drawn in the order written here, also for spots that are turned down later.
/// </summary>
sealed partial class Planting
{
    List<DetVec2> TreeSpots()
    {
        var spots = new List<DetVec2>();
        // drawn on every map, so that the chances after them are the same
        FrontSpots(spots);
        Field.Plan.Forest?.Invoke(Field, spots);
        return spots;
    }

    // ---- a front: belts along its lines, clusters behind and between them ----

    void FrontSpots(List<DetVec2> spots)
    {
        foreach (var (F, S, way) in ((float, float, int)[])[(Field.F0, Field.S0, 1), (Field.F1, Field.S1, -1)])
        {
            Row(F - 5.2f * way, 190, 4.2f, 0.9f);
            Row(F - 8.5f * way, 190, 6.5f, 1.2f);
            Row(F + 5.5f * way, 190, 9, 1);
            Row(S - 4.8f * way, 182, 4.8f, 0.9f);
            Row(S + 4.8f * way, 182, 8, 1);
        }
        if (Settlement.villageEdge > 0)
            for (var side = -1; side <= 1; side += 2)
                for (var u = Field.Mid - 52; u <= Field.Mid + 52; u += 4 * (0.75f + 0.5f * Draw()))
                {
                    spots.Add(new(u, side * (Settlement.villageEdge + 3.6f) + 1.5f * (Draw() - 0.5f)));
                    if (Draw() < 0.6f) spots.Add(new(u + 1.5f,
                        side * (Settlement.villageEdge - 3.4f) + 1.5f * (Draw() - 0.5f)));
                }

        for (var i = 0; i < 52; i++)
        {
            RearCluster(Field.S0, Field.F0);
            RearCluster(Field.F1, Field.S1);
        }
        for (var i = 0; i < 110; i++)
        {
            var cu = Field.F0 + 12 + (Field.F1 - Field.F0 - 24) * Draw();
            var cv = 376 * Draw() - 188;
            Cluster(spots, new(cu, cv), 3 + Field.rng.Next(4), 5);
        }

        // two ragged lines along the middle, and single trees beside it
        for (var v = -182f; v <= 182; v += 5 * (0.7f + 0.6f * Draw()))
            for (var side = -1; side <= 1; side += 2)
                spots.Add(new(Field.Mid + side * (24 + 8 * Draw()), v));
        for (var v = -191; v <= 169; v += 9)
            if (Draw() < 0.5f)
                spots.Add(new(Draw() < 0.5f ? Field.Mid - 5.2f : Field.Mid + 5.2f, v + 9 + 4 * Draw()));

        void Row(float u, float reach, float step, float jitter)
        {
            for (var v = -reach; v <= reach; v += (0.75f + 0.5f * Draw()) * step) spots.Add(new(u + (2 * Draw() - 1) * jitter,
                v));
        }

        void RearCluster(float from, float to)
        {
            var cu = from + 6 + (to - from - 12) * Draw();
            var cv = 370 * Draw() - 185;
            for (var k = 0; k < 3 + Field.rng.Next(3); k++) spots.Add(new(cu + 8 * Draw() - 4, cv + 8 * Draw() - 4));
        }
    }

    public void Cluster(List<DetVec2> spots, DetVec2 centre, int count, float spread)
    {
        for (; count > 0; count--) spots.Add(new(centre.X + spread * (2 * Draw() - 1), centre.Y + spread * (2 * Draw() - 1)));
    }

    /// <summary>Rows just inside the field's edges.</summary>
    public void BorderRows(List<DetVec2> spots, int rows)
    {
        for (var i = 0; i < rows; i++)
        {
            var inset = 15.5f + 4.5f * i;
            for (var u = Field.uMin + inset + 3 * i; u <= Field.uMax - inset; u += 6.5f * (0.8f + 0.4f * Draw()))
                spots.AddRange([new(u, Field.vMin + inset + 1.5f * (Draw() - 0.5f)),
                    new(u, Field.vMax - inset + 1.5f * (Draw() - 0.5f))]);
            for (var v = Field.vMin + inset + 3 * i; v <= Field.vMax - inset; v += 6.5f * (0.8f + 0.4f * Draw()))
                spots.AddRange([new(Field.uMin + inset + 1.5f * (Draw() - 0.5f), v),
                    new(Field.uMax - inset + 1.5f * (Draw() - 0.5f), v)]);
        }
    }
}
