namespace Lorvex;

/// <summary>Names of scenes and maps, and the ways between them. Every map is played in the one battle scene.</summary>
public static class LXScenes
{
    public const string Title = "LORVEX";
    public const string Version = "0.0.3";
    public const string BootScene = "Boot", MenuScene = "MainMenu", BattleScene = "Reviruro", EasternScene = "Bakhmut";
    public const string AndriivkaMap = "Andriivka", HostomelMap = "Hostomel", SerebMap = "Serebryanka", BunkerMap = "Bunker";

    public static string VersionLine => LXLang.T("ALPHA PROTOTYPE  ·  VERSION {0}", Version);

    /// <summary>The map that is played, or about to be.</summary>
    public static string CurrentMap { get; set; } = BattleScene;

    public static readonly (string Key, string Name, string Description)[] Maps =
    [
        ("Hostomel", "Hostomel", "Antonov airport, Hostomel: the long runway, the aprons and the great hangar, the military town and the houses of Hostomel. Russian paratroopers land by helicopter from their far base in the north."),
        ("Andriivka", "Andriivka", "The 2000 metres of Andriivka: one long dirt road along a shelled tree line with zigzag trenches, open fields on both sides, and the ruined village at the end of the road."),
        ("Reviruro", "Reviruro", "Open steppe on a trench front: two trench lines facing each other along burnt tree belts, a cratered no man's land between them, a forward trench, burnt-out vehicles on the roads and a ruined village in the east."),
        ("Serebryanka", "Serebryanka", "A shelled forest near Kreminna: two zigzag trench lines 70 metres apart in the woods, communication trenches, hidden dugouts, fallen trees and barbed wire. Close combat."),
        ("Bakhmut", "Bakhmut", "Street fighting in a city block: Soviet apartment blocks in the centre, private houses on the edges, five squares to take."),
    ];

    public static bool IsMap(string map) => map == BunkerMap || Array.Exists(Maps, known => known.Key == map);

    /// <summary>Names come from hosts too: what isn't a map of ours is played on the usual one.</summary>
    public static void ToBattle(string? map)
    {
        if (map is not null and not "" && !IsMap(map)) Log.Warn($"[LX] there is no map \"{map}\"");
        CurrentMap = map != null && IsMap(map) ? map : BattleScene;
        LXLoader.Load(BattleScene);
    }

    public static void ToMenu() => LXLoader.Load(MenuScene);
}

/// <summary>A plain battle, or one for points and tickets that the round controller runs.</summary>
public enum LXGameMode { Battle, Capture }

/// <summary>Settings of the next battle.</summary>
public static class LXMatch
{
    public static string Map = LXScenes.BattleScene;
    public static LXGameMode Mode = LXGameMode.Battle;

    /// <summary>By side: 0 Ukraine, 1 Russia.</summary>
    public static int[] Bots = [6, 6];
}
