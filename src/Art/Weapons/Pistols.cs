using static Lorvex.Art.Metalwork;

namespace Lorvex.Art;

/// <summary>The slide is the bolt: sights ride on it.</summary>
public static class Pistols
{
    /// <summary>Slide: rear end, front end, width, height. Grip: lean, depth, foot.</summary>
    sealed record Row(string Id, string Slide, string Frame, string Panels, float Rear, float Front, float Width, float Low, float High, float Lean, float Depth,
        float Foot, float Travel, float Case, float Rim);

    static readonly Row[] rows =
    [
        new("colt1911", "blued", "blued", "walnut", -44, 152, 23, -9, 14, 17, 48, -112, 46, 22.8f, 12),
        new("g18", "enamel", "polymer", "polymer", -42, 144, 25.5f, -9, 15, 20, 50, -108, 42, 19, 9.9f),
        new("deagle", "bright", "bright", "polymer", -52, 206, 32, -12, 20, 14, 56, -120, 58, 32.6f, 13.8f),
    ];

    public static IEnumerable<(string Id, Func<Kit> Build)> Kits => rows.Select(row => (row.Id, (Func<Kit>)(() => Pistol(row))));

    static Kit Pistol(Row row)
    {
        var (big, polymer, old) = (row.Id == "deagle", row.Frame == "polymer", row.Panels == "walnut");
        var kit = new Kit { Bore = 50 };
        var (rear, front, under) = (row.Rear, row.Front, row.Low);

        // frame: dust cover, guard, grip
        kit.Add(row.Frame, Plate(Outline((rear + 4, under - 16, 6), (56, under - 17, 2), (62, under - 13, 3), (front - (old ? 54 : 22), under - 12, 2),
            (front - (old ? 54 : 22), under + 1, 0), (rear, under + 1, 2)), row.Width - 1.5f, 1.6f));
        kit.Trigger(row.Frame, 26, big ? 92 : 80, under - 15, big ? 29 : 26, polymer ? 12 : 9);
        kit.Add(row.Frame, Fittings.Grip(under - 8, row.Foot, row.Lean, row.Depth, row.Width + (polymer ? 5 : 1), -50, 1));
        // the tang over the web of the hand
        kit.Add(row.Frame, Beam(3, new Slice(rear - (old ? 12 : 6), 14, under - 12, under - 5, 3, 3), new Slice(rear + 4, row.Width - 3, under - 18, under, 6, 3),
            new Slice(rear + 26, row.Width - 2, under - 24, under, 6, 3)));
        if (!polymer) kit.Add(row.Panels, Both(Fittings.Grip(under - 20, row.Foot + 4, row.Lean, row.Depth - 9, 9, -50, 0).Move(row.Width / 2 - 0.5f, 0, 0)));
        else
        {
            for (var y = row.Foot + 14; y < under - 28; y += 7) kit.Add("rubber", Both(Block(row.Width / 2 + 3, y, (y + 50) * MathF.Tan(row.Lean * Angles.ToRadians), 1.4f, 3, row.Depth - 12, 0)));
            kit.Add(row.Frame, Rail(front - 58, front - 26, 22, 16).Turn(0, 0, 180).Scale(new Vector3(0.8f, 1, 1)));
        }
        foreach (var (z, r) in new[] { (24f, 2.2f), (52f, 2.6f) }) kit.Add("parts", Pin(z, under - 8, r, row.Width + 1, 8));
        kit.Add("parts", Plate(Outline((rear + 22, under - 8, 2), (rear + 46, under - 8, 1), (rear + 46, under - 3, 1), (rear + 22, under - 2, 2)), 3, 0.8f).Move(-row.Width / 2 - 0.8f, 0, 0));
        if (!polymer) kit.Add(row.Frame, Plate(Outline((rear - 14, under + 14, 3), (rear - 4, under + 4, 2), (rear + 4, under, 0), (rear + 4, under + 16, 0),
            (rear - 4, under + 20, 3), (rear - 12, under + 21, 2)), 8, 1.2f));

        // barrel: a tight fit at the front of the slide
        kit.Add("parts", Pipe(0, front - 60, front + (big ? 2 : 3), big ? 11 : 7.4f, row.Rim / 2 - 0.6f, 16, 20)).Point("Muzzle", 0, 0, front + 3);

        kit.Begin("Magazine").Add(old ? "blued" : "parts", Fittings.Grip(under - 20, row.Foot - 2, row.Lean, row.Depth - 12, row.Width - 7, -50, 0));
        kit.Shaft((under + 30) * MathF.Tan(row.Lean * Angles.ToRadians), under - 20, row.Depth - 8, row.Width - 5, -row.Lean);
        var foot = (row.Foot - 50 + 100) * MathF.Tan(row.Lean * Angles.ToRadians);
        kit.Add(polymer ? "polymer" : "parts", Plate(Outline((foot - row.Depth / 2 - 1, row.Foot - 7, 2), (foot + row.Depth / 2, row.Foot - 7, 2),
            (foot + row.Depth / 2 + 1, row.Foot - 1, 1), (foot - row.Depth / 2, row.Foot - 1, 1)), row.Width - 1, 1.2f));

        Slide(kit, row, big);
        return kit.Case(big ? 60 : 50, row.Case, row.Rim, row.Rim - 0.3f).Number("BoltTravel", row.Travel).Point("Support", -6, -56, 34);
    }

    static void Slide(Kit kit, Row row, bool big)
    {
        var (rear, front, low, high) = (row.Rear, row.Front, row.Low, row.High);
        var round = row.Id == "colt1911" ? 9f : big ? 6 : 4;
        // the chamber shows in the window; the big one leaves its barrel bare
        var window = big ? 84f : 62;
        kit.Begin("Bolt").Add(row.Slide, Beam(4, new Slice(rear, row.Width - 2, low, high - 1, 1, round), new Slice(rear + 1.5f, row.Width, low, high, 1, round),
            new Slice(window - 18, row.Width, low, high, 1, round)));
        kit.Add("parts", Block(0, (low + high) / 2 + 1, window, row.Width - 5, high - low - 4, 38, 2));
        kit.Add(row.Slide, Beam(2, new Slice(window - 19, row.Width, low, 2, 1, 1), new Slice(window + 19, row.Width, low, 2, 1, 1)));
        if (big) kit.Add(row.Slide, Beam(3, new Slice(window + 18, row.Width, low, high - 2, 1, 5), new Slice(front - 4, row.Width, low + 2, high - 2, 5, 5),
            new Slice(front, row.Width - 3, low + 4, high - 4, 5, 5)), Rail(window + 24, front - 30, high + 2, high - 6).Scale(new Vector3(0.7f, 1, 1)));
        else
        {
            kit.Add(row.Slide, Beam(4, new Slice(window + 18, row.Width, low, high, 1, round),
                new Slice(front - 2, row.Width, low, high, row.Id == "g18" ? 5 : 2, round), new Slice(front, row.Width - 2.5f, low + 1, high - 1, 4, round)));
            kit.Add("rubber", Turned(0, 14, (9, front + 0.2f), (0, front + 0.2f)));
        }
        for (var i = 0; i < 8; i++) kit.Add("rubber", Both(Block(row.Width / 2, (low + high - round) / 2 + 1, rear + 7 + i * 3.6f, 0.7f, high - low - round, 1.3f, 0)));

        // square notch, square post, white where the eye looks for it
        var sight = high + 7;
        kit.Notch("phosphate", rear + 10, high - 1, sight, 15, 3.8f, 3.6f, 7).Add("phosphate", Block(0, high + 2.5f, front - 8, 3.4f, 9, 9, 0.3f));
        kit.Add("white", Upright(Hole(0, sight - 2.4f, 1.1f, 8), front - 12.6f, 0.5f, 0), Both(Upright(Hole(4.6f, sight - 2.4f, 1, 8), rear + 6.4f, 0.5f, 0)));
        kit.Point("FrontSight", 0, sight, front - 12.5f).Point("RearSight", 0, sight, rear + 6.5f).Point("EjectionPort", row.Width / 2, high - 4, window);
    }
}
