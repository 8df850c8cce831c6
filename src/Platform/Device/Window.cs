using SDL;
using Silk.NET.OpenGL;
using static SDL.SDL3;

namespace Lorvex.Platform;

/// <summary>
/// The window and its OpenGL context. The renderer draws into pictures of its own and shows the finished one here, so
/// everything works the same with a hidden window or, with <c>-offscreen</c>, with no display at all.
/// </summary>
public static unsafe class Window
{
    static SDL_Window* window;
    static SDL_GLContextState* context;

    internal static GL GL { get; private set; } = null!;

    /// <summary>In pixels.</summary>
    public static int Width { get; private set; }

    public static int Height { get; private set; }
    public static bool Focused { get; internal set; } = true;

    internal static SDL_Window* Handle => window;

    internal static void Open()
    {
        if (Switches.Has("-offscreen")) SDL_SetHint(SDL_HINT_VIDEO_DRIVER, "offscreen"u8);
        if (!SDL_Init(SDL_InitFlags.SDL_INIT_VIDEO | SDL_InitFlags.SDL_INIT_GAMEPAD))
            throw new InvalidOperationException($"No display: {SDL_GetError()}. Start with -offscreen to draw without one, with -headless not to draw at all.");

        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MAJOR_VERSION, 4);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MINOR_VERSION, 1);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_PROFILE_MASK, (int)SDL_GLProfile.SDL_GL_CONTEXT_PROFILE_CORE);
        // all depth lives in the renderer's own pictures
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_DEPTH_SIZE, 0);

        var size = (Switches.Text("-lxsize") ?? "1280x720").Split('x');
        window = SDL_CreateWindow("Lorvex"u8, int.Parse(size[0]), int.Parse(size[1]),
            SDL_WindowFlags.SDL_WINDOW_OPENGL | SDL_WindowFlags.SDL_WINDOW_RESIZABLE | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY);
        if (window == null) throw new InvalidOperationException($"No window: {SDL_GetError()}");
        context = SDL_GL_CreateContext(window);
        if (context == null) throw new InvalidOperationException($"OpenGL 4.1 is needed: {SDL_GetError()}");
        GL = GL.GetApi(name => SDL_GL_GetProcAddress(name));
        ReadSize();
    }

    internal static void ReadSize()
    {
        int width, height;
        SDL_GetWindowSizeInPixels(window, &width, &height);
        (Width, Height) = (Math.Max(width, 1), Math.Max(height, 1));
    }

    public static void Resize(int width, int height)
    {
        SDL_SetWindowSize(window, width, height);
        ReadSize();
    }

    internal static void Show() => SDL_GL_SwapWindow(window);

    internal static void Close()
    {
        if (window == null) return;
        SDL_GL_DestroyContext(context);
        SDL_DestroyWindow(window);
        SDL_Quit();
        window = null;
    }
}
