/*
 * Builds four rifles, each in its own method, which All pairs with a model id and a handling
 * script. A builder sets Bore, adds receiver, stock, barrel and magazine, and only then calls
 * Handle, which begins the Bolt part; a case and a Support point close the chain. Lengths run
 * forward along z, with the bore at y = 0 and the right at +x. Many neighbouring shapes overlap by
 * a few units to leave no gap, so whoever moves one must check those that meet it.
 */
using static Lorvex.Art.Metalwork;

namespace Lorvex.Art;

/// <summary>Rifles that are worked by hand: three for the long shot, with their telescopes, and one from a museum.</summary>
static class BoltActions
{
    public static IEnumerable<Weapon> All =>
    [
        new("cm2000", Scripts.BoltAction, Heavy),
        new("scb750", Scripts.BoltAction, Folding),
        new("l96", Scripts.BoltAction, Thumbhole),
        new("kar98k", Scripts.StripperClip, Old),
    ];

    /// <summary>The bolt and its handle, turned down on the right.</summary>
    static Workpiece Handle(this Workpiece gun, float from, float to, float radius, float handle, float travel, float drop = 38,
        string knob = "parts")
    {
        // Begin makes Bolt the current part: shapes of the body have to be added before this call,
        // and those that should move with the bolt after it. The thinner rod behind overlaps the
        // main one by one unit.
        gun.Begin("Bolt").Add("bright", Rod(0, from, to, radius, 12, 1.5f), Rod(0, from - 14, from + 1, radius - 1, 12, 3))
            .Number("BoltTravel", travel);
        // The arm starts at x = 4, inside the bolt, and bends out and down. With radius 13, drop
        // 42 and handle 92 it ends at (45, -42, 84); the knob's middle lies at (46, -48, 83), so
        // the knob covers that end.
        gun.Add("parts", Solids.Tube(Solids.Curve(2, new(4, 0, handle), new(radius + 12, -4, handle),
            new(radius + 26, -drop * 0.6f, handle - 4), new(radius + 32, -drop, handle - 8)), 4.6f, 8));
        return gun.Add(knob, Solids.Lathe(12, (0, -13), (5, -13), (9, -8), (10.5f, 0), (9, 9), (5, 13), (0, 13)).Turn(68, 48, 0)
            .Move(radius + 33, -drop - 6, handle - 9));
    }

    /// <summary>A barrel as thick as a wrist, a round receiver, legs: reaches two kilometres.</summary>
    static Workpiece Heavy()
    {
        const string Alloy = "anodised";
        const string Steel = "phosphate";
        var gun = new Workpiece { Bore = 68 };
        gun.Ported(Steel, Outline((-66, -24, 3), (300, -24, 3), (300, 24, 3), (-66, 24, 3)), 46, 9, 176, 3, 108, 22);
        // The rail's foot at 20 is sunk into the receiver, whose top is at 24. Its own top, 38,
        // comes back as the fourth argument of Scope below, so change both together.
        gun.Add(Alloy, Rail(-40, 320, 38, 20),
            Plate(Outline((-76, -22, 3), (-76, -44, 6), (92, -48, 2), (112, -60, 3), (230, -60, 3), (244, -40, 8), (372, -34, 6),
            (372, -10, 2), (-76, -10, 2)), 44, 4));
        gun.Trigger(Steel, 28, 92, -46, 26, 13).Add("polymer", Fittings.Grip(-42, -138, 21, 43, 32, -68));
        // shroud with windows, the barrel fluted beyond it
        Vector2[][] windows = [.. Enumerable.Range(0, 5)
            .SelectMany(i => new[] { Slot(342 + i * 52, 376 + i * 52, 10, 9), Slot(342 + i * 52, 376 + i * 52, -10, 9) })];
        // The windows are 34 long with 18 left between them, and the last ends at 584, short of
        // the shroud's end at 620. They go through the plate, so they show on both sides.
        gun.Add(Alloy, Plate(Outline((300, -27, 0), (620, -27, 0), (620, 27, 0), (300, 27, 0)), 52, 10, windows),
            Turned(0, 18, (16, 606), (27, 606), (27, 622), (25, 625), (16, 625)));
        gun.Add(Steel, Rod(0, 296, 1030, 15, 16));
        // The flutes are dark strips laid on, not cuts: they reach from 13.6 to 15.2 on a barrel
        // of 15, so just 0.2 stands out. They run from 645 to 975, clear of the shroud's ring and
        // of the brake at 1030.
        for (var i = 0; i < 6; i++) gun.Add("rubber", Block(0, 14.4f, 810, 4, 1.6f, 330, 0).Turn(0, 0, i * 60 + 30));
        gun.Brake(Steel, 1030, 1112, 46, 4);
        gun.Bipod(Steel, 596, -34, -250);
        // stock on two rods, with a cheek piece
        gun.Add(Steel, Rod(-2, -262, -70, 15, 14), Rod(-40, -262, -70, 8, 10), Rod(-2, -82, -66, 23, 18, 2));
        gun.Add(Alloy,
            Plate(Outline((-286, -116, 6), (-258, -116, 6), (-250, -60, 8), (-214, -52, 6), (-214, 16, 5), (-286, 18, 6)), 34, 4));
        gun.Add("rubber", Beam(3, new Slice(-300, 34, -120, 20, 9, 9), new Slice(-284, 37, -122, 22, 9, 9)),
            Beam(4, new Slice(-240, 34, 8, 30, 4, 14), new Slice(-110, 34, 8, 30, 4, 14)));
        gun.Magazine("phosphate", 176, -50, 112, 96, 28, 0, 0, 3);
        gun.Handle(112, 240, 13, 92, 110, 42, "polymer").Scope(24, 372, 84, 38, 32, 17);
        return gun.Case(236, 77, 16, 11).Point("Support", 0, -34, 342);
    }

    /// <summary>An alloy frame with a stock that folds.</summary>
    static Workpiece Folding()
    {
        const string Frame = "earth";
        const string Steel = "phosphate";
        var gun = new Workpiece { Bore = 62 };
        gun.Ported(Steel, Outline((-34, -18, 2), (262, -18, 2), (262, 19, 3), (-34, 19, 3)), 36, 6, 164, 2, 90, 18);
        gun.Add("anodised", Rail(-28, 262, 32, 16));
        Vector2[][] slots = [.. Enumerable.Range(0, 5).Select(i => Slot(296 + i * 44, 324 + i * 44, -18, 8))];
        gun.Add(Frame, Plate(Outline((-62, -12, 3), (-62, -40, 7), (90, -44, 2), (112, -56, 3), (214, -56, 3), (232, -38, 8),
            (536, -32, 10), (536, -4, 4), (-62, -4, 3)), 44, 5, slots));
        // Built above, then rolled half a turn around z: the top of 37 ends up at -37, below the
        // fore-end.
        gun.Add("anodised", Rail(430, 530, 37, 28).Turn(0, 0, 180));
        gun.Trigger(Steel, 28, 90, -42, 25, 12).Add("polymer", Fittings.Grip(-40, -132, 19, 43, 31, -62));
        gun.Add(Steel, Turned(0, 16, (0, 260), (15.5f, 260), (15.5f, 300), (11.5f, 420), (10.5f, 808), (0, 808)))
            .Brake(Steel, 810, 876, 36, 3);
        gun.Bipod(Steel, 508, -38, -240);
        // the hinge, a frame, cheek piece and pad on their screws
        gun.Add(Steel, Block(0, -22, -68, 34, 42, 16, 3), Pin(-68, -22, 5, 46, 10));
        // The hinge block, -76 to -60, bridges the gap between this frame's end at -74 and the
        // chassis at -62, two units deep in each. The second outline is the opening in the frame.
        gun.Add(Frame, Plate(Outline((-296, -118, 6), (-254, -118, 8), (-176, -62, 14), (-74, -44, 3), (-74, -4, 3),
            (-124, 6, 6), (-296, 8, 6)), 32, 5,
            Outline((-268, -88, 8), (-190, -52, 8), (-112, -36, 6), (-112, -22, 6), (-268, -24, 6))));
        gun.Add("polymer", Beam(4, new Slice(-250, 32, 4, 24, 4, 13), new Slice(-128, 32, 4, 24, 4, 13)));
        // Pad and frame stand two units apart, -298 against -296; the rod from -304 to -292
        // crosses that gap.
        gun.Add("rubber", Beam(3, new Slice(-312, 32, -122, 10, 9, 9), new Slice(-298, 35, -124, 12, 9, 9)), Rod(-50, -304, -292, 9, 10));
        gun.Magazine("phosphate", 162, -46, 100, 84, 27, 0, 0, 2);
        gun.Handle(104, 214, 11, 74, 105, 40, "polymer").Scope(10, 346, 74, 32, 29);
        return gun.Case(214, 69, 15, 9.5f).Point("Support", 0, -32, 320);
    }

    /// <summary>Two green shells bolted together around the action; the thumb goes through.</summary>
    static Workpiece Thumbhole()
    {
        const string Shell = "olive";
        const string Steel = "phosphate";
        var gun = new Workpiece { Bore = 58 };
        gun.Ported(Steel, Outline((-30, -14, 2), (232, -14, 2), (232, 17, 3), (-30, 17, 3)), 33, 5, 148, 2, 82, 16);
        gun.Add(Steel, Rail(-20, 226, 28, 14));
        var hole = Outline((-92, -32, 9), (-44, -32, 9), (-38, -58, 9), (-62, -82, 9), (-104, -82, 9));
        gun.Add(Shell, Plate(Outline((-284, -128, 8), (-232, -126, 10), (-122, -108, 18), (-62, -116, 9), (-26, -114, 9), (14, -46, 10),
            (96, -42, 2), (110, -52, 4),
            (200, -52, 4), (220, -40, 9), (474, -33, 12), (474, -3, 4), (-40, -3, 4), (-96, 4, 9), (-284, 2, 9)), 45, 9, hole));
        // Screws as pairs of z and y. At 46 long in a shell of 45, they show half a unit on each
        // side. Keep them clear of the thumbhole, which spans z = -104 to -38.
        foreach (var (z, y) in new[] { (-250f, -60f), (-140f, -20f), (60f, -24f), (240f, -22f), (420f, -18f), (-140f, -86f) })
            gun.Add("parts", Pin(z, y, 4.2f, 46, 8));
        gun.Add("rubber", Beam(3, new Slice(-300, 38, -128, 1, 11, 11), new Slice(-282, 42, -130, 4, 12, 12)))
            .Trigger(Steel, 32, 92, -43, 24, 12);
        // The muzzle piece starts at 858, two before the barrel ends, and its hole goes from 890
        // back to 876 only. The Muzzle point has to follow the front face at 890.
        gun.Add(Steel, Turned(0, 16, (0, 230), (14.5f, 230), (14.5f, 262), (11, 380), (10, 860), (0, 860)),
            Turned(0, 14, (0, 858), (12.5f, 858), (12.5f, 888), (11, 890), (5, 890), (5, 876), (0, 876))).Point("Muzzle", 0, 0, 890);
        gun.Bipod(Steel, 452, -38, 230);
        gun.Magazine("phosphate", 152, -40, 82, 80, 25, 0, 0, 2);
        gun.Handle(92, 198, 10.5f, 66, 100, 38, "polymer").Scope(14, 330, 68, 28, 27, 15, "olive");
        return gun.Case(198, 51, 12, 8.4f).Point("Support", 0, -34, 310);
    }

    /// <summary>Walnut from butt to muzzle.</summary>
    static Workpiece Old()
    {
        const string Wood = "walnut";
        const string Steel = "blued";
        // The action is put together from a floor and two rings instead of by Ported, so
        // EjectionPort is set by hand. Both rings have a hole of radius 9.6, which just lets
        // through the bolt of 9.4 that Handle adds further down.
        var gun = new Workpiece { Bore = 38 };
        // open above: between the bridge and the ring before the barrel lies the bolt
        gun.Add(Steel, Plate(Outline((12, -14, 3), (222, -14, 3), (222, 2, 1), (12, 2, 1)), 30, 2),
            Turned(0, 20, (9.6f, 56), (13.8f, 56), (14.5f, 57), (14.5f, 87), (13.8f, 88), (9.6f, 88)),
            Turned(0, 20, (9.6f, 180), (14.8f, 180), (15.5f, 181), (15.5f, 218))).Point("EjectionPort", 12, 8, 126);
        gun.Add(Steel, Turned(0, 14, (0, 216), (15.5f, 216), (15.5f, 262), (12.5f, 266), (11.5f, 470), (9, 474), (8, 816), (7, 818),
            (4, 818), (4, 804), (0, 804))).Point("Muzzle", 0, 0, 818);
        // the stock: comb, wrist, swell at the action, then slim to the band
        gun.Add(Wood, Beam(5, new Slice(-284, 40, -132, -18, 14, 15), new Slice(-230, 41, -120, -18, 16, 17),
            new Slice(-150, 40, -98, -16, 17, 17),
            new Slice(-90, 37, -78, -18, 17, 16), new Slice(-40, 34, -62, -20, 16, 14), new Slice(0, 35, -50, -12, 16, 9),
            new Slice(30, 40, -44, 0, 15, 3),
            new Slice(90, 44, -45, 3, 13, 3), new Slice(200, 45, -44, 3, 14, 3), new Slice(260, 42, -36, 4, 16, 3),
            new Slice(480, 37, -29, 3, 15, 3),
            new Slice(640, 32, -24, 2, 13, 3), new Slice(700, 29, -21, 1, 12, 3)));
        // Two lengths of wood above the barrel; the gap between them, 476 to 484, lies under the
        // band from 474 to 488 that is added next.
        gun.Add(Wood, Beam(4, new Slice(316, 31, 2, 18, 0, 14), new Slice(476, 28, 2, 16, 0, 12)),
            Beam(4, new Slice(484, 27, 2, 15, 0, 12), new Slice(560, 25, 2, 13.5f, 0, 11)));
        gun.Add(Steel, Beam(4, new Slice(-289, 39, -134, -17, 14, 15), new Slice(-282, 41.5f, -134, -16, 15, 16)),
            Beam(4, new Slice(474, 39, -31, 17, 15, 13), new Slice(488, 39, -31, 17, 15, 13)),
                Beam(4, new Slice(650, 33, -25, 12, 13, 10), new Slice(692, 31, -23, 11, 12, 10)));
        gun.Add("parts", Pin(-196, -62, 9, 42.5f, 14), Rod(-16, 696, 780, 3, 8)).Trigger(Steel, 36, 96, -43, 25, 12);
        // the box is part of the stock; what drops when it is filled is the strip that held five rounds
        gun.Add(Steel, Plate(Outline((98, -48, 2), (182, -48, 2), (182, -40, 0), (98, -40, 0)), 24, 1.4f));
        // The strip is the whole of the Magazine part. At y = -30 it lies hidden in the wood until
        // it moves.
        gun.Begin("Magazine").Add("bright", Block(0, -30, 140, 12, 1.2f, 62, 0), Both(Block(5.4f, -28.4f, 140, 1.2f, 4, 62, 0)));
        // Back to the body: without this the sights would belong to Magazine and drop with the
        // strip.
        gun.Begin("Receiver")
            .Add(Steel, Rod(0, 268, 336, 14.5f, 14, 1)).Tangent(Steel, 270, 9, 36);
        gun.Add(Steel, Rod(0, 780, 800, 10.4f, 12, 1), Plate(Outline((781, 8, 0), (799, 8, 0), (796, 25, 1), (784, 25, 1)), 9, 1))
            .Ears(Steel, 790, 36, 7);
        // After Handle the current part is still Bolt, so the sleeve and its wing move along with
        // it.
        gun.Handle(62, 186, 9.4f, 44, 100, 34, "bright")
            // the sleeve behind it, and the wing that makes it safe
            .Add(Steel, Rod(0, 8, 40, 9.8f, 14, 2.5f), Rod(0, -4, 10, 6, 10, 1.5f),
                Plate(Outline((14, 8, 1), (26, 8, 1), (24, 17, 2), (15, 17, 2)), 2.4f, 0.6f).Move(-6, 0, 0));
        return gun.Case(176, 57, 12, 9).Point("Support", 0, -32, 330);
    }
}
