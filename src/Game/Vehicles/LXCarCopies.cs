namespace Lorvex;

/// <summary>The host's vehicles: how he writes them, and how they are shown elsewhere.</summary>
public sealed class LXCarCopies : LXCopies<LXCar>
{
    sealed class Moment : LXMoment
    {
        public Vector3 Place;
        public Quaternion Turn;

        /// <summary>
        /// Degrees: of the gun to the right and up, and of the front wheels. A helicopter's pitch says how fast its rotors turn.
        /// </summary>
        public float Yaw, Pitch, Steering;
    }

    readonly Dictionary<ushort, LXTrack<Moment>> tracks = [];

    internal override LXNet.Datagram Datagram => LXNet.Datagram.Vehicles;
    protected override LXTell Came => LXTell.Vehicle;
    protected override LXTell Gone => LXTell.VehicleGone;
    protected override IReadOnlyList<LXCar> Things => LXCar.Cars;
    protected override Vector3 PlaceOf(LXCar car) => car.Node.Position;

    internal override void Clear()
    {
        base.Clear();
        tracks.Clear();
    }

    // ---- which it is ----

    protected override void WriteSpawn(BinaryWriter body, LXCar car)
    {
        body.Write(car.Kind.Id);
        body.Write((sbyte)car.Team);
        body.Vec(car.Body.Position);
        body.Write(LXNet.PackQuat(car.Body.Rotation));
    }

    [LXMessage(LXTell.Vehicle)]
    static void HearCame(LXNet.PacketReader body) => Vehicles.Arrive(body);

    [LXMessage(LXTell.VehicleGone)]
    static void HearGone(LXNet.PacketReader body)
    {
        var id = Vehicles.Leave(body);
        Vehicles.Numbers.Find(id)?.Node.Destroy();
        Vehicles.Numbers.Remove(id);
        Vehicles.tracks.Remove(id);
    }

    internal override void Create(LXBattle battle, LXNet.PacketReader body)
    {
        var (id, kind, side) = (body.ReadUInt16(), body.Text(), body.ReadSByte());
        var (at, turn) = (body.Vec(), LXNet.UnpackQuat(body.ReadUInt32()));
        if (tracks.ContainsKey(id) || LXVehKind.Find(kind) == null
            || LXCar.Spawn(kind, at, turn, side, puppet: true) is not { } car) return;
        Numbers.Put(car, id);
        tracks[id] = new(static () => new(), most: 40, movesOn: 0.25f);
    }

    // ---- how it is ----

    protected override void WriteBlock(BinaryWriter block, LXCar car)
    {
        block.Vec(car.Body.Position);
        block.FineTurn(car.Body.Rotation);
        block.Write(car.Turret?.Yaw ?? 0);
        block.Write(car.Rotors?.Speed ?? car.Turret?.Pitch ?? 0);
        block.Write(car.Wrecked);
        block.Write((sbyte)Math.Clamp(MathF.Round(car.Drivetrain.SteerAngle), -127, 127));
        block.Write((sbyte)MathF.Round(car.Drivetrain.Throttle * 127));
    }

    internal override void ReadBlock(LXNet.PacketReader body, float at)
    {
        var id = body.ReadUInt16();
        var moment = tracks.GetValueOrDefault(id)?.Begin(at) ?? new();
        (moment.Place, moment.Turn) = (body.Vec(), body.FineTurn());
        (moment.Yaw, moment.Pitch) = (body.ReadSingle(), body.ReadSingle());
        var wrecked = body.ReadBoolean();
        (moment.Steering, var throttle) = (body.ReadSByte(), body.ReadSByte() / 127f);
        // what is late tells nothing new
        if (moment.At != at || Numbers.Find(id) is not { } car || !car) return;
        tracks[id].Add(moment);
        car.Drivetrain.Throttle = throttle;
        if (wrecked) car.Harm.Wreck();
    }

    internal override void Show()
    {
        foreach (var (id, track) in tracks)
        {
            if (track.Newest == null || Numbers.Find(id) is not { } car || !car) continue;
            var (from, to, share) = track.Around(LXHostClock.Shown);
            car.Node.SetPose(Vector3.Lerp(from.Place, to.Place, share), Rotations.SlerpBeyond(from.Turn, to.Turn, share));
            var between = Math.Clamp(share, 0, 1);
            car.Drivetrain.SteerAngle = float.Lerp(from.Steering, to.Steering, between);
            car.Rotors?.Hear(to.Pitch);
            car.Turret?.Set(from.Yaw + Angles.Difference(from.Yaw, to.Yaw) * between, float.Lerp(from.Pitch, to.Pitch, between));
        }
    }
}
