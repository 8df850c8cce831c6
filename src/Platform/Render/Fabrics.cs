using Silk.NET.OpenGL;

namespace Lorvex.Platform;

/// <summary>
/// What clothes are cut from, and houses and weapons made of. Pictures of one kind lie one above the other in a single texture, and each
/// place knows the number of the look whose values are its own. So things are drawn in one call although their colours, pictures and tapes
/// differ. Shaders whose head says "shared" can do that.
/// </summary>
static unsafe class Fabrics
{
    /// <summary>Each place has room for as many layers.</summary>
    const int MostPictures = 4;

    // Pixels to each side.
    const int Least = 256;
    const int Most = 1024;

    /// <summary>
    /// Later ones are drawn by themselves, and their pictures are sent once more: a large battle has three thousand.
    /// </summary>
    const int MostLooks = 8192;

    // Room in a pile. Soldiers wear dozens of clothes; of others there are few, and empty layers take memory. Large numbers can't be
    // packed: room for more than two at once would be felt.
    const int Clothes = 16;
    const int Others = 4;
    const int LargeNumbers = 2;

    static int RoomFor(in Kind kind) => kind.Size < Most || kind is { Linear: true, Packed: true } ? Others : kind.Linear ? LargeNumbers
        : piles.Count(static pile => pile.Layers.Length == Clothes) < Wardrobes ? Clothes : Others;

    readonly record struct Kind(int Size, bool Linear, bool Packed);

    /// <summary>Pictures one above the other. When there is no room left, another pile is begun.</summary>
    sealed class Pile(Kind kind)
    {
        public readonly Kind Kind = kind;
        public readonly (Texture? Picture, int Version)[] Layers = new (Texture?, int)[RoomFor(kind)];
        public readonly uint Name = Window.GL.GenTexture();
        public int Anisotropy;
    }

    static readonly List<Pile> piles = [];
    static readonly Dictionary<Look, Pile?[]> shared = [];

    /// <summary>A row for each look: its own values.</summary>
    static readonly GpuTable values = new(ShaderProgram.LookUnit, Shader.MostValues, InternalFormat.Rgba32f, PixelFormat.Rgba,
        PixelType.Float);

    /// <summary>Can its pictures lie among others? A weak machine has those of the world smaller, each by itself.</summary>
    static bool Fits(Texture picture) =>
        picture is not Picture and { MipMaps: true, Repeats: true, Filter: TextureFilter.Smooth }
        && picture.Width == picture.Height && picture.Width is >= Least and <= Most && int.IsPow2(picture.Width)
        && (Quality.TextureHalvings == 0 || IsCloth(picture));

    static bool IsCloth(Texture picture) => picture is { Width: Most, Linear: false };

    /// <summary>There are sixty clothes, and each house has a picture of its wear: also a software driver gets those packed.</summary>
    public static bool Packs(Texture picture) =>
        Gpu.Packs && (Packing.Suits(picture) || Packing.SuitsNumbers(picture)) && (picture.Width == Most || picture.Width >= Gpu.PacksFrom);

    /// <summary>How this material's picture will be sent: none if by itself.</summary>
    public static bool? PackedFor(Material material, Texture picture) => material is { Blend: Blend.Opaque, TwoSided: false }
        && Shader.Find(material.Shader)?.Traits.Contains("shared") == true && Fits(picture) ? Packs(picture) : null;

    public static bool Shares(Look look)
    {
        if (look.Id >= MostLooks || look.Pass != Pass.Opaque || !look.Shader.Traits.Contains("shared")) return false;
        // torn clothes are seen from inside as well, and their pictures are there; those of others lie by themselves
        if (look.TwoSided && Array.Exists(look.TextureList, static picture => picture is { Piled: false })) return false;
        for (var i = 0; i < look.TextureList.Length; i++)
            if ((look.Textures & 1u << i) != 0 && (i >= MostPictures || !Fits(look.TextureList[i]!))) return false;
        return true;
    }

    /// <summary>Lays one of its pictures among the others, which takes a moment when they need more room. False: none is left.</summary>
    public static bool StoreNext(Look look)
    {
        if (look.SharedKnown || !Shares(look)) return false;
        foreach (var picture in look.TextureList)
            if (picture is { Piled: false })
            {
                PlaceOf(picture);
                return true;
            }
        return false;
    }

    /// <summary>The look under which it is drawn together with others; none when it has to be drawn by itself.</summary>
    public static Look? SharedBy(Look look)
    {
        if (!Shares(look)) return null;
        var found = new Pile?[MostPictures];
        var places = Vector4.Zero;
        for (var i = 0; i < MostPictures; i++)
            if ((look.Textures & 1u << i) != 0) (found[i], places[i]) = PlaceOf(look.TextureList[i]!);
        look.Write(Shader.LayerValue, places);
        if (!values.Made) values.Make(MostLooks);
        look.CopyTo(values);

        // drivers need a moment for each program: "switched" ones have a value that is zero where a mask is missing, so one serves all
        var textures = look.Textures;
        if (look.Shader.Traits.Contains("switched") && found[0] is { } first)
            for (var i = 0; i < look.Shader.Textures.Count; i++)
            {
                textures |= 1u << i;
                found[i] ??= first;
            }

        foreach (var (known, theirs) in shared)
            if ((known.Shader, known.Textures, known.TwoSided) == (look.Shader, textures, look.TwoSided) && theirs.SequenceEqual(found))
                return known;
        var together = Look.ForAll(look.Shader, textures, look.TwoSided);
        shared[together] = found;
        return together;
    }

    static (Pile, int) PlaceOf(Texture picture)
    {
        var kind = new Kind(picture.Width, picture.Linear, Packs(picture));
        var free = ((Pile Pile, int Layer)?)null;
        foreach (var pile in piles)
        {
            if (pile.Kind != kind) continue;
            for (var layer = 0; layer < pile.Layers.Length; layer++)
                if (pile.Layers[layer].Picture == picture) return (pile, layer);
                else if (!pile.Layers[layer].Picture) free ??= (pile, layer);
        }
        var place = free ?? (Begin(kind), 0);
        Store(place.Pile, place.Layer, picture);
        return place;
    }

    /// <summary>Piles that the clothes of a battle fill. The few that are left get a small one.</summary>
    const int Wardrobes = 4;

    /// <summary>Makes room for clothes before a battle is got ready: then that would be felt. False: there is enough.</summary>
    public static bool Reserve()
    {
        var kind = new Kind(Most, Linear: false, Gpu.Packs);
        if (Engine.Headless || piles.Count(pile => pile.Kind == kind) > Wardrobes) return false;
        Begin(kind);
        return true;
    }

    static Pile Begin(Kind kind)
    {
        using var piece = Delays.Of("room for cloth");
        var pile = new Pile(kind);
        piles.Add(pile);
        var gl = Window.GL;
        gl.ActiveTexture(Gpu.Scratch);
        gl.BindTexture(TextureTarget.Texture2DArray, pile.Name);
        gl.TexParameter(TextureTarget.Texture2DArray, TextureParameterName.TextureMaxLevel, int.Log2(kind.Size));
        gl.TexParameter(TextureTarget.Texture2DArray, TextureParameterName.TextureMinFilter, (int)TextureMinFilter.LinearMipmapLinear);
        gl.TexParameter(TextureTarget.Texture2DArray, TextureParameterName.TextureMagFilter, (int)TextureMagFilter.Linear);
        if (kind is { Packed: true, Linear: true })
        {
            gl.TexParameter(TextureTarget.Texture2DArray, TextureParameterName.TextureSwizzleG, (int)GLEnum.Alpha);
            gl.TexParameter(TextureTarget.Texture2DArray, TextureParameterName.TextureSwizzleA, (int)GLEnum.One);
        }
        var side = (uint)kind.Size;
        var layers = (uint)pile.Layers.Length;
        Counters.Hold(textures: (long)side * side * layers * 4 * 4 / 3 / (kind.Packed ? 4 : 1));
        var format = kind.Packed ? kind.Linear ? Packing.NumbersFormat : Packing.Format
            : kind.Linear ? InternalFormat.Rgba8 : InternalFormat.Srgb8Alpha8;
        // asked for level by level, some drivers move all of it each time
        if (Gpu.Stores)
            gl.TexStorage3D(TextureTarget.Texture2DArray, (uint)int.Log2(kind.Size) + 1, (SizedInternalFormat)format, side, side, layers);
        else
            for (var level = 0; side >> level > 0; level++)
                gl.TexImage3D(TextureTarget.Texture2DArray, level, format, side >> level, side >> level, layers, 0, PixelFormat.Rgba,
                    PixelType.UnsignedByte, null);
        return pile;
    }

    static void Store(Pile pile, int layer, Texture picture)
    {
        using var piece = Delays.Of(picture);
        pile.Layers[layer] = (picture, picture.Version);
        var gl = Window.GL;
        gl.ActiveTexture(Gpu.Scratch);
        gl.BindTexture(TextureTarget.Texture2DArray, pile.Name);
        gl.PixelStore(PixelStoreParameter.UnpackAlignment, 1);
        var level = 0;
        foreach (var (data, width, height) in picture.TakeLevels(pile.Kind.Packed, among: true))
            if (pile.Kind.Packed) gl.CompressedTexSubImage3D<byte>(TextureTarget.Texture2DArray, level++, 0, 0, layer, (uint)width,
                (uint)height, 1, pile.Kind.Linear ? Packing.NumbersFormat : Packing.Format, (uint)data.Length, data);
            else gl.TexSubImage3D<byte>(TextureTarget.Texture2DArray, level++, 0, 0, layer, (uint)width, (uint)height, 1, PixelFormat.Rgba,
                PixelType.UnsignedByte, data);
        picture.Piled = true;
        picture.LetGo();
    }

    /// <summary>What a driver compiles anew for.</summary>
    public static void AddKinds(Look together, ref HashCode kinds)
    {
        foreach (var pile in shared[together]) kinds.Add(pile?.Kind);
    }

    /// <summary>The pictures of what is drawn next, and the values of all looks.</summary>
    public static void Bind(Look together)
    {
        var gl = Window.GL;
        var mine = shared[together];
        for (var i = 0; i < MostPictures; i++)
        {
            if (mine[i] is not { } pile) continue;
            for (var layer = 0; layer < pile.Layers.Length; layer++)
                if (pile.Layers[layer] is var (picture, version) && picture && picture.Version != version) Store(pile, layer, picture);
            gl.ActiveTexture(TextureUnit.Texture0 + i);
            gl.BindTexture(TextureTarget.Texture2DArray, pile.Name);
            if (Gpu.MostAnisotropy <= 1 || pile.Anisotropy == Quality.Anisotropy) continue;
            pile.Anisotropy = Quality.Anisotropy;
            gl.TexParameter(TextureTarget.Texture2DArray, (TextureParameterName)0x84FE, Math.Clamp(pile.Anisotropy, 1, Gpu.MostAnisotropy));
        }
        values.Bind();
    }
}
