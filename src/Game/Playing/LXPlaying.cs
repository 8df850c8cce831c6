namespace Lorvex;

/// <summary>The one answer to "what is the player doing now?"</summary>
public static class LXPlaying
{
    /// <summary>The first that is on counts: who flies a drone stands on his feet, too.</summary>
    static LXActivity[] Of(LXBattle battle) => [new LXDirecting(battle), new LXMastering(battle), new LXPiloting(battle),
        new LXPhoning(battle), new LXRiding(battle), battle.OnFoot, new LXWatching(battle)];

    /// <summary>None outside a battle.</summary>
    public static LXActivity? Now
    {
        get => Scenes.Own<Memory>().Activity;
        private set => Scenes.Own<Memory>().Activity = value;
    }

    sealed class Memory
    {
        public LXActivity? Activity;
    }

    public static bool Is<T>() where T : LXActivity => Now is T;

    /// <summary>
    /// For whatever is written over the battle. What he holds before his eyes hides it, and wheel and pedals on a phone's glass leave no
    /// room for any.
    /// </summary>
    public static bool Shows(LXReadouts what) => Has(what) && !LXTouchControls.VehicleHud && !LXScreens.Take(LXTakes.Eyes);

    /// <summary>
    /// For what lies in the middle of his view, or hurts. Nobody reads it on the dark screen of the dead, and who keeps order has readouts
    /// of his own.
    /// </summary>
    public static bool Has(LXReadouts what) => Now is { } activity && activity.Readouts.HasFlag(what) && !LXRealism.DeadScreen;

    internal static void Frame(LXBattle battle)
    {
        Turn(Next(battle));
        // a click into the picture catches the mouse again, unless a screen lies over it
        if (Now is { HoldsMouse: true } && !LXCursor.Locked && !LXPc.Free && !LXScreens.Take(LXTakes.Mouse) && LXActions.Fire.Pressed)
            LXCursor.Hold(true);
        Now?.Frame();
    }

    static LXActivity? Next(LXBattle battle)
    {
        foreach (var activity in battle.Activities ??= Of(battle))
        {
            activity.ReadSwitch();
            if (activity.On) return activity;
        }
        return null;
    }

    internal static void Turn(LXActivity? next)
    {
        if (next == Now) return;
        Now?.End();
        Now = next;
        if (next == null) LXCursor.Hold(false);
        next?.Begin();
    }

    [Order(LXOrder.Cameras)]
    internal sealed class Seeing : Component
    {
        protected override void Late()
        {
            if (!LXGameState.Stopped) Now?.Late();
        }
    }
}
