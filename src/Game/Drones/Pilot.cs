using static Lorvex.LXBrain;

namespace Lorvex;

/// <summary>A drone's operator puts his rifle away when he has something to send it to.</summary>
public sealed class Pilot(LXBrain self) : Errand(self)
{
    /// <summary>When the drone that he prepares rises; -1 while he prepares none.</summary>
    double launchAt = -1;

    /// <summary>He flies a drone, or is about to.</summary>
    public bool Flying => launchAt > 0;

    /// <summary>Nearer than the first a drone isn't worth its start, and farther than the second it doesn't come.</summary>
    const float NearestTarget = 25, FarthestTarget = 320;

    /// <summary>With an enemy in view so near he needs his hands for the rifle.</summary>
    const float TooNearToFly = 35;

    const double TargetSeconds = 20;

    /// <summary>He has a drone, a place to send it to, and a quiet moment.</summary>
    public bool ReadyToLaunch => Self.Duty == Role.Operator && Self.Drones >= 1 && !Self.PlayerControlled && Body.CanHoldRifle
        && Body.Phase == LXBodyPhase.Walking && Time.Now - Body.LastAttackTime >= 4
        && !(Eyes.EnemyVisible && Eyes.EnemyRange < TooNearToFly) && DroneArea(out _);

    /// <summary>Where a drone should look: at the nearest enemy that his side saw, where a shot came from, at his objective.</summary>
    public bool DroneArea(out Vector3 area)
    {
        area = default;
        var nearest = FarthestTarget;
        foreach (var (soldier, (at, when)) in Eyes.Known(Self.Side))
        {
            var away = Vector3.Distance(at, Here);
            if (!soldier.Alive || Time.Now - when > TargetSeconds || away <= NearestTarget || away >= nearest) continue;
            (nearest, area) = (away, at);
        }
        if (nearest < FarthestTarget) return true;
        if (Time.Now - Eyes.HeardTime < TargetSeconds && (Eyes.HeardPlace - Here).Flat.Length() > 40) area = Eyes.HeardPlace;
        else if (Self.HasObjective && (Self.Objective - Here).Flat.Length() < FarthestTarget) area = Self.Objective;
        else return false;
        return true;
    }

    public override Mode? Wanted() => Flying || (LXDrones.InService && ReadyToLaunch) ? Mode.Pilot : null;

    public override void Step(ref LXOrders orders) => orders.Carry = LXCarry.LowReady;
}
