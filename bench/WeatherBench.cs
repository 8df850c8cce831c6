namespace Lorvex.Bench;

/// <summary>What the weather costs each frame: clock, light, sky and haze.</summary>
public sealed class WeatherBench : Bench
{
    public override void Run()
    {
        Open("-headless");
        LXScene.Add();
        World.Begin<LXWeather>();
        Scenes.Load(LXScenes.BattleScene);
        for (var i = 0; i < 100; i++) Engine.RunFrame();

        var weather = World.First<LXWeather>()!;
        var sum = 0f;
        Compare("weather of a frame", weather.CallFrame, "1,000 noise values", () =>
        {
            for (var i = 0; i < 1000; i++) sum += Perlin.Noise(i * 0.3f, 7);
        });
    }
}
