namespace Lorvex;

/// <summary>The look of every screen: colours, fonts, and the shapes that panels are cut in.</summary>
public static class LXUiSkin
{
    public static readonly Color
        Bg = new(0.059f, 0.071f, 0.051f, 0.96f),
        Panel = new(0.090f, 0.106f, 0.078f, 0.94f),
        PanelLight = new(0.130f, 0.152f, 0.112f, 0.96f),
        PanelHover = new(0.200f, 0.240f, 0.150f, 0.97f),
        Line = new(0.165f, 0.192f, 0.137f),
        Text = new(0.914f, 0.925f, 0.890f),
        Muted = new(0.604f, 0.639f, 0.569f),
        Accent = new(0.530f, 0.670f, 0.280f),
        Olive = new(0.435f, 0.560f, 0.227f),
        Sand = new(0.790f, 0.725f, 0.560f),

        // behind a page that lies over the menu: its buttons would else stick out on all sides
        OverMenu = new(0.02f, 0.025f, 0.018f, 0.88f),

        // letters on what is bright
        Ink = new(0.06f, 0.07f, 0.05f),

        UA = new(0.230f, 0.510f, 0.965f),
        RU = new(0.900f, 0.282f, 0.302f);

    // ---- fonts; signs that they lack, Thai ones too, come from the next face that has them ----

    public static Font Font => medium ??= Load("Oswald-Medium");
    public static Font FontBold => semiBold ??= Load("Oswald-SemiBold");

    static Font? medium, semiBold;

    static Font Load(string name) => Resources.Get<Font>("Lorvex/Fonts/" + name) ?? Font.Default;

    /// <summary>From now on controls without a style of their own look like the game.</summary>
    public static void Apply()
    {
        if (!Engine.Headless) Skin.Font = FontBold;
    }

    // ---- shapes: white, for the colour of whoever shows them ----

    static readonly Dictionary<(int Size, int Cut), Sprite> shapes = [];

    /// <summary>A panel whose lower left and upper right corners are cut off, the others only a little.</summary>
    public static Sprite Chamfer(int size = 64, int cut = 12) => shapes.TryGetValue((size, cut), out var known) && known
        ? known : MakeChamfer(size, cut);

    static Sprite MakeChamfer(int size, int cut) => Shape("LX chamfer", size, cut, cut + 2, (x, y) =>
    {
        var (right, top) = (size - x, size - y);
        var corners = MathF.Min(MathF.Min(x + y, right + top) - cut, MathF.Min(x + top, right + y) - 0.35f * cut);
        return MathF.Min(MathF.Min(MathF.Min(x, right), MathF.Min(y, top)), 0.7071f * corners);
    });

    public static Sprite Circle => Shape("LX circle", 128, 0, default, static (x, y) => 63 - Vector2.Distance(new(x, y), new(64)));

    /// <summary>Drawn once: so much of each pixel is covered, counted from the lower left.</summary>
    static Sprite Shape(string name, int size, int cut, Edges border, Func<float, float, float> coverage)
    {
        if (shapes.TryGetValue((size, cut), out var known) && known) return known;
        return shapes[(size, cut)] = Draw(name, size, size, border, coverage);
    }

    internal static Sprite Draw(string name, int width, int height, Edges border, Func<float, float, float> coverage)
    {
        var texture = new Texture(width, height) { Name = name, MipMaps = false, Repeats = false };
        Array.Fill(texture.Pixels, (byte)255);
        for (var y = 0; y < height; y++)
            for (var x = 0; x < width; x++)
                texture.Pixels[(y * width + x) * 4 + 3] = (byte)(255 * Math.Clamp(coverage(x + 0.5f, y + 0.5f), 0, 1));
        texture.Keep();
        return (Sprite)new Sprite(texture, border) { Name = name }.Keep();
    }
}
