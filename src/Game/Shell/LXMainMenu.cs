namespace Lorvex;

/// <summary>The menu: where to fight on the left, the poster behind, what belongs to the player at the top right.</summary>
public static class LXMainMenu
{
    const float Left = 64;

    /// <summary>How far from the right edge the buttons in the upper corner reach, on a screen 1920 wide.</summary>
    internal const float CornerWide = 1044;

    /// <summary>Width of the row that most come for; what the player has learned is as wide.</summary>
    const float Primary = 620;

    public static ScreenCanvas Build(Node parent)
    {
        var canvas = LXUi.Canvas(parent, "Main menu", 60);
        var menu = canvas.Node;
        // right after the first start it may still be in the making
        if (Resources.Complete && Resources.Get<Texture>("lorvex_menu") is { } picture)
        {
            var poster = LXUi.Part(menu, "Poster").Fill();
            poster.Proportion = (float)picture.Width / picture.Height;
            poster.Covers = true;
            poster.Node.Add(new CanvasImage { Texture = picture, Catches = false });
        }
        var shade = LXUi.Box(menu, "Fade", new Color(0.04f, 0.05f, 0.035f, 0.94f), LXUi.GradientLeft).Fill();
        shade.AnchorMax = new Vector2(0.55f, 1);

        Line("L O R V E X", 30, Color.White, 430, 44);
        Line("P E R S I S T E N T   W A R   ·   U K R A I N E   v s   R U S S I A", 16, LXUiSkin.Accent, 392, 26);

        Line($"{LXLang.T("LEVEL")} {LXXp.Level}   ·   {LXXp.ProgressText}", 20, Color.White, 352, 28);
        Bar("XpBack", Color.Black.WithAlpha(0.55f), Primary);
        Bar("XpFill", LXUiSkin.Accent, MathF.Max(LXXp.Progress * Primary, 2));

        // top to bottom
        var y = 308f;
        Row("Play online", "Ukraine vs Russia · live war", "team", LXUiSkin.Accent, LXMultiplayer.Open, 120);
        Row("Offline", "Solo vs bots · choose map and bots", "team", LXUiSkin.Accent, LXMultiplayer.OpenOffline);
        Row("Armory", "Side · loadout · character · drones", "rifle", LXUiSkin.Sand, LXArmory.Open);
        Row("Settings", "Graphics · controls · sound", "gear", LXUiSkin.Muted, LXSettings.Show);
        if (LXBunker.Enabled) Row("Bunker", "Back to your bunker", "team", LXUiSkin.Sand, LXBunker.BackHome);
        Line(LXScenes.VersionLine, 17, LXUiSkin.Muted, y - 10, 26, bold: false);

        Corner("Quit", "exit", LXUi.Bad, -28, 156, static () => Engine.Quit());
        Corner("Discord", "team", new Color(0.4f, 0.45f, 0.95f), -196, 200, LXSite.OpenCommunity);
        Corner("Quests", "crown", LXUiSkin.Accent, -412, 200, LXQuests.Open);
        Corner("Friends", "team", LXUiSkin.Accent, -628, 200, LXSocial.Open);
        Corner("Stats", "crown", new Color(0.55f, 0.75f, 0.95f), 200 - CornerWide, 200, LXArmory.OpenStats);
        return canvas;

        void Line(string text, float size, Color color, float at, float height, bool bold = true) =>
            LXUi.Label(menu, text, size, color, bold: bold).Place(new(0, 0.5f), new(Left, at), new(800, height));

        void Bar(string name, Color color, float width) => LXUi.Fill(menu, name, color).Place(new(0, 0.5f), new(Left, 328), new(width, 10));

        void Row(string title, string caption, string icon, Color accent, Action act, float height = 86)
        {
            var primary = height > 100;
            var row = LXUi.MakeButton(menu, title, icon, accent, act, primary ? 36 : 28, big: true);
            row.Place(new(0, 0.5f), new(Left, y - height / 2), new(primary ? Primary : 560, height));
            row.Node.Get<CanvasButton>()!.First = primary;
            row.Node.Get<CanvasImage>()!.Color = primary ? new Color(0.2f, 0.26f, 0.12f, 0.97f) : LXUiSkin.Panel.WithAlpha(0.86f);
            var above = LXUi.Label(row.Node, LXLang.T(caption).ToUpperInvariant(), 14, LXUiSkin.Muted, Align.UpperLeft, bold: true);
            above.Fill(24, 12, 10);
            y -= height + 10;
        }

        void Corner(string title, string icon, Color accent, float right, float width, Action act) =>
            LXUi.MakeButton(menu, title, icon, accent, act, 20).Place(Vector2.One, new(right, -28), new(width, 56));
    }
}
