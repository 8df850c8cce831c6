namespace Lorvex.Platform;

/// <summary>
/// The controls, each by rectangle or in an automatic layout: <c>if (Gui.Button("Back", back, (200, 58))) Hide();</c>
/// </summary>
public static partial class Gui
{
    public static bool Button(Rect room, string text, Style? style = null)
    {
        if (Pass == GuiPass.Layout) return false;
        style ??= Skin.Button;
        var id = NextId(Kind.Button);
        if (Pass == GuiPass.Repaint) Paint(room, text, style, ShadeOf(style, id));
        return Pressed(room, id);
    }

    /// <summary>A box to tick; true when it was changed.</summary>
    public static bool Toggle(Rect room, string text, ref bool on, Style? style = null)
    {
        if (Pass == GuiPass.Layout) return false;
        style ??= Skin.Toggle;
        var id = NextId(Kind.Button);
        if (Pass == GuiPass.Repaint)
        {
            var shade = ShadeOf(style, id);
            Paint(room, text, style, shade);
            var box = new Rect(room.X + 6, room.Center.Y - 10, 20, 20);
            Fill(box, Skin.Field.Back);
            Frame(box, on || focused == id ? Skin.Accent : shade.Text.WithAlpha(0.45f), 2);
            if (on) Fill(box.Inset(5), Skin.Accent);
        }
        if (!Pressed(room, id)) return false;
        on = !on;
        return true;
    }

    /// <summary>
    /// Dragged with the pointer, moved with the arrows; true when it was changed. Up to the thumb the track has the colour of its text.
    /// </summary>
    public static bool Slider(Rect room, ref float value, float from, float to, Style? track = null, Style? thumb = null)
    {
        if (Pass == GuiPass.Layout) return false;
        track = track ?? Skin.Track;
        thumb = thumb ?? Skin.Thumb;
        var id = NextId(Kind.Slider);
        var way = MathF.Max(room.Width - thumb.Width, 1);
        var before = value;
        if (Pass == GuiPass.Repaint)
        {
            var part = to == from ? 0 : Math.Clamp((value - from) / (to - from), 0, 1);
            var height = track.Height > 0 ? track.Height : 8;
            var groove = new Rect(room.X, room.Center.Y - height / 2, room.Width, height);
            Box(groove, track);
            Fill(groove with { Width = part * way + thumb.Width / 2 }, track.Text);
            Paint(new(room.X + part * way, room.Center.Y - thumb.Height / 2, thumb.Width, thumb.Height), "", thumb, ThumbShade(thumb, id));
            Note(id, Kind.Slider, room);
        }
        if (Dragged(room, id) && MaySlide) value = from + (to - from) * Math.Clamp((Pointer.X - room.X - thumb.Width / 2) / way, 0, 1);
        if (Pass == GuiPass.Key && focused == id && Key is Key.Left or Key.Right)
        {
            value = Math.Clamp(value + (to - from) * (Key == Key.Left ? -0.05f : 0.05f), MathF.Min(from, to), MathF.Max(from, to));
            Use();
        }
        return value != before;
    }

    static Shade ThumbShade(Style thumb, int id) => (held == id || focused == id) && Enabled ? thumb.Hover ?? ShadeOf(thumb, id)
        : ShadeOf(thumb, id);

    /// <summary>
    /// A view of something larger: <c>using (Gui.Scroll(view, ref position, contentSize)) { ... }</c>. The bar takes its width
    /// from the right of the view; it is not shown when all fits.
    /// </summary>
    public static Kept Scroll(Rect view, ref Vector2 position, Vector2 content, Style? bar = null, Style? thumb = null)
    {
        if (Pass == GuiPass.Layout) return Keep();
        bar = bar ?? Skin.Bar;
        thumb = thumb ?? Skin.BarThumb;
        var id = NextId(Kind.Slider);
        var wheel = NextId(Kind.Scroll);
        var most = Vector2.Max(content - view.Size, Vector2.Zero);
        var groove = new Rect(view.Right - bar.Width, view.Y, bar.Width, view.Height);
        var length = MathF.Max(view.Height * view.Height / MathF.Max(content.Y, 1), MathF.Min(32, view.Height / 2));
        var top = groove.Y + (most.Y > 0 ? position.Y / most.Y : 0) * (view.Height - length);
        if (Pass == GuiPass.Wheel && most != Vector2.Zero && Find(ScreenPointer, scrolls: true).Id == wheel)
        {
            position += (most.Y > 0 ? new Vector2(Wheel.X, -Wheel.Y) : new Vector2(-Wheel.Y, 0)) * WheelStep;
            Use();
        }
        // the bar goes along with where it was grabbed, or comes to the pointer
        if (Pass == GuiPass.PointerDown) grabbed = Pointer.Y >= top && Pointer.Y < top + length ? Pointer.Y - top : length / 2;
        if (most.Y > 0 && Dragged(groove, id)) position.Y = (Pointer.Y - grabbed - groove.Y) / MathF.Max(view.Height - length, 1) * most.Y;

        if (Pass == GuiPass.Repaint && pulled == wheel && most.Y > 0) position.Y += pull / scale;
        if (reveal != 0 && revealIn == wheel)
        {
            position.Y += reveal / scale;
            reveal = 0;
        }
        position = Vector2.Clamp(position, Vector2.Zero, most);
        if (Pass == GuiPass.Repaint)
        {
            Note(wheel, Kind.Scroll, view);
            if (most.Y > 0)
            {
                Note(id, Kind.Slider, groove);
                Box(groove, bar);
                Paint(groove with { Y = groove.Y + position.Y / most.Y * (view.Height - length), Height = length }, "", thumb,
                    ThumbShade(thumb, id));
            }
        }
        var kept = Group(most.Y > 0 ? view with { Width = view.Width - bar.Width - bar.Margin.Left } : view);
        scrolledView = wheel;
        scrolledClip = clip;
        Scrolled = true;
        Move(-MathF.Round(position.X * scale) / scale, -MathF.Round(position.Y * scale) / scale);
        return kept;
    }

    const float WheelStep = 60;

    /// <summary>How far below its top the thumb of a scroll bar was taken.</summary>
    static float grabbed;
}
