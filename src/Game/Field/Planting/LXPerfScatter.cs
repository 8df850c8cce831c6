namespace Lorvex;

/// <summary>
/// What grows and lies about on a slow machine: small things only near the eye, no shadows of trees and stones on phones, and their ground
/// without all its bumps and seams.
/// </summary>
public sealed class LXPerfScatter : Component
{
    /// <summary>Metres within which small things are seen there.</summary>
    const float NearDist = 35;

    (int Version, int Count) seen;

    protected override void Frame()
    {
        if (Device.Mobile) Surroundings.Scene.Set("_LXGroundCheap", LXPerfLite.ReduceMore ? 1 : 0);
        // while it is planted others write these lists
        if (LXTrenchField.Now is not { Active: true, Planting: var planting })
        {
            seen = default;
            return;
        }
        foreach (var batch in planting.NearScatter)
            if (batch)
                batch.SeenWithin = LXPotato.On ? NearDist : 0;

        var batches = planting.ShadowScatter;
        if (seen == (LXPerfLite.Version, batches.Count)) return;
        seen = (LXPerfLite.Version, batches.Count);
        foreach (var batch in batches)
            if (batch)
                batch.Shadows = LXPerfLite.Reduce ? ShadowMode.Off : ShadowMode.On;
    }
}
