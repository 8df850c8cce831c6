namespace Lorvex;

/// <summary>
/// Somebody else says where it is: the player's eyes, a stance. The weapon has weight, so it follows a little late, and the hands
/// follow the weapon. Ordered anew in each frame; without orders it goes back between the hands.
/// </summary>
public sealed partial class LXGun
{
    Vector3 orderedGrip;
    Quaternion orderedTurn = Quaternion.Identity, lastOrdered = Quaternion.Identity;
    double orderedAt = -10;

    /// <summary>0..1: how much the order counts.</summary>
    float drive;

    // how far it lags behind the order and how fast that changes, as axis times radians; and how fast the order turns
    Vector3 lag, lagSpeed, orderedSpin;

    public bool Driven => drive > 0.5f;

    /// <summary>How far it lags behind what was ordered.</summary>
    public Quaternion Lag { get; set; } = Quaternion.Identity;

    public void Drive(Vector3 grip, Quaternion turn)
    {
        orderedGrip = grip;
        orderedTurn = turn;
        orderedAt = Time.Now;
    }

    /// <summary>The eye looks through the sights.</summary>
    public void DriveToEye(Vector3 eye, Quaternion look)
    {
        var (grip, turn) = EyePose(eye, look);
        Drive(grip, turn);
    }

    public (Vector3 Grip, Quaternion Turn) EyePose(Vector3 eye, Quaternion look)
    {
        var turn = HoldFor(look);
        return (eye - turn * EyeLocal, turn);
    }

    /// <summary>Turned like this, its line of sight is where one looks.</summary>
    public Quaternion HoldFor(Quaternion look) => look * Rotations.Look(SightLocal).Inverted;

    /// <summary>Small moves on top of this frame's order, as the eye sees them.</summary>
    public void Feel(Quaternion view, Vector3 move, Quaternion tilt)
    {
        if (orderedAt != Time.Now) return;
        var pivot = orderedGrip + orderedTurn.Forward * 0.12f;
        var turn = view * tilt * view.Inverted;
        orderedGrip = pivot + turn * (orderedGrip - pivot) + view * move;
        orderedTurn = turn * orderedTurn;
    }

    void FollowDrive(ref Vector3 at, ref Quaternion turn, float reload)
    {
        var before = drive;
        drive = Smooth.Toward(drive, reload == 0 && Time.Now - orderedAt < 0.1 ? 1 : 0, 6 * Time.Delta);
        if (drive == 0)
        {
            Lag = Quaternion.Identity;
            return;
        }
        var grip = orderedGrip;
        var wanted = WithinReach(orderedTurn);
        if (Time.Delta > 0) Trail(wanted, fresh: before == 0);
        // it turns about the eye, so that the sights stay before it
        grip += orderedTurn * EyeLocal - Lag * wanted * EyeLocal;
        var share = Smooth.Step(drive);
        (at, turn) = (Vector3.Lerp(at, grip, share), Rotations.Slerp(turn, Lag * wanted, share));
    }

    /// <summary>Nobody holds a weapon far to the side of his chest.</summary>
    Quaternion WithinReach(Quaternion wanted)
    {
        const float Farthest = 40;
        var chest = Owner.Skeleton.Chest.Node.Forward.Flat;
        var ahead = wanted.Forward.Flat;
        if (chest.Length() < 0.1f || ahead.Length() < 0.1f) return wanted;
        var aside = Vectors.SignedAngle(chest, ahead, Vector3.UnitY);
        return Rotations.Around(Vector3.UnitY, Math.Clamp(aside, -Farthest, Farthest) - aside) * wanted;
    }

    /// <summary>Heavier ones trail longer. Whoever turns evenly has the weapon with him; when he starts or stops it swings.</summary>
    void Trail(Quaternion wanted, bool fresh)
    {
        const float MostBehind = 15 * Angles.ToRadians;
        var spin = fresh ? Vector3.Zero : AngularVelocity(lastOrdered, wanted, Time.Delta);
        if (fresh)
        {
            lag = Vector3.Zero;
            lagSpeed = Vector3.Zero;
        }
        else lagSpeed -= spin - orderedSpin;
        lastOrdered = wanted;
        orderedSpin = spin;
        var stiffness = Math.Clamp(28 / MathF.Sqrt(MathF.Max(Def.Mass, 0.5f)), 8, 28);
        Smooth.Swing(ref lag, ref lagSpeed, stiffness * stiffness, 1.24f * stiffness, Time.Delta);
        lag = lag.Clamped(MostBehind);
        Lag = Rotations.Around(lag, lag.Length() * Angles.ToDegrees);
    }

    /// <summary>The turn from one to the other, as axis times radians.</summary>
    public static Vector3 RotationVector(Quaternion from, Quaternion to)
    {
        var turn = to * from.Inverted;
        if (turn.W < 0) turn = -turn;
        var axis = new Vector3(turn.X, turn.Y, turn.Z);
        var sin = axis.Length();
        return sin < 1e-6f ? Vector3.Zero : axis * (2 * MathF.Atan2(sin, turn.W) / sin);
    }

    public static Vector3 AngularVelocity(Quaternion from, Quaternion to, float seconds) => RotationVector(from, to) / seconds;
}
