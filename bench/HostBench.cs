using System.Diagnostics;

namespace Lorvex.Bench;

/// <summary>What the rules of a battle cost its host, with 61 soldiers in it: 30 bots on each side and a player.</summary>
public sealed class HostBench : Bench
{
    const int Men = 61;
    const int Frames = 1000;
    const int Spawns = 15;

    public override void Run()
    {
        Open("-headless");
        foreach (var (_, begin) in LXStartUp.Table.Before) begin();
        foreach (var (_, begin) in LXStartUp.Table.After) begin();
        LXNet.HostOffline("Marko", "Reviruro", capture: true, 0, Men / 2, Men / 2);
        while (LXBrain.All.Count(static soldier => soldier.Alive) < Men)
        {
            Engine.RunFrame();
            if (Scenes.Loading) Thread.Sleep(2);
        }
        var game = LXFrontGame.Instance!;
        var battle = LXBattle.Instance!;
        var me = LXNet.Me!;

        var products = new Matrix4x4[1000];
        void Reference()
        {
            for (var i = 0; i < products.Length; i++) products[i] = Matrix4x4.CreateRotationX(0.5f) * products[i];
        }
        Compare("who stands on which point, four times a second", () => LXFrontline.Tick(game, 0), "1,000 matrix products", Reference);
        Compare("who rules which ground, once a second", LXFront.Now.FindField, "1,000 matrix products", Reference);

        // the network's own part of each frame is called by hand, and timed
        foreach (var part in World.All<Component>())
            if (part.GetType().DeclaringType == typeof(LXNet))
                part.Enabled = false;
        var times = new double[Frames];
        var spawns = new double[Spawns];
        for (var i = 0; i < Frames; i++)
        {
            Engine.RunFrame();
            times[i] = Measure(LXNet.HostFrame);
        }
        for (var i = 0; i < Spawns; i++)
        {
            LXNet.Despawn(me.Soldier);
            for (var frame = 0; frame < 5; frame++) Engine.RunFrame();
            spawns[i] = Measure(() => LXSpawning.Spawn(battle, me));
        }
        Array.Sort(times);
        Array.Sort(spawns);
        Console.WriteLine($"  the host's step with {LXBrain.All.Count(static soldier => soldier.Alive)} alive: {times.Average():0.000} ms "
            + $"a frame, 99 % under {times[Frames * 99 / 100]:0.00} ms");
        Console.WriteLine($"  a player appears: {spawns[Spawns / 2]:0.0} ms, at best {spawns[0]:0.0}, at worst {spawns[^1]:0.0}");
        LXNet.Leave();
    }

    static double Measure(Action work)
    {
        var began = Stopwatch.GetTimestamp();
        work();
        return Stopwatch.GetElapsedTime(began).TotalMilliseconds;
    }
}
