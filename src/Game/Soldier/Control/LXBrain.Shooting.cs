namespace Lorvex;

/// <summary>A shot, by a player or a bot: both go the same way to the bullets.</summary>
public sealed partial class LXBrain
{
    /// <summary>Degrees between barrel and target within which a bot begins a burst and goes on with it, and a player fires.</summary>
    const float BurstBegins = 3, BurstGoesOn = 18, PlayerAims = 35;

    /// <summary>Seconds between two bursts.</summary>
    static readonly Between burstPause = new(0.35f, 0.9f);

    /// <summary>How long a pull of the trigger waits for the weapon to be ready.</summary>
    const double PullSeconds = 0.35;

    /// <summary>Through his own sights a player shoots so much closer together.</summary>
    const float SightedSpread = 0.3f;

    /// <summary>Metres between the muzzle and what he looks at, when he stands right before it.</summary>
    const float AtWall = 1.2f;

    double nextShot, burstRestUntil, pullServed = -10;
    int burstLeft;

    /// <summary>A player's finger: it holds down an automatic, of others each pull fires one shot.</summary>
    void PullTrigger(Vector3 aim)
    {
        var weapon = Body.Rifle!.Def;
        var held = weapon.Auto && (!SemiAuto || !weapon.Semi) && Input.Fire;
        if (!held && (TriggerPulled <= pullServed || Time.Now - TriggerPulled >= PullSeconds)) return;
        var before = LastShotTime;
        Shoot(aim);
        // a tap on an automatic is one shot too, not another one after the finger is off
        if (LastShotTime != before) pullServed = TriggerPulled;
    }

    void Shoot(Vector3 aim)
    {
        StopLoading();
        if (!LXCombat.Instance || !Body.Armed || Reloading || Time.Now < nextShot) return;
        var weapon = Body.Rifle!;
        if (weapon.Launcher)
        {
            if (PlayerControlled) FireRocket(weapon, aim);
            return;
        }
        if (weapon.Loaded == 0)
        {
            Reload();
            return;
        }

        var (muzzle, def) = (weapon.Muzzle, weapon.Def);
        var distance = MathF.Max(Vector3.Distance(aim, muzzle), 0.01f);
        // with the muzzle at a wall he looks at a point behind it: the shot goes where the barrel points
        var pressed = PlayerControlled && distance < AtWall && Vector3.Dot(aim - muzzle, weapon.Bore) < 0;
        var toAim = pressed ? weapon.Bore : (aim - muzzle) / distance;
        var sighted = PlayerControlled && Input.Aim && Input.FirstPerson;
        var axis = sighted ? weapon.SightLine : weapon.Bore;
        var off = Vectors.Angle(axis, toAim);
        if (PlayerControlled ? off > PlayerAims : !GoesOn(def, muzzle, toAim, distance, off)) return;

        // where it goes: a little beside the line, and a bot holds over for the drop
        var (spread, chance) = (MathF.Tan(def.Dispersion / 120 * Angles.ToRadians) * (sighted ? SightedSpread : 1), Rand.InDisc);
        var right = Vector3.Cross(Vector3.UnitY, axis).Normalised;
        var scatter = (right * chance.X + Vector3.Cross(axis, right) * chance.Y) * spread;
        var direction = ((PlayerControlled ? toAim : axis) + scatter).Normalised;
        if (!PlayerControlled)
        {
            var range = MathF.Max(distance, 10);
            direction = Rotations.Around(right, -MathF.Atan(def.Drop(range) / range) * Angles.ToDegrees) * direction;
        }

        LXCombat.Report(muzzle, def, Body);
        var tracer = weapon.NextIsTracer;
        var from = Origin(muzzle, aim, scatter, ref direction);
        if (PlayerControlled) LXBullets.NextZero = Vector3.Distance(aim, from);
        LXWeapons.Shot(Body, from, direction, def, tracer, Body.Body.PelvisVelocity);
        LXNet.ShotFired(this, from, direction);
        LXNet.TellShot(Body, muzzle, direction, def, tracer);
        ShowShot(weapon, muzzle, direction);
        LastShotTime = Time.Now;
        nextShot = Time.Now + def.Interval * (PlayerControlled ? 1 : Range(1, 1.1f));
        if (PlayerControlled) return;

        if (--burstLeft <= 0) burstRestUntil = Time.Now + OffPause * Range(burstPause.Least, burstPause.Most) * (1 + Suppression);
        if (weapon.Loaded == 0) Reload();
    }

    /// <summary>May a bot fire this round of a burst, or begin one?</summary>
    bool GoesOn(LXWeaponDef weapon, Vector3 muzzle, Vector3 toAim, float distance, float off)
    {
        // at close range anywhere on the man will do
        var near = MathF.Max(MathF.Atan(0.45f / MathF.Max(distance, 1)) * Angles.ToDegrees, BurstBegins);
        if (burstLeft > 0 ? off > BurstGoesOn : Time.Now < burstRestUntil || FirstShotWait || off > near)
        {
            burstLeft = 0;
            return false;
        }
        if (FriendInLine(muzzle, toAim, distance)) (burstLeft, burstRestUntil) = (0, Time.Now + 0.4);
        else if (WallInLine(muzzle, toAim, distance)) burstLeft = 0;
        else
        {
            if (burstLeft == 0) burstLeft = BurstFor(weapon);
            return true;
        }
        return false;
    }

    /// <summary>
    /// Where the bullet begins: at the muzzle; at a player's eye when his muzzle looks into the wall that he sees over; never
    /// beyond a wall that his head is behind.
    /// </summary>
    Vector3 Origin(Vector3 muzzle, Vector3 aim, Vector3 scatter, ref Vector3 direction)
    {
        var (from, head) = (muzzle, Body.Body.Head.Body.Position);
        if (PlayerControlled)
        {
            var eye = head + Vector3.UnitY * 0.05f;
            // what a client reports is believed as far as his neck reaches
            if (Time.Now - ViewEyeAt < 0.5 && ViewEye.Y - eye.Y < 0.12f && Vector3.Distance(ViewEye, eye) < 0.45f) eye = ViewEye;
            var reach = Math.Clamp(Vector3.Distance(aim, muzzle) - 1, 1.5f, 15);
            if (MuzzleBlocked(muzzle, direction, reach) && !MuzzleBlocked(eye, aim - eye, reach))
            {
                direction = ((aim - eye).Normalised + scatter).Normalised;
                from = eye + direction * 0.25f;
            }
        }
        var out_ = from - head;
        return out_.Length() > 0.02f && MuzzleBlocked(head, out_, out_.Length()) ? head : from;
    }

    /// <summary>Something is there that is neither a soldier nor his own.</summary>
    bool MuzzleBlocked(Vector3 from, Vector3 direction, float reach) =>
        Physics.Ray(from, direction, reach, out _, LXSoldierBody.GroundMask, fits: hit => !hit.Node.IsWithin(Node));

    internal void ShowShot(LXGun weapon, Vector3 muzzle, Vector3 direction)
    {
        ShowFire(weapon, LXMods.SoundDef(weapon.Def, Body), muzzle, direction);
        weapon.Fired(1);
        var kick = weapon.Def.Recoil * 0.55f;
        Body.Body.Hands[1].Body.AddForce(kick * (0.7f * Vector3.UnitY - 1.2f * weapon.Bore), Push.Impulse);
        Body.Body.Chest.Body.AddForce(-0.4f * kick * weapon.Bore, Push.Impulse);
    }

    /// <summary>Fire at the muzzle, and the case that it throws out.</summary>
    /// <param name="looks">As <see cref="LXMods.SoundDef"/> says.</param>
    internal void ShowFire(LXGun weapon, LXWeaponDef looks, Vector3 muzzle, Vector3 direction)
    {
        var (flash, way) = LXVaskView.FlashPoint(weapon, out var seen, out var ahead) ? (seen, ahead) : (muzzle, direction);
        // a cloud from every shot would hide from him what he shoots at
        LXVfx.Muzzle(flash, way, looks, smokes: !LXVaskView.Owns(weapon) || weapon.ShotsFired % 4 == 0);
        LXCasings.Eject(weapon.EjectionPort, weapon.Node, Body.Body.PelvisVelocity, weapon.Def);
    }

    // ---- rockets ----

    /// <summary>Farther than this nobody aims a rocket, in metres; through the sights it is set to the second distance.</summary>
    const float RocketReach = 320;

    internal const float RocketSight = 150;

    void FireRocket(LXGun tube, Vector3 aim)
    {
        if (tube != Launcher) return;
        if (tube.Loaded < 1)
        {
            if (Rockets < 1) Notice("No RPG grenades left");
            else Reload();
            return;
        }
        var (from, bore) = (tube.GrenadeSeat, tube.Bore);
        Vector3 direction;
        if (Input.Aim && Input.FirstPerson)
        {
            var line = tube.SightLine;
            var flat = line.Flat.LengthSquared() > 0.01f ? line.Flat.Normalised : Body.Body.Chest.Node.Forward.Flat.Normalised;
            var lift = LXRocket.Solve(from, from + flat * RocketSight, out var way, out _)
                ? MathF.Asin(Math.Clamp(way.Y, -1, 1)) * Angles.ToDegrees : 0;
            direction = Rotations.Around(Vector3.Cross(Vector3.UnitY, flat), -lift) * line;
        }
        else
        {
            var far = (aim - from).Flat.Length();
            if (far > RocketReach) aim = from + (aim - from) * (RocketReach / far);
            if (LXRocket.Solve(from, aim, out direction, out _) && Vectors.Angle(direction, bore) <= 25) { }
            else if (Vectors.Angle(bore, aim - from) > PlayerAims) return;
            else direction = bore;
        }
        var (spread, chance) = (MathF.Tan(tube.Def.Dispersion / 120 * Angles.ToRadians), Rand.InDisc);
        var right = Vector3.Cross(Vector3.UnitY, direction).Normalised;
        direction = (direction + spread * (chance.X * right + chance.Y * Vector3.Cross(direction, right))).Normalised;

        LXRocket.Fire(Body, tube.Kit, from, direction, Body.Body.PelvisVelocity);
        LXCombat.Report(tube.Muzzle, tube.Def, Body);
        LXRocket.LaunchEffects(tube.Muzzle, direction, tube.Def);
        LXNet.TellShot(Body, tube.Muzzle, direction, tube.Def, tracer: false);
        tube.Fired(1);
        LXBattle.Instance?.Shake(tube.Muzzle, 0.7f);
        Body.Body.Chest.Body.AddForce(-18 * bore, Push.Impulse);
        LastShotTime = Time.Now;
        nextShot = Time.Now + 1;
    }

    // ---- a weapon that lies on something ----

    double nextRestLook, lastRestSeen = -100;
    bool restFound, restingByHand;
    Vector3 restSeen;

    /// <summary>He looks for a support before him, and lowers himself until the weapon lies on it.</summary>
    void RestOn(Vector3 way, ref LXOrders orders)
    {
        if (Body.Rifle is not { Held: true, Pistol: false } weapon) return;
        if (Time.Now >= nextRestLook)
        {
            nextRestLook = Time.Now + (PlayerControlled ? 0.1 : 0.4);
            restFound = LXGun.FindRest(Shoulder, way, Body.GroundHeight, out restSeen);
        }
        if (restFound)
        {
            lastRestSeen = Time.Now;
            weapon.Rest(restSeen);
            orders.Crouch = Math.Clamp((Body.GroundHeight + 1.42f - (restSeen.Y + 0.12f)) / 0.3f, 0, 1);
        }
        else if (PlayerControlled) restingByHand = Time.Now - lastRestSeen < 0.4;
    }

    Vector3 Shoulder => Body.Body.Chest.Body.Position + Vector3.UnitY * 0.17f;
}
