/*
 * Builds two rifles as parts hung on a Workpiece. All turns a row into a Weapon that carries a
 * delegate, and the modelling waits in Rifle until that delegate is called. Outline points pair a
 * place along the bore with a height above it, the bore itself being at zero. The receiver stands
 * at fixed places, while handguard, barrel and front sight follow the row's Guard and Muzzle.
 * Rifle passes the same Workpiece to Stock, which adds to it and returns nothing.
 */
using static Lorvex.Art.Metalwork;

namespace Lorvex.Art;

/// <summary>Newer rifles: one long upper half with a rail from end to end, the rest is polymer.</summary>
static class Modular
{
    const float RailTop = 34;
    const float SightLine = 70;

    /// <summary>The heavy one has an alloy upper down to the muzzle's neighbourhood and a stock shaped like a boot.</summary>
    sealed record Row(string Id, float Guard, float Muzzle, bool Heavy, string Upper, string Lower);

    /// <summary>
    /// Guard must clear the last slot at 408, and Guard + 32 must stay behind Muzzle - 44 or the
    /// barrel profile folds back: for acr that is 470 against 560.
    /// </summary>
    static readonly Row[] rows = [new("acr", 438, 604, false, "anodised", "polymer"), new("acwi", 420, 618, true, "tan", "earth")];

    public static IEnumerable<Weapon> All => rows.Select(row => new Weapon(row.Id, Scripts.Straight, () => Rifle(row)));

    static Workpiece Rifle(Row row)
    {
        const string Steel = "phosphate";
        var gun = new Workpiece { Bore = 64 };
        var upper = row.Upper;
        var lower = row.Lower;

        // The upper ends at 190, where both handguards begin. The pair 106, 3 comes back in the
        // Bolt call, so port and bolt must move together.
        gun.Ported(upper, Outline((-64, -17, 3), (190, -17, 3), (190, 26, 4), (-52, 26, 6), (-64, 16, 4)), 36, 4, 106, 3, 66, 17);
        gun.Add(upper, Rail(-54, row.Guard, RailTop, 22));
        // where the bolt is pulled from, and the deflector
        gun.Add(lower, Both(Plate(Outline((116, 12, 1), (186, 12, 1), (186, 17, 1), (116, 17, 1)), 2, 0.6f).Move(18, 0, 0)),
            Plate(Outline((56, -8, 1), (70, -8, 0), (70, 12, 0), (62, 12, 3)), 6, 1.6f).Move(18, 0, 0));

        gun.Add(lower, Plate(Outline((-66, -16, 3), (-66, -28, 8), (-24, -44, 6), (78, -46, 3), (82, -66, 3), (152, -66, 4), (160, -40, 8),
            (188, -24, 4), (188, -15, 0)), 33, 3.4f));
        gun.Add(lower, Plate(Outline((84, -64, 2), (150, -64, 2), (152, -24, 4), (84, -24, 4)), 36.5f, 2.4f));
        foreach (var (z, y, r) in new[] { (-52f, -22f, 3f), (170f, -22f, 3.6f), (24f, -32f, 2.4f), (54f, -30f, 2.4f) })
            gun.Add(Steel, Pin(z, y, r, 35, 8));
        gun.Add(Steel, Both(Plate(Outline((2, -33, 2), (22, -28, 2), (20, -22, 2), (0, -27, 2)), 4, 0.8f).Move(17, 0, 0)),
            Pin(80, -34, 4, 39, 10));
        gun.Trigger(lower, 28, 82, -44, 25, 15).Add("polymer", Fittings.Grip(-42, -134, 22, 43, 31, -64));

        // handguard
        if (row.Heavy)
        {
            Vector2[][] holes = [.. Enumerable.Range(0, 4).Select(i => Hole(222 + i * 24, 4, 6, 10))];
            gun.Add(upper, Plate(Outline((190, -27, 0), (row.Guard, -27, 0), (row.Guard, 26, 0), (190, 26, 0)), 37, 5, holes));
            gun.Add(Steel, Rail(206, row.Guard, 36, 24).Turn(0, 0, 180), Rail(324, row.Guard, 27, 16)
                .Turn(0, 0, 90), Rail(324, row.Guard, 27, 16).Turn(0, 0, -90));
        }
        else
        {
            // Five slots, from 216 to 240 up to 384 to 408, with 18 of wall between neighbours.
            Vector2[][] slots = [.. Enumerable.Range(0, 5).Select(i => Slot(216 + i * 42, 240 + i * 42, 6, 7))];
            gun.Add(lower, Plate(Outline((190, -32, 0), (row.Guard - 18, -27, 0), (row.Guard, -10, 0), (row.Guard, 25, 0), (190, 25, 0)),
                43, 8, slots));
        }

        // barrel, gas block with its knob
        gun.Add(Steel, Turned(0, 14, (0, 186), (10, 186), (10, row.Guard + 30), (8.4f, row.Guard + 32),
            (8.4f, row.Muzzle - 44), (0, row.Muzzle - 44)));
        // The block reaches 6 back into the handguard and stops before the barrel narrows at Guard
        // + 30. Birdcage starts 2 behind the barrel's end, so no gap shows between them.
        gun.Add(Steel,
            Plate(Outline((row.Guard - 6, -10, 2), (row.Guard + 24, -10, 2), (row.Guard + 24, 22, 3), (row.Guard - 6, 24, 2)), 20, 2),
            Rod(15, row.Guard + 20, row.Guard + 34, 7, 10)).Birdcage(Steel, row.Muzzle - 46, row.Muzzle, 11);
        gun.Peep(Steel, -28, RailTop, SightLine).Post(Steel, row.Guard - 18, RailTop, SightLine);

        Stock(gun, row);
        gun.Magazine(row.Heavy ? "phosphate" : "polymer", 117, -42, 63, 152, 24, 13, 6, row.Heavy ? 3 : 2);
        // The handle follows Bolt in the chain so that it rides with it. A turn of 90 points the
        // rod to +X, from 10 to 32; -90 sends it to -X, from -14 to -36.
        gun.Bolt(106, 3, 96, 12, 85).Add("parts", Rod(0, 0, 22, 5, 10, 1.5f).Turn(0, row.Heavy ? 90 : -90, 0)
            .Move(row.Heavy ? 10 : -14, 14, 150));
        return gun.Case(116, 44.7f, 9.6f, 6.3f).Point("Support", 0, -30, 290);
    }

    static void Stock(Workpiece gun, Row row)
    {
        var lower = row.Lower;
        // Spans -77 to -63 and so closes the gap between the stock's front at -76 and the lower's
        // rear at -66.
        gun.Add("phosphate", Block(0, -6, -70, 32, 42, 14, 2), Pin(-70, -6, 4.5f, 42, 10));
        if (row.Heavy)
        {
            gun.Add(lower, Plate(Outline((-282, -112, 9), (-248, -112, 10), (-212, -74, 16), (-120, -48, 14), (-76, -26, 4), (-76, 16, 4),
                (-112, 20, 6), (-282, 14, 7)), 35, 5));
            gun.Add(lower, Beam(4, new Slice(-232, 38, 6, 32, 4, 15), new Slice(-112, 38, 10, 32, 4, 15)),
                Both(Plate(Outline((-266, -70, 6), (-120, -34, 6), (-120, -20, 5), (-266, -28, 6)), 3, 1).Move(17, 0, 0)));
        }
        else
        {
            var hole = Outline((-236, -66, 8), (-176, -44, 8), (-150, -30, 6), (-150, -20, 5), (-236, -20, 6));
            gun.Add(lower, Plate(Outline((-280, -116, 7), (-250, -114, 8), (-168, -62, 12), (-76, -30, 4), (-76, 14, 4), (-280, 14, 6)),
                32, 4, hole))
                .Add(lower, Beam(4, new Slice(-240, 36, 4, 25, 4, 14), new Slice(-104, 36, 4, 25, 4, 14)));
        }
        // The pad's front lies at -278, inside both stock shapes, which end at -282 and -280, so
        // one pad fits either.
        gun.Add("rubber", Beam(3, new Slice(-294, 33, -116, 16, 9, 10), new Slice(-278, 36, -118, 18, 9, 10)));
    }
}
