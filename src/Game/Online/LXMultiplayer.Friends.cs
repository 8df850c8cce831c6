namespace Lorvex;

/// <summary>Together: the battles of this machine and of known hosts, and joining one.</summary>
public sealed partial class LXMultiplayer
{
    const int NameLength = 18;
    const double RefreshSeconds = 5;

    string playerName = "", address = "", portText = "";

    /// <summary>Who answered, by address and port; none yet: still asked.</summary>
    readonly SortedDictionary<string, LXNet.ServerInfo> servers = [];

    double nextRefresh;
    int asked;

    void Remember()
    {
        Prefs.SetString("lx.name", playerName.Trim());
        Prefs.SetString("lx.address", address.Trim());
        Prefs.SetInt("lx.port", Port);
        Prefs.Save();
    }

    int Port => int.TryParse(portText, out var port) && port is > 0 and <= 65535 ? port : LXNet.OfflinePort;

    /// <summary>Whoever has lost his host, or came out of a battle, finds himself before the same page.</summary>
    void FollowLobby()
    {
        if (!LXNet.Active) toldGear = null;
        if (!LXNet.IsClient)
        {
            if (open && page == Page.Friends && Time.Unscaled >= nextRefresh && asked == 0) Refresh();
            return;
        }
        var lobby = !LXNet.InBattle && !LXLoader.Busy;
        if (lobby && !open) Open(Page.Friends);
        if (LXNet.InBattle) open = false;
    }

    void Back()
    {
        Remember();
        if (page == Page.Friends && LXNet.IsClient) LXNet.Leave("");
        else Close();
    }

    /// <summary>A battle and a server of this machine, and the host that was typed.</summary>
    void Refresh()
    {
        nextRefresh = Time.Unscaled + RefreshSeconds;
        var places = new HashSet<(string, int)> { ("127.0.0.1", LXNet.OfflinePort), ("127.0.0.1", LXNet.DefaultPort) };
        if (address.Trim() != "") places.Add((address.Trim(), Port));
        asked = places.Count;
        var found = new List<LXNet.ServerInfo>();
        foreach (var (host, port) in places)
            LXNet.Query(host, port, info =>
            {
                if (info.Online) found.Add(info);
                if (--asked > 0) return;
                servers.Clear();
                foreach (var server in found) servers[$"{server.Address}:{server.Port}"] = server;
            });
    }

    void DrawFriends(Rect panel)
    {
        var (x, inner) = (panel.X + Edge, panel.Width - 2 * Edge);
        Gui.Label(new Rect(x, panel.Y + 22, inner, 62), LXLang.T("PLAY WITH FRIENDS"), title);

        var each = (inner - 2 * Gap) / 4;
        Ask("Your nickname", x, 2 * each - Gap, ref playerName, NameLength);
        Ask("Host address", x + 2 * each, each * 1.4f, ref address, 64);
        Ask("Port", x + 3.4f * each + Gap, each * 0.6f, ref portText, 5);
        LXTap.Button(new Rect(x, panel.Y + 220, inner, 74), "JOIN", chosen, () => Join(address.Trim(), Port));

        Gui.Label(new Rect(x, panel.Y + 330, inner, 32), LXLang.T("BATTLES FOUND"), head);
        var y = panel.Y + 374;
        foreach (var (place, server) in servers)
        {
            var row = new Rect(x, y, inner, 92);
            Gui.Fill(row, LXUiSkin.Panel);
            Gui.Label(row with { X = x + 20, Height = 50 }, $"{server.Map} · {(server.OneLife ? "ONE LIFE" : server.Capture ? "CAPTURE" : "FRONTLINE")}", number with { Align = Align.MiddleLeft });
            Gui.Label(new Rect(x + 20, y + 48, inner - 300, 34), $"{server.Leader}  {server.Players} / {server.Max}  ·  {place}", about);
            if (server.Compatible) LXTap.Button(new Rect(row.Right - 232, y + 12, 220, 68), "JOIN", chosen, () => Join(server.Address, server.Port));
            else Gui.Label(new Rect(row.Right - 252, y + 12, 240, 68), LXLang.T("other version"), about);
            y += 104;
        }
        if (servers.Count == 0) Gui.Label(new Rect(x, y, inner, 40), LXLang.T("None on this machine, none at the address above."), about);

        Gui.Label(new Rect(x + 260, panel.Y + 928, inner - 260, 64), LXNet.Status, about);
        LXTap.Button(new Rect(x, panel.Y + 928, 240, 64), "BACK", plain, Back);

        void Ask(string label, float at, float width, ref string text, int longest)
        {
            Gui.Label(new Rect(at, panel.Y + 104, width, 32), LXLang.T(label), head);
            Gui.Field(new Rect(at, panel.Y + 140, width, 62), ref text, longest);
        }
    }

    void Join(string host, int port)
    {
        Remember();
        if (host == "") LXNotice.Show("Enter the host's address first");
        else LXNet.Join(playerName, host, port);
    }
}
