namespace Lorvex;

/// <summary>The numbers travel over the network.</summary>
public enum LXBodyPhase { Walking, Staggering, Falling, OnGround, Tucking, Kneeling, Standing, Dead, Collapsing, Riding }

/// <summary>
/// Turns orders into the motion of a soldier's body, every physics step. Two drives share the work: while he is upright, a
/// <see cref="Gait"/> carries him over the ground and a <see cref="Pose"/> says where his parts are; when he falls, is down
/// or dead, physics has him, and while he lives his <see cref="Muscles"/>. This file is the frame around both: what a body
/// knows of itself, how it starts, steps and dies.
/// </summary>
public sealed partial class LXSoldierBody : Component
{
    public LXSkeleton Skeleton = null!;

    /// <summary>100 while he lives.</summary>
    public float Health = 100;

    /// <summary>He is given a usual rifle when he has none.</summary>
    public bool CarryRifle;

    public float WalkSpeed = 1.25f, RunSpeed = 2.1f;

    /// <summary>Height of the pelvis when he stands upright.</summary>
    public float StandHeight = 1;

    public LXSoldierBody? LastAttacker;
    public double LastAttackTime = -100;

    /// <summary>What that was done with: a weapon's name, or "Grenade".</summary>
    public string LastAttackWith = "";

    /// <summary>Written by his controller, never by the body.</summary>
    public LXOrders Orders;

    public LXBodyPhase Phase;
    public LXGun? Rifle;

    /// <summary>The rifle is held as for a shot.</summary>
    public bool Aiming;

    public bool IsGrounded;
    public int StepsTaken;

    /// <summary>Why he last fell.</summary>
    public string FallReason = "";

    public double DiedAt = -1;

    /// <summary>All parts still: he sits in a vehicle, or has fallen off the world.</summary>
    public bool Frozen;

    /// <summary>His hands are closed around something that isn't a weapon of his own.</summary>
    public bool Gripping;

    /// <summary>Where he looks.</summary>
    public Vector3 GazePoint;

    public readonly Throwing Throw;

    readonly Pose pose = new();
    readonly Gait gait = new();
    readonly Muscles muscles = new();
    readonly LXStruggle struggle = new();
    readonly WalkLog log = new();

    LXBrain? brain;
    bool started;
    double waitingSince = -1;
    Random chance = new();

    Quaternion heading = Quaternion.Identity;
    float groundHeight;

    // clocks of physics steps, in seconds
    float age, phaseTime;

    /// <summary>Metres that a bump or a landing still pushes him down.</summary>
    float hitDip;

    double regrab;

    public LXSoldierBody()
    {
        Throw = new Throwing(this);
    }

    // ---- what others ask ----

    public LXBrain? Brain => brain ??= Get<LXBrain>();
    public bool Played => Brain is { PlayerControlled: true };
    public bool Armed => Rifle is { Held: true };
    public float GroundHeight => groundHeight;
    public Quaternion Heading => heading;
    public bool IsRecovering => Phase is LXBodyPhase.Tucking or LXBodyPhase.Kneeling or LXBodyPhase.Standing;

    /// <summary>Over the ground; a copy feels none and asks his lower foot.</summary>
    public float PelvisHeight => Skeleton.Copied
        ? Skeleton.Pelvis.Node.Position.Y - MathF.Min(Skeleton.Feet[0].Node.Position.Y, Skeleton.Feet[1].Node.Position.Y)
            + LXBodyPlan.FootAt(0).Y
        : Skeleton.Pelvis.Rigid.Position.Y - groundHeight;

    /// <summary>Seconds since he died, 0 while he lives.</summary>
    public float DeadFor => Skeleton && Skeleton.Dead && DiedAt >= 0 ? (float)(Time.Now - DiedAt) : 0;

    public bool IsBalanced => !Skeleton.Dead && Phase <= LXBodyPhase.Staggering && PelvisHeight > 0.7f && Skeleton.Pelvis.Node.Up.Y > 0.7f;

    public bool ArmWorks(int side) => Skeleton.ArmWorks(side);
    public bool CanHoldRifle => ArmWorks(0) && ArmWorks(1) && !Skeleton.Hands[0].Lost && !Skeleton.Hands[1].Lost;

    public float LegStrength(int side) => Skeleton.LegStrength(side);
    public float SupportStrength => Skeleton.SupportStrength;
    public bool CanStand => SupportStrength > 0.42f && MathF.Min(LegStrength(0), LegStrength(1)) > 0.12f;

    /// <summary>0..1: how badly he limps.</summary>
    public float Limp => MathF.Max(Math.Clamp(1 - MathF.Min(LegStrength(0), LegStrength(1)), 0, 1),
        0.6f * MathF.Max(muscles.Hurt[LXHealth.LeftLeg], muscles.Hurt[LXHealth.RightLeg]));

    public string State => Skeleton.Dead ? "Dead" : Phase switch
    {
        LXBodyPhase.Walking => Health < 99 ? "Hurt / walking" : "Walking",
        LXBodyPhase.OnGround => "Down",
        _ => Phase.ToString(),
    };

    float Range(float low, float high) => low + (high - low) * chance.NextSingle();

    // ---- coming to life ----

    /// <summary>Puts him on his feet at this point, as he was turned.</summary>
    public void Initialize(LXSkeleton skeleton, Vector3 spawn)
    {
        if (!started) chance = Rand.Own();
        Skeleton = skeleton;
        origin = spawn;
        Health = 100;
        StepsTaken = 0;
        smoothVelocity = Vector3.Zero;
        requestedVelocity = Vector3.Zero;
        shove = Vector3.Zero;
        phaseTime = age = bumpsFrom = blowUntil = hitDip = patrolPause = nextLook = 0;
        paceJitter = Range(0.92f, 1.08f);
        patrolDirection = spawn.X < 0 ? 1 : -1;
        routeIndex = Route.Length == 0 ? 0 : Array.IndexOf(Route, Route.MinBy(point => Vector3.DistanceSquared(point, spawn)));
        gait.Begin(chance);
        Node.Position = spawn;
        heading = Rotations.Euler(0, Skeleton.Pelvis.Node.Forward.Heading, 0);
        fallDirection = heading.Forward;
        Skeleton.Release();
        muscles.Begin(Skeleton);
        foreach (var part in Skeleton.Parts)
        {
            part.Strength = 1;
            part.Collision -= OnBump;
            part.Collision += OnBump;
        }
        groundHeight = spawn.Y;
        UpdateGround();
        BeginWalking();
        Phase = LXBodyPhase.Walking;
        started = true;
    }

    /// <summary>Whoever should have started him may have failed: after a second he does it himself.</summary>
    void StartLate()
    {
        if (!Skeleton || Brain is not { Enabled: true }) return;
        if (waitingSince < 0) waitingSince = Time.Now;
        if (Time.Now - waitingSince < 1) return;
        Log.Warn($"[LX] soldat {Name} pas mis en route à l'apparition : remise en route");
        try
        {
            Initialize(Skeleton, Node.Position);
        }
        catch (Exception error)
        {
            Log.Warn($"[LX] remise en route : {error.Message}");
            waitingSince = Time.Now;
        }
    }

    // ---- every physics step ----

    protected override void Step()
    {
        if (!started) StartLate();
        if (!started || !Skeleton) return;
        ChooseInterpolation();
        if (Skeleton.Dead)
        {
            StayDead();
            return;
        }
        var dt = Time.Delta;
        Throw.Step();
        CheckGrip(dt);

        hitDip -= hitDip * Smooth.Share(1 / 0.42f, dt);
        muscles.Recover(dt);
        phaseTime += dt;
        age += dt;

        if (AnimDrive(dt))
        {
            if (Phase == LXBodyPhase.Staggering && phaseTime > 1.1f)
            {
                Phase = LXBodyPhase.Walking;
                phaseTime = 0;
            }
            return;
        }
        if (Frozen) return;
        if (Skeleton.Pelvis.Rigid.Position.Y < Bottom)
        {
            LeaveTheWorld();
            return;
        }
        UpdateGround();
        if (IsRecovering) GetUp(dt);
        else if (Phase == LXBodyPhase.OnGround) Lie();
        else if (Phase == LXBodyPhase.Falling) Fall(dt);
        else if (!CanStand)
        {
            FallReason = "legs gave way";
            Enter(LXBodyPhase.Falling);
        }
        else if (move.Kind != MoveKind.None) LeapByMuscles();
        else StandByMuscles(dt);
    }

    void StayDead()
    {
        if (Armed) Rifle!.Drop(Vector3.Zero, hang: chance.Next(2) == 0);
        Throw.Release();
        Phase = LXBodyPhase.Dead;
        if (Frozen) return;
        // nothing would ever stop him
        if (Skeleton.Pelvis.Rigid.Position.Y < Bottom) Freeze();
        else LXRagdoll.Take(Skeleton);
    }

    /// <summary>A slung rifle comes back into the hands once he stands and has both free.</summary>
    void CheckGrip(float dt)
    {
        if (Armed && GripCheck() is var loss and not GripLoss.None) Rifle!.Drop(Vector3.Zero, hang: loss == GripLoss.Sling);
        // wherever it is: he may have lain on it and pressed it into the ground
        var ready = Rifle is { Held: false, Slung: true } && (Animated || IsBalanced) && Phase == LXBodyPhase.Walking
            && GripCheck() == GripLoss.None && !Orders.Reach;
        regrab = ready ? regrab + dt : 0;
        if (regrab <= 0.6) return;
        Rifle!.Restore(smooth: true);
        regrab = 0;
    }

    public void Enter(LXBodyPhase phase)
    {
        if (phase == LXBodyPhase.Walking) BeginWalking();
        else
        {
            EndLeap();
            LoseBalance();
        }
        Phase = phase;
        phaseTime = 0;
        if (phase is LXBodyPhase.Walking or LXBodyPhase.Falling or LXBodyPhase.OnGround) PickingUp = false;
        Skeleton.GroundNeck(phase is LXBodyPhase.Falling or LXBodyPhase.OnGround);
        if (phase != LXBodyPhase.Falling) return;
        struggle.Begin();
        landedAt = -1;
        muscles.Relax(0.02f);
        foreach (var part in Skeleton.Parts) part.Shape.PassesThrough = 0;
    }

    /// <summary>He is pushed, but keeps on his feet.</summary>
    void Stagger()
    {
        EndLeap();
        Phase = LXBodyPhase.Staggering;
        phaseTime = 0;
    }

    // ---- the end, and stillness ----

    public void Kill()
    {
        if (!Skeleton || Skeleton.Dead) return;
        // who dies on a wall falls off it, not into it
        EndLeap();
        LoseBalance();
        // his speed is known only to the clips: the fall goes on from it
        if (Animated) AnimExit();
        DiedAt = Time.Now;
        Health = 0;
        if (Brain != null && !LXNet.IsClient) LXHitSound.Grunt(Brain, Skeleton.Pelvis.Rigid.Position);
        Phase = LXBodyPhase.Dead;
        Skeleton.Kill();
        if (!Frozen) return;
        // he stays in his seat
        foreach (var part in Skeleton.Parts) part.Rigid.Kinematic = true;
    }

    public void Freeze()
    {
        if (Frozen || !Skeleton) return;
        EndLeap();
        Frozen = uninterpolated = true;
        foreach (var part in Skeleton.Parts)
        {
            part.Rigid.Interpolated = false;
            part.Rigid.Kinematic = true;
        }
    }

    public void Unfreeze()
    {
        if (!Frozen || !Skeleton) return;
        Frozen = false;
        foreach (var part in Skeleton.Parts)
        {
            part.Rigid.Gravity = true;
            part.Feels = !Skeleton.Dead;
            part.Rigid.Kinematic = false;
        }
    }

    /// <summary>Somebody moved all his parts at once: what he remembers of the world goes along, and he arrives at rest.</summary>
    public void Shift(Vector3 offset)
    {
        smoothVelocity = requestedVelocity = pace = Vector3.Zero;
        root += offset;
        lastRoot += offset;
        stoodAt += offset;
        pose.Shift(offset);
        found.Shift(offset);
        gait.Shift(offset);
        muscles.Shift(offset);
    }
}
