namespace Lorvex.Tests;

/// <summary>All that a drone needs of its pilot's keyboard.</summary>
sealed class Piloting() : LXActivity(null!)
{
    public override bool On => true;
    public override LXTouchControls.Mode Glass => LXTouchControls.Mode.Drone;
    public override bool DroneKeys => true;
}
