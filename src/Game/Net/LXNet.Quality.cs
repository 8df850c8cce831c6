using System.Buffers.Binary;

namespace Lorvex;

/// <summary>Pings, and what the player reads of his link.</summary>
public static partial class LXNet
{
    /// <summary>So long ago, in real seconds, a datagram of the host may have come for datagrams to count as working.</summary>
    const double UdpFresh = 3;

    /// <summary>Every so many pings by datagram one goes by TCP, to keep that way open.</summary>
    const int TcpPingEvery = 10;

    static LinkQuality quality = new();

    /// <summary>Milliseconds to the host and back, -1 when not known.</summary>
    public static float PingMs => quality.Ping;

    /// <inheritdoc cref="LinkQuality.ShortestPing"/>
    public static int LinkMs => quality.ShortestPing;

    /// <inheritdoc cref="LinkQuality.Loss"/>
    public static float LossPct => quality.Loss;

    static uint pingSeq;
    static int sinceTcpPing;
    static double nextPing, nextQualitySecond;

    static int snapsUdp, snapsTcp;

    /// <summary>What came in since it was last asked, in one line; false when nothing did.</summary>
    internal static (bool Heard, string Line) Quality()
    {
        var udp = snapsUdp;
        var tcp = snapsTcp;
        snapsUdp = snapsTcp = 0;
        var line = $"{LXLang.T("NET")} {(udp > 0 ? "UDP" : tcp > 0 ? "TCP" : "NO DATA")} · {udp + tcp}/s · in {(UdpOn ? "UDP" : "TCP")}";
        if (PingMs >= 0) line += $" · {MathF.Round(PingMs)} ms";
        if (LossPct >= 0) line += $" · {MathF.Round(LossPct)}% loss";
        return (udp + tcp > 0, line);
    }

    internal static void CountTick(uint tick) => quality.TakeSnapshot(tick);

    static int ClockMs => unchecked((int)(long)(Time.Real * 1000));

    static void ClientPing()
    {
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
        var seq = body.ReadUInt32();
        var clock = body.ReadInt32();
        var counts = body.ReadBoolean();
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

    static void OnPong(int sent, bool counts) => quality.TakePing(ClockMs - sent, counts);

    static void ResetNetStats()
    {
        quality = new();
        pingSeq = 0;
        sinceTcpPing = 0;
        nextPing = nextQualitySecond = nextHello = 0;
        lastUdpIn = -1;
        udpConfirmed = udpAckSent = false;
        snapsUdp = snapsTcp = 0;
    }
}
