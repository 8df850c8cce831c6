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

/// <summary>On phones: whether trees and stones throw shadows, and whether the ground is painted with all its bumps and seams.</summary>
public sealed class LXPerfScatter : Component
{
    (int Version, int Count) seen;

    protected override void Frame()
    {
        if (Device.Mobile) Surroundings.Scene.Set("_LXGroundCheap", LXPerfLite.ReduceMore ? 1 : 0);
        if (LXTrenchField.Now?.Planting.ShadowScatter is not { } batches || seen == (LXPerfLite.Version, batches.Count)) return;
        seen = (LXPerfLite.Version, batches.Count);
        foreach (var batch in batches)
            if (batch)
                batch.Shadows = LXPerfLite.Reduce ? ShadowMode.Off : ShadowMode.On;
    }
}
