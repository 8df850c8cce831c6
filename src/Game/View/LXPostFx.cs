namespace Lorvex;

/// <summary>Glow around what is bright, more contrast, darker corners: for machines that have time for it.</summary>
public sealed class LXPostFx : CameraEffect
{
    static Material? glass;

    /// <summary>"lx.postfx" 0 forbids it, whatever the tier says.</summary>
    public static bool Wanted => !Engine.Headless && !Device.Mobile && LXPerfMode.PostWanted && Prefs.GetInt("lx.postfx", 1) != 0;

    /// <summary>Gives the player's eye the effect, and takes it away.</summary>
    public sealed class Watcher : Component
    {
        protected override void Frame()
        {
            if (Camera.Main is not { } eye) return;
            var effect = eye.Node.Get<LXPostFx>();
            if (effect) effect.Enabled = Wanted;
            else if (Wanted) eye.Node.Add<LXPostFx>();
        }
    }

    protected override void Apply(Picture from, Picture to)
    {
        if (!glass) glass = (Material)new Material("Hidden/Lorvex/Post").Keep();
        // the glow is soft: a quarter and an eighth of the pixels are enough for it
        var bright = Picture.Borrow(from.Width / 4, from.Height / 4);
        var soft = Picture.Borrow(from.Width / 8, from.Height / 8);
        var glow = Picture.Borrow(from.Width / 4, from.Height / 4);
        glass.Set("_Bloom", (Texture?)null);
        Renderer.Copy(from, bright, glass, 0);
        Renderer.Copy(bright, soft, glass, 1);
        Renderer.Copy(soft, glow, glass, 1);
        glass.Set("_Bloom", glow);
        Renderer.Copy(from, to, glass, 2);
        bright.Return();
        soft.Return();
        glow.Return();
    }
}
