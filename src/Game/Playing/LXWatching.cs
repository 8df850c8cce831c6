namespace Lorvex;

/// <summary>He has no soldier.</summary>
public sealed class LXWatching(LXBattle battle) : LXActivity(battle)
{
    public override bool On => true;

    public override LXTouchControls.Mode Glass => LXTouchControls.Mode.Spectate;

    public override bool HoldsMouse => false;

    public override LXReadouts Readouts => LXReadouts.Battle;
}
