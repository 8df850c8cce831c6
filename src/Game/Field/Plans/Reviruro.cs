namespace Lorvex;

/// <summary>Reviruro: two webs of trenches on open steppe, and a village between them.</summary>
sealed class Reviruro(LXField on) : FieldWork(on)
{
    /// <summary>Metres from the field's middle to where each side's half begins.</summary>
    public const float Half = 115;

    /// <summary>Across the field, and the main street between the two front lines.</summary>
    public static readonly (float Width, DetVec2[] Line)[] VillageRoads =
        [(4.5f, [new(Half, -158), new(Half, 158)]), (4, [new(74, 0), new(156, 0)])];

    static readonly TrenchWorks.Net net = new(TrenchWorks.Steps(-128, 128, 16), TrenchWorks.Steps(-126, 126, 42), [-104, -40, 24, 88],
        [-72, 72]) { SupportForward = true, Seed = 9400 };

    public void MarniTrenches() => Trenches.ZigNet(net, "Reviruro");

    /// <summary>The men who hold a village have a short trench on each of its flanks, on both sides of the road that crosses it.</summary>
    public void VillageTrenches()
    {
        const float reach = 30;
        const float besideRoad = 4.5f;
        const float stub = 9;
        for (var side = -1; side <= 1; side += 2)
        {
            var edge = Settlement.villageEdge * side;
            var pieces = new List<Segment>();
            var shelters = new List<DetVec2>();
            foreach (var (from, to, shelter) in new[] { (-reach, -besideRoad, -19f), (besideRoad, reach, 17f) })
            {
                var line = new Segment(Field.Mid + from, edge, Field.Mid + to, edge);
                var away = new Segment(Field.Mid + shelter, edge, Field.Mid + shelter, edge + stub * side);
                if (!Unbuilt(line)) continue;
                pieces.Add(line);
                if (!Unbuilt(away)) continue;
                pieces.Add(away);
                shelters.Add(new(away.Ub, away.Vb));
            }
            if (pieces.Count > 0) Trenches.DigNetwork(pieces, shelters, 9500 + side, "village");
        }

        bool Unbuilt(Segment line)
        {
            for (var part = 0f; part <= 1; part += 0.05f)
            {
                var (u, v) = (line.Ua + part * (line.Ub - line.Ua), line.Va + part * (line.Vb - line.Va));
                if (Settlement.OnRoad(u, v, 1.8f) || Settlement.NearHouse(u, v, 2.4f) || Trenches.NearDug(new(u, v), 4)
                    || Field.NearProps(u, v, 1)) return false;
            }
            return true;
        }
    }

    /// <summary>Behind every house of a village, as seen from its street, as far as there is room.</summary>
    public void VillageCellars()
    {
        var cellars = 0;
        foreach (var (house, at, _) in Settlement.village.FindAll(plot => !Settlement.AtBase(plot)))
        {
            var radius = Settlement.RadiusOf(house);
            var away = MathF.Abs(at.X - Field.Mid) < radius + 9 && MathF.Abs(at.Y) > 40
                ? new DetVec2(at.X >= Field.Mid ? 1 : -1, 0) : new DetVec2(0, at.Y >= 0 ? 1 : -1);
            foreach (var aside in (float[])[0, 3, -3])
                if (Trenches.KitDugoutAt(at + away * (radius + 3.4f) + away.Side * aside, away, first: true))
                {
                    cellars++;
                    break;
                }
        }
        Log.Info($"[LX] Reviruro : {cellars} caves derrière les maisons");
    }

    public void MarniForest(List<DetVec2> spots)
    {
        var before = spots.Count;
        for (var i = 0; i < 70; i++)
        {
            var rear = Draw() < 0.75f;
            var side = Draw();
            var u = !rear ? Field.F0 + 14 + (Field.F1 - Field.F0 - 28) * side
                : side < 0.5f ? Field.S0 - 20 + (Field.F0 - Field.S0 + 24) * Draw()
                : Field.F1 - 4 + (Field.S1 - Field.F1 + 24) * Draw();
            var v = 300 * Draw() - 150;
            if (rear) Planting.Cluster(spots, new(u, v), 4 + Field.rng.Next(5), 9);
            else if (MathF.Abs(u - Field.Mid) >= 30) Planting.Cluster(spots, new(u, v), 2 + Field.rng.Next(3), 6);
        }
        Log.Info($"[LX] Reviruro : bois morts : {spots.Count - before} arbres de plus (avant tri)");
    }

    public static LandCover MarniField(LXField field, float u, float v)
    {
        var p1 = Perlin.Noise(0.05f * u + 2.1f, 0.05f * v + 7.7f);
        var p2 = Perlin.Noise(0.017f * u + 5.3f, 0.017f * v + 1.9f);
        var middle = Clamp01(1 - MathF.Abs(u - field.Mid) / (0.2f * field.D));
        var trodden = MathF.Abs(u - field.Mid) < 4;
        return new((0.6f + 0.32f * p1) * (1 - 0.4f * middle) * (trodden ? 0.35f : 1),
            0.6f * Clamp01(1.8f * (p2 - 0.5f)) * (trodden ? 0.5f : 1));
    }
}
