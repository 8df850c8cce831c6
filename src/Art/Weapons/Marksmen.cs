/*
 * Builds the shapes of three self-loading rifles, all listed with the same script. A builder makes
 * its own Workpiece at the default bore height, adds the body first, and leaves magazine, bolt,
 * case and named points to the end. Most solids are side views made into plates, slices joined
 * into beams, or turned profiles, all measured from the bore. Neighbouring solids overlap by a few
 * millimetres instead of meeting exactly, which hides the seams. When one of them moves, those
 * that rest on it have to follow.
 */
using static Lorvex.Art.Metalwork;

namespace Lorvex.Art;

/// <summary>Self-loading rifles for the one good shot in the squad, and their quiet cousin.</summary>
static class Marksmen
{
    public static IEnumerable<Weapon> All =>
    [
        new("svdm", Scripts.Rocking, Dragunov),
        new("mk14", Scripts.Rocking, Chassis),
        new("asval", Scripts.Rocking, Silent),
    ];

    /// <summary>Long and slender; the stock is a frame that the thumb goes through.</summary>
    static Workpiece Dragunov()
    {
        const string Steel = "blued";
        const string Wood = "wood";
        var gun = new Workpiece();
        gun.Ported(Steel, Outline((-62, -30, 4), (216, -33, 3), (216, 9, 2), (-62, 9, 3)), 32, 1.4f, 150, -2, 74, 14);
        // The second beam starts at 174, 2 mm before the first one ends. The upper radius of 14 is
        // close to half of the width of 31, so the cover is nearly a half circle with 3 mm of flat
        // on top.
        gun.Add(Steel, Beam(5, new Slice(-62, 28, 8, 31, 0, 13), new Slice(-58, 31, 8, 33, 0, 14), new Slice(176, 31, 8, 33, 0, 14)),
            Beam(3, new Slice(174, 26, 6, 32, 2, 6), new Slice(250, 24, -8, 34, 4, 5)));
        // The body reaches 16 mm to each side. The thin lever, moved to 17, lies flat against the
        // right wall; the 6 mm mount, moved to -18, sinks 1 mm into the left one.
        gun.Add(Steel, Plate(Outline((-20, -4, 5), (-14, -12, 4), (20, -12, 5), (82, -22, 3), (82, -14, 3), (20, -2, 6)), 2, 0.6f)
            .Move(17, 0, 0),
            Plate(Outline((0, -20, 1), (120, -20, 1), (120, -5, 1), (0, -5, 1)), 6, 1).Move(-18, 0, 0));
        foreach (var (z, y) in new[] { (-50f, -20f), (100f, -26f), (200f, -24f), (200f, 0f) }) gun.Add(Steel, Pin(z, y, 2.8f, 33.6f, 8));
        gun.Trigger(Steel, 24, 84, -31, 27).Seat(Steel, 100, 174, 33.4f);

        gun.Tangent(Steel, 186, 32, 59);

        // handguard in two halves, windows all along
        Vector2[][] windows = [.. Enumerable.Range(0, 5).Select(i => Slot(286 + i * 38, 312 + i * 38, 10, 9))];
        // Five windows, 26 mm long and 12 apart, the last from 438 to 464. The bevel of 7 draws
        // the face back to about 473, so little room is left for a sixth or for longer ones.
        gun.Add(Wood, Plate(Outline((252, -26, 0), (480, -18, 0), (480, 27, 0), (252, 31, 0)), 39, 7, windows))
            .Add(Steel, Beam(3, new Slice(478, 34, -18, 27, 8, 9), new Slice(488, 32, -16, 25, 8, 9)), Rod(0, 216, 850, 8.4f, 12));
        gun.Add(Steel, Plate(Outline((488, 0, 0), (528, 0, 0), (526, 26, 5), (512, 31, 4), (488, 28, 2)), 18, 2),
            Rod(0, 498, 526, 11.5f, 12, 1), Rod(21, 524, 540, 6, 10));
        // The collar runs from 826 to 862, over the end of the barrel at 850 and under the start
        // of the muzzle device at 860.
        gun.Add(Steel, Rod(0, 826, 862, 11.4f, 12, 1), Plate(Outline((830, 8, 0), (858, 8, 0), (852, 41, 2), (836, 41, 2)), 14, 1.5f))
            .Ears(Steel, 844, 59, hood: true).Birdcage(Steel, 860, 932, 11.6f);

        // cheek rest, bar over the hand, grip: one piece of wood around a hole
        var hole = Outline((-232, -42, 12), (-76, -40, 8), (-54, -62, 9), (-74, -92, 9), (-222, -100, 12));
        // Wood has to remain all round the hole once the edges are bevelled by 6 mm. Its lower
        // rear corner is the one to watch, with about 22 mm down to the outline.
        gun.Add(Wood, Plate(Outline((-292, -128, 7), (-262, -128, 8), (-150, -112, 20), (-72, -118, 12), (-40, -126, 10), (-12, -116, 12),
            (14, -50, 14), (20, -31, 3),
            (-50, -29, 2), (-62, 4, 3), (-110, -2, 12), (-292, -12, 8)), 33, 6, hole));
        // The pad reaches 2 mm into the stock, which ends at z = -292. The cheek rest is narrower
        // in its first and last slices, so its ends slope instead of stopping square.
        gun.Add("rubber", Beam(3, new Slice(-297, 31, -128, -13, 9, 9), new Slice(-290, 33.5f, -129.5f, -11, 9, 9)),
            Beam(3, new Slice(-222, 27, -12, 12, 4, 12), new Slice(-214, 32, -12, 16, 4, 14), new Slice(-112, 32, -6, 16, 4, 14),
                new Slice(-104, 27, -6, 12, 4, 12)));

        gun.Magazine("phosphate", 152, -20, 80, 98, 26, 12, 4, 3);
        gun.Bolt(150, -2, 96, 11, 110);
        // The handle is made along z, turned to lie across the gun and only then moved. Moved
        // first, it would swing away, since the turn goes about the origin.
        gun.Add("parts", Rod(0, 0, 30, 5, 10, 2).Turn(0, 90, 0).Move(12, 2, 190));
        return gun.Case(160, 53.7f, 14.4f, 8.5f).Point("Support", 0, -25, 330);
    }

    /// <summary>An old action in a new alloy frame.</summary>
    static Workpiece Chassis()
    {
        const string Steel = "phosphate";
        const string Alloy = "grey";
        var gun = new Workpiece();
        // the action: open above, its bolt runs in daylight
        gun.Add(Steel, Plate(Outline((10, -16, 1), (222, -16, 1), (222, 15, 2), (206, 16, 2), (196, 4, 3), (72, 4, 3), (62, 22, 3),
            (14, 22, 4)), 34, 1.5f), Rod(0, 200, 640, 9, 12));
        // Both rails share the top height of 36 and read as one. The teeth of the second stand at
        // 80 to 140 and those of the first go on from 150, so the 10 mm rhythm holds over the
        // joint. The second has its foot at 30 because the action below it is open.
        gun.Add(Steel, Rail(150, 232, 36, 14), Rail(80, 152, 36, 30));
        gun.Add(Alloy, Both(Plate(Sharp((84, 14), (152, 14), (152, 31), (84, 31)), 4, 0).Move(-20, 0, 0)).Drop(at => at.X > 0));
        // frame
        gun.Add(Alloy, Plate(Outline((-58, -14, 2), (-58, -38, 4), (86, -42, 2), (112, -50, 2), (206, -50, 3), (226, -38, 5), (438, -34, 5),
            (438, -4, 2), (-58, -4, 3)), 42, 4));
        // Four slots, the last from 394 to 422, clear of the front end, which the bevel of 5 draws
        // back to 433.
        Vector2[][] slots = [.. Enumerable.Range(0, 4).Select(i => Slot(262 + i * 44, 290 + i * 44, 10, 7))];
        gun.Add(Alloy, Plate(Outline((232, -8, 0), (438, -8, 0), (438, 24, 0), (232, 24, 0)), 40, 5, slots))
            .Add("anodised", Rail(234, 436, 36, 20), Rail(260, 436, 40, 30).Turn(0, 0, 180));
        // A quarter turn either way puts the rails on the sides, with their feet at x = 18 inside
        // the frame's 21. Lowering them by 14 afterwards leaves them between y = -24.6 and -3.4,
        // below the slots. The same move before the turn would shift them sideways instead.
        gun.Add("anodised", Rail(330, 432, 27, 18).Turn(0, 0, 90).Move(0, -14, 0), Rail(330, 432, 27, 18).Turn(0, 0, -90).Move(0, -14, 0));
        foreach (var z in new[] { -40f, 30, 240, 420 }) gun.Add("parts", Pin(z, -26, 3.4f, 43, 8));
        gun.Trigger(Steel, 26, 86, -40, 25, 12).Add("polymer", Fittings.Grip(-36, -128, 24, 41, 30));
        gun.SlidingStock("polymer", Alloy, -56, -286, -4);

        gun.Add(Steel, Rod(0, 612, 646, 11, 12, 1), Plate(Outline((618, 8, 0), (640, 8, 0), (636, 32, 2), (622, 32, 2)), 12, 1.5f))
            .Ears(Steel, 629, 50).Birdcage(Steel, 644, 704, 11.5f);
        // the old rear sight with its two drums
        gun.Add(Steel, Block(0, 27, 36, 22, 14, 34, 2), Pin(34, 29, 9, 40, 14, 1)).Peep(Steel, 28, 30, 50);

        gun.Magazine("phosphate", 160, -40, 78, 118, 26, 6, 3, 3);
        // What is added after the bolt lies outside the action: the plate covers x from 16.5 to
        // 21.5, against a right wall at 17.
        gun.Bolt(134, 6, 118, 10, 100, "parts")
            .Add("parts", Plate(Outline((96, -6, 1), (214, -6, 1), (214, 5, 1), (108, 8, 3), (96, 8, 1)), 5, 1).Move(19, 0, 0),
            Rod(0, 0, 20, 5, 10, 1.5f).Turn(0, 90, 0).Move(20, 3, 104));
        return gun.Case(170, 51, 12, 8.4f).Point("EjectionPort", 17, 10, 140).Point("Support", 0, -36, 320);
    }

    /// <summary>Most of it is silencer.</summary>
    static Workpiece Silent()
    {
        const string Steel = "enamel";
        var gun = new Workpiece();
        gun.Ported(Steel, Outline((-56, -31, 3), (180, -33, 3), (180, 9, 2), (-56, 9, 3)), 32, 1.4f, 112, 0, 62, 13);
        gun.Add(Steel, Beam(5, new Slice(-58, 27, 8, 30, 0, 13), new Slice(-54, 31, 8, 33, 0, 14), new Slice(178, 31, 8, 33, 0, 14)),
            Beam(3, new Slice(176, 33, -20, 32, 8, 12), new Slice(206, 35, -20, 30, 10, 14)));
        gun.Add(Steel, Plate(Outline((-8, -2, 5), (-2, -12, 4), (14, -12, 5), (92, -22, 3), (92, -14, 3), (14, 0, 6)), 2, 0.6f)
            .Move(17, 0, 0),
            Plate(Outline((0, -20, 1), (100, -20, 1), (100, -5, 1), (0, -5, 1)), 6, 1).Move(-18, 0, 0));
        foreach (var (z, y) in new[] { (-46f, -22f), (76f, -27f), (166f, -26f) }) gun.Add(Steel, Pin(z, y, 2.7f, 33.6f, 8));
        gun.Seat(Steel, 70, 176, 33.4f).Trigger(Steel, 22, 82, -31, 26).Add("polymer", Fittings.Grip(-30, -122, 20, 40, 29));
        // The handguard ends at y = 8 while the silencer inside it has a radius of 18, so the tube
        // shows above it.
        gun.Add("polymer", Beam(4, new Slice(182, 38, -32, 6, 12, 4), new Slice(188, 42, -35, 8, 14, 4), new Slice(330, 42, -33, 8, 14, 4),
            new Slice(336, 38, -30, 6, 12, 4)));

        // The dip to 17.2 between 331 and 336 is a groove. At the front the profile turns inward
        // and back to 585, a blind mouth 12 mm deep. The disc from Hole serves as an outline here:
        // a collar 1 mm proud of the tube.
        gun.Add(Steel, Turned(0, 20, (0, 200), (17, 200), (18, 202), (18, 330), (17.2f, 331), (17.2f, 336), (18, 337), (18, 594),
            (16.5f, 597), (6, 597), (6, 585),
            (0, 585)), Upright(Hole(0, 0, 19, 18), 214, 12, 1)).Point("Muzzle", 0, 0, 597);
        // a saddle on the silencer bears the rear sight
        gun.Add(Steel, Plate(Outline((232, 10, 0), (300, 10, 0), (296, 32, 3), (240, 30, 4)), 22, 2)).Tangent(Steel, 228, 29, 58);
        // The foot starts at y = 14, well inside the round tube. At the post's edge, x = 6.5, the
        // tube is still 16.8 high, so a flat foot set on its top at 18 would leave gaps.
        gun.Add(Steel, Plate(Outline((536, 14, 0), (568, 14, 0), (560, 45, 3), (544, 45, 3)), 13, 1.5f)).Ears(Steel, 552, 58, hood: true);

        // a frame of bent tube that folds to the left
        gun.Add(Steel, Block(0, -10, -62, 28, 36, 14, 2), Pin(-62, -10, 5, 40, 10));
        // The tube starts and ends at z = -66, both times inside the hinge block, which hides its
        // open ends.
        gun.Add(Steel, Solids.Tube(Solids.Curve(3, new(0, -2, -66), new(0, -4, -150), new(0, -10, -268), new(0, -22, -277),
            new(0, -104, -279), new(0, -112, -270),
            new(0, -98, -240), new(0, -40, -110), new(0, -22, -66)), 5.4f, 8));
        // The pad closes around the upright run of the tube at z = -279, so it has to move with
        // those points of the curve.
        gun.Add("rubber", Beam(3, new Slice(-285, 24, -116, -12, 8, 8), new Slice(-274, 26, -118, -10, 8, 8)));

        gun.Magazine("polymer", 114, -18, 64, 112, 27, 7, 3, 2);
        gun.Bolt(112, 0, 84, 10.5f, 90).Add("parts", Rod(0, 0, 26, 5, 10, 2).Turn(0, 90, 0).Move(12, 4, 146));
        return gun.Case(120, 38.7f, 11.3f, 10).Point("Support", 0, -28, 262);
    }
}
