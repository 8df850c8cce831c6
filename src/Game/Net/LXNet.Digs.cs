namespace Lorvex;

/// <summary>
/// The ground that players dig. The host makes each stroke; whoever repeats his strokes in their order has the same ground.
/// </summary>
public static partial class LXNet
{
    /// <summary>All strokes that changed this battle's ground: who joins later repeats them too.</summary>
    internal static readonly List<(Vector3 At, Vector3 Fwd)> digs = [];

    /// <summary>What the host told while there was no field yet.</summary>
    static readonly Queue<(Vector3 At, Vector3 Fwd)> pendingDigs = [];

    /// <summary>The host's own stroke, or one that he allows a player.</summary>
    public static void ServerDig(Vector3 at, Vector3 fwd)
    {
        if (!LXTrenchField.Dig(at, fwd)) return;
        digs.Add((at, fwd));
        Broadcast(LXTell.Dig, body => WriteDig(body, (at, fwd)));
    }

    static void WriteDig(BinaryWriter body, (Vector3 At, Vector3 Fwd) stroke)
    {
        body.Vec(stroke.At);
        body.Vec(stroke.Fwd);
    }

    [LXMessage(LXTell.Dig)]
    static void HearDig(PacketReader body) => HearDig(body.Vec(), body.Vec());

    internal static void HearDig(Vector3 at, Vector3 fwd)
    {
        pendingDigs.Enqueue((at, fwd));
        LXEmote.SwingNear(at);
        RepeatDigs();
    }

    /// <summary>Once there is a field to dig in.</summary>
    internal static void RepeatDigs()
    {
        while (LXTrenchField.Active && pendingDigs.TryDequeue(out var stroke)) LXTrenchField.Dig(stroke.At, stroke.Fwd);
    }
}
