namespace Lorvex.Art;

/// <param name="Id">As the game calls its model.</param>
/// <param name="Hands">How it is held and loaded.</param>
sealed record Weapon(string Id, Handling Hands, Func<Workpiece> Build);

/// <summary>All weapons that the game knows, from their families.</summary>
static class Armoury
{
    public static IEnumerable<Weapon> All =>
    [
        .. Kalashnikovs.All, .. Carbines.All, .. Modular.All, .. RollerLocked.All, .. Marksmen.All, .. BoltActions.All,
        .. MachineGuns.All, .. Compacts.All, .. Shotguns.All, .. Pistols.All, .. Launchers.All,
    ];

    [Recipes]
    static IEnumerable<Recipe> Recipes() => All.Select(one => Workpiece.ToMake("Lorvex/Weapons/" + one.Id, one.Build));
}
