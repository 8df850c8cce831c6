using System.Buffers.Binary;
using System.IO.Compression;
using System.Runtime.InteropServices;
using System.Runtime.Intrinsics;
using Silk.NET.OpenGL;

namespace Lorvex.Platform;

/// <summary>
/// Pictures as GPUs keep them: each four by four pixels are 16 bytes, eight for alpha and eight for the colours. That is a quarter of the
/// room, and drivers take seconds for it: so it is done when the picture is made, and kept beside it with all smaller levels.
/// </summary>
public static class Packing
{
    public const string Ending = ".packed";

    internal const InternalFormat Format = InternalFormat.CompressedSrgbAlphaS3TCDxt5Ext;

    /// <summary>
    /// Of numbers: whoever reads them gets green from alpha, which has eight bits and steps of its own. There the light of a room lies, in
    /// which one would see each step.
    /// </summary>
    internal const InternalFormat NumbersFormat = InternalFormat.CompressedRgbaS3TCDxt5Ext;

    /// <summary>Smaller pictures aren't worth it.</summary>
    const int LeastSize = 256;

    /// <summary>Width, height, and the length of the picture's own file: another one needs other levels.</summary>
    const int HeadBytes = 16;

    /// <summary>
    /// Squeezed blocks say first how long they are; others are as long as the picture's size says. Below zero: all alphas come first, then
    /// all colours, then all steps.
    /// </summary>
    const int LengthBytes = 4;

    /// <summary>Numbers would suffer.</summary>
    public static bool Suits(Texture picture) => picture is { Linear: false } && IsLarge(picture);

    /// <summary>But for some, if whoever reads them knows how: <see cref="NumbersFormat"/>.</summary>
    internal static bool SuitsNumbers(Texture picture) => picture is { Linear: true, Loose: true } && IsLarge(picture);

    static bool IsLarge(Texture picture) => picture is not Picture and { MipMaps: true }
        && Math.Min(picture.Width, picture.Height) >= LeastSize;

    internal static int Length(int width, int height) => (width + 3) / 4 * ((height + 3) / 4) * 16;

    // ---- files ----

    /// <summary>What belongs beside the picture's file; nothing where it isn't worth it.</summary>
    public static byte[]? FileOf(Texture picture, int fileLength)
    {
        if (!Suits(picture)) return null;
        var head = new byte[HeadBytes];
        BinaryPrimitives.WriteInt32LittleEndian(head, picture.Width);
        BinaryPrimitives.WriteInt32LittleEndian(head.AsSpan(4), picture.Height);
        BinaryPrimitives.WriteInt64LittleEndian(head.AsSpan(8), fileLength);
        byte[] blocks = [.. Pack(picture.Levels()).SelectMany(static level => level.Blocks)];
        // most cloth and all empty corners repeat themselves; and like beside like takes a third less
        var all = MemoryMarshal.Cast<byte, Block>(blocks).ToArray();
        using var squeezed = new MemoryStream();
        using (var into = new DeflateStream(squeezed, CompressionLevel.Optimal, leaveOpen: true))
        {
            into.Write(MemoryMarshal.AsBytes(Array.ConvertAll(all, static block => block.Alpha).AsSpan()));
            into.Write(MemoryMarshal.AsBytes(Array.ConvertAll(all, static block => block.Colors).AsSpan()));
            into.Write(MemoryMarshal.AsBytes(Array.ConvertAll(all, static block => block.Steps).AsSpan()));
        }
        if (LengthBytes + squeezed.Length >= blocks.Length) return [.. head, .. blocks];
        var length = new byte[LengthBytes];
        BinaryPrimitives.WriteInt32LittleEndian(length, -(int)squeezed.Length);
        return [.. head, .. length, .. squeezed.ToArray()];
    }

    /// <summary>Two colours, and where between them each pixel lies; the same of its alpha.</summary>
    readonly record struct Block(ulong Alpha, uint Colors, uint Steps);

    static string Beside(string file) => Path.ChangeExtension(file, Ending);

    /// <summary>Both are written one after the other, and copied so. A picture that is so much newer is somebody's own.</summary>
    static readonly TimeSpan together = TimeSpan.FromMinutes(1);

    /// <summary>The size of a picture that has been packed; none when it hasn't, or is another one by now.</summary>
    internal static (int Width, int Height)? Measure(string file)
    {
        if (!File.Exists(Beside(file)) || File.GetLastWriteTimeUtc(file) > File.GetLastWriteTimeUtc(Beside(file)) + together) return null;
        using var packed = File.OpenRead(Beside(file));
        Span<byte> head = stackalloc byte[HeadBytes + LengthBytes];
        if (packed.ReadAtLeast(head, head.Length, throwOnEndOfStream: false) < head.Length
            || BinaryPrimitives.ReadInt64LittleEndian(head[8..]) != new FileInfo(file).Length) return null;
        var (width, height) = (BinaryPrimitives.ReadInt32LittleEndian(head), BinaryPrimitives.ReadInt32LittleEndian(head[4..]));
        var squeezed = Math.Abs((long)BinaryPrimitives.ReadInt32LittleEndian(head[HeadBytes..]));
        return IsPlain(packed, width, height) || packed.Length == head.Length + squeezed
            ? (width, height) : null;
    }

    static bool IsPlain(FileStream packed, int width, int height) =>
        packed.Length == HeadBytes + Sizes(width, height).Sum(static size => (long)Length(size.Width, size.Height));

    /// <summary>From the file if there is one, else made now.</summary>
    internal static List<(byte[] Blocks, int Width, int Height)> LevelsOf(Texture picture) =>
        picture is { Read: true, Version: 0, File: { } file } && Measure(file) == (picture.Width, picture.Height)
            ? Read(Beside(file), picture.Width, picture.Height) : Pack(picture.Levels(), picture.Linear);

    /// <summary>A packed file that stands for itself, without a picture beside it. Throws when it is broken.</summary>
    internal static List<(byte[] Blocks, int Width, int Height)> Read(string place, int width, int height)
    {
        using var packed = File.OpenRead(place);
        Span<byte> head = stackalloc byte[HeadBytes + LengthBytes];
        packed.ReadExactly(head);
        if ((BinaryPrimitives.ReadInt32LittleEndian(head), BinaryPrimitives.ReadInt32LittleEndian(head[4..])) != (width, height))
            throw new InvalidDataException("it has another size");
        var plain = IsPlain(packed, width, height);
        var sorted = !plain && BinaryPrimitives.ReadInt32LittleEndian(head[HeadBytes..]) < 0;
        if (plain) packed.Position = HeadBytes;
        using Stream body = plain ? packed : new DeflateStream(packed, CompressionMode.Decompress);
        var levels = Sizes(width, height)
            .Select(static size => (Blocks: Sheets.Take(Length(size.Width, size.Height)), size.Width, size.Height)).ToList();
        if (!sorted) levels.ForEach(level => body.ReadExactly(level.Blocks));
        else
        {
            var count = levels.Sum(static level => level.Blocks.Length) / 16;
            var alphas = Take(sizeof(ulong));
            var colors = Take(sizeof(uint));
            var steps = Take(sizeof(uint));
            var at = 0;
            foreach (var (blocks, _, _) in levels)
                foreach (ref var block in MemoryMarshal.Cast<byte, Block>(blocks.AsSpan()))
                {
                    block = new(MemoryMarshal.Cast<byte, ulong>(alphas)[at], MemoryMarshal.Cast<byte, uint>(colors)[at],
                        MemoryMarshal.Cast<byte, uint>(steps)[at]);
                    at++;
                }
            foreach (var list in (ReadOnlySpan<byte[]>)[alphas, colors, steps]) Sheets.Give(list);

            byte[] Take(int size)
            {
                var list = Sheets.Take(count * size);
                body.ReadExactly(list);
                return list;
            }
        }
        return levels;
    }

    static IEnumerable<(int Width, int Height)> Sizes(int width, int height)
    {
        yield return (width, height);
        while (Math.Max(width, height) > 1) yield return (width, height) = (Math.Max(width / 2, 1), Math.Max(height / 2, 1));
    }

    static List<(byte[] Blocks, int Width, int Height)> Pack(IEnumerable<(byte[] Pixels, int Width, int Height)> levels,
        bool numbers = false) =>
        [.. levels.Select(level => (Pack(level.Pixels, level.Width, level.Height, numbers), level.Width, level.Height))];

    // ---- blocks ----

    static byte[] Pack(byte[] pixels, int width, int height, bool numbers)
    {
        var packed = Sheets.Take(Length(width, height));
        var across = (width + 3) / 4;
        Parallel.For(0, (height + 3) / 4, row =>
        {
            Span<Vector4> block = stackalloc Vector4[16];
            for (var column = 0; column < across; column++)
            {
                for (var i = 0; i < 16; i++)
                {
                    // the edge repeats where a small level has less than four
                    var at = (Math.Min(row * 4 + i / 4, height - 1) * width + Math.Min(column * 4 + i % 4, width - 1)) * 4;
                    block[i] = numbers ? new Vector4(pixels[at], 0, pixels[at + 2], pixels[at + 1])
                        : new Vector4(pixels[at], pixels[at + 1], pixels[at + 2], pixels[at + 3]);
                }
                var place = packed.AsSpan((row * across + column) * 16, 16);
                BinaryPrimitives.WriteUInt64LittleEndian(place, PackAlpha(block));
                BinaryPrimitives.WriteUInt64LittleEndian(place[8..], PackColors(block));
            }
        });
        return packed;
    }

    /// <summary>The highest, the lowest, and for each pixel one of eight steps between them.</summary>
    static ulong PackAlpha(ReadOnlySpan<Vector4> block)
    {
        var (high, low) = (0f, 255f);
        foreach (var pixel in block) (high, low) = (MathF.Max(high, pixel.W), MathF.Min(low, pixel.W));
        var packed = (ulong)high | (ulong)low << 8;
        if (high == low) return packed;
        for (var i = 0; i < 16; i++)
        {
            var step = (int)MathF.Round((high - block[i].W) * 7 / (high - low));
            // 0 is the highest, 1 the lowest, the others follow one another
            packed |= (ulong)(step == 0 ? 0 : step == 7 ? 1 : step + 1) << (16 + i * 3);
        }
        return packed;
    }

    /// <summary>Two colours, and for each pixel one of four steps between them: along the line on which the block's colours lie.</summary>
    static ulong PackColors(ReadOnlySpan<Vector4> block)
    {
        var middle = Vector4.Zero;
        foreach (var pixel in block) middle += pixel / 16;
        middle.W = 0;

        // the direction in which they differ most, found by turning toward it again and again
        Vector4 red = default, green = default, blue = default;
        foreach (var pixel in block)
        {
            var off = (pixel - middle) with { W = 0 };
            red += off * off.X;
            green += off * off.Y;
            blue += off * off.Z;
        }
        var way = red + green + blue;
        for (var i = 0; i < 4; i++)
        {
            way = new Vector4(Vector4.Dot(red, way), Vector4.Dot(green, way), Vector4.Dot(blue, way), 0);
            var length = way.Length();
            if (length < 1e-3f) return Solid(middle);
            way /= length;
        }

        var (least, most) = (0f, 0f);
        foreach (var pixel in block)
        {
            var along = Vector4.Dot(pixel - middle, way);
            (least, most) = (MathF.Min(least, along), MathF.Max(most, along));
        }
        var first = Choose(block, middle + way * most, middle + way * least, out var error);
        // once more with the two colours that suit these steps best
        var better = Choose(block, Fit(block, first, ends: true), Fit(block, first, ends: false), out var second);
        return second < error ? better : first;
    }

    static ulong Solid(Vector4 color) => Short(color) is var packed ? packed | packed << 16 : 0;

    /// <summary>Five, six and five bits.</summary>
    static ulong Short(Vector4 color)
    {
        var c = Vector4.Clamp(color, Vector4.Zero, new Vector4(255)) * (1 / 255f);
        return (ulong)MathF.Round(c.X * 31) << 11 | (ulong)MathF.Round(c.Y * 63) << 5 | (ulong)MathF.Round(c.Z * 31);
    }

    static Vector4 Long(ulong packed) =>
        new Vector4((packed >> 11 & 31) / 31f, (packed >> 5 & 63) / 63f, (packed & 31) / 31f, 0) * 255;

    /// <summary>How much of the first colour is in each of the four steps, in the order in which they are numbered.</summary>
    static readonly float[] shares = [1, 0, 2 / 3f, 1 / 3f];

    static ulong Choose(ReadOnlySpan<Vector4> block, Vector4 from, Vector4 to, out float error)
    {
        var (a, b) = (Short(from), Short(to));
        if (a < b) (a, b) = (b, a);
        error = 0;
        var one = Long(a);
        var other = Long(b);
        Span<Vector4> steps = [one, other, Vector4.Lerp(other, one, shares[2]), Vector4.Lerp(other, one, shares[3])];
        var packed = a | b << 16;
        // four pixels at a time: all their reds, greens and blues lie together
        for (var i = 0; i < 16; i += 4)
        {
            var (red, green, blue) = (Vector128.Create(block[i].X, block[i + 1].X, block[i + 2].X, block[i + 3].X),
                Vector128.Create(block[i].Y, block[i + 1].Y, block[i + 2].Y, block[i + 3].Y),
                Vector128.Create(block[i].Z, block[i + 1].Z, block[i + 2].Z, block[i + 3].Z));
            var best = Vector128<int>.Zero;
            var nearest = Vector128.Create(float.MaxValue);
            for (var step = 0; step < 4; step++)
            {
                var (x, y, z) = (red - Vector128.Create(steps[step].X), green - Vector128.Create(steps[step].Y),
                    blue - Vector128.Create(steps[step].Z));
                var away = x * x + y * y + z * z;
                best = Vector128.ConditionalSelect(Vector128.LessThan(away, nearest).AsInt32(), Vector128.Create(step), best);
                nearest = Vector128.MinNative(away, nearest);
            }
            best *= Vector128.Create(1, 4, 16, 64);
            packed |= (ulong)Vector128.Sum(best) << (32 + i * 2);
            error += Vector128.Sum(nearest);
        }
        return packed;
    }

    /// <summary>Least squares: one of the two colours, if each pixel keeps its step.</summary>
    static Vector4 Fit(ReadOnlySpan<Vector4> block, ulong packed, bool ends)
    {
        var aa = 0f;
        var ab = 0f;
        var bb = 0f;
        Vector4 a = default, b = default;
        for (var i = 0; i < 16; i++)
        {
            var share = shares[packed >> (32 + i * 2) & 3];
            aa += share * share;
            ab += share * (1 - share);
            bb += (1 - share) * (1 - share);
            a += block[i] * share;
            b += block[i] * (1 - share);
        }
        var whole = aa * bb - ab * ab;
        return MathF.Abs(whole) < 1e-4f ? Long(ends ? packed & 0xFFFF : packed >> 16 & 0xFFFF)
            : (ends ? a * bb - b * ab : b * aa - a * ab) / whole;
    }
}
