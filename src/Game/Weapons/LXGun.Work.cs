namespace Lorvex;

/// <summary>What it does by itself: it kicks, grows hot, throws its bolt back and takes a new magazine.</summary>
public sealed partial class LXGun
{
    // ---- shots ----

    /// <summary>How the spring that brings it back after a shot pulls and brakes: a little soft, so that it just swings past.</summary>
    const float RecoilSpring = 121, RecoilDamper = 18.7f;

    /// <summary>Degrees that the muzzle is up and to the right, and metres that the weapon is back.</summary>
    Vector3 kick, kickSpeed;

    double lastShot = -10;

    public double LastShotAt => lastShot;

    /// <summary>0..1.</summary>
    public float Heat;

    /// <summary>One shot: the weapon kicks, heats up and has a round less. Puppets repeat with it what others fired.</summary>
    public void Fired(float strength)
    {
        var shaken = (Rested ? 0.5f : 1) * Def.Recoil * strength * (1.45f - 0.6f * steadiness);
        kickSpeed += new Vector3((Pistol ? 1.5f : 1) * Rand.Range(30, 42), Rand.Range(-13, 19), Pistol ? 0.25f : 0.6f) * shaken;
        lastShot = Time.Now;
        var warmth = Def.Class switch { LXWeaponClass.Launcher => 0, LXWeaponClass.Pistol => 0.012f, LXWeaponClass.MachineGun => 0.02f, _ => 0.028f };
        Heat = MathF.Min(Heat + warmth, 1);
        if (Rounds > 0) Rounds--;
        ShotsFired++;
    }

    // ---- reloading ----

    /// <summary>When the last reload began and how long it takes; written too, where somebody else's weapon is shown.</summary>
    public double ReloadStartTime = -10;

    public float ReloadDuration;

    public bool ReloadFromEmpty { get; private set; }
    public int ReloadCount { get; private set; }

    /// <summary>0..1 while it is reloaded, else 0.</summary>
    public float ReloadProgress => Time.Now < ReloadStartTime + ReloadDuration ? (float)(Time.Now - ReloadStartTime) / ReloadDuration : 0;

    /// <summary>The hands begin; whoever ordered it fills the magazine when they are done.</summary>
    public void BeginReload(float duration)
    {
        (ReloadStartTime, ReloadDuration, ReloadFromEmpty) = (Time.Now, duration, Loaded == 0);
        magazineFell = false;
        ReloadCount++;
    }

    public void Refill() => Rounds = Def.Magazine;

    /// <summary>The shares of a reload between which the magazine is out, and the bolt is worked.</summary>
    const float MagazineOut = 0.18f, MagazineIn = 0.62f, BoltBack = 0.84f, BoltHome = 0.93f;

    bool magazineFell;

    /// <summary>Empty, a pistol's slide stays open.</summary>
    public bool LockedBack => Pistol && Rounds == 0;

    // ---- each frame ----

    void Work()
    {
        var reload = ReloadProgress;
        Smooth.Swing(ref kick, ref kickSpeed, RecoilSpring, RecoilDamper, Time.Delta);
        Heat = MathF.Max(Heat - Time.Delta * (0.03f * Heat + 0.012f), 0);

        if (bolt) bolt.LocalPosition = boltHome - Vector3.UnitZ * (BoltTravel * BoltOpen(reload));
        if (magazine) magazine.Active = reload is <= MagazineOut or >= MagazineIn;
        if (!magazineFell && reload is > MagazineOut and < MagazineIn) magazineFell = true;
        if (grenade) grenade.Active = Loaded > 0 && reload is 0 or > 0.5f;
    }

    /// <summary>0..1: how far it is back.</summary>
    float BoltOpen(float reload)
    {
        // thrown back by a shot, and home again
        const float Back = 0.03f, Stays = 0.045f, Home = 0.095f;
        var since = (float)(Time.Now - lastShot);
        var open = since < Back ? Smooth.Step(since / Back) : since < Stays ? 1 : since < Home ? 1 - MathF.Pow((since - Stays) / (Home - Stays), 2) : 0;
        if (reload is > BoltBack and < BoltHome) open = MathF.Max(open, Smooth.Step((reload - BoltBack) / 0.06f));
        return LockedBack && reload == 0 ? 1 : open;
    }
}
