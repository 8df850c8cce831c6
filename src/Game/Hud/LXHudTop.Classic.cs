namespace Lorvex;

/// <summary>The classic bar, for who prefers it: both sides at full size, with their names.</summary>
public sealed partial class LXHudTop
{
    // On a screen 1080 high: a side's plate, the one between them, and the points below.
    const float PlateWide = 330;
    const float PlateTall = 70;
    const float PlateTop = 12;
    const float MiddleWide = 158;
    const float BigDisc = 40;
    const float BigGap = 12;

    const float FlagSide = 52;

    /// <summary>Below the name of the mode, which stands under the middle.</summary>
    const float BigDiscTop = 106;

    static readonly string[] codes = ["UA", "RU"];

    /// <summary>Around a point that is wholly held, or nobody's.</summary>
    static readonly Color quietRim = Color.White.WithAlpha(0.35f);

    static readonly Color plateColor = new(0.09f, 0.106f, 0.078f, 0.9f), middleColor = new(0.059f, 0.071f, 0.051f, 0.94f);

    static readonly Style
        sideName = new() { Font = LXUiSkin.FontBold, Size = 21, Align = Align.MiddleLeft },
        sideNameRight = sideName with { Align = Align.MiddleRight },
        sideLine = new() { Font = LXUiSkin.Font, Size = 15, Align = Align.MiddleLeft, Text = LXUiSkin.Muted },
        sideLineRight = sideLine with { Align = Align.MiddleRight },
        bigScore = new() { Font = LXUiSkin.FontBold, Size = 38, Align = Align.MiddleCenter },
        bigClock = new() { Font = LXUiSkin.FontBold, Size = 28, Align = Align.MiddleCenter },
        caption = new() { Font = LXUiSkin.Font, Size = 13, Align = Align.MiddleCenter, Text = LXUiSkin.Muted, Fits = true,
            Padding = new(6, 0) },
        code = new() { Font = LXUiSkin.FontBold, Size = 22, Align = Align.MiddleCenter, Shadow = Color.Black.WithAlpha(0.55f) },
        what = caption with { Size = 11 },
        modeLine = caption with { Text = LXUiSkin.Accent, Outline = Color.Black.WithAlpha(0.6f) },
        bigLetter = new() { Font = LXUiSkin.FontBold, Size = 19, Align = Align.MiddleCenter };

    void DrawClassic(float middle)
    {
        for (var side = 0; side < 2; side++) DrawPlate(side, middle + (side == 0 ? -85 - PlateWide : 85));

        modeLine.Size = Readable(12);
        var centre = new Rect(middle - MiddleWide / 2, PlateTop, MiddleWide, PlateTall);
        Gui.Draw(centre, LXUiSkin.Chamfer(), middleColor);
        Gui.Fill(new Rect(centre.X + 14, centre.Bottom - 4, MiddleWide - 28, 3), LXUiSkin.Accent);
        Gui.Label(centre with { Y = centre.Y + 4, Height = 34 }, clock, bigClock);
        Gui.Label(centre with { Y = centre.Y + 38, Height = 24 }, below, caption);
        Gui.Label(new Rect(centre.X, 85, MiddleWide, 18), modeName, modeLine);

        var x = middle - (points.Count * (BigDisc + BigGap) - BigGap) / 2;
        foreach (var point in points)
        {
            if (!point) continue;
            var room = new Rect(x, BigDiscTop, BigDisc, BigDisc);
            if (!Contested(point)) Gui.Draw(room.Inset(-1.5f), LXUiSkin.Circle, quietRim);
            DrawPoint(point, room, bigLetter, 1);
            x += BigDisc + BigGap;
        }
    }

    /// <summary>The flag at the outer end, the score at the inner one.</summary>
    void DrawPlate(int side, float x)
    {
        var first = side == 0;
        var color = sides[side];
        Gui.Draw(new Rect(x, PlateTop, PlateWide, PlateTall), LXUiSkin.Chamfer(), plateColor);
        Gui.Fill(new Rect(x + 10, PlateTop + PlateTall - 4, PlateWide - 20, 3), color);
        DrawFlag(side, new Rect(first ? x + 10 : x + PlateWide - 10 - FlagSide, PlateTop + 7, FlagSide, FlagSide), 1);

        Gui.Label(new Rect(first ? x + 10 : x + PlateWide - 10 - FlagSide, PlateTop + 7, FlagSide, FlagSide), codes[side], code);

        var words = new Rect(first ? x + 74 : x + 82, PlateTop + 8, 174, 28);
        Gui.Label(words, LXLang.T(LXFactions.TeamNames[side]), first ? sideName : sideNameRight, color);
        Gui.Label(words with { Y = PlateTop + 36, Height = 24 }, withPlayers[side], first ? sideLine : sideLineRight);
        var inner = new Rect(first ? x + PlateWide - 78 : x + 6, PlateTop, 72, PlateTall - 12);
        Gui.Label(inner with { Height = inner.Height - 10 }, scores[side], bigScore);
        Gui.Label(inner with { Y = PlateTop + 44, Height = 18 }, LXLang.T(LXFrontline.Points ? "POINTS" : "GROUND"), what);
    }
}
