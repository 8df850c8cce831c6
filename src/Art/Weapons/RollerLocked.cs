/*
 * Models two guns with one method. Gun measures most parts from the row's places along the bore,
 * so moving Well carries the port, magazine, bolt and case with it, while Small picks between two
 * sets of proportions, handguards, muzzles and magazines. Heights count from the bore axis. The
 * method fills a single Workpiece from receiver to stock, then adds magazine and bolt and returns
 * it; All only hands that work over as a delegate.
 */
using static Lorvex.Art.Metalwork;

namespace Lorvex.Art;

/// <summary>
/// Pressed from sheet, cocked by a handle in the tube above the barrel: a battle rifle and the submachine gun that grew from it.
/// </summary>
static class RollerLocked
{
    /// <summary>Magazine, front end of the receiver, handguard, front sight and muzzle along the bore.</summary>
    sealed record Row(string Id, float Well, float Receiver, float Guard, float Sight, float Muzzle, float Butt,
        string Furniture, bool Small);

    /// <summary>
    /// Along the bore the places must rise from Well through Receiver, Guard and Sight to Muzzle,
    /// with Butt negative behind them; otherwise slices and outlines below run backwards.
    /// </summary>
    static readonly Row[] rows =
    [
        new("g3", 168, 236, 470, 640, 712, -313, "olive", false),
        new("mp5", 112, 172, 322, 352, 378, -300, "polymer", true),
    ];

    public static IEnumerable<Weapon> All => rows.Select(row => new Weapon(row.Id, Scripts.Slapped, () => Gun(row)));

    const float Tube = 25;
    const float SightLine = 60;

    static Workpiece Gun(Row row)
    {
        const string Steel = "enamel";
        var gun = new Workpiece { Bore = 62 };
        var well = row.Well;
        var front = row.Receiver;

        // a box below, round above; ribs run along the sides
        gun.Ported(Steel, Outline((-66, -22, 2), (front, -22, 2), (front, 14, 2), (-66, 14, 2)), 34, 2.5f, well + 8, 2,
            row.Small ? 40 : 64, 13);
        // The round top starts at 10 and the box ends at 14, so they overlap by 4 and no slit
        // opens. The second beam is a cap, 3 wider, that covers the rear end.
        gun.Add(Steel, Beam(4, new Slice(-66, 33, 10, 37, 0, 14), new Slice(front, 33, 10, 37, 0, 14)),
            Beam(4, new Slice(-70, 36, -24, 38, 4, 15), new Slice(-58, 36, -24, 38, 4, 15)));
        gun.Add(Steel, Both(Beam(2, new Slice(-50, 3, 15, 20, 1.4f, 17), new Slice(front - 26, 3, 15, 20, 1.4f, 17))),
            Both(Plate(Outline((-40, -16, 2), (well - 50, -16, 2), (well - 50, -9, 2), (-40, -9, 2)), 2.4f, 0.8f).Move(17, 0, 0)));
        gun.Seat(Steel, well - 24, front - 8, 37.4f);
        // the well
        var depth = row.Small ? 44f : 84;
        gun.Add(Steel, Plate(Outline((well - depth / 2, -50, 1), (well + depth / 2, -50, 1), (well + depth / 2 + 3, -16, 3),
            (well - depth / 2 - 3, -16, 3)), row.Small ? 29 : 32, 1.4f));
        gun.Add(Steel, Plate(Outline((well - depth / 2 - 16, -48, 2), (well - depth / 2 - 4, -48, 1), (well - depth / 2 - 4, -24, 0),
            (well - depth / 2 - 12, -24, 2)), 10, 1));

        // grip frame with the selector
        gun.Add(row.Furniture == "olive" ? "polymer" : row.Furniture,
            Plate(Outline((-62, -20, 2), (-62, -30, 6), (-26, -42, 8), (28, -44, 2), (78, -44, 4), (84, -20, 2)), 30, 2.4f));
        gun.Trigger("polymer", 24, 78, -42, 25, 13).Add("polymer", Fittings.Grip(-38, -130, 22, 41, 31, -62));
        gun.Add("parts", Both(Plate(Outline((-2, -36, 3), (4, -36, 3), (24, -28, 2), (23, -24, 2), (2, -28, 3), (-2, -30, 2)), 3, 0.8f)
            .Move(16.4f, 0, 0)), Pin(70, -29, 3, 32, 8));

        // the tube with its handle at the left, barrel, handguard
        var end = row.Sight + 8;
        gun.Add(Steel, Rod(Tube, front - 6, end, 11, 14),
            Plate(Outline((row.Guard - 40, Tube + 6, 0), (end - 34, Tube + 6, 0), (end - 34, Tube + 9, 0), (row.Guard - 40, Tube + 9, 0)),
                6, 0));
        // Turned by -68 degrees, the rod of 34 reaches about 31.5 to the left and 12.7 forward.
        // Starting at -9, it is rooted inside the tube of radius 11.
        gun.Add("polymer", Rod(0, 0, 34, 6, 10, 2).Turn(0, -68, 0).Move(-9, Tube + 3, row.Guard + (row.Small ? -10 : 42)));
        // The front plate hides a joint on the small gun: the barrel ends at 348 and the muzzle
        // sleeve starts at 358, both within the plate's 342 to 363.
        gun.Add(Steel, Rod(0, front - 4, row.Muzzle - 30, row.Small ? 8.5f : 9, 12),
            Plate(Outline((end - 18, -12, 3), (end + 3, -12, 3), (end + 3, Tube + 2, 0), (end - 18, Tube + 2, 0)), 17, 2));
        if (row.Small) gun.Add(row.Furniture, Beam(4, new Slice(front, 42, -30, 14, 12, 5), new Slice(front + 8, 48, -34, 16, 16, 6),
            new Slice(row.Guard - 60, 52, -38, 16, 18, 6), new Slice(row.Guard - 12, 50, -37, 16, 17, 6),
                new Slice(row.Guard, 44, -32, 13, 14, 5)));
        else
        {
            gun.Add(row.Furniture, Beam(4, new Slice(front, 40, -30, 13, 12, 5), new Slice(front + 6, 44, -33, 15, 14, 6),
                new Slice(row.Guard - 8, 42, -31, 15, 14, 6),
                new Slice(row.Guard, 38, -28, 13, 12, 5)));
            // From 266 in steps of 22 while below 440: eight pairs, the last at 420.
            for (var z = front + 30; z < row.Guard - 30; z += 22) gun.Add("rubber", Both(Block(21.2f, -8, z, 1.8f, 16, 8, 0)));
        }
        if (row.Small)
            gun.Add(Steel, Turned(0, 14, (0, end - 2), (9, end - 2), (9, row.Muzzle - 3), (7.6f, row.Muzzle),
                (4.6f, row.Muzzle), (4.6f, row.Muzzle - 12),
            (0, row.Muzzle - 12)), Both(Block(9, 0, row.Muzzle - 12, 3, 4, 6, 0))).Point("Muzzle", 0, 0, row.Muzzle);
        else gun.Birdcage(Steel, row.Muzzle - 46, row.Muzzle);

        // a hooded post, a drum with holes
        gun.Add(Steel, Upright(Hole(0, SightLine, 13, 18), row.Sight - 4, 14, 1, Hole(0, SightLine, 10.6f, 18)),
            Block(0, Tube + 14, row.Sight - 4, 14, 14, 14, 1));
        // The profile gives radius and height; the turn stands its axis upright, so the tip ends
        // at SightLine, in the middle of the hood.
        gun.Add(Steel, Solids.Lathe(8, (0, SightLine - 13), (2.6f, SightLine - 13), (1.4f, SightLine - 8), (1.4f, SightLine),
            (0, SightLine)).Turn(-90, 0, 0)
            .Move(0, 0, row.Sight - 4)).Point("FrontSight", 0, SightLine, row.Sight - 4);
        var rear = row.Small ? 14f : 30;
        gun.Add(Steel, Block(0, 41.5f, rear, 22, 13, 34, 1.5f), Both(Block(10.4f, 50, rear, 3, 12, 22, 1)));
        // The disc's centre sits 3 below the sight line but its hole lies on it, so the view
        // through it meets the tip of the post.
        gun.Add("parts", Upright(Hole(0, SightLine - 3, 11, 24), rear, 5, 0.8f, Hole(0, SightLine, 4.2f, 20)))
            .Point("RearSight", 0, SightLine, rear);

        gun.Stock(row.Furniture, -70, row.Butt, 36, 56, 22, -104, 38);
        // Depth and width must stay under the well's: 38 by 23 goes into 44 by 29, and 76 by 26
        // into 84 by 32.
        if (row.Small) gun.Magazine("phosphate", well, -30, 38, 206, 23, 22, 2, 1);
        else gun.Magazine("phosphate", well, -30, 76, 124, 26, 5, 2, 3);
        gun.Bolt(well + 8, 4, row.Small ? 62 : 96, 11.5f, row.Small ? 60 : 100, "parts");
        gun.Case(well + 14, row.Small ? 19 : 51, row.Small ? 10 : 12, row.Small ? 9.6f : 8.4f);
        // The point has to fall under the handguard: 235 lies between 172 and 322, 330 between 236
        // and 470.
        return gun.Point("Support", 0, -30, row.Small ? 235 : 330);
    }
}
