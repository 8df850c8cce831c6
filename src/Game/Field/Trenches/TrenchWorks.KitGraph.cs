namespace Lorvex;

/// <summary>A whole web of pieces at right angles: corners, ways that meet and cross, and between them as many as fit.</summary>
sealed partial class TrenchWorks
{
    /// <summary>Metres of a piece in a web; it is stretched until the way is full.</summary>
    const float WebPiece = 8;

    // Where a piece may be bent: shorter ones would be too narrow.
    const float LeastBent = 6.5f;
    const float MostBent = 13;

    /// <returns>How many pieces were laid.</returns>
    int KitGraph(List<Segment> segments, List<DetVec2> shelters, int seed, string name)
    {
        kitH ??= [.. Field.H!.Heights];
        var random = new Random(seed);
        var first = kitInst.Count;
        var (knots, edges) = Joined(segments);
        foreach (var knot in knots)
        {
            knot.Shelter = shelters.Exists(shelter => DetVec2.Distance(shelter, knot.At) < 0.5f);
            if (knot.Ways is [var only])
            {
                if (knot.Shelter) DigShelter(knot.At, only, loose: true);
                else DigRamp(knot.At, -only);
            }
            else if (knot.Ways.Count > 2 || knot.Ways.Count == 2 && DetVec2.Dot(knot.Ways[0], knot.Ways[1]) > -0.5f)
            {
                var model = knot.Ways.Count switch { 2 => "kit_Trench_Corner_01", 3 => "kit_T_orig", _ => "kit_Trench_Cross" };
                DigFor(Place(PieceKind, model, knot.At, knot.Ways[0], FloorAt(knot.At), loose: true), () => DigKnot(knot));
            }
        }
        foreach (var (a, b) in edges)
        {
            var length = DetVec2.Distance(a.At, b.At);
            var way = (b.At - a.At).Normalised;
            var count = Math.Max(1, (int)MathF.Round(length / WebPiece));
            var each = length / count;
            DigRow([.. Enumerable.Range(0, count).Select(i =>
            {
                var bent = each is > LeastBent and < MostBent && LXField.Draw(random) < 0.45f;
                return new Planned(LXMeasures.TrenchPiece(bent ? "Zigzag_01" : "Straight_02") with { Long = each },
                    a.At + way * (each * i), way);
            })]);
        }
        Log.Info(
            $"[LX] réseau de tranchées {name} : {knots.Count} noeuds, {edges.Count} boyaux, {kitInst.Count - first} pièces, "
            + $"{shelters.Count} abris");
        return kitInst.Count - first;
    }

    /// <summary>Room to pass one another where trenches meet.</summary>
    void DigKnot(Knot knot)
    {
        AuditAdd(knot.Ways.Count switch { 2 => "corner", 3 => "tjunction", _ => "cross" }, knot.At);
        if (knot.Ways is [var one, var other] && DetVec2.Dot(one, other) > -0.5f) bends.Add((knot.At, -(one + other).Normalised));
        var floor = FloorAt(knot.At);
        Carve(knot.At, 1.7f, away => floor + HandDepth * Smooth.Step((away - 1.25f) / Wall));
    }
}
