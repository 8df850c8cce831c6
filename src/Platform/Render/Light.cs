namespace Lorvex.Platform;

public enum LightKind { Sun, Point, Spot }

/// <summary>A lamp on its node; sun and spot shine along z.</summary>
public sealed partial class Light : Component
{
    public LightKind Kind = LightKind.Point;
    public Color Color = Color.White;
    public float Intensity = 1;

    /// <summary>Metres at which a lamp has faded to nothing.</summary>
    public float Range = 10;

    /// <summary>The whole cone of a spot lamp, in degrees.</summary>
    public float SpotAngle = 30;

    public bool Shadows;

    /// <summary>0..1: how dark they are.</summary>
    public float ShadowStrength = 1;

    public uint Layers = uint.MaxValue;
}
