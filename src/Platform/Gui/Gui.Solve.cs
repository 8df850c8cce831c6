namespace Lorvex.Platform;

/// <summary>Works out the places of a layout that was noted.</summary>
public static partial class Gui
{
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
            if (cells[i].IsGroup) Gather(i, widths: true);
        for (var i = 0; i < cellCount; i++)
            if (cells[i].IsGroup) Share(i, widths: true);
        for (var i = cellCount - 1; i >= 0; i--)
        {
            ref var cell = ref cells[i];
            if (cell.IsGroup) Gather(i, widths: false);
            else if (cell.Kind == CellKind.Text && cell.Y.Limit == float.MaxValue)
                cell.Y.Least = cell.Y.Most = MathF.Max(cell.Y.Least, MeasureHeight(cell.Text, cell.Style!, cell.X.Size));
        }
        for (var i = 0; i < cellCount; i++)
            if (cells[i].IsGroup) Share(i, widths: false);
    }

    /// <summary>Areas stand by themselves, wherever they were opened.</summary>
    static int Part(int place)
    {
        while (place < cellCount && cells[place].Kind == CellKind.Area) place = cells[place].End;
        return place;
    }

    static ref Extent Along(int place, bool widths)
    {
        ref var cell = ref cells[place];
        if (widths) return ref cell.X;
        return ref cell.Y;
    }

    static (float Before, float After) PaddingOf(in Cell cell, bool widths)
    {
        if (cell.Style == null || cell.Kind == CellKind.Scroll) return default;
        var padding = cell.Style.Padding;
        return widths ? (padding.Left, padding.Right) : (padding.Top, padding.Bottom);
    }

    static float BarRoom(in Cell scroll) => scroll.Overflows ? scroll.Style!.Width + scroll.Style.Margin.Left : 0;

    /// <summary>What a group wants, from what its parts want.</summary>
    static void Gather(int group, bool widths)
    {
        ref var cell = ref cells[group];
        var inLine = cell.Kind == CellKind.Row == widths;
        var least = 0f;
        var most = 0f;
        var gap = 0f;
        var grows = false;
        var first = true;
        var before = 0f;
        var after = 0f;
        for (var i = Part(group + 1); i < cell.End; i = Part(cells[i].End))
        {
            if (cells[i].Kind is CellKind.Space or CellKind.Spring)
            {
                ref var blank = ref Along(i, widths);
                blank.Least = blank.Most = inLine ? cells[i].Blank : 0;
                if (!inLine) continue;
                grows |= cells[i].Kind == CellKind.Spring;
                (least, most) = (least + gap + blank.Most, most + gap + blank.Most);
                gap = 0;
                first = false;
                continue;
            }
            ref readonly var part = ref Along(i, widths);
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
                before = MathF.Max(before, part.Before);
                after = MathF.Max(after, part.After);
            }
            first = false;
        }

        ref var whole = ref Along(group, widths);
        if (cell.Kind == CellKind.Scroll)
        {
            // it shows what it can, and grows into what is free
            if (widths) cell.Content.X = least;
            else cell.Content.Y = most;
            if (widths) most += BarRoom(cell);
            else least = 0;
            whole.Before = 0;
            whole.After = 0;
            whole.Grows = whole.Limit == float.MaxValue;
        }
        else
        {
            var (start, end) = PaddingOf(cell, widths);
            (least, most) = (least + start + end, most + start + end);
            // a bare group stands as far from its neighbours as its parts would
            if (cell.Style == null)
            {
                whole.Before = before;
                whole.After = after;
            }
            whole.Grows = whole.Limit == float.MaxValue && (grows || (widths && cell.Style != null));
        }
        if (whole.Limit < float.MaxValue && whole.Most == whole.Limit) return;
        whole.Least = MathF.Min(MathF.Max(whole.Least, least), whole.Limit);
        whole.Most = MathF.Min(MathF.Max(whole.Most, most), whole.Limit);
    }

    /// <summary>Gives the parts of a group their places.</summary>
    static void Share(int group, bool widths)
    {
        ref var cell = ref cells[group];
        ref var whole = ref Along(group, widths);
        var own = cell.Kind is CellKind.Area or CellKind.Scroll;
        if (cell.Kind == CellKind.Area) whole.Size = whole.Most;
        var (start, end) = PaddingOf(cell, widths);
        var at = (own ? 0 : whole.Start) + start;
        var room = whole.Size - start - end;
        if (cell.Kind == CellKind.Scroll)
        {
            if (widths) cell.Content.X = room = MathF.Max(room - BarRoom(cell), cell.Content.X);
            else room = MathF.Max(room, cell.Content.Y);
        }

        if (cell.Kind == CellKind.Row == widths) ShareLine(group, widths, at, room);
        else ShareSides(group, widths, at, room);
    }

    /// <summary>
    /// The widths of parts that stand below each other, the heights of those side by side: each takes the full room, or stands in the
    /// middle of a row.
    /// </summary>
    static void ShareSides(int group, bool widths, float at, float room)
    {
        for (var i = Part(group + 1); i < cells[group].End; i = Part(cells[i].End))
        {
            ref var part = ref Along(i, widths);
            var fills = widths ? part.Grows || cells[i].IsGroup : cells[i].IsGroup || part.Limit == float.MaxValue;
            part.Size = fills ? MathF.Max(MathF.Min(room, part.Limit), widths ? 0 : part.Least)
                : MathF.Min(part.Most, MathF.Max(room, part.Least));
            part.Start = at + (widths ? 0 : MathF.Max((room - part.Size) / 2, 0));
        }
    }

    /// <summary>
    /// One after the other: each gets what it wants, squeezed when there is too little; what is left goes to springs, else to those that
    /// grow.
    /// </summary>
    static void ShareLine(int group, bool widths, float at, float room)
    {
        var end = cells[group].End;
        var least = 0f;
        var most = 0f;
        var gaps = 0f;
        var springs = 0;
        var growing = 0;
        var gap = 0f;
        var first = true;
        for (var i = Part(group + 1); i < end; i = Part(cells[i].End))
        {
            ref var part = ref Along(i, widths);
            var blank = cells[i].Kind is CellKind.Space or CellKind.Spring;
            part.Start = first ? 0 : blank ? gap : MathF.Max(gap, part.Before);
            gaps += part.Start;
            least += part.Least;
            most += part.Most;
            gap = part.After;
            first = false;
            if (cells[i].Kind == CellKind.Spring) springs++;
            else if (part.Grows) growing++;
        }
        var free = room - gaps - most;
        var squeeze = free < 0 && most > least ? Math.Clamp(-free / (most - least), 0, 1) : 0;
        var level = free > 0 && springs == 0 && growing > 0 ? Level(group, widths, free) : 0;
        for (var i = Part(group + 1); i < end; i = Part(cells[i].End))
        {
            ref var part = ref Along(i, widths);
            part.Size = part.Most + (part.Least - part.Most) * squeeze;
            if (cells[i].Kind == CellKind.Spring) part.Size = MathF.Max(free, 0) / springs;
            else if (part.Grows && level > 0) part.Size = MathF.Max(part.Size, MathF.Min(level, part.Limit));
            at += part.Start;
            part.Start = at;
            at += part.Size;
        }
    }

    /// <summary>The size up to which the growing parts of a group can all be filled with what is free.</summary>
    static float Level(int group, bool widths, float free)
    {
        var (low, high) = (0f, 0f);
        for (var i = Part(group + 1); i < cells[group].End; i = Part(cells[i].End))
            if (Along(i, widths).Grows) high = MathF.Max(high, Along(i, widths).Most);
        high += free;
        for (var round = 0; round < 24; round++)
        {
            var middle = (low + high) / 2;
            var needed = 0f;
            for (var i = Part(group + 1); i < cells[group].End; i = Part(cells[i].End))
            {
                ref readonly var part = ref Along(i, widths);
                if (part.Grows) needed += MathF.Max(MathF.Min(middle, part.Limit) - part.Most, 0);
            }
            if (needed > free) high = middle;
            else low = middle;
        }
        return low;
    }
}
