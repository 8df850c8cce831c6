namespace Lorvex;

/// <summary>
/// Bullets and splinters on their way. Each falls and slows down in short steps of its own, whatever the frame rate, and after
/// each step looks what it met (LXBullets.Hits.cs). They fly where soldiers are simulated: on clients there are none.
/// </summary>
public static partial class LXBullets
{
    sealed class Bullet
    {
        public Vector3 Pos, Vel, Origin;

        /// <summary>Over each metre it loses this share of its speed.</summary>
        public float Drag;

        /// <summary>Kilograms.</summary>
        public float Mass;

        /// <summary>Seconds.</summary>
        public float Age;

        public LXSoldierBody? Shooter;

        /// <summary>The part it struck last.</summary>
        public LXBone? Last;

        /// <summary>What it has just come out of.</summary>
        public Collider? Pierced;

        /// <summary>From an explosion, not from a barrel.</summary>
        public bool Shard;

        /// <summary>Metres from its way within which a drone falls, and whether one has.</summary>
        public float DroneReach;

        public bool DroneHit;

        /// <summary>What it came from, as the dead read it.</summary>
        public string With = "";

        public bool Done;

        /// <summary>What it ended in, a part or a collider; none: it just became slow.</summary>
        public Component? End;

        /// <summary>It passed close beside that part, and counts.</summary>
        public bool Beside;
    }

    /// <summary>Longest step, in seconds.</summary>
    const float StepSeconds = 1 / 120f;

    // Where it is given up: too old (seconds), too deep (metres), too slow (metres a second).
    const float Oldest = 4;
    const float Deepest = -60;
    const float Slowest = 80;

    // Metres at which sights are right, unless somebody knows his distance.
    const float UsualZero = 100;
    const float NearestZero = 5;
    const float FarthestZero = 900;

    /// <summary>Metres to the target of the next bullet, for who knows it; 0: the usual. It holds for one bullet.</summary>
    public static float NextZero
    {
        get => Now.NextZero;
        set => Now.NextZero = value;
    }

    sealed partial class Memory
    {
        public float NextZero;

        public readonly List<Bullet> Flying = [];
        public readonly Stack<Bullet> Pool = [];
    }

    static Memory Now => Scenes.Own<Memory>();

    /// <summary>How many are on their way.</summary>
    public static int Flying => Now.Flying.Count;

    /// <summary>Where a bullet came from, where it ended, and in what.</summary>
    public static event Action<Vector3, Vector3, string>? Ended;

    static Bullet Take(LXSoldierBody? shooter, Vector3 from, Vector3 velocity)
    {
        var now = Now;
        if (!now.Pool.TryPop(out var bullet)) bullet = new Bullet();
        bullet.Origin = bullet.Pos = from;
        bullet.Vel = velocity;
        bullet.Shooter = shooter;
        bullet.Age = 0;
        bullet.Done = false;
        bullet.Shard = false;
        bullet.DroneHit = false;
        bullet.Beside = false;
        now.Flying.Add(bullet);
        return bullet;
    }

    /// <summary>
    /// One bullet. The barrel points a little above the line of sight, so that it meets that line again at the zero distance.
    /// </summary>
    public static void Fire(LXSoldierBody? shooter, Vector3 muzzle, Vector3 direction, LXWeaponDef weapon, Vector3 inherit = default)
    {
        if (!LXCombat.Instance) return;
        var speed = MathF.Max(weapon.MuzzleVelocity, 50);
        var now = Now;
        var zero = now.NextZero > 1 ? Math.Clamp(now.NextZero, NearestZero, FarthestZero) : UsualZero;
        now.NextZero = 0;
        var time = zero / speed;
        var drop = -0.5f * Physics.Gravity.Y * time * time * (1 + 0.5f * weapon.Drag * speed * time);
        var launch = (direction.Normalised + Vector3.UnitY * (drop / zero)).Normalised;

        var bullet = Take(shooter, muzzle, inherit + launch * speed);
        bullet.Drag = weapon.Drag;
        bullet.Mass = weapon.BulletMass;
        bullet.With = weapon.Name;
        bullet.DroneReach = LXWeapons.IsShotgun(weapon) ? PelletReach : DroneReach;
        if (!Engine.Headless) Notice(muzzle, direction.Normalised, speed, own: shooter && shooter!.Brain == LXHealth.Me);
    }

    /// <summary>Metres that a bullet is followed ahead of its flight, for the ears and nerves of whom it passes.</summary>
    const float Noticed = 900;

    /// <summary>It frightens up to where it strikes: also who lies behind the bank that stops it.</summary>
    static void Notice(Vector3 muzzle, Vector3 way, float speed, bool own)
    {
        var end = Physics.Ray(muzzle, way, Noticed, out var hit, LXLayers.Solid) ? hit.Point : muzzle + way * Noticed;
        LXAudio.BulletPassed(muzzle, end, speed);
        LXSuppress.Shot(muzzle, end, own);
    }

    /// <summary>A splinter of an explosion: the lighter, the sooner it is slow.</summary>
    public static void Fragment(LXSoldierBody? thrower, Vector3 from, Vector3 direction, float speed, float mass, string with)
    {
        if (!LXCombat.Instance) return;
        var shard = Take(thrower, from, direction.Normalised * speed);
        shard.Drag = 0.018f / MathF.Pow(mass / 0.0005f, 0.33f);
        shard.Mass = mass;
        shard.Shard = true;
        shard.With = with;
        shard.DroneReach = LXDrone.Size;
    }

    internal static void Fly(float seconds)
    {
        if (seconds <= 0) return;
        var now = Now;
        for (var i = now.Flying.Count - 1; i >= 0; i--)
        {
            var bullet = now.Flying[i];
            for (var left = seconds; left > 1e-6f && !bullet.Done; left -= StepSeconds) Step(bullet, MathF.Min(left, StepSeconds));
            if (!bullet.Done) continue;
            // the last one takes its place: it has flown already
            now.Flying[i] = now.Flying[^1];
            now.Flying.RemoveAt(now.Flying.Count - 1);
            Finish(bullet);
        }
    }

    static void Step(Bullet bullet, float seconds)
    {
        var velocity = bullet.Vel * MathF.Exp(-bullet.Vel.Length() * bullet.Drag * seconds) + Physics.Gravity * seconds;
        bullet.Age += seconds;
        var from = bullet.Pos;
        var to = from + (bullet.Vel + velocity) * (0.5f * seconds);
        if (!Trace(bullet, from, to, ref velocity))
        {
            bullet.Pos = to;
            bullet.Done = bullet.Age > Oldest || to.Y < Deepest || velocity.Length() < Slowest;
        }
        bullet.Vel = velocity;
        MeetDrones(bullet, from);
        LXSquadField.Flown(from, bullet.Pos, bullet.Shooter ? bullet.Shooter!.Brain : null);
        if (!Engine.Headless) LXPanes.Crossed(from, bullet.Pos, sound: !bullet.Shard);
    }

    static void Finish(Bullet bullet)
    {
        if (!bullet.Shard)
        {
            LXCombat.Sense(bullet.Shooter, bullet.Origin, bullet.Pos);
            Ended?.Invoke(bullet.Origin, bullet.Pos, Where(bullet));
            if (LXShotLog.On && bullet.Shooter && bullet.Shooter.Played)
                LXShotLog.Ended(bullet.Shooter, Where(bullet), Vector3.Distance(bullet.Origin, bullet.Pos));
        }
        // the pool holds on to nobody
        bullet.Shooter = null;
        bullet.Last = null;
        bullet.Pierced = null;
        bullet.End = null;
        Now.Pool.Push(bullet);
    }

    static string Where(Bullet bullet) =>
        bullet.End is LXBone part ? $"in {part.Owner.Name} {part.Region}{(bullet.Beside ? " (large)" : "")}"
            : bullet.End ? "on " + bullet.End!.Name : "spent";
}
