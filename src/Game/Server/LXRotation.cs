namespace Lorvex;

/// <summary>Which rounds a server plays, one after the other. One that is started anew goes on where it stopped.</summary>
public static class LXRotation
{
    public readonly record struct Round(string Map, bool Capture)
    {
        public string Name => $"{Map} · {(Capture ? "CAPTURE" : LXOneLife.Mode ? "ONE LIFE" : "FRONTLINE")}";
    }

    public static readonly Round[] Rounds = Plan();

    /// <summary>Each map twice: once for its points and once for its front, the two by turns.</summary>
    static Round[] Plan()
    {
        var maps = Array.FindAll(MapPlan.All, static map => map.InRotation);
        return [.. Enumerable.Range(0, 2 * maps.Length)
            .Select(i => new Round(maps[i % maps.Length].Name, (i % maps.Length + i / maps.Length) % 2 == 0))];
    }

    sealed class Memory
    {
        public int Index = -1;
        public int ForcedMode;
    }

    static Memory Now => LXMatch.Settings.Own<Memory>();

    /// <summary>The round that is played; -1 before the first.</summary>
    public static int Index
    {
        get => Now.Index;
        set => Now.Index = value;
    }

    /// <summary>0 as the rotation says, 1 always capture, 2 never.</summary>
    public static int ForcedMode
    {
        get => Now.ForcedMode;
        set => Now.ForcedMode = value;
    }

    /// <summary>Unless another server is there already when it begins.</summary>
    public static Round Upcoming => Wished(Rounds[((Index < 0 ? LastPlayed() : Index) + 1) % Rounds.Length]);

    /// <summary>On its operator's map, and in his mode.</summary>
    static Round Wished(Round round) =>
        new(OnlyMap ?? round.Map, ForcedMode == 0 ? round.Capture : ForcedMode == 1);

    internal static Round NextRound()
    {
        if (Index < 0) Index = LastPlayed();
        Index = (Index + 1) % Rounds.Length;
        try
        {
            if (ForcedMode == 0) Index = Apart(Index, LXStatusFile.OtherServersRounds());
            OwnFile.Write(RotationFile, Index.ToString());
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warn($"[LX] rotation : {error.Message}");
        }
        return Wished(Rounds[Index]);
    }

    // ---- what its operator wants ----

    const string MapWish = "LX_MAP";
    const string FirstWish = "LX_ROT_START";

    /// <summary>Every round is played there.</summary>
    static string? OnlyMap => Environment.GetEnvironmentVariable(MapWish) is { } map && LXScenes.IsMap(map) ? map : null;

    /// <summary>The place in <see cref="Rounds"/> where a new server begins.</summary>
    static int? First => int.TryParse(Environment.GetEnvironmentVariable(FirstWish), out var first) && first >= 0 ? first : null;

    /// <summary>A wish that can't be read is told, not passed over.</summary>
    internal static void CheckWishes()
    {
        if (Environment.GetEnvironmentVariable(MapWish) is { Length: > 0 } map && OnlyMap == null)
            Log.Warn($"[LX] {MapWish}: there is no map \"{map}\", only {string.Join(", ", LXScenes.MapNames)}");
        if (Environment.GetEnvironmentVariable(FirstWish) is { Length: > 0 } first && First == null)
            Log.Warn($"[LX] {FirstWish}: \"{first}\" is no round, they count from 0 to {Rounds.Length - 1}");
    }

    /// <summary>
    /// From the natural next round on, the first that differs most from what the other servers play: another map counts most, then not
    /// both map and mode, then a mode that not all of them have.
    /// </summary>
    internal static int Apart(int next, List<Round> others) => others.Count == 0 ? next : Enumerable.Range(next, Rounds.Length)
        .Select(static slot => slot % Rounds.Length).MaxBy(slot =>
        {
            var round = Rounds[slot];
            return (others.Exists(other => other.Map == round.Map) ? 0 : 4) + (others.Contains(round) ? 0 : 2)
                + (others.TrueForAll(other => other.Capture == round.Capture) ? 0 : 1);
        });

    internal static string RotationFile => Path.Combine(Folders.Data, $"rotation6-{LXNet.Port}.txt");

    static int LastPlayed()
    {
        try
        {
            if (File.Exists(RotationFile))
                return int.TryParse(File.ReadAllText(RotationFile), out var last) && last >= 0 ? last % Rounds.Length : -1;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warn($"[LX] rotation : {error.Message}");
            return -1;
        }
        return First is { } first ? first % Rounds.Length - 1 : -1;
    }
}
