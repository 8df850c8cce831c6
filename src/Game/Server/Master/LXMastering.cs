namespace Lorvex;

/// <summary>A game master flies over the battle; his soldier stays where he is and does nothing.</summary>
public sealed class LXMastering(LXBattle battle) : LXActivity(battle)
{
    /// <summary>Metres a second.</summary>
    const float Slowest = 2, Fastest = 120;

    /// <summary>What a turn of the wheel makes of the speed, and a key.</summary>
    const float Faster = 1.15f, Slower = 0.87f, Hurry = 3;

    /// <summary>Degrees for a unit of the mouse, and how far up and down he looks.</summary>
    const float Turn = 2.2f, Steepest = 85;

    /// <summary>A frame longer than this doesn't throw him far.</summary>
    const float LongestFrame = 0.05f;

    /// <summary>Metres above whatever lies below him, and how far he sees.</summary>
    const float Clearance = 0.6f, LeastFar = 1500;

    /// <summary>He begins so high above his soldier's eyes, looking down by so many degrees.</summary>
    const float FirstRise = 3, FirstPitch = 20;

    /// <summary>Metres behind and above whom he goes to, and degrees down.</summary>
    const float Behind = 9, Above = 5, LooksDown = 25;

    /// <summary>He likes it the next time too.</summary>
    public static float Speed { get; private set; } = 12;

    Vector3 place;
    float yaw, pitch, far;

    public override bool On => LXGameMaster.On;

    public override LXTouchControls.Mode Glass => LXTouchControls.Mode.GM;

    // ---- whom he has picked ----

    public LXBrain? Picked { get; private set; }

    /// <summary>Until then a second press bans, in unscaled time.</summary>
    public double BanUntil;

    public void Pick(LXBrain? soldier) => (Picked, BanUntil) = (soldier, 0);

    /// <summary>To look at him from behind and above.</summary>
    public void GoTo(LXBrain soldier)
    {
        if (!soldier || !soldier.Body || !soldier.Body.Body) return;
        pitch = LooksDown;
        place = soldier.Body.Body.Pelvis.Node.Position - Rotations.Euler(0, yaw, 0).Forward * Behind + Vector3.UnitY * Above;
    }

    // ---- flying ----

    public override void Begin()
    {
        Battle.OnFoot.Eyes.ShowHead();
        Pick(null);
        if (Battle.View is not { } view || !view) return;
        (place, yaw, pitch) = (view.Node.Position + Vector3.UnitY * FirstRise, view.Node.Forward.Heading, FirstPitch);
        (far, view.Far) = (view.Far, MathF.Max(view.Far, LeastFar));
        (view.FieldOfView, view.Near) = (LXPrefs.FieldOfView, LXEyes.FarNear);
        LXCursor.Hold(true);
    }

    public override void Frame()
    {
        if (Battle.Possessed is { } soldier && soldier) LXGameMaster.FilterInput(ref soldier.Input);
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
        var (walk, rise) = (LXTouch.Walk, (LXActions.Rise.Held || LXActions.Lift.Held ? 1 : 0)
            - (LXActions.Sink.Held || LXActions.Lower.Held || LXActions.Rest.Held ? 1 : 0));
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
