namespace Lorvex;

/// <summary>What a server gives its players: money, and now and then a thing.</summary>
public static class LXRewards
{
    /// <summary>Nobody gets it where a soldier is no player's.</summary>
    public static void Give(LXPlayer? player, LXDeed deed)
    {
        if (player == null) return;
        if (player.Conn == null) LXBravo.Add(deed);
        else LXNet.Send(player.Conn, LXTell.Reward, deed.Write);
    }

    /// <summary>Anybody can host a battle, and say what he likes: only the game's own servers make rich.</summary>
    [LXMessage(LXTell.Reward)]
    static void Hear(LXNet.PacketReader body)
    {
        var deed = LXDeed.Read(body);
        if (LXNet.OfficialServer) Take(deed);
        else Log.Warn($"[LX] gain refusé (pas un serveur officiel) : {deed.Money} {Log.Plain(deed.Text)}");
    }

    internal static void Take(LXDeed deed)
    {
        if (deed.Item is { } item)
        {
            LXCatalog.Own(item);
            LXAccount.SaveNow();
        }
        LXBravo.Add(deed);
    }
}
