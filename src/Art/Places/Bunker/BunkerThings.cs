namespace Lorvex.Art;

/// <summary>
/// What stands in the bunker. Each thing is built around its foot and looks to +z; <see cref="BunkerRoom.Stand"/> puts it where it belongs.
/// </summary>
static class BunkerThings
{
    /// <summary>Turned on a lathe, upright: radius and height, from below, and inside down again if it is open.</summary>
    public static void Turned(this BunkerRoom room, string finish, float x, float y, float z, int sides, params (float Radius, float Y)[] profile) =>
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
        const float wide = 0.92f, length = 2.02f;
        room.Stuff = Stuff.Furniture;
        foreach (var x in (float[])[-wide / 2, wide / 2])
            foreach (var z in (float[])[-length / 2, length / 2]) room.Box("timber", x, 0.89f, z, 0.08f, 1.78f, 0.08f);
        foreach (var (deck, y) in new[] { (0, 0.44f), (1, 1.34f) })
        {
            foreach (var x in (float[])[-wide / 2, wide / 2]) room.Box("pale wood", x, y, 0, 0.035f, 0.14f, length);
            foreach (var z in (float[])[-length / 2, length / 2]) room.Box("pale wood", 0, y, z, wide, 0.14f, 0.035f);
            room.Box("planks", 0, y + 0.02f, 0, wide - 0.06f, 0.025f, length - 0.06f);
            room.Soft(number % 2 == deck ? "linen" : "grey wool", 0, y + 0.09f, 0, wide - 0.1f, 0.13f, length - 0.12f, 0.05f, 0.006f, 2);
            room.Stuff = Stuff.Details;
            var own = blankets[(number * 2 + deck * 3) % blankets.Length];
            if ((number + deck) % 3 == 0)
            {
                // made as the sergeant wants it
                room.Soft(own, 0, y + 0.13f, -0.2f, wide - 0.02f, 0.1f, length * 0.72f, 0.04f, 0.006f, 2);
                room.Soft(own, 0, y + 0.2f, 0.46f, wide - 0.05f, 0.05f, 0.2f, 0.02f);
            }
            else
            {
                // somebody got up in a hurry
                room.Stand(0.03f, 0, 0, room.Chance(-6, 6), () => room.Soft(own, 0, y + 0.15f, -0.3f, wide - 0.06f, 0.13f, length * 0.52f, 0.06f, 0.022f, 3));
            }
            room.Stand(0, 0, 0, room.Chance(-8, 8), () => room.Soft("linen", 0, y + 0.21f, 0.77f, 0.56f, 0.13f, 0.33f, 0.06f, 0.01f, 2));
            room.Touch(new(0, y + 0.07f, 0), 0.5f);
            room.Stuff = Stuff.Furniture;
        }
        foreach (var y in (float[])[0.78f, 1.08f]) room.Box("pale wood", 0.2f - wide / 2, y, -length / 2, 0.4f, 0.05f, 0.04f);
        room.Box("pale wood", 0.38f - wide / 2, 0.87f, -length / 2, 0.05f, 0.9f, 0.05f);
        room.Stuff = Stuff.Details;
    }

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

    public static void Table(this BunkerRoom room, float length, float wide, float high = 0.77f, string top = "table wood")
    {
        room.Stuff = Stuff.Furniture;
        room.Box(top, 0, high - 0.02f, 0, length, 0.042f, wide, 0.008f);
        foreach (var x in (float[])[0.12f - length / 2, length / 2 - 0.12f])
        {
            foreach (var z in (float[])[0.09f - wide / 2, wide / 2 - 0.09f]) room.Box("timber", x, (high - 0.04f) / 2, z, 0.075f, high - 0.04f, 0.075f);
            room.Box("pale wood", x, high - 0.1f, 0, 0.03f, 0.1f, wide - 0.2f);
            room.Touch(new(x * 0.7f, high, wide / 2), 0.4f);
            room.Touch(new(x * 0.7f, high, -wide / 2), 0.4f);
        }
        foreach (var z in (float[])[0.09f - wide / 2, wide / 2 - 0.09f]) room.Box("pale wood", 0, high - 0.1f, z, length - 0.3f, 0.1f, 0.03f);
        room.Stuff = Stuff.Details;
    }

    // ---- warmth ----

    /// <summary>A stove of thick sheet, with a pipe that goes up to the ceiling and through a wall behind it (-z).</summary>
    public static void Stove(this BunkerRoom room, float ceiling)
    {
        const string iron = "black iron";
        room.Stuff = Stuff.Furniture;
        room.Turned(iron, 0, 0.16f, 0, 20, (0, 0), (0.24f, 0), (0.27f, 0.05f), (0.285f, 0.3f), (0.27f, 0.55f), (0.235f, 0.6f), (0.3f, 0.61f),
            (0.305f, 0.635f), (0, 0.64f));
        foreach (var angle in (float[])[60, 180, 300])
        {
            var way = Rotations.Euler(0, angle, 0) * Vector3.UnitZ;
            room.Bar(iron, way * 0.2f + new Vector3(0, 0.2f, 0), way * 0.29f, 0.035f, 0.035f);
        }
        room.Stuff = Stuff.Details;
        foreach (var y in (float[])[0.25f, 0.64f]) room.Turned(iron, 0, y, 0, 20, (0.26f, -0.01f), (0.295f, -0.008f), (0.295f, 0.012f), (0.26f, 0.014f));
        // the door, what glows behind its slits, the ash below
        room.Box(iron, 0, 0.5f, 0.275f, 0.23f, 0.2f, 0.04f, 0.008f);
        for (var i = 0; i < 4; i++) room.Box("ember", -0.063f + i * 0.042f, 0.5f, 0.2955f, 0.017f, 0.1f, 0.003f, 0);
        room.Box(iron, 0, 0.33f, 0.28f, 0.19f, 0.07f, 0.03f, 0.006f);
        room.Box("ember", 0, 0.318f, 0.2958f, 0.13f, 0.012f, 0.003f, 0);
        room.Rod("zinc", new(0.09f, 0.5f, 0.3f), new(0.09f, 0.5f, 0.36f), 0.008f, 6);
        // pipe
        var bend = ceiling - 0.5f;
        room.Rod("grey steel", new(0, 0.78f, -0.12f), new(0, bend, -0.12f), 0.06f, 12);
        room.Tube("grey steel", 0.06f, 12, new(0, bend - 0.03f, -0.12f), new(0, bend + 0.06f, -0.13f), new(0, bend + 0.12f, -0.19f), new(0, bend + 0.14f, -0.3f),
            new(0, bend + 0.14f, -1.2f));
        for (var y = 1.1f; y < bend; y += 0.6f) room.Turned("grey steel", 0, y, -0.12f, 12, (0.058f, 0), (0.067f, 0.005f), (0.067f, 0.03f), (0.058f, 0.035f));
        room.Stand(0.05f, 0.803f, 0.08f, 35, () => room.Kettle("blue enamel"));
        // a sheet under it, for sparks
        room.Box("zinc", 0, 0.004f, 0.12f, 1, 0.006f, 1.05f, 0.001f);
    }

    public static void Kettle(this BunkerRoom room, string finish)
    {
        room.Turned(finish, 0, 0, 0, 18, (0, 0), (0.095f, 0), (0.108f, 0.015f), (0.105f, 0.07f), (0.08f, 0.125f), (0.052f, 0.145f), (0.05f, 0.152f),
            (0.03f, 0.166f), (0.008f, 0.17f), (0.006f, 0.18f), (0.014f, 0.188f), (0.012f, 0.198f), (0, 0.2f));
        room.Put(finish, Solids.Sweep([new(0, 0.05f, 0.09f), new(0, 0.075f, 0.125f), new(0, 0.115f, 0.15f), new(0, 0.15f, 0.185f)],
            Solids.Circle(0.02f, 8), static share => 1 - 0.5f * share));
        room.Tube("black iron", 0.006f, 6, new(0, 0.13f, 0.075f), new(0, 0.2f, 0.075f), new(0, 0.235f, 0.04f), new(0, 0.245f, 0),
            new(0, 0.235f, -0.04f), new(0, 0.2f, -0.075f), new(0, 0.13f, -0.075f));
    }

    /// <summary>Split logs against a wall behind them (-z).</summary>
    public static void Firewood(this BunkerRoom room, float wide, int rows)
    {
        for (var row = 0; row < rows; row++)
            for (var x = -wide / 2 + row % 2 * 0.06f; x < wide / 2; x += 0.125f)
            {
                var (r, turn) = (room.Chance(0.052f, 0.066f), room.Chance(0, 90));
                room.Stand(x, 0.055f + row * 0.105f, room.Chance(-0.02f, 0.02f), 0, () => room.Put(row % 3 == 1 ? "pale wood" : "timber",
                    Solids.Extrude([new(-r, -r * 0.6f), new(r * 0.3f, -r), new(r, r * 0.2f), new(0.1f * r, r)], 0.38f, 0.004f).Turn(0, 0, turn), 2));
            }
    }

    // ---- to eat and drink ----

    public static void Mug(this BunkerRoom room, string finish)
    {
        room.Turned(finish, 0, 0, 0, 12, (0, 0), (0.036f, 0), (0.04f, 0.006f), (0.04f, 0.08f), (0.037f, 0.08f), (0.036f, 0.012f), (0, 0.01f));
        room.Tube(finish, 0.004f, 5, new(0.038f, 0.065f, 0), new(0.062f, 0.062f, 0), new(0.066f, 0.04f, 0), new(0.058f, 0.022f, 0), new(0.038f, 0.02f, 0));
    }

    public static void Plate(this BunkerRoom room) => room.Turned("enamel", 0, 0, 0, 18, (0, 0), (0.075f, 0), (0.11f, 0.018f), (0.112f, 0.022f),
        (0.075f, 0.006f), (0, 0.005f));

    public static void Pot(this BunkerRoom room, float radius)
    {
        room.Turned("zinc", 0, 0, 0, 18, (0, 0), (radius * 0.95f, 0), (radius, 0.01f), (radius, 0.17f), (radius * 1.04f, 0.175f), (radius * 1.04f, 0.18f),
            (radius * 0.6f, 0.198f), (0, 0.205f));
        room.Turned("black iron", 0, 0.205f, 0, 8, (0, 0), (0.008f, 0), (0.015f, 0.015f), (0, 0.022f));
        foreach (var x in (float[])[-1, 1]) room.Tube("zinc", 0.006f, 5, new(x * radius, 0.14f, -0.04f), new(x * (radius + 0.03f), 0.14f, -0.03f),
            new(x * (radius + 0.03f), 0.14f, 0.03f), new(x * radius, 0.14f, 0.04f));
    }

    public static void Can(this BunkerRoom room, float radius, float high, string finish) => room.Turned(finish, 0, 0, 0, 10, (0, 0), (radius, 0),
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
            var y = 0.16f + i * (high - 0.2f) / Math.Max(boards - 1, 1);
            room.Stuff = Stuff.Furniture;
            room.Box("planks", 0, y, 0, wide - 0.02f, 0.028f, deep);
            room.Stuff = Stuff.Details;
            if (i == boards - 1 && high > 1.9f) continue;
            for (var x = -wide / 2 + 0.14f; x < wide / 2 - 0.12f;)
            {
                var kind = (int)room.Chance(0, 6);
                var step = kind switch { 0 => 0.36f, 1 or 2 => 0.1f, 3 => 0.3f, 4 => 0.11f, _ => 0.16f };
                if (x + step > wide / 2 - 0.02f) break;
                var tin = ((string[])["zinc", "green steel", "brass", "enamel"])[(int)room.Chance(0, 4)];
                room.Stand(x + step / 2 - 0.05f, y + 0.014f, room.Chance(-0.05f, 0.07f), room.Chance(-12, 12), () =>
                {
                    if (kind == 0) room.Box("pale wood", 0, 0.09f, 0, 0.3f, 0.18f, 0.24f);
                    else if (kind == 3) room.Box("canvas", 0, 0.07f, 0, 0.25f, 0.14f, 0.2f, 0.015f);
                    else if (kind == 4) room.Bottle("glass");
                    else if (kind == 5) room.Can(0.055f, 0.15f, tin);
                    else
                    {
                        room.Can(0.04f, 0.11f, tin);
                        if (room.Chance() < 0.5f) room.Stand(0, 0.111f, 0, 0, () => room.Can(0.04f, 0.11f, tin));
                    }
                });
                x += step + room.Chance(0, 0.08f);
            }
        }
    }

    // ---- what soldiers carry ----

    /// <summary>Green, as long as a rifle, with rope at its ends.</summary>
    public static void AmmoCrate(this BunkerRoom room, bool solid = true)
    {
        const float wide = 0.84f, high = 0.26f, deep = 0.36f;
        room.Stuff = solid ? Stuff.Furniture : Stuff.Details;
        room.Box("green wood", 0, high / 2, 0, wide, high, deep, 0.005f);
        room.Stuff = Stuff.Details;
        foreach (var x in (float[])[-wide * 0.36f, wide * 0.36f])
        {
            room.Box("green wood", x, high / 2, 0, 0.06f, high + 0.024f, deep + 0.03f);
            room.Box("zinc", x, high * 0.72f, deep / 2 + 0.017f, 0.03f, 0.06f, 0.008f, 0.002f);
        }
        foreach (var x in (float[])[-1, 1]) room.Tube("sacking", 0.009f, 5, new(x * wide / 2, 0.17f, -0.08f), new(x * (wide / 2 + 0.03f), 0.13f, -0.06f),
            new(x * (wide / 2 + 0.035f), 0.12f, 0.06f), new(x * wide / 2, 0.17f, 0.08f));
        room.Touch(new(0, high, deep / 2), 0.25f);
    }

    public static void Jerrycan(this BunkerRoom room, string finish = "green steel")
    {
        room.Stuff = Stuff.Furniture;
        room.Box(finish, 0, 0.215f, 0, 0.34f, 0.43f, 0.165f, 0.03f);
        room.Stuff = Stuff.Details;
        foreach (var z in (float[])[-0.045f, 0, 0.045f]) room.Tube(finish, 0.009f, 5, new(-0.07f, 0.425f, z), new(-0.06f, 0.465f, z), new(0.08f, 0.465f, z), new(0.09f, 0.425f, z));
        room.Rod(finish, new(-0.12f, 0.41f, 0), new(-0.145f, 0.465f, 0), 0.026f);
        // the cross that is pressed into its sides
        foreach (var z in (float[])[-0.083f, 0.083f])
            foreach (var x in (float[])[-1, 1]) room.Bar(finish, new(x * 0.11f, 0.08f, z), new(-x * 0.11f, 0.35f, z), 0.018f, 0.008f, 0.002f);
        room.Touch(new(0, 0.44f, 0), 0.15f);
    }

    public static void Rucksack(this BunkerRoom room, string finish)
    {
        room.Soft(finish, 0, 0.27f, 0, 0.36f, 0.52f, 0.24f, 0.08f, 0.01f, 2);
        room.Soft(finish, 0, 0.2f, 0.15f, 0.26f, 0.24f, 0.1f, 0.04f);
        room.Soft(finish, 0, 0.5f, 0.02f, 0.35f, 0.12f, 0.26f, 0.05f);
        room.Stand(0, 0.62f, 0, 90, () => room.Put("green wool", Solids.Cylinder(0.075f, 0.46f, 12, 0.01f)));
        foreach (var x in (float[])[-0.09f, 0.09f])
        {
            room.Tube("leather", 0.01f, 5, new(x, 0.48f, -0.12f), new(x * 1.3f, 0.4f, -0.17f), new(x * 1.4f, 0.22f, -0.16f), new(x * 1.5f, 0.08f, -0.12f));
            room.Box("leather", x, 0.42f, 0.145f, 0.022f, 0.17f, 0.008f, 0.002f);
        }
    }

    public static void Boots(this BunkerRoom room)
    {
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
            var x = (i - (count - 1) / 2f) * step;
            room.Bar("timber", new(x, 1.72f, 0.02f), new(x, 1.745f, 0.1f), 0.022f, 0.022f);
            room.Touch(new(x, 1.72f, 0.05f), 0.1f);
            room.Stand(x, 0, 0.08f, 0, () =>
            {
                switch ((i + seed) % 4)
                {
                    case 0:
                    case 2:
                        room.Jacket((i + seed) % 4 == 0 ? "canvas" : "green wool");
                        break;
                    case 1:
                        room.Stand(0, 1.62f, 0.06f, 0, () => room.Put("green steel", Solids.Lathe(18, (0.128f, -0.07f), (0.138f, -0.055f), (0.133f, 0),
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
            var down = 0.5f - p.Y / 0.76f;
            var wide = 0.36f + 0.6f * Smooth.Step(down * 5) + 0.04f * down;
            return new(p.X * wide, p.Y - 0.16f * MathF.Abs(p.X) * (1 - Smooth.Step(down * 2.5f)),
                p.Z * (0.55f + 0.35f * down) + 0.012f * MathF.Sin(p.X * 38 + 1) * down);
        }).Smooth(180).Move(0, 1.33f, 0.02f));
        foreach (var x in (float[])[-1, 1]) room.Put(finish, Solids.Sweep([new(x * 0.13f, 1.64f, 0.02f), new(x * 0.2f, 1.57f, 0.025f),
            new(x * 0.262f, 1.38f, 0.035f), new(x * 0.285f, 1.16f, 0.05f), new(x * 0.275f, 0.97f, 0.075f)], Solids.Circle(0.056f, 9),
            static share => 0.95f - 0.2f * share));
        // collar, zip, pockets, and the loop it hangs by
        room.Put(finish, Solids.Tube([new(-0.075f, 1.66f, 0.05f), new(-0.06f, 1.7f, 0), new(0, 1.715f, -0.02f), new(0.06f, 1.7f, 0), new(0.075f, 1.66f, 0.05f)], 0.022f, 7));
        room.Box("rubber", 0, 1.32f, 0.082f, 0.012f, 0.66f, 0.012f, 0.003f);
        foreach (var (x, y) in new[] { (-0.11f, 1.44f), (0.11f, 1.44f), (-0.11f, 1.12f), (0.11f, 1.12f) }) room.Box(finish, x, y, 0.075f, 0.12f, 0.12f, 0.022f, 0.008f);
        room.Tube("leather", 0.004f, 4, new(0, 1.71f, -0.02f), new(0, 1.745f, 0));
    }

    public static void Locker(this BunkerRoom room)
    {
        const float wide = 0.78f, high = 1.84f, deep = 0.46f;
        room.Stuff = Stuff.Furniture;
        room.Box("grey steel", 0, high / 2 + 0.04f, 0, wide, high - 0.04f, deep, 0.006f);
        room.Stuff = Stuff.Details;
        foreach (var x in (float[])[-wide / 4, wide / 4])
        {
            room.Box("grey steel", x, high / 2 + 0.05f, deep / 2 + 0.004f, wide / 2 - 0.03f, high - 0.12f, 0.014f, 0.004f);
            for (var i = 0; i < 4; i++) room.Box("rubber", x, high - 0.2f - i * 0.04f, deep / 2 + 0.0115f, 0.16f, 0.009f, 0.002f, 0);
            room.Box("black iron", x - MathF.Sign(x) * 0.13f, 1, deep / 2 + 0.018f, 0.018f, 0.11f, 0.018f, 0.004f);
            room.Touch(new(x - MathF.Sign(x) * 0.13f, 1, deep / 2), 0.22f);
        }
        foreach (var x in (float[])[-0.34f, 0.34f]) room.Box("black iron", x, 0.03f, 0, 0.05f, 0.06f, deep - 0.04f);
    }

    // ---- what makes it a home ----

    /// <summary>It leans against the wall behind it (-z).</summary>
    public static void Guitar(this BunkerRoom room) => room.Stand(new(0, 0.02f, 0.2f), Rotations.Euler(-11, 0, 4), () =>
    {
        Vector2[] outline = [.. Enumerable.Range(0, 28).Select(static i =>
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 28);
            // wide below, a waist, narrower above
            var half = sin < 0 ? 0.19f : 0.145f;
            return new Vector2(cos * half * (1 - 0.2f * MathF.Exp(-MathF.Pow((sin - 0.12f) / 0.24f, 2))), 0.24f + sin * 0.24f);
        })];
        room.Put("table wood", Solids.Extrude(outline, 0.095f, 0.006f));
        room.Rod("rubber", new(0, 0.3f, 0.0465f), new(0, 0.3f, 0.0485f), 0.045f, 16);
        room.Box("black iron", 0, 0.13f, 0.052f, 0.15f, 0.025f, 0.012f);
        room.Box("leather", 0, 0.66f, 0.05f, 0.05f, 0.56f, 0.022f);
        room.Box("table wood", 0, 1, 0.035f, 0.07f, 0.17f, 0.016f, 0.005f);
        for (var i = 0; i < 6; i++) room.Rod("zinc", new(-0.016f + i * 0.0064f, 0.13f, 0.064f), new(-0.016f + i * 0.0064f, 0.94f, 0.064f), 0.0008f, 3);
        foreach (var (x, y) in new[] { (-1, 0.95f), (-1, 1), (-1, 1.05f), (1, 0.95f), (1, 1), (1, 1.05f) }) room.Rod("brass", new(x * 0.03f, y, 0.035f), new(x * 0.05f, y, 0.035f), 0.006f, 5);
    });

    /// <summary>Asleep, rolled up: nowhere else is it as warm.</summary>
    public static void Cat(this BunkerRoom room)
    {
        static float Fur(Vector3 p)
        {
            // a body bent round, the head on its tail
            var body = float.MaxValue;
            for (var i = 0; i < 9; i++)
            {
                var (sin, cos) = MathF.SinCos(0.3f + i * 0.48f);
                var thick = 0.062f + 0.026f * MathF.Sin((i + 1) / 10f * MathF.PI);
                body = Fields.Blend(body, Fields.Ball(p, new(cos * 0.105f, thick * 0.86f, sin * 0.105f), thick), 0.05f);
            }
            var head = Fields.Egg(p, new(0.075f, 0.062f, -0.075f), new(0.052f, 0.044f, 0.05f));
            head = Fields.Blend(head, Fields.Ball(p, new(0.045f, 0.046f, -0.11f), 0.022f), 0.02f);
            foreach (var ear in (ReadOnlySpan<Vector3>)[new(0.088f, 0.1f, -0.105f), new(0.108f, 0.098f, -0.058f)])
                head = Fields.Blend(head, Fields.Limb(p, ear - new Vector3(0, 0.024f, 0), ear + new Vector3(0, 0.014f, 0), 0.019f, 0.003f), 0.01f);
            var tail = float.MaxValue;
            for (var i = 0; i < 6; i++)
            {
                var (sin, cos) = MathF.SinCos(4.3f + i * 0.36f);
                var (nextSin, nextCos) = MathF.SinCos(4.3f + (i + 1) * 0.36f);
                tail = MathF.Min(tail, Fields.Limb(p, new(cos * 0.175f, 0.022f, sin * 0.165f), new(nextCos * 0.175f, 0.022f, nextSin * 0.165f), 0.021f, 0.02f));
            }
            return Fields.Blend(Fields.Blend(body, head, 0.014f), tail, 0.016f);
        }
        var cat = Surface.Of(Fur, new(new(-0.22f, -0.01f, -0.22f), new(0.22f, 0.17f, 0.22f)), 0.018f).Smooth(180);
        room.Soft("green wool", 0, 0.025f, 0, 0.56f, 0.05f, 0.5f, 0.024f, 0.01f, 2);
        room.Stand(0, 0.045f, 0, 0, () => room.Put("ginger fur", cat));
    }

    public static void Lantern(this BunkerRoom room)
    {
        room.Turned("black iron", 0, 0, 0, 14, (0, 0), (0.07f, 0), (0.072f, 0.035f), (0.045f, 0.055f), (0.035f, 0.07f), (0, 0.07f));
        room.Turned("glass", 0, 0.07f, 0, 12, (0.032f, 0), (0.046f, 0.05f), (0.034f, 0.11f));
        room.Turned("black iron", 0, 0.18f, 0, 12, (0.035f, 0), (0.045f, 0.01f), (0.03f, 0.04f), (0.02f, 0.06f), (0, 0.065f));
        foreach (var x in (float[])[-1, 1]) room.Tube("black iron", 0.004f, 5, new(x * 0.06f, 0.03f, 0), new(x * 0.068f, 0.12f, 0), new(x * 0.04f, 0.2f, 0));
        room.Tube("black iron", 0.003f, 4, new(-0.05f, 0.19f, 0), new(-0.045f, 0.28f, 0), new(0, 0.31f, 0), new(0.045f, 0.28f, 0), new(0.05f, 0.19f, 0));
    }

    /// <summary>Where somebody with steady hands mends them; the wall is behind it (-z).</summary>
    public static void DroneBench(this BunkerRoom room)
    {
        const float top = 0.772f;
        room.Table(1.7f, 0.7f);
        room.Stand(-0.4f, top, 0.05f, 25, () => room.Drone());
        room.Stand(0.3f, top, -0.12f, -50, () => room.Drone());
        // goggles, the box with the sticks, batteries, an iron in its stand
        room.Soft("rubber", 0.02f, top + 0.045f, 0.22f, 0.18f, 0.09f, 0.09f, 0.03f, 0.001f, 2);
        room.Stand(0.6f, top, 0.16f, -20, () =>
        {
            room.Box("rubber", 0, 0.025f, 0, 0.19f, 0.05f, 0.13f, 0.015f);
            foreach (var x in (float[])[-0.045f, 0.045f]) room.Rod("grey steel", new(x, 0.05f, 0.01f), new(x, 0.075f, 0.012f), 0.007f, 8);
            foreach (var x in (float[])[-0.05f, 0.05f]) room.Rod("rubber", new(x, 0.04f, -0.06f), new(x * 1.4f, 0.05f, -0.2f), 0.006f, 6);
        });
        for (var i = 0; i < 5; i++) room.Box(i % 2 == 0 ? "back card" : "rubber", -0.74f + i * 0.012f, top + 0.018f, -0.26f + i * 0.055f, 0.13f, 0.036f, 0.045f, 0.006f);
        room.Rod("pale wood", new(0.12f, top + 0.07f, -0.3f), new(0.24f, top + 0.1f, -0.27f), 0.012f, 8);
        room.Rod("zinc", new(0.12f, top + 0.07f, -0.3f), new(0.03f, top + 0.05f, -0.32f), 0.004f, 6);
        room.Stand(0.05f, 0, 0.72f, 170, () => room.Stool());
        // propellers and tools on the wall
        room.Box("planks", 0, 1.5f, -0.335f, 1.5f, 0.62f, 0.02f);
        for (var i = 0; i < 7; i++)
        {
            var x = -0.6f + i * 0.2f;
            room.Rod("zinc", new(x, 1.66f, -0.33f), new(x, 1.66f, -0.28f), 0.004f, 5);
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
        foreach (var (x, z) in new[] { (-1, -1), (1, -1), (1, 1), (-1, 1) })
        {
            room.Bar("rubber", new(0, 0.035f, 0), new(x * 0.11f, 0.035f, z * 0.11f), 0.02f, 0.006f, 0.001f);
            room.Rod("zinc", new(x * 0.11f, 0.035f, z * 0.11f), new(x * 0.11f, 0.06f, z * 0.11f), 0.014f, 10);
            room.Stand(x * 0.11f, 0.065f, z * 0.11f, x * 40 + z * 25, () => room.Box("grey steel", 0, 0, 0, 0.127f, 0.003f, 0.013f, 0.001f));
            room.Rod("rubber", new(x * 0.1f, 0, z * 0.1f), new(x * 0.1f, 0.035f, z * 0.1f), 0.004f, 5);
        }
    }

    /// <summary>For an armourer, whose bench is 0.96 m high and has a board behind it.</summary>
    public static void Tools(this BunkerRoom room)
    {
        const float top = 0.965f, wall = 0.44f;
        room.Stuff = Stuff.Details;
        // a vice, oil, a rag, a tray of small parts, rounds
        room.Stand(-1.1f, top, -0.25f, 0, () =>
        {
            room.Box("black iron", 0, 0.02f, 0, 0.16f, 0.04f, 0.2f, 0.006f);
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
            for (var i = 0; i < 14; i++) room.Rod(i % 3 == 0 ? "brass" : "zinc", new(room.Chance(-0.11f, 0.11f), 0.022f, room.Chance(-0.07f, 0.07f)),
                new(room.Chance(-0.11f, 0.11f), 0.024f, room.Chance(-0.07f, 0.07f)), 0.004f, 5);
        });
        room.Stand(-0.72f, top, 0.22f, -6, () => room.AmmoCrate(solid: false));
        for (var i = 0; i < 5; i++) room.Stand(0.35f + i * 0.075f, top, 0.27f, 0, () => room.Put("black iron", Solids.Box(0.026f, 0.19f, 0.06f, 0.004f).Move(0, 0.095f, 0)));

        // the board has holes, and everything its hook
        for (var x = -1.2f; x < 1.25f; x += 0.1f)
            for (var y = 1.35f; y < 2.5f; y += 0.1f) room.Box("rubber", x, y, wall + 0.033f, 0.012f, 0.012f, 0.004f, 0);
        var hung = new (float X, float Y, Action Thing)[]
        {
            (-1.05f, 2.05f, () => Spanner(0.24f)), (-0.93f, 2.05f, () => Spanner(0.2f)), (-0.82f, 2.05f, () => Spanner(0.17f)), (-0.72f, 2.05f, () => Spanner(0.14f)),
            (-0.5f, 2.05f, () => Driver("red steel", 0.22f)), (-0.4f, 2.05f, () => Driver("red steel", 0.18f)), (-0.3f, 2.05f, () => Driver("pale wood", 0.2f)),
            (-0.2f, 2.05f, () => Driver("pale wood", 0.15f)), (0.05f, 2.05f, Hammer), (0.3f, 2.05f, Pliers), (0.45f, 2.05f, Pliers),
            (0.75f, 2.1f, Saw), (-1.0f, 1.62f, Brush), (-0.85f, 1.62f, Brush),
        };
        foreach (var (x, y, thing) in hung)
        {
            room.Rod("zinc", new(x, y + 0.01f, wall + 0.03f), new(x, y + 0.02f, wall - 0.03f), 0.003f, 5);
            room.Stand(x, y, wall, 0, thing);
        }
        // rods to clean barrels, lying on two hooks
        foreach (var (y, finish) in new[] { (1.5f, "zinc"), (1.55f, "brass"), (1.6f, "zinc") }) room.Rod(finish, new(-0.35f, y, wall), new(0.55f, y, wall), 0.005f, 6);
        room.Stand(new(0.95f, 1.62f, wall + 0.028f), Rotations.Euler(0, 180, 0), () => room.Sheet("notes", 0.19f));

        void Spanner(float length)
        {
            room.Box("zinc", 0, -length / 2, 0, 0.017f, length, 0.007f, 0.002f);
            foreach (var y in (float[])[-0.008f, -length]) room.Rod("zinc", new(0, y, -0.005f), new(0, y, 0.005f), 0.019f, 10);
        }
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
            foreach (var side in (float[])[-1, 1]) room.Tube("red steel", 0.007f, 6, new(0, -0.04f, 0), new(side * 0.026f, -0.09f, 0), new(side * 0.022f, -0.18f, 0));
            room.Box("black iron", 0, -0.018f, 0, 0.028f, 0.06f, 0.012f, 0.004f);
        }
        void Saw()
        {
            room.Tube("black iron", 0.006f, 6, new(-0.15f, -0.09f, 0), new(-0.15f, 0, 0), new(0.15f, 0, 0), new(0.15f, -0.09f, 0));
            room.Box("zinc", 0, -0.09f, 0, 0.3f, 0.014f, 0.002f, 0);
            room.Box("pale wood", 0.18f, -0.06f, 0, 0.05f, 0.1f, 0.022f, 0.008f);
        }
        void Brush()
        {
            room.Box("pale wood", 0, -0.08f, 0, 0.022f, 0.17f, 0.014f, 0.004f);
            room.Box("rubber", 0, -0.13f, -0.016f, 0.02f, 0.06f, 0.018f, 0.002f);
        }
    }

    // ---- to hold the line ----

    /// <summary>Bags along x, each course half a bag further.</summary>
    public static void Sandbags(this BunkerRoom room, float length, int courses, float lean = 0.02f)
    {
        room.Stuff = Stuff.Furniture;
        const float bag = 0.52f, high = 0.145f;
        for (var course = 0; course < courses; course++)
            for (var x = -length / 2 + bag / 2 + course % 2 * bag / 2; x < length / 2 - bag * 0.2f; x += bag)
                room.Stand(x, course * high + 0.078f, -lean * course, room.Chance(-5, 5), () => room.Put("sacking",
                    Solids.Cushion(new(0.54f, 0.16f, 0.34f), 0.06f, 0.022f, 1).Turn(0, 0, room.Chance(-2, 2)), 0));
        room.Stuff = Stuff.Details;
    }

    public static void Radio(this BunkerRoom room)
    {
        room.Box("green steel", 0, 0.13f, 0, 0.44f, 0.25f, 0.3f, 0.012f);
        room.Box("black iron", 0, 0.13f, 0.152f, 0.4f, 0.21f, 0.008f, 0.003f);
        room.Box("green light", -0.09f, 0.185f, 0.1565f, 0.13f, 0.045f, 0.003f, 0);
        foreach (var (x, y, r) in new[] { (0.1f, 0.17f, 0.03f), (0.16f, 0.09f, 0.018f), (0.1f, 0.075f, 0.018f), (0.03f, 0.075f, 0.018f), (-0.05f, 0.08f, 0.022f) })
            room.Rod("grey steel", new(x, y, 0.155f), new(x, y, 0.18f), r, 12);
        room.Box("rubber", -0.14f, 0.075f, 0.157f, 0.08f, 0.07f, 0.004f, 0.001f);
        // the handset lies on it
        room.Stand(0.02f, 0.27f, 0.02f, 80, () =>
        {
            room.Bar("rubber", new(0, 0.012f, -0.08f), new(0, 0.012f, 0.08f), 0.028f, 0.024f, 0.008f);
            foreach (var z in (float[])[-0.085f, 0.085f]) room.Turned("rubber", 0, -0.012f, z, 10, (0, 0), (0.028f, 0), (0.026f, 0.03f), (0, 0.032f));
        });
        room.Tube("rubber", 0.005f, 5, new(0.1f, 0.27f, 0.03f), new(0.2f, 0.24f, 0.14f), new(0.25f, 0.1f, 0.2f), new(0.24f, 0.01f, 0.18f), new(0.2f, 0.05f, 0.15f));
    }

    /// <summary>With a crank, as they were laid along trenches.</summary>
    public static void Telephone(this BunkerRoom room)
    {
        room.Box("leather", 0, 0.09f, 0, 0.26f, 0.18f, 0.13f, 0.01f);
        room.Rod("black iron", new(0.13f, 0.1f, 0), new(0.17f, 0.1f, 0), 0.01f, 8);
        room.Bar("black iron", new(0.165f, 0.1f, 0), new(0.165f, 0.04f, 0.02f), 0.016f, 0.008f);
        room.Bar("rubber", new(-0.1f, 0.205f, 0), new(0.1f, 0.205f, 0), 0.026f, 0.024f, 0.008f);
        foreach (var x in (float[])[-0.1f, 0.1f]) room.Turned("rubber", x, 0.18f, 0, 10, (0, 0), (0.028f, 0), (0.024f, 0.028f), (0, 0.03f));
    }

    // ---- what runs along walls and ceilings ----

    /// <summary>A pipe with flanges and brackets, in the world.</summary>
    public static void Pipe(this BunkerRoom room, string finish, float radius, params Vector3[] path)
    {
        for (var i = 0; i + 1 < path.Length; i++)
        {
            var (from, to) = (path[i], path[i + 1]);
            var (way, length) = ((to - from).Normalised, Vector3.Distance(from, to));
            room.Rod(finish, from - way * radius * 0.5f, to + way * radius * 0.5f, radius, 10);
            room.Rod(finish, to - way * radius * 1.3f, to + way * radius * 1.1f, radius * 1.25f, 10);
            for (var at = 0.9f; at < length - 0.4f; at += 1.9f)
            {
                var p = from + way * at;
                room.Rod("black iron", p - way * 0.015f, p + way * 0.015f, radius * 1.18f, 10);
            }
        }
    }

    /// <summary>Cables side by side along a wall, with clips between which they sag a little.</summary>
    public static void Cables(this BunkerRoom room, int count, Vector3 from, Vector3 to, Vector3 off)
    {
        var clips = Math.Max(1, (int)MathF.Round(Vector3.Distance(from, to) / 1.1f));
        for (var cable = 0; cable < count; cable++)
        {
            var path = new List<Vector3>();
            for (var i = 0; i <= clips * 2; i++) path.Add(Vector3.Lerp(from, to, i / (clips * 2f)) + new Vector3(0, -cable * 0.028f
                - (i % 2 == 1 ? 0.012f + 0.012f * room.Chance() : 0), 0) + off * 0.014f);
            room.Put(cable % 3 == 1 ? "grey steel" : "rubber", Solids.Tube(path, 0.008f + cable % 2 * 0.003f, 5));
        }
        for (var i = 0; i <= clips; i++)
        {
            var p = Vector3.Lerp(from, to, i / (float)clips) + new Vector3(0, -(count - 1) * 0.014f, 0) + off * 0.012f;
            var along = (to - from).Normalised;
            room.Bar("zinc", p - along * 0.008f, p + along * 0.008f, 0.03f, count * 0.028f + 0.02f, 0.002f);
        }
    }

    public static void Fuses(this BunkerRoom room)
    {
        room.Box("grey steel", 0, 1.45f, 0.08f, 0.5f, 0.7f, 0.16f, 0.008f);
        room.Box("grey steel", 0, 1.45f, 0.164f, 0.46f, 0.66f, 0.012f, 0.004f);
        room.Box("enamel", -0.08f, 1.62f, 0.172f, 0.16f, 0.1f, 0.006f, 0.002f);
        room.Box("red steel", 0.14f, 1.62f, 0.185f, 0.04f, 0.1f, 0.03f, 0.006f);
        foreach (var x in (float[])[-0.14f, -0.05f, 0.04f, 0.13f]) room.Rod("rubber", new(x, 1.36f, 0.17f), new(x, 1.36f, 0.195f), 0.022f, 10);
        room.Box("green light", -0.18f, 1.48f, 0.172f, 0.018f, 0.018f, 0.006f, 0);
        foreach (var x in (float[])[-0.16f, 0, 0.12f]) room.Rod("grey steel", new(x, 1.8f, 0.06f), new(x, 2.5f, 0.06f), 0.014f, 8);
        room.Touch(new(0.14f, 1.6f, 0.18f), 0.15f);
    }

    /// <summary>A bare bulb on its cable, from the ceiling; under a shade it lights a table.</summary>
    public static void Bulb(this BunkerRoom room, bool shade)
    {
        const float below = LXBunker.LampBelow;
        room.Rod("rubber", new(0, 0, 0), new(0, -below + 0.09f, 0), 0.005f, 5);
        room.Turned("black iron", 0, -0.03f, 0, 10, (0, 0), (0.045f, 0.004f), (0.045f, 0.03f));
        room.Turned("black iron", 0, -below + 0.04f, 0, 10, (0, 0), (0.017f, 0), (0.02f, 0.05f), (0.008f, 0.065f), (0, 0.065f));
        if (shade) room.Turned("green enamel", 0, -below + 0.005f, 0, 24, (0.17f, 0), (0.172f, 0.004f), (0.1f, 0.06f), (0.03f, 0.085f), (0.022f, 0.085f),
            (0.1f, 0.054f), (0.17f, 0));
        room.Stuff = Stuff.Lamps;
        room.Turned("bulb", 0, -below - 0.035f, 0, 12, (0, 0), (0.018f, 0.005f), (0.03f, 0.025f), (0.03f, 0.04f), (0.016f, 0.07f), (0.014f, 0.078f));
        room.Stuff = Stuff.Details;
    }
}
