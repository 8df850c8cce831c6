/*
 * Draws a lantern, a drone bench and an armourer's tools out of boxes, rods, tubes and turned
 * shapes, measured in metres. The methods add shapes to the room they are given, working from
 * their own zero point; Stand shifts and turns whatever its lambda draws, so small groups are
 * written around zero and can be nested. DroneBench builds on the shared Table and Stool, which
 * also switch room.Stuff, and gets its drones from Drone. Tools draws no bench itself: it adds
 * what lies on one and what hangs behind it.
 */
namespace Lorvex.Art;

/// <summary>Benches where weapons and drones are mended.</summary>
static partial class BunkerThings
{
    /// <summary>
    /// Three turned pieces are stacked: the base is 0.07 high, the glass goes on from there to
    /// 0.18, and the cap begins at 0.18. Changing the height of one means moving those above it.
    /// </summary>
    public static void Lantern(this BunkerRoom room)
    {
        room.Turned("black iron", 0, 0, 0, 14, (0, 0), (0.07f, 0), (0.072f, 0.035f), (0.045f, 0.055f), (0.035f, 0.07f), (0, 0.07f));
        // The profile does not touch radius 0 at either end, so this is a tube open above and
        // below, and the iron pieces cover its ends.
        room.Turned("glass", 0, 0.07f, 0, 12, (0.032f, 0), (0.046f, 0.05f), (0.034f, 0.11f));
        room.Turned("black iron", 0, 0.18f, 0, 12, (0.035f, 0), (0.045f, 0.01f), (0.03f, 0.04f), (0.02f, 0.06f), (0, 0.065f));
        foreach (var x in (float[])[-1, 1]) room.Tube("black iron", 0.004f, 5, new(x * 0.06f, 0.03f, 0), new(x * 0.068f, 0.12f, 0),
            new(x * 0.04f, 0.2f, 0));
        room.Tube("black iron", 0.003f, 4, new(-0.05f, 0.19f, 0), new(-0.045f, 0.28f, 0), new(0, 0.31f, 0), new(0.045f, 0.28f, 0),
            new(0.05f, 0.19f, 0));
    }

    /// <summary>Where somebody with steady hands mends them; the wall is behind it (-z).</summary>
    public static void DroneBench(this BunkerRoom room)
    {
        // Table's surface lies at 0.77 - 0.02 + 0.042 / 2 = 0.771 with its default height, so
        // things placed here clear the wood by 1 mm. Another table height needs another value.
        const float top = 0.772f;
        // Table ends with room.Stuff on Details, which then holds for the small things below, so
        // it has to come first.
        room.Table(1.7f, 0.7f);
        room.Stand(-0.4f, top, 0.05f, 25, () => room.Drone());
        room.Stand(0.3f, top, -0.12f, -50, () => room.Drone());
        // goggles, the box with the sticks, batteries, an iron in its stand
        room.Soft("rubber", 0.02f, top + 0.045f, 0.22f, 0.18f, 0.09f, 0.09f, 0.03f, 0.001f, 2);
        room.Stand(0.6f, top, 0.16f, -20, () =>
        {
            room.Box("rubber", 0, 0.025f, 0, 0.19f, 0.05f, 0.13f, 0.015f);
            foreach (var x in (float[])[-0.045f, 0.045f]) room.Rod("grey steel", new(x, 0.05f, 0.01f), new(x, 0.075f, 0.012f), 0.007f, 8);
            // The far ends are 1.4 times as far from the middle as the near ones, 0.07 against
            // 0.05, so the two rods spread.
            foreach (var x in (float[])[-0.05f, 0.05f]) room.Rod("rubber", new(x, 0.04f, -0.06f), new(x * 1.4f, 0.05f, -0.2f), 0.006f, 6);
        });
        // A step of 0.055 in z against a depth of 0.045 leaves 1 cm between neighbours, and the
        // 0.012 in x makes the row run askew.
        for (var i = 0; i < 5; i++) room.Box(i % 2 == 0 ? "back card" : "rubber", -0.74f + i * 0.012f, top + 0.018f, -0.26f + i * 0.055f,
            0.13f, 0.036f, 0.045f, 0.006f);
        // The handle and the metal rod after it share the point (0.12, top + 0.07, -0.3); move it
        // in both or the iron falls apart.
        room.Rod("pale wood", new(0.12f, top + 0.07f, -0.3f), new(0.24f, top + 0.1f, -0.27f), 0.012f, 8);
        room.Rod("zinc", new(0.12f, top + 0.07f, -0.3f), new(0.03f, top + 0.05f, -0.32f), 0.004f, 6);
        room.Stand(0.05f, 0, 0.72f, 170, () => room.Stool());
        // propellers and tools on the wall
        room.Box("planks", 0, 1.5f, -0.335f, 1.5f, 0.62f, 0.02f);
        for (var i = 0; i < 7; i++)
        {
            var x = -0.6f + i * 0.2f;
            room.Rod("zinc", new(x, 1.66f, -0.33f), new(x, 1.66f, -0.28f), 0.004f, 5);
            // x is new in each round, but i is one variable for the whole loop. The lambda reads
            // i, so it depends on Stand running it before the loop moves on. Even places (0, 2, 4,
            // 6) get a blade, odd ones a tool, and number 3 is the red one.
            room.Stand(x, 1.54f, -0.31f, 0, () =>
            {
                if (i % 2 == 0) room.Put("rubber", Solids.Box(0.02f, 0.24f, 0.008f, 0.002f));
                else
                {
                    room.Box(i == 3 ? "red steel" : "pale wood", 0, -0.02f, 0, 0.026f, 0.11f, 0.022f, 0.006f);
                    room.Rod("zinc", new(0, 0.03f, 0), new(0, 0.12f, 0), 0.004f, 6);
                }
            });
        }
    }

    /// <summary>Small, for racing, before the war.</summary>
    static void Drone(this BunkerRoom room)
    {
        room.Box("rubber", 0, 0.045f, 0, 0.05f, 0.035f, 0.16f, 0.004f);
        room.Box("red wool", 0, 0.08f, -0.01f, 0.04f, 0.032f, 0.1f, 0.004f);
        // The signs of the four corners: they place arm, motor, propeller and leg, 0.11 out along
        // both x and z for the first three.
        foreach (var (x, z) in new[] { (-1, -1), (1, -1), (1, 1), (-1, 1) })
        {
            room.Bar("rubber", new(0, 0.035f, 0), new(x * 0.11f, 0.035f, z * 0.11f), 0.02f, 0.006f, 0.001f);
            room.Rod("zinc", new(x * 0.11f, 0.035f, z * 0.11f), new(x * 0.11f, 0.06f, z * 0.11f), 0.014f, 10);
            // The signs give four different angles, -65, 15, 65 and -15 degrees, so the propellers
            // do not stand in line.
            room.Stand(x * 0.11f, 0.065f, z * 0.11f, x * 40 + z * 25, () =>
                room.Box("grey steel", 0, 0, 0, 0.127f, 0.003f, 0.013f, 0.001f));
            // The legs end at y = 0, the foot of the drone, so the bench can stand it directly at
            // its top height.
            room.Rod("rubber", new(x * 0.1f, 0, z * 0.1f), new(x * 0.1f, 0.035f, z * 0.1f), 0.004f, 5);
        }
    }

    /// <summary>For an armourer, whose bench is 0.96 m high and has a board behind it.</summary>
    public static void Tools(this BunkerRoom room)
    {
        const float top = 0.965f;
        // Here the board is at +z, not at -z as with the drone bench. Things hang at this depth,
        // the holes are drawn 0.033 behind it, and smaller z is nearer to whoever works here.
        const float wall = 0.44f;
        // No table is drawn here that would set this, so the method does it itself.
        room.Stuff = Stuff.Details;
        // a vice, oil, a rag, a tray of small parts, rounds
        room.Stand(-1.1f, top, -0.25f, 0, () =>
        {
            room.Box("black iron", 0, 0.02f, 0, 0.16f, 0.04f, 0.2f, 0.006f);
            // The jaws are 0.05 thick and centred at -0.07 and 0.03, which leaves a mouth of 0.05
            // between them. The screw below runs through the front one and across the gap.
            foreach (var z in (float[])[-0.07f, 0.03f]) room.Box("black iron", 0, 0.1f, z, 0.13f, 0.13f, 0.05f, 0.01f);
            room.Rod("zinc", new(0, 0.08f, -0.2f), new(0, 0.08f, 0.05f), 0.014f, 8);
            room.Rod("zinc", new(-0.09f, 0.08f, -0.19f), new(0.09f, 0.08f, -0.19f), 0.006f, 6);
        });
        room.Stand(0.98f, top, 0.15f, 0, () =>
        {
            room.Turned("brass", 0, 0, 0, 14, (0, 0), (0.045f, 0), (0.046f, 0.06f), (0.012f, 0.1f), (0.005f, 0.17f), (0, 0.17f));
        });
        room.Soft("linen", 0.78f, top + 0.014f, -0.3f, 0.24f, 0.03f, 0.18f, 0.012f, 0.012f, 2);
        room.Stand(1.08f, top, -0.2f, 8, () =>
        {
            room.Box("green steel", 0, 0.008f, 0, 0.28f, 0.016f, 0.2f, 0.004f);
            // Both ends are drawn by chance, so length and direction differ. The ranges of 0.11
            // and 0.07 stay within the tray's half sizes of 0.14 and 0.1. Every third piece is
            // brass: 0, 3, 6, 9 and 12.
            for (var i = 0; i < 14; i++) room.Rod(i % 3 == 0 ? "brass" : "zinc",
                new(room.Chance(-0.11f, 0.11f), 0.022f, room.Chance(-0.07f, 0.07f)),
                new(room.Chance(-0.11f, 0.11f), 0.024f, room.Chance(-0.07f, 0.07f)), 0.004f, 5);
        });
        room.Stand(-0.72f, top, 0.22f, -6, () => room.AmmoCrate(solid: false));
        // A box is made around its middle, so it is raised by half its height, 0.095, to stand on
        // the bench.
        for (var i = 0; i < 5; i++) room.Stand(0.35f + i * 0.075f, top, 0.27f, 0, () =>
            room.Put("black iron", Solids.Box(0.026f, 0.19f, 0.06f, 0.004f).Move(0, 0.095f, 0)));

        // the board has holes, and everything its hook
        for (var x = -1.2f; x < 1.25f; x += 0.1f)
            for (var y = 1.35f; y < 2.5f; y += 0.1f) room.Box("rubber", x, y, wall + 0.033f, 0.012f, 0.012f, 0.004f, 0);
        // Where a thing hangs, and how to draw it. The drawing starts at the hook and goes down
        // from there, so Y is the height of the hook, not of the middle.
        var hung = new (float X, float Y, Action Thing)[]
        {
            (-1.05f, 2.05f, () => Spanner(0.24f)), (-0.93f, 2.05f, () => Spanner(0.2f)), (-0.82f, 2.05f, () => Spanner(0.17f)),
                (-0.72f, 2.05f, () => Spanner(0.14f)),
            (-0.5f, 2.05f, () => Driver("red steel", 0.22f)), (-0.4f, 2.05f, () => Driver("red steel", 0.18f)),
                (-0.3f, 2.05f, () => Driver("pale wood", 0.2f)),
            (-0.2f, 2.05f, () => Driver("pale wood", 0.15f)), (0.05f, 2.05f, Hammer), (0.3f, 2.05f, Pliers), (0.45f, 2.05f, Pliers),
            (0.75f, 2.1f, Saw), (-1.0f, 1.62f, Brush), (-0.85f, 1.62f, Brush),
        };
        foreach (var (x, y, thing) in hung)
        {
            // The hook rises by 1 cm from the board to its tip, and passes through the depth at
            // which the thing hangs.
            room.Rod("zinc", new(x, y + 0.01f, wall + 0.03f), new(x, y + 0.02f, wall - 0.03f), 0.003f, 5);
            room.Stand(x, y, wall, 0, thing);
        }
        // rods to clean barrels, lying on two hooks
        foreach (var (y, finish) in new[] { (1.5f, "zinc"), (1.55f, "brass"), (1.6f, "zinc") }) room.Rod(finish, new(-0.35f, y, wall),
            new(0.55f, y, wall), 0.005f, 6);
        // Things look to +z, but this board is behind the bench on that side, so the sheet is
        // turned round by 180 degrees.
        room.Stand(new(0.95f, 1.62f, wall + 0.028f), Rotations.Euler(0, 180, 0), () => room.Sheet("notes", 0.19f));

        void Spanner(float length)
        {
            room.Box("zinc", 0, -length / 2, 0, 0.017f, length, 0.007f, 0.002f);
            foreach (var y in (float[])[-0.008f, -length]) room.Rod("zinc", new(0, y, -0.005f), new(0, y, 0.005f), 0.019f, 10);
        }
        // The grip takes the first 0.09, so length must be more than that. The shortest one, 0.15,
        // shows 0.06 of blade.
        void Driver(string grip, float length)
        {
            room.Rod(grip, new(0, 0, 0), new(0, -0.09f, 0), 0.014f, 8);
            room.Rod("zinc", new(0, -0.09f, 0), new(0, -length, 0), 0.0035f, 6);
        }
        void Hammer()
        {
            room.Box("pale wood", 0, -0.14f, 0, 0.026f, 0.3f, 0.02f, 0.006f);
            room.Box("black iron", 0, 0.01f, 0, 0.12f, 0.035f, 0.032f, 0.006f);
        }
        void Pliers()
        {
            foreach (var side in (float[])[-1, 1]) room.Tube("red steel", 0.007f, 6, new(0, -0.04f, 0), new(side * 0.026f, -0.09f, 0),
                new(side * 0.022f, -0.18f, 0));
            room.Box("black iron", 0, -0.018f, 0, 0.028f, 0.06f, 0.012f, 0.004f);
        }
        // The ends of the bow at x = -0.15 and 0.15 meet the ends of the blade, which is 0.3 long.
        void Saw()
        {
            room.Tube("black iron", 0.006f, 6, new(-0.15f, -0.09f, 0), new(-0.15f, 0, 0), new(0.15f, 0, 0), new(0.15f, -0.09f, 0));
            room.Box("zinc", 0, -0.09f, 0, 0.3f, 0.014f, 0.002f, 0);
            room.Box("pale wood", 0.18f, -0.06f, 0, 0.05f, 0.1f, 0.022f, 0.008f);
        }
        // The bristles stick out to -z, away from the board.
        void Brush()
        {
            room.Box("pale wood", 0, -0.08f, 0, 0.022f, 0.17f, 0.014f, 0.004f);
            room.Box("rubber", 0, -0.13f, -0.016f, 0.02f, 0.06f, 0.018f, 0.002f);
        }
    }
}
