namespace Lorvex;

/// <summary>
/// What earlier versions sold. Helmets that only have another number now stay his who bought them; what is no more is paid back, once.
/// </summary>
public static class LXOldPurchases
{
    const string PaidBack = "lx.look.mig272";
    const string FibreDrone = "d:2";

    /// <summary>BRV by their old numbers.</summary>
    static readonly int[] oldHelmets = [350, 350, 300, 350, 400, 400, 250, 250, 350, 350], oldMounts = [0, 100, 100, 150];

    /// <summary>The fibre drone became a better one, with another price.</summary>
    const int OldDrone = 1500;

    // Helmets from this old number on are still sold, and count from 1.
    const int FirstKept = 11;
    const int Kept = 6;

    static string OldHelmet(int number) => $"lk:0:helmet:{number}";
    static string OldMount(int number) => $"lk:0:nvgmount:{number}";

    internal static void PayBack()
    {
        if (Prefs.GetInt(PaidBack) == 1) return;
        Prefs.SetInt(PaidBack, 1);
        var money = oldHelmets.Where(static (_, number) => LXCatalog.Bought(OldHelmet(number))).Sum()
            + oldMounts.Where(static (_, number) => LXCatalog.Bought(OldMount(number))).Sum();
        if (LXCatalog.Bought(FibreDrone))
        {
            money += OldDrone;
            Prefs.SetInt(LXCatalog.OwnKey(FibreDrone), 0);
        }
        for (var i = 0; i < Kept; i++)
            if (LXCatalog.Bought(OldHelmet(FirstKept + i)))
                Prefs.SetInt(LXCatalog.OwnKey(LXLook.ItemId(0, "helm", i + 1)), 1);
        if (money > 0)
        {
            LXBravo.Balance = LXBravo.Sum(LXBravo.Balance, money);
            Log.Info($"[LX] kits de casque remboursés : {money}");
        }
        Prefs.Save();
    }
}
