namespace Lorvex;

/// <summary>Belts of trees between the fields of Andriivka, gardens, a rim; and what was sown there.</summary>
sealed partial class Andriivka
{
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

    public void StripTreeSpots(List<DetVec2> spots)
    {
        spots.Clear();
        foreach (var (width, line) in StripBelts) Belt(spots, width, line, width > 6 ? 1.35f : 1.7f, 12, () => width > 6 ? 3 : 2);
        foreach (var (pu, pv, radius) in Settlement.housePads)
            for (var i = 0; i < 3 && pu <= 150; i++)
            {
                var angle = 2 * MathF.PI * Draw();
                var away = radius + 4 + 7 * Draw();
                OffRoad(spots, new(pu + away * DetMath.Cos(angle), pv + away * DetMath.Sin(angle)), 1.5f);
            }
        Planting.BorderRows(spots, 2);
        for (var i = 0; i < 34; i++)
        {
            var centre = new DetVec2(145 * Draw() - 5, 135 * Draw() + 20);
            for (var count = 3 + Field.rng.Next(4); count > 0; count--)
                OffRoad(spots, centre + new DetVec2(9 * Draw() - 4.5f, 9 * Draw() - 4.5f), 1.5f);
        }
        StripLifeTrees(spots);
    }

    /// <summary>What grew later has chances of its own.</summary>
    void StripLifeTrees(List<DetVec2> spots)
    {
        var shared = Field.rng;
        var before = spots.Count;
        Field.rng = new Random(20261115);
        foreach (var (width, line) in LifeBelts) Belt(spots, width, line, 1.8f, 10, () => Draw() < 0.5f ? 3 : 2);
        for (var i = 0; i < 46; i++)
        {
            var centre = i % 2 == 1
                ? new DetVec2(630 * Draw(), Field.vMin + 22 + (-102 - Field.vMin) * Draw())
                : new DetVec2(590 * Draw(), 122 + (Field.vMax - 144) * Draw());
            for (var count = 4 + Field.rng.Next(6); count > 0; count--)
                OffRoad(spots, centre + new DetVec2(164 + 12 * Draw(), 12 * Draw() - 6), 1.5f);
        }
        for (var i = 0; i < 70; i++)
        {
            var single = new DetVec2(160 + 640 * Draw(), Field.vMin + 20 + (Field.vMax - Field.vMin - 40) * Draw());
            if (MathF.Abs(single.Y - 8) >= 26) OffRoad(spots, single, 2);
        }
        var (a, b) = (Field.uMin + 24.5f, Field.uMax - 24.5f);
        var c = Field.vMin + 24.5f;
        var e = Field.vMax - 24.5f;
        for (var u = a + 1.5f; u <= b; u += 5.5f * (0.8f + 0.4f * Draw()))
            spots.AddRange([new(u, c + 2 * (Draw() - 0.5f)), new(u, e + 2 * (Draw() - 0.5f))]);
        for (var v = c + 1.5f; v <= e; v += 5.5f * (0.8f + 0.4f * Draw()))
            spots.AddRange([new(a + 2 * (Draw() - 0.5f), v), new(b + 2 * (Draw() - 0.5f), v)]);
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
                OffRoad(spots, place + LXField.North(dir) * (taper * width * (2 * Draw() - 1)) + dir * (1.6f * (Draw() - 0.5f)),
                    1.5f);
        }
    }

    void OffRoad(List<DetVec2> spots, DetVec2 spot, float margin)
    {
        if (!Settlement.OnRoad(spot.X, spot.Y, margin)) spots.Add(spot);
    }

    public static LandCover AndriivkaField(LXField field, float u, float v)
    {
        // no border between two fields is straight
        var uu = u + 9 * (Perlin.Noise(0.031f * v + 3.3f, 1.7f) - 0.5f);
        var vv = v + 7 * (Perlin.Noise(0.027f * u + 8.1f, 4.2f) - 0.5f);
        var d = Perlin.Noise(0.06f * u + 11.3f, 0.06f * v + 5.9f);
        LandCover cover;
        if (vv > 21)
            cover = uu < 150 ? new(0.55f + 0.3f * d)
                : vv > 110 ? new(0.75f, 0.35f + 0.35f * d)
                : uu < 330 ? new(0.08f * d, 0, 0.85f, Planting.Rows(u, 3.2f))
                : uu < 546 ? new(0.3f, 0.85f, 0, Planting.Rows(u, 3.2f))
                : new(0.85f, 0.2f * d);
        else if (vv >= -22) cover = new(0.1f + 0.35f * d, 0.25f);
        else
            cover = uu < 250 ? new(0.7f, 0.45f * d)
                : vv < -68 ? new(0.25f, 0.8f, 0, Planting.Rows(v, 3.2f))
                : uu < 650 ? new(0.12f, 0.2f, 0.5f, Planting.Rows(v, 2.4f))
                : new(0.06f, 0, 0.85f, Planting.Rows(v, 3.2f));

        var road = MathF.Abs(v - 8);
        if (road < 30) cover = cover with { Grass = cover.Grass * (0.45f + 0.55f * road / 30) };
        var burnt = 0f;
        foreach (var wreck in field.Settlement.stripWrecks)
            if (wreck.Burnt)
                burnt = MathF.Max(burnt, 1 - DetVec2.Distance(new(u, v), wreck.At) / 8);
        return burnt <= 0 ? cover : cover with { Grass = cover.Grass * (1 - burnt), Straw = cover.Straw * (1 - burnt), Scorch = burnt };
    }
}
