namespace Lorvex;

/// <summary>People build on level ground. Trenches that were there before stay open.</summary>
sealed partial class Settlement
{
    /// <summary>Metres beside a trench that nobody fills.</summary>
    const float TrenchRim = 1.4f;

    /// <summary>Metres over which levelled ground finds back to its own height.</summary>
    const float Bank = 2.5f;

    /// <summary>Below and around everything that stands on a pad.</summary>
    public void LevelPads()
    {
        foreach (var (u, v, radius) in housePads) LevelCircle(new(u, v), radius + 1.2f);
    }

    void LevelCircle(DetVec2 at, float radius) => Level([at], p => DetVec2.Distance(at, p), radius, Bank, straight: true);

    /// <summary>Levels a band along a line of points, so wide to both sides of it.</summary>
    public void Level(DetVec2[] line, float half, float bank) => Level(line, p => DistanceTo(line, p), half, bank);

    public void LevelArea(DetVec2[] corners, float bank) => Level(corners, p => InPoly(corners, p) ? 0 : PolyDist(corners, p), 0, bank);

    /// <param name="straight">The bank is as steep everywhere; else it begins gently.</param>
    void Level(DetVec2[] around, Func<DetVec2, float> distance, float half, float bank, bool straight = false)
    {
        var (from, to) = (around[0], around[0]);
        foreach (var point in around)
        {
            from = new(MathF.Min(from.X, point.X), MathF.Min(from.Y, point.Y));
            to = new(MathF.Max(to.X, point.X), MathF.Max(to.Y, point.Y));
        }
        var reach = half + bank;
        var trenches = Trenches.dugLines.Exists(line => Array.Exists(line, p => p.X > from.X - reach - 5 && p.X < to.X + reach + 5
            && p.Y > from.Y - reach - 5 && p.Y < to.Y + reach + 5));
        var ground = Field.H!;
        Parallel.For(Math.Max(0, (int)MathF.Floor((from.X - reach - Field.uMin) / Field.Cell)),
            Math.Min(Field.nu, (int)MathF.Ceiling((to.X + reach - Field.uMin) / Field.Cell)) + 1, i =>
        {
            var last = Math.Min(Field.nv, (int)MathF.Ceiling((to.Y + reach - Field.vMin) / Field.Cell));
            for (var j = Math.Max(0, (int)MathF.Floor((from.Y - reach - Field.vMin) / Field.Cell)); j <= last; j++)
            {
                var p = new DetVec2(Field.uMin + Field.Cell * i, Field.vMin + Field.Cell * j);
                var left = (distance(p) - half) / bank;
                if (left >= 1) continue;
                left = left <= 0 ? 0 : straight ? left : left * left;
                var node = ground.Index(i, j);
                // the edge of a trench is measured from the land it was cut into
                if (Trenches.kitH != null) Flatten(ref Trenches.kitH[node], left);
                if (Field.Fine.lowered?[node] == true) Flatten(ref Field.Fine.undug[node], left);
                if (!trenches || !Trenches.NearDug(p, TrenchRim + Trenches.Coarse)) Flatten(ref ground[i, j], left);
            }
        });

        void Flatten(ref float height, float left) => height = Field.y0 + left * (height - Field.y0);
    }

    static float DistanceTo(DetVec2[] line, DetVec2 p)
    {
        if (line.Length == 1) return DetVec2.Distance(line[0], p);
        var nearest = float.MaxValue;
        for (var i = 1; i < line.Length; i++)
            nearest = MathF.Min(nearest, new Segment(line[i - 1].X, line[i - 1].Y, line[i].X, line[i].Y).Distance(p.X, p.Y));
        return nearest;
    }

    public static bool InPoly(DetVec2[] poly, DetVec2 p)
    {
        var inside = false;
        for (var (i, j) = (0, poly.Length - 1); i < poly.Length; j = i++)
        {
            var (a, b) = (poly[i], poly[j]);
            if (p.Y < b.Y != p.Y < a.Y && p.X < a.X + (p.Y - a.Y) * (b.X - a.X) / (b.Y - a.Y)) inside = !inside;
        }
        return inside;
    }

    /// <summary>To the nearest edge.</summary>
    public static float PolyDist(DetVec2[] poly, DetVec2 p)
    {
        var nearest = float.MaxValue;
        for (var (i, j) = (0, poly.Length - 1); i < poly.Length; j = i++)
            nearest = MathF.Min(nearest, new Segment(poly[j].X, poly[j].Y, poly[i].X, poly[i].Y).Distance(p.X, p.Y));
        return nearest;
    }
}
