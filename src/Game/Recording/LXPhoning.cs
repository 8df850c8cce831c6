namespace Lorvex;

/// <summary>The player has his telephone before his eyes: he stands, and sees what its camera sees.</summary>
public sealed class LXPhoning(LXBattle battle) : LXActivity(battle)
{
    // Metres: nothing nearer is in the picture, and no wall comes nearer to the lens.
    const float Near = 0.05f;
    const float Room = 0.1f;

    /// <summary>From a face in a cab to the windscreen.</summary>
    const float CabRoom = 0.36f;

    // Degrees: at arm's length, and of the camera at its back without zoom; that one is so many metres before his eyes.
    const float SelfieView = 62;
    const float RearView = 58;
    const float BeforeEyes = 0.72f;

    // How far above his head he holds it, and how far below that it looks: in parts of the distance, and metres.
    const float HeldHigher = 0.08f;
    const float Higher = 0.05f;
    const float LooksLower = 0.14f;
    const float MostLower = 0.35f;

    static LXPhone Phone => World.First<LXPhone>()!;

    public override bool On => LXPhone.Open && Battle.OnFoot.Soldier is { Alive: true };

    public override LXTouchControls.Mode Glass => LXTouchControls.Mode.Phone;

    /// <summary>He may film himself.</summary>
    public override bool OutOfHisEyes => false;

    public override void ReadSwitch()
    {
        if (LXActions.Phone.Pressed) LXPhone.Screen.Toggle();
    }

    public override void Begin()
    {
        LXCursor.Hold(false);
        Battle.OnFoot.Eyes.ShowHead();
        if (LXEmote.Current(Battle.OnFoot.Soldier) is LXEmote.Kind.None or LXEmote.Kind.Dig) LXEmote.Play(LXEmote.Kind.Phone);
    }

    public override void Frame()
    {
        var me = Battle.OnFoot.Soldier!;
        var eyes = Battle.OnFoot.Eyes;
        var phone = Phone;
        var look = LXTouch.Look * LXPrefs.Sensitivity + phone.TakeDrag();
        eyes.Turn(look.X, -look.Y);
        phone.Orbit(LXTouch.Walk);
        me.Input = me.Input.AtRest() with { AimPoint = me.Body.Skeleton.Head.Node.Position + 50 * Way.Forward, FirstPerson = true };
    }

    Quaternion Way => Rotations.Euler(Battle.OnFoot.Eyes.Pitch, Battle.OnFoot.Eyes.Yaw, 0);

    public override void Late()
    {
        if (Battle.View is not { } view || !view || Battle.OnFoot.Soldier is not { Alive: true } me) return;
        var phone = Phone;
        var head = me.Body.Skeleton.Head.Node.Position;
        view.Near = Near;
        if (phone.Selfie)
        {
            var away = Rotations.Euler(0, Battle.OnFoot.Eyes.Yaw + phone.Around, 0).Forward;
            var far = LXCar.CarOf(me) is { Kind.Cabin: true } ? MathF.Min(phone.Distance, CabRoom) : phone.Distance;
            var at = BeforeWalls(head, head + away * far + Vector3.UnitY * (HeldHigher * far + Higher));
            var face = head - Vector3.UnitY * MathF.Min(LooksLower * far, MostLower);
            view.FieldOfView = SelfieView;
            view.Node.SetPose(at, Rotations.Look(face - at));
        }
        else
        {
            view.FieldOfView = RearView / phone.Zoom;
            view.Node.SetPose(BeforeWalls(head, head + BeforeEyes * Way.Forward), Way);
        }
        phone.Expose(view);
    }

    /// <summary>An arm doesn't reach through walls, nor does its owner look through them.</summary>
    static Vector3 BeforeWalls(Vector3 head, Vector3 lens)
    {
        var way = lens - head;
        return Physics.Sphere(head, Room, way, way.Length(), out var wall, LXLayers.Ground) ? head + way.Normalised * wall.Distance : lens;
    }

    public override void End()
    {
        Phone.StopFilm();
        LXPhone.Screen.Close();
        if (LXEmote.Current(Battle.OnFoot.Soldier) == LXEmote.Kind.Phone) LXEmote.Play(LXEmote.Kind.None);
    }
}
