using System.Collections;

namespace Lorvex;

/// <summary>Pictures of every weather of a real battle, for whoever changes how they look: <c>-lxweathershots folder</c>.</summary>
public sealed class LXWeatherShots : Component
{
    static readonly (LXWeather.Sky Sky, double Time, string Name)[] shots =
    [
        (LXWeather.Sky.Clear, 0.33, "1-clear-noon"),
        (LXWeather.Sky.Fog, 0.33, "2-fog"),
        (LXWeather.Sky.Rain, 0.33, "3-rain"),
        (LXWeather.Sky.Cloudy, 0.78, "4-cloudy-sunset"),
        (LXWeather.Sky.Clear, 0.91, "5-night-stars"),
    ];

    public static void Boot()
    {
        if (LXUnattended.Folder("-lxweathershots") is { } folder) World.Begin<LXWeatherShots>().Run(Take(folder));
    }

    static IEnumerator Take(string folder)
    {
        yield return Wait.Until(static () => LXBattle.Instance && !LXScene.Bunker && !LXLoader.Busy);
        yield return Wait.Unscaled(25);
        foreach (var (wanted, time, name) in shots)
        {
            LXOverrides.Now.TestSky = (int)wanted;
            LXWeather.TestAt(time);
            yield return Wait.Unscaled(6);
            Camera? tripod = null;
            if (Camera.Main is { } main)
            {
                tripod = new Node("weather test camera").Add<Camera>();
                tripod.CopyFrom(main);
                tripod.Depth = main.Depth + 10;
                var ahead = main.Node.Forward with { Y = 0 };
                tripod.Node.SetPose(main.Node.Position + new Vector3(0, 3, 0),
                    Rotations.Look(ahead.Length() < 0.1f ? Vector3.UnitZ : ahead) * Rotations.Euler(-6, 0, 0));
                yield return Wait.Frames(4);
            }
            Pictures.SaveScreen(Path.Combine(folder, name + ".png"));
            yield return Wait.Frames(2);
            if (tripod) tripod.Node.Destroy();
            Log.Info($"[LX] météo test : {name} ({LXWeather.Current}, {LXWeather.Clock()}, "
                + $"brouillard {Surroundings.Scene.FogDensity:0.0000}, pluie {LXWeather.RainAmount:0.00})");
            yield return Wait.Unscaled(1);
        }
        LXOverrides.Now.TestSky = -1;
        LXWeather.TestNoon();
        Log.Info("[LX] météo test : fin");
    }
}
