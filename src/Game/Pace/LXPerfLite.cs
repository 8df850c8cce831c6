namespace Lorvex;

/// <summary>For effects that save only on phones: everywhere else the answer is always "all of it".</summary>
public static class LXPerfLite
{
    public static int Tier => Device.Mobile ? LXPerfMode.Tier : 3;
    public static bool Boost => Device.Mobile && LXPerfMode.Boost;

    /// <summary>Save a little, or all that can be saved.</summary>
    public static bool Reduce => Device.Mobile && (Tier < 2 || Boost || LXPotato.On);

    public static bool ReduceMore => Device.Mobile && (Tier == 0 || Boost || LXPotato.On);

    /// <summary>Another one: something has changed.</summary>
    public static int Version { get; internal set; }
}
