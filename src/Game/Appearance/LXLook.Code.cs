using System.Globalization;

namespace Lorvex;

/// <summary>Looks as text: "bala=4;cam_top=1;v=1". The "v" says that it is a whole look: what it doesn't name is as usual.</summary>
public static partial class LXLook
{
    const int HighestVariant = 63;

    // Codes come from strangers: longer ones are no looks.
    const int LongestCode = 1024;
    const int MostKeys = 64;

    /// <summary>So many strangers' looks are remembered.</summary>
    const int MostCached = 256;

    static readonly Dictionary<string, IReadOnlyDictionary<string, int>> parsed = [];

    public static string Encode(IReadOnlyDictionary<string, int>? look) =>
        look == null ? "" : string.Join(';', look.OrderBy(static choice => choice.Key, StringComparer.Ordinal)
            .Select(static choice => $"{choice.Key}={choice.Value}"));

    /// <summary>What can't be read is left out. Keys that no slot has stay: a newer game may know them.</summary>
    public static Dictionary<string, int> Parse(string? code)
    {
        var look = new Dictionary<string, int>();
        if (code is not { Length: > 0 and <= LongestCode }) return look;
        foreach (var entry in code.Split(';'))
        {
            var equals = entry.IndexOf('=');
            if (equals < 1 || !int.TryParse(entry.AsSpan(equals + 1), NumberStyles.Integer, CultureInfo.InvariantCulture, out var variant))
                continue;
            if (variant is >= 0 and <= HighestVariant && (look.Count < MostKeys || look.ContainsKey(entry[..equals])))
                look[entry[..equals]] = variant;
        }
        return look;
    }

    /// <summary>Another player's look; none for who never sent one.</summary>
    public static IReadOnlyDictionary<string, int>? Cached(string? code)
    {
        if (code is not { Length: > 0 and <= LongestCode }) return null;
        if (parsed.TryGetValue(code, out var known)) return known;
        if (parsed.Count > MostCached) parsed.Clear();
        return parsed[code] = Parse(code);
    }
}
