/*
 * Draws the bunker's furniture and tableware from simple shapes, with two helpers underneath.
 * Turned makes a lathe shape, whose axis is z, and tips it by -90 degrees so that it stands
 * upright; Soft makes a cushion, holds its rounding below half the smallest side, and bends it
 * with sine waves that shift with x. Bunks, Bench, Stool and Table set room.Stuff to Furniture for
 * the wood and leave it at Details, which callers such as DroneBench build on. Shelf fills its
 * boards by chance, with Can and Bottle among other things.
 */
namespace Lorvex.Art;

/// <summary>
/// What stands in the bunker. Each thing is built around its foot and looks to +z; <see cref="BunkerRoom.Stand"/> puts it where it belongs.
/// </summary>
static partial class BunkerThings
{
    /// <summary>Turned on a lathe, upright: radius and height, from below, and inside down again if it is open.</summary>
    public static void Turned(this BunkerRoom room, string finish, float x, float y, float z, int sides,
        params (float Radius, float Y)[] profile) =>
        room.Stand(x, y, z, 0, () => room.Put(finish, Solids.Lathe(sides, profile).Turn(-90, 0, 0)));

    /// <summary>Filled with something soft.</summary>
    public static void Soft(this BunkerRoom room, string finish, float x, float y, float z, float wide, float high, float deep, float round,
        float creases = 0.008f, int steps = 1) => room.Stand(x, y, z, 0, () => room.Put(finish, Solids.Cushion(new(wide, high, deep),
            MathF.Min(round, MathF.Min(wide, MathF.Min(high, deep)) * 0.49f), high * 0.08f, steps).Bend(p => p + new Vector3(0,
                creases * MathF.Sin(p.Z * 17 + p.X * 9 + x * 5), creases * 0.5f * MathF.Sin(p.X * 21 + p.Y * 13))).Smooth(180), 2));

    // ---- to sleep, to sit ----

    static readonly string[] blankets = ["grey wool", "green wool", "brown wool", "canvas", "red wool"];

    /// <summary>Two beds of boards over each other, 0.95 by 2.05 m; heads at +z.</summary>
    public static void Bunks(this BunkerRoom room, int number)
    {
        // Width and length are measured between the middles of the posts. These are 0.08 thick, so
        // the whole takes up 1.00 by 2.02 + 0.08 = 2.10 m.
        const float wide = 0.92f;
        const float length = 2.02f;
        room.Stuff = Stuff.Furniture;
        foreach (var x in (float[])[-wide / 2, wide / 2])
            foreach (var z in (float[])[-length / 2, length / 2]) room.Box("timber", x, 0.89f, z, 0.08f, 1.78f, 0.08f);
        foreach (var (deck, y) in new[] { (0, 0.44f), (1, 1.34f) })
        {
            foreach (var x in (float[])[-wide / 2, wide / 2]) room.Box("pale wood", x, y, 0, 0.035f, 0.14f, length);
            foreach (var z in (float[])[-length / 2, length / 2]) room.Box("pale wood", 0, y, z, wide, 0.14f, 0.035f);
            room.Box("planks", 0, y + 0.02f, 0, wide - 0.06f, 0.025f, length - 0.06f);
            // deck is 0 or 1, so one of the two mattresses is linen and the other grey wool: in
            // bunk 3 the upper one is linen, in bunk 4 the lower.
            room.Soft(number % 2 == deck ? "linen" : "grey wool", 0, y + 0.09f, 0, wide - 0.1f, 0.13f, length - 0.12f, 0.05f, 0.006f, 2);
            room.Stuff = Stuff.Details;
            // The two decks are 3 places apart in a list of 5, so they never share a blanket: bunk
            // 0 gets grey wool below and canvas above. number must not be negative, as the
            // remainder would be negative too and fall outside the array.
            var own = blankets[(number * 2 + deck * 3) % blankets.Length];
            // At most one bed in a bunk is made: the lower one in bunk 0, none in bunk 1, the
            // upper one in bunk 2, and then the same again.
            if ((number + deck) % 3 == 0)
            {
                // made as the sergeant wants it
                room.Soft(own, 0, y + 0.13f, -0.2f, wide - 0.02f, 0.1f, length * 0.72f, 0.04f, 0.006f, 2);
                // The folded edge reaches from z = 0.36 to 0.56 and so covers the blanket's end at
                // about 0.53.
                room.Soft(own, 0, y + 0.2f, 0.46f, wide - 0.05f, 0.05f, 0.2f, 0.02f);
            }
            else
            {
                // somebody got up in a hurry
                room.Stand(0.03f, 0, 0, room.Chance(-6, 6), () => room.Soft(own, 0, y + 0.15f, -0.3f, wide - 0.06f, 0.13f, length * 0.52f,
                    0.06f, 0.022f, 3));
            }
            // The turn is around the middle of the bed, not of the pillow. At z = 0.77, 8 degrees
            // also push the pillow about 0.11 sideways.
            room.Stand(0, 0, 0, room.Chance(-8, 8), () => room.Soft("linen", 0, y + 0.21f, 0.77f, 0.56f, 0.13f, 0.33f, 0.06f, 0.01f, 2));
            room.Touch(new(0, y + 0.07f, 0), 0.5f);
            // Back to Furniture for the boards of the next deck and, after the last one, for the
            // ladder.
            room.Stuff = Stuff.Furniture;
        }
        // Two rungs at the foot end, starting at the middle of the post at -wide / 2 and ending
        // near the upright that follows. That runs from 0.42 to 1.32 and so touches the side
        // boards' height on both decks.
        foreach (var y in (float[])[0.78f, 1.08f]) room.Box("pale wood", 0.2f - wide / 2, y, -length / 2, 0.4f, 0.05f, 0.04f);
        room.Box("pale wood", 0.38f - wide / 2, 0.87f, -length / 2, 0.05f, 0.9f, 0.05f);
        room.Stuff = Stuff.Details;
    }

    /// <summary>
    /// The legs are 0.2 from the ends, so length must be well over 0.4; at 0.4 both would be in the
    /// middle. They reach up to 0.43 and the seat begins at 0.4275, so no gap shows.
    /// </summary>
    public static void Bench(this BunkerRoom room, float length)
    {
        room.Stuff = Stuff.Furniture;
        room.Box("planks", 0, 0.45f, 0, length, 0.045f, 0.28f, 0.008f);
        foreach (var x in (float[])[0.2f - length / 2, length / 2 - 0.2f])
        {
            room.Box("timber", x, 0.215f, 0, 0.05f, 0.43f, 0.24f);
            room.Touch(new(x, 0.47f, 0), 0.4f);
        }
        room.Stuff = Stuff.Details;
    }

    /// <summary>
    /// The legs spread from 0.12 under the seat to 0.16 on the floor. At the height of the side
    /// bars, 0.2, they are about 0.14 out, which is where the bars are placed.
    /// </summary>
    public static void Stool(this BunkerRoom room)
    {
        room.Stuff = Stuff.Furniture;
        room.Box("table wood", 0, 0.45f, 0, 0.34f, 0.035f, 0.34f, 0.01f);
        foreach (var (x, z) in new[] { (-1, -1), (1, -1), (1, 1), (-1, 1) })
            room.Bar("pale wood", new(x * 0.12f, 0.44f, z * 0.12f), new(x * 0.16f, 0, z * 0.16f), 0.04f, 0.04f);
        foreach (var x in (float[])[-0.14f, 0.14f]) room.Box("pale wood", x, 0.2f, 0, 0.025f, 0.03f, 0.27f);
        room.Touch(new(0, 0.47f, 0), 0.25f);
        room.Stuff = Stuff.Details;
    }

    /// <summary>
    /// The surface ends up 1 mm above high. The boards under the top are length - 0.3 and wide -
    /// 0.2 long, so the table must be larger than that both ways or they get no length.
    /// </summary>
    public static void Table(this BunkerRoom room, float length, float wide, float high = 0.77f, string top = "table wood")
    {
        room.Stuff = Stuff.Furniture;
        room.Box(top, 0, high - 0.02f, 0, length, 0.042f, wide, 0.008f);
        foreach (var x in (float[])[0.12f - length / 2, length / 2 - 0.12f])
        {
            foreach (var z in (float[])[0.09f - wide / 2, wide / 2 - 0.09f])
                room.Box("timber", x, (high - 0.04f) / 2, z, 0.075f, high - 0.04f, 0.075f);
            room.Box("pale wood", x, high - 0.1f, 0, 0.03f, 0.1f, wide - 0.2f);
            room.Touch(new(x * 0.7f, high, wide / 2), 0.4f);
            room.Touch(new(x * 0.7f, high, -wide / 2), 0.4f);
        }
        foreach (var z in (float[])[0.09f - wide / 2, wide / 2 - 0.09f])
            room.Box("pale wood", 0, high - 0.1f, z, length - 0.3f, 0.1f, 0.03f);
        room.Stuff = Stuff.Details;
    }

    // ---- to eat and drink ----

    public static void Mug(this BunkerRoom room, string finish)
    {
        // The profile goes up the outside to 0.08, over the lip and down again inside to 0.01,
        // which leaves a hollow with a bottom.
        room.Turned(finish, 0, 0, 0, 12, (0, 0), (0.036f, 0), (0.04f, 0.006f), (0.04f, 0.08f), (0.037f, 0.08f), (0.036f, 0.012f),
            (0, 0.01f));
        // Both ends are at 0.038, within the outer radius of 0.04, so the handle is rooted in the
        // wall.
        room.Tube(finish, 0.004f, 5, new(0.038f, 0.065f, 0), new(0.062f, 0.062f, 0), new(0.066f, 0.04f, 0), new(0.058f, 0.022f, 0),
            new(0.038f, 0.02f, 0));
    }

    public static void Plate(this BunkerRoom room) => room.Turned("enamel", 0, 0, 0, 18, (0, 0), (0.075f, 0), (0.11f, 0.018f),
        (0.112f, 0.022f),
        (0.075f, 0.006f), (0, 0.005f));

    /// <summary>
    /// Pot and lid are one closed shape that ends on the axis at 0.205, where the knob is put.
    /// radius changes the width alone: the heights are fixed, and the handles move out with the
    /// wall.
    /// </summary>
    public static void Pot(this BunkerRoom room, float radius)
    {
        room.Turned("zinc", 0, 0, 0, 18, (0, 0), (radius * 0.95f, 0), (radius, 0.01f), (radius, 0.17f), (radius * 1.04f, 0.175f),
            (radius * 1.04f, 0.18f),
            (radius * 0.6f, 0.198f), (0, 0.205f));
        room.Turned("black iron", 0, 0.205f, 0, 8, (0, 0), (0.008f, 0), (0.015f, 0.015f), (0, 0.022f));
        foreach (var x in (float[])[-1, 1]) room.Tube("zinc", 0.006f, 5, new(x * radius, 0.14f, -0.04f),
            new(x * (radius + 0.03f), 0.14f, -0.03f),
            new(x * (radius + 0.03f), 0.14f, 0.03f), new(x * radius, 0.14f, 0.04f));
    }

    /// <summary>
    /// The lid lies 4 mm below the rim, so high must be more than 0.004.
    /// </summary>
    public static void Can(this BunkerRoom room, float radius, float high, string finish) =>
        room.Turned(finish, 0, 0, 0, 10, (0, 0), (radius, 0),
        (radius, high), (radius * 0.93f, high), (radius * 0.92f, high - 0.004f), (0, high - 0.004f));

    public static void Bottle(this BunkerRoom room, string finish) => room.Turned(finish, 0, 0, 0, 10, (0, 0), (0.036f, 0), (0.037f, 0.17f),
        (0.015f, 0.235f), (0.014f, 0.29f), (0, 0.29f));

    /// <summary>Boards between two posts, with what people put there; its back is at -z.</summary>
    public static void Shelf(this BunkerRoom room, float wide, float high, int boards)
    {
        const float deep = 0.34f;
        room.Stuff = Stuff.Furniture;
        foreach (var x in (float[])[-wide / 2, wide / 2])
            foreach (var z in (float[])[-deep / 2, deep / 2]) room.Box("timber", x, high / 2, z, 0.055f, high, 0.055f);
        for (var i = 0; i < boards; i++)
        {
            // Spreads the boards evenly from 0.16 to high - 0.04: four boards at a height of 2 lie
            // at 0.16, 0.76, 1.36 and 1.96. Math.Max keeps a single board from dividing zero by
            // zero; it lies at 0.16.
            var y = 0.16f + i * (high - 0.2f) / Math.Max(boards - 1, 1);
            room.Stuff = Stuff.Furniture;
            room.Box("planks", 0, y, 0, wide - 0.02f, 0.028f, deep);
            room.Stuff = Stuff.Details;
            // The top board of a shelf higher than 1.9 stays empty.
            if (i == boards - 1 && high > 1.9f) continue;
            // x moves along the board and is advanced at the end of the body, by the width of what
            // was placed and a gap.
            for (var x = -wide / 2 + 0.14f; x < wide / 2 - 0.12f;)
            {
                var kind = (int)room.Chance(0, 6);
                // The room each kind takes, which has to fit the sizes drawn below: the box of
                // kind 0 is 0.3 wide in 0.36. Kinds 1 and 2 are both small cans, so these come up
                // twice as often as any other.
                var step = kind switch { 0 => 0.36f, 1 or 2 => 0.1f, 3 => 0.3f, 4 => 0.11f, _ => 0.16f };
                // The first thing that does not fit ends the board, even if a narrower one would
                // still go in.
                if (x + step > wide / 2 - 0.02f) break;
                // The index is cut to a whole number from 0 to 3, which needs Chance to stay below
                // 4.
                var tin = ((string[])["zinc", "green steel", "brass", "enamel"])[(int)room.Chance(0, 4)];
                // 0.014 is half the thickness of the board, so things stand on its surface.
                room.Stand(x + step / 2 - 0.05f, y + 0.014f, room.Chance(-0.05f, 0.07f), room.Chance(-12, 12), () =>
                {
                    if (kind == 0) room.Box("pale wood", 0, 0.09f, 0, 0.3f, 0.18f, 0.24f);
                    else if (kind == 3) room.Box("canvas", 0, 0.07f, 0, 0.25f, 0.14f, 0.2f, 0.015f);
                    else if (kind == 4) room.Bottle("glass");
                    else if (kind == 5) room.Can(0.055f, 0.15f, tin);
                    else
                    {
                        room.Can(0.04f, 0.11f, tin);
                        // The upper can stands at 0.111, 1 mm above the rim of the lower one, and
                        // shares its finish.
                        if (room.Chance() < 0.5f) room.Stand(0, 0.111f, 0, 0, () => room.Can(0.04f, 0.11f, tin));
                    }
                });
                x += step + room.Chance(0, 0.08f);
            }
        }
    }
}
