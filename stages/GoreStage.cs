using System.Collections;

namespace Lorvex.Stages;

/// <summary>Two soldiers stand too close to an explosion. One loses a forearm, the other a leg, and goes down.</summary>
public sealed class GoreStage : Stage
{
    LXBrain arm = null!, leg = null!;
    Playground ground = null!;

    public override string Shows => "an explosion tears off a forearm and a leg: they fly, bleed and come to rest";

    public override string Size => "960x540";

    public override void Build()
    {
        ground = new Playground(60, 1, static (_, _) => 0);
        (arm, leg) = (Recruit(-0.9f, 170, 0), Recruit(0.9f, 190, 1));
        ground.Eye.Look(new Vector3(0.3f, 1.7f, -4.6f), new Vector3(0, 0.8f, 0), 48);
    }

    LXBrain Recruit(float x, float heading, int side)
    {
        var soldier = LXSoldierTemplate.Spawn(ground.On(x, 0), heading);
        soldier.Enabled = soldier.Body.PatrolEnabled = false;
        LXSkin.Follow(soldier.Body.Body, LXWardrobe.Make(side));
        return soldier;
    }

    public override IEnumerator Play()
    {
        Rand.Repeat(3);
        yield return Wait.Seconds(1);
        yield return Picture("1-whole");
        var (first, second) = (arm.Body.Body, leg.Body.Body);
        var worn = Worn(first);
        LXCombat.TearOff(arm.Body, first.Forearms[0], first.Forearms[0].Node.Position + new Vector3(-0.3f, -0.5f, 0.6f), 1, null);
        LXCombat.TearOff(leg.Body, second.Shins[1], second.Shins[1].Node.Position + new Vector3(-0.3f, -0.3f, 0.6f), 1, null);
        yield return Wait.Seconds(0.16f);
        yield return Picture("2-torn");
        var limbs = LXDismember.Gibs.ToArray();
        Check(limbs.Length == 2, $"{limbs.Length} limbs fly instead of 2");
        yield return Wait.Seconds(0.3f);
        yield return Picture("3-flies");
        Check(Worn(first) + Torn(limbs[0]) == worn, "cloth was lost in the cut");

        // until both are scenery
        for (var patience = Time.Now + 12; Time.Now < patience && limbs.Any(static limb => limb.Get<Body>());) yield return null;
        Check(limbs.All(static limb => limb && !limb.Get<Body>()), "a limb never comes to rest");
        var highest = limbs.Max(static limb => limb.GetAllBelow<MeshRenderer>().Min(static piece => piece.WorldBounds.Min.Y));
        Check(MathF.Abs(highest) < 0.15f, $"a limb lies {highest * 100:0} cm above the ground");
        Check(second.Pelvis.Node.Position.Y < 0.6f, "he stands on one leg");
        yield return Picture("4-after");
        for (var i = 0; i < 2; i++)
        {
            var limb = limbs[i];
            Look(limb.Position, limb.Position - limb.GetAllBelow<MeshRenderer>()[0].WorldBounds.Centre);
            yield return Picture(i == 0 ? "5-forearm" : "6-shin");
        }
        Look(first.Forearms[0].Joint!.WorldAnchor, first.Forearms[0].Node.Position - first.UpperArms[0].Node.Position);
        yield return Picture("7-arm");
        Look(second.Shins[1].Joint!.WorldAnchor, second.Shins[1].Node.Position - second.Thighs[1].Node.Position);
        yield return Picture("8-leg");

        // what is left of the arm goes too, without the forearm
        var left = Worn(first);
        LXCombat.TearOff(arm.Body, first.UpperArms[0], first.UpperArms[0].Node.Position + new Vector3(-0.3f, -0.5f, 0.6f), 1, null);
        yield return Wait.Seconds(0.2f);
        Check(LXDismember.Gibs.Count == 3 && Worn(first) + Torn(LXDismember.Gibs[2]) == left, "the second cut went wrong");

        // treated, he still has one leg
        if (LXHealth.IsDown(leg)) LXHealth.Revive(leg);
        yield return Wait.Seconds(4);
        Check(second.Pelvis.Node.Position.Y < 0.7f, "he got up on one leg");
        yield return Picture("9-treated");
        Result = $"both at rest, the higher one {highest * 100:0} cm above the ground";
    }

    /// <summary>Corners of triangles, without those of wounds.</summary>
    static int Worn(LXSkeleton body) => LXSkin.Of(body)!.Node.GetAllBelow<SkinnedRenderer>().Sum(static piece => piece.Mesh!.Parts[0].Length);

    static int Torn(Node limb) => limb.GetAllBelow<MeshRenderer>().Sum(static piece => piece.Mesh!.Parts[0].Length);

    /// <summary>Into a wound, from the side that it faces.</summary>
    void Look(Vector3 at, Vector3 way) => ground.Eye.Look(at + way.Normalised * 0.6f + new Vector3(0.1f, way.Y < -0.1f ? 0.1f : 0.25f, 0.1f), at, 40);
}
