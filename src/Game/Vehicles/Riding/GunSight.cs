namespace Lorvex;

/// <summary>
/// The eye of who serves a vehicle's gun. It turns at once and the gun follows as fast as it can. He looks over the gun, over the
/// vehicle, or through a sight.
/// </summary>
public sealed class GunSight
{
    // How many times nearer things come: through the sight of a heavy gun, and along the barrel of a light one.
    const float HeavyZoom = LXRpgScope.Zoom;
    const float LightZoom = 1.6f;

    /// <summary>Metres: how far he aims.</summary>
    const float Reach = 1500;

    // Metres from behind: back, and up.
    const float Behind = 13;
    const float Above = 3.2f;

    /// <summary>A stick on a phone's glass turns the gun by this share of what it can do.</summary>
    const float ByStick = 0.7f;

    float yaw, pitch;
    LXCar? last;

    /// <summary>He has his eye at the sight.</summary>
    public bool Scoped { get; private set; }

    /// <summary>What he aims at.</summary>
    public Vector3 GunAimPoint { get; private set; }

    public void Leave()
    {
        last = null;
        Scoped = false;
        Clear(null);
    }

    readonly List<VisibleComponent> hidden = [];

    LXTurret? cleared;

    /// <summary>No barrel stands before the sight of a heavy gun.</summary>
    void Clear(LXTurret? gun)
    {
        if (gun == cleared) return;
        cleared = gun;
        foreach (var part in hidden) part.LetGo(this);
        hidden.Clear();
        if (gun == null) return;
        hidden.AddRange(gun.Barrel);
        foreach (var part in hidden) part.ForceOff(this);
    }

    /// <param name="able">He neither lies nor has his hands on a wound.</param>
    public void Frame(bool able) => Scoped = able && (LXOnFoot.Held(LXPrefs.ToggleAim, Scoped, LXActions.Aim) || LXOverrides.Now.ForceAim);

    public void Place(Camera view, LXCar car, bool fromSeat, ChaseCamera behind)
    {
        var gun = car.Turret!;
        var kind = car.Kind;
        if (last != car)
        {
            last = car;
            yaw = gun.Yaw;
            pitch = gun.Pitch;
        }
        Clear(Scoped && kind.Heavy ? gun : null);
        var zoom = !Scoped ? 1 : kind.Heavy ? HeavyZoom : LightZoom;
        var turned = Turned(kind, zoom);
        yaw = Angles.Wrap(yaw + turned.X);
        pitch = Math.Clamp(pitch + turned.Y, kind.MinPitch, kind.MaxPitch);

        var look = car.Node.Rotation * Rotations.Euler(-pitch, yaw, 0);
        var way = look.Forward;
        var up = car.Node.Up;
        var own = fromSeat && !Scoped;
        view.FieldOfView = own ? LXBodycam.Fov(LXPrefs.FieldOfView, 0) : LXPrefs.FieldOfView / zoom;
        view.Near = own || Scoped ? LXVehView.Near : LXEyes.FarNear;
        LXBodycam.VehicleLens(view.Node, own);
        var eye = Scoped ? kind.Heavy ? gun.TurretPivotWorld + way * 2.2f + up * 0.25f : gun.TurretPivotWorld - way * 0.9f + up * 0.32f
            : !fromSeat ? behind.Lifted(gun.TurretPivotWorld - way * Behind + Vector3.UnitY * Above, car)
            : car.EyeWorld(LXCar.Gunner);
        view.Node.SetPose(eye, Rotations.Look(way));
        GunAimPoint = Physics.Ray(eye, way, Reach, out var hit, LXLayers.Solid, fits: car.NotOwn) ? hit.Point : eye + way * Reach;
    }

    static Vector2 Turned(LXVehKind kind, float zoom) =>
        (LXVehView.Turned() + new Vector2(LXTouch.turret * kind.Traverse * ByStick * Time.Delta, 0)) / zoom;
}
