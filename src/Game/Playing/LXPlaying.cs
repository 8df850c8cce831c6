namespace Lorvex;

/// <summary>The one answer to "what is the player doing now?"</summary>
public static class LXPlaying
{
    /// <summary>The first that is on counts: who flies a drone stands on his feet, too.</summary>
    static readonly LXActivity[] all = [new LXOnFoot(), new LXWatching()];

    /// <summary>None outside a battle.</summary>
    public static LXActivity? Now { get; private set; }

    public static bool Is<T>() where T : LXActivity => Now is T;

    internal static void Frame(LXBattle battle)
    {
        Turn(battle, Array.Find(all, static activity => activity.On));
        Now?.Frame(battle);
    }

    internal static void Turn(LXBattle battle, LXActivity? next)
    {
        if (next == Now) return;
        Now?.End(battle);
        Now = next;
        next?.Begin(battle);
    }
}
