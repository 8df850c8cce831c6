namespace Lorvex;

/// <summary>With a host: the player chooses his side, his squad and his weapons, sees who else is there, and deploys.</summary>
public sealed partial class LXMultiplayer
{
    const float ListBottom = 800, LineHeight = 30;

    string squadName = "";

    void DrawLobby(Rect panel)
    {
        var (x, inner) = (panel.X + Edge, panel.Width - 2 * Edge);
        Gui.Label(new Rect(x, panel.Y + 22, inner, 62), LXNet.Map.ToUpperInvariant(), title);
        Gui.Label(new Rect(x + 260, panel.Y + 928, inner - 260, 64), LXNet.Status, about);
        LXTap.Button(new Rect(x, panel.Y + 928, 240, 64), "LEAVE", plain, Back);
        if (LXNet.Me is not { } me)
        {
            Gui.Label(new Rect(x, panel.Y + 140, inner, 60), LXLang.T("Connecting..."), title);
            return;
        }
        TellSoldier(me);

        var (side, own) = ((inner - 2 * Gap) * 0.29f, (inner - 2 * Gap) * 0.42f);
        for (var i = 0; i < 2; i++) DrawSide(new Rect(x + i * (side + Gap), panel.Y + 110, side, ListBottom - 110), i, me);
        var right = new Rect(x + 2 * (side + Gap), panel.Y + 110, own, ListBottom - 110);
        Gui.Label(right with { Height = 30 }, LXLang.T("YOUR SOLDIER"), head);
        DrawKit(new Rect(right.X, right.Y + 36, own, 136), me.Team);
        DrawSquads(new Rect(right.X, right.Y + 196, own, right.Height - 196), me);

        var act = new Rect(x, panel.Y + 816, inner, 96);
        if (LXNet.ServerInBattle) LXTap.Button(act, "DEPLOY", start, () => Deploy(me));
        else if (LXNet.IsLeader)
        {
            DrawMatch(new Rect(panel.Right - Edge - 760, panel.Y + 26, 760, 60));
            LXTap.Button(act, "START THE BATTLE", start, LXNet.StartMatch);
        }
        else LXTap.Button(act, "READY", me.Ready ? start : plain, () => LXNet.Request(5, body => body.Write(!me.Ready)));
    }

    /// <summary>A side's flag, which is pressed to join it, and who fights there.</summary>
    static void DrawSide(Rect room, int side, LXPlayer me)
    {
        var flag = room with { Height = 116 };
        LXTap.Button(flag, "", me.Team == side ? chosen : plain, () => LXNet.Request(2, body => body.Write([(byte)side, 0])));
        Gui.Draw(new Rect(flag.X + 14, flag.Y + 22, 108, 72), LXEmote.FlagTex(side));
        Gui.Label(new Rect(flag.X + 138, flag.Y + 16, flag.Width - 150, 46), LXFactions.TeamNames[side], title with { Size = 34, Text = me.Team == side ? LXUiSkin.Ink : Color.White });
        Gui.Label(new Rect(flag.X + 138, flag.Y + 62, flag.Width - 150, 34), LXLang.T("players: {0}", LXNet.Count(side)), about with { Text = me.Team == side ? LXUiSkin.Ink : LXUiSkin.Muted });

        var y = flag.Bottom + Gap;
        Gui.Fill(room with { Y = y, Height = room.Bottom - y }, LXUiSkin.Panel);
        foreach (var player in LXNet.Players)
        {
            if (player.Team != side || y + LineHeight > room.Bottom) continue;
            var squad = player.SquadNo > 0 ? $"  ({player.SquadNo}{(LXSquads.IsLeader(player) ? " ★" : "")})" : "";
            var ready = player.Ready && !LXNet.ServerInBattle ? "  ✔" : "";
            var mate = player.Team == me.Team && player.SquadNo > 0 && player.SquadNo == me.SquadNo;
            Gui.Label(new Rect(room.X + 14, y + 4, room.Width - 28, LineHeight), player.Name + squad + ready, about, player == me ? LXUiSkin.Accent : mate ? squadMate : Color.White);
            y += LineHeight;
        }
    }

    static readonly Color squadMate = new(0.45f, 0.95f, 0.45f);

    /// <summary>Those of his side: one to join, or his own to leave; and a new one.</summary>
    void DrawSquads(Rect room, LXPlayer me)
    {
        const float Row = 58;
        Gui.Label(room with { Height = 30 }, LXLang.T("SQUADS"), head);
        var y = room.Y + 36;
        foreach (var squad in LXSquads.All)
        {
            if (squad.Team != me.Team || y + 2 * (Row + 6) > room.Bottom) continue;
            var (row, members) = (new Rect(room.X, y, room.Width, Row), LXSquads.Count(squad.Team, squad.Num));
            Gui.Fill(row, LXUiSkin.Panel);
            Gui.Label(new Rect(row.X + 14, y, row.Width - 200, Row), $"{squad.Num}  {squad.Name}   ·   {members} / {LXSquads.Max}", about, squad.Num == me.SquadNo ? squadMate : Color.White);
            var button = new Rect(row.Right - 176, y + 5, 170, Row - 10);
            if (squad.Num == me.SquadNo) LXTap.Button(button, "LEAVE", plain, LXSquads.AskLeave);
            else if (members < LXSquads.Max) LXTap.Button(button, "JOIN", chosen, () => LXSquads.AskJoin(squad.Num));
            y += Row + 6;
        }
        if (me.SquadNo > 0) return;
        Gui.Field(new Rect(room.X, y, room.Width - 252, Row), ref squadName, 20);
        LXTap.Button(new Rect(room.Right - 240, y, 240, Row), "NEW SQUAD", plain, () => LXSquads.AskCreate(squadName.Trim() == "" ? me.Name : squadName.Trim(), 0));
    }

    /// <summary>Who leads the lobby chooses the map, and how many bots fight on each side.</summary>
    static void DrawMatch(Rect room)
    {
        var map = Math.Max(Array.IndexOf(OfflineMaps, LXNet.Map), 0);
        LXTap.Button(room with { Width = 60 }, "<", plain, () => Choose(OfflineMaps.Length - 1));
        LXTap.Button(room with { X = room.X + 66, Width = 60 }, ">", plain, () => Choose(1));
        for (var i = 0; i < 2; i++)
        {
            var (side, at) = (i, room.X + 160 + i * 305);
            Gui.Label(new Rect(at, room.Y, 110, room.Height), LXLang.T("BOTS"), head, LXFactions.TeamColors[side]);
            LXTap.Button(new Rect(at + 90, room.Y, 60, room.Height), "−", plain, () => More(side, -1));
            Gui.Label(new Rect(at + 150, room.Y, 60, room.Height), LXNet.BotsFor(side).ToString(), number);
            LXTap.Button(new Rect(at + 210, room.Y, 60, room.Height), "+", plain, () => More(side, 1));
        }

        void Choose(int step) => LXNet.SetMatch(OfflineMaps[(map + step) % OfflineMaps.Length], LXNet.BotCode);

        static void More(int side, int step) =>
            LXNet.SetMatch(LXNet.Map, LXNet.MakeBotCode(LXNet.BotsFor(0) + (side == 0 ? step : 0), LXNet.BotsFor(1) + (side == 1 ? step : 0)));
    }

    /// <summary>Servers deploy members of a squad only: who has none joins the first with room, or founds one.</summary>
    static void Deploy(LXPlayer me)
    {
        if (me.SquadNo < 1)
        {
            if (LXSquads.All.Find(squad => squad.Team == me.Team && LXSquads.Count(squad.Team, squad.Num) < LXSquads.Max) is { } squad) LXSquads.AskJoin(squad.Num);
            else LXSquads.AskCreate(me.Name, 0);
        }
        LXNet.Request(9);
    }
}
