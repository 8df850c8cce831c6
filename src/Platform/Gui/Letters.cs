using System.Runtime.InteropServices;

namespace Lorvex.Platform;

/// <summary>How a text is set, in pixels of the screen. Width 0: never wrapped. PerUnit: pixels for each unit of a size tag.</summary>
readonly record struct Setting(Font Font, int Size, bool Bold = false, bool Italic = false, int Width = 0, bool Rich = false,
    float PerUnit = 0, int Outline = 0);

/// <summary>One sign of a text: its picture beside the start of its line, and where the pen stood.</summary>
readonly record struct Letter(GlyphSpot Spot, float X, float Y, uint Tint, int At, float Pen);

readonly record struct Line(int First, int Count, float Width, float Top, float Baseline, int At);

/// <summary>A text that was shaped, wrapped and drawn into the pages: made once, shown many times.</summary>
sealed class Letters
{
    const int ForgetAfterFrames = 300;

    static readonly Dictionary<(string, Setting), Letters> known = [];
    static readonly List<(string, Setting)> old = [];
    static int generation;
    static int frame;

    public Letter[] All { get; private set; } = [];
    public Line[] Lines { get; private set; } = [];
    public float Width { get; private set; }
    public float Height { get; private set; }

    /// <summary>A word of it had no room in one line.</summary>
    public bool Broken { get; private set; }

    int lastUsed;

    public static Letters Of(string text, in Setting setting)
    {
        ref var place = ref CollectionsMarshal.GetValueRefOrAddDefault(known, (text, setting), out _);
        place ??= Set(text, setting);
        place.lastUsed = frame;
        return place;
    }

    /// <summary>Once a frame: forgets what isn't shown any more.</summary>
    public static void Tidy()
    {
        GlyphPage.Tidy();
        if (generation != GlyphPage.Generation) known.Clear();
        generation = GlyphPage.Generation;
        if (++frame % 64 != 0) return;
        foreach (var (key, letters) in known)
            if (frame - letters.lastUsed > ForgetAfterFrames)
                old.Add(key);
        foreach (var key in old) known.Remove(key);
        old.Clear();
    }

    /// <summary>How far from the start of its line the pen stands before a character.</summary>
    public float PenAt(int character)
    {
        var line = LineOf(character);
        for (var i = line.First; i < line.First + line.Count; i++)
            if (All[i].At >= character)
                return All[i].Pen;
        return line.Width;
    }

    Line LineOf(int character)
    {
        for (var i = Lines.Length - 1; i > 0; i--)
            if (Lines[i].At <= character)
                return Lines[i];
        return Lines[0];
    }

    // ---- setting ----

    readonly record struct Piece(int Start, int Size, uint Tint, bool Bold, bool Italic);

    readonly record struct Shaped(Font Font, ushort Glyph, int At, float Advance, Vector2 Shift, Piece Look, bool Leftward);

    static readonly List<Piece> pieces = [];
    static readonly List<Shaped> shaped = [];
    static readonly List<Letter> letters = [];
    static readonly List<Line> lines = [];
    static bool broken;
    static readonly HarfBuzzSharp.Buffer buffer = new();

    static Letters Set(string text, in Setting setting)
    {
        pieces.Clear();
        pieces.Add(new Piece(0, setting.Size, 0, setting.Bold, setting.Italic));
        if (setting.Rich) text = ReadTags(text, setting);
        Shape(text, setting.Font);

        letters.Clear();
        lines.Clear();
        broken = false;
        var top = 0f;
        var widest = 0f;
        var next = 0;
        for (var start = 0; start <= text.Length;)
        {
            var end = EndOfLine(text, start, next, setting.Width);
            AddLine(text, start, end, ref next, setting, ref top);
            widest = MathF.Max(widest, lines[^1].Width);
            start = end;
            // the blanks and the line feed at which it ends belong to no line
            while (start < text.Length && text[start] == ' ') start++;
            if (start < text.Length && text[start] == '\n') start++;
            else if (start >= text.Length) break;
            while (next < shaped.Count && shaped[next].At < start) next++;
        }
        return new Letters { All = [.. letters], Lines = [.. lines], Width = widest, Height = top, Broken = broken };
    }

    static void Shape(string text, Font font)
    {
        shaped.Clear();
        var start = 0;
        var piece = 0;
        while (start < text.Length)
        {
            while (piece + 1 < pieces.Count && pieces[piece + 1].Start <= start) piece++;
            var stop = piece + 1 < pieces.Count ? pieces[piece + 1].Start : text.Length;
            // as far as one face reaches
            Font? face = null;
            var end = start;
            var leftward = Leftward(text, start);
            while (end < stop && Leftward(text, end) == leftward)
            {
                var sign = char.IsSurrogatePair(text, end) ? char.ConvertToUtf32(text, end) : text[end];
                if (!GoesWithAnyFace(sign))
                {
                    // an accent stays with its letter where that face has it
                    var wanted = face != null && Joins(text, end) && face.Has(sign) ? face : font.For(sign);
                    if (face != null && wanted != face) break;
                    face = wanted;
                }
                end += sign > 0xFFFF ? 2 : 1;
            }
            ShapeRun(text, start, end, face ?? font, pieces[piece], leftward);
            start = end;
        }
    }

    /// <summary>Control characters, and what only tells how the signs beside it are shown.</summary>
    static bool GoesWithAnyFace(int sign) => sign is < ' ' or (>= 0x200B and <= 0x200F) or (>= 0x2028 and <= 0x202E)
        or (>= 0x2060 and <= 0x2069) or (>= 0xFE00 and <= 0xFE0F);

    static bool Joins(string text, int at) => char.GetUnicodeCategory(text, at) is System.Globalization.UnicodeCategory.NonSpacingMark;

    /// <summary>Hebrew, Arabic and their kin are read from the right; their figures aren't.</summary>
    static bool Leftward(string text, int at) => text[at] is (>= '\u0590' and <= '\u08FF') or (>= '\uFB1D' and <= '\uFDFF')
        or (>= '\uFE70' and <= '\uFEFC') && !char.IsDigit(text[at]);

    /// <summary>Letters that are read from the right come as they are read: <see cref="TurnRound"/> places them.</summary>
    static void ShapeRun(string text, int start, int end, Font font, Piece look, bool leftward)
    {
        buffer.ClearContents();
        buffer.AddUtf16(text, start, end - start);
        buffer.GuessSegmentProperties();
        // signs in strangers' names must not turn a line round
        buffer.Direction = leftward ? HarfBuzzSharp.Direction.RightToLeft : HarfBuzzSharp.Direction.LeftToRight;
        font.Shaper.Shape(buffer);
        var infos = buffer.GetGlyphInfoSpan();
        var places = buffer.GetGlyphPositionSpan();
        var scale = look.Size / font.UnitsPerEm;
        for (var read = 0; read < infos.Length; read++)
        {
            var i = leftward ? infos.Length - 1 - read : read;
            var at = (int)infos[i].Cluster;
            // control characters take no room and show nothing, but for the tabulator
            var hidden = text[at] < ' ';
            var advance = hidden ? (text[at] == '\t' ? look.Size * 2 : 0) : places[i].XAdvance * scale + (look.Bold ? look.Size / 40f : 0);
            shaped.Add(new Shaped(font, hidden ? (ushort)0 : (ushort)infos[i].Codepoint, at, advance,
                new Vector2(places[i].XOffset, -places[i].YOffset) * scale, look, leftward));
        }
    }

    /// <summary>Words that are read from the right, with the blanks between them. Their places in the text stay, for carets.</summary>
    static void TurnRound(string text, int from, int to)
    {
        for (var first = from; first < to; first++)
        {
            if (!shaped[first].Leftward) continue;
            var last = first;
            for (var i = first + 1; i < to && (shaped[i].Leftward || text[shaped[i].At] == ' '); i++)
                if (shaped[i].Leftward)
                    last = i;
            for (var (left, right) = (first, last); left < right; left++, right--)
                (shaped[left], shaped[right]) = (shaped[right] with { At = shaped[left].At }, shaped[left] with { At = shaped[right].At });
            first = last;
        }
    }

    static int EndOfLine(string text, int start, int next, int width)
    {
        var pen = 0f;
        var best = -1;
        for (var i = next; i < shaped.Count; i++)
        {
            var at = shaped[i].At;
            if (text[at] == '\n') return at;
            if (at > start && LineBreaks.Allowed(text, at)) best = at;
            pen += shaped[i].Advance;
            if (width == 0 || pen <= width || text[at] == ' ') continue;
            if (best > start) return best;
            // a single word that is too long: anywhere but inside a sign
            if (at > start)
            {
                broken = true;
                return at;
            }
        }
        return text.Length;
    }

    static void AddLine(string text, int start, int end, ref int next, in Setting setting, ref float top)
    {
        var first = letters.Count;
        var last = end;
        while (last > start && text[last - 1] == ' ' && (end < text.Length || setting.Width > 0)) last--;

        // the tallest letters decide where the baseline lies
        var up = setting.Font.Ascent * setting.Size;
        var down = setting.Font.Descent * setting.Size;
        for (var i = next; i < shaped.Count && shaped[i].At < last; i++)
            if (shaped[i].Look.Size > setting.Size)
            {
                up = MathF.Max(up, setting.Font.Ascent * shaped[i].Look.Size);
                down = MathF.Max(down, setting.Font.Descent * shaped[i].Look.Size);
            }

        var after = next;
        while (after < shaped.Count && shaped[after].At < last) after++;
        TurnRound(text, next, after);
        var pen = 0f;
        for (; next < after; next++)
        {
            var sign = shaped[next];
            var x = pen + sign.Shift.X;
            var quarters = (int)MathF.Floor(x * 4 + 0.5f);
            var spot = sign.Glyph == 0 && text[sign.At] <= ' ' ? default
                : GlyphPage.Find(sign.Font, sign.Glyph, sign.Look.Size, quarters & 3, sign.Look.Bold, sign.Look.Italic, setting.Outline);
            letters.Add(new Letter(spot, (quarters >> 2) + spot.Left, MathF.Round(sign.Shift.Y) + spot.Top, sign.Look.Tint, sign.At, pen));
            pen += sign.Advance;
        }
        lines.Add(new Line(first, letters.Count - first, pen, top, MathF.Round(top + up), start));
        top += MathF.Round(up + down);
    }

    // ---- tags ----

    static readonly List<(string Name, Piece Before)> open = [];

    /// <summary>Takes out the tags that are understood and notes what they ask for; anything else stays as text.</summary>
    static string ReadTags(string text, in Setting setting)
    {
        if (!text.Contains('<')) return text;
        var plain = new System.Text.StringBuilder(text.Length);
        open.Clear();
        for (var i = 0; i < text.Length; i++)
        {
            var end = text[i] == '<' ? text.IndexOf('>', i) : -1;
            if (end > 0 && Understand(text.AsSpan(i + 1, end - i - 1), plain.Length, setting)) i = end;
            else plain.Append(text[i]);
        }
        return plain.ToString();
    }

    static bool Understand(ReadOnlySpan<char> tag, int at, in Setting setting)
    {
        var now = pieces[^1] with { Start = at };
        if (tag.StartsWith("/"))
        {
            if (open.Count == 0 || !tag[1..].SequenceEqual(open[^1].Name)) return false;
            pieces.Add(open[^1].Before with { Start = at });
            open.RemoveAt(open.Count - 1);
            return true;
        }
        var equals = tag.IndexOf('=');
        var name = equals < 0 ? tag : tag[..equals];
        var value = equals < 0 ? default : tag[(equals + 1)..];
        var before = now;
        switch (name)
        {
            case "b":
                now = now with { Bold = true };
                break;
            case "i":
                now = now with { Italic = true };
                break;
            case "size" when float.TryParse(value, out var size):
                now = now with { Size = Math.Clamp((int)MathF.Round(size * setting.PerUnit), 1, 400) };
                break;
            case "color" when value.StartsWith("#") && value.Length is 7 or 9
                && uint.TryParse(value[1..], System.Globalization.NumberStyles.HexNumber, null, out var color):
                if (value.Length == 7) color = color << 8 | 255;
                now = now with { Tint = color };
                break;
            default:
                return false;
        }
        open.Add((name.ToString(), before));
        pieces.Add(now);
        return true;
    }
}
