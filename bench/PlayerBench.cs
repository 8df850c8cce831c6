namespace Lorvex.Bench;

/// <summary>What the player's own soldier costs in each frame, and what a soldier costs who appears.</summary>
public sealed class PlayerBench : Bench
{
    public override void Run()
    {
        Open("-offscreen", "-lxsize", "1280x720");
        new Node("floor") { Position = new Vector3(0, -0.5f, 0) }.Add<BoxCollider>().Size = new Vector3(300, 1, 300);
        LXScene.MakeCamera("eye", Vector3.UnitY, Quaternion.Identity);
        World.Begin<LXHealth>();
        LXMatch.Bots = [0, 0];
        var battle = new Node("battle").Add(new LXBattle { Teams = [new() { Name = "A" }, new() { Name = "B" }] });
        for (var i = 0; i < 5; i++) Engine.RunFrame();

        var numbers = new float[250_000];
        var sum = 0f;
        void Reference()
        {
            foreach (var number in numbers) sum += number;
        }
        // its start has set what players have chosen
        battle.MaxSoldiers = 500;
        var me = battle.Spawn(0, Vector3.Zero)!;
        battle.OnFoot.Take(me);
        for (var i = 0; i < 50; i++) Engine.RunFrame();
        Compare("his keys, his eye and his hands", () => battle.OnFoot.Control(me), "adding 250,000 numbers", Reference);

        var place = 0;
        LXBrain? last = null;
        Compare("a soldier appears, dressed and armed", () =>
        {
            if (last) last!.Node.Destroy();
            last = battle.Spawn(place % 2, new Vector3(place++ % 50 * 2 - 50, 0, 20));
        }, "adding 250,000 numbers", Reference);
        List<LXBrain> crowd = [];
        Compare("60 of them at once", () =>
        {
            foreach (var soldier in crowd) soldier.Node.Destroy();
            crowd.Clear();
            for (var i = 0; i < 60; i++) crowd.Add(battle.Spawn(i % 2, new Vector3(i % 10 * 2 - 10, 0, 30 + i / 10 * 2))!);
        }, "adding 250,000 numbers", Reference, rounds: 5);
        foreach (var soldier in crowd) soldier.Node.Destroy();
        Engine.RunFrame();

        // what he sees of his wounds, and of bullets that pass him
        World.Begin<LXSuppress>();
        Engine.RunFrame();
        void Screens() => Gui.RunScreens(drawing: true);
        Compare("all screens, unhurt", Screens, "adding 250,000 numbers", Reference);
        var wounds = LXHealth.Of(me);
        wounds.Light[LXHealth.Chest] = 1;
        wounds.LastHit = Time.Now;
        var ear = Camera.Main!.Node.Position + Vector3.UnitX;
        for (var i = 0; i < 3; i++) LXSuppress.Shot(ear - Vector3.UnitZ * 30, ear + Vector3.UnitZ * 30, own: false);
        Compare("the same, wounded and under fire", Screens, "adding 250,000 numbers", Reference);
        LXHealth.GoDown(me);
        Compare("the same while he lies", Screens, "adding 250,000 numbers", Reference);
    }
}
