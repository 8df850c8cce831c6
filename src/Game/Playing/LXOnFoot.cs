namespace Lorvex;

/// <summary>
/// He is his soldier, until that one is dead and the picture dark. What his keys mean is in LXOnFoot.Control.cs, what he sees of
/// his own hands in LXOnFoot.Hands.cs; his eyes are <see cref="LXEyes"/>.
/// </summary>
public sealed partial class LXOnFoot : LXActivity
{
    public LXOnFoot(LXBattle battle) : base(battle) => Eyes = new(battle);

    /// <summary>The soldier whom the player of this machine controls.</summary>
    public LXBrain? Soldier { get; private set; }

    public LXEyes Eyes { get; }

    public override bool On => Soldier is not null;

    public override LXTouchControls.Mode Glass => LXTouchControls.Mode.Soldier;

    /// <summary>Who looks at himself needs it for nothing else.</summary>
    public override bool LendsMouse => LXEmote.OwnView;

    public override IEnumerable<(LXKeys.Action Key, string Does)> Keys
    {
        get
        {
            if (Soldier is not { } me || !me) yield break;
            if (me.Body.Armed) yield return (LXActions.Reload, "Reload");
            if (me.Body.Armed && me.Body.Rifle!.Def is { Auto: true, Semi: true }) yield return (LXActions.FireMode, "Fire mode");
            if (me.Smokes + me.Grenades > 0) yield return (LXActions.Grenade, me.Smokes > 0 ? "Smoke" : "Grenade");
            if (me.Bandages > 0) yield return (LXActions.Bandage, "Bandage");
            if (me.Duty == LXBrain.Role.Operator || LXDrones.HasKit(me)) yield return (LXActions.LaunchDrone, "Drone");
            if (LXJammers.LocalJammerShown) yield return (LXActions.Jammer, "Jammer");
        }
    }

    public override LXReadouts Readouts => LXReadouts.Battle | LXReadouts.Soldier;

    public override void Frame()
    {
        if (Soldier is { Alive: true } soldier && soldier) Control(soldier);
        else if (!Eyes.Fall(Soldier)) Leave();
        else if (Eyes.First) LXVaskView.Now.Lowers(Soldier, next: null, Battle.View!.Node);
    }

    public override void Begin() => firesOn = LXTouch.FireHeld && !LXTouch.FireDown;

    /// <summary>
    /// His hands are elsewhere now: his soldier stays where he is, and behind his cover. Who takes something else into them, or has died,
    /// no longer surrenders.
    /// </summary>
    public override void End()
    {
        aimOn = false;
        runOn = false;
        Surrenders = false;
        aimBlend = 0;
        leanOn = 0;
        if (Soldier) Soldier!.Input = new LXInput { AimPoint = AimPoint, FirstPerson = Eyes.First, Crouch = crouchOn };
    }

    public void Take(LXBrain soldier)
    {
        if (!soldier || !soldier.Alive || !LXNet.MayPossess(soldier)) return;
        if (Soldier && Soldier != soldier) Soldier!.PlayerControlled = false;
        Soldier = soldier;
        soldier.PlayerControlled = true;
        LXFrontGame.Instance?.Took(soldier);
        aimOn = crouchOn = runOn = false;
        firesOn = LXTouch.FireHeld;
        aimBlend = 0;
        LXVaskView.Now.BeginLow();
        Eyes.Open(soldier);
        LXCursor.Hold(true);
    }

    /// <summary>Leaves the soldier to himself and looks at him from behind.</summary>
    public void Leave()
    {
        var soldier = Soldier;
        Soldier = null;
        aimBlend = 0;
        Steering.FastTurn = null;
        if (soldier)
        {
            soldier.PlayerControlled = false;
            soldier.Input = default;
        }
        Eyes.Close(soldier);
        LXCursor.Hold(false);
    }
}
