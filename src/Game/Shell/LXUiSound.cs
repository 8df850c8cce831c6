namespace Lorvex;

/// <summary>The clicks of all screens.</summary>
public static class LXUiSound
{
    const float Gap = 0.04f, Level = 0.8f;

    public static float Volume = 1;

    static SoundSource? source;
    static double last = double.MinValue;

    public static void Click() => Play("ui_tick");
    public static void Open() => Play("ui_tick");
    public static void Confirm() => Play("ui_confirm");
    public static void Back() => Play("ui_back");

    static void Play(string name)
    {
        if (Engine.Headless || Time.Unscaled - last < Gap) return;
        last = Time.Unscaled;
        if (!source)
        {
            source = new Node("Lorvex UI sound").Keep().Add<SoundSource>();
            (source.Spatial, source.IgnoresPause) = (0, true);
        }
        source.PlayOnce(Resources.Get<SoundClip>("Lorvex/Sounds/Ui/" + name), Volume * Level * LXPrefs.InterfaceVolume);
    }
}
