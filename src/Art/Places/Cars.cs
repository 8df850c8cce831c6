namespace Lorvex.Art;

/// <summary>Cars and buses that people left or that burnt where they stood. One looks through them, and hides behind.</summary>
static class Cars
{
    /// <summary>A side of a car: an outline of z and y with arches cut out for the wheels, front to +z.</summary>
    static Vector2[] Outline(Vector2[] top, float belly, float radius, params float[] axles)
    {
        var outline = new List<Vector2>(top);
        // back along the belly, from the tail to the nose
        foreach (var axle in axles.Order())
            for (var i = 0; i <= 6; i++)
            {
                var (sin, cos) = MathF.SinCos(MathF.PI * i / 6);
                outline.Add(new(axle - cos * radius, belly + sin * radius));
            }
        return [.. outline];
    }

    /// <summary>Half its width at a place: narrower toward the ends, and above the line along its doors.</summary>
    static float Half(float half, float y, float z) => half - 0.07f * Paints.Smooth(1.3f, 2.05f, MathF.Abs(z))
        - 0.035f * Paints.Smooth(0.64f, 0.95f, y);

    static void Panels(House car, string paint, Vector2[] top, float half, float belly, float arch, params float[] axles)
    {
        var outline = Outline(top, belly, arch, axles);
        foreach (var side in new[] { -1, 1 })
            // an outline in x and y, turned so that x runs along the car
            car.Put(paint, Solids.Extrude([.. outline.Select(p => new Vector2(-p.X, p.Y))], 0.04f, 0.012f).Turn(0, 90, 0)
                .Move(side * half, 0, 0).Bend(at => at with { X = at.X + side * (Half(half, at.Y, at.Z) - half) }), loose: false);
        var across = new[] { -1f, -0.7f, 0, 0.7f, 1 };
        for (var i = 0; i + 1 < top.Length; i++)
        {
            var (a, b) = (top[i], top[i + 1]);
            // open where people sit
            if (a.X > 0 && b.X < 0) continue;
            var way = new Vector3(0, (a.Y + b.Y) / 2 - belly - 0.2f, (a.X + b.X) / 2);
            var inward = new Vector3(0, -0.02f, (a.X + b.X) * -0.005f);
            // sheet that is a little round
            var outward = new Vector3(0, MathF.Abs(b.X - a.X), MathF.Abs(b.Y - a.Y) * MathF.Sign(a.X + b.X)).Normalised * 0.03f;
            for (var k = 0; k + 1 < across.Length; k++)
            {
                var (c, d) = (across[k], across[k + 1]);
                car.Quad(paint, At(a, c), At(a, d), At(b, d), At(b, c), way);
                car.Quad("metal floor|rubber", At(a, c) + inward, At(a, d) + inward, At(b, d) + inward, At(b, c) + inward, -way);
            }

            Vector3 At(Vector2 p, float share) =>
                new Vector3(share * Half(half, p.Y, p.X), p.Y, p.X) + outward * (1 - share * share);
        }
        car.Beam("metal floor|rubber", new(0, belly + 0.06f, top[0].X), new(0, belly + 0.06f, top[^1].X), half * 1.5f, 0.05f);
    }

    static void Wheel(House car, Vector3 at, float radius, float wide, bool burnt)
    {
        var turn = Rotations.Euler(0, at.X < 0 ? -90 : 90, 0);
        // what burns first is rubber: the rims stand on the road
        if (!burnt) car.Put("metal wheels|rubber", Solids.Lathe(18, (radius * 0.6f, -wide / 2), (radius * 0.95f, -wide / 2),
            (radius, -wide * 0.3f), (radius, wide * 0.3f), (radius * 0.95f, wide / 2), (radius * 0.6f, wide / 2),
            (radius * 0.55f, wide * 0.3f)).Turn(turn).Move(at));
        car.Put(burnt ? "metal wheels|rust" : "metal wheels|iron", Solids.Lathe(14, (0, -wide * 0.4f), (radius * 0.62f, -wide * 0.45f),
            (radius * 0.62f, wide * 0.45f), (radius * 0.5f, wide * 0.3f), (radius * 0.2f, wide * 0.35f),
            (0, wide * 0.4f)).Turn(turn).Move(at));
    }

    /// <summary>A padded one, or its frame. It stands where its cushion meets its back.</summary>
    static void Seat(House car, Vector3 at, bool burnt)
    {
        const float Wide = 0.5f;
        if (burnt)
        {
            car.Beam("metal floor|rust", at, at + new Vector3(0, 0.02f, 0.45f), Wide, 0.03f);
            car.Beam("metal floor|rust", at + new Vector3(0, 0.02f, 0), at + new Vector3(0, 0.55f, -0.14f), 0.4f, 0.03f, Vector3.UnitZ);
            return;
        }
        // from the side: over the cushion and up the back, then down behind it
        Vector2[] cushion = [new(0.5f, -0.03f), new(0.48f, 0.05f), new(0.4f, 0.08f), new(0.06f, 0.04f), new(-0.09f, -0.05f),
            new(-0.04f, -0.09f), new(0.46f, -0.09f)];
        Vector2[] back = [new(0.06f, 0.05f), new(0.02f, 0.3f), new(-0.06f, 0.54f), new(-0.1f, 0.57f), new(-0.17f, 0.54f),
            new(-0.14f, 0.25f), new(-0.08f, -0.04f)];
        foreach (var outline in new[] { cushion, back })
            car.Put("fabric seats|upholstery", Solids.Extrude([.. outline.Select(p => new Vector2(-p.X, p.Y))], Wide, 0.03f)
                .Turn(0, 90, 0).Move(at), loose: false);
    }

    /// <summary>A thin rim on two spokes, turned up toward the driver.</summary>
    static void SteeringWheel(House car, Vector3 at)
    {
        const float Radius = 0.19f;
        const float Rim = 0.012f;
        const float Slope = 28;
        var rim = Solids.Lathe(18, (Radius - Rim, 0), (Radius, -Rim), (Radius + Rim, 0), (Radius, Rim), (Radius - Rim, 0));
        var spokes = Solids.Box(new(Radius * 2, 0.035f, 0.012f));
        var hub = Solids.Cylinder(0.04f, 0.03f, 10);
        car.Put("metal floor|rubber", rim.Add(spokes).Add(hub).Turn(Slope, 0, 0).Move(at));
        car.Rod("metal floor|rubber", at, at + new Vector3(0, -0.1f, 0.2f), 0.02f, 6);
    }

    /// <summary>The square saloon that everybody's father had.</summary>
    public static void Saloon(House car, string paint, bool burnt)
    {
        const float half = 0.79f;
        const float arch = 0.35f;
        const float radius = 0.29f;
        var sink = burnt ? -0.11f : 0;
        car.Origin = new(0, sink, 0);
        if (burnt)
            car.Soot = at => 0.35f + 0.8f * Noise.Rough(at * 1.6f, 4) + 0.3f * Paints.Smooth(1.9f, 0, new Vector2(at.X, at.Z).Length());
        Panels(car, paint, [new(2.02f, 0.32f), new(2.03f, 0.72f), new(1.95f, 0.8f), new(0.85f, 0.9f), new(-1.1f, 0.92f), new(-1.95f, 0.86f),
            new(-2.04f, 0.76f), new(-2.02f, 0.34f)], half, 0.27f, arch, 1.22f, -1.2f);
        // pillars and roof, with nothing between them that would stop a bullet
        var (low, high) = (half - 0.03f, half - 0.15f);
        foreach (var side in new[] { -1, 1 })
        {
            foreach (var (from, to) in new[] { (0.85f, 0.3f), (-0.3f, -0.32f), (-1.3f, -0.98f) }) car.Beam(paint,
                new(side * low, 0.9f, from), new(side * high, 1.37f, to), 0.07f, 0.05f, new(side, 0, 0));
            car.Beam(paint, new(side * high, 1.38f, 0.32f), new(side * high, 1.38f, -1), 0.07f, 0.05f);
            car.Stop(paint, new(side * (half - 0.03f), 0.6f, 0), new(0.1f, 0.65f, 3.9f));
            // lamps, and the gaps around the doors
            car.Put(burnt ? "metal floor|rubber" : "metal lamps|white iron",
                Solids.Cylinder(0.085f, 0.03f, 12).Move(side * 0.56f, 0.6f, 2.055f));
            car.Put("metal floor|rubber", Solids.Cylinder(0.105f, 0.03f, 12).Move(side * 0.56f, 0.6f, 2.045f));
            car.Beam(burnt ? "metal floor|rubber" : "metal lamps|red iron", new(side * 0.6f, 0.52f, -2.055f),
                new(side * 0.6f, 0.72f, -2.055f), 0.14f, 0.03f, Vector3.UnitZ);
            foreach (var z in new[] { 0.82f, -0.24f, -0.98f })
            {
                Line(new(side, 0.36f, z), new(side, 0.64f, z), 0.012f);
                Line(new(side, 0.64f, z), new(side, 0.9f, z), 0.012f);
            }
            Line(new(side, 0.36f, 0.82f), new(side, 0.36f, -0.98f), 0.012f);
            // a strip against other people's doors, and the handles
            if (!burnt)
            {
                Line(new(side, 0.655f, 1.3f), new(side, 0.655f, -1.3f), 0.035f);
                foreach (var z in new[] { -0.12f, -0.86f }) car.Beam("metal lamps|white iron", Side(new(side, 0.78f, z)),
                    Side(new(side, 0.78f, z + 0.14f)), 0.022f, 0.03f, new(side, 0, 0));
                car.Block("metal floor|rubber", new(side * 0.9f - 0.08f, 0.93f, 0.62f), new(side * 0.9f + 0.08f, 1.05f, 0.68f));
            }

            Vector3 Side(Vector3 at) => at with { X = side * (Half(half, at.Y, at.Z) + 0.018f) };

            void Line(Vector3 from, Vector3 to, float wide) =>
                car.Beam("metal floor|rubber", Side(from), Side(to), wide, 0.01f, new(side, 0, 0));
        }
        // the gaps around bonnet and boot
        foreach (var (from, to, y) in new[] { (1.92f, 0.9f, 0.9f), (-1.16f, -1.9f, 0.93f) })
            foreach (var x in new[] { -0.66f, 0.66f })
                car.Beam("metal floor|rubber", new(x, from > 0 ? 0.815f : y, from), new(x, from > 0 ? y : 0.875f, to), 0.01f, 0.012f);
        // a round roof with a lining
        Vector2[] roof = [new(-high, 1.385f), new(-high * 0.78f, 1.425f), new(0, 1.445f), new(high * 0.78f, 1.425f), new(high, 1.385f)];
        float[] rows = [0.36f, 0.2f, -0.85f, -1.04f];
        for (var k = 0; k + 1 < roof.Length; k++)
            for (var row = 0; row + 1 < rows.Length; row++)
            {
                var (a, b) = (Roof(k, row), Roof(k + 1, row));
                var (c, d) = (Roof(k + 1, row + 1), Roof(k, row + 1));
                car.Quad(paint, a, b, c, d, Vector3.UnitY);
                var lining = new Vector3(0, -0.03f, 0);
                car.Quad("metal floor|rubber", a + lining, b + lining, c + lining, d + lining, -Vector3.UnitY);
            }
        foreach (var row in new[] { 0, 3 })
            car.Beam(paint, Roof(0, row) - Vector3.UnitY * 0.015f, Roof(4, row) - Vector3.UnitY * 0.015f, 0.05f, 0.04f);
        // its windows are whole in front and behind
        if (!burnt)
            foreach (var (low2, high2, foot, head) in new[] { (0.92f, 1.37f, 0.83f, 0.34f), (0.94f, 1.37f, -1.27f, -1.01f) })
                car.Quad("glass pane|glass", new(-low + 0.05f, low2, foot), new(low - 0.05f, low2, foot), new(high - 0.03f, high2, head),
                    new(-high + 0.03f, high2, head), new(0, 0.5f, foot));
        car.Stop(paint, new(0, 1.39f, -0.34f), new(high * 2, 0.05f, 1.3f));
        car.Stop(paint, new(0, 0.6f, 1.4f), new(half * 1.9f, 0.6f, 1.15f));
        car.Stop(paint, new(0, 0.6f, -1.6f), new(half * 1.9f, 0.62f, 0.8f));
        car.Block("metal floor|rubber", new(-0.43f, 0.52f, 2.02f), new(0.43f, 0.68f, 2.065f));
        for (var bar = 0; bar < 4 && !burnt; bar++)
            car.Beam("metal lamps|white iron", new(-0.42f, 0.545f + 0.037f * bar, 2.07f), new(0.42f, 0.545f + 0.037f * bar, 2.07f),
                0.012f, 0.01f);
        car.Beam("metal floor|rubber", new(0, 0.98f, 0.55f), new(0, 0.86f, 0.42f), 1.4f, 0.12f);
        SteeringWheel(car, new(-0.36f, 0.86f, 0.36f));
        foreach (var z in new[] { 2.1f, -2.12f })
        {
            var bumper = burnt ? "metal floor|rust" : "metal lamps|white iron";
            car.Beam(bumper, new(-half + 0.04f, 0.46f, z), new(half - 0.04f, 0.46f, z), 0.05f, 0.1f);
            // round the corners, and a number that nobody reads any more
            foreach (var x in new[] { -half + 0.03f, half - 0.03f })
                car.Beam(bumper, new(x, 0.46f, z + 0.02f * MathF.Sign(z)), new(x * 1.02f, 0.46f, z - 0.28f * MathF.Sign(z)), 0.04f, 0.1f);
            if (!burnt) car.Beam("metal lamps|white iron", new(-0.24f, 0.4f, z + 0.035f * MathF.Sign(z)),
                new(0.24f, 0.4f, z + 0.035f * MathF.Sign(z)), 0.01f, 0.11f);
        }
        foreach (var z in new[] { 0.05f, -0.75f })
            foreach (var x in new[] { -0.36f, 0.36f }) Seat(car, new(x, 0.5f, z), burnt);
        foreach (var z in new[] { 1.22f, -1.2f })
            foreach (var side in new[] { -1, 1 }) Wheel(car, new(side * (half - 0.1f), radius, z), radius, 0.17f, burnt);
        car.Origin = default;

        // it slopes at both ends
        Vector3 Roof(int k, int row) => new(roof[k].X, roof[k].Y - (row is 0 or 3 ? 0.035f : 0), rows[row]);
    }

    /// <summary>The yellow bus of every small town, burnt out. One can climb in.</summary>
    public static void Bus(House car)
    {
        const string paint = "metal body|yellow iron";
        const string inside = "metal body|rust";
        const float half = 1.22f;
        const float front = 4.5f;
        const float low = 0.62f;
        const float belt = 1.45f;
        const float tall = 2.75f;
        car.Origin = new(0, -0.2f, 0);
        // a step for whoever climbs in
        car.Block("metal floor|rust", new(half, 0.3f, 3.1f), new(half + 0.32f, 0.41f, 4.2f), solid: true);
        car.Soot = at => 0.95f * Paints.Smooth(-3.5f, 1.5f, at.Z + Noise.Rough(at * 0.9f, 3) * 4) + 0.5f * Paints.Smooth(belt, tall, at.Y);
        Opening[] Row(int count, float door) => [.. Enumerable.Range(0, count).Select(i => MathF.Abs(0.85f + i * 1.22f - door) < 0.6f
            ? new Opening(0.85f + i * 1.22f, low, 1, 1.95f) : new Opening(0.85f + i * 1.22f, belt, 1.06f, 0.85f))];
        car.Wall(new(half, -front), new(half, front), low, tall, 0.05f, paint, inside, inside, Row(7, 8.17f));
        car.Wall(new(-half, front), new(-half, -front), low, tall, 0.05f, paint, inside, inside, Row(7, -9));
        car.Wall(new(half, front), new(-half, front), low, tall, 0.05f, paint, inside, inside, [new(half, belt - 0.1f, 2.2f, 1)]);
        car.Wall(new(-half, -front), new(half, -front), low, tall, 0.05f, paint, inside, inside, [new(half, belt, 1.9f, 0.8f)]);
        // the roof is round at its edges, and has sunk in the middle
        Vector2[] arch = [new(-half, tall), new(-half * 0.86f, tall + 0.17f), new(0, tall + 0.2f), new(half * 0.86f, tall + 0.17f),
            new(half, tall)];
        for (var i = 0; i + 1 < arch.Length; i++)
            for (var z = -front; z < front - 0.1f; z += 1.5f)
            {
                float Sink(float x, float at) =>
                    -0.22f * Paints.Smooth(2.5f, 0, MathF.Abs(at - 1)) * Paints.Smooth(half, 0.2f, MathF.Abs(x));
                Vector3 At(Vector2 p, float at, float down) => new(p.X, p.Y + Sink(p.X, at) - down, at);
                car.Quad(paint, At(arch[i], z, 0), At(arch[i + 1], z, 0), At(arch[i + 1], z + 1.5f, 0), At(arch[i], z + 1.5f, 0),
                    Vector3.UnitY);
                car.Quad(inside, At(arch[i], z, 0.04f), At(arch[i + 1], z, 0.04f), At(arch[i + 1], z + 1.5f, 0.04f),
                    At(arch[i], z + 1.5f, 0.04f), -Vector3.UnitY);
            }
        car.Stop(paint, new(0, tall + 0.05f, 0), new(half * 2, 0.12f, front * 2));
        car.Beam("metal floor|rust", new(0, low + 0.02f, -front), new(0, low + 0.02f, front), half * 2 - 0.1f, 0.06f);
        car.Stop("metal floor", new(0, low / 2 + 0.05f, 0), new(half * 2 - 0.1f, low, front * 2));
        for (var z = -front + 0.6f; z < front - 1.6f; z += 0.82f)
            foreach (var x in new[] { -0.78f, 0.72f })
            {
                if (car.Chance() < 0.2f) continue;
                car.Repeat("seat", 2, new(x, 0, z), 0, () =>
                {
                    car.Beam("metal floor|rust", new(x, low + 0.42f, z), new(x, low + 0.42f, z + 0.42f), 0.75f, 0.03f);
                    car.Beam("metal floor|rust", new(x, low + 0.42f, z), new(x, low + 0.98f, z - 0.12f), 0.72f, 0.025f, Vector3.UnitZ);
                    foreach (var side in new[] { -0.3f, 0.3f }) car.Beam("metal floor|rust", new(x + side, low, z + 0.2f),
                        new(x + side, low + 0.42f, z + 0.2f), 0.03f, 0.03f);
                });
            }
        foreach (var z in new[] { 2.9f, -2.4f })
            foreach (var side in new[] { -1, 1 }) Wheel(car, new(side * (half - 0.14f), 0.47f, z), 0.46f, 0.26f, burnt: true);
        foreach (var z in new[] { front + 0.05f, -front - 0.05f }) car.Beam("metal floor|rust", new(-half, low + 0.08f, z),
            new(half, low + 0.08f, z), 0.08f, 0.18f);
        car.Origin = default;
    }
}
