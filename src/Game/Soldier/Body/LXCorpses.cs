namespace Lorvex;

/// <summary>
/// Keeps the dead cheap: they lie, sleep, and wake when the ground below them goes or somebody walks over them.
/// </summary>
public sealed class LXCorpses : Component
{
    static LXCorpses? instance;

    readonly HashSet<LXBrain> dead = [];
    double next;
    int steps;

    /// <summary>How many corpses there are.</summary>
    public static int Dead => instance ? instance.dead.Count : 0;

    protected override void Wake() => instance = this;

    /// <summary>How lively a body still is.</summary>
    public static float Motion(LXSkeleton body)
    {
        var motion = 0f;
        foreach (var part in body.Parts) motion += part.Rigid.Velocity.LengthSquared() + 0.05f * part.Rigid.Spin.LengthSquared();
        return motion;
    }

    public static void Sleep(LXSkeleton body)
    {
        // his rifle hangs from him or lies under him, and would keep him awake
        if (body.Get<LXSoldierBody>()?.Rifle?.Get<Body>() is { } rifle && rifle.Velocity.Length() < 0.3f) rifle.Sleep();
        foreach (var part in body.Parts) part.Rigid.Sleep();
    }

    static void Awaken(LXSkeleton body)
    {
        foreach (var part in body.Parts) part.Rigid.WakeUp();
    }

    protected override void Frame()
    {
        if (Time.Unscaled < next) return;
        next = Time.Unscaled + (Engine.Headless ? 0.5 : 1);
        dead.RemoveWhere(static soldier => !soldier);
        foreach (var soldier in LXBrain.All)
        {
            if (!soldier.Body || !soldier.Body.Skeleton) continue;
            if (soldier.Alive) dead.Remove(soldier);
            else
            {
                dead.Add(soldier);
                if (!LXNet.IsClient) Settle(soldier);
            }
        }
    }

    /// <summary>Puts a corpse to sleep that hardly moves, and wakes one that lies on nothing any more.</summary>
    public static void Settle(LXBrain soldier)
    {
        if (soldier.Body.DeadFor < 2.5f || soldier.Body.Frozen) return;
        var body = soldier.Body.Skeleton;
        if (!body.Pelvis.Rigid.Asleep)
        {
            // who still topples over is slow too: he gets a little time
            if (Motion(body) < MathF.Min(0.08f * soldier.Body.DeadFor, 0.6f)) Sleep(body);
        }
        else if (!Physics.Ray(body.Pelvis.Rigid.Position + Vector3.UnitY * 0.05f, -Vector3.UnitY, 0.7f, out _, ~(1u << LXLayers.Soldiers)))
            Awaken(body);
    }

    /// <summary>The ground was dug up around here.</summary>
    public static void WakeNear(Vector3 at, float radius)
    {
        foreach (var soldier in LXBrain.All)
        {
            if (!soldier.Body || !soldier.Body.Skeleton || soldier.Alive || Vector3.Distance(soldier.Here, at) > radius) continue;
            Awaken(soldier.Body.Skeleton);
        }
    }

    protected override void Step()
    {
        if (++steps % 5 == 0 && dead.Count > 0 && !LXNet.IsClient) Nudge();
    }

    /// <summary>Feet that walk over a corpse push what they touch.</summary>
    void Nudge()
    {
        foreach (var walker in LXBrain.All)
        {
            if (!walker.Alive || walker.Body.Skeleton.PelvisVelocity.Flat.Length() < 0.5f) continue;
            foreach (var corpse in dead)
            {
                if (!corpse || !corpse.Body || !corpse.Body.Skeleton || corpse.Alive || corpse.Body.Frozen) continue;
                var apart = walker.Here - corpse.Here;
                if (apart.Flat.Length() > 1.6f || MathF.Abs(apart.Y) > 1.6f) continue;
                var feet = walker.Here - Vector3.UnitY * 0.8f;
                var touched = (Body?)null;
                var nearest = 0.55f;
                foreach (var part in corpse.Body.Skeleton.Parts)
                    if (Vector3.Distance(part.Rigid.WorldCenterOfMass, feet) is var away && away < nearest)
                    {
                        touched = part.Rigid;
                        nearest = away;
                    }
                touched?.AddForce(walker.Body.Skeleton.PelvisVelocity.Flat.Clamped(3) * 0.45f + Vector3.UnitY * 0.25f, Push.Velocity);
            }
        }
    }
}
