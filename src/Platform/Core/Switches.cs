using System.Globalization;

namespace Lorvex.Platform;

/// <summary>What stood on the command line: whole arguments, case-sensitive, in any order.</summary>
public static class Switches
{
    static string[] given = [];

    public static bool Has(string name) => Array.IndexOf(given, name) >= 0;

    /// <summary>The argument behind the switch, or none.</summary>
    public static string? Text(string name)
    {
        var at = Array.IndexOf(given, name);
        return at >= 0 && at + 1 < given.Length ? given[at + 1] : null;
    }

    public static int Number(string name, int fallback) =>
        int.TryParse(Text(name), NumberStyles.Integer, CultureInfo.InvariantCulture, out var number) ? number : fallback;

    public static float Number(string name, float fallback) =>
        float.TryParse(Text(name), NumberStyles.Float, CultureInfo.InvariantCulture, out var number) && float.IsFinite(number) ? number
            : fallback;

    public static void Set(params string[] arguments) => given = arguments;
}
