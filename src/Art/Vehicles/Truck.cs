using static Lorvex.Art.Gear;
using static Lorvex.Art.Plating;

namespace Lorvex.Art;

/// <summary>The bonneted lorry with six wheels that carries everything, and men on two benches under canvas.</summary>
static class Truck
{
    const float Tyre = 620;
    const float Track = 1000;
    const float Floor = 1330;
    const float Bed = 150;
    const float End = -3690;

    static readonly float[] axles = [2620, -880, -2290];

    /// <param name="open">The canvas is rolled up at the sides.</param>
    public static void Build(Coach car, string paint, bool open)
    {
        car.Mud = 1600;
        Nose(car, paint);
        Cab(car, paint, open);
        Load(car, paint, open);
        Frame(car, paint);
        for (var axle = 0; axle < 3; axle++)
            car.Axle(axle + 1, Tyre, Track, axles[axle], () => Wheel(paint));
    }

    static Shape Wheel(string paint) => Wheels.Tyre(Tyre, 370, 258, 20, 24, 30).Add(Wheels.Rim(paint, 258, 370, 10, 0.6f, 0));

    static void Nose(Coach car, string paint)
    {
        // a narrow bonnet between fenders; its sides have slits
        var hood = Hull.Of((560, 1000), (470, 1790), (3480, 1010), (3480, 1600), (3390, 1690), (1650, 1850), (1650, 1010));
        car.Add(paint, hood.Whole(50, 2));
        var side = hood.Side(1, 0, 0);
        car.Both(paint, side.Box(1760, 1140, 3380, 1600, -4, 8, 40, 4));
        for (var i = 0; i < 9; i++) car.Both("black", side.Sheet(Rect(1980 + i * 130, 1210, 2044 + i * 130, 1520, 20), 7, 10, 0));
        for (var i = 0; i < 9; i++) car.Both(paint, side.Sheet(Rect(1972 + i * 130, 1204, 1990 + i * 130, 1526), 8, 26, 2));
        car.PutBoth(Handle(120, 34, 8), 505, 1640, 3100, Rotations.Euler(0, 90, 0))
            .PutBoth(Handle(120, 34, 8), 495, 1660, 2000, Rotations.Euler(0, 90, 0));
        car.Add(paint, hood.Side(0, 1, 0).Box(-28, 1700, 28, 3360, -4, 14, 0, 5));

        // bars before the radiator
        car.Add(paint, Upright(Rect(-520, 1000, 520, 1610, 60), 3492, 50, 10,
            [.. Enumerable.Range(0, 9).Select(i => Rect(-400 + i * 92, 1080, -344 + i * 92, 1540, 22))]));
        car.Add("black", Upright(Rect(-470, 1040, 470, 1570), 3476, 16, 0));

        // fenders: flat above the wheel, steep behind; lamps stand in them
        Vector2[] line = [new(3560, 1120), new(3470, 1330), new(3300, 1400), new(1980, 1400), new(1790, 1260), new(1620, 960)];
        car.Both(paint, Flare(line, 540, 1235, 24), Flare([.. line.Select(p => p - new Vector2(0, 60))], 1205, 1240, 46));
        car.Both(paint, Plate(Pane(16, (3560, 1130), (3470, 1340), (3300, 1400), (3200, 1400), (3200, 1150)), 900, 600, 14));
        foreach (var x in new[] { -950, 950 })
        {
            car.Put(Gear.Lamp(112), x, 1270, 3545).Put(Gear.Light(90, 56, "amber"), x * 1.16f, 1440, 3300);
            car.Add("iron", Pipe(8, 5, new(x - 150, 1150, 3560), new(x - 140, 1150, 3640), new(x - 140, 1400, 3610),
                new(x - 140, 1410, 3500)),
                Pipe(8, 5, new(x + 150, 1150, 3560), new(x + 140, 1150, 3640), new(x + 140, 1400, 3610), new(x + 140, 1410, 3500)));
        }
        car.Add(paint, Hull.Of((1230, 720), (1230, 980), (3600, 720), (3690, 740), (3690, 960), (3600, 980)).Whole(20));
        car.PutBoth(Hook(80), 640, 850, 3690).Add("black", Box(-180, 780, 3690, 180, 920, 3700, 4));
        // the air filter on the right, the pipe it breathes through
        car.Put(Of(paint, Solids.Lathe(18, (0, 0), (150, 0), (160, 20), (160, 380), (120, 430), (90, 440), (90, 560), (130, 570),
            (130, 620), (0, 640)).Smooth(40).Turn(-90, 0, 0)), 800, 1400, 1900);
        car.Wells(1200, 600, 1360, 1300, 1120, axles[0]);
    }

    static void Cab(Coach car, string paint, bool open)
    {
        const float Half = 1090;
        const float Low = 1230;
        const float Belt = 1830;
        const float Roof = 2500;
        const float Back = 420;
        var hull = Hull.Of((Half, Belt), (960, Roof), (1690, Belt), (1480, Roof - 70), (1360, Roof), (Back + 60, Roof),
            (Back, Roof - 70), (Back, Belt));
        car.Glazed(hull.Side(1, 0.2f, 0), paint, "inside", true, 0,
            Pane(50, (1460, Belt + 40), (1300, Roof - 130), (640, Roof - 130), (640, Belt + 40)));
        foreach (var (y, z) in new[] { (1f, 0.8f), (1, 0), (1, -0.8f) }) car.Closed(hull.Side(0, y, z), paint, "inside");
        var front = hull.Side(0, 0.3f, 1);
        Vector2[] Ahead(int way) => Pane(50, (way * 40, Belt + 50), (way * 960, Belt + 50), (way * 900, Roof - 110),
            (way * 40, Roof - 110));
        car.Glazed(front, paint, "inside", false, 0, Ahead(-1), Ahead(1));
        foreach (var x in new[] { -480, 480 })
            car.Add("plastic", front.Lay(Solids.Box(9, 460, 9, 2).Turn(-86, 0, 0).Move(22, Belt + 78, x)));
        car.Glazed(hull.Side(0, 0, -1), paint, "inside", false, 0,
            Pane(40, (-420, Belt + 120), (420, Belt + 120), (420, Roof - 150), (-420, Roof - 150)));

        car.Both(paint, Plate(Pane(30, (1690, Low + 180), (1690, Belt), (Back, Belt), (Back, Low), (1500, Low)), Half - 30, 40, 8));
        car.Door(paint, Half - 4, Low + 40, Belt - 8, 1560, 560, 30);
        car.Both(paint, Plate(Rect(660, Low + 130, 1440, Low + 400, 40), Half + 12, 10, 4));
        car.Add(paint, Upright(Rect(-1070, Low, 1070, Belt), Back + 14, 24, 4), Upright(Rect(-1070, Low, 1070, Belt), 1680, 24, 4),
            Box(-1080, Low - 30, Back, 1080, Low, 1690));
        car.Marked(open, Half + 18, 1060, Low + 290, 300).MarkedBehind(open, End - 56, 0, Floor + 330, 420);
        car.PutBoth(Mirror(180, 330, 250), Half - 40, 2080, 1560).PutBoth(Of("amber", Solids.Cylinder(32, 50, 10, 6).Turn(90, 0, 0)), 700,
            Roof + 12,
            1400);
        // steps, and the tanks between the wheels
        car.Both("black", Box(Half - 250, 820, 820, Half + 60, 850, 1480, 6), Box(Half - 230, 820, 860, Half - 190, Low, 900, 2),
            Box(Half - 230, 820, 1400, Half - 190, Low, 1440, 2));
        car.Both(paint, Solids.Cushion(new(520, 560, 1050), 90, 4, 2).Move(880, 970, 110));
        foreach (var z in new[] { -200f, 420 }) car.Both("iron", Box(612, 680, z - 22, 1150, 1262, z + 22, 8));

        car.Add("inside dark", Box(-1060, Low + 4, Back, 1060, Low + 22, 1660, 0), Box(-1060, 1640, 1500, 1060, Belt + 30, 1670, 30),
            Box(-320, Low, 1180, 320, 1640, 1660, 40));
        // bent sheet metal in the colour of the cab, a plate with gauges let into it
        const float Feet = Low + 22;
        var face = new Vector3(-560, 1745, 1470);
        var tilt = Rotations.Euler(-14, 0, 0);
        car.Add("inside", Box(-1056, 1650, 1492, 1056, Belt + 24, 1660, 16), Solids.Box(560, 190, 40, 8).Turn(tilt)
            .Move(face + tilt * new Vector3(0, 0, 22)));
        car.Gauges(face, tilt, (Cockpit.Dial.Speed, -62, 12, 58), (Cockpit.Dial.Engine, 76, 12, 58), (Cockpit.Dial.Heat, -168, 44, 29),
            (Cockpit.Dial.Oil, -168, -34, 29), (Cockpit.Dial.Fuel, 184, 44, 29), (Cockpit.Dial.Volts, 184, -34, 29));
        car.Put(Cockpit.Lamps(32, "red eye", "amber", "red eye"), -590, 1668, 1452, tilt).Put(Cockpit.Switches(5), -130, 1760, 1490)
            .Put(Cockpit.Placard(170, 100, 7), 140, 1750, 1490).Put(Cockpit.Vent(190, 80), -940, 1750, 1490)
            .Put(Handle(420, 55, 12), 620, 1790, 1490, Rotations.Euler(0, 180, 0))
                .Put(Of("black", Solids.Box(430, 120, 8, 4)), 620, 1710, 1490);
        car.Put(Cockpit.Pedals(clutch: true), -560, Feet, 1470).Put(Cockpit.Lever(new(-60, Feet, 1000), new(-70, 1640, 900), "red eye"))
            .Put(Cockpit.DomeLamp(), 0, Roof - 92, 900).Put(Cockpit.Extinguisher(), -30, Feet, 560);
        car.DoorInside(Half - 54, Low + 50, Belt + 30, 1560, 560, "inside").Both("inside dark", Box(800, Low, 1460, 1060, 1500, 1680, 20));
        // sun visors, papers behind one
        car.PutBoth(Of("canvas", Solids.Cushion(new(420, 150, 16), 7, 0, 1).Turn(62, 0, 0)), 560, Roof - 108, 1270)
            .Put(Cockpit.Placard(130, 90, 6), -440, Roof - 122, 1262, Rotations.Euler(62, 0, 0));
        car.SeatFor(0, -560, 1590, 760, Seat(480, 480), floor: Feet).SeatFor(1, 520, 1590, 760, Seat(760, 480), floor: Feet);
        car.Steering(new(-560, 1945, 1170), 42, Gear.Wheel(235, 15), 480);
        car.Put(Cockpit.Lever(new(-170, Feet, 1060), new(-200, 1720, 940)));
    }

    static void Load(Coach car, string paint, bool open)
    {
        const float Half = 1230;
        const float Side = 640;
        // boards in a frame of steel, stakes outside
        car.Add("timber", Box(-Half, Floor - 60, End, Half, Floor, Bed, 6));
        foreach (var y in new[] { 0f, 160, 320, 480 })
        {
            car.Both(paint, Box(Half - 30, Floor + y + 8, End, Half, Floor + y + 150, Bed, 6));
            car.Add(paint, Box(-Half, Floor + y + 8, Bed - 30, Half, Floor + y + 150, Bed, 6));
        }
        for (var i = 0; i < 7; i++) car.Both("iron", Box(Half, Floor - 40, Bed - 60 - i * 620, Half + 26, Floor + Side, Bed - i * 620, 4));
        car.Add(paint, Box(-Half + 20, Floor + 8, End - 34, Half - 20, Floor + Side - 20, End - 4, 8));
        foreach (var x in new[] { -900, -300, 300, 900 })
            car.Add("iron", Box(x - 26, Floor - 60, End - 52, x + 26, Floor + Side - 10, End - 32, 4));
        car.PutBoth(Gear.Light(170, 90, "tail lamp"), 980, 1190, End - 20, Rotations.Euler(0, 180, 0));

        // bows, and canvas that sags between them
        Vector2[] Arch(float grown) =>
            [new(-Half - 34 - grown, Floor + Side - 90), new(-Half - 30 - grown, 2540), new(-Half + 70, 2790 + grown),
                new(-860, 2920 + grown), new(-300, 2965 + grown), new(300, 2965 + grown), new(860, 2920 + grown),
                new(Half - 70, 2790 + grown), new(Half + 30 + grown, 2540), new(Half + 34 + grown, Floor + Side - 90)];
        const int Bows = 5;
        float Bow(int i) => Bed - 60 - i * (Bed - End - 120) / (Bows - 1f);
        for (var i = 0; i < Bows; i++) car.Add("iron", Pipe(17, 6, [.. Arch(-26).Select(p => new Vector3(p, Bow(i)))]));
        var rings = new List<Vector3[]>();
        var cover = open ? Arch(0)[2..8] : Arch(0);
        for (var i = 0; i <= (Bows - 1) * 4; i++)
        {
            var z = Bow(0) - i * (Bow(0) - Bow(Bows - 1)) / ((Bows - 1) * 4f);
            var sag = MathF.Sin(i % 4 * MathF.PI / 4);
            rings.Add([.. cover.Select((p, k) => new Vector3(p.X * (1 - 0.018f * sag),
                p.Y - (k is > 0 && k < cover.Length - 1 ? 34 * sag : 0), z))]);
        }
        car.Add("canvas", Solids.Sheet(rings, 70),
            Solids.Sheet([.. rings.Select(ring => ring.Select(p => new Vector3(p.X * 0.99f, p.Y - 12, p.Z)).ToArray())], 70).Flip());
        if (open) car.Both("canvas", Gear.Roll(Bed - End - 100, 74).Turn(0, 90, 0).Move(Half - 40, 2690, (Bed + End) / 2));
        else
            // the front is closed as well
            car.Add("canvas", Solids.Extrude([.. Arch(-8)], 10, 0).Smooth(40).Move(0, 0, Bow(0)));
        foreach (var side in new[] { -1, 1 })
        {
            car.Put(Bench(3560), side * 900, Floor + 410, (Bed + End) / 2, Rotations.Euler(0, side * -90, 0));
            for (var i = 0; i < 4; i++)
                car.SeatFor(2 + i * 2 + (side > 0 ? 1 : 0), side * 900, Floor + 440, End + 560 + i * 780, null, side * -90,
                    " bench", Floor);
        }
        car.Put(Crate(760, 300, 420), -120, Floor, -200, Rotations.Euler(0, 8, 0))
            .Put(Crate(760, 300, 420), 60, Floor + 314, -230, Rotations.Euler(0, -4, 0)).Put(Bag(520, 420, 340), 300, Floor, -640);
    }

    static void Frame(Coach car, string paint)
    {
        car.Both("black", Box(360, 980, End + 60, 440, 1240, 3600, 8));
        car.Both("black", Box(360, 760, 3250, 440, 1240, 3620, 8));
        for (var z = -3400f; z < 3400; z += 850) car.Add("black", Box(-380, 1040, z, 380, 1200, z + 90, 4));
        car.Add("black", Box(-420, 760, 1500, 420, 1300, 3100, 40));
        car.Axles(Track, Tyre, 980, axles);
        car.Add("iron", Rod(new(0, 760, 1800), new(0, Tyre, -880), 50), Rod(new(0, Tyre, -880), new(0, Tyre, -2290), 50));
        // the spare wheel hangs behind the cab, mud flaps behind the last axle
        car.Put(Wheel(paint), 0, 1960, 290, Rotations.Euler(0, 90, 0));
        car.Both("rubber", Box(790, 620, End + 250, 1210, 1250, End + 262, 2));
        car.Add("black", Box(-1100, 860, End - 40, 1100, 990, End + 40, 10)).Put(Hook(90), 0, 1080, End, Rotations.Euler(0, 180, 0));
        car.Add("iron", Solids.Cylinder(110, 900, 14, 14).Move(-620, 900, -200), Rod(new(-620, 900, -640), new(-1180, 880, -760), 44));
        car.Mark("Lamp L", new(-950, 1270, 3560)).Mark("Lamp R", new(950, 1270, 3560)).Mark("Exhaust", new(-1190, 880, -760), -90);
    }
}
