namespace Lorvex;

/// <summary>
/// Who gives a soldier's body its orders, wherever soldiers are simulated: a player through his input, or the bot in him.
/// This file is who he is and what he does in every physics step, in this order.
/// </summary>
public sealed partial class LXBrain : Component
{
    /// <summary>The numbers travel over the network.</summary>
    public enum Role { Rifleman, Medic, Commander, Sniper, Gunner, Operator, Grenadier }

    /// <summary>Seconds in which somebody pinned down recovers his nerve.</summary>
    const float CalmSeconds = 3.5f;

    /// <summary>All soldiers there are: players, bots, puppets of a host's soldiers, and the dead too.</summary>
    public static readonly List<LXBrain> All = [];

    public LXSoldierBody Body = null!;

    // ---- who he is ----

    /// <summary>0 Ukraine, 1 Russia.</summary>
    public int Team;

    public Role Duty;

    /// <summary>1 to 7, by chance.</summary>
    public int Rank = 1;

    /// <summary>Enemies he killed.</summary>
    public int Kills;

    /// <summary>Whom his player became after his death: his last grenade may go off later, and counts for that one.</summary>
    [NotCopied] public LXBrain? NextLife;

    /// <summary>His place among the bots of his side; -1 without one.</summary>
    public int RosterIndex = -1;

    // ---- what his side wants of him ----

    /// <summary>Advance and fight, not hold.</summary>
    public bool Attack;

    public bool HasObjective, HasHome;
    public Vector3 Objective, HomeBase;

    /// <summary>Metres around <see cref="HomeBase"/>.</summary>
    public float HoldRadius;

    /// <summary>He neither waits for the others nor pauses for long.</summary>
    public bool Storming;

    // ---- the player in him ----

    public bool PlayerControlled;
    public LXInput Input;

    /// <summary>One shot for each pull.</summary>
    public bool SemiAuto;

    public double TriggerPulled
    {
        get => PressedAt[LXActions.Fire.Timed];
        set => PressedAt[LXActions.Fire.Timed] = value;
    }

    /// <summary>Where his player's eye was last reported to be.</summary>
    public Vector3 ViewEye;

    public double ViewEyeAt = -10;

    /// <summary>He kneels and does nothing else.</summary>
    public bool ForceKneel;

    /// <summary>0..1: how pinned down he is.</summary>
    public float Suppression;

    public double LastShotTime = -100;

    // ---- what he is made of ----

    internal readonly Skill Skill;
    internal readonly Eyes Eyes;
    internal readonly Aim Aim;
    internal readonly Firing Firing;
    internal readonly Shelter Shelter;
    internal readonly Route Route;
    internal readonly Courage Courage;
    internal readonly Rescue Rescue;
    internal readonly Pilot Pilot;
    internal readonly Wits Wits;

    public LXBrain()
    {
        Skill = new(this);
        Eyes = new(this);
        Aim = new(this);
        Firing = new(this);
        Shelter = new(this);
        Route = new(this);
        Courage = new(this);
        Rescue = new(this);
        Pilot = new(this);
        // his errands are there already
        Wits = new(this);
    }

    // ---- what others ask ----

    public bool Alive => Body && Body.Skeleton && !Body.Skeleton.Dead;

    /// <summary>Where he is: the middle of his pelvis.</summary>
    public Vector3 Here => Body.Skeleton.Pelvis.Rigid.Position;

    public bool Fighter => Duty is Role.Rifleman or Role.Sniper or Role.Gunner or Role.Grenadier;

    public bool Fallen => Body.Phase is LXBodyPhase.Falling or LXBodyPhase.OnGround or LXBodyPhase.Collapsing;

    public bool UnderFire => Suppression > 0.15f || Time.Now - Body.LastAttackTime < 3;

    internal bool Attacking => Attack && Fighter;

    internal int Side => Math.Clamp(Team, 0, 1);

    public static bool DownNow(LXBrain? soldier) => LXHealth.Peek(soldier) is { Down: true };

    /// <summary>A war against bots alone: they care for each other, give up when it is hopeless, and are a little worse.</summary>
    public static bool Milsim => LXNet.Session.Offline;

    [NotCopied] Random? chance;

    /// <summary>His own luck: it doesn't depend on how many others there are.</summary>
    internal Random Chance => chance ??= Rand.Own();

    [NotCopied] int? nature;

    /// <summary>Who he is, where that decides: the same his whole life long.</summary>
    internal int Nature => nature ??= Chance.Next();

    public static string RoleName(Role role) => role switch
    {
        Role.Medic => "Medic",
        Role.Commander => "Officer",
        Role.Sniper => "Sniper",
        Role.Gunner => "Machine gunner",
        Role.Operator => "Drone operator",
        Role.Grenadier => "RPG gunner",
        _ => "Rifleman",
    };

    // ---- his life ----

    protected override void Wake()
    {
        if (!Body) Body = Get<LXSoldierBody>()!;
        if (Body) Body.Alarm.NearMiss += OnNearMiss;
        All.Add(this);
        Crowd.Forget();
    }

    // puppets of a host's soldiers are switched off, yet they are there
    protected override void SwitchedOff()
    {
        if (Body) Body.Orders = default;
        Shelter.LeaveCover();
    }

    protected override void Destroyed()
    {
        All.Remove(this);
        Crowd.Forget();
        Eyes.Forget(this);
    }

    protected override void Step()
    {
        if (!Body || !Body.Skeleton) return;
        if (Body.Skeleton.Dead)
        {
            Body.Orders = default;
            BeDead();
            return;
        }
        Suppression = Smooth.Toward(Suppression, 0, Time.Delta / CalmSeconds);
        Restock();
        FinishReload();
        Eyes.Perceive();
        if (LXCar.Ride(this))
        {
            Body.Orders = default;
            // in there his keys were for the vehicle
            asked.Taken();
            return;
        }
        GrenadeStep();
        UnstowWhenFree();

        var orders = new LXOrders { Active = true, Speed = Body.WalkSpeed };
        if (PlayerControlled) orders.Carry = LXCarry.HighReady;
        if (!PlayerControlled) Wits.Step(ref orders);
        else if (Pilot.Flying) Pilot.Sit(ref orders);
        else PlayerStep(ref orders);
        Body.Orders = orders;
        asked.Taken();
    }

    /// <summary>For measurements, which step him themselves.</summary>
    internal void Think() => Step();

    /// <summary>A shot passed him by so many metres.</summary>
    public void OnNearMiss(float distance) =>
        Suppression = Math.Clamp(Suppression + 0.4f - 0.3f * Math.Clamp(distance / 2.5f, 0, 1), 0, 1);

    // ---- his place in the world ----

    /// <summary>Puts him on his feet somewhere else, in the posture that he has, and keeps him there.</summary>
    public void Teleport(Vector3 feet) => Move(feet - Here with { Y = Body.GroundHeight });

    /// <summary>All of him at once, and all that he remembers of where he is.</summary>
    public void Move(Vector3 offset)
    {
        foreach (var part in Body.Skeleton.Parts)
        {
            part.Node.Position = part.Rigid.Position + offset;
            if (!part.Rigid.Kinematic)
            {
                part.Rigid.Velocity = Vector3.Zero;
                part.Rigid.Spin = Vector3.Zero;
            }
        }
        Body.Shift(offset);
    }

    NavBlock? lyingThere;
    double nextCorpseCheck;

    /// <summary>His cover is free again, and once he lies still the others' ways lead around him.</summary>
    void BeDead()
    {
        Wits.Die();
        if (Time.Now < nextCorpseCheck || Body.Skeleton.PelvisVelocity.LengthSquared() > 0.25f) return;
        nextCorpseCheck = Time.Now + 2;
        if (!lyingThere) lyingThere = new Node("Body (walk round)", Node) { Layer = LXLayers.Passed }.Add<NavBlock>();
        var head = Body.Skeleton.Head.Rigid.Position;
        var feet = (Body.Skeleton.Feet[0].Rigid.Position + Body.Skeleton.Feet[1].Rigid.Position) / 2;
        var along = (head - feet).Flat;
        var turn = along.Length() > 0.1f ? Rotations.Look(along) : Quaternion.Identity;
        lyingThere!.Node.SetPose(((head + feet) / 2) with { Y = MathF.Min(head.Y, feet.Y) }, turn);
        (lyingThere.Center, lyingThere.Size) = (new Vector3(0, 0.25f, 0),
            new Vector3(0.55f, 0.5f, MathF.Max(along.Length() + 0.25f, 0.8f)));
    }
}
