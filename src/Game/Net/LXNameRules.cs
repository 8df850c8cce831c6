using System.Globalization;
using System.Text;

namespace Lorvex;

/// <summary>Players' names, as the others see them: among texts with colours, in lists, over heads.</summary>
static class LXNameRules
{
    public const int Longest = 18;

    const int ShortestOnline = 3;

    /// <summary>Accents and vowels on one letter; more of them would climb over the lines above.</summary>
    const int MostMarks = 3;

    /// <summary>Letters and signs that show nothing.</summary>
    const string Blank = "\u034F\u115F\u1160\u17B4\u17B5\u2800\u3164\uFFA0";

    /// <summary>They are nobody's own.</summary>
    static readonly string[] common = ["player", "pkayer", "joueur", "soldier", "user", "guest", "plyer", "playr"];

    /// <summary>Among strangers everybody has a name of his own: a dedicated server lets nobody in without.</summary>
    public static bool ValidName(string? name, out string why)
    {
        name = (name ?? "").Trim();
        why = "";
        var letters = string.Concat(name.ToLowerInvariant().Where(char.IsLetter));
        if (name.Length < ShortestOnline) why = $"Choose a nickname ({ShortestOnline} letters or more) before playing online";
        else if (letters.Length < 2 || common.Contains(letters)) why = $"Choose your own nickname before playing online (not \"{name}\")";
        return why == "";
    }

    /// <summary>What nobody sees, and what turns the text beside it round, goes: two names that look alike are alike.</summary>
    public static string Clean(string? name)
    {
        var clean = new StringBuilder();
        var marks = 0;
        foreach (var sign in (name ?? "").EnumerateRunes())
        {
            var kind = Rune.GetUnicodeCategory(sign);
            var space = Rune.IsWhiteSpace(sign);
            marks = kind is UnicodeCategory.NonSpacingMark or UnicodeCategory.EnclosingMark ? marks + 1 : 0;
            if (marks > MostMarks || Hidden(sign, kind) && !space || space && (clean.Length == 0 || clean[^1] == ' ')) continue;
            if (clean.Length + sign.Utf16SequenceLength > Longest) break;
            clean.Append(space ? " " : sign.ToString());
        }
        return clean.ToString().TrimEnd() is { Length: > 0 } seen ? seen : "Player";
    }

    static bool Hidden(Rune sign, UnicodeCategory kind) => kind is UnicodeCategory.Control or UnicodeCategory.Format
        or UnicodeCategory.PrivateUse or UnicodeCategory.OtherNotAssigned
        || sign.Value is (>= 0xFE00 and <= 0xFE0F) or (>= 0xE0100 and <= 0xE01EF) || sign.IsBmp && Blank.Contains((char)sign.Value);

    /// <summary>Nobody passes for somebody who is here: the second Taras is "Taras 2".</summary>
    public static string Distinct(string name)
    {
        var own = name;
        var number = 1;
        while (LXNet.Players.Exists(player => player.Name.Equals(own, StringComparison.OrdinalIgnoreCase)))
        {
            var end = $" {++number}";
            own = name[..Math.Min(name.Length, Longest - end.Length)].TrimEnd() + end;
        }
        return own;
    }
}
