namespace Lorvex;

/// <summary>The host of a battle pays its players for what they do, and only for that: standing about earns nothing.</summary>
public sealed class LXPaymaster : Component
{
    const double PassSeconds = 0.3;
    const double HeadshotSeconds = 1.5;
    const double BlastSeconds = 5;
    const double CaptureAgainSeconds = 180;
    const double IdleSeconds = 180;
    const float AliveSeconds = 60;
    const float FiredSeconds = 0.4f;

    // Metres: who has gone farther isn't idle, whose shot or blast was so near a wreck made it, and who stands so near a
    // point has taken it.
    const float Moved = 6;
    const float NearWreck = 12;
    const float AroundPoint = 8;

    const int MostBlasts = 60;

    /// <summary>A player's soldier as he was at the last look.</summary>
    sealed class Seen
    {
        public int Kills;
        public float Health;

        /// <summary>Seconds not yet paid; none while he is dead.</summary>
        public float? Alive;

        /// <summary>Where he moved to last; none before he has left his base.</summary>
        public Vector3? At;

        public double ActiveAt, HeadshotAt = double.MinValue;
    }

    /// <summary>Of one battle.</summary>
    sealed class Memory
    {
        public readonly Dictionary<LXBrain, Seen> Soldiers = [];
        public readonly List<(Vector3 At, LXBrain By, double When)> Blasts = [];
        public readonly HashSet<LXCar> Wrecked = [];
        public readonly Dictionary<LXBasePoint, int> Owners = [];
        public readonly Dictionary<(LXBrain By, LXBasePoint Point), double> Captures = [];
    }

    static Memory Now => Scenes.Own<Memory>();

    double nextPass, lastPass;

    protected override void Wake()
    {
        Scenes.Loaded += Listen;
        LXHealth.Died += Fell;
    }

    protected override void Destroyed()
    {
        Scenes.Loaded -= Listen;
        LXHealth.Died -= Fell;
    }

    static void Listen(string scene) => LXCombat.ShotFired += Heard;

    internal static void Heard(Vector3 at, LXSoldierBody? shooter)
    {
        if (shooter?.Brain is not { } by) return;
        Now.Blasts.Add((at, by, Time.Now));
        if (Now.Blasts.Count > MostBlasts) Now.Blasts.RemoveAt(0);
    }

    static void Fell(LXBrain victim, LXBrain? killer, bool headshot)
    {
        if (!killer || killer == victim) return;
        if (killer!.Team == victim.Team)
        {
            if (killer.PlayerControlled) Grant(killer, new(LXDeedKind.AllyKilled));
        }
        else if (headshot && Now.Soldiers.TryGetValue(killer, out var seen)) seen.HeadshotAt = Time.Now;
    }

    /// <summary>Alone against bots one learns, but for half the experience and no money.</summary>
    public static void Grant(LXBrain? soldier, LXDeed deed)
    {
        if (!soldier || LXScene.Bunker) return;
        if (LXNet.Session.Pays && LXNet.InBattle) LXRewards.Give(LXNet.PlayerOf(soldier), deed);
        else if (soldier != LXBattle.Instance?.OnFoot.Soldier) return;
        else if (!LXNet.Session.Pays) LXXp.Gain(deed, offline: true);
        else LXBravo.Add(deed);
    }

    protected override void Frame()
    {
        if (LXNet.IsClient || !LXBattle.Instance || Time.Unscaled < nextPass) return;
        var passed = (float)(Time.Unscaled - lastPass);
        lastPass = Time.Unscaled;
        nextPass = Time.Unscaled + PassSeconds;
        Pay(passed);
    }

    /// <summary>All that was earned since the last time.</summary>
    internal static void Pay(float passed)
    {
        var soldiers = Now.Soldiers;
        foreach (var soldier in LXBrain.All)
        {
            if (!soldier || !soldier.PlayerControlled) continue;
            if (!soldiers.TryGetValue(soldier, out var seen)) soldiers[soldier] = seen = new Seen { Kills = soldier.Kills };
            PayKills(soldier, seen);
            PayTime(soldier, seen, passed);
        }
        PayWrecks();
        PayPoints();
        foreach (var (soldier, _) in soldiers)
            if (!soldier)
                soldiers.Remove(soldier);
        foreach (var (capture, _) in Now.Captures)
            if (!capture.By)
                Now.Captures.Remove(capture);
    }

    static void PayKills(LXBrain soldier, Seen seen)
    {
        var more = soldier.Kills - seen.Kills;
        seen.Kills = soldier.Kills;
        if (more <= 0) return;
        var kind = Time.Now - seen.HeadshotAt < HeadshotSeconds ? LXDeedKind.Headshot : LXDeedKind.Kill;
        Grant(soldier, new(kind, more * kind.Money));
    }

    static void PayTime(LXBrain soldier, Seen seen, float passed)
    {
        if (!soldier.Alive || !soldier.Body)
        {
            seen.Alive = null;
            return;
        }
        if (seen.Alive is not { } alive)
        {
            seen.Alive = 0;
            return;
        }
        if (LXSafeZone.InOwnBase(soldier)) return;
        if (seen.At is not { } at || Vector3.Distance(at, soldier.Here) > Moved || Time.Now - soldier.LastShotTime < FiredSeconds)
        {
            seen.At = soldier.Here;
            seen.ActiveAt = Time.Unscaled;
        }
        if (soldier.Body.Health < seen.Health - 0.01f) seen.ActiveAt = Time.Unscaled;
        seen.Health = soldier.Body.Health;
        if (Time.Unscaled - seen.ActiveAt > IdleSeconds) return;
        seen.Alive = alive + passed;
        if (seen.Alive < AliveSeconds) return;
        seen.Alive -= AliveSeconds;
        Grant(soldier, new(LXDeedKind.Minute));
    }

    /// <summary>Each wreck once.</summary>
    static void PayWrecks()
    {
        var wrecked = Now.Wrecked;
        foreach (var vehicle in LXCar.Cars)
            if (vehicle && vehicle.Wrecked && wrecked.Add(vehicle) && Destroyer(vehicle) is { PlayerControlled: true } by)
                Grant(by, new(LXDeedKind.Vehicle));
        wrecked.RemoveWhere(static vehicle => !vehicle);
    }

    /// <summary>The enemy whose shot or blast was the nearest. It blows up itself, by the hand of who hit it last.</summary>
    internal static LXBrain? Destroyer(LXCar vehicle)
    {
        var at = vehicle.Node.Position;
        return Now.Blasts.Where(blast => blast.By && blast.By.Team != vehicle.Team && Time.Now - blast.When <= BlastSeconds
            && Vector3.Distance(blast.At, at) <= NearWreck).OrderBy(blast => Vector3.Distance(blast.At, at)).FirstOrDefault().By;
    }

    static void PayPoints()
    {
        var owners = Now.Owners;
        foreach (var point in LXBasePoint.All)
        {
            if (owners.TryGetValue(point, out var before) && before != point.Owner && point.Owner is 0 or 1)
                foreach (var soldier in Now.Soldiers.Keys)
                    if (soldier && soldier.Alive && soldier.Team == point.Owner
                        && Vector3.Distance(soldier.Here, point.Node.Position) < point.Radius + AroundPoint)
                        PayCapture(soldier, point);
            owners[point] = point.Owner;
        }

        static void PayCapture(LXBrain soldier, LXBasePoint point)
        {
            var captures = Now.Captures;
            if (captures.TryGetValue((soldier, point), out var last) && Time.Unscaled - last < CaptureAgainSeconds) return;
            captures[(soldier, point)] = Time.Unscaled;
            Grant(soldier, new(LXDeedKind.Point, point.Label));
        }
    }
}
