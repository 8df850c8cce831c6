namespace Lorvex;

/// <summary>The host's vehicles: how he writes them, and how they are shown elsewhere.</summary>
public sealed class LXCarCopies : LXMachineCopies<LXCar, LXCarCopies.Moment>
{
    public sealed class Moment : LXMoment
    {
        internal Vector3 Place;
        internal Quaternion Turn;

        /// <summary>
        /// Degrees: of the gun to the right and up, and of the front wheels. A helicopter's pitch says how fast its rotors turn, 0..100.
        /// </summary>
        internal float Yaw, Pitch, Steering;

        internal float Throttle, Slip;

        internal bool Wrecked;

        /// <summary>Seconds since it was shot to pieces.</summary>
        internal int Burnt;

        /// <summary>In its gun; and how whole it is, 0..100.</summary>
        internal int Rounds, Health;
    }

    internal override LXSnapshots.Head Head => new(LXNet.Datagram.Machines, Time: 6, Count: 5, Blocks: 10);
    protected override LXTell Came => LXTell.Vehicle;
    protected override LXTell Gone => LXTell.VehicleGone;
    protected override IReadOnlyList<LXCar> Things => LXCar.Cars;

    // ---- which it is ----

    protected override void WriteSpawn(BinaryWriter body, LXCar car)
    {
        body.Write(car.Kind.Id);
        body.Write((sbyte)car.Team);
        body.Vec(car.Body.Position);
        var turn = car.Body.Rotation;
        foreach (var number in (ReadOnlySpan<float>)[turn.X, turn.Y, turn.Z, turn.W]) body.Write(number);
    }

    [LXMessage(LXTell.Vehicle)]
    static void HearCame(LXNet.PacketReader body) => Vehicles.Arrive(body);

    [LXMessage(LXTell.VehicleGone)]
    static void HearLeft(LXNet.PacketReader body) => Vehicles.HearGone(body);

    protected override LXCar? Make(LXNet.PacketReader body)
    {
        var kind = body.Text();
        var side = body.ReadSByte();
        var at = body.Place();
        var turn = new Quaternion(body.ReadSingle(), body.ReadSingle(), body.ReadSingle(), body.ReadSingle());
        return LXVehKind.Find(kind) == null ? null : LXCar.Spawn(kind, at, turn, side, puppet: true);
    }

    // ---- how it is ----

    const float Percent = 100;

    /// <summary>For each metre a second.</summary>
    const float SlipSteps = 10;

    protected override void WriteBlock(BinaryWriter block, LXCar car)
    {
        block.Vec(car.Body.Position);
        block.Write(LXNet.PackQuat(car.Body.Rotation));
        block.Write(car.Turret?.Yaw ?? 0);
        block.Write(car.Rotors?.RotorSpeed * Percent ?? car.Turret?.Pitch ?? 0);
        block.Write(car.Wrecked);
        block.Write((sbyte)Math.Clamp(MathF.Round(car.Drivetrain.SteerAngle), -127, 127));
    }

    /// <summary>Its turn once more: it carries eyes, and is so long that a tenth of a degree shows at its ends.</summary>
    protected override void WriteMore(BinaryWriter more, LXCar car)
    {
        more.FineTurn(car.Body.Rotation);
        more.Write((sbyte)MathF.Round(car.Drivetrain.Throttle * 127));
        more.Write((byte)Math.Clamp(MathF.Round(car.Drivetrain.Slip * SlipSteps), 0, 255));
        more.Write((byte)(car.Turret?.Ammo ?? 0));
        more.Write((byte)MathF.Ceiling(car.Harm.Health));
        more.Write((byte)(car.Wrecked ? Math.Min(car.Harm.WreckedFor, byte.MaxValue) : 0));
    }

    protected override void Read(LXNet.PacketReader body, Moment moment)
    {
        moment.Place = body.Vec();
        moment.Turn = LXNet.UnpackQuat(body.ReadUInt32());
        moment.Yaw = body.ReadSingle();
        moment.Pitch = body.ReadSingle();
        moment.Wrecked = body.ReadBoolean();
        moment.Steering = body.ReadSByte();
    }

    protected override void ReadMore(LXNet.PacketReader body, Moment moment)
    {
        moment.Turn = body.FineTurn();
        moment.Throttle = body.ReadSByte() / 127f;
        moment.Slip = body.ReadByte() / SlipSteps;
        moment.Rounds = body.ReadByte();
        moment.Health = body.ReadByte();
        moment.Burnt = body.ReadByte();
    }

    protected override void Hear(LXCar car, Moment newest, bool all)
    {
        // who comes late finds it as far burnt as it is
        if (newest.Wrecked) car.Harm.Wreck(all ? newest.Burnt : 0);
        if (!all) return;
        car.Drivetrain.Throttle = newest.Throttle;
        car.Drivetrain.Slip = newest.Slip;
        car.Turret?.Hear(newest.Rounds);
        car.Harm.Hear(newest.Health);
    }

    // How soon a copy is where it should be: the one that the player rides, and others; from so many metres on at once.
    const float OwnFollows = 16;
    const float Follows = 12;
    const float Jumps = 5;

    readonly HashSet<LXCar> shown = [];

    protected override void Remove(LXCar car)
    {
        shown.Remove(car);
        base.Remove(car);
    }

    protected override void Show(LXCar car, Moment from, Moment to, float share)
    {
        var at = Vector3.Lerp(from.Place, to.Place, share);
        var near = shown.Add(car) || Vector3.Distance(at, car.Node.Position) > Jumps ? 1
            : Smooth.Share(car == LXNet.MyVehicle ? OwnFollows : Follows, Time.Delta);
        car.Node.SetPose(Vector3.Lerp(car.Node.Position, at, near),
            Quaternion.Slerp(car.Node.Rotation, Rotations.SlerpBeyond(from.Turn, to.Turn, share), near));
        var between = Math.Clamp(share, 0, 1);
        car.Drivetrain.SteerAngle = float.Lerp(from.Steering, to.Steering, between);
        car.Rotors?.Hear(to.Pitch / Percent);
        car.Turret?.SetTurret(from.Yaw + Angles.Difference(from.Yaw, to.Yaw) * between, float.Lerp(from.Pitch, to.Pitch, between));
    }
}
