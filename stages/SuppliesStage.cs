using System.Collections;

namespace Lorvex.Stages;

/// <summary>
/// What a guest asks of another machine's host: a squad, a rally point, supplies, other
/// weapons, a forward base, a dead man's kit.
/// </summary>
[Long]
public sealed class SuppliesStage() : OnlineStage(bots: 0, delay: 40, loss: 0.05)
{
    public override string Shows =>
        "a guest has supplies dropped, takes other weapons from them, builds a forward base and searches a dead man, all on the host's "
        + "word";

    private protected override IEnumerator Play(CommandedPlayer host, LXBrain me)
    {
        // who founds a squad leads it, and wears its colour
        LXSquads.AskCreate("Falcon", 1);
        yield return Wait.Until(static () => LXSquads.IsLeader(LXNet.Me) && LXSquads.Of(LXNet.Me!)?.Name == "Falcon");
        Check(LXLook.Get(me.Team, "tc") == 1, "he doesn't wear his squad's tape");
        LXSquadField.AskRally();
        yield return Wait.Until(static () => LXSquadField.Rallies.Count == 1);

        LXSupport.Ask(LXSupport.Kind.Crate, me.Here + 4 * me.Body.Heading.Forward.Flat.Normalised);
        yield return Wait.Until(() => LXBaseCrate.DropsOf(me.Team).Any());
        var drop = LXBaseCrate.DropsOf(me.Team).First();
        LXOverrides.Now.TestLookAt = drop;
        yield return Wait.Real(1);
        yield return Picture("1-drop-and-rally");

        var other = LXWeaponList.Issued(LXWeaponList.Primaries).First(weapon => weapon.Side == 0 && weapon != me.Primary!.Def);
        LXKit.Ask(other.Id, me.Sidearm!.Def.Id, LXGear.ExtraPack);
        yield return Wait.Until(() => me.Primary!.Def == other);
        yield return Wait.Until(() => me.Body.Rifle == me.Primary);

        host.Do("meet 24");
        yield return Wait.Until(() => host.Answer("met") != null);
        host.Do($"car Ural {me.Team}");
        yield return Wait.Until(static () => LXCar.Cars.Count > 0);
        LXSquadField.AskFob();
        yield return Wait.Until(static () => LXSquadField.Fobs.Count == 1);
        var began = Time.Real;
        while (LXSquadField.Fobs[0].Progress < 20)
        {
            LXSquadField.BuildNear(LXSquadField.Fobs[0].At);
            LXOverrides.Now.TestLookAt = LXSquadField.Fobs[0].At + Vector3.UnitY;
            yield return Wait.Real(0.2);
        }
        Check(Time.Real - began > 1.2, "strokes count faster than a man can dig");
        yield return Picture("2-another-weapon-and-a-frame");

        // the host's player falls beside him
        var he = LXBrain.All.Single(static soldier => soldier.Name == "Serhiy");
        host.Do("meet 2");
        yield return Wait.Until(() => Vector3.Distance(me.Here, he.Here) < 3);
        host.Do("fall");
        yield return Wait.Until(() => !he.Alive);
        yield return Wait.Real(2);
        LXOverrides.Now.TestLookAt = he.Here;
        var weapon = he.Primary!.Def;
        yield return Picture("3-beside-a-dead-man");
        LXInv.AskLoot(he, "primary");
        yield return Wait.Until(() => me.Primary!.Def == weapon);
        LXOverrides.Now.TestLookAt = null;
        Result = $"from {other.Name} to {weapon.Name}; ping {LXNet.PingMs:0} ms, loss {LXNet.LossPct:0} %";
    }
}
