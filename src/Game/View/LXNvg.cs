namespace Lorvex;

/// <summary>
/// The player's night-vision goggles. While he has them before his eyes, he sees the little light there is many times over, also
/// through his sights.
/// </summary>
public sealed class LXNvg : Component
{
    // What the shader for other eyes shows, unless a camera has its own: warmth, or amplified light.
    const float Warmth = 0;
    const float AmplifiedLight = 2;

    sealed class Memory
    {
        public bool Lowered;
    }

    static Memory Now => Scenes.Own<Memory>();

    /// <summary>He looks through them.</summary>
    public static bool Lowered => Now.Lowered;

    Camera? eye;

    protected override void Frame()
    {
        var looks = LXPlaying.Now is LXOnFoot or LXRiding;
        // whoever looks at his tablet or his telephone doesn't look through them, and finds them before his eyes again
        var stays = looks || LXPlaying.Now is LXPiloting or LXPhoning;
        var now = Now;
        if (!stays || LXBattle.Instance is not { OnFoot.Soldier: { Alive: true } me } || !me) now.Lowered = false;
        else if (looks && LXActions.NightVision.Pressed) Switch();
        looks = looks && now.Lowered;
        if (LXBattle.Instance?.OnFoot.Soldier is { } wearer && wearer) LXSkin.LowerGoggles(wearer, now.Lowered);
        // each frame: no battle may begin with the last one's colours
        Surroundings.Scene.Set("_LXPalette", looks ? AmplifiedLight : Warmth);
        LookThrough(looks ? Camera.Main : null);
    }

    static void Switch()
    {
        var owned = LXCatalog.Owns("g:nvg");
        var now = Now;
        now.Lowered = owned && !now.Lowered;
        LXBattle.Instance!.Notice?.Invoke(LXLang.T(!owned ? "Buy night vision goggles in the Armory (1000 BRV)"
            : now.Lowered ? "Night vision on" : "Night vision off"));
    }

    void LookThrough(Camera? now)
    {
        if (now == eye) return;
        if (eye)
        {
            eye!.Replacement = null;
            eye.Get<Tube>()?.Destroy();
        }
        eye = now;
        if (!now) return;
        now!.Replacement = Shader.Find("Hidden/Lorvex/Thermal");
        now.Node.Add<Tube>();
    }

    /// <summary>Green, and never quite still.</summary>
    sealed class Tube : CameraEffect
    {
        static readonly Material glass = (Material)new Material("Hidden/Lorvex/NVG").Keep();

        protected override void Apply(Picture from, Picture to)
        {
            glass.Set("_Seed", (float)(Time.Unscaled * 37.1 % 100));
            Renderer.Copy(from, to, glass);
        }
    }
}
