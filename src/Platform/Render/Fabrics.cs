using Silk.NET.OpenGL;

namespace Lorvex.Platform;

/// <summary>
/// What soldiers' clothes are cut from. The pictures of all of them lie one above the other in a single texture, and each
/// bent corner knows the number of the look whose values are its own. So pieces are drawn in one call although their colours,
/// pictures and tapes differ. Shaders whose head says "worn" can do that.
/// </summary>
static unsafe class Fabrics
{
    /// <summary>Pixels to each side. Pieces with pictures of other sizes are drawn by themselves.</summary>
    const int Size = 1024;

    /// <summary>Down to a single pixel.</summary>
    const int Levels = 11;

    /// <summary>Every driver can read the values of so many looks.</summary>
    const int MostLooks = 65536 / Shader.MostValues;

    static readonly List<(Texture Texture, int Version)> layers = [];
    static readonly Dictionary<(Shader, uint), Look> shared = [];
    static uint pictures, values;
    static int room;

    /// <summary>The look under which it is drawn together with others; none when it has to be drawn by itself.</summary>
    public static Look? SharedBy(Look look)
    {
        if (look.Id >= MostLooks || look.Pass != Pass.Opaque || look.TwoSided || !look.Shader.Traits.Contains("worn")) return null;
        var places = Vector4.Zero;
        for (var i = 0; i < look.Shader.Textures.Count; i++)
        {
            if ((look.Textures & 1u << i) == 0) continue;
            var picture = look.TextureList[i]!;
            if (i > 3 || !Fits(picture)) return null;
            places[i] = LayerOf(picture);
        }
        look.Write(Shader.LayerValue, places);
        // drivers need a moment for each program: "switched" ones have a value that is zero where a mask is missing, so one serves all
        var textures = look.Shader.Traits.Contains("switched") && (look.Textures & 1) != 0 ? (1u << look.Shader.Textures.Count) - 1
            : look.Textures;
        if (!shared.TryGetValue((look.Shader, textures), out var together)) shared[(look.Shader, textures)] = together =
            Look.ForAll(look.Shader, textures);
        return together;
    }

    static bool Fits(Texture picture) => picture is not Picture and { Width: Size, Height: Size, Single: false, Linear: false,
        MipMaps: true, Repeats: true };

    /// <summary>Sixty of them: also a software driver gets these packed.</summary>
    public static bool Packs(Texture picture) => Gpu.Packs && Fits(picture);

    static int LayerOf(Texture picture)
    {
        var layer = layers.FindIndex(one => one.Texture == picture);
        if (layer >= 0) return layer;
        layer = layers.FindIndex(one => !one.Texture);
        if (layer < 0)
        {
            layer = layers.Count;
            layers.Add(default);
        }
        layers[layer] = (picture, picture.Version);
        if (layers.Count > room) Grow();
        Store(layer);
        return layer;
    }

    /// <summary>A battle needs about 60, empty ones cost next to nothing; each time that there is no room left, all have to move.</summary>
    const int More = 64;

    /// <summary>Makes room for some more. A layer takes 5.6 MB, or 1.4 where the GPU packs them.</summary>
    static void Grow()
    {
        using var piece = Delays.Of("room for cloth");
        var gl = Window.GL;
        var (old, before) = (pictures, room);
        room += More;
        pictures = gl.GenTexture();
        gl.ActiveTexture(Gpu.Scratch);
        gl.BindTexture(TextureTarget.Texture2DArray, pictures);
        gl.TexParameter(TextureTarget.Texture2DArray, TextureParameterName.TextureMaxLevel, Levels - 1);
        gl.TexParameter(TextureTarget.Texture2DArray, TextureParameterName.TextureMinFilter, (int)TextureMinFilter.LinearMipmapLinear);
        gl.TexParameter(TextureTarget.Texture2DArray, TextureParameterName.TextureMagFilter, (int)TextureMagFilter.Linear);
        if (Gpu.MostAnisotropy > 1) gl.TexParameter(TextureTarget.Texture2DArray, (TextureParameterName)0x84FE,
            Math.Clamp(8, 1, Gpu.MostAnisotropy));
        for (var level = 0; level < Levels; level++)
            gl.TexImage3D(TextureTarget.Texture2DArray, level, Gpu.Packs ? Packing.Format : InternalFormat.Srgb8Alpha8,
                (uint)(Size >> level), (uint)(Size >> level), (uint)room, 0, PixelFormat.Rgba, PixelType.UnsignedByte, null);
        if (old == 0) return;

        // the GPU has the others already
        if (Gpu.Packs) Repack(old, before);
        else Redraw(old, before);
        gl.DeleteTexture(old);
    }

    /// <summary>Nothing can be drawn into packed pictures: they come back and go there again.</summary>
    static void Repack(uint old, int count)
    {
        var gl = Window.GL;
        for (var level = 0; level < Levels; level++)
        {
            var size = Size >> level;
            var packed = new byte[Packing.Length(size, size) * count];
            gl.BindTexture(TextureTarget.Texture2DArray, old);
            fixed (byte* first = packed) gl.GetCompressedTexImage(TextureTarget.Texture2DArray, level, first);
            gl.BindTexture(TextureTarget.Texture2DArray, pictures);
            gl.CompressedTexSubImage3D<byte>(TextureTarget.Texture2DArray, level, 0, 0, 0, (uint)size, (uint)size, (uint)count, Packing.Format,
                (uint)packed.Length, packed);
        }
    }

    static void Redraw(uint old, int count)
    {
        var gl = Window.GL;
        var from = gl.GenFramebuffer();
        gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, from);
        for (var layer = 0; layer < count; layer++)
            for (var level = 0; level < Levels; level++)
            {
                gl.FramebufferTextureLayer(FramebufferTarget.ReadFramebuffer, FramebufferAttachment.ColorAttachment0, old, level, layer);
                gl.CopyTexSubImage3D(TextureTarget.Texture2DArray, level, 0, 0, layer, 0, 0, (uint)(Size >> level), (uint)(Size >> level));
            }
        gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, 0);
        gl.DeleteFramebuffer(from);
    }

    static void Store(int layer)
    {
        using var piece = Delays.Of(layers[layer].Texture);
        var gl = Window.GL;
        gl.ActiveTexture(Gpu.Scratch);
        gl.BindTexture(TextureTarget.Texture2DArray, pictures);
        gl.PixelStore(PixelStoreParameter.UnpackAlignment, 1);
        var level = 0;
        foreach (var (data, width, height) in layers[layer].Texture.TakeLevels(Gpu.Packs))
            if (Gpu.Packs) gl.CompressedTexSubImage3D<byte>(TextureTarget.Texture2DArray, level++, 0, 0, layer, (uint)width, (uint)height, 1,
                Packing.Format, (uint)data.Length, data);
            else gl.TexSubImage3D<byte>(TextureTarget.Texture2DArray, level++, 0, 0, layer, (uint)width, (uint)height, 1, PixelFormat.Rgba,
                PixelType.UnsignedByte, data);
        layers[layer].Texture.LetGo();
    }

    public static void Bind(uint looks)
    {
        for (var layer = 0; layer < layers.Count; layer++)
        {
            var (picture, version) = layers[layer];
            if (!picture || picture.Version == version) continue;
            layers[layer] = (picture, picture.Version);
            Store(layer);
        }
        var gl = Window.GL;
        if (values == 0) values = gl.GenTexture();
        gl.ActiveTexture(TextureUnit.Texture0 + ShaderProgram.FabricUnit);
        gl.BindTexture(TextureTarget.Texture2DArray, pictures);
        gl.ActiveTexture(TextureUnit.Texture0 + ShaderProgram.LookUnit);
        gl.BindTexture(TextureTarget.TextureBuffer, values);
        gl.TexBuffer(TextureTarget.TextureBuffer, SizedInternalFormat.Rgba32f, looks);
    }
}
