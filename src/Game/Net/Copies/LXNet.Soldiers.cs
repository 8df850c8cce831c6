namespace Lorvex;

/// <summary>The network's questions about soldiers.</summary>
public static partial class LXNet
{

    /// <summary>Gives numbers to who is new, and takes them from who is gone.</summary>
    public static void ScanSoldiers()
    {
        if (IsHost) LXCopies.Soldiers.Scan();
    }

    /// <summary>Takes a soldier out of the battle, and whatever he held with him.</summary>
    public static void Despawn(LXBrain? soldier)
    {
        if (!soldier) return;
        soldier.PlayerControlled = false;
        soldier.Input = default;
        foreach (var weapon in (ReadOnlySpan<LXGun?>)[soldier.Primary, soldier.Sidearm, soldier.Launcher])
            if (weapon)
                weapon.Node.Destroy();
        soldier.Node.Destroy();
    }

    /// <summary>The filming mode puts soldiers in, and takes them out.</summary>
    public static void CineScan() => ScanSoldiers();

    public static void CineRemove(LXBrain? soldier)
    {
        if (soldier != MySoldier) Despawn(soldier);
    }

    /// <summary>A visitor of the bunker changes his clothes: a new soldier takes his place.</summary>
    public static void BunkerRespawn(LXPlayer? player)
    {
        if (!IsHost || player == null) return;
        Despawn(player.Soldier);
        Forget(player);
    }
}
