namespace Lorvex;

/// <summary>What of the battle's screen is shown.</summary>
[Flags]
public enum LXReadouts
{
    None = 0,

    /// <summary>The bar at the top, the news, the compass, friends' names, where shots come from.</summary>
    Battle = 1,

    /// <summary>What he needs who walks with a weapon: rounds, crosshair, keys, what lies at his feet.</summary>
    Soldier = 2,
}

/// <summary>
/// What the player of this machine does in a battle: he walks, watches, drives, serves a gun, flies a drone. Each of them brings
/// its own keys, camera, buttons on the glass and readouts. A new one is a class beside the machine it is for, and a row in
/// <see cref="LXPlaying"/>. Each battle has its own.
/// </summary>
public abstract class LXActivity(LXBattle battle)
{
    protected LXBattle Battle => battle;

    /// <summary>
    /// Every frame, unless he does something that comes before it: the key with which he begins it, if it has one, and ends it.
    /// </summary>
    public virtual void ReadSwitch() { }

    /// <summary>Does he do it now? Read from the battle itself, so that nobody has to switch it off again.</summary>
    public abstract bool On { get; }

    /// <summary>The buttons on a phone's glass.</summary>
    public abstract LXTouchControls.Mode Glass { get; }

    /// <summary>The mouse turns what he does it with; otherwise it is an arrow.</summary>
    public virtual bool HoldsMouse => true;

    /// <summary>It is an arrow for now, though that goes on.</summary>
    public virtual bool LendsMouse => false;

    /// <summary>Keys mean what a drone's pilot has bound them to.</summary>
    public virtual bool DroneKeys => false;

    /// <summary>What a button of the gamepad does meanwhile (a place in <see cref="LXPadMap.Slots"/>); none: the same as ever.</summary>
    public virtual int? Pad(int slot) => null;

    /// <summary>Keys that are worth a word now, and what they do.</summary>
    public virtual IEnumerable<(LXKeys.Action Key, string Does)> Keys => [];

    public virtual LXReadouts Readouts => LXReadouts.None;

    /// <summary>The top of a notice on a screen 1080 high, where it would cover at its usual place what he has to read.</summary>
    public virtual float? NoticeAt => null;

    /// <summary>He looks out of his soldier's head, and sees no head there.</summary>
    public virtual bool OutOfHisEyes => Battle.OnFoot.Eyes.First;

    /// <summary>He looks through the sight of a heavy gun: it fills the screen.</summary>
    public virtual bool GunSight => false;

    public virtual void Begin() { }

    /// <summary>
    /// Every frame in which the battle goes on: reads his keys and gives his orders. While a screen takes them
    /// (<see cref="LXTakes.Keys"/>) no key is held.
    /// </summary>
    public virtual void Frame() { }

    /// <summary>When everything stands where it is drawn: the place for a camera that follows a machine.</summary>
    public virtual void Late() { }

    /// <summary>What it changed of the camera or the screen it puts back.</summary>
    public virtual void End() { }

    /// <summary>What he presses reaches his soldier, on the host too.</summary>
    /// <param name="except">These mean more than a press now, or nothing.</param>
    protected static void PassOn(LXBrain soldier, params ReadOnlySpan<LXKeys.Action> except)
    {
        foreach (var key in LXActions.Timed)
            if (!except.Contains(key) && key.Pressed)
                soldier.Press(key);
    }
}
