using SkiaSharp;

namespace Lorvex.Platform;

/// <summary>
/// Textures as .png and .jpg. Files whose names end in "_normal" or "_n", "_mask" or "_data" hold numbers instead of colours.
/// All are read with all four channels: many programs save a grey picture with a single one, and that would be drawn red.
/// </summary>
public static class TextureFile
{
    /// <summary>Of JPEGs, up to 100.</summary>
    public const int UsualQuality = 92;

    /// <summary>For what is looked at from near: colours keep as many pixels as light and dark.</summary>
    public const int FineQuality = 93;

    /// <summary>For numbers that can bear it, such as normals.</summary>
    public const int FinestQuality = 94;

    static readonly string[] linearEndings = ["_normal", "_n", "_mask", "_data"];

    /// <summary>Normals, masks and the like, by the picture's name.</summary>
    public static bool HoldsNumbers(string name) => linearEndings.Any(name.EndsWith);

    /// <summary>From any thread. Throws when the file is no picture.</summary>
    public static Texture Read(string file)
    {
        using var codec = SKCodec.Create(file);
        var texture = Measure(codec, HoldsNumbers(Path.GetFileNameWithoutExtension(file)), null);
        texture.Name = Path.GetFileNameWithoutExtension(file);
        texture.File = Path.GetFullPath(file);
        return texture;
    }

    /// <summary>A picture within a model's file.</summary>
    internal static Texture Read(ModelFile.Picture embedded, ReadOnlySpan<byte> bytes, bool linear)
    {
        using var data = SKData.CreateCopy(bytes);
        using var codec = SKCodec.Create(data);
        return Measure(codec, linear, embedded);
    }

    /// <summary>Its pixels are read when somebody asks for them: a server never does.</summary>
    static Texture Measure(SKCodec? codec, bool linear, ModelFile.Picture? embedded) => codec == null
        ? throw new InvalidDataException("no picture")
        : new Texture(codec.Info.Width, codec.Info.Height, pixels: null)
        {
            Linear = linear, Read = true, Embedded = embedded,
            Loose = linear && embedded != null && codec.EncodedFormat == SKEncodedImageFormat.Jpeg,
        };

    /// <summary>PNG or JPEG, by the file's ending. Models that are written later refer to the file.</summary>
    public static void Write(string file, Texture texture)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(file))!);
        File.WriteAllBytes(file, Encode(texture, jpeg: Path.GetExtension(file) is ".jpg" or ".jpeg"));
        texture.File = Path.GetFullPath(file);
    }

    /// <summary>Its pixels, whenever they are needed; black where the file is another one by now. Nobody else holds them.</summary>
    internal static byte[] PixelsOf(Texture texture)
    {
        if (texture.Painted is { } paint) return paint();
        var size = texture.Width * texture.Height * Texture.Channels;
        if (!texture.Read) return new byte[size];
        try
        {
            using var data = texture.Embedded is { } embedded ? Read(embedded) : SKData.Create(texture.File!);
            using var codec = CodecOf(data);
            if ((codec.Info.Width, codec.Info.Height) == (texture.Width, texture.Height)) return PixelsOf(codec);
        }
        catch (Exception error) when (error is IOException or InvalidDataException or UnauthorizedAccessException)
        {
            Log.WarnOnce($"{texture.File} can't be read: {error.Message}");
        }
        return new byte[size];
    }

    static unsafe SKData Read(ModelFile.Picture embedded)
    {
        var data = SKData.Create((ulong)embedded.Length);
        embedded.Read(new Span<byte>((void*)data.Data, embedded.Length));
        return data;
    }

    static SKCodec CodecOf(SKData? data) => data != null && SKCodec.Create(data) is { } codec ? codec
        : throw new InvalidDataException("no picture");

    static unsafe byte[] PixelsOf(SKCodec codec)
    {
        var width = codec.Info.Width;
        var height = codec.Info.Height;
        var info = new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Unpremul);
        var pixels = Sheets.Take(info.BytesSize);
        fixed (byte* first = pixels)
            if (codec.GetPixels(info, (nint)first) is not (SKCodecResult.Success or SKCodecResult.IncompleteInput))
                throw new InvalidDataException("damaged picture");
        // files begin with the top row
        var row = info.RowBytes;
        var above = new byte[info.RowBytes];
        for (var y = 0; y < height / 2; y++)
        {
            var upper = pixels.AsSpan(y * row, row);
            var lower = pixels.AsSpan((height - 1 - y) * row, row);
            upper.CopyTo(above);
            lower.CopyTo(upper);
            above.CopyTo(lower);
        }
        return pixels;
    }

    public static byte[] Encode(Texture texture, bool jpeg = false, int quality = UsualQuality) =>
        Encode(texture.Pixels, texture.Width, texture.Height, jpeg, quality);

    /// <summary>Rows from the bottom; three or four bytes a pixel.</summary>
    public static unsafe byte[] Encode(ReadOnlySpan<byte> pixels, int width, int height, bool jpeg = false, int quality = UsualQuality)
    {
        var alpha = pixels.Length == width * height * Texture.Channels;
        var info = new SKImageInfo(width, height, SKColorType.Rgba8888, alpha && !IsOpaque(pixels) ? SKAlphaType.Unpremul
            : SKAlphaType.Opaque);
        var rows = new byte[width * height * Texture.Channels];
        if (alpha) Turn(pixels, rows, height);
        else
            for (var i = 0; i < width * height; i++)
            {
                var to = ((height - 1 - i / width) * width + i % width) * Texture.Channels;
                rows[to] = pixels[i * 3];
                rows[to + 1] = pixels[i * 3 + 1];
                rows[to + 2] = pixels[i * 3 + 2];
                rows[to + 3] = 255;
            }
        fixed (byte* first = rows)
        {
            using var map = new SKPixmap(info, (nint)first);
            using var data = jpeg ? map.Encode(new SKJpegEncoderOptions(quality, quality < FineQuality
                ? SKJpegEncoderDownsample.Downsample420 : SKJpegEncoderDownsample.Downsample444, SKJpegEncoderAlphaOption.Ignore))
                // others save a tenth at best, and take twice as long to read
                : map.Encode(new SKPngEncoderOptions(SKPngEncoderFilterFlags.Up, 4));
            return data?.ToArray() ?? throw new InvalidDataException("it can't be encoded");
        }
    }

    public static bool IsOpaque(Texture texture) => IsOpaque(texture.Pixels);

    static bool IsOpaque(ReadOnlySpan<byte> pixels)
    {
        for (var i = 3; i < pixels.Length; i += 4)
            if (pixels[i] != 255)
                return false;
        return true;
    }

    // files begin with the top row, textures with the bottom one
    static void Turn(ReadOnlySpan<byte> from, Span<byte> to, int height)
    {
        var row = from.Length / height;
        for (var y = 0; y < height; y++) from.Slice(y * row, row).CopyTo(to[((height - 1 - y) * row)..]);
    }
}
