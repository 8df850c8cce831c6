using static Lorvex.LXBrain;

namespace Lorvex;

/// <summary>What a soldier hears, and what his side knows together.</summary>
public sealed partial class Eyes
{
    sealed class Memory
    {
        /// <summary>What each side knows: where each enemy that one of its soldiers aimed at was last seen, and when.</summary>
        public readonly Dictionary<LXBrain, (Vector3 At, double When)>[] Intel = [[], []];
    }

    static Memory Now => Scenes.Own<Memory>();

    public static Dictionary<LXBrain, (Vector3 At, double When)> Known(int side) => Now.Intel[side];

    /// <summary>Where the last shot seemed to come from.</summary>
    public Vector3 HeardPlace { get; private set; }

    public double HeardTime { get; private set; } = -100;

    // ---- shots ----

    public void Hear(Vector3 from)
    {
        HeardPlace = from;
        HeardTime = Time.Now;
    }

    /// <summary>Tells all of the other side within earshot roughly where a shot came from.</summary>
    public static void HearShot(Vector3 at, LXSoldierBody? shooter)
    {
        var who = shooter?.Brain;
        var loudness = who != null && shooter!.Rifle is { Def.Suppressed: true } ? 0.2f : 1;
        foreach (var hearer in All)
        {
            if (!hearer.Alive || (who != null && (hearer == who || hearer.Team == who.Team))) continue;
            var distance = Vector3.Distance(at, hearer.Here);
            if (distance > hearer.Skill.HearingRange * loudness) continue;
            hearer.Eyes.Hear(at + Rand.InSphere.Flat * (0.08f * distance));
            // so close, he turns round
            if (who != null && distance < 35 && !hearer.Eyes.EnemyKnown && hearer.Eyes.Hostile(who)) hearer.Eyes.TurnTo(who);
        }
    }

    void TurnTo(LXBrain shooter)
    {
        enemy = shooter;
        SeenTime = Time.Now - 3;
        SeenPlace = HeardPlace;
        TargetSince = Time.Now;
    }

    // ---- what the side knows ----

    /// <summary>The enemy nearest to a point that a side saw in the last 25 s.</summary>
    public static bool KnownEnemyNear(int side, Vector3 at, float range, out Vector3 where)
    {
        where = default;
        var found = false;
        foreach (var (soldier, (place, when)) in Now.Intel[Math.Clamp(side, 0, 1)])
        {
            if (!soldier.Alive || soldier.Team == side || Time.Now - when > 25) continue;
            var distance = (place - at).Flat.Length();
            if (distance >= range) continue;
            range = distance;
            where = place;
            found = true;
        }
        return found;
    }

    /// <summary>Neither side remembers him any more.</summary>
    public static void Forget(LXBrain soldier)
    {
        foreach (var side in Now.Intel) side.Remove(soldier);
    }
}
