namespace Lorvex.Platform;

public enum InputKind { KeyDown, KeyUp, Text, PointerDown, PointerMove, PointerUp, Wheel }

/// <summary>One thing that happened, in order: the screens work through these. Places are in pixels from the top left.</summary>
/// <param name="Printed">What stands on the key, where that matters more than its place: for copying and pasting.</param>
public readonly record struct InputEvent(
    InputKind Kind, Key Key = Key.None, string Text = "", Vector2 At = default, Vector2 Move = default, bool Repeated = false,
        Key Printed = Key.None);

public enum TouchPhase { Began, Moved, Still, Ended, Cancelled }

/// <summary>A finger on the glass; ids are small and used again. Place and movement in pixels, from the bottom left.</summary>
public readonly record struct Touch(int Id, TouchPhase Phase, Vector2 At, Vector2 Move);

/// <summary>What the player holds, pressed and moved since the last frame. <see cref="Inject"/> does the same from code.</summary>
public static partial class Input
{
    internal const int KeyCount = 512;

    /// <summary>What one pixel of mouse movement counts on the axes "Mouse X" and "Mouse Y".</summary>
    const float MouseAxisPerPixel = 0.05f;

    /// <summary>A smoothed axis crosses from 0 to 1 in a third of a second.</summary>
    const float AxisSpeed = 3;

    static readonly bool[] held = new bool[KeyCount];
    static readonly bool[] pressed = new bool[KeyCount];
    static readonly List<InputEvent> events = [];
    static readonly List<Touch> touches = [];

    /// <summary>What fingers did too soon after they had landed: it happens in the next frame.</summary>
    static readonly List<Touch> late = [];

    /// <summary>Where W, A, S, D and the arrows point now, and the same approached gradually.</summary>
    static Vector2 walk, smoothed;

    // ---- keys and buttons ----

    public static bool Held(Key key) => held[(int)key] && !Typing(key);
    public static bool Pressed(Key key) => pressed[(int)key] && !Typing(key);

    /// <summary>This frame's events, oldest first.</summary>
    public static IReadOnlyList<InputEvent> Events => events;

    // ---- pointer and touches ----

    /// <summary>From the bottom left, in pixels.</summary>
    public static Vector2 Mouse { get; private set; }

    /// <summary>How far the mouse went in this frame, in pixels, y up; also while the cursor is locked.</summary>
    public static Vector2 MouseMove { get; private set; }

    /// <summary>Steps of the wheel, y up.</summary>
    public static Vector2 Wheel { get; private set; }

    public static IReadOnlyList<Touch> Touches => touches;

    // ---- named axes ----

    /// <summary>
    /// "Horizontal", "Vertical", "Mouse X", "Mouse Y", "Mouse ScrollWheel", or a raw joystick axis "Axis 1" to "Axis 20".
    /// </summary>
    public static float Axis(string name) => name switch
    {
        "Horizontal" => smoothed.X,
        "Vertical" => smoothed.Y,
        _ => AxisRaw(name),
    };

    public static float AxisRaw(string name) => name switch
    {
        "Horizontal" => TextEntry ? 0 : walk.X,
        "Vertical" => TextEntry ? 0 : walk.Y,
        "Mouse X" => MouseMove.X * MouseAxisPerPixel,
        "Mouse Y" => MouseMove.Y * MouseAxisPerPixel,
        "Mouse ScrollWheel" => Wheel.Y * 0.1f,
        _ => name.StartsWith("Axis ") && int.TryParse(name.AsSpan(5), out var number) ? Gamepads.RawAxis(number) : 0,
    };

    // ---- text ----

    /// <summary>While a text field has the focus: keys write, and the game doesn't see them (but Escape).</summary>
    public static bool TextEntry
    {
        get => textEntry;
        set
        {
            if (textEntry == value) return;
            textEntry = value;
            Composition = "";
            ShowTextEntry(value);
        }
    }

    static bool textEntry;

    /// <summary>What an input method has not settled yet.</summary>
    public static string Composition { get; private set; } = "";

    static bool Typing(Key key) => textEntry && key is not Key.Escape and < Key.Mouse0;

    // ---- one frame ----

    internal static void Update()
    {
        Array.Clear(pressed);
        events.Clear();
        MouseMove = Wheel = Vector2.Zero;
        touches.RemoveAll(static touch => touch.Phase >= TouchPhase.Ended);
        for (var i = 0; i < touches.Count; i++) touches[i] = touches[i] with { Phase = TouchPhase.Still, Move = Vector2.Zero };
        var waiting = late.ToArray();
        late.Clear();
        foreach (var touch in waiting) Happen(touch.Id, touch.Phase, touch.At);

        if (!Engine.Headless) TakeFromDevices();
        Inject.Deliver();

        walk = new Vector2(Pushed(Key.D, Key.Right) - Pushed(Key.A, Key.Left), Pushed(Key.W, Key.Up) - Pushed(Key.S, Key.Down));
        var reach = AxisSpeed * Time.UnscaledDelta;
        smoothed = new Vector2(Approach(smoothed.X, AxisRaw("Horizontal"), reach), Approach(smoothed.Y, AxisRaw("Vertical"), reach));
    }

    static int Pushed(Key letter, Key arrow) => held[(int)letter] || held[(int)arrow] ? 1 : 0;

    // turning round starts from zero, as a player expects of keys
    static float Approach(float from, float to, float reach)
    {
        if (from * to < 0) from = 0;
        return from + Math.Clamp(to - from, -reach, reach);
    }

    /// <summary>The one way in, for devices and injected input alike.</summary>
    internal static void Happen(InputEvent happened)
    {
        var number = (int)happened.Key;
        switch (happened.Kind)
        {
            case InputKind.KeyDown or InputKind.PointerDown when number > 0:
                pressed[number] |= !held[number];
                held[number] = true;
                break;
            case InputKind.KeyUp or InputKind.PointerUp when number > 0:
                held[number] = false;
                break;
            case InputKind.Wheel:
                Wheel += happened.Move;
                break;
        }
        if (happened.Kind is InputKind.PointerDown or InputKind.PointerMove or InputKind.PointerUp)
        {
            Mouse = new Vector2(happened.At.X, Window.Height - happened.At.Y);
            MouseMove += new Vector2(happened.Move.X, -happened.Move.Y);
        }
        events.Add(happened);
    }

    internal static void Happen(int id, TouchPhase phase, Vector2 at)
    {
        var place = touches.FindIndex(touch => touch.Id == id);
        var before = place < 0 ? default : touches[place];
        // a quick tap may fall into one frame: it lands in this one and leaves in the next
        if (late.Exists(touch => touch.Id == id) || before.Phase >= TouchPhase.Ended
            || (place >= 0 && before.Phase == TouchPhase.Began && phase >= TouchPhase.Ended))
            late.Add(new Touch(id, phase, at, Vector2.Zero));
        else if (place < 0) touches.Add(new Touch(id, phase, at, Vector2.Zero));
        else
        {
            // a finger that lands in this frame has landed, however far it slid since
            if (before.Phase == TouchPhase.Began && phase == TouchPhase.Moved) phase = TouchPhase.Began;
            touches[place] = before with { Phase = phase, At = at, Move = before.Move + at - before.At };
        }
    }

    /// <summary>Whoever looks away holds nothing any more; what code holds stays held.</summary>
    static void LetGo()
    {
        if (MouseIsFinger)
            foreach (var touch in touches.ToArray())
                if (touch.Phase < TouchPhase.Ended)
                    Happen(touch.Id, TouchPhase.Cancelled, touch.At);
        for (var key = 1; key < KeyCount; key++)
            if (held[key] && !Inject.Holds((Key)key))
                Happen(new InputEvent(key >= (int)Key.Mouse0 && key <= (int)Key.Mouse6 ? InputKind.PointerUp : InputKind.KeyUp, (Key)key,
                    At: new(Mouse.X, Window.Height - Mouse.Y)));
    }
}
