namespace Lorvex;

/// <summary>The player's own keys: click an action, press the new key.</summary>
public sealed partial class LXSettings
{
    static LXKeys.Action? listening;

    /// <summary>The frame whose key belongs to the action.</summary>
    int caughtIn = -1;

    bool SwallowsKey()
    {
        if (Gui.Pass != GuiPass.Key || caughtIn != Time.FrameCount) return false;
        Gui.Use();
        return true;
    }

    void KeysList()
    {
        Gui.Space(10);
        using (Gui.Column(Styles.Row))
        {
            using (Gui.Row())
            {
                Gui.Label(LXLang.T("Keyboard keys"), Styles.Label, new(Grow: true));
                if (Pressed("Default keys", Styles.Chip, (300, 52)))
                {
                    LXKeys.ResetAll();
                    listening = null;
                }
            }
            Gui.Label(LXLang.T("Click an action, then press the new key (Escape: cancel). Mouse side buttons work too."), Styles.About);
        }
        foreach (var action in LXKeys.All)
            using (Gui.Row(Styles.Row))
            {
                Gui.Label(LXLang.T(action.Name), Styles.Label, new(Grow: true));
                var waits = listening == action;
                if (Pressed(waits ? "Press a key..." : LXKeys.Label(LXKeys.Shown(action)), waits ? Styles.ChipOn : Styles.Chip, (300, 52)))
                    listening = waits ? null : action;
            }
    }

    void CatchKey()
    {
        if (!Open || listening == null || !LXKeys.Pressed(out var key)) return;
        if (key != Key.Escape)
        {
            LXKeys.Bind(listening, key);
            LXUiSound.Click();
        }
        listening = null;
        caughtIn = Time.FrameCount;
    }
}
