namespace Lorvex;

/// <summary>A small panel to choose a gesture from.</summary>
public sealed partial class LXEmote
{
    /// <summary>By their kinds; what comes after them is begun elsewhere.</summary>
    static readonly string[] Names = ["", "WEAPON UP", "SHAKA", "PEACE", "MIDDLE FINGER", "CIGARETTE", "FLAG"];

    public static bool PickerOpen { get; set; }

    static void ChoosePicker()
    {
        var lives = LXBattle.Instance is { Possessed: { Alive: true } me } && me;
        if (LXActions.Emotes.Pressed && lives && (PickerOpen || !LXPc.MenuOpen())) PickerOpen = !PickerOpen;
        PickerOpen &= lives;
    }
}
