namespace Lorvex;

/// <summary>What the bots of both sides are about: now and then some lines in the log, for whoever runs the host.</summary>
public sealed partial class LXFrontGame
{
    const double ReportSeconds = 60;
    const double TestReportSeconds = 15;

    /// <summary>Metres: who is nearer to where he was at the last report hasn't moved.</summary>
    const float Moved = 5;

    /// <summary>While a server tries its bots, so many of each side tell everything of themselves.</summary>
    const int MostDetailed = 5;

    readonly Dictionary<LXBrain, Vector3> reported = [];
    double nextReport;

    /// <summary>Every frame of a battle.</summary>
    internal void LogAi()
    {
        if (Time.Unscaled < nextReport) return;
        nextReport = Time.Unscaled + (LXServer.AiTest ? TestReportSeconds : ReportSeconds);
        for (var side = 0; side < 2; side++) LogAi(side);
        foreach (var gone in reported.Keys.Where(static bot => !bot || !bot.Alive).ToArray()) reported.Remove(gone);
    }

    void LogAi(int side)
    {
        var bots = LXBrain.All.FindAll(soldier => soldier && soldier.Alive && soldier.Team == side && !soldier.PlayerControlled);
        if (LXServer.AiTest)
            foreach (var bot in bots.Take(MostDetailed)) Log.Info("[LX] bot " + bot.Wits.Diag);
        var moved = bots.Count(bot => reported.TryGetValue(bot, out var before) && Vector3.Distance(before, bot.Here) > Moved);
        foreach (var bot in bots) reported[bot] = bot.Here;
        Log.Info($"[LX] IA camp {side} : démarrée {Started}, plan '{Plan[side]}', cible {Primary[side]?.Label ?? "-"}, bots {bots.Count}, "
            + $"avec objectif {bots.Count(static bot => bot.HasObjective)}, à l'attaque {bots.Count(static bot => bot.Attack)}, "
            + $"ont bougé {moved}");
    }
}
