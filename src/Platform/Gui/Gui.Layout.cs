namespace Lorvex.Platform;

/// <summary>
/// What a control in an automatic layout asks for; 0 leaves it to the layout. <c>(200, 58)</c> is a fixed size,
/// <c>(0, 64)</c> a fixed height, <c>new(MinWidth: 120)</c> the rest.
/// </summary>
public readonly record struct Fit(float Width = 0, float Height = 0, float MinWidth = 0, float MaxWidth = 0, float MinHeight = 0,
    float MaxHeight = 0, bool? Grow = null)
{
    public static implicit operator Fit((float Width, float Height) size) => new(size.Width, size.Height);
}

/// <summary>
/// Automatic layout: the layout pass notes what is there and how large it wants to be, then every other pass walks
/// through the same places. Rows and columns share what room is left among those that grow, evenly.
/// </summary>
public static partial class Gui
{
    enum CellKind : byte { Item, Text, Space, Spring, Row, Column, Scroll, Area }

    /// <summary>One axis of a place: what it wants, what it got.</summary>
    struct Extent
    {
        public float Least, Most, Limit, Before, After, Start, Size;
        public bool Grows;
    }

    struct Cell
    {
        public CellKind Kind;
        public int End;
        public Extent X, Y;
        public Style? Style;
        public string? Text;
        public Vector2 Content;
        public float Blank;

        /// <summary>A scrolled view is higher than it can be shown: its bar takes room.</summary>
        public bool Overflows;
        public readonly bool IsGroup => Kind >= CellKind.Row;
    }

    static Cell[] cells = new Cell[256];
    static int cellCount, cursor;

    /// <summary>Where the parts of each open group end.</summary>
    static readonly int[] open = new int[64];

    static int openCount;

    static void BeginLayout()
    {
        if (Pass == GuiPass.Layout) cellCount = 0;
        cursor = 0;
        openCount = 0;
        Last = default;
    }

    // ---- what a screen calls ----

    /// <summary>The rectangle of the control or group that ended last.</summary>
    public static Rect Last { get; private set; }

    /// <summary>Parts side by side, until it is disposed: <c>using (Gui.Row()) { ... }</c></summary>
    public static Grouped Row(Style? style = null, Fit fit = default) => Open(CellKind.Row, style, fit);

    /// <summary>Parts below each other.</summary>
    public static Grouped Column(Style? style = null, Fit fit = default) => Open(CellKind.Column, style, fit);

    /// <summary>An automatic layout in a rectangle. With a background it keeps clicks from what is behind.</summary>
    public static Grouped Area(Rect room, Style? style = null)
    {
        var group = Open(CellKind.Area, style, (room.Width, room.Height));
        if (Pass == GuiPass.Layout) return group;
        if (style != null && (style.Back.A > 0 || style.Image))
        {
            Block(room);
            Box(room, style);
        }
        return group with { Kept = Group(room), Leaves = true };
    }

    /// <summary>A column that scrolls. It takes the room that is left.</summary>
    public static Grouped Scroll(ref Vector2 position, Fit fit = default, Style? bar = null)
    {
        var group = Open(CellKind.Scroll, bar ?? Skin.Bar, fit);
        if (Pass == GuiPass.Layout || group.Place < 0) return group;
        ref readonly var cell = ref cells[group.Place];
        return group with { Kept = Scroll(RoomOf(cell), ref position, cell.Content, bar), Leaves = true };
    }

    public static void Space(float size)
    {
        if (Pass == GuiPass.Layout) Add(CellKind.Space).Blank = size;
        else Next(CellKind.Space);
    }

    /// <summary>Takes all the room that is left, so that what follows stands at the far end.</summary>
    public static void Spring()
    {
        if (Pass == GuiPass.Layout) Add(CellKind.Spring);
        else Next(CellKind.Spring);
    }

    /// <summary>Reserves a rectangle for something of one's own.</summary>
    public static Rect Take(Fit fit) => Place(null, null, fit);

    public static void Label(string? text, Style? style = null, Fit fit = default) =>
        Label(Place(text, style ?? Skin.Label, fit), text, style);
    public static bool Button(string text, Style? style = null, Fit fit = default) =>
        Button(Place(text, style ?? Skin.Button, fit), text, style);
    public static bool Toggle(string text, ref bool on, Style? style = null, Fit fit = default) =>
        Toggle(Place(text, style ?? Skin.Toggle, fit), text, ref on, style);

    public static bool Slider(ref float value, float from, float to, Fit fit = default, Style? track = null, Style? thumb = null) =>
        Slider(Place(null, track ?? Skin.Track, fit with { Height = fit.Height > 0 ? fit.Height : (thumb ?? Skin.Thumb).Height }),
            ref value, from, to, track, thumb);

    /// <summary>Ends its group when it is disposed.</summary>
    public readonly record struct Grouped : IDisposable
    {
        internal int Place { get; init; }
        internal bool Leaves { get; init; }
        internal Kept Kept { get; init; }

        public void Dispose()
        {
            if (Leaves) Kept.Dispose();
            Close(Place);
        }
    }

    // ---- noting and walking ----

    static ref Cell Add(CellKind kind)
    {
        if (openCount == 0 && kind != CellKind.Area) throw new InvalidOperationException("automatic layouts begin with Gui.Area");
        if (cellCount == cells.Length) Array.Resize(ref cells, cellCount * 2);
        ref var cell = ref cells[cellCount++];
        cell = new Cell { Kind = kind, End = cellCount };
        return ref cell;
    }

    /// <summary>The next place of this kind; below zero when the screen changed since it was measured.</summary>
    static int Next(CellKind kind)
    {
        var end = openCount > 0 ? open[openCount - 1] : cellCount;
        if (cursor >= end || cells[cursor].Kind != kind) return -1;
        var place = cursor;
        cursor = cells[place].IsGroup ? place + 1 : cells[place].End;
        return place;
    }

    static Grouped Open(CellKind kind, Style? style, Fit fit)
    {
        int place;
        if (Pass == GuiPass.Layout)
        {
            place = cellCount;
            ref var cell = ref Add(kind);
            cell.Style = style;
            Ask(ref cell, style, fit, default);
        }
        else
        {
            place = Next(kind);
            if (place >= 0 && kind is CellKind.Row or CellKind.Column && style != null) Box(RoomOf(cells[place]), style);
        }
        if (openCount == open.Length) throw new InvalidOperationException("too many groups inside each other");
        open[openCount++] = place < 0 ? cursor : cells[place].End;
        return new Grouped { Place = place };
    }

    static void Close(int place)
    {
        openCount = Math.Max(openCount - 1, 0);
        if (place < 0) return;
        if (Pass == GuiPass.Layout) cells[place].End = cellCount;
        else
        {
            cursor = cells[place].End;
            Last = RoomOf(cells[place]);
        }
    }

    static Rect Place(string? text, Style? style, Fit fit)
    {
        if (Pass != GuiPass.Layout)
        {
            var place = Next(text != null && style is { Wrap: true } ? CellKind.Text : CellKind.Item);
            return Last = place < 0 ? default : RoomOf(cells[place]);
        }
        var wraps = text != null && style is { Wrap: true };
        ref var cell = ref Add(wraps ? CellKind.Text : CellKind.Item);
        cell.Style = style;
        cell.Text = text;
        Ask(ref cell, style, fit, text != null ? Measure(text, style) : default);
        if (wraps) cell.X.Least = MathF.Min(cell.X.Most, fit.MinWidth);
        return default;
    }

    static void Ask(ref Cell cell, Style? style, Fit fit, Vector2 own)
    {
        var margin = style?.Margin ?? default;
        cell.X = Ask(fit.Width, style is { Width: > 0 } && cell.Kind != CellKind.Scroll ? style.Width : 0, fit.MinWidth, fit.MaxWidth,
            own.X, margin.Left, margin.Right);
        cell.Y = Ask(fit.Height, style is { Height: > 0 } ? style.Height : 0, fit.MinHeight, fit.MaxHeight, own.Y, margin.Top,
            margin.Bottom);
        cell.X.Grows = fit.Grow ?? cell.X.Limit == float.MaxValue || (fit.MaxWidth > 0 && fit.Width == 0);
        if (cell.IsGroup) return;
        cell.Y.Grows = false;
    }

    static Extent Ask(float wanted, float styled, float least, float limit, float own, float before, float after)
    {
        var size = wanted > 0 ? wanted : styled > 0 ? styled : 0;
        var extent = new Extent { Before = before, After = after, Limit = size > 0 ? size : limit > 0 ? limit : float.MaxValue };
        extent.Least = extent.Most = size > 0 ? size : MathF.Min(MathF.Max(own, least), extent.Limit);
        return extent;
    }

    static Rect RoomOf(in Cell cell) => new(cell.X.Start, cell.Y.Start, cell.X.Size, cell.Y.Size);
}
