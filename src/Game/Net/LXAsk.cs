namespace Lorvex;

/// <summary>
/// What players ask their host. The numbers travel over the network: each stands here once, so that no two features take the
/// same. <see cref="LXRequestAttribute"/> marks the method that serves one, <see cref="LXPace"/> says how often it is heard.
/// </summary>
public enum LXAsk : byte
{
    // games of other versions send these two as well: they keep their numbers for ever
    Hello = 1, ServerInfo = 50,

    Side = 2, Kit = 4, Ready = 5, Match = 6, Start = 8, JoinBattle = 9,
    DatagramsArrive = 12, Input = 21, Drone = 22, Ping = 23,
    CrashReport = 40, NewKit = 41, DroneKit = 42, Jammer = 43, DeployAt = 44, Mods = 45, Loot = 46, AdminCode = 47, Dig = 48, Emote = 49,
    Respawn = 51, Support = 52, Order = 53, Voice = 54, ClaimHit = 56, Vehicle = 57, Radio = 58,
    Treat = 60, Master = 62,
    Squad = 70, SquadField = 71, BunkerRespawn = 72,
    GiftTaken = 80,
}

/// <summary>
/// How often a host hears one player ask the same: so many at once, and after that so many a second. What comes faster is left out
/// without an answer: so nobody floods the others with news, or the host with work. An honest player's hands stay below it, and so
/// does a line that brings at once what it held up for some seconds.
/// </summary>
readonly record struct LXPace(int AtOnce, float ASecond)
{
    /// <summary>Of requests without a row.</summary>
    static readonly LXPace usual = new(10, 2);

    static readonly Dictionary<LXAsk, LXPace> rows = new()
    {
        // thirty a second, and the trigger's best
        [LXAsk.Input] = new(150, 45), [LXAsk.Ping] = new(20, 3), [LXAsk.ClaimHit] = new(60, 15),

        // ten packets a second, and what a stuttering line held up
        [LXAsk.Voice] = new(40, 20), [LXAsk.Radio] = new(40, 20),

        // everybody hears what comes of these
        [LXAsk.Side] = new(8, 1), [LXAsk.Kit] = new(10, 2), [LXAsk.Ready] = new(8, 1), [LXAsk.Match] = new(20, 4),
        [LXAsk.Squad] = new(8, 0.5f), [LXAsk.Mods] = new(8, 1), [LXAsk.NewKit] = new(6, 0.5f),
        [LXAsk.Order] = new(4, 0.2f), [LXAsk.SquadField] = new(8, 1.5f), [LXAsk.Support] = new(6, 1), [LXAsk.Respawn] = new(2, 0.1f),
        [LXAsk.BunkerRespawn] = new(4, 0.5f), [LXAsk.Vehicle] = new(2, 0.5f),

        // of these the others hear only so much, and always the last
        [LXAsk.Emote] = new(60, 20),

        // a stroke takes 1.1 s
        [LXAsk.Dig] = new(5, 1), [LXAsk.Loot] = new(7, 1), [LXAsk.Treat] = new(20, 6), [LXAsk.Master] = new(20, 6),
    };

    static readonly LXPace[] all = [.. Enumerable.Range(0, 256).Select(static what => rows.GetValueOrDefault((LXAsk)what, usual))];

    public static LXPace Of(LXAsk what) => all[(byte)what];

    /// <summary>Is it time for another one? Each that may be counts.</summary>
    /// <param name="due">When all so far would have come at this pace, in real time; 0 at first.</param>
    public bool Allows(ref double due)
    {
        if (due - Time.Real > (AtOnce - 1) / ASecond) return false;
        due = Math.Max(due, Time.Real) + 1 / ASecond;
        return true;
    }
}

/// <summary>
/// What a host tells players. These numbers travel too, and <see cref="LXMessageAttribute"/> marks the method that hears one.
/// </summary>
public enum LXTell : byte
{
    Welcome = 101, Lobby = 102, BattleBegins = 103, Soldier = 104, SoldierGone = 105, Shot = 106, Explosion = 107,
    DatagramsArrive = 108, Text = 109, Snapshot = 112, Kit = 113, Rocket = 114, Grenade = 115, Jammer = 116, Reward = 117, Inventory = 118,
    Mods = 119,
    Vehicle = 120, VehicleGone = 121, Voice = 124, Radio = 125,
    Drone = 130, DroneGone = 131, DroneKind = 132,
    Dig = 133, Emote = 134, Shell = 135, Order = 136, Ground = 137, Front = 138,
    War = 140, Crate = 141, Kill = 143,
    ServerInfo = 150,
    RoundOver = 161,
    ChooseVehicle = 172,
    OwnWounds = 171, AllyWounds = 173, OthersWounds = 175, LostLimb = 176,
    Parachute = 179, KilledBy = 180,
    Admin = 185,
    SquadField = 190, StrikeDrone = 191,
    Pong = 193,
    Gift = 200,
}
