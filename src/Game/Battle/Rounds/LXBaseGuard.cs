namespace Lorvex;

/// <summary>On the host: players who stay in the enemy's main base, or hang in the air, are warned and then die.</summary>
public sealed class LXBaseGuard : Component
{
    public const float ZoneSeconds = 6;

    // The guarded ground ends this far before the nearest point that is fought for, but has its limits.
    const float PointMargin = 25;
    const float MinRadius = 55;
    const float MaxRadius = 140;

    /// <summary>It never reaches the middle of a small field.</summary>
    const float MostOfWay = 0.35f;

    const float AirSeconds = 4;
    const float FlyingSeconds = 1.5f;
    const float AirMetres = 7;

    // A server shows out who hung in the air so often within so many seconds, for so many minutes.
    const int MostFlights = 3;
    const int ForgetSeconds = 900;
    const int OutMinutes = 15;

    /// <summary>When whom; a new battle doesn't forget it.</summary>
    static readonly Dictionary<string, List<double>> flights = [];

    sealed class Memory
    {
        public readonly Dictionary<LXBrain, double> ZoneSince = [];
        public readonly Dictionary<LXBrain, double> AirSince = [];
        public readonly float[] Radius = [-1, -1];
        public double RadiusAt = -100;
    }

    static Memory Now => Scenes.Own<Memory>();

    double next;

    /// <summary>Around a side's base: no enemy may stay there.</summary>
    public static float ZoneRadius(int side)
    {
        var memory = Now;
        if (Time.Now - memory.RadiusAt > 10)
        {
            Array.Fill(memory.Radius, -1);
            memory.RadiusAt = Time.Now;
        }
        if (side is not (0 or 1) || !LXSafeZone.BaseOf(side, out var middle)) return 0;
        if (memory.Radius[side] >= 0) return memory.Radius[side];

        var reach = MaxRadius;
        foreach (var point in LXBasePoint.All)
            if (point && !point.HomeBase && point.On)
                reach = MathF.Min(reach, (point.Node.Position - middle).Flat.Length() - PointMargin - point.Radius);
        if (LXSafeZone.BaseOf(1 - side, out var other)) reach = MathF.Min(reach, MostOfWay * (other - middle).Flat.Length());
        return memory.Radius[side] = MathF.Max(reach, MinRadius);
    }

    public static bool InEnemyZone(LXBrain soldier)
    {
        if (!soldier || !soldier.Body || soldier.Team is not (0 or 1) || !LXSafeZone.BaseOf(1 - soldier.Team, out var middle)) return false;
        var reach = ZoneRadius(1 - soldier.Team);
        return reach > 0 && (soldier.Here - middle).Flat.LengthSquared() < reach * reach;
    }

    /// <summary>For a while already; known on the host only.</summary>
    public static bool Flying(LXBrain soldier) => Now.AirSince.TryGetValue(soldier, out var since) && Time.Now - since > FlyingSeconds;

    static bool Airborne(LXBrain soldier)
    {
        var body = soldier.Body;
        if (!body || !body.Skeleton || body.Steering.Chute || body.Leap.Kind != Leaping.MoveKind.None || soldier.Seated) return false;
        return !Physics.Ray(soldier.Here + Vector3.UnitY * 0.2f, -Vector3.UnitY, 80, out var floor, ~(1u << LXLayers.Soldiers))
            || floor.Distance > AirMetres;
    }

    protected override void Frame()
    {
        if (Time.Now < next && next - Time.Now < 1) return;
        next = Time.Now + 0.5;
        if (!LXNet.IsHost || !LXNet.InBattle || !LXBattle.Instance || LXScene.Bunker) return;
        var memory = Now;
        foreach (var gone in memory.ZoneSince.Keys.Concat(memory.AirSince.Keys).Where(static soldier => !soldier).ToArray())
        {
            memory.ZoneSince.Remove(gone);
            memory.AirSince.Remove(gone);
        }
        foreach (var player in LXNet.Players)
        {
            if (player.Soldier is not { } soldier || !soldier) continue;
            if (!soldier.Alive)
            {
                memory.ZoneSince.Remove(soldier);
                memory.AirSince.Remove(soldier);
            }
            else if (!GuardZone(player, soldier)) GuardAir(player, soldier);
        }
    }

    /// <summary>True when it killed him.</summary>
    static bool GuardZone(LXPlayer player, LXBrain soldier)
    {
        var memory = Now;
        if (!InEnemyZone(soldier))
        {
            memory.ZoneSince.Remove(soldier);
            return false;
        }
        if (memory.ZoneSince.TryAdd(soldier, Time.Now))
        {
            LXNet.TellPlayer(player, $"ENEMY MAIN BASE: turn back now or you will be killed ({ZoneSeconds:0} s)");
            return false;
        }
        if (Time.Now - memory.ZoneSince[soldier] <= ZoneSeconds) return false;
        memory.ZoneSince.Remove(soldier);
        Log.Info($"[LX] garde des bases : {player.Name} tué (resté dans la base ennemie)");
        LXHealth.KillNow(soldier.Body, null);
        LXRealism.TellWhy(player, "Killed: you stayed inside the enemy main base");
        return true;
    }

    static void GuardAir(LXPlayer player, LXBrain soldier)
    {
        var memory = Now;
        if (!Airborne(soldier))
        {
            memory.AirSince.Remove(soldier);
            return;
        }
        if (memory.AirSince.TryAdd(soldier, Time.Now) || Time.Now - memory.AirSince[soldier] <= AirSeconds) return;
        memory.AirSince.Remove(soldier);
        LXHealth.KillNow(soldier.Body, null);
        // above his own base nobody dies
        if (soldier.Alive) return;
        Log.Info($"[LX] anti-vol : {player.Name} en l'air {soldier.Here.InMetres} : tué");
        LXRealism.TellWhy(player, "Killed: you were floating in the air (bug or cheat)");
        Flew(player);
    }

    internal static void Flew(LXPlayer player)
    {
        if (!LXNet.Session.Dedicated) return;
        var key = LXAntiCheat.Key(player);
        if (!flights.TryGetValue(key, out var times)) flights[key] = times = [];
        times.RemoveAll(static time => Time.Unscaled - time > ForgetSeconds);
        times.Add(Time.Unscaled);
        if (times.Count < MostFlights) return;
        flights.Remove(key);
        LXAdmin.CheatKick(player, "flying above the map (cheat or bug), 3 times", OutMinutes);
    }
}
