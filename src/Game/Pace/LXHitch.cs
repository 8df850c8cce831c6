using System.Diagnostics;

namespace Lorvex;

/// <summary>Tells the log what kept the screen from moving: long pieces of work, and slow frames while the game starts or loads.</summary>
public sealed class LXHitch : Component
{
    const int MostLines = 200;

    static readonly Stopwatch watch = Stopwatch.StartNew();
    static long last;
    int logged;

    public static string Stage { get; private set; } = "démarrage";

    /// <summary>One piece of work ends here, another begins.</summary>
    public static void Mark(string stage)
    {
        var now = watch.ElapsedMilliseconds;
        if (now - last > 40) Log.Info($"[LX] étape « {Stage} » : {now - last} ms");
        last = now;
        Stage = stage;
    }

    /// <summary>Seconds: longer frames are told.</summary>
    const double Long = 0.2;

    /// <summary>So many seconds after its start the game is still young.</summary>
    const double Young = 180;

    protected override void Frame()
    {
        Note(Time.UnscaledDelta, Time.Real);
        Delays.Watched = Time.Real < Young || LXLoader.Busy;
    }

    internal void Note(double frame, double sinceStart)
    {
        if (frame <= Long || sinceStart >= Young && !LXLoader.Busy || logged >= MostLines) return;
        logged++;
        var why = Delays.Last == "" ? "" : $" : {Delays.Last}";
        Log.Info($"[LX] GEL {Math.Round(frame * 1000)} ms (étape « {Stage} », {sinceStart:0.0} s){why}");
    }
}
