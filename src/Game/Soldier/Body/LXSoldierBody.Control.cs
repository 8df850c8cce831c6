namespace Lorvex;

/// <summary>
/// From orders to a wanted speed, a heading and a posture. Bots turn and gather way like people, players follow their keys.
/// </summary>
public sealed partial class LXSoldierBody
{
    sealed partial class Memory
    {
        public LXSoldierBody? FastTurn;
    }

    /// <summary>The body that the player sees through: it turns as fast as he looks.</summary>
    public static LXSoldierBody? FastTurn
    {
        get => Now.FastTurn;
        set => Now.FastTurn = value;
    }

    /// <summary>Without orders he strolls about.</summary>
    public bool PatrolEnabled = true;

    /// <summary>Where he strolls; without points to and fro about the place he came from.</summary>
    public Vector3[] Route = [];

    /// <summary>Hangs under a parachute.</summary>
    public bool Chute;

    Vector3 origin, requestedVelocity, smoothVelocity;

    /// <summary>Something pushes him along, soon gone.</summary>
    Vector3 shove;

    int routeIndex, patrolDirection = 1;
    float patrolPause, paceJitter = 1;

    /// <summary>What he last reached for: the hands leave it slowly.</summary>
    Vector3 reachTo;

    bool reachWithBoth;
    float crouchBlend, hunchBlend, leanBlend, reachBlend;

    /// <summary>The wound that his hands are busy with.</summary>
    Vector3? wound;

    /// <summary>So much of the speed that is asked for is reached by who is played.</summary>
    internal const float PlayersPace = 0.88f;

    /// <summary>Share of the speed that is left, from upright 0 to down 1.</summary>
    internal static float PaceCrouching(float crouch) => 1 - 0.62f * crouch;

    /// <summary>Share of his pace that his legs leave him.</summary>
    internal float PaceOfLegs => (0.28f + 0.72f * SupportStrength) * (1 - 0.4f * Limp);

    void Control(float dt)
    {
        var before = wound;
        wound = !Armed && LXHealth.Tends(Brain, out var bleeding) ? bleeding : null;
        if (before == null && wound is { } begun) LXAudio.Dress(begun);
        var place = Skeleton.Pelvis.Rigid.Position;
        var speed = Orders.Active ? Orders.Speed * (Played ? PlayersPace : 1) : WalkSpeed * paceJitter;
        var wanted = Vector3.Zero;
        if (Orders.Active)
        {
            var way = (Orders.MoveTo - place).Flat;
            var left = way.Length();
            // slower over the last metres
            if (Orders.Move && age > 0.6f && left > 0.12f) wanted = way / left * MathF.Min(speed, 1.1f * left + 0.3f);
        }
        else if (PatrolEnabled && age > 1.2f) wanted = Patrol(place, speed);

        if (Chute)
        {
            Glide(wanted, dt);
            return;
        }

        wanted = (wanted * PaceCrouching(Math.Clamp(crouchBlend, 0, 1))).Clamped(speed);
        wanted *= PaceOfLegs * (Phase == LXBodyPhase.Staggering ? 0.25f : 1);
        if (Played) smoothVelocity = wanted;
        else GatherWay(wanted, dt);

        shove -= shove * Smooth.Share(1 / 0.45f, dt);
        requestedVelocity = Turn((Orders.FaceTo - place).Flat, dt) + shove;

        var (crouch, hunch, lean) = Orders.Active ? (Orders.Crouch, Orders.Hunch, Orders.Lean) : (0, 0, 0);
        if (Animated && blendIn < 1 && blendRate < 4) crouch = 1;
        crouchBlend = Smooth.Toward(crouchBlend, crouch, (crouch < crouchBlend && Orders.Move ? 3.5f : 2) * dt);
        hunchBlend = Smooth.Toward(hunchBlend, hunch, 2.5f * dt);
        leanBlend = Smooth.Toward(leanBlend, lean, 4 * dt);
        if (Orders.Reach)
        {
            reachTo = Orders.ReachTo;
            reachWithBoth = Orders.TwoHands;
        }
        reachBlend = Smooth.Toward(reachBlend, Orders is { Active: true, Reach: true } && !Armed ? 1 : 0, 2.2f * dt);
    }

    Vector3 Patrol(Vector3 place, float speed)
    {
        var hasRoute = Route.Length >= 2;
        var way = (Target() - place).Flat;
        if (way.Length() < (hasRoute ? 0.7f : 0.28f))
        {
            if (hasRoute) routeIndex = (routeIndex + 1) % Route.Length;
            else patrolDirection = -patrolDirection;
            patrolPause = age + (hasRoute ? Range(0.8f, 3) : Range(0.6f, 2.2f));
            paceJitter = Range(0.85f, 1.08f);
            nextLook = age;
            way = (Target() - place).Flat;
        }
        return age < patrolPause ? Vector3.Zero : way.Normalised * speed;

        Vector3 Target() => hasRoute ? Route[routeIndex % Route.Length] : origin + Vector3.UnitX * (patrolDirection * 1.45f);
    }

    /// <summary>A bot brakes before he turns, and takes his time to get going.</summary>
    void GatherWay(Vector3 wanted, float dt)
    {
        var speed = smoothVelocity.Length();
        if (speed > WalkSpeed && wanted.LengthSquared() > 0.01f && Vectors.Angle(wanted, smoothVelocity) is > 30 and var angle)
            wanted = wanted.Clamped(float.Lerp(speed, 0.8f * WalkSpeed, Math.Clamp((angle - 30) / 60, 0, 1)));
        smoothVelocity = Vectors.Toward(smoothVelocity, wanted, (wanted.Length() > speed ? 3.2f : 4) * dt);
    }

    /// <summary>Turns the heading; the speed that comes back is what he can keep up in that direction.</summary>
    Vector3 Turn(Vector3 toFace, float dt)
    {
        var moving = smoothVelocity.LengthSquared() > 0.015f;
        var facing = Orders is { Active: true, Face: true };
        var near = toFace.LengthSquared() <= 0.04f;
        if (move.Kind is MoveKind.Vault or MoveKind.Climb)
        {
            TurnTo(move.Ahead, 540, dt);
            return smoothVelocity;
        }
        var now = Now;
        if (facing && Orders.Strafe)
        {
            if (!near) TurnTo(toFace, this == now.FastTurn ? 900 : Armed && Rifle!.Driven ? 540 : 260, dt);
            // backwards is slower
            return moving && !Orders.TwoHands && !Played
                ? smoothVelocity * (0.8f + 0.2f * Math.Clamp(0.5f * Ahead() + 0.5f, 0, 1)) : smoothVelocity;
        }
        if (moving)
        {
            TurnTo(smoothVelocity, Played ? 720 : 150, dt);
            return Played ? smoothVelocity : smoothVelocity * Math.Clamp(Ahead(), 0, 1);
        }
        if (facing && !near) TurnTo(toFace, this == now.FastTurn ? 600 : 110, dt);
        return smoothVelocity;

        float Ahead() => Vector3.Dot(heading.Forward, smoothVelocity.Normalised);
    }

    void TurnTo(Vector3 direction, float degrees, float dt) =>
        heading = Rotations.Toward(heading, Rotations.Look(direction.Flat), degrees * dt);

    void Glide(Vector3 wanted, float dt)
    {
        smoothVelocity = Vectors.Toward(smoothVelocity, wanted.LengthSquared() > 0.01f ? wanted.Normalised * 6.5f : Vector3.Zero, 3 * dt);
        if (smoothVelocity.LengthSquared() > 0.05f) TurnTo(smoothVelocity, 120, dt);
        requestedVelocity = smoothVelocity;
    }
}
