namespace Lorvex;

/// <summary>Drones and cars: what a bot does for them. Flying and driving have their own rooms.</summary>
public sealed partial class LXBrain
{
    /// <summary>When a car last called him to board.</summary>
    public double CarCallAt = -100;

    /// <summary>When the drone that he prepares rises; -1 while he prepares none.</summary>
    double launchAt = -1;

    /// <summary>He flies a drone, or is about to.</summary>
    public bool Piloting => launchAt > 0;

    bool GoingToCar => Milsim && Time.Now - CarCallAt < 1.5;

    /// <summary>He sits in a vehicle.</summary>
    public bool Seated => Body.Phase == LXBodyPhase.Riding || (Body.Frozen && Alive);

    /// <summary>Nearer than the first a drone isn't worth its start, and farther than the second it doesn't come.</summary>
    const float NearestTarget = 25, FarthestTarget = 320;

    /// <summary>With an enemy in view so near he needs his hands for the rifle.</summary>
    const float TooNearToFly = 35;

    const double TargetSeconds = 20;

    /// <summary>He has a drone, a place to send it to, and a quiet moment.</summary>
    internal bool ReadyToLaunch => Duty == Role.Operator && Drones >= 1 && !PlayerControlled && Body.CanHoldRifle
        && Body.Phase == LXBodyPhase.Walking && Time.Now - Body.LastAttackTime >= 4 && !(EnemyVisible && EnemyRange < TooNearToFly)
        && DroneArea(out _);

    /// <summary>Where a drone should look: at the nearest enemy that his side saw, where a shot came from, at his objective.</summary>
    internal bool DroneArea(out Vector3 area)
    {
        area = default;
        var nearest = FarthestTarget;
        foreach (var (soldier, (at, when)) in intel[Side])
        {
            var away = Vector3.Distance(at, Here);
            if (!soldier.Alive || Time.Now - when > TargetSeconds || away <= NearestTarget || away >= nearest) continue;
            (nearest, area) = (away, at);
        }
        if (nearest < FarthestTarget) return true;
        if (Time.Now - heardTime < TargetSeconds && (heardAt - Here).Flat.Length() > 40) area = heardAt;
        else if (HasObjective && (Objective - Here).Flat.Length() < FarthestTarget) area = Objective;
        else return false;
        return true;
    }

    void Pilot(ref LXOrders orders) => orders.Carry = LXCarry.LowReady;
}
