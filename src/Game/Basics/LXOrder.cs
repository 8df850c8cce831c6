namespace Lorvex;

/// <summary>
/// Who comes after whom in a frame, in steps and late work alike: <c>[Order(LXOrder.Vehicles)]</c>. Soldiers, and all others without a
/// name here, come at 0. Whoever must come between two of these gets a row between them, and says why.
/// </summary>
public static class LXOrder
{
    // ---- before the soldiers ----

    /// <summary>Fingers and a gamepad press the keys that all others read.</summary>
    public const int Keys = -32000;

    /// <summary>Weapons that were only shown elsewhere are back at their places before anybody shoots, or tells others of them.</summary>
    public const int WeaponsBack = -31000;

    /// <summary>What has come in is heard before the battle goes on.</summary>
    public const int Net = -1000;

    /// <summary>Who plays by himself knows what has come in, and presses his keys before they are read.</summary>
    public const int TestPlayer = -60;

    /// <summary>Escape closes a screen first, then it is clear whose the other keys are.</summary>
    public const int Screens = -50;

    /// <summary>What screens leave him of his keys become a player's orders, and his soldier has them in the same frame.</summary>
    public const int Battle = -40;

    // ---- after the soldiers ----

    /// <summary>The use key takes a soldier into a vehicle first, and only where there is none into a crate beside it.</summary>
    public const int Crates = 1;

    /// <summary>Who tries vehicles out tells them what to do before they do it.</summary>
    public const int VehicleTest = 9;

    /// <summary>They go where the soldiers at their wheels want, and hold their riders in their seats.</summary>
    public const int Vehicles = 10;

    /// <summary>A weapon that is carried ready or raised points where its soldier's orders say.</summary>
    public const int Carrying = 120;

    /// <summary>The glass of a telescope shows something while its player has his eye at it.</summary>
    public const int Lenses = 200;

    /// <summary>And with the glass alive, the telescope says how much it magnifies.</summary>
    public const int Telescopes = 201;

    /// <summary>They lie in hands, and those are in place once vehicles hold their riders.</summary>
    public const int Weapons = 1000;

    /// <summary>Weapons that somebody has only just got are fitted out as well.</summary>
    public const int Attachments = 1100;

    /// <summary>A dressed figure holds its weapon where that is now.</summary>
    public const int Figures = 1100;

    /// <summary>Who has no figure yet gets one, or stays unseen.</summary>
    public const int Wardrobe = 1150;

    /// <summary>The player bends his head over it, from where his soldier looks.</summary>
    public const int Map = 1500;

    /// <summary>Before his eyes it moves with his head, which may be bent over the map.</summary>
    public const int Shovel = 1600;

    /// <summary>Whoever leads the bots of a side sees where everybody has got to.</summary>
    public const int Sides = 2000;

    // ---- what the player sees ----

    /// <summary>A camera that follows a machine finds it, and all that hangs on it, in place.</summary>
    public const int Cameras = 5000;

    /// <summary>What the player does is settled, and which screens are open: one of them gets the mouse.</summary>
    public const int Mouse = 9000;

    /// <summary>If nobody has shown him his own arms by now, he has left them.</summary>
    public const int OwnArms = 10000;

    /// <summary>The dot of a sight lies where the weapon in those arms points.</summary>
    public const int Dots = 10001;

    /// <summary>What fills a whole sight hides those arms, or looks past them.</summary>
    public const int Sights = 10002;

    /// <summary>The camera on his helmet films what his eyes see at last.</summary>
    public const int HelmetCamera = 10010;

    // ---- after all others, and the engine's particles (OrderAttribute.Particles) ----

    /// <summary>Who rises above the battle to keep order there does so when everybody has read his keys.</summary>
    public const int GameMaster = 32000;

    /// <summary>On a film set the director's camera has the last word.</summary>
    public const int FilmSet = 32001;

    // ---- among the effects of a camera, which have no other names ----

    /// <summary>The eye itself is unsharp, before any glass or film.</summary>
    public const int NearBlur = -10;
}
