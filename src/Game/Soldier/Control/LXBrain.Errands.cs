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

    /// <summary>There are no drones yet.</summary>
    bool ReadyToLaunch => false;

    void Pilot(ref LXOrders orders) => orders.Carry = LXCarry.LowReady;
}
