namespace Lorvex;

/// <summary>
/// Webs of trenches at right angles: two notched lines on each side, ways between them, saps toward the enemy and dead ends with
/// shelters. Planned as straight pieces, dug as somebody with a spade would.
/// </summary>
sealed partial class TrenchWorks
{
    /// <summary>
    /// Where the trenches of a map cross the field: metres of v, seen from the Ukrainian side; the other side has them mirrored.
    /// </summary>
    public sealed record Net(float[] Front, float[] Support, float[] Ways, float[] Saps)
    {
        /// <summary>Do the notches of the lines jut toward the enemy?</summary>
        public bool FrontForward, SupportForward;

        public int Seed;
    }

    public static float[] Steps(int from, int to, int step) =>
        [.. Enumerable.Range(0, (to - from) / step + 1).Select(i => (float)(from + i * step))];

    public void ZigNet(Net net, string name)
    {
        const float frontNotch = 5;
        const float supportNotch = 6;
        for (var side = 0; side < 2; side++)
        {
            var enemy = side == 0 ? 1 : -1;
            var (front, support) = side == 0 ? (Field.F0, Field.S0) : (Field.F1, Field.S1);
            var pieces = new List<Segment>();
            var shelters = new List<DetVec2>();
            var used = new List<float>();

            float FrontAt(int k) => (k + side) % 2 == 1 ? front + frontNotch * (net.FrontForward ? enemy : -enemy) : front;
            float SupportAt(int k) => (k + side) % 2 == 1 ? support + supportNotch * (net.SupportForward ? enemy : -enemy) : support;
            int Stretch(float v) => Math.Min(Array.FindIndex(net.Front, 1, edge => edge >= v) is > 0 and var found ? found
                - 1 : int.MaxValue, net.Front.Length - 2);

            // the two lines
            Notched(net.Front, FrontAt);
            Notched(net.Support, SupportAt);

            // ways to the rear, and saps toward the enemy
            foreach (var way in net.Ways)
            {
                pieces.Add(new(support - 14 * enemy, way * enemy, FrontAt(Stretch(way * enemy)), way * enemy));
                used.Add(way * enemy);
            }
            foreach (var sap in net.Saps)
            {
                var k = Stretch(sap * enemy);
                var v = (net.Front[k] + net.Front[k + 1]) / 2;
                Stub(FrontAt(k), v, (net.FrontForward ? FrontAt(k) : front) + 6 * enemy);
                used.Add(v);
            }

            // shelters behind the front, and beside the support line
            for (var k = 1; k < net.Front.Length - 2; k += 3)
            {
                var v = (net.Front[k] + net.Front[k + 1]) / 2;
                if (used.Exists(other => MathF.Abs(other - v) < 13)) continue;
                Stub(FrontAt(k), v, FrontAt(k) - 9 * enemy);
                used.Add(v);
            }
            for (var k = 0; k < net.Support.Length - 1; k++)
            {
                var v = (net.Support[k] + net.Support[k + 1]) / 2 + (k % 2 == 1 ? -7 : 7);
                if (Array.Exists(net.Ways, way => MathF.Abs(way * enemy - v) < 12) || v <= net.Support[k] + 6
                    || v >= net.Support[k + 1] - 6) continue;
                Stub(SupportAt(k), v, SupportAt(k) + 9 * (net.SupportForward ? enemy : -enemy));
            }
            DigNetwork(pieces, shelters, net.Seed + side, $"{name} {(side == 0 ? "UA" : "RU")}");

            void Notched(float[] edges, Func<int, float> at)
            {
                for (var k = 0; k < edges.Length - 1; k++)
                {
                    pieces.Add(new(at(k), edges[k], at(k), edges[k + 1]));
                    if (k < edges.Length - 2) pieces.Add(new(at(k), edges[k + 1], at(k + 1), edges[k + 1]));
                }
            }

            void Stub(float from, float v, float to)
            {
                pieces.Add(new(from, v, to, v));
                shelters.Add(new(to, v));
            }
        }
    }

    /// <summary>Where trenches end or meet.</summary>
    sealed class Knot(DetVec2 at)
    {
        public readonly DetVec2 At = at;
        public readonly List<DetVec2> Ways = [];
        public bool Shelter;
        public bool Open => Ways.Count == 1 && !Shelter;
    }

    public void DigNetwork(List<Segment> pieces, List<DetVec2> shelters, int seed, string name)
    {
        kitH ??= [.. Field.H!.Heights];
        var random = new Random(seed);
        var (knots, edges) = Joined(pieces);
        foreach (var knot in knots) knot.Shelter = shelters.Exists(shelter => DetVec2.Distance(shelter, knot.At) < 0.5f);

        foreach (var (a, b) in edges)
        {
            // nobody digs straight, but all meet where they should
            var phase = 50 * LXField.Draw(random);
            var bend = 0.55f + 0.5f * LXField.Draw(random);
            var length = DetVec2.Distance(a.At, b.At);
            var way = (b.At - a.At) / length;
            var points = Math.Max(2, (int)MathF.Ceiling(length / 2.2f));
            var line = new List<DetVec2>();
            for (var k = 0; k <= points; k++)
            {
                var s = length * k / points;
                var free = Smooth.Step(MathF.Min(s, length - s) / 4);
                var aside = free * (0.25f * DetMath.Sin(phase + 0.45f * s)
                    + 2 * bend * (Perlin.Noise(phase + 0.11f * s, 0.37f * seed) - 0.5f));
                line.Add(a.At + way * s + way.Side * aside);
            }
            Trench(line, a.Open, b.Open, 0, false, HandDepth, true);
            Dug([.. line]);
            if (a.Open) dugEnds.Add(a.At);
            if (b.Open) dugEnds.Add(b.At);
        }

        foreach (var knot in knots)
            if (knot.Ways.Count > 1)
                DigKnot(knot);
        foreach (var knot in knots)
            if (knot is { Shelter: true, Ways: [var toward] })
                DigShelter(knot.At, toward);
        Log.Info(
            $"[LX] Reviruro creusée {name} : {knots.Count} noeuds, {edges.Count} boyaux, {knots.Count(knot => knot.Open)} rampes, "
            + $"{knots.Count(static knot => knot is { Shelter: true, Ways.Count: 1 })} abris");
    }

    /// <summary>Room to pass one another where trenches meet.</summary>
    void DigKnot(Knot knot)
    {
        AuditAdd(knot.Ways.Count switch { 2 => "corner", 3 => "tjunction", _ => "cross" }, knot.At);
        if (knot.Ways is [var one, var other] && DetVec2.Dot(one, other) > -0.5f) bends.Add((knot.At, -(one + other).Normalised));
        var floor = FloorAt(knot.At);
        Carve(knot.At, 1.7f, away => floor + HandDepth * Smooth.Step((away - 1.25f) / Wall));
    }

    /// <summary>Straight pieces become knots where they end, touch or cross, and the stretches between them.</summary>
    static (List<Knot> Knots, List<(Knot, Knot)> Edges) Joined(List<Segment> pieces)
    {
        var knots = new List<Knot>();
        var edges = new List<(Knot, Knot)>();
        foreach (var piece in pieces)
        {
            KnotAt(new(piece.Ua, piece.Va));
            KnotAt(new(piece.Ub, piece.Vb));
        }
        foreach (var one in pieces)
            foreach (var other in pieces)
            {
                if (AlongU(one) == AlongU(other)) continue;
                var cross = AlongU(one) ? new DetVec2(other.Ua, one.Va) : new DetVec2(one.Ua, other.Va);
                if (one.Distance(cross.X, cross.Y) < 0.3f && other.Distance(cross.X, cross.Y) < 0.3f) KnotAt(cross);
            }
        foreach (var piece in pieces)
        {
            var from = new DetVec2(piece.Ua, piece.Va);
            var way = (new DetVec2(piece.Ub, piece.Vb) - from).Normalised;
            var on = knots.FindAll(knot => piece.Distance(knot.At.X, knot.At.Y) < 0.3f)
                .OrderBy(knot => DetVec2.Dot(knot.At - from, way)).ToList();
            for (var i = 1; i < on.Count; i++)
            {
                if (DetVec2.Distance(on[i - 1].At, on[i].At) < 0.5f) continue;
                Lead(on[i - 1], way);
                Lead(on[i], -way);
                edges.Add((on[i - 1], on[i]));
            }
        }
        return (knots, edges);

        static bool AlongU(Segment piece) => MathF.Abs(piece.Va - piece.Vb) < 0.01f;

        static void Lead(Knot knot, DetVec2 way)
        {
            if (!knot.Ways.Exists(known => DetVec2.Dot(known, way) > 0.9f)) knot.Ways.Add(way);
        }

        void KnotAt(DetVec2 at)
        {
            if (!knots.Exists(knot => DetVec2.Distance(knot.At, at) < 0.5f)) knots.Add(new(at));
        }
    }
}
