namespace Lorvex.Art;

/// <summary>
/// What a new player sees and hears in the first room. The rest is made while he looks round: what is missing here only makes him wait.
/// </summary>
static class FirstRoom
{
    public static readonly string[] Paths =
    [
        "lorvex_studio", "Lorvex/Bunker/", "Lorvex/Sounds/", "Lorvex/Move/", "LXVfx/",
        // his hands, and what is in them
        "Lorvex/Vask/arms", "Lorvex/Vask/skin", "Lorvex/Vask/glove0", "Lorvex/Vask/glove_normal", "Lorvex/Vask/sleeve_normal",
        "Lorvex/Vask/sleeve_mm14", "Lorvex/Vask/Moves/akm", "Lorvex/Weapons/akm",
        // himself
        "Lorvex/Soldier2/SK", "Lorvex/Soldier3/SK", "Lorvex/Soldier3/tape/", "Lorvex/Soldier3/tex/eye", "Lorvex/Soldier3/tex/gloves",
        "Lorvex/Soldier3/tex/head_mm14", "Lorvex/Soldier3/tex/shirt_mm14", "Lorvex/Soldier3/tex/vest_mm14",
        "Lorvex/Soldier3/tex/pouch_mm14", "Lorvex/Soldier3/tex/pants_mm14", "Lorvex/Soldier3/tex/patch_ua",
    ];
}
