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

    static readonly Dictionary<LXBrain, Said> said = [];
    static readonly List<LXBrain> due = [];

    [LXRequest(LXAsk.Emote, LXHeard.Alive)]
    static void Serve(LXPlayer player, LXNet.PacketReader body)
    {
        var kind = (Kind)body.ReadByte();
        if (kind > Kind.Phone || player.Soldier is not { } soldier || LXNet.HostIdOf(soldier) == 0) return;
        // who plays here sees his own already
        if (player.Conn != null) Apply(soldier, kind);
        said[soldier] = new(kind, said.GetValueOrDefault(soldier).Next, Pending: true);
        Relay();
    }

    static void Relay()
    {
        foreach (var (soldier, last) in said)
            if (last.Next <= Time.Real || !soldier) due.Add(soldier);
        foreach (var soldier in due)
        {
            if (said[soldier] is { Pending: true } last && soldier && LXNet.HostIdOf(soldier) is > 0 and var id)
            {
                said[soldier] = last with { Next = Time.Real + ToldEvery, Pending = false };
                LXNet.Broadcast(LXTell.Emote, told =>
                {
                    told.Write(id);
                    told.Write((byte)last.Kind);
                });
            }
            else said.Remove(soldier);
        }
        due.Clear();
    }

    [LXMessage(LXTell.Emote, OfSoldier = true)]
    static void Hear(LXNet.PacketReader body)
    {
        var soldier = LXNet.ClientBrain(body.ReadUInt16());
        var kind = (Kind)body.ReadByte();
        if (soldier && soldier != LXNet.MySoldier) Apply(soldier, kind);
    }
}
