using static Lorvex.LXBrain;

namespace Lorvex;

/// <summary>
/// The hum that every soldier knows. He looks up and shoots while the drone looks for somebody; when it comes at him he runs out of its
/// way, for it turns badly at speed.
/// </summary>
public sealed class UnderDrone(LXBrain self) : Errand(self)
{
    // Metres: he hears it so far off, and shoots at it when it is so near.
    const float Hears = 90;
    const float Shoots = 65;

    /// <summary>With an enemy in view so near he has no time for the sky.</summary>
    const float NearerWorry = 30;

    // It comes at him: from so near, in metres, and closing so fast, in metres a second.
    const float Danger = 38;
    const float Closing = 5;

    /// <summary>How far he runs, in metres, and for how many seconds.</summary>
    const float RunsAside = 14;

    const double RunSeconds = 2.5;

    /// <summary>Metres a second of his bullets, to aim ahead.</summary>
    const float Bullet = 800;

    // Degrees by which he misses more than a man on the ground, and seconds by which he lags behind what flies across.
    const float HardToHit = 2.6f;
    const float Lag = 0.08f;

    /// <summary>Seconds: he searches the sky for what he hears.</summary>
    static readonly Between findsIn = new(0.8f, 2.2f);

    static readonly Between looksEvery = new(0.3f, 0.6f), driftsEvery = new(0.2f, 0.5f);

    LXDrone? drone;
    double nextLook, nextDrift, runsUntil, foundAt;
    Vector3 refuge;
    Vector2 error;
    bool sees;

    public override Mode? Wanted()
    {
        if (LXDrone.All.Count == 0 || Self.PlayerControlled) return null;
        if (Time.Now >= nextLook) LookUp();
        return drone is { Flying: true } && drone && !(Eyes.EnemyVisible && Eyes.EnemyRange < NearerWorry) ? Mode.UnderDrone : null;
    }

    void LookUp()
    {
        nextLook = Time.Now + looksEvery.Pick();
        var nearest = Hears;
        var head = Body.Skeleton.Head.Rigid.Position;
        var before = drone;
        drone = null;
        foreach (var other in LXDrone.All)
        {
            var away = Vector3.Distance(other.Node.Position, head);
            // one that waits on the ground beside its pilot hums for nobody
            if (!other.Flying || other.Team == Self.Team || LXDrones.Parked(other) || away >= nearest) continue;
            nearest = away;
            drone = other;
        }
        if (drone == null) return;
        if (drone != before) foundAt = Time.Now + findsIn.Pick();
        sees = !LXDrone.Blocked(head, drone.Node.Position);
        // whom a roof or a hill hides goes on with what he was about
        if (!sees && nearest > Danger) drone = null;
    }

    public override void Step(ref LXOrders orders)
    {
        if (drone is not { } hunter || !hunter) return;
        var at = hunter.Node.Position;
        var speed = hunter.Velocity;
        var way = at - Here;
        var away = way.Length();
        orders.Face = true;
        orders.FaceTo = at;
        orders.Hunch = 0.3f;
        if (Time.Now >= runsUntil && !hunter.Kind.Camera && away < Danger && -Vector3.Dot(speed, way) / away > Closing) RunAside(speed);
        if (Time.Now < runsUntil && (refuge - Here).Flat.Length() > Shelter.AtSpot)
        {
            orders.Carry = LXCarry.Sprint;
            orders.Speed = Body.RunSpeed;
            orders.Face = false;
            Route.Steer(refuge, ref orders);
            return;
        }
        orders.Carry = LXCarry.HighReady;
        orders.Crouch = 0.5f;
        if (!sees || Time.Now < foundAt || away > Shoots || !Body.Armed || Self.Reloading) return;
        orders.Carry = LXCarry.Aim;
        orders.FaceTo = Aimed(at + speed * (away / Bullet), way, away, speed);
        Self.Firing.Shoot(orders.FaceTo);
    }

    Vector3 Aimed(Vector3 point, Vector3 way, float away, Vector3 speed)
    {
        if (Time.Now >= nextDrift)
        {
            var turns = Vector3.Cross(speed, way / away).Length() / away * Angles.ToDegrees;
            nextDrift = Time.Now + driftsEvery.Pick();
            error = Rand.InDisc * (Self.Skill.AimError + HardToHit + Lag * turns);
        }
        var right = Vector3.Cross(Vector3.UnitY, way).Normalised;
        var up = Vector3.Cross(way / away, right);
        return point + away * Angles.ToRadians * (error.X * right + error.Y * up);
    }

    /// <summary>Into a cover if there is one; else across its way, each to the side on which he stands.</summary>
    void RunAside(Vector3 speed)
    {
        runsUntil = Time.Now + RunSeconds;
        var across = Vector3.Cross(Vector3.UnitY, speed.Flat).Normalised;
        if (across == default) across = Body.Skeleton.Chest.Node.Right;
        var side = Vector3.Dot(Here - drone!.Node.Position, across) < 0 ? -1 : 1;
        refuge = Shelter.NearCover(drone.Node.Position, RunsAside) is { } cover ? cover.Node.Position : Here + side * RunsAside * across;
    }
}
