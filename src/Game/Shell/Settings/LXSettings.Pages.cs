namespace Lorvex;

public sealed partial class LXSettings
{
    bool SoundTab() =>
        Heard(LXAudio.Battle, Slider("Master volume", "Everything at once.", ref LXPrefs.Volume, 0, 1, Pct))
        | Heard(LXAudio.Battle, Slider("Battle sounds", "Gunfire, explosions and hits.", ref LXPrefs.EffectsVolume, 0, 1.5f, Pct))
        | Heard(LXAudio.Steps, Slider("Footsteps", "Boots on mud, wood, concrete and metal.", ref LXPrefs.FootstepVolume, 0, 2, Pct))
        | Heard(LXAudio.Interface, Slider("Interface sounds", "Clicks and signals of the menus.", ref LXPrefs.InterfaceVolume, 0, 1, Pct));

    double heardAt;

    /// <summary>While a volume is set, the player hears what he sets.</summary>
    bool Heard(SoundGroup group, bool changed)
    {
        const double pause = 0.3;
        if (!changed || Time.Unscaled - heardAt < pause) return changed;
        heardAt = Time.Unscaled;
        LXAudio.Sample(group);
        return true;
    }

    bool ControlsTab()
    {
        var language = LXLang.Lang;
        if (Choice("Language", "The language of the game menus, buttons and messages.", LXLang.Names, ref language)) LXLang.Lang = language;

        var changed = Slider("Look sensitivity", "How fast the view turns.", ref LXPrefs.Sensitivity, 0.5f, 5, Short)
            | Slider("Aiming sensitivity", "The view turning while aiming, against the normal speed.",
                ref LXPrefs.AimSensitivity, 0.3f, 1.5f, Fine)
            | Switch("Invert look", "Pushing forward looks down.", ref LXPrefs.InvertY)
            | Switch("Free aim", LXTouchControls.Desktop
                ? "The mouse moves the weapon on screen first; the view and body follow when it reaches the edge."
                : "Your finger moves the weapon on screen first; the view and body follow when it reaches the edge.", ref LXPrefs.FreeAim)
            | GyroRows()
            | Switch("Toggle aim", "Tap AIM once to aim and again to stop (off: hold the button).", ref LXPrefs.ToggleAim)
            | Switch("Toggle crouch", "Tap CROUCH to crouch and again to stand (off: hold the button).", ref LXPrefs.ToggleCrouch)
            | Switch("Toggle sprint", "Tap SPRINT to run until you stop (off: hold the button).", ref LXPrefs.ToggleRun)
            | Switch("Toggle lean", "Tap LEAN to lean and again to stand straight (off: hold the button). On PC: mouse side buttons.",
                ref LXPrefs.ToggleLean);
        if (!LXTouchControls.Desktop) HudButton();
        if (!Device.Mobile) KeysList();
        PadList();
        return changed;
    }

    /// <summary>Only where something in the player's hands can tell how it is turned.</summary>
    bool GyroRows()
    {
        var pad = Gamepads.Current?.Gyroscope != null;
        if (!pad && !Gyroscope.Present) return false;
        return Switch("Gyroscope", pad ? "Aim by turning your gamepad, on top of its stick."
                : "Aim by moving your phone (on top of the finger). Hold the phone steady to keep the view still.", ref LXPrefs.Gyro)
            | (LXPrefs.Gyro && Slider("Gyroscope sensitivity", pad ? "How far the view turns when you turn the gamepad."
                : "How far the view turns when you turn the phone.", ref LXPrefs.GyroSensitivity, 0.3f, 3, Short))
            | (LXPrefs.Gyro && Switch("Invert gyroscope", "Turn this on if the view moves the wrong way.", ref LXPrefs.GyroInvert));
    }

    bool HudTab()
    {
        var style = LXPcHud.Style;
        if (Choice("HUD style",
            "REALISTIC: minimal screen (small ammo readout that fades, thin compass on top, compact score, keyboard keys). CLASSIC: the "
                + "previous HUD. Hold TAB in battle to see the whole HUD.", LXPcHud.StyleNames, ref style))
            LXPcHud.Style = style;
        if (style == 0)
        {
            LXPcHud.IdleFade = Switch("Fade when idle",
                "Ammo, keys and compass fade out a few seconds after the last shot, reload or turn; they come back at once.",
                LXPcHud.IdleFade);
            LXPcHud.KeyHints = Switch("Keyboard keys",
                "Your keys along the bottom left ([R] Reload, [B] Fire mode...), only the useful ones.", LXPcHud.KeyHints);
        }
        LXPcHud.Lens = Switch("Bodycam lens",
            "Light body-camera lens in first person: slightly curved edges and darker corners. Straight again when aiming. The view angle "
                + "does not change.", LXPcHud.Lens);
        return false;
    }

    // ---- how the weapon is held ----

    static readonly string[] poses = ["NORMAL", "READY"];

    static readonly (string Label, float Most, float Step, string Unit)[] moves =
    [
        ("Weapon left / right", 12, 0.5f, " cm"),
        ("Weapon down / up", 12, 0.5f, " cm"),
        ("Weapon closer / further", 12, 0.5f, " cm"),
        ("Muzzle down / up", 10, 0.5f, " cm"),
        ("Stock down / up", 10, 0.5f, " cm"),
        ("Muzzle left / right", 10, 0.5f, " cm"),
        ("Stock left / right", 10, 0.5f, " cm"),
        ("Tilt left / right", 45, 1, " deg"),
    ];

    int pose;

    bool WeaponTab()
    {
        Choice("Adjust", InMenu
            ? "Open this during a battle to see your weapon move while you adjust it. Rifles and machine guns. Aiming does not change."
            : "Move your weapon as you like it: you see it at once on the right. Rifles and machine guns. Aiming does not change.",
            poses, ref pose);
        var ready = LXVaskView.PreviewReady = pose == 1;
        var (held, usual) = ready ? (LXVaskView.UserR, LXVaskView.DefR) : (LXVaskView.UserN, LXVaskView.DefN);

        var changed = false;
        for (var i = 0; i < moves.Length; i++)
            changed |= Step(moves[i].Label, ref held[i], -moves[i].Most, moves[i].Most, moves[i].Step, moves[i].Unit);
        if (LXTap.Button(ready ? "Reset READY" : "Reset NORMAL", Styles.Chip, (0, 60)))
        {
            usual.CopyTo(held, 0);
            changed = true;
        }
        if (changed) LXVaskView.UserSave();
        return false;
    }
}
