/*
 * Builds two submachine guns out of simple solids, each in a method that All hands over together
 * with a name and a script. Side views are drawn as (z, y, corner), with z running toward the
 * muzzle, y up and the bore at y = 0; Both mirrors a part to the other side. Each builder starts
 * with the fixed body, and every Begin after that opens a moving piece (Magazine, Bolt, Case)
 * which receives the parts that follow. Order therefore matters: a body part added after a Begin
 * would move with that piece.
 */
using static Lorvex.Art.Metalwork;

namespace Lorvex.Art;

/// <summary>Two submachine guns that look like nothing else.</summary>
static class Compacts
{
    /// <summary>
    /// The builders are passed as methods, so reading this list builds no geometry.
    /// </summary>
    public static IEnumerable<Weapon> All => [new("p90", Scripts.OnTop, TopLoader), new("vector", Scripts.Straight, LowBore)];

    /// <summary>The magazine lies flat on top, the thumb goes through the stock, the case falls out below.</summary>
    static Workpiece TopLoader()
    {
        const string Body = "polymer";
        const string Steel = "phosphate";
        var gun = new Workpiece { Bore = 62 };
        // Thumb and finger are openings cut through the body plate, so both have to stay inside
        // its outline.
        var thumb = Outline((-128, -88, 14), (-44, -96, 12), (-24, -58, 12), (-40, -30, 9), (-120, -32, 14));
        var finger = Outline((34, -94, 11), (74, -88, 14), (102, -56, 14), (88, -34, 9), (34, -34, 8));
        gun.Add(Body, Plate(Outline((-248, -108, 14), (-206, -110, 10), (-90, -106, 30), (-40, -118, 14), (24, -118, 12), (92, -110, 18),
            (132, -72, 18), (138, -48, 6),
            (154, -42, 5), (156, 8, 6), (118, 16, 6), (-236, 16, 8), (-250, 0, 8)), 48, 8, thumb, finger));
        gun.Add("rubber", Beam(3, new Slice(-258, 42, -104, 10, 12, 10), new Slice(-244, 46, -108, 14, 13, 11)));
        // Centred at 23.4 and 3 thick, the panel reaches 24.9 and stands 0.9 out of a body that is
        // 24 to each side.
        gun.Add(Body, Both(Plate(Outline((-214, -26, 5), (-30, -26, 5), (-30, 2, 4), (-214, 2, 4)), 3, 1.2f).Move(23.4f, 0, 0)));
        gun.Add("parts", Solids.Sweep(Solids.Curve(2, new(0, -36, 56), new(0, -48, 59), new(0, -62, 57), new(0, -72, 61)),
            [new(-4, -2.6f), new(4, -2.6f), new(3.4f, 2.6f), new(-3.4f, 2.6f)]), Pin(40, -106, 7, 20, 12, 1));
        // The profile turns back inward at the front and ends at z = 236, which leaves a mouth 11
        // deep. The Muzzle point sits on the front face at 247 and must move with it.
        gun.Add(Steel, Rod(0, 150, 222, 9, 12))
            .Add(Steel, Turned(0, 12, (0, 216), (11, 216), (12, 218), (12, 224), (9.4f, 225), (9.4f, 238), (12, 239), (12, 246),
            (11, 247), (4.4f, 247), (4.4f, 236), (0, 236))).Point("Muzzle", 0, 0, 247);
        // bridge over the magazine, with rails on three sides
        gun.Add("anodised", Plate(Outline((-110, 46, 3), (162, 46, 3), (162, 56, 2), (-110, 56, 2)), 24, 2),
            Plate(Outline((104, 8, 2), (156, 8, 2), (162, 50, 4), (112, 50, 4)), 32, 2.4f),
            Both(Plate(Outline((-112, 10, 2), (-84, 10, 2), (-90, 50, 3), (-110, 50, 3)), 4, 1).Move(19, 0, 0)),
                Both(Block(15, 48, -100, 12, 6, 18, 1)), Rail(-108, 160, 64, 54));
        gun.Add(Body, Both(Rod(0, 0, 12, 7, 10, 2).Turn(0, 90, 0).Move(20, -6, 112)));
        // The foot at 64 is the top of the rail, and both sights share the height 86, so the line
        // of sight runs parallel to the bore.
        gun.Peep(Steel, -90, 64, 86).Post(Steel, 148, 64, 86);
        // fifty rounds behind smoked plastic
        gun.Begin("Magazine")
            .Add("smoked", Beam(3, new Slice(-196, 36, 17, 42, 4, 6), new Slice(-188, 40, 17, 44, 4, 7), new Slice(82, 40, 17, 44, 4, 7),
            new Slice(88, 36, 17, 42, 4, 6))).Add(Body, Beam(3, new Slice(-206, 42, 14, 45, 4, 8), new Slice(-172, 43, 14, 46, 4, 8)));
        // Added while Magazine is open, so this rib leaves with the magazine.
        gun.Seat("smoked", -160, 80, 44.6f);
        // Rounds are hinted at by thin plates at x = 20, the magazine's half width, so half a
        // millimetre shows on each side. Nine steps of 25 run from z = -150 to 50.
        for (var i = 0; i < 9; i++) gun.Add("brass", Both(Block(20, 30, -150 + i * 25, 1, 17, 8.4f, 0)));
        gun.Begin("Bolt").Add("parts", Plate(Outline((-46, -121, 1), (0, -121, 1), (0, -115, 0), (-46, -115, 0)), 20, 1))
            .Number("BoltTravel", 40);
        // Rim 7.8 and neck 6.2 make a bottlenecked case, as the neck is under 0.9 of the rim. The
        // port lies at x = 0 near the underside because cases leave downward.
        return gun.Case(120, 28, 7.8f, 6.2f).Point("EjectionPort", 0, -116, -66).Point("Support", 0, -64, 84);
    }

    /// <summary>The barrel is as low as the hand, so that it pushes straight back.</summary>
    static Workpiece LowBore()
    {
        const string Body = "polymer";
        const string Steel = "phosphate";
        var gun = new Workpiece { Bore = 26 };
        gun.Add(Body, Plate(Outline((-30, 12, 5), (36, 4, 4), (86, 2, 3), (92, -46, 5), (146, -50, 6), (162, -18, 8), (172, 20, 5),
            (190, 22, 4), (190, 56, 5), (-44, 56, 5), (-48, 26, 6)), 40, 5));
        gun.Add(Body, Both(Plate(Outline((98, -36, 5), (142, -40, 6), (152, 8, 8), (150, 42, 6), (98, 42, 6)), 4, 1.4f).Move(19.6f, 0, 0)),
            Both(Plate(Outline((-30, 22, 4), (70, 20, 4), (70, 28, 3), (-30, 32, 4)), 3, 1).Move(19.6f, 0, 0)));
        gun.Add(Steel, Both(Pin(84, 46, 3.4f, 2, 8).Move(20.4f, 0, 0)), Both(Pin(-30, 46, 3.4f, 2, 8).Move(20.4f, 0, 0)),
            Both(Pin(158, 44, 3.4f, 2, 8).Move(20.4f, 0, 0)));
        // window over the magazine
        gun.Add("rubber", Plate(Outline((72, 28, 2), (112, 28, 2), (112, 42, 2), (72, 42, 2)), 1, 0).Move(21.6f, 0, 0));
        // The palm is set at -26 instead of the usual -55, since the hand sits close to the bore;
        // leaning 16 degrees, the grip's middle runs from about z = 12 at its top to -16 at its
        // foot.
        gun.Trigger(Body, 22, 88, 4, 30, 14).Add(Body, Fittings.Grip(16, -82, 16, 42, 32, -26));
        gun.Add("anodised", Rail(-42, 188, 66, 54), Rail(152, 190, -17, -26).Move(0, 32, 0));
        gun.Add(Steel, Rod(0, 150, 206, 9, 12), Turned(0, 14, (0, 200), (13, 200), (14, 202), (14, 262), (13, 264), (6, 264), (6, 250),
            (0, 250))).Point("Muzzle", 0, 0, 264);
        gun.Peep(Steel, -24, 66, 92).Post(Steel, 170, 66, 92);
        // stock folds to the right on its hinge
        gun.Add(Steel, Block(0, 38, -52, 32, 34, 14, 2)).Add(Body,
            Plate(Outline((-270, -52, 6), (-240, -52, 8), (-214, 12, 12), (-60, 24, 3), (-60, 52, 4), (-270, 52, 6)), 26, 4,
            Outline((-228, 28, 4), (-90, 34, 3), (-90, 42, 3), (-228, 42, 3)))).Add(
                "rubber", Beam(3, new Slice(-282, 28, -56, 54, 8, 8), new Slice(-268, 31, -58, 56, 9, 9)));
        // Cuts the shaft into the body first and then opens the Magazine piece, so the body has to
        // be complete by now.
        gun.Magazine(Body, 112, -38, 40, 138, 28, 0, 4, 1);
        // The plate spans the whole gun, 21.8 to each side and so just proud of the side panels at
        // 21.6; Drop then removes the left half. The EjectionPort point below is the middle of
        // this plate, z = 92 and y = 35.
        gun.Begin("Bolt").Add("bright", Plate(Outline((74, 30, 1), (110, 30, 1), (110, 40, 1), (74, 40, 1)), 43.6f, 0.8f)
            .Drop(at => at.X < 0)).Number("BoltTravel", 35);
        // Equal rim and neck give a straight-walled case.
        return gun.Case(130, 22.8f, 12, 12).Point("EjectionPort", 21, 35, 92).Point("Support", 0, -30, 150);
    }
}
