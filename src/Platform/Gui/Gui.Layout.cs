namespace Lorvex.Platform;

/// <summary>
/// What a control in an automatic layout asks for; 0 leaves it to the layout. <c>(200, 58)</c> is a fixed size,
/// <c>(0, 64)</c> a fixed height, <c>new(MinWidth: 120)</c> the rest.
/// </summary>
public readonly record struct Fit(float Width = 0, float Height = 0, float MinWidth = 0, float MaxWidth = 0, float MinHeight = 0, float MaxHeight = 0, bool? Grow = null)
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

    /// <summary>Of each open group: its place, and where its parts end.</summary>
    static readonly (int Group, int End)[] open = new (int, int)[64];

    static int openCount;

    static void BeginLayout()
    {
        if (Pass == GuiPass.Layout) cellCount = 0;
        (cursor, openCount, Last) = (0, 0, default);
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

    public static void Label(string? text, Style? style = null, Fit fit = default) => Label(Place(text, style ?? Skin.Label, fit), text, style);
    public static void Box(string text, Style? style = null, Fit fit = default) => Box(Place(text, style ?? Skin.Box, fit), style, text);
    public static bool Button(string text, Style? style = null, Fit fit = default) => Button(Place(text, style ?? Skin.Button, fit), text, style);
    public static bool Toggle(string text, ref bool on, Style? style = null, Fit fit = default) => Toggle(Place(text, style ?? Skin.Toggle, fit), text, ref on, style);

    public static bool Slider(ref float value, float from, float to, Fit fit = default, Style? track = null, Style? thumb = null) =>
        Slider(Place(null, track ?? Skin.Track, fit with { Height = fit.Height > 0 ? fit.Height : (thumb ?? Skin.Thumb).Height }), ref value, from, to, track, thumb);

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
        var end = openCount > 0 ? open[openCount - 1].End : cellCount;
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
        open[openCount++] = (place, place < 0 ? cursor : cells[place].End);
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
        (cell.Style, cell.Text) = (style, text);
        Ask(ref cell, style, fit, text != null ? Measure(text, style) : default);
        if (wraps) cell.X.Least = MathF.Min(cell.X.Most, fit.MinWidth);
        return default;
    }

    static void Ask(ref Cell cell, Style? style, Fit fit, Vector2 own)
    {
        var margin = style?.Margin ?? default;
        cell.X = Ask(fit.Width, style is { Width: > 0 } && cell.Kind != CellKind.Scroll ? style.Width : 0, fit.MinWidth, fit.MaxWidth, own.X, margin.Left, margin.Right);
        cell.Y = Ask(fit.Height, style is { Height: > 0 } ? style.Height : 0, fit.MinHeight, fit.MaxHeight, own.Y, margin.Top, margin.Bottom);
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

    // ---- solving ----

    /// <summary>Widths first, then heights, since those of wrapped texts hang on them. Parts stand behind their group.</summary>
    static void SolveLayout()
    {
        Solve();
        var again = false;
        for (var i = 0; i < cellCount; i++)
        {
            ref var cell = ref cells[i];
            if (cell.Kind == CellKind.Scroll) again |= cell.Overflows = cell.Content.Y > cell.Y.Size + 0.5f;
        }
        if (again) Solve();
    }

    static void Solve()
    {
        for (var i = cellCount - 1; i >= 0; i--)
            if (cells[i].IsGroup) Gather(i, across: true);
        for (var i = 0; i < cellCount; i++)
            if (cells[i].IsGroup) Share(i, across: true);
        for (var i = cellCount - 1; i >= 0; i--)
        {
            ref var cell = ref cells[i];
            if (cell.IsGroup) Gather(i, across: false);
            else if (cell.Kind == CellKind.Text && cell.Y.Limit == float.MaxValue)
                cell.Y.Least = cell.Y.Most = MathF.Max(cell.Y.Least, MeasureHeight(cell.Text, cell.Style!, cell.X.Size));
        }
        for (var i = 0; i < cellCount; i++)
            if (cells[i].IsGroup) Share(i, across: false);
    }

    /// <summary>Areas stand by themselves, wherever they were opened.</summary>
    static int Part(int place)
    {
        while (place < cellCount && cells[place].Kind == CellKind.Area) place = cells[place].End;
        return place;
    }

    static ref Extent Along(int place, bool across)
    {
        ref var cell = ref cells[place];
        if (across) return ref cell.X;
        return ref cell.Y;
    }

    static (float Before, float After) PaddingOf(in Cell cell, bool across)
    {
        if (cell.Style == null || cell.Kind == CellKind.Scroll) return default;
        var padding = cell.Style.Padding;
        return across ? (padding.Left, padding.Right) : (padding.Top, padding.Bottom);
    }

    static float BarRoom(in Cell scroll) => scroll.Overflows ? scroll.Style!.Width + scroll.Style.Margin.Left : 0;

    /// <summary>What a group wants, from what its parts want.</summary>
    static void Gather(int group, bool across)
    {
        ref var cell = ref cells[group];
        var inLine = cell.Kind == CellKind.Row == across;
        var (least, most, gap, grows, first) = (0f, 0f, 0f, false, true);
        var (before, after) = (0f, 0f);
        for (var i = Part(group + 1); i < cell.End; i = Part(cells[i].End))
        {
            if (cells[i].Kind is CellKind.Space or CellKind.Spring)
            {
                ref var blank = ref Along(i, across);
                blank.Least = blank.Most = inLine ? cells[i].Blank : 0;
                if (!inLine) continue;
                grows |= cells[i].Kind == CellKind.Spring;
                (least, most) = (least + gap + blank.Most, most + gap + blank.Most);
                gap = 0;
                first = false;
                continue;
            }
            ref readonly var part = ref Along(i, across);
            grows |= part.Grows;
            if (inLine)
            {
                var between = first ? 0 : MathF.Max(gap, part.Before);
                (least, most) = (least + between + part.Least, most + between + part.Most);
                gap = part.After;
                if (first) before = part.Before;
                after = part.After;
            }
            else
            {
                (least, most) = (MathF.Max(least, part.Least), MathF.Max(most, part.Most));
                (before, after) = (MathF.Max(before, part.Before), MathF.Max(after, part.After));
            }
            first = false;
        }

        ref var whole = ref Along(group, across);
        if (cell.Kind == CellKind.Scroll)
        {
            // it shows what it can, and grows into what is free
            if (across) cell.Content.X = least;
            else cell.Content.Y = most;
            if (across) most += BarRoom(cell);
            else least = 0;
            (whole.Before, whole.After, whole.Grows) = (0, 0, whole.Limit == float.MaxValue);
        }
        else
        {
            var (start, end) = PaddingOf(cell, across);
            (least, most) = (least + start + end, most + start + end);
            // a bare group stands as far from its neighbours as its parts would
            if (cell.Style == null) (whole.Before, whole.After) = (before, after);
            whole.Grows = whole.Limit == float.MaxValue && (grows || (across && cell.Style != null));
        }
        if (whole.Limit < float.MaxValue && whole.Most == whole.Limit) return;
        whole.Least = MathF.Min(MathF.Max(whole.Least, least), whole.Limit);
        whole.Most = MathF.Min(MathF.Max(whole.Most, most), whole.Limit);
    }

    /// <summary>Gives the parts of a group their places.</summary>
    static void Share(int group, bool across)
    {
        ref var cell = ref cells[group];
        ref var whole = ref Along(group, across);
        var own = cell.Kind is CellKind.Area or CellKind.Scroll;
        if (cell.Kind == CellKind.Area) whole.Size = whole.Most;
        var (start, end) = PaddingOf(cell, across);
        var (at, room) = ((own ? 0 : whole.Start) + start, whole.Size - start - end);
        if (cell.Kind == CellKind.Scroll)
        {
            if (across) cell.Content.X = room = MathF.Max(room - BarRoom(cell), cell.Content.X);
            else room = MathF.Max(room, cell.Content.Y);
        }

        if (cell.Kind == CellKind.Row != across)
        {
            // across the group's line: each takes the full room, or stands in the middle of a row
            for (var i = Part(group + 1); i < cell.End; i = Part(cells[i].End))
            {
                ref var part = ref Along(i, across);
                var fills = across ? part.Grows || cells[i].IsGroup : cells[i].IsGroup || part.Limit == float.MaxValue;
                part.Size = fills ? MathF.Max(MathF.Min(room, part.Limit), across ? 0 : part.Least) : MathF.Min(part.Most, MathF.Max(room, part.Least));
                part.Start = at + (across ? 0 : MathF.Max((room - part.Size) / 2, 0));
            }
            return;
        }

        // along the line: what is wanted, squeezed when there is too little; what is left goes to springs, else to those that grow
        var (least, most, gaps, springs, growing) = (0f, 0f, 0f, 0, 0);
        var (gap, first) = (0f, true);
        for (var i = Part(group + 1); i < cell.End; i = Part(cells[i].End))
        {
            ref var part = ref Along(i, across);
            var blank = cells[i].Kind is CellKind.Space or CellKind.Spring;
            part.Start = first ? 0 : blank ? gap : MathF.Max(gap, part.Before);
            (gaps, least, most) = (gaps + part.Start, least + part.Least, most + part.Most);
            gap = part.After;
            first = false;
            if (cells[i].Kind == CellKind.Spring) springs++;
            else if (part.Grows) growing++;
        }
        var free = room - gaps - most;
        var squeeze = free < 0 && most > least ? Math.Clamp(-free / (most - least), 0, 1) : 0;
        var level = free > 0 && springs == 0 && growing > 0 ? Level(group, across, free) : 0;
        for (var i = Part(group + 1); i < cell.End; i = Part(cells[i].End))
        {
            ref var part = ref Along(i, across);
            part.Size = part.Most + (part.Least - part.Most) * squeeze;
            if (cells[i].Kind == CellKind.Spring) part.Size = MathF.Max(free, 0) / springs;
            else if (part.Grows && level > 0) part.Size = MathF.Max(part.Size, MathF.Min(level, part.Limit));
            at += part.Start;
            part.Start = at;
            at += part.Size;
        }
    }

    /// <summary>The size up to which the growing parts of a group can all be filled with what is free.</summary>
    static float Level(int group, bool across, float free)
    {
        var (low, high) = (0f, 0f);
        for (var i = Part(group + 1); i < cells[group].End; i = Part(cells[i].End))
            if (Along(i, across).Grows) high = MathF.Max(high, Along(i, across).Most);
        high += free;
        for (var round = 0; round < 24; round++)
        {
            var (middle, needed) = ((low + high) / 2, 0f);
            for (var i = Part(group + 1); i < cells[group].End; i = Part(cells[i].End))
            {
                ref readonly var part = ref Along(i, across);
                if (part.Grows) needed += MathF.Max(MathF.Min(middle, part.Limit) - part.Most, 0);
            }
            if (needed > free) high = middle;
            else low = middle;
        }
        return low;
    }
}
