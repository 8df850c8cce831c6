namespace Lorvex;

/// <summary>
/// Trees that stand far away are drawn as pictures. While somebody looks at the menu or walks about at home, those are taken that the
/// first battle needs: he won't wait for them then.
/// </summary>
public sealed class LXFarTrees : Component
{
    /// <summary>Of a frame's time: a slow machine takes seconds for all of them, and nobody shall feel it.</summary>
    const float Share = 0.15f;

    protected override void Frame()
    {
        if (LXLoader.Busy || (LXNet.InBattle && !LXScene.Bunker)) return;
        for (var until = Time.Real + Share * Time.UnscaledDelta; Renderer.PrepareAhead() && Time.Real < until;) { }
    }
}
