namespace Lorvex.Backstage;

/// <summary>A low sun under broken clouds, for stages on the battlefields.</summary>
static class Daylight
{
    public static void Shine()
    {
        var air = Surroundings.Scene;
        var sun = air.Sun!;
        sun.Color = new Color(1, 0.91f, 0.78f);
        sun.Intensity = 2.9f;
        sun.Node.Rotation = Rotations.Euler(24, 140, 0);
        air.AmbientSky = new(0.44f, 0.5f, 0.6f);
        air.AmbientMiddle = new(0.4f, 0.4f, 0.4f);
        air.AmbientGround = new(0.2f, 0.18f, 0.15f);
        air.Fog = FogKind.Squared;
        air.FogColor = new(0.68f, 0.7f, 0.71f);
        air.FogDensity = 0.0009f;
        air.Sky = new Material("Lorvex/Sky");
        air.Sky.Set("_Horizon", new Color(0.7f, 0.71f, 0.71f));
        air.Sky.Set("_Dust", air.FogColor);
        air.Sky.Set("_Cover", 0.62f);
    }
}
