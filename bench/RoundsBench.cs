namespace Lorvex.Bench;

/// <summary>A server plays for weeks: what twelve rounds on changing maps leave behind in its memory.</summary>
public sealed class RoundsBench : Bench
{
    const int Rounds = 12;
    const int BotsPerSide = 8;

    /// <summary>Seconds of fighting in each.</summary>
    const float Fight = 20;

    static readonly string[] maps = ["Reviruro", "Andriivka", "Serebryanka"];

    public override void Run()
    {
        Open("-headless");
        foreach (var (_, begin) in LXStartUp.Table.Before) begin();
        foreach (var (_, begin) in LXStartUp.Table.After) begin();
        LXNet.HostOffline("Marko", maps[0], capture: true, 0, BotsPerSide, BotsPerSide);
        LXFrontGame? before = null;
        for (var round = 0; round < Rounds; round++)
        {
            Until(() => LXFrontGame.Active && LXFrontGame.Instance != before && LXNet.MySoldier is { Alive: true } && !LXLoader.Busy);
            before = LXFrontGame.Instance!;
            var end = Time.Now + Fight;
            Until(() => Time.Now > end);

            GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: true, compacting: true);
            GC.WaitForPendingFinalizers();
            GC.Collect();
            Console.WriteLine($"  round {round + 1,2} on {LXNet.Session.Map,-12} {GC.GetTotalMemory(true) / 1e6,6:0} MB managed, "
                + $"{Environment.WorkingSet / 1e6,6:0} MB in all, "
                + $"{LXBrain.All.Count} soldiers, {Counters.Meshes} meshes, {Counters.Textures} textures");
            LXRounds.Plan.Own = LXRounds.Plan.Own with { Map = maps[(round + 1) % maps.Length] };
            before.End(round % 2);
        }
        LXNet.Leave();
    }

    static void Until(Func<bool> done)
    {
        while (!done())
        {
            Engine.RunFrame();
            if (Scenes.Loading) Thread.Sleep(2);
        }
    }
}
