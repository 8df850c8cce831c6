using System.Runtime.InteropServices;
using Silk.NET.OpenGL;
using SkiaSharp;

namespace Lorvex.Platform;

/// <summary>Where a sign's picture lies: its place and size in pixels beside the pen, and its part of a page.</summary>
readonly record struct GlyphSpot(GlyphPage? Page, int Left, int Top, int Width, int Height, Vector4 Source)
{
    /// <summary>How black it is, 0..255, counted from its top left.</summary>
    public byte InkAt(int x, int y) => Page!.InkAt(Source, x, y);
}

/// <summary>One picture full of signs, each drawn once at the size in which it stands on the screen.</summary>
sealed unsafe class GlyphPage
{
    const int Side = 1024;
    const int MostPages = 6;

    static readonly List<GlyphPage> pages = [];
    static readonly Dictionary<long, GlyphSpot> spots = [];
    static readonly SKPaint ink = new() { Color = SKColors.White, IsAntialias = true };

    /// <summary>Goes up when all pages were emptied: texts laid out before are worthless then.</summary>
    public static int Generation { get; private set; }

    readonly byte[] pixels = GC.AllocateArray<byte>(Side * Side, pinned: true);
    readonly SKBitmap bitmap = new();
    readonly SKCanvas canvas;
    uint texture;
    int shelf, shelfHeight, next;
    int dirtyFrom = int.MaxValue, dirtyTo;

    GlyphPage()
    {
        bitmap.InstallPixels(new SKImageInfo(Side, Side, SKColorType.Alpha8, SKAlphaType.Premul),
            Marshal.UnsafeAddrOfPinnedArrayElement(pixels, 0), Side);
        canvas = new SKCanvas(bitmap);
        // a white corner for plain rectangles
        for (var y = 0; y < 4; y++) pixels.AsSpan(y * Side, 4).Fill(255);
        next = 5;
        shelfHeight = 5;
        dirtyFrom = 0;
        dirtyTo = Side;
    }

    /// <summary>The middle of a page's white corner.</summary>
    public static Vector4 White => new(2f / Side, 2f / Side, 2f / Side, 2f / Side);

    /// <summary>The page for plain rectangles: the newest, since most letters in use are there.</summary>
    public static GlyphPage Newest
    {
        get
        {
            if (pages.Count == 0) pages.Add(new GlyphPage());
            return pages[^1];
        }
    }

    /// <summary>Between frames: starts anew when too many sizes have gathered.</summary>
    public static void Tidy()
    {
        if (pages.Count <= MostPages) return;
        foreach (var page in pages) page.Free();
        pages.Clear();
        spots.Clear();
        Generation++;
    }

    /// <summary>
    /// A sign at a size in pixels, shifted right by quarters of a pixel so that letters keep their distance. With an
    /// outline it is only the rim, this many pixels wide.
    /// </summary>
    public static GlyphSpot Find(Font font, ushort glyph, int size, int quarter, bool bold, bool italic, int outline)
    {
        var key = glyph | (long)size << 16 | (long)quarter << 28 | (long)outline << 30 | (bold ? 1L : 0) << 36 | (italic ? 1L : 0) << 37
            | (long)font.Number << 38;
        if (!spots.TryGetValue(key, out var spot)) spots[key] = spot = Draw(font, glyph, size, quarter, bold, italic, outline);
        return spot;
    }

    static GlyphSpot Draw(Font font, ushort glyph, int size, int quarter, bool bold, bool italic, int outline)
    {
        using var pen = new SKFont(font.Face, size) { Subpixel = true, Embolden = bold, SkewX = italic ? -0.2f : 0,
            Hinting = SKFontHinting.None };
        using var shape = pen.GetGlyphPath(glyph);
        if (shape == null || shape.IsEmpty) return default;
        shape.Transform(SKMatrix.CreateTranslation(quarter / 4f, 0));

        var bounds = shape.TightBounds;
        bounds.Inflate(outline + 1, outline + 1);
        var (left, top) = ((int)MathF.Floor(bounds.Left), (int)MathF.Floor(bounds.Top));
        var (width, height) = ((int)MathF.Ceiling(bounds.Right) - left, (int)MathF.Ceiling(bounds.Bottom) - top);
        if (width > Side - 8 || height > Side - 8) return default;

        var page = Newest;
        if (!page.Reserve(width, height, out var x, out var y))
        {
            pages.Add(page = new GlyphPage());
            page.Reserve(width, height, out x, out y);
        }
        shape.Transform(SKMatrix.CreateTranslation(x - left, y - top));
        ink.Style = outline > 0 ? SKPaintStyle.StrokeAndFill : SKPaintStyle.Fill;
        ink.StrokeWidth = outline * 2;
        ink.StrokeJoin = SKStrokeJoin.Round;
        page.canvas.DrawPath(shape, ink);
        page.dirtyFrom = Math.Min(page.dirtyFrom, y);
        page.dirtyTo = Math.Max(page.dirtyTo, y + height);
        return new GlyphSpot(page, left, top, width, height, new Vector4(x, y, x + width, y + height) / Side);
    }

    public byte InkAt(Vector4 source, int x, int y) =>
        pixels[((int)(source.Y * Side + 0.5f) + y) * Side + (int)(source.X * Side + 0.5f) + x];

    /// <summary>Places signs side by side on shelves.</summary>
    bool Reserve(int width, int height, out int x, out int y)
    {
        if (next + width + 1 > Side)
        {
            shelf += shelfHeight;
            next = 1;
            shelfHeight = 0;
        }
        (x, y) = (next, shelf);
        if (shelf + height + 1 > Side) return false;
        next += width + 1;
        shelfHeight = Math.Max(shelfHeight, height + 1);
        return true;
    }

    /// <summary>The driver's texture, with everything drawn so far.</summary>
    public uint Handle
    {
        get
        {
            if (texture != 0 && dirtyTo <= dirtyFrom) return texture;
            var gl = Window.GL;
            gl.ActiveTexture(Gpu.Scratch);
            if (texture == 0) texture = Make(gl);
            gl.BindTexture(TextureTarget.Texture2D, texture);
            gl.PixelStore(PixelStoreParameter.UnpackAlignment, 1);
            fixed (byte* row = &pixels[dirtyFrom * Side])
                gl.TexSubImage2D(TextureTarget.Texture2D, 0, 0, dirtyFrom, Side, (uint)(dirtyTo - dirtyFrom), PixelFormat.Red,
                    PixelType.UnsignedByte, row);
            dirtyFrom = int.MaxValue;
            dirtyTo = 0;
            return texture;
        }
    }

    static uint Make(GL gl)
    {
        var made = gl.GenTexture();
        gl.BindTexture(TextureTarget.Texture2D, made);
        gl.TexImage2D(TextureTarget.Texture2D, 0, InternalFormat.R8, Side, Side, 0, PixelFormat.Red, PixelType.UnsignedByte, null);
        // letters are white ink: what is stored is how much of it there is
        Span<(TextureParameterName Name, GLEnum Value)> settings =
        [
            (TextureParameterName.TextureMinFilter, GLEnum.Linear), (TextureParameterName.TextureMagFilter, GLEnum.Linear),
            (TextureParameterName.TextureWrapS, GLEnum.ClampToEdge), (TextureParameterName.TextureWrapT, GLEnum.ClampToEdge),
            (TextureParameterName.TextureSwizzleR, GLEnum.One), (TextureParameterName.TextureSwizzleG, GLEnum.One),
            (TextureParameterName.TextureSwizzleB, GLEnum.One), (TextureParameterName.TextureSwizzleA, GLEnum.Red),
        ];
        foreach (var (name, value) in settings) gl.TexParameter(TextureTarget.Texture2D, name, (int)value);
        return made;
    }

    void Free()
    {
        Gpu.Forget(Gpu.Kind.Texture, texture);
        canvas.Dispose();
        bitmap.Dispose();
    }
}
