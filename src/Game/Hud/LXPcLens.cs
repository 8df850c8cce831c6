namespace Lorvex;

/// <summary>
/// A light lens before the player's eyes, for who wants it: slightly curved edges, darker corners, straight while he aims.
/// </summary>
public sealed class LXPcLens : CameraEffect
{
    const float Bend = 0.32f;
    const float Corners = 0.5f;
    const float StraightensPerSecond = 4;

    static readonly Material glass = (Material)new Material("Hidden/Lorvex/Bodycam").Keep();

    float straight;

    /// <summary>When everything has its place for this frame. Markers ask the same strength, so they stay on their men.</summary>
    internal static void Drive(LXBattle battle)
    {
        if (battle.View is not { } eye || !eye) return;
        // the body camera has a lens of its own
        var wanted = LXPcHud.Pc && LXPcHud.Lens && LXBodycam.LensAmount <= 0 && !LXMap.Open && LXPlaying.Is<LXOnFoot>()
            && battle is { OnFoot.Eyes.First: true, OnFoot.Soldier.Alive: true };
        var lens = wanted ? eye.Node.GetOrAdd<LXPcLens>() : eye.Get<LXPcLens>();
        LXBodycam.PcLensK = 0;
        if (!lens) return;
        lens!.Enabled = wanted;
        if (!wanted) return;
        lens.straight = Smooth.Toward(lens.straight, LXScope.ActiveView || battle.OnFoot.Aims ? 1 : 0,
            StraightensPerSecond * Time.UnscaledDelta);
        LXBodycam.PcLensK = (1 - lens.straight) * Bend;
    }

    protected override void SwitchedOff() => LXBodycam.PcLensK = 0;

    protected override void Apply(Picture from, Picture to)
    {
        glass.Set("_Strength", LXBodycam.PcLensK);
        glass.Set("_Ring", Corners);
        Renderer.Copy(from, to, glass);
    }
}
