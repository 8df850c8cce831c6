using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Lorvex.Platform;

/// <summary>In this order things are drawn.</summary>
enum Pass { Opaque, CutOut, Fade }

/// <summary>
/// A material as the GPU wants it. Materials with equal values share one, so that a thousand small pieces with materials
/// of their own are still drawn together. What wasn't drawn for a while makes room for others.
/// </summary>
sealed unsafe partial class Look
{
    const int SlotBytes = Shader.MostValues * 16;
    const int RestSeconds = 5;

    static readonly Dictionary<Int128, Look> byContent = [];

    /// <summary>By number.</summary>
    static readonly List<Look> all = [];

    static readonly Stack<int> free = [];
    static uint buffer;
    static int room;
    static readonly Vector4[] values = new Vector4[Shader.MostValues];

    public readonly int Id;
    public Shader Shader = null!;
    public Pass Pass;
    public bool TwoSided;
    public int Queue;

    /// <summary>It lies on what is solid, or fades into it.</summary>
    public bool Projected, Soft;

    /// <summary>It reaches as far as the eye, and most things stand before it.</summary>
    public bool Land;

    /// <summary>Its shader wants to know how far away the solid things behind it are.</summary>
    public bool AsksDepth => Projected || (Soft && Quality.SoftParticles);
    public uint Textures;
    public Texture?[] TextureList = [];
    Int128 content;
    double lastUsed;
    Look? shared;
    int sharedFor = -1;

    /// <summary>Its pictures lie with the others.</summary>
    public bool SharedKnown => sharedFor == Quality.TextureHalvings;

    Look(int id) => Id = id;

    /// <summary>False for good once its place was given away: whoever still holds it must ask anew.</summary>
    public bool Alive { get; private set; } = true;

    public void Touch() => lastUsed = Time.Unscaled;

    /// <summary>Stands for many: each place says whose values and pictures it has.</summary>
    public bool ManyInOne { get; private set; }

    /// <summary>What its shadow is drawn with: where the wind doesn't bend it, that of the bare shape.</summary>
    public Look OfShadow => Pass != Pass.Opaque || Shader.Traits.Contains("bent") ? this : TwoSided ? Material.Sheet.Look
        : Material.Plain.Look;

    /// <summary>Things with this look are drawn under that one; none: by themselves.</summary>
    public Look? Shared
    {
        get
        {
            if (SharedKnown) return shared;
            var began = Time.Real;
            shared = Fabrics.SharedBy(this);
            sharedFor = Quality.TextureHalvings;
            Rehearsal.Spend(began);
            return shared;
        }
    }

    /// <summary>One that stands for all of a shader with the same textures. It stays.</summary>
    public static Look ForAll(Shader shader, uint textures, bool twoSided)
    {
        var look = New();
        look.Shader = shader;
        look.Textures = textures;
        look.TwoSided = twoSided;
        look.ManyInOne = true;
        return look;
    }

    /// <summary>Sets one of its values on the GPU.</summary>
    public void Write(int place, Vector4 value)
    {
        Window.GL.BindBuffer(BufferTargetARB.UniformBuffer, buffer);
        Window.GL.BufferSubData<Vector4>(BufferTargetARB.UniformBuffer, Id * SlotBytes + place * 16, [value]);
    }

    /// <summary>A row of it gets all its values.</summary>
    public void CopyTo(GpuTable table) => table.SetRow(Id, buffer, Id * SlotBytes);

    public ShaderProgram Program(bool forShadow) =>
        Shader.Program(Textures, (Pass == Pass.CutOut ? Need.CutOut : 0) | (Pass == Pass.Fade ? Need.Fade : 0)
            | (forShadow ? Need.Depth : AsksDepth ? Need.Behind : 0) | (ManyInOne ? Need.Shared : 0));

    public static Look Of(Material material, Overrides? overrides, Shader? replacement)
    {
        var shader = Shader.Find(material.Shader);
        if (shader == null)
        {
            Log.WarnOnce($"there is no shader \"{material.Shader}\" ({material.Name})");
            shader = Shader.Find("Hidden/Missing")!;
        }

        if (replacement != null) shader = shader.SeenThrough(replacement);

        // the content decides: the same values under the same shader are the same look
        var hash = new ContentHash();
        hash.Add(shader.Name.GetHashCode());
        hash.Add((material.Queue << 3) + (int)material.Blend * 2 + (material.TwoSided ? 1 : 0));
        for (var i = 0; i < shader.Properties.Count; i++)
        {
            var property = shader.Properties[i];
            var value = overrides?.Find(property.Name) ?? material.Get(property.Name, property.Usual);
            if (property.Kind == "color") value = Color.Of(value).ToLinear();
            if (property.Part < 0) values[property.Place] = value;
            else values[property.Place][property.Part] = value.X;
            hash.Add(value);
        }
        foreach (var name in shader.Textures)
        {
            var texture = overrides?.FindTexture(name) ?? material.GetTexture(name);
            hash.Add(texture ? texture.Id : 0);
        }
        if (byContent.TryGetValue(hash.Value, out var look)) return look;

        look = New();
        look.content = hash.Value;
        look.Touch();
        look.Shader = shader;
        look.TwoSided = material.TwoSided || shader.Traits.Contains("twosided");
        look.Pass = shader.Traits.Contains("fade") || material.Blend == Blend.Fade ? Pass.Fade : material.Blend == Blend.CutOut
            ? Pass.CutOut : Pass.Opaque;
        look.Projected = shader.Traits.Contains("projected");
        look.Soft = shader.Traits.Contains("soft");
        // what lies on the ground lies under all smoke
        look.Queue = look.Projected ? 0 : material.Queue;
        look.Land = look.Pass == Pass.Opaque && shader.Traits.Contains("land");
        look.TextureList = new Texture?[shader.Textures.Count];
        for (var i = 0; i < shader.Textures.Count; i++)
        {
            var texture = overrides?.FindTexture(shader.Textures[i]) ?? material.GetTexture(shader.Textures[i]);
            look.TextureList[i] = texture;
            if (texture) look.Textures |= 1u << i;
        }
        byContent[hash.Value] = look;

        if (look.Id >= room) Grow();
        var gl = Window.GL;
        gl.BindBuffer(BufferTargetARB.UniformBuffer, buffer);
        gl.BufferSubData<Vector4>(BufferTargetARB.UniformBuffer, look.Id * SlotBytes,
            values.AsSpan(0, Math.Max(1, shader.ValueCount)));
        return look;
    }

    static Look New()
    {
        if (!free.TryPop(out var id))
        {
            id = all.Count;
            all.Add(null!);
        }
        return all[id] = new Look(id);
    }

    static void Grow()
    {
        var old = room;
        room = Math.Max(256, room * 2);
        buffer = Gpu.Larger(buffer, (long)old * SlotBytes, (long)room * SlotBytes, BufferUsageARB.DynamicDraw);
    }

    /// <summary>Its values and textures for the next draw.</summary>
    public void Bind()
    {
        if (ManyInOne)
        {
            Fabrics.Bind(this);
            return;
        }
        var gl = Window.GL;
        gl.BindBufferRange(BufferTargetARB.UniformBuffer, 1, buffer, Id * SlotBytes, SlotBytes);
        for (var i = 0; i < Shader.Textures.Count; i++)
        {
            if ((Textures & 1u << i) == 0 || TextureList[i] is not { } texture) continue;
            var handle = texture.Handle;
            gl.ActiveTexture(TextureUnit.Texture0 + i);
            gl.BindTexture(TextureTarget.Texture2D, handle);
        }
    }

    /// <summary>Now and then.</summary>
    public static void Sweep() => Drop(static look => Time.Unscaled - look.lastUsed > RestSeconds);

    /// <summary>Materials may still name textures that were thrown away: they look as if they had none.</summary>
    public static void DropTextureless() =>
        Drop(static look => Array.Exists(look.TextureList, static texture => texture is { Dead: true }));

    static void Drop(Predicate<Look> unwanted)
    {
        foreach (var look in all)
        {
            if (!look.Alive || look.ManyInOne || !unwanted(look)) continue;
            look.Alive = false;
            byContent.Remove(look.content);
            free.Push(look.Id);
        }
    }

    struct ContentHash
    {
        ulong a = 0x9E3779B97F4A7C15, b = 0xC2B2AE3D27D4EB4F;

        public ContentHash() { }

        public void Add(int value)
        {
            a = (a ^ (uint)value) * 0x100000001B3 + 0x9E37;
            a ^= a >> 29;
            b = (b + (uint)value) * 0xD6E8FEB86659FD93;
            b ^= b >> 32;
        }

        public void Add(Vector4 value)
        {
            Add(BitConverter.SingleToInt32Bits(value.X));
            Add(BitConverter.SingleToInt32Bits(value.Y));
            Add(BitConverter.SingleToInt32Bits(value.Z));
            Add(BitConverter.SingleToInt32Bits(value.W));
        }

        public readonly Int128 Value => new(a, b);
    }
}

public enum Blend { Opaque, CutOut, Fade }

public sealed partial class Material
{
    Look? look, replacedLook;
    int lookVersion = -1, replacedVersion = -1;
    Shader? replacedBy;

    /// <summary>Solid, with holes where alpha lies below "_Cutoff", or see-through.</summary>
    public Blend Blend
    {
        get;
        set
        {
            field = value;
            Version++;
        }
    }

    /// <summary>Leaves, nets, sheets: seen from behind as well.</summary>
    public bool TwoSided
    {
        get;
        set
        {
            field = value;
            Version++;
        }
    }

    /// <summary>See-through ones with higher numbers are drawn later, whatever the distance.</summary>
    public int Queue
    {
        get;
        set
        {
            field = value;
            Version++;
        }
    } = 3000;

    /// <summary>How the picture lies on the surface: repeats, and where it begins. Tracks and belts move by it.</summary>
    public Vector2 TextureScale
    {
        get => Get("_MainTex_ST", new Vector4(1, 1, 0, 0)) is var place ? new Vector2(place.X, place.Y) : default;
        set => Set("_MainTex_ST", new Vector4(value, TextureOffset.X, TextureOffset.Y));
    }

    public Vector2 TextureOffset
    {
        get => Get("_MainTex_ST", new Vector4(1, 1, 0, 0)) is var place ? new Vector2(place.Z, place.W) : default;
        set => Set("_MainTex_ST", new Vector4(TextureScale.X, TextureScale.Y, value.X, value.Y));
    }

    /// <summary>Works on their pictures, on all cores and any thread, so that <see cref="Prepare"/> has less to do.</summary>
    public static void MakeReady(IEnumerable<Material> materials) =>
        Parallel.ForEach(PicturesOf(materials), static one => one.Picture.MakeReady(one.Packed));

    /// <summary>After they were prepared: nobody may keep what wasn't needed.</summary>
    public static void Unready(IEnumerable<Material> materials)
    {
        foreach (var (picture, _) in PicturesOf(materials)) picture.Unready();
    }

    static IEnumerable<(Texture Picture, bool? Packed)> PicturesOf(IEnumerable<Material> materials) =>
        materials.Where(static material => material).SelectMany(static material => material.Textures.Values.OfType<Texture>()
            .Where(static picture => picture).Select(picture => (picture, Fabrics.PackedFor(material, picture)))).Distinct();

    /// <inheritdoc cref="Fabrics.Reserve"/>
    public static bool ReserveClothes() => Fabrics.Reserve();

    /// <summary>
    /// Does one of the things that its first picture would have to wait for: sends a texture, or compiles a shader and draws with
    /// it once. False: nothing is left.
    /// </summary>
    public bool Prepare() => !Engine.Headless && Platform.Shader.Find(Shader) != null
        && (Fabrics.StoreNext(Look) || Renderer.Prepare(Look.Shared ?? Look));

    internal Look Look
    {
        get
        {
            if (look is not { Alive: true } || lookVersion != Version)
            {
                look = Look.Of(this, null, null);
                lookVersion = Version;
            }
            return look;
        }
    }

    internal Look LookThrough(Shader? eyes)
    {
        if (eyes == null) return Look;
        if (replacedLook is not { Alive: true } || replacedVersion != Version || replacedBy != eyes)
        {
            replacedLook = Look.Of(this, null, eyes);
            replacedVersion = Version;
            replacedBy = eyes;
        }
        return replacedLook;
    }
}

/// <summary>Values of one renderer that go before its materials': body heat, mud, a number plate.</summary>
public sealed class Overrides
{
    readonly Dictionary<string, Vector4> values = [];
    readonly Dictionary<string, Texture?> textures = [];
    readonly Dictionary<(Material, Shader?), (int Version, int Own, Look Look)> looks = [];
    int version;

    public void Set(string name, float value) => Set(name, new Vector4(value, 0, 0, 0));
    public void Set(string name, Color value) => Set(name, value.ToVector());

    public void Set(string name, Vector4 value)
    {
        ref var held = ref CollectionsMarshal.GetValueRefOrAddDefault(values, name, out var had);
        if (had && held == value) return;
        held = value;
        version++;
    }

    public void Set(string name, Texture? value)
    {
        textures[name] = value;
        version++;
    }

    public Vector4? Find(string name) => values.TryGetValue(name, out var value) ? value : null;
    public Texture? FindTexture(string name) => textures.GetValueOrDefault(name);

    internal Look LookOf(Material material, Shader? eyes)
    {
        if (looks.TryGetValue((material, eyes), out var held) && held.Version == material.Version && held.Own == version
            && held.Look.Alive) return held.Look;
        var look = Look.Of(material, this, eyes);
        looks[(material, eyes)] = (material.Version, version, look);
        return look;
    }
}
