namespace Lorvex;

/// <summary>
/// Out of a rider's own eyes: his hands, the cabin, who sits beside him, and the road. He turns his head, not the vehicle.
/// </summary>
public sealed class LXVehView
{
    // Degrees that he looks aside, at the wheel and elsewhere, and down and up.
    const float DriverLooks = 105;
    const float OthersLook = 140;
    const float Lowest = -55;
    const float Highest = 60;

    /// <summary>The nearest thing that is drawn, in metres: his own chest is.</summary>
    internal const float Near = 0.03f;

    /// <summary>Looking around in a vehicle is slower than on foot by this.</summary>
    const float Calmer = 0.8f;

    /// <summary>He would rather see his vehicle from behind.</summary>
    public static bool Outside;

    float yaw, pitch;
    (LXCar? Car, int Seat) last;
    readonly Cabin cabin = new();

    public static bool Want(LXCar car, int seat) => !Outside && LXPrefs.FirstPerson && car.Kind.Cabin && !car.Wrecked && seat >= 0;

    /// <summary>From the gunner's place, too.</summary>
    public void Open(LXCar car) => cabin.Open(car);

    /// <summary>The vehicle is as before.</summary>
    public void Leave()
    {
        cabin.Close();
        last = default;
    }

    /// <summary>By how much he looks further to the right and up.</summary>
    internal static Vector2 Turned() => LXPrefs.Sensitivity * Calmer * LXTouch.Look;

    public void Place(Camera view, LXCar car, int seat)
    {
        if (last != (car, seat))
        {
            last = (car, seat);
            yaw = 0;
            pitch = 0;
        }
        var turned = Turned();
        var most = seat == LXCar.Driver ? DriverLooks : OthersLook;
        yaw = Math.Clamp(yaw + turned.X, -most, most);
        pitch = Math.Clamp(pitch + turned.Y, Lowest, Highest);
        Look(view, car, seat, yaw, pitch);
        LXBodycam.VehicleLens(view.Node, true);
    }

    // Metres from a heavy gun's axis to its gunner's eye.
    const float Above = 1.05f;
    const float Behind = 0.55f;

    internal static void Look(Camera view, LXCar car, int seat, float yaw, float pitch)
    {
        var turned = Rotations.Euler(-pitch, yaw, 0);
        // who serves a heavy gun sits below armour: his head is out of the hatch, or there was nothing to see
        if (seat == LXCar.Gunner && car is { Kind.Heavy: true, Turret: { } gun })
            view.Node.SetPose(gun.TurretPivotWorld + Above * car.Node.Up - Behind * gun.GunDirWorld.Flat.Normalised,
                Rotations.Look(gun.GunDirWorld) * turned);
        else view.Node.SetPose(car.EyeWorld(seat), car.Node.Rotation * car.Seats[seat].Turn * turned);
        view.FieldOfView = LXBodycam.Fov(LXPrefs.FieldOfView, 0);
        view.Near = Near;
    }
}
