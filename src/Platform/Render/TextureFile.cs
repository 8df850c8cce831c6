using SkiaSharp;

namespace Lorvex.Platform;

/// <summary>
/// Textures as .png and .jpg. Files whose names end in "_normal" or "_n", "_mask" or "_data" hold numbers instead of colours;
/// grey ones without alpha have a single channel.
/// </summary>
public static class TextureFile
{
    static readonly string[] linearEndings = ["_normal", "_n", "_mask", "_data"];

    /// <summary>From any thread. Throws when the file is no picture.</summary>
    public static Texture Read(string file)
    {
        var texture = Decode(File.ReadAllBytes(file), linearEndings.Any(Path.GetFileNameWithoutExtension(file).EndsWith));
        texture.Name = Path.GetFileNameWithoutExtension(file);
        texture.File = Path.GetFullPath(file);
        return texture;
    }

    /// <summary>PNG or JPEG, by the file's ending. Models that are written later refer to the file.</summary>
    public static void Write(string file, Texture texture, int quality = 92)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(file))!);
        File.WriteAllBytes(file, Encode(texture, jpeg: Path.GetExtension(file) is ".jpg" or ".jpeg", quality));
        texture.File = Path.GetFullPath(file);
    }

    public static unsafe Texture Decode(ReadOnlySpan<byte> picture, bool linear)
    {
        using var data = SKData.CreateCopy(picture);
        using var codec = SKCodec.Create(data) ?? throw new InvalidDataException("no picture");
        var (width, height) = (codec.Info.Width, codec.Info.Height);
        var single = codec.Info.ColorType == SKColorType.Gray8;
        var texture = new Texture(width, height, single) { Linear = linear };
        var info = new SKImageInfo(width, height, single ? SKColorType.Gray8 : SKColorType.Rgba8888, single ? SKAlphaType.Opaque : SKAlphaType.Unpremul);
        var rows = new byte[texture.Pixels.Length];
        fixed (byte* first = rows)
            if (codec.GetPixels(info, (nint)first) is not (SKCodecResult.Success or SKCodecResult.IncompleteInput))
                throw new InvalidDataException("damaged picture");
        Turn(rows, texture.Pixels, height);
        return texture;
    }

    public static unsafe byte[] Encode(Texture texture, bool jpeg = false, int quality = 92)
    {
        var alpha = texture.Single || IsOpaque(texture.Pixels) ? SKAlphaType.Opaque : SKAlphaType.Unpremul;
        var info = new SKImageInfo(texture.Width, texture.Height, texture.Single ? SKColorType.Gray8 : SKColorType.Rgba8888, alpha);
        fixed (byte* first = texture.TopDownPixels())
        {
            using var pixels = new SKPixmap(info, (nint)first);
            using var data = jpeg ? pixels.Encode(SKEncodedImageFormat.Jpeg, quality) : pixels.Encode(new SKPngEncoderOptions(SKPngEncoderFilterFlags.Sub, 6));
            return data?.ToArray() ?? throw new InvalidDataException($"{texture} can't be encoded");
        }
    }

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
