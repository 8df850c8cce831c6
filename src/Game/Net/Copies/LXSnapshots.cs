using System.Buffers.Binary;

namespace Lorvex;

/// <summary>
/// How everything is that the host moves, twenty times a second. He writes each soldier once and puts together for each player
/// what he needs: what is far away comes only every third time.
/// </summary>
static class LXSnapshots
{
    const int Longest = 1100;
    const int Shortest = 10;
    const uint FarEvery = 3;

    /// <summary>
    /// Where a datagram has the host's time, how many things of a kind it tells of, and the first of them. In those of machines
    /// vehicles come first, then drones.
    /// </summary>
    public readonly record struct Head(LXNet.Datagram Kind, int Time, int Count, int Blocks);

    /// <summary>What was written of all things of one kind, one after another.</summary>
    public sealed class Blocks
    {
        readonly record struct Block(ushort Id, Vector3 At, int From, int MoreFrom);

        readonly MemoryStream bytes = new(65536), more = new(4096);
        readonly BinaryWriter writer;
        readonly List<Block> all = [];

        public Blocks()
        {
            writer = new(bytes);
            More = new(more);
        }

        /// <summary>What is written here of the last one stands behind all blocks.</summary>
        public BinaryWriter More { get; }

        public int Count => all.Count;

        public void Clear()
        {
            all.Clear();
            bytes.SetLength(0);
            more.SetLength(0);
        }

        /// <summary>What is written now tells of this one.</summary>
        public BinaryWriter Next(ushort id, Vector3 at)
        {
            all.Add(new(id, at, (int)bytes.Length, (int)more.Length));
            writer.Write(id);
            return writer;
        }

        public (ushort Id, Vector3 At) this[int i] => (all[i].Id, all[i].At);

        public ReadOnlySpan<byte> Bytes(int i)
        {
            var end = i + 1 < all.Count ? all[i + 1].From : (int)bytes.Length;
            return bytes.GetBuffer().AsSpan(all[i].From, end - all[i].From);
        }

        public ReadOnlySpan<byte> MoreBytes(int i)
        {
            var end = i + 1 < all.Count ? all[i + 1].MoreFrom : (int)more.Length;
            return more.GetBuffer().AsSpan(all[i].MoreFrom, end - all[i].MoreFrom);
        }
    }

    static readonly Blocks blocks = new();
    static uint tick;

    // ---- the host ----

    public static void Send(List<LXConn> conns)
    {
        if (!conns.Exists(static conn => conn.Player is { Joined: true })) return;
        tick++;
        foreach (var kind in LXCopies.All)
        {
            blocks.Clear();
            kind.WriteBlocks(blocks);
            foreach (var conn in conns)
                if (conn.Player is { Joined: true } player)
                    Send(conn, kind, EyeOf(player), kind == LXCopies.Soldiers ? LXCopies.Soldiers.Numbers.Of(player.Soldier) : 0);
        }
    }

    /// <summary>Around it he sees everything well: his soldier's, or that of the drone he flies.</summary>
    static Vector3? EyeOf(LXPlayer player) => player.Soldier is not { } soldier || !soldier ? null
        : soldier.Pilot.Drone is { Flying: true } drone && !LXDrones.Parked(drone) ? drone.Node.Position : soldier.Here;

    /// <summary>As many datagrams as it takes.</summary>
    /// <param name="own">The number of who is in each snapshot, however far the eye is.</param>
    static void Send(LXConn conn, LXCopies kind, Vector3? eye, int own)
    {
        Span<byte> datagram = stackalloc byte[Longest];
        Span<byte> behind = stackalloc byte[Longest];
        var behindLength = 0;
        var head = kind.Head;
        datagram[0] = (byte)head.Kind;
        BinaryPrimitives.WriteUInt32LittleEndian(datagram[1..], tick);
        BinaryPrimitives.WriteSingleLittleEndian(datagram[head.Time..], LXHostClock.Now);
        var length = head.Blocks;
        var count = 0;
        var near = kind.Near * kind.Near;
        for (var i = 0; i < blocks.Count; i++)
        {
            var (id, at) = blocks[i];
            if (id != own && eye is { } here && (tick + id) % FarEvery != 0 && Vector3.DistanceSquared(at, here) > near) continue;
            var block = blocks.Bytes(i);
            var more = blocks.MoreBytes(i);
            if (length + block.Length + behindLength + more.Length >= Longest)
            {
                Finish(conn, kind, datagram, length, count, behind[..behindLength]);
                length = head.Blocks;
                count = 0;
                behindLength = 0;
            }
            block.CopyTo(datagram[length..]);
            more.CopyTo(behind[behindLength..]);
            length += block.Length;
            behindLength += more.Length;
            count++;
        }
        if (count > 0) Finish(conn, kind, datagram, length, count, behind[..behindLength]);
    }

    static void Finish(LXConn conn, LXCopies kind, Span<byte> datagram, int length, int count, ReadOnlySpan<byte> behind)
    {
        datagram[kind.Head.Count] = (byte)count;
        // drones have datagrams of their own
        if (kind == LXCopies.Vehicles) datagram[length++] = 0;
        behind.CopyTo(datagram[length..]);
        LXNet.SendSnapshot(conn, datagram[..(length + behind.Length)]);
    }

    // ---- the others ----

    public static void Hear(ReadOnlySpan<byte> snapshot)
    {
        if (!LXNet.InBattle || snapshot.Length < Shortest) return;
        using var reader = LXNet.Borrow(snapshot[1..]);
        if (snapshot[0] == (byte)LXNet.Datagram.Soldiers) HearSoldiers(reader.It);
        else HearMachines(reader.It);
    }

    static void HearSoldiers(LXNet.PacketReader body)
    {
        // his own soldier is in each of these; vehicles and drones may be far away, or none
        LXNet.CountTick(body.ReadUInt32());
        var at = body.ReadSingle();
        LXHostClock.Hear(at);
        LXCopies.Soldiers.ReadBlocks(body, body.ReadByte(), at);
        LXCopies.Soldiers.ReadMore(body, at);
    }

    static void HearMachines(LXNet.PacketReader body)
    {
        body.ReadUInt32();
        var vehicles = body.ReadByte();
        var at = body.ReadSingle();
        LXHostClock.Hear(at);
        LXCopies.Vehicles.ReadBlocks(body, vehicles, at);
        LXCopies.Drones.ReadBlocks(body, body.ReadByte(), at);
        LXCopies.Vehicles.ReadMore(body, at);
        LXCopies.Drones.ReadMore(body, at);
    }
}
