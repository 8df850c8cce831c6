namespace Lorvex;

/// <summary>What a soldier hears, what his side knows together, and how sharp he is.</summary>
public sealed partial class LXBrain
{
    /// <summary>What each side knows: where each enemy that one of its soldiers aimed at was last seen, and when.</summary>
    static readonly Dictionary<LXBrain, (Vector3 At, double When)>[] intel = [[], []];

    /// <summary>Where the last shot seemed to come from.</summary>
    internal Vector3 heardAt;

    internal double heardTime = -100;

    [NotCopied] Random? chance;

    /// <summary>
    /// His own luck: it doesn't depend on how many others there are. Seeds in a row would give neighbours the same; a checksum
    /// scatters them.
    /// </summary>
    Random Chance => chance ??= new Random((int)BitOperations.Crc32C(0, (uint)Id));

    float Range(float from, float to) => from + (to - from) * Chance.NextSingle();

    int Side => Math.Clamp(Team, 0, 1);

    public bool UnderFire => Suppression > 0.15f || Time.Now - Body.LastAttackTime < 3;

    bool Attacking => Attack && Fighter;

    float MyEngageRange => EngageRange * (Duty == Role.Sniper ? 2.4f : Duty == Role.Gunner ? 1.45f : 1);

    /// <summary>For measurements, which step him themselves: his eyes, and then all else that he does.</summary>
    internal void Look() => Perceive();

    internal void Think() => Step();

    // ---- shots ----

    /// <summary>Tells all of the other side within earshot roughly where a shot came from.</summary>
    public static void HearShot(Vector3 at, LXSoldierBody? shooter)
    {
        var who = shooter?.Brain;
        var loudness = who != null && shooter!.Rifle is { Def.Suppressed: true } ? 0.2f : 1;
        foreach (var hearer in All)
        {
            if (!hearer.Alive || (who != null && (hearer == who || hearer.Team == who.Team))) continue;
            var distance = Vector3.Distance(at, hearer.Here);
            if (distance > hearer.HearingRange * loudness) continue;
            (hearer.heardAt, hearer.heardTime) = (at + Rand.InSphere.Flat * (0.08f * distance), Time.Now);
            // so close, he turns round
            if (who == null || distance >= 35 || hearer.EnemyKnown || !hearer.Hostile(who)) continue;
            (hearer.enemy, hearer.enemySeenAt, hearer.enemyLastSeen) = (who, Time.Now - 3, hearer.heardAt);
            hearer.enemyAcquiredAt = Time.Now;
        }
    }

    // ---- what the side knows ----

    /// <summary>The enemy nearest to a point that a side saw in the last 25 s.</summary>
    public static bool KnownEnemyNear(int side, Vector3 at, float range, out Vector3 where)
    {
        where = default;
        var found = false;
        foreach (var (soldier, (place, when)) in intel[Math.Clamp(side, 0, 1)])
        {
            if (!soldier.Alive || soldier.Team == side || Time.Now - when > 25) continue;
            var distance = (place - at).Flat.Length();
            if (distance >= range) continue;
            (range, where, found) = (distance, place, true);
        }
        return found;
    }

    partial void ForgetEnemy()
    {
        foreach (var side in intel) side.Remove(this);
    }

    // ---- how sharp he is ----

    /// <summary>What the player's difficulty does to those he fights: larger is slower, and aims wider.</summary>
    static float Skill(bool aim) => aim ? LXPrefs.EnemyAimError : LXPrefs.EnemyReaction;

    /// <summary>A war against bots alone has many more of them: each is a little slower and wilder.</summary>
    public static bool Milsim => LXNet.OfflineWar && !LXNet.IsClient;

    bool Handicapped => Milsim && !PlayerControlled;

    float OffReaction => Handicapped ? 1.35f : 1;
    float OffAim => Handicapped ? 1.45f : 1;
    float OffSettle => Handicapped ? 1.5f : 1;
    float OffPause => Handicapped ? 1.6f : 1;

    /// <summary>Everything of a bot in one line, for the log.</summary>
    public string Diag
    {
        get
        {
            var velocity = Body && Body.Body ? $"{Body.Body.PelvisVelocity.Flat.Length():0.00}" : "?";
            return $"{Name} mode={Current} duty={Duty} attack={Attack} obj={To(Objective, HasObjective)} home={To(HomeBase, HasHome)}"
                + $" move={lastMove} to={(lastMoveTo - Here).Flat.Length():0.#}m speed={lastSpeed:0.0}"
                + $" corners={cornerCount} phase={Body.Phase}"
                + $" vel={velocity} pause={Math.Max(pauseUntil - Time.Now, 0):0.0} bound={bounding}";

            string To(Vector3 point, bool there) => there ? $"{MathF.Round((point - Here).Flat.Length())}m" : "-";
        }
    }
}
