namespace Lorvex;

/// <summary>
/// What a thing is made of, told by its name and its material's: that decides what flies off it, and how steps on it sound.
/// </summary>
public static partial class LXVfx
{
    public enum Surface { Dirt, Mud, Wood, Rock, Concrete, Metal, Glass, Hedge, Water, Sand, Fabric }

    /// <summary>The first row with a word that occurs decides.</summary>
    static readonly (Surface Surface, string[] Words)[] surfaces =
    [
        (Surface.Water, ["water", "puddle"]),
        (Surface.Glass, ["glass", "window", "pane"]),
        (Surface.Hedge, ["grass", "hedge", "bush", "leaf", "leaves"]),
        (Surface.Metal, ["metal", "steel", "rust", "corrugat", "iron", "vehicle", "LX car", "wreck", "tent"]),
        (Surface.Fabric, ["sandbag", "bag"]),
        (Surface.Wood, ["wood", "plank", "fence", "door", "crate", "tree", "bark", "log", "stump", "branch", "pole"]),
        (Surface.Mud, ["mud", "trench"]),
        (Surface.Sand, ["sand"]),
        (Surface.Dirt, ["ground", "terrain", "earth", "dirt", "field", "country"]),
        (Surface.Concrete, ["concrete", "bunker", "panel", "city", "building", "block"]),
        (Surface.Rock, ["brick", "house", "village", "wall", "stone", "rock"]),
    ];

    /// <summary>Streets are painted on the ground, and the floors of houses lie on it.</summary>
    public static Surface SurfaceOf(in Hit hit)
    {
        if (hit.Collider is not GroundCollider || LXTrenchField.Now is not { Active: true } field) return SurfaceOf(hit.Collider);
        var at = field.UV(hit.Point);
        return field.Settlement.OnAsphalt(at.X, at.Y) ? Surface.Concrete
            : field.Settlement.NearHouse(at.X, at.Y, 0) && LXIndoor.At(hit.Point) ? Surface.Wood : Surface.Dirt;
    }

    public static Surface SurfaceOf(Collider? collider)
    {
        if (!collider || collider is GroundCollider) return Surface.Dirt;
        var name = collider.Node.Name;
        var material = collider.Node.GetAbove<VisibleComponent>()?.Material?.Name ?? "";
        foreach (var (surface, words) in surfaces)
            foreach (var word in words)
                if (name.Contains(word, StringComparison.OrdinalIgnoreCase) || material.Contains(word, StringComparison.OrdinalIgnoreCase))
                    return surface;
        return Surface.Dirt;
    }
}
