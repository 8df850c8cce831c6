namespace Lorvex;

/// <summary>Two round buttons, a line while the microphone is open, and a sign over whoever speaks.</summary>
public sealed partial class LXVoice
{
    const float SignAbove = 0.45f;

    // Shares of the screen's height: a name's line, and the letters of the sign.
    const float NameHigh = 0.026f;
    const float SignHigh = 0.024f;

    static readonly Color speaking = new(0.45f, 1, 0.55f), onRadio = new(1, 0.8f, 0.25f);
    static readonly Style line = new() { Font = LXUiSkin.FontBold, Size = 26, Text = new(0.4f, 1, 0.5f), Align = Align.MiddleCenter };

    static readonly Style sign = line with { };

    static bool Visible => Company && LXNet.InBattle && !LXTouchControls.VehicleHud && !LXScreens.Take(LXTakes.Eyes)
        && !LXRealism.DeadScreen
        && !LXGameMaster.On && !LXWelcome.Open
        && LXBattle.Instance?.OnFoot.Soldier is { Alive: true };

    static bool RadioVisible => Visible && LXNet.Me is { SquadNo: > 0 };

    protected override void DrawGui()
    {
        if (!LXNet.InBattle) return;
        if (Visible) Button(LXHudSlots.Mic, "MIC", LXActions.Voice, Talking && !RadioOn ? speaking : Color.White, SwitchMic);
        if (RadioVisible) Button(LXHudSlots.Radio, "RADIO", LXActions.Radio, Talking && RadioOn ? onRadio : Color.White, SwitchRadio);
        if (Gui.Pass != GuiPass.Repaint) return;
        DrawSigns();
        var width = Gui.ScaleTo(1080);
        if (Talking)
            Gui.Label(new Rect(0, 864, width, 54), RadioOn ? ForKeys("📻 SQUAD RADIO ON — tap the radio to stop", LXActions.Radio)
                : ForKeys("● MIC ON — tap the mic to mute", LXActions.Voice), line);
        if (Time.Unscaled - lastRadio.At < MarkedSeconds) Gui.Label(new Rect(0, 810, width, 54), $"((•)) RADIO  ·  {lastRadio.Name}", line);
    }

    static readonly Dictionary<(string Text, string Key), string> forKeys = [];

    /// <summary>What comes after the dash is for fingers: who has keys reads which one it is.</summary>
    static string ForKeys(string text, LXKeys.Action action)
    {
        text = LXLang.T(text);
        if (!LXPcHud.Pc) return text;
        var key = LXPcHud.Key(action);
        return forKeys.TryGetValue((text, key), out var known) ? known
            : forKeys[(text, key)] = $"{text.Split('—')[0].Trim()}  [{key}]";
    }

    static void Button(int slot, string name, LXKeys.Action key, Color tint, Action press)
    {
        var room = LXHudSlots.Slot(slot);
        LXHudSlots.Draw(room, "", tint, key);
        LXTap.Button(room, name, LXHudSlots.TextStyle(room), press);
    }

    static void DrawSigns()
    {
        if (LXBattle.Instance is not { View: { } view } || !view) return;
        sign.Size = MathF.Round(Window.Height * SignHigh);
        foreach (var (soldier, speaker) in speakers)
        {
            if (Time.Unscaled - speaker.LastAt > MarkedSeconds || !soldier || !soldier.Body) continue;
            var at = LXScope.OnScreen(view, soldier.Body.Skeleton.Head.Node.Position + Vector3.UnitY * SignAbove);
            // a comrade's name stands there already
            var above = soldier.Team == LXNet.MySoldier?.Team && LXNet.IsPlayerSoldier(soldier) ? NameHigh * Window.Height : 0;
            if (at.Z is > 0.5f and <= Range) Gui.Label(Rect.Around(new Vector2(at.X, Window.Height - at.Y - above), 80, 40), "((•))", sign);
        }
    }
}
