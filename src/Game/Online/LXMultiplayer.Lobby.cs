namespace Lorvex;

/// <summary>
/// With a host. In a war the player chooses his side, then his squad, and deploys. Where somebody leads the game, all of it is
/// one page: everybody says that he is ready, and the leader chooses the match and starts it.
/// </summary>
public sealed partial class LXMultiplayer
{
    const float LineHeight = 30;

    /// <summary>Seconds within which a server tells of its war, if it has one.</summary>
    const double WarSeconds = 4;

    sealed class Visit
    {
        public bool ChoosesSide = true;

        /// <summary>When the lobby was there; below 0: not yet.</summary>
        public double MetAt = -1;

        public bool War;

        /// <summary>What this host knows of the player's soldier.</summary>
        public LXKit.Choice? Told;
    }

    static Visit Here => LXNet.Session.Own<Visit>();

    void DrawLobby(Rect panel)
    {
        var x = panel.X + Edge;
        var inner = panel.Width - 2 * Edge;
        if (LXNet.InFriendBunker)
        {
            // he is led in, and has nothing to choose
            var whose = LXSocial.Party.LeaderName is { Length: > 0 } leader ? $"  ·  {leader}" : "";
            Gui.Label(new Rect(x, panel.Y + 18, inner, 28), LXLang.T("BUNKER"), head with { Text = LXUiSkin.Accent });
            Gui.Label(new Rect(x, panel.Y + 48, inner, 62), LXLang.T("ENTERING THE BUNKER") + whose, title);
            Gui.Label(new Rect(x, panel.Y + 112, inner, 34), LXLang.T(LXNet.Status), about);
            DrawFoot(panel, "CANCEL");
            return;
        }
        if (LXNet.Me is not { } me)
        {
            Gui.Label(new Rect(x, panel.Y + 60, inner, 62), LXLang.T("Connecting..."), title);
            DrawFoot(panel, "CANCEL");
            return;
        }
        if (Here.MetAt < 0) Here.MetAt = Time.Unscaled;
        // a friend's battle is a war as soon as it says so, a server's until it doesn't
        Here.War |= LXWar.Persistent && LXWar.Endless;
        var inWar = Here.War || (LXNet.PlayerOf(0) == null && Time.Unscaled - Here.MetAt < WarSeconds);
        SyncSoldier(me);

        Gui.Label(new Rect(x, panel.Y + 18, inner, 28),
            LXLang.T(inWar ? "PERSISTENT WAR" : LXNet.IsLeader ? "YOU LEAD THIS GAME" : "LOBBY"), head with { Text = LXUiSkin.Accent });
        if (inWar && Here.ChoosesSide && !LXSocial.Led) DrawSides(panel, me);
        else DrawSquadPage(panel, me, inWar);
        DrawFoot(panel, "LEAVE");
    }

    // ---- first the side ----

    void DrawSides(Rect panel, LXPlayer me)
    {
        var x = panel.X + Edge;
        var inner = panel.Width - 2 * Edge;
        Gui.Label(new Rect(x, panel.Y + 48, inner, 62), LXLang.T("CHOOSE YOUR SIDE"), title);
        var ends = LXWar.HasClock ? $"  ·  {LXLang.T("ends in ")}{LXWar.ResetText()}" : "";
        Gui.Label(new Rect(x, panel.Y + 112, inner, 34), MapName(LXNet.Session.Map) + ends, about);
        for (var i = 0; i < 2; i++)
        {
            var side = i;
            var card = new Rect(x + i * (inner + 24) / 2, panel.Y + 176, (inner - 24) / 2, 700);
            LXTap.Button(card, "", plain with { Back = LXUiSkin.Panel }, () =>
            {
                ChooseSide(me, side);
                Here.ChoosesSide = false;
            });
            Gui.Fill(card with { Y = card.Bottom - 10, Height = 10 }, LXFactions.TeamColors[i]);
            if (me.Team == i) Gui.Fill(card with { Height = 6 }, LXUiSkin.Accent);
            Gui.Draw(new Rect(card.Center.X - 195, card.Y + 90, 390, 260), Flag(i));
            Gui.Label(new Rect(card.X, card.Y + 390, card.Width, 110), LXLang.T(LXFactions.TeamNames[i]),
                title with { Size = 84, Align = Align.MiddleCenter });
            var squads = LXSquads.All.Count(squad => squad.Team == side);
            Gui.Label(new Rect(card.X, card.Y + 510, card.Width, 40),
                $"{LXLang.T("players: {0}", LXNet.Count(i))}   ·   {LXLang.T("squads: {0}", squads)}",
                about with { Size = 26, Align = Align.MiddleCenter });
        }
    }

    static void ChooseSide(LXPlayer me, int side)
    {
        if (me.Team != side) LXNet.Request(LXAsk.Side, body => body.Write([(byte)side, 0]));
        // among friends there is nothing else to choose
        if (LXNet.IsClient && LXNet.Session.ServerInBattle && !LXWar.Persistent) LXNet.Request(LXAsk.JoinBattle);
    }

    static readonly Texture?[] flags = new Texture?[2];

    static Texture Flag(int side) => flags[side] is { } made && made ? made : flags[side] = (Texture)LXEmote.FlagTex(side).Keep();

    // ---- then the squad, and what he takes along ----

    void DrawSquadPage(Rect panel, LXPlayer me, bool inWar)
    {
        var x = panel.X + Edge;
        var inner = panel.Width - 2 * Edge;
        var room = new Rect(x, panel.Y + 124, inner, 776);
        var left = room.Width * 0.4f;
        var middle = room.Width * 0.27f;
        if (inWar)
        {
            // his group's leader has chosen it for all
            if (!LXSocial.Led) LXTap.Button(new Rect(x, panel.Y + 54, 170, 56), "‹  SIDE", plain, static () => Here.ChoosesSide = true);
            Gui.Label(new Rect(x + 194, panel.Y + 50, left, 62), LXLang.T(LXFactions.TeamNames[me.Team]), title,
                LXFactions.TeamColors[me.Team]);
            DrawSquads(room with { Width = left }, me);
            DrawFounding(new Rect(x + left + 24, room.Y, middle, room.Height), me);
        }
        else
        {
            Gui.Label(new Rect(x, panel.Y + 48, left, 62), MapName(LXNet.Session.Map), title);
            var each = (left - Gap) / 2;
            for (var i = 0; i < 2; i++) DrawSide(new Rect(x + i * (each + Gap), room.Y, each, room.Height), i, me);
            DrawSquads(new Rect(x + left + 24, room.Y, middle, room.Height - 350), me);
            DrawFounding(new Rect(x + left + 24, room.Bottom - 336, middle, 336), me);
            if (LXNet.IsLeader && !LXNet.Session.ServerInBattle) DrawMatch(new Rect(panel.Right - Edge - 760, panel.Y + 50, 760, 60));
        }
        DrawSoldier(new Rect(x + left + middle + 48, room.Y, inner - left - middle - 48, room.Height), me);
        DrawAction(new Rect(panel.Right - Edge - ActionWide, panel.Y + 916, ActionWide, 84), me, inWar);
    }

    void DrawAction(Rect room, LXPlayer me, bool inWar)
    {
        // a server deploys squads only, a friend everybody
        var mayDeploy = me.SquadNo > 0 || LXNet.PlayerOf(0) != null;
        if (LXNet.Session.ServerInBattle && mayDeploy)
            LXTap.Button(room, LXLang.T("DEPLOY") + (me.SquadNo > 0 ? $"  ·  {LXLang.T("SQUAD")} {me.SquadNo}" : ""), start,
                static () => LXNet.Request(LXAsk.JoinBattle));
        else if (LXNet.Session.ServerInBattle || inWar)
            Gui.Label(room, LXLang.T(LXNet.Session.ServerInBattle ? "Join or create a squad to deploy" : "The war is starting..."),
                number with { Size = 28 });
        else if (LXNet.IsLeader) LXTap.Button(room, "START THE BATTLE", start, LXNet.StartMatch);
        else
        {
            LXTap.Button(room, me.Ready ? "READY ✔" : "READY", me.Ready ? start : plain,
                () => LXNet.Request(LXAsk.Ready, body => body.Write(!me.Ready)));
            var waits = LXNet.PlayerOf(LXNet.Session.LeaderId) is { } leader ? LXLang.T("{0} starts the battle", leader.Name)
                : LXLang.T("Waiting for players");
            Gui.Label(room.Moved(-room.Width - 24, 0), waits, about with { Align = Align.MiddleRight });
        }
    }

    /// <summary>A side's flag, which is pressed to join it, and who fights there.</summary>
    static void DrawSide(Rect room, int side, LXPlayer me)
    {
        var flag = room with { Height = 100 };
        var own = me.Team == side;
        LXTap.Button(flag, "", own ? chosen : plain, () => ChooseSide(me, side));
        Gui.Draw(new Rect(flag.X + 12, flag.Y + 20, 90, 60), Flag(side));
        Gui.Label(new Rect(flag.X + 116, flag.Y + 12, flag.Width - 124, 44), LXLang.T(LXFactions.TeamNames[side]),
            title with { Size = 30, Text = own ? LXUiSkin.Ink : Color.White });
        Gui.Label(new Rect(flag.X + 116, flag.Y + 12, flag.Width - 132, 44), $"{LXNet.Count(side)}",
            number with { Text = own ? LXUiSkin.Ink : LXUiSkin.Muted, Align = Align.MiddleRight });
        Gui.Label(new Rect(flag.X + 116, flag.Y + 54, flag.Width - 124, 32), LXLang.T(own ? "YOUR SIDE" : "tap to join"),
            about with { Text = own ? LXUiSkin.Ink : LXUiSkin.Muted });

        var y = flag.Bottom + Gap;
        Gui.Fill(room with { Y = y, Height = room.Bottom - y }, LXUiSkin.Panel);
        foreach (var player in LXNet.Players)
        {
            if (player.Team != side || y + LineHeight > room.Bottom) continue;
            var squad = player.SquadNo > 0 ? $"({player.SquadNo}) " : "";
            var ready = player.Ready && !LXNet.Session.ServerInBattle ? "  ✔" : "";
            Gui.Label(new Rect(room.X + 14, y + 4, room.Width - 28, LineHeight),
                squad + player.Name + (LXSquads.IsLeader(player) ? "  ★" : "") + ready, about, ColorOf(player, me));
            y += LineHeight;
        }
    }

    static readonly Color squadMate = new(0.45f, 0.95f, 0.45f);

    static Color ColorOf(LXPlayer player, LXPlayer me) =>
        player == me ? LXUiSkin.Accent
        : player.Team == me.Team && player.SquadNo > 0 && player.SquadNo == me.SquadNo ? squadMate : LXUiSkin.Text;

    /// <summary>Who leads the lobby chooses the map, and how many bots fight on each side.</summary>
    static void DrawMatch(Rect room)
    {
        var map = Math.Max(Array.IndexOf(OfflineMaps, LXNet.Session.Map), 0);
        LXTap.Button(room with { Width = 60 }, "<", plain, () => Choose(OfflineMaps.Length - 1));
        LXTap.Button(room with { X = room.X + 66, Width = 60 }, ">", plain, () => Choose(1));
        for (var i = 0; i < 2; i++)
        {
            var side = i;
            var at = room.X + 160 + i * 305;
            Gui.Label(new Rect(at, room.Y, 110, room.Height), LXLang.T("BOTS"), head, LXFactions.TeamColors[side]);
            LXTap.Button(new Rect(at + 90, room.Y, 60, room.Height), "−", plain, () => More(side, -1));
            Gui.Label(new Rect(at + 150, room.Y, 60, room.Height), LXNet.BotsFor(side).ToString(), number);
            LXTap.Button(new Rect(at + 210, room.Y, 60, room.Height), "+", plain, () => More(side, 1));
        }

        void Choose(int step) => LXNet.SetMatch(OfflineMaps[(map + step) % OfflineMaps.Length], LXNet.Session.BotCode);

        static void More(int side, int step) =>
            LXNet.SetMatch(LXNet.Session.Map, LXNet.MakeBotCode(LXNet.BotsFor(0) + (side == 0 ? step : 0),
                LXNet.BotsFor(1) + (side == 1 ? step : 0)));
    }
}
