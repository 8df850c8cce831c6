using static SDL.SDL3;

namespace Lorvex.Platform;

/// <summary>The mouse pointer: free or held for looking around, shown or not.</summary>
public static unsafe class Cursor
{
    /// <summary>Held by the game: only its movement counts. It is held again by itself when the focus comes back.</summary>
    public static bool Locked
    {
        get => locked;
        set
        {
            locked = value;
            Apply();
        }
    }

    static bool locked;

    public static bool Visible
    {
        get => visible;
        set
        {
            visible = value;
            Apply();
        }
    }

    static bool visible = true;

    internal static void Apply()
    {
        if (Engine.Headless || Window.Handle == null) return;
        SDL_SetWindowRelativeMouseMode(Window.Handle, locked && Window.Focused);
        if (visible) SDL_ShowCursor();
        else SDL_HideCursor();
    }
}
