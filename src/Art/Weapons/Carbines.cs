/*
 * Builds a family of rifles from a table: All makes a Weapon of each row, whose builder calls
 * Rifle with that row. Rifle adds the receiver they share and lets the row decide on lengths,
 * stock, front sight and the magazine's material, while Handguard adds the chosen guard to the
 * same Workpiece. Barrel and GuardEnd are positions along z, not lengths of their own, and the
 * shapes at the front are placed from them.
 */
using static Lorvex.Art.Metalwork;

namespace Lorvex.Art;

/// <summary>
/// Light rifles in 5.56: two forged halves on pins, the spring in a tube behind them, sights high above a straight stock.
/// </summary>
static class Carbines
{
    const float RailTop = 30;
    /// <summary>
    /// Front and rear sights both take this height, which keeps the line between them level;
    /// RailTop likewise lines up the top rails of receiver and guard.
    /// </summary>
    const float SightLine = 66;

    /// <summary>
    /// A new kind needs a case in Handguard, whose switch has no default: without one the rifle
    /// gets just the ring at the receiver.
    /// </summary>
    enum Guard { Oval, Quad, Long }

    /// <summary>Barrel and handguard: where they end.</summary>
    sealed record Row(string Id, float Barrel, float GuardEnd, Guard Guard, bool Sliding = true, string Rails = "anodised",
        string Furniture = "polymer");

    static readonly Row[] rows =
    [
        new("m4a1", 518, 346, Guard.Oval),
        new("m4b2", 518, 474, Guard.Long, Rails: "tan"),
        new("mk18", 412, 346, Guard.Quad),
        new("m16a4", 658, 474, Guard.Quad, Sliding: false),
    ];

    public static IEnumerable<Weapon> All => rows.Select(row => new Weapon(row.Id, Scripts.Straight, () => Rifle(row)));

    static Workpiece Rifle(Row row)
    {
        const string Alloy = "anodised";
        const string Steel = "phosphate";
        var gun = new Workpiece { Bore = 60 };

        // upper half, with the bulge behind the port that throws cases forward
        gun.Ported(Alloy, Outline((-34, -14, 2), (168, -14, 2), (168, 20, 3), (-34, 20, 3)), 30, 3, 104, 3, 62, 15);
        gun.Add(Alloy, Rail(-33, 168, RailTop, 18), Plate(Outline((62, -6, 0), (72, -6, 1), (72, 11, 1), (52, 11, 4)), 6, 2)
            .Move(15, 0, 0));
        // The lid is as long as the port above it: 62 around z = 104 gives 73 to 135.
        gun.Add(Alloy, Plate(Outline((73, -13.5f, 1), (135, -13.5f, 1), (135, -7, 1), (73, -7, 1)), 3, 0.8f)
            .Move(16.2f, 0, 0), Rod(0, 0, 22, 6, 10).Turn(0, 205, 0).Move(16, 5, 46));
        gun.Add(Steel, Plate(Outline((-48, 13, 2), (-34, 13, 0), (-34, 20, 0), (-48, 20, 2)), 40, 1.5f));

        // lower half: fire control, then the well that flares for the magazine
        gun.Add(Alloy, Plate(Outline((-38, -14, 3), (-38, -26, 8), (-16, -40, 6), (32, -41, 2), (76, -41, 1), (79, -76, 2), (152, -76, 3),
            (153, -40, 6), (166, -16, 5), (160, -13, 0)), 25, 2.2f));
        gun.Add(Alloy, Beam(3, new Slice(-44, 32, -18, 16, 14, 12), new Slice(-30, 31, -22, 14, 12, 6)),
            Plate(Outline((82, -75, 2), (150, -75, 2), (150, -18, 4), (83, -18, 4)), 29, 2.2f));
        foreach (var (z, y, r) in new[] { (-24f, -19f, 3.4f), (158f, -21f, 3.4f), (20f, -27f, 2.2f), (51f, -23f, 2.2f) })
            gun.Add(Steel, Pin(z, y, r, 27.5f, 8));
        gun.Add(Steel, Both(Plate(Outline((2, -29, 1), (22, -25, 2), (21, -20, 2), (2, -22, 1)), 3, 0.8f).Move(14, 0, 0)),
            Pin(101, -30, 4, 33, 10), Block(-14, -9, 96, 4, 13, 22, 1));
        gun.Trigger(Alloy, 27, 78, -40, 23, 12, 3.4f);
        gun.Add(row.Furniture, Fittings.Grip(-38, -128, 24, 40, 29, -60));

        if (row.Sliding) gun.SlidingStock(row.Furniture, Alloy, -42, -272, 0);
        else gun.Stock(row.Furniture, -42, -302, 19, 44, 16, -112, 34);

        // barrel with its step, the gas block or front sight base
        gun.Add(Steel, Turned(0, 12, (0, 166), (9.5f, 166), (9.5f, row.GuardEnd + 20), (8, row.GuardEnd + 22), (8, row.Barrel),
            (0, row.Barrel))).Birdcage(Steel, row.Barrel - 2, row.Barrel + 44);
        Handguard(gun, row, Alloy);
        // The long guard carries the front sight on its rail, so 452 has to stay below GuardEnd,
        // here 474.
        if (row.Guard == Guard.Long) gun.Post(row.Rails, 452, RailTop, SightLine);
        else
        {
            // the triangle that stands on the barrel
            var z = row.GuardEnd + 20;
            // With GuardEnd at 346 the base spans 350 to 384 and so covers the barrel's step at
            // 366.
            gun.Add(Steel, Plate(Outline((z - 16, -16, 2), (z + 18, -16, 2), (z + 18, 10, 1), (z + 8, SightLine - 10, 3),
                (z - 7, SightLine - 10, 3), (z - 16, 24, 2)),
                15, 2, Outline((z - 9, 13, 2), (z + 9, 13, 2), (z + 3, 46, 2), (z - 4, 46, 2))));
            gun.Ears(Steel, z, SightLine, 7.4f).Add(Steel, Rod(12, row.GuardEnd - 8, z, 3, 8));
            // True for m4a1 alone, with a ring from 410 to 436. The barrel of mk18 ends at 412,
            // too short for it, and the guard of m16a4 reaches 474.
            if (row.GuardEnd < 400 && row.Barrel > 500) gun.Add(Steel, Rod(0, z + 44, z + 70, 9.4f, 12, 1.5f));
        }
        gun.Peep(Steel, -18, RailTop, SightLine);

        // At 62 long around 116 it spans 85 to 147, inside the well's 82 to 150.
        gun.Magazine(row.Guard == Guard.Long ? "polymer" : "grey", 116, -36, 62, 152, 23, 13, 6, 3);
        gun.Bolt(104, 3, 88, 11, 80);
        gun.Case(108, 44.7f, 9.6f, 6.3f);
        // The point lies 60 behind the guard's end but never beyond 300: 346 gives 286, 474 gives
        // 300.
        return gun.Point("Support", 0, -26, MathF.Min(row.GuardEnd - 60, 300));
    }

    static void Handguard(Workpiece gun, Row row, string alloy)
    {
        var (from, to) = (172f, row.GuardEnd);
        gun.Add(alloy, Rod(0, 164, 176, 23, 18, 2));
        switch (row.Guard)
        {
            case Guard.Oval:
                // two halves with cooling ribs
                var slices = new List<Slice> { new(from, 40, -24, 25, 17), new(from + 6, 46, -27, 27, 19) };
                // Slices are listed in rising z. Each round makes a groove 1.5 deep per side, down
                // within 2 and up again at 7. The bound keeps the last one, 324 to 331, before the
                // closing slices, which start at 340.
                for (var z = from + 26; z < to - 20; z += 18) slices.AddRange([new(z, 48, -28, 28, 19), new(z + 2, 45, -26.5f, 26.5f, 18),
                    new(z + 5, 45, -26.5f, 26.5f, 18), new(z + 7, 48, -28, 28, 19)]);
                slices.AddRange([new(to - 6, 48, -28, 28, 19), new(to, 44, -25, 26, 18)]);
                gun.Add(row.Furniture, Beam(3, [.. slices]));
                break;
            case Guard.Quad:
                gun.Add(alloy, Plate(Outline((from, -22, 0), (to, -22, 0), (to, 22, 0), (from, 22, 0)), 38, 6,
                    Slot(from + 24, from + 60, 9, 6), Slot(from + 80, from + 116, 9, 6)));
                // Both rails are built on top; the second is rolled around z to the underside and
                // starts 20 further forward.
                gun.Add(row.Rails, Rail(from + 2, to, RailTop, 16), Rail(from + 22, to, RailTop, 16).Turn(0, 0, 180));
                // ladders keep hands off the sharp edges
                gun.Add(row.Furniture, Both(Beam(1, new Slice(from + 16, 6, -11, 11, 2, 2, 22), new Slice(to - 8, 6, -11, 11, 2, 2, 22))));
                for (var z = from + 26; z < to - 14; z += 12) gun.Add(row.Furniture, Both(Block(25.4f, 0, z, 1.6f, 20, 5, 0)));
                break;
            case Guard.Long:
                // Six slots at a step of 46, the last from 424 to 452. The count is fixed, so a
                // guard that ends before 452 would be too short for them.
                Vector2[][] slots = [.. Enumerable.Range(0, 6).Select(i => Slot(from + 22 + i * 46, from + 50 + i * 46, 5, 8))];
                gun.Add(row.Rails, Plate(Outline((from, -23, 0), (to, -23, 0), (to, 20, 0), (from, 20, 0)), 40, 6, slots));
                gun.Add(row.Rails, Rail(from + 2, to, RailTop, 16), Rail(from + 152, to, RailTop, 16).Turn(0, 0, 180));
                gun.Add(row.Rails, Rail(from + 182, to, RailTop - 4, 16).Turn(0, 0, 90),
                    Rail(from + 182, to, RailTop - 4, 16).Turn(0, 0, -90));
                break;
        }
    }
}
