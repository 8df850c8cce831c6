using static Lorvex.Art.Metalwork;

namespace Lorvex.Art;

/// <summary>A steel tube with a wooden sleeve, and the grenade that sticks out in front.</summary>
static class Launchers
{
    const float Mouth = 305;

    public static IEnumerable<Weapon> All => [new("rpg7lx", Scripts.Launcher, Shoulder)];

    static Workpiece Shoulder()
    {
        const string Steel = "blued";
        var gun = new Workpiece { Bore = 84 };
        gun.Add(Steel, Turned(0, 22, (20.4f, Mouth - 60), (20.4f, Mouth), (23, Mouth), (24, Mouth - 2), (24, Mouth - 14),
            (22.4f, Mouth - 16), (22.4f, -52),
            (22.4f, -330), (30, -352), (32, -380), (24, -420), (22.4f, -440), (22.4f, -560), (26, -575), (46, -642), (47, -645),
                (44, -645), (20, -570)).Flip());
        // the sleeve that keeps the cheek from the heat, in two halves held by bands
        gun.Add("wood", Turned(0, 20, (22, -300), (30, -300), (33, -296), (34, -200), (33, -64), (30, -60), (22, -60)));
        foreach (var z in new[] { -292f, -182, -68 })
            gun.Add(Steel, Turned(0, 20, (33, z - 6), (35.4f, z - 6), (35.4f, z + 6), (33, z + 6)));

        // trigger in front, a second grip behind it
        gun.Add(Steel, Plate(Outline((-26, -44, 4), (66, -44, 4), (72, -20, 2), (-32, -20, 2)), 26, 2)).Trigger(Steel, 22, 72, -43, 27);
        gun.Add("wood", Fittings.Grip(-42, -140, 14, 40, 30, -84), Fittings.Grip(-30, -134, -8, 38, 30, -84).Move(0, 0, -152))
            .Add(Steel, Block(0, -27, -152, 24, 14, 40, 2));
        gun.Add("parts", Plate(Outline((-30, -40, 2), (-20, -40, 2), (-26, -26, 2), (-38, -22, 2)), 8, 1));

        // sights that fold down on the tube
        // the rear one is a frame: what stands below the notch is seen through it
        gun.Add(Steel, Block(0, 25, 8, 22, 10, 40, 1.5f), Upright(Sharp((-9, 26), (9, 26), (9, 64), (-9, 64)), 8, 5, 0.6f,
            Sharp((-6.4f, 32), (6.4f, 32), (6.4f, 62), (-6.4f, 62)))).Notch(Steel, 8, 62, 72, 18, 3.6f, 4, 4);
        // catches hold the notch on it; a mark for each hundred metres, and cuts that keep its back from shining
        gun.Add("parts", Both(Block(9.6f, 64.5f, 8, 3, 4.5f, 7, 0.8f)));
        for (var i = 0; i < 5; i++)
            gun.Add("white", Block(i % 2 == 0 ? 7.7f : -7.7f, 35 + i * 6, 5.4f, 1.8f, 0.7f, 0.4f, 0))
                .Add(Steel, Block(0, 62.8f + i * 1.1f, 5.9f, 16.4f, 0.5f, 0.5f, 0));
        gun.Add(Steel, Block(0, 25, 232, 20, 10, 34, 1.5f), Plate(Outline((226, 26, 0), (238, 26, 0), (235, 61, 2), (229, 61, 2)), 10, 1))
            .Ears(Steel, 232, 72, 8);
        // mount for a telescope on the left, loops for the sling
        gun.Add(Steel, Block(-26, 4, 60, 8, 20, 70, 1.5f),
            Solids.Tube(Solids.Curve(3, new(-16, -16, 268), new(-26, -26, 268), new(-26, -26, 284), new(-16, -16, 284)),
            2, 6), Solids.Tube(Solids.Curve(3, new(-16, -16, -462), new(-28, -28, -462), new(-28, -28, -446), new(-16, -16, -446)), 2, 6));

        gun.Begin("Round");
        Grenade(gun);
        return gun.Point("Muzzle", 0, 0, Mouth).Point("RoundPosition", 0, 0, Mouth).Point("Support", 0, -78, -152)
            .Point("EjectionPort", 0, 0, -120).Number("BoltTravel", 0);
    }

    /// <summary>Fuse, cone, the belly that holds the charge, the slim motor with its nozzles; fins wait folded inside the tube.</summary>
    static void Grenade(Workpiece gun)
    {
        gun.Add("shell green", Turned(0, 22, (0, Mouth - 50), (19, Mouth - 50), (20, Mouth - 46), (20, Mouth + 96),
            (17, Mouth + 100), (17, Mouth + 168),
            (21, Mouth + 176), (40, Mouth + 206), (42.5f, Mouth + 214), (42.5f, Mouth + 262), (41, Mouth + 268),
                (16, Mouth + 392), (14, Mouth + 394)));
        gun.Add("parts", Turned(0, 16, (14, Mouth + 393), (14, Mouth + 404), (11, Mouth + 408), (10, Mouth + 430),
            (7, Mouth + 440), (0, Mouth + 441)),
            Turned(0, 22, (42.4f, Mouth + 234), (43.2f, Mouth + 235), (43.2f, Mouth + 240), (42.4f, Mouth + 241)));
        for (var i = 0; i < 6; i++)
            gun.Add("rubber", Rod(0, 0, 5, 4, 8, 0.2f).Turn(-62, 0, 0).Move(0, 17.5f, Mouth + 104).Turn(0, 0, i * 60));
    }
}
