/*
 * Makes one opaque PNG of 1920 x 1080 with the studio's name. Draw lets Ground write each pixel of
 * a bitmap straight into its memory, then opens a canvas on the same bitmap, on which Sight and
 * Write draw with Skia. Ground has to run first, because it overwrites whatever is there.
 */
using SkiaSharp;

namespace Lorvex.Art;

/// <summary>
/// The studio's picture: a sight cut from a map at night, and the name. The lower part
/// stays calm for what the game writes there.
/// </summary>
static class Logo
{
    const int Width = 1920;
    const int Height = 1080;

    static readonly SKColor sand = new(214, 196, 150), amber = new(232, 160, 52);

    [Recipes]
    static IEnumerable<Recipe> All() => [new("lorvex_studio", static work => work.Save(".png", Draw()), 2)];

    static byte[] Draw()
    {
        // Ground writes bytes in the order red, green, blue, alpha, so the colour type here and
        // its indexing belong together.
        using var sheet = new SKBitmap(new SKImageInfo(Width, Height, SKColorType.Rgba8888, SKAlphaType.Opaque));
        Ground(sheet);
        using var canvas = new SKCanvas(sheet);
        var middle = new SKPoint(Width / 2f, 430);
        Sight(canvas, middle, 118);
        Write(canvas, "LORVEX", new SKPoint(middle.X, 700), 112, 34, sand, "Oswald-SemiBold");
        Write(canvas, "STUDIO", new SKPoint(middle.X, 764), 30, 30, amber, "Oswald-Medium");
        using var data = sheet.Encode(SKEncodedImageFormat.Png, 100);
        return data.ToArray();
    }

    /// <summary>Lines of equal height, as on a soldier's map, sinking into the dark around the middle.</summary>
    static unsafe void Ground(SKBitmap sheet)
    {
        // The slope below reads one pixel to the right and one down, so the field reaches past the
        // picture. It is filled completely first, since a row's neighbour may belong to another
        // thread.
        var land = new float[Width + 2, Height + 2];
        Parallel.For(0, Height + 2, y =>
        {
            for (var x = 0; x < Width + 2; x++)
                land[x, y] = 15 * Perlin.Noise(x * 0.0021f + 7.3f, y * 0.0021f + 3.1f)
                    + 5 * Perlin.Noise(x * 0.0063f + 1.7f, y * 0.0063f + 9.2f) + 0.8f * Perlin.Noise(x * 0.021f, y * 0.021f);
        });
        var pixels = (byte*)sheet.GetPixels();
        Parallel.For(0, Height, y =>
        {
            for (var x = 0; x < Width; x++)
            {
                var height = land[x, y];
                // Dividing by the slope turns a height difference into a distance in pixels, so
                // lines stay about equally wide on steep and gentle land. The lower limit keeps
                // flat spots from dividing by zero.
                var steep = MathF.Max(new Vector2(land[x + 1, y] - height, land[x, y + 1] - height).Length(), 0.002f);
                var line = MathF.Round(height);
                var level = (int)MathF.Round(height);
                var strong = level % 5 == 0;
                // Every fifth line is strong: full ink up to 0.5 pixels from its middle, none from
                // 1.5 on. The others end at 1.1 and get 0.55 of the ink.
                var ink = Math.Clamp((strong ? 1.15f : 0.75f) + 0.35f - MathF.Abs(height - line) / steep, 0, 1) * (strong ? 1 : 0.55f);
                var away = new Vector2((x - Width / 2f) / (Width * 0.56f), (y - 470f) / (Height * 0.62f)).Length();
                var light = 1 - Smooth.Step(away);
                // and nothing behind the letters
                light *= 1 - 0.85f * MathF.Exp(-MathF.Pow((x - Width / 2f) / 430, 4) - MathF.Pow((y - 560f) / 270, 4));
                var color = new Vector3(7, 9, 7) + new Vector3(12, 15, 10) * light + new Vector3(62, 70, 42) * ink * light;
                // a grain too fine to see keeps the dark from banding
                var grain = (Perlin.Noise(x * 0.93f, y * 0.93f) - 0.5f) * 1.6f;
                for (var i = 0; i < 3; i++) pixels[(y * Width + x) * 4 + i] = (byte)Math.Clamp(color[i] + grain + 0.5f, 0, 255);
                pixels[(y * Width + x) * 4 + 3] = 255;
            }
        });
    }

    /// <summary>Four wedges that point at one spot: an X, and what a gunner looks through.</summary>
    static void Sight(SKCanvas canvas, SKPoint middle, float size)
    {
        using var brush = new SKPaint { IsAntialias = true, Color = sand };
        // One wedge in units of size, its tip 0.16 right of the middle. Mirroring x gives the left
        // one; the shape is already symmetric up and down.
        using var wedge = SKPath.ParseSvgPathData("M0.16 0 L0.62 -0.46 H1 L0.54 0 L1 0.46 H0.62 Z");
        canvas.Save();
        canvas.Translate(middle.X, middle.Y);
        canvas.Scale(size);
        canvas.DrawPath(wedge, brush);
        canvas.Scale(-1, 1);
        canvas.DrawPath(wedge, brush);
        canvas.Restore();

        brush.Color = amber;
        canvas.Save();
        canvas.Translate(middle.X, middle.Y);
        canvas.RotateDegrees(45);
        // Back in pixels, since Restore dropped the scale. Turned, the square reaches 9.9 from the
        // middle, and the wedges begin at 18.9.
        canvas.DrawRect(SKRect.Create(-7, -7, 14, 14), brush);
        canvas.Restore();
        foreach (var side in (ReadOnlySpan<int>)[-1, 1])
            canvas.DrawRect(SKRect.Create(middle.X - 2, middle.Y + side * size * 0.62f - size * 0.17f, 4, size * 0.34f), brush);
    }

    static void Write(SKCanvas canvas, string text, SKPoint middle, float size, float gap, SKColor color, string face)
    {
        using var letters = SKTypeface.FromFile(Path.Combine(Folders.Shipped, $"Lorvex/Fonts/{face}.ttf")) ?? SKTypeface.Default;
        using var font = new SKFont(letters, size) { Subpixel = true };
        using var brush = new SKPaint { Color = color, IsAntialias = true };
        var widths = text.Select(letter => font.MeasureText(letter.ToString())).ToArray();
        // One gap fewer than letters, or the word would sit half a gap too far left. middle.Y is
        // the baseline, not the middle of the letters.
        var x = middle.X - (widths.Sum() + gap * (text.Length - 1)) / 2;
        for (var i = 0; i < text.Length; i++)
        {
            canvas.DrawText(text[i].ToString(), x, middle.Y, SKTextAlign.Left, font, brush);
            x += widths[i] + gap;
        }
    }
}
