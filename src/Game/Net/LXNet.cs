namespace Lorvex;

/// <summary>
/// The battle that several machines share. Every battle is one: who plays alone is the host of a game that nobody else has
/// joined. A feature asks with <see cref="Request"/>, the host decides, and tells everybody with <see cref="Broadcast"/>.
/// <para>Its files, in the order in which a player meets them: Hosting and Joining, Hello, Lobby, Begin; then Input (what he does),
/// Shots and Claims (whom he hits). Frame says what happens when. How others see all that is in Copies.</para>
/// </summary>
public static partial class LXNet
{
    public const int MaxPlayers = 40;
    public const int MaxPerTeam = 20;
    public const int MaxBotsPerTeam = 9;
    public const int MaxOfflineBotsPerTeam = 30;

    /// <summary>What is played now.</summary>
    public static LXSession Session { get; internal set; } = new();

    /// <summary>One line for the player: how it stands with the link.</summary>
    public static string Status { get; internal set; } = "";

    // ---- who is who ----

    /// <summary>In a lobby or a battle, alone or with others.</summary>
    public static bool Active => Session.Kind != LXSessionKind.None;

    /// <inheritdoc cref="LXSession.Hosted"/>
    public static bool IsHost => Session.Hosted;

    public static bool IsClient => Session.Kind == LXSessionKind.Guest;
    public static bool InBattle => Session.InBattle;
    public static List<LXPlayer> Players => Session.Players;
    public static bool IsLeader => IsHost ? !Session.Dedicated : Session.MyId >= 0 && Session.MyId == Session.LeaderId;

    /// <summary>Who plays on this machine; none on a dedicated server.</summary>
    public static LXPlayer? Me => PlayerOf(Session.MyId);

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
