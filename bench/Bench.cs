using System.Diagnostics;

namespace Lorvex.Bench;

/// <summary>Measurements of one room. Each stands beside a reference taken in the same run, because machines differ.</summary>
public abstract class Bench
{
    public abstract void Run();

    /// <summary>
    /// Prints the best of several runs of both, in the unit given, their ratio, and the bytes that one run leaves behind.
    /// <paramref name="count"/> is how many things one run handles: the time is for one of them.
    /// </summary>
    protected static void Compare(string what, Action run, string referenceName, Action reference, int count = 1, int rounds = 15)
    {
        var (own, garbage) = Best(run, rounds);
        var (other, _) = Best(reference, rounds);
        Console.WriteLine($"  {what}: {Say(own / count)}, {own / other:0.00} x {referenceName} ({Say(other / count)}), {garbage} bytes");
    }

    static (double Seconds, long Garbage) Best(Action run, int rounds)
    {
        // the runtime compiles hot code anew after a while: wait for that
        var warm = Stopwatch.StartNew();
        while (warm.ElapsedMilliseconds < 400)
        {
            run();
            Thread.Sleep(1);
        }
        var best = double.MaxValue;
        var garbage = long.MaxValue;
        for (var i = 0; i < rounds; i++)
        {
            var watch = Stopwatch.StartNew();
            var bytes = GC.GetAllocatedBytesForCurrentThread();
            run();
            best = Math.Min(best, watch.Elapsed.TotalSeconds);
            garbage = Math.Min(garbage, GC.GetAllocatedBytesForCurrentThread() - bytes);
        }
        return (best, garbage);
    }

    static string Say(double seconds) => seconds switch
    {
        < 1e-6 => $"{seconds * 1e9:0} ns",
        < 1e-3 => $"{seconds * 1e6:0.0} us",
        < 1 => $"{seconds * 1e3:0.00} ms",
        _ => $"{seconds:0.00} s",
    };
}
