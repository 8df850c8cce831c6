namespace Lorvex;

/// <summary>Streets of flats with private houses around them: the town beside the plain front, and the quarter of Bakhmut.</summary>
sealed partial class Settlement
{
    // ---- the plain map: one street with a square ----

    /// <summary>It runs through the middle of the square, between the swings.</summary>
    public static (float Width, DetVec2[] Line)[] TownStreet() => [(StreetWide, [new(98, Flank), new(202, Flank)])];

    internal void PlanTown()
    {
        LayRoads();
        var blocks = LXModels.City();
        if (blocks.Count == 0) return;
        townSide = V.X >= 0 ? 1 : -1;
        var (from, to, across) = (MathF.Max(F0 + 14, Mid - 50), MathF.Min(F1 - 14, Mid + 50), Flank * townSide);
        var square = new DetVec2(F0 + (F1 - F0) * (townSide > 0 ? 0.55f : 0.45f), across);
        housePads.Add((square.X, square.Y, 13));
        DetVec2[] street = [new(from, across), new(to, across)];
        for (var side = -1; side <= 1; side += 2)
            LineStreet(new Lane(street, side, 0, to - from, blocks) { Setback = 6, First = side > 0 ? 5 : 0 }, town);

        DetVec2[] playground = [new(-7, 9), new(-1.5f, 10.5f), new(4.5f, 9), new(-6, 14.5f), new(1, 15.5f), new(7, 14), new(-7, -9),
            new(-1, -10.5f), new(5, -9), new(0, -15)];
        foreach (var (toy, at) in LXModels.Play().Zip(playground))
            town.Add(new Plot(toy, square + at, new DetVec2(1, 0).Turned(360 * Draw())));

        // small houses behind the flats, looking at them
        LineStreet(new Lane([new(from, 163 * townSide), new(to, 163 * townSide)], townSide, 0, to - from, houses) { Setback = 2, Gap = 4,
            GapMore = 5, First = 3 }, village);
        Strew(street, 22, StreetWide - 1, inStreets);
        PlacePoles(street, 5.2f * townSide, "lamp_post");
    }

    // ---- Bakhmut ----

    /// <summary>Where its streets run: v of those from one side to the other, u of those across.</summary>
    static readonly float[] UrbanStreets = [-120, -40, 40, 120], UrbanCross = [60, 150, 240];

    /// <summary>Widths of their asphalt.</summary>
    const float StreetWide = 8, CrossWide = 10;

    public static (float Width, DetVec2[] Line)[] UrbanRoads() =>
    [
        .. UrbanStreets.Select(v => (StreetWide, (DetVec2[])[new(2, v), new(298, v)])),
        .. UrbanCross.Select(u => (CrossWide, (DetVec2[])[new(u, -160), new(u, 160)])),
    ];

    internal void PlanUrban()
    {
        LayRoads();
        // months of fighting have left few of them whole
        var (all, next) = (LXModels.City(), 0);
        List<Model> flats = [.. all, .. all.FindAll(static block => block.Name.Contains("Ruined", StringComparison.Ordinal))];
        foreach (var v in UrbanStreets)
            for (var side = -1; side <= 1; side += 2)
                for (var block = 0; block <= UrbanCross.Length; block++)
                {
                    var from = block == 0 ? 18 : UrbanCross[block - 1] + 8;
                    var to = block == UrbanCross.Length ? D - 18 : UrbanCross[block] - 8;
                    var inner = MathF.Abs(v) < 80 && flats.Count > 0;
                    var lane = new Lane([new(from, v), new(to, v)], side, 0, to - from, inner ? flats : houses)
                    {
                        Setback = inner ? 6 : 5, Ragged = 1.2f, First = next,
                    };
                    next += 1 + LineStreet(lane, inner ? town : village).Count;
                }
        LevelPads();

        // mortars have looked for the streets
        for (var (tries, holes) = (160, 0); tries > 0 && holes < 56; tries--)
        {
            var at = new DetVec2(25 + (D - 50) * Draw(), UrbanStreets[Field.rng.Next(UrbanStreets.Length)] + (Draw() - 0.5f) * 6);
            if (NearHouse(at.X, at.Y, 2) || NearPoint(at, 5)) continue;
            Trenches.Crater(at, 1.2f + 1.5f * Draw(), 0.55f);
            holes++;
        }
        foreach (var (width, line) in Plan.Roads()) Strew(line, 21, width - 1, inStreets);
        foreach (var (u, v, heading, kind, burnt) in new[] { (72f, -22f, 20f, 0, true), (128, 12, 100, 1, true), (172, -14, 300, 0, false),
            (222, 18, 200, 2, true), (104, 62, 60, 2, false), (196, -64, 150, 0, true) })
            AddWreck(new(u, v), heading, LXMeasures.Wrecks[kind], burnt);
        foreach (var v in UrbanStreets)
            PlacePoles([new(8, v), new(D - 8, v)], v > 0 ? 5.2f : -5.2f, MathF.Abs(v) < 80 ? "lamp_post" : "pole");
        Log.Info($"[LX] Bakhmout : quartier de {town.Count} immeubles et {village.Count} maisons, {Trenches.craters.Count} trous d'obus");
    }
}
