namespace Lorvex;

/// <summary>
/// Every soldier has a number on the network for as long as he is there, dead or alive. The host gives it, and tells the
/// players who came and who is gone.
/// </summary>
public static partial class LXNet
{
    static readonly LXNumbers<LXBrain> soldiers = new();

    public static ushort HostIdOf(LXBrain? soldier) => soldiers.Of(soldier);
    public static LXBrain? HostBrain(ushort id) => soldiers.Find(id);

    /// <summary>Gives numbers to who is new, and takes them from who is gone.</summary>
    public static void ScanSoldiers()
    {
        if (!IsHost) return;
        soldiers.Drop(static soldier => !soldier, static id => Broadcast(LXTell.SoldierGone, body => body.Write(id)));
        foreach (var soldier in LXBrain.All)
            if (soldier && soldier.Body && soldier.Body.Body && soldiers.Add(soldier, out var id))
                Broadcast(LXTell.Soldier, body => WriteSpawn(body, id, soldier));
    }

    /// <summary>Takes a soldier out of the battle, and whatever he held with him.</summary>
    public static void Despawn(LXBrain? soldier)
    {
        if (!soldier) return;
        (soldier.PlayerControlled, soldier.Input) = (false, default);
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

    public static void BunkerRespawn() => BunkerRespawn(Me);
}
