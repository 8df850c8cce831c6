namespace Lorvex;

/// <summary>What the player has earned, and what he has bought.</summary>
public static class LXBravo
{
    const string Purse = "lx.bravo";
    const int FirstMoney = 300;

    /// <summary>For an enemy, and for somebody of the own side.</summary>
    const int KillReward = 25, AllyPenalty = 50;

    public static int Balance => Prefs.GetInt(Purse, FirstMoney);

    public static bool Owns(string item) => Prefs.GetInt("lx.own." + item) == 1;

    public static void Own(string item)
    {
        Prefs.SetInt("lx.own." + item, 1);
        Prefs.Save();
    }

    /// <summary>Below 0 it is taken from him; he is never in debt.</summary>
    public static void Add(int amount, string why)
    {
        if (amount == 0) return;
        Prefs.SetInt(Purse, (int)Math.Clamp((long)Balance + amount, 0, int.MaxValue));
        Prefs.Save();
        var change = $"{amount:+0;-0} BRV  {LXLang.T(why)}";
        LXNotice.Show(change);
    }

    // ---- on a server ----

    internal static void Watch()
    {
        LXHealth.Died -= Pay;
        LXHealth.Died += Pay;
    }

    static void Pay(LXBrain victim, LXBrain? killer, bool headshot)
    {
        if (!killer || killer == victim) return;
        if (killer.Team == victim.Team) LXNet.GiveBravo(LXNet.PlayerOf(killer), -AllyPenalty, "ally killed");
        else LXNet.GiveBravo(LXNet.PlayerOf(killer), KillReward, headshot ? "enemy killed (headshot)" : "enemy killed");
    }
}
