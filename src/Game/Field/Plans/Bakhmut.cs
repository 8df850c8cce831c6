namespace Lorvex;

/// <summary>Bakhmut, a quarter of it: streets of flats with private houses around them.</summary>
sealed class Bakhmut(LXField on) : FieldWork(on)
{
    /// <summary>Where its streets run: v of those from one side to the other, u of those across.</summary>
    static readonly float[] UrbanStreets = [-120, -40, 40, 120], UrbanCross = [60, 150, 240];

    /// <summary>What is left of their asphalt; it leads out of the quarter on all sides.</summary>
    public static readonly DetVec2[][] UrbanPaving = [.. UrbanStreets.Select(static v => (DetVec2[])[new(-500, v), new(800, v)]),
        .. UrbanCross.Select(static u => (DetVec2[])[new(u, -500), new(u, 500)])];

    /// <summary>Metres around a flag on which nothing stands or grows.</summary>
    const float SquareHalf = 12;

    /// <summary>Its streets are what the houses leave free: nobody levelled or paved them.</summary>
    public void PlanUrban()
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
                    var lane = new Settlement.Lane([new(from, v), new(to, v)], side, 0, to - from, inner ? flats : Settlement.houses)
                    {
                        Setback = inner ? 6 : 5, Ragged = 1.2f, First = next,
                    };
                    next += 1 + Settlement.LineStreet(lane, inner ? Settlement.town : Settlement.village).Count;
                }

        ShellStreets();
        foreach (var (_, at) in Field.Plan.Points(Field)) Settlement.housePads.Add((at.X, at.Y, SquareHalf));
        foreach (var v in UrbanStreets)
            Settlement.PlacePoles([new(8, v), new(Field.D - 8, v)], v > 0 ? 5.2f : -5.2f, MathF.Abs(v) < 80 ? "lamp_post" : "pole");
        Log.Info($"[LX] Bakhmout : quartier de {Settlement.town.Count} immeubles et {Settlement.village.Count} maisons, "
            + $"{Trenches.craters.Count} trous d'obus");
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
            var v = UrbanStreets[Field.rng.Next(UrbanStreets.Length)] + (Draw() - 0.5f) * 6;
            var at = new DetVec2(25 + (Field.D - 50) * Draw(), v);
            if (Settlement.NearHouse(at.X, at.Y, 2) || Settlement.NearPoint(at, Field.Plan.ClearOfPoints)) continue;
            Trenches.Crater(at, 1.3f + 1.2f * Draw(), StreetHoleDeep);
            holes--;
        }
    }
}
