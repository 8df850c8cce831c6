/*
 * Builds a tracked troop carrier into a Coach, in millimetres with the front at +z and the right
 * at +x. Build sets up the running gear and the hull, takes flat faces from the upper hull to fix
 * parts on, then calls Deck, Stern and Turret and ends with seats and marks. Shapes go to
 * whichever piece the Coach has current: Deck and Stern count on that being Hull, while Turret
 * begins two pieces of its own and switches back. Positions are those in the whole vehicle;
 * Coach.Save makes them relative to their pieces.
 */
using static Lorvex.Art.Gear;
using static Lorvex.Art.Plating;

namespace Lorvex.Art;

/// <summary>A boat on belts that carries a squad: a nose like a chisel, a flat turret with a thin, long cannon.</summary>
static class Bmp
{
    const string Paint = "green";
    const float Aside = 1275;
    const float Belt = 300;
    /// <summary>
    /// The deck isn't level at this height: it is 1390 at z 1620, 1440 at z 300 and 1490 at the
    /// rear. Parts that lie on it correct for that, such as Top - 20 for the periscopes.
    /// </summary>
    const float Top = 1430;
    const float Front = 3290;
    const float Rear = -3330;
    const float Half = 1450;

    public static void Build(Coach car)
    {
        car.Mud = 1400;
        car.Running(new(Aside, Belt, 300, [.. Enumerable.Range(0, 6).Select(i => 2060f - i * 790)], new(2790, 760, 240),
            new(-2760, 700, 235), [1500, 0, -1500], 1090), Paint, 5,
            48);
        // the hull below, the wider one above the belts, the ribbed nose
        car.Add(Paint, Hull.Of((1060, 400), (1080, 1150), (Front - 80, 960), (Front - 90, 1060), (Rear + 20, 1060), (Rear + 20, 640),
            (Rear + 260, 400), (2350, 400)).Whole(14));
        // The first two pairs are half the width at a height, here 1540 at 1060 and 1190 at 1530;
        // the others go round the side view as (z, y).
        var upper = Hull.Of((Half + 90, 1060), (1190, Top + 100), (Front, 1030), (Front, 1060), (1620, Top - 40), (300, Top + 10),
            (Rear, Top + 60), (Rear - 60, 1030)).CutBoth(new(1380, 1060, 2500), new(1, 0.5f, 0.36f));
        car.Add(Paint, upper.Whole(16));
        // Faces are asked for by the way they look. The nose rises 330 over a length of 1670, so
        // it looks along about (0, 1, 0.2); the deck is almost level and needs hardly any z.
        var nose = upper.Side(0, 1, 0.25f);
        var side = upper.Side(1, 0.5f, 0);
        var deck = upper.Side(0, 1, -0.03f);
        for (var i = 0; i < 5; i++) car.Add(Paint, nose.Sheet(Rect(-1050 + i * 30, 2180 + i * 190, 1050 - i * 30, 2290 + i * 190, 10), -2,
            26, 9));
        car.Add(Paint, nose.Box(-1000, 1680, 420, 2110, 0, 20, 30, 6)).Add("iron",
            nose.Bolts(13, [.. Enumerable.Range(0, 8).Select(i => (-950f + i * 190, 2080f))]));
        car.Marked(false, side, -450, 1270, 340);
        // aprons over the belts, steps in them
        for (var i = 0; i < 5; i++) car.Both(Paint, Solids.Box(16, 240, 1160, 6).Move(Half + 40, 985, 2200 - i * 1180));
        car.Both(Paint, Flare([new(2950, 900), new(2900, 1050), new(Rear + 60, 1050), new(Rear, 900)], 1090, Half + 44, 10));
        foreach (var z in new[] { -1150f, -1850, -2550 })
            car.Both(Paint, side.Turned(z, 1290, 14, (80, -2), (74, 22), (40, 34), (0, 35)))
                .Both("black", side.Turned(z, 1290, 10, (30, 30), (26, 46), (0, 47)));
        car.Put(Spade(), -1370, 1310, 400, Rotations.Euler(0, 180, 58)).Put(Rope(13, new(1330, 1300, 1200), new(1390, 1210, 600),
            new(1350, 1290, -200), new(1390, 1210, -800)));

        Deck(car, deck);
        Stern(car);
        Turret(car);
        car.SeatFor(0, -560, Top - 440, 1330).SeatFor(1, -300, Top - 100, -180);
        // Even numbers sit on the left and odd ones on the right, all looking outwards. The
        // division drops its remainder, so seats pair up: 2 and 3 at z 500, 4 and 5 at -1300, 6
        // and 7 at -1860, 8 and 9 at -2420.
        for (var i = 2; i < 10; i++) car.SeatFor(i, i % 2 == 0 ? -420 : 420, 1080, i < 4 ? 500 : -1300 - (i - 4) / 2 * 560,
            yaw: i % 2 == 0 ? -90 : 90);
        // These repeat places from Deck and must move with them: the lamps' marks lie 60 ahead of
        // the lamps, the exhaust's within the grille.
        car.Mark("Lamp L", new(-1060, 1320, 2300)).Mark("Lamp R", new(1060, 1320, 2300)).Mark("Exhaust", new(900, Top + 40, 900), 90);
    }

    static void Deck(Coach car, Facet deck)
    {
        car.Put(Carrier.OpenHatch(240, Paint), -560, Top, 1330).Put(Cabins.Lid(240, Paint), -560, Top + 10, 560);
        foreach (var x in new[] { -760, -560, -360 }) car.Put(Periscope(140, Paint), x, Top - 20, 1620);
        // the engine lies to the right of the driver, its smoke leaves through a grille
        for (var i = 0; i < 9; i++) car.Add("black", deck.Box(180, 620 + i * 80, 1000, 660 + i * 80, -2, 8));
        // Painted bars stand 24 high against 8 for the black strips, so the strips look like gaps.
        for (var i = 0; i < 9; i++) car.Add(Paint, deck.Box(180, 660 + i * 80, 1000, 676 + i * 80, -2, 24, 0, 3));
        foreach (var x in new[] { -1060, 1060 })
            car.Put(Gear.Lamp(80), x, 1320, 2240).Add("iron", Pipe(8, 5, new(x - 110, 1180, 2300), new(x - 110, 1400, 2290),
                new(x + 110, 1400, 2290), new(x + 110, 1180, 2300)));
        foreach (var (x, z) in new[] { (-430, -1500), (430, -1500), (-430, -2350), (430, -2350) })
            car.Add(Paint, deck.Box(x - 330, z - 360, x + 330, z + 360, 0, 34, 40, 8))
                .Put(Handle(150, 36, 8), x, Top + 110, z - 240, Rotations.Euler(-90, 0, 0));
        car.Put(Roll(1200, 120), 0, Top + 90, -2900).Put(Bag(480, 300, 360), -800, Top + 80, -2900)
            .Put(Bag(430, 280, 330, "sack"), 820, Top + 80, -2930, Rotations.Euler(0, 40, 0))
            .Put(Crate(720, 230, 340), 780, Top + 70, -1850, Rotations.Euler(0, 88, 0)).Put(Antenna(2200, 4), 1020, Top, -1050);
    }

    static void Stern(Coach car)
    {
        // two thick doors that hold fuel
        foreach (var side in new[] { -1, 1 })
        {
            car.Add(Paint, Upright(Rect(side * 30, 700, side * 960, 1480, 70), Rear - 90, 150, 30),
                Upright(Rect(side * 160, 840, side * 820, 1330, 60), Rear - 176, 40, 14));
            // Hinges sit 25 outside the door's outer edge at 960 and the handle near the middle,
            // so the pair parts from the centre.
            car.Put(Hinge(160, 26), side * 985, 900, Rear - 110).Put(Hinge(160, 26), side * 985, 1300, Rear - 110)
                .Put(Handle(160, 50, 11), side * 130, 1180, Rear - 165, Rotations.Euler(0, 180, 90));
            car.Put(Gear.Light(110, 70, "tail lamp"), side * 1210, 1200, Rear - 70, Rotations.Euler(0, 180, 0))
                .Put(Hook(90), side * 900, 600, Rear + 20, Rotations.Euler(0, 180, 0));
            car.Add("periscope", Upright(Rect(side * 400, 1350, side * 560, 1410), Rear - 172, 12, 2));
        }
    }

    static void Turret(Coach car)
    {
        const float Middle = -260;
        var top = Top + 50;
        // This place is only the pivot. Shapes added from here on keep their vehicle coordinates,
        // and Save subtracts the pivot.
        car.Begin("TurretYaw", new(0, top, Middle));
        car.Add(Paint, Solids.Lathe(32, (1010, -40), (1010, 30), (990, 60), (660, 430), (620, 446), (0, 450)).Smooth(34).Turn(-90, 0, 0)
            .Move(0, top, Middle));
        car.Add(Paint, Hull.Of((250, top + 60), (200, top + 420), (Middle + 720, top + 50), (Middle + 1010, top + 110),
            (Middle + 960, top + 330), (Middle + 620, top + 430)).Whole(20));
        // two men side by side, sights before them, the rocket's rail between
        car.Put(Cabins.Lid(260, Paint), -310, top + 448, Middle - 60).Put(Carrier.OpenHatch(260, Paint), 330, top + 448, Middle - 60);
        foreach (var x in new[] { -430, -200, 220, 440 }) car.Put(Periscope(130, Paint), x, top + 430, Middle + 300);
        car.Put(Of(Paint, Box(-120, 0, -140, 120, 190, 130, 16)).With("periscope", Box(-80, 50, 126, 80, 150, 134, 2)), -300, top + 400,
            Middle + 420).Put(Gear.Lamp(90), 330, top + 520, Middle + 430);
        // Tube and rail belong to TurretYaw: they turn with the turret but don't follow the gun up
        // and down.
        car.Add("dark green", Solids.Lathe(14, (0, -560), (72, -556), (76, -480), (66, -470), (66, 480), (78, 490), (76, 560), (0, 562))
            .Smooth(40).Turn(-4, 0, 0).Move(0, top + 640, Middle + 60))
            .Add("iron", Rod(new(0, top + 450, Middle), new(0, top + 580, Middle + 20), 34),
                Box(-60, top + 560, Middle - 200, 60, top + 590, Middle + 260, 6));
        for (var i = 0; i < 6; i++)
        {
            var side = i % 2 == 0 ? -1 : 1;
            // Two tubes share a row, one on each side. Row 0 points 34 degrees outwards and row 2
            // points 52, each row further out and further back.
            var row = i / 2;
            var turn = Rotations.Euler(-32, side * (34 + row * 9), 0);
            car.Add("dark green", Solids.Lathe(10, (0, 0), (44, 0), (44, 230), (36, 230), (36, 180), (0, 180)).Smooth(40).Turn(turn)
                .Move(side * (700 + row * 50), top + 250, Middle + 430 - row * 110));
        }
        // TurretYaw has to begin before this. Save seeks the parent among the parts made so far,
        // and a parent that comes later would leave the gun hanging on the vehicle itself.
        car.Begin("TurretPitch", new(0, top + 230, Middle + 860), "TurretYaw");
        // The same place as the pivot above; were they to differ, the barrel would swing about a
        // point off its own axis.
        Vector3 from = new(0, top + 230, Middle + 860);
        car.Add("iron", Solids.Lathe(14, (0, 0), (86, 0), (84, 300), (54, 330), (50, 900), (34, 920), (30, 2160), (52, 2170), (54, 2380),
            (30, 2384), (18, 2300)).Smooth(40).Move(from),
            Solids.Lathe(8, (0, 100), (20, 100), (20, 380), (10, 384), (10, 560), (0, 560)).Smooth(40)
                .Move(from + new Vector3(150, 10, 0)));
        car.Add(Paint, Box(-130, top + 110, Middle + 820, 210, top + 350, Middle + 1040, 30));
        car.Begin("Hull");
        car.Mark("Muzzle", from + new Vector3(0, 0, 2390), on: "TurretPitch")
            .Mark("Grip", new(-300, top + 200, Middle + 100), on: "TurretPitch");
    }
}
