namespace Lorvex;

/// <summary>
/// The catalogue: every weapon that a soldier can carry, as long as there is a model of it. Those that everybody is given are always there.
/// </summary>
public static partial class LXWeaponList
{
    public const string DefaultPrimary = "akm";
    public const string DefaultPistol = "colt1911";
    public const string Launcher = "rpg7";

    // The rows hold what a barrel does in a vice. In the hands of our soldiers weapons shoot
    // closer, and fast bullets reach farther.
    const float DispersionInPlay = 0.5f;
    const float DragInPlay = 0.6f;
    const float FastBullet = 300;

    public static readonly LXWeaponDef[] All = Build(Resources.Has<Model>);

    /// <summary>Of all that could be there.</summary>
    public static IEnumerable<string> Ids => Rows().Select(static weapon => weapon.Id);

    static readonly Dictionary<string, LXWeaponDef> byId = All.ToDictionary(weapon => weapon.Id);

    internal static LXWeaponDef[] Build(Func<string, bool> isThere)
    {
        LXWeaponDef[] all = [.. Rows().Where(weapon => weapon.Id is DefaultPrimary or DefaultPistol || isThere(weapon.KitPath))];
        foreach (var weapon in all)
        {
            weapon.Dispersion *= DispersionInPlay;
            if (weapon.MuzzleVelocity > FastBullet) weapon.Drag *= DragInPlay;
        }
        return all;
    }

    /// <summary>Old ids lead to the weapon that took their place.</summary>
    public static LXWeaponDef? Get(string? id) => id == null ? null : byId.GetValueOrDefault(LXWeapons.Remap(id));

    public static LXWeaponDef? GetOr(string? id, string fallback) => Get(id) ?? Get(fallback);

    internal static bool Holds(string id) => byId.ContainsKey(id);

    public static IEnumerable<LXWeaponDef> Primaries =>
        All.Where(weapon => weapon.Class is not (LXWeaponClass.Pistol or LXWeaponClass.Launcher));

    /// <summary>What bots of a side draw their rifles from: some are there more often.</summary>
    public static IEnumerable<LXWeaponDef> ForBots(int side) =>
        All.Where(weapon => weapon.Side == Both || weapon.Side == side + 1).SelectMany(weapon => Enumerable.Repeat(weapon, weapon.Bots));

    /// <summary>What can be had of these, by class and name; who takes a hidden one would get another in its place.</summary>
    public static LXWeaponDef[] Issued(IEnumerable<LXWeaponDef> all) =>
        [.. all.Where(static weapon => !LXWeapons.Hidden(weapon.Id))
            .OrderBy(static weapon => weapon.Class).ThenBy(static weapon => weapon.Name)];

    public static IEnumerable<LXWeaponDef> Pistols => All.Where(weapon => weapon.Pistol);

    public static string ClassName(LXWeaponClass kind) => kind switch
    {
        LXWeaponClass.MachineGun => "Machine gun",
        LXWeaponClass.Marksman => "Marksman rifle",
        LXWeaponClass.Pistol => "Pistol",
        LXWeaponClass.Launcher => "Grenade launcher",
        _ => "Assault rifle",
    };
}
