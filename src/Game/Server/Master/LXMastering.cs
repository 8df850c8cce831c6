namespace Lorvex;

/// <summary>A game master flies over the battle; his soldier stays where he is and does nothing.</summary>
public sealed class LXMastering(LXBattle battle) : LXActivity(battle)
{
    // Metres a second.
    const float Slowest = 2;
    const float Fastest = 120;

    // What a turn of the wheel makes of the speed, and a key.
    const float Faster = 1.15f;
    const float Slower = 0.87f;
    const float Hurry = 3;

    // Degrees for a unit of the mouse, and how far up and down he looks.
    const float Turn = 2.2f;
    const float Steepest = 85;

    /// <summary>A frame longer than this doesn't throw him far.</summary>
    const float LongestFrame = 0.05f;

    // Metres above whatever lies below him, and how far he sees.
    const float Clearance = 0.6f;
    const float LeastFar = 1500;

    // He begins so high above his soldier's eyes, looking down by so many degrees.
    const float FirstRise = 3;
    const float FirstPitch = 20;

    // Metres behind and above whom he goes to, and degrees down.
    const float Behind = 9;
    const float Above = 5;
    const float LooksDown = 25;

    /// <summary>He likes it the next time too.</summary>
    public static float Speed { get; private set; } = 12;

    Vector3 place;
    float yaw, pitch, far;

    public override bool On => LXGameMaster.On;

    public override LXTouchControls.Mode Glass => LXTouchControls.Mode.GM;

    public override bool OutOfHisEyes => false;

    // ---- whom he has picked ----

    public LXBrain? Picked { get; private set; }

    /// <summary>Until then a second press bans, in unscaled time.</summary>
    public double BanUntil;

    public void Pick(LXBrain? soldier)
    {
        Picked = soldier;
        BanUntil = 0;
    }

    /// <summary>To look at him from behind and above.</summary>
    public void GoTo(LXBrain soldier)
    {
        if (!soldier || !soldier.Body || !soldier.Body.Skeleton) return;
        pitch = LooksDown;
        place = soldier.Body.Skeleton.Pelvis.Node.Position - Rotations.Euler(0, yaw, 0).Forward * Behind + Vector3.UnitY * Above;
    }

    // ---- flying ----

    public override void Begin()
    {
        Battle.OnFoot.Eyes.ShowHead();
        Pick(null);
        if (Battle.View is not { } view || !view) return;
        place = view.Node.Position + Vector3.UnitY * FirstRise;
        yaw = view.Node.Forward.Heading;
        pitch = FirstPitch;
        (far, view.Far) = (view.Far, MathF.Max(view.Far, LeastFar));
        view.FieldOfView = LXPrefs.FieldOfView;
        view.Near = LXEyes.FarNear;
        LXCursor.Hold(true);
    }

    public override void Frame()
    {
        if (Battle.OnFoot.Soldier is { } soldier && soldier) LXGameMaster.FilterInput(ref soldier.Input);
        // with the mouse held he picks whom he looks at
        if (LXCursor.Locked && LXActions.Fire.Pressed && LXGameMaster.At(new Vector2(Window.Width, Window.Height) / 2)
            is { } seen) Pick(seen);
    }

    public override void Late()
    {
        if (Battle.View is not { } view || !view) return;
        var seconds = MathF.Min(Time.UnscaledDelta, LongestFrame);
        if (!LXPc.Free && !LXTouchControls.PadCursor)
        {
            yaw += LXTouch.Look.X * Turn;
            pitch = Math.Clamp(pitch - LXTouch.Look.Y * Turn, -Steepest, Steepest);
            var wheel = LXTouch.mouseScrollDelta.Y;
            if (MathF.Abs(wheel) > 0.01f) Speed = Math.Clamp(Speed * (wheel > 0 ? Faster : Slower), Slowest, Fastest);
        }
        var turn = Rotations.Euler(pitch, yaw, 0);
        var walk = LXTouch.Walk;
        var rise = (LXActions.Rise.Held || LXActions.Lift.Held ? 1 : 0)
            - (LXActions.Sink.Held || LXActions.Lower.Held || LXActions.Rest.Held ? 1 : 0);
        place += (turn * new Vector3(walk.X, 0, walk.Y) + Vector3.UnitY * rise)
            * (Speed * (LXActions.Fast.Held ? Hurry : 1) * seconds);
        if (Physics.Ray(place + new Vector3(0, 200, 0), -Vector3.UnitY, 400, out var below, LXLayers.Ground))
            place.Y = MathF.Max(place.Y, below.Point.Y + Clearance);
        view.Node.SetPose(place, turn);
    }

    public override void End()
    {
        Pick(null);
        if (Battle.View is { } view && view) view.Far = far;
    }
}
