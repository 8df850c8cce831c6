using System.Collections;

namespace Lorvex;

/// <summary>The fenced yards of the map's houses; then the player throws smoke and a grenade. The log says what smoke hides.</summary>
public sealed partial class LXCapture
{
    const int MostYards = 8;

    public static IEnumerator YardTest(Camera like)
    {
        Manual = true;
        ClearSky(0.3f);
        var eye = Tripod("yard test camera", like, like.Far);
        var yards = LXTrenchField.Now.Settlement.Yards.Take(MostYards).ToArray();
        var aside = new Vector3(1, 0, 0.6f).Normalised;
        foreach (var (i, yard) in yards.Index())
        {
            var middle = yard.Centre;
            var away = yard.Size.Length() / 2;
            yield return From(eye, middle + 1.3f * away * aside + 9 * Up, middle, $"yard_{i:00}_top");
            var gate = middle + 0.9f * away * aside;
            gate.Y = LXTrenchField.Now.HeightAt(gate) + 1.7f;
            yield return From(eye, gate, gate + (middle - gate) with { Y = -0.4f }, $"yard_{i:00}_eye");
        }
        Log.Info($"[LX] test des cours : {yards.Length} cours photographiées");
        eye.Node.Destroy();
        if (Poser is { } soldier) yield return Smoke(like, soldier);
        Manual = false;
    }

    static IEnumerator Smoke(Camera like, LXBrain soldier)
    {
        Armed("test fumigène", "ak74");
        yield return Wait.Seconds(2);
        var ahead = like.Node.Forward;
        var right = like.Node.Right;
        var aim = soldier.Here + 18 * ahead;
        Count("");
        soldier.ThrowGrenade(aim, human: true);
        foreach (var (pause, name) in new[] { (0.35, "00_inhand"), (2.5, "01_start"), (4, "02_6s"), (6, "03_12s") })
        {
            yield return Wait.Seconds(pause);
            yield return Shot($"smoke_{name}");
        }
        var cloud = LXSmoke.All.FirstOrDefault();
        if (cloud != null)
        {
            var eye = Tripod("smoke test camera", like, like.Far);
            yield return From(eye, cloud.Center + new Vector3(14, 3, 6), cloud.Center, "smoke_05_cloud_side");
            Log.Info($"[LX] test fumigène : particules {cloud.Particles}, centre {cloud.Center.Told()}, joueur "
                + soldier.Here.Told());
            eye.Node.Destroy();
        }
        Log.Info($"[LX] test fumigène : nuages {LXSmoke.All.Count}, rayon {(cloud == null ? "-" : $"{cloud.Radius:0.0}")}, cache la vue "
            + (cloud != null && LXSmoke.Blocks(soldier.Here + 1.6f * Up, cloud.Center + 12 * ahead)));
        soldier.ThrowGrenade(aim + 8 * right, human: true);
        yield return Wait.Seconds(0.35);
        yield return Shot("smoke_04_rgd_inhand");
        Count("après le 2e lancer, ");
        yield return Wait.Seconds(6);

        void Count(string when) => Log.Info($"[LX] test fumigène : {when}fumigènes {soldier.Smokes}, grenades {soldier.Grenades}");
    }
}
