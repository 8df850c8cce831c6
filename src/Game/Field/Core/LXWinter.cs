namespace Lorvex;

/// <summary>Two maps can be fought in winter.</summary>
public static partial class LXWinter
{
    public static bool HasWinter(string map) => map is LXScenes.SerebMap or LXScenes.AndriivkaMap;
    public static string PrefKey(string map) => "lx.off.winter." + map;

    /// <summary>What the player chose for battles of his own.</summary>
    public static bool OfflineChoice(string map) => Prefs.GetInt(PrefKey(map), 1) == 1;

    public static bool On() => HasWinter(LXScenes.CurrentMap) && OfflineChoice(LXScenes.CurrentMap);
}
