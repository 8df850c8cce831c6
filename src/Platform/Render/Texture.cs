namespace Lorvex.Platform;

public enum TextureFilter { Nearest, Smooth }

/// <summary>A picture of 8-bit colours, or of one channel. Row 0 is the bottom row.</summary>
public sealed partial class Texture : Asset
{
    public Texture(int width, int height, bool single = false)
    {
        (Width, Height, Single) = (width, height, single);
        Pixels = new byte[width * height * (single ? 1 : 4)];
    }

    public int Width { get; }
    public int Height { get; }

    /// <summary>One channel instead of red, green, blue, alpha.</summary>
    public bool Single { get; }

    public byte[] Pixels { get; }

    /// <summary>Numbers instead of colours: normals, masks, smoothness.</summary>
    public bool Linear { get; init; }

    public bool Repeats { get; set; } = true;
    public bool MipMaps { get; init; } = true;
    public TextureFilter Filter { get; set; } = TextureFilter.Smooth;
    public int Anisotropy { get; set; } = 8;

    /// <summary>The picture file that holds the same pixels, if there is one: model files then refer to it.</summary>
    public string? File { get; internal set; }

    public int Version { get; private set; }

    /// <summary>After the pixels were written.</summary>
    public void Changed() => Version++;

    /// <summary>The rows as picture files and window systems want them: the top one first.</summary>
    public byte[] TopDownPixels()
    {
        var (turned, row) = (new byte[Pixels.Length], Pixels.Length / Height);
        for (var y = 0; y < Height; y++) Pixels.AsSpan(y * row, row).CopyTo(turned.AsSpan((Height - 1 - y) * row));
        return turned;
    }
}
