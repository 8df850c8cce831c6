using SkiaSharp;
using static Lorvex.Art.Gear;
using static Lorvex.Art.Plating;

namespace Lorvex.Art;

/// <summary>
/// What crews have before their eyes and under their hands: gauges, switches, levers, pedals, a radio. What hangs on a panel looks to -z,
/// where they sit. Millimetres.
/// </summary>
static class Cockpit
{
    /// <summary>What a dial shows. In this order they lie on the picture that all of them share.</summary>
    public enum Dial { Speed, Engine, Heat, Oil, Fuel, Volts, Height, Horizon }

    // Dials in a row and in a column of the picture, and pixels of one.
    const int Across = 4;
    const int Up = 2;
    const int Pixels = 256;

    // ---- gauges ----

    /// <summary>Degrees that a needle swings to each side of straight up.</summary>
    const float Swing = 130;

    /// <summary>Where the needle of each dial points, from 0 to 1: as on a sound machine that stands with its engine running.</summary>
    static readonly float[] shown = [0, 0.25f, 0.45f, 0.6f, 0.7f, 0.55f, 0];

    /// <summary>A dial in a black ring.</summary>
    public static Coach Gauge(this Coach car, Dial dial, Vector3 at, Quaternion turn, float radius)
    {
        const int sides = 20;
        var cell = new Vector2((int)dial % Across, (int)dial / Across) + new Vector2(0.5f);
        var face = new Shape().Use("dial");
        var rim = Solids.Circle(1, sides).Select(p => face.Corner(new(p * radius, 0), Spot(p), -Vector3.UnitZ)).ToArray();
        var middle = face.Corner(Vector3.Zero, Spot(default), -Vector3.UnitZ);
        for (var i = 0; i < sides; i++) face.Triangle(middle, rim[(i + 1) % sides], rim[i]);
        car.Put(face, at.X, at.Y, at.Z, turn).Put(Of("black", Solids.Lathe(sides, (radius - 1, 5), (radius - 1, -8), (radius + 3, -12),
            (radius + 8, -9), (radius + 10, 6)).Smooth(40)), at.X, at.Y, at.Z, turn);
        if (dial == Dial.Horizon) return car;
        var needle = Solids.Extrude([new(-2.4f, -radius * 0.2f), new(2.4f, -radius * 0.2f), new(0.9f, radius * 0.76f),
            new(-0.9f, radius * 0.76f)], 1, 0);
        return car.Put(Of("white", needle).With("black", Solids.Cylinder(radius * 0.12f, 3, 10, 0.5f)).Move(0, 0, -3), at.X, at.Y, at.Z,
            turn * Rotations.Euler(0, 0, Swing * (1 - 2 * shown[(int)dial])));

        Vector2 Spot(Vector2 p) => (cell + p * 0.485f) / new Vector2(Across, Up);
    }

    /// <summary>Several beside each other on one panel, from left to right.</summary>
    public static Coach Gauges(this Coach car, Vector3 at, Quaternion turn,
        params ReadOnlySpan<(Dial Dial, float X, float Y, float Radius)> all)
    {
        foreach (var (dial, x, y, radius) in all) car.Gauge(dial, at + turn * new Vector3(x, y, 0), turn, radius);
        return car;
    }

    [Recipes]
    static IEnumerable<Recipe> Pictures() =>
    [
        new("Lorvex/Surfaces/dials", static work => work.Save(Drawn.Paint(Across * Pixels, Up * Pixels, Draw)), 0.2f),
    ];

    /// <param name="Numbers">From where the needle rests to where it ends.</param>
    /// <param name="Red">The part at the end of the scale that is red; below 0 at its beginning.</param>
    sealed record Face(string Name, string[] Numbers, float Red = 0);

    static readonly Face[] faces =
    [
        new("km/h", ["0", "20", "40", "60", "80", "100", "120"]), new("x100", ["0", "5", "10", "15", "20", "25", "30"], 0.15f),
        new("°C", ["40", "80", "120"], 0.2f), new("BAR", ["0", "4", "8"], -0.18f), new("FUEL", ["0", "½", "1"], -0.15f),
        new("VOLT", ["18", "24", "30"], 0.2f), new("x10 m", ["0", "3", "6", "9", "12", "15"]),
    ];

    static void Draw(SKCanvas canvas)
    {
        const float half = Pixels / 2f;
        for (var i = 0; i < Across * Up; i++)
        {
            canvas.Save();
            // from here on y runs down, as letters want it
            canvas.Translate((i % Across + 0.5f) * Pixels, (i / Across + 0.5f) * Pixels);
            canvas.Scale(half, -half);
            using var ground = new SKPaint { Color = new SKColor(0x16, 0x17, 0x17), IsAntialias = true };
            canvas.DrawRect(-1, -1, 2, 2, ground);
            if (i < faces.Length) Scale(canvas, faces[i]);
            else Horizon(canvas);
            canvas.Restore();
        }
    }

    static void Scale(SKCanvas canvas, Face face)
    {
        const int fine = 5;
        using var ink = new SKPaint { Color = new SKColor(0xE6, 0xE4, 0xD8), IsAntialias = true };
        using var red = new SKPaint { Color = new SKColor(0xC8, 0x30, 0x1E), IsAntialias = true, Style = SKPaintStyle.Stroke,
            StrokeWidth = 0.06f };
        if (face.Red != 0)
            canvas.DrawArc(new SKRect(-0.86f, -0.86f, 0.86f, 0.86f), face.Red > 0 ? -90 + Swing : -90 - Swing, -2 * Swing * face.Red,
                false, red);
        var marks = (face.Numbers.Length - 1) * fine;
        for (var i = 0; i <= marks; i++)
        {
            canvas.Save();
            canvas.RotateDegrees(-Swing + 2 * Swing * i / marks);
            var (wide, long_) = i % fine == 0 ? (0.035f, 0.17f) : (0.016f, 0.09f);
            canvas.DrawRect(-wide / 2, -0.93f, wide, long_, ink);
            canvas.Restore();
        }
        using var letters = SKTypeface.FromFamilyName("DejaVu Sans", SKFontStyle.Bold) ?? SKTypeface.Default;
        using var font = new SKFont(letters, 0.2f) { Subpixel = true };
        for (var i = 0; i < face.Numbers.Length; i++)
        {
            var (sin, cos) = MathF.SinCos((-Swing + 2 * Swing * i / (face.Numbers.Length - 1)) * MathF.PI / 180);
            canvas.DrawText(face.Numbers[i], 0.58f * sin, -0.58f * cos + 0.07f, SKTextAlign.Center, font, ink);
        }
        canvas.DrawText(face.Name, 0, 0.52f, SKTextAlign.Center, font, ink);
    }

    /// <summary>Blue above, brown below, a small aeroplane before them.</summary>
    static void Horizon(SKCanvas canvas)
    {
        using var brush = new SKPaint { IsAntialias = true, Color = new SKColor(0x4A, 0x7E, 0xA8) };
        canvas.DrawRect(-1, -1, 2, 1, brush);
        brush.Color = new SKColor(0x6A, 0x4A, 0x2C);
        canvas.DrawRect(-1, 0, 2, 1, brush);
        brush.Color = new SKColor(0xE6, 0xE4, 0xD8);
        for (var line = -3; line <= 3; line++) canvas.DrawRect(line % 2 == 0 ? -0.3f : -0.16f, line * 0.2f - 0.01f, line % 2 == 0 ? 0.6f
            : 0.32f, 0.02f, brush);
        brush.Color = new SKColor(0xE0, 0x90, 0x20);
        canvas.DrawRect(-0.55f, -0.03f, 0.35f, 0.06f, brush);
        canvas.DrawRect(0.2f, -0.03f, 0.35f, 0.06f, brush);
        canvas.DrawCircle(0, 0, 0.05f, brush);
    }

    // ---- on panels ----

    /// <summary>Small levers in a row, each with its plate; every third has a red guard.</summary>
    public static Shape Switches(int count, float step = 34)
    {
        var row = new Shape().Use("black");
        for (var i = 0; i < count; i++)
        {
            var x = (i - (count - 1) / 2f) * step;
            row.With("black", Solids.Cylinder(8, 6, 8, 1).Move(x, 0, -2)).With("bright", Solids.Cylinder(2.6f, 20, 6, 0.6f)
                .Turn(i % 2 == 0 ? 28 : -28, 0, 0).Move(x, i % 2 == 0 ? 5 : -5, -11))
                    .With("sign", Solids.Box(step * 0.66f, 6, 1, 0).Move(x, 20, -0.5f));
            if (i % 3 == 2) row.With("red", Solids.Box(16, 24, 7, 1).Turn(-20, 0, 0).Move(x, 6, -14));
        }
        return row;
    }

    /// <summary>Warning lamps in a row.</summary>
    public static Shape Lamps(float step, params ReadOnlySpan<string> finishes)
    {
        var row = new Shape().Use("black");
        for (var i = 0; i < finishes.Length; i++)
            row.With("bright", Solids.Cylinder(9, 6, 10, 1).Move(i * step, 0, -2))
                .With(finishes[i], Solids.Cushion(new(13, 13, 8), 4, 0, 1).Move(i * step, 0, -6));
        return row;
    }

    /// <summary>A sheet that says something to whoever reads it: a frame and lines of print.</summary>
    public static Shape Placard(float wide, float tall, int lines)
    {
        var sheet = Of("sign", Solids.Box(wide, tall, 1.5f, 0));
        for (var i = 0; i < lines; i++)
            sheet.With("black", Solids.Box(wide * (i == 0 ? 0.5f : 0.8f - i % 3 * 0.12f), tall / lines * 0.3f, 0.6f, 0)
                .Move(-wide * (i == 0 ? 0 : i % 3 * 0.05f),
                tall * (0.5f - (i + 0.7f) / (lines + 0.4f)), -1));
        return sheet;
    }

    /// <summary>Slats that air comes through.</summary>
    public static Shape Vent(float wide, float tall, int slats = 5)
    {
        var vent = Of("black", Upright(Rect(-wide / 2, -tall / 2, wide / 2, tall / 2, 8), 0, 12, 2,
            Rect(-wide / 2 + 8, -tall / 2 + 8, wide / 2 - 8, tall / 2 - 8, 4)));
        for (var i = 0; i < slats; i++)
            vent.With("plastic", Solids.Box(wide - 14, 3, 14, 0.5f).Turn(30, 0, 0)
                .Move(0, (i + 0.5f) / slats * (tall - 16) - tall / 2 + 8, 0));
        return vent;
    }

    /// <summary>A set in its rack, with a handset on a coiled cord.</summary>
    public static Shape Radio(string paint = "olive")
    {
        var set = Of(paint, Solids.Box(330, 130, 260, 8).Move(0, 65, 130)).With("black", Solids.Box(312, 112, 8, 3).Move(0, 65, -2))
            .With("periscope", Solids.Box(92, 30, 4, 1).Move(-60, 88, -7)).With("iron", Box(-185, -12, 0, 185, 0, 280, 2));
        foreach (var (x, y, radius) in new[] { (-130f, 40f, 17f), (-78, 40, 13), (-30, 40, 13), (48, 44, 20), (104, 88, 11),
            (136, 88, 11), (104, 44, 11), (136, 44, 11) })
            set.With("plastic", Solids.Cylinder(radius, 22, 12, 2).Move(x, y, -14))
                .With("white", Solids.Box(2, radius, 1, 0).Move(x, y + radius * 0.4f, -26));
        foreach (var x in new[] { -158, 158 })
            set.With("iron", Pipe(5, 5, new(x, 18, -4), new(x, 18, -38), new(x, 112, -38), new(x, 112, -4)));
        var cord = Enumerable.Range(0, 60).Select(static i => new Vector3(108 + 8 * MathF.Sin(i * 1.5f) + i * 1.1f,
            40 - 90 * MathF.Sin(i / 59f * MathF.PI) + i * 0.9f,
            -34 + 8 * MathF.Cos(i * 1.5f)));
        return set.With("plastic", Pipe(2.6f, 4, [.. cord]), Solids.Cushion(new(46, 180, 38), 14, 3, 1).Turn(0, 0, 14).Move(190, 120, -30));
    }

    // ---- for hands and feet ----

    /// <summary>A rod that comes out of a rubber boot, with a knob.</summary>
    public static Shape Lever(Vector3 from, Vector3 to, string knob = "plastic") => Of("rubber",
        Solids.Lathe(12, (58, 0), (52, 14), (40, 18), (38, 34), (26, 40), (24, 58), (14, 66)).Smooth(50).Turn(-90, 0, 0).Move(from))
        .With("iron", Rod(from, to, 8)).With(knob, Solids.Cushion(new(44, 50, 44), 20, 0, 1).Move(to));

    /// <summary>Clutch, brake and throttle on arms that come from above.</summary>
    public static Shape Pedals(bool clutch)
    {
        var all = new Shape().Use("iron");
        foreach (var (x, wide) in clutch ? [(-130f, 70f), (-10, 76), (110, 52)] : new[] { (-20f, 110f), (110, 52) })
            all.With("iron", Rod(new(x, 330, 90), new(x, 120, 20), 9)).With("rubber", Solids.Box(wide, x > 100 ? 130 : 66, 14, 4)
                .Turn(-32, 0, 0).Move(x, 110, 4));
        return all;
    }

    /// <summary>Two belts over the shoulders and one around the hips, left open over a seat as <see cref="Gear.Seat"/> has it.</summary>
    public static Shape Belts(float back = 560)
    {
        var straps = new Shape().Use("canvas");
        foreach (var x in new[] { -110f, 110 })
            straps.With("canvas", Solids.Strap([new(x * 0.8f, back - 90, -225), new(x, back - 130, -170), new(x, 120, -110),
                new(x * 1.2f, -70, -70),
                new(x * 1.9f, -86, 40)], 46, 4)).With("bright", Solids.Box(54, 40, 8, 2).Turn(-75, 0, 0).Move(x * 1.9f, -82, 50));
        return straps;
    }

    public static Shape Extinguisher() => Of("red", Solids.Lathe(14, (0, 0), (56, 4), (60, 20), (60, 300), (42, 340), (20, 352))
        .Smooth(40).Turn(-90, 0, 0))
        .With("black", Solids.Box(34, 26, 90, 4).Move(0, 372, 20), Pipe(7, 6, new(0, 362, -20), new(0, 340, -72), new(0, 90, -76)))
        .With("iron", Solids.Lathe(14, (60, -10), (64, -10), (64, 10), (60, 10)).Turn(-90, 0, 0).Move(0, 190, 0))
            .With("sign", Solids.Box(60, 70, 2, 0).Move(0, 250, -60));

    /// <summary>A lamp under the roof.</summary>
    public static Shape DomeLamp() => Of("black", Solids.Box(150, 18, 90, 5))
        .With("lamp", Solids.Cushion(new(110, 16, 60), 7, 0, 1).Move(-12, -11, 0))
        .With("red eye", Solids.Cushion(new(24, 14, 40), 6, 0, 1).Move(56, -10, 0));

    /// <summary>The inside of a door on both sides: a padded panel, a lever, a strap to pull, a pocket with papers.</summary>
    public static Coach DoorInside(this Coach car, float half, float low, float high, float front, float back,
        string lining = "inside dark")
    {
        var middle = (front + back) / 2;
        car.Both(lining, Plate(Rect(back + 50, low + 40, front - 50, high - 40, 30), half, 16, 6));
        car.Both("black", Plate(Rect(back + 90, low + 70, middle + 120, low + 230, 12), half - 18, 26, 4));
        car.Both("sign", Box(half - 22, low + 150, back + 150, half - 12, low + 262, back + 330, 0));
        car.Both("iron", Solids.Cylinder(24, 10, 10, 2).Turn(0, 90, 0).Move(half - 12, high - 120, front - 190),
            Rod(new(half - 24, high - 120, front - 190), new(half - 24, high - 100, front - 320), 9));
        return car.Both("canvas", Solids.Strap([new(half - 10, high - 80, middle - 60), new(half - 46, high - 92, middle - 130),
            new(half - 10, high - 80, middle - 200)],
            34, 4, Vector3.UnitY));
    }
}
