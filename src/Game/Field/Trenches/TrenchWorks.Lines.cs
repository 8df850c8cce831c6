namespace Lorvex;

/// <summary>
/// Single trenches beside a road or a belt of trees: every other stretch juts forward,
/// short ways lead back to exits and shelters.
/// </summary>
sealed partial class TrenchWorks
{
    // Metres of a stretch, how far every other one juts forward, and the least way between two spurs to the rear.
    const float StretchLong = 14;
    const float ToothDeep = 3.5f;
    const float SpursApart = 22;

    /// <param name="rear">1: the rear lies toward <see cref="LXField.North"/>; -1: away from it.</param>
    public void DigLine(DetVec2[] course, int seed, float rear, bool exits, string name)
    {
        var length = LXField.LengthOf(course);
        if (length < 8) return;
        kitH ??= [.. Field.H!.Heights];
        var random = new Random(seed);
        var stretches = Math.Max(1, (int)MathF.Round(length / StretchLong));
        var each = length / stretches;
        var ring = DetVec2.Distance(course[0], course[^1]) < 0.5f;
        var teeth = Enumerable.Range(0, stretches).Select(i => !ring && i % 2 == 1 && FreeAhead(i) ? ToothDeep : 0).ToArray();

        var phase = 50 * LXField.Draw(random);
        var points = Math.Max(2, (int)MathF.Ceiling(each / 2.2f));
        var line = new List<DetVec2>();
        for (var i = 0; i < stretches; i++)
            for (var j = 0; j <= points; j++)
            {
                if (i > 0 && j == 0 && teeth[i] == teeth[i - 1]) continue;
                var along = each * j / points;
                var place = LXField.Along(course, each * i + along, out var way);
                // the corners of a tooth stay where they were measured
                var free = ring ? 1 : Smooth.Step(MathF.Min(along, each - along) / 3);
                var s = each * i + along;
                var aside = free * (0.2f * DetMath.Sin(phase + 0.45f * s) + Perlin.Noise(phase + 0.11f * s, 0.37f * seed) - 0.5f);
                line.Add(place - LXField.North(way) * (teeth[i] * rear) + way.Side * aside);
            }
        if (ring) line.Add(line[0]);
        Trench(line, !ring, !ring, 0, false, HandDepth, true);
        Dug([.. line]);
        if (!ring) dugEnds.AddRange([line[0], line[^1]]);

        var last = -100f;
        var spurs = 0;
        var exitsMade = 0;
        for (var i = 0; i < stretches; i++)
        {
            var s = each * (i + 0.5f);
            if (teeth[i] > 0 || s < 10 || s > length - 10 || s - last < SpursApart) continue;
            var from = LXField.Along(course, s, out var way);
            var back = LXField.North(way) * rear;
            var exit = exits && (ring ? spurs % 2 == 0 : spurs % 3 == 2);
            if (!FreeBehind(from, back, exit ? 10 : 17.5f)) continue;
            var end = from + back * (exit ? 8 : 9);
            DigSpur(from, end, exit);
            if (!exit) DigShelter(end, -back);
            exitsMade += exit ? 1 : 0;
            last = s;
            spurs++;
        }
        Log.Info($"[LX] {name} creusée : {length:0} m, {stretches} dents, {spurs - exitsMade} abris, {exitsMade} sorties"
            + $"{(ring ? " (anneau)" : "")}");

        bool FreeAhead(int stretch)
        {
            for (var part = 0f; part <= 1; part += 0.25f)
            {
                var place = LXField.Along(course, each * (stretch + part), out var way) - LXField.North(way) * (4.9f * rear);
                if (Settlement.OnRoad(place.X, place.Y, 1.5f) || Settlement.NearHouse(place.X, place.Y, 2)
                    || Field.NearBase(place, 26)) return false;
            }
            return true;
        }

        bool FreeBehind(DetVec2 from, DetVec2 back, float reach)
        {
            for (var away = 3f; away <= reach; away += 1.5f)
            {
                var place = from + back * away;
                if (Settlement.OnRoad(place.X, place.Y, 2.5f) || Settlement.NearHouse(place.X, place.Y, 3)
                    || Field.NearBase(place, 28)
                    || away > 4 && NearDug(place, 2.55f)
                    || place.X < Field.uMin + 12 || place.X > Field.uMax - 12 || place.Y < Field.vMin + 12
                    || place.Y > Field.vMax - 12) return false;
            }
            return true;
        }
    }

    /// <summary>A short way aside.</summary>
    /// <param name="exit">It climbs to the surface.</param>
    public void DigSpur(DetVec2 from, DetVec2 end, bool exit)
    {
        DetVec2[] line = [from, (from + end) / 2, end];
        Trench([.. line], false, exit, 0, false, HandDepth, true);
        if (exit) dugEnds.Add(end);
        Dug(line);
    }
}
