/*
 * Models three shotguns, one method for each, with the numbers written straight into the calls
 * instead of a table. The order of calls matters: Begin chooses the group that later Add calls
 * join, so parts that travel with the bolt are added after it, and fixed ones before it or after a
 * return to Receiver. The two pump guns share Shell, which draws a cartridge under the Magazine
 * name, while Selfloader takes a real magazine. All hands the methods over uncalled.
 */
using static Lorvex.Art.Metalwork;

namespace Lorvex.Art;

/// <summary>Twelve gauge: one pumped from the shoulder, one with two tubes behind the grip, one that loads itself.</summary>
static class Shotguns
{
    public static IEnumerable<Weapon> All =>
    [
        new("m890", Scripts.PumpAction, Pump),
        new("ksg12", Scripts.PumpAction, Twin),
        new("drake12", Scripts.Straight, Selfloader),
    ];

    /// <summary>With a tube there is no magazine to change: the shell that lies in the open port stands for it.</summary>
    static Workpiece Shell(this Workpiece gun, float z, float y)
    {
        // Brass from z to z + 11 and red up to z + 62 make the length of 62 that both callers pass
        // to Case. The group stays on Magazine afterwards, so a caller with more to add must call
        // Begin again.
        gun.Begin("Magazine").Add("shell red", Rod(y, z + 11, z + 62, 10, 12, 1)).Add("brass", Rod(y, z, z + 11, 10.8f, 12, 1));
        return gun.Shaft(z + 31, y + 12, 72, 24);
    }

    static Workpiece Pump()
    {
        const string Steel = "phosphate";
        const string Furniture = "polymer";
        var gun = new Workpiece { Bore = 42 };
        gun.Ported(Steel, Outline((38, -44, 5), (60, -48, 3), (214, -48, 3), (232, -40, 5), (232, 14, 4), (62, 16, 10), (30, 2, 10)),
            34, 4, 168, 0, 72, 18);
        gun.Add(Steel, Pipe(0, 228, 738, 11.4f, 9.2f), Rod(-29, 228, 706, 12.4f, 14), Rod(-29, 704, 722, 13.6f, 14, 2),
            Block(0, -15, 700, 12, 12, 16, 1)).Point("Muzzle", 0, 0, 738);
        foreach (var z in new[] { 74f, 128 }) gun.Add("parts", Pin(z, -32, 3, 34.6f, 8));
        gun.Trigger("polymer", 44, 112, -46, 26, 12);
        // stock with a wrist that the whole hand closes around
        gun.Add(Furniture, Beam(4, new Slice(-268, 40, -134, -16, 13, 14), new Slice(-200, 39, -114, -13, 15, 16),
            new Slice(-110, 37, -86, -12, 16, 16),
            new Slice(-40, 34, -66, -14, 16, 14), new Slice(10, 34, -53, -8, 15, 12), new Slice(42, 33, -45, 4, 10, 9)));
        gun.Add("rubber", Beam(3, new Slice(-290, 39, -136, -15, 13, 14), new Slice(-266, 41, -136, -14, 14, 15)));
        // Has to come before the forend: Bolt makes its group the current one, and the forend and
        // bars below must land in it.
        gun.Bolt(168, 0, 96, 13, 90);
        // the forend with its grooves and bars: whoever moves it moves the bolt
        var slices = new List<Slice> { new(318, 40, -48, -9, 14, 9), new(324, 44, -51, -8, 16, 10) };
        // Nine passes, z from 346 to 474. Four slices cut a groove: 45 wide at z, 42 from z + 2 to
        // z + 6, 45 again at z + 8, then a plain ridge up to the next z. Slices must keep rising;
        // the last, at 482, stays behind the closing ones at 500.
        for (var z = 346f; z < 478; z += 16)
            slices.AddRange([new(z, 45, -51.5f, -8, 16, 10), new(z + 2, 42, -50, -9, 15, 9), new(z + 6, 42, -50, -9, 15, 9),
                new(z + 8, 45, -51.5f, -8, 16, 10)]);
        gun.Add(Furniture, Beam(3, [.. slices, new(500, 44, -51, -8, 16, 10), new(506, 40, -48, -9, 14, 9)]))
            .Add("bright", Both(Block(13, -27, 276, 2.4f, 8, 90, 0)));
        // shells in a saddle on the left
        gun.Begin("Receiver");
        // Back in the Receiver group, so saddle, rail and sights stay still while the forend
        // moves.
        gun.Add(Furniture, Block(-19, -12, 146, 5, 30, 122, 2));
        for (var i = 0; i < 6; i++) gun.Add("shell red", Rod(0, 0, 50, 10, 10, 1).Turn(-90, 0, 0).Move(-31, -34, 96 + i * 20))
            .Add("brass", Rod(0, 0, 11, 10.8f, 10, 1).Turn(-90, 0, 0).Move(-31, -42, 96 + i * 20));
        gun.Add(Steel, Rail(92, 212, 24, 12)).Peep(Steel, 104, 24, 46, 4.4f);
        gun.Add(Steel, Plate(Outline((686, 8, 0), (730, 8, 0), (726, 30, 2), (710, 34, 2)), 9, 1)).Ears(Steel, 718, 46, 8);
        gun.Shell(136, -36);
        return gun.Case(180, 62, 22, 20.4f, "shell red").Point("Support", 0, -46, 410);
    }

    static Workpiece Twin()
    {
        const string Body = "polymer";
        const string Steel = "phosphate";
        var gun = new Workpiece { Bore = 66 };
        // the shell of the stock holds the action
        gun.Add(Body, Plate(Outline((-262, -104, 6), (-214, -98, 8), (-156, -56, 12), (-42, -50, 6), (82, -50, 5), (104, -44, 6),
            (104, 16, 3), (-220, 18, 8), (-262, 12, 8)), 48, 7));
        gun.Add(Body, Both(Plate(Outline((-206, -40, 6), (60, -34, 4), (60, -22, 4), (-206, -22, 5)), 3, 1).Move(23.6f, 0, 0)),
            Both(Plate(Outline((-206, -12, 5), (60, -12, 4), (60, 4, 4), (-206, 4, 5)), 3, 1).Move(23.6f, 0, 0)));
        gun.Add("rubber", Beam(3, new Slice(-282, 42, -106, 12, 10, 10), new Slice(-260, 46, -108, 15, 11, 11)));
        gun.Trigger(Body, 24, 88, -48, 27, 14).Add(Body, Fittings.Grip(-46, -140, 17, 43, 33, -66));
        // barrel over two tubes side by side
        gun.Add(Steel, Pipe(0, 90, 398, 12, 9.2f), Both(Rod(-28, 90, 384, 12.4f, 14).Move(13, 0, 0)),
            Plate(Outline((366, -36, 3), (384, -36, 3), (384, 10, 3), (366, 10, 3)), 30, 3)).Point("Muzzle", 0, 0, 398);
        var slices = new List<Slice> { new(166, 54, -56, -10, 14, 7) };
        // The same groove as on Pump at a step of 17: eight passes, 180 to 299, with the last
        // slice at 308, behind the closing one at 322. The list is only gathered here and becomes
        // a beam once the Bolt group is open.
        for (var z = 180f; z < 300; z += 17)
            slices.AddRange([new(z, 57, -58, -9, 15, 8), new(z + 2, 53, -55.5f, -10, 14, 7), new(z + 7, 53, -55.5f, -10, 14, 7),
                new(z + 9, 57, -58, -9, 15, 8)]);
        gun.Add("anodised", Rail(-150, 350, 32, 12), Plate(Sharp((100, 8), (350, 8), (350, 18), (100, 18)), 14, 0),
            Rail(190, 300, 66, 55).Turn(0, 0, 180));
        gun.Peep(Steel, -58, 32, 68).Post(Steel, 330, 32, 68);
        // loaded from below, behind the grip, where cases fall out too
        gun.Shell(-142, -40);
        // The group is opened by hand, without the Bolt helper, so the travel is set here too. It
        // must follow Shell, which left Magazine current.
        gun.Begin("Bolt").Add("bright", Plate(Outline((-140, 4, 1), (-70, 4, 1), (-70, 13, 1), (-140, 13, 1)), 46.6f, 1))
            .Number("BoltTravel", 60);
        gun.Add(Body, Beam(3, [.. slices, new(322, 54, -56, -10, 14, 7)]));
        // This gun has no Ported call, so EjectionPort is set by hand, at -54 under the stock.
        return gun.Case(-80, 62, 22, 20.4f, "shell red").Point("EjectionPort", 0, -54, -106).Point("Support", 0, -52, 244);
    }

    static Workpiece Selfloader()
    {
        const string Alloy = "anodised";
        const string Steel = "phosphate";
        var gun = new Workpiece { Bore = 62 };
        gun.Ported(Alloy, Outline((-40, -18, 2), (212, -18, 2), (212, 24, 3), (-40, 24, 3)), 38, 4, 132, 1, 84, 22);
        gun.Add(Alloy, Rail(-38, 210, 35, 22),
            Plate(Outline((-44, -16, 3), (-44, -30, 8), (-18, -44, 6), (76, -45, 2), (82, -64, 3), (186, -64, 3),
                (194, -40, 8), (210, -16, 4)), 32, 3));
        foreach (var (z, y) in new[] { (-28f, -22f), (198f, -24f), (24f, -30f), (54f, -28f) }) gun.Add(Steel, Pin(z, y, 3, 33.5f, 8));
        gun.Trigger(Alloy, 27, 82, -43, 24, 13).Add("polymer", Fittings.Grip(-41, -132, 23, 42, 30, -62))
            .SlidingStock("polymer", Alloy, -46, -284, 0);
        Vector2[][] slots = [.. Enumerable.Range(0, 5).Select(i => Slot(244 + i * 46, 272 + i * 46, 6, 9))];
        gun.Add("green", Plate(Outline((212, -28, 0), (476, -28, 0), (476, 24, 0), (212, 24, 0)), 46, 8, slots))
            .Add(Alloy, Rail(214, 474, 35, 22), Rail(330, 470, 37, 26).Turn(0, 0, 180));
        // The sleeve starts 2 inside the barrel's end, and its profile comes back 14 from the face
        // to form a bore of radius 9.4.
        gun.Add(Steel, Rod(0, 206, 590, 12, 14))
            .Add(Steel, Turned(0, 12, (0, 588), (14.5f, 588), (14.5f, 640), (13, 644), (9.4f, 644), (9.4f, 630), (0, 630)));
        // The strips reach 15 from the axis, half a unit beyond the sleeve's 14.5. Sixty degrees
        // is two sides of its twelve, so the six meet it alike.
        for (var i = 0; i < 6; i++) gun.Add("rubber", Block(0, 14, 616, 4, 2, 30, 0).Turn(0, 0, i * 60));
        gun.Point("Muzzle", 0, 0, 644).Peep(Steel, -22, 35, 70).Post(Steel, 452, 35, 70);
        gun.Magazine("polymer", 134, -44, 82, 176, 29, 7, 3, 3);
        // The pair 132, 1 is the one given to Ported above; change them together or the bolt
        // leaves its port.
        gun.Bolt(132, 1, 108, 14, 90);
        return gun.Case(150, 62, 22, 20.4f, "shell red").Point("Support", 0, -30, 310);
    }
}
