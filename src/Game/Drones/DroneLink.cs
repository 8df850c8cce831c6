namespace Lorvex;

/// <summary>The radio between a pilot and his drone: weaker with distance, behind hills, and beside an enemy's jammer.</summary>
public sealed class DroneLink(LXDrone drone)
{
    const double Pause = 0.25;

    // Metres that cost one of a hundred; what something between them costs, near the ground and above it.
    const float MetresEach = 9;
    const float BehindSomething = 38;
    const float BehindHills = 26;
    const float Noise = 3;

    // Below this it is lost, if it stays so for so long.
    const float Lost = 6;
    const float LostSeconds = 1.2f;

    const float FibreAtLeast = 92;

    /// <summary>0..100.</summary>
    public float Quality { get; private set; } = 100;

    /// <summary>Held by nobody: it needs no pilot.</summary>
    public bool Free;

    double next;
    float lostFor;

    /// <summary>What the host says of it, for the copy's own pilot.</summary>
    internal void Hear(float quality) => Quality = quality;

    internal void Lose() => Quality = 0;

    internal void Frame()
    {
        if (Time.Now < next) return;
        next = Time.Now + Pause;
        if (Free) return;
        // who faints in a vehicle doesn't fall
        if (drone.Pilot is not { Alive: true } pilot || !pilot || pilot.Body.Downed
            || pilot.Body.Phase is LXBodyPhase.Falling or LXBodyPhase.OnGround or LXBodyPhase.Collapsing)
        {
            drone.Fall(LXDrone.End.SignalLost);
            return;
        }
        var head = pilot.Body.Skeleton.Head.Node.Position + new Vector3(0, 0.3f, 0);
        var at = drone.Node.Position;
        var plain = 100 - Vector3.Distance(head, at) / MetresEach;
        if (LXDrone.Blocked(head, at)) plain -= BehindSomething;
        if (LXDrone.Blocked(head + new Vector3(0, 2, 0), at + new Vector3(0, 0.5f, 0))) plain -= BehindHills;
        Quality = Math.Clamp(Quality + 0.5f * (plain + Rand.Range(-Noise, Noise) - Quality), 0, 100);
        Quality = drone.Kind.Fibre ? MathF.Max(Quality, FibreAtLeast) : LXJammers.Jam(Quality, at, drone.Team);
        lostFor = Quality < Lost ? lostFor + (float)Pause : 0;
        if (lostFor > LostSeconds) drone.Fall(LXDrone.End.SignalLost);
    }
}
