namespace Lorvex;

/// <summary>What the picture may cost. Every row acts at once, in a running battle too.</summary>
public sealed partial class LXSettings
{
    static readonly string[] monitors = ["Off", "FPS", "Full"];

    /// <param name="For">Null: both; true: phones only, false: PCs only.</param>
    sealed record Own(string Label, string About, string Key, float Usual, float From, float To, float Step, Func<float,
        string> Say, bool? For = null);

    static readonly Own[] owns =
    [
        new("View distance", "How far you see. Shorter = much smoother (fog hides the edge).", "view", 300, 60, LXPerfMode.MaxView, 10,
            static value => value >= LXPerfMode.MaxView - 1 ? "Max" : Metres(value)),
        new("Render resolution", "Pixels drawn, as a share of your screen. Lower = smoother, a little blurrier.", "res", 0.75f, 0.35f,
            1, 0.05f, Pct, For: true),
        new("Shadow distance", "How far shadows are drawn. 0 = no shadows (big gain).", "shadow", 15, 0, Device.Mobile ? 80 : 150, 5,
            static value => value < 1 ? "Off" : Metres(value)),
        new("Shadow quality", "Sharp (cheaper) or soft shadows.", "shadowq", 0, 0, 1, 1, Either("Sharp", "Soft")),
        new("Grass and bushes", "Grass drawn around you. 0 = none (big gain on weak phones).", "grass", 30, 0, 100, 5,
            static value => value < 1 ? "Off" : value >= 99 ? "All" : Metres(value)),
        new("Object detail", "Detail of houses, trees and soldiers in the distance.", "lod", 0.7f, 0.3f, Device.Mobile ? 2 : 3, 0.05f, Pct),
        new("Character detail", "Smoother bending of uniforms and gear (4 bones a vertex).", "chars", Device.Mobile ? 0 : 1, 0, 1, 1,
            Either("Normal", "Fine")),
        new("Texture quality", "Full, half or quarter size textures (less memory, fewer crashes).", "tex", 0, 0, 2, 1,
            static value => value < 0.5f ? "Full" : value < 1.5f ? "Half" : "Quarter"),
        new("Anti-aliasing", "Smooth edges (MSAA). Costs on weak phones.", "aa", 0, 0, 4, 2,
            static value => value < 1 ? "Off" : value < 3 ? "2x" : "4x"),
        new("Texture filtering", "Sharper ground at grazing angles (anisotropic).", "aniso", Device.Mobile ? 0 : 1, 0,
            1, 1, Either("Off", "On")),
        new("Lights", "Lights drawn per object (muzzle flashes, lamps).", "lights", Device.Mobile ? 1 : 4, 1, 8, 1, Whole),
        new("Effects", "Smoke, dust, rain, blood and impacts on screen at the same time.", "fx", 0.7f, 0.2f, 1, 0.05f, Pct),
        new("Bodies kept", "Dead soldiers left on the ground.", "bodies", 12, 4, 24, 1, Whole),
        new("Post-processing", "Glow, contrast and vignette (PC).", "post", 0, 0, 1, 1, Either("Off", "On"), For: false),
    ];

    static string Whole(float value) => MathF.Round(value).ToString("0");
    static string Metres(float value) => Whole(value) + LXLang.T(" m");
    static Func<float, string> Either(string low, string high) => value => value < 0.5f ? low : high;

    bool GraphicsTab()
    {
        var gfx = LXPerfMode.Gfx;
        if (Choice("Graphics profile", AboutProfile(), LXPerfMode.GfxNames, ref gfx)) LXPerfMode.Gfx = gfx;
        LXPerfMode.Boost = Switch("FPS BOOST", Device.Mobile
            ? "More frames now: fewer pixels, no shadows, less grass and effects. Soldiers, weapons and view distance stay. Also in the "
            + "pause menu."
            : "More frames now: fewer pixels, shorter shadows, less grass and effects. Soldiers, weapons and view distance stay. Also in "
            + "the pause menu.", LXPerfMode.Boost);
        if (Device.Mobile)
            Bound("POTATO MODE",
                "For weak phones: far trees, debris and grass removed, no shadows, shorter view in the fog, distant soldiers simplified. "
                    + "The picture stays sharp. On by itself on weak phones.", LXPerfMode.Potato, static on => LXPerfMode.Potato = on);
        else
        {
            var full = LXPc.FullScreen;
            if (Switch("Full screen", "The game fills the screen instead of a window.", ref full)) LXPc.FullScreen = full;
        }

        FrameRate();
        if (Device.Mobile) PhoneRows();
        var monitor = LXPerfMode.Monitor;
        if (Choice("Performance monitor", "Real frames a second (and 1% slowest), CPU / GPU time, resolution, heat, ping.",
            monitors, ref monitor))
        {
            LXPerfMode.Monitor = monitor;
            LXPrefs.ShowFps = false;
        }
        if (LXPerfMode.Custom)
            foreach (var own in owns)
                if (own.For == null || own.For == Device.Mobile)
                    Adv(own);
        var changed = Slider("Camera shake", "Shots and explosions shaking the view.", ref LXPrefs.CameraShake, 0, 2, Pct);
        if (LXPerfMode.DetectInfo.Length > 0) Gui.Label(LXPerfMode.DetectInfo, Styles.About);
        return changed;
    }

    static string AboutProfile()
    {
        var tier = LXLang.T(LXPerfMode.TierNames[LXPerfMode.Tier]);
        var now = LXPerfMode.Gfx != LXPerfMode.Auto ? LXLang.T("Now: {0}.", tier)
            : LXLang.T(Device.Mobile ? "AUTO picked {0} for your phone and adapts while you play."
                : "AUTO picked {0} for your PC and adapts while you play.", tier);
        return now + " " + LXLang.T(Device.Mobile ? "LOW = smooth on weak phones, ULTRA = everything at its best."
            : "LOW = smooth on weak PCs, ULTRA = everything at its best.");
    }

    void PhoneRows()
    {
        Bound("Dynamic resolution", "Draws a little fewer pixels for a moment when the phone falls behind, then comes back.",
            LXPerfMode.DynamicRes, static on => LXPerfMode.DynamicRes = on);
        Bound("Battery saver", "30 fps, no shadows, fewer pixels: the phone lasts longer and stays cooler.", LXPerfMode.BatterySaver,
            static on => LXPerfMode.BatterySaver = on);
        Bound("Thermal protection", "When the phone gets hot, the picture gets lighter before the phone slows itself down.",
            LXPerfMode.ThermalGuard, static on => LXPerfMode.ThermalGuard = on);
    }

    /// <summary>A switch for what is kept elsewhere.</summary>
    void Bound(string label, string about, bool now, Action<bool> set)
    {
        var wanted = now;
        if (Switch(label, about, ref wanted)) set(wanted);
    }

    void FrameRate()
    {
        // a phone shows no more than its display does
        var limits = LXPrefs.FrameLimits.Where(static limit => !Device.Mobile || limit <= 60 || limit <= LXPerfMode.ScreenHz + 1).ToArray();
        var rate = Math.Max(Array.IndexOf(limits, LXPrefs.FrameLimit), 0);
        var about = Device.Mobile
            ? LXLang.T(
                "Auto: 60 fps, up to {0} on fast phones; 30 if the phone can't keep up. 30 / 45 = steadier and cooler on weak phones.",
                Math.Min(LXPerfMode.ScreenHz, 120))
            : "Auto: your screen rate, at least 120.";
        if (!Choice("Frame rate", about, [.. limits.Select(static limit => limit == 0 ? "Auto" : LXLang.T("{0} fps", limit))], ref rate))
            return;
        LXPrefs.FrameLimit = limits[rate];
        LXPerfMode.Reapply();
    }

    /// <summary>One of the player's own values.</summary>
    void Adv(Own own)
    {
        var value = LXPerfMode.Adv(own.Key, own.Usual);
        if (Slider(own.Label, own.About, ref value, own.From, own.To, shown => LXLang.T(own.Say(shown))))
            LXPerfMode.SetAdv(own.Key, Math.Clamp(MathF.Round(value / own.Step) * own.Step, own.From, own.To));
    }
}
