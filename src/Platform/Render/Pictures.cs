using Silk.NET.OpenGL;
using SkiaSharp;

namespace Lorvex.Platform;

/// <summary>Pictures of the finished screen, GUI included, saved at the end of the frame they were asked in.</summary>
public static unsafe class Pictures
{
    static readonly List<string> asked = [];

    /// <summary>Only frames with a picture are drawn: unattended runs are faster so.</summary>
    public static bool DrawOnlyAsked { get; set; }

    public static bool DrawThisFrame => !DrawOnlyAsked || asked.Count > 0;

    /// <summary>PNG or JPEG, by the file's ending.</summary>
    public static void SaveScreen(string file) => asked.Add(file);

    internal static void TakeAsked()
    {
        if (asked.Count == 0) return;
        var (width, height) = (Window.Width, Window.Height);
        using var picture = new SKBitmap(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Opaque));
        var rows = new byte[width * height * 4];
        fixed (byte* first = rows) Window.GL.ReadPixels(0, 0, (uint)width, (uint)height, PixelFormat.Rgba, PixelType.UnsignedByte, first);
        // the driver's first row is the bottom one
        for (var y = 0; y < height; y++)
            rows.AsSpan((height - 1 - y) * width * 4, width * 4).CopyTo(new Span<byte>((byte*)picture.GetPixels() + y * picture.RowBytes, width * 4));
        foreach (var file in asked)
        {
            Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(file))!);
            using var stream = File.Create(file);
            picture.Encode(stream, file.EndsWith(".png") ? SKEncodedImageFormat.Png : SKEncodedImageFormat.Jpeg, 90);
        }
        asked.Clear();
    }
}
