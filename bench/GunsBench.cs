using System.Diagnostics;

namespace Lorvex.Bench;

/// <summary>The catalogue, sixty carried weapons, and what is fixed to them.</summary>
public sealed class GunsBench : Bench
{
    const int Weapons = 60;

    /// <summary>Right before and right after the weapons of a frame.</summary>
    [Order(LXOrder.Weapons - 1)]
    sealed class Before : Component
    {
        public long Time;

        protected override void Late() => Time = Stopwatch.GetTimestamp();
    }

    [Order(LXOrder.Weapons + 1)]
    sealed class After : Component
    {
        public readonly List<double> Times = [];
        public Before Before = null!;

        protected override void Late() => Times.Add(Stopwatch.GetElapsedTime(Before.Time).TotalMicroseconds);
    }

    public override void Run()
    {
        Open("-headless");
        var watch = Stopwatch.StartNew();
        var count = LXWeaponList.All.Length;
        Console.WriteLine($"  catalogue of {count}: {watch.Elapsed.TotalMilliseconds:0} ms, once");

        new Node("floor") { Position = new Vector3(0, -0.5f, 0) }.Add<BoxCollider>().Size = new Vector3(200, 1, 200);
        var rifles = LXWeaponList.Primaries.ToArray();
        var soldiers = Enumerable.Range(0, Weapons).Select(i => LXSoldierTemplate.Spawn(new Vector3(i % 10 * 2, 0, i / 10 * 2))).ToArray();
        foreach (var (i, soldier) in soldiers.Index()) soldier.Primary = LXGun.Equip(soldier.Body, rifles[i % rifles.Length]);
        var after = new Node("clock").Add<After>();
        after.Before = after.Node.Add<Before>();
        for (var i = 0; i < 600; i++) Engine.RunFrame();
        after.Times.Clear();
        for (var i = 0; i < 300; i++) Engine.RunFrame();
        Console.WriteLine($"  {Weapons} carried weapons: {after.Times.Order().ElementAt(after.Times.Count / 2) / 1000:0.00} ms a frame");

        watch.Restart();
        foreach (var soldier in soldiers) LXMods.Dress(soldier.Primary!.Node, soldier.Primary.Def, "rgsl");
        Console.WriteLine($"  dress them for the first time: {watch.Elapsed.TotalMilliseconds / Weapons:0.00} ms each");
        foreach (var soldier in soldiers) LXMods.SetMods(soldier, soldier.Primary!.Def.Id + ":r");
        LXMods.DressAll();
        watch.Restart();
        const int Rounds = 500;
        for (var i = 0; i < Rounds; i++) LXMods.DressAll();
        Console.WriteLine($"  look whether anything changed on them: {watch.Elapsed.TotalMilliseconds / Rounds:0.000} ms a frame");
    }
}
