using System.Collections.Concurrent;
using System.Runtime.CompilerServices;

namespace Lorvex.Platform;

/// <summary>
/// Threads for work that takes long. Whoever starts a thread waits until it runs: longer than a frame when all cores are busy. So they
/// stay, one more than is needed always waits, and whoever is given work sees to the next one.
/// </summary>
static class Workers
{
    static readonly BlockingCollection<Task> waiting = [];
    static int idle;

    static Workers() => Start();

    public static Task Run(Action work)
    {
        var task = new Task(work);
        waiting.Add(task);
        return task;
    }

    static void Start()
    {
        Interlocked.Increment(ref idle);
        new Thread(static () =>
        {
            while (true) DoNext();
        }) { Name = "worker", IsBackground = true }.Start();
    }

    /// <summary>On its own, so that a thread that waits doesn't hold on to what it worked on.</summary>
    [MethodImpl(MethodImplOptions.NoInlining)]
    static void DoNext()
    {
        var task = waiting.Take();
        if (Interlocked.Decrement(ref idle) == 0) Start();
        task.RunSynchronously(TaskScheduler.Default);
        Interlocked.Increment(ref idle);
    }
}
