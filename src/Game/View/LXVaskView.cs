namespace Lorvex;

/// <summary>
/// The player's own arms and weapon as his eyes see them. Whoever controls a soldier drives them every frame; a frame without
/// that hides them again.
/// </summary>
public static partial class LXVaskView
{
    /// <summary>Off: the soldier's own weapon is seen instead.</summary>
    public static bool Enabled = true;

    /// <summary>The arms are shown in this frame.</summary>
    public static bool Active { get; private set; }

    /// <summary>Whose arms they are.</summary>
    public static LXBrain? Brain { get; private set; }

    static LXGun? shown;

    /// <summary>Does he see this very weapon in his hands?</summary>
    public static bool Owns(LXGun? gun) => Active && gun != null && gun == shown;

    /// <summary>
    /// Shows the arms with the weapon for this frame; false when they can't be shown: the caller keeps its own view of the weapon.
    /// </summary>
    /// <param name="ok">He holds it ready, on foot and in first person.</param>
    /// <param name="eye">Where the camera is, <paramref name="look"/> how it is turned.</param>
    /// <param name="gun">Along which the weapon points.</param>
    /// <param name="move">Strafe and forward, -1..1.</param>
    public static bool Drive(LXBrain me, LXGun? rifle, bool ok, Vector3 eye, Quaternion look, Quaternion gun, bool aiming, Vector2 move, bool run, Node cam)
    {
        Hide();
        return false;
    }

    /// <summary>The shown weapon has fired.</summary>
    public static void Shot(LXGun rifle) { }

    public static void Hide() => (Active, Brain, shown) = (false, null, null);

    /// <summary>Where the shown weapon's muzzle is, and where it points.</summary>
    public static bool FlashPoint(LXGun rifle, out Vector3 point, out Vector3 direction)
    {
        (point, direction) = (default, default);
        return false;
    }
}
