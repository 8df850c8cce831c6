namespace Lorvex;

/// <summary>
/// Through here shots and explosions (LXCombat.Blasts.cs) reach soldiers. One lives in every battle, on hosts and clients
/// alike: who may decide about wounds is asked further on. Without a battle every call here does nothing.
/// </summary>
public sealed partial class LXCombat : Component
{
    public static LXCombat? Instance { get; private set; }

    sealed partial class Memory
    {
        public Func<LXSoldierBody, LXSoldierBody, bool>? Friendly;
        public Action<Vector3, LXSoldierBody?>? ShotFired;
        public Action<LXSoldierBody?, LXBone>? Hit;
    }

    static Memory Now => Scenes.Own<Memory>();

    /// <summary>Are two soldiers on the same side? Until a battle says so, nobody is.</summary>
    public static Func<LXSoldierBody, LXSoldierBody, bool>? Friendly
    {
        get => Now.Friendly;
        set => Now.Friendly = value;
    }

    /// <summary>A shot, where its muzzle was, or an explosion, and whose it was. Who listens does so until the battle is over.</summary>
    public static event Action<Vector3, LXSoldierBody?>? ShotFired
    {
        add => Now.ShotFired += value;
        remove => Now.ShotFired -= value;
    }

    /// <summary>Somebody's shot struck somebody.</summary>
    public static event Action<LXSoldierBody?, LXBone>? Hit
    {
        add => Now.Hit += value;
        remove => Now.Hit -= value;
    }

    protected override void Wake()
    {
        Instance = this;
        World.Begin<LXHealth>();
    }

    protected override void Frame() => LXBullets.Fly(Time.Delta);

    protected override void Destroyed()
    {
        if (Instance == this) Instance = null;
    }

    // ---- shots ----

    /// <summary>A shot is heard, by players and by soldiers.</summary>
    public static void Report(Vector3 muzzle, LXWeaponDef weapon, LXSoldierBody? shooter)
    {
        if (!Instance) return;
        LXGunSounds.Shot(muzzle, LXMods.SoundDef(weapon, shooter));
        Now.ShotFired?.Invoke(muzzle, shooter);
    }

    /// <summary>
    /// A bullet strikes a soldier. A client calls it too, without a shooter, for the shots of its own player: blood is seen at
    /// once, and the host decides.
    /// </summary>
    /// <param name="with">What the dead read; without it the rifle in the shooter's hands.</param>
    /// <param name="fired">From his own barrel: if he plays on another machine, that may have claimed this hit.</param>
    public static void Strike(LXSoldierBody? shooter, LXBone? part, Vector3 point, Vector3 normal, Vector3 direction,
        float energy, bool exits, string? with = null, bool fired = false)
    {
        if (!part) return;
        if (shooter && part.Owner.Get<LXSoldierBody>() is { } victim)
            Blame(victim, shooter, with ?? (shooter.Rifle ? shooter.Rifle!.Def.Name : ""));
        LXHealth.Hit(shooter, part, point, normal, direction, energy, exits, blast: false, fired);
        Now.Hit?.Invoke(shooter, part);
    }

    static void Blame(LXSoldierBody victim, LXSoldierBody attacker, string with)
    {
        if (victim == attacker)
        {
            victim.HurtHimselfWith = with;
            return;
        }
        victim.LastAttacker = attacker;
        victim.LastAttackTime = Time.Now;
        victim.LastAttackWith = with;
    }

    public static void SurfaceHit(in Hit hit, Vector3 direction, bool sound) => LXVfx.Impact(hit, direction, sound);

    /// <summary>A bullet's whole way: enemies near it know that they are shot at.</summary>
    public static void Sense(LXSoldierBody? shooter, Vector3 from, Vector3 to)
    {
        var friendly = Friendly;
        foreach (var soldier in LXBrain.All)
            if (soldier.Body && soldier.Body != shooter && !(shooter && friendly?.Invoke(shooter, soldier.Body) == true))
                soldier.Body.SenseShot(from, to);
    }
}
