namespace Lorvex.Platform;

/// <summary>The ears. There is one that hears: the oldest that is on; without any, the main camera's place is taken.</summary>
public sealed class Listener : Component
{
    /// <summary>Of everything, 0 to 1.</summary>
    public static float Volume { get; set; } = 1;

    /// <summary>All sources stand still, but for those that ignore it.</summary>
    public static bool Paused { get; set; }
}
