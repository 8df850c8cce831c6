using System.Collections;

namespace Lorvex.Stages;

/// <summary>
/// A player at 300 ms shoots at somebody who runs to and fro on the host's machine: he keeps his sight on him, or sweeps it over him. What
/// he sees hit is hit, and nobody takes him for a cheat. With "-lxdelay 100" the line is better, one way, in milliseconds.
/// </summary>
[Long]
public sealed class FarAwayStage() : OnlineStage(bots: 0, Switches.Number("-lxdelay", 150), loss: 0.02)
{
    public override string Shows => "a player on a slow line shoots at a runner: what he sees hit is hit, and nobody takes him for a cheat";

    private protected override IEnumerator Play(CommandedPlayer host, LXBrain me)
    {
        yield return Wait.Until(static () => LXBrain.All.Count == 2);
        host.Do("shotlog");
        // in bursts
        Inject.Tap(Key.B);
        var sweeps = false;
        for (var until = Time.Real + Switches.Number("-lxplay", 60); Time.Real < until; sweeps = !sweeps)
        {
            var he = LXBrain.All.Find(static soldier => soldier.Name == "Serhiy" && soldier.Alive);
            if (!he || LXNet.MySoldier is not { Alive: true })
            {
                host.Do("again");
                yield return Wait.Real(0.5);
                continue;
            }
            if (Vector3.Distance(he!.Here, LXNet.MySoldier.Here) > 60)
            {
                // what was under way before they were moved must not count
                host.Do("meet 25");
                yield return Wait.Real(3);
                continue;
            }
            foreach (var side in (string[])["A", "D"])
            {
                host.Do("heal");
                host.Do($"hold {side}");
                Inject.Hold(Key.Mouse0, true);
                yield return sweeps ? SweepOver(he, 0.7) : LookAt(he, 0.7);
                Inject.Hold(Key.Mouse0, false);
                yield return LookAt(he, 0.3);
                host.Do($"release {side}");
            }
            Inject.Tap(Key.R);
        }
        yield return Picture("he-runs");
        File.WriteAllLines(Path.Combine(Folder, "host.log"), host.Said);
        yield return Wait.Real(1);
        var hits = Said("[LX] touché Serhiy");
        var refused = Said("anti-triche : Marko");
        Result = $"ping {LXNet.PingMs:0} ms: {hits} times hit, {refused} claims refused";
        Check(hits > 2, "he hits nobody");
        Check(refused == 0, $"{refused} of his claims were refused");

        // his sight goes over him, from one side to the other
        static IEnumerator SweepOver(LXBrain soldier, double seconds)
        {
            const float beside = 5;
            for (var began = Time.Real; Time.Real < began + seconds;)
            {
                var chest = soldier.Body.Skeleton.Chest.Node.Position;
                var right = Vector3.Cross(Vector3.UnitY, (chest - LXNet.MySoldier!.Here).Flat.Normalised);
                LXOverrides.Now.TestLookAt = chest + right * beside * (float)(2 * (Time.Real - began) / seconds - 1);
                yield return null;
            }
        }

        // "(x3)" stands before what was said three times
        int Said(string what) => host.Said.Where(line => line.Contains(what))
            .Sum(static line => line.StartsWith("(x") ? int.Parse(line[2..line.IndexOf(')')]) : 1);
    }
}
