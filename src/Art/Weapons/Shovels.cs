using static Lorvex.Art.Metalwork;

namespace Lorvex.Art;

/// <summary>The trench shovel. It stands on its blade.</summary>
public static class Shovels
{
    [Recipes]
    static IEnumerable<Recipe> Recipes() => [Workpiece.ToMake("Lorvex/Private/shovel", Shovel)];

    static Workpiece Shovel()
    {
        // the blade is pressed from one sheet: dished, with a rib from the socket and a step for the boot
        const int Across = 8;
        const int Along = 9;
        var blade = new Shape();
        for (var side = 0; side < 2; side++)
            for (var row = 0; row <= Along; row++)
                for (var column = 0; column <= Across; column++)
                {
                    var up = (float)row / Along;
                    var out_ = column * 2f / Across - 1;
                    var half = 98 * MathF.Pow(MathF.Min(1, up * 1.9f + 0.02f), 0.55f) * (1 - 0.06f * up);
                    var (x, y) = (out_ * half, up * 285 + (1 - up) * out_ * out_ * 16);
                    var z = out_ * out_ * 15 - 7 * MathF.Exp(-out_ * out_ * 22) * Paints.Smooth(0.25f, 0.7f, up) + up * up * 8;
                    blade.Corner(new Vector3(x, y, z - side * 1.6f));
                }
        const int Row = Across + 1;
        const int Face = Row * (Along + 1);
        for (var row = 0; row < Along; row++)
            for (var column = 0; column < Across; column++)
            {
                var a = row * Row + column;
                blade.Quad(a, a + 1, a + Row + 1, a + Row);
                blade.Quad(Face + a + Row, Face + a + Row + 1, Face + a + 1, Face + a);
            }
        for (var row = 0; row < Along; row++)
            foreach (var (a, b) in new[] { (row * Row + Row, row * Row), (row * Row + Across, row * Row + Row + Across) })
                blade.Quad(a, b, Face + b, Face + a);
        for (var column = 0; column < Across; column++)
            foreach (var (a, b) in new[] { (column, column + 1), (Along * Row + column + 1, Along * Row + column) })
                blade.Quad(a, b, Face + b, Face + a);

        var shovel = new Workpiece("body").Add("digging steel", blade.Smooth(50));
        shovel.Add("digging steel", Both(Block(52, 287, 10, 74, 5, 12, 1.5f)), Stick((17, 205), (18, 260), (19.5f, 395), (18.5f, 400)));
        shovel.Add("parts", Pin(8, 330, 3.4f, 42, 8), Pin(8, 372, 3.4f, 42, 8));
        // ash, grey where hands don't polish it, and a grip across the end
        shovel.Add("pale wood", Stick((17, 392), (17.5f, 420), (16.5f, 640), (16, 900), (15, 944)));
        return shovel.Add("pale wood", Solids.Lathe(12, (0, -62), (12, -61), (15, -54), (14, -20), (16, 0), (14, 20), (15, 54), (12, 61),
            (0, 62)).Smooth(50).Turn(0, 90, 0).Move(0, 956, 8));
    }

    static Shape Stick(params (float Radius, float Height)[] profile) =>
        Solids.Lathe(14, [(0, profile[0].Height), .. profile, (0, profile[^1].Height)]).Smooth(50).Turn(-90, 0, 0).Move(0, 0, 8);
}
