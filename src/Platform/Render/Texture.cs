using Silk.NET.OpenGL;

namespace Lorvex.Platform;

public enum TextureFilter { Nearest, Smooth }

/// <summary>A picture of 8-bit colours, or of one channel. Row 0 is the bottom row.</summary>
public partial class Texture : Asset
{
    public Texture(int width, int height, bool single = false) : this(width, height, single, new byte[width * height * (single ? 1 : 4)]) { }

    private protected Texture(int width, int height, bool single, byte[] pixels) => (Width, Height, Single, Pixels) = (width, height, single, pixels);

    public int Width { get; private protected set; }
    public int Height { get; private protected set; }

    /// <summary>One channel instead of red, green, blue, alpha.</summary>
    public bool Single { get; }

    /// <summary>Empty for a <see cref="Picture"/>: that one lives on the GPU.</summary>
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

    // ---- on the GPU ----

    private protected uint handle;
    int uploaded = -1;
    (bool, TextureFilter, int) sampled;

    /// <summary>
    /// The GL texture, brought up to date; for drawing thread only. Colours come out of the sampler as linear light:
    /// who draws straight to the window encodes them again.
    /// </summary>
    internal virtual uint Handle
    {
        get
        {
            if (uploaded != Version) Upload();
            if (sampled != (Repeats, Filter, Anisotropy)) SetSampling();
            return handle;
        }
    }

    void Upload()
    {
        var gl = Window.GL;
        if (handle == 0) handle = gl.GenTexture();
        gl.ActiveTexture(Gpu.Scratch);
        gl.BindTexture(TextureTarget.Texture2D, handle);
        gl.PixelStore(PixelStoreParameter.UnpackAlignment, 1);
        var inside = Single ? InternalFormat.R8 : Linear ? InternalFormat.Rgba8 : InternalFormat.Srgb8Alpha8;
        gl.TexImage2D<byte>(TextureTarget.Texture2D, 0, inside, (uint)Width, (uint)Height, 0, Single ? PixelFormat.Red : PixelFormat.Rgba, PixelType.UnsignedByte, Pixels);
        if (MipMaps) gl.GenerateMipmap(TextureTarget.Texture2D);
        uploaded = Version;
        sampled = default;
    }

    /// <summary>Leaves the GPU until somebody asks for it again.</summary>
    internal void Unload()
    {
        Gpu.Forget(Gpu.Kind.Texture, handle);
        (handle, uploaded) = (0, -1);
    }

    private protected void SetSampling()
    {
        var gl = Window.GL;
        gl.ActiveTexture(Gpu.Scratch);
        gl.BindTexture(TextureTarget.Texture2D, handle);
        var smooth = Filter == TextureFilter.Smooth;
        var shrink = (MipMaps, smooth) switch
        {
            (true, true) => TextureMinFilter.LinearMipmapLinear,
            (true, false) => TextureMinFilter.NearestMipmapNearest,
            (false, true) => TextureMinFilter.Linear,
            (false, false) => TextureMinFilter.Nearest,
        };
        var edge = (int)(Repeats ? TextureWrapMode.Repeat : TextureWrapMode.ClampToEdge);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMinFilter, (int)shrink);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMagFilter, (int)(smooth ? TextureMagFilter.Linear : TextureMagFilter.Nearest));
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureWrapS, edge);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureWrapT, edge);
        if (Gpu.MostAnisotropy > 1 && MipMaps)
            gl.TexParameter(TextureTarget.Texture2D, (TextureParameterName)0x84FE, Math.Clamp(Anisotropy, 1, Gpu.MostAnisotropy));
        sampled = (Repeats, Filter, Anisotropy);
    }

    protected override void Freed() => Gpu.Forget(Gpu.Kind.Texture, handle);
}
