namespace Lorvex.Platform;

/// <summary>The immediate-mode screens: every component with <see cref="Component.DrawGui"/> is called per event.</summary>
public static class Gui
{
    /// <summary>All passes of one frame, then the drawing.</summary>
    internal static void DrawFrame() { }
}
