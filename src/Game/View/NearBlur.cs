namespace Lorvex;

/// <summary>An eye at the sights doesn't see sharply what is nearer: a rifle's cover doesn't draw it away from the target.</summary>
[Order(LXOrder.NearBlur)]
sealed class NearBlur : CameraEffect
{
    static Material? glass;

    float focus, amount;

    /// <summary>For this frame.</summary>
    /// <param name="metres">From the eye to what it looks at.</param>
    /// <param name="share">0..1: how far he aims.</param>
    public static void Look(Camera eye, float metres, float share)
    {
        // it needs to know how far things are, which is known where corners are dark
        var wanted = share > 0 && Quality.DarkCorners && !Device.Mobile;
        if ((wanted ? eye.Node.GetOrAdd<NearBlur>() : eye.Node.Get<NearBlur>()) is not { } blur) return;
        blur.focus = metres;
        blur.amount = share;
        blur.Enabled = wanted;
    }

    protected override void Apply(Picture from, Picture to)
    {
        if (!glass) glass = (Material)new Material("Hidden/Lorvex/Near").Keep();
        glass.Set("_Focus", focus);
        glass.Set("_Amount", amount);
        Renderer.Copy(from, to, glass);
    }
}
