namespace Lorvex;

/// <summary>The two sides: 0 Ukraine, 1 Russia.</summary>
public static partial class LXFactions
{
    public static readonly string[] TeamNames = ["UKRAINE", "RUSSIA"];
    public static readonly Color[] TeamColors = [new(0.25f, 0.55f, 1), new(0.95f, 0.3f, 0.25f)];
}
