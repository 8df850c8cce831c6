namespace Lorvex;

public sealed partial class LXBotDrive
{
    /// <summary>A journey: men gather at a vehicle, it drives, and they get out.</summary>
    sealed class Trip(LXCar car, LXBrain driver, Vector3 target)
    {
        /// <summary>Metres to the goal where they get out.</summary>
        const float Arrived = 18;

        /// <summary>Seconds: for those who are still on their way, for the driver, and for the whole way.</summary>
        const double WaitsForMen = 15, WaitsForDriver = 40, Longest = 150;

        /// <summary>So often he backs off before all go on by foot; and so slow it is, in km/h, when they get out.</summary>
        const int GivesUp = 5;

        const float StepsOut = 8;

        public readonly LXCar Car = car;
        public readonly LXBrain Driver = driver;

        /// <summary>Who is to come along.</summary>
        public readonly List<LXBrain> Wanted = [];

        readonly Vector3 from = car.Node.Position;
        Vector3 target = target;
        double since = Time.Now, reverseUntil;
        Vector3 reverseFrom;
        float stuck;
        bool going;
        LXDriveWay? way;

        /// <summary>Where it had to back off: the next way leads around.</summary>
        readonly List<Vector3> stuckAt = [];

        public bool Over { get; private set; }

        double nextDecision = Time.Now;

        /// <summary>Nothing is left to end: it has no vehicle or no driver, or a player was quicker.</summary>
        public bool Lost => !Car || Car.Wrecked || !Driver || !Driver.Alive || (!going && HasPlayer(Car));

        /// <summary>Twice a second: who is still to come, and whether all get out.</summary>
        public void Go()
        {
            if (!Due(ref nextDecision, BetweenTrips)) return;
            var waited = Time.Now - since;
            if (going) Over = waited > Longest || stuckAt.Count > GivesUp || (Arrives && Car.SpeedKmh < StepsOut);
            else
            {
                Board(Car, Driver, LXCar.Driver);
                Wanted.RemoveAll(static man => !man || !man.Alive || LXHealth.IsDown(man));
                // who comes by while it waits rides along
                Wanted.AddRange(Comrades(Car, Driver).Take(Car.Seats.Length - 1 - Wanted.Count));
                foreach (var man in Wanted) Board(Car, man, -1);
                if (Car.SeatOf(Driver) == LXCar.Driver && (Car.Riders >= Math.Min(Car.Seats.Length, Wanted.Count + 1)
                    || waited > WaitsForMen))
                    Depart();
                else Over = waited > WaitsForDriver;
            }
            if (!Over) return;
            Unload(Car);
            Tell(!going ? "personne au volant" : waited > Longest ? "trop long" : stuckAt.Count > GivesUp ? "bloqué" : "arrivé");
        }

        /// <summary>Writes to the log how it ended.</summary>
        public void Tell(string how)
        {
            if (LXNet.OfflineWar && Car) Log.Info($"[LX] bots en véhicule : {Car.Kind.Id} {how} après {Time.Now - since:0} s, "
                + $"{(from - Car.Node.Position).Flat.Length():0} m faits, {(target - Car.Node.Position).Flat.Length():0} m du but, "
                + $"{stuckAt.Count} fois coincé");
        }

        bool Arrives => (target - Car.Node.Position).Flat.Length() < Arrived || way!.EndsAt(Car.Node.Position);

        void Depart()
        {
            (going, since) = (true, Time.Now);
            foreach (var man in Wanted)
                if (Car.SeatOf(man) < 0) man.HasObjective = false;
            Wanted.RemoveAll(man => Car.SeatOf(man) < 0);
            if (Goal(Driver, out var goal)) target = goal;
            way = new(Car, Car.Node.Position, target, stuckAt);
        }

        // ---- at the wheel ----

        /// <summary>Each frame: toward the goal, around what stands there, and back out of where it is stuck.</summary>
        /// <param name="looks">What is left of the frame's looks for ways.</param>
        public void Steer(ref int looks)
        {
            const float slow = 0.35f, ordinary = 0.75f, careful = 0.3f, back = -0.7f, fullLock = 32, sharp = 60, close = 30, starting = 2;
            if (!going || !Car || !Car.Body || Car.SeatOf(Driver) != LXCar.Driver) return;
            var (here, left) = (Car.Node.Position, (target - Car.Node.Position).Flat.Length());
            if (way!.Searching(ref looks) || Arrives)
            {
                Car.Drive(0, 0, brake: true);
                return;
            }
            var next = way.Ahead(here, Car.Speed);
            var turn = Angles.Difference(Car.Node.Forward.Heading, ((next ?? target) - here).Heading);
            var (steering, throttle) = (Math.Clamp(turn / fullLock, -1, 1), MathF.Abs(turn) > sharp ? slow : ordinary);
            if (left < close) throttle = 0.4f;
            // from a standstill it takes more, above all out of soft ground
            if (Car.Speed < starting) throttle = ordinary;
            if (Before(next == null ? Far : Near, out var obstacle))
                (steering, throttle) = (Vector3.Dot(obstacle.Normal, Car.Node.Right) > 0 ? 1 : -1, careful);
            if (IsStuck()) (steering, throttle) = (-steering, back);
            Car.Drive(throttle, steering, brake: false);
        }

        /// <summary>Metres ahead of it that he minds: on a way that leads around things he looks only for what moves.</summary>
        const float Far = 9, Near = 3;

        /// <summary>What a vehicle can't drive over.</summary>
        bool Before(float reach, out Hit obstacle)
        {
            const float girth = 0.9f, high = 1.2f, ahead = 2.5f, steep = 0.6f;
            var way = Car.Node.Forward.Flat.Normalised;
            return Physics.Sphere(Car.Node.Position + Vector3.UnitY * high + way * ahead, girth, way, reach, out obstacle, LXLayers.Ground,
                fits: hit => Car.NotOwn(hit) && hit.Normal.Y < steep && hit.Collider is not GroundCollider
                    && !hit.Node.Name.StartsWith("LX ground", StringComparison.Ordinal));
        }

        bool IsStuck()
        {
            const double starts = 3, patience = 2.5, backs = 4;
            const float backsMost = 8;
            stuck = Car.SpeedKmh < 2 && Time.Now - since > starts ? stuck + Time.Delta : MathF.Max(stuck - Time.Delta, 0);
            if (stuck > patience)
            {
                (reverseUntil, reverseFrom, stuck) = (Time.Now + backs, Car.Node.Position, 0);
                stuckAt.Add(Car.Node.Position + Car.Node.Forward.Flat.Normalised * (Car.BodyBox.Max.Z + 1));
                way = new(Car, Car.Node.Position - Car.Node.Forward * backsMost, target, stuckAt);
            }
            return Time.Now < reverseUntil && Vector3.Distance(Car.Node.Position, reverseFrom) < backsMost;
        }
    }
}
