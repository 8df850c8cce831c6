namespace Lorvex;

/// <summary>What a desktop player wants to see on the battle screen. Each choice is kept at once.</summary>
public static partial class LXPcHud
{
    public static readonly string[] StyleNames = ["Realistic", "Classic"];

    public static bool Pc => LXTouchControls.Desktop && !Engine.Headless;

    /// <summary>One of <see cref="StyleNames"/>.</summary>
    public static int Style
    {
        get => Math.Clamp(Prefs.GetInt("lx.pchud"), 0, 1);
        set => Set("lx.pchud", Math.Clamp(value, 0, 1));
    }

    public static bool IdleFade
    {
        get => Prefs.GetInt("lx.pchud.fade", 1) != 0;
        set => Set("lx.pchud.fade", value ? 1 : 0);
    }

    public static bool KeyHints
    {
        get => Prefs.GetInt("lx.pchud.keys", 1) != 0;
        set => Set("lx.pchud.keys", value ? 1 : 0);
    }

    public static bool Lens
    {
        get => Prefs.GetInt("lx.pchud.lens") != 0;
        set => Set("lx.pchud.lens", value ? 1 : 0);
    }

    static void Set(string key, int value)
    {
        Prefs.SetInt(key, value);
        Prefs.Save();
    }
}
