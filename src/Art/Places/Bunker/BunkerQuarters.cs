/*
 * Builds and furnishes the command room and the barracks, two of the rooms that Build puts in its
 * list. Each method makes its room, gives it floor, walls, beams and lamps, then sets the
 * furniture. Positions are in the bunker's own coordinates, while whatever is built inside the
 * action given to Stand counts from the spot and turn of that Stand. Stuff stays on the room until
 * it is set anew, and Beams and HangLamps both leave it at Details, so order matters where a piece
 * belongs elsewhere.
 */
namespace Lorvex.Art;

/// <summary>Where the war is thought about, and where one forgets it for some hours.</summary>
static partial class BunkerPlan
{
    static BunkerRoom Command()
    {
        var room = new BunkerRoom("command", -2.6f, 20.3f, 5.6f, 25.2f, 2.8f, 1024);
        room.Floor("duckboards", "planks");
        room.Wall(0, painted);
        room.Wall(1, painted);
        // Side 2 is the wall at MinZ, where the tread below begins. The opening comes from the
        // shared field, so change its place there and move the tread along with it.
        room.Wall(2, painted, toCommand);
        room.Wall(3, painted);
        // The step is only a wish: 8.2 / 1.2 rounds to 7 beams, which then stand 1.17 apart.
        room.Beams(1.2f);
        // Counts only the lamps inside this room, in the order of Lamps. Number 0 is the one at
        // 3.6, 22.4, over the map table; putting another of this room's lamps before it in the
        // list would move the shade.
        room.HangLamps(0);
        room.Tread(new(1.4f, 20.3f), new(1.2f, 24), new(-1, 23.4f));
        room.MapTable();
        room.RadioDesk();
        room.Files();
        return room;
    }

    static void MapTable(this BunkerRoom room)
    {
        const float x = 3.75f;
        const float z = 22.5f;
        // Just above the height of 0.86 given to Table below; change both together, or everything
        // on the table floats or sinks.
        const float top = 0.862f;
        // Three layers, each 0.2 smaller than the one below, leave a border of 0.1 all round.
        // Their tops lie at 0.012, 0.0145 and 0.017, so no two share a plane and flicker.
        room.Box("green wool", x - 0.1f, 0.006f, z, 3.1f, 0.012f, 2.6f, 0.003f);
        room.Box("red wool", x - 0.1f, 0.0085f, z, 2.9f, 0.012f, 2.4f, 0.001f);
        room.Box("green wool", x - 0.1f, 0.011f, z, 2.7f, 0.012f, 2.2f, 0.001f);
        room.Stand(x, 0, z, 0, () => room.Table(1.9f, 1.25f, 0.86f));
        room.Stand(new(x, top + 0.002f, z), Rotations.Euler(-90, 0, 0), () => room.Sheet("map", 1.42f));
        // stones hold its corners; what stands on it are men
        foreach (var (u, v) in new[] { (-0.66f, -0.5f), (0.67f, -0.48f), (0.64f, 0.52f) }) room.Soft("concrete", x + u, top + 0.02f, z + v,
            0.08f, 0.045f, 0.06f, 0.02f, 0.002f);
        // The dark blocks stand at u below 0 and the red ones above, with the front between them.
        // Each is turned by u * 90 degrees, from about -14 to 18, so that they don't look lined
        // up.
        foreach (var (u, v, red) in new[] { (-0.12f, 0.1f, false), (-0.16f, -0.06f, false), (-0.08f, 0.3f, false), (0.14f, 0.08f, true),
            (0.17f, -0.12f, true), (0.2f, 0.28f, true) })
            room.Stand(x + u, top + 0.002f, z + v, u * 90,
                () => room.Box(red ? "red steel" : "back card", 0, 0.011f, 0, 0.045f, 0.022f, 0.024f));
        room.Bar("pale wood", new(x + 0.3f, top + 0.006f, z - 0.44f), new(x + 0.72f, top + 0.006f, z - 0.3f), 0.035f, 0.005f, 0.001f);
        // The pencils are 0.004 thick from the middle out, so a height of 0.006 puts their
        // undersides at 0.002, right on the map.
        foreach (var (u, turn, finish) in new[] { (0.42f, 20f, "red steel"), (0.5f, -35f, "back card"), (0.36f, 70f, "rubber") })
            room.Stand(x - u, top + 0.006f, z + 0.55f, turn, () => room.Rod(finish, new(0, 0, -0.08f), new(0, 0, 0.08f), 0.004f, 6));
        room.Stand(x - 0.74f, top, z + 0.1f, 80, () => room.Mug("blue enamel"));
        room.Stand(x + 0.8f, top, z + 0.02f, -60, () => room.Mug("enamel"));
        room.Stand(x + 0.76f, top, z - 0.52f, 25, () =>
        {
            // binoculars
            foreach (var side in (float[])[-0.034f, 0.034f]) room.Rod("rubber", new(side, 0.034f, -0.06f), new(side * 1.15f, 0.034f, 0.07f),
                0.027f, 12);
            room.Box("rubber", 0, 0.034f, 0, 0.05f, 0.02f, 0.05f);
        });
        room.Stand(x - 0.2f, 0, z + 1.05f, 170, () => room.Stool());
        room.Stand(x + 1.25f, 0, z + 0.35f, 70, () => room.Stool());
    }

    static void RadioDesk(this BunkerRoom room)
    {
        const float top = 0.772f;
        // Turned by 90, so the desk's x runs along the wall and its z into the room. The wall is
        // at z = -0.36 in here, which is why the cables end at about -0.345, just in front of it.
        room.Stand(room.MinX + 0.36f, 0, 23.1f, 90, () =>
        {
            room.Table(2.1f, 0.66f);
            room.Stand(-0.45f, top, -0.1f, 6, () => room.Radio());
            room.Stand(0.08f, top, -0.12f, -4, () => room.Radio());
            room.Stand(0.62f, top, 0, 12, () => room.Telephone());
            room.Stand(new(-0.3f, top + 0.002f, 0.2f), Rotations.Euler(-90, 8, 0), () => room.Sheet("notes", 0.21f));
            // A little higher than the first sheet, so that the two don't share a plane where
            // their corners come close.
            room.Stand(new(-0.06f, top + 0.003f, 0.22f), Rotations.Euler(-90, -12, 0), () => room.Sheet("notes", 0.21f));
            room.Stand(0.86f, top, 0.18f, 40, () => room.Mug("enamel"));
            room.Stand(0.1f, 0, 0.66f, 175, () => room.Stool());
            // the sets' own battery below
            room.Box("black iron", -0.5f, 0.13f, -0.08f, 0.36f, 0.26f, 0.2f, 0.01f);
            room.Tube("rubber", 0.007f, 5, new(-0.5f, 0.26f, -0.08f), new(-0.62f, 0.5f, -0.3f), new(-0.55f, 0.8f, -0.31f));
            room.Tube("rubber", 0.006f, 5, new(-0.5f, 1, -0.22f), new(-0.52f, 1.2f, -0.34f), new(-0.52f, 2.6f, -0.345f));
        });
        room.Stand(new(room.MinX + 0.006f, 1.75f, 22.9f), Rotations.Euler(0, 90, 0), () => room.Sheet("map", 1.5f));
        // Strips along the lower and upper edge of the wall map. It is square, 1.5 each way around
        // 1.75, so its edges are at 1 and 2.5 and each strip overlaps the paper slightly. They
        // follow the map's height and size only by hand.
        foreach (var y in (float[])[0.99f, 2.51f]) room.Box("pale wood", room.MinX + 0.012f, y, 22.9f, 0.02f, 0.035f, 1.56f);
        // The quarter turn puts the sheet against the wall, and the 3 degrees tilt it within its
        // own plane. Swapping the two would lean it off the wall instead.
        room.Stand(new(room.MinX + 0.006f, 1.6f, 24.1f), Rotations.Euler(0, 90, 0) * Rotations.Euler(0, 0, 3), () =>
            room.Sheet("notes", 0.2f));
        room.Stand(new(room.MinX + 0.006f, 1.66f, 24.4f), Rotations.Euler(0, 90, 0) * Rotations.Euler(0, 0, -2), () =>
            room.Sheet("photo", 0.12f));
    }

    static void Files(this BunkerRoom room)
    {
        room.Stand(room.MaxX - 0.24f, 0, 24.2f, -90, () => room.Locker());
        room.Stand(room.MaxX - 0.19f, 0, 21.25f, -90, () => room.Shelf(1.3f, 1.9f, 5));
        room.Stuff = Stuff.Details;
        // the time, on which all depends
        room.Stand(new(4.5f, 2.15f, room.MaxZ), Rotations.Euler(0, 180, 0), () =>
        {
            // Turned to face the room, the clock is built up along z: case to 0.05, dial to 0.053,
            // then marks, short hand and long hand, each in front of the last. Keep that order of
            // depths, or a part vanishes behind another.
            room.Rod("black iron", new(0, 0, 0), new(0, 0, 0.05f), 0.17f, 24);
            room.Rod("enamel", new(0, 0, 0.045f), new(0, 0, 0.053f), 0.155f, 24);
            for (var hour = 0; hour < 12; hour++)
            {
                // Twelve marks, 30 degrees apart, from 0.12 to 0.143 and so inside the dial's
                // 0.155. Those at 0, 3, 6 and 9 are about twice as wide.
                var way = Rotations.Euler(0, 0, hour * 30) * Vector3.UnitY;
                room.Bar("rubber", way * 0.12f + new Vector3(0, 0, 0.054f), way * 0.143f + new Vector3(0, 0, 0.054f), hour % 3 == 0 ? 0.013f
                    : 0.006f, 0.002f, 0);
            }
            // About 0.078 long and the broader of the two; the next one is about 0.112 and still
            // ends short of the marks.
            room.Bar("rubber", new(0, 0, 0.056f), new(0.055f, 0.055f, 0.056f), 0.012f, 0.002f, 0);
            room.Bar("rubber", new(0, 0, 0.058f), new(-0.1f, 0.05f, 0.058f), 0.008f, 0.002f, 0);
        });
        room.Stand(-1.5f, 0, room.MaxZ - 0.25f, 180, () => room.AmmoCrate());
        room.Stand(-1.52f, 0.262f, room.MaxZ - 0.25f, 184, () => room.AmmoCrate());
        // The last argument points from the wall into the room: -Z for the wall at MaxZ, +X for
        // the one at MinX.
        room.Cables(3, new(room.MinX, 2.6f, room.MaxZ), new(room.MaxX, 2.6f, room.MaxZ), -Vector3.UnitZ);
        room.Cables(2, new(room.MinX, 2.6f, room.MinZ), new(room.MinX, 2.6f, room.MaxZ), Vector3.UnitX);
    }

    static BunkerRoom Barracks()
    {
        var room = new BunkerRoom("barracks", -3, 1.6f, 7.6f, 9.2f, 2.7f, 2048);
        room.Floor("duckboards", "planks");
        // Each band runs up to its number, starting where the one before ended: planks to 1.3, a
        // timber rail to 1.36, limewash above. The 9 is simply higher than any wall here. Only
        // side 0, at MaxZ, has a door.
        for (var side = 0; side < 4; side++) room.Wall(side, [(1.3f, "planks"), (1.36f, "timber"), (9, "limewash")], side == 0
            ? [toBarracks] : []);
        room.Beams(1.18f);
        // Number 3 among this room's lamps is the one at -1.9, 7.1, above the table with the
        // radio.
        room.HangLamps(3);
        // From the door inwards; the next one crosses its end at z 4.4 and runs along the row of
        // beds.
        room.Tread(new(2.3f, 9.2f), new(2.3f, 4.4f));
        room.Tread(new(-2.4f, 4.4f), new(7, 4.4f));
        // logs stand in the corners and between the beds
        room.Stuff = Stuff.Shell;
        // Each log stands 0.1 in from both walls of its corner and is 0.12 thick from the middle
        // out, so it reaches slightly into them and leaves no gap. The places are plain numbers
        // and don't follow the room's bounds.
        foreach (var (x, z) in new[] { (-2.9f, 1.7f), (7.5f, 1.7f), (-2.9f, 9.1f), (7.5f, 9.1f) }) room.Rod("timber", new(x, 0, z),
            new(x, room.Tall, z), 0.12f, 10);

        // Index numbers the six beds from 0. The wide space between 0.32 and 4.3 is left for the
        // three lockers set further down.
        foreach (var (number, x) in new[] { -2.42f, -1.05f, 0.32f, 4.3f, 5.67f, 7.02f }.Index())
        {
            room.Stand(x, 0, room.MinZ + 1.06f, 180, () => room.Bunks(number));
            room.Stuff = Stuff.Details;
            room.Stand(x + room.Chance(-0.1f, 0.1f), 0, room.MinZ + 1.9f, room.Chance(150, 210), () => room.Boots());
            // Beds 0, 2 and 4 get a crate at their foot.
            if (number % 2 == 0) room.Stand(x - 0.1f, 0, room.MinZ + 2.55f, room.Chance(-4, 4), () => room.AmmoCrate());
            // what one looks at before one sleeps
            var print = ((string[])["photo", "house", "friends", "sun", "photo", "dove"])[number];
            // The list above has one print for each of the six beds, so a seventh bed needs a
            // seventh print, or the index throws. The photo is made half as large as the others.
            room.Stand(new(x + 0.1f, 1.02f, room.MinZ + 0.006f), Rotations.Euler(0, 0, room.Chance(-4, 4)), () =>
                room.Sheet(print, print == "photo" ? 0.12f : 0.24f));
        }
        // Both x values lie midway between two beds: -0.37 between -1.05 and 0.32, 4.98 between
        // 4.3 and 5.67.
        foreach (var (x, y, finish) in new[] { (-0.37f, 1.2f, "canvas"), (4.98f, 1.15f, "green wool") })
            room.Stand(x, y - 0.5f, room.MinZ + 2.24f, 0, () => room.Rucksack(finish));
        foreach (var x in (float[])[1.72f, 2.52f, 3.32f]) room.Stand(x, 0, room.MinZ + 0.25f, 0, () => room.Locker());
        // whoever can't sleep sits here
        room.Stand(-2.2f, 0, 7.2f, 90, () => room.Table(1.3f, 0.7f));
        // Unlike on the radio desk, these things are placed in the room and not inside the table's
        // Stand, so moving the table means moving each of them too.
        room.Stand(-2.25f, 0.772f, 7.35f, 100, () => room.Radio());
        room.Stand(-1.95f, 0.772f, 6.9f, 10, () => room.Mug("enamel"));
        room.Stand(new(-2.05f, 0.775f, 6.75f), Rotations.Euler(-90, 60, 0), () => room.Sheet("notes", 0.18f));
        room.Stand(-1.35f, 0, 7.1f, 260, () => room.Stool());
        room.Stand(-2.3f, 0, 8.35f, 20, () => room.Stool());
        room.Stand(5.1f, 0, room.MaxZ, 180, () => room.Pegs(5, 0));
        room.Stand(5.1f, 0, room.MaxZ - 0.24f, 180, () => room.Bench(2.1f));
        room.Stand(4.5f, 0, room.MaxZ - 0.3f, 170, () => room.Boots());
        room.Stand(5.6f, 0, room.MaxZ - 0.3f, 190, () => room.Boots());
        room.Stand(7.2f, 0, 7.4f, -90, () => room.Rucksack("green wool"));
        room.Stand(7.25f, 0, 6.85f, -80, () => room.Rucksack("canvas"));
        room.Stand(7.2f, 0, 6.2f, -95, () => room.Rucksack("brown wool"));
        room.Box("red wool", 2.4f, 0.006f, 4.7f, 2.4f, 0.012f, 1.5f, 0.003f);
        room.Box("grey wool", 2.4f, 0.0085f, 4.7f, 2.1f, 0.012f, 1.2f, 0.001f);
        room.Cables(2, new(room.MinX, 2.5f, room.MaxZ), new(room.MaxX, 2.5f, room.MaxZ), -Vector3.UnitZ);
        return room;
    }
}
