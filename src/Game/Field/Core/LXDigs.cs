namespace Lorvex;

/// <summary>
/// The ground that players dig. The host makes each stroke; whoever repeats his strokes in their order has the same ground.
/// </summary>
public static class LXDigs
{
    /// <summary>All strokes that changed this battle's ground: who joins later repeats them too.</summary>
    internal static readonly List<(Vector3 At, Vector3 Ahead)> All = [];

    /// <summary>What the host told while there was no field yet.</summary>
    static readonly Queue<(Vector3 At, Vector3 Ahead)> pending = [];

    /// <summary>The host's own stroke, or one that he allows a player.</summary>
    public static void Dig(Vector3 at, Vector3 ahead)
    {
        if (!LXTrenchField.Dig(at, ahead)) return;
        All.Add((at, ahead));
        LXNet.Broadcast(LXTell.Dig, body => Write(body, (at, ahead)));
    }

    static void Write(BinaryWriter body, (Vector3 At, Vector3 Ahead) stroke)
    {
        body.Vec(stroke.At);
        body.Vec(stroke.Ahead);
    }

    /// <summary>To somebody who comes late.</summary>
    internal static void Introduce(LXConn newcomer)
    {
        foreach (var stroke in All) LXNet.Send(newcomer, LXTell.Dig, body => Write(body, stroke));
    }

    [LXMessage(LXTell.Dig)]
    static void Hear(LXNet.PacketReader body) => Hear(body.Vec(), body.Vec());

    internal static void Hear(Vector3 at, Vector3 ahead)
    {
        pending.Enqueue((at, ahead));
        LXEmote.SwingNear(at);
        Repeat();
    }

    /// <summary>Once there is a field to dig in.</summary>
    internal static void Repeat()
    {
        while (LXTrenchField.Active && pending.TryDequeue(out var stroke)) LXTrenchField.Dig(stroke.At, stroke.Ahead);
    }

    internal static void Clear()
    {
        All.Clear();
        pending.Clear();
    }
}
