using System.Collections.Concurrent;
using System.Net;
using System.Net.Sockets;

namespace Lorvex.Backstage;

/// <summary>
/// A bad line between players and a host: stands on a port of its own, passes everything on later, unevenly, and loses
/// datagrams. Streams lose nothing, they only wait.
/// </summary>
public sealed class LinkShaper : IDisposable
{
    /// <summary>One way, in milliseconds.</summary>
    public int Delay, Jitter;

    /// <summary>Share of the datagrams that never arrive.</summary>
    public double Loss;

    readonly CancellationTokenSource over = new();
    readonly TcpListener door = new(IPAddress.Loopback, 0);
    readonly UdpClient near;
    readonly IPEndPoint host;
    readonly ConcurrentDictionary<IPEndPoint, UdpClient> far = [];

    /// <summary>Players join here.</summary>
    public int Port { get; }

    public LinkShaper(int hostPort)
    {
        host = new IPEndPoint(IPAddress.Loopback, hostPort);
        door.Start();
        Port = ((IPEndPoint)door.LocalEndpoint).Port;
        near = new UdpClient(new IPEndPoint(IPAddress.Loopback, Port));
        _ = Quietly(Accept);
        _ = Quietly(Datagrams);
    }

    int Lateness => Math.Max(0, Delay + Random.Shared.Next(-Jitter, Jitter + 1));

    async Task Accept()
    {
        while (true)
        {
            var player = await door.AcceptTcpClientAsync(over.Token);
            var way = new TcpClient { NoDelay = true };
            player.NoDelay = true;
            await way.ConnectAsync(host, over.Token);
            _ = Quietly(() => Stream(player, way));
            _ = Quietly(() => Stream(way, player));
        }
    }

    /// <summary>What is read is written in the same order, each piece when it is due.</summary>
    async Task Stream(TcpClient from, TcpClient to)
    {
        var waiting = new BlockingCollection<(byte[] Bytes, long Due)>();
        var writing = Task.Run(async () =>
        {
            foreach (var (bytes, due) in waiting.GetConsumingEnumerable())
            {
                if (due - Environment.TickCount64 is > 0 and var wait) await Task.Delay((int)wait);
                await to.GetStream().WriteAsync(bytes, over.Token);
            }
            to.Close();
        });
        try
        {
            var buffer = new byte[65536];
            while (await from.GetStream().ReadAsync(buffer, over.Token) is > 0 and var count)
                waiting.Add((buffer[..count], Environment.TickCount64 + Lateness));
        }
        finally
        {
            waiting.CompleteAdding();
            await writing;
            from.Close();
        }
    }

    async Task Datagrams()
    {
        while (true)
        {
            var got = await near.ReceiveAsync(over.Token);
            var way = far.GetOrAdd(got.RemoteEndPoint, player =>
            {
                var client = new UdpClient();
                client.Connect(host);
                _ = Quietly(async () =>
                {
                    while (true)
                    {
                        var answer = await client.ReceiveAsync(over.Token);
                        Later(answer.Buffer, bytes => near.Send(bytes, player));
                    }
                });
                return client;
            });
            Later(got.Buffer, bytes => way.Send(bytes));
        }
    }

    void Later(byte[] datagram, Action<byte[]> send)
    {
        if (Random.Shared.NextDouble() < Loss) return;
        _ = Quietly(async () =>
        {
            if (Lateness is > 0 and var wait) await Task.Delay(wait, over.Token);
            send(datagram);
        });
    }

    /// <summary>Either side may hang up at any time.</summary>
    static async Task Quietly(Func<Task> work)
    {
        try
        {
            await work();
        }
        catch (Exception error) when (
            error is IOException or SocketException or OperationCanceledException or ObjectDisposedException or InvalidOperationException)
        {
        }
    }

    public void Dispose()
    {
        over.Cancel();
        door.Dispose();
        near.Dispose();
        foreach (var way in far.Values) way.Dispose();
    }
}
