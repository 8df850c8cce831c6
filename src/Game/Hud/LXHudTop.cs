namespace Lorvex;

/// <summary>The bar at the top of the battle screen: points, tickets and the clock.</summary>
public static partial class LXHudTop
{
    /// <summary>The player has a soldier, and nothing hides the bar.</summary>
    public static bool Showing { get; private set; }
}
