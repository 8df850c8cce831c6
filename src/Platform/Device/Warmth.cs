namespace Lorvex.Platform;

/// <summary>How hot a machine is; -1 where it doesn't tell.</summary>
/// <param name="Status">0 cool to 6 shutting down.</param>
/// <param name="Headroom">1 is where it begins to slow itself down.</param>
/// <param name="Battery">Degrees Celsius.</param>
public readonly record struct Warmth(int Status, float Headroom, float Battery)
{
    public static readonly Warmth Unknown = new(-1, -1, -1);

    /// <summary>
    /// Linux, and phones with it, tells in files how hot each watched part is and where it is slowed down, both in thousandths of a
    /// degree, and the battery's heat in tenths.
    /// </summary>
    public static Warmth Read(string system = "/sys/class")
    {
        var headroom = -1f;
        var battery = -1f;
        foreach (var zone in Folders(system, "thermal", "thermal_zone*"))
            if (Number(zone, "temp") is > 0 and var now && Limit(zone) is > 0 and var most)
                headroom = MathF.Max(headroom, now / most);
        foreach (var supply in Folders(system, "power_supply", "*"))
            if (Number(supply, "temp") is > 0 and var now)
                battery = MathF.Max(battery, now / 10);
        return new(-1, headroom, battery);
    }

    /// <summary>The lowest heat at which something is done against it.</summary>
    static float Limit(string zone)
    {
        var least = float.MaxValue;
        for (var trip = 0; File.Exists(Path.Combine(zone, $"trip_point_{trip}_temp")); trip++)
            if (Text(zone, $"trip_point_{trip}_type") is "passive" or "hot" or "critical"
                && Number(zone, $"trip_point_{trip}_temp") is > 0 and var at)
                least = MathF.Min(least, at);
        return least < float.MaxValue ? least : -1;
    }

    static IEnumerable<string> Folders(string system, string kind, string name) =>
        Path.Combine(system, kind) is var all && Directory.Exists(all) ? Directory.EnumerateDirectories(all, name) : [];

    static float Number(string folder, string file) => float.TryParse(Text(folder, file), out var number) ? number : -1;

    /// <summary>Some of them exist and still say nothing.</summary>
    static string Text(string folder, string file)
    {
        try
        {
            return File.ReadAllText(Path.Combine(folder, file)).Trim();
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            return "";
        }
    }
}
