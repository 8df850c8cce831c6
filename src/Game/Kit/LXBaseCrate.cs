namespace Lorvex;

/// <summary>Where a side's soldiers fill up again: the supply crate of its main base, and what was dropped for it.</summary>
[Order(LXOrder.Crates)]
public sealed class LXBaseCrate : Component
{
    const float DropSeconds = 300;

    /// <summary>At once: newcomers are told no more of them.</summary>
    const int MostDrops = 255;

    // Behind the base, as seen from the enemy, and to the right.
    const float Behind = 23;
    const float Aside = 5.5f;

    // What a soldier leaves with.
    const int Bandages = 5;
    const int Tourniquets = 2;
    const int Injectors = 3;

    public const int Rockets = 3;

    sealed record Drop(Vector3 At, int Team, double Until, Node Seen);

    sealed class Memory
    {
        public readonly Vector3[] At = new Vector3[2];
        public readonly Quaternion[] Facing = [Quaternion.Identity, Quaternion.Identity];
        public readonly bool[] Placed = new bool[2];
        public readonly List<Drop> Drops = [];
    }

    static Memory Now => Scenes.Own<Memory>();

    public static Vector3[] At => Now.At;
    public static Quaternion[] Facing => Now.Facing;
    public static bool[] Placed => Now.Placed;

    public static void Place()
    {
        if (LXBattle.Instance is not { } battle || !battle || battle.Teams.Length < 2) return;
        for (var side = 0; side < 2; side++)
        {
            if (battle.Teams[side].Base is not { } own || battle.Teams[1 - side].Base is not { } enemy || !own || !enemy) continue;
            var way = (enemy.Position - own.Position).Flat.Normalised;
            var right = Vector3.Cross(Vector3.UnitY, way);
            var (at, turn) = (own.Position - way * Behind + right * Aside, Rotations.Look(-right));
            if (LXTrenchField.HamletCrate(side) is { } yard)
            {
                if (yard.Facing.Flat.LengthSquared() > 0.01f) turn = Rotations.Look(yard.Facing.Flat);
                at = yard.At + turn * Vector3.UnitX * Aside;
            }
            at.Y = LXTrenchField.Now.HeightAt(at);
            if (!Placed[side]) Log.Info($"[LX] caisse de la base {side} placée");
            At[side] = at;
            Facing[side] = turn;
            LXDroneCrate.Build(at, turn);
            Placed[side] = true;
        }
    }

    /// <summary>What the own side had dropped and is still there.</summary>
    public static IEnumerable<Vector3> DropsOf(int team) => Now.Drops.Where(drop => drop.Team == team).Select(static drop => drop.At);

    /// <summary>Supplies for a side, on the ground below a place. They are there for a few minutes.</summary>
    public static void AddDrop(Vector3 at, int team, float seconds = DropSeconds)
    {
        if (Now.Drops.Count == MostDrops) return;
        if (LXTrenchField.Now.Active) at.Y = LXTrenchField.Now.HeightAt(at);
        Now.Drops.Add(new(at, team, Time.Now + seconds, LXAmmoCrates.Build(at, Rotations.Euler(0, 57 * Now.Drops.Count, 0))));
    }

    /// <summary>Again and again, for who comes late or was still loading.</summary>
    internal static void WriteDrops(BinaryWriter body)
    {
        Forget();
        body.Write((byte)Now.Drops.Count);
        foreach (var drop in Now.Drops)
        {
            body.Vec(drop.At);
            body.Write((byte)drop.Team);
            body.Write((ushort)(drop.Until - Time.Now));
        }
    }

    internal static void ReadDrops(LXNet.PacketReader body)
    {
        for (var left = body.ReadByte(); left > 0; left--)
        {
            var at = body.Vec();
            var team = Math.Min((int)body.ReadByte(), 1);
            var seconds = body.ReadUInt16();
            if (!DropNear(team, at, within: 1) && LXBattle.Instance) AddDrop(at, team, Math.Min(seconds, DropSeconds));
        }
    }

    static bool DropNear(int team, Vector3 position, float within)
    {
        // asked in each frame
        foreach (var drop in Now.Drops)
            if (drop.Team == team && Vector3.Distance(position, drop.At) < within)
                return true;
        return false;
    }

    static void Forget() => Now.Drops.RemoveAll(static drop =>
    {
        if (Time.Now <= drop.Until) return false;
        if (drop.Seen) drop.Seen.Destroy();
        return true;
    });

    public static bool NearBase(int team, Vector3 position, float within) =>
        team is 0 or 1 && Placed[team] && Vector3.Distance(position, At[team]) < within;

    public static bool Near(int team, Vector3 position, float within)
    {
        Forget();
        return NearBase(team, position, within) || DropNear(team, position, within);
    }

    /// <summary>Metres from which the use key reaches into it.</summary>
    internal const float Reach = 2.4f;

    protected override void Step()
    {
        if (LXNet.IsClient) return;
        foreach (var soldier in LXBrain.All)
            if (soldier is { PlayerControlled: true, Alive: true, ForceKneel: false, Input.Surrender: false, Pilot.Flying: false })
                Serve(soldier);
    }

    static void Serve(LXBrain soldier)
    {
        if (!soldier.Asks(LXActions.Use) || !Near(soldier.Team, soldier.Here, Reach)) return;
        soldier.Serve(LXActions.Use);
        var taken = Resupply(soldier);
        soldier.Notice(taken.Length == 0 ? "Nothing here you are short of" : "Supplies: took " + taken);
    }

    /// <summary>What a soldier lacks, as a list; empty when he has everything.</summary>
    public static string Short(LXBrain? soldier)
    {
        if (soldier is null || !soldier) return "";
        (string Name, bool Lacks)[] kit =
        [
            ("magazines", soldier.SpareRounds < soldier.SpareFull),
            ("grenades", soldier.Grenades < soldier.GrenadesIssued),
            ("smoke", soldier.Smokes < soldier.SmokesIssued),
            ("medical kit", soldier.Bandages < Bandages || soldier.Tourniquets < Tourniquets || soldier.Injectors < Injectors),
            ("rockets", soldier.Launcher && soldier.Rockets < Rockets),
        ];
        return string.Join(", ", kit.Where(static item => item.Lacks).Select(static item => item.Name));
    }

    /// <summary>Tops everything up and says what was short. Nothing is ever taken away.</summary>
    public static string Resupply(LXBrain soldier)
    {
        var lacked = Short(soldier);
        if (lacked == "") return "";
        soldier.SpareRounds = Math.Max(soldier.SpareRounds, soldier.SpareFull);
        soldier.Grenades = Math.Max(soldier.Grenades, soldier.GrenadesIssued);
        soldier.Smokes = Math.Max(soldier.Smokes, soldier.SmokesIssued);
        soldier.Bandages = Math.Max(soldier.Bandages, Bandages);
        soldier.Tourniquets = Math.Max(soldier.Tourniquets, Tourniquets);
        soldier.Injectors = Math.Max(soldier.Injectors, Injectors);
        if (soldier.Launcher) soldier.Rockets = Math.Max(soldier.Rockets, Rockets);
        return lacked;
    }
}
