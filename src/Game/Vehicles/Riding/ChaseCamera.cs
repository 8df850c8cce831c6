namespace Lorvex;

/// <summary>
/// Follows a vehicle from behind and above. The mouse carries it around; left alone it comes back. It looks over what would hide the
/// vehicle.
/// </summary>
public sealed class ChaseCamera
{
    /// <summary>Metres behind by weight in kilograms, the heaviest first; a helicopter needs more.</summary>
    static readonly (float From, float Behind)[] distances = [(20_000, 18), (8000, 16), (0, 13)];

    const float BehindHeli = 30;
    const float Above = 3.2f;
    const float AboveHeli = 6;

    // Degrees that it looks down by itself, and how far the mouse turns it up and down.
    const float LooksDown = 14;
    const float Lowest = -12;
    const float Highest = 45;

    /// <summary>Seconds without a hand on the mouse after which it turns back.</summary>
    const double Patience = 2;

    // Metres that it rises at once over something in its way, and at most.
    const float Rise = 1.5f;
    const float HighestRise = 21;

    // It follows rigidly; only a leap between these, in metres, is softened.
    const float Soft = 3;
    const float Cut = 20;

    float heading, yaw, pitch, lifted;
    double lookedAt;
    Vector3 at, speed;
    LXCar? last, liftedOver;

    /// <summary>Another eye has seen meanwhile.</summary>
    public void Leave() => last = null;

    public void Follow(Camera eye, LXCar car)
    {
        var view = eye.Node;
        eye.FieldOfView = LXPrefs.FieldOfView;
        eye.Near = LXEyes.FarNear;
        var fresh = car != last;
        if (fresh)
        {
            last = car;
            heading = car.Node.Forward.Heading;
            yaw = 0;
            pitch = 0;
        }
        heading += Angles.Difference(heading, car.Node.Forward.Heading) * Smooth.Share(3.5f, Time.Delta);
        Look();

        var way = Rotations.Euler(pitch + LooksDown, heading + yaw, 0).Forward;
        var kind = car.Kind;
        var pivot = car.Node.PointToWorld(car.BodyBox.Centre with { Y = 0 }) + new Vector3(0, 1.6f, 0);
        var behind = kind.Heli ? BehindHeli : Array.Find(distances, row => kind.Mass > row.From).Behind;
        var wanted = pivot - way * behind + new Vector3(0, kind.Heli ? AboveHeli : Above, 0);
        if (LXTrenchField.Now.Active) wanted.Y = MathF.Max(wanted.Y, LXTrenchField.Now.HeightAt(wanted) + (kind.Heli ? 4 : 1.5f));
        wanted = Lifted(wanted, car);

        var leap = Vector3.Distance(at, wanted);
        if (!fresh && leap is > Soft and < Cut) at = Smooth.Spring(at, wanted, ref speed, 0.12f, Time.Delta);
        else
        {
            at = wanted;
            speed = Vector3.Zero;
        }
        view.SetPose(at, Rotations.Look(pivot + new Vector3(0, 0.3f, 0) - at));
    }

    void Look()
    {
        var turned = LXVehView.Turned();
        if (MathF.Abs(turned.X) + MathF.Abs(turned.Y) > 0.01f) lookedAt = Time.Unscaled;
        yaw = Angles.Wrap(yaw + turned.X);
        pitch = Math.Clamp(pitch - turned.Y, Lowest, Highest);
        if (Time.Unscaled - lookedAt <= Patience) return;
        var back = Smooth.Share(2.2f, Time.Delta);
        yaw *= 1 - back;
        pitch *= 1 - back;
    }

    /// <summary>Out of roofs and crowns: fast up, slowly down again.</summary>
    internal Vector3 Lifted(Vector3 wanted, LXCar car)
    {
        var rise = 0f;
        while (rise < HighestRise && IsBlocked(wanted + new Vector3(0, rise, 0), car)) rise += Rise;
        lifted = liftedOver != car ? rise : lifted + (rise - lifted) * Smooth.Share(rise > lifted ? 6 : 1.5f, Time.Delta);
        liftedOver = car;
        return wanted + new Vector3(0, lifted, 0);
    }

    static readonly Collider[] around = new Collider[16];

    static bool IsBlocked(Vector3 place, LXCar car)
    {
        var found = Physics.InSphere(place, 0.6f, around, LXLayers.Ground);
        var blocked = false;
        for (var i = 0; i < found; i++) blocked |= around[i] is not GroundCollider && LXCar.Of(around[i]) != car;
        Array.Clear(around);
        return blocked;
    }
}
