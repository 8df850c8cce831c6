namespace Lorvex;

/// <summary>The player flies a drone: he sees what it sees, and his soldier crouches over the tablet meanwhile.</summary>
public sealed class LXPiloting(LXBattle battle) : LXActivity(battle)
{
    /// <summary>Degrees: how far one looks up and down, and what the lens takes in.</summary>
    const float HighestLook = -80, LowestLook = 70, FieldOfView = 92;

    /// <summary>Seconds for which the last picture stays when the drone is gone.</summary>
    const double EndSeconds = 1.1;

    static LXPiloting? now;

    /// <summary>Which he looks through; none while he doesn't fly.</summary>
    public static LXDrone? Drone => now is { drone: { } seen } && seen ? seen : null;

    /// <summary>The drone that he flew last, and why that ended: for the screen.</summary>
    public static (string Callsign, string Why, double At) LastFlight { get; private set; } = ("", "", -100);

    /// <summary>He has his tablet in his hands.</summary>
    bool connected;

    LXDrone? drone;
    double endedAt = -100;
    float yaw, pitch;

    /// <summary>Nothing is left of the drone but noise.</summary>
    public static bool Lost => now is { endedAt: > 0 };

    public override bool On
    {
        get
        {
            // whoever has one in the air connects to it with the tablet's key; the same puts it away
            if (LXActions.Tablet.Pressed && Battle.Possessed is { Alive: true } && !LXPlaying.Covered) Toggle();
            return connected && Battle.Possessed is { Alive: true };
        }
    }

    public override LXTouchControls.Mode Glass => LXTouchControls.Mode.Drone;
    public override bool DroneKeys => true;

    void Toggle()
    {
        if (connected)
        {
            if (Drone is { } flown)
            {
                if (!LXNet.IsClient) LXDrones.Park(flown, landed: false);
                LXDrones.Do(LXDrones.Act.Disconnect);
                Battle.Notice?.Invoke(LXLang.T("Tablet away - drone hovering. CONNECT to fly it again"));
            }
            connected = false;
        }
        else if (LXDrones.LocalDrone() is { } own)
        {
            (drone, connected, endedAt) = (own, true, -100);
            LXDrones.Do(LXDrones.Act.Connect);
        }
        else Battle.Notice?.Invoke(LXLang.T("No drone in the air - deploy one first (DRONE X)"));
    }

    public override void Begin()
    {
        now = this;
        (yaw, pitch) = (drone!.Yaw, 0);
        Battle.OnFoot.Eyes.ShowHead();
        LXEmote.Play(LXEmote.Kind.Pilot);
        drone.Ended += Ended;
    }

    void Ended(LXDrone flown)
    {
        if (flown != drone) return;
        endedAt = Time.Unscaled;
        LastFlight = (flown.Callsign, flown.EndReason, Time.Unscaled);
    }

    public override void Frame()
    {
        var soldier = Battle.Possessed!;
        soldier.Input = soldier.Input.AtRest;
        if (endedAt > 0 || Drone is not { } flown)
        {
            connected = endedAt > 0 && Time.Unscaled - endedAt < EndSeconds;
            return;
        }
        if (LXActions.Drop.Pressed) LXDrones.Do(LXDrones.Act.Abandon);
        if (LXActions.Fire.Pressed) LXDrones.Do(LXDrones.Act.Fire);
        yaw += LXPrefs.Sensitivity * LXTouch.GetAxis("Mouse X");
        pitch = Math.Clamp(pitch - LXPrefs.Sensitivity * LXTouch.GetAxis("Mouse Y") * (LXPrefs.InvertY ? -1 : 1), HighestLook, LowestLook);
        var walk = LXTouch.Walk;
        flown.Stick = new(walk.X, (LXActions.Climb.Held ? 1 : 0) - (LXActions.Descend.Held ? 1 : 0), walk.Y);
        flown.Boost = LXActions.Boost.Held;
        // with the gamepad in acro the drone itself says where it looks
        if (LXFpv.LocalAcro(flown, out _, out _)) yaw = flown.Yaw;
        else (flown.Yaw, flown.Pitch) = (yaw, pitch);
    }

    public override void Late()
    {
        if (Drone is not { } flown || Battle.View is not { } view || !view) return;
        (view.FieldOfView, view.Near) = (FieldOfView, LXEyes.FarNear);
        view.Node.SetPose(flown.Look.Eye.Position, flown.Look.Eye.Rotation);
    }

    public override void End()
    {
        if (drone) drone!.Ended -= Ended;
        (now, drone, connected, endedAt) = (null, null, false, -100);
        LXEmote.Play(LXEmote.Kind.None);
    }
}
