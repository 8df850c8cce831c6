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

    public float WalkSpeed = 1.25f, RunSpeed = 2.1f;

    /// <summary>Height of the pelvis when he stands upright.</summary>
    public float StandHeight = 1;

    public LXSoldierBody? LastAttacker;
    public double LastAttackTime = -100;

    /// <summary>What that was done with: a weapon's name, or "Grenade".</summary>
    public string LastAttackWith = "";

    /// <summary>With what he last hurt himself: his own grenade or drone.</summary>
    public string HurtHimselfWith = "";

    /// <summary>Written by his controller, never by the body.</summary>
    public LXOrders Orders;

    public LXBodyPhase Phase;
    public LXGun? Rifle;

    public bool IsGrounded;
    public int StepsTaken;

    /// <summary>Why he last fell.</summary>
    public string FallReason = "";

    public double DiedAt = -1;

    /// <summary>All parts still: he sits in a vehicle, or has fallen off the world.</summary>
    public bool Frozen;

    /// <summary>His hands are closed around something that isn't a weapon of his own.</summary>
    public bool Gripping;

    // ---- his parts: each knows what he is doing in its own matters ----

    public readonly Steering Steering;
    public readonly Footing Footing;
    public readonly Leaping Leap;
    public readonly Throwing Throw;
    public readonly Trunk Trunk;
    public readonly Arms Arms;
    public readonly Pain Pain;
    public readonly Onlookers Onlookers;

    /// <summary>Where no clips carry him.</summary>
    internal readonly Upright Upright;

    internal readonly Fallen Fallen;
    internal readonly Knocks Knocks;
    public readonly Alarm Alarm = new();

    internal readonly Pose Pose = new();
    internal readonly Gait Gait = new();
    internal readonly Muscles Muscles = new();
    internal readonly WalkLog WalkLog = new();

    LXBrain? brain;
    bool started;
    double waitingSince = -1;
    Random Chance = new();

    // clocks of physics steps, in seconds
    internal float Age, PhaseTime;

    public LXSoldierBody()
    {
        Steering = new Steering(this);
        Footing = new Footing(this);
        Leap = new Leaping(this);
        Throw = new Throwing(this);
        Trunk = new Trunk(this);
        Arms = new Arms(this);
        Pain = new Pain(this);
        Onlookers = new Onlookers(this);
        Upright = new Upright(this);
        Fallen = new Fallen(this);
        Knocks = new Knocks(this);
    }

    // ---- what others ask ----

    public LXBrain? Brain => brain ??= Get<LXBrain>();
    public bool Played => Brain is { PlayerControlled: true };
    public bool Armed => Rifle is { Held: true };
    public float GroundHeight { get; internal set; }
    public Quaternion Heading { get; internal set; } = Quaternion.Identity;
    public bool IsRecovering => Phase is LXBodyPhase.Tucking or LXBodyPhase.Kneeling or LXBodyPhase.Standing;

    /// <summary>Over the ground; a copy feels none and asks his lower foot.</summary>
    public float PelvisHeight => Skeleton.Copied
        ? Skeleton.Pelvis.Node.Position.Y - MathF.Min(Skeleton.Feet[0].Node.Position.Y, Skeleton.Feet[1].Node.Position.Y)
            + LXBodyPlan.FootAt(0).Y
        : Skeleton.Pelvis.Rigid.Position.Y - GroundHeight;

    /// <summary>Seconds since he died, 0 while he lives.</summary>
    public float DeadFor => Skeleton && Skeleton.Dead && DiedAt >= 0 ? (float)(Time.Now - DiedAt) : 0;

    public bool IsBalanced => !Skeleton.Dead && Phase <= LXBodyPhase.Staggering && PelvisHeight > 0.7f && Skeleton.Pelvis.Node.Up.Y > 0.7f;

    public bool CanHoldRifle => Skeleton.ArmWorks(0) && Skeleton.ArmWorks(1) && !Skeleton.Hands[0].Lost && !Skeleton.Hands[1].Lost;

    public bool CanStand => Skeleton.SupportStrength > 0.42f && MathF.Min(Skeleton.LegStrength(0), Skeleton.LegStrength(1)) > 0.12f;

    /// <summary>0..1: how badly he limps.</summary>
    public float Limp => MathF.Max(Math.Clamp(1 - MathF.Min(Skeleton.LegStrength(0), Skeleton.LegStrength(1)), 0, 1),
        0.6f * MathF.Max(Muscles.Hurt[LXHealth.LeftLeg], Muscles.Hurt[LXHealth.RightLeg]));

    public string State => Skeleton.Dead ? "Dead" : Phase switch
    {
        LXBodyPhase.Walking => Health < 99 ? "Hurt / walking" : "Walking",
        LXBodyPhase.OnGround => "Down",
        _ => Phase.ToString(),
    };

    internal float Range(float low, float high) => low + (high - low) * Chance.NextSingle();

    // ---- coming to life ----

    /// <summary>Puts him on his feet at this point, as he was turned.</summary>
    public void Initialize(LXSkeleton skeleton, Vector3 spawn)
    {
        if (!started) Chance = Rand.Own();
        Skeleton = skeleton;
        Health = 100;
        StepsTaken = 0;
        PhaseTime = Age = 0;
        Trunk.LookAway();
        Knocks.Forget();
        Steering.Begin(spawn);
        Gait.Begin(Chance);
        Node.Position = spawn;
        Heading = Rotations.Euler(0, Skeleton.Pelvis.Node.Forward.Heading, 0);
        Fallen.Toward(Heading.Forward);
        Skeleton.Release();
        Muscles.Begin(Skeleton);
        foreach (var part in Skeleton.Parts)
        {
            part.Strength = 1;
            part.Collision -= Knocks.Feel;
            part.Collision += Knocks.Feel;
        }
        GroundHeight = spawn.Y;
        UpdateGround();
        Upright.Begin();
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
        Onlookers.Choose();
        if (Skeleton.Dead)
        {
            StayDead();
            return;
        }
        var dt = Time.Delta;
        Throw.Step();
        Arms.CheckGrip(dt);

        Knocks.Recover(dt);
        Muscles.Recover(dt);
        PhaseTime += dt;
        Age += dt;

        if (AnimDrive(dt))
        {
            if (Phase == LXBodyPhase.Staggering && PhaseTime > 1.1f)
            {
                Phase = LXBodyPhase.Walking;
                PhaseTime = 0;
            }
            return;
        }
        if (Frozen) return;
        if (IsBelowTheWorld(Skeleton.Pelvis.Rigid.Position))
        {
            LeaveTheWorld();
            return;
        }
        UpdateGround();
        if (IsRecovering) Fallen.GetUp(dt);
        else if (Phase == LXBodyPhase.OnGround) Fallen.Lie();
        else if (Phase == LXBodyPhase.Falling) Fallen.Fall(dt);
        else if (!CanStand)
        {
            FallReason = "legs gave way";
            Enter(LXBodyPhase.Falling);
        }
        else if (Leap.Kind != Leaping.MoveKind.None) Leap.ByMuscles();
        else Upright.Stand(dt);
    }

    void StayDead()
    {
        if (Armed) Rifle!.Drop(Vector3.Zero, hang: Chance.Next(2) == 0);
        Throw.Release();
        Phase = LXBodyPhase.Dead;
        if (Frozen) return;
        // nothing would ever stop him
        if (IsBelowTheWorld(Skeleton.Pelvis.Rigid.Position)) Freeze();
        else LXRagdoll.Take(Skeleton);
    }

    public void Enter(LXBodyPhase phase)
    {
        if (phase == LXBodyPhase.Walking) Upright.Begin();
        else
        {
            Leap.End();
            Upright.End();
        }
        Phase = phase;
        PhaseTime = 0;
        if (phase is LXBodyPhase.Walking or LXBodyPhase.Falling or LXBodyPhase.OnGround) Arms.LeaveIt();
        Skeleton.GroundNeck(phase is LXBodyPhase.Falling or LXBodyPhase.OnGround);
        if (phase != LXBodyPhase.Falling) return;
        Fallen.Begin();
        Muscles.Relax(0.02f);
        foreach (var part in Skeleton.Parts) part.Shape.PassesThrough = 0;
    }

    /// <summary>He is pushed, but keeps on his feet.</summary>
    internal void Stagger()
    {
        if (Leap.GoesOver) ComeFromHere(FindsHisFeet);
        Leap.End();
        Phase = LXBodyPhase.Staggering;
        PhaseTime = 0;
    }

    // ---- the end, and stillness ----

    public void Kill()
    {
        if (!Skeleton || Skeleton.Dead) return;
        // who dies on a wall falls off it, not into it
        Leap.End();
        Upright.End();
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
        Leap.End();
        Frozen = true;
        Onlookers.Coarsen();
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
        Steering.Halt();
        Leap.End();
        Footing.Shift(offset);
        Pose.Shift(offset);
        found.Shift(offset);
        Gait.Shift(offset);
        Muscles.Shift(offset);
        Fallen.Shift(offset);
    }

    /// <summary>No ground is lower: who gets there falls for ever.</summary>
    const float Bottom = -60;

    /// <summary>Metres that he sinks into the land beyond the map.</summary>
    const float Sinks = 1;

    internal static bool IsBelowTheWorld(Vector3 at)
    {
        var field = LXTrenchField.Now;
        return at.Y < Bottom || (field.OnlySeen(at) && at.Y < field.HeightAt(at) - Sinks);
    }

    internal void LeaveTheWorld()
    {
        Log.Info($"[LX] anim : {Name} tombé hors de la carte");
        LXHealth.Kill(Brain, null);
        Freeze();
    }
}
