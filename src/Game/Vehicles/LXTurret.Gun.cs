namespace Lorvex;

/// <summary>The gun shoots: it follows its gunner's eye as heavily as it is, fires its belt, and pauses for the next one.</summary>
public sealed partial class LXTurret
{
    /// <summary>Elevation is slower than traverse by this; degrees that a shot strays; metres it reaches.</summary>
    const float Elevating = 0.8f, Strays = 0.3f, Reach = 1500;

    /// <summary>Metres: a shell doesn't burst on what is so near, and stops so far before a wall.</summary>
    const float TooNear = 1.5f, BeforeWall = 0.25f;

    /// <summary>Seconds for which the last word of a gunner counts.</summary>
    const double WordLasts = 0.6;

    const int TracerEvery = 3;

    Vector3? aim;
    bool trigger;
    double heardAt = double.MinValue, nextShot, reloadedAt;
    int shots;

    public int Ammo { get; private set; }
    public bool Reloading => Time.Now < reloadedAt;

    /// <summary>The gunner wants it to point there, and to fire.</summary>
    public void Aim(Vector3 at, bool fire)
    {
        (aim, trigger, heardAt) = (at, fire, Time.Now);
        car.LastUsed = Time.Now;
    }

    /// <summary>On the host, each frame.</summary>
    internal void Frame(float seconds)
    {
        var gunner = car.Rider(LXCar.Gunner);
        trigger &= gunner && Time.Now - heardAt < WordLasts && !car.Wrecked;
        if (!gunner) aim = null;
        if (aim is { } there && !car.Wrecked) Follow(there, seconds);
        if (Ammo < 1 && !Reloading) Ammo = car.Kind.Magazine;
        if (!trigger || Ammo < 1 || Reloading || Time.Now < nextShot) return;
        nextShot = Firing.After(nextShot, 60 / MathF.Max(car.Kind.Gun!.Rpm, 60));
        if (--Ammo == 0) reloadedAt = Time.Now + car.Kind.Reload;
        Shoot(gunner);
    }

    /// <summary>The short way round, no faster than it is built for.</summary>
    void Follow(Vector3 there, float seconds)
    {
        var way = car.Node.Rotation.Inverted * (there - Pivot);
        var (turn, step) = (Angles.Difference(Yaw, way.Heading), car.Kind.Traverse * seconds);
        var up = Math.Clamp(-way.Pitch, car.Kind.MinPitch, car.Kind.MaxPitch);
        Set(Angles.Difference(0, Yaw + Math.Clamp(turn, -step, step)), Smooth.Toward(Pitch, up, Elevating * step));
    }

    void Shoot(LXBrain? gunner)
    {
        var (from, kind) = (Muzzle, car.Kind);
        var way = Rotations.Euler(Rand.Range(-Strays, Strays), Rand.Range(-Strays, Strays), 0) * Direction;
        var tracer = ++shots % TracerEvery == 0;
        LXNet.TellShot(from, way, kind.Gun!, tracer);
        Show(from, way, kind.Gun!, tracer);
        var hits = Physics.Ray(from, way, Reach, out var hit, LXLayers.Solid, fits: hit => !Own(hit)
            && (kind.Shell == 0 || hit.Distance > TooNear));
        if (!hits) return;
        if (kind.Shell > 0)
        {
            LXCar.Of(hit.Collider)?.Harm.Damage(kind.Energy / 400, gunner);
            LXCombat.Detonate(hit.Point - way * BeforeWall, gunner ? gunner!.Body : null, kind.Shell, with: kind.Name);
        }
        else if (LXShotQuery.ZoneOf(hit.Collider) is { } part)
            LXCombat.Strike(gunner ? gunner!.Body : null, part, hit.Point, hit.Normal, way, kind.Energy, exits: true, kind.Name);
        else
        {
            LXCar.Of(hit.Collider)?.Harm.Damage(LXHarm.OfBullet(kind.Energy), gunner);
            LXCombat.SurfaceHit(hit, way, sound: true);
        }
    }

    /// <summary>Its own hull, and who sits in it.</summary>
    bool Own(in Hit hit) => LXCar.Of(hit.Collider) == car
        || (LXShotQuery.ZoneOf(hit.Collider) is { } part
        && Array.Exists(car.Seats, seat => seat.Rider && seat.Rider!.Body.Body == part.Owner));

    /// <summary>What one sees and hears of a shot, on whatever machine; its case falls beside the gun.</summary>
    internal static void Show(Vector3 muzzle, Vector3 direction, LXWeaponDef weapon, bool tracer)
    {
        var from = LXCar.Cars.Find(car => car && car.Turret is { } turret && Vector3.Distance(turret.Muzzle, muzzle) < 3);
        LXGunSounds.Shot(muzzle, weapon, from?.Rider(LXCar.Gunner));
        LXVfx.Muzzle(muzzle, direction, weapon);
        if (tracer) LXVfx.Tracer(muzzle, direction * weapon.MuzzleVelocity, weapon);
        if (from?.Turret is { } gun)
            LXCasings.Eject(gun.Grip + direction * 0.4f, gun.pitch, from.Body ? from.Body.Velocity : default, weapon);
    }
}
