namespace Lorvex;

/// <summary>A drone that dives onto a point, as one wants to see it: from beyond the target toward the camera, slowly first.</summary>
public sealed class FilmFpv
{
    const float Seconds = 6.5f;

    // Metres: how far beyond the target it appears, how high above the higher ground, and how high above it it ends.
    const float Beyond = 90;
    const float Height = 45;
    const float Ends = 0.3f;

    // It bends down at this share of its way, a little above where it began.
    const float BendsAt = 0.55f;
    const float Bend = 4;

    // Degrees that it points up and down.
    const float NoseUp = -30;
    const float NoseDown = 85;

    readonly LXDrone drone;
    readonly Vector3 from, bend, to;
    readonly double began = Time.Now;

    FilmFpv(LXDrone drone, Vector3 from, Vector3 target)
    {
        this.drone = drone;
        this.from = from;
        to = target + new Vector3(0, Ends, 0);
        bend = Vector3.Lerp(from, target, BendsAt) with { Y = from.Y + Bend };
    }

    public static FilmFpv Launch(Vector3 target)
    {
        var way = Camera.Main is { } lens && lens ? (target - lens.Node.Position).Flat : Vector3.Zero;
        var at = target + Beyond * (way.Length() < 1 ? Vector3.UnitZ : way.Normalised);
        at.Y = MathF.Max(target.Y, FilmCamera.Ground(at).Y) + Height;
        var drone = LXDrone.Launch(null, LXDroneKind.All[0], at, (target - at).Heading, player: true, target);
        drone.Scripted = drone.Link.Free = true;
        return new(drone, at, target);
    }

    /// <summary>0..1 of its way, after this share of its time.</summary>
    internal static float Progress(float share) => share * share * (1.6f - 0.6f * share);

    /// <summary>Every frame. False when its flight is over: it has burst, or somebody shot it down.</summary>
    public bool Fly()
    {
        if (!drone || !drone.Flying) return false;
        var share = Progress(Math.Clamp((float)(Time.Now - began) / Seconds, 0, 1));
        var at = Vector3.Lerp(Vector3.Lerp(from, bend, share), Vector3.Lerp(bend, to, share), share);
        var speed = (at - drone.Node.Position) / MathF.Max(Time.Delta, 0.001f);
        drone.Node.Position = at;
        drone.Velocity = speed;
        if (speed.LengthSquared() > 0.01f)
        {
            drone.Yaw = speed.Heading;
            drone.Pitch = Math.Clamp(speed.Pitch, NoseUp, NoseDown);
        }
        if (share < 0.999f) return true;
        drone.Detonate();
        return false;
    }
}
