namespace Lorvex;

/// <summary>Hands for the bots until soldiers have their own: goes when LXBrain.Shooting.cs and LXBrain.Throwing.cs come.</summary>
public sealed partial class LXBrain
{
    public const float PickupReach = 0.5f;

    double reloadUntil, nextShot, burstRestUntil;
    int burstLeft;

    static bool Switching => false;

    void ThrowGrenade(Vector3 at, bool human)
    {
        if (Body.BeginThrow(at, (hand, _) => LXGrenade.Throw(Body, false, hand, Quaternion.Identity, (at - hand).Normalised * 12 + Vector3.UnitY * 4))) Grenades--;
    }

    void Reload()
    {
        if (Reloading || Body.Rifle is not { } weapon) return;
        var seconds = weapon.Def.ReloadFor(weapon.Loaded);
        reloadUntil = Time.Now + seconds;
        weapon.BeginReload(seconds);
        weapon.Refill();
    }

    static void RestOn(Vector3 way, ref LXOrders orders) { }

    void Shoot(Vector3 aim)
    {
        if (Body.Rifle is not { Held: true } weapon || Reloading || Time.Now < nextShot) return;
        if (weapon.Loaded == 0)
        {
            Reload();
            return;
        }
        var (muzzle, def) = (weapon.Muzzle, weapon.Def);
        var distance = MathF.Max(Vector3.Distance(aim, muzzle), 0.01f);
        var (toAim, off) = ((aim - muzzle) / distance, Vectors.Angle(weapon.Bore, aim - muzzle));
        if (burstLeft == 0)
        {
            if (Time.Now < burstRestUntil || FirstShotWait || off > MathF.Max(MathF.Atan(0.45f / distance) * Angles.ToDegrees, 3)) return;
            burstLeft = BurstFor(def);
        }
        var friend = FriendInLine(muzzle, toAim, distance);
        if (friend || off > 18 || WallInLine(muzzle, toAim, distance))
        {
            burstLeft = 0;
            if (friend) burstRestUntil = Time.Now + 0.4;
            return;
        }
        LXCombat.Report(muzzle, def, Body);
        LXWeapons.Shot(Body, muzzle, weapon.Bore, def, false, Body.Body.PelvisVelocity);
        LXVfx.Muzzle(muzzle, weapon.Bore, def, false);
        weapon.Fired(1);
        LastShotTime = Time.Now;
        nextShot = Time.Now + def.Interval;
        if (--burstLeft == 0) burstRestUntil = Time.Now + OffPause * Range(0.35f, 0.9f) * (1 + Suppression);
    }
}
