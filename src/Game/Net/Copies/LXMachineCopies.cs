namespace Lorvex;

/// <summary>
/// Copies that only show what the host told: they stand where theirs was between two moments. A kind says what such a moment holds.
/// </summary>
public abstract class LXMachineCopies<T, TMoment> : LXCopies<T> where T : Component where TMoment : LXMoment, new()
{
    readonly Dictionary<ushort, Track<TMoment>> tracks = [];

    protected override Vector3 PlaceOf(T machine) => machine.Node.Position;

    // ---- coming and going ----

    internal sealed override void Create(LXBattle battle, LXNet.PacketReader body)
    {
        var id = body.ReadUInt16();
        if (tracks.ContainsKey(id) || Make(body) is not { } copy) return;
        Numbers.Put(copy, id);
        tracks[id] = new(static () => new(), most: 40, movesOn: 0.25f);
    }

    /// <summary>A copy as <see cref="LXCopies{T}.WriteSpawn(BinaryWriter, T)"/> tells of it; none if there is no such kind.</summary>
    protected abstract T? Make(LXNet.PacketReader body);

    protected void HearGone(LXNet.PacketReader body)
    {
        var id = Leave(body);
        if (Numbers.Find(id) is { } copy && copy) Remove(copy);
        Numbers.Remove(id);
        tracks.Remove(id);
    }

    protected virtual void Remove(T copy) => copy.Node.Destroy();

    // ---- how it is ----

    protected sealed override void WriteMore(BinaryWriter more, ushort id, T machine) => WriteMore(more, machine);

    /// <summary>In the order of the blocks: without its number.</summary>
    protected abstract void WriteMore(BinaryWriter more, T machine);

    /// <summary>Whose blocks were read, and who are still to be told more of.</summary>
    readonly List<(ushort Id, TMoment Moment)> read = [];

    /// <summary>Reads how some of them are: their whole blocks, also while there are no copies of them.</summary>
    internal void ReadBlocks(LXNet.PacketReader body, int count, float at)
    {
        read.Clear();
        while (count-- > 0)
        {
            var id = body.ReadUInt16();
            var moment = tracks.GetValueOrDefault(id)?.Begin(at) ?? new();
            Read(body, moment);
            read.Add((id, moment));
        }
    }

    /// <summary>Reads what stands behind all blocks.</summary>
    internal void ReadMore(LXNet.PacketReader body, float at)
    {
        foreach (var (id, moment) in read)
        {
            var all = body.More;
            if (all) ReadMore(body, moment);
            // what is late tells nothing new
            if (moment.At != at || Numbers.Find(id) is not { } copy || !copy) continue;
            tracks[id].Add(moment);
            Hear(copy, moment, all);
        }
    }

    protected abstract void Read(LXNet.PacketReader body, TMoment moment);
    protected abstract void ReadMore(LXNet.PacketReader body, TMoment moment);

    /// <summary>What counts at once, not only when that moment is shown.</summary>
    /// <param name="all">Otherwise the host tells only what stands in the blocks.</param>
    protected abstract void Hear(T copy, TMoment newest, bool all);

    internal sealed override void Show()
    {
        foreach (var (id, track) in tracks)
        {
            if (track.Newest == null || Numbers.Find(id) is not { } copy || !copy) continue;
            var (from, to, share) = track.Around(LXHostClock.Shown);
            Show(copy, from, to, share);
        }
    }

    /// <param name="share">How far it is from the first to the second; beyond 1 if nothing newer has come.</param>
    protected abstract void Show(T copy, TMoment from, TMoment to, float share);
}
