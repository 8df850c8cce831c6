namespace Lorvex;

/// <summary>What players do to vehicles. The host alone obeys; their machines only tell what they press.</summary>
public sealed partial class LXCar
{
    /// <summary>Metres from a vehicle's outline, or from one of its doors.</summary>
    const float Reach = 3.5f;

    /// <summary>Metres up and down: nobody gets into a helicopter that flies over his head.</summary>
    const float HighReach = 4;

    /// <summary>Seconds for which a press counts: who runs toward a vehicle presses early.</summary>
    const double Patience = 1.5;

    /// <summary>Once a step for every soldier: true while he sits in a vehicle, and has nothing else to do.</summary>
    internal static bool Ride(LXBrain soldier)
    {
        var car = CarOf(soldier);
        if (!soldier.PlayerControlled) return car;
        // a grenade that he has in his hand, or a drone that he prepares, goes first
        if (!car && (soldier.Body.Throw.On || soldier.Pilot.Flying)) return false;
        var asks = soldier.Asks(LXActions.Use, Patience);
        if (asks && (car || Near(soldier, out _)))
        {
            soldier.Serve(LXActions.Use);
            if (car) car!.GetOut(soldier);
            else if (Near(soldier, out var seat) is { } near) near.GetIn(soldier, seat);
            return CarOf(soldier);
        }
        if (!car && asks && LXCarTent.TryTake(soldier)) soldier.Serve(LXActions.Use);
        if (car) car!.Obey(soldier, soldier.Input);
        return car;
    }

    void Obey(LXBrain soldier, in LXInput input)
    {
        var seat = SeatOf(soldier);
        // the vehicle stops as when he lets go
        if (LXHealth.HandsFull(soldier))
        {
            if (seat == Driver) Drive(0, 0, brake: true);
            return;
        }
        if (soldier.Asks(LXActions.NextSeat))
        {
            soldier.Serve(LXActions.NextSeat);
            if ((uint)input.SeatTo < (uint)Seats.Length && !Seats[input.SeatTo].Rider) Change(soldier, seat, input.SeatTo);
        }
        else if (seat == Driver)
        {
            Drive(input.Throttle, input.Steer, input.Brake);
            Rotors?.Climb(soldier.JumpAsked, input.Crouch);
        }
        else if (seat == Gunner)
            Turret?.GunnerInput(input.AimPoint, (input.Fire || Turret.Owes(soldier)) && LXSafeZone.CanFire(soldier.Here));
    }

    /// <summary>He climbs over to another seat.</summary>
    internal void Change(LXBrain soldier, int from, int to)
    {
        Unseat(from);
        Seat(soldier, to);
    }

    /// <summary>The vehicle of his side that the use key would take him into, and the seat he would get. None: there is none.</summary>
    public static LXCar? Near(LXBrain soldier, out int seat)
    {
        LXCar? found = null;
        var least = Reach;
        seat = -1;
        foreach (var car in Cars)
        {
            if (!car || !car.Takes(soldier)) continue;
            var away = float.MaxValue;
            var door = -1;
            for (var i = 0; i < car.Seats.Length; i++)
                if (!car.Seats[i].Rider && Away(car.Node.PointToWorld(car.Seats[i].Exit)) is var step && step < away)
                {
                    away = step;
                    door = i;
                }
            away = MathF.Min(away, Away(car.Node.Position) - MathF.Max(0.45f * car.BodyBox.Size.Z, 2.2f));
            if (away >= least) continue;
            found = car;
            least = away;
            // the wheel first, then the gun, then the door he stands at
            seat = !car.Seats[Driver].Rider ? Driver : car.Armed && !car.Seats[Gunner].Rider ? Gunner : door;
        }
        return found;

        float Away(Vector3 place) => place - soldier.Here is var way && MathF.Abs(way.Y) > HighReach ? float.MaxValue
            : way.Flat.Length();
    }
}
