namespace Lorvex;

/// <summary>
/// One line, bar or button in the lower middle of the battle's screen. Whoever shows something there keeps one of these and draws where
/// it says: at the usual place, or above what was there before. So none hides another, and nobody needs to know who else is there.
/// </summary>
public sealed class LXLine
{
    /// <summary>Those of this picture and of the last one: who came later gives way.</summary>
    static readonly List<LXLine> shown = [];

    static int picture;

    // In pixels of the window: where it is, and how far that is above its usual place.
    Rect room;
    float lifted;

    /// <summary>In which picture.</summary>
    int drawn = -2;

    bool Shown => drawn >= Time.FrameCount - 1;

    /// <summary>Lines give way to it that were there before: a button stays under the finger, and rounds stay in their corner.</summary>
    public bool Firm { get; init; }

    /// <summary>So wide they can be, in the units that hold now: all the screen, where no buttons lie on the glass.</summary>
    public static float Free => LXTouchControls.Current == LXTouchControls.Mode.Menu ? Gui.Size.X
        : LXTouchControls.Between(LXTouchControls.RowsBelow) * Gui.Size.Y / 1080;

    /// <summary>A text in the middle, as wide as it is; its style should be one that <see cref="Style.Fits"/>.</summary>
    /// <param name="middle">How high it usually is, from the top.</param>
    public void Write(float middle, string text, Style style, Color? color = null)
    {
        var size = Gui.Measure(text, style);
        Gui.Label(Place(Rect.Around(new(Gui.Size.X / 2, middle), size.X, size.Y)), text, style, color ?? style.Text);
    }

    /// <summary>
    /// Where to draw what is usually there, in the units that hold now. In the passes in which a button is pressed, that is where it was
    /// seen. A phone's buttons may leave less width.
    /// </summary>
    public Rect Place(Rect usual)
    {
        if (usual.Width > Free) usual = Rect.Around(usual.Center, Free, usual.Height);
        var pixel = Window.Height / Gui.Size.Y;
        if (Gui.Pass == GuiPass.Repaint) Settle(usual.Scaled(pixel));
        return Shown ? usual.Moved(0, -lifted / pixel) : usual;
    }

    void Settle(Rect usual)
    {
        if (picture != Time.FrameCount) shown.RemoveAll(static line => !line.Shown);
        drawn = picture = Time.FrameCount;
        if (!shown.Contains(this)) shown.Insert(Firm ? shown.FindLastIndex(static line => line.Firm) + 1 : shown.Count, this);
        room = usual;
        while (At(room, before: this) is { } other) room.Y = other.Y - room.Height - 1;
        lifted = usual.Y - room.Y;
    }

    /// <summary>What lies there already, in pixels of the window.</summary>
    /// <param name="before">Only those that this one gives way to.</param>
    internal static Rect? At(Rect room, LXLine? before = null)
    {
        foreach (var line in shown)
        {
            if (line == before) break;
            if (line.Shown && line.room.Meets(room)) return line.room;
        }
        return null;
    }
}
