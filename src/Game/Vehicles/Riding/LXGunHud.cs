namespace Lorvex;

/// <summary>What a gunner reads: where he aims, what with, and how many rounds are left.</summary>
[NoLayoutPass]
public sealed class LXGunHud : Component
{
    // Parts of a cross 1 long, and how thick it is, on a screen 1080 high.
    const float Size = 32;
    const float Gap = 0.3f;
    const float Thick = 3;

    static readonly Color ink = new(1, 0.95f, 0.75f, 0.95f), edge = Color.Black.WithAlpha(0.6f);

    static readonly Style name = new() { Font = LXUiSkin.FontBold, Size = 28, Align = Align.MiddleCenter,
        Text = new(0.95f, 0.92f, 0.75f), Outline = Color.Black.WithAlpha(0.8f) };

    protected override void DrawGui()
    {
        if (Gui.Pass != GuiPass.Repaint || LXPlaying.Now is not LXRiding riding || !LXRiding.Gunner || LXRealism.DeadScreen) return;
        Gui.Depth = -5;
        var width = Gui.ScaleTo(1080);
        if (riding.Crosshair) Cross(new(width / 2, 540));
        Rounds(LXNet.MyVehicle!, width / 2);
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

    /// <summary>Below the cross: the gun, and its belt as a line that gets shorter, or that fills while it is changed.</summary>
    void Rounds(LXCar car, float middle)
    {
        const float Top = 670;
        const float Wide = 220;
        var gun = car.Turret!;
        var kind = car.Kind;
        if (shown != (kind, gun.Ammo, gun.Reloading))
        {
            shown = (kind, gun.Ammo, gun.Reloading);
            text = $"{kind.Gun!.Name}   {(gun.Reloading || gun.Ammo == 0 ? LXLang.T("RELOADING") : gun.Ammo)}";
        }
        Gui.Label(new Rect(middle - 400, Top, 800, 43), text, name);
        var line = Rect.Around(new(middle, Top + 48), Wide, 4);
        Gui.Fill(line, edge);
        Gui.Fill(line with { Width = Wide * (gun.Reloading ? gun.ReloadProgress : (float)gun.Ammo / kind.Magazine) },
            gun.Reloading ? LXUiSkin.Accent : ink);
    }

    (LXVehKind? Kind, int Rounds, bool Reloading) shown;
    string text = "";
}
