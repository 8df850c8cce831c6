namespace Lorvex;

/// <summary>
/// The rounds of a host. In a war one follows the other, without anybody who starts them: a server plays its rotation; a device that
/// hosts for itself plays the one round that its player chose, again and again. Where somebody leads the lobby, he starts each.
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

    /// <summary>Bot code of each battle.</summary>
    public static int Bots = UsualBots;

    /// <summary>Most soldiers alive at once.</summary>
    public static int Soldiers = UsualSoldiers;

    /// <summary>What this device plays when it hosts for itself.</summary>
    public static LXRotation.Round Own = new(LXScenes.AndriivkaMap, true);

    /// <summary>Its bots by side, -1 where the bot code decides.</summary>
    public static readonly int[] OwnBots = [-1, -1];

    /// <summary>Soldiers that this device can simulate at once.</summary>
    public static int MostSoldiersHere => !Device.Mobile ? 61 : LXPerfMode.Level switch
    {
        0 => 24,
        1 => 40,
        _ => 61,
    };

    /// <summary>This device begins a war of its own, at once.</summary>
    internal static void PlayOwn(LXRotation.Round round, int ukraine, int russia)
    {
        Own = round;
        atOnce = true;
        Bots = LXNet.MakeBotCode(ukraine, russia);
        OwnBots[0] = Math.Clamp(ukraine, 0, LXNet.MaxOfflineBotsPerTeam);
        OwnBots[1] = Math.Clamp(russia, 0, LXNet.MaxOfflineBotsPerTeam);
        var wanted = Math.Max(OwnBots[0] + OwnBots[1] + 1, UsualSoldiers);
        if (wanted > MostSoldiersHere)
            Log.Info($"[LX] hors ligne : {wanted} soldats demandés, {MostSoldiersHere} en même temps sur ce téléphone");
        Soldiers = Math.Min(wanted, MostSoldiersHere);
    }

    /// <summary>A war takes its rules with it when its host ends.</summary>
    internal static void ForgetOwn()
    {
        lobbySince = -1;
        atOnce = false;
        Bots = UsualBots;
        Soldiers = UsualSoldiers;
        OwnBots[0] = OwnBots[1] = -1;
    }

    // ---- one after the other ----

    /// <summary>A server's battle that doesn't begin in this time after its map was loaded, because that failed, never will.</summary>
    const double Patience = 180;

    static double lobbySince = -1, nextState, wonAt = -1, waitsSince = -1;
    static bool configured;

    /// <summary>Who has just started an offline war waits for nobody.</summary>
    static bool atOnce;

    static LXRotation.Round Upcoming => LXNet.Session.Offline ? Own : LXRotation.Upcoming;

    /// <summary>Every frame of a host with rounds, whatever he does.</summary>
    internal static void Tick()
    {
        if (LXNet.InBattle || !LXNet.Session.Endless) lobbySince = -1;
        else
        {
            if (lobbySince < 0) lobbySince = Time.Unscaled;
            var before = LXRotation.Index < 0 && !LXNet.Session.Offline
                ? Math.Clamp((LXNet.Port - LXNet.DefaultPort) / PortsApart, 0, MostStaggers) : 0;
            if (atOnce || Time.Unscaled - lobbySince > LobbySeconds + StaggerSeconds * before)
                Begin(LXNet.Session.Offline ? Own : LXRotation.NextRound());
        }
        if (LXNet.Session.Dedicated) GiveUpWhatNeverBegins();
        if (Time.Unscaled < nextState || !LXNet.Session.Endless && !LXNet.InBattle) return;
        nextState = Time.Unscaled + StateSeconds;
        var game = LXNet.InBattle && LXFrontGame.Active ? LXFrontGame.Instance : null;
        LXNet.Broadcast(LXTell.War, writer => LXWar.Write(writer, game));
    }

    static void GiveUpWhatNeverBegins()
    {
        if (!LXNet.InBattle || LXFrontGame.Active || Scenes.Loading) waitsSince = -1;
        else if (waitsSince < 0) waitsSince = Time.Unscaled;
        else if (Time.Unscaled - waitsSince > Patience)
        {
            Log.Error($"[LX] la partie sur {LXNet.Map} ne commence pas : carte suivante");
            waitsSince = -1;
            LXNet.ReturnToLobby();
        }
    }

    static void Begin(LXRotation.Round round)
    {
        lobbySince = -1;
        atOnce = false;
        LXNet.Map = round.Map;
        LXFrontline.Points = round.Capture;
        LXNet.BotCode = Bots;
        LXNet.Notice("The war begins: " + round.Name);
        LXNet.HostStart();
    }

    /// <summary>Another battle.</summary>
    internal static void Reset()
    {
        configured = false;
        wonAt = -1;
    }

    /// <summary>Every frame of a battle.</summary>
    internal static void Play(LXBattle battle)
    {
        battle.MaxSoldiers = Soldiers;
        if (!LXFrontGame.Active) return;
        var game = LXFrontGame.Instance!;
        if (!configured)
        {
            configured = true;
            LXOneLife.RoundOver();
            game.Tickets[0] = LXHealth.StartTickets;
            game.Tickets[1] = LXHealth.StartTickets;
        }
        game.StartRound();
        game.LogAi();
        if (game.Winner < 0) return;
        if (wonAt < 0)
        {
            wonAt = Time.Unscaled;
            LXOneLife.RoundOver();
            LXNet.Notice(LXFactions.TeamNames[game.Winner] + (Next == "" ? " wins the battle!" : $" wins the war! Next: {Next}"));
            LXNet.Broadcast(LXTell.RoundOver, WriteEnd);
        }
        else if (Time.Unscaled - wonAt > EndScreenSeconds) LXNet.ReturnToLobby();
    }

    /// <summary>Nobody starts one by himself where there is no war.</summary>
    static string Next => LXNet.Session.Endless ? Upcoming.Name : "";

    static void WriteEnd(BinaryWriter body)
    {
        var game = LXFrontGame.Instance!;
        body.Write((byte)game.Winner);
        body.Write(game.EndReason);
        body.Write(Next);
        body.Write((byte)Math.Clamp(EndScreenSeconds - (Time.Unscaled - wonAt), 0, EndScreenSeconds));
    }

    /// <summary>Who comes into a battle that is over reads so, and when the next one begins.</summary>
    internal static void Introduce(LXConn newcomer)
    {
        if (wonAt >= 0 && LXFrontGame.Active) LXNet.Send(newcomer, LXTell.RoundOver, WriteEnd);
    }
}
