using static Lorvex.LXWeaponClass;

namespace Lorvex;

/// <summary>The catalogue: every weapon that a soldier can carry.</summary>
public static class LXWeaponList
{
    public static LXWeaponDef? Get(string id) => Array.Find(All, weapon => weapon.Id == id);

    public static readonly LXWeaponDef[] All =
    [
        new("rpg7", "RPG-7", Launcher) { KitPath = "Lorvex/Weapons/rpg7lx" },
        new("akm", "AK-74"),
        new("ak74l", "AK-74 (light wood)"),
        new("ak74b", "AK-74M (brown)"),
        new("ak74z", "AK-74 wz.96"),
        new("ak74n", "AK-74M"),
        new("ak74p", "AK-74M (plum)"),
        new("ak74t", "AK-74M Tactical"),
        new("m4a1", "M4A1"),
        new("acr", "ACR"),
        new("m4b2", "M4 Block II"),
        new("acwi", "ACWI"),
        new("cm2000", "CM-2000", Marksman, LXSight.Scope),
        new("scb750", "SCB-750", Marksman, LXSight.Scope),
        new("m890", "M890 Shotgun"),
        new("ak12", "AK-12"),
        new("mk18", "Mk18 CQBR"),
        new("ak200", "AK-200"),
        new("m16a4", "M16A4"),
        new("asval", "AS Val"),
        new("g3", "G3A3"),
        new("mk14", "Mk 14 EBR", Marksman),
        new("svdm", "SVD Dragunov", Marksman),
        new("l96", "L96A1", Marksman, LXSight.Scope),
        new("kar98k", "Kar98k", Marksman),
        new("mp5", "MP5"),
        new("p90", "P90"),
        new("vector", "Vector"),
        new("mg5", "MG5", MachineGun),
        new("rpk", "RPK", MachineGun),
        new("pkm", "PKM", MachineGun),
        new("ksg12", "KSG-12"),
        new("drake12", "Drake-12"),
        new("colt1911", "M1911", Pistol),
        new("g18", "X18", Pistol),
        new("deagle", "DGL-50", Pistol),
    ];
}
