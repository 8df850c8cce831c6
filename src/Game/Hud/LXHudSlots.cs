namespace Lorvex;

/// <summary>
/// Round buttons on the glass for what is possible only now and then. They stand left of the soldier's own buttons at the top
/// right, and where that row would come too near to the middle it goes on in the next.
/// </summary>
public static class LXHudSlots
{
    public const int Jam = 0, Mic = 1, Radio = 2, Rally = 3, Fob = 4;

    /// <summary>In the units of the touch controls.</summary>
    const float First = 3.3f, Step = 0.9f, Radius = 0.38f, Row = -0.6f, NextFirst = 6, NextRow = -1.5f;

    /// <summary>What is free to the right of the screen's middle, in screen heights.</summary>
    const float Middle = 0.42f;

    static readonly Style text = new() { Font = LXUiSkin.FontBold, Align = Align.MiddleCenter, Text = Color.White };
    static Style sized = text;
    static Sprite? ring;

    /// <summary>In pixels from the top left.</summary>
    public static Rect Slot(int slot)
    {
        var fit = 0;
        while (fit < Fob && InRow(fit + 1).X >= Window.Width / 2f + Middle * Window.Height) fit++;
        return slot <= fit ? InRow(slot) : LXTouchControls.SlotRect(NextFirst + Step * (slot - fit - 1), NextRow, Radius);
    }

    static Rect InRow(int slot) => LXTouchControls.SlotRect(First + Step * slot, Row, Radius);

    /// <summary>A dark glass disc with a bright rim.</summary>
    public static Sprite Ring => ring ? ring : ring = LXUiSkin.Draw("LX slot", 96, 96, default, static (x, y) =>
    {
        var far = Vector2.Distance(new(x, y), new(48));
        return MathF.Max(Math.Clamp(1.5f - MathF.Abs(far - 44.5f), 0, 1), 0.12f * Math.Clamp(46 - far, 0, 1));
    });

    public static void Draw(Rect room, string label, Color tint)
    {
        if (Gui.Pass != GuiPass.Repaint) return;
        Gui.Draw(room, LXUiSkin.Circle, Color.Black.WithAlpha(0.45f));
        Gui.Draw(room, Ring, tint);
        if (label != "") Gui.Label(room, label, TextStyle(room));
    }

    /// <summary>For the button that lies over it.</summary>
    public static Style TextStyle(Rect room)
    {
        var size = MathF.Round(0.24f * room.Height);
        return sized.Size == size ? sized : sized = text with { Size = size };
    }
}
