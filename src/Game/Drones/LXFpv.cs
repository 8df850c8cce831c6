namespace Lorvex;

/// <summary>
/// With a gamepad one flies as racers do: sticks turn the drone and it stays as it lies, thrust pushes it where its top points. The
/// pilot's own machine knows its attitude first; the host trusts what it hears for a second.
/// </summary>
public static class LXFpv
{
    // Degrees a second at full stick.
    const float PitchRate = 430;
    const float YawRate = 230;

    // How far the camera looks up, so that one sees ahead when it leans forward.
    public const float CameraTilt = 26;
    public const float PlainTilt = 8;

    const float DeadZone = 0.07f;
    const double TrustSeconds = 1;

    internal sealed class Attitude
    {
        public Quaternion Turn = Quaternion.Identity;

        /// <summary>0..1: the half holds a level drone.</summary>
        public float Throttle = 0.5f;

        public bool Boost, Remote;
        public double At;
    }

    static float Zoned(float stick) => MathF.Abs(stick) < DeadZone ? 0 : MathF.Sign(stick) * (MathF.Abs(stick) - DeadZone) / (1 - DeadZone);

    /// <summary>Fine around the middle.</summary>
    static float Expo(float stick) => Zoned(stick) is var moved ? 0.72f * moved * moved * moved + 0.28f * moved : 0;

    /// <summary>There is one as long as its pilot has an attitude of his own.</summary>
    static Gamepad Pad => Gamepads.Current!;

    static bool LocalPilot(LXDrone drone) => LXPiloting.Drone == drone;

    static Attitude? Of(LXDrone drone)
    {
        var known = drone.Attitude;
        if (!LocalPilot(drone)) return known is { Remote: true } && Time.Now - known.At < TrustSeconds ? known : null;
        if (!LXTouchControls.PadRecent || Gamepads.Current == null)
        {
            LetGo(drone);
            return null;
        }
        if (known is not { Remote: false })
        {
            drone.Attitude = known = new() { Turn = Rotations.Euler(0, drone.Yaw, 0) };
            Tilt(drone, CameraTilt);
        }
        known.Throttle = Math.Clamp(0.5f + 0.5f * Zoned(Pad.LeftStick.Y), 0, 1);
        known.Boost = Pad.Held(PadButton.RightShoulder);
        return known;
    }

    static void Tilt(LXDrone drone, float up) => drone.Look.Eye.LocalRotation = Rotations.Euler(-up, 0, 0);

    /// <summary>Its pilot has no gamepad in his hands any more: it levels out, and begins level the next time.</summary>
    public static void LetGo(LXDrone drone)
    {
        if (drone.Attitude is not { Remote: false }) return;
        drone.Attitude = null;
        Tilt(drone, PlainTilt);
    }

    /// <summary>False: it is steered some other way.</summary>
    public static bool Steer(LXDrone drone, out Vector3 push)
    {
        push = default;
        if (drone.Kind.Camera || Of(drone) is not { } now) return false;
        const float gravity = 9.81f;
        var thrust = now.Throttle <= 0.5f ? 2 * now.Throttle * gravity : (1 + 2 * (now.Throttle - 0.5f) * (now.Boost ? 3.2f : 2)) * gravity;
        var speed = drone.Velocity;
        push = now.Turn.Up * thrust - Vector3.UnitY * gravity - 0.35f * speed - 0.012f * speed.Length() * speed;
        return true;
    }

    public static bool Orient(LXDrone drone, float seconds)
    {
        if (!drone.Flying || !drone.PlayerFlown || drone.Kind.Camera || Of(drone) is not { } now) return false;
        if (!now.Remote)
        {
            var (left, right) = (Pad.LeftStick, Pad.RightStick);
            now.Turn = Quaternion.Normalize(now.Turn * Rotations.Euler(Expo(right.Y) * PitchRate * seconds,
                Expo(left.X) * YawRate * seconds,
                -Expo(right.X) * PitchRate * seconds));
        }
        drone.Node.Rotation = now.Turn;
        drone.Yaw = now.Turn.Forward.Heading;
        return true;
    }

    /// <summary>What a player's machine says of his drone.</summary>
    public static void SetRemote(LXDrone drone, Quaternion turn, float throttle, bool boost) => drone.Attitude =
        new() { Turn = turn, Throttle = Math.Clamp(throttle, 0, 1), Boost = boost, Remote = true, At = Time.Now };

    public static void ClearRemote(LXDrone drone)
    {
        if (drone.Attitude is { Remote: true }) drone.Attitude = null;
    }

    /// <summary>For the host, who flies what this machine's player holds.</summary>
    public static bool LocalAcro(LXDrone drone, out Quaternion turn, out float throttle)
    {
        turn = Quaternion.Identity;
        throttle = 0.5f;
        if (drone.Attitude is not { Remote: false } known) return false;
        turn = known.Turn;
        throttle = known.Throttle;
        return true;
    }
}
