namespace Lorvex;

/// <summary>What the host allows, and what becomes of it.</summary>
public sealed partial class LXSquadField
{
    const float RallyHealth = 100;

    // Metres from an unfinished base at which a stroke builds it; and at which the host believes it.
    internal const float BuildRange = 8;
    const float BelievedReach = 10;

    // What a stroke adds, and how soon the same player's next one counts.
    const float StrokeProgress = 4;
    const double StrokeSeconds = 0.4;

    const double MarkSeconds = 180;
    const double RallyPause = 45;
    const int MarksPerSide = 12;
    const int FobsPerSide = 2;

    // Metres: enemies this near forbid a rally point, and so near to one base there is no other.
    const float RallySafe = 25;
    const float BetweenFobs = 120;

    // Metres to the truck that brings what a new base is built from; and how much of it that takes.
    const float TruckRange = 15;
    const int FobCost = 500;

    /// <summary>Enemies alone within so many metres for so long take it down.</summary>
    static readonly (float Metres, double Seconds) rallyFalls = (6, 8), fobFalls = (12, 20);

    /// <summary>Nobody appears at a rally point with an enemy so near.</summary>
    const float RallyWatched = 15;

    /// <summary>Around a base people appear so many times as far away as around a rally point.</summary>
    const float AroundFob = 1.6f;

    /// <summary>No two have the same number, whatever battle they stood in.</summary>
    static int nextFob = 1;

    sealed partial class Memory
    {
        public readonly Dictionary<int, double> LastStroke = [];
        public bool Changed;
    }

    [LXRequest(LXAsk.SquadField, LXHeard.InBattle)]
    internal static void Serve(LXPlayer player, LXNet.PacketReader body)
    {
        switch ((Wish)body.ReadByte())
        {
            case Wish.Mark:
                SetMark(player, Math.Min((int)body.ReadByte(), MarkKinds.Length - 1), body.Place());
                break;
            case Wish.Rally:
                SetRally(player);
                break;
            case Wish.Fob:
                SetFob(player);
                break;
            case Wish.Build:
                Build(player, body.ReadInt32());
                break;
        }
    }

    static void SetMark(LXPlayer player, int kind, Vector3 at)
    {
        if (kind >= FirstOrder && !LXSquads.IsLeader(player))
        {
            LXNet.Tell(player, "Only the squad leader can place this marker");
            return;
        }
        // who has set most of them makes room: nobody wipes his comrades' marks off the map
        var own = Marks.FindAll(mark => mark.Team == player.Team);
        if (own.Count >= MarksPerSide) Marks.Remove(own.GroupBy(static mark => mark.By).MaxBy(static his => his.Count())!.First());
        Marks.Add(new(player.Team, kind, player.SquadNo, at, Time.Now + MarkSeconds, player.Name));
        Now.Changed = true;
        // an order by another way has the same pace
        if (kind >= FirstOrder && player.Conn?.InPace(LXAsk.Order) != false)
            LXOffensive.Give(player.Team, orders[kind - FirstOrder], at, player.Name);
    }

    static readonly LXOffensive.Order[] orders = [LXOffensive.Order.Attack, LXOffensive.Order.Defend, LXOffensive.Order.Move];

    static void SetRally(LXPlayer player)
    {
        if (!LXSquads.IsLeader(player)) LXNet.Tell(player, "Only the squad leader can place the rally point");
        else if (player.Soldier is { Alive: true } soldier && soldier)
        {
            var old = RallyOf(player);
            var wait = old == null ? 0 : RallyPause - (Time.Now - old.Since);
            if (wait > 0) LXNet.Tell(player, $"Rally point: wait {Math.Ceiling(wait):0} s");
            else if (EnemyNear(player.Team, soldier.Here, RallySafe)) LXNet.Tell(player, "Enemies too close for a rally point");
            else
            {
                if (old != null) Take(old);
                Rallies.Add(new() { Team = player.Team, Squad = player.SquadNo, At = Ground(soldier.Here), Since = Time.Now });
                Now.Changed = true;
                LXNet.Tell(player, "Rally point placed: your squad can deploy here");
            }
        }
    }

    static void SetFob(LXPlayer player)
    {
        if (!LXSquads.IsLeader(player))
        {
            LXNet.Tell(player, "Only the squad leader can place a FOB");
            return;
        }
        if (player.Soldier is not { Alive: true } soldier || !soldier) return;
        var own = Fobs.FindAll(fob => fob.Team == player.Team);
        if (NearTruck(soldier) is not { } truck) LXNet.Tell(player, $"A FOB needs the logistics truck (URAL) within {TruckRange} m");
        else if (truck.Supplies < FobCost)
            LXNet.Tell(player, $"Not enough resources in this truck ({truck.Supplies} / {FobCost})");
        else if (own.Exists(fob => Vector3.Distance(fob.At, soldier.Here) < BetweenFobs))
            LXNet.Tell(player, $"Another FOB is too close ({BetweenFobs} m)");
        else if (own.Count >= FobsPerSide) LXNet.Tell(player, $"Your side already has {FobsPerSide} FOBs");
        else
        {
            truck.Supplies -= FobCost;
            Fobs.Add(new() { Id = nextFob++, Team = player.Team, At = FobPlace(soldier) });
            Now.Changed = true;
            LXNet.Tell(player, "FOB frame placed: build it with the shovel (100 %)");
        }
    }

    /// <summary>His side's nearest truck with a load for bases, even if it has been unloaded.</summary>
    internal static LXCar? NearTruck(LXBrain soldier)
    {
        var nearest = (LXCar?)null;
        var least = TruckRange;
        foreach (var car in LXCar.Cars)
        {
            if (!car || car.Wrecked || car.Kind.Supplies == 0 || car.Team != soldier.Team) continue;
            var far = Vector3.Distance(car.Node.Position, soldier.Here);
            if (far < least)
            {
                nearest = car;
                least = far;
            }
        }
        return nearest;
    }

    /// <summary>Straight ahead of him.</summary>
    static Vector3 FobPlace(LXBrain soldier)
    {
        const float ahead = 5;
        var way = soldier.Body.Heading.Forward.Flat.Normalised;
        return Ground(soldier.Here + ahead * (way == default ? Vector3.UnitZ : way));
    }

    static void Build(LXPlayer player, int id)
    {
        var memory = Now;
        if (player.Soldier is not { Alive: true } soldier || !soldier || Unfinished(player.Team, soldier.Here, BelievedReach) is not { } fob
            || fob.Id != id) return;
        if (memory.LastStroke.TryGetValue(player.Id, out var last) && Time.Now - last < StrokeSeconds) return;
        memory.LastStroke[player.Id] = Time.Now;
        fob.Progress = MathF.Min(fob.Progress + StrokeProgress, 100);
        memory.Changed = true;
        if (player.Conn != null) LXEmote.Swing(soldier);
        if (fob.Built) TellSide(fob.Team, "FOB built: your side can deploy there");
    }

    // ---- every frame of a host's battle ----

    static void ServerTick()
    {
        if (Marks.RemoveAll(static mark => Time.Now > mark.Until) > 0) Now.Changed = true;
        for (var i = Rallies.Count - 1; i >= 0; i--)
        {
            var rally = Rallies[i];
            if (rally.Health > 0 && !Falls(rally.Team, rally.At, rallyFalls, ref rally.EnemySince)) continue;
            TellSide(rally.Team, $"Squad {rally.Squad}: your rally point was destroyed");
            Take(rally);
        }
        for (var i = Fobs.Count - 1; i >= 0; i--)
        {
            var fob = Fobs[i];
            if (!Falls(fob.Team, fob.At, fobFalls, ref fob.EnemySince)) continue;
            TellSide(fob.Team, "Your FOB was destroyed");
            Remove(ref fob.Seen);
            Fobs.RemoveAt(i);
            Now.Changed = true;
        }
        TellField();
    }

    static bool Falls(int team, Vector3 at, (float Metres, double Seconds) rule, ref double since)
    {
        if (!EnemyNear(team, at, rule.Metres) || EnemyNear(1 - team, at, rule.Metres)) since = -1;
        else if (since < 0) since = Time.Now;
        return since >= 0 && Time.Now - since > rule.Seconds;
    }

    static bool EnemyNear(int team, Vector3 at, float within)
    {
        foreach (var soldier in LXBrain.All)
            if (soldier && soldier.Alive && soldier.Team != team && Vector3.Distance(soldier.Here, at) < within)
                return true;
        return false;
    }

    // ---- what hurts a rally point: never its own side ----

    // Metres: its middle above the ground, and how near to that a bullet counts.
    const float RallyMiddle = 0.3f;
    const float BulletNear = 0.45f;

    /// <summary>Whatever it was fired with.</summary>
    const float BulletDamage = 8;

    // At power 1.
    const float BlastDamage = 160;
    const float BlastMetres = 5;

    /// <summary>A bullet has flown so far, and nothing solid was in its way.</summary>
    internal static void Flown(Vector3 from, Vector3 to, LXBrain? by)
    {
        if (LXNet.IsClient || by is null || !by) return;
        var way = (to - from).Normalised;
        foreach (var rally in Rallies)
        {
            if (rally.Team == by.Team) continue;
            var middle = rally.At + RallyMiddle * Vector3.UnitY - from;
            var along = Vector3.Dot(middle, way);
            if (along >= 0 && along <= Vector3.Distance(from, to) && (middle - along * way).Length() < BulletNear)
                rally.Health -= BulletDamage;
        }
    }

    void IBlastable.Blast(Vector3 centre, float power, float onArmour, LXBrain? by)
    {
        var radius = BlastMetres * MathF.Max(power, 0.3f);
        foreach (var rally in Rallies)
        {
            var far = Vector3.Distance(centre, rally.At + RallyMiddle * Vector3.UnitY);
            if (by?.Team != rally.Team && far < radius) rally.Health -= power * BlastDamage * Math.Clamp(1.25f - far / radius, 0, 1);
        }
    }

    static void Take(Rally rally)
    {
        Remove(ref rally.Seen);
        Rallies.Remove(rally);
        Now.Changed = true;
    }

    /// <summary>A squad has no members any more.</summary>
    public static void SquadGone(int team, int squad)
    {
        foreach (var rally in Rallies.FindAll(rally => rally.Team == team && rally.Squad == squad)) Take(rally);
    }

    /// <summary>Also who plays on the host himself.</summary>
    static void TellSide(int team, string text)
    {
        foreach (var player in LXNet.Players)
            if (player.Team == team)
                LXNet.Tell(player, text);
    }

    static Vector3 Ground(Vector3 at)
    {
        if (LXTrenchField.Now.Active) return at with { Y = LXTrenchField.Now.HeightAt(at) };
        return Physics.Ray(at + 3 * Vector3.UnitY, -Vector3.UnitY, 30, out var hit, LXLayers.Ground) ? hit.Point : at;
    }

    // ---- who appears there ----

    /// <summary>Beside the rally point or base that he chose; none when he chose neither, or it is lost.</summary>
    public static Vector3? SpawnAt(LXPlayer player)
    {
        var choice = player.SpawnChoice ?? "";
        var (sin, cos) = MathF.SinCos(Rand.Range(0, MathF.Tau));
        var aside = Rand.Range(1.5f, 3.5f) * new Vector3(sin, 0, cos);
        if (choice == RallyChoice)
            return RallyOf(player) is { } rally && !EnemyNear(rally.Team, rally.At, RallyWatched)
                ? Ground(rally.At + aside) + 0.2f * Vector3.UnitY : null;
        if (!choice.StartsWith(FobChoice) || !int.TryParse(choice.AsSpan(FobChoice.Length), out var id)) return null;
        return Fobs.Find(fob => fob.Id == id && fob.Built && fob.Team == player.Team) is { } built
            ? Ground(built.At + AroundFob * aside) + 0.2f * Vector3.UnitY : null;
    }
}
