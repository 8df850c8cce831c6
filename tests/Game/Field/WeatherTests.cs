namespace Lorvex.Tests;

public sealed class WeatherTests : InWorld
{
    public WeatherTests()
    {
        Scenes.Add(LXScenes.BattleScene, () =>
        {
            new Node("sun").Add(new Light { Kind = LightKind.Sun, Intensity = 2 });
            new Node("sky").Add<LXSky>();
            new Node("battle").Add<LXBattle>();
        });
        World.Begin<LXWeather>();
    }

    static void Begin(string map)
    {
        LXScenes.CurrentMap = map;
        Scenes.Load(LXScenes.BattleScene);
        Seconds(1.2f);
    }

    /// <summary>What the light, the air and the sky are like a moment after a tool has set the hour.</summary>
    static (Color Fog, float Density, Color Above, Color Sun, Vector4 Zenith) At(LXWeather.Sky sky, float time)
    {
        LXOverrides.Now.TestSky = (int)sky;
        LXOverrides.Now.TestTime = time;
        Frames();
        var air = Surroundings.Scene;
        return (air.FogColor, air.FogDensity, air.AmbientSky, World.First<Light>()!.Color, air.Sky!.Get("_Zenith"));
    }

    // worked out apart from the game: on every machine a period has the same weather
    [Theory]
    [InlineData("Serebryanka", "21121222212122121211")]
    [InlineData("Andriivka", "21111222211021121211")]
    [InlineData("Hostomel", "10010122201021020200")]
    public void EqualClocksSeeEqualWeather(string map, string wanted)
    {
        LXScenes.CurrentMap = map;
        Assert.Equal(wanted, string.Concat(Enumerable.Range(64000, 20).Select(static period => (int)LXWeather.SkyAt(period))));
    }

    [Fact]
    public void OneWeatherPassesIntoTheNextWithoutALeap()
    {
        LXScenes.CurrentMap = "Hostomel";
        for (var now = 64000 * 480.0; now < 64012 * 480.0; now += 1)
        {
            var one = LXWeather.At(now).Air;
            var next = LXWeather.At(now + 1).Air;
            Assert.True(MathF.Abs(one.Fog - next.Fog) < 0.08f && MathF.Abs(one.Rain - next.Rain) < 0.02f);
            // settled for the first 390 seconds
            if (now % 480 < 389) Assert.Equal(one, next);
        }
    }

    [Theory]
    [InlineData(0, "06:00")]
    [InlineData(0.5f, "14:32")]
    [InlineData(0.82f, "20:00")]
    [InlineData(0.91f, "01:00")]
    public void TheClockTellsTheTimeOfDay(float time, string text) => Assert.Equal(text, LXWeather.Clock(time));

    [Fact]
    public void ToolsMoveTheClockAndItGoesOn()
    {
        Begin("Hostomel");
        LXWeather.TestAt(0.4);
        Frames();
        Assert.Equal(0.4f, LXWeather.TimeOfDay, 0.01f);
    }

    [Fact]
    public void ANightLeavesNothingInTheNextNoon()
    {
        Begin("Hostomel");
        var noon = At(LXWeather.Sky.Clear, 0.33f);
        var night = At(LXWeather.Sky.Rain, 0.91f);
        Assert.True(night.Fog.G < noon.Fog.G / 3 && night.Above.G < noon.Above.G / 2 && night.Density > noon.Density * 1.5f);

        // another sky comes in the middle of the night
        Surroundings.Scene.Sky = Surroundings.Scene.Sky!.Copy();
        Frames();
        Assert.Equal(noon.Fog, At(LXWeather.Sky.Clear, 0.33f).Fog);

        // another battle begins at night
        At(LXWeather.Sky.Rain, 0.91f);
        Begin("Hostomel");
        Assert.Equal(noon, At(LXWeather.Sky.Clear, 0.33f));
    }

    [Theory]
    [InlineData("Serebryanka", 1, true)]
    [InlineData("Serebryanka", 0, false)]
    [InlineData("Hostomel", 1, false)]
    public void InWinterItSnowsInsteadOfRaining(string map, int chosen, bool winter)
    {
        Prefs.SetInt(LXWinter.PrefKey(map), chosen);
        Begin(map);
        At(LXWeather.Sky.Rain, 0.33f);
        Assert.Equal(winter, Surroundings.Scene.Get("_LXWinter") == 1);
        Assert.Equal(winter ? 0 : 1, LXWeather.RainAmount);
        Prefs.SetInt(LXWinter.PrefKey(map), 1);
    }

    [Fact]
    public void TheTabletSeesTheMapAtNoon()
    {
        Begin("Hostomel");
        var night = At(LXWeather.Sky.Clear, 0.91f);
        LXWeather.BeginMapRender();
        Assert.True(Surroundings.Scene.AmbientSky.G > night.Above.G * 2);
        LXWeather.EndMapRender();
        Assert.Equal(night.Above, Surroundings.Scene.AmbientSky);
    }
}
