namespace Lorvex;

/// <summary>How much this machine is asked to show.</summary>
public static class LXPerfMode
{
    /// <summary>0 low, 1 medium, 2 high, 3 ultra.</summary>
    public static int Tier => LXPrefs.Quality >= 0 ? Math.Min(LXPrefs.Quality, 3) : Device.Mobile ? 1 : 3;

    public static int Level => Math.Min(Tier, 2);

    /// <summary>The player wants frames more than looks.</summary>
    public static bool Boost;

    /// <summary>0.2..1: share of smoke, sparks and rain.</summary>
    public static float EffectsScale = 1;
}
