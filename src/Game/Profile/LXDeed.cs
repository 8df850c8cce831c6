using System.Text.RegularExpressions;

namespace Lorvex;

/// <summary>What a player is paid for, or charged with. A new one is a row.</summary>
/// <param name="Words">As the host tells them and everybody reads them. What it was about stands in the gap, or at the end.</param>
/// <param name="Money">BRV for one.</param>
/// <param name="Teaches">Experience for each BRV.</param>
/// <param name="Counts">Which of his numbers grow: his trophies hang on them, and the tasks of the day.</param>
public sealed record LXDeedKind(string Words, int Money, int Teaches, string[] Counts)
{
    internal static readonly List<LXDeedKind> All = [];

    static LXDeedKind Row(string words, int money = 0, int teaches = 4, params string[] counts)
    {
        All.Add(new(words, money, teaches, counts));
        return All[^1];
    }

    public static readonly LXDeedKind
        Headshot = Row("enemy killed (headshot)", 25, counts: ["kills", "heads"]),
        Kill = Row("enemy killed", 25, counts: ["kills"]),
        Minute = Row("1 minute alive", 25),
        Vehicle = Row("vehicle destroyed", 100, counts: ["vehicles"]),
        Point = Row("point {0} captured", 50, counts: ["points"]),
        AllyKilled = Row("ally killed", -50),
        Quest = Row("quest done: {0}", teaches: 2, counts: ["quests"]),
        Gift = Row("Gift from the Lorvex team", teaches: 0),
        // a newer host may pay for what isn't known here
        Unknown = Row("");

    /// <summary>All the numbers that deeds let grow.</summary>
    internal static IEnumerable<string> Counters => All.SelectMany(static row => row.Counts).Distinct();

    string Start => Words.Split("{0}")[0];
    string End => Words[Start.Length..].Replace("{0}", "");

    bool Fits(string told) => told.Length >= Start.Length + End.Length
        && told.StartsWith(Start, StringComparison.Ordinal) && told.EndsWith(End, StringComparison.Ordinal);

    internal string Tell(string about) => Start + about + End;

    /// <summary>What was told, and what it was about. Of several that fit, the one with the most words is meant.</summary>
    internal static (LXDeedKind Kind, string About) Heard(string told)
    {
        var kind = All.FindAll(row => row.Fits(told)).MaxBy(static row => row.Words.Length)!;
        return (kind, told[kind.Start.Length..^kind.End.Length]);
    }
}

/// <summary>Something that a player did, or was given.</summary>
/// <param name="Money">BRV; below 0 it is taken from him.</param>
/// <param name="About">Which point, which task, why he gets a gift.</param>
public readonly partial record struct LXDeed(LXDeedKind Kind, int Money, string About = "")
{
    public LXDeed(LXDeedKind kind, string about = "") : this(kind, kind.Money, about)
    {
    }

    /// <summary>Two enemies who fall at once are one deed.</summary>
    public int Times => Kind.Money > 0 ? Math.Max(1, Money / Kind.Money) : 1;

    /// <summary>What he gets besides money, "item:g:nvg": whoever runs a server may write it into a gift's reason.</summary>
    public string? Item => Gives().Match(About) is { Success: true } gives ? gives.Groups[1].Value : null;

    [GeneratedRegex("item:([a-z0-9:]+)")]
    private static partial Regex Gives();

    // ---- on its way from host to player ----

    public string Text => Kind.Tell(About);

    public void Write(BinaryWriter body)
    {
        body.Write(Money);
        body.Write(Text);
    }

    public static LXDeed Read(LXNet.PacketReader body)
    {
        var money = body.ReadInt32();
        var (kind, about) = LXDeedKind.Heard(body.Text(LXNet.PacketReader.LongText));
        return new(kind, money, about);
    }
}
