namespace Lorvex;

/// <summary>Help that players call for their side. Each kind takes its time until it is ready again.</summary>
public static class LXSupport
{
    /// <summary>The numbers travel over the network.</summary>
    public enum Kind : byte { Artillery, Crate, Reinforcements }

    /// <summary>Seconds, by kind.</summary>
    public static readonly int[] Cooldown = [90, 120, 180];

    const int ArtilleryRounds = 6;
    const int Reinforcements = 3;

    /// <summary>So near to the place they come down.</summary>
    const float ReinforcementsMetres = 4;

    sealed class Memory
    {
        /// <summary>Game time at which a side has a kind again.</summary>
        public readonly double[,] ReadyAt = new double[2, 3];
    }

    public static void Ask(Kind kind, Vector3 point) => LXNet.Request(LXAsk.Support, body =>
    {
        body.Write((byte)kind);
        body.Vec(point);
    });

    [LXRequest(LXAsk.Support, LXHeard.Alive)]
    static void Serve(LXPlayer player, LXNet.PacketReader body)
    {
        var kind = (Kind)body.ReadByte();
        var point = body.Place();
        if (kind <= Kind.Reinforcements && LXBattle.Instance is { } battle && battle) Give(battle, player, kind, point);
    }

    static void Give(LXBattle battle, LXPlayer player, Kind kind, Vector3 point)
    {
        var side = Math.Clamp(player.Team, 0, 1);
        if (kind == Kind.Reinforcements && LXNet.Session.Dedicated && !LXServer.AiTest)
        {
            LXNet.Tell(player, "Reinforcements: offline only");
            return;
        }
        ref var ready = ref LXNet.Session.Battle.Own<Memory>().ReadyAt[side, (int)kind];
        if (Time.Now < ready)
        {
            LXNet.Tell(player, $"Not ready yet: {Math.Ceiling(ready - Time.Now):0} s");
            return;
        }
        ready = Time.Now + Cooldown[(int)kind];
        if (LXTrenchField.Now.Active) point.Y = LXTrenchField.Now.HeightAt(point);
        var who = $"{LXFactions.TeamNames[side]} : ";
        switch (kind)
        {
            case Kind.Artillery:
                // where comrades can't hurt each other, shells have to know whose they are
                LXMortar.Call(point, ArtilleryRounds, LXOneLife.On ? player.Soldier : null);
                LXNet.Notice(who + "artillery strike called by " + player.Name);
                break;
            case Kind.Crate:
                LXBaseCrate.AddDrop(point, side);
                LXNet.Broadcast(LXTell.Crate, message =>
                {
                    message.Vec(point);
                    message.Write((byte)side);
                });
                LXNet.Notice($"{who}supply crate dropped ({player.Name})");
                break;
            default:
                for (var i = 0; i < Reinforcements; i++)
                    LXSpawning.SpawnBot(battle, side, LXSpawning.ClearSpot(point, farthest: ReinforcementsMetres), LXBrain.Role.Rifleman);
                LXNet.ScanSoldiers();
                LXNet.Notice($"{who}{Reinforcements} reinforcements dropped ({player.Name})");
                break;
        }
    }

    [LXMessage(LXTell.Crate)]
    static void HearCrate(LXNet.PacketReader body)
    {
        if (LXNet.InBattle) LXBaseCrate.AddDrop(body.Place(), Math.Min((int)body.ReadByte(), 1));
    }
}
