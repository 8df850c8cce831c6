using System.Collections;

namespace Lorvex;

/// <summary>
/// "-lxshots folder": pictures of the menu and of the battle that follows, without anybody at the keys. Who starts the battle is
/// another matter: a person, or LXTestClient; with him the program ends after the last picture.
/// </summary>
public sealed class LXCapture : Component
{
    /// <summary>Of the battle: how many, and seconds of game time between them.</summary>
    const int BattlePictures = 15;

    const double Between = 5;
    const int Width = 1280, Height = 720;

    static string folder = "";

    /// <summary>The screens of the menu are still being photographed: the battle has to wait.</summary>
    public static bool InMenu { get; private set; }

    public new static bool On => folder != "";

    public static void Boot()
    {
        if (Engine.Headless || Switches.Text("-lxshots") is not { } wanted) return;
        folder = wanted;
        try
        {
            Directory.CreateDirectory(folder);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Error($"[LX] capture : {error.Message}");
        }
        InMenu = LXPerfMode.ForPictures = true;
        LXWeather.TestNoon();
        var capture = new Node("Lorvex capture").Keep().Add<LXCapture>();
        capture.Run(capture.Pass());
    }

    /// <summary>The finished screen.</summary>
    public static Wait Shot(string name)
    {
        Pictures.SaveScreen(Path.Combine(folder, name + ".jpg"));
        Log.Info($"[LX] capture {name}");
        return Wait.EndOfFrame;
    }

    /// <summary>What one camera sees, without screens; a scene may have taken it away meanwhile.</summary>
    public static Wait CamShot(Camera? camera, string name)
    {
        if (!camera) Log.Info($"[LX] capture {name} sautée (caméra détruite pendant un changement de scène)");
        else
        {
            Pictures.Save(camera!, Path.Combine(folder, name + ".jpg"), Width, Height);
            Log.Info($"[LX] capture {name}");
        }
        return Wait.EndOfFrame;
    }

    IEnumerator Pass()
    {
        yield return Wait.Until(static () => Scenes.Current.Name == LXScenes.MenuScene && !LXIntro.Active && !LXLoader.Busy);
        yield return Wait.Real(1);
        yield return Shot("menu");
        LXMultiplayer.OpenOffline();
        yield return Wait.Real(0.5);
        yield return Shot("menu_offline");
        LXMultiplayer.Close();
        yield return null;
        InMenu = false;

        yield return Wait.Until(static () => LXBattle.Instance is { Possessed: not null } && !LXLoader.Busy);
        for (var i = 1; i <= BattlePictures; i++)
        {
            yield return Wait.Seconds((float)Between);
            yield return Shot($"battle_{i:00}");
            if (i % 3 == 0) yield return CamShot(LXBattle.Instance?.View, $"view_{i:00}");
        }
        Log.Info("[LX] capture terminée");
        if (LXTestClient.On) Engine.Quit();
    }
}
