using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Lorvex.Bench;

/// <summary>Measurements of one room. Each stands beside a reference taken in the same run, because machines differ.</summary>
public abstract class Bench
{
    public abstract void Run();

    /// <summary>Frames follow one another at once, and only figures are printed.</summary>
    protected static void Open(params string[] switches)
    {
        Trial.Open(switches);
        Log.ToConsole = false;
        // who is drawn for is a player
        Time.LockedRate = 50;
        Time.Repeats = Engine.Headless;
    }

    /// <summary>What ./play tells the runtime, so that a player's frames are measured and not a server's.</summary>
    static readonly (string Name, string Value)[] played = [("DOTNET_GCgen0size", "4000000"), ("DOTNET_GCLOHThreshold", "3F0000"),
        ("DOTNET_TC_CallCountingDelayMs", "0"), ("GLIBC_TUNABLES", "glibc.malloc.hugetlb=1"), ("MALLOC_ARENA_MAX", "2")];

    protected static bool IsPlayed => Environment.GetEnvironmentVariable(played[0].Name) == played[0].Value;

    /// <summary>The same bench once more, as players start the game.</summary>
    protected static void Play(params string[] switches)
    {
        var start = new ProcessStartInfo("dotnet", [.. Environment.GetCommandLineArgs(), .. switches]);
        foreach (var (name, value) in played) start.Environment[name] = value;
        using var process = Process.Start(start)!;
        process.WaitForExit();
        Environment.ExitCode |= process.ExitCode;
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
        var own = double.MaxValue;
        var other = double.MaxValue;
        var garbage = 0L;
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

    /// <summary>
    /// Milliseconds for which this thread has had a core: what others do on the machine meanwhile doesn't count, and neither do waits.
    /// </summary>
    protected static double Worked
    {
        get
        {
            if (!OperatingSystem.IsLinux()) return Stopwatch.GetTimestamp() * 1e3 / Stopwatch.Frequency;
            _ = clock_gettime(OfThread, out var time);
            return time.Seconds * 1e3 + time.Nanoseconds * 1e-6;
        }
    }

    const int OfThread = 3;

    struct Timespec
    {
        public nint Seconds, Nanoseconds;
    }

    [DllImport("libc")]
    static extern int clock_gettime(int clock, out Timespec time);

    static string Say(double seconds) => seconds switch
    {
        < 1e-6 => $"{seconds * 1e9:0} ns",
        < 1e-3 => $"{seconds * 1e6:0.0} us",
        < 1 => $"{seconds * 1e3:0.00} ms",
        _ => $"{seconds:0.00} s",
    };
}
