namespace Lorvex.Platform;

public enum Align { UpperLeft, UpperCenter, UpperRight, MiddleLeft, MiddleCenter, MiddleRight, LowerLeft, LowerCenter, LowerRight }

/// <summary>What changes while a control is pointed at, pressed or chosen.</summary>
public readonly record struct Shade(Color Text, Color Back = default, Sprite? Image = null);

/// <summary>
/// How a text or control looks. Styles are copied and altered: <c>chosen = tab with { Back = Accent }</c>.
/// </summary>
public sealed record Style
{
    /// <summary>None: the skin's font.</summary>
    public Font? Font;

    /// <summary>0: the skin's size.</summary>
    public float Size;

    public bool Bold;
    public bool Italic;
    public Align Align;

    /// <summary>Long texts go on in the next line; otherwise only at line feeds.</summary>
    public bool Wrap;

    /// <summary>A text that its rectangle has no room for is written smaller: the same words are longer in other languages.</summary>
    public bool Fits;

    /// <summary>Nothing of the text is shown outside its rectangle.</summary>
    public bool Clip;

    /// <summary>
    /// Understands <c>&lt;color=#rrggbb&gt; &lt;size=n&gt; &lt;b&gt; &lt;i&gt;</c>. What players wrote goes through <see
    /// cref="Gui.Plain"/> first.
    /// </summary>
    public bool Rich;

    public Edges Padding;

    /// <summary>Distance to the neighbours in automatic layouts.</summary>
    public Edges Margin;

    /// <summary>Fixed size in automatic layouts; 0: by the text.</summary>
    public float Width, Height;

    public Color Text = Color.White;
    public Color Back;

    /// <summary>Shown in the colour of <see cref="Back"/> instead of a plain rectangle.</summary>
    public Sprite? Image;

    public Shade? Hover, Pressed, Focused;

    /// <summary>A second print behind the text; clear: none.</summary>
    public Color Shadow;

    public Vector2 ShadowShift = new(2, 2);

    /// <summary>A rim around every letter; clear: none.</summary>
    public Color Outline;

    public float OutlineWidth = 1.5f;

    internal Font Face => Font ?? Skin.Font;
    internal float TextSize => Size > 0 ? Size : Skin.Size;
}

/// <summary>What controls look like when they are given no style: quiet dark green, sand for what is chosen.</summary>
public static class Skin
{
    static readonly Color panel = new(0.090f, 0.106f, 0.078f, 0.94f);
    static readonly Color light = new(0.160f, 0.185f, 0.140f);
    static readonly Color lighter = new(0.220f, 0.255f, 0.180f);
    static readonly Color line = new(0.165f, 0.192f, 0.137f);
    static readonly Color sand = new(0.790f, 0.725f, 0.560f);
    static readonly Color ink = new(0.060f, 0.070f, 0.050f);
    static readonly Color text = new(0.914f, 0.925f, 0.890f);

    static Font? font;

    public static Font Font
    {
        get => font ?? Font.Default;
        set => font = value;
    }

    public static float Size = 20;

    public static Style Label = new() { Text = text, Align = Align.MiddleLeft, Rich = false };
    public static Style Box = new() { Text = text, Back = panel, Align = Align.UpperCenter, Padding = 12 };

    public static Style Button = new()
    {
        Text = text, Back = light, Align = Align.MiddleCenter, Padding = new(18, 8), Margin = 4,
        Hover = new(Color.White, lighter), Pressed = new(ink, sand), Focused = new(Color.White, lighter),
    };

    /// <summary>Beside the box with the tick.</summary>
    public static Style Toggle = new() { Text = text, Align = Align.MiddleLeft, Padding = new(36, 6, 6, 6), Margin = 4,
        Hover = new(Color.White), Focused = new(Color.White) };

    public static Style Field = new()
    {
        Text = text, Back = new(0.03f, 0.037f, 0.026f, 0.9f), Align = Align.MiddleLeft, Padding = new(12, 8), Margin = 4, Clip = true,
        Hover = new(text, new(0.045f, 0.055f, 0.038f, 0.95f)), Focused = new(Color.White, new(0.03f, 0.037f, 0.026f)),
    };

    public static Style Track = new() { Text = sand.WithAlpha(0.55f), Back = line, Height = 8, Margin = new(4, 12) };
    public static Style Thumb = new() { Back = sand, Width = 14, Height = 28, Hover = new(text, new(0.9f, 0.84f, 0.68f)) };

    /// <summary>The scroll bar; its width is what a scrolled view leaves free for it.</summary>
    public static Style Bar = new() { Back = line.WithAlpha(0.5f), Width = 8, Margin = new(6, 0, 0, 0) };

    public static Style BarThumb = new() { Back = new(0.42f, 0.47f, 0.35f), Hover = new(text, sand) };

    /// <summary>What is chosen, ticked or has the focus.</summary>
    public static Color Accent = sand;
}
