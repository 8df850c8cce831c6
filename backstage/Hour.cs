namespace Lorvex.Backstage;

/// <summary>One kind of light and air: what a landscape is looked at in.</summary>
sealed record Hour(string Name, float Height, float Heading, Color Sun, float Strength, Color Above, Color Middle, Color Ground,
    Color Fog, float Density,
    float Cover, Color Zenith, Color Horizon, float Wet = 0, float Stars = 0, Color? Cloud = null, Color? CloudShade = null)
{
    public static readonly Hour[] All =
    [
        new("low-sun", 9, 62, new(1, 0.72f, 0.45f), 2.1f, new(0.44f, 0.5f, 0.62f), new(0.44f, 0.41f, 0.4f), new(0.2f, 0.17f, 0.14f),
            new(0.74f, 0.65f, 0.56f), 0.0016f,
            0.45f, new(0.26f, 0.38f, 0.56f), new(0.82f, 0.68f, 0.54f)),
        new("noon", 42, 130, new(1, 0.95f, 0.87f), 1.5f, new(0.52f, 0.57f, 0.64f), new(0.44f, 0.43f, 0.41f), new(0.22f, 0.2f, 0.17f),
            new(0.66f, 0.69f, 0.71f), 0.0014f,
            0.5f, new(0.22f, 0.34f, 0.54f), new(0.68f, 0.7f, 0.7f)),
        new("rain", 35, 130, new(0.8f, 0.85f, 0.9f), 0.25f, new(0.5f, 0.53f, 0.56f), new(0.42f, 0.43f, 0.44f), new(0.24f, 0.23f, 0.22f),
            new(0.5f, 0.52f, 0.54f), 0.0034f,
            0.98f, new(0.42f, 0.44f, 0.47f), new(0.52f, 0.54f, 0.56f), Wet: 1, Cloud: new(0.56f, 0.58f, 0.6f),
            CloudShade: new(0.33f, 0.35f, 0.38f)),
        new("fog", 30, 130, new(0.9f, 0.9f, 0.9f), 0.3f, new(0.6f, 0.62f, 0.64f), new(0.5f, 0.51f, 0.52f), new(0.3f, 0.29f, 0.28f),
            new(0.66f, 0.68f, 0.69f), 0.013f,
            0.95f, new(0.6f, 0.62f, 0.64f), new(0.66f, 0.68f, 0.69f), Wet: 0.4f),
        new("night", 38, 200, new(0.55f, 0.66f, 0.92f), 0.14f, new(0.1f, 0.13f, 0.21f), new(0.07f, 0.09f, 0.15f),
            new(0.035f, 0.045f, 0.075f), new(0.03f, 0.04f, 0.06f), 0.0012f,
            0.3f, new(0.01f, 0.018f, 0.045f), new(0.035f, 0.045f, 0.075f), Stars: 0.8f, Cloud: new(0.08f, 0.09f, 0.12f),
            CloudShade: new(0.03f, 0.035f, 0.05f)),
    ];

    /// <summary>A sky and a sun under it, ready for any hour.</summary>
    public static Light Sky()
    {
        Surroundings.Scene.Sky = new Material("Lorvex/Sky");
        var sun = new Node("sun").Add(new Light { Kind = LightKind.Sun, Shadows = true });
        return sun;
    }

    public void Comes(Light sun)
    {
        sun.Color = Sun;
        sun.Intensity = Strength;
        sun.Node.Rotation = Rotations.Euler(Height, Heading + 180, 0);
        var air = Surroundings.Scene;
        var sky = air.Sky!;
        air.AmbientSky = Above;
        air.AmbientMiddle = Middle;
        air.AmbientGround = Ground;
        air.Fog = FogKind.Squared;
        air.FogColor = Fog;
        air.FogDensity = Density;
        air.Set("_LXWet", Wet);
        sky.Set("_Zenith", Zenith);
        sky.Set("_Horizon", Horizon);
        sky.Set("_Dust", Fog);
        sky.Set("_SunColor", Sun * Math.Min(Strength, 1));
        sky.Set("_Cover", Cover);
        sky.Set("_Stars", Stars);
        sky.Set("_CloudColor", Cloud ?? new Color(0.95f, 0.93f, 0.9f));
        sky.Set("_CloudShade", CloudShade ?? new Color(0.45f, 0.45f, 0.48f));
    }
}
