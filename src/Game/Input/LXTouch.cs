namespace Lorvex;

/// <summary>
/// The one place where the game reads input. Touch controls and gamepad press logical keys here; the keyboard and mouse
/// come in through the player's bindings. Where both speak, the larger value wins; they are never added.
/// </summary>
public static class LXTouch
{
    // ---- written every frame by touch controls and gamepad, see LXTouchControls ----

    public static readonly HashSet<Key> held = [], down = [];

    /// <summary>Fire, aim, middle.</summary>
    public static readonly bool[] mHeld = new bool[3], mDown = new bool[3];

    /// <summary>x to the right, y forward, at most 1 long.</summary>
    public static Vector2 move;

    /// <summary>x steer, y throttle.</summary>
    public static Vector2 drive;

    public static float turret;

    /// <summary>Gathered in this frame, in the units of the mouse axes.</summary>
    public static Vector2 look;

    public static float scroll;

    /// <summary>The real mouse doesn't count and the pointer is a finger's.</summary>
    public static bool virtualMouse = Device.TouchControls;

    /// <summary>Whose hands are about something else doesn't shoot.</summary>
    public static bool BlockFire;

    // ---- keys ----

    public static bool GetKey(Key key) => IsMouse(key) ? GetMouseButton(key - Key.Mouse0) : held.Contains(key)
        || Input.Held(LXKeys.Phys(key));
    public static bool GetKeyDown(Key key) => IsMouse(key) ? GetMouseButtonDown(key - Key.Mouse0)
        : (down.Contains(key) || Input.Pressed(LXKeys.Phys(key))) && !Taken(key);

    /// <summary>
    /// Whoever acts on a press that others wait for too, such as Escape, takes it: it is not pressed again in this frame.
    /// </summary>
    public static void Take(Key key) => taken = (key, Time.FrameCount);

    static bool Taken(Key key) => taken.Key == key && taken.Frame == Time.FrameCount;

    static (Key Key, int Frame) taken;

    static bool IsMouse(Key key) => key is >= Key.Mouse0 and <= Key.Mouse2;

    // ---- mouse buttons ----

    public static bool GetMouseButton(int button) => !(BlockFire && button == 0) && Mouse(button, mHeld, Input.Held);
    public static bool GetMouseButtonDown(int button) => !(BlockFire && button == 0) && Mouse(button, mDown, Input.Pressed);

    /// <summary>The trigger was pulled just now, or still is, whatever is in the hands.</summary>
    public static bool FireDown => !LXScreens.Take(LXTakes.Keys) && Mouse(0, mDown, Input.Pressed);

    public static bool FireHeld => !LXScreens.Take(LXTakes.Keys) && Mouse(0, mHeld, Input.Held);

    static bool Mouse(int button, bool[] virtually, Func<Key, bool> really) =>
        button is >= 0 and <= 2 && (virtually[button] || (!virtualMouse && really(Key.Mouse0 + button)));

    // ---- pointer and fingers ----

    public static int touchCount => Input.Touches.Count;

    public static Vector2 mouseScrollDelta => (virtualMouse ? Vector2.Zero : Input.Wheel) + new Vector2(0, 10 * scroll);

    // ---- axes ----

    /// <summary>"Horizontal", "Vertical", "Mouse X", "Mouse Y", "Mouse ScrollWheel".</summary>
    public static float GetAxis(string axis) => Axis(axis, Input.Axis(axis));

    public static float GetAxisRaw(string axis) => Axis(axis, Input.AxisRaw(axis));

    static float Axis(string axis, float real)
    {
        var blind = virtualMouse || LXPc.Free;
        var test = LXOverrides.Now;
        (real, var virtually) = axis switch
        {
            "Horizontal" => (LXKeys.MoveCustom ? LXKeys.MoveAxis(vertical: false) : real, move.X + test.TestMove.X),
            "Vertical" => (LXKeys.MoveCustom ? LXKeys.MoveAxis(vertical: true) : real, move.Y + test.TestMove.Y),
            "Mouse X" => (blind ? 0 : real, look.X + test.TestLook.X * Time.UnscaledDelta),
            "Mouse Y" => (blind ? 0 : real, look.Y + test.TestLook.Y * Time.UnscaledDelta),
            "Mouse ScrollWheel" => (virtualMouse ? 0 : real, scroll),
            _ => (real, 0),
        };
        return MathF.Abs(real) > MathF.Abs(virtually) ? real : virtually;
    }

    /// <summary>Where his legs shall carry him: x to the right, y ahead.</summary>
    public static Vector2 Walk => LXScreens.Take(LXTakes.Keys) ? default : new(GetAxisRaw("Horizontal"), GetAxisRaw("Vertical"));

    /// <summary>How far he turns in this frame: to the right, and up.</summary>
    public static Vector2 Look => LXScreens.Take(LXTakes.Keys) ? default
        : new(GetAxis("Mouse X"), GetAxis("Mouse Y") * (LXPrefs.InvertY ? -1 : 1));

    /// <summary>The walking stick drives too.</summary>
    public static Vector2 Drive => drive.LengthSquared() > move.LengthSquared() ? drive : move;
}
