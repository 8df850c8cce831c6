namespace Lorvex;

/// <summary>From the lobby into a battle, and back.</summary>
public static partial class LXNet
{
    internal static void HostStart()
    {
        if (!IsHost || InBattle) return;
        // who fights whom is known before
        TellLobby(now: true);
        foreach (var conn in Session.Link!.Conns) conn.DropWaiting();
        Broadcast(LXTell.BattleBegins, WriteBegin);
        BeginBattle();
    }

    static void WriteBegin(BinaryWriter body)
    {
        body.Write(Session.Map);
        body.Write((byte)Session.BotCode);
        body.Write(LXFrontline.Points);
        body.Write(LXOneLife.Mode);
        body.Write(LXWinter.On(Session.Map));
        LXWeather.Tell(body);
        body.Write(LXMapLayout.Stamp(Session.Map));
    }

    [LXMessage(LXTell.BattleBegins)]
    static void HearBegin(PacketReader body)
    {
        // as long as the lobby hasn't said that it is over, it is the same battle: he would only see the loading cover again
        if (InBattle && Session.ServerInBattle) return;
        Session.ServerInBattle = true;
        Session.Map = LXScenes.Told(body.Text());
        Session.BotCode = body.ReadByte();
        LXFrontline.Points = !body.More || body.ReadBoolean();
        if (body.More) LXOneLife.Mode = body.ReadBoolean();
        LXWinter.Told = !body.More || body.ReadBoolean();
        if (body.More) LXWeather.Hear(body.ReadDouble());
        if (body.More && body.ReadUInt32() != LXMapLayout.Stamp(Session.Map))
            LXNotice.Show(LXLang.T("Your map differs from the host's: you both need the same file {0}", $"{Session.Map}_layout.txt"));
        BeginBattle();
    }

    /// <summary>Enters the battle on this machine. Whoever is in the lobby takes part.</summary>
    public static void BeginBattle()
    {
        Session.InBattle = true;
        Session.LostBattle = false;
        foreach (var player in Players)
        {
            player.Joined = true;
            Forget(player);
        }

        LXMatch.Mode = Session.HasWinner && Session.Map != LXScenes.BunkerMap ? LXGameMode.Capture : LXGameMode.Battle;
        // the host places the bots of a shared battle
        LXMatch.Bots = [0, 0];
        LXScenes.ToBattle(Session.Map);
    }

    static void Forget(LXPlayer player)
    {
        player.Soldier = null;
        player.DeadSince = -1;
        player.SpawnRetryAt = 0;
        player.HasInput = false;
    }

    /// <summary>The host's battle is over; he meets the lobby in the menu. His guests wait for the next one where they are.</summary>
    public static void ReturnToLobby()
    {
        Session.InBattle = false;
        foreach (var player in Players)
        {
            player.Soldier = null;
            player.Ready = false;
        }
        // a battle without rounds has no other end for who died in it
        LXOneLife.RoundOver();
        Notice("Back to the lobby");
        BroadcastLobby();
        Scenes.Load(LXScenes.MenuScene);
    }

    // ---- who comes late ----

    [LXRequest(LXAsk.JoinBattle, LXHeard.InBattle)]
    static void JoinBattle(LXPlayer player, PacketReader body)
    {
        if (player.Conn is not { } conn || player.Joined) return;
        // to his clan, if some of it fight already
        var mate = player.Clan == "" ? null : Players.Find(other => other != player && other.Joined && other.Clan == player.Clan
            && other.Team == player.Team);
        if (mate != null && mate.Squad != player.Squad)
        {
            player.Squad = mate.Squad;
            BroadcastLobby();
        }
        if (Session.Dedicated && player.SquadNo < 1)
        {
            TellPlayer(player, "Join or create a squad to deploy");
            return;
        }
        Forget(player);
        player.Joined = true;
        SendBattleState(conn);
    }

    /// <summary>All that happened so far, in the order in which a client can follow it.</summary>
    static void SendBattleState(LXConn conn)
    {
        Send(conn, LXTell.Lobby, WriteLobby);
        Send(conn, LXTell.BattleBegins, WriteBegin);
        foreach (var kind in LXCopies.All) kind.Introduce(conn);
        LXFront.Introduce(conn);
        LXDigs.Introduce(conn);
        LXSmoke.Introduce(conn);
        LXChute.Introduce(conn);
        LXRounds.Introduce(conn);
    }
}
