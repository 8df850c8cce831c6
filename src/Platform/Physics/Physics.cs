namespace Lorvex.Platform;

/// <summary>Rigid bodies, joints, muscles and queries.</summary>
public static class Physics
{
    /// <summary>One step of the whole world, after the step callbacks.</summary>
    internal static void Simulate(float seconds) { }

    /// <summary>Writes drawn poses to the nodes, mixed between the last two steps.</summary>
    internal static void ShowPoses(float between) { }
}
