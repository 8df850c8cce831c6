namespace Lorvex;

/// <summary>A front that has no row of its own: a village between the lines, and a town on its flank.</summary>
sealed class PlainFront(LXField on) : FieldWork(on)
{
    const float Deep = 1.9f;

    // Metres to both sides of the field's middle: the short trenches at its edges, and the lines that hold the village.
    const float EdgeReach = 30;
    const float LineReach = 50;

    /// <summary>Metres across the field to the trenches at its edges.</summary>
    const float Edge = 184;

    /// <summary>From the bend of one line to the next, in metres.</summary>
    const float Bend = 8;

    const float Jut = 1.2f;

    public void VillageTrenches()
    {
        var mid = Field.Mid;
        var houses = Settlement.village.FindAll(plot => !Settlement.AtBase(plot));

        // beside every other house of the road that crosses the village, away from it
        var crossing = houses.FindAll(plot => MathF.Abs(plot.At.Y) > 42 && MathF.Abs(plot.At.X - mid) < Settlement.RadiusOf(plot.House) + 9
            && MathF.Abs(plot.Front.X) > MathF.Abs(plot.Front.Y));
        for (var i = 0; i < crossing.Count; i += 2)
        {
            var side = crossing[i].At.X < mid ? -1 : 1;
            var v = crossing[i].At.Y + Settlement.RadiusOf(crossing[i].House) + 2.4f;
            if (!Settlement.NearHouse(mid + 10 * side, v, 1.5f))
                Dig([new(mid + 9 * side, v), new(mid + 19 * side, v + 1.2f), new(mid + 30 * side, v - 0.8f)], side);
        }

        for (var side = -1; side <= 1; side += 2)
            Dig([new(mid - EdgeReach, Edge * side), new(mid - EdgeReach / 3, Edge * side + 1.5f),
                new(mid + EdgeReach / 3, Edge * side - 1.5f), new(mid + EdgeReach, Edge * side)], side);

        Settlement.Cellars(houses, every: 1);

        for (var side = -1; side <= 1; side += 2)
        {
            var line = new List<DetVec2>();
            for (var u = -LineReach; u <= LineReach; u += Bend)
                line.Add(new(mid + u, Settlement.villageEdge * side + ((int)(u / Bend) % 2 == 0 ? Jut : -Jut)));
            Dig(line, side);
        }
    }

    /// <summary>Both ends climb to the surface.</summary>
    void Dig(List<DetVec2> line, int enemy) =>
        Trenches.Trench(line, rampStart: true, rampEnd: true, enemy, sandbags: false, Deep, follow: false);
}
