namespace Lorvex;

/// <summary>The host's drones: how he writes them, and how they are shown elsewhere.</summary>
public sealed class LXDroneCopies : LXMachineCopies<LXDrone, LXDroneCopies.Moment>
{
    public sealed class Moment : LXMoment
    {
        internal Vector3 Place;
        internal Quaternion Turn;

        // For its pilot's display.
        internal float Battery;
        internal int Link, Load;

        internal bool Falls;
    }

    /// <summary>Beside what it still carries: it is lost, and nobody holds it.</summary>
    const int Falling = 128;

    internal override LXSnapshots.Head Head => new(LXNet.Datagram.Machines, Time: 6, Count: 10, Blocks: 11);
    protected override LXTell Came => LXTell.Drone;
    protected override LXTell Gone => LXTell.DroneGone;
    protected override IReadOnlyList<LXDrone> Things => LXDrone.All;

    // ---- which it is ----

    protected override void WriteSpawn(BinaryWriter body, LXDrone drone)
    {
        body.Write(LXCopies.Soldiers.Numbers.Of(drone.Pilot));
        body.Vec(drone.Node.Position);
        body.Write(drone.Yaw);
        body.Write((byte)drone.Kind.Number);
        body.Vec(drone.Home);
    }

    protected override void Note(LXDrone drone, ushort id) =>
        Log.Info($"[LX] drone réseau {id} : pilote {drone.Pilot?.Name ?? "-"}, type {drone.Kind.Number}");

    [LXMessage(LXTell.Drone)]
    static void HearCame(LXNet.PacketReader body) => Drones.Arrive(body);

    /// <summary>On the host, now and then: who has missed what one is hears it again.</summary>
    internal void TellKinds()
    {
        foreach (var (drone, id) in Numbers.All)
            if (drone)
                LXNet.Broadcast(LXTell.DroneKind, body =>
                {
                    body.Write(id);
                    body.Write((byte)drone.Kind.Number);
                });
    }

    [LXMessage(LXTell.DroneKind)]
    static void HearKind(LXNet.PacketReader body)
    {
        var drone = Drones.Numbers.Find(body.ReadUInt16());
        var kind = LXDroneKind.Get(body.ReadByte());
        if (drone && drone!.Kind != kind) drone.Become(kind);
    }

    [LXMessage(LXTell.DroneGone)]
    static void HearLeft(LXNet.PacketReader body) => Drones.HearGone(body);

    // Metres and seconds between a copy and the blast that was its own.
    const float OwnBlast = 8;
    const float BlastIsNews = 1;

    (Vector3 At, double Time) blast;

    /// <summary>Something burst there. The host says a moment later which drone is gone.</summary>
    internal void Hear(Vector3 explosion) => blast = (explosion, Time.Real);

    protected override void Remove(LXDrone drone)
    {
        var burst = Time.Real - blast.Time < BlastIsNews && Vector3.Distance(drone.Node.Position, blast.At) < OwnBlast;
        drone.Fall(burst ? LXDrone.End.Detonated : WhyOf(drone));
        base.Remove(drone);
    }

    protected override LXDrone Make(LXNet.PacketReader body)
    {
        var pilot = LXCopies.Soldiers.Numbers.Find(body.ReadUInt16());
        var at = body.Place();
        var yaw = body.ReadSingle();
        var kind = LXDroneKind.Get(body.More ? body.ReadByte() : 0);
        var home = body.More ? body.Place() : at;
        var mine = pilot && pilot == LXNet.MySoldier;
        // who comes late sees its fibre begin there, too
        var drone = LXDrone.Launch(pilot, kind, home, yaw, mine, at, puppet: true);
        drone.Node.Position = at;
        if (pilot) pilot!.Pilot.Take(drone);
        return drone;
    }

    // ---- how it is ----

    protected override void WriteBlock(BinaryWriter block, LXDrone drone)
    {
        block.Vec(drone.AtStep);
        block.Write(LXNet.PackQuat(drone.Node.Rotation));
    }

    protected override void WriteMore(BinaryWriter more, LXDrone drone)
    {
        more.Write((byte)MathF.Round(drone.Battery * 255));
        more.Write((byte)MathF.Round(drone.Link.Quality));
        more.Write((byte)(drone.Load | (drone.Flying ? 0 : Falling)));
    }

    protected override void Read(LXNet.PacketReader body, Moment moment)
    {
        moment.Place = body.Vec();
        moment.Turn = LXNet.UnpackQuat(body.ReadUInt32());
    }

    protected override void ReadMore(LXNet.PacketReader body, Moment moment)
    {
        moment.Battery = body.ReadByte() / 255f;
        moment.Link = body.ReadByte();
        var load = body.ReadByte();
        moment.Load = load & ~Falling;
        moment.Falls = (load & Falling) != 0;
    }

    protected override void Hear(LXDrone drone, Moment newest, bool all)
    {
        if (!all) return;
        drone.Hear(newest.Battery, newest.Link, newest.Load);
        // its pilot has his own eyes back before it hits the ground
        if (newest.Falls) drone.Fall(WhyOf(drone));
    }

    static LXDrone.End WhyOf(LXDrone drone) => drone.Battery < 0.01f ? LXDrone.End.BatteryDead : LXDrone.End.SignalLost;

    protected override void Show(LXDrone drone, Moment from, Moment to, float share) =>
        drone.Show(Vector3.Lerp(from.Place, to.Place, share), Rotations.SlerpBeyond(from.Turn, to.Turn, share), Time.UnscaledDelta);
}
