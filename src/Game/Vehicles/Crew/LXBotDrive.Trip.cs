namespace Lorvex;

public sealed partial class LXBotDrive
{
    /// <summary>A journey: men gather at a vehicle, it drives, and they get out.</summary>
    sealed class Trip(LXCar car, LXBrain driver, Vector3 target)
    {
        /// <summary>Metres to the goal where they get out.</summary>
        const float Arrived = 18;

        // Seconds: for those who are still on their way, for the driver, and for the whole way.
        const double WaitsForMen = 15;
        const double WaitsForDriver = 40;
        const double Longest = 150;

        /// <summary>So often he backs off before all go on by foot; and so slow it is, in km/h, when they get out.</summary>
        const int GivesUp = 5;

        const float StepsOut = 8;

        /// <summary>Seconds after which somebody who sits in it already takes the wheel.</summary>
        const double HeldUp = 6;

        /// <summary>Metres.</summary>
        const float LeastTrip = 20;

        public readonly LXCar Car = car;
        public LXBrain Driver { get; private set; } = driver;

        /// <summary>Who is to come along.</summary>
        public readonly List<LXBrain> Wanted = [];

        readonly Vector3 from = car.Node.Position;
        Vector3 target = target;
        double since = Time.Now;
        float stuck;
        LXDriveWay way = WayOf(car, target, []);
        LXWheelTrack? track;

        /// <summary>Where it had to back off: the next way leads around.</summary>
        readonly List<Vector3> stuckAt = [];

        /// <summary>It has driven off.</summary>
        public bool Going { get; private set; }

        public bool Over { get; private set; }

        double nextDecision = Time.Now;

        /// <summary>Nothing is left to end: it has no vehicle or no driver, or a player got in before it drove off.</summary>
        public bool Lost => !Car || Car.Wrecked || !Driver || !Driver.Alive || (!Going && HasPlayer(Car));

        /// <summary>Twice a second: who is still to come, and whether all get out.</summary>
        public void Go()
        {
            if (!Due(ref nextDecision, BetweenTrips)) return;
            var waited = Time.Now - since;
            if (Going) Over = waited > Longest || stuckAt.Count > GivesUp || (Arrives && Car.SpeedKmh < StepsOut);
            else
            {
                Board(Car, Driver, LXCar.Driver);
                Wanted.RemoveAll(static man => !man || !man.Alive || LXHealth.IsDown(man));
                // who comes by while it waits rides along
                Wanted.AddRange(Comrades(Car, Driver).Take(Car.Seats.Length - 1 - Wanted.Count));
                foreach (var man in Wanted) Board(Car, man, -1);
                if (waited > HeldUp && !Car.DriverBrain && Wanted.FindLast(man => Car.SeatOf(man) > 0) is { } other)
                {
                    Car.Change(other, Car.SeatOf(other), LXCar.Driver);
                    Wanted[Wanted.IndexOf(other)] = Driver;
                    Driver = other;
                }
                var complete = Car.Riders >= Math.Min(Car.Seats.Length, Wanted.Count + 1);
                if (Car.SeatOf(Driver) == LXCar.Driver && (complete || waited > WaitsForMen)) Depart();
                else Over = waited > WaitsForDriver;
            }
            if (!Over) return;
            Unload(Car);
            // nobody tries it with that one again
            if (stuckAt.Count > GivesUp || (Going && (from - Car.Node.Position).Flat.Length() < LeastTrip)) Now.Stranded.Add(Car);
            Tell(!Going ? "personne au volant" : waited > Longest ? "trop long" : stuckAt.Count > GivesUp ? "bloqué" : "arrivé");
        }

        /// <summary>Writes to the log how it ended.</summary>
        public void Tell(string how)
        {
            if (LXNet.Session.Offline && Car) Log.Info($"[LX] bots en véhicule : {Car.Kind.Id} {how} après {Time.Now - since:0} s, "
                + $"{(from - Car.Node.Position).Flat.Length():0} m faits, {(target - Car.Node.Position).Flat.Length():0} m du but, "
                + $"{stuckAt.Count} fois coincé");
        }

        bool Arrives => (target - Car.Node.Position).Flat.Length() < Arrived || way.EndsAt(Car.Node.Position)
            || track is { Done: true };

        void Depart()
        {
            Going = true;
            since = Time.Now;
            foreach (var man in Wanted)
                if (Car.SeatOf(man) < 0) man.HasObjective = false;
            Wanted.RemoveAll(man => Car.SeatOf(man) < 0);
            // meanwhile he may have been sent elsewhere; that he was called to the vehicle is no goal
            if (!Goal(Driver, out var goal) || Vector3.Distance(goal, target) < Arrived
                || (goal - Car.Node.Position).Flat.Length() < Arrived) return;
            target = goal;
            way = WayOf(Car, target, stuckAt);
        }

        static LXDriveWay WayOf(LXCar car, Vector3 goal, List<Vector3> stuckAt)
        {
            if (!Now.Grounds.TryGetValue(car.Kind, out var ground)) Now.Grounds[car.Kind] = ground = new(car);
            return new(ground, car.Node.Position, goal, stuckAt);
        }

        // ---- at the wheel ----

        /// <summary>
        /// Each frame: along the way, and on a new one from where he doesn't get on. It is looked for while the others come.
        /// </summary>
        /// <param name="looks">What is left of the frame's looks for ways.</param>
        public void Steer(ref int looks)
        {
            if (!way.Known) way.Search(ref looks);
            if (!Going || !Car || !Car.Body || Car.SeatOf(Driver) != LXCar.Driver) return;
            if (!way.Known || Arrives)
            {
                Car.Drive(0, 0, brake: true);
                return;
            }
            if (track == null || track.IsOff) track = new(Car, way);
            track.Lay(ref looks);
            var (throttle, steering, brake) = track.Follow();
            Car.Drive(throttle, steering, brake);
            if (track.Lost is { } closed) LookAnew(closed);
            else if (IsStuck())
            {
                // neither ahead nor back: then as players come free
                if (stuckAt.Exists(place => (place - Car.Node.Position).Flat.Length() < Car.BodyBox.Size.Z)) Car.ComeFree(gear);
                else LookAnew(Car.Node.Position + Car.Node.Forward.Flat.Normalised * (gear * (Car.BodyBox.Max.Z + 1)));
            }
        }

        void LookAnew(Vector3 closed)
        {
            stuckAt.Add(closed);
            way = WayOf(Car, target, stuckAt);
            track = null;
        }

        int gear = 1;

        bool IsStuck()
        {
            const float patience = 3;
            if (Car.Drivetrain.Throttle != 0) gear = MathF.Sign(Car.Drivetrain.Throttle);
            stuck = Car.SpeedKmh < 2 && !track!.Waits ? stuck + Time.Delta : 0;
            if (stuck < patience) return false;
            stuck = 0;
            return true;
        }
    }
}
