namespace Lorvex;

/// <summary>A client's battle: the host's soldiers are puppets here, and the player looks through the eyes of his own.</summary>
public static partial class LXNet
{
    static void ClientBattle(LXBattle battle)
    {
        if (Going.StartedAt < 0) return;
        LXHostClock.Follow();
        foreach (var kind in LXCopies.All) kind.Follow(battle);
        LXDigs.Repeat();
        if (MySoldier is { Alive: true } mine && battle.OnFoot.Soldier != mine
            && LXGameState.Current == LXGameState.State.Playing) battle.OnFoot.Take(mine);
    }
}
