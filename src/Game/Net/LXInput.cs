namespace Lorvex;

/// <summary>
/// What one player does with his soldier. Who plays on this machine fills it in each frame, everybody else's comes over
/// the link. All zero means: hands off.
/// </summary>
public record struct LXInput
{
    /// <summary>Where he wants to go, in the world, up to length 1.</summary>
    public Vector3 Move;

    /// <summary>The point in the world that he looks and aims at.</summary>
    public Vector3 AimPoint;

    // held
    public bool Run, Crouch, Aim, Fire, FirstPerson, Brake, Surrender;

    // asked for once
    public bool Reload, PickUp, Drag, Throw, Jump;

    /// <summary>1 primary, 2 sidearm, 3 launcher; 0 keeps what he has.</summary>
    public int Weapon;

    public int SeatTo;

    /// <summary>At the wheel, -1..1.</summary>
    public float Throttle, Steer;

    /// <summary>-1 left, 1 right.</summary>
    public float Lean;

    /// <summary>Game time of the last press; 0 for none.</summary>
    public double UseAt, SeatAt, BandageAt, InjectAt, MedicAt, RestAt;

    /// <summary>What was asked for once is done once.</summary>
    public void Taken()
    {
        Reload = PickUp = Drag = Throw = Jump = false;
        Weapon = 0;
    }
}
