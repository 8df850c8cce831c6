namespace Lorvex;

/// <summary>
/// Covered rooms away from the trenches: a ramp leads down into each. Cellars behind houses, dugouts around what is fought for.
/// </summary>
sealed partial class TrenchWorks
{
    /// <summary>Metres from the entrance down to the middle of the room.</summary>
    const float DugoutLong = RampLength + LobbyLong;

    /// <summary>Metres from the nearest to the farthest dugout around a point.</summary>
    const float DugoutReach = 14;

    /// <summary>The shelters that no trench leads to.</summary>
    readonly HashSet<DetVec2> dugouts = [];

    public bool IsDugout(DetVec2 shelter) => dugouts.Contains(shelter);

    internal static readonly DetVec2[] quarters = [new(1, 0), new(0, 1), new(-1, 0), new(0, -1)];

    /// <param name="mouth">The entrance, on open ground.</param>
    /// <param name="down">Where one goes down.</param>
    /// <param name="first">Nothing but wire was put up so far, and that leaves a gap.</param>
    /// <returns>False where a road, a house, a base or a trench is in the way.</returns>
    internal bool KitDugoutAt(DetVec2 mouth, DetVec2 down, bool first = false)
    {
        kitH ??= [.. Field.H!.Heights];
        for (var away = 0f; away <= DugoutLong + RoomHalf + 1; away += 1.5f)
        {
            var place = mouth + down * away;
            if (Settlement.NearPoint(place, 6) || Settlement.OnRoad(place.X, place.Y, 2)
                || Settlement.NearHouse(place.X, place.Y, 2.2f) || Field.NearBase(place, 28)
                || NearDug(place, 4.5f) || Field.Plan.Bare?.Invoke(place, 2) == true
                || !first && Field.NearProps(place.X, place.Y, 1) || Holed(place) || Holed(place + down.Side * 1.6f)
                || Holed(place - down.Side * 1.6f)
                || (Field.Plan.Walls > 0 && MathF.Abs(place.Y) > Field.Plan.Walls - 12) || place.X < Field.uMin + 20
                || place.X > Field.uMax - 20
                || place.Y < Field.vMin + 20 || place.Y > Field.vMax - 20) return false;
        }
        var room = mouth + down * DugoutLong;
        var end = room + down * (RoomHalf + 1);
        FillHoles(new(mouth.X, mouth.Y, end.X, end.Y));
        DigShelter(room, -down);
        dugouts.Add(room);
        AuditAdd("dugout", mouth);
        DigFor(Place(PieceKind, LXMeasures.Ramp, mouth, down, Gpre(mouth), loose: false),
            () => Trench([mouth, room], true, false, 0, false, HandDepth, true));
        Dug([mouth, room]);
        dugEnds.Add(mouth);
        // no tree before the entrance
        for (var away = -4f; away <= RampLength; away++) Field.Occupy(Field.World(mouth.X + down.X * away, mouth.Y + down.Y * away,
            Field.y0));
        return true;
    }

    /// <summary>Was the ground there shaped by more than shells, whose holes are filled in?</summary>
    bool Holed(DetVec2 p) => MathF.Abs(Field.HeightAt(p.X, p.Y) - Gpre(p)) > 0.2f
        && !craters.Exists(hole => DetVec2.Distance(hole.At, p) < 1.6f * hole.Radius);

    // A cellar's depth, half its width, and where its ramp begins and ends, in metres from its middle.
    const float CellarDeep = 2.1f;
    const float CellarHalf = 1.3f;
    const float CellarFoot = 1.2f;
    const float CellarMouth = 4.8f;

    /// <summary>An open pit behind a house, with a ramp.</summary>
    /// <param name="entry">The way out.</param>
    public void Cellar(DetVec2 at, DetVec2 entry)
    {
        kitH ??= [.. Field.H!.Heights];
        var floor = Field.y0 - CellarDeep;
        for (var x = -CellarHalf; x <= CellarHalf; x += 0.5f * Field.Cell)
            for (var y = -CellarHalf; y <= CellarHalf; y += 0.5f * Field.Cell) Carve(at + new DetVec2(x, y), 0.5f, _ => floor);
        for (var away = CellarFoot; away <= CellarMouth; away += 0.4f * Field.Cell)
        {
            var height = floor + Clamp01((away - CellarFoot) / 3.4f) * CellarDeep;
            Carve(at + entry * away, 0.75f, _ => height);
        }
        // nobody builds or plants over it
        var mouth = at + entry * CellarMouth;
        Dug([at, mouth]);
        dugEnds.Add(mouth);
    }

    /// <summary>Between the lines of a web of trenches: nobody gets there who doesn't climb over them.</summary>
    bool Enclosed(DetVec2 p)
    {
        const float notch = 8;
        const float beyond = 16;
        return Field.Plan.Trenches.Length > 0
            && (p.X > Field.S0 - beyond && p.X < Field.F0 + notch || p.X > Field.F1 - notch && p.X < Field.S1 + beyond);
    }

    /// <summary>Who holds a point has somewhere to hide from shells.</summary>
    internal void PointDugouts()
    {
        var random = new Random(9700);
        var made = 0;
        foreach (var point in Field.Plan.Points(Field).Select(static point => point.At).Concat(Field.Plan.Hideouts(Field)))
            for (var (tried, here) = (0, 0); tried < Field.Plan.Dugouts.Tries && here < Field.Plan.Dugouts.Each; tried++)
            {
                var way = quarters[random.Next(4)];
                var far = Field.Plan.Dugouts.Near + DugoutReach * LXField.Draw(random);
                var angle = 360 * LXField.Draw(random);
                var mouth = point + new DetVec2(far, 0).Turned(angle);
                if (Enclosed(mouth) || !KitDugoutAt(mouth, way)) continue;
                here++;
                made++;
            }
        Log.Info($"[LX] {Field.Plan.Name} : {made} abris creusés "
            + $"{(Field.Plan.Plants.Thickets > 0 ? "dans la forêt" : "autour des points")}");
    }
}
