/*
 * Builds an eight-wheeled troop carrier into a Coach, painted as the caller asks. Build makes
 * three hull bodies and passes the upper one to Sides, Bow and Stern, which fix their parts to its
 * sloping faces; Deck and Turret measure from Roof instead. Wheels and their links follow, then
 * Crew adds seats and marks. Turret changes the Coach's current piece and must hand it back as
 * Hull, since Build goes on adding shapes after it. OpenHatch is shared with Bmp.
 */
using static Lorvex.Art.Gear;
using static Lorvex.Art.Plating;

namespace Lorvex.Art;

/// <summary>Eight wheels below a boat: the armoured personnel carrier with a small turret.</summary>
static class Carrier
{
    const float Tyre = 560;
    /// <summary>
    /// Measured from the middle to one wheel, not from wheel to wheel: the wheels of an axle stand
    /// 2410 apart.
    /// </summary>
    const float Track = 1205;
    /// <summary>
    /// Upper and lower hull are both 1440 to a side at this height, which closes the seam between
    /// them.
    /// </summary>
    const float Waist = 1300;
    const float Half = 1440;
    const float Roof = 1960;

    /// <summary>
    /// From front to rear; the index plus one is the wheel's number. The widest gap, 1600, is in
    /// the middle, where the side door is.
    /// </summary>
    static readonly float[] axles = [2200, 830, -770, -2200];

    public static void Build(Coach car, string paint)
    {
        car.Mud = 1500;
        var upper = Hull.Of((Half, Waist), (1050, Roof), (3800, 1235), (3760, 1330), (2480, 1880), (2230, Roof), (-2450, Roof),
            (-3560, 1790),
            (-3800, 1330), (-3760, 1235)).CutBoth(new(Half, Waist, 2350), new(1, 0.3f, 0.24f))
                .CutBoth(new(Half, Waist, -3100), new(1, 0.3f, -0.3f));
        car.Add(paint, upper.Whole(16));
        // Its cuts go through the same points as those of the upper hull, with the same x and z in
        // their directions, so both bodies narrow along one line at the waist: at z 3740 each is
        // about 1106 to a side. Change a cut here and its partner above must follow.
        car.Add(paint, Hull.Of((1120, 1000), (Half, Waist), (3300, 880), (3790, 1235), (3740, Waist), (-3740, Waist), (-3790, 1235),
            (-3560, 960), (-3300, 900)).CutBoth(new(Half, Waist, 2350), new(1, -0.2f, 0.24f))
            .CutBoth(new(Half, Waist, -3100), new(1, -0.2f, -0.3f)).Whole(12));
        car.Add(paint, Hull.Of((800, 470), (850, 1100), (3000, 520), (3500, 1050), (-3500, 1050), (-3350, 560), (-3100, 470), (2700, 470))
            .Whole(16));
        Sides(car, paint, upper);
        Bow(car, paint, upper);
        // The roof is level from z 2230 to -2450, so Deck needs no face from the hull and puts its
        // things straight on Roof.
        Deck(car, paint);
        Stern(car, paint, upper);
        Turret(car, paint);
        for (var axle = 0; axle < 4; axle++)
        {
            // Only the first axle runs this function. Axle finds the wheel that is already there
            // by its name, and the other seven take over its mesh, the right ones turned half
            // round.
            car.Axle(axle + 1, Tyre, Track, axles[axle], () => Wheels.Tyre(Tyre, 350, 262, 22, 18, 28)
                .Add(Wheels.Rim(paint, 262, 350, 10, 0.3f, 0)));
            // Arms from the belly to the wheels. They go into Hull and not into the wheel's piece,
            // so they stay still while the wheel turns.
            car.Both("iron", Rod(new(820, 720, axles[axle]), new(1060, Tyre, axles[axle]), 60),
                Rod(new(830, 960, axles[axle] + 130), new(1010, 640, axles[axle] + 130), 42, 10));
        }
        Crew(car);
    }

    static void Sides(Coach car, string paint, Hull hull)
    {
        // On this face places are given as (z, y), followed by how far a part stands out from the
        // plate.
        var side = hull.Side(1, 0.4f, 0);
        car.Marked(paint != "green", side, 30, 1620, 420, 26);
        // the door between the second and third wheel: its upper leaf swings ahead, the lower one is a step
        car.Both(paint, side.Box(-380, 1340, 440, 1900, 2, 26, 20, 6));
        // A bar near the rear edge, and two hinges that straddle the front edge at 440.
        car.Both("iron", side.Box(-330, 1480, -290, 1760, 24, 40, 0, 4), side.Box(380, 1400, 460, 1450, 20, 46, 0, 6),
            side.Box(380, 1780, 460, 1830, 20, 46, 0, 6));
        foreach (var z in new[] { 1650f, 1050, -860, -1450, -2040 })
        {
            // ports to shoot from, and a lens over each
            car.Both(paint, side.Turned(z, 1560, 16, (98, -2), (92, 22), (60, 34), (0, 36)));
            // The black plug reaches out to 47, beyond the collar's 36, or it would be hidden
            // inside.
            car.Both("black", side.Turned(z, 1560, 10, (38, 30), (34, 46), (0, 47)));
            car.Both(paint, side.Box(z - 76, 1740, z + 76, 1800, 0, 34, 0, 8))
                .Both("periscope", side.Box(z - 56, 1752, z + 56, 1790, 30, 37, 0, 1));
        }
        for (var i = 0; i < 3; i++) car.PutBoth(Handle(260, 46, 9), 1185, 1760, 700 - i * 1900, Rotations.Euler(0, 90, 30));
        // mud guards along the waist, tow ropes, a log to get out of a hole
        car.Both(paint, Flare([new(2800, 1220), new(1600, 1296), new(-3150, 1296)], Half - 60, Half + 40, 10));
        car.Both("iron", side.Bolts(12, [.. Enumerable.Range(0, 18).Select(i => (2200f - i * 300, 1345f))]));
        car.Put(Rope(13, new(1310, 1620, 400), new(1360, 1500, -100), new(1330, 1590, -900), new(1360, 1500, -1700),
            new(1320, 1620, -2400)));
        var log = Solids.Lathe(12, (0, -1150), (105, -1140), (110, -300), (98, 500), (104, 1140), (0, 1150)).Smooth(50);
        // A lathe's axis lies along z, so the log needs no turn to lie along the hull, from z
        // -2900 to -600. The iron bands are about 10 wider than the wood they go round.
        car.Put(Of("bark", log).With("iron", Solids.Lathe(12, (118, -720), (118, -670)), Solids.Lathe(12, (112, 670), (112, 720))), -1390,
            1490, -1750);
        car.Put(Spade(), 1330, 1705, -2750, Rotations.Euler(0, 0, -60));
    }

    static void Bow(Coach car, string paint, Hull hull)
    {
        // The bow plate climbs 550 over a length of 1280, so it looks along (0, 1, 0.43), close to
        // what is asked for here.
        var slope = hull.Side(0, 0.9f, 0.4f);
        var low = hull.Side(0, 1, 0.02f);
        // the board against waves lies folded on it
        car.Add(paint, slope.Sheet(Rect(-960, 3020, 960, 3640, 40), 12, 34, 6)).Both(paint, slope.Box(300, 3060, 360, 3600, 30, 46, 0, 5));
        car.Both("iron", slope.Box(820, 2950, 880, 3060, 8, 44, 0, 5));
        // two windows, their armoured flaps swung up
        foreach (var x in new[] { -520, 520 })
        {
            car.Add("black", slope.Box(x - 300, 2540, x + 300, 2860, 2, 34, 24, 6));
            // The glass is 45 smaller all round than its black frame and stands 4 proud of it.
            car.Add("periscope", slope.Box(x - 255, 2580, x + 255, 2820, 30, 38, 16, 1));
            car.Put(Of(paint, Solids.Box(600, 30, 330, 7))
                .With("iron", Rod(new(-240, -40, -150), new(-240, -190, 60), 9), Rod(new(240, -40, -150), new(240, -190, 60), 9)), x,
                2030, 2590, Rotations.Euler(-12, 0, 0));
        }
        foreach (var x in new[] { -985, 985 })
        {
            // Factors on x keep its sign, so the small lamp and the hook stay on their own side,
            // at about 827 and 650. Crew marks the big lamps 20 ahead of this place; move both
            // together.
            car.Put(Gear.Lamp(92), x, 1600, 3000).Put(Gear.Lamp(58), x * 0.84f, 1590, 3040);
            car.Add("iron", Box(x - 60, 1440, 2900, x + 60, 1520, 2990, 6), Pipe(8, 5, new(x - 130, 1440, 3080), new(x - 130, 1600, 3130),
                new(x - 130, 1720, 3060), new(x + 130, 1720, 3060), new(x + 130, 1600, 3130), new(x + 130, 1440, 3080)));
            car.Put(Hook(84), x * 0.66f, 1010, 3600, Rotations.Euler(25, 0, 0));
        }
        car.Add("iron", slope.Bolts(13, [.. Enumerable.Range(0, 9).Select(i => (-900f + i * 225, 3690f))]));
    }

    static void Deck(Coach car, string paint)
    {
        // the driver's hatch stands open, his commander's is shut
        car.Put(OpenHatch(260, paint), -520, Roof, 1900).Put(Cabins.Lid(260, paint), 520, Roof, 1900);
        // Three for each hatch, in a bow around x -520 and 520. Taking 40 off z keeps the foremost
        // at 2190, before the level roof ends at 2230.
        foreach (var (x, z) in new[] { (-760f, 2180f), (-520, 2230), (-280, 2200), (280, 2200), (520, 2230),
            (760, 2180) }) car.Put(Periscope(150, paint), x, Roof - 6, z - 40);
        car.Both(paint, Box(160, Roof, -1750, 880, Roof + 40, -1020, 14))
            .Both("iron", Box(860, Roof + 6, -1640, 920, Roof + 56, -1540, 6), Box(860, Roof + 6, -1240, 920, Roof + 56, -1140, 6))
            .PutBoth(Handle(160, 40, 8), 360, Roof + 40, -1400, Rotations.Euler(-90, 0, 0));
        // engine deck
        car.Add(paint, Box(-980, Roof, -2430, 980, Roof + 26, -1900, 10));
        // Each slit is 26 long with 30 between, and rises 6 above the plate so that it shows.
        for (var i = 0; i < 8; i++) car.Both("black", Box(120, Roof + 20, -2390 + i * 56, 860, Roof + 32, -2364 + i * 56, 2));
        car.Both("iron", Pipe(13, 6, new(960, Roof, 1500), new(960, Roof + 76, 1480), new(960, Roof + 76, -1700), new(960, Roof, -1720)));
        // Heights follow what lies below: the roll and the bags rest on the engine plate, 26
        // thick, the crate on the right roof hatch, 40 thick.
        car.Put(Roll(1300, 130), 0, Roof + 26, -2180).Put(Bag(560, 300, 380), -640, Roof + 26, -2130)
            .Put(Bag(480, 320, 380, "sack"), 650, Roof + 26, -2140, Rotations.Euler(0, 20, 0))
            .Put(Crate(720, 260, 380), 520, Roof + 40, -1390, Rotations.Euler(0, 86, 0));
        car.Put(Antenna(2400, 5), -880, Roof, 300).Put(Antenna(1700, 2), 900, Roof, -1850);
    }

    static void Stern(Coach car, string paint, Hull hull)
    {
        var slope = hull.Side(0, 1, -0.16f);
        car.Add(paint, slope.Box(-760, -3350, 760, -2620, 0, 26, 30, 6))
            .Add("iron", slope.Bolts(12, (-700, -3290), (-700, -2680), (700, -3290), (700, -2680), (0, -3290), (0, -2680)));
        // pipes with their guards along both sides
        foreach (var x in new[] { -1, 1 })
        {
            // The left pipe ends at z -3780, and the Exhaust mark in Crew lies 20 behind it.
            car.Add("burnt", Solids.Lathe(14, (0, -620), (110, -600), (120, -560), (120, 560), (80, 620), (0, 622)).Smooth(40)
                .Turn(7, 0, 0).Move(x * 1150, 1800, -2950), Rod(new(x * 1150, 1720, -3540), new(x * 1190, 1660, -3780), 58, 10));
            car.Add(paint, Solids.Box(20, 190, 1000, 6).Turn(7, 0, x * -30).Move(x * 1280, 1810, -2930));
            car.Put(Gear.Light(120, 70, "tail lamp"), x * 1080, 1480, -3760, Rotations.Euler(0, 180, 0))
                .Put(Hook(84), x * 700, 1080, -3680, Rotations.Euler(0, 180, 0));
        }
        // The half turn makes the disc bulge towards the rear.
        car.Add(paint, Solids.Lathe(22, (0, 0), (330, 0), (330, 40), (290, 64), (0, 70)).Smooth(40).Turn(0, 180, 0).Move(0, 1180, -3720));
        car.Put(Jerrycan("green"), -430, 1420, -3800, Rotations.Euler(0, 180, 0))
            .Put(Jerrycan("olive"), 430, 1420, -3800, Rotations.Euler(0, 180, 0));
    }

    static void Turret(Coach car, string paint)
    {
        const float Middle = 830;
        // Added before Cupola begins, so this ring stays with the hull and doesn't turn.
        car.Add("iron", Solids.Lathe(28, (800, 0), (790, 24), (700, 26)).Smooth(40).Turn(-90, 0, 0).Move(0, Roof, Middle));
        car.Begin("Cupola", new(0, Roof, Middle));
        car.Add(paint, Solids.Lathe(28, (740, 20), (740, 70), (725, 84), (430, 400), (405, 410), (0, 414)).Smooth(34).Turn(-90, 0, 0)
            .Move(0, Roof, Middle));
        // the mantlet, a sight beside it, tubes for smoke behind
        car.Add(paint, Hull.Of((250, Roof + 60), (190, Roof + 380), (Middle + 500, Roof + 70), (Middle + 760, Roof + 90),
            (Middle + 700, Roof + 330),
            (Middle + 420, Roof + 385)).Whole(16));
        car.Put(Of(paint, Box(-110, 0, -150, 110, 200, 150, 14)).With("periscope", Box(-80, 60, 148, 80, 160, 156, 2)), -390, Roof + 290,
            Middle + 230);
        for (var i = 0; i < 6; i++)
        {
            var turn = Rotations.Euler(-32, 150 + i * 12, 0);
            // Two turns for each tube: the first also tips it up by 32 degrees, this one only goes
            // round. With it the feet stay level on a circle of 560 about the middle; the first
            // tube stands 280 to the right and 485 behind, the last as far to the left.
            var out_ = Rotations.Euler(0, 150 + i * 12, 0);
            car.Add("dark green", Solids.Lathe(12, (0, 0), (46, 0), (46, 250), (38, 250), (38, 200), (0, 200)).Smooth(40).Turn(turn)
                .Move(new Vector3(0, Roof + 200, Middle) + out_ * new Vector3(0, 0, 560)));
        }
        car.Add("iron", Solids.Box(760, 40, 30, 4).Turn(0, 0, 0).Move(0, Roof + 190, Middle - 560));
        car.Put(Cabins.Lid(230, paint, 26), 160, Roof + 412, Middle - 120).Put(Gear.Lamp(80), 330, Roof + 470, Middle + 240);
        // The piece called Turret is only the gun with its shield. It hangs on Cupola, which has
        // to begin first for Save to find it as the parent.
        car.Begin("Turret", new(0, Roof + 210, Middle + 560), "Cupola");
        car.Add("iron", Solids.Lathe(14, (0, 100), (74, 100), (74, 330), (56, 350), (56, 760), (40, 790), (32, 800), (27, 1500),
            (27, 1580), (46, 1600), (46, 1700), (24, 1704), (16, 1640)).Smooth(42).Move(0, Roof + 210, Middle + 560),
            Solids.Lathe(10, (0, 60), (24, 60), (24, 420), (14, 430), (14, 640), (9, 640), (0, 630)).Smooth(42)
            .Move(140, Roof + 200, Middle + 560));
        car.Add(paint, Box(-120, Roof + 90, Middle + 560, 190, Roof + 320, Middle + 690, 24));
        // Build adds the wheels' arms after this; without the switch they would belong to the gun.
        // Marks ignore the current piece and name their own.
        car.Begin("Hull");
        // The barrel ends 1704 ahead of its pivot, and the muzzle's mark lies 6 beyond that.
        car.Mark("Muzzle", new(0, Roof + 210, Middle + 2270), on: "Turret").Mark("Grip", new(0, Roof + 100, Middle + 200), on: "Turret");
    }

    static void Crew(Coach car)
    {
        car.SeatFor(0, -520, Roof - 480, 1830).SeatFor(1, 0, Roof - 420, 760).SeatFor(2, 520, Roof - 480, 1830);
        // Here even numbers sit on the right, the other way round from Bmp. Seats 3 and 4 are at z
        // 200, 5 and 6 at -500, and 7 is alone at -1200.
        for (var i = 3; i < 8; i++) car.SeatFor(i, i % 2 == 0 ? 300 : -300, 1200, 200 - (i - 3) / 2 * 700, yaw: i % 2 == 0 ? 90
            : -90);
        car.Mark("Lamp L", new(-985, 1600, 3020)).Mark("Lamp R", new(985, 1600, 3020)).Mark("Exhaust", new(-1190, 1660, -3800), 180);
    }

    /// <summary>One looks out of it: a rim, darkness below, the lid on end behind.</summary>
    public static Shape OpenHatch(float radius, string paint) =>
        Of(paint, Solids.Lathe(22, (radius + 34, -4), (radius + 34, 20), (radius, 26), (radius, 4)).Smooth(40).Turn(-90, 0, 0))
        .With("black", Solids.Lathe(22, (radius, 5), (0, 5)).Turn(-90, 0, 0))
        .Add(Cabins.Lid(radius - 8, paint).Turn(-78, 0, 0), new Vector3(0, radius + 6, -radius - 76));
}
