namespace Lorvex;

/// <summary>
/// "-shotlog": a server writes down where players' bullets end, who hits whom, and what players claim. For who looks into a complaint.
/// </summary>
static class LXShotLog
{
    /// <summary>Of one run: a long battle would fill the disk.</summary>
    const int MostBullets = 3000;

    public static bool On { get; private set; }

    static int bullets;

    public static void Begin() => On = true;

    public static void Ended(LXSoldierBody shooter, string where, float metres)
    {
        if (bullets++ < MostBullets) Log.Info($"[LX] TEST balle de {shooter.Name} : {where} après {metres:0.0} m");
    }

    public static void Hit(LXBrain victim, LXBone part, LXBrain? by)
    {
        if (!On) return;
        var state = victim.Alive ? LXHealth.Describe(victim) : "TUÉ";
        Log.Info($"[LX] touché {victim.Name} ({LXHealth.ZoneNames[LXHealth.ZoneOf(part)]}) par {(by ? by!.Name : "?")} : {state}");
    }

    public static void Claimed(LXPlayer player, LXBone part)
    {
        if (On) Log.Info($"[LX] tir vu par le téléphone : {player.Name} touche {part.Owner.Name} ({part.Region})");
    }
}
