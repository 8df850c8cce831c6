namespace Lorvex.Art;

/// <param name="Id">As the game calls its model.</param>
/// <param name="Hands">How it is held and loaded.</param>
sealed record Weapon(string Id, Handling Hands, Func<Kit> Build);

/// <summary>All weapons that the game knows, from their families.</summary>
static class Armoury
{
    public static IEnumerable<Weapon> Kits =>
    [
        .. Kalashnikovs.Kits, .. Carbines.Kits, .. Modular.Kits, .. RollerLocked.Kits, .. Marksmen.Kits, .. BoltActions.Kits,
        .. MachineGuns.Kits, .. Compacts.Kits, .. Shotguns.Kits, .. Pistols.Kits, .. Launchers.Kits,
    ];

    [Recipes]
    static IEnumerable<Recipe> Recipes() => Kits.Select(kit => Kit.ToMake("Lorvex/Weapons/" + kit.Id, kit.Build));
}
