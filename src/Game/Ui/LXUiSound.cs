namespace Lorvex;

/// <summary>The clicks of all screens.</summary>
public static class LXUiSound
{
    /// <summary>Two clicks closer together than this are one, in seconds.</summary>
    const float Gap = 0.04f;

    static readonly SoundKind click = new(LXAudio.Interface, 0.8f) { Own = true, IgnoresPause = true, Priority = 0 };

    static double last = double.MinValue;

    public static void Click() => Play("ui_tick");
    public static void Open() => Play("ui_tick");
    public static void Back() => Play("ui_back");

    static void Play(string name)
    {
        if (Engine.Headless || Time.Unscaled - last < Gap) return;
        last = Time.Unscaled;
        if (Resources.Get<SoundClip>("Lorvex/Sounds/Ui/" + name) is { } clip) LXAudio.Play(click, default, clip: clip);
    }
}
