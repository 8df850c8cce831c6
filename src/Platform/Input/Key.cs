namespace Lorvex.Platform;

/// <summary>
/// Keys and buttons; letters and signs are places on the keyboard, named as on a US one. The numbers stand in players'
/// preferences: they never change.
/// </summary>
public enum Key
{
    None = 0,
    Backspace = 8, Tab = 9, Return = 13, Escape = 27, Space = 32, Quote = 39, Comma = 44, Minus = 45, Period = 46, Slash = 47,
    Digit0 = 48, Digit1, Digit2, Digit3, Digit4, Digit5, Digit6, Digit7, Digit8, Digit9,
    Semicolon = 59, Equals = 61, LeftBracket = 91, Backslash = 92, RightBracket = 93, Backquote = 96,
    A = 97, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
    Delete = 127,
    Keypad0 = 256, Keypad1, Keypad2, Keypad3, Keypad4, Keypad5, Keypad6, Keypad7, Keypad8, Keypad9,
    KeypadPeriod = 266, KeypadDivide, KeypadMultiply, KeypadMinus, KeypadPlus, KeypadEnter, KeypadEquals,
    Up = 273, Down, Right, Left, Insert, Home, End, PageUp = 280, PageDown,
    F1 = 282, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12, F13, F14, F15,
    CapsLock = 301, RightShift = 303, LeftShift, RightControl, LeftControl, RightAlt, LeftAlt,
    Mouse0 = 323, Mouse1, Mouse2, Mouse3, Mouse4, Mouse5, Mouse6,
    Joystick0 = 330, Joystick19 = 349,
}

/// <summary>Names of keys for players to see.</summary>
public static class Keys
{
    static readonly string?[] names = new string?[Input.KeyCount];

    /// <summary>As it stands on the player's keyboard, in his layout.</summary>
    public static string Name(Key key) => names[(int)key] ??= Printed(key);

    /// <summary>He has chosen another layout.</summary>
    internal static void ForgetNames() => Array.Clear(names);

    static string Printed(Key key) => key switch
    {
        >= Key.Digit0 and <= Key.Digit9 => ((char)key).ToString(),
        > Key.Space and < Key.Delete => Input.PrintedAt(key) is { Length: > 0 } printed ? printed
            : char.ToUpperInvariant((char)key).ToString(),
        >= Key.Mouse0 and <= Key.Mouse6 => $"Mouse {key - Key.Mouse0 + 1}",
        >= Key.Joystick0 and <= Key.Joystick19 => $"Button {key - Key.Joystick0}",
        _ => Spaced(key.ToString()),
    };

    static string Spaced(string name) => string.Concat(name.Select((letter, i) => i > 0 && char.IsUpper(letter)
        && char.IsLower(name[i - 1]) ? $" {letter}" : $"{letter}"));
}
