using System.Collections;

namespace Lorvex;

/// <summary>What the network does in each frame: first it hears everything that came in, then the battle goes on.</summary>
public static partial class LXNet
{
    /// <summary>Who sends so many messages that make no sense isn't playing.</summary>
    const int MostFaults = 20;

    [Order(LXOrder.Net)]
    sealed class Heart : Component
    {
        protected override void Frame() => LXNet.Frame();

        /// <summary>Everything has its place for this frame: now the player's input is complete.</summary>
        protected override void Late()
        {
            if (!IsClient || !InBattle || LXBattle.Instance is not { } battle) return;
            PredictOwnShot(battle);
            ClientSendInput(battle);
        }

        protected override void Destroyed() => Shutdown();
    }

    static Heart? heart;

    /// <summary>Goes on over many frames, for as long as there is a network game.</summary>
    internal static void Run(IEnumerator task) => heart!.Run(task);

    /// <summary>Begins a session in place of the one before.</summary>
    static Link Begin(LXSessionKind kind, string? address = null, int port = 0)
    {
        Shutdown();
        if (!heart)
        {
            heart = new Node("Lorvex Net").Keep().Add<Heart>();
            Scenes.Loaded += OnSceneLoaded;
        }
        var game = new Link();
        Session = new(kind)
        {
            Link = game,
            JoinedAddress = address,
            JoinedPort = port,
            LostBattle = Session.LostBattle,
        };
        return game;
    }

    /// <summary>The only end of a battle that is nobody's fault.</summary>
    public const string LeftByHimself = "You left the battle";

    static void OnSceneLoaded(string scene)
    {
        if (InBattle && scene == LXScenes.MenuScene) Shutdown(LeftByHimself);
    }

    static void Frame()
    {
        if (Session.Link is { } game)
        {
            // only what is here by now: nobody holds up a frame by sending faster than it is read
            for (var count = game.Frames.Count; count > 0 && game == Session.Link && game.Frames.TryDequeue(out var packet); count--)
                Hear(packet, static packet => OnTcp(packet));
            for (var count = game.Datagrams.Count; count > 0 && game == Session.Link && game.Datagrams.TryDequeue(out var packet); count--)
                Hear(packet, static packet => OnUdp(packet));
        }
        if (Session.LostBattle && !Active) LeaveLostBattle();
        if (Session.Link == null) return;
        if (IsHost) HostFrame();
        else ClientFrame();
    }

    static void Hear(Packet packet, Action<Packet> hear)
    {
        var conn = packet.Conn;
        try
        {
            hear(packet);
        }
        catch (Exception error)
        {
            Log.Exception(error, $"[LX] message {packet.Type}");
            if (IsHost && conn != null && ++conn.Faults >= MostFaults) OnDisconnected(conn);
        }
        if (packet.Is == Packet.Kind.Frame) conn?.FrameDone(packet.Length);
        packet.Done();
    }

    static void OnTcp(Packet packet)
    {
        var conn = packet.Conn!;
        if (packet.Is == Packet.Kind.Arrived) Arrived(conn);
        else if (packet.Is == Packet.Kind.Lost) OnDisconnected(conn);
        else if (!conn.Closed)
        {
            conn.LastIn = Time.Real;
            using var reader = Borrow(packet.Body);
            if (!IsHost) ClientMessage((LXTell)packet.Type, reader.It);
            else if (conn.InPace((LXAsk)packet.Type)) HostMessage(conn, (LXAsk)packet.Type, reader.It);
        }
    }

    /// <summary>Once the loader is idle: it would go on to the battle otherwise.</summary>
    static void LeaveLostBattle()
    {
        if (LXLoader.Busy) return;
        Session.LostBattle = false;
        if (Scenes.Current.Name == LXScenes.MenuScene) return;
        Log.Info("[LX] connexion perdue pendant la partie : retour au menu (pas de partie hors ligne fantôme)");
        if (Status == "") Status = "Disconnected from the host";
        Time.Scale = 1;
        LXScenes.ToMenu();
    }

    const double LinkLogSeconds = 15;

    /// <summary>Whose link is to blame when somebody complains.</summary>
    static void LogLinks()
    {
        AsHost.NextLinkLog = Time.Real + LinkLogSeconds;
        foreach (var player in Players)
            if (player.Conn is { } conn)
                Log.Info($"[LX] net {player.Name} : udp={conn.Udp != null} ack={conn.UdpAck} in udp={conn.UdpIn} tcp={conn.TcpIn} "
                    + $"file={conn.QBytes / 1024}Ko soldier={(player.Soldier ? "yes" : "no")}");
    }

    // Of what is sent bit by bit, so many bytes every so many seconds.
    const int WaitingBytes = 8000;
    const double WaitingSeconds = 0.1;

    internal static void HostFrame()
    {
        DropSilent();
        // first what is played, then what other servers read of it
        if (Session.HasRounds) LXRounds.Tick();
        if (Session.Dedicated) LXServer.Tick();
        if (Session.Dedicated && InBattle && Time.Real >= AsHost.NextLinkLog) LogLinks();
        TellLobby();
        if (Time.Real >= AsHost.NextWaiting)
        {
            AsHost.NextWaiting = Time.Real + WaitingSeconds;
            foreach (var conn in Session.Link!.Conns) conn.SendWaiting(WaitingBytes);
        }
        if (!InBattle) return;
        if (Session.Link!.Conns.Count > 0) NoteTrails();
        if (LXBattle.Instance is { } battle) HostBattle(battle);
    }

    /// <summary>Real seconds since a guest heard anything of his host.</summary>
    internal static double HostSilent => Session.Link?.Server != null ? Time.Real - Session.Link.LastHeard : 0;

    static void ClientFrame()
    {
        if (Session.Link?.Server is not { } server) return;
        if (HostSilent > HostSilence) OnDisconnected(server);
        if (Session.MyId < 0 || Session.Link == null) return;
        Hello();
        ClientPing();
        if (InBattle && LXBattle.Instance is { } battle) ClientBattle(battle);
        if (Time.Real < AsGuest.NextQualitySecond) return;
        AsGuest.NextQualitySecond = Time.Real + 1;
        AsGuest.Quality.CloseSecond();
    }
}
