/*
 * Builds two burnt-out wrecks, a saloon and a low tractor, by adding sheets, beams and blocks to a
 * House, with the front at +z. Saloon gets its lower body from Panels, which takes the side's
 * shape from Outline and its narrowing from Half, and then adds pillars, roof, trim and separate
 * Stop boxes. Tractor is put together from blocks and beams and uses no Stop. Both share Wheel,
 * Seat and SteeringWheel. Both set car.Soot before they draw; Saloon also moves car.Origin and
 * must put it back at the end.
 */
namespace Lorvex.Art;

/// <summary>Cars that burnt where they stood. One looks through them, and hides behind.</summary>
static class Cars
{
    /// <summary>A side of a car: an outline of z and y with arches cut out for the wheels, front to +z.</summary>
    static Vector2[] Outline(Vector2[] top, float belly, float radius, params float[] axles)
    {
        // The points of top have to run from nose to tail, since the belly is added in the other
        // direction and closes the shape.
        var outline = new List<Vector2>(top);
        // back along the belly, from the tail to the nose
        foreach (var axle in axles.Order())
            for (var i = 0; i <= 6; i++)
            {
                // Seven points from the rear foot of the arch over its crown to the front foot.
                // For an axle at -1.2 with radius 0.35 and belly 0.27 they go from (-1.55, 0.27)
                // over (-1.2, 0.62) to (-0.85, 0.27). The axles are sorted so that the outline
                // does not cross itself.
                var (sin, cos) = MathF.SinCos(MathF.PI * i / 6);
                outline.Add(new(axle - cos * radius, belly + sin * radius));
            }
        return [.. outline];
    }

    /// <summary>Half its width at a place: narrower toward the ends, and above the line along its doors.</summary>
    static float Half(float half, float y, float z) => half - 0.07f * Paints.Smooth(1.3f, 2.05f, MathF.Abs(z))
        - 0.035f * Paints.Smooth(0.64f, 0.95f, y);

    /// <summary>
    /// Makes both sides, the sheet over nose and tail, and the floor. top holds z in X and height
    /// in Y; half is the half width before Half narrows it.
    /// </summary>
    static void Panels(House car, string paint, Vector2[] top, float half, float belly, float arch, params float[] axles)
    {
        var outline = Outline(top, belly, arch, axles);
        // Turning by 90 degrees sends x to -z, so the outline's X is negated first to keep the
        // nose at +z. Bend then pushes the flat sheet inward, by up to 0.07 at the ends and 0.035
        // at the top.
        foreach (var side in new[] { -1, 1 })
            // an outline in x and y, turned so that x runs along the car
            car.Put(paint, Solids.Extrude([.. outline.Select(p => new Vector2(-p.X, p.Y))], 0.04f, 0.012f).Turn(0, 90, 0)
                .Move(side * half, 0, 0).Bend(at => at with { X = at.X + side * (Half(half, at.Y, at.Z) - half) }), loose: false);
        // Places across the car as shares of its half width. The sheet bulges by 0.03 * (1 - share
        // * share): 3 cm in the middle, about 1.5 cm at 0.7, and nothing at the edges, where it
        // has to meet the sides.
        var across = new[] { -1f, -0.7f, 0, 0.7f, 1 };
        for (var i = 0; i + 1 < top.Length; i++)
        {
            // The pair that goes from positive to negative z is the cabin and is left out. In the
            // saloon that is 0.85 to -1.1; a point at exactly z = 0 would roof it over.
            var (a, b) = (top[i], top[i + 1]);
            // open where people sit
            if (a.X > 0 && b.X < 0) continue;
            // Points from low in the middle of the car to the strip, and so tells Quad which side
            // is outside. For the nose it is almost straight ahead, for the bonnet forward and up.
            var way = new Vector3(0, (a.Y + b.Y) / 2 - belly - 0.2f, (a.X + b.X) / 2);
            // Moves the lining 2 cm down and a little toward the middle of the car: 1.4 cm for the
            // bonnet, where the z values add up to 2.8.
            var inward = new Vector3(0, -0.02f, (a.X + b.X) * -0.005f);
            // sheet that is a little round
            var outward = new Vector3(0, MathF.Abs(b.X - a.X), MathF.Abs(b.Y - a.Y) * MathF.Sign(a.X + b.X)).Normalised * 0.03f;
            for (var k = 0; k + 1 < across.Length; k++)
            {
                var (c, d) = (across[k], across[k + 1]);
                car.Quad(paint, At(a, c), At(a, d), At(b, d), At(b, c), way);
                // The same patch once more, facing the other way, so that there is a dark inside
                // to see.
                car.Quad("metal floor|rubber", At(a, c) + inward, At(a, d) + inward, At(b, d) + inward, At(b, c) + inward, -way);
            }

            Vector3 At(Vector2 p, float share) =>
                new Vector3(share * Half(half, p.Y, p.X), p.Y, p.X) + outward * (1 - share * share);
        }
        // The floor, from the first to the last point of top, and narrower than the body so that
        // it stays between the sides.
        car.Beam("metal floor|rubber", new(0, belly + 0.06f, top[0].X), new(0, belly + 0.06f, top[^1].X), half * 1.5f, 0.05f);
    }

    /// <summary>What burns first is rubber: the rims stand on the road.</summary>
    static void Wheel(House car, Vector3 at, float radius, float wide) =>
        car.Put("metal wheels|rust", Solids.Lathe(14, (0, -wide * 0.4f), (radius * 0.62f, -wide * 0.45f),
            (radius * 0.62f, wide * 0.45f), (radius * 0.5f, wide * 0.3f), (radius * 0.2f, wide * 0.35f), (0, wide * 0.4f))
            .Turn(0, at.X < 0 ? -90 : 90, 0).Move(at));

    /// <summary>Its frame. It stands where its cushion met its back.</summary>
    static void Seat(House car, Vector3 at)
    {
        // at is the hinge: the cushion goes 0.45 forward from it, and the back rises 0.55 while
        // leaning 0.14 to the rear.
        car.Beam("metal floor|rust", at, at + new Vector3(0, 0.02f, 0.45f), 0.5f, 0.03f);
        car.Beam("metal floor|rust", at + new Vector3(0, 0.02f, 0), at + new Vector3(0, 0.55f, -0.14f), 0.4f, 0.03f, Vector3.UnitZ);
    }

    /// <summary>A thin rim on two spokes, turned up toward the driver.</summary>
    static void SteeringWheel(House car, Vector3 at)
    {
        const float Radius = 0.19f;
        const float Rim = 0.012f;
        const float Slope = 28;
        // A small diamond, led round the z axis. Its last point repeats the first, which closes
        // the ring.
        var rim = Solids.Lathe(18, (Radius - Rim, 0), (Radius, -Rim), (Radius + Rim, 0), (Radius, Rim), (Radius - Rim, 0));
        // One bar across the full width makes both spokes.
        var spokes = Solids.Box(new(Radius * 2, 0.035f, 0.012f));
        var hub = Solids.Cylinder(0.04f, 0.03f, 10);
        // Joined first, so that rim, spokes and hub tilt as one around their own middle. Moved
        // before the turn, the wheel would swing around the car's zero point.
        car.Put("metal floor|rubber", rim.Add(spokes).Add(hub).Turn(Slope, 0, 0).Move(at));
        // The column drops 0.1 over 0.2 forward, about 27 degrees, which nearly fits the slope of
        // the wheel.
        car.Rod("metal floor|rubber", at, at + new Vector3(0, -0.1f, 0.2f), 0.02f, 6);
    }

    /// <summary>The square saloon that everybody's father had.</summary>
    public static void Saloon(House car)
    {
        const string paint = "metal body|rust";
        const float half = 0.79f;
        // 6 cm more than the wheel's radius, which leaves a gap around it.
        const float arch = 0.35f;
        const float radius = 0.29f;
        // Wheel draws its rim at 0.62 of the radius, so at a centre height of 0.29 it ends 0.11
        // above zero. Lowering everything by that sets the bare rims on the road.
        car.Origin = new(0, -0.11f, 0);
        // A base, rough noise, and up to 0.3 more toward the middle of the car, fading out at 1.9
        // from it.
        car.Soot = at => 0.35f + 0.8f * Noise.Rough(at * 1.6f, 4) + 0.3f * Paints.Smooth(1.9f, 0, new Vector2(at.X, at.Z).Length());
        // The points run from nose to tail. The axles at 1.22 and -1.2 are written again where the
        // wheels are placed, and the two must agree.
        Panels(car, paint, [new(2.02f, 0.32f), new(2.03f, 0.72f), new(1.95f, 0.8f), new(0.85f, 0.9f), new(-1.1f, 0.92f), new(-1.95f, 0.86f),
            new(-2.04f, 0.76f), new(-2.02f, 0.34f)], half, 0.27f, arch, 1.22f, -1.2f);
        // pillars and roof, with nothing between them that would stop a bullet
        var (low, high) = (half - 0.03f, half - 0.15f);
        foreach (var side in new[] { -1, 1 })
        {
            // The pairs are z at the foot and z at the roof, so the front pillar leans back from
            // 0.85 to 0.3 and the rear one forward.
            foreach (var (from, to) in new[] { (0.85f, 0.3f), (-0.3f, -0.32f), (-1.3f, -0.98f) }) car.Beam(paint,
                new(side * low, 0.9f, from), new(side * high, 1.37f, to), 0.07f, 0.05f, new(side, 0, 0));
            car.Beam(paint, new(side * high, 1.38f, 0.32f), new(side * high, 1.38f, -1), 0.07f, 0.05f);
            // A plain box for the side. It ends at y = 0.925, just above the foot of the pillars,
            // so the windows stay open.
            car.Stop(paint, new(side * (half - 0.03f), 0.6f, 0), new(0.1f, 0.65f, 3.9f));
            // lamps, and the gaps around the doors
            car.Put("metal floor|rubber", Solids.Cylinder(0.085f, 0.03f, 12).Move(side * 0.56f, 0.6f, 2.055f));
            // 2 cm wider in radius and 1 cm further back than the lamp, so it shows as a ring
            // around it.
            car.Put("metal floor|rubber", Solids.Cylinder(0.105f, 0.03f, 12).Move(side * 0.56f, 0.6f, 2.045f));
            car.Beam("metal floor|rubber", new(side * 0.6f, 0.52f, -2.055f), new(side * 0.6f, 0.72f, -2.055f), 0.14f, 0.03f, Vector3.UnitZ);
            foreach (var z in new[] { 0.82f, -0.24f, -0.98f })
            {
                // In two pieces because Half begins to narrow the body at 0.64; one straight strip
                // from 0.36 to 0.9 would not follow the bend.
                Line(new(side, 0.36f, z), new(side, 0.64f, z), 0.012f);
                Line(new(side, 0.64f, z), new(side, 0.9f, z), 0.012f);
            }
            Line(new(side, 0.36f, 0.82f), new(side, 0.36f, -0.98f), 0.012f);

            // Puts a point just outside the sheet. The x it is given is thrown away, and y and z
            // decide the new one.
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
        // The z of the four rows from front to back. Roof lowers the first and the last by 0.035,
        // which gives the slope at both ends.
        float[] rows = [0.36f, 0.2f, -0.85f, -1.04f];
        for (var k = 0; k + 1 < roof.Length; k++)
            for (var row = 0; row + 1 < rows.Length; row++)
            {
                // The four corners in order around the patch; out of order, the quad would cross
                // itself.
                var (a, b) = (Roof(k, row), Roof(k + 1, row));
                var (c, d) = (Roof(k + 1, row + 1), Roof(k, row + 1));
                car.Quad(paint, a, b, c, d, Vector3.UnitY);
                var lining = new Vector3(0, -0.03f, 0);
                car.Quad("metal floor|rubber", a + lining, b + lining, c + lining, d + lining, -Vector3.UnitY);
            }
        // Stiffens the front and rear edge from corner 0 to corner 4, so both numbers depend on
        // roof having five points.
        foreach (var row in new[] { 0, 3 })
            car.Beam(paint, Roof(0, row) - Vector3.UnitY * 0.015f, Roof(4, row) - Vector3.UnitY * 0.015f, 0.05f, 0.04f);
        car.Stop(paint, new(0, 1.39f, -0.34f), new(high * 2, 0.05f, 1.3f));
        // Bonnet and boot have boxes of their own, from 0.825 forward and from -1.2 back. Between
        // them, apart from sides and roof, the cabin stays clear.
        car.Stop(paint, new(0, 0.6f, 1.4f), new(half * 1.9f, 0.6f, 1.15f));
        car.Stop(paint, new(0, 0.6f, -1.6f), new(half * 1.9f, 0.62f, 0.8f));
        car.Block("metal floor|rubber", new(-0.43f, 0.52f, 2.02f), new(0.43f, 0.68f, 2.065f));
        car.Beam("metal floor|rubber", new(0, 0.98f, 0.55f), new(0, 0.86f, 0.42f), 1.4f, 0.12f);
        // At x = -0.36, like one of the front seats below; move them together.
        SteeringWheel(car, new(-0.36f, 0.86f, 0.36f));
        // The sign of z lets the same lines serve both bumpers: corners stick out by 0.02 and go
        // back 0.28 toward the middle.
        foreach (var z in new[] { 2.1f, -2.12f })
        {
            const string bumper = "metal floor|rust";
            car.Beam(bumper, new(-half + 0.04f, 0.46f, z), new(half - 0.04f, 0.46f, z), 0.05f, 0.1f);
            // round the corners
            foreach (var x in new[] { -half + 0.03f, half - 0.03f })
                car.Beam(bumper, new(x, 0.46f, z + 0.02f * MathF.Sign(z)), new(x * 1.02f, 0.46f, z - 0.28f * MathF.Sign(z)), 0.04f, 0.1f);
        }
        foreach (var z in new[] { 0.05f, -0.75f })
            foreach (var x in new[] { -0.36f, 0.36f }) Seat(car, new(x, 0.5f, z));
        // The radius is also the height of the centre. Wheel takes the sign of x to turn its face
        // outward.
        foreach (var z in new[] { 1.22f, -1.2f })
            foreach (var side in new[] { -1, 1 }) Wheel(car, new(side * (half - 0.1f), radius, z), radius, 0.17f);
        // The House may be drawn on further, and what follows would otherwise sit 0.11 too low.
        car.Origin = default;

        // it slopes at both ends
        Vector3 Roof(int k, int row) => new(roof[k].X, roof[k].Y - (row is 0 or 3 ? 0.035f : 0), rows[row]);
    }

    /// <summary>It pulled planes: low, and as heavy as could be.</summary>
    public static void Tractor(House car)
    {
        const string paint = "metal body|rust";
        const string inside = "metal floor|rubber";
        const float half = 1.05f;
        // Half the length, so the hull is 4.6 m long. The underscore is there because long is a
        // keyword.
        const float long_ = 2.3f;
        car.Soot = at => 0.4f + 0.7f * Noise.Rough(at * 1.3f, 4) + 0.3f * Paints.Smooth(2.2f, 0, new Vector2(at.X, at.Z).Length());
        // The slab that carries the rest: the parts of the body start at its top, 0.66.
        car.Block(paint, new(-half, 0.42f, -long_), new(half, 0.66f, long_));
        // the bonnet has burst open: sides without a lid, and an engine between them
        foreach (var side in new[] { -1, 1 })
        {
            car.Block(paint, new(side * half - 0.02f, 0.66f, 0.5f), new(side * half + 0.02f, 1.22f, long_));
            car.Beam(paint, new(side * 0.98f, 0.66f, 0.5f), new(side * 0.88f, 2.1f, 0.3f), 0.08f, 0.06f, new(side, 0, 0));
            car.Beam(paint, new(side * 0.98f, 0.66f, -0.95f), new(side * 0.88f, 2.1f, -0.85f), 0.08f, 0.06f, new(side, 0, 0));
            // Together with the crossbars further down this is a bare roof frame; no sheet is laid
            // over it.
            car.Beam(paint, new(side * 0.88f, 2.12f, 0.34f), new(side * 0.88f, 2.12f, -0.9f), 0.08f, 0.06f);
            foreach (var z in new[] { 1.45f, -1.45f }) Wheel(car, new(side * (half - 0.05f), 0.38f, z), 0.46f, 0.3f);
            Seat(car, new(side * 0.45f, 0.78f, -0.5f));
        }
        car.Block(paint, new(-half, 0.66f, long_ - 0.04f), new(half, 1.18f, long_));
        car.Block(paint, new(-half, 0.66f, 0.46f), new(half, 1.2f, 0.5f));
        // It stops at 1.08, below the 1.22 of the sides, and stands slightly off the middle.
        car.Block("metal floor|iron", new(-0.4f, 0.66f, 0.8f), new(0.35f, 1.08f, 1.9f));
        car.Rod(inside, new(0.5f, 0.7f, 1.2f), new(0.62f, 1.5f, 1.1f), 0.05f, 8);
        // its lid lies across it
        car.Beam(paint, new(-0.9f, 1.27f, 1.6f), new(1.15f, 1.12f, 1.2f), 1.5f, 0.03f);
        foreach (var z in new[] { 0.32f, -0.88f }) car.Beam(paint, new(-0.88f, 2.12f, z), new(0.88f, 2.12f, z), 0.07f, 0.06f);
        car.Block(paint, new(-half, 0.66f, -long_), new(half, 1.05f, -1));
        // In front of the seat at x = -0.45.
        SteeringWheel(car, new(-0.45f, 1.3f, 0.2f));
        // The sign of z makes both couplings point 0.3 outward.
        foreach (var z in new[] { long_, -long_ })
            car.Beam(inside, new(0, 0.5f, z), new(0, 0.5f, z + 0.3f * MathF.Sign(z)), 0.12f, 0.1f);
    }
}
