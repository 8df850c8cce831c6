namespace Lorvex;

/// <summary>
/// Every soldier has a number on the network for as long as he is there, dead or alive. The host gives it, and tells the
/// players who came and who is gone.
/// </summary>
public static partial class LXNet
{
    static readonly Dictionary<LXBrain, ushort> idOf = [];
    static readonly Dictionary<ushort, LXBrain> brainOf = [];
    static readonly List<LXBrain> gone = [];
    static ushort lastSoldierId;

    public static ushort HostIdOf(LXBrain? soldier) => soldier is not null && idOf.TryGetValue(soldier, out var id) ? id : (ushort)0;
    public static LXBrain? HostBrain(ushort id) => brainOf.GetValueOrDefault(id);

    /// <summary>Gives numbers to who is new, and takes them from who is gone.</summary>
    public static void ScanSoldiers()
    {
        if (!IsHost) return;
        foreach (var soldier in idOf.Keys)
            if (!soldier)
                gone.Add(soldier);
        foreach (var soldier in gone)
        {
            idOf.Remove(soldier, out var id);
            brainOf.Remove(id);
            Broadcast(LXTell.SoldierGone, body => body.Write(id));
        }
        gone.Clear();

        foreach (var soldier in LXBrain.All)
        {
            if (!soldier || !soldier.Body || !soldier.Body.Body || idOf.ContainsKey(soldier)) continue;
            var id = NextFree(ref lastSoldierId, brainOf);
            idOf[soldier] = id;
            brainOf[id] = soldier;
            Broadcast(LXTell.Soldier, body => WriteSpawn(body, id, soldier));
        }
    }

    /// <summary>After the highest number comes 1 again, and whatever is still in use is left out. 0 means nobody.</summary>
    internal static ushort NextFree<T>(ref ushort last, Dictionary<ushort, T> used)
    {
        do last++;
        while (last == 0 || used.ContainsKey(last));
        return last;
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
