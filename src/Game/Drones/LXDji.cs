namespace Lorvex;

/// <summary>
/// What a camera drone has beyond others: it holds itself level and stops by itself, and its camera hangs on a gimbal that looks
/// where its pilot wants, closer and by warmth, too.
/// </summary>
public sealed class LXDji(LXDrone drone)
{
    // Metres a second: a full stick, the same with boost, and up and down. Aside it is slower.
    const float Fast = 11;
    const float Boosted = 16;
    const float Climb = 4.5f;
    const float Aside = 0.75f;

    // How hard it follows the stick, and at most, in metres a second squared.
    const float Follows = 2.4f;
    const float Hardest = 14;

    // Degrees it leans for each metre a second, and at most.
    const float Lean = 1.6f;
    const float MostLean = 22;

    // Degrees: the gimbal's ends. Up is positive.
    const float LowestLook = -90;
    const float HighestLook = 15;
    const float WidestPan = 70;

    const int Closest = 8;

    /// <summary>Degrees a second with a gamepad's stick.</summary>
    const float TurnRate = 90;

    /// <summary>Degrees, from the horizon and from its nose.</summary>
    public float CamPitch { get; private set; } = -20;

    public float CamYaw { get; private set; }

    /// <summary>1, 2, 4 or 8.</summary>
    public int Zoom { get; private set; } = 1;

    public bool Thermal;

    float tilt, roll;

    public Quaternion View => Rotations.Euler(-CamPitch, drone.Yaw + CamYaw, 0);

    public void Look(float up, float aside)
    {
        CamPitch = Math.Clamp(CamPitch + up, LowestLook, HighestLook);
        CamYaw = Math.Clamp(CamYaw + aside, -WidestPan, WidestPan);
    }

    public void CycleZoom() => Zoom = Zoom >= Closest ? 1 : Zoom * 2;

    /// <summary>The left stick turns and lifts it, the right one moves it.</summary>
    internal static (Vector3 Stick, float Turn) PadSticks(Vector2 left, Vector2 right) =>
        (new(Zoned(right.X), Zoned(left.Y), Zoned(right.Y)), Zoned(left.X) * TurnRate);

    static float Zoned(float stick)
    {
        const float Dead = 0.08f;
        return MathF.Abs(stick) < Dead ? 0 : MathF.Sign(stick) * (MathF.Abs(stick) - Dead) / (1 - Dead);
    }

    /// <summary>Without a stick it brakes and hovers.</summary>
    internal Vector3 Steer()
    {
        var speed = drone.Boost ? Boosted : Fast;
        var stick = drone.Stick;
        var wanted = Rotations.Euler(0, drone.Yaw, 0) * new Vector3(stick.X * speed * Aside, 0, stick.Z * speed)
            + Vector3.UnitY * stick.Y * Climb;
        return (Follows * (wanted - drone.Velocity)).Clamped(Hardest);
    }

    internal void Orient(float seconds)
    {
        var along = Vector3.Transform(drone.Velocity, Rotations.Euler(0, drone.Yaw, 0).Inverted);
        var share = Math.Clamp(4 * seconds, 0, 1);
        tilt += share * (Math.Clamp(Lean * along.Z, -MostLean, MostLean) - tilt);
        roll += share * (Math.Clamp(-Lean * along.X, -MostLean, MostLean) - roll);
        drone.Node.Rotation = Rotations.Euler(tilt, drone.Yaw, roll);
    }
}
