namespace Lorvex;

/// <summary>
/// What a drone's pilot reads over its picture. Goggles and tablets come with the drone: their own words are in his side's language.
/// Sizes are hundredths of the screen's height.
/// </summary>
[NoLayoutPass]
public sealed partial class LXDroneHud : Component
{
    /// <summary>From so much static on nothing can be told from it.</summary>
    const float NoSignal = 0.6f;

    static readonly Color white = Color.White.WithAlpha(0.95f);

    static readonly Style lost = new() { Font = LXUiSkin.FontBold, Size = 7, Align = Align.MiddleCenter, Text = Color.White };

    float width;

    protected override void DrawGui()
    {
        if (!LXPiloting.Busy || LXRealism.DeadScreen) return;
        Gui.Depth = -40;
        width = Gui.ScaleTo(100);
        if (LXPiloting.Drone is { Flying: true } drone && drone)
        {
            if (drone.Dji is { } camera) Tablet(drone, camera);
            else if (Gui.Pass == GuiPass.Repaint) Goggles(drone);
            Buttons(drone);
        }
        if (Gui.Pass != GuiPass.Repaint) return;
        if (LXPiloting.EndText is { } end) Band(LXLang.T(end));
        else if (LXPiloting.Static > NoSignal) Band(LXLang.T("NO SIGNAL"));
    }

    void Band(string text)
    {
        Gui.Fill(new Rect(0, 42, width, 16), Color.Black.WithAlpha(0.55f));
        Gui.Label(new Rect(0, 42, width, 16), text, lost);
    }

    static string Own(LXDrone drone, string russian, string ukrainian) => drone.Team == 1 ? russian : ukrainian;

    /// <summary>For fingers; who has keys uses them.</summary>
    static void Buttons(LXDrone drone)
    {
        if (LXTouchControls.Desktop || (drone.Dji == null && !drone.Kind.Fibre)) return;
        using var _ = Gui.Keep();
        Gui.Matrix = Matrix3x2.Identity;
        Slot(-1.05f, -2.5f, LXPiloting.Thermal ? "IR ON" : "IR OFF", LXPiloting.Thermal, LXPiloting.SwitchThermal);
        if (drone.Dji is not { } camera) return;
        const float Step = 15;
        Slot(-1.05f, -3.4f, zooms[BitOperations.Log2((uint)camera.Zoom)], camera.Zoom > 1, camera.CycleZoom);
        Slot(-2.75f, -1.6f, "CAM ▲", false, () => camera.Look(Step, 0));
        Slot(-2.75f, -2.5f, "CAM ▼", false, () => camera.Look(-Step, 0));
    }

    static readonly string[] zooms = ["ZOOM 1x", "ZOOM 2x", "ZOOM 4x", "ZOOM 8x"];

    static readonly Style unseen = new();

    static void Slot(float x, float y, string label, bool on, Action act)
    {
        var room = LXTouchControls.SlotRect(x, y, 0.4f, x < -2 ? 1.4f : 1.9f);
        if (Gui.Pass == GuiPass.Repaint) LXTouchControls.DrawSlot(room, label, on);
        LXTap.Button(room, "", unseen, act);
    }

    /// <summary>A number in its words, written anew only when it reads otherwise, and ten times a second at most.</summary>
    sealed class Reading(string words, float step = 1)
    {
        const double Pause = 0.1;

        float shown = float.NaN;
        double next;
        string text = "";

        public string Of(float value)
        {
            value = MathF.Round(value / step);
            if (value == shown || Time.Unscaled < next && next - Time.Unscaled <= Pause) return text;
            (shown, next) = (value, Time.Unscaled + Pause);
            return text = string.Format(System.Globalization.CultureInfo.InvariantCulture, words, value * step);
        }
    }
}
