namespace Lorvex;

/// <summary>What a bullet meets: it wounds and flies on, goes through a plank, glances off a stone, or stays where it is.</summary>
public static partial class LXBullets
{
    public enum Stuff { Wood, Brick, Concrete, Earth }

    /// <summary>Joules that a metre of each stuff takes; nothing gets through earth.</summary>
    static readonly float[] resistance = [8000, 22000, 60000, float.PositiveInfinity];

    // Flatter than this, in degrees above the surface, a bullet may glance off; and how often it does at most.
    const float GlanceAngle = 12;
    const float GlanceChance = 0.6f;

    // Thinner than the first it counts as whole; thicker than the second nobody looks for its other side. Metres.
    const float LeastReach = 0.004f;
    const float DeepestLook = 0.6f;

    // Metres a second with which it must come out of a wall, and out of a body.
    const float LeastExit = 120;
    const float LeastBodyExit = 150;

    /// <summary>Seconds that a player's target was seen late: there his host looks for it too.</summary>
    const float Lag = 0.2f;

    /// <summary>Metres around a part in which a player's bullet counts, by region: screens and links are less exact than rifles.</summary>
    static readonly float[] softRadius = [0.15f, 0.26f, 0.22f, 0.09f, 0.09f, 0, 0.14f, 0.11f, 0];

    sealed partial class Memory
    {
        public readonly Hit[] Hits = new Hit[24];
    }

    /// <summary>How hard a blow is for who feels it: about 2 for a rifle bullet.</summary>
    public static float EnergyOf(float mass, float speed) => MathF.Pow(0.5f * mass * speed * speed / 486, 0.6f);

    /// <summary>Of what hits so hard.</summary>
    public static float JoulesOf(float energy) => 486 * MathF.Pow(energy, 1 / 0.6f);

    /// <summary>Metres that so many joules get through.</summary>
    public static float Reach(float joules, Stuff stuff) => joules / resistance[(int)stuff];

    public static Stuff Material(Collider collider) => collider is GroundCollider ? Stuff.Earth
        : Matter.StuffOf(collider.Name, collider.Get<VisibleComponent>()?.Material?.Name ?? "");

    /// <summary>
    /// The way of one step. True when the bullet ended, glanced off or went through something: it was then put where that left it.
    /// </summary>
    static bool Trace(Bullet bullet, Vector3 from, Vector3 to, ref Vector3 velocity)
    {
        var length = Vector3.Distance(from, to);
        if (length < 1e-5f) return false;
        var way = (to - from) / length;
        var now = Now;
        var count = Physics.RayAll(from, way, length, now.Hits, LXLayers.Solid);
        var speed = velocity.Length();

        if (!bullet.Shard && bullet.Shooter && bullet.Shooter.Played
            && NearMan(bullet, from, way, length, count) is (LXBone near, Vector3 at))
        {
            LXCombat.Strike(bullet.Shooter, near, at, -way, way, EnergyOf(bullet.Mass, speed), exits: false, bullet.With,
                fired: true);
            bullet.Beside = true;
            return End(bullet, at, near);
        }

        for (var i = 0; i < count; i++)
        {
            ref readonly var hit = ref now.Hits[i];
            if (Passed(bullet, hit)) continue;
            if (LXShotQuery.ZoneOf(hit.Collider) is { } part)
            {
                if (part == bullet.Last || IsOwn(bullet, part)) continue;
                // it breaks more in the trunk, and leaves with less
                var left = speed * (part.Region <= LXBodyPart.Pelvis ? 0.45f : 0.7f) - (bullet.Shard ? 220 : 60);
                LXCombat.Strike(bullet.Shooter, part, hit.Point, hit.Normal, way, EnergyOf(bullet.Mass, speed) * (bullet.Shard ? 0.9f : 1),
                    left > LeastBodyExit, bullet.With, fired: !bullet.Shard);
                bullet.Last = part;
                if (left <= LeastBodyExit) return End(bullet, hit.Point, part);
                speed = left;
                velocity = way * speed;
            }
            // pushed aside
            else if (IsLoose(hit)) hit.Body!.AddForceAt(way * MathF.Min(speed * bullet.Mass * 1.2f, 6), hit.Point, Push.Impulse);
            else return Meet(bullet, hit, way, speed, ref velocity);
        }
        bullet.Pierced = null;
        return false;
    }

    // Metres around a drone in which a bullet brings it down, and one pellet of many.
    const float DroneReach = 0.55f;
    const float PelletReach = 1.1f;

    /// <summary>What it has flown, up to whatever stopped it. It tears a rotor off one drone and flies on.</summary>
    static void MeetDrones(Bullet bullet, Vector3 from)
    {
        var by = bullet.Shooter ? bullet.Shooter!.Brain : null;
        if (bullet.DroneHit || LXDrone.Between(from, bullet.Pos, bullet.DroneReach, by) is not { } drone) return;
        bullet.DroneHit = true;
        drone.Shot(by);
    }

    static bool End(Bullet bullet, Vector3 at, Component what)
    {
        bullet.Pos = at;
        bullet.Done = true;
        bullet.End = what;
        return true;
    }

    /// <summary>What it has just come through stops it no more, until it has flown on freely.</summary>
    static bool Passed(Bullet bullet, in Hit hit) => hit.Collider == bullet.Pierced;

    /// <summary>It leaves from among his own hands.</summary>
    static bool IsOwn(Bullet bullet, LXBone part) => bullet.Shooter && part.Owner == bullet.Shooter.Skeleton && bullet.Age < 0.05f;

    static bool IsLoose(in Hit hit) => hit.Node.Layer != 0 && hit.Body is { Kinematic: false };

    /// <summary>A wall does, and a vehicle; not the rifle in his own hands.</summary>
    static bool Protects(in Hit hit) => hit.Body is null || hit.Node.GetAbove<LXCar>();

    /// <summary>Something solid. Always true: it glances off, comes out behind, or ends.</summary>
    static bool Meet(Bullet bullet, in Hit hit, Vector3 way, float speed, ref Vector3 velocity)
    {
        (hit.Owner as IStrikable ?? hit.Node.GetAbove<IStrikable>())?.Struck(hit, way,
            EnergyOf(bullet.Mass, speed) * (bullet.Shard ? 0.5f : 1), bullet.Shooter);
        var stuff = Material(hit.Collider);

        var flat = 1 - (90 - Vectors.Angle(-way, hit.Normal)) / GlanceAngle;
        if (stuff != Stuff.Wood && flat > 0 && Rand.Value < GlanceChance * flat * (bullet.Shard ? 0.4f : 1))
        {
            var away = Vector3.Reflect(way, hit.Normal) + hit.Normal * Rand.Range(0.02f, 0.12f) + Rand.InSphere * 0.06f;
            velocity = away.Normalised * speed * (0.35f + 0.35f * MathF.Min(flat, 1));
            bullet.Last = null;
            bullet.Pos = hit.Point + hit.Normal * 0.01f;
            LXCombat.SurfaceHit(hit, way, sound: !bullet.Shard);
            return true;
        }

        // splinters come by the hundred: some of them are shown
        if (!bullet.Shard || Rand.Value < 0.3f) LXCombat.SurfaceHit(hit, way, sound: !bullet.Shard);
        if (bullet.Shard || !Pierce(hit.Collider, hit.Point, way, speed, bullet.Mass, stuff, out var exit, out var left))
            return End(bullet, hit.Point, hit.Collider);

        velocity = way * left;
        bullet.Pierced = hit.Collider;
        bullet.Pos = exit.Point + way * 0.01f;
        LXCombat.SurfaceHit(exit, -way, sound: false);
        return true;
    }

    /// <summary>Looks back from as deep as it could get: is there the other side?</summary>
    public static bool Pierce(Collider collider, Vector3 entry, Vector3 way, float speed, float mass, Stuff stuff,
        out Hit exit, out float exitSpeed)
    {
        exit = default;
        exitSpeed = 0;
        var reach = Reach(0.5f * mass * speed * speed, stuff);
        if (reach < LeastReach) return false;
        var look = MathF.Min(reach, DeepestLook) + 0.02f;
        if (!collider.Ray(entry + way * look, -way, look, out exit)) return false;
        var thick = look - exit.Distance;
        if (thick > reach) return false;
        exitSpeed = 0.92f * speed * MathF.Sqrt(1 - thick / reach);
        return exitSpeed > LeastExit;
    }

    // ---- players' bullets ----

    /// <summary>Somebody close beside the way, before anything solid; nobody when the ray itself meets a part first.</summary>
    static (LXBone, Vector3)? NearMan(Bullet bullet, Vector3 from, Vector3 way, float length, int count)
    {
        var open = length;
        var struck = float.MaxValue;
        var now = Now;
        for (var i = count - 1; i >= 0; i--)
            if (LXShotQuery.ZoneOf(now.Hits[i].Collider) is { } part)
            {
                if (part != bullet.Last && !IsOwn(bullet, part)) struck = now.Hits[i].Distance;
            }
            else if (!Passed(bullet, now.Hits[i]) && !IsLoose(now.Hits[i])) open = now.Hits[i].Distance;

        var lag = LXNet.IsHost && bullet.Shooter!.Brain != LXBattle.Instance?.OnFoot.Soldier ? Lag : 0;
        return SoftHit(bullet, from, way, open, lag) is { Part: { } near } found && found.Distance <= struck
            ? (near, from + way * found.Distance) : null;
    }

    /// <summary>Metres by which a look beside a bullet begins before what stopped it: else it would begin in that.</summary>
    const float BeforeSurface = 0.02f;

    /// <summary>
    /// The first part that the way passes as close as its region allows, now or a moment ago. A wall between the two protects: also the
    /// one that stopped the bullet, against which he may lean.
    /// </summary>
    static (LXBone? Part, float Distance) SoftHit(Bullet bullet, Vector3 from, Vector3 way, float reach, float lag)
    {
        var best = (LXBone?)null;
        var distance = float.MaxValue;
        if (reach <= 0) return (best, distance);
        var middle = from + way * (reach / 2);
        var around = reach / 2 + 2.5f;
        foreach (var soldier in LXBrain.All)
        {
            if (!soldier.Alive || soldier.Body == bullet.Shooter || Vector3.DistanceSquared(soldier.Here, middle) > around * around
                || LXCar.Shelters(soldier)) continue;
            var before = soldier.Body.Skeleton.PelvisVelocity * -lag;
            foreach (var part in soldier.Body.Skeleton.Parts)
            {
                if (part.Lost || part == bullet.Last) continue;
                var radius = softRadius[(int)part.Region];
                Test(part, part.Node.Position, radius);
                if (lag > 0) Test(part, part.Node.Position + before, radius);
            }
        }
        return (best, distance);

        void Test(LXBone part, Vector3 place, float radius)
        {
            var along = Math.Clamp(Vector3.Dot(way, place - from), 0, reach);
            if (along >= distance || Vector3.DistanceSquared(place, from + way * along) > radius * radius) return;
            var beside = from + way * MathF.Max(along - BeforeSurface, 0);
            if (Physics.Ray(beside, place - beside, Vector3.Distance(place, beside), out _, LXLayers.Ground,
                fits: static hit => Protects(hit))) return;
            best = part;
            distance = along;
        }
    }
}
