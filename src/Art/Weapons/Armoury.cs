namespace Lorvex.Art;

/// <summary>All weapons that the game knows, from their families.</summary>
public static class Armoury
{
    public static IEnumerable<(string Id, Func<Kit> Build)> Kits =>
    [
        .. Kalashnikovs.Kits, .. Carbines.Kits, .. Modular.Kits, .. RollerLocked.Kits, .. Marksmen.Kits, .. BoltActions.Kits,
        .. MachineGuns.Kits, .. Compacts.Kits, .. Shotguns.Kits, .. Pistols.Kits, .. Launchers.Kits,
    ];

    [Recipes]
    static IEnumerable<Recipe> Recipes() => Kits.Select(kit => Kit.ToMake("Lorvex/Weapons/" + kit.Id, kit.Build));
}
