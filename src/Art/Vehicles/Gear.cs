using static Lorvex.Art.Plating;

namespace Lorvex.Art;

/// <summary>
/// What hangs on vehicles and lies about on them. Each is built around its foot or middle, in millimetres; its parts have the names of
/// their
/// finishes.
/// </summary>
static class Gear
{
    public static Shape Of(string finish, params ReadOnlySpan<Shape> shapes)
    {
        var all = new Shape().Use(finish);
        foreach (var shape in shapes) all.Add(shape.Copy().Of(finish));
        return all;
    }

    public static Shape With(this Shape gear, string finish, params ReadOnlySpan<Shape> shapes) => gear.Add(Of(finish, shapes));

    /// <summary>Between two places, along its own z.</summary>
    public static Shape Rod(Vector3 from, Vector3 to, float radius, int sides = 8) =>
        Solids.Cylinder(radius, Vector3.Distance(from, to), sides, MathF.Min(2, radius / 3)).Turn(Rotations.Look(to - from,
            MathF.Abs((to - from).Normalised.Y) > 0.9f ? Vector3.UnitZ : Vector3.UnitY)).Move((from + to) / 2);

    public static Shape Pipe(float radius, int sides, params Vector3[] through) => Solids.Tube(through, radius, sides).Smooth(60);

    public static Shape Box(float x0, float y0, float z0, float x1, float y1, float z1, float bevel = 4) =>
        Solids.Box(x1 - x0, y1 - y0, z1 - z0, bevel).Move((x0 + x1) / 2, (y0 + y1) / 2, (z0 + z1) / 2);

    // ---- lamps and glass ----

    /// <summary>A headlight that looks to +z.</summary>
    public static Shape Lamp(float radius, string finish = "lamp", string housing = "black") => Of(housing, Solids.Lathe(18, (0, -80),
        (radius * 0.7f, -70), (radius * 1.1f, -10), (radius * 1.1f, 12), (radius * 0.94f, 14), (radius * 0.94f, 4))).With(finish,
        Solids.Lathe(18, (radius * 0.94f, 4), (radius * 0.6f, 12), (radius * 0.3f, 14)))
            .With("bright", Solids.Lathe(10, (radius * 0.3f, 14), (0, 15)));

    /// <summary>A square one: looks to +z.</summary>
    public static Shape Light(float wide, float tall, string finish) => Of("black", Solids.Box(wide + 14, tall + 14, 30, 3))
        .With(finish, Solids.Box(wide, tall, 14, 5).Move(0, 0, 14));

    /// <summary>A mirror on an arm to the right; it looks back.</summary>
    public static Shape Mirror(float wide, float tall, float arm) => Of("whip", Solids.Box(wide, tall, 46, 12).Move(arm, 0, 0))
        .With("whip", Pipe(9, 6, new(0, -tall * 0.4f, 0), new(arm, -tall * 0.4f, 0), new(arm, tall * 0.4f, 0), new(0, tall * 0.4f, 0)))
        .With("mirror", Solids.Box(wide - 22, tall - 22, 4, 1).Move(arm, 0, -23));

    /// <summary>A block of glass to look out through armour, to +z; its foot on the roof.</summary>
    public static Shape Periscope(float wide = 170, string paint = "green") =>
        Of(paint, Solids.Extrude([new(-60, 0), new(60, 0), new(60, 74), new(-40, 84), new(-60, 60)], wide, 5).Turn(0, -90, 0))
        .With("periscope", Solids.Box(wide - 34, 44, 6, 1).Move(0, 40, 60));

    // ---- to hold on to ----

    /// <summary>A bar on two feet: from end to end along x, standing out to +z.</summary>
    public static Shape Handle(float wide, float out_ = 45, float thick = 9) =>
        Of("iron", Pipe(thick, 6, new(-wide / 2, 0, 0), new(-wide / 2, 0, out_), new(wide / 2, 0, out_), new(wide / 2, 0, 0)));

    public static Shape Hinge(float tall, float thick = 14) => Of("iron", Solids.Cylinder(thick, tall, 8, 2).Turn(90, 0, 0));

    /// <summary>A hook for a rope: looks to +z.</summary>
    public static Shape Hook(float size = 60) => Of("iron", Solids.Box(size * 1.3f, size * 1.3f, 20, 3), Pipe(size * 0.2f, 8,
        new(0, -size * 0.4f, 0), new(0, -size * 0.4f, size), new(0, size * 0.15f, size * 1.5f), new(0, size * 0.55f, size * 1.1f)));

    /// <summary>A shackle that hangs from its bolt.</summary>
    public static Shape Shackle(float size = 70) => Of("iron", Pipe(size * 0.18f, 8, Solids.Curve(3, new(-size * 0.4f, 0, 0),
        new(-size * 0.45f, -size * 0.7f, 20), new(0, -size * 1.15f, 30), new(size * 0.45f, -size * 0.7f, 20), new(size * 0.4f, 0, 0))),
        Rod(new(-size * 0.65f, 0, 0), new(size * 0.65f, 0, 0), size * 0.16f));

    /// <summary>A wire rope with an eye at each end.</summary>
    public static Shape Rope(float radius, params Vector3[] through)
    {
        var rope = Of("iron", Pipe(radius, 6, Solids.Curve(5, through)));
        foreach (var (end, next) in new[] { (through[0], through[1]), (through[^1], through[^2]) })
        {
            var turn = Rotations.Look(end - next);
            rope.With("iron", Pipe(radius, 6, [.. Enumerable.Range(0, 9)
                .Select(i => end + turn * new Vector3(MathF.Sin(i * 0.698f) * 42, 0, 70 - MathF.Cos(i * 0.698f) * 70))]));
        }
        return rope;
    }

    public static Shape Antenna(float tall, float lean = 4) =>
        Of("rubber", Solids.Lathe(10, (0, 0), (42, 0), (38, 40), (20, 70), (20, 150), (8, 170), (0, 171)).Turn(-90, 0, 0))
        .With("whip", Rod(new(0, 160, 0), new(0, tall, -tall * MathF.Tan(lean * Angles.ToRadians)), 5, 5));

    // ---- what crews take along ----

    /// <summary>Twenty litres; it looks to +z.</summary>
    public static Shape Jerrycan(string paint = "olive") => Of(paint, Solids.Cushion(new(345, 400, 165), 26, 0, 1).Move(0, 200, 0),
        Solids.Box(250, 260, 172, 20).Move(0, 200, 0), Solids.Cylinder(32, 60, 10).Turn(60, 0, 0).Move(-110, 415, 0))
        .With(paint, Pipe(9, 6, new(-60, 395, 0), new(-60, 450, 0), new(120, 450, 0), new(120, 395, 0)),
            Pipe(9, 6, new(-60, 395, 45), new(-60, 450, 45), new(120, 450, 45), new(120, 395, 45)),
            Pipe(9, 6, new(-60, 395, -45), new(-60, 450, -45), new(120, 450, -45), new(120, 395, -45)));

    /// <summary>A tarpaulin or a sleeping mat, rolled and strapped; it lies along x.</summary>
    public static Shape Roll(float length, float radius, string finish = "canvas")
    {
        var roll = Solids.Lathe(14, (0, -length / 2 + 14), (radius * 0.5f, -length / 2 + 10), (radius * 0.55f, -length / 2 - 4),
            (radius * 0.94f, -length / 2), (radius, -length * 0.3f), (radius * 0.9f, -length * 0.24f), (radius, -length * 0.1f),
            (radius * 1.02f, length * 0.1f), (radius * 0.9f, length * 0.24f), (radius, length * 0.3f), (radius * 0.93f, length / 2),
            (radius * 0.5f, length / 2 - 6), (0, length / 2 - 12)).Turn(0, 90, 0);
        // it lies: heavy below
        roll.Bend(p => p with { Y = p.Y * (p.Y < 0 ? 0.84f : 0.96f) + radius * 0.8f + MathF.Sin(p.X * 0.011f) * 6 });
        var straps = new Shape().Use("");
        foreach (var side in new[] { -0.24f, 0.24f })
            straps.Add(Solids.Lathe(14, (radius * 0.9f, -14), (radius * 0.97f, -14), (radius * 0.97f, 14), (radius * 0.9f, 14))
                .Turn(0, 90, 0).Bend(p => p with { Y = p.Y * (p.Y < 0 ? 0.86f : 0.97f) + radius * 0.8f }).Move(side * length, 0, 0));
        return Of(finish, roll.Smooth(50)).With("seat", straps.Smooth(50));
    }

    /// <summary>Rucksacks and sacks, thrown where there was room.</summary>
    public static Shape Bag(float wide, float tall, float deep, string finish = "canvas") =>
        Of(finish, Solids.Cushion(new(wide, tall, deep), tall * 0.22f, tall * 0.14f)
            .Bend(p => new(p.X * (1 - 0.1f * p.Y / tall) + MathF.Sin(p.Y * 0.02f) * 9, p.Y + MathF.Sin(p.X * 0.017f) * 12, p.Z))
            .Move(0, tall / 2, 0).Smooth(70)).With("seat", Solids.Box(wide * 0.09f, tall * 1.05f, deep * 1.13f, 8)
            .Move(wide * 0.2f, tall / 2, 0), Solids.Box(wide * 0.09f, tall * 1.05f, deep * 1.13f, 8).Move(-wide * 0.22f, tall / 2, 0));

    /// <summary>A wooden crate for shells, with battens and rope handles.</summary>
    public static Shape Crate(float wide, float tall, float deep, string finish = "olive")
    {
        var crate = Of(finish, Box(-wide / 2, 0, -deep / 2, wide / 2, tall, deep / 2, 3));
        foreach (var side in new[] { -1, 1 })
            crate.With(finish, Box(side * wide * 0.34f - 30, -10, -deep / 2 - 14, side * wide * 0.34f + 30, tall + 12, deep / 2 + 14, 3))
                .With("iron", Box(side * wide * 0.14f - 14, tall * 0.55f, deep / 2, side * wide * 0.14f + 14, tall + 3, deep / 2 + 6, 1))
                .With("sack", Pipe(8, 5, new(side * wide / 2, tall * 0.7f, -60), new(side * (wide / 2 + 22), tall * 0.5f, 0),
                    new(side * wide / 2, tall * 0.7f, 60)));
        return crate;
    }

    /// <summary>A can of belted rounds.</summary>
    public static Shape AmmoCan(float wide = 155, float tall = 190, float deep = 290) =>
        Of("olive", Box(-wide / 2, 0, -deep / 2, wide / 2, tall - 24, deep / 2, 5),
            Box(-wide / 2 - 4, tall - 26, -deep / 2 - 4, wide / 2 + 4, tall, deep / 2 + 4, 5))
        .With("iron", Pipe(5, 5, new(0, tall, -70), new(0, tall + 20, -60), new(0, tall + 20, 60), new(0, tall, 70)),
            Box(-24, tall - 80, deep / 2, 24, tall - 12, deep / 2 + 9, 2));

    /// <summary>A spade with its blade to +z, lying flat on y = 0.</summary>
    public static Shape Spade() =>
        Of("iron", Solids.Extrude(Outline((-105, 0, 20), (105, 0, 20), (95, 260, 60), (0, 310, 30), (-95, 260, 60)), 8, 2).Turn(90, 0, 0)
            .Scale(new Vector3(1, 1, -1)).Move(0, 14, 330)).With("timber", Rod(new(0, 22, -560), new(0, 18, 380), 17));

    // ---- inside ----

    /// <summary>A seat on a frame; the hip of who sits there is the origin, he looks to +z.</summary>
    public static Shape Seat(float wide = 470, float back = 560, string finish = "seat") =>
        Of(finish, Solids.Cushion(new(wide, 110, 470), 30, 14, 1).Move(0, -150, 70),
            Solids.Cushion(new(wide, back, 100), 30, 12, 1).Turn(-10, 0, 0).Move(0, -70 + back / 2, -205))
        .With("black", Box(-wide * 0.4f, -330, -130, wide * 0.4f, -205, 260), Pipe(14, 6, new(-wide * 0.45f, -220, -170),
            new(-wide * 0.45f, back - 120, -285), new(wide * 0.45f, back - 120, -285), new(wide * 0.45f, -220, -170)));

    /// <summary>A bench for men side by side, who look to +z; the origin is the hip of the one in the middle.</summary>
    public static Shape Bench(float long_, string finish = "seat", float back = 0) => back > 0
        ? Bench(long_, finish).With(finish, Box(-long_ / 2, 60, -235, long_ / 2, back, -200, 8))
        : Of(finish, Box(-long_ / 2, -150, -190, long_ / 2, -95, 230, 12))
        .With("iron", Box(-long_ / 2 + 40, -170, -170, long_ / 2 - 40, -150, 200),
            Box(-long_ * 0.4f, -420, -20, -long_ * 0.4f + 40, -165, 20), Box(long_ * 0.4f - 40, -420, -20, long_ * 0.4f, -165, 20));

    /// <summary>It lies in its own x and y and turns about z, which looks away from the driver.</summary>
    public static Shape Wheel(float radius = 200, float thick = 15, int spokes = 3)
    {
        var ring = Solids.Loft([.. Enumerable.Range(0, 25).Select(i =>
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 24);
            return (Vector3[])[.. Solids.Circle(thick, 7).Select(p => new Vector3((radius + p.X) * cos, (radius + p.X) * sin, p.Y))];
        })], caps: false).Smooth(80);
        var wheel = Of("plastic", ring, Solids.Lathe(12, (0, -12), (44, -8), (48, 20), (30, 40)).Smooth(40));
        for (var i = 0; i < spokes; i++)
            wheel.With("plastic", Solids.Box(radius, 24, 12, 3).Move(radius / 2, 0, 12).Turn(0, 0, 90 + i * 360f / spokes));
        return wheel;
    }

    /// <summary>Dials in a row, to be read from -z.</summary>
    public static Shape Dials(params ReadOnlySpan<(float X, float Radius)> all)
    {
        var dials = new Shape().Use("white");
        foreach (var (x, radius) in all)
            dials.With("black", Solids.Cylinder(radius + 6, 16, 14, 3).Move(x, 0, 0))
                .With("white", Solids.Cylinder(radius * 0.9f, 2, 14, 0.3f).Move(x, 0, -9))
                .With("black", Solids.Cylinder(radius * 0.72f, 2, 14, 0.3f).Move(x, 0, -10))
                .With("white", Solids.Box(3, radius * 0.7f, 2, 0.2f).Move(0, radius * 0.3f, 0).Turn(0, 0, x * 7).Move(x, 0, -11.5f));
        return dials;
    }
}
