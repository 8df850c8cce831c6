namespace Lorvex;

/// <summary>One battle after the other.</summary>
public static partial class LXNet
{
    const int UsualWarBots = 77, UsualSoldierCap = 20;

    /// <summary>Real seconds in the lobby between two battles.</summary>
    const double LobbySeconds = 4;

    /// <summary>Bot code of each of its battles.</summary>
    public static int WarBots { get; internal set; } = UsualWarBots;

    /// <summary>Most soldiers alive at once.</summary>
    public static int ServerSoldierCap { get; internal set; } = UsualSoldierCap;

    /// <summary>Bots by side of the offline war, -1 where the bot code decides.</summary>
    public static readonly int[] OffBots = [-1, -1];

    static double lobbySince = -1;

    /// <summary>Soldiers that this device can simulate at once.</summary>
    public static int PhoneSoldierCap => !Device.Mobile ? 61 : LXPerfMode.Level switch
    {
        0 => 24,
        1 => 40,
        _ => 61,
    };

    static void PersistentTick()
    {
        if (State != LXState.Lobby)
        {
            lobbySince = -1;
            return;
        }
        if (lobbySince < 0) lobbySince = Time.Real;
        if (Time.Real - lobbySince < LobbySeconds) return;
        (Map, LXFrontline.Points, BotCode) = (OfflineMap, OfflineCapture, WarBots);
        Notice($"The war begins: {Map}");
        HostStart();
    }
}
