using System.Collections;

namespace Lorvex.Stages;

/// <summary>What soldiers do besides going about: they aim high and low, lean, give up, limp, and are hit.</summary>
public sealed partial class PortraitStage
{
    const float HitAt = 1.5f;

    /// <param name="Up">Metres that the point he looks at lies above him, 20 m ahead.</param>
    sealed record Act(float Speed = 0, float Up = 0.4f, LXCarry Carry = LXCarry.HighReady, bool Armed = true, Func<LXOrders, Vector3,
        LXOrders>? Also = null, int Hurt = -1, Func<LXSkeleton, LXBone>? Hit = null);

    static readonly Act[] acts =
    [
        new(Up: 11, Carry: LXCarry.Aim), new(Up: -11, Carry: LXCarry.Aim),
        new(Carry: LXCarry.Aim, Also: static (orders, _) => orders with { Lean = -1 }),
        new(Carry: LXCarry.Aim, Also: static (orders, _) => orders with { Lean = 1 }),
        new(Armed: false, Also: static (orders, _) => orders with { HandsUp = true }),
        new(Armed: false,
            Also: static (orders, here) => orders with { Reach = true, TwoHands = true, ReachTo = here + new Vector3(0, 0.2f, 0.4f) }),
        new(Speed: 1.4f, Hurt: LXHealth.LeftLeg), new(Speed: 3, Carry: LXCarry.Sprint, Hurt: LXHealth.RightLeg),
        new(Hit: static body => body.Head), new(Hit: static body => body.Chest), new(Hit: static body => body.Forearms[0]),
        new(Hit: static body => body.Thighs[1]),
    ];

    IEnumerator Acts()
    {
        var soldiers = acts.Select((act, i) =>
        {
            var soldier = LXSoldierTemplate.Spawn(new Vector3(-30 + i * 5, 0, -25));
            LXSkin.Follow(soldier.Body.Skeleton, LXWardrobe.Make(i % 2));
            if (act.Armed) LXGun.Equip(soldier.Body, LXWeaponList.All.First(weapon => weapon.Id == "akm"));
            if (act.Hurt >= 0) LXHealth.Of(soldier).Blood[act.Hurt] = 60;
            return soldier;
        }).ToArray();

        // the hits, and one step of those who limp
        for (var (step, pictures) = (0, 0); pictures < 6; step++)
        {
            foreach (var (act, soldier) in acts.Zip(soldiers))
            {
                var (here, ahead) = (soldier.Here, soldier.Here + new Vector3(0, act.Up, 20));
                var orders = new LXOrders { Active = true, Face = true, FaceTo = ahead, Move = act.Speed > 0, MoveTo = ahead,
                    Speed = act.Speed, Carry = act.Carry };
                soldier.Body.Orders = act.Also?.Invoke(orders, here) ?? orders;
                if (act.Hit != null && step == (int)(HitAt * 50))
                    soldier.Body.Pain.Flinch(act.Hit(soldier.Body.Skeleton), -Vector3.UnitZ, 2);
            }
            if (step < HitAt * 50 || step % 6 != 0)
            {
                yield return null;
                continue;
            }
            Shut();
            foreach (var (i, soldier) in soldiers.Index())
            {
                var at = soldier.Body.Skeleton.Pelvis.Node.Position + new Vector3(0, 0.02f, 0);
                See(i % 6 / 6f, 1 / 6f, at + new Vector3(-1.9f, 0.4f, 2.3f), at, 38, i < 6 ? 0.5f : 0, 0.5f);
            }
            yield return Picture($"acts-{pictures++}");
        }
        foreach (var soldier in soldiers) soldier.Node.Destroy();
    }
}
