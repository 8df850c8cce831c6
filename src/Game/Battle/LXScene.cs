namespace Lorvex;

/// <summary>What each scene is made of, and where the two sides stand on each map.</summary>
public static partial class LXScene
{
    /// <summary>Half the way between the sides, in metres.</summary>
    public const float MarniHalf = 115, SerebHalf = 170;

    public static bool Strip => LXScenes.CurrentMap == LXScenes.AndriivkaMap;
    public static bool Hosto => LXScenes.CurrentMap == LXScenes.HostomelMap;
    public static bool Sereb => LXScenes.CurrentMap == LXScenes.SerebMap;

    /// <summary>The two maps with a trench front.</summary>
    public static bool Marni => LXScenes.CurrentMap == LXScenes.BattleScene || Sereb;

    public static bool Bunker => LXScenes.CurrentMap == LXScenes.BunkerMap;

    /// <summary>Where each side's half of the field begins.</summary>
    public static Vector3 FieldUA => Anchor(0);

    public static Vector3 FieldRU => Anchor(1);

    /// <summary>The two main bases.</summary>
    public static Vector3 BaseUA => Base(0);

    public static Vector3 BaseRU => Base(1);

    static Vector3 Anchor(int side)
    {
        var way = side == 0 ? 1 : -1;
        return LXScenes.CurrentMap switch
        {
            LXScenes.BunkerMap => new(0, -200, -600 * way),
            LXScenes.HostomelMap => new(925 * way, 0, 0),
            LXScenes.AndriivkaMap => new(415.5f * way, 0, 0),
            LXScenes.SerebMap => new(0, 0, -SerebHalf * way),
            LXScenes.BattleScene => new(0, 0, -MarniHalf * way),
            _ => new(0, 0, -150 * way),
        };
    }

    static Vector3 Base(int side)
    {
        var way = side == 0 ? 1 : -1;
        return LXScenes.CurrentMap switch
        {
            LXScenes.HostomelMap => new(919 * way, 0, 0),
            LXScenes.AndriivkaMap => new(409.5f * way, 0, side == 0 ? 93 : 18),
            LXScenes.BunkerMap or LXScenes.SerebMap or LXScenes.BattleScene => Anchor(side),
            _ => new(150 * way, 0, -150 * way),
        };
    }
}
