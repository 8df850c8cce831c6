namespace Lorvex;

/// <summary>
/// The rounds of a host. In a war one follows the other, without anybody who starts them: a server plays its rotation; a device that
/// hosts for itself plays the one round that its player chose, again and again.
/// </summary>
public static class LXRounds
{
    const double StateSeconds = 1.5;
    const double LobbySeconds = 4;
    const double EndScreenSeconds = 15;

    /// <summary>Servers on one machine begin one after the other, so that each sees what the others play.</summary>
    const double StaggerSeconds = 20;

    // Their ports are so far apart, and of more of them than this nobody waits any longer.
    const int PortsApart = 2;
    const int MostStaggers = 4;

    internal const int UsualBots = 77;
    internal const int UsualSoldiers = 20;

    // ---- what is played ----

    /// <summary>For as long as the host plays.</summary>
    public sealed class Programme
    {
        /// <summary>Bot code of each battle.</summary>
        public int Bots = UsualBots;

        /// <summary>Most soldiers alive at once.</summary>
        public int Soldiers = UsualSoldiers;

        /// <summary>What this device plays when it hosts for itself.</summary>
        public LXRotation.Round Own = new(LXScenes.AndriivkaMap, true);

        /// <summary>Its bots by side, -1 where the bot code decides.</summary>
        public readonly int[] OwnBots = [-1, -1];

        internal double LobbySince = -1;
        internal double NextState;
    }

    public static Programme Plan => LXNet.Session.Own<Programme>();

    /// <summary>Soldiers that this device can simulate at once.</summary>
    public static int MostSoldiersHere => !Device.Mobile ? 61 : LXPerfMode.Level switch
    {
        0 => 24,
        1 => 40,
        _ => 61,
    };

    /// <summary>This device begins a war of its own.</summary>
    internal static void PlayOwn(LXRotation.Round round, int ukraine, int russia)
    {
        var plan = Plan;
        plan.Own = round;
        plan.Bots = LXNet.MakeBotCode(ukraine, russia);
        plan.OwnBots[0] = Math.Clamp(ukraine, 0, LXNet.MaxOfflineBotsPerTeam);
        plan.OwnBots[1] = Math.Clamp(russia, 0, LXNet.MaxOfflineBotsPerTeam);
        var wanted = Math.Max(plan.OwnBots[0] + plan.OwnBots[1] + 1, UsualSoldiers);
        if (wanted > MostSoldiersHere)
            Log.Info($"[LX] hors ligne : {wanted} soldats demandés, {MostSoldiersHere} en même temps sur ce téléphone");
        plan.Soldiers = Math.Min(wanted, MostSoldiersHere);
        Announce(round);
    }

    /// <summary>Who waits in the lobby, or looks for a server, reads what comes.</summary>
    static void Announce(LXRotation.Round round)
    {
        LXNet.Session.Map = round.Map;
        LXFrontline.Points = round.Capture;
    }

    // ---- one after the other ----

    /// <summary>A server's battle that doesn't begin in this time after its map was loaded, because that failed, never will.</summary>
    const double Patience = 180;

    /// <summary>How the round goes.</summary>
    sealed class Course
    {
        public bool Configured;
        public double WonAt = -1;
        public double WaitsSince = -1;
    }

    static Course Now => LXNet.Session.Battle.Own<Course>();

    static LXRotation.Round Upcoming => LXNet.Session.Offline ? Plan.Own : LXRotation.Upcoming;

    /// <summary>Every frame of a host with rounds, whatever he does.</summary>
    internal static void Tick()
    {
        var plan = Plan;
        if (LXNet.InBattle || !LXNet.Session.Endless) plan.LobbySince = -1;
        else
        {
            if (plan.LobbySince < 0)
            {
                plan.LobbySince = Time.Unscaled;
                Announce(Upcoming);
            }
            var before = LXRotation.Index < 0 && !LXNet.Session.Offline
                ? Math.Clamp((LXNet.Port - LXNet.DefaultPort) / PortsApart, 0, MostStaggers) : 0;
            if (Time.Unscaled - plan.LobbySince > LobbySeconds + StaggerSeconds * before)
                Begin(LXNet.Session.Offline ? plan.Own : LXRotation.NextRound());
        }
        if (LXNet.Session.Kind == LXSessionKind.WarServer) GiveUpWhatNeverBegins();
        if (Time.Unscaled < plan.NextState || !LXNet.Session.Endless) return;
        plan.NextState = Time.Unscaled + StateSeconds;
        var game = LXNet.InBattle && LXFrontGame.Active ? LXFrontGame.Instance : null;
        LXNet.Broadcast(LXTell.War, writer => LXWar.Write(writer, game));
    }

    static void GiveUpWhatNeverBegins()
    {
        var now = Now;
        if (!LXNet.InBattle || LXFrontGame.Active || Scenes.Loading) now.WaitsSince = -1;
        else if (now.WaitsSince < 0) now.WaitsSince = Time.Unscaled;
        else if (Time.Unscaled - now.WaitsSince > Patience)
        {
            Log.Error($"[LX] la partie sur {LXNet.Session.Map} ne commence pas : carte suivante");
            LXNet.ReturnToLobby();
        }
    }

    static void Begin(LXRotation.Round round)
    {
        Plan.LobbySince = -1;
        Announce(round);
        LXNet.Session.BotCode = Plan.Bots;
        LXNet.Notice("The war begins: " + round.Name);
        LXNet.HostStart();
    }

    /// <summary>Every frame of a battle.</summary>
    internal static void Play(LXBattle battle)
    {
        battle.MaxSoldiers = Plan.Soldiers;
        if (!LXFrontGame.Active) return;
        var game = LXFrontGame.Instance!;
        var now = Now;
        if (!now.Configured)
        {
            now.Configured = true;
            LXOneLife.RoundOver();
            game.Tickets[0] = LXHealth.StartTickets;
            game.Tickets[1] = LXHealth.StartTickets;
        }
        game.StartRound();
        game.LogAi();
        if (game.Winner < 0) return;
        if (now.WonAt < 0)
        {
            now.WonAt = Time.Unscaled;
            LXOneLife.RoundOver();
            LXNet.Notice($"{LXFactions.TeamNames[game.Winner]} wins the war! Next: {Upcoming.Name}");
            LXNet.Broadcast(LXTell.RoundOver, WriteEnd);
        }
        else if (Time.Unscaled - now.WonAt > EndScreenSeconds) LXNet.ReturnToLobby();
    }

    static void WriteEnd(BinaryWriter body)
    {
        var game = LXFrontGame.Instance!;
        body.Write((byte)game.Winner);
        body.Write(game.EndReason);
        body.Write(Upcoming.Name);
        body.Write((byte)Math.Clamp(EndScreenSeconds - (Time.Unscaled - Now.WonAt), 0, EndScreenSeconds));
    }

    /// <summary>Who comes into a battle that is over reads so, and when the next one begins.</summary>
    internal static void Introduce(LXConn newcomer)
    {
        if (Now.WonAt >= 0 && LXFrontGame.Active) LXNet.Send(newcomer, LXTell.RoundOver, WriteEnd);
    }
}
