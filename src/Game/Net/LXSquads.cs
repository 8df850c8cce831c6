namespace Lorvex;

/// <summary>Up to six players of one side who fight together.</summary>
public sealed class LXSquad
{
    /// <summary>Counted within its side, from 1.</summary>
    public int Num;

    public int Team;

    /// <summary>Its tape's colour: a place in the side's <see cref="LXSquads.TapeNames"/>.</summary>
    public int Tape;

    /// <summary>The leader's <see cref="LXPlayer.Id"/>.</summary>
    public int Leader;

    public string Name = "";
}

/// <summary>All squads. The host changes them, clients hear of it with the lobby.</summary>
public static class LXSquads
{
    public const int Max = 6;

    public static readonly List<LXSquad> All = [];

    /// <summary>By side.</summary>
    public static readonly string[][] TapeNames = [["Yellow", "Blue", "Green"], ["White", "Red"]];

    public static LXSquad? Get(int team, int num) => All.Find(squad => squad.Team == team && squad.Num == num);

    public static LXSquad? Of(LXPlayer? player) => player == null ? null : Get(player.Team, player.SquadNo);

    public static bool IsLeader(LXPlayer? player) => Of(player)?.Leader == player?.Id && player != null;

    public static int Count(int team, int num) => LXNet.Players.Count(player => player.Team == team && player.SquadNo == num);

    /// <summary>Who plays this soldier.</summary>
    public static LXPlayer? PlayerOf(LXBrain? soldier) => LXNet.PlayerOf(soldier);

    public static string TapeName(int team, int tape)
    {
        var names = TapeNames[Math.Clamp(team, 0, 1)];
        return names[Math.Clamp(tape, 0, names.Length - 1)];
    }
}
