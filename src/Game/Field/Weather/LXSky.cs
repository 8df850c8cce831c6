namespace Lorvex;

/// <summary>Gives a battle its sky, the light from all sides and the haze: the noon that the weather then changes.</summary>
public sealed class LXSky : Component
{
    public Color Zenith = new(0.22f, 0.34f, 0.54f);
    public Color Horizon = new(0.66f, 0.63f, 0.56f);

    /// <summary>Of the lowest air.</summary>
    public Color Dust = new(0.55f, 0.46f, 0.36f);

    public float CloudCover = 0.6f;
    public float Exposure = 1;

    Material? sky;

    protected override void Wake() => Build();

    public void Build()
    {
        if (!sky) sky = new Material("Lorvex/Sky") { Name = "Lorvex sky" };
        sky.Set("_Zenith", Zenith);
        sky.Set("_Horizon", Horizon);
        sky.Set("_Dust", Dust);
        sky.Set("_Cover", CloudCover);
        sky.Set("_Exposure", Exposure);

        var air = Surroundings.Scene;
        air.Sky = sky;
        air.AmbientSky = new(0.52f, 0.56f, 0.62f);
        air.AmbientMiddle = new(0.42f, 0.41f, 0.38f);
        air.AmbientGround = new(0.2f, 0.18f, 0.15f);
        air.Fog = FogKind.Squared;
        air.FogDensity = 0.0042f;
        air.FogColor = Color.Mix(Horizon, Dust, 0.3f);
        // as high as the tallest houses
        air.FogDepth = 40;
    }
}
