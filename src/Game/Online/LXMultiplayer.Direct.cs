namespace Lorvex;

/// <summary>With friends in the same network: one hosts, the others join him by his address.</summary>
public sealed partial class LXMultiplayer
{
    string address = "", portText = "";

    int Port => int.TryParse(portText, out var port) && port is > 0 and <= 65535 ? port : LXNet.DefaultPort;

    /// <summary>Found once: the system has to be asked for it.</summary>
    string ownAddress = "";

    void DrawDirect(Rect panel)
    {
        var x = panel.X + Edge;
        var inner = panel.Width - 2 * Edge;
        if (ownAddress == "") ownAddress = LXNet.LocalIP();
        Gui.Label(new Rect(x, panel.Y + 22, inner, 62), LXLang.T("PLAY WITH FRIENDS"), title);
        Gui.Label(new Rect(x, panel.Y + 88, inner, 34),
            LXLang.T("One of you hosts the battle, the others join with his address. Works in the same network."), about);

        var (left, right) = (new Rect(x, panel.Y + 150, inner * 0.56f, 300),
            new Rect(x + inner * 0.56f + 2 * Gap, panel.Y + 150, inner * 0.44f - 2 * Gap, 300));
        Gui.Fill(left, LXUiSkin.Panel);
        Gui.Fill(right, LXUiSkin.Panel);
        var wide = left.Width - 40;
        Ask(new Rect(left.X + 20, left.Y + 10, wide, 98), "Your nickname", ref playerName, NameLength);
        Ask(new Rect(left.X + 20, left.Y + 112, wide * 0.74f, 98), "Host address", ref address, 64);
        Ask(new Rect(left.X + 20 + wide * 0.76f, left.Y + 112, wide * 0.24f, 98), "Port", ref portText, 5);
        LXTap.Button(new Rect(left.X + 20, left.Y + 220, wide, 66), "JOIN", chosen, () => Join(address.Trim(), Port));

        Gui.Label(new Rect(right.X + 20, right.Y + 10, right.Width - 40, 32), LXLang.T("Your address"), head);
        Gui.Label(new Rect(right.X + 20, right.Y + 46, right.Width - 40, 56), ownAddress, title with { Size = 40, Text = LXUiSkin.Sand });
        Gui.Label(new Rect(right.X + 20, right.Y + 112, right.Width - 40, 100),
            LXLang.T("You play the battle that is chosen on the OFFLINE page. Your friends type this address."), story);
        LXTap.Button(new Rect(right.X + 20, right.Y + 220, right.Width - 40, 66), "HOST", chosen, HostLan);

        Gui.Label(new Rect(x, panel.Y + 470, inner, 32), LXLang.T("BATTLES FOUND"), head);
        var y = panel.Y + 510;
        foreach (var (place, server) in servers)
        {
            if (!server.Online || y + 92 > panel.Y + 920) continue;
            var row = new Rect(x, y, inner, 92);
            Gui.Fill(row, LXUiSkin.Panel);
            Gui.Label(row with { X = x + 20, Height = 50 },
                $"{MapName(server.Map)} · {LXLang.T(server.OneLife ? "ONE LIFE" : server.Capture ? "CAPTURE" : "FRONTLINE")}",
                number with { Align = Align.MiddleLeft });
            // a server without players has no leader
            var leader = server.Leader == "" ? "" : server.Leader + "  ·  ";
            Gui.Label(new Rect(x + 20, y + 48, inner - 300, 34),
                $"{leader}{LXLang.T("players: {0}", server.Players)} / {server.Max}  ·  {place}", about);
            if (server.Compatible) LXTap.Button(new Rect(row.Right - 232, y + 12, 220, 68), "JOIN", chosen,
                () => Join(server.Address, server.Port));
            else
                Gui.Label(new Rect(row.Right - 292, y + 6, 280, 80), LXLang.T("old version: download the latest version on Discord"),
                    wrong with { Wrap = true, Fits = true, Align = Align.MiddleCenter });
            y += 104;
        }
        if (y == panel.Y + 510) Gui.Label(new Rect(x, y, inner, 40), LXLang.T("None on this machine, none at the address above."), about);
        DrawFoot(panel, "BACK");
    }

    void Join(string host, int port)
    {
        SavePrefs();
        if (host == "") LXNotice.Show("Enter the host's address first");
        else LXNet.Join(LXSocial.AnyName, host, port);
    }
}
