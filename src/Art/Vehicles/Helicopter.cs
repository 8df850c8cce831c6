using static Lorvex.Art.Gear;
using static Lorvex.Art.Plating;

namespace Lorvex.Art;

/// <summary>
/// The round-nosed transport helicopter of the East. Its skin is drawn flat, with all its windows, and then wrapped around the frames:
/// drawings
/// run from the keel (0) over the side to the ridge of the roof (1000), as (z, round).
/// </summary>
static class Helicopter
{
    const float Nose = 5250;
    const float Tail = -5150;
    const float Floor = 1060;
    const float Hub = 4560;

    /// <summary>Frames from ahead: where, half the width, the lowest and the highest point, and how square they are.</summary>
    static readonly (float Z, float Half, float Low, float High, float Square)[] frames =
    [
        (5260, 60, 1580, 1690, 2), (5200, 330, 1330, 1960, 2), (5040, 610, 1090, 2240, 2.1f), (4700, 900, 860, 2540, 2.3f),
            (4200, 1120, 700, 2760, 2.5f), (3500, 1240, 620, 2880, 2.8f),
        (2600, 1260, 600, 2920, 3), (-2600, 1260, 600, 2920, 3), (-3600, 1170, 740, 2920, 2.8f), (-4500, 880, 1320, 2930, 2.5f),
            (-5160, 560, 1960, 2940, 2.2f),
    ];

    static Vector3 Skin(float z, float round, float out_)
    {
        var i = Math.Clamp(Array.FindIndex(frames, frame => frame.Z < z), 1, frames.Length - 1);
        var (a, b) = (frames[i - 1], frames[i]);
        var t = Math.Clamp((a.Z - z) / (a.Z - b.Z), 0, 1);
        var half = float.Lerp(a.Half, b.Half, t);
        var low = float.Lerp(a.Low, b.Low, t);
        var high = float.Lerp(a.High, b.High, t);
        var square = float.Lerp(a.Square, b.Square, t);
        var (sin, cos) = MathF.SinCos((Math.Clamp(round, 0, 1000) / 1000 - 0.5f) * MathF.PI);
        var place = new Vector2(MathF.Pow(MathF.Max(cos, 0), 2 / square) * (half + out_), MathF.Sign(sin)
            * MathF.Pow(MathF.Abs(sin), 2 / square) * ((high - low) / 2 + out_));
        return new(place.X, (low + high) / 2 + place.Y, z);
    }

    /// <summary>Millimetres that a thousandth of the way round is long.</summary>
    const float Round = 4;

    /// <summary>A flat drawing laid onto it: x stands out.</summary>
    static Shape Wrapped(Shape drawn) => drawn.Scale(new Vector3(1, Round, 1)).Finer(520).Bend(p => Skin(p.Z, p.Y / Round, p.X)).Smooth(44);

    static Vector2[] Port(float z) => [.. Solids.Circle(1, 14).Select(p => new Vector2(z + p.X * 205, 620 + p.Y * 58))];

    public static void Build(Coach car, string paint)
    {
        car.Mud = 700;
        Fuselage(car, paint);
        Engines(car, paint);
        Boom(car, paint);
        Legs(car);
        Inside(car);
        Rotors(car);
    }

    static void Fuselage(Coach car, string paint)
    {
        // panel by panel, most with a pane in it
        float[] columns = [Nose, 4740, 4150, 3400, 2750, 1750, 750, -250, -1250, -2250, -3700, Tail], rows = [0, 280, 460, 770, 1000];
        Vector2[][] panes = [Pane(12, (5205, 490), (4780, 480), (4780, 740), (5200, 745)),
            Pane(12, (4700, 480), (4190, 480), (4190, 740), (4700, 740)), Pane(12, (4110, 490), (3480, 500), (3480, 735), (4110, 740)),
            Pane(12, (5205, 795), (4780, 790), (4780, 950), (5200, 960)), Pane(12, (4700, 790), (4200, 790), (4200, 905), (4700, 935)),
            Pane(12, (5195, 310), (4780, 300), (4780, 440), (5205, 445)), .. new[] { 2250f, 1250, 250, -750, -1750 }.Select(Port)];
        for (var i = 0; i + 1 < columns.Length; i++)
            for (var k = 0; k + 1 < rows.Length; k++)
            {
                var ahead = columns[i];
                var behind = columns[i + 1];
                var (low, high) = (rows[k], rows[k + 1]);
                var holes = panes.Where(pane => pane.All(p => p.X < ahead && p.X > behind && p.Y > low && p.Y < high)).ToArray();
                car.Both(paint, Wrapped(Plate(Rect(behind, low, ahead, high), -9, 18, 0, holes)));
            }
        foreach (var pane in panes)
        {
            car.Both("glass", Wrapped(Plate(pane, -8, 6, 0)));
            car.Both("dark green", Wrapped(Plate(Outer(pane), 2, 10, 0, pane)));
        }
        car.Add(paint, Solids.Lathe(14, (70, -20), (62, 20), (36, 44), (0, 52)).Smooth(60).Move(0, 1635, Nose));
        car.Marked(paint != "green", -3050, 560 * Round, 900, sign => sign.Finer(520).Bend(p => Skin(p.Z, p.Y / Round, p.X + 8))
            .Smooth(44));
        // the sliding door on the left, big doors behind, seams with rivets
        foreach (var (z0, z1, r0, r1) in new[] { (3260f, 2700f, 330f, 760f) })
            car.Add(paint, Wrapped(Plate(Rect(z0 - 800, r0, z0, r1), 14, 26, 0)).Mirror())
                .Add("iron", Wrapped(Plate(Rect(z1 - 900, 765, z0, 775), 20, 24, 0)).Mirror());
        foreach (var z in new[] { 3380f, -2660, -3700 }) car.Both("black", Wrapped(Plate(Rect(z - 7, 20, z + 7, 990), 1, 6, 0)));
        foreach (var r in new[] { 300f, 800 }) car.Both("black", Wrapped(Plate(Rect(-2600, r - 2, 3300, r + 2), 1, 5, 0)));

        static Vector2[] Outer(Vector2[] pane)
        {
            // a millimetre along is less than a thousandth round
            var middle = pane.Aggregate(Vector2.Add) / pane.Length;
            return [.. pane.Select(p => p + new Vector2(MathF.Sign(p.X - middle.X) * 34, MathF.Sign(p.Y - middle.Y) * 11))];
        }
    }

    static void Engines(Coach car, string paint)
    {
        // two engines side by side ahead of the gearbox, round filters before them
        foreach (var x in new[] { -430, 430 })
        {
            car.Add(paint, Solids.Lathe(20, (0, -1500), (240, -1450), (400, -1100), (420, 300), (400, 1400), (360, 1750), (300, 1780))
                .Smooth(40).Scale(new Vector3(1, 0.95f, 1)).Move(x, 3260, 900));
            car.Add("grey", Solids.Lathe(18, (300, 1740), (330, 1760), (330, 1900), (250, 2060), (120, 2130), (0, 2150)).Smooth(60)
                .Move(x, 3260, 900))
                .Add("black", Solids.Lathe(18, (362, 1700), (368, 1745), (300, 1760)).Smooth(40).Move(x, 3260, 900));
            car.Add("burnt", Solids.Lathe(16, (0, -40), (190, -40), (210, 0), (230, 420), (205, 424), (190, 60), (0, 60)).Smooth(40)
                .Turn(0, MathF.Sign(x) * 78, 0).Move(x * 1.7f, 3300, -560));
        }
        car.Add(paint, Hull.Of((760, 2880), (560, 3900), (900, 3300), (500, 3900), (-1900, 3860), (-3300, 3260), (-3600, 2860),
            (1000, 2860)).CutBoth(new(700, 3300, -2400), new(1, 0.2f, -0.35f)).Whole(140, 2));
        car.Add(paint, Solids.Lathe(18, (0, -900), (190, -700), (260, 0), (230, 500), (0, 700)).Smooth(60).Move(0, 3960, -900));
        for (var i = 0; i < 6; i++) car.Both("black", Box(655 - i * 6, 3140 + i * 60, -1700, 700 - i * 12, 3165 + i * 60, -1100, 2));
        // tanks along both sides
        foreach (var x in new[] { -1, 1 })
            car.Add(paint, Solids.Lathe(20, (0, -1500), (230, -1440), (345, -1200), (360, -600), (360, 800), (330, 1250), (180, 1480),
                (0, 1520)).Smooth(50).Scale(new Vector3(0.82f, 1.15f, 1)).Move(x * 1470, 1150, x > 0 ? 200 : -500));
    }

    static void Boom(Coach car, string paint)
    {
        car.Add(paint, Solids.Lathe(20, (170, -12000), (230, -11000), (500, -5300), (560, -4900)).Smooth(50)
            .Bend(p => new(p.X * 0.92f, p.Y + 2460 + (p.Z + 5000) * -0.062f, p.Z)));
        // the fin that carries the tail rotor, planes to both sides
        car.Add(paint, Hull.Of((95, 2900), (55, 4400), (-11200, 2900), (-11900, 3250), (-12820, 4420), (-13250, 4380), (-12700, 2920))
            .Whole(34, 2));
        car.Both(paint, Hull.Of((1100, 2960), (1100, 3010), (-10700, 2940), (-10640, 2980), (-10700, 3020), (-11250, 2985))
            .Cut(new(60, 0, 0), new(-1, 0, 0)).Whole(10));
        car.Add("iron", Solids.Lathe(10, (0, -11600), (30, -11500), (30, -10900), (0, -10800)).Bend(p => p with { Y = p.Y + 2560 }));
        car.Add("red", Solids.Lathe(10, (0, 0), (60, 10), (50, 80), (0, 110)).Smooth(60).Turn(-90, 0, 0).Move(0, 2930, -7300));
    }

    static void Legs(Coach car)
    {
        Shape wheel = Wheels.Turned(20, (150, -100), (240, -110), (300, -96), (325, -50), (325, 50), (300, 96), (240, 110), (150, 100));
        Shape disc = Wheels.Turned(16, (0, -60), (150, -60), (156, 0), (150, 60), (60, 70), (0, 72));
        foreach (var (x, z) in new[] { (-2050, -1150), (2050, -1150) })
            car.Add("rubber", wheel.Copy().Scale(1.3f).Move(x, 425, z))
                .Add("grey", disc.Copy().Scale(1.3f).Move(x, 425, z), Rod(new(x * 0.93f, 425, z), new(x * 0.55f, 900, z + 60), 54),
                    Rod(new(x * 0.92f, 460, z), new(x * 0.61f, 1500, z - 60), 60),
                    Rod(new(x * 0.9f, 430, z), new(x * 0.5f, 820, z + 900), 40));
        foreach (var x in new[] { -160, 160 }) car.Add("rubber", wheel.Copy().Scale(0.86f).Move(x, 282, 3150))
            .Add("grey", disc.Copy().Scale(0.86f).Move(x, 282, 3150));
        car.Add("grey", Rod(new(0, 282, 3150), new(0, 760, 3080), 60), Rod(new(-180, 282, 3150), new(180, 282, 3150), 30)).Stands();
    }

    static void Inside(Coach car)
    {
        car.Add("inside dark", Box(-1130, Floor - 30, -3100, 1130, Floor, 4300, 0))
            .Add("inside", Upright(Outline((-1130, Floor, 0), (1130, Floor, 0), (1180, 2300, 200), (900, 2780, 100), (-900, 2780, 100),
                (-1180, 2300, 200)), 3380, 30, 0, Rect(-330, Floor + 20, 330, 2560, 60)));
        // panels before both pilots, a stick and a lever each
        foreach (var (seat, x) in new[] { (0, -560f), (1, 560) })
        {
            // a panel on a foot, under a hood that keeps the sun off
            var face = new Vector3(x, 1620, 4490);
            var tilt = Rotations.Euler(-14, 0, 0);
            car.Add("inside", Solids.Box(760, 430, 60, 14).Turn(tilt).Move(face + tilt * new Vector3(0, 0, 34)),
                Solids.Box(300, 420, 160, 16).Move(x, 1250, 4560));
            car.Add("black", Solids.Cushion(new(800, 26, 210), 12, 0, 1).Turn(-6, 0, 0).Move(face + new Vector3(0, 222, -10)));
            car.Gauges(face, tilt, (Cockpit.Dial.Horizon, 0, 92, 78), (Cockpit.Dial.Speed, -178, 92, 62),
                (Cockpit.Dial.Height, 178, 92, 62),
                (Cockpit.Dial.Engine, -90, -62, 52), (Cockpit.Dial.Oil, 40, -62, 46), (Cockpit.Dial.Heat, 152, -62, 46),
                (Cockpit.Dial.Volts, 262, -62, 42), (Cockpit.Dial.Fuel, -212, -62, 46), (Cockpit.Dial.Volts, -310, 92, 42));
            car.Put(Cockpit.Switches(14, 44), x, 1488, 4518, tilt)
                .Put(Cockpit.Lamps(36, "red eye", "amber", "amber", "red eye", "amber"), x + 230, 1770, 4462, tilt);
            car.SeatFor(seat, x, 1530, 3840, Seat(480, 620).Add(Cockpit.Belts(620)), floor: Floor);
            foreach (var foot in new[] { -110, 110 }) car.Add("iron", Rod(new(x + foot, 1300, 4560), new(x + foot, 1150, 4440), 11),
                Solids.Box(96, 40, 130, 6)
                .Turn(-50, 0, 0).Move(x + foot, 1150, 4420));
            car.Add("plastic", Pipe(16, 7, new(x, Floor, 4230), new(x, 1480, 4200), new(x, 1700, 4140)), Solids.Cylinder(24, 130, 9, 5)
                .Turn(80, 0, 0).Move(x, 1760, 4120), Pipe(14, 7, new(x - 300, 1250, 3800), new(x - 300, 1560, 4060)));
            car.Hold(1, new(x, 1765, 4120), Rotations.Euler(-10, 0, 0), $"LX seat {seat}")
                .Hold(-1, new(x - 300, 1520, 4026), Rotations.Euler(40, 0, 0), $"LX seat {seat}");
        }
        car.Add("inside dark", Solids.Lathe(14, (0, 5170), (150, 5176), (330, 5150)).Move(0, 1640, 0));
        // between the pilots, and over their heads: rows of switches
        car.Add("inside", Box(-190, Floor, 3980, 190, 1420, 4560, 24), Solids.Box(900, 60, 520, 16).Turn(16, 0, 0).Move(0, 2560, 4080));
        for (var row = 0; row < 4; row++)
            car.Put(Cockpit.Switches(8, 42), 0, 1422, 4060 + row * 110, Rotations.Euler(90, 0, 0))
                .Put(Cockpit.Switches(18, 46), 0, 2556 - row * 31, 3900 + row * 108, Rotations.Euler(-74, 0, 0));
        car.Put(Cockpit.Extinguisher(), 700, Floor, 3320).Put(Cockpit.Placard(260, 180, 9), -640, 2050, 3362)
            .Put(Cockpit.DomeLamp(), 0, 2720, 2400)
            .Put(Cockpit.DomeLamp(), 0, 2720, 0);
        foreach (var side in new[] { -1, 1 })
        {
            car.Put(Bench(4700), side * 930, 1530, 100, Rotations.Euler(0, -90 * side, 0));
            for (var i = 0; i < (side < 0 ? 5 : 4); i++) car.SeatFor(side < 0 ? 2 + i : 7 + i, side * 930, 1530, 1900 - i * 900, null,
                -90 * side, " bench", Floor);
        }
        car.Mark("Lamp L", new(-300, 900, 4700)).Mark("Lamp R", new(300, 900, 4700)).Mark("Exhaust", new(900, 3300, -560), 90)
            .Mark("Door", new(-1270, Floor, 2850), -90);
    }

    static void Rotors(Coach car)
    {
        car.Add("iron", Solids.Cylinder(110, 700, 12, 10).Turn(90, 0, 0).Move(0, Hub - 400, 0));
        car.Begin("Rotor_Main", new(0, Hub, 0)).Add("iron", Solids.Lathe(16, (0, -90), (260, -80), (280, 0), (200, 90), (0, 110))
            .Smooth(40).Turn(-90, 0, 0).Move(0, Hub, 0));
        for (var i = 0; i < 5; i++)
        {
            var turn = Rotations.Euler(0, i * 72, 0);
            car.Add("iron", Rod(Vector3.Zero, new(0, 20, 900), 62).Turn(turn).Move(0, Hub, 0), Solids.Box(190, 150, 240, 20)
                .Move(0, 10, 560).Turn(turn).Move(0, Hub, 0));
            // it hangs while it rests and is thin at its end
            car.Add("dark green", Blade(900, 10_650, 520, 40, 170).Turn(turn).Move(0, Hub, 0));
        }
        car.Begin("Rotor_Tail", new(-330, 4230, -12_850)).Add("iron", Solids.Lathe(12, (0, -60), (130, -50), (130, 60), (0, 80)).Smooth(40)
            .Turn(0, 90, 0).Move(-330, 4230, -12_850));
        for (var i = 0; i < 3; i++)
            car.Add("dark green", Blade(120, 1950, 270, 20, 0).Turn(0, 0, 90).Turn(Rotations.Euler(i * 120, 0, 0))
                .Move(-330, 4230, -12_850));
        car.Begin("Hull");
    }

    static Shape Blade(float from, float to, float chord, float thick, float sag) =>
        Solids.Loft([.. new[] { 0f, 0.02f, 0.3f, 0.6f, 0.85f, 1 }.Select(t =>
    {
        var (z, y, wide) = (float.Lerp(from, to, t), -sag * t * t * 3, t == 0 ? chord * 0.5f : chord);
        return new Vector3[] { new(-wide * 0.75f, y, z), new(-wide * 0.1f, y - thick * 0.4f, z), new(wide * 0.25f, y, z),
            new(-wide * 0.1f, y + thick * 0.6f, z) };
    })], crease: 30);
}
