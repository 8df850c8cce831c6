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
        townSide = Field.V.X >= 0 ? 1 : -1;
        var from = MathF.Max(Field.F0 + 14, Field.Mid - 50);
        var to = MathF.Min(Field.F1 - 14, Field.Mid + 50);
        var across = Flank * townSide;
        var square = new DetVec2(Field.F0 + (Field.F1 - Field.F0) * (townSide > 0 ? 0.55f : 0.45f), across);
        housePads.Add((square.X, square.Y, 13));
        DetVec2[] street = [new(from, across), new(to, across)];
        for (var side = -1; side <= 1; side += 2)
            LineStreet(new Lane(street, side, 0, to - from, blocks) { Setback = 6, First = side > 0 ? 5 : 0 }, town);

        DetVec2[] playground = [new(-7, 9), new(-1.5f, 10.5f), new(4.5f, 9), new(-6, 14.5f), new(1, 15.5f), new(7, 14), new(-7, -9),
            new(-1, -10.5f), new(5, -9), new(0, -15)];
        foreach (var (toy, at) in LXModels.Play().Zip(playground))
            town.Add(new Plot(toy, square + at, new DetVec2(1, 0).Turned(360 * Field.Draw())));

        // small houses behind the flats, looking at them
        LineStreet(new Lane([new(from, 163 * townSide), new(to, 163 * townSide)], townSide, 0, to - from,
            houses) { Setback = 2, Gap = 4, GapMore = 5, First = 3 }, village);
        Strew(street, 22, StreetWide - 1, inStreets);
        PlacePoles(street, 5.2f * townSide, "lamp_post");
        Log.Info($"[LX] champ de tranchées : ville de {town.Count} immeubles et jeux, {village.Count} maisons autour "
            + $"(côté {(townSide > 0 ? "+" : "-")}V)");
    }

    // ---- Bakhmut ----

    /// <summary>Where its streets run: v of those from one side to the other, u of those across.</summary>
    static readonly float[] UrbanStreets = [-120, -40, 40, 120], UrbanCross = [60, 150, 240];

    // Widths of their asphalt.
    const float StreetWide = 8;
    const float CrossWide = 10;

    public static (float Width, DetVec2[] Line)[] UrbanRoads() =>
    [
        .. UrbanStreets.Select(v => (StreetWide, (DetVec2[])[new(2, v), new(298, v)])),
        .. UrbanCross.Select(u => (CrossWide, (DetVec2[])[new(u, -160), new(u, 160)])),
    ];

    internal void PlanUrban()
    {
        LayRoads();
        // months of fighting have left few of them whole
        var all = LXModels.City();
        var next = 0;
        List<Model> flats = [.. all, .. all.FindAll(static block => block.Name.Contains("Ruined", StringComparison.Ordinal))];
        foreach (var v in UrbanStreets)
            for (var side = -1; side <= 1; side += 2)
                for (var block = 0; block <= UrbanCross.Length; block++)
                {
                    // who arrives in a corner of the quarter finds no house before him
                    if (MathF.Abs(v) > 100 && v * side > 0 && block == (side > 0 ? 0 : UrbanCross.Length)) continue;
                    var from = block == 0 ? 18 : UrbanCross[block - 1] + 8;
                    var to = block == UrbanCross.Length ? Field.D - 18 : UrbanCross[block] - 8;
                    var inner = MathF.Abs(v) < 80 && flats.Count > 0;
                    var lane = new Lane([new(from, v), new(to, v)], side, 0, to - from, inner ? flats : houses)
                    {
                        Setback = inner ? 6 : 5, Ragged = 1.2f, First = next,
                    };
                    next += 1 + LineStreet(lane, inner ? town : village).Count;
                }
        LevelPads();

        ShellStreets();
        FillCourtyards();
        foreach (var (width, line) in Field.Plan.Roads()) Strew(line, 21, width - 1, inStreets);
        foreach (var (u, v, heading, kind, burnt) in new[] { (72f, -22f, 20f, 0, true), (128, 12, 100, 1, true), (172, -14, 300, 0, false),
            (222, 18, 200, 2, true), (104, 62, 60, 2, false), (196, -64, 150, 0, true) })
            AddWreck(new(u, v), heading, LXMeasures.Wrecks[kind], burnt);
        foreach (var v in UrbanStreets)
            PlacePoles([new(8, v), new(Field.D - 8, v)], v > 0 ? 5.2f : -5.2f, MathF.Abs(v) < 80 ? "lamp_post" : "pole");
        Log.Info($"[LX] Bakhmout : quartier de {town.Count} immeubles et {village.Count} maisons, "
            + $"{Field.Trenches.craters.Count} trous d'obus");
    }

    // Shell holes, how often one is tried, and how deep each is, in metres.
    const int StreetHoles = 22;
    const int StreetHoleTries = 60;
    const float StreetHoleDeep = 0.5f;

    /// <summary>Mortars have looked for the streets.</summary>
    void ShellStreets()
    {
        for (var (tries, holes) = (StreetHoleTries, StreetHoles); tries > 0 && holes > 0; tries--)
        {
            var v = UrbanStreets[Field.rng.Next(UrbanStreets.Length)] + (Field.Draw() - 0.5f) * 6;
            var at = new DetVec2(25 + (Field.D - 50) * Field.Draw(), v);
            if (NearHouse(at.X, at.Y, 2) || NearPoint(at, Field.Plan.ClearOfPoints)) continue;
            Field.Trenches.Crater(at, 1.3f + 1.2f * Field.Draw(), StreetHoleDeep);
            holes--;
        }
    }

    static readonly string[] inYards = ["car_left", "rubble_c", "car_burnt", "rubble_a", "car_white", "rubble_c", "car_burnt", "kiosk"];

    /// <summary>Metres across the field to the middles of the yards behind the flats, and from there to their rows of garages.</summary>
    static readonly float[] UrbanYards = [-81, 0, 81];
    const float GaragesAside = 9.5f;

    /// <summary>Behind the flats people had their garages, and their children a playground.</summary>
    void FillCourtyards()
    {
        var garages = Array.Find(LXMeasures.Street, static kind => kind.Name == "garages")!;
        foreach (var v in UrbanYards)
            for (var block = 0; block <= UrbanCross.Length; block++)
            {
                var from = block == 0 ? 22 : UrbanCross[block - 1] + 12;
                var to = block == UrbanCross.Length ? Field.D - 22 : UrbanCross[block] - 12;
                var side = block % 2 == 0 ? -1 : 1;
                // they stand wall to wall and open to the middle
                for (var u = from + garages.Size.X; u < to - 12; u += garages.Size.X - 0.05f)
                    if (Field.Draw() < 0.75f) AddThing("garages", new(u, v + side * GaragesAside), new(0, -side));
                var playground = new DetVec2((from + to) / 2 + 8 * (Field.Draw() - 0.5f), v - side * 7);
                for (var i = 0; i < LXMeasures.Play.Length && to - from > 40; i++)
                    AddThing(LXMeasures.Play[i].Name, playground + new DetVec2(i % 5 * 4.6f - 9.2f, i / 5 * 5.5f - 2.7f),
                        new DetVec2(1, 0).Turned(360 * Field.Draw()));
                Strew([new(from, v), new(to, v)], 13, 26, inYards);
            }
    }
}
