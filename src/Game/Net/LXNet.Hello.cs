using System.Net;
using System.Runtime.InteropServices;
using System.Security.Cryptography;

namespace Lorvex;

/// <summary>How players come and go.</summary>
public static partial class LXNet
{
    // Real seconds of silence after which a player is gone: in battle, in battle without a soldier, in the lobby; and a stranger.
    const double SoldierSilence = 30;
    const double JoinedSilence = 75;
    const double LobbySilence = 600;
    const double StrangerSilence = 20;

    const double SweepSeconds = 2;

    /// <summary>Connections that haven't said hello yet.</summary>
    const int MostStrangers = 64;

    /// <summary>Seconds of silence in the lobby of a full server after which a newcomer gets the place.</summary>
    const double LeavesPlace = 10;

    /// <summary>Only equal versions play together.</summary>
    public static string Version { get; } = "lx-mp-25-" + (Resources.Get<string>("lorvex_build")?.Trim() is { Length: > 0 } build ? build
        : "dev");

    /// <summary>
    /// So often it is told to all that somebody came from the same house. Who isn't told of goes quietly, too; the lobby shows everybody.
    /// </summary>
    static readonly LXPace greetings = new(3, 0.2f);

    /// <summary>What a host does now and then, and for whom.</summary>
    sealed class HostEnd
    {
        /// <summary>By house, when the next one is told of.</summary>
        public readonly Dictionary<IPAddress, double> NextGreeting = [];

        public double NextSweep;
        public double NextWaiting;
        public double NextLinkLog;
        public bool LobbyChanged;
        public double NextLobby;
    }

    static HostEnd AsHost => Session.Own<HostEnd>();

    /// <summary>Nobody has a number that somebody had in a game before.</summary>
    static int nextPlayerId = 1;

    // ---- the client ----

    static void Connected(Link game, string name)
    {
        if (game != Session.Link) return;
        Request(LXAsk.Hello, body =>
        {
            body.Write(Version);
            body.Write(LXNameRules.Clean(name));
            // behind the relay a friend is the host
            body.Write(TagFor(Session.JoinedPort == RelayPort ? "relay" : Session.JoinedAddress!));
            // it takes the ground as a whole
            body.Write(true);
        });
        Status = "Connected";
    }

    [LXMessage(LXTell.Welcome)]
    static void Welcome(PacketReader body)
    {
        Session.MyId = body.ReadInt32();
        AsGuest.Token = body.ReadInt32();
    }

    /// <summary>Stands for this machine.</summary>
    public static string DeviceTag() => LXTag.Of(LXAccount.Device);

    /// <summary>
    /// Only the game's own servers learn the one by which the web service knows it. Every other host has one of his own for his list of
    /// bans, and can't pass for this machine with it.
    /// </summary>
    internal static string TagFor(string host) =>
        LXConfig.IsOwn(host)
            || IPAddress.TryParse(host, out var address) && IPAddress.IsLoopback(address)
            ? DeviceTag() : LXTag.Of(LXAccount.Device + host);

    // ---- the host ----

    static void Arrived(LXConn conn)
    {
        var conns = Session.Link!.Conns;
        var strangers = conns.FindAll(static other => other.Player == null);
        // who says nothing makes way for who may, first where most of them come from
        if (strangers.Count >= MostStrangers)
            OnDisconnected(strangers.GroupBy(static other => other.Address).MaxBy(static house => house.Count())!.First());
        conn.Token = NextToken();
        conns.Add(conn);
    }

    /// <summary>Nobody guesses it, and no two have the same.</summary>
    static int NextToken()
    {
        while (true)
        {
            var token = RandomNumberGenerator.GetInt32(1, int.MaxValue);
            if (ConnOf(token) == null) return token;
        }
    }

    static LXConn? ConnOf(int token)
    {
        foreach (var conn in Session.Link!.Conns)
            if (conn.Token == token)
                return conn;
        return null;
    }

    /// <summary>What a connection sends: before it has a player only a hello or a question is heard.</summary>
    internal static void HostMessage(LXConn conn, LXAsk what, PacketReader body)
    {
        if (what == LXAsk.ServerInfo) AnswerQuery(conn);
        else if (conn.Player is { } player) Serve(conn, player, what, body);
        else if (what == LXAsk.Hello) HearHello(conn, body);
    }

    static void Serve(LXConn conn, LXPlayer player, LXAsk what, PacketReader body)
    {
        switch (what)
        {
            // one player for each connection
            case LXAsk.Hello:
                break;
            case LXAsk.DatagramsArrive:
                conn.UdpAck = true;
                break;
            case LXAsk.Input:
                conn.TcpIn++;
                // the same bytes as a datagram
                body.ReadByte();
                HearInput(player, body);
                break;
            case LXAsk.Ping:
                EchoPing(conn, body);
                break;
            default:
                ApplyRequest(player, what, body);
                break;
        }
    }

    static void HearHello(LXConn conn, PacketReader body)
    {
        var version = body.Text();
        var name = LXNameRules.Clean(body.Text());
        // what other versions say next is anybody's guess
        var device = version == Version && body.More ? body.Text() : "";
        conn.TakesGround = version == Version && body.More && body.ReadBoolean();
        DropFormerSelf(device, name);
        if (WhyNot(version, name, device) is { } why) Refuse(conn, why);
        else if (!HasPlace()) Refuse(conn, "The server is full");
        else Admit(conn, name, device);
    }

    /// <summary>On a full server who has fallen silent outside the battle makes room, first where most players come from.</summary>
    static bool HasPlace()
    {
        if (Players.Count < MaxPlayers) return true;
        var leaves = Players.FindAll(static player => !player.Joined && Time.Real - player.Conn?.LastIn > LeavesPlace)
            .MaxBy(static player => Players.Count(other => other.Ip == player.Ip));
        if (leaves != null) DropSilent(leaves.Conn!);
        return leaves != null;
    }

    /// <summary>Seconds of silence after which a machine that comes in once more has lost its line.</summary>
    const double LineLost = 2;

    /// <summary>Who comes back after a lost line is still here: he takes neither a place nor a name from himself.</summary>
    static void DropFormerSelf(string device, string name)
    {
        var former = Players.Find(player => player.Device == device && player.AskedName == name
            && Time.Real - player.Conn?.LastIn > LineLost);
        if (device != "" && former != null) OnDisconnected(former.Conn!);
    }

    /// <summary>What speaks against letting him in; nothing: he may come.</summary>
    static string? WhyNot(string version, string name, string device)
    {
        if (version != Version) return "Old version: download the latest Lorvex version on Discord to play";
        if (Session.Dedicated && !LXNameRules.ValidName(name, out var why)) return why;
        return LXAdmin.Banned(device, "", out why) || LXOneLife.Blocked(device, "", out why) ? why : null;
    }

    static void Admit(LXConn conn, string name, string device)
    {
        var player = new LXPlayer
        {
            Id = nextPlayerId++,
            AskedName = name,
            Name = LXNameRules.Distinct(name),
            Conn = conn,
            Ip = conn.Address.ToString(),
            Device = device,
            Team = Count(1) < Count(0) ? 1 : 0,
        };
        conn.Player = player;
        conn.UdpHeard = Time.Real;
        Players.Add(player);
        if (Session.LeaderId < 0) Session.LeaderId = player.Id;
        Send(conn, LXTell.Welcome, body =>
        {
            body.Write(player.Id);
            body.Write(conn.Token);
        });
        // the others hear of him in their turn
        Send(conn, LXTell.Lobby, WriteLobby);
        LXAccounts.AskAbout(player);
        player.Greeted = greetings.Allows(ref CollectionsMarshal.GetValueRefOrAddDefault(AsHost.NextGreeting, conn.Address, out _));
        if (player.Greeted) Notice($"{player.Name} joined");
        BroadcastLobby();
    }

    static void Refuse(LXConn conn, string why)
    {
        SendText(conn, why);
        OnDisconnected(conn);
    }

    /// <summary>Every connection ends here, and its player with it. What it was told before still reaches it.</summary>
    static void OnDisconnected(LXConn conn)
    {
        conn.Close();
        if (!IsHost)
        {
            if (conn != Session.Link?.Server) return;
            var fought = InBattle;
            var goodbye = Session.Link.LastHeard - AsGuest.LastWordsAt < GoodbyeSeconds ? AsGuest.LastWords : "";
            LXKickBox.Ended(goodbye);
            Shutdown(AsGuest.ToldWhy || LXKickBox.Fits(goodbye) ? null : "Disconnected from the host");
            // on his way home he reads why
            if (fought && !LXKickBox.Showing) LXNotice.Show(Status);
            return;
        }
        if (Session.Link == null || !Session.Link.Conns.Remove(conn) || conn.Player is not { } player) return;
        LXOneLife.Left(player);
        LXSquads.Leave(player);
        Players.Remove(player);
        Despawn(player.Soldier);
        player.Soldier = null;
        if (player.Id == Session.LeaderId) Session.LeaderId = Players.Count > 0 ? Players[0].Id : -1;
        if (player.Greeted) Notice($"{player.Name} left");
        BroadcastLobby();
    }

    /// <summary>Who sends nothing for long has gone without a word.</summary>
    static void DropSilent()
    {
        if (Time.Real < AsHost.NextSweep) return;
        AsHost.NextSweep = Time.Real + SweepSeconds;
        var strangers = 0;
        foreach (var conn in Session.Link!.Conns.ToArray())
        {
            if (conn.LastIn < 0) conn.LastIn = Time.Real;
            var patience = conn.Player switch
            {
                null => StrangerSilence,
                { Joined: false } => LobbySilence,
                { Soldier: not null } => SoldierSilence,
                _ => JoinedSilence,
            };
            if (Time.Real - conn.LastIn <= patience) continue;
            if (conn.Player == null) strangers++;
            DropSilent(conn);
        }
        if (strangers > 0) Log.Info($"[LX] {strangers} connexion(s) sans joueur fermée(s)");
    }

    static void DropSilent(LXConn conn)
    {
        if (conn.Player is { } player) Log.Info($"[LX] {player.Name} ne répond plus : déconnecté");
        OnDisconnected(conn);
    }

    /// <summary>Tells a player why, and shows him the door.</summary>
    public static void AdminKick(LXPlayer? player, string text)
    {
        if (player?.Conn is not { } conn) return;
        SendText(conn, text);
        OnDisconnected(conn);
    }
}
