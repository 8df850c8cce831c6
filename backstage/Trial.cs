namespace Lorvex.Backstage;

/// <summary>How stages, benches and tests begin: nothing that they do is done to the profile of whoever starts them.</summary>
public static class Trial
{
    /// <summary>
    /// Unless the switches name a folder, everything is kept in a new one, which goes with the process.
    /// <c>-prefer lx.skin3=0,lx.skin2=0</c>: as with a player who has set these.
    /// </summary>
    public static void Open(params string[] switches)
    {
        Engine.Open(switches.Contains("-lxdata") ? switches : [.. switches, "-lxdata", Passing()]);
        // benches give switches of their own
        foreach (var preference in Environment.GetCommandLineArgs().SkipWhile(static given => given != "-prefer").ElementAtOrDefault(1)
            ?.Split(',') ?? [])
            if (preference.Split('=') is [var key, var value])
                Prefs.Overlay(key, int.Parse(value));
    }

    static string Passing()
    {
        var folder = Directory.CreateTempSubdirectory("lorvex-trial-").FullName;
        AppDomain.CurrentDomain.ProcessExit += (_, _) =>
        {
            try
            {
                Directory.Delete(folder, recursive: true);
            }
            catch (Exception error) when (error is IOException or UnauthorizedAccessException)
            {
                // somebody still writes there: the system clears such folders too
            }
        };
        return folder;
    }
}
