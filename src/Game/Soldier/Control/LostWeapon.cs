using static Lorvex.LXBrain;

namespace Lorvex;

/// <summary>His weapon fell from his hands: he goes back for it.</summary>
public sealed class LostWeapon(LXBrain self) : Errand(self)
{
    double nextPickup, givenUpUntil;

    bool CanRetrieve => Body.Rifle is { Held: false, Stowed: false } weapon && Time.Now >= givenUpUntil && Body.CanHoldRifle
        && (Wits.Current == Mode.Retrieve || (weapon.Settled && (weapon.Node.Position - Here).Flat.Length() < 12));

    public override Mode? Wanted() => CanRetrieve ? Mode.Retrieve : null;

    public override void Step(ref LXOrders orders)
    {
        var weapon = Body.Rifle!;
        orders.Carry = LXCarry.Loose;
        orders.Speed = Eyes.EnemyKnown ? Body.RunSpeed * 0.8f : Body.WalkSpeed;
        var at = weapon.Node.Position;
        var way = (weapon.Node.Position - Here).Flat;
        if (way.Length() > 0.38f && !Body.Arms.PickingUp)
        {
            orders.Hunch = 0.3f;
            Route.Steer(at - way.Normalised * 0.12f, ref orders);
        }
        else
        {
            orders.Face = true;
            orders.FaceTo = at;
            var ahead = Body.Skeleton.Pelvis.Node.Forward.Flat;
            if (!Body.Arms.PickingUp && Body.Phase == LXBodyPhase.Walking && Time.Now >= nextPickup
                && (way.Length() < 0.05f || Vectors.Angle(ahead, way) < 35))
            {
                Body.Arms.PickUp(at);
                nextPickup = Time.Now + 3.5;
            }
        }
        if (Self.HandAt(weapon)) weapon.Restore(smooth: true);
        else if (Wits.ModeTime > 14) givenUpUntil = Time.Now + 25;
        else return;
        Wits.Enter(Mode.Patrol);
    }
}
