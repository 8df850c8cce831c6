namespace Lorvex;

/// <summary>The tablet with the map of the battlefield.</summary>
public static partial class LXMap
{
    /// <summary>It covers the screen.</summary>
    public static bool Open { get; private set; }
}
