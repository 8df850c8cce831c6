using System.Diagnostics;
using static SDL.SDL3;

namespace Lorvex.Platform;

/// <summary>Facts about the machine, and what it does for us outside the window.</summary>
public static unsafe class Device
{
    /// <summary>Phone or tablet; a switch plays one on a desktop.</summary>
    public static bool Mobile { get; } = OperatingSystem.IsAndroid() || OperatingSystem.IsIOS() || Switches.Has("-lxmobile");

    /// <summary>Buttons and sticks on the glass. With <c>-lxtouch</c> on a desktop the mouse is the finger.</summary>
    public static bool TouchControls { get; } = Mobile || Switches.Has("-lxtouch");

    public static bool HasTouchScreen
    {
        get
        {
            if (Engine.Headless) return false;
            int count;
            var devices = SDL_GetTouchDevices(&count);
            SDL_free((nint)devices);
            return count > 0;
        }
    }

    public static int MemoryMegabytes => (int)(GC.GetGCMemoryInfo().TotalAvailableMemoryBytes >> 20);

    /// <summary>Of the fastest core, 0 where the system doesn't tell.</summary>
    public static int ClockMegahertz
    {
        get
        {
            var most = 0;
            for (var core = 0; core < Environment.ProcessorCount; core++)
            {
                var file = $"/sys/devices/system/cpu/cpu{core}/cpufreq/cpuinfo_max_freq";
                if (File.Exists(file) && int.TryParse(File.ReadAllText(file), out var kilohertz)) most = Math.Max(most, kilohertz / 1000);
            }
            return most;
        }
    }

    /// <summary>Of a phone's system; 0 elsewhere.</summary>
    public static int AndroidApi
    {
        get
        {
            var api = 0;
            while (OperatingSystem.IsAndroidVersionAtLeast(api + 1)) api++;
            return api;
        }
    }

    /// <summary>Read anew each time: ask now and then.</summary>
    public static Warmth Warmth => OperatingSystem.IsLinux() || OperatingSystem.IsAndroid() ? Warmth.Read() : Warmth.Unknown;

    /// <summary>What this process holds, in bytes.</summary>
    public static long MemoryUsed
    {
        get
        {
            using var process = Process.GetCurrentProcess();
            return process.WorkingSet64;
        }
    }

    /// <summary>What the system has promised it, used or not.</summary>
    public static long MemoryReserved
    {
        get
        {
            using var process = Process.GetCurrentProcess();
            return process.PrivateMemorySize64;
        }
    }

    // ---- the system's services ----

    public static string Clipboard
    {
        get => Engine.Headless ? ownClipboard : SDL_GetClipboardText() ?? "";
        set
        {
            if (Engine.Headless) ownClipboard = value;
            else SDL_SetClipboardText(value);
        }
    }

    static string ownClipboard = "";

    /// <summary>In the player's browser. Only web pages: an address from outside must not start programs.</summary>
    public static bool OpenPage(string address)
    {
        if (Engine.Headless || !Uri.TryCreate(address, UriKind.Absolute, out var page)
            || page.Scheme is not ("http" or "https")) return false;
        return SDL_OpenURL(page.AbsoluteUri);
    }

    public static bool KeepAwake
    {
        set
        {
            if (Engine.Headless) return;
            if (value) SDL_DisableScreenSaver();
            else SDL_EnableScreenSaver();
        }
    }

    /// <summary>The system runs out of memory: let go of what can be made again.</summary>
    public static event Action? LowMemory;

    internal static void ReportLowMemory() => Guard.Tell(LowMemory, "low memory");
}
