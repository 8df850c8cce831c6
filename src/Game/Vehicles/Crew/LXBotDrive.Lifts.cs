namespace Lorvex;

/// <summary>
/// A player's helicopter takes bots along: who stands near it and has far to go gets in while it waits on the ground. They get out where
/// it lands, or jump when it hovers over their goal.
/// </summary>
public sealed partial class LXBotDrive
{
    // Metres over the ground up to which they get in, a second at which it still hovers, and from a goal to jump.
    const float Landed = 1.5f;
    const float Hovers = 4;
    const float OverGoal = 60;

    // Metres from which men come, and the share of their way that they walk for it.
    const float Calls = 200;
    const float WorthWalking = 0.5f;

    // Seconds between two who get out, and who jump: canopies need room. After so many a hovering pilot waits for it.
    const double BetweenExits = 0.4;
    const double BetweenJumps = 0.9;
    const double Waits = 4;

    sealed class Lift(Vector3 from)
    {
        /// <summary>Where it took men aboard.</summary>
        public Vector3 From = from;

        public double NextExit, HoversSince;

        /// <summary>Who is on his way to it, and who got out where it stands: he goes on by foot.</summary>
        public readonly List<LXBrain> Wanted = [], Out = [];
    }

    sealed partial class Memory
    {
        public readonly Dictionary<LXCar, Lift> Lifts = [];
    }

    static Memory Now => Scenes.Own<Memory>();

    internal static void Lifts()
    {
        var memory = Now;
        foreach (var heli in memory.Lifts.Keys.Where(static heli => !IsFlown(heli)).ToList()) memory.Lifts.Remove(heli);
        foreach (var heli in LXCar.Cars)
            if (IsFlown(heli))
                Serve(heli, memory.Lifts.TryGetValue(heli, out var lift) ? lift : memory.Lifts[heli] = new(heli.Node.Position));
    }

    /// <summary>A player sits at its stick.</summary>
    static bool IsFlown(LXCar heli) =>
        heli && heli is { Puppet: false, Wrecked: false, Rotors: not null, DriverBrain: { } pilot } && !IsBot(pilot);

    static void Serve(LXCar heli, Lift lift)
    {
        var here = heli.Node.Position;
        var height = heli.Rotors!.Height;
        if (height > Landed)
        {
            lift.Wanted.Clear();
            lift.Out.Clear();
            if (height < LXChute.MinHeight || heli.Speed > Hovers) lift.HoversSince = Time.Now;
            // over their goal at once; elsewhere when he stays: he waits for them
            else if (Time.Now - lift.HoversSince > Waits && Vector3.Distance(here, lift.From) > FarGoal) Leave(heli, lift);
            else Leave(heli, lift, static (heli, man) => Goal(man, out var goal)
                && (goal - heli.Node.Position).Flat.Length() < OverGoal);
        }
        else if (heli.Speed >= Landed) return;
        else if (Vector3.Distance(here, lift.From) > FarGoal)
        {
            if (!Leave(heli, lift)) lift.From = here;
        }
        else Gather(heli, lift);
    }

    static void Gather(LXCar heli, Lift lift)
    {
        lift.Wanted.RemoveAll(static man => !IsBot(man) || man.Seated || LXHealth.IsDown(man));
        var here = heli.Node.Position;
        var room = heli.Seats.Length - heli.Riders - lift.Wanted.Count;
        // a player comes before a comrade who waits with his car, also for those who sit in it
        if (room > 0)
            foreach (var trip in Now.Trips)
                if (!trip.Going && trip.Car.Team == heli.Team)
                {
                    foreach (var man in trip.Wanted.FindAll(man => man.Seated && SavesWay(man, here)).Take(room)) trip.Car.GetOut(man);
                    trip.Wanted.RemoveAll(static man => !man.Seated);
                }
        lift.Wanted.AddRange(LXBrain.All.Where(man => man.Team == heli.Team && !lift.Out.Contains(man) && FliesAlong(man, here))
            .OrderBy(man => Vector3.DistanceSquared(man.Here, here)).Take(room).ToList());
        foreach (var man in lift.Wanted) Board(heli, man, -1);
    }

    static bool FliesAlong(LXBrain man, Vector3 from) => Free(man) && SavesWay(man, from);

    /// <summary>Most of his way.</summary>
    static bool SavesWay(LXBrain man, Vector3 from) => Vector3.Distance(man.Here, from) is var far && far < Calls
        && Goal(man, out var goal) && Vector3.Distance(goal, man.Here) is var left && left > FarGoal && far < left * WorthWalking;

    /// <summary>One after another: so nobody steps on others' feet. False: there is nobody left who wants to.</summary>
    static bool Leave(LXCar heli, Lift lift, Func<LXCar, LXBrain, bool>? wants = null)
    {
        var seat = Array.FindLastIndex(heli.Seats, seat => IsBot(seat.Rider) && wants?.Invoke(heli, seat.Rider!) != false);
        if (seat < 0 || Time.Now < lift.NextExit) return seat >= 0;
        var man = heli.SeatBrain(seat)!;
        lift.NextExit = Time.Now + (heli.Rotors!.Height > Landed ? BetweenJumps : BetweenExits);
        lift.Out.Add(man);
        heli.GetOut(seat);
        man.HasObjective = false;
        return true;
    }
}
