using SkiaSharp;

namespace Lorvex.Art;

/// <summary>Pictures drawn with a brush: blades, twigs, leaves. What stays empty is see-through, with the colour of what is near.</summary>
public static class Drawn
{
    /// <summary>The canvas has its origin at the bottom left, y up, like everything here.</summary>
    public static unsafe Painting Paint(int width, int height, Action<SKCanvas> draw)
    {
        using var picture = new SKBitmap(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Unpremul));
        using (var canvas = new SKCanvas(picture))
        {
            canvas.Clear(SKColors.Transparent);
            draw(canvas);
        }
        var painting = new Painting(width, height);
        var done = new bool[width * height];
        for (var y = 0; y < height; y++)
        {
            var row = new ReadOnlySpan<byte>((byte*)picture.GetPixels() + y * picture.RowBytes, width * 4);
            for (var x = 0; x < width; x++)
            {
                var to = y * width + x;
                painting.Pixels[to] = new Vector4(row[x * 4], row[x * 4 + 1], row[x * 4 + 2], row[x * 4 + 3]) / 255;
                done[to] = row[x * 4 + 3] > 40;
            }
        }
        // the rims of cut-out pictures would glow or go black otherwise
        var alphas = painting.Pixels.Select(pixel => pixel.W).ToArray();
        painting.Spread(done, 24);
        for (var i = 0; i < alphas.Length; i++) painting.Pixels[i].W = alphas[i];
        return painting;
    }

    public static SKColor Brush(Vector3 color, float alpha = 1)
    {
        var c = Vector3.Clamp(color, Vector3.Zero, Vector3.One) * 255;
        return new SKColor((byte)c.X, (byte)c.Y, (byte)c.Z, (byte)(alpha * 255));
    }

    /// <summary>One blade or stalk: thin at the tip, bending over, darker at its foot.</summary>
    public static void Blade(SKCanvas canvas, Vector2 foot, Vector2 tip, float bend, float width, Vector3 low, Vector3 high)
    {
        var way = tip - foot;
        var side = Vector2.Normalize(new Vector2(-way.Y, way.X)) * width / 2;
        var middle = foot + way * 0.55f
            + new Vector2(-way.X * bend, way.Length() * bend * 0.3f);
        using var outline = new SKPathBuilder();
        outline.MoveTo(foot.X - side.X, foot.Y - side.Y);
        outline.QuadTo(middle.X - side.X, middle.Y - side.Y, tip.X, tip.Y);
        outline.QuadTo(middle.X + side.X, middle.Y + side.Y, foot.X + side.X, foot.Y + side.Y);
        using var blade = outline.Detach();
        using var shade = SKShader.CreateLinearGradient(new(foot.X, foot.Y), new(tip.X, tip.Y),
            [Brush(low), Brush(high)], SKShaderTileMode.Clamp);
        using var brush = new SKPaint { IsAntialias = true, Shader = shade };
        canvas.DrawPath(blade, brush);
    }
}
