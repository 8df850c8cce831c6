namespace Lorvex;

/// <summary>
/// "-shotlog": a server writes down where bullets end, who hits whom, and what players claim. For who looks into a complaint.
/// </summary>
static class LXShotLog
{
    /// <summary>Of one run: a long battle would fill the disk.</summary>
    const int MostBullets = 3000;

    static bool on;
    static int bullets;

    public static void Begin()
    {
        on = true;
        LXBullets.Ended += static (from, to, where) =>
        {
            if (bullets++ < MostBullets) Log.Info($"[LX] TEST balle : {where} après {Vector3.Distance(from, to):0.0} m");
        };
    }

    public static void Hit(LXBrain victim, LXBone part, LXBrain? by)
    {
        if (!on) return;
        var state = victim.Alive ? LXHealth.Describe(victim) : "TUÉ";
        Log.Info($"[LX] touché {victim.Name} ({part.Region}) par {(by ? by!.Name : "?")} : {state}");
    }

    public static void Claimed(LXPlayer player, LXBone part)
    {
        if (on) Log.Info($"[LX] tir vu par le téléphone : {player.Name} touche {part.Owner.Name} ({part.Region})");
    }
}
