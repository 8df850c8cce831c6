namespace Lorvex;

/// <summary>From the lobby into a battle, and back.</summary>
public static partial class LXNet
{
    /// <summary>Enters the battle on this machine.</summary>
    public static void BeginBattle()
    {
        State = LXState.InGame;
        foreach (var player in Players)
        {
            player.Soldier = null;
            player.DeadSince = -1;
            player.HasInput = false;
            player.Joined = true;
        }

        LXMatch.Map = Map;
        LXMatch.Mode = WarHost && Map != LXScenes.BunkerMap ? LXGameMode.Capture : LXGameMode.Battle;
        // the network game places its bots itself
        LXMatch.Bots = [0, 0];
        LXScenes.ToBattle(Map);
    }

    /// <summary>The battle controller begins: in a network game its soldiers come from here.</summary>
    public static void PrepareBattle(LXBattle battle)
    {
        if (!Active) return;
        foreach (var soldier in LXBrain.All.ToArray()) soldier.Node.Destroy();
    }
}
