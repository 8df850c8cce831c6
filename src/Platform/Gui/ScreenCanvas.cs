namespace Lorvex.Platform;

/// <summary>
/// A screen that is built once and stays: the menu, the splash, the loading cover. Its parts are nodes below it, drawn in
/// tree order; all canvases lie behind the immediate-mode screens, higher orders in front of lower ones. Sizes are in
/// units of a screen of at least 1920 x 1080, y up.
/// </summary>
public sealed class ScreenCanvas : Component
{
    public int Order;

    internal static float Scale => MathF.Min(Window.Width / 1920f, Window.Height / 1080f);
}

/// <summary>
/// A rectangle inside its parent's: anchors are fractions of the parent, the size is added to what lies between them, and
/// the pivot, a fraction of itself, stands at the position beside the anchors.
/// </summary>
public sealed class CanvasPart : Component
{
    public Vector2 AnchorMin = new(0.5f), AnchorMax = new(0.5f), Pivot = new(0.5f);
    public Vector2 Position, Size = new(100);

    /// <summary>Width for each height that it keeps, inside what it would cover or around it; 0: none.</summary>
    public float Proportion;

    public bool Covers;

    /// <summary>Both anchors and the pivot at one place of the parent.</summary>
    public CanvasPart Place(Vector2 anchor, Vector2 position, Vector2 size)
    {
        AnchorMin = AnchorMax = Pivot = anchor;
        Position = position;
        Size = size;
        return this;
    }

    /// <summary>Over the whole parent, but for these distances.</summary>
    public CanvasPart Fill(float left = 0, float right = 0, float top = 0, float bottom = 0)
    {
        AnchorMin = Vector2.Zero;
        AnchorMax = Vector2.One;
        Pivot = new Vector2(0.5f);
        Position = new Vector2(left - right, bottom - top) / 2;
        Size = new Vector2(-left - right, -top - bottom);
        return this;
    }

    /// <summary>Width and height as last shown, in units of the canvas.</summary>
    public Vector2 Shown { get; internal set; }

    /// <summary>Here y runs downward, as everywhere in the drawing.</summary>
    internal Rect Inside(Rect parent)
    {
        var (from, to) = (AnchorMin * parent.Size, AnchorMax * parent.Size);
        var size = to - from + Size;
        var corner = from + (to - from) * Pivot + Position - size * Pivot;
        var room = new Rect(parent.X + corner.X, parent.Bottom - corner.Y - size.Y, size.X, size.Y);
        if (Proportion > 0) room = room.Fitted(Proportion, Covers);
        Shown = room.Size;
        return room;
    }
}

public enum ImageKind { Simple, Sliced, Filled }

/// <summary>A picture, a sprite or a plain colour on its part.</summary>
public sealed class CanvasImage : Component
{
    public Texture? Texture;
    public Sprite? Sprite;
    public Color Color = Color.White;
    public ImageKind Kind;

    /// <summary>Of a filled one: how much is there, from the left.</summary>
    public float Amount = 1;

    public bool KeepsProportion;

    /// <summary>Clicks stop here: they press the button that it belongs to, or nothing.</summary>
    public bool Catches = true;

    /// <summary>Brings the large pictures of all screens nearer to the GPU, once a frame; false: all are there.</summary>
    public static bool Fetch()
    {
        var late = false;
        foreach (var image in World.All<CanvasImage>()) late |= image.Texture is { IsHere: false };
        return late;
    }

    internal void Draw(Rect room)
    {
        var texture = Sprite ? Sprite.Texture : Texture;
        if (KeepsProportion && texture) room = room.Fitted((float)texture.Width / texture.Height);
        if (Kind == ImageKind.Filled) room.Width *= Math.Clamp(Amount, 0, 1);
        if (Kind == ImageKind.Sliced && Sprite) Gui.Draw(room, Sprite, Color);
        else if (texture) Gui.Draw(room, texture, Color, new Rect(0, 0, Kind == ImageKind.Filled ? Math.Clamp(Amount, 0, 1) : 1, 1));
        else Gui.Fill(room, Color);
    }
}

public sealed class CanvasText : Component
{
    public string Text = "";
    public Style Style = new();
}

/// <summary>Pressed wherever an image on its node or below it catches clicks.</summary>
public sealed class CanvasButton : Component
{
    public Action? Pressed;

    /// <summary>The image whose colour answers the pointer; none: the one on this node.</summary>
    public CanvasImage? Back;

    public Color Highlighted = new(0.96f, 0.96f, 0.96f), Down = new(0.78f, 0.78f, 0.78f), Off = new(0.78f, 0.78f, 0.78f, 0.5f);
    public bool Usable = true;

    /// <summary>Keys and gamepad begin here, not at the uppermost on the left.</summary>
    public bool First;
}

/// <summary>Fades everything below its node, and may let clicks through.</summary>
public sealed class CanvasFade : Component
{
    public float Alpha = 1;
    public bool Catches = true;
}
