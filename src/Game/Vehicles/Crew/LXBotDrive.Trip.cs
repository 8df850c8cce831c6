namespace Lorvex;

public sealed partial class LXBotDrive
{
    /// <summary>A journey: men gather at a vehicle, it drives, and they get out.</summary>
    sealed class Trip(LXCar car, LXBrain driver, Vector3 target)
    {
        /// <summary>Metres: to the goal where they get out, and to a door.</summary>
        const float Arrived = 18, AtDoor = 4.5f;

        /// <summary>Seconds: for those who are still on their way, for the driver, and for the whole way.</summary>
        const double WaitsForMen = 15, WaitsForDriver = 40, Longest = 150;

        public readonly LXCar Car = car;
        public readonly LXBrain Driver = driver;

        /// <summary>Who is to come along.</summary>
        public readonly List<LXBrain> Wanted = [];

        Vector3 target = target;
        double since = Time.Now, reverseUntil;
        float stuck;
        bool going;

        public bool Over { get; private set; }

        /// <summary>Nothing is left to end: it has no vehicle or no driver, or a player was quicker.</summary>
        public bool Lost => !Car || Car.Wrecked || !Driver || !Driver.Alive || (!going && HasPlayer(Car));

        public void Go()
        {
            var waited = Time.Now - since;
            if (going) Over = (target - Car.Node.Position).Flat.Length() < Arrived || waited > Longest;
            else
            {
                Board(Driver, LXCar.Driver);
                Wanted.RemoveAll(static man => !man || !man.Alive || LXHealth.IsDown(man));
                foreach (var man in Wanted) Board(man, -1);
                if (Car.SeatOf(Driver) == LXCar.Driver && (Car.Riders >= Math.Min(Car.Seats.Length, Wanted.Count + 1)
                    || waited > WaitsForMen))
                    Depart();
                else Over = waited > WaitsForDriver;
            }
            if (Over) Unload(Car);
        }

        void Depart()
        {
            (going, since) = (true, Time.Now);
            foreach (var man in Wanted)
                if (Car.SeatOf(man) < 0) man.HasObjective = false;
            Wanted.RemoveAll(man => Car.SeatOf(man) < 0);
            if (Goal(Driver, out var goal)) target = goal;
        }

        /// <summary>He walks there; beside it he gets in. Passengers take the gun first, and never the wheel.</summary>
        void Board(LXBrain man, int seat)
        {
            if (!man.Alive || LXCar.CarOf(man) || man.MilsimBusy) return;
            if (Vector3.Distance(man.Here, Car.Node.Position) > AtDoor + Car.BodyBox.Size.Z / 2 - 2)
            {
                (man.Objective, man.HasObjective) = (Car.Node.Position, true);
                (man.HoldRadius, man.CarCallAt) = (1.5f, Time.Now);
                return;
            }
            if (seat < 0) seat = Array.FindIndex(Car.Seats, Math.Min(1, Car.Seats.Length), static free => !free.Rider);
            if (seat >= 0 && !Car.Rider(seat)) Car.GetIn(man, seat);
        }

        // ---- at the wheel ----

        /// <summary>Each frame: toward the goal, around what stands there, and back out of where it is stuck.</summary>
        public void Steer()
        {
            const float slow = 0.35f, ordinary = 0.75f, careful = 0.3f, back = -0.55f, fullLock = 32, sharp = 60, close = 30;
            if (!going || !Car || !Car.Body || Car.SeatOf(Driver) != LXCar.Driver) return;
            var way = (target - Car.Node.Position).Flat;
            if (way.Length() < 0.1f)
            {
                Car.Drive(0, 0, brake: true);
                return;
            }
            var turn = Angles.Difference(Car.Node.Forward.Heading, way.Heading);
            var (steering, throttle) = (Math.Clamp(turn / fullLock, -1, 1), MathF.Abs(turn) > sharp ? slow : ordinary);
            if (way.Length() < close) throttle = 0.4f;
            if (Before(out var obstacle))
                (steering, throttle) = (Vector3.Dot(obstacle.Normal, Car.Node.Right) > 0 ? 1 : -1, careful);
            if (IsStuck()) (steering, throttle) = (-steering, back);
            Car.Drive(throttle, steering, brake: false);
        }

        /// <summary>What a vehicle can't drive over.</summary>
        bool Before(out Hit obstacle)
        {
            const float girth = 0.9f, reach = 9, high = 1.2f, ahead = 2.5f, steep = 0.6f;
            var way = Car.Node.Forward.Flat.Normalised;
            return Physics.Sphere(Car.Node.Position + Vector3.UnitY * high + way * ahead, girth, way, reach, out obstacle, LXLayers.Ground,
                fits: hit => Car.NotOwn(hit) && hit.Normal.Y < steep && hit.Collider is not GroundCollider
                    && !hit.Node.Name.StartsWith("LX ground", StringComparison.Ordinal));
        }

        bool IsStuck()
        {
            const double starts = 3, patience = 2.5, backs = 2;
            stuck = Car.SpeedKmh < 2 && Time.Now - since > starts ? stuck + Time.Delta : MathF.Max(stuck - Time.Delta, 0);
            if (stuck > patience) (reverseUntil, stuck) = (Time.Now + backs, 0);
            return Time.Now < reverseUntil;
        }
    }
}
