namespace Lorvex.Art;

/// <summary>The great hangar, the tower and the tanks of the airfield. Their walls stand where the game's own boxes stop people.</summary>
static class Airfield
{
    public static readonly Dictionary<string, Action<House>> All = new() { ["hangar"] = Hangar, ["tower"] = ControlTower.Build,
        ["fuel_tank"] = Tank };

    const string Steel = "metal beams|iron";
    const string Sheet = "metal sheets|tin";
    const string Old = "metal sheets|grey sheet";

    // Half the width, the height of the walls, half the depth; the arc of the roof and how far its middle lies below the floor.
    const float Half = 32;
    const float Wall = 16;
    const float Deep = 23;
    const float Arc = 39.68f;
    const float Centre = 7.4627876f;
    const float Open = 0.9381263f;

    static Vector3 OnArc(float angle, float z, float lift = 0) =>
        new(MathF.Sin(angle) * (Arc + lift), MathF.Cos(angle) * (Arc + lift) - Centre, z);

    static void Hangar(House hangar)
    {
        void Box(float x, float y, float z, float wide, float tall, float deep) =>
            hangar.Block(Sheet, new(x - wide / 2, y - tall / 2, z - deep / 2), new(x + wide / 2, y + tall / 2, z + deep / 2), solid: true);
        Box(0, Wall / 2, -Deep, Half * 2, Wall, 0.8f);
        foreach (var side in new[] { -1, 1 })
        {
            Box(side * Half, Wall / 2, 0, 0.8f, Wall, Deep * 2);
            Box(side * 25, Wall / 2, Deep, 14, Wall, 0.8f);
        }
        Box(0, 13, Deep, 36, 6, 0.8f);
        // a plinth of brick, a band of windows under the roof, beams where the sheets are nailed on
        foreach (var side in new[] { -1, 1 })
        {
            hangar.Block("brick plinth|silicate", new(side * (Half + 0.47f) - 0.05f, -0.5f, -Deep),
                new(side * (Half + 0.47f) + 0.05f, 2.6f, Deep));
            foreach (var y in new[] { 6.5f, 10.5f }) hangar.Beam(Steel, new(side * (Half + 0.45f), y, -Deep),
                new(side * (Half + 0.45f), y, Deep), 0.1f, 0.22f);
            for (var z = -Deep + 2.2f; z < Deep - 2; z += 3.4f) hangar.Block(hangar.Chance() < 0.6f ? "metal sheets|dark iron"
                : "metal sheets|blue iron", new(side * (Half + 0.43f) - 0.02f, 12, z), new(side * (Half + 0.43f) + 0.02f, 14.4f, z + 2.6f));
        }
        hangar.Block("brick plinth|silicate", new(-Half, -0.5f, -Deep - 0.5f), new(Half, 2.6f, -Deep - 0.4f));
        for (var x = -26f; x < 26; x += 4.2f) hangar.Block(hangar.Chance() < 0.7f ? "metal sheets|dark iron" : "metal sheets|blue iron",
            new(x, 17.5f, -Deep - 0.44f), new(x + 3.2f, 20, -Deep - 0.4f));
        hangar.Block("concrete base|concrete", new(-Half - 0.5f, -House.Foundation, -Deep - 0.5f), new(Half + 0.5f, 0, Deep + 0.5f),
            solid: true);

        const int arcs = 12;
        const int rows = 4;
        for (var o = 0; o < arcs; o++)
        {
            var (a, b) = (-Open + o * 2 * Open / arcs, -Open + (o + 1) * 2 * Open / arcs);
            var middle = OnArc((a + b) / 2, 0);
            var wide = 2 * Arc * MathF.Sin((b - a) / 2) + 0.15f;
            for (var i = 0; i < rows; i++)
            {
                // where rockets came through
                if (i == 1 && o == 4 || i == 2 && o is 8 or 9) continue;
                var (near, far) = (-Deep + i * Deep * 2 / rows, -Deep + (i + 1) * Deep * 2 / rows);
                hangar.Quad(Sheet, OnArc(a, near, 0.4f), OnArc(b, near, 0.4f), OnArc(b, far, 0.4f), OnArc(a, far, 0.4f), middle);
                hangar.Quad(Old, OnArc(a, near, -0.1f), OnArc(b, near, -0.1f), OnArc(b, far, -0.1f), OnArc(a, far, -0.1f), -middle);
                hangar.Stop(Sheet, middle with { Z = (near + far) / 2 }, new(wide, 0.8f, 11.55f),
                    Rotations.Euler(0, 0, -(a + b) / 2 * Angles.ToDegrees));
            }
            // the gables follow the arc, slice by slice
            var (left, right) = (OnArc(a, 0).X, OnArc(b, 0).X);
            float Top(float x) => MathF.Sqrt(Arc * Arc - x * x) - Centre;
            hangar.Wall(new(right, Deep + 0.4f), new(left, Deep + 0.4f), Wall, Top(0), 0.8f, Sheet, Old, Old, [], u => Top(right - u));
            hangar.Wall(new(left, -Deep - 0.4f), new(right, -Deep - 0.4f), Wall, Top(0), 0.8f, Sheet, Old, Old, [], u => Top(left + u));
        }
        // the front: ribs, girts, a band of the old colour, windows under the arch
        const float face = Deep + 0.82f;
        for (var x = -30f; x <= 30; x += 3)
            hangar.Beam(Steel, new(x, 10.3f, face), new(x, MathF.Sqrt(Arc * Arc - x * x) - Centre - 0.3f, face),
                0.16f, 0.14f);
        foreach (var y in new[] { 10.4f, 16.2f, 21f })
        {
            var half = MathF.Min(Half, MathF.Sqrt(Arc * Arc - (y + Centre) * (y + Centre)) - 0.5f);
            hangar.Beam(Steel, new(-half, y, face), new(half, y, face), 0.16f, 0.24f);
        }
        hangar.Block("metal sheets|blue iron", new(-31.5f, 12.2f, face - 0.1f), new(31.5f, 14.6f, face - 0.03f));
        for (var x = -22.5f; x < 22; x += 3)
            if (hangar.Chance() < 0.85f) hangar.Block(hangar.Chance() < 0.7f ? "metal sheets|dark iron" : "metal sheets|blue iron",
                new(x + 0.25f, 17, face - 0.1f), new(x + 2.75f, 20.2f, face - 0.04f));
        // lattice girders carry it, each on two columns
        for (var i = 0; i <= 8; i++)
        {
            var z = -Deep + 0.9f + i * (Deep * 2 - 1.8f) / 8;
            for (var o = 0; o < arcs; o++)
            {
                var (a, b) = (-Open + o * 2 * Open / arcs, -Open + (o + 1) * 2 * Open / arcs);
                hangar.Beam(Steel, OnArc(a, z, -0.4f), OnArc(b, z, -0.4f), 0.16f, 0.16f);
                hangar.Beam(Steel, OnArc(a, z, -1.8f), OnArc(b, z, -1.8f), 0.16f, 0.16f);
                hangar.Beam(Steel, OnArc(a, z, -0.4f), OnArc((a + b) / 2, z, -1.8f), 0.09f, 0.09f);
                hangar.Beam(Steel, OnArc((a + b) / 2, z, -1.8f), OnArc(b, z, -0.4f), 0.09f, 0.09f);
            }
            foreach (var side in new[] { -1, 1 })
            {
                hangar.Beam(Steel, new(side * 31.3f, 0, z), new(side * 31.3f, Wall + 0.3f, z), 0.3f, 0.45f);
                hangar.Stop(Steel, new(side * 31.3f, Wall / 2, z), new(0.45f, Wall, 0.3f));
            }
        }
        // the leaves of the gate, pushed aside as far as the door is wide; one hangs off its rail
        foreach (var (x, rail, lean) in new[] { (-27.5f, 0.15f, 0f), (-22.3f, 0, 0), (27.4f, 0, 0), (23, 0.15f, 3.5f) })
        {
            var turn = Rotations.Euler(0, 0, lean);
            var low = new Vector3(x, 0.05f, Deep + 0.75f + rail);
            var high = low + turn * new Vector3(0, 10.2f, 0);
            hangar.Beam("metal sheets|green tin", low, high, 8.4f, 0.12f, Vector3.UnitZ);
            hangar.Stop(Sheet, (low + high) / 2, new(8.4f, 10.2f, 0.14f), turn);
        }
    }

    static void Tank(House tank)
    {
        const string paint = "metal tank|white iron";
        const float radius = 5.5f;
        const float tall = 8;
        tank.Put(paint, Solids.Lathe(32, (0, -House.Foundation), (radius, -House.Foundation), (radius, tall),
            (radius - 0.05f, tall + 0.05f), (0, tall + 0.5f)).Turn(-90, 0, 0), loose: false);
        foreach (var y in new[] { 2.65f, 5.3f, 7.9f })
            tank.Put(paint, Solids.Lathe(32, (radius, -0.04f), (radius + 0.05f, -0.04f), (radius + 0.05f, 0.04f), (radius, 0.04f))
                .Turn(-90, 0, 0).Move(0, y, 0), loose: false);
        // a ladder, and a rail for whoever climbs it
        foreach (var x in new[] { -0.25f, 0.25f }) tank.Rod(Steel, new(x, 0.1f, radius + 0.2f), new(x, tall + 1, radius + 0.2f), 0.025f, 6);
        for (var y = 0.3f; y < tall; y += 0.33f) tank.Rod(Steel, new(-0.25f, y, radius + 0.2f), new(0.25f, y, radius + 0.2f), 0.014f, 5);
        for (var i = 0; i < 24; i++)
        {
            var ((sin, cos), (sin2, cos2)) = (MathF.SinCos(i * MathF.Tau / 24), MathF.SinCos((i + 1) * MathF.Tau / 24));
            tank.Rod(Steel, new(sin * 5.4f, tall, cos * 5.4f), new(sin * 5.4f, tall + 1, cos * 5.4f), 0.018f, 5);
            tank.Rod(Steel, new(sin * 5.4f, tall + 1, cos * 5.4f), new(sin2 * 5.4f, tall + 1, cos2 * 5.4f), 0.018f, 5);
        }
        tank.Rod("metal tank|red iron", new(-2, 0.6f, radius - 0.3f), new(-2, 0.6f, radius + 1.6f), 0.14f, 12);
        tank.Put("metal tank|red iron", Solids.Lathe(14, (0.22f, -0.03f), (0.26f, 0), (0.22f, 0.03f), (0.2f, 0), (0.22f, -0.03f))
            .Turn(90, 0, 0).Move(-2, 1.1f, radius + 0.9f));
        tank.Solids.Add(("metal tank", new(Model.SolidShape.Cylinder, new(0, 3.5f, 0), Quaternion.Identity, new(11, 9, 11))));
    }
}
