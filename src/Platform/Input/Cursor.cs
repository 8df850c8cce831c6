using SDL;
using static SDL.SDL3;

namespace Lorvex.Platform;

/// <summary>The mouse pointer: free or held for looking around, shown or not, with a picture of our own.</summary>
public static unsafe class Cursor
{
    static SDL_Cursor* picture;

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

    /// <summary>None brings back the system's arrow. The hot spot is in pixels from the picture's top left.</summary>
    public static void SetPicture(Texture? texture, Vector2 hotSpot = default)
    {
        if (Engine.Headless) return;
        var old = picture;
        picture = null;
        if (texture)
        {
            var rows = texture.TopDownPixels();
            fixed (byte* pixels = rows)
            {
                var surface = SDL_CreateSurfaceFrom(texture.Width, texture.Height, SDL_PixelFormat.SDL_PIXELFORMAT_ABGR8888,
                    (nint)pixels, texture.Width * 4);
                picture = SDL_CreateColorCursor(surface, (int)hotSpot.X, (int)hotSpot.Y);
                SDL_DestroySurface(surface);
            }
        }
        SDL_SetCursor(picture);
        if (old != null) SDL_DestroyCursor(old);
    }

    internal static void Apply()
    {
        if (Engine.Headless || Window.Handle == null) return;
        SDL_SetWindowRelativeMouseMode(Window.Handle, locked && Window.Focused);
        if (visible) SDL_ShowCursor();
        else SDL_HideCursor();
    }
}
