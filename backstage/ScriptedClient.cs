using System.Collections.Concurrent;
using System.Net;
using System.Net.Sockets;

namespace Lorvex.Backstage;

/// <summary>
/// A player without a game: speaks the game's protocol over real sockets, does what a script says and keeps what he hears.
/// Tests and measurements send him to a host by the dozen.
/// </summary>
public sealed class ScriptedClient : IDisposable
{
    public readonly record struct Message(LXTell Type, byte[] Body)
    {
        public LXNet.PacketReader Read() => new LXNet.PacketReader().Take(Body);
    }

    readonly TcpClient tcp;
    readonly UdpClient udp;
    readonly ConcurrentQueue<Message> heard = [];
    readonly ConcurrentQueue<byte[]> datagrams = [];

    Timer? alive;

    /// <summary>All that came by TCP, the oldest first.</summary>
    public IReadOnlyCollection<Message> Heard => heard;

    const int MostDatagrams = 1000;

    /// <summary>What came by UDP, the first thousand.</summary>
    public IReadOnlyCollection<byte[]> Datagrams => datagrams;

    /// <summary>The host has hung up.</summary>
    public volatile bool Closed;

    /// <param name="house">His address: players of one house share it.</param>
    public ScriptedClient(int port, string house = "127.0.0.1")
    {
        var home = new IPEndPoint(IPAddress.Parse(house), 0);
        tcp = new(home) { NoDelay = true };
        udp = new(home);
        tcp.Connect("127.0.0.1", port);
        udp.Connect("127.0.0.1", port);
        new Thread(Listen) { IsBackground = true }.Start();
        var ears = udp.Client;
        new Thread(() => ListenUdp(ears)) { IsBackground = true }.Start();
    }

    /// <summary>
    /// Line by line: hello NAME [VERSION]; side 0|1 UNIT; kit PRIMARY PISTOL; ready; match MAP BOTS;
    /// start; deploy; squad NAME; follow NUMBER; leave;
    /// query; udp; stay: he says something every few seconds, as a game does, or the host would take him for gone.
    /// </summary>
    public void Do(string script)
    {
        foreach (var line in script.Split(['\n', ';'], StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries))
            Act(line.Split(' '));
    }

    void Act(string[] words)
    {
        string Word(int at, string otherwise = "") => at < words.Length ? words[at] : otherwise;
        byte Number(int at) => byte.Parse(Word(at, "0"));
        switch (words[0])
        {
            case "hello":
                Send(LXAsk.Hello, body =>
                {
                    body.Write(Word(2, LXNet.Version));
                    body.Write(Word(1, "Somebody"));
                    body.Write("0123456789abcdef");
                });
                break;
            case "side":
                Send(LXAsk.Side, body => body.Write([Number(1), Number(2)]));
                break;
            case "kit":
                Send(LXAsk.Kit, body =>
                {
                    body.Write("Rifleman");
                    body.Write(Word(1));
                    body.Write(Word(2));
                    body.Write(new byte[4]);
                });
                break;
            case "ready":
                Send(LXAsk.Ready, body => body.Write(true));
                break;
            case "match":
                Send(LXAsk.Match, body =>
                {
                    body.Write(Word(1));
                    body.Write(Number(2));
                });
                break;
            case "start":
                Send(LXAsk.Start);
                break;
            case "deploy":
                Send(LXAsk.JoinBattle);
                break;
            case "squad":
                Send(LXAsk.Squad, body =>
                {
                    body.Write((byte)1);
                    body.Write(Word(1));
                    body.Write((byte)0);
                });
                break;
            case "follow":
                Send(LXAsk.Squad, body => body.Write([2, Number(1)]));
                break;
            case "leave":
                Send(LXAsk.Squad, body => body.Write((byte)3));
                break;
            case "query":
                Send(LXAsk.ServerInfo);
                break;
            case "stay":
                alive ??= new Timer(_ => Send(LXAsk.Ping, static body => body.Write(new byte[9])), null, 0, 5000);
                break;
            case "udp":
                SendUdp([1, .. BitConverter.GetBytes(Token)]);
                break;
            default:
                throw new ArgumentException($"nobody knows how to {words[0]}");
        }
    }

    public void Send(LXAsk type, Action<BinaryWriter>? fill = null)
    {
        using var stream = new MemoryStream();
        using var body = new BinaryWriter(stream);
        fill?.Invoke(body);
        var length = (int)stream.Length;
        SendRaw([(byte)length, (byte)(length >> 8), (byte)type, .. stream.ToArray()]);
    }

    public void SendRaw(byte[] bytes)
    {
        try
        {
            tcp.GetStream().Write(bytes);
        }
        catch (Exception error) when (error is IOException or InvalidOperationException)
        {
            Closed = true;
        }
    }

    public void SendUdp(byte[] datagram) => udp.Send(datagram);

    /// <summary>The newest message of a type.</summary>
    public Message? Last(LXTell type) => heard.LastOrDefault(message => message.Type == type) is { Body: not null } message
        ? message : null;

    public IEnumerable<string> Texts => heard.Where(static message => message.Type == LXTell.Text)
        .Select(static message => message.Read().ReadString());

    /// <summary>From the welcome: his number, and what his datagrams are known by.</summary>
    public int Id => Last(LXTell.Welcome)?.Read().ReadInt32() ?? -1;

    public int Token => Last(LXTell.Welcome) is { } welcome ? BitConverter.ToInt32(welcome.Body, 4) : 0;

    void Listen()
    {
        try
        {
            var stream = new BufferedStream(tcp.GetStream(), 65536);
            var head = new byte[3];
            while (true)
            {
                stream.ReadExactly(head);
                var body = new byte[head[0] + (head[1] << 8)];
                stream.ReadExactly(body);
                heard.Enqueue(new((LXTell)head[2], body));
            }
        }
        catch (Exception error) when (error is IOException or ObjectDisposedException or InvalidOperationException or NotSupportedException)
        {
            Closed = true;
        }
    }

    void ListenUdp(Socket socket)
    {
        var datagram = new byte[2048];
        while (true)
        {
            try
            {
                var length = socket.Receive(datagram);
                if (datagrams.Count < MostDatagrams) datagrams.Enqueue(datagram[..length]);
            }
            catch (ObjectDisposedException)
            {
                return;
            }
            catch (SocketException)
            {
                if (Closed) return;
            }
        }
    }

    public void Dispose()
    {
        Closed = true;
        alive?.Dispose();
        tcp.Dispose();
        udp.Dispose();
    }
}
