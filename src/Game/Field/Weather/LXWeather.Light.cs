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

    /// <summary>From so much rain on the ground gets wet.</summary>
    const float Soaks = 0.3f;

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
        if (Surroundings.Scene.Sky != seenSky) CaptureSky();
        var now = Now;
        var seen = Seen;
        (var weather, seen.Sky) = At(now);
        seen.TimeOfDay = LXOverrides.Now.TestTime is >= 0 and var held ? held : DayOf(now);
        seen.Rain = winter ? 0 : weather.Rain;

        var hour = Hour.Of(seen.TimeOfDay);
        Soak(seen.Rain);
        Shine(hour, weather);
        if (sky && heaven != null) Paint(sky!, heaven, hour, weather);
        Blur(hour, weather);
        Rain(seen.Rain, hour.Night);
        if (winter) LXWinter.Snowfall(weather.Snow, hour.Night);
        else LXWinter.Stop();
    }

    void Soak(float rain)
    {
        var soaked = rain > Soaks ? 1 : 0;
        // who asks for a sky wants to see what it does
        wet = LXOverrides.Now.TestSky >= 0 ? soaked : Smooth.Toward(wet, soaked, Time.Delta / (soaked > 0 ? SoakSeconds : DrySeconds));
        var air = Surroundings.Scene;
        air.Set("_LXRain", rain);
        air.Set("_LXWet", wet);
        air.Set("_LXSnow", Plan.Snow);
        air.Set("_LXWinter", winter ? 1 : 0);
    }

    static MapPlan Plan => MapPlan.Of(LXScenes.CurrentMap);

    // ---- where sun and moon are, and what that does ----

    // Degrees: how high both climb, from where at least they shine, how far the sun is below the land when its day begins and ends, and
    // toward where both rise.
    const float Highest = 58;
    const float Lowest = 4;
    const float Sunken = 2;
    const float Rises = 70;

    // Sines of the sun's height: where it dawns and where it is day; up to where its light is quite warm, and from where on not at all.
    const float Dawn = -0.02f;
    const float FullDay = 0.3f;
    const float Warm = 0.05f;
    const float Plain = 0.45f;

    /// <summary>The same of the moon, when it shines as it can.</summary>
    const float FullMoonlight = 0.25f;

    /// <summary>With less daylight than this night begins.</summary>
    const float Dusk = 0.7143f;

    /// <param name="Arc">Degrees that sun or moon have gone of the 180 from rising to setting.</param>
    /// <param name="Height">Degrees above the land.</param>
    /// <param name="Warmth">Of the light, 0..1, as all that follow.</param>
    readonly record struct Hour(bool Day, float Arc, float Height, float Daylight, float Warmth, float Moonlight, float Night)
    {
        public static Hour Of(float time)
        {
            var day = time < DayShare;
            var arc = 180 * (day ? time / DayShare : (time - DayShare) / (1 - DayShare));
            var height = Highest * MathF.Sin(arc * Angles.ToRadians) - (day ? Sunken : 0);
            var slope = MathF.Sin(height * Angles.ToRadians);
            var daylight = day ? Smooth.Step(Part(slope, Dawn, FullDay)) : 0;
            return new(day, arc, height, daylight, Warmth: day ? 1 - Part(slope, Warm, Plain) : 0,
                Moonlight: day ? 0 : Smooth.Step(slope / FullMoonlight), Night: 1 - Clamp01(daylight / Dusk));
        }
    }

    // ---- sun or moon, and the light from all sides ----

    /// <summary>Of the sun's strength.</summary>
    const float MoonShare = 0.16f;

    /// <summary>Of a noon's shadows.</summary>
    const float MoonShadow = 0.45f;

    // What would be left of each light if clouds let nothing through: of sun and its shadows, of the moon, of what comes from above, from
    // the sides and from the ground.
    const float SunLeft = 0.35f;
    const float MoonLeft = 0.5f;
    const float AboveLeft = 0.6f;
    const float MiddleLeft = 0.65f;
    const float BelowLeft = 0.7f;

    static readonly Color lowSun = new(1, 0.58f, 0.32f), moonlight = new(0.55f, 0.66f, 0.92f);

    static readonly Color nightAbove = new(0.098f, 0.126f, 0.21f), nightMiddle = new(0.07f, 0.09f, 0.15f),
        nightBelow = new(0.035f, 0.045f, 0.075f);

    void Shine(Hour hour, Air weather)
    {
        var sunlight = Color.Mix(scene.Sun, lowSun, 0.85f * hour.Warmth);
        if (sun)
        {
            sun!.Node.Rotation = Rotations.Euler(MathF.Max(hour.Height, Lowest), hour.Arc + Rises, 0);
            sun.Intensity = scene.Intensity * (hour.Daylight * Left(SunLeft) + hour.Moonlight * Left(MoonLeft) * MoonShare);
            sun.Color = hour.Day ? sunlight : moonlight;
            sun.ShadowStrength = scene.Shadow * (hour.Day ? Left(SunLeft) : MoonShadow);
        }
        var air = Surroundings.Scene;
        var middle = Color.Mix(scene.Middle, sunlight * 0.5f, 0.3f * hour.Warmth);
        air.AmbientSky = Color.Mix(scene.Above * Left(AboveLeft), nightAbove, hour.Night);
        air.AmbientMiddle = Color.Mix(middle * Left(MiddleLeft), nightMiddle, hour.Night);
        air.AmbientGround = Color.Mix(scene.Below * Left(BelowLeft), nightBelow, hour.Night);

        float Left(float least) => float.Lerp(least, 1, weather.Sun);
    }

    // ---- the sky ----

    static readonly Color cloudy = new(0.55f, 0.57f, 0.6f);

    /// <summary>What becomes of a colour when clouds hide the sun, and at night.</summary>
    /// <param name="Cloudy">How bright it is then, against <see cref="cloudy"/>.</param>
    /// <param name="Share">How much of that it takes on.</param>
    readonly record struct Tone(float Cloudy, float Share, Color Night)
    {
        public Color Of(Color clear, Hour hour, Air weather) =>
            Color.Mix(Color.Mix(clear, cloudy * Cloudy, Share * (1 - weather.Sun)), Night, hour.Night);
    }

    static readonly Tone
        zenith = new(0.9f, 0.8f, new(0.01f, 0.018f, 0.045f)),
        horizon = new(1, 0.7f, nightBelow),
        dust = new(0.8f, 0.6f, new(0.04f, 0.04f, 0.05f)),
        ground = new(0, 0, new(0.02f, 0.02f, 0.025f)),
        cloud = new(1.1f, 0.6f, new(0.08f, 0.09f, 0.12f)),
        cloudShade = new(0.55f, 0.6f, new(0.03f, 0.035f, 0.05f));

    static readonly Color glow = new(0.95f, 0.5f, 0.28f), lowDisc = new(1, 0.55f, 0.3f), moonDisc = new(0.45f, 0.48f, 0.54f);

    /// <summary>Against the sun's disc.</summary>
    const float MoonSize = 1.6f;

    static void Paint(Material sky, Heaven clear, Hour hour, Air weather)
    {
        sky.Set("_Zenith", zenith.Of(clear.Zenith, hour, weather));
        sky.Set("_Horizon", Color.Mix(horizon.Of(clear.Horizon, hour, weather), glow, 0.55f * hour.Daylight * hour.Warmth * weather.Sun));
        sky.Set("_Dust", dust.Of(clear.Dust, hour, weather));
        sky.Set("_Ground", ground.Of(clear.Ground, hour, weather));
        sky.Set("_SunColor", hour.Day ? Color.Mix(clear.Disc, lowDisc, hour.Warmth) * (0.25f + 0.75f * weather.Sun) : moonDisc);
        sky.Set("_SunSize", clear.DiscSize * (hour.Day ? 1 : MoonSize));
        sky.Set("_CloudColor", cloud.Of(clear.Cloud, hour, weather));
        sky.Set("_CloudShade", cloudShade.Of(clear.CloudShade, hour, weather));
        sky.Set("_Cover", weather.Cover);
        sky.Set("_Exposure", clear.Exposure);
        sky.Set("_Stars", hour.Night * (1 - 0.7f * weather.Cover));
    }

    // ---- haze and fog ----

    static readonly Tone haze = new(0.85f, 0.7f, new(0.03f, 0.04f, 0.06f));

    /// <summary>White by day, and in the dark as bright as that.</summary>
    readonly record struct Veil(Color Color, float Dark)
    {
        public Color At(Hour hour) => Color * float.Lerp(Dark, 1, hour.Daylight);
    }

    static readonly Veil fog = new(new(0.7f, 0.72f, 0.74f), 0.6f), frost = new(new(0.8f, 0.82f, 0.85f), 0.55f);

    // How many times as thick as the scene's own: from where on fog turns haze white, and when it has.
    const float FogBegins = 2;
    const float FogFull = 5.5f;

    // A scene without haze has one from so thick weather on, so dense for each time.
    const float HazeFrom = 1.5f;
    const float HazeDensity = 0.004f;

    void Blur(Hour hour, Air weather)
    {
        var air = Surroundings.Scene;
        var thick = weather.Fog * (winter ? Plan.WinterHaze : 1);
        if (scene.Fog != FogKind.None)
        {
            air.FogStart = scene.Start / thick;
            air.FogEnd = scene.End / thick;
            air.FogDensity = scene.Density * thick;
            var color = haze.Of(scene.Haze, hour with { Night = 0 }, weather);
            color = Color.Mix(color, fog.At(hour), 0.8f * Part(thick, FogBegins, FogFull));
            if (winter) color = Color.Mix(color, frost.At(hour), 0.7f);
            air.FogColor = Color.Mix(color, haze.Night, hour.Night);
        }
        else if (thick > HazeFrom)
        {
            air.Fog = FogKind.Squared;
            air.FogDensity = HazeDensity * thick;
            air.FogColor = Color.Mix(cloudy * haze.Cloudy, haze.Night, hour.Night);
        }
    }

    static float Clamp01(float t) => Math.Clamp(t, 0, 1);

    /// <summary>How much of the way from one to the other a value has gone.</summary>
    static float Part(float value, float from, float to) => Clamp01((value - from) / (to - from));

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
