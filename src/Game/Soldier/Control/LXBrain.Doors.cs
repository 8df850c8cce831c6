namespace Lorvex;

/// <summary>What others ask of a soldier, and which part of him knows it.</summary>
public sealed partial class LXBrain
{
    public enum Mode { Patrol, Alert, Retrieve, Down, Dead, Fight, Advance, Rescue, Treat, Captive, Defend, Pilot }

    public enum AlertStep { ToCover, InCover, Hold, Search }

    public bool MilsimBusy => Courage.GaveUp || Rescue.Patient;

    /// <summary>A bot who surrendered: nobody shoots at him.</summary>
    public bool HandsRaised => Courage.GaveUp && !PlayerControlled;

    /// <summary>When a car last called him to board.</summary>
    public double CarCallAt = -100;

    /// <summary>A car waits for him where his objective is.</summary>
    internal bool GoingToCar => !LXNet.IsClient && Time.Now - CarCallAt < 1.5;

    /// <summary>He sits in a vehicle.</summary>
    public bool Seated => Body.Phase == LXBodyPhase.Riding || (Body.Frozen && Alive);
}
