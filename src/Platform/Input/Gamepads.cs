using SDL;
using static SDL.SDL3;

namespace Lorvex.Platform;

public enum PadButton { South, East, West, North, LeftShoulder, RightShoulder, Select, Start, LeftStick, RightStick }

/// <summary>A gamepad as its last frame left it. Sticks have y up; triggers go from 0 to 1.</summary>
public sealed class Gamepad
{
    public string Name { get; init; } = "";
    public Vector2 LeftStick, RightStick, DPad;
    public float LeftTrigger, RightTrigger;

    /// <summary>Turning speed in radians a second, where the device can tell.</summary>
    public Vector3? Gyroscope;

    /// <summary>For devices that code plays: nobody knows what its axes and buttons are for.</summary>
    public bool Unknown { get; init; }

    internal const int MostAxes = 20;

    /// <summary>Axes 1 to 20 as such a device tells them.</summary>
    public readonly float[] RawAxes = new float[MostAxes];

    const int Buttons = (int)PadButton.RightStick + 1;

    internal readonly bool[] Now = new bool[Buttons];
    internal readonly bool[] Before = new bool[Buttons];
    readonly bool[] played = new bool[Buttons];

    public bool Held(PadButton button) => Now[(int)button];
    public bool Pressed(PadButton button) => Now[(int)button] && !Before[(int)button];

    /// <summary>For devices that code plays: from the next frame on.</summary>
    public void Set(PadButton button, bool down) => played[(int)button] = down;

    internal void Play()
    {
        Now.CopyTo(Before, 0);
        played.CopyTo(Now, 0);
    }
}

/// <summary>Gamepads and joysticks, plugged in and out while we run.</summary>
public static unsafe class Gamepads
{
    sealed class Plugged
    {
        public SDL_JoystickID Id;
        public SDL_Joystick* Joystick;
        public SDL_Gamepad* Device;
        public Gamepad? Pad;
        public string Name = "";
    }

    static readonly List<Plugged> plugged = [];

    /// <summary>A gamepad played by code: while it is set it is the current one.</summary>
    public static Gamepad? Injected { get; set; }

    /// <summary>Beside a gamepad nobody plays with his wheel.</summary>
    static Plugged? First => plugged.Find(static one => one.Pad != null) ?? (plugged.Count > 0 ? plugged[0] : null);

    /// <summary>The first gamepad there is.</summary>
    public static Gamepad? Current => Injected is { } played ? played.Unknown ? null : played : First?.Pad;

    /// <summary>Something with sticks and buttons is there, gamepad or not.</summary>
    public static bool Any => Injected != null || plugged.Count > 0;

    /// <summary>The cross, x to the right and y up: of a joystick that nobody knows it lies where most have it.</summary>
    public static Vector2 Cross => Current?.DPad ?? new(RawAxis(5), -RawAxis(6));

    /// <summary>The lower button was pressed just now.</summary>
    internal static bool Confirms => Current?.Pressed(PadButton.South) ?? Input.Pressed(Key.Joystick0);

    internal static void Plug(SDL_JoystickID id)
    {
        var one = new Plugged { Id = id, Joystick = SDL_OpenJoystick(id) };
        one.Name = SDL_GetJoystickName(one.Joystick) ?? "";
        if (SDL_IsGamepad(id))
        {
            one.Device = SDL_OpenGamepad(id);
            one.Pad = new Gamepad { Name = one.Name };
            SDL_SetGamepadSensorEnabled(one.Device, SDL_SensorType.SDL_SENSOR_GYRO, true);
        }
        plugged.Add(one);
        Log.Info($"plugged in: {one.Name}");
    }

    internal static void Unplug(SDL_JoystickID id)
    {
        foreach (var one in plugged.FindAll(one => one.Id == id))
        {
            if (one.Device != null) SDL_CloseGamepad(one.Device);
            SDL_CloseJoystick(one.Joystick);
            plugged.Remove(one);
        }
        // nobody is left to let go of them
        for (var key = Key.Joystick0; key <= Key.Joystick19; key++)
            if (Input.Held(key))
                Input.Happen(new InputEvent(InputKind.KeyUp, key));
    }

    /// <summary>Axis 1 to 20 of the first gamepad, or else of the first joystick, -1..1, as the device tells it.</summary>
    public static float RawAxis(int number)
    {
        if (number is < 1 or > Gamepad.MostAxes) return 0;
        if (Injected is { } played) return played.RawAxes[number - 1];
        var joystick = First is { } one ? one.Joystick : null;
        return joystick != null && number <= SDL_GetNumJoystickAxes(joystick)
            ? SDL_GetJoystickAxis(joystick, number - 1) / 32767f : 0;
    }

    internal static void Update()
    {
        foreach (var one in plugged)
            if (one.Pad != null)
                Read(one.Pad, one.Device);

        // raw buttons count as keys too
        if (First is not { } first) return;
        var joystick = first.Joystick;
        for (var button = 0; button <= Math.Min(Key.Joystick19 - Key.Joystick0, SDL_GetNumJoystickButtons(joystick) - 1); button++)
        {
            var key = Key.Joystick0 + button;
            var down = (bool)SDL_GetJoystickButton(joystick, button);
            if (down != Input.Held(key)) Input.Happen(new InputEvent(down ? InputKind.KeyDown : InputKind.KeyUp, key));
        }
    }

    static readonly SDL_GamepadButton[] buttons =
    [
        SDL_GamepadButton.SDL_GAMEPAD_BUTTON_SOUTH, SDL_GamepadButton.SDL_GAMEPAD_BUTTON_EAST, SDL_GamepadButton.SDL_GAMEPAD_BUTTON_WEST,
        SDL_GamepadButton.SDL_GAMEPAD_BUTTON_NORTH, SDL_GamepadButton.SDL_GAMEPAD_BUTTON_LEFT_SHOULDER,
            SDL_GamepadButton.SDL_GAMEPAD_BUTTON_RIGHT_SHOULDER,
        SDL_GamepadButton.SDL_GAMEPAD_BUTTON_BACK, SDL_GamepadButton.SDL_GAMEPAD_BUTTON_START,
        SDL_GamepadButton.SDL_GAMEPAD_BUTTON_LEFT_STICK, SDL_GamepadButton.SDL_GAMEPAD_BUTTON_RIGHT_STICK,
    ];

    static void Read(Gamepad pad, SDL_Gamepad* device)
    {
        float Axis(SDL_GamepadAxis axis) => SDL_GetGamepadAxis(device, axis) / 32767f;
        float Button(SDL_GamepadButton button) => SDL_GetGamepadButton(device, button) ? 1 : 0;

        pad.LeftStick = new(Axis(SDL_GamepadAxis.SDL_GAMEPAD_AXIS_LEFTX), -Axis(SDL_GamepadAxis.SDL_GAMEPAD_AXIS_LEFTY));
        pad.RightStick = new(Axis(SDL_GamepadAxis.SDL_GAMEPAD_AXIS_RIGHTX), -Axis(SDL_GamepadAxis.SDL_GAMEPAD_AXIS_RIGHTY));
        pad.LeftTrigger = Axis(SDL_GamepadAxis.SDL_GAMEPAD_AXIS_LEFT_TRIGGER);
        pad.RightTrigger = Axis(SDL_GamepadAxis.SDL_GAMEPAD_AXIS_RIGHT_TRIGGER);
        pad.DPad = new(Button(SDL_GamepadButton.SDL_GAMEPAD_BUTTON_DPAD_RIGHT) - Button(SDL_GamepadButton.SDL_GAMEPAD_BUTTON_DPAD_LEFT),
            Button(SDL_GamepadButton.SDL_GAMEPAD_BUTTON_DPAD_UP) - Button(SDL_GamepadButton.SDL_GAMEPAD_BUTTON_DPAD_DOWN));
        pad.Now.CopyTo(pad.Before, 0);
        for (var i = 0; i < buttons.Length; i++) pad.Now[i] = SDL_GetGamepadButton(device, buttons[i]);

        var turning = stackalloc float[3];
        if (SDL_GetGamepadSensorData(device, SDL_SensorType.SDL_SENSOR_GYRO, turning, 3)) pad.Gyroscope =
            new Vector3(turning[0], turning[1], turning[2]);
    }
}
