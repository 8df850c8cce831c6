namespace Lorvex;

/// <summary>Where a trench turns sharply, men pile bags on the parapet: whoever looks along it from outside sees nobody.</summary>
sealed partial class TrenchWorks
{
    /// <summary>Where two trenches meet at an angle, and the way out of it.</summary>
    readonly List<(DetVec2 At, DetVec2 Outward)> bends = [];

    /// <summary>A pack of scans has its own bags there.</summary>
    public bool scannedBags;

    /// <summary>The cosine of a bend that is worth bags: 35 degrees.</summary>
    const float Sharp = 0.82f;

    // Metres from the middle of a trench to the bags, from one bend to the next, and from bags to an open end.
    const float BagsAway = 2.61f;
    const float BendsApart = 7;
    const float BagsFromEnd = 7.5f;

    /// <summary>The same places on every machine, whoever draws them.</summary>
    internal List<(DetVec2 At, DetVec2 Outward)> BagsAtBends()
    {
        var random = new Random(5123);
        var all = new List<(DetVec2 At, DetVec2 Outward)>(bends);
        var bags = new List<(DetVec2, DetVec2)>();
        foreach (var line in dugLines)
            for (var s = 4f; s < LXField.LengthOf(line) - 4; s++)
            {
                LXField.Along(line, s - 2.2f, out var before);
                LXField.Along(line, s + 2.2f, out var after);
                if (DetVec2.Dot(before, after) > Sharp) continue;
                all.Add((LXField.Along(line, s + 1.7f, out _), (before - after).Normalised));
                s += BendsApart;
            }
        foreach (var (bend, outward) in all)
        {
            var at = bend + outward * BagsAway;
            if (LXField.Draw(random) > 0.6f || NearEnd(bend, BagsFromEnd) || Field.Fine.Filled(bend)
                || NearDug(at, HalfBottom + Wall + 0.1f) || NearDug(at + outward * 0.6f, HalfBottom + Wall + 0.1f)
                || Settlement.OnRoad(at.X, at.Y, 1) || Settlement.NearHouse(at.X, at.Y, 1)
                || NearStep(at, 3.5f)) continue;
            bags.Add((at, outward));
        }
        return bags;
    }
}
