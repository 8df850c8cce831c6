namespace Lorvex;

/// <summary>Doors to the player of this machine, for whoever has the battle at hand.</summary>
public sealed partial class LXBattle
{
    /// <summary>A free camera, or the eyes of the soldier that the player controls.</summary>
    public enum ViewMode { Spectator, Possessed }

    public LXBattle() => OnFoot = new(this);

    /// <summary>The player as his soldier.</summary>
    public LXOnFoot OnFoot { get; }

    public ViewMode Mode => OnFoot.On ? ViewMode.Possessed : ViewMode.Spectator;

    /// <summary>The soldier whom the player of this machine controls.</summary>
    public LXBrain? Possessed => OnFoot.Soldier;

    public void Possess(LXBrain soldier) => OnFoot.Take(soldier);

    public void Release() => OnFoot.Leave();

    /// <summary>When the player's soldier was last hit.</summary>
    public double LastHurt => LXHealth.Mine.LastHit;

    /// <summary>The player looks through his soldier's eyes, not over his shoulder.</summary>
    public bool FirstPerson
    {
        get => OnFoot.Eyes.First;
        set => OnFoot.Eyes.First = value;
    }

    /// <summary>What lies under the crosshair.</summary>
    public Vector3 AimPoint => OnFoot.AimPoint;

    public bool AimingDownSights => OnFoot.Aims;

    /// <summary>The player has his hands up.</summary>
    public static bool Surrendering => Instance is { OnFoot.Surrenders: true };

    /// <summary>An explosion or a launch shakes the view, the nearer the more.</summary>
    public void Shake(Vector3 at, float strength) => OnFoot.Eyes.Shake(at, strength);

    // ---- tests and recordings hold these down, and look there ----

    public static bool ForceAim { get => LXOnFoot.ForceAim; set => LXOnFoot.ForceAim = value; }

    public static float ForceLean { get => LXOnFoot.ForceLean; set => LXOnFoot.ForceLean = value; }

    public static Vector3? TestLookAt { get => LXOnFoot.TestLookAt; set => LXOnFoot.TestLookAt = value; }
}
