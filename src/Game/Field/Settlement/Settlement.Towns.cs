namespace Lorvex;

/// <summary>Streets of flats with private houses around them: the town beside the plain front, and the quarter of Bakhmut.</summary>
sealed partial class Settlement
{
    // ---- the plain map: one street with a square ----

    internal void PlanTown()
    {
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
            town.Add(new Plot(toy, square + new DetVec2(at.X, at.Y * townSide), new DetVec2(1, 0).Turned(360 * Field.Draw()))
            {
                OnGround = true,
            });

        // small houses behind the flats, looking at them
        LineStreet(new Lane([new(from, 163 * townSide), new(to, 163 * townSide)], townSide, 0, to - from,
            houses) { Setback = 2, Gap = 4, GapMore = 5, First = 3 }, village);
        PlacePoles(street, 5.2f * townSide, "lamp_post");
        Log.Info($"[LX] champ de tranchées : ville de {town.Count} immeubles et jeux, {village.Count} maisons autour "
            + $"(côté {(townSide > 0 ? "+" : "-")}V)");
    }

    // ---- Bakhmut ----

    /// <summary>Where its streets run: v of those from one side to the other, u of those across.</summary>
    static readonly float[] UrbanStreets = [-120, -40, 40, 120], UrbanCross = [60, 150, 240];

    /// <summary>What is left of their asphalt; it leads out of the quarter on all sides.</summary>
    internal static readonly DetVec2[][] UrbanPaving = [.. UrbanStreets.Select(static v => (DetVec2[])[new(-500, v), new(800, v)]),
        .. UrbanCross.Select(static u => (DetVec2[])[new(u, -500), new(u, 500)])];

    // Metres from the middle of a painted street to where nothing of it is left, and before the edge of the ground over which it ends.
    internal const float PaintedHalf = 7;
    const float PaintedEnds = 14;

    /// <summary>1 in the middle of a painted street, 0 beside its footpaths, less farther off; and how far it is torn up.</summary>
    internal Vector2 PavingAt(DetVec2 at)
    {
        if (Field.Plan.Painted.Length == 0) return default;
        var inside = MathF.Min(MathF.Min(at.X - Field.uMin, Field.uMax - at.X), MathF.Min(at.Y - Field.vMin, Field.vMax - at.Y));
        return new(1 - Field.Plan.Painted.Min(line => DistanceTo(line, at)) / PaintedHalf,
            MathF.Max(Torn(at, 1.6f), Clamp01(1 - inside / PaintedEnds)));
    }

    /// <summary>Metres around a flag on which nothing stands or grows.</summary>
    const float SquareHalf = 12;

    /// <summary>Its streets are what the houses leave free: nobody levelled or paved them.</summary>
    internal void PlanUrban()
    {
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

        ShellStreets();
        foreach (var (_, at) in Field.Plan.Points(Field)) housePads.Add((at.X, at.Y, SquareHalf));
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
}
