using Lorvex.Art;

namespace Lorvex.App;

/// <summary>Brings models, pictures and sounds up to date before the game begins. Whoever has to wait sees how long.</summary>
[NoLayoutPass]
sealed class Preparation : Component
{
    static readonly Style
        title = new() { Font = LXUiSkin.FontBold, Size = 30, Align = Align.MiddleCenter },
        about = new() { Font = LXUiSkin.Font, Size = 22, Align = Align.MiddleCenter, Text = LXUiSkin.Muted };

    /// <summary>Nothing to do takes less: then there is nothing to see either.</summary>
    const float QuietSeconds = 0.7f;

    readonly double began = Time.Real;
    float done;
    volatile bool enough;

    /// <summary>False when the player closed the window meanwhile.</summary>
    public static bool Run()
    {
        if (Engine.Headless)
        {
            // where nothing can be written the game begins with what is there
            Guard.Call(() => Workshop.Update(), "art");
            return true;
        }
        var screen = new Node("Preparation").Add<Preparation>();
        // the processor has better things to do than to draw
        var cap = Time.FrameCap;
        Time.FrameCap = 30;
        var work = Task.Run(() => Guard.Call(() => Workshop.Update(() => screen.enough = true, (share, _) =>
            screen.done = MathF.Max(share, screen.done)), "art"));
        while (!screen.enough && !work.IsCompleted && !Engine.Ended) Engine.RunFrame();
        Time.FrameCap = cap;
        screen.Node.Destroy();
        if (screen.done > 0) Scenes.Loaded += GiveBack;
        return !Engine.Ended;
    }

    /// <summary>
    /// What was made belongs to the first scene: once another has taken its place, gigabytes can go that the game would keep
    /// for nothing.
    /// </summary>
    static void GiveBack(string scene)
    {
        if (scene == LXScenes.BootScene || !Resources.Complete) return;
        Scenes.Loaded -= GiveBack;
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive);
    }

    protected override void DrawGui()
    {
        var waited = (float)(Time.Real - began);
        if (Gui.Pass != GuiPass.Repaint || waited < QuietSeconds) return;
        var width = Gui.ScaleTo(1080);
        Gui.Fill(new Rect(0, 0, width, 1080), LXUiSkin.Bg.WithAlpha(1));
        Gui.Label(new Rect(0, 440, width, 50), "L O R V E X", title);
        Gui.Label(new Rect(0, 500, width, 40), LXLang.T("Getting the front ready. This happens once."), about);
        var bar = new Rect(width * 0.3f, 570, width * 0.4f, 6);
        Gui.Fill(bar, Color.White.WithAlpha(0.12f));
        // the long ones come first: until one is done, the bar goes by experience
        Gui.Fill(bar with { Width = bar.Width * MathF.Max(done, 0.8f * (1 - MathF.Exp(-waited / 60))) }, LXUiSkin.Accent);
    }
}
