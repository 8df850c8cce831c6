using System.Collections;

namespace Lorvex.Stages;

/// <summary>Two comrades on two machines: one is shot, the other drags him away, straps his leg and gets him up. Then a shell hurts both.</summary>
public sealed class AidStage() : OnlineStage(bots: 0, delay: 50, loss: 0.05, comrades: true)
{
    public override string Shows => "two machines: a comrade is dragged and treated, and what an explosion tears off is gone on both";

    private protected override IEnumerator Play(CommandedPlayer host, LXBrain me)
    {
        yield return Wait.Until(static () => LXBrain.All.Count == 2);
        var he = LXBrain.All.Single(static soldier => soldier.Name == "Serhiy");
        Check(he.Team == me.Team, "they are no comrades");
        host.Do("meet 2");
        yield return Wait.Until(() => Vector3.Distance(me.Here, he.Here) < 3);
        host.Do("wound Serhiy 3");
        yield return Wait.Until(() => LXHealth.IsDown(he));
        yield return LookAt(he, 1.5);
        yield return Picture("1-he-is-down");

        // backwards, out of the fire
        var from = he.Here;
        Inject.Tap(Key.E);
        yield return LookAt(he, 0.5);
        Inject.Hold(Key.S, true);
        yield return LookAt(he, 2.5);
        yield return Picture("2-dragged");
        Inject.Hold(Key.S, false);
        var dragged = Vector3.Distance(he.Here, from);
        Check(dragged > 0.8f, $"he was dragged {dragged:0.0} m");
        Inject.Tap(Key.E);
        // wherever a fence has held him up
        host.Do("meet 2");
        yield return LookAt(he, 1.5);

        Inject.Tap(Key.Digit4);
        yield return LookAt(he, 1);
        Check(LXHealth.MenuOpen && LXHealth.AllyState(LXNet.PuppetIdOf(he)) is { Wounded: true }, "his wounds aren't seen");
        yield return Picture("3-his-wounds");
        LXHealth.CloseMenu();
        LXHealth.Send(LXHealth.Wish.Treat, LXNet.PuppetIdOf(he), LXHealth.LeftLeg, LXHealth.Item.Tourniquet);
        yield return Wait.Until(static () => LXHealth.Mine.Treating);
        yield return LookAt(he, 1);
        yield return Picture("4-straps-his-leg");
        for (var patience = Time.Real + 10; LXHealth.IsDown(he) && Time.Real < patience;) yield return LookAt(he, 0.1);
        Check(!LXHealth.IsDown(he), "he stays down");
        Check(LXHealth.Mine.Tourniquets == 1, $"{LXHealth.Mine.Tourniquets} tourniquets are left of two");
        yield return LookAt(he, 3);
        yield return Picture("5-on-his-feet");

        host.Do("tear Serhiy Forearm");
        yield return Wait.Until(() => he.Body.Body.Forearms[0].Lost);
        yield return LookAt(he, 0.3);
        yield return Picture("6-his-arm");
        Check(LXDismember.Gibs.Count == 1, "his arm isn't seen to fly");
        host.Do("tear Marko Forearm");
        yield return Wait.Until(() => me.Body.Body.Forearms[0].Lost && LXHealth.Mine.Bleeds(LXHealth.LeftArm));
        yield return LookAt(he, 0.7);
        yield return Picture("7-my-own");
        Result = $"dragged {dragged:0.0} m, ping {LXNet.PingMs:0} ms, loss {LXNet.LossPct:0} %";
    }
}
