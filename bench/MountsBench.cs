using System.Diagnostics;

namespace Lorvex.Bench;

/// <summary>Eight mounted guns firing 600 rounds a minute, beside the same scene at peace; and five wrecks that burn.</summary>
public sealed class MountsBench : Bench
{
    const int Guns = 8;
    const int Fires = 5;

    public override void Run()
    {
        Open("-offscreen");
        LXPerfMode.Gfx = LXPerfMode.Ultra;
        new Node("floor").Add(new BoxCollider { Center = new(0, -0.5f, 0), Size = new(600, 1, 600) });
        new Node("simulation").Add<LXCombat>();
        List<LXCar> cars =
            [.. Enumerable.Range(0, Guns).Select(static i => LXCar.Spawn("DShK", new(i * 12, 0, 0), Quaternion.Identity, 0)!)];
        foreach (var car in cars)
        {
            var gunner = LXSoldierTemplate.Spawn(car.Node.Position + new Vector3(4, 0, 0), 0);
            gunner.Enabled = false;
            gunner.Team = 0;
            if (!car.GetIn(gunner, LXCar.Gunner)) throw new InvalidOperationException("nobody can serve the gun");
        }
        void Aim(bool fire) => cars.ForEach(car => car.Turret!.GunnerInput(car.Node.Position + new Vector3(0, 0, 120), fire));
        var (peace, war) = Compare(() => Aim(fire: false), () => Aim(fire: true));
        Console.WriteLine($"  {Guns} guns at {cars[0].Kind.Gun!.Rpm} rounds a minute: {war.Time - peace.Time:0.00} ms a frame more than "
            + $"{peace.Time:0.00}, {war.Bytes - peace.Bytes} bytes more than {peace.Bytes}");

        cars.ForEach(static car => car.Node.DestroyNow());
        for (var i = 0; i < Fires; i++) LXCar.Spawn("Ural", new(i * 12, 0, 0), Quaternion.Identity, 0)!.Harm.Wreck();
        // when the blast is over only the fire is left
        Frames(static () => { }, 600);
        List<Particles> pieces = [.. World.All<LXWreckFire>().ToList().SelectMany(static fire => fire.Node.GetAllBelow<Particles>())];
        var view = new View();
        var sum = 0f;
        Compare($"a frame of {Fires} burning wrecks, {pieces.Sum(static piece => piece.Count)} flames, puffs and embers", () =>
        {
            foreach (var piece in pieces) piece.Advance(0.016f);
            view.Begin(new Vector3(25, 2, -20), Matrix4x4.Identity, uint.MaxValue, forShadow: false, 1, 1);
            foreach (var piece in pieces) piece.Draw(view);
        }, "1,000 noise values", () =>
        {
            for (var i = 0; i < 1000; i++) sum += Perlin.Noise(i * 0.3f, 7);
        });
    }

    /// <summary>They take turns, so that a busy machine hinders both.</summary>
    static ((double Time, long Bytes) One, (double Time, long Bytes) Other) Compare(Action one, Action other)
    {
        Frames(one, 200);
        Frames(other, 300);
        List<(double Time, long Bytes)> first = [], second = [];
        for (var i = 0; i < 6; i++)
        {
            first.Add(Frames(one, 60));
            second.Add(Frames(other, 60));
        }
        return (first.MinBy(static run => run.Time), second.MinBy(static run => run.Time));
    }

    /// <summary>An average frame in milliseconds, and what it leaves behind.</summary>
    static (double Time, long Bytes) Frames(Action before, int count)
    {
        var time = 0.0;
        var bytes = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < count; i++)
        {
            before();
            var start = Stopwatch.GetTimestamp();
            Engine.RunFrame();
            time += Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        }
        return (time / count, (GC.GetAllocatedBytesForCurrentThread() - bytes) / count);
    }
}
