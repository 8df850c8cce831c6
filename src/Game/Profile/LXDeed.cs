using System.Text.RegularExpressions;

namespace Lorvex;

/// <summary>What a player is paid for, or charged with. A new one is a row.</summary>
/// <param name="Words">As the host tells them and everybody reads them. What it was about stands in the gap, or at the end.</param>
/// <param name="Money">BRV for one.</param>
/// <param name="Teaches">Experience for each BRV.</param>
/// <param name="Counts">Which of his numbers grow: his trophies hang on them, and the tasks of the day.</param>
public sealed record LXDeedKind(string Words, int Money = 0, int Teaches = 4, params string[] Counts)
{
    public static readonly LXDeedKind
        Headshot = new("enemy killed (headshot)", 25, Counts: ["kills", "heads"]),
        Kill = new("enemy killed", 25, Counts: ["kills"]),
        Minute = new("1 minute alive", 25),
        Vehicle = new("vehicle destroyed", 100, Counts: ["vehicles"]),
        Point = new("point {0} captured", 50, Counts: ["points"]),
        AllyKilled = new("ally killed", -50),
        Quest = new("quest done: {0}", Teaches: 2, Counts: ["quests"]),
        Gift = new("Gift from the Lorvex team", Teaches: 0),
        /// <summary>A newer host may pay for what isn't known here.</summary>
        Unknown = new("");

    /// <summary>In this order they are looked for.</summary>
    internal static readonly LXDeedKind[] All = [Headshot, Kill, Minute, Vehicle, Point, AllyKilled, Quest, Gift, Unknown];

    internal string Start => Words.Split("{0}")[0];
    internal string End => Words[Start.Length..].Replace("{0}", "");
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

    public string Text => Kind.Start + About + Kind.End;

    public void Write(BinaryWriter body)
    {
        body.Write(Money);
        body.Write(Text);
    }

    public static LXDeed Read(LXNet.PacketReader body)
    {
        var money = body.ReadInt32();
        var text = body.Text(LXNet.PacketReader.LongText);
        var kind = Array.Find(LXDeedKind.All, kind => text.Length >= kind.Start.Length + kind.End.Length
            && text.StartsWith(kind.Start, StringComparison.Ordinal) && text.EndsWith(kind.End, StringComparison.Ordinal))!;
        return new(kind, money, text[kind.Start.Length..^kind.End.Length]);
    }
}
