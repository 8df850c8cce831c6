namespace Lorvex;

/// <summary>Each side's main base is a protected zone.</summary>
public static partial class LXSafeZone
{
    /// <summary>False where a side has no base.</summary>
    public static bool BaseOf(int side, out Vector3 position)
    {
        position = default;
        if (LXBattle.Instance is not { } battle || !battle || side < 0 || side >= battle.Teams.Length || battle.Teams[side].Base is not { } marker || !marker) return false;
        position = marker.Position;
        return true;
    }
}
