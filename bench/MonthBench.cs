using System.Diagnostics;

namespace Lorvex.Bench;

/// <summary>
/// A dedicated server left alone for a month: each day players come, fight, fall and go, and a round on another map follows. What is
/// left of it all in memory, open files and threads. -days n; -seconds n of fighting a day.
/// </summary>
public sealed class MonthBench : Bench
{
    const int Guests = 6;

    readonly List<(string Map, double Managed, double All, int Files, int Threads)> days = [];

    public override void Run()
    {
        Open([.. Environment.GetCommandLineArgs(), "-headless"]);
        foreach (var (_, begin) in LXStartUp.Table.Before) begin();
        Scenes.Load(LXScenes.MenuScene);
        Until(static () => !Scenes.Loading);
        foreach (var (_, begin) in LXStartUp.Table.After) begin();
        LXRotation.Index = 0;
        if (!LXNet.HostDedicated(0, war: true)) throw new InvalidOperationException(LXNet.Status);

        var wanted = Switches.Number("-days", 30);
        var seconds = Switches.Number("-seconds", 20);
        var frames = 0;
        var longest = 0.0;
        var ownPart = 0.0;
        for (var day = 1; day <= wanted; day++)
        {
            Until(static () => LXFrontGame.Active && LXFrontGame.Instance!.Winner < 0 && !Scenes.Loading);
            var guests = Enumerable.Range(0, Guests).Select(static _ => new ScriptedClient(LXNet.Port)).ToArray();
            for (var i = 0; i < Guests; i++) guests[i].Do($"hello Day{day}Guest{i}; squad Squad{i}; udp; stay; deploy");
            Until(static () => LXNet.Players.Count(static player => player.Soldier) == Guests);
            for (var end = Time.Now + seconds; Time.Now < end; frames++)
            {
                var before = LXServer.Milliseconds;
                Engine.RunFrame();
                ownPart += LXServer.Milliseconds - before;
                longest = Math.Max(longest, LXServer.Milliseconds - before);
            }
            foreach (var player in LXNet.Players.ToArray()) LXNet.Kill(player.Soldier);
            foreach (var guest in guests) guest.Dispose();
            Until(static () => LXNet.Players.Count == 0);
            Note(day);
            LXFrontGame.Instance!.End(day % 2);
        }
        LXNet.Leave("");
        // the first days fill what the others use again, and maps differ in size
        var late = days[^1];
        var early = days.Skip(days.Count / 4).First(day => day.Map == late.Map);
        Console.WriteLine($"  from day {days.IndexOf(early) + 1} to day {days.Count}: "
            + $"managed memory x {late.Managed / early.Managed:0.00}, all x {late.All / early.All:0.00}, "
            + $"files {early.Files} to {late.Files}, threads {early.Threads} to {late.Threads}; "
            + $"the server's own part {ownPart / frames:0.000} ms a frame, {longest:0.0} ms at most");
    }

    void Note(int day)
    {
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: true, compacting: true);
        GC.WaitForPendingFinalizers();
        GC.Collect();
        using var me = Process.GetCurrentProcess();
        var files = Directory.Exists("/proc/self/fd") ? Directory.GetFiles("/proc/self/fd").Length : me.HandleCount;
        days.Add((LXNet.Session.Map, GC.GetTotalMemory(true) / 1e6, Environment.WorkingSet / 1e6, files, me.Threads.Count));
        Console.WriteLine($"  day {day,2}, {LXNet.Session.Map,-12} {days[^1].Managed,5:0} MB managed, {days[^1].All,5:0} MB in all, "
            + $"{files} files, {days[^1].Threads} threads");
    }

    static void Until(Func<bool> done)
    {
        while (!done())
        {
            Engine.RunFrame();
            Thread.Sleep(Scenes.Loading ? 2 : 0);
        }
    }
}
