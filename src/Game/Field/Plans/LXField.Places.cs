namespace Lorvex;

/// <summary>Where things lie on each map, in field coordinates.</summary>
public sealed partial class LXField
{
    /// <summary>Half the village's width across the field; 0 without a village.</summary>
    internal float villageEdge;

    // ---- capture points ----

    /// <summary>Along a trench front: three on the way across it, one toward each flank.</summary>
    internal (string Label, DetVec2 At)[] FrontPoints()
    {
        var between = F1 - F0;
        return
        [
            ("A", new(F0 + 0.22f * between, -34)), ("B", new(Mid, 0)), ("C", new(F0 + 0.78f * between, 32)),
            ("D", new(F0 + 0.45f * between, -135)), ("E", new(F0 + 0.55f * between, 135)),
        ];
    }

    // ---- the main bases of the long maps ----

    /// <summary>0 around a base, 1 from 28 m on.</summary>
    internal float LevelAtBases(float u, float v)
    {
        var p = new DetVec2(u, v);
        return Clamp01((MathF.Min(DetVec2.Distance(p, baseUV0), DetVec2.Distance(p, baseUV1)) - 14) / 14);
    }

    // ---- the city ----

    /// <summary>Streets are level; the land rises and falls outside.</summary>
    internal float CityRelief(float u, float v) =>
        MathF.Max(Smooth.Step((MathF.Abs(u - Mid) - 305) / 30), Smooth.Step((MathF.Abs(v) - 335) / 20));

    // ---- belts of trees at Andriivka: how wide, and where ----

    static readonly (float Width, DetVec2[] Line)[] StripBelts =
    [
        (7.5f, [new(807, -0.6f), new(684, 3), new(513, 6.6f)]),
        (7.5f, [new(496.8f, 7.8f), new(324, 14.4f), new(147, 20.4f)]),
        (4.5f, [new(805.2f, 129.6f), new(799.2f, 78), new(792, 28.8f)]),
        (3.8f, [new(847.2f, -20.4f), new(843.6f, -54), new(840, -82.8f)]),
        (5, [new(43.2f, -79.2f), new(12, -42), new(-16.8f, -10.8f)]),
    ];

    static readonly (float Width, DetVec2[] Line)[] LifeBelts =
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
