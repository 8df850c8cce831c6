namespace Lorvex;

/// <summary>The host's drones: how he writes them, and how they are shown elsewhere.</summary>
public sealed class LXDroneCopies : LXCopies<LXDrone>
{
    sealed class Moment : LXMoment
    {
        public Vector3 Place;
        public Quaternion Turn;
    }

    readonly Dictionary<ushort, LXTrack<Moment>> tracks = [];

    internal override LXNet.Datagram Datagram => LXNet.Datagram.Drones;
    protected override LXTell Came => LXTell.Drone;
    protected override LXTell Gone => LXTell.DroneGone;
    protected override IReadOnlyList<LXDrone> Things => LXDrone.All;
    protected override Vector3 PlaceOf(LXDrone drone) => drone.Node.Position;

    internal override void Clear()
    {
        base.Clear();
        tracks.Clear();
    }

    // ---- which it is ----

    protected override void WriteSpawn(BinaryWriter body, LXDrone drone)
    {
        body.Write(LXNet.HostIdOf(drone.Pilot));
        body.Vec(drone.Node.Position);
        body.Write(drone.Yaw);
        body.Write((byte)drone.Kind.Number);
    }

    [LXMessage(LXTell.Drone)]
    static void HearCame(LXNet.PacketReader body) => Drones.Arrive(body);

    /// <summary>Metres and seconds between a copy and the blast that was its own.</summary>
    const float OwnBlast = 8, BlastIsNews = 1;

    (Vector3 At, double Time) blast;

    /// <summary>Something burst there. The host says a moment later which drone is gone.</summary>
    internal void Hear(Vector3 explosion) => blast = (explosion, Time.Real);

    [LXMessage(LXTell.DroneGone)]
    static void HearGone(LXNet.PacketReader body)
    {
        var id = Drones.Leave(body);
        if (Drones.Numbers.Find(id) is { } drone && drone)
        {
            var burst = Time.Real - Drones.blast.Time < BlastIsNews
                && Vector3.Distance(drone.Node.Position, Drones.blast.At) < OwnBlast;
            drone.Fall(burst ? "detonated" : drone.Battery < 0.01f ? "battery dead" : "signal lost");
            drone.Node.Destroy();
        }
        Drones.Numbers.Remove(id);
        Drones.tracks.Remove(id);
    }

    internal override void Create(LXBattle battle, LXNet.PacketReader body)
    {
        var (id, pilot, at) = (body.ReadUInt16(), LXNet.ClientBrain(body.ReadUInt16()), body.Vec());
        var (yaw, kind) = (body.ReadSingle(), LXDroneKind.Get(body.ReadByte()));
        if (tracks.ContainsKey(id)) return;
        var mine = pilot && pilot == LXNet.MySoldier;
        var drone = LXDrone.Launch(pilot, kind, at, yaw, mine, at, puppet: true);
        if (pilot) pilot!.Pilot.Take(drone);
        Numbers.Put(drone, id);
        tracks[id] = new(static () => new(), most: 40, movesOn: 0.25f);
    }

    // ---- how it is ----

    protected override void WriteBlock(BinaryWriter block, LXDrone drone)
    {
        block.Vec(drone.Node.Position);
        block.Write(LXNet.PackQuat(drone.Node.Rotation));
        // for its pilot's display
        block.Write((byte)MathF.Round(drone.Battery * 255));
        block.Write((byte)MathF.Round(drone.Link.Quality));
        block.Write((byte)drone.Load);
    }

    internal override void ReadBlock(LXNet.PacketReader body, float at)
    {
        var id = body.ReadUInt16();
        var moment = tracks.GetValueOrDefault(id)?.Begin(at) ?? new();
        (moment.Place, moment.Turn) = (body.Vec(), LXNet.UnpackQuat(body.ReadUInt32()));
        var (battery, link, load) = (body.ReadByte() / 255f, body.ReadByte(), body.ReadByte());
        // what is late tells nothing new
        if (moment.At != at || Numbers.Find(id) is not { } drone || !drone) return;
        tracks[id].Add(moment);
        drone.Hear(battery, link, load);
    }

    internal override void Show()
    {
        foreach (var (id, track) in tracks)
        {
            if (track.Newest == null || Numbers.Find(id) is not { } drone || !drone) continue;
            var (from, to, share) = track.Around(LXHostClock.Shown);
            // its own pilot knows how it lies before the host does
            var turn = LXFpv.LocalAcro(drone, out var mine, out _) ? mine : Rotations.SlerpBeyond(from.Turn, to.Turn, share);
            drone.Show(Vector3.Lerp(from.Place, to.Place, share), turn, Time.UnscaledDelta);
        }
    }
}
