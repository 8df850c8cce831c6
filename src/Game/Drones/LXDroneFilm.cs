using System.Collections;

namespace Lorvex;

/// <summary>F10 in flight: a film of exactly what the pilot's tablet shows, with all that is written on it.</summary>
public sealed class LXDroneFilm : Component
{
    const int Lines = 432;
    const int Narrowest = 384;
    const int Widest = 1280;
    const int PicturesASecond = 15;

    LXVideo? film;

    static LXDroneFilm? Mine => World.First<LXDroneFilm>();

    /// <summary>Its clock, while one is taken.</summary>
    public static string? Length => Mine?.film?.Length;

    /// <summary>A red light that blinks once a second while one is taken.</summary>
    public static bool Blinks => Mine is { film: not null } && Time.Unscaled % 1 < 0.6;

    public static void ToggleRecording()
    {
        if (Mine is not { } camera || !LXPiloting.Busy) return;
        if (camera.film != null) camera.Stop();
        else camera.Begin();
    }

    protected override void Frame()
    {
        if (film != null && (!LXPiloting.Busy || film.Over)) Stop();
        else if (LXActions.RecordFlight.Pressed) ToggleRecording();
    }

    void Begin()
    {
        var width = LXVideo.WidthFor(Window.Width, Window.Height, Lines, Narrowest, Widest);
        film = LXVideo.Begin("drone", width, Lines, PicturesASecond);
        if (film != null) Run(Film());
    }

    void Stop()
    {
        film!.End();
        film = null;
    }

    /// <summary>When all that the tablet shows is drawn.</summary>
    IEnumerator Film()
    {
        for (var taken = film; taken == film && taken != null;)
        {
            yield return Wait.EndOfFrame;
            if (taken != film || !taken.Due || Window.Minimised) continue;
            Pictures.CopyScreen(LXTablet.Screen, taken.Picture);
            taken.Frame();
        }
    }
}
