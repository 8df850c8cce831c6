namespace Lorvex;

// What others call of shots, blasts, effects and wounds, while the classes behind it are being built: nothing happens yet.

public static partial class LXBullets
{
    /// <summary>Metres to the target of the next bullet, for who knows it; 0: the usual. It holds for one bullet.</summary>
    public static float NextZero;

    public static void Fire(LXSoldierBody? shooter, Vector3 muzzle, Vector3 direction, LXWeaponDef weapon, bool tracer = false, Vector3 inherit = default)
    {
    }

    public static void Fragment(LXSoldierBody? thrower, Vector3 from, Vector3 direction, float speed, float mass)
    {
    }
}

/// <summary>Whom did a ray hit?</summary>
public static class LXShotQuery
{
    /// <summary>The soldier's part that a collider belongs to; none for everything else.</summary>
    public static LXBone? ZoneOf(Collider? collider) =>
        // the neck hangs on the chest
        !collider || collider.Node.Layer != LXSkeleton.Layer ? null : collider.Owner as LXBone ?? collider.Node.GetAbove<LXBone>();
}

/// <summary>Cases and empty magazines on the ground.</summary>
public static class LXCasings
{
    public static void Eject(Vector3 port, Node weapon, Vector3 inherit, LXWeaponDef? def = null)
    {
    }

    public static void DropMagazine(Node magazine, Vector3 inherit)
    {
    }
}

public sealed class LXGrenade : Component
{
    public bool Smoke;

    /// <summary>Live, from this hand.</summary>
    public static LXGrenade Throw(LXSoldierBody? thrower, bool smoke, Vector3 at, Quaternion rotation, Vector3 velocity) => new Node("RGD-5 grenade") { Position = at }.Add<LXGrenade>();

    public static Node Model(Node parent, bool pin) => new("grenade", parent);
    public static Node SmokeModel(Node parent, bool pin) => new("smoke grenade", parent);
}

public sealed class LXRocket : Component
{
    public static LXRocket Fire(LXSoldierBody? shooter, LXWeaponKit? kit, Vector3 at, Vector3 direction, Vector3 inherit = default) => new Node("PG-7V rocket") { Position = at }.Add<LXRocket>();

    /// <summary>A client's copy: it flies, and harms nobody.</summary>
    public static LXRocket? FireVisual(LXWeaponKit? kit, Vector3 at, Vector3 direction) => null;

    /// <summary>Where to point the tube to hit a place; false when it is out of reach.</summary>
    public static bool Solve(Vector3 from, Vector3 to, out Vector3 direction, out float time)
    {
        (direction, time) = ((to - from).Normalised, 0);
        return false;
    }

    /// <summary>Flash, smoke behind the tube and sound of a launch.</summary>
    public static void LaunchEffects(Vector3 muzzle, Vector3 direction, LXWeaponDef weapon)
    {
    }
}

public static class LXSmoke
{
    /// <summary>Does a smoke cloud hide one point from the other?</summary>
    public static bool Blocks(Vector3 from, Vector3 to) => false;
}

public static class LXMortar
{
    /// <summary>So many shells around a point.</summary>
    public static void Call(Vector3 aim, int rounds)
    {
    }
}

public static partial class LXVfx
{
    public static void Muzzle(Vector3 muzzle, Vector3 direction, LXWeaponDef weapon, bool silenced = false)
    {
    }

    public static void Impact(in Hit hit, Vector3 direction, bool sound = true)
    {
    }

    public static void Explosion(Vector3 at, float scale)
    {
    }

    /// <summary>A tracer on its way, as it is seen from anywhere.</summary>
    public static void Tracer(Vector3 muzzle, Vector3 velocity, LXWeaponDef weapon)
    {
    }
}

/// <summary>Which clips belong to which weapon.</summary>
public static class LXGunSounds
{
    public static SoundClip? ShotOf(LXWeaponDef weapon, bool silenced = false) => null;
    public static SoundClip? ReloadOf(LXWeaponDef weapon) => null;
    public static float PitchOf(LXWeaponDef weapon, bool silenced = false) => 1;
}
