using System.Text.RegularExpressions;

namespace Lorvex;

/// <summary>What a server gives its players: money, and now and then a thing.</summary>
public static class LXRewards
{
    /// <summary>False when there is nobody to give it to.</summary>
    public static bool Give(LXPlayer? player, int amount, string reason)
    {
        if (player == null || amount == 0) return false;
        if (player.Conn == null)
        {
            LXBravo.Add(amount, reason);
            return true;
        }
        LXNet.Send(player.Conn, LXTell.Reward, body =>
        {
            body.Write(amount);
            body.Write(reason);
        });
        return true;
    }

    /// <summary>Anybody can host a battle, and say what he likes: only the game's own servers make rich.</summary>
    [LXMessage(LXTell.Reward)]
    static void Hear(LXNet.PacketReader body)
    {
        var (amount, reason) = (body.ReadInt32(), body.Text());
        if (!LXNet.OfficialServer)
        {
            Log.Warn($"[LX] gain refusé (pas un serveur officiel) : {amount} {reason}");
            return;
        }
        if (Regex.Match(reason, "item:([a-z0-9:]+)") is { Success: true } item)
        {
            LXBravo.Own(item.Groups[1].Value);
            LXAccount.SaveNow();
        }
        LXBravo.Add(amount, reason);
    }
}
