namespace Lorvex;

/// <summary>What a gunner reads while he isn't at his sight: where he aims, and what with.</summary>
[NoLayoutPass]
public sealed class LXGunHud : Component
{
    // Parts of a cross 1 long, and how thick it is, on a screen 1080 high.
    const float Size = 32;
    const float Gap = 0.3f;
    const float Thick = 3;

    static readonly Color ink = new(1, 0.95f, 0.75f, 0.95f), edge = Color.Black.WithAlpha(0.6f);

    static readonly Style name = new() { Font = LXUiSkin.FontBold, Size = 28, Align = Align.MiddleCenter,
        Text = new(0.95f, 0.92f, 0.75f), Outline = Color.Black.WithAlpha(0.8f), Fits = true };

    static readonly LXLine gun = new();

    protected override void DrawGui()
    {
        if (Gui.Pass != GuiPass.Repaint || LXPlaying.Now is not LXRiding { Crosshair: true } || !LXPlaying.Has(LXReadouts.Battle)) return;
        Gui.Depth = LXDepth.Sights;
        var width = Gui.ScaleTo(1080);
        Cross(new(width / 2, 540));
        gun.Write(691, LXNet.MyVehicle!.Kind.Gun!.Name, name);
    }

    static void Cross(Vector2 middle)
    {
        foreach (var (color, grown) in ((Color, float)[])[(edge, 2), (ink, 0)])
            foreach (var way in (ReadOnlySpan<Vector2>)[new(-1, 0), new(1, 0), new(0, -1), new(0, 1)])
            {
                var length = Size * (1 - Gap);
                var arm = new Vector2(way.X != 0 ? length : Thick, way.Y != 0 ? length : Thick) + new Vector2(grown);
                Gui.Fill(Rect.Around(middle + way * (Size * (1 + Gap) / 2), arm.X, arm.Y), color);
            }
    }
}
