using static Lorvex.LXBrain;

namespace Lorvex;

/// <summary>
/// What a soldier sees. Nobody is noticed at once: whoever is in view becomes clearer with every look, sooner when he is
/// near, runs or shoots, later in fog or when only his head shows. Players look too, for their side.
/// </summary>
public sealed partial class Eyes(LXBrain self) : Faculty(self)
{
    // From this on somebody is noticed; once he was, he stays at Spotted while in view.
    const float Noticed = 1;
    const float Spotted = 1.5f;

    /// <summary>Nobody takes in more people at a glance.</summary>
    const int MostSeen = 8;

    /// <summary>Seconds in which the eyes stay on an enemy who was just seen, wherever the head looks.</summary>
    const double FreshSeconds = 2;

    /// <summary>Metres in which somebody is noticed even behind one's back.</summary>
    const float ElbowRange = 4;

    LXBrain? enemy;

    /// <summary>When he last saw the enemy he is after, and since when he is after him.</summary>
    public double SeenTime { get; private set; } = -100;
    public double TargetSince { get; private set; } = -100;

    public Vector3 SeenPlace { get; private set; }

    /// <summary>What of him was seen last: 0 only his head, 1 his chest, 2 only his hips.</summary>
    public int SeenPart { get; private set; } = 1;

    double nextLook;
    readonly Dictionary<LXBrain, float> spotting = [];

    /// <summary>What hid somebody at the last look mostly hides him still: it is asked first.</summary>
    readonly Dictionary<LXBrain, Collider> hiders = [];

    // ---- what others ask ----

    public LXBrain? Enemy => enemy ? enemy : null;

    public bool EnemyVisible => enemy && Time.Now - SeenTime < 0.35;
    public bool EnemyKnown => enemy is { Alive: true } && enemy && Time.Now - SeenTime < 8;
    public float EnemyRange => (SeenPlace - Here).Flat.Length();

    /// <summary>A surrendered bot is no enemy any more; a surrendered player still is.</summary>
    public bool Hostile(LXBrain? other) =>
        other != null && other.Team != Self.Team && other && other.Alive && !other.HandsRaised;

    public bool Sees(LXBrain other) => other.Alive && CanSee(Body.Skeleton.Head.Rigid.Position, other, out _);

    /// <summary>He has made him out by now, whether he goes after him or not.</summary>
    public bool HasNoticed(LXBrain other) => spotting.GetValueOrDefault(other) >= Noticed;

    /// <summary>Whoever it was, he is gone.</summary>
    public void Forget()
    {
        enemy = null;
        SeenTime = -100;
    }

    // ---- one look ----

    public void Perceive()
    {
        if (Time.Now < nextLook) return;
        var since = Range(0.2f, 0.3f);
        nextLook = Time.Now + since;

        var eye = Body.Skeleton.Head.Rigid.Position;
        // who serves a gun looks along it
        var facing = (Self.Seated && LXCar.CarOf(Self) is { Turret: { } gun } car && car.SeatBrain(LXCar.Gunner) == Self
            ? gun.GunDirWorld : Body.Skeleton.Head.Node.Forward).Flat;
        if (facing.LengthSquared() < 0.01f) facing = Body.Skeleton.Chest.Node.Forward.Flat;
        var known = Now.Intel[Self.Side];

        var seen = 0;
        var best = (LXBrain?)null;
        var bestScore = float.MaxValue;
        var bestPart = 1;
        foreach (var other in All)
        {
            if (!Hostile(other))
            {
                if (spotting.Count > 0) spotting.Remove(other);
                if (hiders.Count > 0) hiders.Remove(other);
                continue;
            }
            var way = other.Body.Skeleton.Chest.Rigid.Position - eye;
            var distance = way.Length();
            var fresh = other == enemy && Time.Now - SeenTime < FreshSeconds;
            var angle = Vectors.Angle(facing, way.Flat);
            var inView = distance < Skill.SightRange && (fresh || angle < Skill.FieldOfView / 2 || distance < ElbowRange);
            var clear = spotting.GetValueOrDefault(other);

            if (seen >= MostSeen || !inView || !CanSee(eye, other, out var part))
            {
                clear -= 0.3f * since;
                if (clear > 0) spotting[other] = MathF.Min(clear, 0.99f);
                else spotting.Remove(other);
                continue;
            }
            seen++;
            if (!fresh && clear < Noticed)
            {
                clear += since * SpottingRate(other, distance, angle, part, known);
                spotting[other] = clear;
                if (clear < Noticed) continue;
            }
            spotting[other] = Spotted;

            // who threatens him comes first, and he doesn't change his target for nothing
            var score = distance * (other.Eyes.enemy == Self ? 0.7f : 1) * (other == enemy ? 0.8f : 1);
            if (score < bestScore)
            {
                best = other;
                bestScore = score;
                bestPart = part;
            }
        }
        if (best != null) Target(best, bestPart, known);
        HitBack();
        if (enemy is { Alive: false } or { HandsRaised: true }) Forget();
    }

    float SpottingRate(LXBrain other, float distance, float angle, int part, Dictionary<LXBrain, (Vector3 At, double When)> known)
    {
        var rate = 1 / (1 + distance * distance / (Skill.SpotDistance * Skill.SpotDistance));
        rate *= 1 + 1.5f * MathF.Min(other.Body.Skeleton.PelvisVelocity.Flat.Length() / 1.5f, 1);
        if (Time.Now - other.LastShotTime < 1.2) rate *= 5;
        if (part == 0) rate *= 0.4f;
        else if (other.Body.PelvisHeight < 0.6f) rate *= 0.45f;
        if (angle > 50) rate *= 0.4f;
        // somebody has called out where he is
        if (known.TryGetValue(other, out var told) && Time.Now - told.When < 10) rate *= 2;
        return rate * Fog(distance) * (1 - 0.5f * Self.Suppression) * 0.6f / MathF.Max(Skill.Reaction, 0.05f);
    }

    /// <summary>Somebody shows him an enemy.</summary>
    public void Notice(LXBrain target) => Target(target, 1, Now.Intel[Self.Side]);

    void Target(LXBrain target, int part, Dictionary<LXBrain, (Vector3 At, double When)> known)
    {
        if (target != enemy)
        {
            enemy = target;
            TargetSince = Time.Now;
            Aim.Begin();
        }
        SeenTime = Time.Now;
        SeenPlace = target.Body.Skeleton.Chest.Rigid.Position;
        SeenPart = part;
        known[target] = (SeenPlace, Time.Now);
    }

    /// <summary>Who is hit knows from where.</summary>
    void HitBack()
    {
        if (Time.Now - Body.LastAttackTime >= 0.5 || Body.LastAttacker?.Brain is not { } shooter || !Hostile(shooter)) return;
        if (EnemyKnown && Time.Now - SeenTime <= 1.5) return;
        if (shooter != enemy) TargetSince = Time.Now;
        enemy = shooter;
        SeenTime = Time.Now - 0.2;
        SeenPlace = shooter.Body.Skeleton.Chest.Rigid.Position;
    }

    // ---- lines of sight ----

    /// <summary>Of his chest, his head and his hips the first that shows.</summary>
    bool CanSee(Vector3 eye, LXBrain other, out int part)
    {
        var body = other.Body.Skeleton;
        var before = hiders.GetValueOrDefault(other);
        var between = before;
        part = Clear(body.Chest) ? 1 : Clear(body.Head) ? 0 : 2;
        var seen = part != 2 || Clear(body.Pelvis);
        if (between && between != before) hiders[other] = between!;
        return seen;

        // smoke lies low: a head may show above it
        bool Clear(LXBone shown) => !LXSmoke.Blocks(eye, shown.Rigid.Position) && Visible(eye, shown.Rigid.Position, ref between)
            && !SomebodyBetween(eye, shown.Rigid.Position, other);
    }

    Predicate<Hit>? notHimself;

    /// <summary>Soldiers hide who stands behind them.</summary>
    bool SomebodyBetween(Vector3 eye, Vector3 point, LXBrain other) =>
        Crowd.MayBeBetween(eye, point, Self, other)
        && Physics.Ray(eye, point - eye, Vector3.Distance(eye, point), out var hit, 1u << LXLayers.Soldiers,
            fits: notHimself ??= hit => !hit.Node.IsWithin(Self.Node))
        && !hit.Node.IsWithin(other.Node);

    /// <summary>Nothing that stands for good lies between. Who sits in a car is seen.</summary>
    internal static bool Visible(Vector3 eye, Vector3 point)
    {
        var between = (Collider?)null;
        return Visible(eye, point, ref between);
    }

    /// <param name="between">What hid his chest mostly hides his head as well: it is asked first.</param>
    static bool Visible(Vector3 eye, Vector3 point, ref Collider? between)
    {
        var way = point - eye;
        var length = way.Length();
        if (length < 0.01f) return true;
        if (between && Physics.Blocked(between!, eye, way, length)) return false;
        if (Physics.Standing(eye, way, length, LXLayers.Ground) is not { } found) return true;
        between = found;
        return false;
    }

    /// <summary>0..1: how much of somebody so far away comes through the air.</summary>
    public static float Fog(float distance)
    {
        var air = Surroundings.Scene;
        return air.Fog switch
        {
            FogKind.Linear when air.FogEnd == air.FogStart => 0,
            FogKind.Linear => MathF.Sqrt(Math.Clamp((distance - air.FogEnd) / (air.FogStart - air.FogEnd), 0, 1)),
            FogKind.Exponential => MathF.Exp(-air.FogDensity * distance / 2),
            FogKind.Squared => MathF.Exp(-air.FogDensity * distance * air.FogDensity * distance / 2),
            _ => 1,
        };
    }
}
