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

    /// <summary>1..7.</summary>
    public int Rank = 1;

    /// <summary>Enemies he killed.</summary>
    public int Kills;

    /// <summary>His place among the bots of his side; -1 without one.</summary>
    public int RosterIndex = -1;

    // ---- what his side wants of him ----

    /// <summary>Advance and fight, not hold.</summary>
    public bool Attack;

    public bool HasObjective, HasHome;
    public Vector3 Objective, HomeBase;

    /// <summary>Metres around <see cref="HomeBase"/>.</summary>
    public float HoldRadius;

    public LXBasePoint? CaptureGoal;

    /// <summary>He neither waits for the others nor pauses for long.</summary>
    public bool Storming;

    // ---- how good he is, as a bot ----

    /// <summary>Metres: how far he sees, hears and opens fire, and how near somebody is noticed at once.</summary>
    public float SightRange = 120, HearingRange = 250, EngageRange = 65, SpotDistance = 28;

    /// <summary>Degrees from side to side.</summary>
    public float FieldOfView = 130;

    /// <summary>How far he aims off, and the seconds he needs to notice somebody and to settle his aim.</summary>
    public float Accuracy = 0.45f, ReactionTime = 0.45f, AimSettle = 0.9f;

    /// <summary>Those three were made worse already.</summary>
    public bool Nerfed;

    // ---- the player in him ----

    public bool PlayerControlled;
    public LXInput Input;

    /// <summary>One shot for each pull.</summary>
    public bool SemiAuto;

    /// <summary>When the trigger was last pulled, and when he last chose a weapon.</summary>
    public double TriggerPulled = -10, WeaponPickAt = -10;

    /// <summary>Where his player's eye was last reported to be.</summary>
    public Vector3 ViewEye;

    public double ViewEyeAt = -10;

    /// <summary>He kneels and does nothing else.</summary>
    public bool ForceKneel;

    /// <summary>0..1: how pinned down he is.</summary>
    public float Suppression;

    public double LastShotTime = -100;

    // ---- what others ask ----

    public bool Alive => Body && Body.Body && !Body.Body.Dead;

    /// <summary>Where he is: the middle of his pelvis.</summary>
    public Vector3 Here => Body.Body.Pelvis.Body.Position;

    public bool Fighter => Duty is Role.Rifleman or Role.Sniper or Role.Gunner or Role.Grenadier;

    public bool Fallen => Body.Phase is LXBodyPhase.Falling or LXBodyPhase.OnGround or LXBodyPhase.Collapsing;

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
        if (Body) Body.NearMiss += OnNearMiss;
        All.Add(this);
    }

    // puppets of a host's soldiers are switched off, yet they are there
    protected override void SwitchedOff()
    {
        if (Body) Body.Orders = default;
        LeaveCover();
    }

    protected override void Destroyed()
    {
        All.Remove(this);
        ForgetEnemy();
    }

    protected override void Step()
    {
        if (!Body || !Body.Body) return;
        if (Body.Body.Dead)
        {
            Body.Orders = default;
            BeDead();
            return;
        }
        Suppression = Smooth.Toward(Suppression, 0, Time.Delta / CalmSeconds);
        Restock();
        FinishReload();
        Perceive();
        GrenadeStep();
        UnstowWhenFree();

        var orders = new LXOrders { Active = true, Speed = Body.WalkSpeed };
        if (PlayerControlled) orders.Carry = LXCarry.HighReady;
        if (PlayerControlled) PlayerStep(ref orders);
        else BotStep(ref orders);
        Body.Orders = orders;
    }

    /// <summary>A shot passed him by so many metres.</summary>
    public void OnNearMiss(float distance) =>
        Suppression = Math.Clamp(Suppression + 0.4f - 0.3f * Math.Clamp(distance / 2.5f, 0, 1), 0, 1);

    // ---- the bot in him, in files of its own ----

    /// <summary>Whom he sees and hears; players know it too, for their side.</summary>
    partial void Perceive();

    /// <summary>What he does now, from his own wits.</summary>
    partial void BotStep(ref LXOrders orders);

    /// <summary>Gives the place he hides in to somebody else.</summary>
    partial void LeaveCover();

    /// <summary>Neither side remembers him any more.</summary>
    partial void ForgetEnemy();

    /// <summary>The others walk around him.</summary>
    partial void BeDead();
}
