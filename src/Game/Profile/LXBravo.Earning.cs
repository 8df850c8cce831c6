/*
 * Turns what players' soldiers do in a battle into rewards and penalties. Events only leave notes
 * for later, such as recent shots and headshots, except that a killed ally is charged at once. On
 * any machine that isn't a client, Frame calls Pay every 0.3 seconds, which compares soldiers,
 * vehicles and points with what the static tables hold from the last look and pays the difference.
 * Grant is where each amount ends up, and it decides who gets it and in what form. NewBattle
 * empties the tables whenever a scene is loaded.
 */
namespace Lorvex;

/// <summary>The host of a battle pays its players for what they do, and only for that: standing about earns nothing.</summary>
public sealed partial class LXBravo
{
    public const int KillReward = 25, VehicleReward = 100, CaptureReward = 50, AliveReward = 25, AllyPenalty = 50;

    const double PassSeconds = 0.3, HeadshotSeconds = 1.5, BlastSeconds = 5, CaptureAgainSeconds = 180, IdleSeconds = 180;
    /// <summary>
    /// FiredSeconds is longer than PassSeconds, so a shot fired just after one look is still recent
    /// at the next, 0.3 seconds later.
    /// </summary>
    const float AliveSeconds = 60, FiredSeconds = 0.4f;

    /// <summary>Metres: who has gone farther isn't idle, whose shot came down so near a wreck made it, and who stands so near a
    /// point has taken it.</summary>
    const float Moved = 6, NearWreck = 12, AroundPoint = 8;

    /// <summary>
    /// Shared by all players, and the oldest shot falls out first.
    /// </summary>
    const int MostBlasts = 60;

    /// <summary>A player's soldier as he was at the last look.</summary>
    sealed class Seen
    {
        public int Kills;
        public float Health;

        /// <summary>Seconds not yet paid; none while he is dead.</summary>
        public float? Alive;

        public Vector3 At;
        /// <summary>
        /// ActiveAt is in Time.Unscaled and HeadshotAt in Time.Now; compare each with its own clock
        /// only. The minimum value keeps a soldier without a headshot outside HeadshotSeconds.
        /// </summary>
        public double ActiveAt, HeadshotAt = double.MinValue;
    }

    static readonly Dictionary<LXBrain, Seen> soldiers = [];
    static readonly List<(Vector3 At, LXBrain By, double When)> blasts = [];
    static readonly HashSet<LXCar> wrecked = [];
    static readonly Dictionary<LXBasePoint, int> owners = [];
    /// <summary>
    /// When a soldier was last paid for a point, in Time.Unscaled.
    /// </summary>
    static readonly Dictionary<(LXBrain, LXBasePoint), double> captures = [];

    double nextPass, lastPass;

    protected override void Wake()
    {
        Scenes.Loaded += NewBattle;
        LXHealth.Died += Fell;
    }

    protected override void Destroyed()
    {
        // The handlers are static and would outlive the component: after another Wake, Fell would
        // run twice and an ally killed would cost 100 instead of 50.
        Scenes.Loaded -= NewBattle;
        LXHealth.Died -= Fell;
    }

    static void NewBattle(string scene)
    {
        soldiers.Clear();
        blasts.Clear();
        wrecked.Clear();
        owners.Clear();
        captures.Clear();
        // a battle that ends forgets who listened to it
        LXCombat.ShotFired -= Heard;
        LXCombat.ShotFired += Heard;
    }

    static void Heard(Vector3 at, LXSoldierBody? shooter)
    {
        if (shooter?.Brain is not { PlayerControlled: true } by) return;
        blasts.Add((at, by, Time.Now));
        if (blasts.Count > MostBlasts) blasts.RemoveAt(0);
    }

    static void Fell(LXBrain victim, LXBrain? killer, bool headshot)
    {
        // Deaths without a killer, and those by one's own hand, neither cost nor note anything.
        if (!killer || killer == victim) return;
        if (killer!.Team == victim.Team) AllyKilled(killer, victim);
        else if (headshot && soldiers.TryGetValue(killer, out var seen)) seen.HeadshotAt = Time.Now;
    }

    public static void AllyKilled(LXBrain killer, LXBrain victim)
    {
        if (killer.PlayerControlled) Grant(killer, -AllyPenalty, "ally killed");
    }

    /// <summary>Alone against bots one learns, but for half the experience and no money.</summary>
    public static void Grant(LXBrain? soldier, int amount, string why)
    {
        // In a networked battle the amount goes to whichever player has the soldier. Otherwise
        // only the soldier possessed here counts: he gets money, or in an offline war experience,
        // where a penalty such as -50 is dropped because only amounts above 0 pass.
        if (amount == 0 || !soldier || LXBunker.On) return;
        if (!LXNet.OfflineWar && LXNet.InBattle) LXNet.GiveBravo(LXNet.PlayerOf(soldier), amount, why);
        else if (soldier != LXBattle.Instance?.Possessed) return;
        else if (!LXNet.OfflineWar) Add(amount, why);
        else if (amount > 0) LXXp.Gain(amount, why, offline: true);
    }

    protected override void Frame()
    {
        if (LXNet.IsClient || !LXBattle.Instance || Time.Unscaled < nextPass) return;
        // Measured before lastPass is overwritten, so a slow frame is paid in full. The long gap
        // before a battle's first look does no harm: PayTime only starts the count for a soldier
        // it hasn't seen.
        var passed = (float)(Time.Unscaled - lastPass);
        (lastPass, nextPass) = (Time.Unscaled, Time.Unscaled + PassSeconds);
        Pay(passed);
    }

    /// <summary>All that was earned since the last time.</summary>
    internal void Pay(float passed)
    {
        foreach (var soldier in LXBrain.All)
        {
            if (!soldier || !soldier.PlayerControlled) continue;
            // Starts from the present count, so kills made before the first look aren't paid.
            if (!soldiers.TryGetValue(soldier, out var seen)) soldiers[soldier] = seen = new Seen { Kills = soldier.Kills };
            PayKills(soldier, seen);
            PayTime(soldier, seen, passed);
        }
        PayWrecks();
        PayPoints();
        // Removing entries while going through a Dictionary is allowed in .NET; adding them here
        // would throw.
        foreach (var (soldier, _) in soldiers)
            if (!soldier)
                soldiers.Remove(soldier);
    }

    static void PayKills(LXBrain soldier, Seen seen)
    {
        // Three kills between two looks make one grant of 75. A headshot changes only the text,
        // and a count that was set back pays nothing but becomes the new base.
        var more = soldier.Kills - seen.Kills;
        seen.Kills = soldier.Kills;
        if (more > 0)
            Grant(soldier, more * KillReward, Time.Now - seen.HeadshotAt < HeadshotSeconds ? "enemy killed (headshot)" : "enemy killed");
    }

    static void PayTime(LXBrain soldier, Seen seen, float passed)
    {
        if (!soldier.Alive || !soldier.Body)
        {
            // Death forfeits the seconds gathered: who falls after 59 starts again from 0.
            seen.Alive = null;
            return;
        }
        if (seen.Alive is not { } alive)
        {
            (seen.Alive, seen.At, seen.ActiveAt) = (0, soldier.Here, Time.Unscaled);
            seen.Health = soldier.Body.Health;
            return;
        }
        // In his own base the count stands still but isn't lost.
        if (LXSafeZone.InOwnBase(soldier)) return;
        // At moves only when this holds, so slow steps add up: at 1 metre a look, the seventh
        // makes him active again.
        if (Vector3.Distance(seen.At, soldier.Here) > Moved || Time.Now - soldier.LastShotTime < FiredSeconds)
            (seen.At, seen.ActiveAt) = (soldier.Here, Time.Unscaled);
        // Being hit counts as activity, being healed doesn't.
        if (soldier.Body.Health < seen.Health - 0.01f) seen.ActiveAt = Time.Unscaled;
        seen.Health = soldier.Body.Health;
        if (Time.Unscaled - seen.ActiveAt > IdleSeconds) return;
        seen.Alive = alive + passed;
        if (seen.Alive < AliveSeconds) return;
        // Subtracts instead of clearing, so the rest carries over: 59.9 + 0.3 pays once and leaves
        // 0.2. After a very long frame the remaining minutes are paid one a look.
        seen.Alive -= AliveSeconds;
        Grant(soldier, AliveReward, "1 minute alive");
    }

    /// <summary>Whose shot or rocket was the last beside it.</summary>
    static void PayWrecks()
    {
        foreach (var vehicle in LXCar.Cars)
        {
            // Add comes last, so only wrecks enter the set, and it is false for one already there.
            // A wreck is thus judged once, even if nobody is paid for it.
            if (!vehicle || !vehicle.Wrecked || !wrecked.Add(vehicle)) continue;
            var at = vehicle.Node.Position;
            // Among enemy shots of the last 5 seconds within 12 metres the nearest one wins, not
            // the latest: 3 metres away 4 seconds ago beats 8 metres away just now. With no match
            // By is null and nobody is paid.
            var by = blasts.Where(blast => blast.By && blast.By.Team != vehicle.Team && Time.Now - blast.When <= BlastSeconds
                && Vector3.Distance(blast.At, at) < NearWreck).OrderBy(blast => Vector3.Distance(blast.At, at)).FirstOrDefault().By;
            if (by) Grant(by, VehicleReward, "vehicle destroyed");
        }
        wrecked.RemoveWhere(static vehicle => !vehicle);
    }

    static void PayPoints()
    {
        foreach (var point in LXBasePoint.All)
        {
            // The first look at a point only notes its owner. A point that becomes neutral pays
            // nobody, but that is noted too, so taking it from neutral pays.
            if (owners.TryGetValue(point, out var before) && before != point.Owner && point.Owner is 0 or 1)
                foreach (var soldier in soldiers.Keys)
                    if (soldier && soldier.Alive && soldier.Team == point.Owner
                        && Vector3.Distance(soldier.Here, point.Node.Position) < point.Radius + AroundPoint)
                        PayCapture(soldier, point);
            owners[point] = point.Owner;
        }

        static void PayCapture(LXBrain soldier, LXBasePoint point)
        {
            if (captures.TryGetValue((soldier, point), out var last) && Time.Unscaled - last < CaptureAgainSeconds) return;
            // Set only when paid, so attempts within the 180 seconds don't lengthen the wait.
            captures[(soldier, point)] = Time.Unscaled;
            Grant(soldier, CaptureReward, $"point {point.Label} captured");
        }
    }
}
