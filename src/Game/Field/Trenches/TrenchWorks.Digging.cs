namespace Lorvex;

/// <summary>Trenches are cut into the ground along lines, stamp by stamp; a stamp only ever lowers it.</summary>
sealed partial class TrenchWorks
{
    // How deep hands dig, half the width of a trench's floor, and how much ground its wall takes, in metres.
    public const float HandDepth = 1.6f;
    public const float HalfBottom = 0.9f;
    public const float Wall = 0.45f;

    /// <summary>On a coarse ground floors are wider, or nobody gets through where a trench runs slantwise.</summary>
    public float Coarse => Field.Plan.Dug ? 0 : 1.4f * MathF.Max(Field.Cell - 0.7f, 0);

    /// <summary>Metres over which an open end climbs to the surface.</summary>
    public const float RampLength = 6;

    public void Trench(List<DetVec2> line, bool rampStart, bool rampEnd, float enemyDir, bool sandbags, float deep, bool follow)
    {
        for (var i = 1; i < line.Count; i++) trenchSegs.Add(new(line[i - 1].X, line[i - 1].Y, line[i].X, line[i].Y));
        var length = LXField.LengthOf([.. line]);
        var half = HalfBottom + Coarse;
        var before = 0f;
        for (var i = 1; i < line.Count; i++)
        {
            var from = line[i - 1];
            var way = line[i] - line[i - 1];
            var piece = way.Length;
            if (piece < 0.01f) continue;
            var stamps = (int)MathF.Ceiling(piece / (0.5f * Field.Cell));
            for (var k = 0; k <= stamps; k++)
            {
                var at = from + way * ((float)k / stamps);
                var s = before + piece * k / stamps;
                var depth = deep * (rampStart ? Clamp01(s / RampLength) : 1) * (rampEnd ? Clamp01((length - s) / RampLength) : 1);
                if (depth < 0.05f) continue;
                var top = follow ? FloorAt(at) + HandDepth : Field.y0;
                Carve(at, half + Wall + 0.05f, away => top - depth * (1 - Smooth.Step((away - half) / Wall)));
            }
            if (sandbags) Parapet(from, way / piece, piece, enemyDir);
            before += piece;
        }
    }

    /// <summary>Nothing else may stand on the side that looks at the enemy.</summary>
    void Parapet(DetVec2 from, DetVec2 way, float length, float enemyDir)
    {
        var side = way.Side.X * enemyDir >= -0.0001f ? way.Side : -way.Side;
        for (var s = 0.4f; s < length - 0.2f; s += 2.3f)
        {
            var at = from + way * s + side * 1.7f;
            Field.Occupy(Field.World(at.X, at.Y, Field.y0));
        }
    }

    /// <summary>The floor of a trench at a place: a man's depth below the ground that was there before anyone dug.</summary>
    internal float FloorAt(DetVec2 p) =>
        (Gpre(p) + Gpre(p + new DetVec2(2, 0)) + Gpre(p - new DetVec2(2, 0)) + Gpre(p + new DetVec2(0, 2))
            + Gpre(p - new DetVec2(0, 2))) / 5 - HandDepth;

    public void Foxhole(DetVec2 p, Random random)
    {
        if (KitNear(p, 3)) return;
        Carve(p, 1.05f, away => Field.y0 - 1.5f * (1 - Smooth.Step((away - 0.6f) / 0.45f)));
        LXField.Draw(random);
    }

    /// <summary>A pit for a few men, and a way from it into the trench that lies toward the enemy.</summary>
    void Dugout(DetVec2 p, float enemyDir)
    {
        const float deep = 2.2f;
        const float entry = 1.9f;
        for (var x = -1.6f; x <= 1.6f; x += 0.5f * Field.Cell)
            for (var y = -1.4f; y <= 1.4f; y += 0.5f * Field.Cell)
                Carve(p + new DetVec2(x, y), 0.55f, _ => Field.y0 - deep);
        for (var away = 1f; away <= 6.4f; away += 0.5f * Field.Cell)
            Carve(p + new DetVec2(away * enemyDir, 0), 1.15f, aside => Field.y0 - entry * (1 - Smooth.Step((aside - 0.75f) / 0.4f)));
        foreach (var wall in (DetVec2[])[new(-1.9f, 0), new(1.9f, 0), new(0, 1.7f), new(0, -1.7f)])
            Field.Occupy(Field.World(p.X + wall.X, p.Y + wall.Y, Field.y0));
    }
}
