namespace Lorvex;

/// <summary>
/// What the player of this machine does in a battle: he walks, watches, drives, serves a gun, flies a drone. Each of them brings
/// its own keys, camera, buttons on the glass and readouts. A new one is a class beside the machine it is for, and a row in
/// <see cref="LXPlaying"/>.
/// </summary>
public abstract class LXActivity
{
    /// <summary>Does he do it now? Read from the battle itself, so that nobody has to switch it off again.</summary>
    public abstract bool On { get; }

    /// <summary>The buttons on a phone's glass.</summary>
    public abstract LXTouchControls.Mode Glass { get; }

    /// <summary>Keys mean what a drone's pilot has bound them to.</summary>
    public virtual bool DroneKeys => false;

    /// <summary>His soldier's own readouts are shown: weapon, crosshair, stance.</summary>
    public virtual bool OnFoot => false;

    public virtual void Begin(LXBattle battle) { }

    /// <summary>Every frame in which he may play: reads his keys and gives his orders.</summary>
    public virtual void Frame(LXBattle battle) { }

    /// <summary>Also when the next battle has begun already: what it changed of the camera or the screen it puts back.</summary>
    public virtual void End(LXBattle battle) { }
}
