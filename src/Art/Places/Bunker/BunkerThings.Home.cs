/*
 * Builds the stove with its kettle, the firewood, a guitar and a sleeping cat from turned
 * profiles, extruded outlines, swept tubes and, for the cat, a distance field. The methods extend
 * BunkerRoom and work in the frame set by Stand, with y 0 underfoot and, for what belongs to a
 * wall, the wall toward -z. Stove calls Kettle to set one on its top. Only Stove sets Stuff, and
 * leaves it at Details; the rest take on what the caller has set.
 */
namespace Lorvex.Art;

/// <summary>What makes it a home: warmth, and somebody who sleeps before it.</summary>
static partial class BunkerThings
{
    /// <summary>A stove of thick sheet, with a pipe that goes up to the ceiling and through a wall behind it (-z).</summary>
    public static void Stove(this BunkerRoom room, float ceiling)
    {
        const string iron = "black iron";
        room.Stuff = Stuff.Furniture;
        // Pairs are radius and height, from the bottom up, starting and ending on the axis so that
        // the body is closed. With the base at 0.16 the top plate comes to 0.80, on which the pipe
        // and the kettle depend.
        room.Turned(iron, 0, 0.16f, 0, 20, (0, 0), (0.24f, 0), (0.27f, 0.05f), (0.285f, 0.3f), (0.27f, 0.55f), (0.235f, 0.6f),
            (0.3f, 0.61f),
            (0.305f, 0.635f), (0, 0.64f));
        // Heading 0 is the front, so these angles leave the door free and put one leg straight
        // behind.
        foreach (var angle in (float[])[60, 180, 300])
        {
            var way = Rotations.Euler(0, angle, 0) * Vector3.UnitZ;
            room.Bar(iron, way * 0.2f + new Vector3(0, 0.2f, 0), way * 0.29f, 0.035f, 0.035f);
        }
        room.Stuff = Stuff.Details;
        foreach (var y in (float[])[0.25f, 0.64f]) room.Turned(iron, 0, y, 0, 20, (0.26f, -0.01f), (0.295f, -0.008f), (0.295f, 0.012f),
            (0.26f, 0.014f));
        // the door, what glows behind its slits, the ash below
        room.Box(iron, 0, 0.5f, 0.275f, 0.23f, 0.2f, 0.04f, 0.008f);
        // Four strips centred on the door, their faces 2 mm before its own. They are made as
        // Details, not Lamps.
        for (var i = 0; i < 4; i++) room.Box("ember", -0.063f + i * 0.042f, 0.5f, 0.2955f, 0.017f, 0.1f, 0.003f, 0);
        room.Box(iron, 0, 0.33f, 0.28f, 0.19f, 0.07f, 0.03f, 0.006f);
        room.Box("ember", 0, 0.318f, 0.2958f, 0.13f, 0.012f, 0.003f, 0);
        room.Rod("zinc", new(0.09f, 0.5f, 0.3f), new(0.09f, 0.5f, 0.36f), 0.008f, 6);
        // pipe
        var bend = ceiling - 0.5f;
        // Starts 20 mm below the top plate so the joint is hidden. It ends half a metre under the
        // ceiling, where the tube takes over with a 30 mm overlap: for a ceiling of 2.6 the
        // upright ends at 2.1 and the level run back lies at 2.24. The ceiling is measured from
        // where the stove stands.
        room.Rod("grey steel", new(0, 0.78f, -0.12f), new(0, bend, -0.12f), 0.06f, 12);
        room.Tube("grey steel", 0.06f, 12, new(0, bend - 0.03f, -0.12f), new(0, bend + 0.06f, -0.13f), new(0, bend + 0.12f, -0.19f),
            new(0, bend + 0.14f, -0.3f),
            new(0, bend + 0.14f, -1.2f));
        // Collars over the joints of the upright, kept below the bend: for a ceiling of 2.6 they
        // sit at 1.1 and 1.7. Their inner radius is 2 mm less than the pipe's, so no gap shows.
        for (var y = 1.1f; y < bend; y += 0.6f) room.Turned("grey steel", 0, y, -0.12f, 12, (0.058f, 0), (0.067f, 0.005f), (0.067f, 0.03f),
            (0.058f, 0.035f));
        // Set forward of the middle, as the pipe rises behind, and 3 mm above the plate at 0.80.
        room.Stand(0.05f, 0.803f, 0.08f, 35, () => room.Kettle("blue enamel"));
        // a sheet under it, for sparks
        room.Box("zinc", 0, 0.004f, 0.12f, 1, 0.006f, 1.05f, 0.001f);
    }

    public static void Kettle(this BunkerRoom room, string finish)
    {
        room.Turned(finish, 0, 0, 0, 18, (0, 0), (0.095f, 0), (0.108f, 0.015f), (0.105f, 0.07f), (0.08f, 0.125f), (0.052f, 0.145f),
            (0.05f, 0.152f),
            (0.03f, 0.166f), (0.008f, 0.17f), (0.006f, 0.18f), (0.014f, 0.188f), (0.012f, 0.198f), (0, 0.2f));
        // The spout begins inside the belly and narrows to half its width at the tip; it points to
        // +z, in the same plane as the handle.
        room.Put(finish, Solids.Sweep([new(0, 0.05f, 0.09f), new(0, 0.075f, 0.125f), new(0, 0.115f, 0.15f), new(0, 0.15f, 0.185f)],
            Solids.Circle(0.02f, 8), static share => 1 - 0.5f * share));
        room.Tube("black iron", 0.006f, 6, new(0, 0.13f, 0.075f), new(0, 0.2f, 0.075f), new(0, 0.235f, 0.04f), new(0, 0.245f, 0),
            new(0, 0.235f, -0.04f), new(0, 0.2f, -0.075f), new(0, 0.13f, -0.075f));
    }

    /// <summary>Split logs against a wall behind them (-z).</summary>
    public static void Firewood(this BunkerRoom room, float wide, int rows)
    {
        // Odd rows start 0.06 m further, about half a step, so logs lie over the gaps of the row
        // below. Size and turn are drawn for each log; at the larger sizes neighbours touch.
        for (var row = 0; row < rows; row++)
            for (var x = -wide / 2 + row % 2 * 0.06f; x < wide / 2; x += 0.125f)
            {
                var r = room.Chance(0.052f, 0.066f);
                var turn = room.Chance(0, 90);
                room.Stand(x, 0.055f + row * 0.105f, room.Chance(-0.02f, 0.02f), 0, () => room.Put(row % 3 == 1 ? "pale wood" : "timber",
                    Solids.Extrude([new(-r, -r * 0.6f), new(r * 0.3f, -r), new(r, r * 0.2f), new(0.1f * r, r)], 0.38f, 0.004f)
                    .Turn(0, 0, turn), 2));
            }
    }

    /// <summary>It leans against the wall behind it (-z).</summary>
    public static void Guitar(this BunkerRoom room) => room.Stand(new(0, 0.02f, 0.2f), Rotations.Euler(-11, 0, 4), () =>
    {
        // An outline of 28 points, 0.48 m high with its lowest point at 0. The foot stands 0.2 m
        // from the wall because the lean of 11 degrees carries the head, 1.08 m up, back by about
        // as much; a change of length or angle needs a new distance.
        Vector2[] outline = [.. Enumerable.Range(0, 28).Select(static i =>
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 28);
            // wide below, a waist, narrower above
            var half = sin < 0 ? 0.19f : 0.145f;
            // The exponential pulls the sides in by a fifth where sin is 0.12, at a height of
            // about 0.27, and dies away above and below: that makes the waist.
            return new Vector2(cos * half * (1 - 0.2f * MathF.Exp(-MathF.Pow((sin - 0.12f) / 0.24f, 2))), 0.24f + sin * 0.24f);
        })];
        room.Put("table wood", Solids.Extrude(outline, 0.095f, 0.006f));
        room.Rod("rubber", new(0, 0.3f, 0.0465f), new(0, 0.3f, 0.0485f), 0.045f, 16);
        room.Box("black iron", 0, 0.13f, 0.052f, 0.15f, 0.025f, 0.012f);
        room.Box("leather", 0, 0.66f, 0.05f, 0.05f, 0.56f, 0.022f);
        room.Box("table wood", 0, 1, 0.035f, 0.07f, 0.17f, 0.016f, 0.005f);
        // Six strings 6.4 mm apart, held at z 0.064 so that they clear the neck, whose front is at
        // 0.061.
        for (var i = 0; i < 6; i++) room.Rod("zinc", new(-0.016f + i * 0.0064f, 0.13f, 0.064f), new(-0.016f + i * 0.0064f, 0.94f, 0.064f),
            0.0008f, 3);
        foreach (var (x, y) in new[] { (-1, 0.95f), (-1, 1), (-1, 1.05f), (1, 0.95f), (1, 1), (1, 1.05f) }) room.Rod("brass",
            new(x * 0.03f, y, 0.035f), new(x * 0.05f, y, 0.035f), 0.006f, 5);
    });

    /// <summary>Asleep, rolled up: nowhere else is it as warm.</summary>
    public static void Cat(this BunkerRoom room)
    {
        static float Fur(Vector3 p)
        {
            // a body bent round, the head on its tail
            var body = float.MaxValue;
            // Nine balls on an arc from 0.3 to 4.14 radians, thickest in the middle (0.088) and
            // about 0.07 at the ends. The wide blend melts them into one back; head and tail lie
            // across the opening that the arc leaves.
            for (var i = 0; i < 9; i++)
            {
                var (sin, cos) = MathF.SinCos(0.3f + i * 0.48f);
                var thick = 0.062f + 0.026f * MathF.Sin((i + 1) / 10f * MathF.PI);
                body = Fields.Blend(body, Fields.Ball(p, new(cos * 0.105f, thick * 0.86f, sin * 0.105f), thick), 0.05f);
            }
            var head = Fields.Egg(p, new(0.075f, 0.062f, -0.075f), new(0.052f, 0.044f, 0.05f));
            head = Fields.Blend(head, Fields.Ball(p, new(0.045f, 0.046f, -0.11f), 0.022f), 0.02f);
            foreach (var ear in (ReadOnlySpan<Vector3>)[new(0.088f, 0.1f, -0.105f), new(0.108f, 0.098f, -0.058f)])
                head = Fields.Blend(head, Fields.Limb(p, ear - new Vector3(0, 0.024f, 0), ear + new Vector3(0, 0.014f, 0), 0.019f, 0.003f),
                    0.01f);
            // Six pieces run round outside the body from 4.3 to 6.46 radians. Each begins where
            // the last one ended, so a plain minimum joins them without a seam.
            var tail = float.MaxValue;
            for (var i = 0; i < 6; i++)
            {
                var (sin, cos) = MathF.SinCos(4.3f + i * 0.36f);
                var (nextSin, nextCos) = MathF.SinCos(4.3f + (i + 1) * 0.36f);
                tail = MathF.Min(tail, Fields.Limb(p, new(cos * 0.175f, 0.022f, sin * 0.165f),
                    new(nextCos * 0.175f, 0.022f, nextSin * 0.165f), 0.021f, 0.02f));
            }
            // Much narrower blends than within the body, so that head and tail still show as
            // shapes of their own.
            return Fields.Blend(Fields.Blend(body, head, 0.014f), tail, 0.016f);
        }
        // The box has to hold the cat: its back rises to about 0.164 of the 0.17 allowed, and the
        // tail reaches 0.196 of 0.22. Whoever makes the cat bigger must enlarge the box as well.
        var cat = Surface.Of(Fur, new(new(-0.22f, -0.01f, -0.22f), new(0.22f, 0.17f, 0.22f)), 0.018f).Smooth(180);
        room.Soft("green wool", 0, 0.025f, 0, 0.56f, 0.05f, 0.5f, 0.024f, 0.01f, 2);
        // The blanket is 0.05 thick, so the cat sinks 5 mm into it.
        room.Stand(0, 0.045f, 0, 0, () => room.Put("ginger fur", cat));
    }
}
