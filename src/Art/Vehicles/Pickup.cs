/*
 * Adds a pickup to the Coach it is given, from a paint name and a flag for the gun. Build calls
 * the steps in turn: outer sheets, face, cab, bed, inside, the gun if there is one, then both
 * axles. They share only that Coach and the constants below, and a step that opens a named part
 * goes back to "Hull" before it ends, so that the next one adds to the body again. Across is x
 * with 0 in the middle, up is y, ahead is z.
 */
using static Lorvex.Art.Gear;
using static Lorvex.Art.Plating;

namespace Lorvex.Art;

/// <summary>A pickup as volunteers bring it: a round civil body under house paint, an open bed, for one side a heavy machine gun on
/// it.</summary>
static class Pickup
{
    /// <summary>
    /// Front and Rear are the z of the axles, 1480 + 1520 = 3000 apart. Arches, flares, wells and
    /// wheels are placed from them and move together; the doors and the bonnet have numbers of
    /// their own and stay.
    /// </summary>
    const float Front = 1480;
    const float Rear = -1520;
    const float Tyre = 418;
    const float Track = 775;
    const float Half = 890;
    const float Belt = 1130;
    const float Roof = 1760;
    const float Bed = -750;
    const float End = -2590;
    /// <summary>
    /// Upper face of the bed's floor. Ribs 14 high lie on it, so loads are put at Floor + 14.
    /// </summary>
    const float Floor =
        760;

    /// <param name="gun">On a pillar on the bed.</param>
    public static void Build(Coach car, string paint, bool gun)
    {
        car.Mud = 1100;
        Skin(car, paint, gun);
        Face(car, paint);
        Cab(car, paint, gun);
        Tray(car, paint, gun);
        Inside(car, gun);
        if (gun) Gun(car);
        for (var axle = 1; axle <= 2; axle++)
            car.Axle(axle, Tyre, Track, axle == 1 ? Front : Rear, Wheel);
    }

    static Shape Wheel() => Wheels.Tyre(Tyre, 275, 212, 24, 13, 14).Add(Wheels.Rim("grey", 212, 275, 6, 0.15f));

    /// <summary>Sheet steel isn't flat: it swells below the windows and draws in towards the ends.</summary>
    static Vector3 Swell(Vector3 p)
    {
        // Both ends draw in by a square, so the sheet leaves the straight part without a kink:
        // nothing up to z 1700, the full 200 at z 2500. A fender corner at x 890, y 800, z 2480
        // has nose 0.975 and lands at 890 + 34 - 190 = 734. The shift depends on y, z and the sign
        // of x, not on how far out a point is, so sheets that lie one behind the other keep their
        // distance.
        var nose = MathF.Max(0, p.Z - 1700) / 800;
        var tail = MathF.Max(0, -p.Z - 1700) / 900;
        return p with { X = p.X + MathF.Sign(p.X) * (34 * MathF.Cos((p.Y - 800) / 420) - 200 * nose * nose - 40 * tail * tail) };
    }

    /// <summary>Cut fine enough to be bent.</summary>
    static Shape Swollen(Shape sheet, float cell = 300) => sheet.Finer(cell).Bend(Swell).Smooth(48);

    static void Skin(Coach car, string paint, bool gun)
    {
        const float Arch = 455;
        // Side sheet with a wheel arch, as (z, y, rounding), from the front edge along the bottom
        // to the rear. The upper edge is the closing line from (to, top) back to (from, ahead): it
        // falls from 1112 to 940 on the fender and is level on the bed. The arch takes 455 to each
        // side of the wheel, so from and to must lie further out than that, or the outline crosses
        // itself.
        Vector2[] Cut(float from, float to, float wheel, float ahead, float top) =>
            Outline((from, ahead, 60), (from, 520, 20), (wheel + Arch, 480, 10), (wheel + Arch - 40, 690, 60), (wheel + 290, 850, 120),
                (wheel - 290, 850, 120), (wheel - Arch + 40, 690, 60), (wheel - Arch, 480, 10), (to, 480, 10), (to, top, 10));
        // fender, two doors and the side of the bed, with seams between them
        car.Both(paint, Swollen(Plate(Cut(2480, 985, Front, 940, 1112), Half, 24, 7)));
        foreach (var (front, back) in new[] { (975f, 60f), (50, -735) })
        {
            // The rear door ends at -735, near the arch, so its lower corner is cut off from
            // (-735, 830) to (-615, 420); the front door stays square.
            var rear = back < -700;
            car.Both(paint, Swollen(Plate(rear ? Outline((front, 420, 30), (front, Belt, 10), (back, Belt, 10), (back, 830, 30),
                (back + 120, 420, 80))
                : Outline((front, 420, 40), (front, Belt - 8, 30), (back, Belt, 10), (back, 420, 30)), Half, 24, 7)));
            car.PutBoth(Of("black", Solids.Cushion(new(30, 44, 190), 12, 4, 1)), Half + 40, 1010, back + 150);
        }
        // Backing that shows as dark seams between the sheets. They are 24 thick around Half, so
        // their inner face is at Half - 12, while this one's outer face is at Half - 23. It goes
        // through the same Swell, or it would come through the paint where the body draws in.
        car.Both("black", Swollen(Plate(Rect(-800, 440, 960, 1120), Half - 26, 6, 0)));
        car.Both(paint, Swollen(Plate(Cut(Bed, End, Rear, 1120, 1120), Half, 24, 7)));
        car.Marked(!gun, 520, 760, 420, sign => Swollen(sign.Move(Half + 14, 0, 0)));
        // flares of black plastic, a step between the wheels
        foreach (var z in new[] { Front, Rear })
            car.Both("plastic", Flare([new(z + Arch - 2, 500), new(z + Arch - 36, 700), new(z + 290, 858), new(z + 130, 890),
                new(z - 130, 890), new(z - 290, 858), new(z - Arch + 36, 700), new(z - Arch + 2, 500)], Half - 30, Half + 52, 22));
        car.Both("iron", Gear.Pipe(38, 8, new(Half - 60, 420, 960), new(Half + 70, 400, 900), new(Half + 70, 400, -900),
            new(Half - 60, 420, -960)));
        car.Wells(Half - 30, 300, 880, 860, 480, Front, Rear);
    }

    static void Face(Coach car, string paint)
    {
        // the bonnet swells in the middle and falls to the face
        var rings = new List<Vector3[]>();
        // Each ring is nine points across, with x from -1 to 1. The square lifts the middle by 30,
        // and the sixth power bends down little but the rim: the first ring is 1190 high in the
        // middle, 1181 halfway out and 1080 at the edge. Points run from +x to -x; turned round,
        // the sheet would face down.
        foreach (var (z, half, y) in new[] { (960f, 900f, 1160f), (1400, 900, 1128), (1900, 888, 1086), (2250, 800, 1036), (2450, 712, 985),
            (2530, 680, 920) })
            rings.Add([.. Enumerable.Range(0, 9).Select(i => (i - 4) / 4f)
                .Select(x => new Vector3(-x * half, y + 30 * (1 - x * x) - 80 * MathF.Pow(MathF.Abs(x), 6), z))]);
        car.Add(paint, Solids.Sheet(rings));
        car.Both(paint, Solids.Box(14, 6, 1200, 3).Turn(4, 3, 0).Move(420, 1124, 1620));
        car.Add("black", Upright(Outline((-560, 690, 60), (560, 690, 60), (640, 930, 40), (-640, 930, 40)), 2500, 40, 10));
        for (var i = 0; i < 3; i++) car.Add("bright", Solids.Box(1120 + i * 40, 16, 20, 5).Move(0, 745 + i * 66, 2524));
        car.Both("lamp", Swollen(Solids.Cushion(new(230, 130, 300), 50, 6, 2).Turn(0, -34, 0).Move(716, 866, 2390)));
        car.Both("amber", Solids.Cushion(new(60, 90, 160), 26, 4, 1).Turn(0, -20, 0).Move(812, 885, 2240));
        // the bumper, and a bar of welded pipe before it
        car.Add(paint, Swollen(Solids.Cushion(new(1780, 300, 260), 80, 10, 3).Move(0, 560, 2460)));
        car.Add("black", Box(-420, 470, 2560, 420, 620, 2598, 14), Gear.Pipe(30, 8, new(-620, 480, 2620), new(-620, 900, 2640),
            new(-480, 1010, 2630), new(480, 1010, 2630), new(620, 900, 2640), new(620, 480, 2620)),
            Gear.Pipe(26, 8, new(-620, 700, 2636), new(620, 700, 2636)));
        car.PutBoth(Gear.Lamp(70), 300, 800, 2650);
    }

    static void Cab(Coach car, string paint, bool gun)
    {
        var hull = Hull.Of((845, Belt), (640, Roof), (1020, Belt), (330, Roof - 46), (150, Roof - 8), (-250, Roof), (-560, Roof - 30),
            (-735, Belt));
        var side = hull.Side(1, 0.2f, 0);
        var front = hull.Side(0, 0.6f, 1);
        var back = hull.Side(0, 0.1f, -1);
        car.Glazed(side, paint, "inside dark", true, 0, Pane(36, (870, Belt + 34), (300, Roof - 96), (60, Roof - 74), (60, Belt + 34)),
            Pane(36, (-30, Belt + 34), (-30, Roof - 76), (-500, Roof - 96), (-640, Belt + 34)));
        // Panes are drawn in the flat of their side. On the sloping windscreen the second number
        // is z, 970 down to 410, within the 1020 to 330 that the profile gives it; on the steep
        // back window it is a height.
        car.Glazed(front, paint, "inside dark", false, 0, Pane(60, (-790, 970), (790, 970), (620, 410), (-620, 410)));
        car.Glazed(back, paint, "inside dark", false, 0,
            Pane(50, (-680, Belt + 90), (680, Belt + 90), (560, Roof - 110), (-560, Roof - 110)));
        // Finds the roof by the way its sides face. The three roof pieces point up by more than
        // 0.97, the windscreen only by 0.76 and the open underside down, so a windscreen laid much
        // flatter would be closed with sheet as well.
        foreach (var top in hull.Sides().Where(one => one.Outward.Y > 0.9f)) car.Closed(top, paint, "inside dark");
        // rounder where roof and sides meet
        car.Both(paint, Gear.Pipe(24, 8, new(800, Belt + 10, 990), new(655, Roof - 56, 340), new(636, Roof - 20, 150),
            new(634, Roof - 12, -250), new(644, Roof - 44, -560), new(830, Belt + 6, -730)));
        foreach (var x in new[] { -330, 330 }) car.Add("plastic", front.Lay(Solids.Box(8, 12, 560, 2).Turn(8, 0, 0).Move(16, 900, x)));
        car.PutBoth(Of(paint, Solids.Cushion(new(190, 160, 110), 40, 6, 2).Move(100, 0, 0))
            .With("lamp", Solids.Box(150, 120, 6, 2).Move(100, 0, -56)), 840,
            1220, 800);
        car.Put(Antenna(1300, 6), 700, 1150, 980);
        // With a gun the roof stays bare: its muzzle lies at z -280 and 1950 high, right above the
        // cab, where the lamps would stand at 1910.
        if (gun) return;
        // a rack with a bar of lamps, what the crew needs
        car.Add("black", Gear.Pipe(16, 6, new(-560, Roof, 60), new(-560, Roof + 90, 60), new(560, Roof + 90, 60), new(560, Roof, 60)),
            Gear.Pipe(16, 6, new(-560, Roof, -460), new(-560, Roof + 90, -460), new(560, Roof + 90, -460), new(560, Roof, -460)),
            Gear.Pipe(14, 6, new(-560, Roof + 90, 60), new(-560, Roof + 90, -460)),
            Gear.Pipe(14, 6, new(560, Roof + 90, 60), new(560, Roof + 90, -460)));
        foreach (var x in new[] { -390, -130, 130, 390 }) car.Put(Gear.Lamp(66), x, Roof + 150, 80);
        car.Put(Roll(900, 90), 0, Roof + 88, -300);
    }

    static void Tray(Coach car, string paint, bool gun)
    {
        car.Add("black", Box(-800, Floor - 40, End + 20, 800, Floor, Bed, 4));
        for (var i = 0; i < 9; i++) car.Add("black", Box(-740 + i * 170, Floor, End + 40, -660 + i * 170, Floor + 14, Bed - 20, 4));
        car.Both("inside dark", Box(770, Floor, End + 20, 800, 1110, Bed, 4)).Both("black", Box(770, 1100, End, 930, 1140, Bed, 12));
        car.Add(paint, Upright(Rect(-870, Floor - 20, 870, 1120, 20), Bed - 12, 24, 5));
        // Boxes over the rear wheels: a tyre of radius 418 reaches 836 above the ground, higher
        // than the floor at 760.
        car.Both("inside dark", Box(540, Floor, Rear - 430, 780, 990, Rear + 430, 40));
        // the tailgate hangs open, with its chains; it gives way to the ground behind a ditch
        car.Begin("LX tailgate");
        car.Add(paint, Solids.Box(1560, 40, 430, 8).Move(0, Floor - 30, End - 220))
            .Add("inside dark", Solids.Box(1440, 12, 330, 4).Move(0, Floor - 6, End - 220));
        car.Both("iron", Rod(new(775, 1050, End + 20), new(775, Floor, End - 330), 9, 5));
        // The rear bumper is added before Begin("Hull") and so belongs to the tailgate's part; the
        // tail lamps after it belong to the hull.
        car.Add("black", Solids.Cushion(new(1740, 170, 200), 50, 4, 1).Move(0, 540, End - 40)).Begin("Hull");
        car.Both("tail lamp", Solids.Cushion(new(60, 280, 90), 20, 3, 1).Move(880, 960, End + 20));
        car.Add("black", Box(-480, 420, End + 100, -400, 640, 2300, 4), Box(400, 420, End + 100, 480, 640, 2300, 4),
            Box(-560, 400, 900, 560, 900, 2300, 30));
        car.Axles(Track, Tyre, 480, Front, Rear);
        car.Add("iron", Solids.Cylinder(80, 560, 12, 10).Move(320, 420, -900), Rod(new(320, 400, -1100), new(520, 430, End - 60), 26));
        if (gun) return;
        car.Put(Crate(820, 300, 400), -260, Floor + 14, -990).Put(Jerrycan("olive"), 330, Floor + 14, -900)
            .Put(Jerrycan("green"), 330, Floor + 14, -1090).Put(Bag(480, 330, 340), 560, Floor + 14, -2330, Rotations.Euler(0, 30, 0));
        // bars that men in the bed hold on to
        car.Add("black", Gear.Pipe(24, 8, new(-840, 1130, Bed - 60), new(-800, 1700, Bed - 60), new(800, 1700, Bed - 60),
            new(840, 1130, Bed - 60)));
    }

    static void Inside(Coach car, bool gun)
    {
        car.Add("inside dark", Box(-840, 440, Bed, 840, 470, 1000, 4), Solids.Cushion(new(1560, 230, 380), 70, 8, 2).Move(0, 1060, 830),
            Box(-130, 470, -400, 130, 720, 800, 30));
        car.Put(Dials((-480, 50), (-350, 50)), 0, 1130, 640);
        car.SeatFor(0, -400, 800, 90, Seat(460, 600));
        car.Steering(new(-400, 1045, 495), 28, Gear.Wheel(185, 14));
        // Seat numbers mean other places with a gun: 1 is then the shooter on the bed, 2 the place
        // beside the driver, and 3 and 4 share the back. Without one, 1 sits beside the driver, 2
        // has the back bench, and 3 and 4 face each other on the bed.
        if (gun)
        {
            // who shoots stands on the bed; the others sit inside
            car.SeatFor(1, 0, Floor + 960, -1960).SeatFor(2, 400, 800, 90, Seat(460, 600))
                .SeatFor(3, -400, 800, -560, Seat(560, 560))
                .SeatFor(4, 400, 800, -560, Seat(560, 560));
            return;
        }
        car.SeatFor(1, 400, 800, 90, Seat(460, 600)).SeatFor(2, 0, 800, -560, Seat(1200, 560));
        car.SeatFor(3, -600, 1200, -1250, null, 90).SeatFor(4, 600, 1200, -1900, null, -90);
        car.Mark("Lamp L", new(-750, 900, 2480)).Mark("Lamp R", new(750, 900, 2480)).Mark("Exhaust", new(520, 430, End - 80), 180);
    }

    static void Gun(Coach car)
    {
        const float Z = -1420;
        const float Top = Floor + 1130;
        car.Add("iron", Solids.Lathe(16, (0, 0), (300, 0), (300, 16), (90, 30), (70, 60), (62, 1010), (0, 1010)).Smooth(40).Turn(-90, 0, 0)
            .Move(0, Floor + 10, Z));
        for (var i = 0; i < 4; i++)
        {
            var way = Rotations.Euler(0, 45 + i * 90, 0) * Vector3.UnitZ;
            car.Add("iron", Rod(new Vector3(0, Floor + 500, Z) + way * 60, new Vector3(0, Floor + 16, Z) + way * 420, 20));
        }
        car.Begin("TurretYaw", new(0, Top - 90, Z));
        car.Add("iron", Solids.Cylinder(76, 70, 14, 6).Turn(90, 0, 0).Move(0, Top - 70, Z),
            Box(-90, Top - 40, Z - 70, -66, Top + 90, Z + 70, 6), Box(66, Top - 40, Z - 70, 90, Top + 90, Z + 70, 6),
            Box(-90, Top - 44, Z - 70, 90, Top - 20, Z + 70, 4));
        // a shield cut from somebody's boiler, with a notch that its gunner aims through
        car.Add("olive", Upright(Outline((-520, Top - 260, 60), (-90, Top - 260, 0), (-90, Top + 160, 0), (90, Top + 160, 0),
            (90, Top - 260, 0), (520, Top - 260, 60), (470, Top + 420, 90), (200, Top + 420, 30), (140, Top + 210, 50),
            (-140, Top + 210, 50), (-200, Top + 420, 30), (-470, Top + 420, 90)), Z + 330, 12, 3))
                .Both("iron", Rod(new(80, Top - 30, Z + 50), new(330, Top - 60, Z + 326), 14));
        // The gun tilts about the point it is put at, and its part hangs on TurretYaw, so it also
        // turns with the mount. The shield belongs to TurretYaw and doesn't tilt, hence its notch,
        // 180 wide. Muzzle, grip and both hands name TurretPitch to follow the gun.
        car.Begin("TurretPitch", new(0, Top + 40, Z), "TurretYaw").Put(Guns.Degtyarev(), 0, Top + 40, Z).Begin("Hull");
        car.Mark("Muzzle", new(0, Top + 60, Z + 1140), on: "TurretPitch").Mark("Grip", new(0, Top + 60, Z - 620), on: "TurretPitch");
        foreach (var side in new[] { -1, 1 }) car.Hold(side, new(side * 92, Top + 80, Z - 610), Quaternion.Identity, "TurretPitch");
        car.Put(Crate(700, 260, 360), 420, Floor + 14, -1050, Rotations.Euler(0, 84, 0)).Put(AmmoCan(), -560, Floor + 14, -1000)
            .Put(AmmoCan(), -560, Floor + 14, -1330, Rotations.Euler(0, 12, 0));
        // The same three marks as at the end of Inside, which returns before them when there is a
        // gun. Change both together.
        car.Mark("Lamp L", new(-750, 900, 2480)).Mark("Lamp R", new(750, 900, 2480)).Mark("Exhaust", new(520, 430, End - 80), 180);
    }
}
