namespace Lorvex.Art;

/// <summary>What lies and stands in streets that were fought over: cover, most of it.</summary>
static class Street
{
    public static readonly Dictionary<string, Action<House>> All = new()
    {
        ["airstairs"] = Apron.Stairs, ["beacon"] = Apron.Beacon, ["runway_hut"] = Apron.Hut, ["windsock"] = Apron.Windsock,
        ["barrier"] = Barrier, ["blocks"] = Blocks, ["bus_burnt"] = Cars.Bus,
            ["car_burnt"] = street => Cars.Saloon(street, "metal body|rust", burnt: true),
            ["car_left"] = street => Cars.Saloon(street, "metal body|blue iron", burnt: false),
            ["car_white"] = street => Cars.Saloon(street, "metal body|white iron", burnt: false),
        ["cargo"] = Apron.Cargo, ["garages"] = Garages,
        ["hedgehog"] = Hedgehog, ["kiosk"] = Kiosk, ["lamp_post"] = Lamp,
            ["light_mast"] = Apron.Lights, ["plane_tail"] = PlaneWreck.Fin, ["plates"] = Plates,
            ["pole"] = street => Pole(street, false),
            ["pole_leaning"] = street => Pole(street, true),
        ["rubble_a"] = street => Heap(street, 2.6f, 1.35f, 3), ["rubble_b"] = street => Heap(street, 3.6f, 1.7f, 8),
            ["rubble_c"] = street => Heap(street, 1.7f, 0.8f, 5),
        ["sandbags"] = street => Sandbags(street, 1), ["sandbags_b"] = street => Sandbags(street, 0),
            ["sandbags_c"] = street => Sandbags(street, 2),
        ["stele"] = Stele,
    };

    const string Stone = "concrete blocks|concrete";
    const string Steel = "metal post|iron";
    const string Rust = "metal post|rust";

    /// <summary>As roads have them between their lanes, three of them.</summary>
    static void Barrier(House street)
    {
        for (var i = 0; i < 3; i++)
        {
            var turn = Rotations.Euler(0, i * 7 - 8, 0);
            var at = new Vector3(i * 2.05f - 2.05f, 0, i == 1 ? 0.12f : 0);
            var profile = new Vector2[] { new(-0.3f, -0.2f), new(0.3f, -0.2f), new(0.3f, 0.08f), new(0.15f, 0.3f), new(0.09f, 0.85f),
                new(-0.09f, 0.85f), new(-0.15f, 0.3f), new(-0.3f, 0.08f) };
            street.Put(Stone, Solids.Extrude(profile, 1.98f, 0.015f).Turn(0, 90, 0).Turn(turn).Move(at), loose: false);
            street.Stop(Stone, at + new Vector3(0, 0.4f, 0), new(1.98f, 0.9f, 0.32f), turn);
        }
    }

    /// <summary>Foundation blocks, dropped by a crane: a checkpoint was here.</summary>
    static void Blocks(House street)
    {
        foreach (var (x, y, z, yaw, size) in new[] { (-1.25f, 0f, 0f, 3f, 2.38f), (1.25f, 0, 0.15f, -5, 2.38f),
            (-0.2f, 0.58f, 0.05f, 2, 2.38f), (2.3f, 0, -1.3f, 78, 1.18f) })
        {
            var turn = Rotations.Euler(0, yaw, 0);
            street.Put(Stone, Solids.Box(size, 0.58f, 0.5f, 0.02f).Turn(turn).Move(x, y + 0.29f, z), loose: false);
            street.Stop(Stone, new(x, y + 0.19f, z), new(size, y > 0 ? 0.58f : 0.78f, 0.5f), turn);
        }
    }

    /// <summary>A shell burst below the concrete: what is left of the plates leans on the earth that it threw up.</summary>
    static void Plates(House street)
    {
        Heap(street, 2.1f, 0.6f, 11);
        foreach (var (x, z, yaw, tilt, wide) in new[] { (-1.05f, 0.2f, 8f, 23f, 2.3f), (1.1f, -0.3f, 171f, 31f, 2.1f),
            (0.1f, 1.35f, 97f, 17f, 1.7f), (0.4f, -1.5f, 262f, 38f, 1.5f) })
        {
            // its outer edge still lies where it was poured
            var turn = Rotations.Euler(0, yaw, 0) * Rotations.Euler(0, 0, tilt);
            var at = new Vector3(x, MathF.Sin(tilt * Angles.ToRadians) * wide / 2 - 0.06f, z);
            var half = wide / 2;
            street.Put(Stone, Solids.Extrude([new(-half, -0.42f * wide), new(half * 0.5f, -half * 0.9f), new(half * 0.95f, -half * 0.2f),
                new(half * 0.7f, half * 0.5f), new(half * 0.2f, half * 0.86f), new(-half, half * 0.7f)], 0.2f, 0.02f).Turn(90, 0, 0)
                .Turn(turn).Move(at), loose: false);
            street.Stop(Stone, at, new(wide * 0.86f, 0.2f, wide * 0.75f), turn);
        }
    }

    static void Hedgehog(House street)
    {
        // three girders through one point, each standing on an end
        foreach (var way in new Vector3[] { new(1, 0.82f, 0.25f), new(-0.72f, 0.82f, 0.72f), new(-0.28f, 0.82f, -0.97f) })
        {
            var middle = new Vector3(0, 0.56f, 0);
            var half = way.Normalised * 0.92f;
            var up = Vector3.UnitY.OnPlane(way.Normalised).Normalised;
            street.Beam(Rust, middle - half, middle + half, 0.14f, 0.02f, up);
            foreach (var side in new[] { -1, 1 }) street.Beam(Rust, middle - half + Vector3.Cross(up, way).Normalised * side * 0.07f,
                middle + half + Vector3.Cross(up, way).Normalised * side * 0.07f, 0.016f, 0.13f, up);
            street.Stop(Rust, middle, new(0.15f, 0.14f, 1.84f), Rotations.Look(way, up));
        }
    }

    /// <summary>Steel boxes in a row behind every block: one locked, one left open, one that a shell went through.</summary>
    static void Garages(House street)
    {
        const float wide = 3.3f;
        const float deep = 5.6f;
        const float tall = 2.3f;
        const string inside = "metal walls|rust";
        foreach (var (number, paint) in new[] { "metal walls|green iron", "metal walls|red iron", "metal walls|iron" }.Index())
        {
            var (x, z) = ((number - 1) * wide, deep / 2);
            var (left, right) = (x - wide / 2 + 0.04f, x + wide / 2 - 0.04f);
            var shot = number == 2;
            street.Wall(new(right, z), new(left, z), 0, tall, 0.05f, paint, inside, inside, [new(wide / 2 - 0.04f, 0.04f, 2.7f, 2.05f)]);
            street.Wall(new(left, -z), new(right, -z), 0, tall, 0.05f, paint, inside, inside,
                shot ? [new(1.5f, 0.35f, 1.7f, 1.6f, Shot: true)] : []);
            foreach (var (from, to) in new[] { (new Vector2(left, z - 0.05f), new Vector2(left, 0.05f - z)),
                (new(right, 0.05f - z), new(right, z - 0.05f)) })
                street.Wall(from, to, 0, tall, 0.05f, paint, inside, inside, []);
            // felt on a sheet that falls a little to the back
            street.Beam("metal roof|tar", new(x, tall + 0.03f, -z - 0.15f), new(x, tall + 0.14f, z + 0.25f), wide - 0.02f, 0.06f);
            street.Stop("metal roof", new(x, tall + 0.08f, 0), new(wide, 0.1f, deep));
            street.Block("concrete floor|concrete", new(left, -0.4f, -z), new(right, 0.04f, z), solid: true);
            foreach (var side in new[] { -1, 1 })
            {
                // the leaves of its gate
                var hinge = new Vector3(x + side * 1.33f, 1.06f, z + 0.03f);
                var open = number switch { 0 => 0f, 1 => 105, _ => side < 0 ? 150 : 12 };
                var leaf = Rotations.Euler(0, side * open, 0) * new Vector3(-side * 1.32f, 0, 0);
                street.Beam(paint, hinge, hinge + leaf, 0.035f, 1.98f);
                street.Stop(paint, hinge + leaf / 2, new(0.05f, 1.98f, 1.32f), Rotations.Look(leaf));
                foreach (var y in new[] { -0.55f, 0.55f }) street.Beam(inside, hinge + new Vector3(0, y, 0.03f),
                    hinge + leaf + new Vector3(0, y, 0.03f), 0.03f, 0.06f);
            }
        }
        // a shelf, tyres, and what he was going to mend
        street.Block("wood shelf|timber", new(-1.5f, 0.95f, -2.7f), new(1.5f, 1, -2.25f), solid: true);
        for (var i = 0; i < 3; i++) street.Put("metal tyre|rubber", Solids.Lathe(18, (0.2f, -0.1f), (0.33f, -0.1f), (0.37f, 0),
            (0.33f, 0.1f), (0.2f, 0.1f), (0.18f, 0)).Turn(90, 0, 0).Move(-1.05f, 0.14f + i * 0.21f, -1.6f + i * 0.02f), loose: false);
        street.Rubble(new(3.1f, 0, -3.3f), 0.9f, 16, inside);
    }

    /// <summary>Every town has its name beside the road that leads into it.</summary>
    static void Stele(House street)
    {
        const string wall = "concrete blocks|whitewash";
        street.Wall(new(3.6f, 0.18f), new(-3.6f, 0.18f), 0.5f, 2.9f, 0.36f, wall, wall, Stone,
            [new(5.4f, 1.1f, 0.9f, 0.8f, Shot: true), new(1.3f, 2.1f, 0.5f, 0.45f, Shot: true)]);
        street.Block(Stone, new(-4.1f, -0.6f, -0.5f), new(4.1f, 0.5f, 0.5f), solid: true);
        PublicHouses.Write(street, "ГОСТОМЕЛЬ", new(-0.1f, 1.55f, 0.23f), 0.78f, "metal letters|blue iron");
        // a wing of concrete that points to the sky, in the country's colours
        street.Put("concrete blocks|blue accent panel",
            Solids.Extrude([new(-0.7f, 0), new(0.7f, 0), new(1.5f, 7.4f), new(0.9f, 7.9f)], 0.4f, 0.03f)
            .Move(-4.4f, -0.2f, 0), loose: false);
        street.Put("concrete blocks|ochre accent panel", Solids.Extrude([new(-0.35f, 0), new(0.35f, 0), new(0.75f, 5.2f), new(0.4f, 5.6f)],
            0.46f, 0.03f).Move(-3.7f, -0.2f, 0.02f), loose: false);
        street.Stop(Stone, new(-4.3f, 2.6f, 0), new(1.4f, 5.4f, 0.4f));
        street.Rubble(new(1.6f, -0.05f, 0.9f), 0.8f, 22, Stone);
    }

    static void Kiosk(House street)
    {
        const string skin = "metal walls|yellow iron";
        street.Wall(new(1.3f, 1), new(-1.3f, 1), 0.1f, 2.5f, 0.06f, skin, "metal walls|white iron", skin, [new(1.3f, 1, 1.7f, 1)]);
        street.Wall(new(-1.3f, -1), new(1.3f, -1), 0.1f, 2.5f, 0.06f, skin, "metal walls|white iron", skin, [new(2, 0.1f, 0.8f, 2)]);
        street.Wall(new(-1.3f, 0.94f), new(-1.3f, -0.94f), 0.1f, 2.5f, 0.06f, skin, "metal walls|white iron", skin, []);
        street.Wall(new(1.3f, -0.94f), new(1.3f, 0.94f), 0.1f, 2.5f, 0.06f, skin, "metal walls|white iron", skin,
            [new(0.94f, 1, 1.2f, 0.9f)]);
        street.Block("metal roof|blue iron", new(-1.5f, 2.5f, -1.15f), new(1.5f, 2.72f, 1.5f), solid: true);
        PublicHouses.Write(street, "КАВА", new(0, 2.53f, 1.52f), 0.16f, "metal letters|white iron");
        street.Block(Stone, new(-1.35f, -0.5f, -1.05f), new(1.35f, 0.1f, 1.05f), solid: true);
        street.Block("wood shelf|timber", new(-1.1f, 0.9f, 0.5f), new(1.1f, 0.96f, 0.92f), solid: true);
    }

    static void Lamp(House street)
    {
        street.Put(Stone, Solids.Lathe(10, (0, -0.8f), (0.15f, -0.8f), (0.09f, 7.2f), (0, 7.2f)).Turn(-90, 0, 0), loose: false);
        street.Rod(Steel, new(0, 7, 0), new(0, 7.9f, 1.3f), 0.035f, 6);
        street.Beam(Steel, new(0, 7.88f, 1.2f), new(0, 7.95f, 1.85f), 0.24f, 0.12f);
        street.Stop(Stone, new(0, 3.6f, 0), new(0.24f, 7.2f, 0.24f));
    }

    /// <summary>Wood on a concrete foot, three insulators; wires go from one to the next.</summary>
    static void Pole(House street, bool leans)
    {
        var turn = Rotations.Euler(leans ? 9 : 0, 0, leans ? 5 : 0);
        var top = 8.4f;
        Vector3 At(float x, float y, float z = 0) => turn * new Vector3(x, y, z);
        street.Put("wood pole|timber", Solids.Lathe(9, (0, -0.2f), (0.14f, -0.2f), (0.1f, top), (0, top)).Turn(-90, 0, 0).Turn(turn),
            loose: false);
        foreach (var z in new[] { -0.17f, 0.17f }) street.Beam(Stone, At(0, -0.9f, z), At(0, 1.5f, z), 0.16f, 0.14f, Vector3.UnitX);
        street.Beam(Rust, At(-0.75f, top - 0.4f, 0.1f), At(0.75f, top - 0.4f, 0.1f), 0.06f, 0.08f);
        foreach (var x in new[] { -0.65f, 0, 0.65f })
            street.Put("glass insulator|white iron", Solids.Lathe(8, (0, 0), (0.045f, 0), (0.05f, 0.06f), (0.03f, 0.12f), (0, 0.14f))
                .Turn(-90, 0, 0).Turn(turn).Move(At(x, x == 0 ? top : top - 0.35f, x == 0 ? 0 : 0.1f)));
        street.Stop("wood pole", At(0, top / 2), new(0.24f, top, 0.24f), turn);
        if (!leans) return;
        // torn wires hang to the ground
        foreach (var x in new[] { -0.65f, 0.65f })
        {
            var last = At(x, top - 0.25f, 0.1f);
            foreach (var (y, z) in new[] { (5f, 0.95f), (2.6f, 1.25f), (1.2f, 1.5f), (0.45f, 1.75f), (0.12f, 2.1f), (0.05f, 2.6f),
                (0.04f, 3.3f), (0.04f, 3.9f) })
            {
                // on the ground it still wants to roll up
                var next = new Vector3(x * (1 + z * 0.3f) + 0.3f * MathF.Max(z - 1.9f, 0) * MathF.Max(z - 1.9f, 0), y, z);
                street.Beam("metal wire|charred", last, next, 0.014f, 0.014f, ends: false);
                last = next;
            }
        }
    }

    /// <summary>Three rows, the uppermost with a gap to shoot through.</summary>
    /// <param name="gap">Which of its thirds is low.</param>
    static void Sandbags(House street, int gap)
    {
        var length = Art.Sandbags.Long * 0.95f;
        var tall = Art.Sandbags.Tall * 0.88f;
        // their own weight closes the gaps between them
        var pressed = new Vector3(1.2f, 1.12f, 1.05f);
        for (var row = 0; row < 6; row++)
            for (var i = 0; i < 6; i++)
            {
                if (row > 3 && i / 2 == gap) continue;
                var x = (i - 2.5f + row % 2 * 0.5f - 0.25f) * length;
                // the ends bend back around whoever lies there
                var bend = MathF.Pow(MathF.Abs(x) / 1.7f, 3) * 0.55f;
                foreach (var z in row < 3 ? new[] { 0f, -0.34f } : [-0.12f])
                    street.Repeat("sandbag", 5, new(x, row * tall, z - bend), street.Chance(-9, 9) - x * 12, () =>
                        street.Put("sandbag wall|sack", Art.Sandbags.Bag(street.Random).Scale(pressed).Turn(0, -x * 12, 0)
                            .Move(x, row * tall - 0.03f, z - bend), loose: false));
            }
        // as high as the bags lie: two deep below, one above, and none in the gap
        Rows(0, 2, -0.17f, 0.68f, 0, 3);
        Rows(0, 2, -0.12f, 0.36f, 3, 4);
        foreach (var side in new[] { -1, 1 }) Rows(side * 1.42f, 0.9f, -0.42f, 0.68f, 0, 3);
        // this row begins half a bag further
        Rows(-1.28f, 0.62f, -0.36f, 0.36f, 3, 4);
        Rows(1.42f, 0.9f, -0.36f, 0.36f, 3, 4);
        for (var third = 0; third < 3; third++)
            if (third != gap) Rows((third - 1) * 1.13f, 1.25f, third == 1 ? -0.12f : -0.3f, 0.36f, 4, 6);

        void Rows(float x, float wide, float z, float deep, int from, int to)
        {
            var bottom = from == 0 ? -0.2f : from * tall;
            var top = to * tall;
            street.Stop("sandbag wall", new(x, (bottom + top) / 2, z), new(wide, top - bottom, deep), Rotations.Euler(0, x * -12, 0));
        }
    }

    /// <summary>A house once. High enough to lie behind.</summary>
    static void Heap(House street, float wide, float tall, int seed)
    {
        const float step = 0.38f;
        var side = (int)(wide * 2.2f / step);
        float Height(float x, float z)
        {
            // walls fell to one side, floors onto them: it is flat above and runs out in tongues
            var away = MathF.Sqrt(x * x + z * z * 1.5f) / wide + 0.5f * Noise.Rough(x * 0.55f + 9, z * 0.55f, 2, seed: seed);
            return tall * Paints.Smooth(1, 0.35f, away) * (1 + 0.9f * Noise.Rough(x * 0.7f, z * 0.7f, 3, seed: seed))
                + 0.16f * Noise.Rough(x * 2, z * 2, 2, seed: seed) - 0.25f - 0.3f * Paints.Smooth(0.8f, 1.1f, away);
        }
        var heap = new Shape().Use("");
        for (var i = 0; i <= side; i++)
            for (var k = 0; k <= side; k++)
            {
                var (x, z) = ((k - side / 2f) * step, (i - side / 2f) * step);
                heap.Corner(new(x, Height(x, z), z));
            }
        for (var i = 0; i < side; i++)
            for (var k = 0; k < side; k++)
            {
                var a = i * (side + 1) + k;
                if (new[] { a, a + 1, a + side + 1, a + side + 2 }.Max(corner => heap.Corners[corner].Position.Y) > -0.4f)
                    heap.Quad(a, a + side + 1, a + side + 2, a + 1);
            }
        street.Put("rubble concrete|rubble", heap.Compact().Smooth(50), loose: false, above: true);
        street.Debris([.. heap.Corners.Select(corner => corner.Position).Where(at => at.Y > -0.1f)], (int)(wide * 32), (int)(wide * 2) + 1);
        // beams stick out of it
        for (var i = 0; i < wide * 2; i++)
        {
            var (sin, cos) = MathF.SinCos(i * 2.4f + seed);
            var foot = new Vector3(cos, 0, sin) * wide * street.Chance(0.15f, 0.6f);
            foot.Y = Height(foot.X, foot.Z) - 0.15f;
            var way = new Vector3(cos + street.Chance(-0.6f, 0.6f), street.Chance(0.15f, 0.75f), sin) * street.Chance(0.6f, 1.5f);
            street.Beam(i % 3 == 0 ? Rust : "wood pole|timber", foot, foot + way, i % 3 == 0 ? 0.05f : 0.13f, i % 3 == 0 ? 0.05f : 0.09f);
        }
    }
}
