using System.Collections;

namespace Lorvex.Stages;

/// <summary>A battle on another machine's word, over a bad line: this player sees the host's soldiers and walks among them.</summary>
[Long]
public sealed class TogetherStage() : OnlineStage(bots: 77, delay: 40, loss: 0.05)
{
    public override string Shows =>
        "a client's battle over a line with 40 ms delay, jitter and loss: the host's soldiers, the own steps and shots at once";

    private protected override IEnumerator Play(CommandedPlayer host, LXBrain me)
    {
        var battle = LXBattle.Instance!;
        yield return Wait.Until(static () => LXBrain.All.Count >= 12);
        yield return Wait.Real(3);
        Check(battle.OnFoot.Soldier == me, "the player doesn't control his soldier");

        // whoever joins is greeted, until he has had enough of it
        Prefs.Delete(LXWelcome.NeverAgain);
        LXWelcome.Greet();
        yield return null;
        Check(LXWelcome.Open, "nobody greets him");
        yield return Picture("greeted");
        yield return Click(530, 958, static () => LXWelcome.Never);
        LXWelcome.Close();
        for (var until = Time.Real + 1; Time.Real < until;)
        {
            LXOverrides.Now.TestLookAt = LXBrain.All.Where(soldier => soldier != me)
                .MinBy(soldier => Vector3.Distance(soldier.Here, me.Here))!.Here;
            yield return null;
        }
        yield return Picture("among-them");

        LXOverrides.Now.TestLookAt = null;
        // nobody shoots in his own base
        host.Do("meet 15");
        yield return Wait.Until(() => !LXSafeZone.InOwnBase(me));
        var his = LXBrain.All.Single(static soldier => soldier.Name == "Serhiy");
        host.Do("hold Mouse0");
        yield return Wait.Until(() => his.LastShotTime > 0);
        host.Do("release Mouse0");

        // the first shot is heard from the host, the others at once: none is missing, none is heard twice
        Inject.Tap(Key.B);
        Inject.Hold(Key.Mouse0, true);
        yield return Wait.Real(1.2);
        yield return Picture("shooting");
        Inject.Hold(Key.Mouse0, false);
        yield return Wait.Real(1);
        var shown = 0;
        var fired = 0;
        bool Agree() => fired > 2 && Math.Abs(shown - fired) <= 2;
        // the last ones may be under way
        for (var latest = Time.Real + MostPatience; !Agree() && Time.Real < latest;)
        {
            host.Do("count");
            yield return Wait.Real(0.3);
            shown = me.Body.Rifle!.ShotsFired;
            fired = int.Parse(host.Answer("counted") ?? "0");
        }
        Check(Agree(), $"he fired {fired} shots and saw {shown}");

        // toward the other one the way is free; and a machine that is too slow for the battle walks as far in the same game time
        yield return LookAt(his, 0.3);
        LXOverrides.Now.TestLookAt = null;
        var from = me.Here;
        Inject.Hold(Key.W, true);
        var heard = Time.FrameCount + 4;
        yield return Wait.Seconds(0.1);
        // a slow machine's first frame only hears the key
        yield return Wait.Until(() => Time.FrameCount >= heard);
        var soon = (me.Here - from).Flat.Length();
        yield return Wait.Seconds(3);
        var far = (me.Here - from).Flat.Length();
        // the battle doesn't wait for who pauses: he stops, although he still holds the key
        Inject.Tap(Key.Escape);
        yield return Wait.Real(1);
        from = me.Here;
        yield return Wait.Real(2);
        Check((me.Here - from).Flat.Length() < 0.3f, $"in the pause he walked on for {(me.Here - from).Flat.Length():0.0} m");
        yield return Picture("pauses");
        Inject.Hold(Key.W, false);
        Inject.Tap(Key.Escape);
        yield return Wait.Real(1);
        Result =
            $"{fired} shots fired, {shown} seen, {LXCopies.Soldiers.StepsHeard} steps heard, ping {LXNet.PingMs:0} ms, loss "
            + $"{LXNet.LossPct:0} %, after 0.1 s {soon:0.00} m, after 3 s {far:0.0} m";
        Check(soon > 0.03f, $"his first step is late: {soon:0.000} m");
        Check(LXCopies.Soldiers.StepsHeard > 2, $"{LXCopies.Soldiers.StepsHeard} steps are heard");
        Check(far > 3, $"he walked {far:0.0} m");
        yield return Picture("after-a-walk");

        host.Do("kill");
        yield return Wait.Until(static () => LXBattle.Instance!.Kills.Exists(static kill => kill.Killer == "Serhiy"));

        // he goes down, and sees it with his own eyes
        host.Do("down Marko");
        yield return Wait.Until(static () => LXHealth.Mine.Down);
        var farthest = 0f;
        for (var look = 0; look < 8; look++)
        {
            for (var until = Time.Real + 0.5; Time.Real < until;)
            {
                yield return null;
                // on a slow machine somebody has found him by now
                if (!me || !me.Alive) break;
                farthest = MathF.Max(farthest, Vector3.Distance(battle.View!.Node.Position, me.Body.Skeleton.Head.Node.Position));
            }
            yield return Picture($"down-{look}");
            Inject.Look(new Vector2(400, 0));
        }
        Check(farthest < 0.8f, $"lying, he looks from {farthest:0.00} m beside his own head");

        // tired of his place, he asks the host for another life
        LXSpawning.AskRespawn();
        yield return Patiently(static () => !LXVaskView.Now.Active);
        Check(!LXVaskView.Now.Active, "he still holds his rifle ready");
        yield return Picture("asks-for-another-life");
        yield return Patiently(() => !me || !me.Alive);
        Check(!me || !me.Alive, "the host doesn't let him go");
    }
}
