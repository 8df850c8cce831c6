namespace Lorvex;

/// <summary>A round in which nobody comes back.</summary>
public static partial class LXOneLife
{
    public static bool Mode;
}
