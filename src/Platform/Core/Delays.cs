using System.Diagnostics;
using System.Runtime;

namespace Lorvex.Platform;

/// <summary>What held up a frame: its long pieces of work by name, each with what it contains. For logs and benches.</summary>
public static class Delays
{
    /// <summary>Shorter pieces aren't worth a word.</summary>
    public static double LeastMilliseconds { get; set; } = 8;

    static readonly List<(string What, double Milliseconds, int Depth)> pieces = [];
    static TimeSpan paused, compiled;
    static int depth, thread;

    /// <summary>Somebody wants to know. Costs a little for each callback.</summary>
    public static bool Watched { get; set; }

    /// <summary>Of the last frame.</summary>
    public static string Last { get; private set; } = "";

    internal static void EndFrame()
    {
        depth = 0;
        thread = Environment.CurrentManagedThreadId;
        if (!Watched) return;
        var pauses = GC.GetTotalPauseDuration();
        if ((pauses - paused).TotalMilliseconds is var pause && pause >= LeastMilliseconds) pieces.Add(("garbage collection", pause, 0));
        paused = pauses;
        var compiling = JitInfo.GetCompilationTime(currentThread: true);
        if ((compiling - compiled).TotalMilliseconds is var more && more >= LeastMilliseconds) pieces.Add(("compiling", more, 0));
        compiled = compiling;
        pieces.Reverse();
        Last = string.Join(", ", pieces.Select(static piece => $"{new string('>', piece.Depth)}{piece.What} {piece.Milliseconds:0.#}"));
        pieces.Clear();
    }

    /// <summary>Until it is disposed of; its name is asked for only when it took long.</summary>
    internal static Piece Of(object? what) => Watched && Environment.CurrentManagedThreadId == thread
        ? new(what, Stopwatch.GetTimestamp(), depth++) : default;

    internal readonly struct Piece(object? what, long began, int place) : IDisposable
    {
        public void Dispose()
        {
            if (began == 0) return;
            depth = place;
            var took = Stopwatch.GetElapsedTime(began).TotalMilliseconds;
            if (took >= LeastMilliseconds) pieces.Add(($"{what}", took, place));
        }
    }
}
