namespace Lorvex;

/// <summary>He is his soldier, until that one is dead and the picture dark.</summary>
public sealed class LXOnFoot : LXActivity
{
    public override bool On => LXBattle.Instance is { Mode: LXBattle.ViewMode.Possessed };

    public override LXTouchControls.Mode Glass => LXTouchControls.Mode.Soldier;

    public override bool OnFoot => true;

    public override void Frame(LXBattle battle)
    {
        if (battle.Possessed is { Alive: true } soldier && soldier) battle.Control(soldier);
        else battle.SeeDeath();
    }
}
