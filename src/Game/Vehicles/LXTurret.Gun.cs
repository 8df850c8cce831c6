namespace Lorvex;

/// <summary>The gun shoots: it follows its gunner's eye as heavily as it is, fires its belt, and pauses for the next one.</summary>
public sealed partial class LXTurret
{
    // Elevation is slower than traverse by this; degrees that a shot strays; metres it reaches.
    const float Elevating = 0.8f;
    const float Strays = 0.3f;
    const float Reach = 1500;

    // Metres: a shell doesn't burst on what is so near, and stops so far before a wall.
    const float TooNear = 1.5f;
    const float BeforeWall = 0.25f;

    /// <summary>Seconds for which the last word of a gunner counts.</summary>
    const double WordLasts = 0.6;

    /// <summary>How a shot shakes its gunner's view, for each joule: a tank's as much as a launcher's.</summary>
    const float Shakes = 0.7f / 20_000;

    Vector3? aim;
    bool trigger;
    double heardAt = double.MinValue, nextShot, reloadedAt, pullServed;

    public int Ammo { get; private set; }
    public bool Reloading => Time.Now < reloadedAt;

    /// <summary>The last round is out: its crew is heard at work, on every machine.</summary>
    void Reload()
    {
        reloadedAt = Time.Now + car.Kind.Reload;
        LXAudio.Foley(GripWorld, LXGunSounds.ReloadOf(car.Kind.Gun!));
    }

    /// <summary>The host's gun has so many left.</summary>
    internal void Hear(int rounds)
    {
        if (rounds == 0 && Ammo > 0) Reload();
        Ammo = rounds;
    }

    /// <summary>The gunner wants it to point there, and to fire.</summary>
    public void GunnerInput(Vector3 at, bool fire)
    {
        // nobody aims at the middle of the map: he hasn't said where
        aim = at.LengthSquared() > 1 ? at : null;
        trigger = fire;
        heardAt = Time.Now;
        car.LastUsed = Time.Now;
    }

    /// <summary>He pulled the trigger a moment ago, however shortly, and no shot has come of it.</summary>
    internal bool Owes(LXBrain gunner) => gunner.TriggerPulled > pullServed && Time.Now - gunner.TriggerPulled < Firing.PullSeconds;

    /// <summary>On the host, each frame.</summary>
    internal void Frame(float seconds)
    {
        var gunner = car.SeatBrain(LXCar.Gunner);
        trigger &= gunner && Time.Now - heardAt < WordLasts && !car.Wrecked;
        if (!gunner) aim = null;
        if (aim is { } there && !car.Wrecked) Follow(there, seconds);
        if (Ammo < 1 && !Reloading) Ammo = car.Kind.Magazine;
        if (!trigger || Ammo < 1 || Reloading || Time.Now < nextShot) return;
        nextShot = Firing.After(nextShot, 60 / MathF.Max(car.Kind.Gun!.Rpm, 60));
        pullServed = gunner!.TriggerPulled;
        if (--Ammo == 0) Reload();
        Shoot(gunner);
    }

    /// <summary>The short way round, no faster than it is built for.</summary>
    void Follow(Vector3 there, float seconds)
    {
        var way = car.Node.Rotation.Inverted * (there - TurretPivotWorld);
        var turn = Angles.Difference(Yaw, way.Heading);
        var step = car.Kind.Traverse * seconds;
        var up = Math.Clamp(-way.Pitch, car.Kind.MinPitch, car.Kind.MaxPitch);
        SetTurret(Angles.Difference(0, Yaw + Math.Clamp(turn, -step, step)), Smooth.Toward(Pitch, up, Elevating * step));
    }

    void Shoot(LXBrain? gunner)
    {
        var from = MuzzleWorld;
        var kind = car.Kind;
        var way = Rotations.Euler(Rand.Range(-Strays, Strays), Rand.Range(-Strays, Strays), 0) * GunDirWorld;
        LXNet.VehicleShot(from, way, kind.Gun!);
        Show(from, way, kind.Gun!);
        var hits = Physics.Ray(from, way, Reach, out var hit, LXLayers.Solid, fits: hit => !Own(hit)
            && (kind.Shell == 0 || hit.Distance > TooNear));
        Passes(from, hits ? hit.Point : from + way * Reach, kind.Gun!);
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
            LXCar.Of(hit.Collider)?.Harm.Damage(Harm.OfBullet(kind.Energy), gunner);
            LXCombat.SurfaceHit(hit, way, sound: true);
        }
    }

    /// <summary>Its own hull, and who sits in it.</summary>
    bool Own(in Hit hit) => LXCar.Of(hit.Collider) == car
        || (LXShotQuery.ZoneOf(hit.Collider) is { } part
        && Array.Exists(car.Seats, seat => seat.Rider && seat.Rider!.Body.Skeleton == part.Owner));

    /// <summary>What one sees and hears of a shot, on whatever machine.</summary>
    void Show(Vector3 muzzle, Vector3 direction, LXWeaponDef weapon)
    {
        LXGunSounds.Shot(muzzle, weapon);
        LXVfx.Muzzle(muzzle, direction, weapon);
        LXMountedFx.Shot(muzzle, direction, weapon);
        if (car.SeatBrain(LXCar.Gunner) is { } gunner
            && gunner == LXHealth.Me) LXBattle.Instance?.OnFoot.Eyes.Shake(muzzle, car.Kind.Energy * Shakes);
    }

    /// <summary>Whom it misses hears it, and ducks; panes break.</summary>
    static void Passes(Vector3 from, Vector3 to, LXWeaponDef weapon)
    {
        if (Engine.Headless) return;
        LXAudio.BulletPassed(from, to, weapon.MuzzleVelocity);
        LXSuppress.Shot(from, to, own: false);
        LXPanes.Crossed(from, to);
    }

    /// <summary>
    /// Metres that a copy may be from where the host's gun was when it fired: he tells of a moving one early. On a bad line a car at full
    /// speed is shown 9 m behind, after a long frame twice as far.
    /// </summary>
    const float Astray = 25;

    /// <summary>On other machines: the host's gun has fired. What a shell does there he tells by itself, and whom it wounds, too.</summary>
    internal static void Hear(Vector3 muzzle, Vector3 direction, LXWeaponDef weapon)
    {
        var gun = (LXTurret?)null;
        var least = Astray;
        foreach (var car in LXCar.Cars)
            if (car && car.Kind.Gun == weapon && car.Turret is { } turret && Vector3.Distance(turret.MuzzleWorld, muzzle) is var away
                && away < least)
            {
                gun = turret;
                least = away;
            }
        if (gun == null) return;
        muzzle = gun.MuzzleWorld;
        gun.Show(muzzle, direction, weapon);
        var hits = Physics.Ray(muzzle, direction, Reach, out var hit, LXLayers.Solid, fits: hit => !gun.Own(hit));
        Passes(muzzle, hits ? hit.Point : muzzle + direction * Reach, weapon);
        if (!hits || gun.car.Kind.Shell > 0) return;
        if (LXShotQuery.ZoneOf(hit.Collider) is not { } part) LXCombat.SurfaceHit(hit, direction, sound: true);
        else if (part.Owner != LXNet.MySoldier?.Body.Skeleton)
            LXCombat.Strike(gun.car.SeatBrain(LXCar.Gunner)?.Body, part, hit.Point, hit.Normal, direction, gun.car.Kind.Energy, exits: true,
                gun.car.Kind.Name);
    }
}
