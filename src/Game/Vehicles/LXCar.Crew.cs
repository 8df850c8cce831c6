namespace Lorvex;

/// <summary>Who sits where, getting in and getting out.</summary>
public sealed partial class LXCar
{
    public int Riders => Seats.Count(static seat => seat.Rider);

    public LXBrain? DriverBrain => SeatBrain(Driver);

    public LXBrain? SeatBrain(int seat) => (uint)seat < (uint)Seats.Length ? Seats[seat].Rider : null;

    /// <summary>-1: he isn't aboard.</summary>
    public int SeatOf(LXBrain? soldier)
    {
        for (var i = 0; i < Seats.Length && soldier; i++)
            if (Seats[i].Rider == soldier)
                return i;
        return -1;
    }

    /// <summary>His own or a free one, by where in the vehicle he is; -1: there is none.</summary>
    internal int SeatNear(Vector3 place, LXBrain soldier)
    {
        var nearest = -1;
        var least = float.MaxValue;
        for (var i = 0; i < Seats.Length; i++)
        {
            var far = Vector3.DistanceSquared(Seats[i].At, place);
            if (far >= least || (Seats[i].Rider && Seats[i].Rider != soldier)) continue;
            nearest = i;
            least = far;
        }
        return nearest;
    }

    /// <summary>The vehicle he sits in, on every machine.</summary>
    public static LXCar? CarOf(LXBrain? soldier)
    {
        foreach (var car in Cars)
            if (car && car.SeatOf(soldier) >= 0)
                return car;
        return null;
    }

    /// <summary>He sits behind armour: neither bullets nor blasts reach him.</summary>
    public static bool Shelters(LXBrain soldier) =>
        soldier.Seated && CarOf(soldier) is { Wrecked: false } car && car.Seats[car.SeatOf(soldier)].Closed;

    // ---- getting in ----

    /// <summary>Could he get in? Players are told so only when it is true.</summary>
    public bool Takes(LXBrain soldier) => !Wrecked && soldier.Team == Team && Riders < Seats.Length;

    /// <summary>Seats a soldier: where he wants to if that is free, else where there is room. The host alone does it.</summary>
    public bool GetIn(LXBrain soldier, int wanted = -1)
    {
        if (Puppet || Wrecked || soldier is not { Alive: true } || !soldier || CarOf(soldier) || LXHealth.IsDown(soldier)) return false;
        var seat = (uint)wanted < (uint)Seats.Length && !Seats[wanted].Rider ? wanted : FreeSeat(soldier.PlayerControlled);
        if (seat < 0) return false;
        Seat(soldier, seat);
        LastUsed = Time.Now;
        return true;
    }

    /// <summary>A player gets the gun only if he asks for it, or if nothing else is left.</summary>
    int FreeSeat(bool player)
    {
        var kept = player && Armed && Seats.Length > 1 ? Gunner : -1;
        for (var i = 0; i < Seats.Length; i++)
            if (i != kept && !Seats[i].Rider)
                return i;
        return kept >= 0 && !Seats[kept].Rider ? kept : -1;
    }

    /// <summary>On every machine.</summary>
    internal void Seat(LXBrain soldier, int seat)
    {
        var weapon = soldier.Body.Rifle;
        if (weapon is { Held: true, Stowed: false }) weapon.Stow();
        soldier.Body.Freeze();
        Seats[seat].Take(soldier);
        Hold(Seats[seat]);
        noise?.Door(seat);
    }

    // ---- getting out ----

    public void GetOut(LXBrain soldier) => GetOut(SeatOf(soldier));

    // Who falls out does so as he sat, head first: metres from the ground to his hips, and degrees.
    static readonly Vector3 Slumped = new(0, 0.55f, 0);
    const float SlumpsForward = 60;

    /// <summary>Puts who sits there beside the vehicle.</summary>
    /// <param name="thrown">By an explosion: he doesn't come out on his feet, nor do the dead and who lies wounded.</param>
    public void GetOut(int seat, bool thrown = false)
    {
        if (Unseat(seat) is not { } soldier) return;
        LastUsed = Time.Now;
        if (!soldier || Puppet) return;
        var (feet, side) = FindExit(seat);
        var body = soldier.Body;
        var outward = Node.Forward.Heading + 90 * side;
        if (thrown || !soldier.Alive || LXHealth.IsDown(soldier))
            Seats[seat].Posture.Pose(body.Skeleton, feet + Slumped, Rotations.Euler(SlumpsForward, outward, 0));
        else Sitting.Standing.Pose(body.Skeleton, feet + LXBodyPlan.PelvisAt, Rotations.Euler(0, outward, 0));
        body.Unfreeze();
        foreach (var part in body.Skeleton.Parts)
        {
            part.Rigid.Velocity = Vector3.Zero;
            part.Rigid.Spin = Vector3.Zero;
        }
        calmUntil = Time.Now + 2.5;
        if (Rotors != null) LXChute.OnHeliExit(soldier, feet);
    }

    internal void Unseat(LXBrain soldier) => Unseat(SeatOf(soldier));

    /// <summary>On every machine: the seat is free, and its rider is whole again. None if nobody sat there.</summary>
    internal LXBrain? Unseat(int seat)
    {
        if (SeatBrain(seat) is not { } soldier) return null;
        Seats[seat].Free();
        if (seat == Driver)
        {
            Drivetrain.Throttle = 0;
            Drivetrain.Steering = 0;
            Drivetrain.Braking = true;
        }
        noise?.Door(seat);
        // who has a wound under his hands goes on with it outside
        if (soldier && !LXHealth.HandsFull(soldier) && soldier.Body.Rifle is { Stowed: true } weapon) weapon.Unstow();
        return soldier;
    }

    public void EmptyAll(bool thrown = false)
    {
        for (var i = 0; i < Seats.Length; i++) GetOut(i, thrown);
    }

    /// <summary>
    /// His own door if there is room before it, else the others in turn, else the roof. In the air he jumps from his own door.
    /// </summary>
    (Vector3 Feet, int Side) FindExit(int seat)
    {
        var own = Seats[seat].Exit;
        if (Rotors is { Height: > StepDown }) return (Node.PointToWorld(own), own.X < 0 ? -1 : 1);
        for (var i = 0; i < Seats.Length; i++)
        {
            var door = Seats[(seat + i) % Seats.Length];
            if (IsFree(door, out var feet)) return (feet, door.Exit.X < 0 ? -1 : 1);
        }
        return (Node.PointToWorld(BodyBox.Centre with { Y = BodyBox.Max.Y + 0.1f }), 0);
    }

    /// <summary>Metres that somebody steps down from a door to the ground.</summary>
    const float StepDown = 5;

    /// <summary>Ground to stand on, room for a man, and nothing between him and his seat.</summary>
    bool IsFree(LXSeat door, out Vector3 feet)
    {
        const float kneeHigh = 0.66f;
        const float headHigh = 1.5f;
        const float girth = 0.24f;
        var above = Node.PointToWorld(door.Exit) + new Vector3(0, 1.3f, 0);
        feet = above;
        if (!Physics.Ray(above, -Vector3.UnitY, 1.3f + StepDown, out var ground, LXLayers.Ground, fits: NotOwn)) return false;
        feet = ground.Point;
        var from = Node.PointToWorld(door.At);
        var chest = feet + new Vector3(0, 1.2f, 0);
        return !Physics.Ray(from, chest - from, Vector3.Distance(from, chest), out _, LXLayers.Ground, fits: NotOwn)
            && !Physics.AnyInCapsule(feet + new Vector3(0, kneeHigh, 0), feet + new Vector3(0, headHigh, 0), girth, LXLayers.Ground);
    }

    internal bool NotOwn(Hit hit) => Of(hit.Collider) != this;

    // ---- sitting ----

    /// <summary>Frames after which it is looked for what a rider has put on meanwhile.</summary>
    const int LookAgain = 20;

    internal readonly Sway Sway = new();

    void HoldRiders()
    {
        if (Riders > 0) Sway.Frame(Node, Time.Delta);
        for (var i = 0; i < Seats.Length; i++)
        {
            if (Seats[i].Rider is not { } soldier) continue;
            // the dead fall out of the door
            if (!soldier || (!Puppet && !soldier.Alive)) GetOut(i);
            else Hold(Seats[i]);
            if ((Time.FrameCount + i) % LookAgain == 0) Seats[i].Hide();
        }
    }

    /// <summary>Metres.</summary>
    const float BehindOwnEyes = 0.24f;

    /// <summary>Degrees that hands go with a steering wheel to each side.</summary>
    const float HandsTurn = 80;

    void Hold(LXSeat seat)
    {
        var at = seat.At;
        var turn = seat.Turn;
        var body = seat.Rider!.Body.Skeleton;
        // who stands at a gun turns with it, and looks along it
        var guns = seat.Posture == Sitting.Gunning;
        if (guns)
        {
            // his own eyes look over his chest at the gun, others see him stand in his hatch
            if (LXRiding.Sees(seat.Rider)) at.Z -= BehindOwnEyes;
            (at, turn) = Turret!.Carried(at, turn);
        }
        var trunk = turn.Inverted * Sway.Trunk * turn;
        seat.Posture.Pose(body, Node.PointToWorld(at), Node.Rotation * turn, trunk,
            guns ? Quaternion.Identity : Sway.Look(seat.Rider.Id & 1023, Time.Now));
        if (Engine.Headless) return;
        var aside = Node.Rotation * turn * Vector3.UnitX;
        for (var side = 0; side < 2; side++)
        {
            if (seat.Holds[side] is not { } held) continue;
            var there = held.Position;
            var grip = held.Rotation;
            if (held.Parent is { Name: "Steering" } wheel)
            {
                // beyond that the rim slides through his hands
                var slides = Drivetrain.HandWheelTurned - Math.Clamp(Drivetrain.HandWheelTurned, -HandsTurn, HandsTurn);
                there = wheel.Position + Rotations.Around(wheel.Forward, slides) * (there - wheel.Position);
                // his wrist stays as it was: turned with the rim, it would hide his hand behind his own sleeve
                grip = Rotations.Around(wheel.Forward, Drivetrain.HandWheelTurned) * grip;
            }
            var hand = LXSkin.Hand(grip.Forward, grip.Up);
            Sitting.Reach(body, side, LXSkin.WristOf(side, there, hand), hand,
                aside * (side == 0 ? -0.45f : 0.45f) - 0.5f * Node.Up - 0.15f * Node.Forward);
        }
    }
}
