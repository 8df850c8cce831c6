using System.Globalization;

namespace Lorvex.Platform;

/// <summary>Text fields of one line: caret, selection, clipboard, input methods.</summary>
public static partial class Gui
{
    const string Dots = "••••••••••••••••••••••••••••••••••••••••••••••••••••••••••••••••";
    const double DoubleClickSeconds = 0.35;

    // of the field that has the focus: the selection reaches from the anchor to the caret
    static int caret, anchor;

    /// <summary>So much of a text that is too long for its field has gone out on the left.</summary>
    static float slid;

    /// <summary>When it was clicked last, for double clicks, and when something was typed: from then on the caret blinks.</summary>
    static double clicked, typed;

    /// <summary>Return was pressed in the field that was drawn last.</summary>
    public static bool Submitted { get; private set; }

    static bool editsNext;

    /// <summary>Into the field that is drawn next one can type without a click.</summary>
    public static void EditNext() => editsNext = true;

    /// <summary>A text to write in; true when it was changed. Typed and pasted text is cut to the length and to what is accepted.</summary>
    public static bool Field(Rect room, ref string text, int longest = 256, Func<char, bool>? accepts = null, string hint = "",
        Style? style = null) =>
        Edit(room, ref text, longest, accepts, hint, style, secret: false);

    /// <summary>Shows dots, and gives nothing to the clipboard.</summary>
    public static bool Password(Rect room, ref string text, int longest = 64, string hint = "", Style? style = null) =>
        Edit(room, ref text, longest, null, hint, style, secret: true);

    public static bool Field(ref string text, Fit fit = default, int longest = 256, Func<char, bool>? accepts = null, string hint = "",
        Style? style = null) =>
        Field(Place("Ag", style ?? Skin.Field, fit), ref text, longest, accepts, hint, style);

    public static bool Password(ref string text, Fit fit = default, int longest = 64, string hint = "", Style? style = null) =>
        Password(Place("Ag", style ?? Skin.Field, fit), ref text, longest, hint, style);

    static bool Edit(Rect room, ref string text, int longest, Func<char, bool>? accepts, string hint, Style? style, bool secret)
    {
        Submitted = false;
        if (Pass == GuiPass.Layout) return false;
        style ??= Skin.Field;
        var id = NextId(Kind.Field);
        var inside = style.Padding.Inside(room);
        var before = text;
        if (focused == id)
        {
            caret = Math.Clamp(caret, 0, text.Length);
            anchor = Math.Clamp(anchor, 0, text.Length);
        }
        switch (Pass)
        {
            case GuiPass.Repaint:
                Note(id, Kind.Field, room);
                if (editsNext && Enabled) Focus(id);
                editsNext = false;
                // Tab or the gamepad may have brought it here
                if (focused == id && !Input.TextEntry) BeginEditing(text.Length, all: true);
                PaintField(room, inside, text, hint, style, id, secret);
                break;
            case GuiPass.PointerDown when Key == Key.Mouse0 && Enabled && IsUnder(id, room):
                held = id;
                heldBy = owner;
                if (focused != id) slid = 0;
                Focus(id);
                BeginEditing(CharacterAt(Displayed(text, secret), style, Pointer.X - inside.X + slid),
                    all: Time.Real - clicked < DoubleClickSeconds);
                clicked = Time.Real;
                Use();
                break;
            case GuiPass.PointerDrag when held == id && Time.Real - clicked > 0.1:
                caret = CharacterAt(Displayed(text, secret), style, Pointer.X - inside.X + slid);
                Use();
                break;
            case GuiPass.Text when focused == id:
                Insert(ref text, Typed, longest, accepts);
                Use();
                break;
            case GuiPass.Key when focused == id && Key is not (Key.Escape or Key.Tab or Key.Up or Key.Down):
                Press(ref text, longest, accepts, secret);
                Use();
                break;
            case GuiPass.Key when focused == id && Key == Key.Escape:
                Focus(0);
                Use();
                break;
        }
        return text != before;
    }

    static void BeginEditing(int at, bool all)
    {
        Input.TextEntry = true;
        caret = at;
        anchor = all ? 0 : at;
        if (all) caret = int.MaxValue;
        typed = Time.Real;
    }

    static string Displayed(string text, bool secret) => secret ? Dots[..Math.Min(text.Length, Dots.Length)] : text;

    // ---- keys ----

    static void Press(ref string text, int longest, Func<char, bool>? accepts, bool secret)
    {
        typed = Time.Real;
        var (from, to) = (Math.Min(caret, anchor), Math.Max(caret, anchor));
        switch (letter)
        {
            case Key.Return or Key.KeypadEnter:
                Submitted = true;
                Focus(0);
                break;
            case Key.Left or Key.Right or Key.Home or Key.End:
                caret = Key switch
                {
                    Key.Home => 0,
                    Key.End => text.Length,
                    // a selection collapses to its side
                    Key.Left => from != to && !shift ? from : Step(text, caret, -1),
                    _ => from != to && !shift ? to : Step(text, caret, 1),
                };
                if (!shift) anchor = caret;
                break;
            case Key.Backspace or Key.Delete:
                if (from == to) anchor = Step(text, caret, Key == Key.Backspace ? -1 : 1);
                Replace(ref text, "");
                break;
            case Key.A when Control:
                anchor = 0;
                caret = text.Length;
                break;
            case Key.C or Key.X when Control && from != to:
                if (!secret) Device.Clipboard = text[from..to];
                if (letter == Key.X) Replace(ref text, "");
                break;
            case Key.V when Control:
                Insert(ref text, Device.Clipboard, longest, accepts);
                break;
        }
    }

    /// <summary>By whole signs as a reader counts them; with control by words.</summary>
    static int Step(string text, int from, int way)
    {
        if (way > 0)
        {
            if (from >= text.Length) return text.Length;
            var next = from + StringInfo.GetNextTextElementLength(text, from);
            while (Control && next < text.Length && (text[next - 1] != ' ' || text[next] == ' ')) next++;
            return next;
        }
        var last = 0;
        var at = 0;
        while (at < from)
        {
            if (!Control || at == 0 || (text[at - 1] == ' ' && text[at] != ' ')) last = at;
            at += StringInfo.GetNextTextElementLength(text, at);
        }
        return last;
    }

    static void Insert(ref string text, string added, int longest, Func<char, bool>? accepts)
    {
        var free = longest - (text.Length - Math.Abs(caret - anchor));
        var taken = new System.Text.StringBuilder();
        for (var i = 0; i < added.Length && taken.Length < free; i++)
        {
            var sign = added[i] is '\n' or '\t' ? ' ' : added[i];
            if (!char.IsControl(sign) && (accepts == null || accepts(sign))) taken.Append(sign);
        }
        // never half a sign
        if (taken.Length > 0 && char.IsHighSurrogate(taken[^1])) taken.Length--;
        if (taken.Length > 0) Replace(ref text, taken.ToString());
        typed = Time.Real;
    }

    static void Replace(ref string text, string by)
    {
        var (from, to) = (Math.Min(caret, anchor), Math.Max(caret, anchor));
        text = string.Concat(text.AsSpan(0, from), by, text.AsSpan(to));
        caret = anchor = from + by.Length;
    }

    // ---- picture ----

    static float PenAt(string text, Style style, int character) => Letters.Of(text, Set(style) with { Width = 0 }).PenAt(character) / scale;

    static int CharacterAt(string text, Style style, float x)
    {
        for (var at = 0; at < text.Length;)
        {
            var next = at + StringInfo.GetNextTextElementLength(text, at);
            if (x < (PenAt(text, style, at) + PenAt(text, style, next)) / 2) return at;
            at = next;
        }
        return text.Length;
    }

    static void PaintField(Rect room, Rect inside, string text, string hint, Style style, int id, bool secret)
    {
        var shade = ShadeOf(style, id);
        Paint(room, "", style, shade);
        var shown = Displayed(text, secret);
        if (focused != id)
        {
            Frame(room, shade.Text.WithAlpha(0.22f), 1);
            if (text.Length > 0) Print(inside, shown, style, shade.Text);
            else if (hint.Length > 0) Print(inside, hint, style, shade.Text.WithAlpha(0.4f));
            return;
        }

        // what an input method has not settled yet stands at the caret
        Frame(room, Skin.Accent.WithAlpha(0.8f), 2);
        var pending = secret ? "" : Input.Composition;
        if (pending.Length > 0) shown = shown.Insert(Math.Min(caret, shown.Length), pending);
        var (end, start) = (PenAt(shown, style, caret + pending.Length), PenAt(shown, style, anchor));
        slid = Math.Clamp(slid, MathF.Max(end - inside.Width + 2, 0), MathF.Max(end, 0));

        using (Group(inside))
        {
            var height = style.TextSize * 1.3f;
            var line = new Rect(-slid, (inside.Height - height) / 2, 0, height);
            if (caret != anchor) Fill(line with { X = line.X + MathF.Min(start, end), Width = MathF.Abs(end - start) },
                Skin.Accent.WithAlpha(0.35f));
            if (pending.Length > 0) Fill(new(line.X + PenAt(shown, style, caret), line.Bottom - 1, end - PenAt(shown, style, caret), 1),
                shade.Text);
            Print(new(-slid, 0, 100_000, inside.Height), shown, style with { Clip = false, Align = Align.MiddleLeft }, shade.Text);
            if ((Time.Real - typed) % 1.06 < 0.53) Fill(line with { X = line.X + end, Width = 2 }, Skin.Accent);
        }
        var place = ToScreen(room);
        if (!Engine.Headless) Input.PlaceTextEntry(place.Corner, place.Size);
    }
}
