using System.Buffers.Binary;
using System.Net;
using System.Net.Sockets;

namespace Lorvex.Bench;

/// <summary>61 soldiers told to 39 guests, and shown by one of them.</summary>
public sealed class PuppetsBench : Bench
{
    const int Soldiers = 61;
    const int Guests = 39;

    public override void Run()
    {
        Open("-headless");
        Scenes.Add(LXScenes.MenuScene, static () => { });
        LXNet.Host("Host", 0);
        var guests = new List<ScriptedClient>();
        while (guests.Count < Guests)
        {
            var guest = new ScriptedClient(LXNet.Port);
            guest.Do($"hello Guest{guests.Count}");
            while (guest.Id < 0) Engine.RunFrame();
            guest.Do("udp");
            guest.Send(LXAsk.DatagramsArrive);
            while (guest.Last(LXTell.DatagramsArrive) == null) Engine.RunFrame();
            guests.Add(guest);
        }
        var aside = 0.01f * Vector3.UnitX;
        LXNet.Session.InBattle = true;
        foreach (var player in LXNet.Players) player.Joined = true;
        var crowd = Crowd();
        var numbers = crowd.Select(LXCopies.Soldiers.Numbers.Of).ToArray();

        var sum = Vector3.Zero;
        var blocks = new LXSnapshots.Blocks();
        void Write()
        {
            blocks.Clear();
            LXCopies.Soldiers.WriteBlocks(blocks);
        }
        Compare($"{Soldiers} soldiers written", Write, "looking where their parts are", () =>
        {
            foreach (var soldier in crowd)
                foreach (var part in soldier.Body.Skeleton.Parts) sum += part.Rigid.Position;
        });
        var heard = guests[0].Datagrams.Count;
        LXNet.SendSnapshots();
        while (guests[0].Datagrams.Count == heard) Thread.Sleep(1);
        Thread.Sleep(50);
        var snapshot = guests[0].Datagrams.Skip(heard).ToArray();
        using var bare = new Socket(AddressFamily.InterNetwork, SocketType.Dgram, ProtocolType.Udp);
        using var ear = new Socket(AddressFamily.InterNetwork, SocketType.Dgram, ProtocolType.Udp);
        ear.Bind(new IPEndPoint(IPAddress.Loopback, 0));
        var address = ((IPEndPoint)ear.LocalEndPoint!).Serialize();
        Compare($"a whole tick of them for {Guests} guests, {snapshot.Sum(static part => part.Length) / 1024f:0.0} kB each",
            LXNet.SendSnapshots, "sending the datagrams at once", () =>
        {
            for (var i = 0; i < Guests; i++)
                foreach (var part in snapshot) bare.SendTo(part, SocketFlags.None, address);
        });
        foreach (var guest in guests) guest.Dispose();
        LXNet.Leave("");
        for (var i = 0; i < 10; i++) Engine.RunFrame();

        LXNet.Session = new(LXSessionKind.Guest) { InBattle = true };
        crowd = Crowd();
        for (var i = 0; i < Soldiers; i++) LXCopies.Soldiers.Lead(numbers[i], crowd[i]);
        var at = 0f;
        void Hear()
        {
            at += 0.05f;
            foreach (var part in snapshot)
            {
                BinaryPrimitives.WriteSingleLittleEndian(part.AsSpan(5), at);
                LXSnapshots.Hear(part);
            }
        }
        Compare($"a snapshot of {Soldiers} soldiers read", Hear, "moving all their parts", Move);
        Compare($"{Soldiers} moved away and posed again", () =>
        {
            Move();
            LXCopies.Soldiers.Show();
        }, "moving all their parts", Move);

        new Node("Simulation").Add<LXCombat>();
        Compare("one shot played", static () => LXNet.PlayShot(new(0, 1.5f, 0), Vector3.UnitZ, "akm"),
            "a ray as long", static () => Physics.Ray(new(0, 1.5f, 0), Vector3.UnitZ, 300, out _));
        LXNet.Leave("");

        // there and back
        void Move()
        {
            aside = -aside;
            foreach (var soldier in crowd)
                foreach (var part in soldier.Body.Skeleton.Parts) part.Node.SetPose(part.Node.Position + aside, part.Node.Rotation);
        }
    }

    static LXBrain[] Crowd()
    {
        new Node("floor") { Position = new(0, -0.5f, 0) }.Add<BoxCollider>().Size = new(300, 1, 300);
        var crowd = Enumerable.Range(0, Soldiers)
            .Select(static i => LXSoldierTemplate.Spawn(new(i % 8 * 2, 0, i / 8 * 2), 0, $"soldier {i}")).ToArray();
        for (var i = 0; i < 5; i++) Engine.RunFrame();
        LXNet.ScanSoldiers();
        return crowd;
    }
}
