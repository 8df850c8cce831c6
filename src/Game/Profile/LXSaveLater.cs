namespace Lorvex;

/// <summary>
/// Rewards change the profile many times a minute: they are written together, some seconds after the first of them, and at once
/// when the player may be about to leave.
/// </summary>
public sealed class LXSaveLater : Component
{
    const double Seconds = 20;

    /// <summary>Double.MaxValue while nothing waits.</summary>
    static double due = double.MaxValue;

    static bool waits;

    /// <summary>Before the game has begun, nobody would write it later.</summary>
    public static void Mark()
    {
        due = Math.Min(due, Time.Unscaled + Seconds);
        if (!waits) Flush();
    }

    /// <summary>What couldn't be written, on a full disk perhaps, is tried again.</summary>
    public static void Flush()
    {
        Prefs.Save();
        due = Prefs.Unsaved ? Time.Unscaled + Seconds : double.MaxValue;
    }

    protected override void Wake()
    {
        waits = true;
        Scenes.Loaded += SceneLoaded;
        Window.StateChanged += Flush;
    }

    protected override void Destroyed()
    {
        waits = false;
        Scenes.Loaded -= SceneLoaded;
        Window.StateChanged -= Flush;
    }

    static void SceneLoaded(string scene) => Flush();

    protected override void Frame()
    {
        if (Time.Unscaled >= due) Flush();
    }
}
