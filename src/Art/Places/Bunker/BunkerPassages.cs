/*
 * Builds the lobby, armory, corridor, range, exit and stairs, each by a method that makes a
 * BunkerRoom, fills it and returns it. Rooms share one set of plan coordinates in metres with y
 * up, and a doorway such as toArmory is named by the rooms on both sides of it, so moving one room
 * means moving its neighbours. Inside a Stand callback, coordinates are relative to that stand,
 * and nested stands add up. Stuff has to be set before the pieces it sorts. What Tread and Touch
 * note down becomes dirt and lost paint when BunkerLight paints the room.
 */
namespace Lorvex.Art;

/// <summary>Where nobody lives: the way to the armory and the range, the range itself, the stairs to the war.</summary>
static partial class BunkerPlan
{
    // The stairs: how many steps, and metres that each is high and deep.
    const int Steps = 16;
    /// <summary>
    /// Sixteen risers of 0.175 climb 2.8 m, and sixteen treads of 0.3 run 4.8 m. Stairs derives its
    /// landing, walls, ceiling and handrail from these, so they follow a change by themselves.
    /// </summary>
    const float Riser = 0.175f;
    const float Tread = 0.3f;

    static BunkerRoom Lobby()
    {
        // The numbers are MinX, MinZ, MaxX, MaxZ, height and picture size. Walls count from side 0
        // at MaxZ over 1 at MaxX and 2 at MinZ to 3 at MinX. Side 0 gets no wall here: the trodden
        // path comes in across that edge, at z 9.5.
        var room = new BunkerRoom("lobby", 8.4f, 2.5f, 12.2f, 9.5f, 2.95f, 1024);
        room.Floor("screed", "planks");
        room.Wall(1, painted, Built(toArmory));
        room.Wall(2, painted);
        room.Wall(3, painted);
        room.Beams(1.27f, JoistHigh, 0.09f);
        room.Tread(new(10.3f, 9.5f), new(10.6f, 5.4f), new(12.2f, 5));
        room.HangLamps();
        // The turn points a thing's own +z away from the wall behind it: -90 at MaxX, 90 at MinX,
        // 0 at MinZ, 180 at MaxZ.
        room.Stand(room.MaxX, 0, toArmory.Middle, -90, () => room.Frame(toArmory));
        room.Stand(room.MinX + 0.2f, 0, 7.8f, 90, () => room.Shelf(1.7f, 2.1f, 5));
        // Each entry is place along the wall, course in the pile and a small turn. A course is
        // 0.262 high, so the third crate at z 6.12 starts at 0.524; the piles are three, two and
        // one high.
        foreach (var (z, course, turn) in new[] { (6.1f, 0, 2), (6.08f, 1, -3), (6.12f, 2, 1), (5.05f, 0, -2), (5.1f, 1, 2), (4, 0, 1) })
            room.Stand(room.MinX + 0.26f, course * 0.262f, z, 90 + turn, () => room.AmmoCrate());
        room.Stand(10.2f, 0, room.MinZ + 0.36f, 0, () => room.Table(1.9f, 0.66f));
        // What lies on the table starts at 0.772, its top; these heights don't follow by
        // themselves if the table changes.
        room.Stand(9.7f, 0.772f, room.MinZ + 0.32f, 8, () => room.Pot(0.1f));
        room.Stand(10.5f, 0.772f, room.MinZ + 0.4f, 0, () => room.Box("canvas", 0, 0.01f, 0, 0.7f, 0.02f, 0.34f));
        room.Stand(10.9f, 0.772f, room.MinZ + 0.24f, 0, () => room.Can(0.05f, 0.14f, "green steel"));
        // Paper hangs 6 mm off the wall, because two surfaces in the same plane would flicker
        // through each other.
        room.Stand(new(10.2f, 1.6f, room.MinZ + 0.006f), Rotations.Euler(0, 0, 1), () => room.Sheet("targets", 0.4f));
        room.Stand(new(9.6f, 1.62f, room.MinZ + 0.006f), Rotations.Euler(0, 0, -2), () => room.Sheet("notes", 0.2f));
        room.Stand(room.MaxX - 0.24f, 0, 7.2f, -90, () => room.Sandbags(1.7f, 6, 0));
        room.Stand(room.MaxX - 0.3f, 0, 3.2f, -85, () => room.Jerrycan());
        room.Cables(3, new(room.MaxX, 2.72f, room.MinZ), new(room.MaxX, 2.72f, room.MaxZ), -Vector3.UnitX);
        return room;
    }

    /// <summary>Steel around a doorway in a wall behind it (-z), and the leaf that stands open.</summary>
    static void Frame(this BunkerRoom room, Gap gap)
    {
        // Set here so that the frame doesn't take over whatever kind the caller used last.
        room.Stuff = Stuff.Details;
        // Posts are 0.08 wide around Wide / 2 + 0.03, so they reach 1 cm into the opening and hide
        // the wall's edge. In depth they go from -0.015 to 0.035, a little into the wall.
        foreach (var x in (float[])[-1, 1]) room.Box("green steel", x * (gap.Wide / 2 + 0.03f), gap.Top / 2, 0.01f, 0.08f, gap.Top, 0.05f);
        // Wide + 0.14 ends flush with the outer sides of both posts.
        room.Box("green steel", 0, gap.Top + 0.02f, 0.01f, gap.Wide + 0.14f, 0.08f, 0.05f);
    }

    /// <summary>Empty: what belongs into it depends on what its owner has.</summary>
    static BunkerRoom Armory()
    {
        var room = new BunkerRoom("armory", 12.5f, 2.5f, 17.5f, 7.5f, 2.9f, 1024);
        room.Floor("screed", "concrete");
        // Only side 3, towards the lobby, gets an opening; the others get an empty list.
        for (var side = 0; side < 4; side++) room.Wall(side, whitewashed, side == 3 ? [toArmory] : []);
        room.HangLamps();
        room.Stand(room.MinX, 0, toArmory.Middle, 90, () => room.Frame(toArmory));
        room.Cables(2, new(room.MinX, 2.74f, room.MaxZ), new(room.MaxX, 2.74f, room.MaxZ), -Vector3.UnitZ);
        room.Pipe("zinc", 0.09f, new(room.MinX, 2.72f, room.MinZ + 0.14f), new(room.MaxX, 2.72f, room.MinZ + 0.14f));
        return room;
    }

    static BunkerRoom Corridor()
    {
        var room = new BunkerRoom("corridor", 9.4f, 20.3f, 12.2f, 30, 2.6f, 1024);
        room.Floor("screed", "concrete");
        room.Wall(0, bare);
        room.Wall(1, bare, Built(toRange));
        room.Wall(2, bare, toCorridor);
        room.Wall(3, bare);
        room.HangLamps();
        room.Stand(room.MaxX, 0, toRange.Middle, -90, () => room.Frame(toRange));
        // The path ends at z 28.7 in the doorway, where the one in Range goes on beyond the wall.
        // Move both together with toRange.
        room.Tread(new(10.8f, 20.3f), new(10.9f, 28.4f), new(12.2f, 28.7f));
        // water, air, heat
        room.Pipe("grey steel", 0.07f, new(room.MinX + 0.1f, 2.4f, room.MinZ), new(room.MinX + 0.1f, 2.4f, room.MaxZ));
        // At z 27.6 the pipe bends down to 0.7, which gives the valve below a piece of upright
        // pipe to sit on at 1.1.
        room.Pipe("red steel", 0.035f, new(room.MinX + 0.08f, 2.22f, room.MinZ), new(room.MinX + 0.08f, 2.22f, 27.6f),
            new(room.MinX + 0.08f, 0.7f, 27.6f));
        room.Pipe("green steel", 0.045f, new(room.MinX + 0.09f, 0.3f, room.MinZ), new(room.MinX + 0.09f, 0.3f, room.MaxZ));
        room.Pipe("zinc", 0.14f, new(10.4f, 2.42f, room.MinZ), new(10.4f, 2.42f, 28.9f));
        room.Stand(room.MinX + 0.2f, 0, 27.6f, 90, () =>
        {
            // a valve that nobody turns any more
            room.Rod("black iron", new(0, 1.1f, -0.1f), new(0, 1.1f, 0.06f), 0.014f, 8);
            // Seventeen points for sixteen sections: the last falls on the first and closes the
            // ring.
            room.Tube("red steel", 0.012f, 6,
                [.. Enumerable.Range(0, 17).Select(static i =>
                new Vector3(MathF.Cos(i * MathF.Tau / 16) * 0.11f, 1.1f + MathF.Sin(i * MathF.Tau / 16) * 0.11f, 0.05f))]);
            // Each bar crosses the whole wheel, so three of them make six spokes.
            foreach (var angle in (float[])[0, 60, 120]) room.Bar("red steel", Rotations.Euler(0, 0, angle) * new Vector3(0.11f, 0, 0)
                + new Vector3(0, 1.1f, 0.05f),
                Rotations.Euler(0, 0, angle) * new Vector3(-0.11f, 0, 0) + new Vector3(0, 1.1f, 0.05f), 0.012f, 0.012f);
            // BunkerLight lets paint wear up to about 1.58 times this reach (the root of 2.5),
            // here some 0.32 m around the wheel.
            room.Touch(new(0, 1.1f, 0.06f), 0.2f);
        });
        // the pump for fresh air, with a crank for when the current fails
        room.Stand(10.4f, 0, room.MaxZ - 0.5f, 180, () =>
        {
            room.Stuff = Stuff.Furniture;
            room.Rod("green steel", new(0, 0.1f, 0), new(0, 0.95f, 0), 0.34f, 24);
            room.Stuff = Stuff.Details;
            // Hoops 1.5 cm wider than the drum, so that they stand out from it.
            foreach (var y in (float[])[0.12f, 0.52f, 0.92f])
                room.Rod("green steel", new(0, y - 0.015f, 0), new(0, y + 0.015f, 0), 0.355f, 24);
            room.Pipe("zinc", 0.14f, new(0, 0.95f, 0), new(0, 2.42f, 0));
            // The shaft starts at 0.3, inside the drum, whose surface lies near 0.325 at this x;
            // so no gap shows. Arm and handle go on from its outer end.
            room.Rod("black iron", new(0.1f, 0.6f, 0.3f), new(0.1f, 0.6f, 0.46f), 0.018f, 8);
            room.Bar("black iron", new(0.1f, 0.6f, 0.45f), new(0.26f, 0.42f, 0.45f), 0.03f, 0.014f);
            room.Rod("pale wood", new(0.26f, 0.42f, 0.45f), new(0.26f, 0.42f, 0.57f), 0.018f, 8);
            room.Box("enamel", -0.12f, 0.7f, 0.325f, 0.12f, 0.08f, 0.02f, 0.003f);
        });
        room.Stand(room.MaxX - 0.19f, 0, 22.6f, -90, () => room.Shelf(1.8f, 1.9f, 5));
        foreach (var (z, course, turn) in new[] { (24.6f, 0, 1), (24.62f, 1, -3), (25.7f, 0, 2), (25.68f, 1, 0), (25.7f, 2, -2) })
            room.Stand(room.MaxX - 0.26f, course * 0.262f, z, 90 + turn, () => room.AmmoCrate());
        room.Cables(5, new(room.MaxX, 2.5f, room.MinZ), new(room.MaxX, 2.5f, room.MaxZ), -Vector3.UnitX);
        return room;
    }

    static BunkerRoom Range()
    {
        // By far the longest room, so its picture has twice the side of the others; BunkerLight
        // reckons its light at half of that, 1024.
        var room = new BunkerRoom("range", 12.5f, 8.3f, 17.1f, 30, 2.9f, 2048);
        room.Floor("screed", "concrete");
        room.Wall(0, bare);
        room.Wall(1, bare);
        room.Wall(2, bare);
        room.Wall(3, bare, toRange, lookout);
        room.HangLamps();
        room.Stand(room.MinX, 0, toRange.Middle, 90, () => room.Frame(toRange));

        room.Tread(new(12.5f, 28.7f), new(14.8f, 28), new(14.8f, 27.4f));

        // boards before the lamps stop what goes too high
        room.Stuff = Stuff.Details;
        // Two boards under each other, 1 cm apart, reaching down to 2.465. The second is shifted
        // by 2 mm so their faces don't lie in one plane.
        foreach (var z in (float[])[24.2f, 18.9f, 13.5f]) for (var i = 0; i < 2; i++)
            room.Box("planks", 14.8f, room.Tall - 0.14f - i * 0.2f, z + i * 0.002f, 4.6f, 0.19f, 0.05f);
        // Stripes across the floor, lifted by half a millimetre so they don't flicker against it.
        foreach (var z in (float[])[22.6f, 17.6f, 12.6f]) room.Box("enamel", 14.8f, 0.002f, z, 4.6f, 0.003f, 0.06f, 0);

        // the counter, with bags to rest a rifle on; one can walk around it
        room.Stuff = Stuff.Furniture;
        // The top ends at 0.985, and what lies on it is reckoned from there: bags 0.15 thick have
        // their middle at 1.06, and a second box of 0.12 starts at 1.105. It spans x 13.9 to 17.1,
        // which leaves 1.4 m to walk past.
        room.Box("planks", 15.5f, 0.96f, 26.75f, 3.2f, 0.05f, 0.55f, 0.01f);
        foreach (var x in (float[])[14, 15.5f, 17]) room.Box("timber", x, 0.47f, 26.75f, 0.09f, 0.94f, 0.45f);
        room.Stuff = Stuff.Details;
        foreach (var (x, turn) in new[] { (14.5f, 3f), (15.9f, -6f) })
            room.Stand(x, 1.06f, 26.68f, turn, () => room.Put("sacking", Solids.Cushion(new(0.42f, 0.15f, 0.28f), 0.07f, 0.015f, 2), 0));
        foreach (var (x, y, turn) in new[] { (16.6f, 0.985f, 5f), (16.58f, 1.105f, -3f), (15.2f, 0.985f, 12f) }) room.Stand(x, y, 26.78f,
            turn, () =>
        {
            room.Box("green steel", 0, 0.06f, 0, 0.3f, 0.12f, 0.16f, 0.006f);
            room.Tube("black iron", 0.005f, 5, new(-0.05f, 0.12f, 0), new(-0.04f, 0.14f, 0), new(0.04f, 0.14f, 0), new(0.05f, 0.12f, 0));
        });
        room.Touch(new(14.8f, 0.98f, 26.9f), 0.9f);
        for (var i = 0; i < 130; i++)
        {
            var x = room.Chance(13.2f, 17);
            // The power crowds the cases towards the counter: a draw of 0.5 gives 0.33, so z 27.73
            // instead of 28.1. None lies beyond 29.2.
            var z = 27 + 2.2f * MathF.Pow(room.Chance(), 1.6f);
            var turn = room.Chance(0, 360);
            room.Stand(x, 0.005f, z, turn, () =>
                room.Put("brass", Solids.Lathe(5, (0, -0.019f), (0.0056f, -0.019f), (0.0053f, 0.012f), (0.0035f, 0.019f), (0, 0.019f)), 2));
        }
        room.Stand(room.MaxX - 0.28f, 0, 29.2f, -90, () => room.AmmoCrate());
        room.Stand(room.MaxX - 0.27f, 0.262f, 29.22f, -86, () => room.AmmoCrate());
        room.Stand(room.MaxX - 0.3f, 0, 28.2f, -90, () => room.Stool());
        // The right-hand turn comes first: the sheet is tilted in its own plane, then turned to
        // face away from the wall. Swapped, it would lean out of the wall.
        room.Stand(new(room.MaxX - 0.006f, 1.6f, 28.6f), Rotations.Euler(0, -90, 0) * Rotations.Euler(0, 0, 2), () =>
            room.Sheet("targets", 0.4f));
        room.Stand(new(room.MaxX - 0.006f, 1.6f, 28.1f), Rotations.Euler(0, -90, 0) * Rotations.Euler(0, 0, -3), () =>
            room.Sheet("targets", 0.4f));

        // where bullets end: sand behind bags
        room.Stand(14.8f, 0, 9.95f, 0, () => room.Sandbags(4.5f, 5, 0.05f));
        // Without this the sand would count as a detail, and the unwrapping would give it less
        // room in the picture.
        room.Stuff = Stuff.Shell;
        // The slope falls from about 1.7 at the back wall (z -0.85) over 1.13 in the middle to
        // 0.55 behind the bags, give or take the noise.
        room.Put("sand", Heaps.Heap(new(4.6f, 1.7f), 0.16f, static (x, z) => 0.55f + 1.15f * Smooth.Step(0.5f - z / 1.7f)
            + 0.12f * Noise.Rough(x * 1.2f, z * 1.2f, 3)).Tint(Vector4.One).Move(14.8f, 0, 9.12f));
        room.Cables(2, new(room.MaxX, 2.6f, room.MinZ), new(room.MaxX, 2.6f, room.MaxZ), -Vector3.UnitX);
        return room;
    }

    static BunkerRoom Exit()
    {
        var room = new BunkerRoom("exit", -7.5f, 14.4f, -3.3f, 17.6f, 3, 1024);
        room.Floor("screed", "concrete");
        room.Wall(0, bare);
        room.Wall(1, bare, toExit);
        room.Wall(2, bare, Built(toStairs));
        room.Wall(3, bare);
        room.HangLamps();
        // Ends at x -6.5, the middle of the stairs' width, so the path leads straight to their
        // foot.
        room.Tread(new(-3.3f, 16), new(-6.4f, 15.8f), new(-6.5f, 14.4f));
        // a door that would keep a blast out, and never closes
        room.Stand(-3.42f, 0, 17.3f, 0, () =>
        {
            room.Stuff = Stuff.Furniture;
            // The outer stand is the hinge and this one moves the leaf 0.65 aside, so the outer
            // turn swings the door. At 0 it lies open along the MaxZ wall.
            room.Stand(-0.65f, 0, 0.1f, 0, () =>
            {
                room.Box("green steel", 0, 1.2f, 0, 1.25f, 2.3f, 0.1f, 0.012f);
                room.Stuff = Stuff.Details;
                foreach (var y in (float[])[0.4f, 1.2f, 2]) room.Box("green steel", 0, y, -0.065f, 1.2f, 0.09f, 0.04f, 0.01f);
                room.Rod("black iron", new(-0.3f, 1.1f, -0.05f), new(-0.3f, 1.1f, -0.16f), 0.018f, 8);
                room.Tube("zinc", 0.014f, 6, [.. Enumerable.Range(0, 17).Select(static i =>
                    new Vector3(-0.3f + MathF.Cos(i * MathF.Tau / 16) * 0.15f, 1.1f + MathF.Sin(i * MathF.Tau / 16) * 0.15f, -0.15f))]);
                room.Bar("zinc", new(-0.45f, 1.1f, -0.15f), new(-0.15f, 1.1f, -0.15f), 0.016f, 0.016f);
                room.Touch(new(-0.3f, 1.1f, -0.15f), 0.3f);
            });
        });
        room.Stand(-7.24f, 0, 16.9f, 90, () => room.Sandbags(1.1f, 7, 0));
        room.Stand(-4.3f, 0, 14.64f, 0, () => room.Sandbags(1.6f, 6, 0));
        room.Stand(-5.2f, 0, 14.7f, 4, () => room.Jerrycan());
        room.Cables(3, new(room.MinX, 2.75f, room.MaxZ), new(room.MaxX, 2.75f, room.MaxZ), -Vector3.UnitZ);
        return room;
    }

    /// <summary>Up to the trench, whose grey light comes in at the top.</summary>
    static BunkerRoom Stairs()
    {
        const float west = -7.25f;
        const float east = -5.75f;
        const float headroom = 2.5f;
        // The exit's MinZ less the wall's thickness: the stairs begin on the far side of that wall
        // and climb towards -z.
        var foot = 14.4f - Bunker.Thick;
        var (top, end) = (Steps * Riser, foot - Steps * Tread);
        // The bounds take in the 1.2 m landing, and the height is that of the ceiling above it,
        // 5.3, not the room above a step.
        var room = new BunkerRoom("stairs", west, end - 1.2f, east, foot, headroom + top, 1024);
        Vector3 At(float x, float y, float z) => new(x, y, z);
        for (var i = 0; i < Steps; i++)
        {
            // Bottom and front of this step's riser. The last step, i = 15, starts at 2.625 and
            // its tread lies at 2.8, level with the landing and ending where that begins.
            var (y, z) = (i * Riser, foot - i * Tread);
            room.Quad("concrete", At(west, y, z), At(east, y, z), At(east, y + Riser, z), At(west, y + Riser, z), Vector3.UnitZ);
            room.Plate("concrete", west, z - Tread, east, z, y + Riser, up: true);
            // Worn at the front edge, where feet land. Edges are 0.35 m apart, within each other's
            // reach, so their wear adds up along the flight.
            room.Touch(new((west + east) / 2, y + Riser, z - 0.02f), 0.55f);
        }
        room.Plate("concrete", west, end - 1.2f, east, end, top, up: true);
        // walls and ceiling climb along
        foreach (var (x, way) in new[] { (west, Vector3.UnitX), (east, -Vector3.UnitX) })
        {
            // The lower edge runs straight from foot to landing behind the steps. The upper one
            // starts 0.2 higher than headroom, since each step's edge rises one riser above that
            // line.
            room.Quad("concrete", At(x, 0, foot), At(x, top, end), At(x, top + headroom, end), At(x, headroom + 0.2f, foot), way);
            room.Quad("concrete", At(x, top, end), At(x, top, end - 1.2f), At(x, top + headroom, end - 1.2f), At(x, top + headroom, end),
                way);
            // below the slope of the steps
            room.Quad("concrete", At(x, 0, foot), At(x, 0, end), At(x, top, end), At(x, 0, foot), way);
        }
        // Uses the same corners as the upper edges of both side walls, so the slope closes without
        // a gap.
        room.Quad("concrete", At(west, headroom + 0.2f, foot), At(east, headroom + 0.2f, foot), At(east, top + headroom, end),
            At(west, top + headroom, end), -Vector3.UnitY);
        room.Plate("concrete", west, end - 1.2f, east, end, top + headroom, up: false);
        var back = end - 1.2f;
        room.Quad("concrete", At(west, top, back), At(east, top, back), At(east, top + headroom, back), At(west, top + headroom, back),
            Vector3.UnitZ);
        // the last door stands ajar: there is daylight behind it
        room.Stand((west + east) / 2, top, back, 0, () =>
        {
            room.Stuff = Stuff.Lamps;
            room.Box("day", 0.1f, 1.05f, 0.01f, 1.1f, 2.05f, 0.01f, 0);
            room.Stuff = Stuff.Furniture;
            // Shifted by half its width so that it turns around its edge at x -0.45, where the
            // daylight begins. At -38 degrees it swings into the stairwell and covers the light
            // only up to about x 0.31 of 0.65.
            room.Stand(-0.45f, 0, 0.04f, -38, () => room.Box("green steel", 0.48f, 1.05f, 0, 0.96f, 2.05f, 0.06f, 0.01f));
            room.Stuff = Stuff.Details;
            // The posts overlap both edges of the daylight by a few centimetres, so its rim can't
            // be seen.
            foreach (var x in (float[])[-0.5f, 0.68f]) room.Box("timber", x, 1.08f, 0.03f, 0.12f, 2.16f, 0.1f);
            room.Box("timber", 0.09f, 2.14f, 0.03f, 1.3f, 0.12f, 0.1f);
        });
        // Runs parallel to the line of the steps, 0.95 above it at both ends.
        room.Rod("black iron", At(east - 0.07f, 0.95f, foot), At(east - 0.07f, top + 0.95f, end), 0.02f, 8);
        return room;
    }
}
