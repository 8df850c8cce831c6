namespace Lorvex;

/// <summary>
/// The war of a host: round after round, each on the next map of the rotation. A device that hosts for itself plays the
/// one round that its player chose, again and again.
/// </summary>
public static partial class LXNet
{
    public readonly record struct Round(string Map, bool Capture);

    public static readonly Round[] Rotation =
    [
        new("Andriivka", true),
        new("Reviruro", false),
        new("Serebryanka", true),
        new("Andriivka", false),
        new("Reviruro", true),
        new("Serebryanka", false),
    ];

    const double StateSeconds = 1.5, LobbySeconds = 4, EndSeconds = 15;

    /// <summary>Servers on one machine begin one after the other, so that each sees what the others play.</summary>
    const double StaggerSeconds = 20;

    /// <summary>Their ports are so far apart, and of more of them than this nobody waits any longer.</summary>
    const int PortsApart = 2, MostStaggers = 4;

    /// <summary>The round that is played; -1 before the first.</summary>
    public static int RotationIndex = -1;

    /// <summary>0 as the rotation says, 1 always capture, 2 never.</summary>
    public static int ForcedMode;

    /// <summary>The host is this device: an offline battle, the bunker or the filming mode.</summary>
    public static bool OfflineWar { get; internal set; }

    public static string OfflineMap { get; internal set; } = LXScenes.AndriivkaMap;
    public static bool OfflineCapture { get; internal set; } = true;

    /// <summary>Round follows round, without anybody who starts them.</summary>
    public static bool Persistent { get; internal set; }

    public static bool WarHost => IsHost && Persistent && (Dedicated || OfflineWar);

    const int UsualWarBots = 77, UsualSoldierCap = 20;

    /// <summary>Bot code of each of its battles.</summary>
    public static int WarBots { get; internal set; } = UsualWarBots;

    /// <summary>Most soldiers alive at once.</summary>
    public static int ServerSoldierCap { get; internal set; } = UsualSoldierCap;

    /// <summary>Bots by side of the offline war, -1 where the bot code decides.</summary>
    public static readonly int[] OffBots = [-1, -1];

    /// <summary>Soldiers that this device can simulate at once.</summary>
    public static int PhoneSoldierCap => !Device.Mobile ? 61 : LXPerfMode.Level switch
    {
        0 => 24,
        1 => 40,
        _ => 61,
    };

    static double lobbySince = -1, nextWarState, wonAt = -1;
    static bool warConfigured;

    /// <summary>Who has just started an offline war waits for nobody.</summary>
    static bool firstRound;

    public static string RoundName(Round round) =>
        $"{round.Map} · {(round.Capture ? "CAPTURE" : LXOneLife.Mode ? "ONE LIFE" : "FRONTLINE")}";

    /// <summary>Every frame of a war host, whatever it does.</summary>
    static void PersistentTick()
    {
        if (State != LXState.Lobby) lobbySince = -1;
        else
        {
            if (lobbySince < 0) lobbySince = Time.Unscaled;
            var before = RotationIndex < 0 && !OfflineWar ? Math.Clamp((Port - DefaultPort) / PortsApart, 0, MostStaggers) : 0;
            if (firstRound || Time.Unscaled - lobbySince > LobbySeconds + StaggerSeconds * before) BeginRound(NextRound());
        }
        if (Time.Unscaled < nextWarState) return;
        nextWarState = Time.Unscaled + StateSeconds;
        var game = State == LXState.InGame && LXFrontGame.Active ? LXFrontGame.Instance : null;
        Broadcast(LXTell.War, writer => LXWar.Write(writer, game));
    }

    static void BeginRound(Round round)
    {
        (lobbySince, wonAt) = (-1, -1);
        firstRound = warConfigured = false;
        (Map, LXFrontline.Points, BotCode) = (round.Map, round.Capture, WarBots);
        Notice("The war begins: " + RoundName(round));
        LXOneLife.RoundOver();
        HostStart();
    }

    /// <summary>Every frame of a war host's battle.</summary>
    static void PersistentBattle(LXBattle battle)
    {
        battle.MaxSoldiers = ServerSoldierCap;
        if (!LXFrontGame.Active) return;
        var game = LXFrontGame.Instance!;
        if (!warConfigured)
        {
            warConfigured = true;
            (game.Tickets[0], game.Tickets[1]) = (LXHealth.StartTickets, LXHealth.StartTickets);
        }
        game.StartRound();
        if (game.Winner < 0) return;
        if (wonAt < 0)
        {
            wonAt = Time.Unscaled;
            LXOneLife.RoundOver();
            var next = RoundName(Upcoming);
            Notice($"{LXFactions.TeamNames[game.Winner]} wins the war! Next: {next}");
            Broadcast(LXTell.RoundOver, writer =>
            {
                writer.Write((byte)game.Winner);
                writer.Write(game.EndReason);
                writer.Write(next);
                writer.Write((byte)EndSeconds);
            });
        }
        else if (Time.Unscaled - wonAt > EndSeconds)
        {
            wonAt = -1;
            ReturnToLobby();
        }
    }

    // ---- which round comes next ----

    internal static string RotationFile => Path.Combine(Folders.Data, $"rotation6-{Port}.txt");

    static Round Upcoming =>
        OfflineWar ? new(OfflineMap, OfflineCapture) : Forced(Rotation[(Math.Max(RotationIndex, 0) + 1) % Rotation.Length]);

    static Round Forced(Round round) => ForcedMode == 0 ? round : round with { Capture = ForcedMode == 1 };

    /// <summary>A server that was started anew goes on where it stopped.</summary>
    internal static Round NextRound()
    {
        if (OfflineWar) return new(OfflineMap, OfflineCapture);
        if (RotationIndex < 0) RotationIndex = LastPlayed();
        RotationIndex = (RotationIndex + 1) % Rotation.Length;
        try
        {
            File.WriteAllText(RotationFile, RotationIndex.ToString());
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warn($"[LX] rotation : {error.Message}");
        }
        var round = Forced(Rotation[RotationIndex]);
        return Environment.GetEnvironmentVariable("LX_MAP") is { } map && LXScenes.IsMap(map) ? round with { Map = map } : round;
    }

    static int LastPlayed()
    {
        try
        {
            if (File.Exists(RotationFile))
                return int.TryParse(File.ReadAllText(RotationFile), out var last) && last >= 0 ? last % Rotation.Length : -1;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warn($"[LX] rotation : {error.Message}");
            return -1;
        }
        return int.TryParse(Environment.GetEnvironmentVariable("LX_ROT_START"), out var first) && first >= 0
            ? first % Rotation.Length - 1 : -1;
    }
}
