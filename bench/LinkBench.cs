using System.Net;
using System.Net.Sockets;

namespace Lorvex.Bench;

/// <summary>A full server: 40 players on real sockets, each of whom gets his snapshots and one message a tick.</summary>
public sealed class LinkBench : Bench
{
    const int Players = 39;
    const int Datagrams = 11;
    const int Size = 1100;

    public override void Run()
    {
        Open("-headless");
        Scenes.Add(LXScenes.MenuScene, static () => { });
        LXNet.Host("Host", 0);
        var guests = new List<ScriptedClient>();
        var waits = new List<double>();
        while (guests.Count < Players)
        {
            var began = Time.Real;
            var guest = new ScriptedClient(LXNet.Port);
            guest.Do($"hello Guest{guests.Count}");
            while (guest.Id < 0) Engine.RunFrame();
            waits.Add(Time.Real - began);
            guest.Do("udp");
            guest.Send(LXAsk.DatagramsArrive);
            while (guest.Last(LXTell.DatagramsArrive) == null) Engine.RunFrame();
            guests.Add(guest);
        }
        // the first compiles what the others use
        waits.RemoveAt(0);
        waits.Sort();
        Console.WriteLine($"  from knocking to the welcome: {waits[waits.Count / 2] * 1000:0.0} ms, at most {waits[^1] * 1000:0.0} ms");

        var conns = LXNet.Players.Select(static player => player.Conn).OfType<LXConn>().ToArray();
        var snapshot = new byte[Size];
        using var bare = new Socket(AddressFamily.InterNetwork, SocketType.Dgram, ProtocolType.Udp);
        using var ear = new Socket(AddressFamily.InterNetwork, SocketType.Dgram, ProtocolType.Udp);
        ear.Bind(new IPEndPoint(IPAddress.Loopback, 0));
        var address = ((IPEndPoint)ear.LocalEndPoint!).Serialize();
        Compare($"{Players * Datagrams} datagrams and {Players} frames handed over", () =>
        {
            foreach (var conn in conns)
                for (var i = 0; i < Datagrams; i++)
                    LXNet.SendSnapshot(conn, snapshot);
            LXNet.Broadcast(LXTell.Pong, static body => body.Write(1));
        }, "sending the datagrams at once", () =>
        {
            for (var i = 0; i < Players * Datagrams; i++) bare.SendTo(snapshot, SocketFlags.None, address);
        });
        LXNet.Leave();
    }
}
