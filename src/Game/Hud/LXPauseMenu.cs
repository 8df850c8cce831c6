namespace Lorvex;

/// <summary>What the player finds behind Escape in a battle.</summary>
[NoLayoutPass]
public sealed class LXPauseMenu : Component
{
    const float Width = 660, Inner = 572, RowHeight = 84;

    static readonly Style
        title = new() { Font = LXUiSkin.FontBold, Size = 52, Text = LXUiSkin.Text, Align = Align.MiddleLeft },
        info = new() { Font = LXUiSkin.Font, Size = 24, Text = LXUiSkin.Muted, Align = Align.MiddleLeft, Wrap = true },
        button = LXButtons.Plain with { Size = 28 },
        gold = button with { Size = 22, Back = new(0.42f, 0.36f, 0.08f, 0.96f) },
        small = button with { Size = 22 },
        danger = button with { Back = new(0.35f, 0.1f, 0.1f, 0.96f), Hover = new(Color.White, new(0.5f, 0.14f, 0.13f)) };

    /// <summary>What the battle does meanwhile, and who is left in it.</summary>
    static string Standing() => LXLang.T(LXGameState.Alone ? "The battle is stopped." : "The battle goes on.")
        + $"   {LXLang.T(LXFactions.TeamNames[0])} {LXBattle.Alive(0)}  ·  {LXLang.T(LXFactions.TeamNames[1])} {LXBattle.Alive(1)}";

    /// <summary>What friends type to join; another program may have had the usual port.</summary>
    static string Address()
    {
        if (!LXNet.IsHost || !LXNet.OfflineWar) return "";
        if (ownAddress == "") ownAddress = LXNet.LocalIP();
        return $"\n{LXLang.T("Your address")}: {ownAddress}"
            + (LXNet.Port == LXNet.OfflinePort ? "" : $"   {LXLang.T("Port")}: {LXNet.Port}");
    }

    static string ownAddress = "";

    static void Resume() => LXBattle.Instance?.Get<LXGameState>()?.Resume();

    protected override void DrawGui()
    {
        if (LXGameState.Current != LXGameState.State.Paused || LXSettings.Open || LXLoader.Busy) return;
        Gui.Depth = -110;
        Gui.Backdrop(Color.Black.WithAlpha(0.55f));
        var width = Gui.ScaleTo(1080);
        var height = LXPcHud.Pc ? 760 : 660;
        var panel = new Rect((width - Width) / 2, 540 - height / 2, Width, height);
        Gui.Fill(panel, LXUiSkin.Panel);
        Gui.Fill(panel with { Width = 6 }, LXUiSkin.Olive);

        var (x, y) = (panel.X + 44, panel.Y + 200);
        Gui.Label(new Rect(x, panel.Y + 30, Inner, 70), LXLang.T("PAUSE"), title);
        Gui.Label(new Rect(x, panel.Y + 96, Inner, 68), Standing() + Address(), info);
        Gui.Fill(new Rect(x, panel.Y + 170, Inner, 2), LXUiSkin.Line);

        const float Beside = 180;
        LXTap.Button(new Rect(x, y, Inner - Beside - 16, RowHeight), "RESUME", button, Resume);
        LXTap.Button(new Rect(x + Inner - Beside, y, Beside, RowHeight), "RESPAWN", small, static () =>
        {
            Resume();
            LXNet.RequestRespawn();
        });
        y += 100;
        var (half, right) = (new Rect(x, y, (Inner - 16) / 2, RowHeight), (Inner + 16) / 2);
        LXTap.Button(half, "SETTINGS", button, LXSettings.Show);
        LXTap.Button(half.Moved(right, 0), LXPerfMode.Boost ? "FPS BOOST: ON" : "FPS BOOST: OFF", LXPerfMode.Boost ? gold : small,
            static () => LXPerfMode.Boost = !LXPerfMode.Boost);
        y += 100;
        if (LXPcHud.Pc)
        {
            half = half with { Y = y };
            LXTap.Button(half, LXPcHud.Style == 1 ? "HUD: CLASSIC" : "HUD: REALISTIC", small,
                static () => LXPcHud.Style = 1 - LXPcHud.Style);
            LXTap.Button(half.Moved(right, 0), LXPcHud.Lens ? "BODYCAM LENS: ON" : "BODYCAM LENS: OFF", LXPcHud.Lens ? gold : small,
                static () => LXPcHud.Lens = !LXPcHud.Lens);
            y += 100;
        }
        Row("LEAVE THE BATTLE", button, LXGameState.ToMenu);
        Row("QUIT GAME", danger, static () => Engine.Quit());

        void Row(string label, Style style, Action act)
        {
            LXTap.Button(new Rect(x, y, Inner, RowHeight), label, style, act);
            y += 100;
        }
    }
}
