namespace Lorvex;

/// <summary>
/// From orders to a wanted speed, a heading and a posture. Bots turn and gather way like people, players follow their keys.
/// </summary>
public sealed class Steering(LXSoldierBody man)
{
    sealed class Memory
    {
        public LXSoldierBody? FastTurn;
    }

    static Memory Now => Scenes.Own<Memory>();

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

    Vector3 origin;

    /// <summary>The speed that he wants over the ground, pushes included; and what he has gathered of it.</summary>
    internal Vector3 Wanted { get; private set; }

    internal Vector3 Gathered { get; private set; }

    /// <summary>Something pushes him along, soon gone.</summary>
    internal Vector3 Shoved { get; private set; }

    int routeIndex, patrolDirection = 1;
    float patrolPause, paceJitter = 1;

    // 0..1, and -1..1 to the sides: how he carries himself now
    internal float Crouched { get; private set; }
    internal float Hunched { get; private set; }
    internal float Leaning { get; private set; }

    /// <summary>So much of the speed that is asked for is reached by who is played.</summary>
    internal const float PlayersPace = 0.88f;

    /// <summary>Share of the speed that is left, from upright 0 to down 1.</summary>
    internal static float PaceCrouching(float crouch) => 1 - 0.62f * crouch;

    /// <summary>Nobody is faster over the last metres before the point he walks toward.</summary>
    internal static float PaceWithin(float metres) => 1.1f * metres + 0.3f;

    /// <summary>Share of his pace that his legs leave him.</summary>
    internal float PaceOfLegs => (0.28f + 0.72f * man.Skeleton.SupportStrength) * (1 - 0.4f * man.Limp);

    internal void Begin(Vector3 spawn)
    {
        Halt();
        Shoved = Vector3.Zero;
        origin = spawn;
        patrolPause = 0;
        paceJitter = man.Range(0.92f, 1.08f);
        patrolDirection = spawn.X < 0 ? 1 : -1;
        routeIndex = Route.Length == 0 ? 0 : Array.IndexOf(Route, Route.MinBy(point => Vector3.DistanceSquared(point, spawn)));
    }

    internal void Halt() => Gathered = Wanted = Vector3.Zero;

    internal void Shove(Vector3 speed) => Shoved += speed;

    /// <summary>A step back catches him, however many hits it were.</summary>
    internal void Nudge(Vector3 speed) => Shoved = (Shoved + speed).Clamped(MathF.Max(Shoved.Length(), 0.7f));

    /// <param name="rate">Of the whole way down, in this step.</param>
    internal void Duck(float crouch, float rate) => Crouched = Smooth.Toward(Crouched, crouch, rate);

    internal void Heed(float dt)
    {
        man.Arms.ChooseWound();
        var place = man.Skeleton.Pelvis.Rigid.Position;
        var speed = man.Orders.Active ? man.Orders.Speed * (man.Played ? PlayersPace : 1) : man.WalkSpeed * paceJitter;
        var wanted = Vector3.Zero;
        if (man.Orders.Active)
        {
            var way = (man.Orders.MoveTo - place).Flat;
            var left = way.Length();
            if (man.Orders.Move && man.Age > 0.6f && left > 0.12f) wanted = way / left * MathF.Min(speed, PaceWithin(left));
        }
        else if (PatrolEnabled && man.Age > 1.2f) wanted = Patrol(place, speed);

        if (Chute)
        {
            Glide(place, wanted, dt);
            return;
        }

        wanted = (wanted * PaceCrouching(Math.Clamp(Crouched, 0, 1))).Clamped(speed);
        wanted *= PaceOfLegs * (man.Phase == LXBodyPhase.Staggering ? 0.25f : 1);
        if (man.Played) Gathered = wanted;
        else GatherWay(wanted, dt);

        Shoved -= Shoved * Smooth.Share(1 / 0.45f, dt);
        Wanted = Turn((man.Orders.FaceTo - place).Flat, dt) + Shoved;

        var (crouch, hunch, lean) = man.Orders.Active ? (man.Orders.Crouch, man.Orders.Hunch, man.Orders.Lean) : (0, 0, 0);
        if (man.GetsUp) crouch = 1;
        crouch = MathF.Max(crouch, man.Footing.Ducks);
        Crouched = Smooth.Toward(Crouched, crouch, (crouch < Crouched && man.Orders.Move ? 3.5f : 2) * dt);
        Hunched = Smooth.Toward(Hunched, hunch, 2.5f * dt);
        Leaning = Smooth.Toward(Leaning, lean, 4 * dt);
        man.Arms.FollowReach(dt);
    }

    Vector3 Patrol(Vector3 place, float speed)
    {
        var hasRoute = Route.Length >= 2;
        var way = (Target() - place).Flat;
        if (way.Length() < (hasRoute ? 0.7f : 0.28f))
        {
            if (hasRoute) routeIndex = (routeIndex + 1) % Route.Length;
            else patrolDirection = -patrolDirection;
            patrolPause = man.Age + (hasRoute ? man.Range(0.8f, 3) : man.Range(0.6f, 2.2f));
            paceJitter = man.Range(0.85f, 1.08f);
            man.Trunk.LookAway();
            way = (Target() - place).Flat;
        }
        return man.Age < patrolPause ? Vector3.Zero : way.Normalised * speed;

        Vector3 Target() => hasRoute ? Route[routeIndex % Route.Length] : origin + Vector3.UnitX * (patrolDirection * 1.45f);
    }

    /// <summary>A bot brakes before he turns, and takes his time to get going.</summary>
    void GatherWay(Vector3 wanted, float dt)
    {
        var speed = Gathered.Length();
        if (speed > man.WalkSpeed && wanted.LengthSquared() > 0.01f && Vectors.Angle(wanted, Gathered) is > 30 and var angle)
            wanted = wanted.Clamped(float.Lerp(speed, 0.8f * man.WalkSpeed, Math.Clamp((angle - 30) / 60, 0, 1)));
        Gathered = Vectors.Toward(Gathered, wanted, (wanted.Length() > speed ? 3.2f : 4) * dt);
    }

    /// <summary>Turns the heading; the speed that comes back is what he can keep up in that direction.</summary>
    Vector3 Turn(Vector3 toFace, float dt)
    {
        var moving = Gathered.LengthSquared() > 0.015f;
        var facing = man.Orders is { Active: true, Face: true };
        var near = toFace.LengthSquared() <= 0.04f;
        if (man.Leap.GoesOver)
        {
            TurnTo(man.Leap.Onward, 540, dt);
            return Gathered;
        }
        if (facing && man.Orders.Strafe)
        {
            if (!near) TurnTo(toFace, man == FastTurn ? 900 : man.Armed && man.Rifle!.Driven ? 540 : 260, dt);
            // backwards is slower
            return moving && !man.Orders.TwoHands && !man.Played
                ? Gathered * (0.8f + 0.2f * Math.Clamp(0.5f * Ahead() + 0.5f, 0, 1)) : Gathered;
        }
        if (moving)
        {
            TurnTo(Gathered, man.Played ? 720 : 150, dt);
            return man.Played ? Gathered : Gathered * Math.Clamp(Ahead(), 0, 1);
        }
        if (facing && !near) TurnTo(toFace, man == FastTurn ? 600 : 110, dt);
        return Gathered;

        float Ahead() => Vector3.Dot(man.Heading.Forward, Gathered.Normalised);
    }

    void TurnTo(Vector3 direction, float degrees, float dt) =>
        man.Heading = Rotations.Toward(man.Heading, Rotations.Look(direction.Flat), degrees * dt);

    // Under a canopy: metres a second along the ground, by which he changes that each second, and metres he keeps from the border.
    const float Glides = 6.5f;
    const float GlidesAnew = 3;
    const float FromBorder = 1;

    void Glide(Vector3 place, Vector3 wanted, float dt)
    {
        Gathered = Vectors.Toward(Gathered, wanted.LengthSquared() > 0.01f ? wanted.Normalised * Glides : Vector3.Zero, GlidesAnew * dt);
        Gathered = LXTrenchField.Now.HeldBack(place, Gathered, FromBorder, GlidesAnew);
        if (Gathered.LengthSquared() > 0.05f) TurnTo(Gathered, 120, dt);
        Wanted = Gathered;
    }

    /// <summary>He ran into something.</summary>
    internal void GatherWayAnew() => Gathered += (man.Footing.Pace - Gathered) * 0.25f;
}
