namespace Lorvex;

/// <summary>What a player sees of his own pain and death.</summary>
public static partial class LXRealism
{
    /// <summary>He is dead and reads who did it.</summary>
    public static bool DeadScreen { get; private set; }
}
