namespace Lorvex;

/// <summary>What a gunner reads: where he aims, and what with.</summary>
[NoLayoutPass]
public sealed class LXGunHud : Component
{
    /// <summary>Parts of a cross 1 long, and how thick it is, on a screen 1080 high.</summary>
    const float Size = 32, Gap = 0.3f, Thick = 3;

    static readonly Color ink = new(1, 0.95f, 0.75f, 0.95f), edge = Color.Black.WithAlpha(0.6f);

    static readonly Style name = new() { Font = LXUiSkin.FontBold, Size = 28, Align = Align.MiddleCenter,
        Text = new(0.95f, 0.92f, 0.75f), Shadow = Color.Black.WithAlpha(0.7f), ShadowShift = new(2, 2) };

    protected override void DrawGui()
    {
        if (Gui.Pass != GuiPass.Repaint || LXPlaying.Now is not LXRiding { Crosshair: true } || LXRealism.DeadScreen) return;
        Gui.Depth = -5;
        var width = Gui.ScaleTo(1080);
        var middle = new Vector2(width / 2, 540);
        foreach (var (color, grown) in ((Color, float)[])[(edge, 2), (ink, 0)])
            foreach (var way in (ReadOnlySpan<Vector2>)[new(-1, 0), new(1, 0), new(0, -1), new(0, 1)])
            {
                var long_ = Size * (1 - Gap);
                var arm = new Vector2(way.X != 0 ? long_ : Thick, way.Y != 0 ? long_ : Thick) + new Vector2(grown);
                Gui.Fill(Rect.Around(middle + way * (Size * (1 + Gap) / 2), arm.X, arm.Y), color);
            }
        Gui.Label(new Rect(0, 670, width, 43), LXNet.MyVehicle!.Kind.Gun!.Name, name);
    }
}
