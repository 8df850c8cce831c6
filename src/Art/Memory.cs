namespace Lorvex.Art;

/// <summary>
/// Large pictures come and go by the gigabyte, and the runtime is in no hurry to tidy up behind them. Whoever begins a recipe while
/// much is taken tidies first; if that doesn't help he lets the others finish.
/// </summary>
static class Memory
{
    // Bytes that the program may hold when one more recipe begins, on small and on large machines, and those that must have been asked
    // for since the last tidying.
    const long Least = 1700L << 20;
    const long Most = 2700L << 20;
    const long WorthIt = 800L << 20;

    /// <summary>A third of what nobody uses as the work begins.</summary>
    static readonly long enough = Math.Clamp(Free() / 3, Least, Most);

    /// <summary>Somebody plays meanwhile, and must not feel it when we tidy up.</summary>
    public static bool Quietly { private get; set; }

    static readonly Lock gate = new();
    static int working;
    static long tidied;

    static long Free()
    {
        // the runtime knows only what it saw when it last tidied up
        GC.Collect(0);
        var seen = GC.GetGCMemoryInfo();
        return seen.TotalAvailableMemoryBytes - seen.MemoryLoadBytes;
    }

    public static void Enter()
    {
        for (var waits = false; ; waits = true)
        {
            if (waits) Thread.Sleep(50);
            lock (gate)
            {
                if (working > 0 && Environment.WorkingSet > enough)
                {
                    if (GC.GetTotalAllocatedBytes() - tidied < WorthIt) continue;
                    if (Quietly) GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: false);
                    else GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive);
                    tidied = GC.GetTotalAllocatedBytes();
                    if (Environment.WorkingSet > enough) continue;
                }
                working++;
                return;
            }
        }
    }

    public static void Leave()
    {
        lock (gate) working--;
    }
}
