using System.Runtime.CompilerServices;

namespace Lorvex;

/// <summary>
/// A player's helicopter takes bots along: who stands near it and has far to go gets in while it waits on the ground. They get out where
/// it lands, or jump when it hovers over their goal.
/// </summary>
public sealed partial class LXBotDrive
{
    /// <summary>Metres over the ground up to which they get in, a second at which it still hovers, and from a goal to jump.</summary>
    const float Landed = 1.5f, Hovers = 4, OverGoal = 60;

    /// <summary>Seconds between two who jump.</summary>
    const double BetweenJumps = 0.8;

    sealed class Lift
    {
        public Vector3 From;
        public double NextJump;
    }

    static readonly ConditionalWeakTable<LXCar, Lift> lifts = [];

    static void Lifts()
    {
        foreach (var heli in LXCar.Cars)
            if (heli && heli is { Puppet: false, Wrecked: false, Rotors: not null, DriverBrain: { } pilot } && !IsBot(pilot))
                Serve(heli, lifts.GetValue(heli, static heli => new() { From = heli.Node.Position }));
    }

    static void Serve(LXCar heli, Lift lift)
    {
        var (here, stands) = (heli.Node.Position, heli.Rotors!.Height < Landed && heli.Speed < Landed);
        if (stands && Vector3.Distance(here, lift.From) > FarGoal)
        {
            Unload(heli);
            lift.From = here;
        }
        else if (stands)
        {
            foreach (var man in Comrades(heli, heli.DriverBrain!).Take(heli.Seats.Length - heli.Riders).ToList())
                if (Goal(man, out var goal) && Vector3.Distance(goal, man.Here) > FarGoal) Board(heli, man, -1);
        }
        else if (heli.Rotors.Height > LXChute.MinHeight && heli.Speed < Hovers && Time.Now >= lift.NextJump)
        {
            var seat = Array.FindLastIndex(heli.Seats, seat => IsBot(seat.Rider) && Goal(seat.Rider!, out var goal)
                && (goal - here).Flat.Length() < OverGoal);
            if (seat < 0) return;
            lift.NextJump = Time.Now + BetweenJumps;
            heli.GetOut(seat);
        }
    }
}
