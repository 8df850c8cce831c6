namespace Lorvex;

/// <summary>What each scene is made of, and which map is played.</summary>
public static partial class LXScene
{
    public static bool Strip => LXScenes.CurrentMap == LXScenes.AndriivkaMap;
    public static bool Hosto => LXScenes.CurrentMap == LXScenes.HostomelMap;
    public static bool Sereb => LXScenes.CurrentMap == LXScenes.SerebMap;

    public static bool Bunker => LXScenes.CurrentMap == LXScenes.BunkerMap;
}
