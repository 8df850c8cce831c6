using System.Collections.Concurrent;
using System.Net;
using System.Net.Sockets;

namespace Lorvex;

/// <summary>
/// What the network threads hand to the game, or the game to them: a frame of a connection, a datagram, or news of a
/// connection. They are used again, so that a running battle makes no garbage.
/// </summary>
sealed class Packet
{
    public enum Kind { Frame, Datagram, Arrived, Lost }

    const int MostKept = 4096;
    const int LongestKept = 4096;

    static readonly ConcurrentQueue<Packet> spare = [];

    public Kind Is;
    public LXConn? Conn;

    /// <summary>Of a frame.</summary>
    public byte Type;

    /// <summary>Of a datagram: who sent it, or who gets it.</summary>
    public readonly SocketAddress Address = new(AddressFamily.InterNetwork);

    public byte[] Bytes = new byte[Link.LongestDatagram];
    public int Length;

    public ReadOnlySpan<byte> Body => Bytes.AsSpan(0, Length);

    public static Packet New(Kind kind, int length = 0)
    {
        if (!spare.TryDequeue(out var packet)) packet = new Packet();
        if (packet.Bytes.Length < length) packet.Bytes = new byte[length];
        packet.Is = kind;
        packet.Length = length;
        return packet;
    }

    public void Done()
    {
        Conn = null;
        if (spare.Count < MostKept && Bytes.Length <= LongestKept) spare.Enqueue(this);
    }
}
