using System.Net.Sockets;
using System.Text;

namespace Lorvex;

/// <summary>
/// A leader's bunker stands behind his router, where nobody can call. For as long as his group may come, a line to the relay stays
/// open; for each guest who waits there, one more line is opened and handed to the network as if he had come by himself.
/// </summary>
public sealed class LXRelay : Component
{
    const int ConnectMilliseconds = 6000;
    const int LongestLine = 256;
    const int MostArrivals = 16;
    const double AgainSeconds = 5;
    const double AliveSeconds = 15;

    static LXRelay? inst;

    CancellationTokenSource? line;
    volatile bool registered;
    double againAt;
    int arriving;

    /// <summary>Friends can come. A line that breaks is taken up again at once: only if that fails, anybody hears of it.</summary>
    public static bool Open => inst is { registered: true };

    public static bool Wanted => LXNet.Session.IsHome && LXSocial.InParty && LXSocial.Party.MeLeader && LXConfig.Server != "";

    protected override void Wake() => inst = this;

    protected override void Frame()
    {
        if (line != null && !Wanted) Stop();
        else if (line == null && Wanted && Time.Unscaled >= againAt) Begin(LXConfig.Server, LXAccount.Device);
    }

    protected override void Destroyed() => Stop();

    public void Begin(string host, string device)
    {
        againAt = Time.Unscaled + AgainSeconds;
        var mine = line = new CancellationTokenSource();
        Task.Run(async () =>
        {
            var held = false;
            try
            {
                using var control = await Connect(host, $"LXHOST {device}\n", mine.Token);
                registered = held = !mine.IsCancellationRequested;
                Log.Info("[LX] bunker : ouvert au groupe (relais)");
                await Hold(host, control, mine.Token);
            }
            catch (Exception error)
            {
                if (!mine.IsCancellationRequested) Log.Warn($"[LX] bunker : relais : {error.Message}");
            }
            if (!held && !mine.IsCancellationRequested) registered = false;
            Interlocked.CompareExchange(ref line, null, mine);
        });
    }

    public void Stop()
    {
        Interlocked.Exchange(ref line, null)?.Cancel();
        registered = false;
    }

    async Task Hold(string host, Socket control, CancellationToken end)
    {
        _ = StayAlive(control, end);
        await using var stream = new NetworkStream(control);
        while (await Line(stream, end) is { } said)
            if (said.StartsWith("CONN ", StringComparison.Ordinal) && Volatile.Read(ref arriving) < MostArrivals)
                _ = Fetch(host, said[5..].Trim(), end);
    }

    /// <summary>Ends with the line: who reads from it notices.</summary>
    static async Task StayAlive(Socket control, CancellationToken end)
    {
        while (true)
        {
            await Task.Delay(TimeSpan.FromSeconds(AliveSeconds), end);
            await control.SendAsync("P\n"u8.ToArray(), end);
        }
    }

    static async Task<Socket> Connect(string host, string words, CancellationToken end)
    {
        using var patience = CancellationTokenSource.CreateLinkedTokenSource(end);
        patience.CancelAfter(ConnectMilliseconds);
        var socket = new Socket(SocketType.Stream, ProtocolType.Tcp);
        try
        {
            await socket.ConnectAsync(host, LXNet.RelayPort, patience.Token);
            await socket.SendAsync(Encoding.ASCII.GetBytes(words), patience.Token);
            return socket;
        }
        catch
        {
            socket.Dispose();
            throw;
        }
    }

    /// <summary>None at its end, or when it says too much.</summary>
    static async Task<string?> Line(Stream stream, CancellationToken end)
    {
        var text = new StringBuilder();
        var sign = new byte[1];
        while (text.Length < LongestLine && await stream.ReadAsync(sign, end) == 1)
        {
            if (sign[0] == '\n') return text.ToString().TrimEnd('\r');
            text.Append((char)sign[0]);
        }
        return null;
    }

    async Task Fetch(string host, string guest, CancellationToken end)
    {
        Interlocked.Increment(ref arriving);
        try
        {
            var socket = await Connect(host, $"LXDATA {guest}\n", end);
            Loop.Post(() => LXNet.Adopt(socket));
            Log.Info("[LX] bunker : un ami arrive (relais)");
        }
        catch (Exception error) when (error is SocketException or OperationCanceledException)
        {
            Log.Warn($"[LX] bunker : arrivée d'un ami : {error.Message}");
        }
        finally
        {
            Interlocked.Decrement(ref arriving);
        }
    }
}
