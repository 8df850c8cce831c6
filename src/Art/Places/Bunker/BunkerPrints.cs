/*
 * Paints the bunker's paper goods into one square picture, with a separate bump picture for the
 * grain of the paper. Draw clears the canvas and passes each entry of Sheets through On, which
 * moves the origin to that sheet's corner and clips to its edges. The sheet methods then work in
 * pixels from 0 to wide and high, with heights growing upward. All but Map lay down Paper first,
 * since it covers whatever is there. Once the drawing is done, the recipe ages the picture pixel
 * by pixel. Rooms ask for a sheet by its key, so the keys here, in Draw and in the rooms must
 * agree.
 */
using SkiaSharp;

namespace Lorvex.Art;

/// <summary>
/// Paper: maps on which somebody drew, what children sent from home, a calendar, cards. All on one picture, whose lower left corner is 0.
/// </summary>
static class BunkerPrints
{
    /// <summary>
    /// Sheets holds shares of this, but the small hands' drawings, pen widths and steps are plain
    /// pixels. At 1024 the house sheet is about 307 by 215, and its points reach x 262; a smaller
    /// size would push them over the edge, where the clip cuts them off.
    /// </summary>
    const int Size = 1024;

    /// <summary>Where each sheet lies, as shares of the picture: left, low edge, width, height.</summary>
    public static readonly Dictionary<string, (float X, float Y, float Wide, float High)> Sheets = new()
    {
        ["map"] = (0, 0.4f, 0.6f, 0.6f), ["house"] = (0.62f, 0.78f, 0.3f, 0.21f), ["sun"] = (0.62f, 0.55f, 0.3f, 0.21f),
        ["dove"] = (0.62f, 0.32f, 0.3f, 0.21f), ["calendar"] = (0, 0.12f, 0.2f, 0.27f), ["photo"] = (0.21f, 0.22f, 0.13f, 0.17f),
        ["friends"] = (0.35f, 0.26f, 0.18f, 0.13f), ["ace"] = (0.21f, 0.1f, 0.07f, 0.1f), ["ten"] = (0.29f, 0.1f, 0.07f, 0.1f),
        ["back"] = (0.37f, 0.1f, 0.07f, 0.1f), ["notes"] = (0.45f, 0.02f, 0.15f, 0.21f), ["targets"] = (0.62f, 0.02f, 0.2f, 0.28f),
    };

    [Recipes]
    static IEnumerable<Recipe> All() =>
    [
        new("Lorvex/Bunker/Tex/prints", work => work.Save(Drawn.Paint(Size, Size, Draw).Change((pixel, x, y) =>
        {
            // paper ages; what is multiplied on it later leaves it as it is
            var old = 0.93f + 0.12f * Noise.Rough(x * 0.012f, y * 0.012f, 4) + 0.03f * Noise.Hills(x * 0.4f, y * 0.4f);
            // At old = 1 a white pixel comes out as 0.735, 0.725, 0.69, slightly yellowish. The
            // fourth value is 0.5 everywhere, whatever the canvas held there.
            return new Vector4(new Vector3(pixel.X, pixel.Y, pixel.Z) * old * new Vector3(0.735f, 0.725f, 0.69f), 0.5f);
        })), 1),
        new("Lorvex/Bunker/Tex/prints_normal",
            work => work.SaveBumps(Painting.Paint(256, static (u, v) => 0.5f + 0.2f * Noise.Rough(u * 12, v * 12, 3, 12)), 0.003f)),
    ];

    static void Draw(SKCanvas canvas)
    {
        // Has to come first, as it wipes the whole canvas. It also gives the gaps between the
        // sheets a paper tone instead of leaving them empty.
        canvas.Clear(new SKColor(0xE8, 0xE2, 0xD0));
        On("map", Map);
        On("house", House);
        On("sun", Sun);
        On("dove", Dove);
        On("calendar", Calendar);
        // Photo and Card each serve several sheets, so a lambda adds the last argument: the number
        // of people, or the value of the card, where 0 means its back.
        On("photo", (paper, wide, high) => Photo(paper, wide, high, 1));
        On("friends", (paper, wide, high) => Photo(paper, wide, high, 4));
        On("ace", (paper, wide, high) => Card(paper, wide, high, 1));
        On("ten", (paper, wide, high) => Card(paper, wide, high, 10));
        On("back", (paper, wide, high) => Card(paper, wide, high, 0));
        On("notes", Notes);
        On("targets", Target);

        // Turns the shares into pixels: "house" at 0.62, 0.78 starts near 635, 799. Save and
        // Restore enclose the move and the clip; without them each sheet would be shifted by all
        // those before it and cut to their edges. A name missing from Sheets throws.
        void On(string sheet, Action<SKCanvas, float, float> draw)
        {
            var (x, y, wide, high) = Sheets[sheet];
            canvas.Save();
            canvas.Translate(x * Size, y * Size);
            canvas.ClipRect(new SKRect(0, 0, wide * Size, high * Size));
            draw(canvas, wide * Size, high * Size);
            canvas.Restore();
        }
    }

    /// <summary>
    /// Takes the colour as 0xRRGGBB, each cast keeping the low eight bits: 0xC8402E gives C8, 40,
    /// 2E. The result is opaque. The caller owns the paint and has to dispose of it, hence the
    /// using at each call.
    /// </summary>
    static SKPaint Pen(uint color, float width, bool fill = false) => new()
    {
        Color = new SKColor((byte)(color >> 16), (byte)(color >> 8), (byte)color), StrokeWidth = width, IsAntialias = true,
        Style = fill ? SKPaintStyle.Fill : SKPaintStyle.Stroke, StrokeCap = SKStrokeCap.Round, StrokeJoin = SKStrokeJoin.Round,
    };

    /// <summary>
    /// Draws one stroke fewer than there are points, so none for a single point. It doesn't close
    /// the shape: repeat the first point at the end for that. The strokes are separate, and it is
    /// the pen's round caps that fill the corners.
    /// </summary>
    static void Line(SKCanvas canvas, SKPaint pen, params (float X, float Y)[] points)
    {
        for (var i = 0; i + 1 < points.Length; i++) canvas.DrawLine(points[i].X, points[i].Y, points[i + 1].X, points[i + 1].Y, pen);
    }

    /// <summary>Heights, woods, a river, villages; over them what the two sides did this week.</summary>
    static void Map(SKCanvas canvas, float wide, float high)
    {
        static float Ground(float x, float y) => Noise.Rough(x * 0.006f, y * 0.006f, 3, 0, 4);
        // One paint for all cells, recoloured before each; a new one for every cell would mean
        // some 95,000 of them.
        using var dot = Pen(0, 1, fill: true);
        for (var y = 0; y < high; y += 2)
            for (var x = 0; x < wide; x += 2)
            {
                var height = Ground(x, y);
                var wood = Noise.Rough(x * 0.013f, y * 0.013f, 3, 0, 9);
                var level = height * 22;
                // A line runs wherever level is within 0.07 of a whole number, so once per 1/22 of
                // height. Height 0.5 gives level 11 and is on a line; 0.52 gives 11.44 and is not.
                // Steep ground gets thin lines, flat ground broad ones.
                var contour = MathF.Abs(level - MathF.Round(level)) < 0.07f;
                // The contour is asked first, so height lines run on through the woods.
                dot.Color = contour ? new SKColor(0xB2, 0x82, 0x55) : wood > 0.16f ? new SKColor(0xB9, 0xCB, 0x9C)
                    : new SKColor(0xEC, 0xE6, 0xD2);
                canvas.DrawRect(x, y, 2, 2, dot);
            }
        using var river = Pen(0x5E93B4, 6);
        using var road = Pen(0x9A4E3C, 3);
        using var grid = Pen(0x6A86A0, 1);
        using var house = Pen(0x3A3632, 1, fill: true);
        using var enemy = Pen(0xC0302A, 4);
        using var own = Pen(0x2A50A8, 4);
        Curve(river, 30, 7, y => wide * 0.62f + 60 * MathF.Sin(y * 0.011f) + 20 * MathF.Sin(y * 0.03f));
        Curve(road, 0, 3, y => wide * 0.25f + y * 0.35f + 12 * MathF.Sin(y * 0.02f));
        for (var i = 1; i < 6; i++)
        {
            canvas.DrawLine(i * wide / 6, 0, i * wide / 6, high, grid);
            canvas.DrawLine(0, i * high / 6, wide, i * high / 6, grid);
        }
        for (var i = 0; i < 90; i++)
        {
            // Whole-number division: houses 0 to 29 belong to village 0, 30 to 59 to village 1,
            // the rest to village 2. The villages climb from lower left to upper right, around
            // 0.3, 0.25, then 0.5, 0.49, then 0.7, 0.73 of the sheet.
            var village = i / 30;
            var x = Noise.At(i, 3) - 0.5f;
            var y = Noise.At(i, 8) - 0.5f;
            canvas.DrawRect(wide * (0.3f + 0.2f * village) + x * 90, high * (0.25f + 0.24f * village) + y * 70, 6, 4, house);
        }
        // trenches with their teeth, an arrow, a few circles
        for (var side = 0; side < 2; side++)
        {
            var pen = side == 0 ? own : enemy;
            // Both trenches swing by 26 pixels, the second slightly out of step. Their middles are
            // 0.13 of the width apart, about 80 pixels, and the shift takes at most some 10 of
            // these, so they never cross.
            float At(float y) => wide * (0.44f + 0.13f * side) + 26 * MathF.Sin(y * 0.014f + side * 0.4f);
            Curve(pen, 40, 3, At);
            // The teeth point at the other side: to the right from the own trench, to the left
            // from the enemy's.
            for (var y = 50f; y < high - 40; y += 22) canvas.DrawLine(At(y), y, At(y) + (side == 0 ? 10 : -10), y + 2, pen);
        }
        // Shaft and one barb in a single go; the next call adds the other barb from the same tip
        // at 0.41, 0.66. Move the tip in both.
        Line(canvas, own, (wide * 0.2f, high * 0.72f), (wide * 0.41f, high * 0.66f), (wide * 0.375f, high * 0.7f));
        Line(canvas, own, (wide * 0.41f, high * 0.66f), (wide * 0.37f, high * 0.635f));
        foreach (var (x, y) in new[] { (0.7f, 0.3f), (0.78f, 0.62f), (0.66f, 0.82f) }) canvas.DrawCircle(wide * x, high * y, 17, enemy);

        // Joins points of x = at(y), leaving from free at both ends. The last stroke may overshoot
        // by up to one step: the road goes from 612 to 615 on a sheet 614.4 high, and the clip
        // cuts the rest. A step of 0 would never end.
        void Curve(SKPaint pen, float from, float step, Func<float, float> at)
        {
            for (var y = from; y < high - from; y += step) canvas.DrawLine(at(y), y, at(y + step), y + step, pen);
        }
    }

    // ---- by small hands, with thick pens ----

    static void House(SKCanvas canvas, float wide, float high)
    {
        Paper(canvas, wide, high);
        using var red = Pen(0xC8402E, 5);
        using var blue = Pen(0x3A6CC0, 5);
        using var green = Pen(0x4C9A42, 6);
        using var yellow = Pen(0xE8B428, 7);
        for (var x = 8f; x < wide; x += 9) canvas.DrawLine(x, 10, x + 3, 26 + 6 * Noise.At((int)x, 3), green);
        Line(canvas, blue, (90, 30), (92, 100), (186, 102), (188, 28), (90, 30));
        Line(canvas, red, (78, 98), (140, 158), (202, 99), (78, 98));
        Line(canvas, blue, (128, 30), (128, 70), (152, 70), (152, 30));
        Line(canvas, yellow, (102, 62), (118, 62), (118, 84), (102, 84), (102, 62));
        Rays(canvas, yellow, 258, 168, 20);
        // the family
        foreach (var (x, tall) in new[] { (222f, 52f), (244f, 46f), (262f, 30f) })
        {
            // The legs are alike for all three; tall lifts only arms, neck and head. At 52 the
            // head spans 73 to 87, and the body line ends at 21 + 52 = 73, just where it begins.
            canvas.DrawCircle(x, 28 + tall, 7, red);
            Line(canvas, blue, (x - 6, 22), (x, 42), (x, 21 + tall));
            Line(canvas, blue, (x + 6, 22), (x, 42));
            Line(canvas, blue, (x - 10, 10 + tall), (x + 10, 12 + tall));
        }
    }

    static void Sun(SKCanvas canvas, float wide, float high)
    {
        Paper(canvas, wide, high);
        using var yellow = Pen(0xEAB52C, 9);
        using var pink = Pen(0xD65C86, 7);
        using var green = Pen(0x4C9A42, 5);
        using var orange = Pen(0xDF7A2C, 6);
        Rays(canvas, yellow, wide / 2, high * 0.68f, 34);
        foreach (var (x, tall) in new[] { (50f, 70f), (110f, 52f), (190f, 60f), (258f, 78f) })
        {
            Line(canvas, green, (x, 8), (x + 3, tall));
            // Six petals a sixth of a turn apart, 1.047 being about 2π / 6, around a point 8 above
            // the stem. The two flowers left of 150 are pink, the others orange.
            for (var i = 0; i < 6; i++) canvas.DrawCircle(x + 3 + 10 * MathF.Cos(i * 1.047f), tall + 8 + 10 * MathF.Sin(i * 1.047f), 5,
                x > 150 ? orange : pink);
        }
    }

    static void Dove(SKCanvas canvas, float wide, float high)
    {
        Paper(canvas, wide, high);
        using var blue = Pen(0x4A86C8, 6);
        using var green = Pen(0x4C9A42, 5);
        using var red = Pen(0xD23B34, 6);
        Line(canvas, blue, (60, 90), (110, 120), (170, 104), (206, 126), (226, 118), (208, 108), (180, 76), (110, 68), (60, 90));
        Line(canvas, blue, (110, 116), (96, 176), (150, 150), (162, 108));
        Line(canvas, green, (226, 116), (250, 96), (262, 74));
        foreach (var (x, y) in new[] { (246f, 104f), (254f, 88f), (262f, 92f) }) canvas.DrawCircle(x, y, 4, green);
        // A heart: the first point is repeated to close it, and its tip is the lowest, at 14.
        Line(canvas, red, (50, 40), (36, 56), (24, 46), (50, 14), (76, 46), (64, 56), (50, 40));
    }

    /// <summary>
    /// Eleven rays 0.571 apart make a full turn, 2π / 11, so count and angle have to change
    /// together. With radius 20 the disc ends at 12 and the rays run from 20 to 32, which leaves a
    /// gap between them.
    /// </summary>
    static void Rays(SKCanvas canvas, SKPaint pen, float x, float y, float radius)
    {
        canvas.DrawCircle(x, y, radius * 0.6f, pen);
        for (var i = 0; i < 11; i++)
        {
            var (sin, cos) = MathF.SinCos(i * 0.571f);
            canvas.DrawLine(x + cos * radius, y + sin * radius, x + cos * radius * 1.6f, y + sin * radius * 1.6f, pen);
        }
    }

    static void Paper(SKCanvas canvas, float wide, float high)
    {
        using var white = Pen(0xF2EFE4, 1, fill: true);
        canvas.DrawRect(0, 0, wide, high, white);
    }

    // ---- printed ----

    static void Calendar(SKCanvas canvas, float wide, float high)
    {
        Paper(canvas, wide, high);
        using var head = Pen(0x3E5E46, 1, fill: true);
        using var ink = Pen(0x57534A, 1.5f);
        using var cross = Pen(0xBC3A30, 3);
        canvas.DrawRect(0, high * 0.8f, wide, high * 0.2f, head);
        for (var day = 0; day < 35; day++)
        {
            // Five rows of seven, filled from the top left. The remainder gives the column and the
            // whole-number division the row: day 22 is in column 1, row 3, at 0.188, 0.24. The top
            // row ends at 0.76, below the green head that starts at 0.8.
            var (x, y) = (wide * (0.06f + day % 7 * 0.128f), high * (0.66f - day / 7 * 0.14f));
            canvas.DrawRect(x, y, wide * 0.1f, high * 0.1f, ink);
            // Days 0 to 22 are struck out: three full weeks and two days.
            if (day < 23) Line(canvas, cross, (x + 3, y + 4), (x + wide * 0.09f, y + high * 0.085f));
        }
    }

    /// <summary>Faded by the light: somebody at home, or the platoon.</summary>
    static void Photo(SKCanvas canvas, float wide, float high, int people)
    {
        Paper(canvas, wide, high);
        using var sky = Pen(0xB7B4A6, 1, fill: true);
        using var field = Pen(0x8B856F, 1, fill: true);
        using var coat = Pen(0x4E4C40, 1, fill: true);
        using var face = Pen(0xB79A80, 1, fill: true);
        canvas.DrawRect(6, 6, wide - 12, high - 12, sky);
        canvas.DrawRect(6, 6, wide - 12, high * 0.35f, field);
        for (var i = 0; i < people; i++)
        {
            // Spreads the people evenly with a margin at both ends: one stands at 0.5, four at
            // 0.2, 0.4, 0.6 and 0.8.
            var x = wide * (i + 1) / (people + 1);
            // With four people the coats are about 33.5 pixels wide and 37 apart, so they just
            // don't touch; a larger size or more people would make them overlap.
            var size = high * (people == 1 ? 0.4f : 0.3f);
            canvas.DrawRoundRect(x - size * 0.42f, 6, size * 0.84f, size * 1.1f, size * 0.3f, size * 0.3f, coat);
            canvas.DrawOval(x, size * 1.42f, size * 0.23f, size * 0.3f, face);
            // Drawn after the face, to cover its upper part like a cap.
            canvas.DrawOval(x, size * 1.62f, size * 0.26f, size * 0.14f, coat);
        }
    }

    static void Card(SKCanvas canvas, float wide, float high, int value)
    {
        Paper(canvas, wide, high);
        using var ink = Pen(value == 0 ? 0x35507Cu : 0xB83030, 1, fill: true);
        using var rim = Pen(0x6A665C, 2);
        canvas.DrawRect(1, 1, wide - 2, high - 2, rim);
        if (value == 0) canvas.DrawRect(7, 7, wide - 14, high - 14, ink);
        // Pips go in pairs from the bottom, left then right: ten fills five rows from 0.16 to
        // 0.84. From eleven on, a sixth row would be centred at 1.01, off the card. An ace has one
        // large pip in the middle.
        for (var i = 0; i < value; i++)
            canvas.DrawCircle(wide * (value == 1 ? 0.5f : 0.3f + i % 2 * 0.4f), high * (value == 1 ? 0.5f : 0.16f + i / 2 * 0.17f),
                value == 1 ? 13 : 6, ink);
    }

    static void Notes(SKCanvas canvas, float wide, float high)
    {
        Paper(canvas, wide, high);
        using var ink = Pen(0x3C4C7A, 2);
        // Lines of writing from the top down. The width limit takes its noise from y alone, so it
        // stays put along a line but differs between lines, which gives the ragged right edge.
        for (var y = high - 20; y > 16; y -= 13)
            for (var x = 12f; x < wide * (0.6f + 0.35f * Noise.At((int)y, 5)); x += 5)
                canvas.DrawLine(x, y, x + 4, y + 7 * Noise.At((int)x, (int)y) - 2, ink);
    }

    static void Target(SKCanvas canvas, float wide, float high)
    {
        Paper(canvas, wide, high);
        using var black = Pen(0x2B2A28, 1, fill: true);
        using var white = Pen(0xE8E2D0, 2);
        using var hole = Pen(0x14120F, 1, fill: true);
        canvas.DrawCircle(wide / 2, high * 0.52f, wide * 0.36f, black);
        // Six rings, from 0.08 to 0.43. The fifth runs along the rim of the black disc and the
        // sixth lies outside it. The bound of 0.46 is far enough from 0.43 and 0.5 that rounding
        // can't change the count.
        for (var r = 0.08f; r < 0.46f; r += 0.07f) canvas.DrawCircle(wide / 2, high * 0.52f, wide * r, white);
        // Holes come last, to lie over the rings. The factors differ because the sheet is taller
        // than wide: 0.5 of its width and 0.36 of its height are both about 103 pixels, so the
        // scatter is as wide as it is high.
        for (var i = 0; i < 14; i++)
            canvas.DrawCircle(wide * (0.5f + 0.5f * (Noise.At(i, 1) - 0.5f)), high * (0.52f + 0.36f * (Noise.At(i, 2) - 0.5f)), 4, hole);
    }
}
