using System.Collections;

namespace Lorvex.Stages;

/// <summary>The player takes out his shovel, digs beside the base and puts it away.</summary>
public sealed class ShovelStage : PlayerStage
{
    public override string Shows => "the shovel on the soldiers' backs and in the player's hands, and the hole it leaves";

    protected override int Bots => 1;

    protected override IEnumerator Live()
    {
        var me = Me;
        // out of the base, where nobody may dig, and away from the trenches
        var from = me.Here;
        var ahead = (MapPlan.Current.BaseRU - MapPlan.Current.BaseUA).Flat.Normalised;
        for (var far = 40; far < 110 && LXTrenchField.Now.NoDigZone(me.Here); far += 5)
            me.Teleport(LXTrenchField.Now.OnGround(from.X + ahead.X * far, from.Z + ahead.Z * far));
        LXOverrides.Now.TestLookAt = me.Here + ahead * 5 - Vector3.UnitY * 1.5f;
        yield return Wait.Seconds(0.5f);
        Inject.Tap(Key.Period);
        yield return Wait.Seconds(0.5f);
        Check(LXDig.Digger == me && !me.Body.Armed, "he has no shovel in his hands");
        yield return Picture("1-out");

        // as others see him
        LXBattle.Instance!.OnFoot.Eyes.First = false;
        yield return Wait.Seconds(0.5f);
        var beside = new Node("beside").Add(new Camera { Depth = 10 });
        var right = Vector3.Cross(Vector3.UnitY, ahead);
        var place = me.Here + right * 2 + ahead * 1.6f + Vector3.UnitY * 0.4f;
        beside.Node.SetPose(place, Rotations.Look(me.Here + ahead * 0.3f + Vector3.UnitY * 0.1f - place));
        yield return Picture("2-seen");
        var middle = me.Here + ahead * 1.3f;
        var level = LXTrenchField.Now.HeightAt(middle);
        yield return Stroke("2-seen");
        beside.Node.Destroy();
        LXBattle.Instance.OnFoot.Eyes.First = true;
        yield return Wait.Seconds(0.5f);
        yield return Stroke("3-stroke");
        var deep = level - LXTrenchField.Now.HeightAt(middle);
        Check(deep > 0.3f, $"after two strokes the ground is {deep:0.0} m lower");
        Inject.Tap(Key.Period);
        yield return Wait.Seconds(1.2f);
        Check(LXDig.Digger == null && me.Body.Armed, "he doesn't take his rifle again");
        yield return Picture("5-away");
        LXOverrides.Now.TestLookAt = null;
        LXNet.Leave();
    }

    IEnumerator Stroke(string? name)
    {
        Inject.Tap(Key.Mouse0);
        for (var i = 0; i < 6; i++)
        {
            yield return Wait.Seconds(0.16f);
            if (name != null) yield return Picture($"{name}-{i}");
        }
        yield return Wait.Seconds(0.3f);
    }
}
