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
            if (stuckAt.Count > GivesUp) stranded.Add(Car);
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
            const float slow = 0.35f, ordinary = 0.75f, careful = 0.3f, close = 30, starting = 2;
            const float bend = 12, fullLock = 32, sharp = 50, about = 95;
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
            // too tight: he would only end at a wall or in a trench beside his way
            if (MathF.Abs(turn) > (turnsRound ? sharp : about)
                || (MathF.Abs(turn) > bend && !HasRoom(1, steering, turnsRound ? 3 : 1.2f)))
                (steering, throttle) = TurnRound(turn, here);
            else
            {
                turnsRound = false;
                if (Blocked(1, next == null ? Far : Near, out var obstacle))
                    (steering, throttle) = (Vector3.Dot(obstacle.Normal, Car.Node.Right) > 0 ? 1 : -1, careful);
            }
            // straight: with the wheels turned its side would press on what holds it
            if (IsStuck(throttle)) (steering, throttle) = (0, escape);
            var fast = Car.Speed - way!.SpeedFor(here, Car.Speed);
            Car.Drive(fast > 0 ? MathF.Min(throttle, 0) : throttle, steering, brake: fast > 1 && !turnsRound);
        }

        /// <summary>Metres ahead of it that he minds: on a way that leads around things he looks only for what moves.</summary>
        const float Far = 9, Near = 3;

        /// <summary>Pedal to the rear.</summary>
        const float back = -0.7f;

        /// <summary>He has to turn round, and is driving backward for it; from where he last changed the direction.</summary>
        bool turnsRound, rearward;

        Vector3 changedAt;

        /// <summary>Forward and backward by turns, as far as there is room, until what he is going to lies ahead.</summary>
        (float Steering, float Throttle) TurnRound(float turn, Vector3 here)
        {
            const float longest = 7, near = 1, ahead = 0.6f;
            var side = MathF.Sign(turn);
            if (!turnsRound) (turnsRound, rearward, changedAt) = (true, !HasRoom(1, side, longest), here);
            else if (Vector3.Distance(here, changedAt) > longest || !HasRoom(Way, side * Way, near))
            {
                if (HasRoom(-Way, -side * Way, near)) (rearward, changedAt) = (!rearward, here);
                // his side would scrape along something: first away from it
                else return (0, rearward ? back : ahead);
            }
            return (side * Way, rearward ? back : ahead);
        }

        int Way => rearward ? -1 : 1;

        /// <summary>Does it fit where it will be after so many metres with its wheels turned like that, and not in a trench?</summary>
        bool HasRoom(int way, float steering, float reach)
        {
            const float radius = 6.5f, step = 1.4f, wheels = 0.7f, roof = 1.2f;
            var (here, heading) = (Car.Node.Position, Car.Node.Forward.Heading);
            for (var gone = MathF.Min(step, reach); ; gone = MathF.Min(gone + step, reach))
            {
                var turned = gone / radius * steering * way * Angles.ToDegrees;
                var at = here + Rotations.Euler(0, heading + turned / 2, 0).Forward * (gone * way);
                var turn = Rotations.Euler(0, heading + turned, 0);
                var bumper = at + turn * new Vector3(0, 0, way > 0 ? Car.BodyBox.Max.Z : Car.BodyBox.Min.Z);
                if (!this.way!.IsLevel(bumper)) return false;
                var middle = at + turn * (Car.BodyBox.Centre with { Y = 0 }) + Vector3.UnitY * (wheels + roof / 2);
                var count = Physics.InBox(middle, Car.BodyBox.Size with { Y = roof }, turn, around, LXLayers.Ground);
                var free = true;
                for (var i = 0; i < count; i++)
                    free &= around[i] is GroundCollider || LXCar.Of(around[i]) == Car || Car.Breaks(around[i]);
                Array.Clear(around);
                if (!free || gone >= reach) return free;
            }
        }

        static readonly Collider[] around = new Collider[16];

        /// <summary>Is there something before or behind it that it can't drive over?</summary>
        bool Blocked(int way, float reach, out Hit obstacle)
        {
            const float girth = 0.9f, high = 1.2f, steep = 0.6f;
            var ahead = Car.Node.Forward.Flat.Normalised * way;
            var bumper = way > 0 ? Car.BodyBox.Max.Z : -Car.BodyBox.Min.Z;
            return Physics.Sphere(Car.Node.Position + Vector3.UnitY * high + ahead * (bumper - girth), girth, ahead, reach, out obstacle,
                LXLayers.Ground, fits: hit => Car.NotOwn(hit) && hit.Normal.Y < steep && hit.Collider is not GroundCollider
                    && !Car.Breaks(hit.Collider) && !hit.Node.Name.StartsWith("LX ground", StringComparison.Ordinal));
        }

        /// <summary>Away from where he couldn't get on.</summary>
        float escape;

        bool IsStuck(float throttle)
        {
            const double starts = 3, patience = 2.5, backs = 4;
            const float backsMost = 8;
            stuck = Car.SpeedKmh < 2 && Time.Now - since > starts ? stuck + Time.Delta : MathF.Max(stuck - Time.Delta, 0);
            if (stuck > patience)
            {
                (reverseUntil, reverseFrom, stuck) = (Time.Now + backs, Car.Node.Position, 0);
                escape = back * MathF.Sign(throttle);
                stuckAt.Add(Car.Node.Position + Car.Node.Forward.Flat.Normalised * (MathF.Sign(throttle) * (Car.BodyBox.Max.Z + 1)));
                way = new(Car, Car.Node.Position - Car.Node.Forward * (MathF.Sign(throttle) * backsMost), target, stuckAt);
            }
            return Time.Now < reverseUntil && Vector3.Distance(Car.Node.Position, reverseFrom) < backsMost;
        }
    }
}
