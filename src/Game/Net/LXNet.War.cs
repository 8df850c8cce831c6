namespace Lorvex;

/// <summary>One battle after the other.</summary>
public static partial class LXNet
{
    const int UsualWarBots = 77, UsualSoldierCap = 20;

    /// <summary>Real seconds in the lobby between two battles.</summary>
    const double LobbySeconds = 4;

    /// <summary>The host is this device: an offline battle, the bunker or the filming mode.</summary>
    public static bool OfflineWar { get; internal set; }

    public static string OfflineMap { get; internal set; } = LXScenes.AndriivkaMap;
    public static bool OfflineCapture { get; internal set; } = true;

    /// <summary>Round follows round, without anybody who starts them.</summary>
    public static bool Persistent { get; internal set; }

    public static bool WarHost => IsHost && Persistent && (Dedicated || OfflineWar);

    /// <summary>Bot code of each of its battles.</summary>
    public static int WarBots { get; internal set; } = UsualWarBots;

    /// <summary>Most soldiers alive at once.</summary>
    public static int ServerSoldierCap { get; internal set; } = UsualSoldierCap;

    /// <summary>Bots by side of the offline war, -1 where the bot code decides.</summary>
    public static readonly int[] OffBots = [-1, -1];

    static double lobbySince = -1;
    static bool firstRound;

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
        // who has just started an offline war waits for nobody
        if (Time.Real - lobbySince < LobbySeconds && !firstRound) return;
        firstRound = false;
        (Map, LXFrontline.Points, BotCode) = (OfflineMap, OfflineCapture, WarBots);
        Notice($"The war begins: {Map}");
        HostStart();
    }

    /// <summary>The rules of the war, in each frame of its battles.</summary>
    static partial void PersistentBattle(LXBattle battle);
}
