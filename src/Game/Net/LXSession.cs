namespace Lorvex;

public enum LXSessionKind
{
    /// <summary>Nothing is played.</summary>
    None,

    /// <summary>Another machine decides.</summary>
    Guest,

    /// <summary>Its leader starts each battle, and the host plays along.</summary>
    Lobby,

    /// <summary>A dedicated server whose lobby has a leader as well.</summary>
    LobbyServer,

    /// <summary>A dedicated server on which round follows round.</summary>
    WarServer,

    /// <summary>This player's own war against bots.</summary>
    OfflineWar,

    Bunker,

    FilmSet,
}

/// <summary>
/// One game, alone or with others, from when it is opened or joined until it ends. What belongs to it is kept on it, and goes with it.
/// </summary>
public sealed partial class LXSession(LXSessionKind kind = LXSessionKind.None)
{
    public LXSessionKind Kind => kind;

    // ---- what kind of game it is ----

    /// <summary>This machine decides, the others follow.</summary>
    public bool Hosted => kind > LXSessionKind.Guest;

    /// <summary>The host has no player of its own, no window and no sound.</summary>
    public bool Dedicated => kind is LXSessionKind.LobbyServer or LXSessionKind.WarServer;

    /// <summary>This device hosts it for its own player: an offline war, the bunker or a film set.</summary>
    public bool Offline => kind is LXSessionKind.OfflineWar or LXSessionKind.Bunker or LXSessionKind.FilmSet;

    public bool IsHome => kind == LXSessionKind.Bunker;

    /// <summary>Nobody is there whom this player hasn't let in. His guests hear it from him.</summary>
    public bool AmongFriends => Offline || kind == LXSessionKind.None;

    /// <summary><see cref="LXRounds"/> says what is played, and with how many soldiers; else the lobby's leader.</summary>
    public bool HasRounds => kind > LXSessionKind.Lobby;

    /// <summary>Its battles are won and lost.</summary>
    public bool IsWon => Dedicated || kind == LXSessionKind.OfflineWar;

    /// <summary>The next battle begins without anybody who starts it.</summary>
    public bool Endless => Offline || kind == LXSessionKind.WarServer;

    /// <summary>What a player does there earns him money.</summary>
    public bool Pays => !Offline;

    // ---- how it stands ----

    /// <summary>Otherwise everybody is in the lobby.</summary>
    public bool InBattle { get; internal set; }

    public override string ToString() => InBattle ? $"{kind}, in battle" : $"{kind}";
}
