namespace Lorvex;

/// <summary>Shows players the door, and for how long it stays shut.</summary>
public static class LXAdmin
{
    /// <summary>In the next frame: he may just be speaking.</summary>
    public static void CheatKick(LXPlayer player, string reason, int minutes)
    {
        Log.Info($"[LX] anti-triche : {player.Name} exclu {minutes} min ({reason})");
        Loop.Post(() => LXNet.AdminKick(player, $"KICKED for {minutes} minutes - temporary, this is NOT a ban\nReason: {reason}\nIf this is a mistake, give your player ID to an admin on Discord."));
    }
}
