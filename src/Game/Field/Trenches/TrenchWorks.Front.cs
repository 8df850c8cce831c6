namespace Lorvex;

/// <summary>The lines of a front that no plan draws better, and where shells fell between them.</summary>
sealed partial class TrenchWorks
{
    /// <summary>
    /// Front and support lines, the ways between them, bays and dugouts: for a map without trenches of its own.
    /// </summary>
    internal void DefaultTrenches()
    {
        var X = Field.Plan.Stretch;
        const float deep = 1.9f;
        float[] ways = [-158, -104, -42, 0, 38, 98, 152];
        float[] rearBays = [-180, -140, -98, -60, -22, 18, 58, 96, 136, 178], frontBays = [-150, -92, -34, 8, 46, 90, 146];
        float[] frontGaps = [-165, -120, -76, -50, -14, 22, 55, 80, 118, 168];
        foreach (var (F, S, e, rear) in ((float, float, int, float)[])[(Field.F0, Field.S0, 1, Field.D * 0.04f),
            (Field.F1, Field.S1, -1, Field.D * 0.96f)])
        {
            Trench(Zigzag(F, -186 * X, 186 * X, 7, 2.3f), false, false, e, true, deep, false);
            Trench(Zigzag(S, -176 * X, 176 * X, 8, 1.6f), false, false, e, false, deep, false);
            foreach (var way in ways)
            {
                var v = way * X;
                var pieces = Math.Max(3, (int)MathF.Round(MathF.Abs(F - rear) / 7));
                Trench([.. Enumerable.Range(0, pieces + 1).Select(k => (float)k / pieces)
                    .Select(t => new DetVec2(rear + (F - rear) * t, v + 3 * DetMath.Sin(v + 9 * t)))], true, false, e, false, deep, false);
            }
            foreach (var bay in rearBays)
            {
                Trench([new(F + 2.6f * e, bay * X), new(F - 9 * e, bay * X + 1.5f)], false, true, e, false, deep, false);
                Trench([new(S + 2 * e, bay * X + 4), new(S - 8.5f * e, bay * X + 5)], false, true, e, false, deep, false);
            }
            foreach (var bay in frontBays)
                Trench([new(F - 2.6f * e, bay * X), new(F + 8 * e, bay * X - 1)], false, true, e, false, deep, false);

            for (var v = -172 * X; v <= 172 * X; v += 11)
            {
                if (Near(v, 6.5f, ways) || Near(v, 6.5f, rearBays) || Near(v, 6.5f, frontBays)) continue;
                Dugout(new(S - 3.4f * e, v + 2), e);
                if (!Near(v, 7, frontGaps) && MathF.Abs(v) > 20) Dugout(new(F - 3.6f * e, v - 2), e);
            }
            for (var i = 0; i < 30; i++)
            {
                var r1 = Draw();
                var r2 = Draw();
                Foxhole(new(S + (F - S) * Clamp01(0.25f + 0.6f * r1), X * (360 * r2 - 180)), Field.rng);
            }
        }

        bool Near(float v, float reach, float[] taken) => Array.Exists(taken, other => MathF.Abs(v - other * X) < reach);
    }

    /// <summary>A line across the field that jumps to and fro.</summary>
    public List<DetVec2> Zigzag(float u, float va, float vb, float step, float amp)
    {
        var line = new List<DetVec2>();
        for (var v = va; v <= vb + 0.01f; v += step) line.Add(new(u + (line.Count % 2 == 0 ? amp : -amp), v));
        return line;
    }

    /// <summary>Where shells fell, most of them between the fronts; and the wire in front of the trenches.</summary>
    public void Craters()
    {
        var X = Field.Plan.Stretch;
        for (var i = Field.Plan.Craters; i > 0; i--)
        {
            var r1 = Draw();
            var r2 = Draw();
            var u = float.Lerp(Field.F0 + 6, Field.F1 - 6, r1);
            if (Field.Plan.Spared is > 0 and var spared)
            {
                var side = Draw();
                var t = Draw();
                u = side < 0.5f ? float.Lerp(Field.F0 + 6, Field.Mid - spared, t) : float.Lerp(Field.Mid + spared, Field.F1 - 6, t);
            }
            var radius = 1.6f + 2.8f * Draw();
            Crater(new(u, X * (376 * r2 - 188)), radius, 0.32f * radius + 0.6f);
        }
        for (var i = 0; i < 36; i++)
        {
            var side = Draw();
            var t = Draw();
            var u = side < 0.5f ? float.Lerp(Field.S0 - 10, Field.F0 - 4, t) : float.Lerp(Field.F1 + 4, Field.S1 + 10, t);
            var r3 = Draw();
            var r4 = Draw();
            Crater(new(u, X * (376 * r3 - 188)), 1.4f + 1.6f * r4, 0.9f);
        }
        Wire(Field.F0 + Field.Plan.WireAhead);
        Wire(Field.F1 - Field.Plan.WireAhead);
    }
}
