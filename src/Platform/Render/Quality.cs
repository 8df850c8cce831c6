namespace Lorvex.Platform;

public enum ShadowQuality { Off, Hard, Soft }

/// <summary>What a player trades for speed. Everything acts from the next frame on.</summary>
public static class Quality
{
    public static ShadowQuality Shadows { get; set; } = ShadowQuality.Soft;

    /// <summary>Metres.</summary>
    public static float ShadowDistance { get; set; } = 150;

    /// <summary>Pixels along each side.</summary>
    public static int ShadowSize { get; set; } = 2048;

    /// <summary>1, 2 or 4.</summary>
    public static int Cascades { get; set; } = 4;
}
