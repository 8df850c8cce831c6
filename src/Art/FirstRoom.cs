namespace Lorvex.Art;

/// <summary>
/// What a new player sees and hears in the first room. The rest is made while he looks round: what is missing here only makes him wait.
/// </summary>
static class FirstRoom
{
    public static readonly string[] Paths =
    [
        "lorvex_build", "lorvex_studio", "Lorvex/Bunker/", "Lorvex/Sounds/", "Lorvex/Move/", "LXVfx/",
        // what lies about
        "Lorvex/Weapons/acwi", "Lorvex/Models/test_fpv", "Lorvex/Models/drone_fpv", "Lorvex/Private/grenade", "Lorvex/Private/shovel",
        "Lorvex/Grenade/rgd5", "Lorvex/Surfaces/planks", "Lorvex/Weapons/m4a1",
        // his hands, and what is in them
        "Lorvex/Vask/arms", "Lorvex/Vask/skin", "Lorvex/Vask/hand_GlovesA", "Lorvex/Vask/glove_normal", "Lorvex/Vask/sleeve_normal",
        "Lorvex/Vask/sleeve_mm14", "Lorvex/Vask/Moves/akm", "Lorvex/Weapons/akm", "Lorvex/Weapons/colt1911",
        // himself
        "Lorvex/Soldier2/SK", "Lorvex/Soldier3/SK", "Lorvex/Soldier3/tape/", "Lorvex/Soldier3/tex/eye", "Lorvex/Soldier3/tex/gloves",
        "Lorvex/Soldier3/tex/face", "Lorvex/Soldier3/tex/head_mm14", "Lorvex/Soldier3/tex/head_khaki", "Lorvex/Soldier3/tex/shirt_mm14",
        "Lorvex/Soldier3/tex/vest_mm14", "Lorvex/Soldier3/tex/pouch_mm14", "Lorvex/Soldier3/tex/pants_mm14", "Lorvex/Soldier3/tex/patch_ua",
    ];
}
