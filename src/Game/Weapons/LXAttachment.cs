namespace Lorvex;

/// <summary>
/// Something that can be fixed to weapons. Its row holds all there is to say of it: by that the shop sells it, weapons are dressed
/// with it, and soldiers' mods name it.
/// </summary>
public sealed partial class LXAttachment
{
    /// <summary>Where on a weapon. There is room for one thing at each.</summary>
    public enum Spot { Lens, Muzzle, Side, Top, Handguard, Receiver }

    /// <summary>Its name in mods, in preferences and in the ids of the shop.</summary>
    public required char Letter { get; init; }

    public required Spot On { get; init; }

    // ---- in the shop ----

    public string Name { get; init; } = "";

    /// <summary>BRV; 0: nobody sells it.</summary>
    public int Price { get; init; }

    /// <summary>0: as much as for a rifle.</summary>
    public int PistolPrice { get; init; }

    /// <summary>On the page that sets a weapon up, and what it says below that.</summary>
    public string Title { get; init; } = "";

    public string About { get; init; } = "";

    /// <summary>Of the weapons that it fits, those that one can buy it for.</summary>
    public Func<LXWeaponDef, bool> SoldFor { get; init; } = static _ => true;

    // ---- on the weapon ----

    /// <summary>Of what hangs on the weapon.</summary>
    public string Node { get; init; } = "";

    /// <summary>In "Lorvex/Attach"; none: it can't be seen, or is built by hand.</summary>
    public string Model { get; init; } = "";

    /// <summary>
    /// The same with a foot for the rail at the left side of older receivers; none: there it needs a rail over the cover.
    /// </summary>
    public string SideModel { get; init; } = "";

    /// <summary>Metres from the muzzle to where the eye looks into it, there.</summary>
    public Vector3 SideAt { get; init; } = new(0, 0.0879f, -0.6244f);

    public bool Pistols { get; init; }

    /// <summary>If somebody claims to have several in the same place, he has the one with the lowest.</summary>
    public int Rank { get; init; }

    // ---- to the eye behind it ----

    /// <summary>1: it only shows a mark.</summary>
    public float Zoom { get; init; } = 1;

    public bool Thermal { get; init; }

    /// <summary>Its mark is a ring with a dot.</summary>
    public bool Ring { get; init; }

    /// <summary>For one weapon it is a thing of its own to buy.</summary>
    public string ItemFor(string weapon) => $"m:{weapon}:{Letter}";

    public string NameFor(LXWeaponDef weapon) => $"{Name} · {weapon.Name}{(On == Spot.Lens ? " scope" : "")}";

    public bool Fits(LXWeaponDef weapon) => !weapon.Launcher && (Pistols || !weapon.Pistol) && On switch
    {
        Spot.Lens => weapon.Sight == LXSight.Scope,
        Spot.Top => weapon.Sight != LXSight.Scope,
        Spot.Muzzle => !weapon.Suppressed,
        Spot.Receiver => weapon.SideRailed,
        _ => true,
    };
}
