namespace Lorvex;

/// <summary>
/// The host tells everybody. However fast somebody changes his mind, the others hear of it only so often, and always of the last: what
/// lasts until it is ended would never end for them.
/// </summary>
public sealed partial class LXEmote
{
    /// <summary>Seconds between two gestures of one soldier that are told.</summary>
    const double ToldEvery = 0.2;

    /// <param name="Next">When the others may hear of him again, in real time.</param>
    readonly record struct Said(Kind Kind, double Next, bool Pending);

    sealed partial class Memory
    {
        public readonly Dictionary<LXBrain, Said> Said = [];
        public readonly List<LXBrain> Due = [];
    }

    [LXRequest(LXAsk.Emote, LXHeard.Alive)]
    static void Serve(LXPlayer player, LXNet.PacketReader body)
    {
        var kind = (Kind)body.ReadByte();
        if (player.Soldier is not { } soldier || LXCopies.Soldiers.Numbers.Of(soldier) == 0) return;
        // who plays here sees his own already
        if (player.Conn != null) Apply(soldier, kind);
        var now = Now;
        now.Said[soldier] = new(kind, now.Said.GetValueOrDefault(soldier).Next, Pending: true);
        Relay();
    }

    static void Relay()
    {
        var now = Now;
        foreach (var (soldier, last) in now.Said)
            if (last.Next <= Time.Real || !soldier) now.Due.Add(soldier);
        foreach (var soldier in now.Due)
        {
            if (now.Said[soldier] is { Pending: true } last && soldier && LXCopies.Soldiers.Numbers.Of(soldier) is > 0 and var id)
            {
                now.Said[soldier] = last with { Next = Time.Real + ToldEvery, Pending = false };
                LXNet.Broadcast(LXTell.Emote, told =>
                {
                    told.Write(id);
                    told.Write((byte)last.Kind);
                });
            }
            else now.Said.Remove(soldier);
        }
        now.Due.Clear();
    }

    [LXMessage(LXTell.Emote, OfSoldier = true)]
    static void Hear(LXNet.PacketReader body)
    {
        var soldier = LXCopies.Soldiers.Numbers.Find(body.ReadUInt16());
        var kind = (Kind)body.ReadByte();
        if (soldier && soldier != LXNet.MySoldier) Apply(soldier, kind);
    }
}
