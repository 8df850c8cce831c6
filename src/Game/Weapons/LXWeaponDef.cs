namespace Lorvex;

/// <summary>The numbers travel over the network.</summary>
public enum LXWeaponClass { Rifle, MachineGun, Marksman, Pistol, Launcher }

/// <summary>Which family of gunshots it sounds like.</summary>
public enum LXGunSound { Pistol, Rifle, Sniper, Shotgun, Suppressed }

/// <summary>The sounds of a weapon, as the files in "Lorvex/Sounds" are called.</summary>
/// <param name="Shots">With a number behind it.</param>
/// <param name="Reload">From the magazine's release to the bolt; none: those of <paramref name="Shots"/>.</param>
/// <param name="Pitch">How much higher it sounds than others with the same shots.</param>
/// <param name="Silenced">Its shots with a silencer on it.</param>
public sealed record LXGunVoice(string Shots, string? Reload = null, float Pitch = 1, string Silenced = "socom")
{
    /// <summary>Of whatever has none of its own, like the guns of vehicles.</summary>
    public static LXGunVoice Of(LXGunSound kind, float pitch) => kind switch
    {
        LXGunSound.Pistol => new("vask_x18", null, pitch),
        LXGunSound.Sniper => new("sniper50", "vask_l96x", pitch),
        LXGunSound.Shotgun => new("shotgun", "vask_kxg12", pitch),
        LXGunSound.Suppressed => new("socom", "vask_mx16a4", pitch),
        _ => new("ak", "vask_ak", pitch),
    };
}

public enum LXSight { Iron, Reflex, Scope }

/// <summary>What one sees in a built-in telescope.</summary>
public enum Reticle { None, Razor, PSO }

/// <summary>What there is to say about a weapon, in soldiers' hands or on a vehicle. Everybody shares the record of a kind.</summary>
public sealed record LXWeaponDef
{
    /// <summary>Short and in lower case; also its name on the network and in preferences.</summary>
    public string Id = "";

    public string Name = "", Caliber = "", Blurb = "";

    /// <summary>Where its model lies; none for the guns of vehicles.</summary>
    public string KitPath = "";

    /// <summary>0 for both sides; else that of the side, and one more. The others must buy it.</summary>
    public int Side;

    /// <summary>BRV; 0: everybody has it.</summary>
    public int Price = 500;

    /// <summary>Bots of its side come with it; one with 2 is drawn twice as often as one with 1. 0: never.</summary>
    public int Bots;

    public LXWeaponClass Class;

    /// <summary>Its receiver has a rail at the left side; what belongs on top needs one more that reaches over the cover.</summary>
    public bool SideRailed;

    // ---- the bullet ----

    /// <summary>Metres a second.</summary>
    public float MuzzleVelocity;

    /// <summary>Kilograms.</summary>
    public float BulletMass;

    /// <summary>Bullets that leave the barrel at once.</summary>
    public int Pellets = 1;

    /// <summary>Over each metre the bullet loses this share of its speed.</summary>
    public float Drag;

    /// <summary>Minutes of angle.</summary>
    public float Dispersion = 2;

    /// <summary>Metres at which the sights are right.</summary>
    public float Zero = 100;

    /// <summary>Of the streaks that a mounted gun draws.</summary>
    public Color Tracer = new(1, 0.3f, 0.12f);

    // ---- firing and loading ----

    /// <summary>Shots a minute.</summary>
    public float Rpm;

    public int Magazine;
    public bool Auto, Semi = true;

    /// <summary>Seconds for a new magazine, and when the weapon was empty; 0 if that takes no longer.</summary>
    public float Reload, ReloadEmpty;

    /// <summary>Seconds of a weapon that takes single cartridges: to open it, for each one, and to close it.</summary>
    public float ReloadStart, ReloadRound, ReloadEnd;

    // ---- in the hands ----

    /// <summary>1 is the kick of an AK-74.</summary>
    public float Recoil = 1;

    /// <summary>Kilograms.</summary>
    public float Mass;

    public LXSight Sight;
    public Reticle Reticle;
    public float MinZoom = 1, MaxZoom = 1;

    /// <summary>Metres from the rear sight to the eye.</summary>
    public float EyeRelief = 0.09f;

    /// <summary>Its peep stands far back: so many metres farther behind it is the eye. 0: it comes closer to the iron sights.</summary>
    public float BehindPeep;

    /// <summary>How many shots a bot fires at once.</summary>
    public (int Least, int Most) Burst = (3, 6);

    /// <summary>Metres.</summary>
    public float EffectiveRange;

    // ---- what one hears and sees ----

    public LXGunSound Sound = LXGunSound.Rifle;

    /// <summary>None: that of its family of gunshots, at its pitch.</summary>
    public LXGunVoice? Voice;

    public float Pitch = 1, Loudness = 1, Flash = 1;

    /// <summary>Built with a silencer.</summary>
    public bool Suppressed;

    // Whose cases it throws out, how much larger they are, and where they go.
    public string CaseKit = "";
    public Vector3 CaseScale = Vector3.One, Eject = new(1, 0.45f, -0.1f);

    /// <summary>Metres a second.</summary>
    public float EjectSpeed = 3.4f;

    LXWeaponKit? kit;
    bool looked;

    /// <summary>None when there is no such model.</summary>
    public LXWeaponKit? Kit
    {
        get
        {
            if (looked) return kit;
            looked = true;
            if (KitPath != "" && Resources.Get<Model>(KitPath) is { } model) kit = new LXWeaponKit(model);
            // a telescope without lenses shows nothing
            if (Sight == LXSight.Scope && kit is not { HasOptic: true })
            {
                Sight = LXSight.Iron;
                MinZoom = 1;
                MaxZoom = 1;
            }
            return kit;
        }
    }

    public bool Pistol => Class == LXWeaponClass.Pistol;
    public bool Launcher => Class == LXWeaponClass.Launcher;

    /// <summary>Seconds from shot to shot.</summary>
    public float Interval => 60 / MathF.Max(Rpm, 1);

    /// <summary>Seconds to fill it up when so many rounds are left.</summary>
    public float ReloadFor(int loaded) =>
        loaded < 1 && ReloadEmpty > 0 ? ReloadEmpty
        : ReloadRound > 0 ? ReloadStart + ReloadRound * Math.Max(Magazine - Math.Max(loaded, 0), 1) + ReloadEnd
        : Reload;

    // ---- the bullet on its way ----

    /// <summary>How hard it hits at this speed; the bullet of an AK-74 as it leaves the muzzle has about 1.8.</summary>
    public float Energy(float speed) => LXBullets.EnergyOf(BulletMass, speed);

    public float FlightTime(float distance) =>
        Drag > 1e-6f ? (MathF.Exp(Drag * distance) - 1) / (Drag * MuzzleVelocity) : distance / MuzzleVelocity;

    /// <summary>Metres that the bullet has fallen by then.</summary>
    public float Drop(float distance) => 4.905f * FlightTime(distance) * FlightTime(distance);

    /// <summary>A weapon is itself, whatever its numbers.</summary>
    public bool Equals(LXWeaponDef? other) => ReferenceEquals(this, other);

    public override int GetHashCode() => Id.GetHashCode();
    public override string ToString() => Name;
}
