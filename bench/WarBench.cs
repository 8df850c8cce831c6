using System.Diagnostics;

namespace Lorvex.Bench;

/// <summary>
/// Whole rounds as players get them, with a scripted player and as fast as it goes: how soon the sides meet, how they fight, who
/// wins. -map name, -bots n of each side, -rounds n, -difficulty 0 to 3, -minutes n at most, -frontline for tickets; -watch tells each
/// half minute where everybody is, -lxlog what the host writes to its log.
/// </summary>
public sealed class WarBench : Bench
{
    public override void Run()
    {
        Open([.. Environment.GetCommandLineArgs(), "-headless"]);
        Log.ToConsole = Switches.Has("-lxlog");
        foreach (var (_, begin) in LXStartUp.Table.Before) begin();
        foreach (var (_, begin) in LXStartUp.Table.After) begin();
        var bots = Switches.Number("-bots", 8);
        var longest = Switches.Number("-minutes", 26) * 60;
        string[] maps = Switches.Text("-map") is { } only ? [only] : LXScenes.MapNames;
        LXPrefs.Difficulty = Switches.Number("-difficulty", LXPrefs.Difficulty);
        var game = (LXFrontGame?)null;
        foreach (var map in maps)
            for (var round = 0; round < Switches.Number("-rounds", 1); round++)
            {
                Rand.Repeat(round + 1);
                if (game == null) LXNet.HostOffline("Marko", map, capture: !Switches.Has("-frontline"), 0, bots, bots);
                // the player fills one place on his own side, and takes turns
                LXRounds.Plan.Own = LXRounds.Plan.Own with { Map = map };
                LXNet.Me!.Team = round % 2;
                LXNet.Me.Gear |= LXGear.Launcher;
                LXRounds.Plan.OwnBots[round % 2] = bots - 1;
                LXRounds.Plan.OwnBots[1 - round % 2] = bots;
                var before = game;
                if (before != null) before.End(0);
                while (LXFrontGame.Instance is not { On: true } now || now == before || LXLoader.Busy
                    || LXNet.MySoldier is not { Alive: true })
                {
                    Engine.RunFrame();
                    if (Scenes.Loading) Thread.Sleep(2);
                }
                game = LXFrontGame.Instance!;
                var tally = new Tally(game);
                var start = Time.Now;
                var watch = Stopwatch.StartNew();
                for (var second = 0; game.Winner < 0 && Time.Now - start < longest;)
                {
                    ScriptedPlayer.Play(game);
                    Engine.RunFrame();
                    if (Time.Now - start < second) continue;
                    second++;
                    tally.Count();
                    if (Switches.Has("-watch") && second % 30 == 0) Console.WriteLine(Watch(game, Time.Now - start));
                }
                tally.Stop();
                var won = game.Winner < 0 ? "nobody wins" : $"{LXFactions.TeamNames[game.Winner]} {game.EndReason}";
                Console.WriteLine(
                    $"  {map}, the player for {LXFactions.TeamNames[LXNet.Me.Team]}: {won} after {(Time.Now - start) / 60:0.0} min,"
                    + $" {LXPrefs.DifficultyNames[LXPrefs.Difficulty]} ({watch.Elapsed.TotalMinutes:0.0} to run)");
                Console.WriteLine(tally);
            }
        LXNet.Leave();
    }

    /// <summary>
    /// One line: how far each point lies between the bases (0 to 100), who holds it and how many stand on it; how far each man has
    /// come, and what he does.
    /// </summary>
    static string Watch(LXFrontGame game, double now)
    {
        var from = game.HomeOf(0)!.Node.Position;
        var way = (game.HomeOf(1)!.Node.Position - from).Flat;
        var points = game.Points.Where(static point => !point.HomeBase).OrderBy(point => Along(point.Node.Position)).Select(point =>
            $"{point.Label}{Along(point.Node.Position):0}:{(point.Owner < 0 ? "-" : point.Owner)}({point.Present[0]},{point.Present[1]})");
        var sides = Enumerable.Range(0, 2).Select(side => string.Join(' ', LXBrain.All.Where(man => man.Alive && man.Team == side)
            .OrderBy(man => Along(man.Here))
            .Select(man => $"{(man == LXNet.MySoldier ? "ME" : "")}{Along(man.Here):0}{man.Wits.Current.ToString()[..2]}")));
        return $"    {now / 60:00.0} {string.Join(' ', points)} | {string.Join(" | ", sides)}";

        float Along(Vector3 at) => Vector3.Dot((at - from).Flat, way) / way.LengthSquared() * 100;
    }

    /// <summary>What happens in one round.</summary>
    sealed class Tally
    {
        // Who has heard no shot within so many metres and seconds is far from the battle.
        const float Near = 120;
        const float Lull = 15;

        readonly LXFrontGame game;
        readonly double start = Time.Now;
        readonly List<(Vector3 At, double When)> shots = [];
        readonly List<float> kills = [];
        readonly int[] fallen = [0, 0];
        readonly (int Stuck, int Moved, int Saved) before = (Wits.Count.Stuck, Wits.Count.Moved, Wits.Count.Saved);
        int hits, changes;

        /// <summary>Shots of each side's bots on foot, and those that struck somebody.</summary>
        readonly int[] fired = [0, 0], struck = [0, 0];

        /// <summary>Seconds of all vehicles' guns with somebody at them, and how many of those vehicles were destroyed.</summary>
        int manned, wrecked;

        readonly HashSet<LXCar> guns = [];

        int byThemselves, fromVehicles;
        readonly Dictionary<string, int> byVehicle = [], myEnds = [];
        double firstKill = -1;

        // seconds of all soldiers
        int alive, fighting, inCover, inTheOpen, farAway;

        // seconds of bots, and shots, that make who sees them wince
        int bots, atWall, inBunch, unmoved, upright, lying, alone, wallShots;

        /// <summary>Since when bots are in danger beside a trench; how often that was, and who had no cover some seconds later.</summary>
        readonly Dictionary<LXBrain, double> beside = [];

        const float BesideTrench = 4;
        const float Outside = 3;
        int besideTrench, stayedOutside;

        // the player
        readonly List<double> meetings = [];
        LXBrain? me;
        double born;
        int mine, inContact, myKills, myDeaths, toVehicles, toDrones, shotsAtMe, hitsOnMe;
        bool met;

        /// <summary>
        /// Seconds in which he hardly got away from where he came, how often he fell in them, and how often one after another.
        /// </summary>
        const double Arriving = 15;

        int soon, inARow, mostInARow;

        public Tally(LXFrontGame game)
        {
            this.game = game;
            game.PointEvent += (_, _, _) => changes++;
            // a battle that ends forgets those two
            LXCombat.ShotFired += (at, shooter) =>
            {
                shots.Add((at, Time.Now));
                if (shooter is { Brain: { PlayerControlled: false, Seated: false } bot }) fired[bot.Team]++;
                // a player's bullets begin at his eye when he shoots over something
                if (shooter is { Rifle: { } weapon, Brain.PlayerControlled: false } && Wall(at, weapon.Bore, 6)) wallShots++;
                if (me && shooter is { Brain: { Seated: false, Eyes.Enemy: { } enemy } } && enemy == me) shotsAtMe++;
            };
            LXCombat.Hit += (shooter, part) =>
            {
                hits++;
                // splinters are no shots
                if (shooter is not { Brain: { PlayerControlled: false, Seated: false } bot, Rifle.Def.Name: { } rifle }
                    || part.Owner.Get<LXSoldierBody>() is not { } victim || victim.LastAttackWith != rifle) return;
                struck[bot.Team]++;
                if (me && victim == me!.Body && me.Alive) hitsOnMe++;
            };
            LXHealth.Died += Fell;
        }

        public void Stop() => LXHealth.Died -= Fell;

        void Fell(LXBrain victim, LXBrain? killer, bool _)
        {
            fallen[victim.Team]++;
            if (victim == LXNet.MySoldier)
            {
                myDeaths++;
                inARow = Time.Now - born < Arriving ? inARow + 1 : 0;
                if (inARow > 0) soon++;
                mostInARow = Math.Max(mostInARow, inARow);
                var with = killer ? victim.Body.LastAttackWith : "nobody";
                myEnds[with] = myEnds.GetValueOrDefault(with) + 1;
                if (LXCar.CarOf(killer) is { }) toVehicles++;
                else if (killer is { Wits.Current: LXBrain.Mode.Pilot }) toDrones++;
            }
            else if (killer && killer == LXNet.MySoldier && killer!.Team != victim.Team) myKills++;
            if (!killer) return;
            if (killer == victim) byThemselves++;
            else if (LXCar.CarOf(killer) is { } car)
            {
                fromVehicles++;
                byVehicle[car.Kind.Id] = byVehicle.GetValueOrDefault(car.Kind.Id) + 1;
            }
            kills.Add(Vector3.Distance(killer!.Here, victim.Here));
            if (firstKill < 0) firstKill = Time.Now - start;
        }

        /// <summary>Once a second.</summary>
        public void Count()
        {
            Follow(LXNet.Me!);
            foreach (var car in LXCar.Cars)
                if (car.Armed && car.SeatBrain(LXCar.Gunner))
                {
                    manned++;
                    guns.Add(car);
                }
            wrecked += guns.RemoveWhere(static car => car.Wrecked);
            var lately = shots.FindIndex(static shot => Time.Now - shot.When < Lull);
            foreach (var soldier in LXBrain.All)
            {
                if (!soldier.Alive) continue;
                alive++;
                if (lately < 0 || !shots.Skip(lately).Any(shot => Vector3.Distance(shot.At, soldier.Here) < Near)) farAway++;
                // a trench is one long cover
                var covered = soldier.Shelter.AtCover || Shelter.InDitch(soldier.Here);
                if (soldier.Wits.Current == LXBrain.Mode.Fight) fighting++;
                if (covered && soldier.Wits.Current == LXBrain.Mode.Fight) inCover++;
                // the wounded and who gave up can't help it
                if (!covered && soldier.Eyes.EnemyVisible && soldier.Body.Skeleton.PelvisVelocity.Length() < 0.3f
                    && soldier.Wits.Current is not (LXBrain.Mode.Down or LXBrain.Mode.Captive)) inTheOpen++;
                Wince(soldier, covered);
            }
        }

        /// <summary>Who is seen or shot at, and could jump into a trench: does he?</summary>
        void Jump(LXBrain soldier)
        {
            var danger = soldier is { UnderFire: true } or { Eyes.EnemyVisible: true };
            if (!danger || soldier.Fallen || soldier.Seated || soldier.Wits.Current == LXBrain.Mode.Captive)
            {
                beside.Remove(soldier);
                return;
            }
            var inside = Shelter.InDitch(soldier.Here);
            if (!beside.TryGetValue(soldier, out var since))
            {
                if (!inside && Nav.Nearest(soldier.Here, BesideTrench, out _, Shelter.TrenchMask)) beside[soldier] = Time.Now;
                return;
            }
            if (since < 0 || (!inside && Time.Now - since < Outside)) return;
            besideTrench++;
            beside[soldier] = -1;
            // another cover does as well, also to who is still on his way to it
            if (!inside && soldier.Shelter is { Place: null, Ditch: null }) stayedOutside++;
        }

        void Wince(LXBrain soldier, bool covered)
        {
            Jump(soldier);
            bots++;
            if (LXBrain.DownNow(soldier))
            {
                lying++;
                if (!LXBrain.All.Exists(other => other.Alive && other.Rescue.Patient == soldier)) alone++;
                return;
            }
            if (soldier.Wits.Current == LXBrain.Mode.Captive || soldier.Fallen) return;
            var still = soldier.Body.Skeleton.PelvisVelocity.Length() < 0.3f;
            var head = soldier.Body.Skeleton.Head;
            if (still && !covered && Wall(head.Rigid.Position, head.Node.Forward.Flat.Normalised, 2)) atWall++;
            if (LXBrain.All.Count(other => other.Alive && Vector3.Distance(other.Here, soldier.Here) < 2) > 2) inBunch++;
            if (!soldier.UnderFire || covered || !still) return;
            unmoved++;
            if (soldier.Body.PelvisHeight > 0.8f) upright++;
        }

        static bool Wall(Vector3 from, Vector3 way, float reach) => Physics.Ray(from, way, reach, out _, LXLayers.Ground);

        void Follow(LXPlayer player)
        {
            if (player.Soldier is not { Alive: true } soldier) return;
            if (soldier != me)
            {
                me = soldier;
                born = Time.Now;
                met = false;
            }
            mine++;
            if (soldier.Eyes.EnemyKnown) inContact++;
            if (met || !soldier.Eyes.EnemyVisible) return;
            met = true;
            meetings.Add(Time.Now - born);
        }

        public override string ToString()
        {
            kills.Sort();
            var minutes = (Time.Now - start) / 60;
            var points = string.Concat(game.Points.Where(static point => !point.HomeBase)
                .Select(static point => point.Owner < 0 ? "-" : point.Owner.ToString()));
            var stands = LXFrontline.Points ? $"points {points}, changed {changes} times"
                : $"tickets {game.Tickets[0]}:{game.Tickets[1]}, Ukraine has {100 * LXFront.Now.Share(0):0} % of the ground";
            return $"    {stands}; fallen {fallen[0]}:{fallen[1]}, "
                + $"{fromVehicles} by vehicles, {byThemselves} by their own hand, saved {Wits.Count.Saved - before.Saved}\n"
                + $"    first shot {(shots.Count > 0 ? shots[0].When - start : -1):0} s, first killed {firstKill:0} s; a minute: "
                + $"{shots.Count / minutes:0} shots, {hits / minutes:0} hits, {kills.Count / minutes:0.0} killed at "
                + $"{kills.ElementAtOrDefault(kills.Count / 2):0} m, {(Wits.Count.Stuck - before.Stuck) / minutes:0.0} stuck; "
                + $"put elsewhere {Wits.Count.Moved - before.Moved}\n"
                + $"    of his own side's shots {Share(struck[me!.Team], fired[me.Team])} hit, of the enemy's "
                + $"{Share(struck[1 - me.Team], fired[1 - me.Team])}\n"
                + $"    of {shotsAtMe} rifle shots at the player {Share(hitsOnMe, shotsAtMe)} hit; vehicles with somebody at their gun: "
                + $"{manned / (minutes * 60):0.0}, {wrecked} destroyed, they killed "
                + $"{string.Join(", ", byVehicle.Select(static kind => $"{kind.Value} by {kind.Key}"))}\n"
                + $"    the player kills {myKills} and falls {myDeaths} times, {toVehicles} to vehicles, {toDrones} to drones "
                + $"({string.Join(", ", myEnds.OrderByDescending(static end => end.Value).Select(static end =>
                    $"{end.Value} {end.Key}"))}), "
                + $"{soon} within {Arriving} s of his arrival, at most {mostInARow} in a row; "
                + $"he meets an enemy in {meetings.Count} lives, after "
                + $"{meetings.FirstOrDefault(-1):0} s in the first, "
                + $"{meetings.DefaultIfEmpty(-1).Average():0} s on average, and knows of one {Share(inContact, mine)} of his time\n"
                + $"    fighting {Share(fighting, alive)}, of it from cover {Share(inCover, fighting)}; still in the open before an enemy "
                + $"{Share(inTheOpen, alive)}; far from any shot {Share(farAway, alive)}\n"
                + $"    of all time: still before a wall {Fine(atWall)}, three in a spot {Fine(inBunch)}, under fire still in the open "
                + $"{Fine(unmoved)}, and upright {Fine(upright)}; "
                    + $"wounded on the ground {Fine(lying)}, of it nobody comes {Share(alone, lying)}; "
                + $"in danger beside a trench {besideTrench} times, after {Outside} s without any cover "
                + $"{Share(stayedOutside, besideTrench)}; "
                + $"shots into what is right before the muzzle {Share(wallShots, shots.Count)}";

            string Fine(int part) => $"{100.0 * part / Math.Max(bots, 1):0.0} %";
        }

        static string Share(int part, int whole) => $"{100.0 * part / Math.Max(whole, 1):0} %";
    }
}
