namespace Lorvex;

/// <summary>
/// What a soldier takes before his eyes in the battle: his map, his backpack, what a dead man
/// carried, weapons and clothes at a supply crate.
/// One at a time; Escape puts it away, and so does his death.
/// </summary>
[Order(-50)]
public sealed class LXScreens : Component
{
    public enum Screen { None, Map, Backpack, Search, Loadout, Clothes, Drones, Phone }

    public static Screen Now { get; private set; }

    public static bool Any => Now != Screen.None;

    /// <summary>
    /// He has a soldier who is on his feet, treats no wounds and looks at no drone's picture, and nothing larger lies over the battle.
    /// </summary>
    public static bool Possible =>
        !LXGameState.Blocking && !LXRealism.DeadScreen && !LXGameMaster.On && !LXPiloting.Busy && !LXHealth.MenuOpen
            && LXBattle.Instance is { Possessed: { Alive: true } me } battle && battle && !LXHealth.IsDown(me);

    public static void Show(Screen screen)
    {
        if (Possible) Now = screen;
    }

    public static void Toggle(Screen screen)
    {
        if (Now == screen) Close();
        else Show(screen);
    }

    public static void Close() => Now = Screen.None;

    protected override void Start() => LXPc.Menus.Add(static () => Any);

    protected override void Frame()
    {
        if (!Any) return;
        if (!Possible) Close();
        else if (LXTouch.GetKeyDown(Key.Escape) || Gamepads.Current is { } pad && pad.Pressed(PadButton.East))
        {
            LXTouch.Take(Key.Escape);
            Close();
        }
    }
}
