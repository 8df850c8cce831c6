using System.Runtime.CompilerServices;
using Silk.NET.OpenGL;

namespace Lorvex.Platform;

public enum TextureFilter { Nearest, Smooth }

/// <summary>A picture of 8-bit colours. Row 0 is the bottom row.</summary>
public partial class Texture : Asset
{
    /// <summary>Red, green, blue, alpha: a byte each.</summary>
    internal const int Channels = 4;

    public Texture(int width, int height) : this(width, height, new byte[width * height * Channels]) { }

    internal Texture(int width, int height, byte[]? pixels)
    {
        Width = width;
        Height = height;
        this.pixels = pixels;
    }

    /// <summary>
    /// Painted by code, on any thread, each time that somebody needs its pixels: nobody keeps them. The same each time.
    /// </summary>
    public Texture(int width, int height, Func<byte[]> paint) : this(width, height, pixels: null)
    {
        Painted = paint;
        Read = true;
    }

    public int Width { get; private protected set; }
    public int Height { get; private protected set; }

    /// <summary>Empty for a <see cref="Picture"/>: that one lives on the GPU.</summary>
    public byte[] Pixels => pixels ??= TextureFile.PixelsOf(this);

    byte[]? pixels;

    /// <summary>
    /// It came from <see cref="File"/>, <see cref="Embedded"/> or <see cref="Painted"/>: its pixels can be let go and read again.
    /// </summary>
    internal bool Read { get; init; }

    internal Func<byte[]>? Painted { get; }

    /// <summary>A whole picture file, as it stands within that of a model.</summary>
    internal ModelFile.Picture? Embedded { get; init; }

    /// <summary>Numbers instead of colours: normals, masks, smoothness.</summary>
    public bool Linear { get; init; }

    /// <summary>Numbers that may lose a little, as they did in their file: how worn and dirty something is, not how it leans.</summary>
    internal bool Loose { get; init; }

    public bool Repeats { get; set; } = true;
    public bool MipMaps { get; init; } = true;
    public TextureFilter Filter { get; set; } = TextureFilter.Smooth;
    public int Anisotropy { get; set; } = 8;

    /// <summary>The picture file that holds the same pixels, if there is one: model files then refer to it.</summary>
    public string? File { get; internal set; }

    public int Version { get; private set; }

    /// <summary>After the pixels were written.</summary>
    public void Changed() => Version++;

    // ---- on the GPU ----

    private protected uint handle;
    int uploaded = -1;

    /// <summary>What the GPU made room for: each side halved so many times. Less than 0: it hasn't yet.</summary>
    (int Halved, InternalFormat Format) room = (-1, default);

    (bool, TextureFilter, int) sampled;

    /// <summary>Pixels that were sent anew in this frame because the player changed their size: all at once would be felt.</summary>
    static (int Frame, int Pixels) resent;

    const int MostResent = 4_000_000;

    /// <summary>Pixels along the longer side.</summary>
    const int LeastHalved = 128;

    /// <summary>How often each side is halved, as the player wants it; small pictures keep their size.</summary>
    int Shrink
    {
        get
        {
            var times = 0;
            var wanted = Quality.TextureHalvings;
            // numbers can't be packed, and no window that a processor fills is so large that one would miss something
            if (Gpu.Software && Linear && Math.Min(Width, Height) >= Gpu.Large) wanted = Math.Max(wanted, 1);
            while (MipMaps && times < wanted && Math.Max(Width, Height) >> times > LeastHalved) times++;
            return times;
        }
    }

    /// <summary>The GPU doesn't have it yet, or not as it is now.</summary>
    internal virtual bool Waits => uploaded != Version;

    /// <summary>
    /// The GL texture, brought up to date; for drawing thread only. Colours come out of the sampler as linear light:
    /// who draws straight to the window encodes them again.
    /// </summary>
    internal virtual uint Handle
    {
        get
        {
            if (Waits || (room.Halved != Shrink && MayResend())) Upload();
            if (sampled != (Repeats, Filter, AnisotropyNow)) SetSampling();
            return handle;
        }
    }

    int AnisotropyNow => Math.Min(Anisotropy, Quality.Anisotropy);

    bool MayResend()
    {
        if (resent.Frame != Time.FrameCount) resent = (Time.FrameCount, 0);
        if (resent.Pixels > MostResent) return false;
        resent.Pixels += Width * Height;
        return true;
    }

    static readonly ushort[] lightOf = [.. Enumerable.Range(0, 256)
        .Select(static shade => (ushort)MathF.Round(new Color(shade / 255f, 0, 0).ToLinear().X * ushort.MaxValue))];
    static readonly byte[] shadeOf = [.. Enumerable.Range(0, ushort.MaxValue + 1)
        .Select(static light => (byte)MathF.Round(Color.OfLinear(new Vector4(light / (float)ushort.MaxValue)).R * 255))];

    /// <summary>Itself, then each time half as wide and high, down to a single pixel.</summary>
    internal IEnumerable<(byte[] Pixels, int Width, int Height)> Levels() => Levels(Pixels);

    IEnumerable<(byte[] Pixels, int Width, int Height)> Levels(byte[] pixels)
    {
        var (width, height) = (Width, Height);
        yield return (pixels, width, height);
        while (MipMaps && Math.Max(width, height) > 1)
        {
            pixels = Halved(pixels, width, height);
            (width, height) = (Math.Max(width / 2, 1), Math.Max(height / 2, 1));
            yield return (pixels, width, height);
        }
    }

    /// <summary>A copy of its pixels, each side halved so many times.</summary>
    public byte[] Smaller(int halvings) => halvings == 0 ? [.. Pixels] : Levels().ElementAt(halvings).Pixels;

    /// <summary>The GPU gets it so. What code paints isn't worth the time.</summary>
    internal bool IsPacked => Gpu.Packs && Read && Version == 0 && Packing.Suits(this) && Math.Min(Width, Height) >= Gpu.PacksFrom;

    /// <summary>The GPU has it among others: see <see cref="Fabrics"/>.</summary>
    internal bool Piled { get; set; }

    /// <summary>What the GPU gets of it.</summary>
    /// <param name="Kept">Pixels among them that belong to the picture itself; the others are used again.</param>
    sealed record Shipment(List<(byte[] Data, int Width, int Height)> Levels, byte[]? Kept, bool Packed, bool Among, int Version)
    {
        public bool Suits(Texture picture, bool packed, bool among) => (Packed, Among, Version) == (packed, among, picture.Version)
            && (among || Levels.Count > picture.Shrink);
    }

    Shipment? ready;

    /// <summary>Another thread did all that <see cref="MakeReady"/> can.</summary>
    internal bool IsReady(bool? among) => ready?.Suits(this, among ?? IsPacked, among != null) == true;

    Shipment Ship(bool packed, bool among)
    {
        var version = Version;
        // only what nobody can read again stays with the picture
        var kept = packed ? null : Read && Painted == null ? pixels : Pixels;
        // a GPU makes the smaller ones faster than we do, but not among others
        var enough = Gpu.Software || among ? int.MaxValue : Shrink + 1;
        return new(packed ? Packing.LevelsOf(this) : [.. Levels(kept ?? TextureFile.PixelsOf(this)).Take(enough)], kept, packed, among,
            version);
    }

    /// <summary>
    /// On any thread, before it is sent: reads it and makes what the GPU wants. The thread that draws has better things to do.
    /// </summary>
    /// <param name="among">Others, and packed or not; none: by itself.</param>
    internal void MakeReady(bool? among)
    {
        var packed = among ?? IsPacked;
        // many things show the same picture
        lock (shipping)
        {
            if (!Wanted() || IsReady(among)) return;
            ready = Ship(packed, among != null);
        }
        // somebody sent it meanwhile
        if (!Wanted()) ready = null;

        bool Wanted() => among == null ? Waits : !Piled;
    }

    readonly Lock shipping = new();

    /// <summary>Somebody else had sent it already.</summary>
    internal void Unready()
    {
        ready = null;
        LetGo();
    }

    /// <summary>What was made ready is handed out once, and each level only until the next.</summary>
    internal IEnumerable<(byte[] Data, int Width, int Height)> TakeLevels(bool packed, bool among = false)
    {
        var shipment = ready is { } made && made.Suits(this, packed, among) ? made : Ship(packed, among);
        ready = null;
        foreach (var level in shipment.Levels)
        {
            yield return level;
            if (level.Data != shipment.Kept) Sheets.Give(level.Data);
        }
    }

    /// <summary>Four pixels become one: colours by the light that they send, numbers as they are.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    byte[] Halved(byte[] pixels, int width, int height)
    {
        var across = Math.Max(width / 2, 1);
        var up = Math.Max(height / 2, 1);
        var colors = Linear ? 0 : 3;
        var half = Sheets.Take(across * up * Channels);
        var right = width > 1 ? Channels : 0;
        var above = height > 1 ? width * Channels : 0;
        for (var y = 0; y < up; y++)
            for (var x = 0; x < across; x++)
                for (var channel = 0; channel < Channels; channel++)
                {
                    var at = (y * 2 * width + x * 2) * Channels + channel;
                    var (a, b) = (pixels[at], pixels[at + right]);
                    var (c, d) = (pixels[at + above], pixels[at + right + above]);
                    half[(y * across + x) * Channels + channel] = channel < colors
                        ? shadeOf[(lightOf[a] + lightOf[b] + lightOf[c] + lightOf[d]) / 4] : (byte)((a + b + c + d + 2) / 4);
                }
        return half;
    }

    /// <summary>Pixels that go to the GPU in one go while somebody has time: more would be felt.</summary>
    const int PartPixels = 1 << 18;

    IEnumerator<int>? sending;

    /// <summary>Gives the GPU a part of it; it is there when it no longer <see cref="Waits"/>.</summary>
    internal bool SendPart()
    {
        using var piece = Delays.Of(this);
        var gl = Window.GL;
        if (handle == 0) handle = gl.GenTexture();
        gl.ActiveTexture(Gpu.Scratch);
        gl.BindTexture(TextureTarget.Texture2D, handle);
        gl.PixelStore(PixelStoreParameter.UnpackAlignment, 1);
        sending ??= Parts().GetEnumerator();
        if (sending.MoveNext()) return true;
        sending = null;
        return false;
    }

    void Upload()
    {
        while (SendPart()) { }
    }

    /// <summary>Pixels of a picture that fills a screen: to send it at once would be felt.</summary>
    const int ScreenPixels = 1 << 20;

    /// <summary>A screen shows it from now on. Large ones from files are a few frames late, but not in pictures that are kept.</summary>
    internal bool IsHere => uploaded >= 0 || !Read || Width * Height < ScreenPixels || (Pictures.Asked ? IsRead() : Approach());

    /// <summary>Whoever draws it now sends the rest in one go.</summary>
    bool IsRead()
    {
        reading?.Wait();
        return true;
    }

    Task? reading;

    /// <summary>Brings it a little nearer to the GPU: another thread reads it, then it is sent in parts. True: it is there.</summary>
    internal bool Approach()
    {
        if (!Waits) return true;
        reading ??= Task.Run(() => MakeReady(among: null));
        if (!reading.IsCompleted) return false;
        SendPart();
        if (Waits) return false;
        reading = null;
        return true;
    }

    IEnumerable<int> Parts()
    {
        var gl = Window.GL;
        var version = Version;
        var packed = IsPacked;
        MakeRoom(Shrink, packed ? Packing.Format : Linear ? InternalFormat.Rgba8 : InternalFormat.Srgb8Alpha8);
        var level = -1;
        foreach (var (pixels, width, height) in TakeLevels(packed).Skip(room.Halved))
        {
            level++;
            if (packed)
            {
                gl.CompressedTexSubImage2D<byte>(TextureTarget.Texture2D, level, 0, 0, (uint)width, (uint)height, Packing.Format,
                    (uint)pixels.Length, pixels);
                continue;
            }
            var rows = Math.Max(PartPixels / width, 1);
            var row = pixels.Length / height;
            for (var from = 0; from < height; from += rows)
            {
                if (rows < height) yield return from;
                var many = Math.Min(rows, height - from);
                gl.TexSubImage2D<byte>(TextureTarget.Texture2D, level, 0, from, (uint)width, (uint)many, PixelFormat.Rgba,
                    PixelType.UnsignedByte, pixels.AsSpan(from * row, many * row));
            }
        }
        if (MipMaps && !Gpu.Software && !packed) gl.GenerateMipmap(TextureTarget.Texture2D);
        uploaded = version;
        sampled = default;
        LetGo();
    }

    /// <summary>For all levels at once: asked for one by one, some drivers move all of it each time.</summary>
    void MakeRoom(int halved, InternalFormat format)
    {
        if (room == (halved, format)) return;
        var gl = Window.GL;
        if (room.Halved >= 0)
        {
            // such room can't be changed
            Gpu.Forget(Gpu.Kind.Texture, handle);
            handle = gl.GenTexture();
            gl.BindTexture(TextureTarget.Texture2D, handle);
        }
        room = (halved, format);
        var (width, height) = (Math.Max(Width >> halved, 1), Math.Max(Height >> halved, 1));
        Hold((long)width * height * Channels * (MipMaps ? 4 : 3) / 3 / (format == Packing.Format ? 4 : 1));
        var levels = MipMaps ? int.Log2(Math.Max(width, height)) + 1 : 1;
        if (Gpu.Stores) gl.TexStorage2D(TextureTarget.Texture2D, (uint)levels, (SizedInternalFormat)format, (uint)width, (uint)height);
        else
            for (var level = 0; level < levels; level++)
                gl.TexImage2D(TextureTarget.Texture2D, level, format, (uint)Math.Max(width >> level, 1), (uint)Math.Max(height >> level, 1),
                    0, PixelFormat.Rgba, PixelType.UnsignedByte, default(ReadOnlySpan<byte>));
    }

    /// <summary>Nobody needs its pixels for now: the GPU has them, or a file.</summary>
    public void LetGo()
    {
        if (Read && Version == 0) pixels = null;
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
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMagFilter,
            (int)(smooth ? TextureMagFilter.Linear : TextureMagFilter.Nearest));
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureWrapS, edge);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureWrapT, edge);
        if (Gpu.MostAnisotropy > 1 && MipMaps)
            gl.TexParameter(TextureTarget.Texture2D, (TextureParameterName)0x84FE, Math.Clamp(AnisotropyNow, 1, Gpu.MostAnisotropy));
        sampled = (Repeats, Filter, AnisotropyNow);
    }

    long bytes;

    private protected void Hold(long now)
    {
        Counters.Hold(textures: now - bytes);
        bytes = now;
    }

    protected override void Freed()
    {
        Hold(0);
        Gpu.Forget(Gpu.Kind.Texture, handle);
        // its scene may hold on to it for long
        pixels = null;
        ready = null;
    }

    /// <summary>What has to be done after it, when the garbage collector took it.</summary>
    internal Action? Leaves()
    {
        if (Dead) return null;
        var name = handle;
        var held = bytes;
        var counted = Counted;
        return () =>
        {
            if (counted) Counters.TextureGone();
            Counters.Hold(textures: -held);
            Gpu.Forget(Gpu.Kind.Texture, name);
        };
    }
}
