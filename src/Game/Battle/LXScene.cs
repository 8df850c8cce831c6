namespace Lorvex;

/// <summary>What each scene is made of, and where the two sides stand on each map.</summary>
public static partial class LXScene
{
    public static bool Strip => LXScenes.CurrentMap == LXScenes.AndriivkaMap;
    public static bool Hosto => LXScenes.CurrentMap == LXScenes.HostomelMap;
    public static bool Sereb => LXScenes.CurrentMap == LXScenes.SerebMap;

    public static bool Bunker => LXScenes.CurrentMap == LXScenes.BunkerMap;

    /// <summary>Where each side's half of the field begins.</summary>
    public static Vector3 FieldUA => MapPlan.Current.FieldUA;

    public static Vector3 FieldRU => MapPlan.Current.FieldRU;

    /// <summary>The two main bases.</summary>
    public static Vector3 BaseUA => MapPlan.Current.BaseUA;

    public static Vector3 BaseRU => MapPlan.Current.BaseRU;
}
