/*
 * Builds army gear out of small boxes, rods, tubes and cushions, as extension methods that add to
 * a BunkerRoom. Coordinates are local to the place the caller chose with Stand: y 0 is what the
 * thing rests on, or the floor for what hangs on a wall, and fronts look to +z. The room's Stuff
 * decides which group a body joins. The crate, jerrycan, locker and sandbags set it themselves and
 * leave it at Details, while the others build under whatever is set when they are called. Pegs
 * hangs the jackets that Jacket builds. Chance and Put draw from one random sequence per room, so
 * the order of calls shapes the result.
 */
namespace Lorvex.Art;

/// <summary>What soldiers carry, put down and hang up; what they speak through and hide behind.</summary>
static partial class BunkerThings
{
    /// <summary>Green, as long as a rifle, with rope at its ends.</summary>
    public static void AmmoCrate(this BunkerRoom room, bool solid = true)
    {
        const float wide = 0.84f;
        const float high = 0.26f;
        const float deep = 0.36f;
        // Only the body of the crate follows solid; the battens, clasps and rope after it are
        // Details either way, so they never widen what one bumps into.
        room.Stuff = solid ? Stuff.Furniture : Stuff.Details;
        room.Box("green wood", 0, high / 2, 0, wide, high, deep, 0.005f);
        room.Stuff = Stuff.Details;
        foreach (var x in (float[])[-wide * 0.36f, wide * 0.36f])
        {
            // The battens share the middle of the body but are 24 mm higher and 30 mm deeper, so
            // they stand out 12 mm above and 15 mm in front, which keeps their faces out of the
            // planes of the crate.
            room.Box("green wood", x, high / 2, 0, 0.06f, high + 0.024f, deep + 0.03f);
            room.Box("zinc", x, high * 0.72f, deep / 2 + 0.017f, 0.03f, 0.06f, 0.008f, 0.002f);
        }
        foreach (var x in (float[])[-1, 1]) room.Tube("sacking", 0.009f, 5, new(x * wide / 2, 0.17f, -0.08f),
            new(x * (wide / 2 + 0.03f), 0.13f, -0.06f),
            new(x * (wide / 2 + 0.035f), 0.12f, 0.06f), new(x * wide / 2, 0.17f, 0.08f));
        room.Touch(new(0, high, deep / 2), 0.25f);
    }

    public static void Jerrycan(this BunkerRoom room, string finish = "green steel")
    {
        // Solid for the can alone. The handles begin at 0.425 m, 5 mm inside its top at 0.43 m, so
        // that no gap shows where they join.
        room.Stuff = Stuff.Furniture;
        room.Box(finish, 0, 0.215f, 0, 0.34f, 0.43f, 0.165f, 0.03f);
        room.Stuff = Stuff.Details;
        foreach (var z in (float[])[-0.045f, 0, 0.045f]) room.Tube(finish, 0.009f, 5, new(-0.07f, 0.425f, z), new(-0.06f, 0.465f, z),
            new(0.08f, 0.465f, z), new(0.09f, 0.425f, z));
        room.Rod(finish, new(-0.12f, 0.41f, 0), new(-0.145f, 0.465f, 0), 0.026f);
        // the cross that is pressed into its sides
        foreach (var z in (float[])[-0.083f, 0.083f])
            foreach (var x in (float[])[-1, 1]) room.Bar(finish, new(x * 0.11f, 0.08f, z), new(-x * 0.11f, 0.35f, z), 0.018f, 0.008f,
                0.002f);
        room.Touch(new(0, 0.44f, 0), 0.15f);
    }

    public static void Rucksack(this BunkerRoom room, string finish)
    {
        room.Soft(finish, 0, 0.27f, 0, 0.36f, 0.52f, 0.24f, 0.08f, 0.01f, 2);
        room.Soft(finish, 0, 0.2f, 0.15f, 0.26f, 0.24f, 0.1f, 0.04f);
        room.Soft(finish, 0, 0.5f, 0.02f, 0.35f, 0.12f, 0.26f, 0.05f);
        // Solids.Cylinder lies along z, so a heading of 90 turns the roll to lie along x, across
        // the top of the sack.
        room.Stand(0, 0.62f, 0, 90, () => room.Put("green wool", Solids.Cylinder(0.075f, 0.46f, 12, 0.01f)));
        foreach (var x in (float[])[-0.09f, 0.09f])
        {
            // The factors on x spread the straps from 0.09 m off the middle at the top to 0.135 m
            // at the bottom, while z bows them out behind the back.
            room.Tube("leather", 0.01f, 5, new(x, 0.48f, -0.12f), new(x * 1.3f, 0.4f, -0.17f), new(x * 1.4f, 0.22f, -0.16f),
                new(x * 1.5f, 0.08f, -0.12f));
            room.Box("leather", x, 0.42f, 0.145f, 0.022f, 0.17f, 0.008f, 0.002f);
        }
    }

    public static void Boots(this BunkerRoom room)
    {
        // Each boot draws its own shift and heading, so the pair stands a little untidy. The room
        // seeds its random numbers from its name, so the same calls in the same order give the
        // same pair again; one more draw before them changes it.
        foreach (var x in (float[])[-0.07f, 0.075f])
            room.Stand(x, 0, room.Chance(-0.03f, 0.03f), room.Chance(-14, 14), () =>
            {
                room.Soft("leather", 0, 0.05f, 0.04f, 0.1f, 0.095f, 0.29f, 0.045f, 0.002f);
                room.Soft("leather", 0, 0.16f, -0.045f, 0.105f, 0.2f, 0.125f, 0.045f, 0.004f);
                room.Box("rubber", 0, 0.012f, 0.04f, 0.104f, 0.024f, 0.295f, 0.01f);
            });
    }

    /// <summary>A board with pegs on the wall behind it, and what hangs there.</summary>
    public static void Pegs(this BunkerRoom room, int count, int seed)
    {
        const float step = 0.44f;
        room.Box("pale wood", 0, 1.72f, 0.012f, count * step, 0.1f, 0.024f);
        for (var i = 0; i < count; i++)
        {
            // Centres the row on the board: three pegs come to -0.44, 0 and 0.44, each in the
            // middle of its own 0.44 m of wood.
            var x = (i - (count - 1) / 2f) * step;
            room.Bar("timber", new(x, 1.72f, 0.02f), new(x, 1.745f, 0.1f), 0.022f, 0.022f);
            room.Touch(new(x, 1.72f, 0.05f), 0.1f);
            // The height stays 0 here because Jacket measures from the floor; only the sideways
            // place and the distance from the wall come from the peg.
            room.Stand(x, 0, 0.08f, 0, () =>
            {
                // The choice repeats after four pegs, and seed shifts where it begins. Seed 0
                // gives a canvas jacket, a steel dome, a woollen jacket and then a bare peg, as
                // remainder 3 has no case.
                switch ((i + seed) % 4)
                {
                    case 0:
                    case 2:
                        room.Jacket((i + seed) % 4 == 0 ? "canvas" : "green wool");
                        break;
                    case 1:
                        room.Stand(0, 1.62f, 0.06f, 0, () =>
                            room.Put("green steel", Solids.Lathe(18, (0.128f, -0.07f), (0.138f, -0.055f), (0.133f, 0),
                            (0.1f, 0.06f), (0.05f, 0.09f), (0, 0.097f)).Turn(-18, 0, 0), 1));
                        break;
                }
            });
        }
    }

    /// <summary>Hangs from its collar at 1.72 m.</summary>
    static void Jacket(this BunkerRoom room, string finish)
    {
        // shoulders fall away from the peg; below them it hangs nearly straight, in folds
        room.Put(finish, Solids.Cushion(new(0.44f, 0.76f, 0.13f), 0.045f, 0.004f, 3).Bend(static p =>
        {
            // Runs from 0 at the top edge (p.Y = 0.38) to 1 at the hem (p.Y = -0.38); the lines
            // below use it to fade their effects in or out.
            var down = 0.5f - p.Y / 0.76f;
            // The step's input reaches 1 a fifth of the way down, about 0.15 m, so the widening
            // from the narrow collar is packed into the shoulders; the last term flares the rest
            // by a few hundredths.
            var wide = 0.36f + 0.6f * Smooth.Step(down * 5) + 0.04f * down;
            // The drop grows with the distance from the middle, up to 35 mm at 0.22 m, and fades
            // out below the shoulders. The folds are scaled by down, so the top stays smooth and
            // the hem waves by up to 12 mm.
            return new(p.X * wide, p.Y - 0.16f * MathF.Abs(p.X) * (1 - Smooth.Step(down * 2.5f)),
                p.Z * (0.55f + 0.35f * down) + 0.012f * MathF.Sin(p.X * 38 + 1) * down);
        }).Smooth(180).Move(0, 1.33f, 0.02f));
        // One path mirrored by the sign of x gives both sleeves; they start within the shoulders
        // and taper from 0.95 to 0.75 of the circle.
        foreach (var x in (float[])[-1, 1]) room.Put(finish, Solids.Sweep([new(x * 0.13f, 1.64f, 0.02f), new(x * 0.2f, 1.57f, 0.025f),
            new(x * 0.262f, 1.38f, 0.035f), new(x * 0.285f, 1.16f, 0.05f), new(x * 0.275f, 0.97f, 0.075f)], Solids.Circle(0.056f, 9),
            static share => 0.95f - 0.2f * share));
        // collar, zip, pockets, and the loop it hangs by
        room.Put(finish, Solids.Tube([new(-0.075f, 1.66f, 0.05f), new(-0.06f, 1.7f, 0), new(0, 1.715f, -0.02f), new(0.06f, 1.7f, 0),
            new(0.075f, 1.66f, 0.05f)], 0.022f, 7));
        room.Box("rubber", 0, 1.32f, 0.082f, 0.012f, 0.66f, 0.012f, 0.003f);
        foreach (var (x, y) in new[] { (-0.11f, 1.44f), (0.11f, 1.44f), (-0.11f, 1.12f), (0.11f, 1.12f) }) room.Box(finish, x, y, 0.075f,
            0.12f, 0.12f, 0.022f, 0.008f);
        room.Tube("leather", 0.004f, 4, new(0, 1.71f, -0.02f), new(0, 1.745f, 0));
    }

    public static void Locker(this BunkerRoom room)
    {
        const float wide = 0.78f;
        const float high = 1.84f;
        const float deep = 0.46f;
        room.Stuff = Stuff.Furniture;
        // Spans 0.06 to 1.86 m, so that it rests exactly on the 0.06 m feet built last; change
        // both together.
        room.Box("grey steel", 0, high / 2 + 0.04f, 0, wide, high - 0.04f, deep, 0.006f);
        room.Stuff = Stuff.Details;
        foreach (var x in (float[])[-wide / 4, wide / 4])
        {
            room.Box("grey steel", x, high / 2 + 0.05f, deep / 2 + 0.004f, wide / 2 - 0.03f, high - 0.12f, 0.014f, 0.004f);
            for (var i = 0; i < 4; i++) room.Box("rubber", x, high - 0.2f - i * 0.04f, deep / 2 + 0.0115f, 0.16f, 0.009f, 0.002f, 0);
            // Subtracting the sign of x moves the handle toward the middle, so the two doors,
            // centred at -0.195 and 0.195, have theirs at -0.065 and 0.065.
            room.Box("black iron", x - MathF.Sign(x) * 0.13f, 1, deep / 2 + 0.018f, 0.018f, 0.11f, 0.018f, 0.004f);
            room.Touch(new(x - MathF.Sign(x) * 0.13f, 1, deep / 2), 0.22f);
        }
        foreach (var x in (float[])[-0.34f, 0.34f]) room.Box("black iron", x, 0.03f, 0, 0.05f, 0.06f, deep - 0.04f);
    }

    /// <summary>Bags along x, each course half a bag further.</summary>
    public static void Sandbags(this BunkerRoom room, float length, int courses, float lean = 0.02f)
    {
        room.Stuff = Stuff.Furniture;
        const float bag = 0.52f;
        const float high = 0.145f;
        // A rest of a course no longer than this stays empty instead of getting a sliver of a bag.
        const float least = 0.2f;
        // Even courses begin with a whole bag and odd ones with half, so the joints don't line up;
        // the last bag is cut to what is left. With a length of 1.6, course 0 gets three bags of
        // 0.52 and leaves 0.04 free, and course 1 gets 0.26, 0.52, 0.52 and 0.30. Bags are made 30
        // mm wider than their place and 15 mm higher than a course, so they press into each other.
        // Each course moves by lean toward -z.
        for (var course = 0; course < courses; course++)
            for (var (x, wide) = (-length / 2, course % 2 == 0 ? bag : bag / 2); x < length / 2 - least;
                (x, wide) = (x + wide, MathF.Min(bag, length / 2 - x - wide)))
                room.Stand(x + wide / 2, course * high + 0.078f, -lean * course, room.Chance(-4, 4), () => room.Put("sacking",
                    Solids.Cushion(new(wide + 0.03f, 0.16f, 0.34f), 0.06f, 0.022f, 1).Turn(0, 0, room.Chance(-2, 2)), 0));
        room.Stuff = Stuff.Details;
    }

    public static void Radio(this BunkerRoom room)
    {
        room.Box("green steel", 0, 0.13f, 0, 0.44f, 0.25f, 0.3f, 0.012f);
        room.Box("black iron", 0, 0.13f, 0.152f, 0.4f, 0.21f, 0.008f, 0.003f);
        // Its front lies 2 mm before the plate behind it, which ends at 0.156; level faces would
        // flicker.
        room.Box("green light", -0.09f, 0.185f, 0.1565f, 0.13f, 0.045f, 0.003f, 0);
        foreach (var (x, y, r) in new[] { (0.1f, 0.17f, 0.03f), (0.16f, 0.09f, 0.018f), (0.1f, 0.075f, 0.018f), (0.03f, 0.075f, 0.018f),
            (-0.05f, 0.08f, 0.022f) })
            room.Rod("grey steel", new(x, y, 0.155f), new(x, y, 0.18f), r, 12);
        room.Box("rubber", -0.14f, 0.075f, 0.157f, 0.08f, 0.07f, 0.004f, 0.001f);
        // the handset lies on it
        room.Stand(0.02f, 0.27f, 0.02f, 80, () =>
        {
            room.Bar("rubber", new(0, 0.012f, -0.08f), new(0, 0.012f, 0.08f), 0.028f, 0.024f, 0.008f);
            foreach (var z in (float[])[-0.085f, 0.085f])
                room.Turned("rubber", 0, -0.012f, z, 10, (0, 0), (0.028f, 0), (0.026f, 0.03f), (0, 0.032f));
        });
        // The cord drops from the handset past the right front corner, nearly to the table, and
        // comes back up to the front of the set.
        room.Tube("rubber", 0.005f, 5, new(0.1f, 0.27f, 0.03f), new(0.2f, 0.24f, 0.14f), new(0.25f, 0.1f, 0.2f), new(0.24f, 0.01f, 0.18f),
            new(0.2f, 0.05f, 0.15f));
    }

    /// <summary>With a crank, as they were laid along trenches.</summary>
    public static void Telephone(this BunkerRoom room)
    {
        room.Box("leather", 0, 0.09f, 0, 0.26f, 0.18f, 0.13f, 0.01f);
        room.Rod("black iron", new(0.13f, 0.1f, 0), new(0.17f, 0.1f, 0), 0.01f, 8);
        room.Bar("black iron", new(0.165f, 0.1f, 0), new(0.165f, 0.04f, 0.02f), 0.016f, 0.008f);
        room.Bar("rubber", new(-0.1f, 0.205f, 0), new(0.1f, 0.205f, 0), 0.026f, 0.024f, 0.008f);
        // These cups stand on the box, whose top is at 0.18, and reach into the bar above, so the
        // handset rests on them.
        foreach (var x in (float[])[-0.1f, 0.1f]) room.Turned("rubber", x, 0.18f, 0, 10, (0, 0), (0.028f, 0), (0.024f, 0.028f), (0, 0.03f));
    }
}
