/*
 * Adds one of two tanks to the Coach it is given; both come from the same Build, and a Kind holds
 * the sizes and the choice between the two styles. Running gear, hull, fenders and engine deck go
 * to the body first. Turret then opens TurretYaw, hangs TurretPitch on it for the gun, and goes
 * back to "Hull" before its marks, so what is added between those calls moves with that part.
 * Lengths are reckoned from Front and Rear, heights from Top, so a changed row carries most
 * fittings along.
 */
using static Lorvex.Art.Gear;
using static Lorvex.Art.Plating;

namespace Lorvex.Art;

/// <summary>Low hulls on six wheels with a gun as long as the hull. What differs lies in a row for each.</summary>
static class Tanks
{
    /// <param name="Wheel">Radius of the road wheels; small ones of bare steel, or large ones with thick rubber.</param>
    /// <param name="Modern">Wedges before the turret and two red eyes beside the gun; else square boxes all over.</param>
    sealed record Kind(string Paint, float Wheel, float Tyre, int Ribs, float Front, float Rear, float Top, bool Modern);

    static readonly Kind kharkiv = new("olive", 282, 16, 0, 3240, -3260, 1370, false), tagil =
        new("green", 375, 62, 6, 3380, -3420, 1420, true);

    const float Ring = 1100;
    /// <summary>
    /// Middle of a track. With the 560 of Belt as its width it reaches from 1115 to 1675, between
    /// the hull's side at 1085 and the skirts at 1700; a wider one would cut into one of them.
    /// </summary>
    const float Aside = 1395;
    const float Belt = 560;

    public static void Kharkiv(Coach car) => Build(car, kharkiv);
    public static void Tagil(Coach car) => Build(car, tagil);

    static void Build(Coach car, Kind kind)
    {
        car.Mud = 1500;
        // Six wheels counted back from the first. The modern kind spaces them evenly by 855. The
        // other has 800 and a wider gap of 860 after the third, as the last three are all set back
        // by 60: 2340, 1540, 740, then -120, -920, -1720. The step must stay above twice the
        // wheel's radius, 750 for the large ones.
        var first = kind.Front - 900;
        float[] wheels =
            [.. Enumerable.Range(0, 6).Select(i => first - i * (kind.Modern ? 855 : 800) - (kind.Modern ? 0 : i > 2 ? 60 : 0))];
        car.Running(new(Aside, Belt, kind.Wheel, wheels, new(kind.Rear + 520, 690, 300), new(kind.Front - 330, 690, 270), kind.Modern
            ? [1200, -200, -1600]
            : [1500, 500, -600, -1700], 1130), kind.Paint, kind.Ribs, kind.Tyre);
        Body(car, kind);
        Fenders(car, kind);
        Engine(car, kind);
        Turret(car, kind);
        car.SeatFor(0, 0, kind.Top - 420, 1780).SeatFor(1, -420, kind.Top + 180, -100)
            .SeatFor(2, 420, kind.Top + 180, -250);
        car.Mark("Lamp L", new(-800, 1330, kind.Front - 560)).Mark("Lamp R", new(800, 1330, kind.Front - 560))
            .Mark("Exhaust", new(-1500, 1200, kind.Rear + 900), -90);
    }

    static void Body(Coach car, Kind kind)
    {
        var hull = Hull.Of((1050, 470), (1085, kind.Top), (kind.Front, 960), (kind.Front - 60, 1010), (kind.Front - 1130, kind.Top),
            (kind.Rear, kind.Top),
            (kind.Rear - 30, 1000), (kind.Rear + 330, 470), (kind.Front - 640, 470));
        car.Add(kind.Paint, hull.Whole(14));
        // The direction has to fit the sloping front, not the flat roof. The slope rises 360 over
        // 1070 on one kind and 410 over 1070 on the other, so it leans ahead by 0.34 or 0.38 for
        // each 1 up. If Front or Top change much, look at this again.
        var slope = hull.Side(0, 1, 0.33f);
        // bricks of explosive on the slope, between them hooks and lamps; the board against waves
        for (var row = 0; row < (kind.Modern ? 3 : 4); row++)
            for (var i = -4; i < 4; i++)
            {
                // Rows start 180 behind the nose and leave a gap of 16: 262 deep in steps of 278,
                // or 196 in steps of 212. Eight columns reach from -976 to 976, even on both
                // sides. The last row ends about 1000 behind the nose, short of the slope's upper
                // edge at 1130, so another row would hang over it.
                var (deep, z) = (kind.Modern ? 262 : 196, kind.Front - 180 - row * (kind.Modern ? 278f : 212));
                car.Add(kind.Paint, slope.Box(i * 246 + 8, z - deep, i * 246 + 238, z, 6, kind.Modern ? 76 : 64, 12, 7));
                car.Add("iron", slope.Turned(i * 246 + 123, z - deep / 2, 6, (14, 60), (12, kind.Modern ? 84 : 72),
                    (0, kind.Modern ? 85 : 73)));
            }
        car.PutBoth(Hook(90), 780, 760, kind.Front - 120).Add(kind.Paint, Box(-1000, 930, kind.Front - 10, 1000, 990, kind.Front + 16, 6));
        foreach (var x in new[] { -800, 800 })
            car.Put(Gear.Lamp(86), x, 1330, kind.Front - 620).Add("iron", Pipe(9, 5, new(x - 130, 1160, kind.Front - 560),
                new(x - 130, 1400, kind.Front - 560), new(x + 130, 1400, kind.Front - 560), new(x + 130, 1160, kind.Front - 560)),
                Box(x - 50, 1150, kind.Front - 700, x + 50, 1260, kind.Front - 620, 5));
        // the driver sits in the middle, his hatch stands open
        car.Put(Carrier.OpenHatch(240, kind.Paint), 0, kind.Top, 1790).Put(Periscope(190, kind.Paint), 0, kind.Top - 4, 2080);
    }

    static void Fenders(Coach car, Kind kind)
    {
        // Boxes and aprons are laid from here towards the rear until z passes a limit near the
        // end, so their number follows from the hull's length. With these sizes there are six
        // boxes on either kind. Each box is 890 long in a step of 940, and the margin of 700 keeps
        // the last one on the fender.
        var front = kind.Front - 30;
        var rear = kind.Rear - 60;
        car.Both(kind.Paint, Flare([new(front + 60, 900), new(front - 20, 1110), new(front - 160, 1215), new(rear + 80, 1215),
            new(rear, 1100), new(rear - 20, 960)], 1060, 1690, 8));
        // boxes and tanks along them
        for (var (i, z) = (0, front - 760f); z > rear + 700; z -= 940, i++)
            car.Both(kind.Paint, Box(1110, 1218, z - 890, 1640, i % 2 == 0 ? 1440 : 1470, z, 26),
                Box(1120, i % 2 == 0 ? 1440 : 1470, z - 870, 1630, i % 2 == 0
                ? 1456 : 1486, z - 20, 6)).Both("iron", Box(1636, 1380, z - 700, 1656, 1450, z - 640, 4),
                    Box(1636, 1380, z - 260, 1656, 1450, z - 200, 4));
        // aprons of rubber, the first ones with armour on them
        for (var (i, z) = (0, front - 140f); z > rear + 900; z -= 800, i++)
        {
            // The tilt goes through -1, 0 and 1 degrees and every other apron hangs 8 lower, so
            // the row doesn't look like one straight board. Being 780 long in steps of 800, they
            // leave a slit of 20.
            car.Both("rubber skirt", Solids.Box(14, 520, 780, 3).Turn(0, i % 3 - 1, 0).Move(1700, 960 - i % 2 * 8, z - 390));
            if (i < (kind.Modern ? 3 : 4))
                for (var half = 0; half < 2; half++)
                {
                    car.Both(kind.Paint, Solids.Box(56, 400, 360, 9).Move(1738, 1000, z - 200 - half * 386))
                        .Both("iron", Solids.Cylinder(13, 20, 6, 1).Turn(0, 90, 0).Move(1768, 1130, z - 200 - half * 386),
                            Solids.Cylinder(13, 20, 6, 1).Turn(0, 90, 0).Move(1768, 870, z - 200 - half * 386));
                }
        }
    }

    static void Engine(Coach car, Kind kind)
    {
        var top = kind.Top;
        var rear = kind.Rear;
        car.Add(kind.Paint, Box(-1020, top, rear + 40, 1020, top + 34, rear + 1460, 10));
        // Slats 28 wide in steps of 62. They start 6 below the top of the deck plate, so no gap
        // shows under them.
        for (var i = 0; i < 11; i++) car.Both("black", Box(120, top + 28, rear + 140 + i * 62, 940, top + 40, rear + 168 + i * 62, 2));
        car.Both(kind.Paint, Box(160, top + 30, rear + 900, 900, top + 70, rear + 1380, 16))
            .PutBoth(Handle(150, 36, 8), 500, top + 70, rear + 1140, Rotations.Euler(-90, 0, 0));
        // the pipe to go under water, two barrels, a log behind
        car.Put(Of(kind.Paint, Solids.Lathe(14, (0, -1000), (120, -995), (120, 1000), (0, 1002)).Smooth(40).Turn(0, 90, 0)).With("iron",
            Solids.Lathe(14, (127, -620), (127, -580)).Turn(0, 90, 0), Solids.Lathe(14, (127, 580), (127, 620)).Turn(0, 90, 0)), 0,
            top + 160, rear + 20);
        foreach (var x in new[] { -560, 560 })
            car.Put(Of(kind.Paint, Solids.Lathe(18, (0, -440), (270, -436), (286, -420), (286, -150), (298, -140), (286, -130), (286, 130),
                (298, 140), (286, 150), (286, 420), (270, 436), (0, 440)).Smooth(40).Turn(0, 90, 0))
                .With("iron", Rod(new(-260, 0, 0), new(-260, -120, 330), 22), Rod(new(260, 0, 0), new(260, -120, 330), 22)), x,
                top - 60, rear - 330);
        car.Put(Of("bark", Solids.Lathe(12, (0, -1350), (105, -1340), (110, -300), (98, 500), (106, 1340), (0, 1350)).Smooth(50)
            .Turn(0, 90, 0)), 0, 880, rear - 130);
        car.Put(Rope(15, new(-900, top + 60, rear + 1300), new(-700, top + 50, rear + 800), new(-860, top + 50, rear + 300),
            new(-300, top + 50, rear + 90), new(420, top + 52, rear + 110)));
        car.PutBoth(Hook(100), 800, 700, rear - 20, Rotations.Euler(0, 180, 0))
            .PutBoth(Gear.Light(130, 70, "tail lamp"), 1250, 1130, rear - 80, Rotations.Euler(0, 180, 0));
        // The exhaust is on the left side only, hence Add and not Both. The "Exhaust" mark in
        // Build is placed to match and has to move with it.
        car.Add("burnt", Box(-1690, 1230, rear + 760, -1500, 1400, rear + 1280, 14));
    }

    static void Turret(Coach car, Kind kind)
    {
        const float Middle = 60;
        var (top, high) = (kind.Top, kind.Modern ? 800f : 760);
        car.Begin("TurretYaw", new(0, top, Middle));
        car.Add(kind.Paint, Solids.Lathe(32, (0, -20), (Ring, -20), (Ring + 20, 60), (0, 62)).Smooth(40).Turn(-90, 0, 0)
            .Move(0, top, Middle));
        // a cast or welded body, as seen from above: blunt ahead, drawn in behind
        var body = Hull.Of((1330, top + 50), (1010, top + high), (Middle + 1080, top + 60), (Middle + 1180, top + 200),
            (Middle + 760, top + high - 40), (Middle - 900, top + high), (Middle - 1420, top + high - 150), (Middle - 1500, top + 120),
            (Middle - 1380, top + 60));
        // These cuts take the corners off the plain body and have to come before Whole makes a
        // shape of it; the sign below also looks for a side as it is after them.
        body.CutBoth(new(560, top + 200, Middle + 1130), new(1, 0.35f, 0.95f))
            .CutBoth(new(1230, top + 200, Middle - 350), new(1, 0.3f, -0.42f))
            .CutBoth(new(1230, top + 200, Middle + 350), new(1, 0.3f, 0.2f));
        car.Add(kind.Paint, body.Whole(46, 2));

        car.Marked(!kind.Modern, body.Side(1, 0.3f, -0.2f), Middle - 560, top + 420, 420, 2);
        // armour that was hung on later
        foreach (var side in new[] { -1, 1 })
            for (var i = 0; i < 4; i++)
            {
                var turn = Rotations.Euler(0, side * (24 + i * (kind.Modern ? 15 : 17)), 0);
                // Blocks stand in a fan around the turret's axis. The `- i * 24` belongs to the
                // older kind alone: its radius goes 1350, 1326, 1302, 1278, while the modern one
                // keeps 1330. The first modern block, at 24 degrees, comes to x 541, z 1275. Each
                // is drawn round its own origin, so it is turned first and then moved; the other
                // way round it would be swung off its place.
                var at = new Vector3(0, top, Middle) + turn * new Vector3(0, 0, kind.Modern ? 1330 : 1350 - i * 24);
                car.Add(kind.Paint, (kind.Modern
                    ? Hull.Of((178, 110), (158, 620), (210, 330), (190, 380), (-330, 700), (-330, 630), (60, 300), (-170, 120), (-140, 90))
                        .Whole(12)
                    : Hull.Of((188, 120), (178, 620), (60, 130), (60, 420), (-120, 640), (-330, 650), (-330, 130)).Whole(12)).Turn(turn)
                        .Move(at));
                if (!kind.Modern) car.Add("iron", Solids.Cylinder(15, 20, 6, 1).Turn(turn).Move(at + turn * new Vector3(90, 280, 62)),
                    Solids.Cylinder(15, 20, 6, 1)
                    .Turn(turn).Move(at + turn * new Vector3(-90, 280, 62)));
            }
        if (kind.Modern)
            foreach (var x in new[] { -640, 640 })
                car.Put(Of("black", Box(-170, -130, -130, 170, 130, 120, 20))
                    .With("red eye", Solids.Lathe(18, (118, 118), (112, 132), (0, 134)).Smooth(40))
                    .With("iron", Solids.Lathe(18, (118, 116), (136, 118), (134, 140), (118, 142)).Smooth(40)), x,
                    top + 420, Middle + 1250);

        // smoke on both sides, boxes behind
        for (var i = 0; i < 6; i++)
            foreach (var side in new[] { -1, 1 })
            {
                // Two rows of three: i % 3 is the place in the row and turns the tube further
                // outwards, 40, 49, 58 degrees, while i / 3 is the row. That division drops the
                // remainder, so the heights are 330 and 435 and nothing between.
                var turn = Rotations.Euler(-35, side * (40 + i % 3 * 9), 0);
                car.Add("dark green", Solids.Lathe(10, (0, 0), (44, 0), (44, 230), (36, 230), (36, 180), (0, 180)).Smooth(40).Turn(turn)
                    .Move(side * (1130 - i % 3 * 26), top + 330 + i / 3 * 105, Middle + 90 - i % 3 * 120));
            }
        car.Both(kind.Paint, Solids.Box(420, 330, 640, 26).Turn(0, -28, 0).Move(980, top + 360, Middle - 980))
            .Add(kind.Paint, Box(-620, top + 220, Middle - 1790, 620, top + 560, Middle - 1430, 24));
        car.Put(Roll(1150, 120), 0, top + 556, Middle - 1610).Put(Bag(430, 300, 330, "sack"), 1000, top + 525, Middle - 1000,
            Rotations.Euler(0, 60, 0));

        // the gunner's hatch to the left, the commander's cupola to the right with its machine gun
        car.Put(Cabins.Lid(270, kind.Paint), -440, top + high - 12, Middle - 260)
            .Put(Periscope(170, kind.Paint), -440, top + high - 8, Middle + 90);
        car.Put(Of(kind.Paint, Solids.Lathe(22, (350, -30), (340, 120), (300, 150), (290, 150)).Smooth(40).Turn(-90, 0, 0)), 440, top
            + high, Middle - 260)
            .Put(Carrier.OpenHatch(270, kind.Paint), 440, top + high + 130, Middle - 260);
        // Periscopes on a circle of 320 around the cupola, each turned the way it stands out. At
        // 50 degrees that is 245 to the right of the cupola's middle and 206 ahead of it.
        foreach (var yaw in new[] { -50, 0, 50 })
            car.Put(Periscope(130, kind.Paint), 440 + MathF.Sin(yaw * Angles.ToRadians) * 320, top + high + 90, Middle - 260
                + MathF.Cos(yaw * Angles.ToRadians) * 320,
                Rotations.Euler(0, yaw, 0));
        car.Put(Of(kind.Paint, Box(-160, 0, -220, 160, 250, 200, 18)).With("periscope", Box(-110, 70, 196, 110, 200, 206, 2)), -470, top
            + high - 50, Middle + 400);
        car.Put(Guns.Degtyarev(near: false).Scale(0.92f), 560, top + high + 330, Middle + 60)
            .Add("iron", Rod(new(560, top + high + 120, Middle + 20), new(560, top + high + 310, Middle + 60), 34));
        car.Put(Antenna(2100, 4), -880, top + high - 90, Middle - 900);

        car.Begin("TurretPitch", new(0, top + 370, Middle + 900), "TurretYaw");
        // From the pivot to the muzzle, which so lies at z 960 + 5150 = 6110. The barrel's outline
        // turns inwards there and runs back 400 at radius 62, which makes a real hole with a
        // floor. Rings nearer the breech have fixed places and don't follow a change of Length.
        const float Length = 5150;
        // The same point as the pivot given to TurretPitch. Keep them equal, or the gun would
        // swing about a point beside its own root when it is raised.
        Vector3 from = new(0, top + 370, Middle + 900);
        car.Add(kind.Paint, Solids.Lathe(20, (0, -100), (210, -100), (200, 260), (150, 340), (118, 360), (112, 1300), (102, 1310),
            (100, 2500), (140, 2520), (142, 3260), (100, 3290), (96, 3320), (92, Length - 300), (96, Length - 290), (98, Length),
            (64, Length + 4), (62, Length - 400), (0, Length - 402)).Smooth(36).Move(from),
            Box(-260, top + 130, Middle + 850, 260, top + 610, Middle + 1130, 50));
        foreach (var z in new[] { 700f, 1900, 3900, 4500 })
            car.Add("iron", Solids.Lathe(18, (100, z), (124, z + 2), (124, z + 34), (100, z + 36)).Smooth(40).Move(from));
        car.Begin("Hull");
        // The hull is the open part again, so both marks name TurretPitch themselves; without that
        // they would stay behind when the gun moves.
        car.Mark("Muzzle", from + new Vector3(0, 0, Length), on: "TurretPitch")
            .Mark("Grip", new(-420, top + 300, Middle + 200), on: "TurretPitch");
    }
}
