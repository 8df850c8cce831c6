using System.Collections;

namespace Lorvex.Stages;

/// <summary>
/// Two players show each other what their hands can do; one of them chooses from the panel, sees himself, and takes a picture.
/// </summary>
public sealed class GreetingsStage() : OnlineStage(bots: 0, delay: 20, loss: 0)
{
    public override string Shows =>
        "gestures between two players: chosen from the panel, seen by the other, photographed, ended by a step or a shot";

    private protected override IEnumerator Play(CommandedPlayer host, LXBrain me)
    {
        host.Do("meet 3");
        yield return Wait.Until(() => !LXSafeZone.InOwnBase(me));
        yield return Wait.Real(1);
        var he = LXBrain.All.Single(static soldier => soldier.Name == "Serhiy");
        host.Do($"face {me.Name}");
        foreach (var kind in new[] { LXEmote.Kind.Flag, LXEmote.Kind.Smoke, LXEmote.Kind.Dig, LXEmote.Kind.WeaponUp })
        {
            yield return Shown(kind);
            yield return Picture("he-" + kind);
        }
        host.Do("sign None");
        yield return Wait.Until(() => LXEmote.Current(he) == LXEmote.Kind.None);

        // by the panel, then before his own eyes
        Inject.Tap(LXActions.Emotes.Code);
        yield return Patiently(static () => LXEmote.Picker.Open);
        Check(LXEmote.Picker.Open, "there is no panel to choose from");
        yield return Wait.Real(0.5);
        yield return Picture("panel");
        yield return Press("CIGARETTE");
        yield return Patiently(() => LXEmote.Current(me) == LXEmote.Kind.Smoke);
        Check(LXEmote.Current(me) == LXEmote.Kind.Smoke, "the button does nothing");
        for (var until = Time.Real + MostPatience; host.Answer("seen") != "Smoke" && Time.Real < until;)
        {
            host.Do($"sees {me.Name}");
            yield return Wait.Real(0.3);
        }
        Check(host.Answer("seen") == "Smoke", $"the other sees {host.Answer("seen")}");
        yield return Wait.Real(1);
        yield return Picture("i-smoke");
        yield return Press("PHOTO");
        yield return Wait.Real(0.5);
        yield return Picture("photographed");
        Check(LXEmote.Current(me) == LXEmote.Kind.Smoke, "the photograph ended it");
        Inject.Tap(LXActions.Emotes.Code);
        yield return Wait.Real(0.5);
        yield return Press("WEAPON UP");
        yield return Wait.Real(1);
        yield return Picture("i-cheer");

        Inject.Hold(Key.W, true);
        yield return Patiently(() => LXEmote.Current(me) == LXEmote.Kind.None);
        Inject.Hold(Key.W, false);
        Check(LXEmote.Current(me) == LXEmote.Kind.None, "he walks on and smokes");
        yield return Patiently(() => me.Body.Armed);
        Check(me.Body.Armed, "his weapon stays on his back");
        yield return Wait.Real(0.5);
        yield return Picture("goes-on");

        // what he held falls with him
        host.Do("meet 3");
        yield return Wait.Real(1.5);
        yield return LookAt(he, 1);
        host.Do("fall");
        yield return Wait.Until(() => !he.Alive);
        float High() => he.Body.Rifle!.Node.Position.Y - LXTrenchField.Now.HeightAt(he.Body.Rifle.Node.Position);
        yield return LookAt(he, 2.5);
        yield return LookAt(he, () => High() < 0.5f);
        yield return Picture("he-has-fallen");
        Check(High() < 0.5f, $"his weapon hangs {High():0.0} m high");

        IEnumerator Shown(LXEmote.Kind kind)
        {
            host.Do("sign " + kind);
            yield return Wait.Until(() => LXEmote.Current(he) == kind);
            for (var until = Time.Real + 1.6; Time.Real < until;)
            {
                LXOverrides.Now.TestLookAt = he.Here + new Vector3(0, 0.25f, 0);
                yield return null;
            }
            LXOverrides.Now.TestLookAt = null;
        }
    }
}
