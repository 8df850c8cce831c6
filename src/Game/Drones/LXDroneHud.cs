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
        if (!LXPiloting.Busy)
        {
            JammerButton();
            return;
        }
        Gui.Depth = LXDepth.Tablet;
        LXTablet.DrawFrame();
        if (LXPcHud.KeyHints && LXPcHud.Pc) Keys();
        if (Gui.Pass == GuiPass.Repaint) Display();
        if (LXPiloting.Drone is { Flying: true } flown && flown) Buttons(flown);
    }

    /// <summary>On the tablet's screen.</summary>
    void Display()
    {
        using var _ = Gui.Keep();
        var screen = LXTablet.Screen;
        Gui.Move(screen.X, screen.Y);
        Gui.Scale(screen.Height / 100);
        width = 100 * screen.Width / screen.Height;
        if (LXPiloting.Drone is { Flying: true } drone && drone) Draw(drone, width);
        if (LXPiloting.EndText is { } end) Band(LXLang.T(end));
        else if (LXPiloting.Static > NoSignal) Band(LXLang.T("NO SIGNAL"));
    }

    // ---- what his keys do ----

    static readonly LXKeys.Action[]
        striking = [LXActions.Detonate, LXActions.Climb, LXActions.Descend, LXActions.Boost, LXActions.Drop, LXActions.RecordFlight],
        looking = [LXActions.LetFall, LXActions.Climb, LXActions.Descend, LXActions.CameraUp, LXActions.CameraDown, LXActions.CameraZoom,
            LXActions.Thermal, LXActions.RecordFlight],
        byPad = [LXActions.Detonate, LXActions.Drop, LXActions.RecordFlight];

    /// <summary>What a racer's gamepad does by itself.</summary>
    static readonly (string Key, string Does)[] sticks = [("L", "throttle, turn"), ("R", "lean"), ("RB", "boost")];

    const double KeysSeconds = 1;

    static readonly Style keyRow = new() { Font = LXUiSkin.Font, Size = 2.2f, Align = Align.MiddleCenter, Text = white, Rich = true,
        Shadow = Color.Black.WithAlpha(0.8f), ShadowShift = new(0.15f, 0.15f) };

    static bool ByPad(LXDrone drone) => LXFpv.LocalAcro(drone, out _, out _);

    string keys = "";
    double nextKeys;

    void Keys()
    {
        if (Gui.Pass != GuiPass.Repaint || LXPiloting.Drone is not { } drone) return;
        if (Time.Unscaled >= nextKeys)
        {
            nextKeys = Time.Unscaled + KeysSeconds;
            var acro = ByPad(drone);
            var rows = (acro ? byPad : drone.Dji == null ? striking : looking).Where(LXPcHud.HasKey).Select(static key =>
                (Key: LXPcHud.Key(key), Does: LXLang.T(key.Name).Split(": ")[^1]));
            if (acro) rows = sticks.Select(static stick => (stick.Key, LXLang.T(stick.Does))).Concat(rows);
            keys = string.Join("     ", rows.Select(static row => $"<color=#c9d3b0>[{row.Key}]</color> {row.Does}"));
        }
        using var _ = Gui.Keep();
        Gui.Label(new Rect(0, 95.5f, Gui.ScaleTo(100), 4), keys, keyRow);
    }

    /// <param name="wide">Of a display that is 100 high.</param>
    internal void Draw(LXDrone drone, float wide)
    {
        width = wide;
        if (drone.Dji is { } camera) Tablet(drone, camera);
        else Goggles(drone);
    }

    /// <summary>Who carries a jammer has a button for it, which counts its seconds.</summary>
    void JammerButton()
    {
        if (!LXJammers.LocalJammerShown || LXGameState.Blocking || !LXPlaying.Shows(LXReadouts.Soldier)) return;
        var (room, (jams, seconds)) = (LXHudSlots.Slot(LXHudSlots.Jam), LXJammers.MineNow);
        LXHudSlots.Draw(room, seconds > 0 ? jamming.Of(MathF.Ceiling((float)seconds)) : "JAM", jams ? amber : Color.White,
            LXActions.Jammer);
        LXTap.Button(room, "", unseen, LXJammers.UseJammer);
    }

    static readonly Color amber = new(1, 0.75f, 0.3f);

    readonly Reading jamming = new("JAM\n{0:0}s");

    void Band(string text)
    {
        var room = new Rect(0, 42, width, 16);
        Gui.Fill(room, Color.Black.WithAlpha(0.55f));
        Gui.Label(room, text, lost);
    }

    static string Own(LXDrone drone, string russian, string ukrainian) => drone.Team == 1 || !drone.Pilot ? russian : ukrainian;

    /// <summary>For fingers, and for everybody to read.</summary>
    static void Buttons(LXDrone drone)
    {
        // no film lasts ten minutes
        var filmed = LXDroneFilm.Length?[1..];
        if (LXDroneFilm.Blinks && drone.Dji == null && Gui.Pass == GuiPass.Repaint)
            Gui.Fill(SlotRoom(-1.05f, -1.6f).Inset(-3), new Color(0.9f, 0.1f, 0.1f, 0.6f));
        Slot(-1.05f, -1.6f, filmed == null ? "● REC" : $"■ {filmed}", filmed != null, LXDroneFilm.ToggleRecording);
        if (drone.Dji == null && !drone.Kind.Fibre) return;
        Slot(-1.05f, -2.5f, LXPiloting.Thermal ? "IR ON" : "IR OFF", LXPiloting.Thermal, LXPiloting.SwitchThermal);
        if (drone.Dji is not { } camera) return;
        const float Step = 15;
        Slot(-1.05f, -3.4f, zooms[BitOperations.Log2((uint)camera.Zoom)], camera.Zoom > 1, camera.CycleZoom);
        Slot(-2.75f, -1.6f, "CAM ▲", false, () => camera.Look(Step, 0));
        Slot(-2.75f, -2.5f, "CAM ▼", false, () => camera.Look(-Step, 0));
    }

    static readonly string[] zooms = ["ZOOM 1x", "ZOOM 2x", "ZOOM 4x", "ZOOM 8x"];

    static readonly Style unseen = new();

    static Rect SlotRoom(float x, float y) => LXTouchControls.SlotRect(x, y, 0.4f, x < -2 ? 1.4f : 1.9f);

    static void Slot(float x, float y, string label, bool on, Action act)
    {
        var room = SlotRoom(x, y);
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
            shown = value;
            next = Time.Unscaled + Pause;
            return text = string.Format(System.Globalization.CultureInfo.InvariantCulture, words, value * step);
        }
    }
}
