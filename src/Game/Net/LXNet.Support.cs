namespace Lorvex;

/// <summary>Help that players call for their side. Each kind takes its time until it is ready again.</summary>
public static partial class LXNet
{
    /// <summary>The numbers travel over the network.</summary>
    public enum SupportKind : byte { Artillery, Crate, Reinforcements }

    /// <summary>Seconds, by kind.</summary>
    public static readonly int[] SupportCooldown = [90, 120, 180];

    const int ArtilleryRounds = 6, Reinforcements = 3;

    /// <summary>Game time at which a side has a kind again.</summary>
    static readonly double[,] supportReady = new double[2, 3];

    public static void SupportRequest(SupportKind kind, Vector3 point) => Request(LXAsk.Support, body =>
    {
        body.Write((byte)kind);
        body.Vec(point);
    });

    [LXRequest(LXAsk.Support, LXHeard.InBattle)]
    static void Support(LXPlayer player, PacketReader body)
    {
        var (kind, point) = ((SupportKind)body.ReadByte(), body.Place());
        if (kind <= SupportKind.Reinforcements && LXBattle.Instance is { } battle && battle) Support(battle, player, kind, point);
    }

    static void Support(LXBattle battle, LXPlayer player, SupportKind kind, Vector3 point)
    {
        var side = Math.Clamp(player.Team, 0, 1);
        if (kind == SupportKind.Reinforcements && Dedicated && !OfflineWar)
        {
            Tell(player, "Reinforcements: offline only");
            return;
        }
        ref var ready = ref supportReady[side, (int)kind];
        if (Time.Now < ready)
        {
            Tell(player, $"Not ready yet: {Math.Ceiling(ready - Time.Now):0} s");
            return;
        }
        ready = Time.Now + SupportCooldown[(int)kind];
        if (LXTrenchField.Active) point.Y = LXTrenchField.HeightAt(point);
        var who = $"{LXFactions.TeamNames[side]} : ";
        switch (kind)
        {
            case SupportKind.Artillery:
                LXMortar.Call(point, ArtilleryRounds);
                Notice(who + "artillery strike called by " + player.Name);
                break;
            case SupportKind.Crate:
                LXBaseCrate.AddDrop(point, side);
                Broadcast(LXTell.Crate, message =>
                {
                    message.Vec(point);
                    message.Write((byte)side);
                });
                Notice($"{who}supply crate dropped ({player.Name})");
                break;
            default:
                for (var i = 0; i < Reinforcements; i++) SpawnBot(battle, side, FreeSpot(point), LXBrain.Role.Rifleman);
                ScanSoldiers();
                Notice($"{who}{Reinforcements} reinforcements dropped ({player.Name})");
                break;
        }
    }

    [LXMessage(LXTell.Crate)]
    static void HearCrate(PacketReader body) => LXBaseCrate.AddDrop(body.Vec(), Math.Min((int)body.ReadByte(), 1));

    /// <summary>A new battle: everything is ready.</summary>
    internal static void ResetSupport() => Array.Clear(supportReady);
}
