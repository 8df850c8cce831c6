namespace Lorvex;

/// <summary>Of the network game.</summary>
public enum LXState { Off, Lobby, InGame }

/// <summary>
/// The battle that several machines share. Every battle is one: who plays alone is the host of a game that nobody else has
/// joined. A feature asks with <see cref="Request"/>, the host decides, and tells everybody with <see cref="Broadcast"/>.
/// <para>Its files, in the order in which a player meets them: Hosting and Joining, Hello, Lobby, Begin; then Spawning, Input (what
/// he does), Shots and Claims (whom he hits). Frame says what happens when. How others see all that is in Copies.</para>
/// </summary>
public static partial class LXNet
{
    public const int MaxPlayers = 40;
    public const int MaxPerTeam = 20;
    public const int MaxBotsPerTeam = 9;
    public const int MaxOfflineBotsPerTeam = 30;

    public static LXState State { get; internal set; }

    /// <summary>This machine decides, the others follow.</summary>
    public static bool IsHost { get; internal set; }

    /// <summary>A host without a player of its own, window or sound.</summary>
    public static bool Dedicated { get; internal set; }

    /// <summary>One line for the player: how it stands with the link.</summary>
    public static string Status { get; internal set; } = "";

    public static readonly List<LXPlayer> Players = [];
    public static int MyId { get; internal set; } = -1;
    public static int LeaderId { get; internal set; } = -1;

    /// <summary>The match that runs, or the next one.</summary>
    public static string Map { get; internal set; } = LXScenes.BattleScene;

    /// <summary>Tens: bots of Ukraine; units: of Russia.</summary>
    public static int BotCode { get; internal set; }

    /// <summary>What the lobby says of its host.</summary>
    public static bool ServerInBattle { get; internal set; }

    /// <summary>By side: the names players choose their outfit's unit from.</summary>
    public static readonly List<string>[] Squads = [[], []];

    // ---- what kind of host it is ----

    /// <summary>The host is this device: an offline battle, the bunker or the filming mode.</summary>
    public static bool OfflineWar { get; internal set; }

    /// <summary>Round follows round, without anybody who starts them.</summary>
    public static bool Persistent { get; internal set; }

    /// <summary>His battles are won and lost.</summary>
    static bool HasRounds => WarHost || IsHost && Dedicated;

    public static bool WarHost => IsHost && Persistent && (Dedicated || OfflineWar);

    // ---- who is who ----

    /// <summary>In a lobby or a battle, alone or with others.</summary>
    public static bool Active => State != LXState.Off;

    public static bool IsClient => Active && !IsHost;
    public static bool InBattle => State == LXState.InGame;
    public static bool IsLeader => IsHost ? !Dedicated : MyId >= 0 && MyId == LeaderId;

    /// <summary>Who plays on this machine; none on a dedicated server.</summary>
    public static LXPlayer? Me => PlayerOf(MyId);

    public static LXPlayer? PlayerOf(int id)
    {
        foreach (var player in Players)
            if (player.Id == id)
                return player;
        return null;
    }

    public static LXPlayer? PlayerOf(LXBrain? soldier)
    {
        if (!soldier) return null;
        if (IsClient) return PlayerOf(LXCopies.Soldiers.PlayerOf(soldier!));
        foreach (var player in Players)
            if (player.Soldier == soldier)
                return player;
        return null;
    }

    public static bool IsPlayerSoldier(LXBrain? soldier) => PlayerOf(soldier) != null;

    public static int Count(int team)
    {
        var count = 0;
        foreach (var player in Players)
            if (player.Team == team)
                count++;
        return count;
    }
}
