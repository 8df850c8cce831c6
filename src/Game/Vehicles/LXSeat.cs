namespace Lorvex;

/// <summary>A place in a vehicle, and who has it.</summary>
public sealed class LXSeat
{
    /// <summary>The middle of the rider's hips, in the vehicle; and where his feet are when he has got out.</summary>
    public Vector3 At, Exit;

    public LXBrain? Rider;
}
