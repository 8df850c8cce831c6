using System.Diagnostics;
using System.Runtime.CompilerServices;

namespace Lorvex.Platform;

public enum LogLevel { Information, Warning, Error, Exception }

/// <summary>The program's log: from any thread; listeners get level, text and stack.</summary>
public static class Log
{
    const int MostFailures = 1000;

    static readonly HashSet<string> said = [];
    static readonly Dictionary<string, int> failures = [];

    /// <summary>Called on the thread that writes.</summary>
    public static event Action<LogLevel, string, string>? Written;

    /// <summary>
    /// Information too goes to standard output: on servers, in tests that play by themselves, and where <c>-lxlog</c> asks for it. Warnings
    /// and errors always do.
    /// </summary>
    public static bool ToConsole { get; set; } = true;

    /// <summary>Servers write all of it into a file as well.</summary>
    public static Journal? Kept { get; set; }

    static readonly Repetitions repetitions = new();

    public static void Info(string text) => Write(LogLevel.Information, text, "");
    public static void Warn(string text) => Write(LogLevel.Warning, text, "");

    [MethodImpl(MethodImplOptions.NoInlining)]
    public static void Error(string text) => Write(LogLevel.Error, text, new StackTrace(1).ToString());

    /// <summary>What fails every frame is told the 1st, 10th, 100th ... time, with its stack only the first.</summary>
    public static void Exception(Exception error, string where = "")
    {
        var text = $"{(where.Length > 0 ? where + ": " : "")}{error.GetType().Name}: {error.Message}";
        int times;
        lock (failures)
        {
            // some texts have numbers in them that a stranger chose
            if (failures.Count > MostFailures) failures.Clear();
            times = failures[text] = failures.GetValueOrDefault(text) + 1;
        }
        if (times == 1) Write(LogLevel.Exception, text, error.ToString());
        else if (Math.Log10(times) % 1 == 0) Write(LogLevel.Exception, $"{text} ({times} times)", "");
    }

    /// <summary>A missing texture is worth one line, not one a frame.</summary>
    public static void WarnOnce(string text)
    {
        lock (said)
            if (!said.Add(text))
                return;
        Warn(text);
    }

    /// <summary>A stranger's words, which can't steer the terminal in which somebody reads them.</summary>
    public static string Plain(string words) => string.Concat(words.Where(static letter => !char.IsControl(letter)));

    static void Write(LogLevel level, string text, string stack)
    {
        if (ToConsole || level != LogLevel.Information) Print(level, text, stack);
        var listeners = Written;
        if (listeners == null) return;
        foreach (var listener in listeners.GetInvocationList())
        {
            try
            {
                ((Action<LogLevel, string, string>)listener)(level, text, stack);
            }
            catch (Exception error)
            {
                Console.Error.WriteLine(error);
            }
        }
    }

    static void Print(LogLevel level, string text, string stack)
    {
        var times = repetitions.Count(text);
        if (times == 0) return;
        var line = level == LogLevel.Information ? text : $"{level.ToString().ToLowerInvariant()}: {text}";
        if (times > 1) line = $"(x{times}) {line}";
        if (level == LogLevel.Exception && stack.Length > 0) line += "\n" + stack;
        Kept?.Add($"{DateTime.UtcNow:yyyy-MM-dd HH:mm:ss} {line}");
        try
        {
            Console.WriteLine(line);
        }
        catch (IOException)
        {
            // it goes to a file, and the disk is full
        }
    }
}
