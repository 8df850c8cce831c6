using System.Collections;

namespace Lorvex.Stages;

/// <summary>Two players shoot at each other from two machines over a bad line: who is hit feels it, and who hits sees it.</summary>
public sealed class DuelStage() : OnlineStage(bots: 0, delay: 50, loss: 0.1)
{
    public override string Shows =>
        "two machines, 100 ms and 10 % loss between them: shots are heard, wounds are felt and bandaged, hits are seen";

    private protected override IEnumerator Play(CommandedPlayer host, LXBrain me)
    {
        yield return Wait.Until(static () => LXBrain.All.Count == 2);
        var he = LXBrain.All.Single(static soldier => soldier.Name == "Serhiy");
        host.Do("meet 12");
        yield return Wait.Until(() => Vector3.Distance(me.Here, he.Here) < 20);
        yield return Wait.Real(1);
        yield return LookAt(he, 0.5);
        yield return Picture("1-he-stands-there");

        // he shoots first, and only until it hurts
        host.Do("face Marko");
        yield return Wait.Real(1);
        for (var tries = 0; tries < 10 && !LXHealth.Mine.Wounded; tries++)
        {
            host.Do("hold Mouse0");
            yield return Wait.Real(0.1);
            host.Do("release Mouse0");
            yield return Wait.Real(0.3);
            if (he.LastShotTime > 0 && tries == 0) yield return Picture("2-he-shoots");
            // bad news may take its time, and the third hit would put him down
            for (var patience = Time.Real + 1.5; !LXHealth.Mine.Wounded && Time.Real < patience;) yield return null;
        }
        Check(he.LastShotTime > 0, "his shots are neither seen nor heard");
        Check(LXHealth.Mine.Wounded, "his bullets don't wound");
        Check(Time.Now - LXHealth.Mine.LastHit < 2, "who is hit doesn't feel it");
        yield return Picture("3-it-hurts");
        // one round through both arms and the chest puts a man down, and then he can't bandage himself
        yield return Wait.Real(0.5);
        if (LXHealth.Mine.Down) host.Do("graze Marko");
        yield return Wait.Until(static () => LXHealth.Mine is { Down: false, Wounded: true });

        var zone = Enumerable.Range(0, LXHealth.Zones).First(static zone => LXHealth.Mine.Bleeds(zone));
        LXHealth.Send(LXHealth.Wish.Treat, 0, zone, LXHealth.Item.Bandage);
        yield return Wait.Until(static () => LXHealth.Mine.Treating);
        yield return Wait.Real(0.5);
        yield return Picture("4-bandages");
        yield return Wait.Until(static () => !LXHealth.Mine.Treating);
        Check(!LXHealth.Mine.Bleeds(zone), "the bandage doesn't help");

        // who was down takes up his rifle first
        yield return LookAt(he, () => me.Body.Armed);
        Check(me.Body.Armed, "he has lost his rifle");

        // and back
        var hits = 0;
        void Count(LXSoldierBody? shooter, LXBone part) => hits += shooter == me.Body && part.Owner == he.Body.Skeleton ? 1 : 0;
        LXCombat.Hit += Count;
        // the dead don't bleed
        bool Wounds() => !he.Alive || LXHealth.BleedMaskOf(he) != 0;
        // that he bleeds and that he was hit are two messages
        for (var tries = 0; tries < 10 && (hits == 0 || !Wounds()); tries++)
        {
            yield return LookAt(he, 0.4);
            Inject.Tap(Key.Mouse0);
            yield return LookAt(he, 0.1);
            if (tries == 1) yield return Picture("5-shoots-back");
            yield return LookAt(he, 0.4);
        }
        LXCombat.Hit -= Count;
        Check(hits > 0, "he doesn't see that he hits");
        Check(Wounds(), "his hits don't wound");
        yield return Picture("6-he-bleeds");
        Result = $"ping {LXNet.PingMs:0} ms, loss {LXNet.LossPct:0} %, {hits} hits seen";
    }
}
