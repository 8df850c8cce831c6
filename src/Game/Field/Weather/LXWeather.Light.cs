namespace Lorvex;

/// <summary>From the noon that the scene was made with to the light, the sky and the haze of this moment.</summary>
public sealed partial class LXWeather
{
    /// <summary>How the scene was lit before any weather.</summary>
    sealed record Base(float Intensity, Color Sun, float Shadow, Color Above, Color Middle, Color Below, FogKind Fog, Color Haze,
        float Density, float Start, float End);

    /// <summary>The colours of its sky before any weather.</summary>
    sealed record Heaven(Color Zenith, Color Horizon, Color Dust, Color Ground, Color Disc, float DiscSize, Color Cloud,
        Color CloudShade, float Exposure);

    // The whole of a quick soak, and of drying up.
    const float SoakSeconds = 90;
    const float DrySeconds = 240;

    // Degrees: how high sun and moon climb, and from where at least they shine.
    const float Highest = 58;
    const float Lowest = 4;

    /// <summary>Of the sun's strength.</summary>
    const float MoonShare = 0.16f;

    static readonly Color grey = new(0.4675f, 0.4845f, 0.51f), nightHaze = new(0.03f, 0.04f, 0.06f);
    static readonly Color moonlight = new(0.55f, 0.66f, 0.92f);

    Light? sun;
    Base scene = new(1, Color.White, 1, default, default, default, FogKind.None, default, 0, 0, 0);
    Heaven? heaven;
    Material? sky, seenSky;
    bool winter;
    float wet;

    bool Capture()
    {
        Light? brightest = null;
        foreach (var light in World.All<Light>())
            if (light.Kind == LightKind.Sun && light.Intensity > (brightest ? brightest.Intensity : 0))
                brightest = light;
        if (!brightest) return false;

        // what an earlier battle's night left is no noon
        World.First<LXSky>()?.Build();
        var air = Surroundings.Scene;
        sun = brightest;
        scene = new Base(MathF.Max(sun.Intensity, 0.3f), sun.Color, sun.ShadowStrength, air.AmbientSky,
            air.AmbientMiddle, air.AmbientGround,
            air.Fog, air.FogColor, air.FogDensity, air.FogStart, air.FogEnd);
        CaptureSky();
        winter = LXWinter.On();
        Log.Info(
            $"[LX] météo : éclairage de la scène lu (soleil {scene.Intensity:0.00}, brouillard {scene.Fog != FogKind.None} {scene.Fog})");
        return true;
    }

    void CaptureSky()
    {
        seenSky = Surroundings.Scene.Sky;
        sky = seenSky && seenSky.Has("_Zenith") ? seenSky : null;
        if (!sky) return;
        heaven = new Heaven(Read("_Zenith", default), Read("_Horizon", default), Read("_Dust", default),
            Read("_Ground", new(0.33f, 0.3f, 0.26f)),
            Read("_SunColor", new(1, 0.9f, 0.75f)), sky.GetFloat("_SunSize", 0.0018f), Read("_CloudColor", new(0.95f, 0.93f, 0.9f)),
            Read("_CloudShade", new(0.45f, 0.45f, 0.48f)), sky.GetFloat("_Exposure", 1));

        Color Read(string name, Color usual) => Color.Of(sky.Get(name, usual.ToVector()));
    }

    void Apply()
    {
        var air = Surroundings.Scene;
        if (air.Sky != seenSky) CaptureSky();

        // ---- when, and which weather ----

        var now = Now;
        var seen = Seen;
        var time = seen.TimeOfDay = LXOverrides.Now.TestTime is >= 0 and var held ? held : DayOf(now);
        (var weather, seen.Sky) = At(now);
        var day = time < DayShare;
        var arc = day ? time / DayShare * 180 : (time - DayShare) / (1 - DayShare) * 180;
        var height = (day ? -2 : 0) + Highest * MathF.Sin(arc * Angles.ToRadians);

        var plan = MapPlan.Of(LXScenes.CurrentMap);
        var thick = weather.Fog * (winter ? plan.WinterHaze : 1);
        seen.Rain = winter ? 0 : weather.Rain;
        var soaked = seen.Rain > 0.3f ? 1 : 0;
        // who asks for a sky wants to see what it does
        wet = LXOverrides.Now.TestSky >= 0 ? soaked : Smooth.Toward(wet, soaked, Time.Delta / (soaked > 0 ? SoakSeconds : DrySeconds));
        air.Set("_LXRain", seen.Rain);
        air.Set("_LXWet", wet);
        air.Set("_LXSnow", plan.Snow);
        air.Set("_LXWinter", winter ? 1 : 0);

        // ---- how much daylight there is, how warm it is, how much moonlight, how dark it is ----

        var slope = MathF.Sin(height * Angles.ToRadians);
        var daylight = day ? Smooth.Step((slope + 0.02f) / 0.32f) : 0;
        var warmth = day ? 1 - Clamp01((MathF.Max(slope, 0) - 0.05f) / 0.4f) : 0;
        var moon = day ? 0 : Smooth.Step(4 * slope);
        var night = 1 - Clamp01(1.4f * daylight);
        var through = Clamp01(weather.Sun);
        var overcast = 1 - weather.Sun;
        var warm = Color.Mix(scene.Sun, new(1, 0.58f, 0.32f), 0.85f * warmth);

        // ---- sun or moon, and the light from all sides ----

        if (sun)
        {
            sun.Node.Rotation = Rotations.Euler(MathF.Max(height, Lowest), arc + 70, 0);
            sun.Intensity = scene.Intensity * (daylight * (0.35f + 0.65f * through) + (0.5f + 0.5f * through) * MoonShare * moon);
            sun.Color = day ? warm : moonlight;
            sun.ShadowStrength = scene.Shadow * (day ? 0.35f + 0.65f * through : 0.45f);
        }
        air.AmbientSky = Color.Mix(scene.Above * (0.6f + 0.4f * through), new(0.098f, 0.126f, 0.21f), night);
        air.AmbientMiddle = Color.Mix(Color.Mix(scene.Middle, warm * 0.5f, 0.3f * warmth) * (0.65f + 0.35f * through),
            new(0.07f, 0.09f, 0.15f), night);
        air.AmbientGround = Color.Mix(scene.Below * (0.7f + 0.3f * through), new(0.035f, 0.045f, 0.075f), night);

        // ---- the sky ----

        if (sky && heaven != null)
        {
            var horizon = Color.Mix(Color.Mix(heaven.Horizon, new(0.55f, 0.57f, 0.6f), 0.7f * overcast), new(0.035f, 0.045f, 0.075f),
                night);
            sky.Set("_Zenith", Greyed(heaven.Zenith, new(0.495f, 0.513f, 0.54f), 0.8f, new(0.01f, 0.018f, 0.045f)));
            sky.Set("_Horizon", Color.Mix(horizon, new(0.95f, 0.5f, 0.28f), 0.55f * daylight * warmth * weather.Sun));
            sky.Set("_Dust", Greyed(heaven.Dust, new(0.44f, 0.456f, 0.48f), 0.6f, new(0.04f, 0.04f, 0.05f)));
            sky.Set("_Ground", Color.Mix(heaven.Ground, new(0.02f, 0.02f, 0.025f), night));
            sky.Set("_SunColor", day ? Color.Mix(heaven.Disc, new(1, 0.55f, 0.3f), warmth)
                * (0.25f + 0.75f * through) : new(0.45f, 0.48f, 0.54f));
            sky.Set("_SunSize", heaven.DiscSize * (day ? 1 : 1.6f));
            sky.Set("_CloudColor", Greyed(heaven.Cloud, new(0.605f, 0.627f, 0.66f), 0.6f, new(0.08f, 0.09f, 0.12f)));
            sky.Set("_CloudShade", Greyed(heaven.CloudShade, new(0.3025f, 0.3135f, 0.33f), 0.6f, new(0.03f, 0.035f, 0.05f)));
            sky.Set("_Cover", weather.Cover);
            sky.Set("_Exposure", heaven.Exposure);
            sky.Set("_Stars", night * (1 - 0.7f * weather.Cover));
        }

        // ---- haze and fog ----

        if (scene.Fog != FogKind.None)
        {
            air.FogStart = scene.Start / thick;
            air.FogEnd = scene.End / thick;
            air.FogDensity = scene.Density * thick;
            var haze = Color.Mix(scene.Haze, grey, 0.7f * overcast);
            haze = Color.Mix(haze, new Color(0.7f, 0.72f, 0.74f) * (0.6f + 0.4f * daylight), 0.8f * Clamp01((thick - 2) / 3.5f));
            if (winter) haze = Color.Mix(haze, new Color(0.8f, 0.82f, 0.85f) * (0.55f + 0.45f * daylight), 0.7f);
            air.FogColor = Color.Mix(haze, nightHaze, night);
        }
        else if (thick > 1.5f)
        {
            air.Fog = FogKind.Squared;
            air.FogDensity = 0.004f * thick;
            air.FogColor = Color.Mix(grey, nightHaze, night);
        }

        // ---- what falls ----

        Rain(seen.Rain, night);
        if (winter) LXWinter.Snowfall(weather.Snow, night);
        else LXWinter.Stop();

        Color Greyed(Color clear, Color cloudy, float share, Color dark) =>
            Color.Mix(Color.Mix(clear, cloudy, share * overcast), dark, night);
    }

    static float Clamp01(float t) => Math.Clamp(t, 0, 1);

    // ---- the tablet's map is drawn at noon, and without snow: under it a map would be a white sheet ----

    static readonly Quaternion noon = Rotations.Euler(Highest, 160, 0);

    static (float Sun, Color Color, float Shadow, Quaternion Turn, Color Above, Color Middle, Color Below) saved;
    static float snow, puddles;

    public static void BeginMapRender()
    {
        if (!instance || !instance.sun) return;
        var air = Surroundings.Scene;
        var scene = instance.scene;
        var sun = instance.sun;
        saved = (sun.Intensity, sun.Color, sun.ShadowStrength, sun.Node.Rotation, air.AmbientSky, air.AmbientMiddle, air.AmbientGround);
        sun.Intensity = scene.Intensity;
        sun.Color = scene.Sun;
        sun.ShadowStrength = scene.Shadow;
        sun.Node.Rotation = noon;
        air.AmbientSky = scene.Above;
        air.AmbientMiddle = scene.Middle;
        air.AmbientGround = scene.Below;
        snow = air.Get("_LXSnow");
        puddles = air.Get("_LXWet");
        air.Set("_LXSnow", 0);
        // wet ground shines where the eye is, and the map is put together from what several eyes see
        air.Set("_LXWet", 0);
    }

    public static void EndMapRender()
    {
        if (!instance || !instance.sun) return;
        var air = Surroundings.Scene;
        var sun = instance.sun;
        (sun.Intensity, sun.Color, sun.ShadowStrength, sun.Node.Rotation, air.AmbientSky, air.AmbientMiddle, air.AmbientGround) = saved;
        air.Set("_LXSnow", snow);
        air.Set("_LXWet", puddles);
    }
}
