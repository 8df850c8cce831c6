namespace Lorvex;

/// <summary>
/// What tests, stages and tools hold fixed, where otherwise the player, the clock or chance decides. In a new one all is as usual; each
/// test has its own.
/// </summary>
public sealed class LXOverrides
{
    public static LXOverrides Now => LXMatch.Settings.Own<LXOverrides>();

    /// <summary>0 or more: this <see cref="LXWeather.Sky"/> in every period.</summary>
    public int TestSky = -1;

    /// <summary>0 or more: this time of day.</summary>
    public float TestTime = -1;

    /// <summary>Seconds by which the clock is moved.</summary>
    public double TestShift;

    /// <summary>By which bans end, strikes are forgiven and a new day brings new quests.</summary>
    public TimeProvider Clock = TimeProvider.System;

    /// <summary>The player looks there.</summary>
    public Vector3? TestLookAt;

    /// <summary>He turns by so much a second, in the units of the mouse axes, to the right and up.</summary>
    public Vector2 TestLook;

    /// <summary>He walks so: x to the right, y ahead.</summary>
    public Vector2 TestMove;

    /// <summary>He holds down the key for aiming.</summary>
    public bool ForceAim;

    /// <summary>-1 or 1: he leans left or right.</summary>
    public float ForceLean;

    /// <summary>Comes first in his mods.</summary>
    public string TestMods = "";

    /// <summary>He sees all of himself: he has a camera in his hand.</summary>
    public bool ForceFull;

    /// <summary>He sees his own arms and weapon; else the soldier's.</summary>
    public bool SeenArms = true;

    /// <summary>He is greeted when he first stands on a battlefield.</summary>
    public bool Greeted = true;

    /// <summary>Soldiers are dressed from this one, whichever the player wants.</summary>
    internal LXWardrobe? Wardrobe;

    /// <summary>Soldiers walk by themselves; else everybody is left to physics.</summary>
    public bool Animated = true;

    /// <summary>A bot plays in a guest's place, and needs ways to walk where a guest has none.</summary>
    public bool GuestIsBot;

    /// <summary>The finished field is there in all its looks, also without a screen.</summary>
    public bool SeenField;

    /// <summary>Seconds after which a round for points ends.</summary>
    public float CaptureLimit = LXFrontGame.CaptureLimit;

    /// <summary>A tie ends it too, in favour of side 0: who waits for the end must see it come.</summary>
    public bool EndOnTie;

    /// <summary>More than 0: each frame seems to have taken so many seconds.</summary>
    public float TestFrame;

    /// <summary>In place of what the player has set: see <see cref="LXFrameGuard"/>.</summary>
    public bool? CleanUp;

    /// <summary>Somebody looks at single frames later: they are drawn as a graphics card would, however long it takes.</summary>
    public bool ForPictures;
}
