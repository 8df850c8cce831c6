/*
 * Builds the hall, from its shell to the mugs on its tables, as one BunkerRoom that Hall creates
 * and hands from one method to the next. Each method furnishes one side or group, mostly through
 * Stand, which moves and turns all that its action draws. They share the room's Stuff, which sorts
 * what is drawn next into a part of the model and stays until it is set again; some methods start
 * with what the one before left, so their order matters. Walls are reached through MinX, MaxX,
 * MinZ and MaxZ, but most places are plain metres and don't follow if the room changes.
 */
namespace Lorvex.Art;

/// <summary>Where everybody comes through and most of them stay: a stove with a bench before it, a long table, coats, the children's
/// pictures.</summary>
static partial class BunkerPlan
{
    /// <summary>
    /// How tall the two layers under the ceiling are. HoldUp takes both from the room's height to
    /// get the length of the posts: 2.95 - 0.12 - 0.22 leaves 2.61 metres.
    /// </summary>
    const float GirderHigh = 0.22f;
    const float JoistHigh = 0.12f;

    /// <summary>
    /// Walls are numbered from the north by way of east and south to west, each followed by its
    /// openings. The paths in Underfoot and the bags in WayOut are set by hand to suit these doors,
    /// so a door that moves needs them moved as well.
    /// </summary>
    static BunkerRoom Hall()
    {
        // West, south, east and north edge, then the height: 15.2 by 10.5 metres, 2.95 high.
        var room = new BunkerRoom("hall", -3, 9.5f, 12.2f, 20, 2.95f, 2048);
        room.Floor("screed", "planks");
        room.Wall(0, painted, Built(toCommand), Built(toCorridor));
        room.Wall(1, painted, Built(lookout));
        room.Wall(2, painted, Built(toBarracks), toLobby);
        room.Wall(3, painted, Built(toExit));
        room.HoldUp();
        room.HangLamps(1);
        room.Fireside();
        room.LongTable();
        room.NorthSide();
        room.EastSide();
        room.SouthSide();
        room.WayOut();
        room.Underfoot();
        room.HallPipes();
        return room;
    }

    /// <summary>Joists on two girders, and these on posts with braces.</summary>
    static void HoldUp(this BunkerRoom room)
    {
        room.Stuff = Stuff.Details;
        // Joists run from south to north, the first 0.65 from the west wall. A box is given by its
        // middle and its full size, so half a joist's height below the ceiling lets it touch
        // there.
        for (var x = room.MinX + 0.65f; x < room.MaxX; x += 1.27f)
            room.Box("timber", x, room.Tall - JoistHigh / 2, (room.MinZ + room.MaxZ) / 2, 0.09f, JoistHigh, room.MaxZ - room.MinZ, 0.008f);
        var under = room.Tall - JoistHigh - GirderHigh;
        // Each girder with the places of its posts along x. The northern one has none at -0.6,
        // near which the paths from the exit pass.
        foreach (var (z, posts) in new (float, float[])[] { (12.6f, [-0.6f, 4.3f, 8.7f]), (16.4f, [4.3f, 8.7f]) })
        {
            room.Stuff = Stuff.Details;
            room.Box("timber", (room.MinX + room.MaxX) / 2, under + GirderHigh / 2, z, room.MaxX - room.MinX, GirderHigh, 0.2f, 0.012f);
            foreach (var x in posts)
            {
                // Post and foot count as Shell, while girders and braces are Details, so Stuff
                // changes within the loop and must be set back before the braces are drawn.
                room.Stuff = Stuff.Shell;
                room.Box("timber", x, under / 2, z, 0.19f, under, 0.19f, 0.014f);
                room.Box("concrete", x, 0.05f, z, 0.34f, 0.1f, 0.34f, 0.02f);
                room.Stuff = Stuff.Details;
                foreach (var side in (float[])[-1, 1]) room.Bar("timber", new(x + side * 0.08f, under - 0.55f, z),
                    new(x + side * 0.58f, under + 0.04f, z), 0.09f, 0.1f);
                room.Touch(new(x, 1.2f, z), 0.45f);
            }
        }
        // who passes a post hangs something on it
        room.Stand(4.3f, 0, 12.49f, 180, () =>
        {
            room.Bar("black iron", new(0, 1.74f, 0), new(0, 1.76f, 0.08f), 0.012f, 0.012f);
            room.Stand(0, 1.58f, 0.09f, 0, () => room.Turned("green steel", 0, -0.02f, 0, 18, (0.128f, -0.07f), (0.138f, -0.055f),
                (0.133f, 0), (0.1f, 0.06f), (0.05f, 0.09f), (0, 0.097f)));
        });
        // On the other side of the westernmost post, toward the north, where the bench by the
        // stove is.
        room.Stand(-0.6f, 1.55f, 12.71f, 0, () => room.Sheet("calendar", 0.2f));
    }

    static void Fireside(this BunkerRoom room)
    {
        room.Stand(-1.55f, 0, 10.75f, 0, () => room.Stove(room.Tall));
        room.Stand(-2.72f, 0, 11.1f, 90, () => room.Firewood(1.5f, 7));
        // A turned shape is a list of radius and height. This one climbs outside to the rim at
        // 0.285 and goes down again inside to 0.02, so the bucket is hollow and the poker can
        // stand in it.
        room.Stand(-2.55f, 0, 9.85f, 0, () =>
        {
            // for the ash, and a poker in it
            room.Turned("zinc", 0, 0, 0, 16, (0, 0), (0.12f, 0), (0.16f, 0.28f), (0.165f, 0.285f), (0.155f, 0.28f), (0.115f, 0.02f),
                (0, 0.02f));
            room.Rod("black iron", new(0.05f, 0.03f, 0), new(-0.13f, 0.62f, 0.05f), 0.007f, 6);
        });
        // Three cloths make one rug with borders. Each is smaller than the one below and its top
        // 2.5 mm higher (0.012, 0.0145, 0.017); at equal heights they would flicker through each
        // other.
        room.Box("red wool", -1.4f, 0.006f, 12.35f, 2.3f, 0.012f, 1.25f, 0.003f);
        room.Box("linen", -1.4f, 0.0085f, 12.35f, 2.1f, 0.012f, 1.05f, 0.001f);
        room.Box("red wool", -1.4f, 0.011f, 12.35f, 2.0f, 0.012f, 0.95f, 0.001f);
        room.Stand(-1.5f, 0, 12.75f, 0, () => room.Bench(1.9f));
        room.Soft("green wool", -1.9f, 0.5f, 12.76f, 0.7f, 0.07f, 0.3f, 0.03f, 0.012f, 2);
        room.Stand(0.05f, 0, 11.5f, -60, () => room.Stool());
        room.Stand(0.05f, 0.47f, 11.5f, 20, () => room.Mug("enamel"));
        // a line with what must be dry by the morning
        room.Tube("rubber", 0.004f, 4, new(-2.98f, 2.05f, 11.75f), new(-1.9f, 1.98f, 12.05f), new(-0.7f, 2.06f, 12.55f));
        // The line is tied between the west wall and the first post. Places and the turn of -18
        // degrees are chosen by hand to follow it, so they must change with its three points.
        foreach (var (x, z, finish) in new[] { (-2.6f, 11.84f, "grey wool"), (-2.45f, 11.88f, "grey wool"), (-2.0f, 12.0f, "linen"),
            (-1.35f, 12.26f, "green wool"), (-1.2f, 12.33f, "green wool") })
            room.Stand(x, 1.99f, z, -18, () =>
            {
                // Linen hangs as one broad cloth; each other finish becomes a sock, a narrow leg
                // with a foot set forward at its lower end.
                if (finish == "linen") room.Soft(finish, 0, -0.32f, 0, 0.44f, 0.64f, 0.03f, 0.014f, 0.02f, 2);
                else
                {
                    room.Soft(finish, 0, -0.15f, 0, 0.085f, 0.3f, 0.03f, 0.014f);
                    room.Soft(finish, 0.04f, -0.3f, 0, 0.17f, 0.08f, 0.032f, 0.015f);
                }
            });
        room.Stand(0.75f, 0, 9.68f, 0, () => room.Guitar());
        // the draught from the door stays outside
        room.Stand(1.2f, 0, 11.75f, 90, () => room.Sandbags(1.9f, 6, 0));
        room.Stuff = Stuff.Furniture;
        // A board on top of the bags, 0.04 thick around 0.93, so its upper side is at 0.95, where
        // the lantern and the mug stand.
        room.Box("planks", 1.2f, 0.93f, 11.75f, 0.34f, 0.04f, 1.95f);
        room.Stuff = Stuff.Details;
        room.Stand(1.18f, 0.95f, 11.2f, 0, () => room.Lantern());
        room.Stand(1.22f, 0.95f, 12.1f, 70, () => room.Mug("blue enamel"));
        room.Stand(-0.55f, 0, 11.9f, 200, () => room.Cat());
    }

    static void LongTable(this BunkerRoom room)
    {
        // The middle of the table and the height of its top; u and v below are metres from that
        // middle. The canvas in Underfoot repeats 6.4 and 14.5 as numbers and has to be moved
        // along with it.
        const float x = 6.4f;
        const float z = 14.5f;
        const float top = 0.772f;
        room.Stand(x, 0, z, 0, () => room.Table(2.7f, 0.82f));
        // Turned by a degree or so, as benches are that people have got up from.
        room.Stand(x + 0.05f, 0, z - 0.68f, 1.5f, () => room.Bench(2.3f));
        room.Stand(x - 0.1f, 0, z + 0.7f, -1, () => room.Bench(2.3f));
        room.Stuff = Stuff.Details;
        foreach (var (u, v, turn, finish) in new[] { (-1.05f, 0.22f, 40, "enamel"), (-0.35f, -0.24f, 200, "blue enamel"),
            (0.3f, 0.27f, 130, "enamel"), (1.12f, -0.1f, 300, "blue enamel"), (0.86f, 0.26f, 15, "zinc") })
            room.Stand(x + u, top, z + v, turn, () => room.Mug(finish));
        foreach (var (u, v) in new[] { (-0.75f, 0.2f), (-0.02f, -0.2f), (0.58f, 0.2f) }) room.Stand(x + u, top, z + v, 0, () =>
        {
            room.Plate();
            room.Bar("zinc", new(0.14f, 0.006f, -0.09f), new(0.15f, 0.006f, 0.08f), 0.014f, 0.003f, 0.001f);
        });
        room.Stand(x - 0.45f, top, z + 0.04f, 20, () => room.Pot(0.13f));
        // bread on its board, and the knife
        room.Stand(x + 0.2f, top, z + 0.02f, 15, () =>
        {
            room.Box("pale wood", 0, 0.01f, 0, 0.36f, 0.02f, 0.22f, 0.006f);
            room.Soft("bread", -0.03f, 0.065f, 0, 0.22f, 0.1f, 0.12f, 0.05f, 0.002f, 3);
            room.Box("bread", 0.12f, 0.026f, 0.01f, 0.018f, 0.01f, 0.1f);
            room.Bar("black iron", new(0.02f, 0.028f, 0.09f), new(0.12f, 0.028f, 0.085f), 0.022f, 0.014f);
            room.Bar("zinc", new(-0.13f, 0.026f, 0.095f), new(0.02f, 0.026f, 0.09f), 0.024f, 0.003f, 0.001f);
        });
        room.Stand(x - 1.12f, top, z - 0.24f, 0, () => room.Bottle("glass"));
        // a game that waits for its players
        var card = 0;
        // The action counts card up, so Stand has to run it before the next turn. Each card then
        // lies 0.6 mm above the last, from 2 mm over the table, and overlapping ones don't cut
        // into each other.
        foreach (var (u, v, turn) in new[] { (0.92f, -0.2f, 8), (0.85f, -0.17f, -20), (0.78f, -0.22f, 30), (1.0f, 0.06f, 70),
            (0.74f, -0.02f, 100), (0.7f, -0.24f, 55) })
            room.Stand(new(x + u, top + 0.002f + card * 0.0006f, z + v), Rotations.Euler(-90, turn, 0), () =>
                room.Sheet(card++ % 3 == 0 ? "ace" : card % 3 == 1 ? "ten" : "back", 0.062f));
        room.Box("back card", x + 0.94f, top + 0.009f, z - 0.07f, 0.062f, 0.016f, 0.088f, 0.001f);
        room.Stand(x + 2.1f, 0, z + 0.3f, 30, () => room.Stool());
    }

    /// <summary>Between the command room and the corridor.</summary>
    static void NorthSide(this BunkerRoom room)
    {
        room.Stuff = Stuff.Details;
        // sent from home
        foreach (var (x, y, tilt, print, wide) in new[] { (4.55f, 1.72f, 2, "house", 0.34f), (4.98f, 1.62f, -3, "sun", 0.34f),
            (5.4f, 1.76f, 1, "dove", 0.34f), (4.75f, 1.42f, -2, "friends", 0.19f), (5.2f, 1.38f, 4, "photo", 0.12f) })
            room.Stand(new(x, y, room.MaxZ - 0.006f), Rotations.Euler(0, 180, 0) * Rotations.Euler(0, 0, tilt), () =>
                room.Sheet(print, wide));
        // With a turn of 180 the action's +z points into the room. Things on the other walls
        // follow the same rule: 0 at the south, 90 at the west, -90 at the east.
        room.Stand(5.2f, 0, room.MaxZ - 0.36f, 180, () =>
        {
            // a seat out of a car that doesn't need it any more
            room.Stuff = Stuff.Furniture;
            room.Box("planks", 0, 0.12f, 0, 1.5f, 0.24f, 0.5f);
            room.Stuff = Stuff.Details;
            foreach (var x in (float[])[-0.36f, 0.36f])
            {
                room.Soft("leather", x, 0.33f, 0.02f, 0.73f, 0.19f, 0.54f, 0.07f, 0.004f, 2);
                room.Stand(new(x, 0.66f, -0.23f), Rotations.Euler(-12, 0, 0), () =>
                    room.Soft("leather", 0, 0, 0, 0.73f, 0.56f, 0.15f, 0.06f, 0.004f, 2));
            }
            room.Stand(new(0.42f, 0.47f, -0.02f), Rotations.Euler(-25, 20, 0), () =>
                room.Soft("red wool", 0, 0, 0, 0.36f, 0.11f, 0.34f, 0.05f, 0.01f, 2));
            room.Touch(new(0, 0.4f, 0.2f), 0.5f);
        });
        // a crate before it, with a game that goes on since Tuesday
        room.Box("brown wool", 5.2f, 0.005f, 18.7f, 2.6f, 0.01f, 1.5f, 0.002f);
        room.Stand(5.2f, 0.01f, 18.72f, 3, () => room.AmmoCrate());
        room.Box("pale wood", 5.2f, 0.292f, 18.72f, 0.34f, 0.02f, 0.34f, 0.004f);
        // Eight rows of eight squares, 0.038 wide, around the middle: u and v run from -0.133 to
        // 0.133, which leaves a border of 18 mm on the board of 0.34.
        for (var i = 0; i < 64; i++)
        {
            var (u, v) = (i % 8 * 0.038f - 0.133f, i / 8 * 0.038f - 0.133f);
            // Adding the row shifts every other row by one square. Only the dark ones are drawn,
            // standing 1.5 mm out of the board, which itself is the light ones.
            if ((i + i / 8) % 2 == 0) room.Box("leather", 5.2f + u, 0.3025f, 18.72f + v, 0.038f, 0.002f, 0.038f, 0);
            // A fixed rule scatters the pieces, so the game looks the same in each build. The
            // first row has them at 0 and 5, the second at 3; all in all 13, six light in the
            // first four rows and seven dark.
            if ((i * 7 + i / 8 * 3) % 5 != 0) continue;
            room.Turned(i < 32 ? "enamel" : "black iron", 5.2f + u, 0.3035f, 18.72f + v, 8, (0, 0), (0.012f, 0), (0.006f, 0.014f),
                (0.009f, 0.028f), (0, 0.036f));
        }
        // On the crate beside the board: 0.01 of rug and 0.262 of crate make 0.272.
        room.Stand(5.5f, 0.272f, 18.66f, 30, () => room.Mug("enamel"));
        room.Stand(7.15f, 0, room.MaxZ - 0.2f, 180, () => room.Shelf(1.5f, 2, 5));
        room.Stand(8.75f, 0, room.MaxZ, 180, () => room.Fuses());
        room.Stand(8.4f, 0, room.MaxZ - 0.32f, 176, () => room.Jerrycan());
        room.Stand(8.82f, 0, room.MaxZ - 0.3f, 186, () => room.Jerrycan("blue enamel"));
        // water, and a cup on a chain
        room.Stand(-2.2f, 0, room.MaxZ - 0.42f, 180, () =>
        {
            room.Stuff = Stuff.Furniture;
            room.Box("timber", 0, 0.25f, 0, 0.62f, 0.5f, 0.5f);
            room.Stuff = Stuff.Details;
            room.Turned("zinc", 0, 0.5f, 0, 20, (0, 0), (0.2f, 0), (0.205f, 0.02f), (0.205f, 0.44f), (0.19f, 0.47f), (0.05f, 0.5f),
                (0.05f, 0.52f), (0, 0.525f));
            room.Rod("brass", new(0, 0.57f, 0.2f), new(0, 0.57f, 0.26f), 0.011f, 6);
            room.Rod("brass", new(0, 0.58f, 0.25f), new(0, 0.53f, 0.25f), 0.009f, 6);
            room.Stand(0.22f, 0.5f, 0.14f, 60, () => room.Mug("enamel"));
            room.Touch(new(0, 0.5f, 0.25f), 0.3f);
        });
    }

    /// <summary>The window into the range, and what is kept for it.</summary>
    static void EastSide(this BunkerRoom room)
    {
        room.Stuff = Stuff.Details;
        var (left, right, x) = (lookout.From, lookout.To, room.MaxX);
        // The frame is measured from the opening itself and so follows it. It stands 2 cm into the
        // room, with the rest of its depth in the wall, and reaches 5 cm past the opening on
        // either side.
        foreach (var y in (float[])[lookout.Sill, lookout.Top])
            room.Box("green steel", x + 0.06f, y, lookout.Middle, 0.16f, 0.05f, lookout.Wide + 0.1f);
        foreach (var z in (float[])[left, lookout.Middle, right]) room.Box("green steel", x + 0.06f, (lookout.Sill + lookout.Top) / 2, z,
            0.16f, lookout.Top - lookout.Sill, 0.05f);
        room.Touch(new(x, lookout.Sill, lookout.Middle), 0.7f);
        // Two stacks, one of two crates and one of three. A crate is 0.262 high, so its course
        // gives its height above the floor, and each is turned a little differently.
        foreach (var (z, course, turn) in new[] { (16.1f, 0, 2), (16.08f, 1, -3), (15.1f, 0, -2), (15.16f, 1, 4), (15.1f, 2, 0) })
            room.Stand(x - 0.26f, course * 0.262f, z, 90 + turn, () => room.AmmoCrate());
        room.Stand(new(x - 0.007f, 1.62f, 15.6f), Rotations.Euler(0, -90, 0) * Rotations.Euler(0, 0, 2), () =>
            room.Sheet("targets", 0.42f));
        room.Stand(new(x - 0.007f, 1.58f, 14.95f), Rotations.Euler(0, -90, 0) * Rotations.Euler(0, 0, -3), () => room.Sheet("notes", 0.2f));
        room.Stand(x, 0, 12.4f, -90, () => room.Pegs(4, 1));
        room.Stand(x - 0.25f, 0, 12.4f, -90, () => room.Bench(1.7f));
        room.Stand(x - 0.28f, 0, 12.9f, -90, () => room.Boots());
        room.Stand(x - 0.3f, 0, 11.95f, -70, () => room.Boots());
        // sand and shovel for a fire
        room.Stand(x - 0.24f, 0, 13.9f, -90, () =>
        {
            // The profile closes at 0.262, just under the rim at 0.275, so the bucket looks filled
            // with sand.
            room.Turned("red steel", 0, 0, 0, 14, (0, 0), (0.1f, 0), (0.14f, 0.27f), (0.144f, 0.275f), (0.13f, 0.25f), (0, 0.262f));
            room.Rod("pale wood", new(0.22f, 0.3f, -0.17f), new(0.24f, 1.25f, -0.22f), 0.016f, 8);
            room.Box("grey steel", 0.22f, 0.15f, -0.16f, 0.2f, 0.3f, 0.012f);
            room.Turned("red steel", -0.28f, 0.02f, 0, 14, (0, 0), (0.07f, 0), (0.075f, 0.02f), (0.075f, 0.4f), (0.03f, 0.47f),
                (0.028f, 0.52f), (0, 0.52f));
        });
    }

    static void SouthSide(this BunkerRoom room)
    {
        var z = room.MinZ;
        room.Stand(4.95f, 0, z, 0, () => room.Pegs(4, 2));
        room.Stand(4.95f, 0, z + 0.24f, 0, () => room.Bench(1.75f));
        room.Stand(4.6f, 0, z + 0.3f, 0, () => room.Boots());
        room.Stand(5.3f, 0, z + 0.28f, 20, () => room.Boots());
        // At 0.47 it stands on the bench, the height used for the mug on the stool by the stove
        // too.
        room.Stand(5.62f, 0.47f, z + 0.22f, 15, () => room.Rucksack("canvas"));
        room.Stand(7.25f, 0, z + 0.38f, 0, () => room.DroneBench());
    }

    /// <summary>Bags on both sides of the door that leads up.</summary>
    static void WayOut(this BunkerRoom room)
    {
        // The two walls of bags leave the way free around z = 16, where the first path in
        // Underfoot starts.
        room.Stand(room.MinX + 0.22f, 0, 13.75f, 90, () => room.Sandbags(1.6f, 8, 0));
        room.Stand(room.MinX + 0.2f, 0, 17.95f, 90, () => room.Sandbags(1.1f, 7, 0));
        room.Stand(room.MinX, 0, 18.95f, 90, () => room.Pegs(2, 3));
    }

    /// <summary>Boards where most boots pass, a sheet under the table, and what was put down beside the posts.</summary>
    static void Underfoot(this BunkerRoom room)
    {
        // Paths are points of x and z on the floor. They share points such as (0.6, 15.6) and
        // (10.6, 18.4), so that branches join without a break.
        room.Tread(new(-3, 16), new(0.6f, 15.6f), new(2.3f, 12.6f), new(2.3f, 9.5f));
        room.Tread(new(0.6f, 15.6f), new(1.4f, 20));
        room.Tread(new(0.6f, 15.6f), new(-0.6f, 13.4f));
        room.Tread(new(1.4f, 18), new(6, 17.3f), new(10.6f, 18.4f), new(10.8f, 20));
        room.Tread(new(10.6f, 18.4f), new(10.3f, 12), new(10.3f, 9.5f));
        room.Stuff = Stuff.Details;
        room.Box("canvas", 6.4f, 0.003f, 14.5f, 3.9f, 0.006f, 2.9f, 0.001f);
        // Slats 0.125 wide every 0.155 leave gaps of 3 cm. Their undersides are at 0.024, which is
        // the top of the two runners laid below, so the heights of both belong together.
        for (var x = room.MinX + 0.1f; x < 8; x += 0.155f)
        {
            room.Stand(x, 0.035f, 15.95f + room.Chance(-0.012f, 0.012f), room.Chance(-1, 1), () =>
                room.Box("timber", 0, 0, 0, 0.125f, 0.022f, 0.82f));
            room.Touch(new(x, 0.05f, 15.95f), 0.4f);
        }
        foreach (var z in (float[])[15.65f, 16.25f]) room.Box("timber", 2.6f, 0.012f, z, 11, 0.024f, 0.06f);
        room.Stand(4.35f, 0, 16.76f, 176, () => room.AmmoCrate());
        room.Stand(8.7f, 0, 16.9f, 5, () => room.AmmoCrate());
        room.Stand(8.72f, 0.262f, 16.9f, -2, () => room.AmmoCrate());
        // Above two crates, which reach 0.524.
        room.Stand(8.75f, 0.53f, 16.88f, 20, () => room.Lantern());
        room.Stand(8.95f, 0, 12.95f, 30, () => room.Rucksack("canvas"));
        room.Stand(8.4f, 0, 12.98f, -15, () => room.Rucksack("green wool"));
        // news for everybody
        room.Stand(8.7f, 1.5f, 16.285f, 180, () =>
        {
            room.Box("pale wood", 0, 0, 0.012f, 0.7f, 0.5f, 0.024f);
            foreach (var (x, y, tilt, print, wide) in new[] { (-0.2f, 0.05f, 3, "notes", 0.19f), (0.03f, 0.08f, -4, "notes", 0.19f),
                (0.23f, 0.04f, 2, "friends", 0.18f), (0.2f, -0.14f, -3, "photo", 0.11f) })
                room.Stand(new(x, y, 0.026f), Rotations.Euler(0, 0, tilt), () => room.Sheet(print, wide));
        });
    }

    /// <summary>Air, light and warmth have to come from somewhere.</summary>
    static void HallPipes(this BunkerRoom room)
    {
        room.Stuff = Stuff.Details;
        // With a radius of 0.14 the duct ends at 2.80, just below the joists at 2.83. This height
        // is fixed, so thicker joists or a lower ceiling would run into it.
        const float duct = 2.66f;
        var z = room.MaxZ - 0.24f;
        room.Pipe("zinc", 0.14f, new(room.MinX, duct, z), new(room.MaxX, duct, z));
        foreach (var x in (float[])[-1.4f, 3.9f, 9.6f])
        {
            room.Box("grey steel", x, duct - 0.15f, z, 0.36f, 0.05f, 0.2f);
            // Seven dark strips span 0.288 of the outlet's 0.36. They come 3 mm out of its
            // underside, at 2.485, since they would be hidden inside it otherwise.
            for (var slit = -3; slit <= 3; slit++) room.Box("rubber", x + slit * 0.045f, duct - 0.176f, z, 0.018f, 0.004f, 0.16f, 0);
        }
        // The last argument points from the wall into the room, so it has to change with the wall:
        // +z at the south, -x at the east, +x at the west.
        room.Cables(4, new(room.MinX + 0.02f, 2.72f, room.MinZ), new(8.4f, 2.72f, room.MinZ), Vector3.UnitZ);
        room.Cables(3, new(room.MaxX, 2.74f, 9.6f), new(room.MaxX, 2.74f, 19.7f), -Vector3.UnitX);
        room.Cables(3, new(room.MinX, 2.74f, 9.6f), new(room.MinX, 2.74f, 19.7f), Vector3.UnitX);
        room.Pipe("green steel", 0.03f, new(room.MaxX - 0.06f, 0.16f, 9.5f), new(room.MaxX - 0.06f, 0.16f, 19.96f));
    }
}
