/*
 * Builds playground furniture from rods, beams, blocks and turned shapes, at fixed measures around
 * the origin with y = 0 as the ground. The builders are private and are reached by name through
 * the dictionary; the caller hands in the House that collects the parts. Each builder adds thin
 * visible pieces and a few coarse Stop boxes, given by middle and full size, so whoever moves a
 * piece must move its box as well. No builder calls another, keeps state or draws a random number,
 * so they can run in any order and give the same shape each time.
 */
namespace Lorvex.Art;

/// <summary>What stands between the blocks, welded in the same works for every town.</summary>
static class Playground
{
    /// <summary>
    /// The index initialiser assigns, so a name entered twice would silently keep the later builder
    /// instead of throwing.
    /// </summary>
    public static readonly Dictionary<string, Action<House>> All = new()
    {
        ["play_bars"] = Bars, ["play_bench"] = Bench, ["play_boards"] = Boards, ["play_climber"] = Climber,
            ["play_roundabout"] = Roundabout,
        ["play_sandpit"] = Sandpit, ["play_seesaw"] = Seesaw, ["play_slide"] = Slide, ["play_swing"] = Swing, ["play_table"] = Table,
    };

    const string Blue = "metal frame|blue iron";
    const string Red = "metal frame|red iron";
    const string Yellow = "metal frame|yellow iron";
    const string Wood = "wood boards|timber";
    const string Green = "wood boards|green planks";

    /// <summary>
    /// Each crossbar lies 5 cm below the top of the lower of its two posts: between 2.3 and 1.9 it
    /// runs at 1.85. Change a post's height and the bars beside it have to follow.
    /// </summary>
    static void Bars(House yard)
    {
        foreach (var (x, tall) in new[] { (-1.8f, 2.3f), (-0.6f, 2.3f), (0.6f, 1.9f), (1.8f, 1.5f) })
        {
            yard.Rod(Blue, new(x, -0.4f, 0), new(x, tall, 0), 0.035f);
            yard.Stop(Blue, new(x, tall / 2, 0), new(0.08f, tall, 0.08f));
        }
        foreach (var (from, to, y) in new[] { (-1.8f, -0.6f, 2.25f), (-0.6f, 0.6f, 1.85f), (0.6f, 1.8f, 1.45f) }) yard.Rod(Red,
            new(from, y, 0), new(to, y, 0), 0.017f);
    }

    static void Bench(House yard)
    {
        foreach (var x in new[] { -0.8f, 0.8f })
        {
            yard.Block("concrete feet|concrete", new(x - 0.06f, -0.3f, -0.22f), new(x + 0.06f, 0.42f, 0.22f));
            yard.Beam("metal frame|iron", new(x, 0.4f, -0.2f), new(x, 0.88f, -0.32f), 0.04f, 0.03f);
        }
        // Planks 9.5 cm wide at steps of 11.5 cm leave gaps of 2 cm.
        for (var i = 0; i < 4; i++) yard.Beam(Green, new(-1, 0.44f, -0.16f + i * 0.115f), new(1, 0.44f, -0.16f + i * 0.115f), 0.095f,
            0.035f);
        // The back leans as its iron uprights do, 3 cm rearward for 12 cm of height. Width and
        // thickness change places because these planks stand on edge.
        for (var i = 0; i < 3; i++) yard.Beam(Green, new(-1, 0.58f + i * 0.12f, -0.225f - i * 0.03f),
            new(1, 0.58f + i * 0.12f, -0.225f - i * 0.03f), 0.025f, 0.095f);
        yard.Stop(Green, new(0, 0.23f, 0), new(2, 0.46f, 0.46f));
        yard.Stop(Green, new(0, 0.65f, -0.26f), new(2, 0.4f, 0.08f));
    }

    /// <summary>Where carpets are beaten.</summary>
    static void Boards(House yard)
    {
        foreach (var x in new[] { -1.3f, 1.3f })
        {
            yard.Rod(Blue, new(x, -0.4f, 0), new(x, 1.9f, 0), 0.04f);
            yard.Stop(Blue, new(x, 0.95f, 0), new(0.09f, 1.9f, 0.09f));
        }
        foreach (var y in new[] { 1.88f, 1.45f }) yard.Rod(Blue, new(-1.3f, y, 0), new(1.3f, y, 0), 0.025f);
    }

    /// <summary>A rocket of hoops and rungs.</summary>
    static void Climber(House yard)
    {
        // Every pole climbs the same outline, each piece starting where the last one ended; the
        // radius shrinks to 0.05 at the top, so they meet in a point.
        for (var i = 0; i < 8; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 8);
            var last = new Vector3(cos * 0.75f, -0.3f, sin * 0.75f);
            foreach (var (y, radius) in new[] { (0.8f, 0.95f), (1.9f, 0.9f), (2.8f, 0.55f), (3.5f, 0.05f) })
            {
                var next = new Vector3(cos * radius, y, sin * radius);
                yard.Rod(i % 2 == 0 ? Red : Yellow, last, next, 0.021f, 6);
                last = next;
            }
        }
        // The hoops take their radii from the outline of the poles: 1.35 is halfway between 0.8
        // and 1.9, hence 0.925 between 0.95 and 0.9. A radius changed here alone would part the
        // hoop from the poles.
        foreach (var (y, radius) in new[] { (0.8f, 0.95f), (1.35f, 0.925f), (1.9f, 0.9f), (2.35f, 0.73f), (2.8f, 0.55f) })
            for (var i = 0; i < 12; i++)
            {
                // one side is open to climb in
                if (i == 2 && y < 1.5f) continue;
                // A full hoop is twelve straight pieces of 30 degrees. The piece left out of the
                // two lowest runs from 60 to 90 degrees, towards +z.
                var ((sin, cos), (sin2, cos2)) = (MathF.SinCos(i * MathF.Tau / 12), MathF.SinCos((i + 1) * MathF.Tau / 12));
                yard.Rod(Blue, new(cos * radius, y, sin * radius), new(cos2 * radius, y, sin2 * radius), 0.017f, 5);
            }
        yard.Stop(Red, new(0, 1.5f, 0), new(1.5f, 3, 1.5f));
    }

    static void Roundabout(House yard)
    {
        // The quarter turn about x lays the disc flat with its top at 0.345; the rails start at
        // 0.33, inside the wood, so no gap shows.
        yard.Put(Wood, Solids.Cylinder(1.1f, 0.05f, 20).Turn(90, 0, 0).Move(0, 0.32f, 0), loose: false);
        yard.Rod(Red, new(0, -0.3f, 0), new(0, 0.95f, 0), 0.05f);
        for (var i = 0; i < 6; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 6);
            yard.Rod(Yellow, new(cos, 0.33f, sin), new(cos, 0.85f, sin), 0.02f, 6);
            yard.Rod(Yellow, new(cos, 0.85f, sin), new(cos * 0.05f, 0.9f, sin * 0.05f), 0.02f, 6);
        }
        yard.Stop(Wood, new(0, 0.18f, 0), new(1.9f, 0.36f, 1.9f));
    }

    static void Sandpit(House yard)
    {
        foreach (var side in new[] { -1, 1 })
        {
            yard.Block(Green, new(-1.5f, -0.3f, side * 1.47f - 0.03f), new(1.5f, 0.28f, side * 1.47f + 0.03f), solid: true);
            // These boards stop at 1.44, the inner face of the other pair, so the corners meet
            // without overlapping.
            yard.Block(Green, new(side * 1.47f - 0.03f, -0.3f, -1.44f), new(side * 1.47f + 0.03f, 0.28f, 1.44f), solid: true);
            yard.Beam(Green, new(-1.5f, 0.3f, side * 1.42f), new(1.5f, 0.3f, side * 1.42f), 0.2f, 0.03f);
        }
        // The corners differ in height, 0.08 to 0.15, which keeps the sand uneven and still below
        // the rim at 0.28.
        yard.Quad("sand heap|sand", new(-1.44f, 0.12f, -1.44f), new(1.44f, 0.08f, -1.44f), new(1.44f, 0.15f, 1.44f),
            new(-1.44f, 0.1f, 1.44f), Vector3.UnitY);
        // the mushroom over it
        yard.Rod(Red, new(0, -0.3f, 0), new(0, 2.1f, 0), 0.06f);
        yard.Put(Red, Solids.Lathe(14, (0.05f, 0.38f), (1.2f, -0.12f), (1.25f, -0.1f), (0.8f, 0.2f), (0.05f, 0.45f)).Turn(-90, 0, 0)
            .Move(0, 2.05f, 0), loose: false);
        yard.Stop(Red, new(0, 1.05f, 0), new(0.12f, 2.1f, 0.12f));
    }

    static void Seesaw(House yard)
    {
        // The plank rises 0.68 over 3.4 m and so passes x = 0 at 0.52, where the posts end. The
        // feet of the handles follow the same slope, about 3 cm above its middle line.
        yard.Beam(Green, new(-1.7f, 0.18f, 0), new(1.7f, 0.86f, 0), 0.24f, 0.05f);
        foreach (var z in new[] { -0.2f, 0.2f }) yard.Rod(Red, new(0, -0.3f, z), new(0, 0.52f, z), 0.03f);
        yard.Rod(Red, new(0, 0.5f, -0.2f), new(0, 0.5f, 0.2f), 0.025f);
        foreach (var (x, y) in new[] { (-1.25f, 0.3f), (1.25f, 0.8f) }) yard.Rod(Yellow, new(x, y, -0.16f), new(x, y + 0.25f, -0.16f),
            0.015f, 6);
        yard.Stop(Green, new(0, 0.25f, 0), new(2.4f, 0.5f, 0.3f));
    }

    static void Slide(House yard)
    {
        foreach (var x in new[] { -0.3f, 0.3f })
        {
            yard.Rod(Blue, new(x, -0.3f, -1.5f), new(x, 2.4f, -0.8f), 0.025f);
            yard.Rod(Blue, new(x, -0.3f, -0.1f), new(x, 2.3f, -0.1f), 0.025f);
            yard.Beam(Red, new(x, 1.7f, -0.1f), new(x, 0.32f, 2.2f), 0.02f, 0.16f);
        }
        // The rungs keep to the lean of the ladder's sides: 0.07 forward for 0.27 up is the same
        // slope as 0.7 for 2.7.
        for (var i = 0; i < 6; i++) yard.Rod(Blue, new(-0.3f, 0.2f + i * 0.27f, -1.37f + i * 0.07f),
            new(0.3f, 0.2f + i * 0.27f, -1.37f + i * 0.07f), 0.015f, 6);
        yard.Beam("metal sheet|iron", new(0, 1.62f, -0.95f), new(0, 1.62f, -0.1f), 0.6f, 0.03f);
        yard.Beam("metal sheet|iron", new(0, 1.62f, -0.1f), new(0, 0.3f, 2.1f), 0.58f, 0.015f);
        yard.Beam("metal sheet|iron", new(0, 0.3f, 2.1f), new(0, 0.26f, 2.6f), 0.58f, 0.015f);
        yard.Stop(Blue, new(0, 0.8f, -0.55f), new(0.6f, 1.6f, 0.9f));
        // The chute drops 1.32 over 2.2 m, an angle of about 31 degrees, so this box lies along
        // it; change the chute's ends and the angle must be worked out anew.
        yard.Stop(Blue, new(0, 0.95f, 1), new(0.6f, 0.05f, 2.5f), Rotations.Euler(31, 0, 0));
    }

    static void Swing(House yard)
    {
        foreach (var x in new[] { -1.5f, 1.5f })
        {
            foreach (var z in new[] { -0.7f, 0.7f }) yard.Rod(Yellow, new(x, -0.3f, z), new(x, 2.2f, 0), 0.03f);
            yard.Stop(Yellow, new(x, 1.1f, 0), new(0.1f, 2.2f, 0.5f));
        }
        yard.Rod(Yellow, new(-1.55f, 2.2f, 0), new(1.55f, 2.2f, 0), 0.035f);
        // one seat hangs by a single rod
        foreach (var (x, z, y) in new[] { (-0.9f, 0, 0.5f), (-0.45f, 0, 0.5f), (0.5f, 0.1f, 0.5f) }) yard.Rod(Blue, new(x, 2.2f, 0),
            new(x, y, z), 0.011f, 5);
        yard.Beam(Wood, new(-0.95f, 0.49f, 0), new(-0.4f, 0.49f, 0), 0.24f, 0.035f);
        // It starts near the lower end of its rod and its far end hangs 2 cm above the ground.
        yard.Beam(Wood, new(0.5f, 0.48f, 0.1f), new(0.75f, 0.02f, 0.2f), 0.24f, 0.035f);
    }

    /// <summary>For dominoes.</summary>
    static void Table(House yard)
    {
        yard.Beam(Green, new(-0.8f, 0.74f, 0), new(0.8f, 0.74f, 0), 0.8f, 0.04f);
        foreach (var x in new[] { -0.6f, 0.6f }) yard.Rod("metal frame|iron", new(x, -0.3f, 0), new(x, 0.73f, 0), 0.04f);
        foreach (var z in new[] { -0.75f, 0.75f })
        {
            yard.Beam(Green, new(-0.8f, 0.43f, z), new(0.8f, 0.43f, z), 0.28f, 0.04f);
            foreach (var x in new[] { -0.6f, 0.6f }) yard.Rod("metal frame|iron", new(x, -0.3f, z), new(x, 0.42f, z), 0.03f, 6);
            yard.Stop(Green, new(0, 0.22f, z), new(1.6f, 0.45f, 0.28f));
        }
        // This box reaches from the ground to the table's upper face at 0.76; the benches have
        // their own, so the space between stays open.
        yard.Stop(Green, new(0, 0.38f, 0), new(1.6f, 0.76f, 0.8f));
    }
}
