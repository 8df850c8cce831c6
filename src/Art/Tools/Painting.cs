using System.Runtime.InteropServices;

namespace Lorvex.Art;

/// <summary>
/// A texture in the making: four numbers a pixel, 0..1, colours as a designer types them (sRGB). Row 0 is the bottom row.
/// For surfaces, paint <c>colour</c>, <c>height</c> and <c>gloss</c> as pictures of their own.
/// </summary>
public sealed class Painting
{
    public readonly int Width, Height;
    public readonly Vector4[] Pixels;

    Painting(int width, int height, Vector4[] pixels)
    {
        Width = width;
        Height = height;
        Pixels = pixels;
    }

    /// <summary>All black.</summary>
    public Painting(int width, int height) : this(width, height, GC.AllocateUninitializedArray<Vector4>(width * height)) =>
        Array.Fill(Pixels, Vector4.UnitW);

    public Painting(int size) : this(size, size) { }

    /// <summary>For who paints every pixel: until then there is anything on it.</summary>
    static Painting Raw(int width, int height) => new(width, height, GC.AllocateUninitializedArray<Vector4>(width * height));

    /// <summary>Wraps round, so that filters make no seams.</summary>
    public ref Vector4 this[int x, int y] => ref Pixels[Noise.Wrap(y, Height) * Width + Noise.Wrap(x, Width)];

    /// <summary>Every pixel by its place: u and v from 0 to 1, the middle of the pixel.</summary>
    public static Painting Paint(int size, Func<float, float, Vector4> paint)
    {
        var picture = Raw(size, size);
        for (var y = 0; y < size; y++)
            for (var x = 0; x < size; x++) picture.Pixels[y * size + x] = paint((x + 0.5f) / size, (y + 0.5f) / size);
        return picture;
    }

    public static Painting Paint(int size, Func<float, float, Vector3> paint) => Paint(size, (u, v) => new Vector4(paint(u, v), 1));
    public static Painting Paint(int size, Func<float, float, float> paint) =>
        Paint(size, (u, v) => new Vector4(new Vector3(paint(u, v)), 1));

    public Painting Change(Func<Vector4, int, int, Vector4> change)
    {
        for (var y = 0; y < Height; y++)
            for (var x = 0; x < Width; x++) Pixels[y * Width + x] = change(Pixels[y * Width + x], x, y);
        return this;
    }

    public Painting Copy()
    {
        var copy = Raw(Width, Height);
        Pixels.CopyTo(copy.Pixels, 0);
        return copy;
    }

    /// <summary>Nearest four pixels mixed, repeating.</summary>
    public Vector4 Sample(float u, float v)
    {
        var (x, y) = (u * Width - 0.5f, v * Height - 0.5f);
        var ix = (int)MathF.Floor(x);
        var iy = (int)MathF.Floor(y);
        return Vector4.Lerp(Vector4.Lerp(this[ix, iy], this[ix + 1, iy], x - ix),
            Vector4.Lerp(this[ix, iy + 1], this[ix + 1, iy + 1], x - ix), y - iy);
    }

    /// <summary>Softer, by a box of so many pixels to each side, run twice.</summary>
    public Painting Blur(int reach)
    {
        if (reach <= 0) return this;
        for (var run = 0; run < 2; run++)
        {
            Run(Width, Height, 1, Width);
            Run(Height, Width, Width, 1);
        }
        return this;

        void Run(int length, int lines, int step, int next)
        {
            var line = new Vector4[length];
            for (var i = 0; i < lines; i++)
            {
                for (var k = 0; k < length; k++) line[k] = Pixels[i * next + k * step];
                var sum = Vector4.Zero;
                for (var k = -reach; k <= reach; k++) sum += line[Noise.Wrap(k, length)];
                for (var k = 0; k < length; k++)
                {
                    Pixels[i * next + k * step] = sum / (2 * reach + 1);
                    sum += line[Noise.Wrap(k + reach + 1, length)] - line[Noise.Wrap(k - reach, length)];
                }
            }
        }
    }

    /// <summary>
    /// A normal map from this picture's red as height. <paramref name="depth"/>: how high white stands above black, as a share of
    /// the picture's width. Save it under a name that ends in "_normal".
    /// </summary>
    public Painting Normals(float depth)
    {
        var map = Raw(Width, Height);
        var steep = depth * Width / 2;
        for (var y = 0; y < Height; y++)
            for (var x = 0; x < Width; x++)
            {
                var normal = Vector3.Normalize(new Vector3((this[x - 1, y].X - this[x + 1, y].X) * steep,
                    (this[x, y - 1].X - this[x, y + 1].X) * steep, 1));
                map.Pixels[y * Width + x] = new Vector4(normal * 0.5f + new Vector3(0.5f), 1);
            }
        return map;
    }

    public Texture ToTexture(string name = "", bool linear = false)
    {
        var texture = new Texture(Width, Height) { Name = name, Linear = linear };
        var bytes = MemoryMarshal.Cast<byte, uint>(texture.Pixels.AsSpan());
        for (var i = 0; i < bytes.Length; i++)
        {
            var pixel = Vector4.Clamp(Pixels[i], Vector4.Zero, Vector4.One) * 255 + new Vector4(0.5f);
            bytes[i] = (uint)pixel.X | (uint)pixel.Y << 8 | (uint)pixel.Z << 16 | (uint)pixel.W << 24;
        }
        return texture;
    }
}
