using System.Diagnostics;

namespace Lorvex.Bench;

/// <summary>A fire fight at its worst: 600 bullets in the air, an explosion among 64 soldiers, the wounds of 200.</summary>
public sealed class ShotsBench : Bench
{
    const int Bullets = 600;
    const int Men = 64;
    const int Wounded = 200;

    public override void Run()
    {
        Open("-headless");
        new Node("floor") { Position = new Vector3(0, -0.5f, 0) }.Add<BoxCollider>().Size = new Vector3(3000, 1, 3000);
        var combat = new Node("Simulation").Add<LXCombat>();
        // things that bullets pass on their way
        for (var i = 0; i < 2000; i++) new Node("tree") { Position = new Vector3(i % 50 * 12 - 300, 3, i / 50 * 12 - 240) }
            .Add<BoxCollider>().Size = new Vector3(0.3f, 6, 0.3f);
        var rifle = new LXWeaponDef { Id = "rifle", MuzzleVelocity = 880, BulletMass = 0.0034f, Drag = 0.0003f };

        void Shoot()
        {
            while (LXBullets.Flying < Bullets) LXBullets.Fire(null, new Vector3(0, 40, 0),
                Rotations.Euler(-8, Rand.Range(0f, 360f), 0).Forward, rifle);
        }

        void Land()
        {
            while (LXBullets.Flying > 0) LXBullets.Fly(1);
        }

        var sum = 0f;
        void Rays()
        {
            for (var i = 0; i < 1000; i++)
                if (Physics.Ray(new Vector3(i % 40, 30, i % 30), Vector3.UnitZ, 7, out var hit)) sum += hit.Distance;
        }

        Shoot();
        Compare($"a frame of {Bullets} bullets", () =>
        {
            LXBullets.Fly(1 / 60f);
            Shoot();
        }, "1,000 short rays", Rays);
        Land();

        for (var i = 0; i < Wounded; i++)
        {
            var soldier = LXSoldierTemplate.Spawn(new Vector3(i % 8 * 3 - 10, 0, i / 8 * 3 - 10));
            LXHealth.Of(soldier).Light[LXHealth.Chest] = 1;
        }
        for (var i = 0; i < 5; i++) Engine.RunFrame();
        var health = World.First<LXHealth>()!;
        Compare($"the care of {Wounded} soldiers for a frame", () => health.Care(0), "1,000 short rays", Rays);

        // each blast kills some of them, so each has new ones; all that it does to them, and the first frame of its splinters
        var least = (Blow: double.MaxValue, Fly: double.MaxValue);
        for (var round = 0; round < 8; round++)
        {
            foreach (var soldier in LXBrain.All.ToArray()) soldier.Node.DestroyNow();
            for (var i = 0; i < Men; i++) LXSoldierTemplate.Spawn(new Vector3(i % 8 * 2 - 7, 0, i / 8 * 2 - 7));
            for (var i = 0; i < 3; i++) Engine.RunFrame();
            var began = Stopwatch.GetTimestamp();
            LXCombat.Detonate(new Vector3(0, 0.3f, 0), null, 1);
            var blown = Stopwatch.GetElapsedTime(began);
            LXBullets.Fly(1 / 60f);
            least = (Math.Min(least.Blow, blown.TotalMilliseconds),
                Math.Min(least.Fly, (Stopwatch.GetElapsedTime(began) - blown).TotalMilliseconds));
            Land();
        }
        Console.WriteLine($"  a grenade among {Men} soldiers: {least.Blow:0.00} ms, its splinters' first frame {least.Fly:0.00} ms");
    }
}
