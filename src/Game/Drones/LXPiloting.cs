namespace Lorvex;

/// <summary>The player flies a drone: he sees what it sees, and his soldier crouches over the tablet meanwhile.</summary>
public sealed class LXPiloting(LXBattle battle) : LXActivity(battle)
{
    // Degrees: how far one looks up and down.
    internal const float HighestLook = -70;
    internal const float LowestLook = 80;

    /// <summary>Degrees that the lens takes in; a camera drone's zooms in from there.</summary>
    const float FieldOfView = 100;

    /// <summary>Metres: its own nose is before the lens.</summary>
    const float Near = 0.02f;

    /// <summary>A drone turns more slowly than its pilot's own head by this.</summary>
    const float Calmer = 0.9f;

    /// <summary>Degrees a second by which keys turn a gimbal.</summary>
    const float GimbalRate = 60;

    // Seconds for which the last picture stays when the drone is gone, and for which its blast shakes it.
    const double EndSeconds = 1.1;
    const double JoltSeconds = 0.07;

    // What the aim is tried on: so thick a ray, from so far ahead and so long, in metres.
    const float AimWidth = 0.45f;
    const float AimFrom = 0.6f;
    const float AimReach = 450;

    static LXPiloting? Now => LXPlaying.Now as LXPiloting;

    /// <summary>Which he looks through; none while he doesn't fly.</summary>
    public static LXDrone? Drone => Now is { drone: { } seen } && seen ? seen : null;

    /// <summary>He looks at somebody's drone, or at what is left of its picture.</summary>
    public static bool Busy => Now != null;

    /// <summary>An enemy or a vehicle is in the middle of the picture.</summary>
    public static bool Locked => Now is { aimed: true };

    /// <summary>What a pilot reads when nothing of his drone is left but noise; none while he flies.</summary>
    public static string? EndText => Now is not { endedAt: > 0, endReason: var why } ? null
        : why == LXDrone.End.BatteryDead ? "BATTERY DEAD" : "SIGNAL LOST";

    /// <summary>How much of the picture is lost, 0..1.</summary>
    public static float Static => Now?.feed is { } feed && feed ? feed.Lost : 0;

    /// <summary>One on a fibre sees warmth, unless its pilot wants colours.</summary>
    static bool FibreThermal { get; set; } = true;

    /// <summary>He has his tablet in his hands.</summary>
    bool connected;

    bool aimed;

    LXDrone? drone;
    DroneFeed? feed;
    LXTablet? tablet;
    Node? nose;
    double endedAt = -100;
    LXDrone.End endReason;
    float yaw, pitch;
    Vector3 eyeAt;
    Quaternion eyeTurn = Quaternion.Identity;

    public override bool On => connected && Battle.OnFoot.Soldier is { Alive: true };

    public override LXTouchControls.Mode Glass => LXTouchControls.Mode.Drone;
    public override bool DroneKeys => true;

    /// <summary>Above the tablet.</summary>
    public override float? NoticeAt => 42;

    /// <summary>A camera drone's cross turns the camera, which also looks aside by it.</summary>
    public override int? Pad(int slot) => (Drone, slot) switch
    {
        ({ Dji: not null }, LXPadMap.Up) => (int)LXActions.CameraUp.Code,
        ({ Dji: not null }, LXPadMap.Down) => (int)LXActions.CameraDown.Code,
        ({ Dji: not null }, LXPadMap.LB) => (int)LXActions.Thermal.Code,
        ({ Dji: not null }, LXPadMap.RB) => (int)LXActions.CameraZoom.Code,
        ({ Dji: not null }, LXPadMap.Left or LXPadMap.Right) => LXPadMap.None,
        ({ Dji: null }, LXPadMap.X) => (int)LXActions.Drop.Code,
        (_, LXPadMap.Left) => (int)LXActions.Thermal.Code,
        _ => null,
    };

    /// <summary>His drone may look at him.</summary>
    public override bool OutOfHisEyes => false;

    /// <summary>Whoever has one in the air connects to it with the tablet's key; the same puts it away.</summary>
    public override void ReadSwitch()
    {
        if (LXActions.Tablet.Pressed && Battle.OnFoot.Soldier is { Alive: true } && !LXScreens.Take(LXTakes.Keys)) Toggle();
    }

    void Toggle()
    {
        if (connected)
        {
            if (Drone != null)
                Battle.Notice?.Invoke(LXPcHud.Keyed("Tablet away - drone hovering. CONNECT to fly it again", LXActions.Tablet));
            connected = false;
        }
        else if (LXEmote.NeedsHands(Battle.OnFoot.Soldier!)) return;
        else if (LXDrones.LocalDrone() is { } own)
        {
            drone = own;
            connected = true;
            endedAt = -100;
            LXDrones.Do(LXDrones.Act.Connect);
        }
        else Battle.Notice?.Invoke(NoneUp);
    }

    /// <summary>By the reader's own key.</summary>
    static string NoneUp => LXLang.T("No drone in the air - deploy one first (DRONE X)") is var text
        && (LXPcHud.Pc || LXTouchControls.PadRecent) ? text.Replace(" X)", $" {LXPcHud.Key(LXActions.LaunchDrone)})") : text;

    public override void Begin()
    {
        yaw = drone!.Yaw;
        pitch = 0;
        Battle.OnFoot.Eyes.ShowHead();
        LXEmote.Play(LXEmote.Kind.Pilot);
        drone.Ended += Ended;
        if (Battle.View is not { } view || !view) return;
        nose = DroneLook.Nose(view.Node, drone.Kind);
        feed = view.Node.GetOrAdd<DroneFeed>();
        feed.Cheap = !drone.Kind.Camera;
        feed.Enabled = true;
        feed.Cut(DroneFeed.LostAt(drone));
        tablet = new();
    }

    void Ended(LXDrone flown)
    {
        if (flown == drone)
        {
            endedAt = Time.Unscaled;
            endReason = flown.EndReason;
        }
    }

    // ---- his hands ----

    public override void Frame()
    {
        var soldier = Battle.OnFoot.Soldier!;
        soldier.Input = soldier.Input.AtRest();
        if (endedAt > 0 || Drone is not { } flown)
        {
            connected = endedAt > 0 && Time.Unscaled - endedAt < EndSeconds && !LXHealth.Mine.Down;
            return;
        }
        if (LXActions.Drop.Pressed) LXDrones.Do(LXDrones.Act.Abandon);
        if (LXActions.Fire.Pressed)
        {
            LXDrones.Do(LXDrones.Act.Fire);
            if (flown.Puppet) flown.Drop();
        }
        if (LXActions.Thermal.Pressed) SwitchThermal();
        var look = LXPrefs.Sensitivity * Calmer * LXTouch.Look;
        var walk = LXTouch.Walk;
        flown.Stick = new(walk.X, (LXActions.Climb.Held ? 1 : 0) - (LXActions.Descend.Held ? 1 : 0), walk.Y);
        flown.Boost = LXActions.Boost.Held;
        if (flown.Dji is { } camera)
        {
            LookAround(flown, camera, look.X, look.Y);
            return;
        }
        yaw += look.X;
        pitch = Math.Clamp(pitch - look.Y, HighestLook, LowestLook);
        // a copy is moved by the host, and only its attitude is the pilot's own
        if (flown.Puppet) LXFpv.Orient(flown, Time.Delta);
        // with the gamepad in acro the drone itself says where it looks
        if (LXFpv.LocalAcro(flown, out _, out _)) yaw = flown.Yaw;
        else
        {
            flown.Yaw = yaw;
            flown.Pitch = pitch;
        }
    }

    /// <summary>The mouse turns the drone, and its camera up and down; so do keys. A gamepad's cross turns it to all sides.</summary>
    void LookAround(LXDrone flown, LXDji camera, float right, float up)
    {
        var aside = 0f;
        if (LXTouchControls.PadRecent && Gamepads.Current is { } pad)
        {
            (flown.Stick, var turn) = LXDji.PadSticks(pad.LeftStick, pad.RightStick);
            right = turn * Time.Delta;
            up = 0;
            aside = MathF.Round(pad.DPad.X);
        }
        var keys = (LXActions.CameraUp.Held ? 1 : 0) - (LXActions.CameraDown.Held ? 1 : 0);
        var turned = GimbalRate * Time.UnscaledDelta;
        camera.Look(up + keys * turned, aside * turned);
        if (LXActions.CameraZoom.Pressed) camera.CycleZoom();
        flown.Yaw = yaw += right;
    }

    /// <summary>By a key, or by a button on the glass.</summary>
    public static void SwitchThermal()
    {
        if (Drone is not { } flown) return;
        if (flown.Dji is { } camera) camera.Thermal ^= true;
        else if (flown.Kind.Fibre) FibreThermal ^= true;
    }

    /// <summary>His picture shows warmth.</summary>
    public static bool Thermal => Drone is { } flown && (flown.Dji?.Thermal ?? flown.Kind.Fibre && FibreThermal);

    // ---- his eyes ----

    public override void Late()
    {
        if (Battle.View is not { } view || !view) return;
        var flown = Drone;
        if (flown != null)
        {
            eyeAt = flown.Look.Eye.Position;
            eyeTurn = Sight(flown);
        }
        var jolted = endReason >= LXDrone.End.Impact && Time.Unscaled - endedAt < JoltSeconds;
        view.Node.SetPose(eyeAt, jolted ? eyeTurn * Rotations.Euler(Rand.Range(-7f, 7), Rand.Range(-7f, 7), Rand.Range(-12f, 12))
            : eyeTurn);
        view.FieldOfView = FieldOfView / (flown?.Dji?.Zoom ?? 1);
        view.Near = Near;
        view.Replacement = Thermal ? Shader.Find("Hidden/Lorvex/Thermal") : null;
        tablet!.Hold(view, Battle.OnFoot.Soldier!);
        aimed = flown != null && endedAt < 0 && HasTarget(flown);
        if (endedAt > 0) feed!.Cut(1);
        else if (flown != null) feed!.Follow(DroneFeed.LostAt(flown));
    }

    Quaternion Sight(LXDrone flown) => flown.Dji is { } camera ? camera.View
        // the host's word on how it lies comes late: he would feel drunk
        : flown.Puppet && !LXFpv.LocalAcro(flown, out _, out _)
            ? Rotations.Euler(pitch, yaw, flown.Node.Rotation.ToEuler().Z) * flown.Look.Eye.LocalRotation
        : flown.Look.Eye.Rotation;

    bool HasTarget(LXDrone flown)
    {
        var way = eyeTurn.Forward;
        if (!Physics.Sphere(eyeAt + way * AimFrom, AimWidth, way, AimReach, out var hit, LXLayers.Solid)) return false;
        return LXCar.Of(hit.Collider) is { Wrecked: false }
            || LXShotQuery.ZoneOf(hit.Collider)?.Owner.Get<LXBrain>() is { Alive: true } soldier && soldier.Team != flown.Team;
    }

    /// <summary>It hovers and waits for him, and he has his hands for something else.</summary>
    static void Leave(LXDrone flown)
    {
        if (!LXNet.IsClient) LXDrones.Park(flown, landed: false);
        LXDrones.Do(LXDrones.Act.Disconnect);
    }

    public override void End()
    {
        if (drone)
        {
            drone!.Ended -= Ended;
            LXFpv.LetGo(drone);
            if (drone.Flying && Battle.OnFoot.Soldier is { Alive: true }) Leave(drone);
        }
        if (feed) feed!.Enabled = false;
        if (nose) nose!.Destroy();
        tablet?.PutAway(Battle.View);
        if (Battle.View is { } view && view) view.Replacement = null;
        drone = null;
        connected = false;
        endedAt = -100;
        feed = null;
        nose = null;
        tablet = null;
        endReason = LXDrone.End.None;
        aimed = false;
        LXEmote.Play(LXEmote.Kind.None);
    }
}
