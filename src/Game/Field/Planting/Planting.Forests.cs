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
        if (Field.Settlement.villageEdge > 0)
            for (var side = -1; side <= 1; side += 2)
                for (var u = Field.Mid - 52; u <= Field.Mid + 52; u += 4 * (0.75f + 0.5f * Field.Draw()))
                {
                    spots.Add(new(u, side * (Field.Settlement.villageEdge + 3.6f) + 1.5f * (Field.Draw() - 0.5f)));
                    if (Field.Draw() < 0.6f) spots.Add(new(u + 1.5f,
                        side * (Field.Settlement.villageEdge - 3.4f) + 1.5f * (Field.Draw() - 0.5f)));
                }

        for (var i = 0; i < 52; i++)
        {
            RearCluster(Field.S0, Field.F0);
            RearCluster(Field.F1, Field.S1);
        }
        for (var i = 0; i < 110; i++)
        {
            var cu = Field.F0 + 12 + (Field.F1 - Field.F0 - 24) * Field.Draw();
            var cv = 376 * Field.Draw() - 188;
            Cluster(spots, new(cu, cv), 3 + Field.rng.Next(4), 5);
        }

        // two ragged lines along the middle, and single trees beside it
        for (var v = -182f; v <= 182; v += 5 * (0.7f + 0.6f * Field.Draw()))
            for (var side = -1; side <= 1; side += 2)
                spots.Add(new(Field.Mid + side * (24 + 8 * Field.Draw()), v));
        for (var v = -191; v <= 169; v += 9)
            if (Field.Draw() < 0.5f)
                spots.Add(new(Field.Draw() < 0.5f ? Field.Mid - 5.2f : Field.Mid + 5.2f, v + 9 + 4 * Field.Draw()));

        void Row(float u, float reach, float step, float jitter)
        {
            for (var v = -reach; v <= reach; v += (0.75f + 0.5f * Field.Draw()) * step) spots.Add(new(u + (2 * Field.Draw() - 1) * jitter,
                v));
        }

        void RearCluster(float from, float to)
        {
            var cu = from + 6 + (to - from - 12) * Field.Draw();
            var cv = 370 * Field.Draw() - 185;
            for (var k = 0; k < 3 + Field.rng.Next(3); k++) spots.Add(new(cu + 8 * Field.Draw() - 4, cv + 8 * Field.Draw() - 4));
        }
    }

    void Cluster(List<DetVec2> spots, DetVec2 centre, int count, float spread)
    {
        for (; count > 0; count--) spots.Add(new(centre.X + spread * (2 * Field.Draw() - 1), centre.Y + spread * (2 * Field.Draw() - 1)));
    }

    // ---- Reviruro: dead wood ----

    internal void MarniForest(List<DetVec2> spots)
    {
        var before = spots.Count;
        for (var i = 0; i < 70; i++)
        {
            var rear = Field.Draw() < 0.75f;
            var side = Field.Draw();
            var u = !rear ? Field.F0 + 14 + (Field.F1 - Field.F0 - 28) * side
                : side < 0.5f ? Field.S0 - 20 + (Field.F0 - Field.S0 + 24) * Field.Draw()
                : Field.F1 - 4 + (Field.S1 - Field.F1 + 24) * Field.Draw();
            var v = 300 * Field.Draw() - 150;
            if (rear) Cluster(spots, new(u, v), 4 + Field.rng.Next(5), 9);
            else if (MathF.Abs(u - Field.Mid) >= 30) Cluster(spots, new(u, v), 2 + Field.rng.Next(3), 6);
        }
        Log.Info($"[LX] Reviruro : bois morts : {spots.Count - before} arbres de plus (avant tri)");
    }

    // ---- Serebryanka: a wood, thin where the sides face each other ----

    internal void SerebForest(List<DetVec2> spots)
    {
        spots.Clear();
        for (var u = Field.uMin + 14; u <= Field.uMax - 14; u += 6)
            for (var v = -191f; v < 192; v += 6)
            {
                var open = u > Field.F0 + 8 && u < Field.F1 - 8;
                if (Field.Draw() < (open ? 0.45f : 0.07f)) continue;
                spots.Add(new(u + 5 * (Field.Draw() - 0.5f), v + 5 * (Field.Draw() - 0.5f)));
            }
        for (var i = 0; i < 125; i++)
        {
            var near = Field.Draw() < 0.5f;
            var along = Field.Draw();
            var centre = new DetVec2(near ? Field.S0 - 10 + (Field.F0 - Field.S0 + 13) * along
                : Field.F1 - 3 + (Field.S1 - Field.F1 + 13) * along, 370 * Field.Draw() - 185);
            Cluster(spots, centre, 3 + Field.rng.Next(4), 6);
        }
        Log.Info($"[LX] Serebryanka : forêt : {spots.Count} emplacements d'arbres (avant tri)");
    }

    // ---- Andriivka: belts between the fields, gardens, a rim ----

    internal void StripTreeSpots(List<DetVec2> spots)
    {
        spots.Clear();
        foreach (var (width, line) in StripBelts) Belt(spots, width, line, width > 6 ? 1.35f : 1.7f, 12, () => width > 6 ? 3 : 2);
        foreach (var (pu, pv, radius) in Field.Settlement.housePads)
            for (var i = 0; i < 3 && pu <= 150; i++)
            {
                var angle = 2 * MathF.PI * Field.Draw();
                var away = radius + 4 + 7 * Field.Draw();
                OffRoad(spots, new(pu + away * DetMath.Cos(angle), pv + away * DetMath.Sin(angle)), 1.5f);
            }
        BorderRows(spots, 2);
        for (var i = 0; i < 34; i++)
        {
            var centre = new DetVec2(145 * Field.Draw() - 5, 135 * Field.Draw() + 20);
            for (var count = 3 + Field.rng.Next(4); count > 0; count--)
                OffRoad(spots, centre + new DetVec2(9 * Field.Draw() - 4.5f, 9 * Field.Draw() - 4.5f), 1.5f);
        }
        StripLifeTrees(spots);
    }

    /// <summary>What grew later has chances of its own.</summary>
    void StripLifeTrees(List<DetVec2> spots)
    {
        var shared = Field.rng;
        var before = spots.Count;
        Field.rng = new Random(20261115);
        foreach (var (width, line) in LifeBelts) Belt(spots, width, line, 1.8f, 10, () => Field.Draw() < 0.5f ? 3 : 2);
        for (var i = 0; i < 46; i++)
        {
            var centre = i % 2 == 1
                ? new DetVec2(630 * Field.Draw(), Field.vMin + 22 + (-102 - Field.vMin) * Field.Draw())
                : new DetVec2(590 * Field.Draw(), 122 + (Field.vMax - 144) * Field.Draw());
            for (var count = 4 + Field.rng.Next(6); count > 0; count--)
                OffRoad(spots, centre + new DetVec2(164 + 12 * Field.Draw(), 12 * Field.Draw() - 6), 1.5f);
        }
        for (var i = 0; i < 70; i++)
        {
            var single = new DetVec2(160 + 640 * Field.Draw(), Field.vMin + 20 + (Field.vMax - Field.vMin - 40) * Field.Draw());
            if (MathF.Abs(single.Y - 8) >= 26) OffRoad(spots, single, 2);
        }
        var (a, b) = (Field.uMin + 24.5f, Field.uMax - 24.5f);
        var c = Field.vMin + 24.5f;
        var e = Field.vMax - 24.5f;
        for (var u = a + 1.5f; u <= b; u += 5.5f * (0.8f + 0.4f * Field.Draw()))
            spots.AddRange([new(u, c + 2 * (Field.Draw() - 0.5f)), new(u, e + 2 * (Field.Draw() - 0.5f))]);
        for (var v = c + 1.5f; v <= e; v += 5.5f * (0.8f + 0.4f * Field.Draw()))
            spots.AddRange([new(a + 2 * (Field.Draw() - 0.5f), v), new(b + 2 * (Field.Draw() - 0.5f), v)]);
        Field.rng = shared;
        Log.Info($"[LX] Andriïvka vivante : {spots.Count - before} emplacements d'arbres en plus");
    }

    /// <summary>Trees on both sides of a line, closer to it toward its ends.</summary>
    void Belt(List<DetVec2> spots, float width, DetVec2[] line, float step, float taperOver, Func<int> treesHere)
    {
        var length = LXField.LengthOf(line);
        for (var s = 0f; s <= length; s += step)
        {
            var place = LXField.Along(line, s, out var dir);
            var taper = 0.4f + 0.6f * Clamp01(MathF.Min(s, length - s) / taperOver);
            for (var count = treesHere(); count > 0; count--)
                OffRoad(spots, place + LXField.North(dir) * (taper * width * (2 * Field.Draw() - 1)) + dir * (1.6f * (Field.Draw() - 0.5f)),
                    1.5f);
        }
    }

    void OffRoad(List<DetVec2> spots, DetVec2 spot, float margin)
    {
        if (!Field.Settlement.OnRoad(spot.X, spot.Y, margin)) spots.Add(spot);
    }

    /// <summary>Rows just inside the field's edges.</summary>
    void BorderRows(List<DetVec2> spots, int rows)
    {
        for (var i = 0; i < rows; i++)
        {
            var inset = 15.5f + 4.5f * i;
            for (var u = Field.uMin + inset + 3 * i; u <= Field.uMax - inset; u += 6.5f * (0.8f + 0.4f * Field.Draw()))
                spots.AddRange([new(u, Field.vMin + inset + 1.5f * (Field.Draw() - 0.5f)),
                    new(u, Field.vMax - inset + 1.5f * (Field.Draw() - 0.5f))]);
            for (var v = Field.vMin + inset + 3 * i; v <= Field.vMax - inset; v += 6.5f * (0.8f + 0.4f * Field.Draw()))
                spots.AddRange([new(Field.uMin + inset + 1.5f * (Field.Draw() - 0.5f), v),
                    new(Field.uMax - inset + 1.5f * (Field.Draw() - 0.5f), v)]);
        }
    }

    public static readonly (float Width, DetVec2[] Line)[] StripBelts =
    [
        (7.5f, [new(807, -0.6f), new(684, 3), new(513, 6.6f)]),
        (7.5f, [new(496.8f, 7.8f), new(324, 14.4f), new(147, 20.4f)]),
        (4.5f, [new(805.2f, 129.6f), new(799.2f, 78), new(792, 28.8f)]),
        (3.8f, [new(847.2f, -20.4f), new(843.6f, -54), new(840, -82.8f)]),
        (5, [new(43.2f, -79.2f), new(12, -42), new(-16.8f, -10.8f)]),
    ];

    public static readonly (float Width, DetVec2[] Line)[] LifeBelts =
    [
        (5, [new(640, 104), new(520, 106), new(405, 108)]),
        (5, [new(385, 108), new(270, 110), new(165, 112)]),
        (5, [new(800, -70), new(640, -69), new(470, -67)]),
        (5, [new(445, -67), new(300, -68), new(160, -70)]),
        (3.8f, [new(332, 30), new(330, 66), new(328, 100)]),
        (3.8f, [new(548, 26), new(546, 62), new(544, 98)]),
        (3.8f, [new(252, -30), new(250, -64), new(248, -96)]),
        (3.8f, [new(648, -32), new(650, -64), new(652, -96)]),
    ];
}
