namespace Lorvex;

/// <summary>What others ask of a soldier, and which part of him knows it.</summary>
public sealed partial class LXBrain
{
    public enum Mode { Patrol, Alert, Retrieve, Down, Dead, Fight, Advance, Rescue, Treat, Captive, Defend, Pilot, UnderDrone }

    public enum AlertStep { ToCover, InCover, Hold, Search }

    public enum Captivity { None, Surrendered, Escorted, Held, Condemned }

    // ---- what he is about ----

    public Mode Current => Wits.Current;
    public AlertStep Stage => Wits.Stage;
    public bool Bounding => Wits.Bounding;
    public string Diag => Wits.Diag;

    public bool AtCover => Shelter.AtCover;
    public static bool InDitch(Vector3 point) => Shelter.InDitch(point);

    public LXBrain? RescuePatient => Rescue.Patient;
    public bool MilsimBusy => Courage.GaveUp || Rescue.Patient;

    /// <summary>A bot who surrendered: nobody shoots at him.</summary>
    public bool HandsRaised => Courage.GaveUp && !PlayerControlled;

    // ---- whom he sees and hears ----

    public LXBrain? Enemy => Eyes.Enemy;
    public bool EnemyVisible => Eyes.EnemyVisible;
    public bool EnemyKnown => Eyes.EnemyKnown;
    public float EnemyRange => Eyes.EnemyRange;
    public bool Hostile(LXBrain? other) => Eyes.Hostile(other);
    public bool Sees(LXBrain other) => Eyes.Sees(other);
    public static bool Visible(Vector3 eye, Vector3 point) => Eyes.Visible(eye, point);
    public static void HearShot(Vector3 at, LXSoldierBody? shooter) => Eyes.HearShot(at, shooter);

    // ---- drones and cars ----

    /// <summary>He flies a drone, or is about to.</summary>
    public bool Piloting => Pilot.Flying;

    /// <summary>When a car last called him to board.</summary>
    public double CarCallAt = -100;

    /// <summary>A car waits for him where his objective is.</summary>
    internal bool GoingToCar => !LXNet.IsClient && Time.Now - CarCallAt < 1.5;

    /// <summary>He sits in a vehicle.</summary>
    public bool Seated => Body.Phase == LXBodyPhase.Riding || (Body.Frozen && Alive);

    public Captivity Captive;
}
