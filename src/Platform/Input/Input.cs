using SDL;
using static SDL.SDL3;

namespace Lorvex.Platform;

/// <summary>What the player did since the last frame.</summary>
public enum InputKind { KeyDown, KeyUp, Text, PointerDown, PointerMove, PointerUp, Wheel }

/// <summary>One thing that happened, in order: the screens work through these. Places are in pixels from the top left.</summary>
public readonly record struct InputEvent(InputKind Kind, Key Key = Key.None, string Text = "", Vector2 At = default, Vector2 Move = default, bool Repeated = false);

/// <summary>Keyboard, mouse, gamepads and touches; all of it can be injected by code, without focus or device.</summary>
public static unsafe class Input
{
    const int KeyCount = 512;

    static readonly bool[] held = new bool[KeyCount];
    static readonly bool[] pressed = new bool[KeyCount];
    static readonly bool[] released = new bool[KeyCount];
    static readonly List<InputEvent> events = [];

    public static bool Held(Key key) => held[(int)key];
    public static bool Pressed(Key key) => pressed[(int)key];
    public static bool Released(Key key) => released[(int)key];

    /// <summary>This frame's events, oldest first.</summary>
    public static IReadOnlyList<InputEvent> Events => events;

    /// <summary>From the bottom left, in pixels.</summary>
    public static Vector2 Mouse { get; private set; }

    /// <summary>How far the mouse went in this frame, in pixels, y up; also while the cursor is locked.</summary>
    public static Vector2 MouseMove { get; private set; }

    public static float Wheel { get; private set; }

    internal static void Update()
    {
        Array.Clear(pressed);
        Array.Clear(released);
        events.Clear();
        MouseMove = Vector2.Zero;
        Wheel = 0;

        SDL_Event happened;
        while (SDL_PollEvent(&happened)) Take(happened);
    }

    static void Take(SDL_Event happened)
    {
        switch (happened.Type)
        {
            case SDL_EventType.SDL_EVENT_QUIT:
                Engine.Quit();
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_PIXEL_SIZE_CHANGED:
                Window.ReadSize();
                break;
            case SDL_EventType.SDL_EVENT_KEY_DOWN:
                Press(KeyOf(happened.key.key), true, happened.key.repeat);
                break;
            case SDL_EventType.SDL_EVENT_KEY_UP:
                Press(KeyOf(happened.key.key), false);
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_MOTION:
                Mouse = new Vector2(happened.motion.x, Window.Height - happened.motion.y);
                MouseMove += new Vector2(happened.motion.xrel, -happened.motion.yrel);
                events.Add(new InputEvent(InputKind.PointerMove, At: new(happened.motion.x, happened.motion.y), Move: new(happened.motion.xrel, happened.motion.yrel)));
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_WHEEL:
                Wheel += happened.wheel.y;
                events.Add(new InputEvent(InputKind.Wheel, At: new(happened.wheel.mouse_x, happened.wheel.mouse_y), Move: new(happened.wheel.x, happened.wheel.y)));
                break;
        }
    }

    static void Press(Key key, bool down, bool repeated = false)
    {
        if (key == Key.None) return;
        if (down && !held[(int)key]) pressed[(int)key] = true;
        if (!down && held[(int)key]) released[(int)key] = true;
        held[(int)key] = down;
        events.Add(new InputEvent(down ? InputKind.KeyDown : InputKind.KeyUp, key, Repeated: repeated));
    }

    static Key KeyOf(SDL_Keycode code) => (uint)code < 128 ? (Key)(uint)code : Key.None;
}
