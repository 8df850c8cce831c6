using System.Buffers.Binary;

namespace Lorvex;

/// <summary>
/// One kind of thing that only the host moves, and of which the other machines show copies: soldiers, vehicles, drones. The host
/// tells who came and who is gone, and twenty times a second how each of them is. A new kind is a class beside what it copies, made
/// from <see cref="LXCopies{T}"/>, and a row in <see cref="All"/>.
/// </summary>
public abstract class LXCopies
{
    public static LXSoldierCopies Soldiers => LXNet.Session.Battle.Own<LXSoldierCopies>();

    public static LXCarCopies Vehicles => LXNet.Session.Battle.Own<LXCarCopies>();

    public static LXDroneCopies Drones => LXNet.Session.Battle.Own<LXDroneCopies>();

    sealed class Kinds
    {
        /// <summary>Vehicles first: soldiers sit in them. Drones last: soldiers fly them.</summary>
        public readonly LXCopies[] All = [Vehicles, Soldiers, Drones];
    }

    internal static LXCopies[] All => LXNet.Session.Battle.Own<Kinds>().All;

    // ---- the host ----

    /// <summary>How the datagrams begin that tell how they are.</summary>
    internal abstract LXSnapshots.Head Head { get; }

    /// <summary>Metres; players who are farther away hear of one only every third time.</summary>
    internal virtual float Near => float.PositiveInfinity;

    /// <summary>Gives numbers to what is new, takes them from what is gone, and tells of both.</summary>
    internal abstract void Scan();

    /// <summary>Tells somebody who comes late of all that are there.</summary>
    internal abstract void Introduce(LXConn newcomer);

    internal abstract void WriteBlocks(LXSnapshots.Blocks blocks);

    // ---- the other machines ----

    /// <summary>Of one kind; no battle has as many. What a host tells beyond it is left out, and costs no memory.</summary>
    internal const int Most = 1000;

    /// <summary>Copies that are there.</summary>
    protected abstract int Count { get; }

    readonly Queue<byte[]> arriving = [];

    /// <summary>One came. It may while the map is still being built.</summary>
    internal void Arrive(LXNet.PacketReader body)
    {
        if (Count + arriving.Count < Most) arriving.Enqueue(body.Rest());
    }

    const int MostNews = 20_000;

    /// <summary>What was told of those who are still to be made.</summary>
    readonly Queue<(LXTell What, byte[] Body)> news = [];

    /// <summary>It is heard once all are there who came before it; false if they are.</summary>
    internal bool Postpone(LXTell what, LXNet.PacketReader body)
    {
        if (arriving.Count == 0) return false;
        if (news.Count < MostNews) news.Enqueue((what, body.Rest()));
        return true;
    }

    /// <summary>One is gone: its number. Who came only a moment before, or while the map was built, isn't made any more.</summary>
    internal ushort Leave(LXNet.PacketReader body)
    {
        var id = body.ReadUInt16();
        for (var left = arriving.Count; left > 0; left--)
        {
            var one = arriving.Dequeue();
            if (one.Length < 2 || BinaryPrimitives.ReadUInt16LittleEndian(one) != id) arriving.Enqueue(one);
        }
        return id;
    }

    /// <summary>Makes the copy of one that came.</summary>
    internal abstract void Create(LXBattle battle, LXNet.PacketReader body);

    /// <summary>Puts the copies where the host had them at <see cref="LXHostClock.Shown"/>.</summary>
    internal abstract void Show();

    /// <summary>Each frame.</summary>
    internal void Follow(LXBattle battle)
    {
        while (arriving.TryDequeue(out var body)) Hear(battle, null, body);
        while (news.TryDequeue(out var told)) Hear(battle, told.What, told.Body);
        Show();
    }

    /// <summary>What makes no sense is left out, and the rest goes on.</summary>
    /// <param name="what">None: one came.</param>
    void Hear(LXBattle battle, LXTell? what, byte[] body)
    {
        using var reader = LXNet.Borrow(body);
        try
        {
            if (what is { } told) LXNet.ClientMessage(told, reader.It);
            else Create(battle, reader.It);
        }
        catch (Exception error)
        {
            Log.Exception(error, $"[LX] {GetType().Name} {what}");
        }
    }
}

/// <summary>What all kinds of copies do alike: the kind itself says what is there, and writes and reads it.</summary>
public abstract class LXCopies<T> : LXCopies where T : Component
{
    /// <summary>On the host the things themselves, elsewhere their copies.</summary>
    internal readonly Numbers<T> Numbers = new();

    protected sealed override int Count => Numbers.All.Count;

    protected abstract LXTell Came { get; }
    protected abstract LXTell Gone { get; }
    protected abstract IReadOnlyList<T> Things { get; }

    /// <summary>Complete, and not yet gone.</summary>
    protected virtual bool IsThere(T thing) => thing;

    protected abstract Vector3 PlaceOf(T thing);

    /// <summary>All that the others need to make a copy. Its number goes before it.</summary>
    protected abstract void WriteSpawn(BinaryWriter body, T thing);

    /// <summary>How it is now. Its number goes before it.</summary>
    protected abstract void WriteBlock(BinaryWriter block, T thing);

    /// <summary>What else there is to say of it, behind all blocks.</summary>
    protected abstract void WriteMore(BinaryWriter more, ushort id, T thing);

    /// <summary>For the host's log: one has just come.</summary>
    protected virtual void Note(T thing, ushort id) { }

    internal sealed override void Scan()
    {
        Numbers.Drop(thing => !IsThere(thing), id => LXNet.Broadcast(Gone, body => body.Write(id)));
        foreach (var thing in Things)
            if (IsThere(thing) && Numbers.Add(thing, out var id))
                Announce(thing, id);
    }

    void Announce(T thing, ushort id)
    {
        LXNet.Broadcast(Came, body => WriteSpawn(body, id, thing));
        Note(thing, id);
    }

    internal sealed override void Introduce(LXConn newcomer)
    {
        foreach (var (thing, id) in Numbers.All)
            if (IsThere(thing))
                LXNet.Send(newcomer, Came, body => WriteSpawn(body, id, thing));
    }

    internal void WriteSpawn(BinaryWriter body, ushort id, T thing)
    {
        body.Write(id);
        WriteSpawn(body, thing);
    }

    internal sealed override void WriteBlocks(LXSnapshots.Blocks blocks)
    {
        foreach (var (thing, id) in Numbers.All)
            if (IsThere(thing))
            {
                WriteBlock(blocks.Next(id, PlaceOf(thing)), thing);
                WriteMore(blocks.More, id, thing);
            }
    }
}
