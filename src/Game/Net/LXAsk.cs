namespace Lorvex;

/// <summary>
/// What players ask their host. The numbers travel over the network: each stands here once, so that no two features take the
/// same. <see cref="LXRequestAttribute"/> marks the method that serves one.
/// </summary>
public enum LXAsk : byte
{
    // games of other versions send these two as well: they keep their numbers for ever
    Hello = 1, ServerInfo = 50,

    Side = 2, Kit = 4, Ready = 5, Match = 6, Start = 8, JoinBattle = 9,
    DatagramsArrive = 12, Input = 21, Ping = 23,
    CrashReport = 40, NewKit = 41, DeployAt = 44, Mods = 45, Loot = 46, Dig = 48, Emote = 49,
    Respawn = 51, Support = 52, Order = 53, ClaimHit = 56,
    Treat = 60,
    Squad = 70, SquadField = 71,
}

/// <summary>
/// What a host tells players. These numbers travel too, and <see cref="LXMessageAttribute"/> marks the method that hears one.
/// </summary>
public enum LXTell : byte
{
    Welcome = 101, Lobby = 102, BattleBegins = 103, Soldier = 104, SoldierGone = 105, Shot = 106, Explosion = 107,
    DatagramsArrive = 108, Text = 109, Snapshot = 112, Kit = 113, Grenade = 115, Reward = 117, Inventory = 118, Mods = 119,
    Dig = 133, Emote = 134, Shell = 135, Order = 136,
    War = 140, Crate = 141, Scores = 142,
    ServerInfo = 150,
    RoundOver = 161,
    OwnWounds = 171, AllyWounds = 173, OthersWounds = 175, LostLimb = 176,
    KilledBy = 180,
    SquadField = 190,
    Pong = 193,
}
