namespace Lorvex;

/// <summary>He makes a film: camera, mouse and glass are the set's, and nothing of a battle's screen is in the picture.</summary>
public sealed class LXDirecting(LXBattle battle) : LXActivity(battle)
{
    public override bool On => LXCine.On;

    public override LXTouchControls.Mode Glass => LXTouchControls.Mode.Hidden;

    public override bool HoldsMouse => false;
}
