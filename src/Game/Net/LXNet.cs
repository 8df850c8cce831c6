namespace Lorvex;

/// <summary>The battle that several machines share. Without one, this machine decides about everything itself.</summary>
public static partial class LXNet
{
    /// <summary>In a lobby or a battle with others.</summary>
    public static bool Active { get; internal set; }

    /// <summary>This machine decides, the others follow.</summary>
    public static bool IsHost { get; internal set; }

    public static bool IsClient => Active && !IsHost;
}
