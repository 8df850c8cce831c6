using System.Globalization;

namespace Lorvex.Platform;

/// <summary>What a program is made of: services before the first scene, the scene, services after it, each in order.</summary>
public sealed record StartUp(string FirstScene, (string Name, Action Begin)[] Before, (string Name, Action Begin)[] After);

/// <summary>The process: begins, runs frames, ends with a code.</summary>
public static class Engine
{
    static int exitCode;
    static bool quitting;
    static bool open;

    /// <summary>No window, GPU, sound, fonts or GUI callbacks; everything else is the same.</summary>
    public static bool Headless { get; private set; } = true;

    /// <summary>Asked to quit, by the window or by code. The last frame runs to its end.</summary>
    public static event Action? Quitting;

    public static int Run(string[] arguments, StartUp start)
    {
        Open(arguments);
        foreach (var (name, begin) in start.Before) Guard.Call(begin, name);
        Scenes.Load(start.FirstScene);
        Loop.RunFrame();
        foreach (var (name, begin) in start.After) Guard.Call(begin, name);
        while (!quitting) Loop.RunFrame();
        return Close();
    }

    public static bool Ended => quitting;

    public static void Quit(int code = 0)
    {
        if (quitting) return;
        quitting = true;
        exitCode = code;
        foreach (var listener in Quitting?.GetInvocationList() ?? []) Guard.Call((Action)listener, "quitting");
    }

    /// <summary>For who runs the frames himself: stages, tests, tools.</summary>
    public static void Open(params string[] arguments)
    {
        if (open) return;
        open = true;
        CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
        CultureInfo.DefaultThreadCurrentUICulture = CultureInfo.CurrentUICulture = CultureInfo.InvariantCulture;
        Switches.Set(arguments);
        if (Switches.Text("-lxdata") is { } root) Folders.Move(root);
        Headless = Switches.Has("-headless");
        if (!Headless) Window.Open();
    }

    public static void RunFrame() => Loop.RunFrame();

    public static int Close()
    {
        if (!Headless) Pictures.Finish();
        Scenes.Clear();
        Sound.Close();
        if (!Headless) Window.Close();
        Prefs.Flush();
        return exitCode;
    }
}
