namespace Lorvex.Bench;

/// <summary>The bunker is built while somebody waits for it, and eight people may stand in it.</summary>
public sealed class BunkerBench : Bench
{
    const int Guests = 7;

    public override void Run()
    {
        Open("-offscreen", "-lxsize", "640x360");
        foreach (var (_, begin) in LXStartUp.Table.Before) begin();
        foreach (var (_, begin) in LXStartUp.Table.After) begin();
        Time.LockedRate = 0;
        Home(LXBunker.StartHome, "from the first request");
        LXGameState.ToMenu();
        Home(static () => true, "from a battle's end");
        Time.LockedRate = 50;

        var numbers = new float[1_000_000];
        var sum = 0f;
        void Reference()
        {
            foreach (var number in numbers) sum += number;
        }
        Compare("building the rooms", static () =>
        {
            World.First<LXBunker.Target>()?.Node.Root.DestroyNow();
            LXBunker.Build();
        }, "adding 1,000,000 numbers", Reference, rounds: 8);

        var battle = LXBattle.Instance!;
        for (var guest = 1; guest <= Guests; guest++)
            battle.Spawn(0, LXBunker.SpawnAt(guest, out var facing), facing: facing)!.PlayerControlled = true;
        for (var i = 0; i < 100; i++) Engine.RunFrame();
        var tape = new DriverTape();
        tape.Record(Renderer.DrawFrame);
        Compare($"with 8 soldiers, {Counters.Draws} draws, {Counters.Triangles / 1000:n0},000 triangles: the engine's part of a picture",
            () => tape.Silently(Renderer.DrawFrame), "adding 1,000,000 numbers", Reference, rounds: 30);
        Pictures.DrawOnlyAsked = true;
        Compare("the rest of the frame", Engine.RunFrame, "adding 1,000,000 numbers", Reference, rounds: 60);
    }

    static void Home(Func<bool> go, string what)
    {
        var began = Time.Real;
        go();
        do Engine.RunFrame();
        while (LXIntro.Active || LXLoader.Busy || !LXScene.Bunker || LXBattle.Instance is not { OnFoot.Soldier: not null });
        Console.WriteLine($"  walking at home {Time.Real - began:0.0} s {what}");
    }
}
