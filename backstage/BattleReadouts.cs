using System.Diagnostics;

namespace Lorvex.Backstage;

/// <summary>A whole battle display with made-up men and numbers. It measures itself.</summary>
[NoLayoutPass]
sealed class BattleReadouts : Component
{
    static readonly Color accent = new(0.53f, 0.67f, 0.28f);
    static readonly Color sand = new(0.79f, 0.725f, 0.56f);
    static readonly Color dark = new(0.06f, 0.07f, 0.05f);
    static readonly Color red = new(0.91f, 0.28f, 0.23f);
    static readonly Color shade = new(0, 0, 0, 0.7f);

    readonly Style count = new() { Size = 44, Align = Align.MiddleRight, Rich = true, Shadow = shade };
    readonly Style name = new() { Size = 19, Align = Align.MiddleLeft, Shadow = shade };
    readonly Style chip = new() { Size = 14, Align = Align.MiddleCenter, Text = sand };
    readonly Style point = new() { Size = 16, Align = Align.MiddleCenter, Shadow = shade, ShadowShift = new(1, 1) };
    readonly Style feed = new() { Size = 19, Align = Align.MiddleCenter, Rich = true };
    readonly Style row = new() { Size = 16, Align = Align.MiddleLeft };
    readonly Style score = new() { Size = 16, Align = Align.MiddleRight, Text = sand };
    readonly Style tag = new() { Size = 15, Align = Align.LowerCenter, Outline = shade, OutlineWidth = 1 };

    static readonly string[] points = ["N", "NE", "E", "SE", "S", "SW", "W", "NW"];
    static readonly string[] keys = ["R", "B", "G", "4", "X", "M", "ALT", "TAB"];
    static readonly string[] actions = ["Reload", "Fire mode", "Smoke", "Bandage", "Drone", "Map", "Cursor", "HUD"];
    static readonly string[] soldiers = ["Бондар", "Савченко", "Shepard", "Ткач", "Kovalenko", "Гриценко", "Мельник",
        "Rusnak", "Лисенко", "Дорош"];
    static readonly string[] kills = ["<color=#6ea0ff>Савченко</color>   AK-74   <color=#ff7a70>Орлов</color>",
        "<color=#ff7a70>Громов</color>   FPV   <color=#6ea0ff>Ткач</color>",
        "<color=#6ea0ff>Kovalenko</color>   RPG-7   <color=#ff7a70>Зайцев</color>"];
    readonly string[] numbers = [.. Enumerable.Range(0, 361).Select(number => $"{number}")];

    readonly Vector2[] men = new Vector2[40];

    public BattleReadouts()
    {
        var random = new Random(4);
        for (var i = 0; i < men.Length; i++) men[i] = new(random.Next(240), (i % 2 == 0 ? 140 : 10) + random.Next(80));
    }

    /// <summary>The quickest frame, in seconds, and what it left behind.</summary>
    public double Best = 1;

    public long Garbage = long.MaxValue;

    protected override void DrawGui()
    {
        if (Gui.Pass != GuiPass.Repaint || !Pictures.DrawThisFrame) return;
        var watch = Stopwatch.GetTimestamp();
        var bytes = GC.GetAllocatedBytesForCurrentThread();
        Draw(Gui.ScaleTo(1080), 1080);
        Best = Math.Min(Best, Stopwatch.GetElapsedTime(watch).TotalSeconds);
        Garbage = Math.Min(Garbage, GC.GetAllocatedBytesForCurrentThread() - bytes);
    }

    void Draw(float w, float h)
    {
        var heading = (float)(Time.Unscaled * 12 % 360);

        // who stands where
        for (var i = 0; i < soldiers.Length; i++)
        {
            var place = new Vector2(w * (0.1f + 0.064f * i), h * (0.42f + 0.03f * MathF.Sin(i * 2.1f)));
            Gui.Label(Rect.Around(place, 120, 20), soldiers[i], tag, i % 3 == 0 ? sand : Color.White);
            Gui.Fill(new(place.X - 20, place.Y + 13, 40, 3), dark.WithAlpha(0.6f));
            Gui.Fill(new(place.X - 20, place.Y + 13, 40 - i * 3, 3), accent);
        }

        Compass(w, heading);
        Ammunition(w, h);
        Keys(h);
        Map(new Rect(30, 30, 240, 240), heading);

        for (var i = 0; i < kills.Length; i++)
        {
            var line = new Rect(w - 470, 40 + i * 34, 440, 28);
            Gui.Fill(line, dark.WithAlpha(0.45f));
            Gui.Label(line, kills[i], feed);
        }

        Scores(new Rect(w - 470, 190, 440, 0));

        // four arms around the middle: a hit
        for (var arm = 0; arm < 4; arm++)
            using (Gui.Keep())
            {
                Gui.Turn(45 + 90 * arm, new(w / 2, h / 2));
                Gui.Fill(new(w / 2 + 11, h / 2 - 1.5f, 14, 3), Color.White.WithAlpha(0.95f));
            }
        Gui.Fill(Rect.Around(new(w / 2, h / 2), 6, 6), Color.Black.WithAlpha(0.5f));
        Gui.Fill(Rect.Around(new(w / 2, h / 2), 4, 4), Color.White.WithAlpha(0.85f));
    }

    void Compass(float w, float heading)
    {
        Gui.Fill(new(w / 2 - 197, 44, 394, 1), Color.White.WithAlpha(0.3f));
        for (var tick = 0; tick < 360; tick += 5)
        {
            var away = (tick - heading + 540) % 360 - 180;
            if (MathF.Abs(away) > 58) continue;
            var x = w / 2 + 3.4f * away;
            var alpha = Math.Clamp((58 - MathF.Abs(away)) / 14, 0, 1);
            var major = tick % 45 == 0;
            Gui.Fill(new(x - 0.5f, major ? 33 : 38, 1, major ? 11 : 6), Color.White.WithAlpha((major ? 0.8f : 0.45f) * alpha));
            if (major) Gui.Label(new(x - 24, 10, 48, 20), points[tick / 45], point, Color.White.WithAlpha(alpha));
        }
        Gui.Fill(new(w / 2 - 1, 28, 2, 18), sand);
        Gui.Label(new(w / 2 - 30, 48, 60, 22), numbers[(int)MathF.Round(heading)], point, sand);
    }

    void Ammunition(float w, float h)
    {
        var panel = new Rect(w - 300, h - 122, 270, 86);
        Gui.Fill(panel, dark.WithAlpha(0.35f));
        Gui.Fill(panel with { Width = 4 }, accent);
        Gui.Label(new(panel.X + 16, panel.Y + 8, 150, 24), "AK-74", name);
        Gui.Fill(new(panel.X + 16, panel.Y + 36, 56, 20), Color.White.WithAlpha(0.1f));
        Gui.Label(new(panel.X + 16, panel.Y + 36, 56, 20), "AUTO", chip);
        Gui.Label(new(panel.X, panel.Y + 4, panel.Width - 14, 54), "24<size=24><color=#8a9092> | 90</color></size>", count);
        for (var round = 0; round < 30; round++)
            Gui.Fill(new(panel.X + 16 + round * 8, panel.Y + 66, 5, 10), round < 24 ? accent : Color.White.WithAlpha(0.12f));
    }

    void Keys(float h)
    {
        var x = 30f;
        for (var i = 0; i < keys.Length; i++)
        {
            var cap = new Rect(x, h - 56, MathF.Max(Gui.Measure(keys[i], chip).X + 14, 26), 26);
            Gui.Fill(cap, dark.WithAlpha(0.6f));
            Gui.Frame(cap, Color.White.WithAlpha(0.25f));
            Gui.Label(cap, keys[i], chip, Color.White);
            var width = Gui.Measure(actions[i], name).X;
            Gui.Label(new(cap.Right + 8, cap.Y, width + 4, 26), actions[i], name);
            x = cap.Right + width + 28;
        }
    }

    /// <summary>Two sides, ten men each.</summary>
    void Scores(Rect room)
    {
        for (var i = 0; i < 20; i++)
        {
            var line = new Rect(room.X + i % 2 * 222, room.Y + i / 2 * 26, 218, 24);
            Gui.Fill(line, dark.WithAlpha(0.35f));
            Gui.Fill(line with { Width = 3 }, i % 2 == 0 ? accent : red);
            Gui.Label(new(line.X + 10, line.Y, 150, 24), soldiers[i * 7 % 10], row);
            Gui.Label(new(line.Right - 40, line.Y, 34, 24), numbers[i * 3 % 17], score);
        }
    }

    /// <summary>It turns with the view; trenches and men lie on it.</summary>
    void Map(Rect room, float heading)
    {
        Gui.Fill(room, dark.WithAlpha(0.55f));
        using (Gui.Group(room))
        {
            Gui.Turn(-heading, room.Size / 2);
            for (var i = -4; i <= 12; i++)
            {
                Gui.Line(new(i * 30, -120), new(i * 30, 360), Color.White.WithAlpha(0.06f));
                Gui.Line(new(-120, i * 30), new(360, i * 30), Color.White.WithAlpha(0.06f));
            }
            var before = new Vector2(-60, 90);
            for (var i = 0; i < 40; i++)
            {
                var next = new Vector2(-60 + i * 9, 100 + 22 * MathF.Sin(i * 0.55f));
                Gui.Line(before, next, sand.WithAlpha(0.8f), 2);
                before = next;
            }
            for (var i = 0; i < men.Length; i++)
                Gui.Fill(Rect.Around(men[i], 6, 6), i % 2 == 0 ? accent : red);
            Gui.Label(new(60, 112, 120, 20), "HILL 84.2", point, sand);
        }
        Gui.Frame(room, Color.White.WithAlpha(0.2f));
    }
}
