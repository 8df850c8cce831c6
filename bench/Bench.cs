using System.Diagnostics;

namespace Lorvex.Bench;

/// <summary>Measurements of one room. Each stands beside a reference taken in the same run, because machines differ.</summary>
public abstract class Bench
{
    public abstract void Run();

    /// <summary>Frames follow one another at once, and only figures are printed.</summary>
    protected static void Open(params string[] switches)
    {
        Engine.Open(switches);
        Log.ToConsole = false;
        Time.LockedRate = 50;
    }

    /// <summary>
    /// Prints the best of several runs of both, in the unit given, their ratio, and the bytes that a run leaves behind on average.
    /// The two take turns, so that a busy machine hinders both. <paramref name="count"/> is how many things one run
    /// handles: the time is for one of them.
    /// </summary>
    protected static void Compare(string what, Action run, string referenceName, Action reference, int count = 1, int rounds = 15)
    {
        WarmUp(run);
        WarmUp(reference);
        var (own, other, garbage) = (double.MaxValue, double.MaxValue, 0L);
        for (var i = 0; i < rounds; i++)
        {
            var bytes = GC.GetAllocatedBytesForCurrentThread();
            own = Math.Min(own, Measure(run));
            garbage += GC.GetAllocatedBytesForCurrentThread() - bytes;
            other = Math.Min(other, Measure(reference));
        }
        Console.WriteLine($"  {what}: {Say(own / count)}, {own / other:0.00} x {referenceName} ({Say(other / count)}), {garbage / rounds} "
            + "bytes");
    }

    /// <summary>The runtime compiles hot code anew after a while: wait for that.</summary>
    static void WarmUp(Action run)
    {
        var warm = Stopwatch.StartNew();
        while (warm.ElapsedMilliseconds < 400)
        {
            run();
            Thread.Sleep(1);
        }
    }

    static double Measure(Action run)
    {
        var start = Stopwatch.GetTimestamp();
        run();
        return Stopwatch.GetElapsedTime(start).TotalSeconds;
    }

    static string Say(double seconds) => seconds switch
    {
        < 1e-6 => $"{seconds * 1e9:0} ns",
        < 1e-3 => $"{seconds * 1e6:0.0} us",
        < 1 => $"{seconds * 1e3:0.00} ms",
        _ => $"{seconds:0.00} s",
    };
}
