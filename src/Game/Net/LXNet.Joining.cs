using System.Net;
using System.Net.Sockets;
using System.Text;

namespace Lorvex;

/// <summary>Joining a host, and asking one who he is.</summary>
public static partial class LXNet
{
    const int ConnectMilliseconds = 6000;
    const int QueryMilliseconds = 3000;

    /// <summary>Seconds without a sign of the host, who may be loading a map, after which a client gives up.</summary>
    const double HostSilence = 75;

    /// <summary>The game's own server: only its word gives goods and money.</summary>
    public static bool OfficialServer => !IsHost && LXConfig.IsOwn(Session.JoinedAddress) && Session.JoinedPort != RelayPort;

    public static bool InFriendBunker => IsClient && Session.JoinedPort == RelayPort;

    /// <summary>Starts to join; what comes of it is read in <see cref="Status"/>.</summary>
    public static void Join(string name, string address, int port) => Join(name, address, port, []);

    /// <summary>A guest whom the relay has brought; he comes in like any other, if there is still somebody at home.</summary>
    public static void Adopt(Socket socket)
    {
        if (IsHost && Session.Link != null) Session.Link.AdoptConn(socket);
        else socket.Dispose();
    }

    /// <summary>Into a friend's bunker, which only the relay can reach.</summary>
    public static void JoinRelay(string name, string device, string leaderPid) =>
        Join(name, LXConfig.Server, RelayPort, Encoding.ASCII.GetBytes($"LXJOIN {device} {leaderPid}\n"));

    static void Join(string name, string address, int port, byte[] firstWords)
    {
        var game = Begin(LXSessionKind.Guest, address, port);
        Status = $"Connecting to {address}:{port}...";
        Task.Run(Connect);

        async Task Connect()
        {
            using var patience = CancellationTokenSource.CreateLinkedTokenSource(game.Over);
            patience.CancelAfter(ConnectMilliseconds);
            try
            {
                await game.Join(new IPEndPoint(await Find(address, patience.Token), port), firstWords, patience.Token);
                Loop.Post(() => Connected(game, name));
            }
            catch (Exception error)
            {
                var why = error is OperationCanceledException ? "timeout" : error.Message;
                Loop.Post(() =>
                {
                    if (game == Session.Link) Shutdown($"Connection failed: {why}");
                });
            }
        }
    }

    static async Task<IPAddress> Find(string address, CancellationToken patience)
    {
        try
        {
            return (await Dns.GetHostAddressesAsync(address, AddressFamily.InterNetwork, patience))[0];
        }
        catch (Exception error) when (error is SocketException or IndexOutOfRangeException or ArgumentException)
        {
            throw new IOException("unknown address");
        }
    }

    /// <summary>What a server tells to whoever asks.</summary>
    public sealed record ServerInfo(string Address, int Port)
    {
        public bool Online, Compatible, InBattle, Capture = true, OneLife;
        public string Leader = "", Map = "";
        public int Players, Max;
    }

    /// <summary>Asks a server without joining it; the answer comes in a later frame in any case.</summary>
    public static void Query(string address, int port, Action<ServerInfo> done) => Task.Run(async () =>
    {
        var info = new ServerInfo(address, port);
        try
        {
            using var patience = new CancellationTokenSource(QueryMilliseconds);
            using var client = new TcpClient();
            await client.ConnectAsync(address, port, patience.Token);
            var stream = client.GetStream();
            await stream.WriteAsync(new byte[] { 0, 0, (byte)LXAsk.ServerInfo }, patience.Token);
            var head = new byte[FrameHead];
            await stream.ReadExactlyAsync(head, patience.Token);
            var body = new byte[head[0] + (head[1] << 8)];
            await stream.ReadExactlyAsync(body, patience.Token);
            if (head[2] == (byte)LXTell.ServerInfo) ReadInfo(info, new PacketReader().Take(body));
        }
        catch (Exception)
        {
            // it isn't there, or it isn't one of ours: then its answer may be anything
        }
        Loop.Post(() => done(info));
    });

    static void ReadInfo(ServerInfo info, PacketReader body)
    {
        info.Compatible = body.Text() == Version;
        info.Leader = body.Text();
        info.Map = body.Text();
        info.Players = body.ReadByte();
        info.Max = body.ReadByte();
        info.InBattle = body.ReadBoolean();
        // its bots: nobody is told
        body.ReadByte();
        if (body.More) info.Capture = body.ReadBoolean();
        if (body.More) info.OneLife = body.ReadBoolean();
        info.Online = true;
    }

    static void AnswerQuery(LXConn conn)
    {
        Send(conn, LXTell.ServerInfo, static body =>
        {
            body.Write(Version);
            body.Write(PlayerOf(Session.LeaderId)?.Name ?? "");
            body.Write(Session.Map);
            body.Write((byte)Players.Count);
            body.Write((byte)MaxPlayers);
            body.Write(InBattle);
            body.Write((byte)Session.BotCode);
            body.Write(LXFrontline.Points);
            body.Write(LXOneLife.Mode);
        });
        OnDisconnected(conn);
    }
}
