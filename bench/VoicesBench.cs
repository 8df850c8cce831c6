namespace Lorvex.Bench;

/// <summary>Half of a full server talks at once, and everybody stands together.</summary>
public sealed class VoicesBench : Bench
{
    const int Players = 40;
    const int Speakers = 20;
    const int Packet = 800;

    public override void Run()
    {
        Open("-headless");
        Scenes.Add(LXScenes.MenuScene, static () => { });
        LXNet.Host("Host", 0);
        var guests = new List<ScriptedClient>();
        while (guests.Count < Players - 1)
        {
            var guest = new ScriptedClient(LXNet.Port);
            guest.Do($"hello Guest{guests.Count}; stay");
            while (guest.Id < 0) Engine.RunFrame();
            guests.Add(guest);
        }
        foreach (var (i, player) in LXNet.Players.Index())
            player.Soldier = LXSoldierTemplate.Spawn(new(i % 8, 0, i / 8), 0, player.Name);
        LXNet.Session.InBattle = true;
        LXNet.ScanSoldiers();

        byte[] voice = [Packet & 255, Packet >> 8, .. new byte[Packet]];
        var body = new LXNet.PacketReader();
        var copy = new byte[Speakers * (Players - 1) * Packet];
        // 3 ms of it are 3 % of a core
        Compare($"a tenth of a second of {Speakers} voices for {Players - 1} others each", () =>
        {
            for (var i = 0; i < Speakers; i++)
            {
                LXNet.Players[i].SpokenUntil = 0;
                LXNet.ApplyRequest(LXNet.Players[i], LXAsk.Voice, body.Take(voice));
            }
        }, "copying as many bytes", () => copy.AsSpan().Fill(1));
        Console.WriteLine($"  heard by the last guest: {guests[^1].Heard.Count(static heard => heard.Type == LXTell.Voice)} packets");
        guests.ForEach(static guest => guest.Dispose());
        LXNet.Leave("");
    }
}
