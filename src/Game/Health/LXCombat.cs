namespace Lorvex;

/// <summary>Tells soldiers of shots and explosions around them.</summary>
public static class LXCombat
{
    /// <summary>The numbers travel over the network.</summary>
    public enum WeaponKind { Pistol, AK74, Rifle, Shotgun, Grenade }

    /// <summary>Are two soldiers on the same side? Until a battle says so, nobody is.</summary>
    public static Func<LXSoldierBody, LXSoldierBody, bool>? Friendly;

    /// <summary>A shot, where its muzzle was, or an explosion, and whose it was.</summary>
    public static event Action<Vector3, LXSoldierBody?>? ShotFired;

    /// <summary>Somebody's shot struck somebody.</summary>
    public static event Action<LXSoldierBody?, LXBone>? Hit;

    /// <summary>A shot is heard, by players and by soldiers.</summary>
    public static void Report(Vector3 muzzle, LXWeaponDef weapon, LXSoldierBody? shooter) => ShotFired?.Invoke(muzzle, shooter);

    public static void Strike(LXSoldierBody? shooter, LXBone? part, Vector3 point, Vector3 normal, Vector3 direction, float energy, bool exits)
    {
        if (part) Hit?.Invoke(shooter, part);
    }

    public static void Detonate(Vector3 centre, LXSoldierBody? thrower, float power) => Blow(centre, thrower, power);
    public static void Explode(Vector3 centre) => Blow(centre, null, 1);

    /// <summary>An explosion; power 1 is a hand grenade.</summary>
    public static void Blow(Vector3 centre, LXSoldierBody? thrower, float power)
    {
        LXBodyGuard.Blast(centre, power);
        foreach (var soldier in LXBrain.All)
        {
            if (!soldier.Body || !soldier.Body.Body) continue;
            var (body, chest) = (soldier.Body, soldier.Body.Body.Chest.Body.Position);
            var distance = Vector3.Distance(centre, chest);
            if (distance > 25 * power) continue;
            body.SenseShot(centre, centre);
            var way = chest - (centre + Vector3.UnitY * 0.1f);
            var cover = Physics.Ray(centre + Vector3.UnitY * 0.1f, way, way.Length(), out _, LXSoldierBody.GroundMask) ? 0.3f : 1;

            var strength = MathF.Pow(Math.Clamp(1 - distance / (4.5f * power), 0, 1), 1.8f) * cover;
            if (strength > 0.01f)
            {
                if (thrower && thrower != body) (body.LastAttacker, body.LastAttackTime) = (thrower, Time.Now);
                body.Blast(centre, 0.85f * strength);
            }
            Push(body.Body, centre, power, cover);
        }
    }

    /// <summary>Light parts are thrown farther than heavy ones, but nobody flies like a doll.</summary>
    static void Push(LXSkeleton body, Vector3 centre, float power, float cover)
    {
        var root = MathF.Sqrt(power);
        foreach (var part in body.Parts)
        {
            if (part.Lost) continue;
            var near = Math.Clamp(1 - Vector3.Distance(part.Shape.NearestPoint(centre), centre) / (3.5f * power), 0, 1);
            var speed = MathF.Min(cover * near * near * 1.8f * root * MathF.Pow(2.5f / MathF.Max(part.Body.Mass, 0.3f), 0.33f), 2.2f * root);
            if (speed > 0.01f) part.Body.AddForce((part.Body.WorldCenterOfMass - centre).Normalised * speed + Vector3.UnitY * (0.25f * speed), Platform.Push.Velocity);
        }
    }
}
