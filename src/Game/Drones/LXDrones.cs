namespace Lorvex;

/// <summary>The drones of both sides.</summary>
public static class LXDrones
{
    /// <summary>Has anybody something that flies? None do so far, and no operator puts his rifle away to start one.</summary>
    public static bool InService => false;
}
