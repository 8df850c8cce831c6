namespace Lorvex;

/// <summary>What a screen takes from the battle below it; the rest is left to the player.</summary>
[Flags]
public enum LXTakes
{
    /// <summary>It leaves him everything, and only waits to be closed.</summary>
    Nothing = 0,

    /// <summary>The mouse is an arrow: it turns nobody, and a click is for what lies under it.</summary>
    Mouse = 1,

    /// <summary>He neither shoots nor reloads nor throws; he still walks and talks.</summary>
    Hands = 2,

    /// <summary>No key is his any more: he stands, and looks nowhere.</summary>
    Keys = 4,

    /// <summary>Arrows and Return, and a gamepad's cross, go from button to button.</summary>
    Focus = 8,

    /// <summary>He holds it before his eyes: only one such thing at a time, and the battle's readouts go.</summary>
    Eyes = 16,

    All = Mouse | Hands | Keys | Focus,
}

/// <summary>
/// Something that lies over the battle or the menu until it is closed: it says itself what it takes and when it may be there. Whoever
/// draws it keeps one, asks whether it is <see cref="Open"/>, and has nothing to do with Escape: <see cref="LXScreens"/> has.
/// </summary>
public class LXScreen(LXTakes takes)
{
    public LXTakes Takes => takes;

    /// <summary>Before this holds it can't be opened, and it goes by itself when it no longer does.</summary>
    public Func<bool> Possible { get; init; } = static () => true;

    /// <summary>What Escape does while it is the top one, if that isn't to close it.</summary>
    public Action? Back { get; init; }

    /// <summary>Nobody can send it away: Escape is for others.</summary>
    public bool Stays { get; init; }

    /// <summary>It is still there in the next scene: he may have something to read there. Others go with theirs.</summary>
    public bool ComesAlong { get; init; }

    /// <summary>A gamepad goes on walking and looking around meanwhile, until its player calls the cursor.</summary>
    public bool PadWalks { get; init; }

    /// <summary>It reads the gamepad itself, and needs no cursor of it.</summary>
    public bool PadReads { get; init; }

    /// <summary>The buttons on a phone's glass meanwhile.</summary>
    public LXTouchControls.Mode Glass { get; init; } = LXTouchControls.Mode.Menu;

    /// <summary>It says how it stands with the game that he joins or has joined: no notice repeats that.</summary>
    public bool TellsStatus { get; init; }

    /// <summary>Where a notice covers none of its buttons, if not at the usual place: the top of it, on a screen 1080 high.</summary>
    public float? NoticeAt { get; init; }

    /// <summary>How far left of the middle it lies then.</summary>
    public Func<float> NoticeAside { get; init; } = static () => 0;

    public bool Open
    {
        get => LXScreens.Has(this);
        set
        {
            if (value != Open) LXScreens.Put(this, value);
        }
    }

    public void Close() => Open = false;

    public void Toggle() => Open = !Open;
}
