using Silk.NET.OpenGL;

namespace Lorvex.Platform;

/// <summary>Draws what the cameras see.</summary>
public static class Renderer
{
    /// <summary>All cameras by depth, once a frame.</summary>
    internal static void DrawFrame()
    {
        Window.GL.ClearColor(0.35f, 0.38f, 0.4f, 1);
        Window.GL.Clear(ClearBufferMask.ColorBufferBit);
    }
}
