using Stuff = Lorvex.LXBullets.Stuff;
using Surface = Lorvex.LXVfx.Surface;

namespace Lorvex;

/// <summary>
/// What a thing is made of, told by words in its name and in its material's: that decides what flies off it, how steps on it sound, and
/// how far a bullet gets into it.
/// </summary>
static class Matter
{
    /// <summary>
    /// The first row with a word that occurs says what flies off. What a bullet must get through is brick, unless a word says otherwise:
    /// see <see cref="firm"/>.
    /// </summary>
    static readonly (Surface Surface, Stuff Stuff, string[] Words)[] rows =
    [
        (Surface.Water, Stuff.Brick, ["water", "puddle"]),
        (Surface.Glass, Stuff.Brick, ["glass", "window", "pane"]),
        (Surface.Hedge, Stuff.Brick, ["grass", "hedge", "bush", "leaf", "leaves"]),
        // thin sheets are no harder than wood
        (Surface.Metal, Stuff.Wood, ["metal", "corrugat"]),
        (Surface.Metal, Stuff.Brick, ["steel", "rust", "iron", "vehicle", "LX car", "wreck", "tent"]),
        (Surface.Fabric, Stuff.Earth, ["sandbag"]),
        (Surface.Fabric, Stuff.Brick, ["bag"]),
        (Surface.Wood, Stuff.Wood, ["wood", "plank", "fence", "door", "crate", "tree"]),
        (Surface.Wood, Stuff.Brick, ["bark", "log", "stump", "branch", "pole"]),
        (Surface.Mud, Stuff.Earth, ["trench"]),
        (Surface.Mud, Stuff.Brick, ["mud"]),
        (Surface.Sand, Stuff.Earth, ["sand"]),
        (Surface.Dirt, Stuff.Earth, ["ground", "terrain", "earth", "dirt"]),
        (Surface.Dirt, Stuff.Brick, ["field", "country"]),
        (Surface.Concrete, Stuff.Concrete, ["concrete", "bunker", "panel", "city", "building"]),
        (Surface.Concrete, Stuff.Brick, ["block"]),
        (Surface.Rock, Stuff.Brick, ["brick", "house", "village", "wall", "stone", "rock"]),
        (Surface.Dirt, Stuff.Wood, ["roof", "sheet", "shed", "barn"]),
    ];

    /// <summary>Where words for several occur, the first of these counts.</summary>
    static readonly Stuff[] firm = [Stuff.Earth, Stuff.Wood, Stuff.Concrete];

    public static Surface SurfaceOf(string name, string material)
    {
        foreach (var (surface, _, words) in rows)
            if (Occur(words, name, material)) return surface;
        return Surface.Dirt;
    }

    public static Stuff StuffOf(string name, string material)
    {
        foreach (var wanted in firm)
            foreach (var (_, stuff, words) in rows)
                if (stuff == wanted && Occur(words, name, material)) return stuff;
        return Stuff.Brick;
    }

    static bool Occur(string[] words, string name, string material)
    {
        foreach (var word in words)
            if (name.Contains(word, StringComparison.OrdinalIgnoreCase) || material.Contains(word, StringComparison.OrdinalIgnoreCase))
                return true;
        return false;
    }
}
