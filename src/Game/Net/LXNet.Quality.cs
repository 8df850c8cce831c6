using System.Buffers.Binary;

namespace Lorvex;

/// <summary>How good a client's link is: the time to the host and back, and the share of snapshots that never came.</summary>
public static partial class LXNet
{
    /// <summary>An answer that takes longer, in milliseconds, is none.</summary>
    const uint LongestPing = 10000;

    /// <summary>Real seconds without an answer after which nothing is known any more.</summary>
    const double PingForgotten = 8;

    /// <summary>So long ago, in real seconds, a datagram of the host may have come for datagrams to count as working.</summary>
    const double UdpFresh = 3;

    /// <summary>Every so many pings by datagram one goes by TCP, to keep that way open.</summary>
    const int TcpPingEvery = 10;

    /// <summary>The estimate rises faster than it falls.</summary>
    const float PingRise = 0.3f, PingFall = 0.15f;

    const int LossWindows = 10, FewestExpected = 20;

    /// <summary>So far ahead, or so far back, a snapshot's number tells of a new count.</summary>
    const uint TicksAhead = 40, TicksBack = 1000;

    /// <summary>Milliseconds to the host and back, -1 when not known.</summary>
    public static float PingMs { get; private set; } = -1;

    /// <summary>The shortest of the latest answers: what a slow frame adds to one isn't the link's. -1 when not known.</summary>
    public static int LinkMs => latestPings.Count > 0 ? latestPings.Min() : -1;

    const int LatestPings = 8;

    static readonly Queue<int> latestPings = [];

    /// <summary>Percent of the snapshots of the last ten seconds, -1 when not known.</summary>
    public static float LossPct { get; private set; } = -1;

    static uint pingSeq;
    static int sinceTcpPing;
    static double nextPing, nextLossWindow, lastPong = -1;

    /// <summary>By number modulo their count: which snapshots have come.</summary>
    static readonly uint[] ticksSeen = new uint[256];

    static readonly uint[] expected = new uint[LossWindows], received = new uint[LossWindows];
    static uint lossBase, lossNewest, lossReceived;
    static bool lossCounting;
    static int lossWindow;

    static int snapsUdp, snapsTcp;

    /// <summary>What came in since it was last asked, in one line; false when nothing did.</summary>
    internal static (bool Heard, string Line) Quality()
    {
        var (udp, tcp) = (snapsUdp, snapsTcp);
        snapsUdp = snapsTcp = 0;
        var line = $"{LXLang.T("NET")} {(udp > 0 ? "UDP" : tcp > 0 ? "TCP" : "NO DATA")} · {udp + tcp}/s · in {(UdpOn ? "UDP" : "TCP")}";
        if (PingMs >= 0) line += $" · {MathF.Round(PingMs)} ms";
        if (LossPct >= 0) line += $" · {MathF.Round(LossPct)}% loss";
        return (udp + tcp > 0, line);
    }

    static int ClockMs => unchecked((int)(long)(Time.Real * 1000));

    static void ClientPing()
    {
        if (lastPong >= 0 && Time.Real - lastPong > PingForgotten) PingMs = -1;
        if (Time.Real < nextPing) return;
        nextPing = Time.Real + 1;
        pingSeq++;
        var byUdp = udpConfirmed && lastUdpIn >= 0 && Time.Real - lastUdpIn < UdpFresh;
        if (byUdp)
        {
            Span<byte> ping = stackalloc byte[13];
            ping[0] = (byte)Datagram.Ping;
            BinaryPrimitives.WriteInt32LittleEndian(ping[1..], token);
            BinaryPrimitives.WriteUInt32LittleEndian(ping[5..], pingSeq);
            BinaryPrimitives.WriteInt32LittleEndian(ping[9..], ClockMs);
            link!.SendUdp(link.HostUdp!, ping);
            if (++sinceTcpPing < TcpPingEvery) return;
        }
        sinceTcpPing = 0;
        Request(LXAsk.Ping, body =>
        {
            body.Write(pingSeq);
            body.Write(ClockMs);
            body.Write(!byUdp);
        });
    }

    static void EchoPing(LXConn conn, PacketReader body)
    {
        var (seq, clock, counts) = (body.ReadUInt32(), body.ReadInt32(), body.ReadBoolean());
        Send(conn, LXTell.Pong, answer =>
        {
            answer.Write(seq);
            answer.Write(clock);
            answer.Write(counts);
        });
    }

    [LXMessage(LXTell.Pong)]
    static void HearPong(PacketReader body)
    {
        body.ReadUInt32();
        OnPong(body.ReadInt32(), body.ReadBoolean());
    }

    static void OnPong(int sent, bool counts) => TakePing(ClockMs - sent, counts);

    internal static void TakePing(int milliseconds, bool counts)
    {
        if (!counts || (uint)milliseconds > LongestPing) return;
        lastPong = Time.Real;
        latestPings.Enqueue(milliseconds);
        if (latestPings.Count > LatestPings) latestPings.Dequeue();
        if (PingMs < 0) PingMs = milliseconds;
        else PingMs += (milliseconds - PingMs) * (milliseconds > PingMs ? PingRise : PingFall);
    }

    /// <summary>A snapshot came; its parts have the same number.</summary>
    internal static void CountTick(uint tick)
    {
        if (!lossCounting || unchecked((int)(tick - lossNewest)) > TicksAhead || unchecked((int)(lossBase - tick)) > TicksBack)
        {
            Array.Clear(ticksSeen);
            (lossCounting, lossBase, lossNewest, lossReceived) = (true, tick - 1, tick, 0);
        }
        else if (unchecked((int)(tick - lossBase)) <= 0 || ticksSeen[tick % 256] == tick) return;
        ticksSeen[tick % 256] = tick;
        lossReceived++;
        if (unchecked((int)(tick - lossNewest)) > 0) lossNewest = tick;
    }

    internal static void CloseLossWindow()
    {
        if (!lossCounting || lossNewest == lossBase) return;
        var due = lossNewest - lossBase;
        (expected[lossWindow], received[lossWindow]) = (due, Math.Min(lossReceived, due));
        (lossBase, lossReceived, lossWindow) = (lossNewest, 0, (lossWindow + 1) % LossWindows);
        var (all, got) = (expected.Sum(static count => count), received.Sum(static count => count));
        LossPct = all < FewestExpected ? -1 : (all - got) * 100f / all;
    }

    static void ResetNetStats()
    {
        PingMs = LossPct = -1;
        latestPings.Clear();
        pingSeq = 0;
        (sinceTcpPing, lossWindow, lossCounting) = (0, 0, false);
        nextPing = nextLossWindow = nextHello = 0;
        lastPong = lastUdpIn = -1;
        udpConfirmed = udpAckSent = false;
        snapsUdp = snapsTcp = 0;
        Array.Clear(expected);
        Array.Clear(received);
    }
}
