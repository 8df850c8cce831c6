namespace Lorvex;

/// <summary>The player sits in a vehicle: he drives it or is driven, and sees it from behind.</summary>
public sealed class LXRiding(LXBattle battle) : LXActivity(battle)
{
    static LXCar? Car => LXNet.MyVehicle;

    readonly LXChaseCamera camera = new();

    double usePressedAt, seatPressedAt;
    int seat;

    public override bool On => Battle.Possessed is { Alive: true } && Car;

    public override LXTouchControls.Mode Glass => Car is { Kind.Heli: true } ? LXTouchControls.Mode.Heli : LXTouchControls.Mode.Car;

    public override IEnumerable<(LXKeys.Action Key, string Does)> Keys => LXNet.MyDriving
        ? Car is { Kind.Heli: true } ? [(LXActions.Use, "get out"), (LXActions.Jump, "up 10 m"), (LXActions.Crouch, "down")]
        : [(LXActions.Use, "get out"), (LXActions.Jump, "brake")] : [(LXActions.Use, "get out")];

    public override LXReadouts Readouts => LXReadouts.Battle;

    public override void Begin()
    {
        Battle.OnFoot.Eyes.ShowHead();
        LXSoldierBody.FastTurn = null;
        (usePressedAt, seatPressedAt) = (0, 0);
        camera.Begin(Battle.View!);
    }

    public override void Frame()
    {
        if (Battle.Possessed is not { } soldier || Car is not { } car) return;
        if (LXActions.Use.Pressed) usePressedAt = Time.Now;
        for (var i = 0; i < Math.Min(car.Seats.Length, 9); i++)
            if (LXTouch.GetKeyDown(Key.Digit1 + i))
                (seat, seatPressedAt) = (i, Time.Now);

        var (wheel, keys) = (LXTouch.Drive, LXTouch.Walk);
        if (keys.LengthSquared() > wheel.LengthSquared()) wheel = keys;
        soldier.Input = new LXInput
        {
            Throttle = Math.Clamp(wheel.Y, -1, 1), Steer = Math.Clamp(wheel.X, -1, 1), Brake = LXActions.Jump.Held,
            Jump = LXActions.Jump.Held || LXActions.Lift.Held, Crouch = LXActions.Crouch.Held || LXActions.Lower.Held,
            AimPoint = Battle.View!.Node.Position + Battle.View.Node.Forward * 300,
            Fire = LXActions.Fire.Held, Aim = LXActions.Aim.Held,
            UseAt = usePressedAt, SeatAt = seatPressedAt, SeatTo = seat,
        };
    }

    public override void Late()
    {
        if (Car is { } car && Battle.View is { } view && view) camera.Follow(view.Node, car);
    }
}
