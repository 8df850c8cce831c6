namespace Lorvex.Platform;

/// <summary>
/// A shader by name and the values it draws with, by the names that the shader knows: "_Color", "_MainTex", "_BumpMap",
/// "_Metallic", "_Glossiness" ... Shared by whoever uses it; copy it to change one renderer's.
/// </summary>
public sealed partial class Material : Asset
{
    readonly Dictionary<string, Vector4> values = [];
    readonly Dictionary<string, Texture?> textures = [];

    public Material(string shader) => Shader = shader;

    /// <summary>For pieces without one.</summary>
    internal static Material Plain
    {
        get
        {
            if (!plain) plain = (Material)new Material("Standard").Keep();
            return plain;
        }
    }

    /// <summary>The same, seen from both sides.</summary>
    internal static Material Sheet
    {
        get
        {
            if (!sheet) sheet = (Material)new Material("Standard") { TwoSided = true }.Keep();
            return sheet;
        }
    }

    static Material? plain, sheet;

    public string Shader { get; set; }

    public Color Color
    {
        get => Color.Of(Get("_Color", Vector4.One));
        set => Set("_Color", value);
    }

    public Texture? Texture
    {
        get => GetTexture("_MainTex");
        set => Set("_MainTex", value);
    }

    public bool Has(string name) => values.ContainsKey(name) || textures.ContainsKey(name);

    public void Set(string name, float value) => Set(name, new Vector4(value, 0, 0, 0));
    public void Set(string name, Color value) => Set(name, value.ToVector());

    public void Set(string name, Vector4 value)
    {
        values[name] = value;
        Version++;
    }

    public void Set(string name, Texture? value)
    {
        textures[name] = value;
        Version++;
    }

    public float GetFloat(string name, float fallback = 0) => values.TryGetValue(name, out var value) ? value.X : fallback;
    public Vector4 Get(string name, Vector4 fallback = default) => values.GetValueOrDefault(name, fallback);
    public Texture? GetTexture(string name) => textures.GetValueOrDefault(name);

    internal IReadOnlyDictionary<string, Vector4> Values => values;
    internal IReadOnlyDictionary<string, Texture?> Textures => textures;

    public int Version { get; private set; }

    public Material Copy()
    {
        var copy = new Material(Shader) { Name = Name, Blend = Blend, TwoSided = TwoSided, Queue = Queue };
        foreach (var (name, value) in values) copy.values[name] = value;
        foreach (var (name, value) in textures) copy.textures[name] = value;
        return copy;
    }
}
