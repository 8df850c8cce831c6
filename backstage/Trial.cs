namespace Lorvex.Backstage;

/// <summary>How stages, benches and tests begin: nothing that they do is done to the profile of whoever starts them.</summary>
public static class Trial
{
    /// <summary>Unless the switches name a folder, everything is kept in a new one, which goes with the process.</summary>
    public static void Open(params string[] switches)
    {
        Engine.Open(switches.Contains("-lxdata") ? switches : [.. switches, "-lxdata", Passing()]);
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
