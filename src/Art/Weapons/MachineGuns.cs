/*
 * Builds the shapes of two belt-fed guns from the primitives in Metalwork and Fittings. All ties
 * an id and a script to a builder method, which makes a fresh Workpiece on each call, so the two
 * guns share no state. A builder adds receiver, barrel, sights and stock first, then begins the
 * "Magazine" piece for the box and its belt, and ends with the bolt and the named points. That
 * order counts, because shapes go to the piece begun last. Belt serves both guns. Eastern is fed
 * from the right (positive x) and Western from the left, so their sideways offsets have opposite
 * signs.
 */
using static Lorvex.Art.Metalwork;

namespace Lorvex.Art;

/// <summary>Fed by a belt from a box.</summary>
static class MachineGuns
{
    public static IEnumerable<Weapon> All => [new("pkm", Scripts.BeltFed, Eastern), new("mg5", Scripts.BeltFed, Western)];

    /// <summary>Rounds side by side from the box up into the feed way.</summary>
    static void Belt(Workpiece gun, float z, float length, params ReadOnlySpan<Vector2> way)
    {
        foreach (var at in way)
        {
            // Each point is the middle of one round as (x, y), and z is the rear end they share.
            // With z = 120 and length = 76 the copper tip runs from 176.24 to 196 and the link
            // from 135.2 to 150.4.
            gun.Add("brass", Fittings.Cartridge(length * 0.74f, 6, 4.4f, 6).Move(at.X, at.Y, z))
                .Add("copper", Turned(at.Y, 6, (4, z + length * 0.74f), (3.4f, z + length * 0.86f), (0, z + length)).Move(at.X, 0, 0));
            // The link is 13.6 mm across its corners, and the callers' points lie 11.7 to 13.2 mm
            // apart. Wider steps would pull the belt open.
            gun.Add("phosphate", Turned(at.Y, 6, (6.8f, z + length * 0.2f), (6.6f, z + length * 0.4f)).Move(at.X, 0, 0));
        }
    }

    /// <summary>Riveted sheet, a stock with a window, the box below.</summary>
    static Workpiece Eastern()
    {
        const string Steel = "enamel";
        const string Wood = "wood";
        var gun = new Workpiece { Bore = 60 };
        gun.Ported(Steel, Outline((-70, -46, 3), (-20, -46, 2), (244, -46, 2), (250, 12, 2), (-70, 12, 3)), 42,
            1.6f, 128, 1, 0.1f + 62, 14);
        // The rivets are 43.8 mm long against a body of 42, so a head stands 0.9 mm proud on
        // either side. At 42 or less they would sink into the sheet.
        foreach (var (z, y) in new[] { (-56f, -38f), (-20f, -8f), (40f, -38f), (90f, -20f), (200f, -38f), (236f, -38f), (236f, -6f) })
            gun.Add(Steel, Pin(z, y, 3, 43.8f, 8));
        // the lid over the feed way, its ribs, its latch
        gun.Add(Steel, Beam(4, new Slice(-72, 36, 10, 34, 0, 8), new Slice(-66, 41, 10, 38, 0, 9), new Slice(60, 42, 10, 40, 0, 8),
            new Slice(196, 42, 12, 40, 0, 8),
            new Slice(204, 38, 14, 36, 0, 8)));
        // Plate is centred on x = 0, so the feed tray of 78 mm is pushed 10 to the right and
        // covers x from -29 to 49. The rib is moved before Both mirrors it, which gives a pair at
        // x = 10 and x = -10.
        gun.Add(Steel, Plate(Outline((64, 8, 2), (196, 8, 2), (196, 18, 2), (64, 18, 2)), 78, 1.5f).Move(10, 0, 0),
            Both(Plate(Outline((-40, 38, 0), (180, 38, 0), (176, 42, 1), (-36, 42, 1)), 4, 0.8f).Move(10, 0, 0)));
        gun.Seat(Steel, 76, 180, 40.5f).Trigger(Steel, 24, 84, -46, 26, 12).Add("polymer", Fittings.Grip(-44, -134, 19, 41, 30, -60));

        // the heavy barrel above, the gas tube below it
        gun.Add(Steel, Turned(0, 14, (0, 244), (15, 244), (15, 300), (12, 304), (10.5f, 824), (0, 824)), Rod(-27, 250, 590, 9.5f, 12),
            Plate(Outline((572, -38, 3), (612, -38, 3), (612, 8, 4), (572, 8, 4)), 22, 2));
        // Eight ribs, 45 degrees apart, turned about the bore. Their tops lie at radius 12.1 while
        // the barrel tapers from about 12 to 11.4 along them, so they stand out a little more
        // towards the muzzle.
        for (var i = 0; i < 8; i++) gun.Add("rubber", Block(0, 11.6f, 420, 2.4f, 1, 210, 0).Turn(0, 0, i * 45));
        // The profile turns back inside at z = 892 and stops at 870, which leaves a blind hole 22
        // mm deep and 6 in radius. The muzzle point sits on the front rim.
        gun.Add(Steel, Turned(0, 12, (0, 822), (11, 822), (11, 830), (8.6f, 832), (14, 888), (12, 892), (6, 892), (6, 870), (0, 870)))
            .Point("Muzzle", 0, 0, 892);
        // handle to carry and to change the barrel by
        gun.Add(Steel, Solids.Tube(Solids.Curve(2, new(0, 12, 276), new(10, 26, 278), new(14, 46, 284), new(14, 52, 292)), 3.6f, 8))
            .Add(Wood, Turned(52, 10, (0, 286), (8, 288), (10, 330), (8, 372), (0, 374)).Move(14, 0, 0));
        gun.Bipod(Steel, 586, -36, 262);

        gun.Add(Steel, Plate(Outline((194, 8, 0), (250, 8, 0), (250, 50, 1), (240, 50, 2), (232, 43, 2), (194, 43, 2)), 23, 1.2f))
            .Tangent(Steel, 188, 42, 70, knob: true);
        gun.Add(Steel, Plate(Outline((784, 8, 0), (812, 8, 0), (805, 51, 3), (790, 51, 3)), 14, 1.6f), Rod(0, 780, 816, 12.6f, 12, 1))
            .Ears(Steel, 798, 70, hood: true);

        var window = Outline((-214, -84, 12), (-112, -40, 10), (-112, -20, 8), (-214, -24, 10));
        // The window has to stay inside this outline, also after the 8 mm bevel has narrowed it:
        // Plate cuts from the hole to the rim, and Bridged throws when it finds no free way.
        gun.Add(Wood, Plate(Outline((-290, -120, 8), (-252, -118, 10), (-150, -66, 16), (-70, -46, 3), (-70, 12, 3), (-110, 8, 10),
            (-290, -4, 8)), 37, 8, window))
            .Add(Steel, Beam(3, new Slice(-296, 34, -122, -3, 9, 10), new Slice(-286, 37, -122, -2, 10, 11)));

        // a hundred rounds hang under the receiver; the belt goes up on the right
        gun.Begin("Magazine").Add("shell green", Plate(Outline((92, -152, 7), (226, -152, 7), (226, -50, 4), (92, -50, 4)), 92, 3)
            .Move(6, 0, 0));
        // The panel is 95 mm wide on a box of 92, so it is raised by 1.5 mm on both sides. Box,
        // panel and lid are centred on x = 6 and have to move together.
        gun.Add("shell green", Plate(Outline((104, -140, 6), (214, -140, 6), (214, -66, 6), (104, -66, 6)), 95, 1.2f)
            .Move(6, 0, 0), Block(6, -50, 159, 96, 7, 140, 1.5f))
            .Add("parts", Block(54, -72, 159, 4, 26, 16, 1));
        // The first round lies at the top of the lid and the last, at (30, 12), ends within the
        // feed tray, so neither end of the belt hangs free.
        Belt(gun, 120, 76, new(42, -46), new(46, -34), new(47, -21), new(45, -8), new(40, 4), new(30, 12));
        gun.Bolt(128, 1, 90, 12, 110, "parts").Add("parts", Rod(0, 0, 30, 6, 10, 2).Turn(0, 90, 0).Move(18, -8, 70));
        // The port is on the left wall, half of the 42 mm body away from the middle and opposite
        // the feed.
        return gun.Case(150, 53.7f, 14.4f, 8.5f).Point("EjectionPort", -21, 0, 128).Point("Support", 0, -38, 330);
    }

    /// <summary>Polymer stock, rails, a soft pouch for the belt.</summary>
    static Workpiece Western()
    {
        const string Steel = "phosphate";
        const string Green = "green";
        var gun = new Workpiece { Bore = 62 };
        gun.Ported(Green, Outline((-66, -44, 4), (236, -44, 3), (236, 10, 3), (-66, 10, 4)), 44, 4, 124, 1, 62, 13);
        // The rail's foot is at 38, 2 mm below the top of the lid, so that no gap shows between
        // them.
        gun.Add(Green, Beam(4, new Slice(-66, 38, 8, 36, 0, 8), new Slice(-58, 44, 8, 40, 0, 9), new Slice(206, 44, 8, 40, 0, 9),
            new Slice(212, 40, 8, 37, 0, 8)))
            .Add("anodised", Rail(-50, 200, 48, 38));
        gun.Add(Green, Plate(Outline((74, 4, 2), (196, 4, 2), (196, 18, 2), (74, 18, 2)), 74, 2).Move(-10, 0, 0));
        foreach (var (z, y) in new[] { (-50f, -34f), (84f, -34f), (220f, -34f), (220f, 0f) }) gun.Add(Steel, Pin(z, y, 3.4f, 45, 8));
        gun.Trigger("polymer", 26, 86, -43, 27, 15).Add("polymer", Fittings.Grip(-42, -134, 20, 43, 32, -62))
            .SlidingStock("olive", Steel, -66, -300, 2);

        // Five pairs of slots, 28 mm long with 16 mm between them; the last pair runs from 438 to
        // 466. They have to fit the side face that is left after the handguard's bevel of 8, which
        // is z 244 to 476 and y -34 to 14.
        Vector2[][] slots = [.. Enumerable.Range(0, 5)
            .SelectMany(i => new[] { Slot(262 + i * 44, 290 + i * 44, 6, 8), Slot(262 + i * 44, 290 + i * 44, -18, 8) })];
        // The lower rail is built upright and turned half round the bore, so its foot lands at y =
        // -40, 2 mm inside the handguard's lower edge at -42.
        gun.Add(Green, Plate(Outline((236, -42, 0), (484, -42, 0), (484, 22, 0), (236, 22, 0)), 50, 8, slots))
            .Add("anodised", Rail(300, 480, 52, 40).Turn(0, 0, 180));
        gun.Add(Steel, Turned(0, 14, (0, 232), (14, 232), (14, 490), (10.5f, 494), (10.5f, 780), (0, 780)), Rod(-24, 470, 560, 9, 12),
            Plate(Outline((536, -36, 3), (574, -36, 3), (574, 10, 4), (536, 10, 4)), 22, 2)).Birdcage(Steel, 778, 836, 13);
        gun.Add(Steel, Solids.Tube(Solids.Curve(2, new(0, 12, 248), new(-14, 30, 250), new(-18, 44, 258)), 4, 8))
            .Add("polymer", Turned(46, 10, (0, 252), (8, 254), (10, 292), (8, 334), (0, 336)).Move(-18, 0, 0));
        gun.Bipod(Steel, 566, -36, -236).Peep(Steel, -34, 48, 82);
        gun.Add(Steel, Plate(Outline((720, 8, 0), (752, 8, 0), (744, 62, 4), (728, 62, 4)), 14, 1.6f), Rod(0, 716, 756, 13, 12, 1))
            .Ears(Steel, 736, 82);

        // Side = -12 leans the pouch to the left. The flap and the polymer strip below repeat that
        // offset, so change them together.
        gun.Begin("Magazine").Add("webbing", Beam(3, new Slice(74, 82, -146, -50, 18, 8, -12), new Slice(84, 90, -152, -48, 20, 9, -12),
            new Slice(202, 90, -152, -48, 20, 9, -12), new Slice(212, 82, -146, -50, 18, 8, -12)));
        gun.Add("webbing", Plate(Outline((72, -78, 2), (214, -78, 2), (214, -50, 2), (72, -50, 2)), 94, 2).Move(-12, 0, 0))
            .Add("polymer", Block(-12, -48, 143, 60, 8, 110, 2));
        Belt(gun, 112, 71, new(-44, -44), new(-48, -32), new(-49, -19), new(-47, -6), new(-42, 6), new(-32, 12));
        gun.Bolt(124, 1, 88, 12, 105, "parts").Add("parts", Rod(0, 0, 28, 6, 10, 2).Turn(0, 90, 0).Move(20, -14, 60));
        return gun.Case(146, 51, 12, 8.4f).Point("EjectionPort", 22, -2, 124).Point("Support", 0, -44, 330);
    }
}
