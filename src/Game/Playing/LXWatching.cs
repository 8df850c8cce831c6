namespace Lorvex;

/// <summary>He has no soldier.</summary>
public sealed class LXWatching : LXActivity
{
    public override bool On => true;

    public override LXTouchControls.Mode Glass => LXTouchControls.Mode.Spectate;
}
