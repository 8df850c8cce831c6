namespace Lorvex;

/// <summary>Up to six players of one side who fight together.</summary>
public sealed record LXSquad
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

/// <summary>
/// All squads. Only the host changes them, when a player asks for it or goes; clients hear of it with the lobby. A squad
/// exists while it has members, and one of them leads it.
/// </summary>
public static class LXSquads
{
    public const int Max = 6;
    public const int ShortestName = 2;
    const int LongestName = 20;

    sealed class Memory
    {
        public readonly List<LXSquad> All = [];
    }

    public static List<LXSquad> All => LXNet.Session.Own<Memory>().All;

    /// <summary>By side.</summary>
    public static readonly string[][] TapeNames = [["Yellow", "Blue", "Green"], ["White", "Red"]];

    public static LXSquad? Get(int team, int num) => All.Find(squad => squad.Team == team && squad.Num == num);
    public static LXSquad? Of(LXPlayer? player) => player == null ? null : Get(player.Team, player.SquadNo);
    public static bool IsLeader(LXPlayer? player) => player != null && Of(player)?.Leader == player.Id;
    public static int Count(int team, int num) => LXNet.Players.Count(player => player.Team == team && player.SquadNo == num);

    // ---- what players ask: the host changes it, the lobby tells it ----

    /// <summary>The numbers travel over the network.</summary>
    enum Wish : byte { Create = 1, Join, Leave }

    public static void AskCreate(string name, int tape) => LXNet.Request(LXAsk.Squad, body =>
    {
        body.Write((byte)Wish.Create);
        body.Write(name);
        body.Write((byte)tape);
    });

    public static void AskJoin(int num) => LXNet.Request(LXAsk.Squad, body =>
    {
        body.Write((byte)Wish.Join);
        body.Write((byte)num);
    });

    public static void AskLeave() => LXNet.Request(LXAsk.Squad, static body => body.Write((byte)Wish.Leave));

    [LXRequest(LXAsk.Squad)]
    internal static void ServerRequest(LXPlayer player, LXNet.PacketReader body)
    {
        switch ((Wish)body.ReadByte())
        {
            case Wish.Create:
                Create(player, Clean(body.Text()), body.ReadByte());
                break;
            case Wish.Join:
                Join(player, body.ReadByte());
                break;
            case Wish.Leave:
                Leave(player);
                break;
        }
        LXNet.BroadcastLobby();
    }

    static void Create(LXPlayer player, string name, int tape)
    {
        if (name.Length < ShortestName)
        {
            LXNet.Tell(player, $"Squad name: {ShortestName} letters or more");
            return;
        }
        Leave(player);
        var num = 1;
        while (Get(player.Team, num) != null) num++;
        var last = TapeNames[player.Team].Length - 1;
        All.Add(new LXSquad { Num = num, Name = name, Team = player.Team, Tape = Math.Min(tape, last), Leader = player.Id });
        player.SquadNo = num;
        Log.Info($"[LX] escouade {num} « {name} » créée par {player.Name} (camp {player.Team})");
    }

    static void Join(LXPlayer player, int num)
    {
        if (Get(player.Team, num) == null) LXNet.Tell(player, "This squad no longer exists");
        else if (num == player.SquadNo) return;
        else if (Count(player.Team, num) >= Max) LXNet.Tell(player, $"Squad full ({Max} max)");
        else
        {
            Leave(player);
            player.SquadNo = num;
        }
    }

    /// <summary>The next member leads; a squad without members is gone.</summary>
    public static void Leave(LXPlayer player)
    {
        var squad = Of(player);
        player.SquadNo = 0;
        if (squad == null) return;
        var next = LXNet.Players.Find(other => other != player && other.Team == squad.Team && other.SquadNo == squad.Num);
        if (next == null)
        {
            All.Remove(squad);
            LXSquadField.SquadGone(squad.Team, squad.Num);
        }
        else if (squad.Leader == player.Id) squad.Leader = next.Id;
    }

    /// <summary>Letters and digits of any script, and what stands between them in names.</summary>
    internal static string Clean(string text)
    {
        var name = string.Concat(text.Where(letter => char.IsLetterOrDigit(letter) || " '-.".Contains(letter))).Trim();
        return name.Length > LongestName ? name[..LongestName] : name;
    }

    // ---- in the lobby's message ----

    internal static void Write(BinaryWriter body)
    {
        body.Write((byte)All.Count);
        foreach (var squad in All)
        {
            body.Write((byte)squad.Num);
            body.Write((byte)squad.Team);
            body.Write(squad.Name);
            body.Write((byte)squad.Tape);
            body.Write(squad.Leader);
        }
        foreach (var player in LXNet.Players) body.Write((byte)player.SquadNo);
    }

    internal static void Read(LXNet.PacketReader body)
    {
        All.Clear();
        for (var left = body.ReadByte(); left > 0; left--)
            All.Add(new LXSquad
            {
                Num = body.ReadByte(),
                Team = Math.Min((int)body.ReadByte(), 1),
                Name = body.Text(),
                Tape = body.ReadByte(),
                Leader = body.ReadInt32(),
            });
        foreach (var player in LXNet.Players) player.SquadNo = body.ReadByte();
        // a member wears his squad's colour
        if (Of(LXNet.Me) is { } own && LXLook.Get(own.Team, "tc") != own.Tape) LXLook.Set(own.Team, "tc", own.Tape);
    }
}
