using System.Collections.Concurrent;
using System.Diagnostics;
using System.Text;

namespace Lorvex.Stages;

/// <summary>
/// A copy of the game in a process of its own, without a window, that does what it is told line by line and tells its
/// status. <see cref="Start"/> starts one; in that process <see cref="Obey"/> listens.
/// </summary>
public sealed class CommandedPlayer : IDisposable
{
    readonly Process process;
    readonly ConcurrentQueue<string> said = [];

    public IEnumerable<string> Said => said;

    CommandedPlayer(Process process)
    {
        this.process = process;
        process.OutputDataReceived += (_, line) =>
        {
            if (line.Data != null) said.Enqueue(line.Data);
        };
        process.BeginOutputReadLine();
    }

    /// <summary>If nobody ends it, it ends itself.</summary>
    /// <param name="seen">It has a window that nobody looks at, for pictures.</param>
    /// <param name="switches">Those of the game that only it has.</param>
    public static CommandedPlayer Start(string stage, string data, bool seen = false, params string[] switches) => new(Process.Start(
        new ProcessStartInfo("dotnet", [typeof(CommandedPlayer).Assembly.Location, stage, seen ? "-offscreen" : "-headless", "-obey",
            "-lxdata", data,
            "-lxresources", Folders.Resources, "-lxsize", "960x540", "--seconds", "3600", .. switches])
        {
            RedirectStandardInput = true,
            RedirectStandardOutput = true,
            // what it says in French counts to the letter, also where Windows has no console to ask for its signs
            StandardOutputEncoding = Encoding.UTF8,
        })!);

    public void Do(string command) => process.StandardInput.WriteLine(command);

    /// <summary>What it said behind this word, the newest.</summary>
    public string? Answer(string word) => said.LastOrDefault(line => line.StartsWith(word + " "))?[(word.Length + 1)..];

    /// <summary>Where it listens, as soon as it hosts; 0 before.</summary>
    public int Port => int.TryParse(Answer("port"), out var port) ? port : 0;

    /// <summary>Of memory, as the system counts it.</summary>
    public int Megabytes
    {
        get
        {
            process.Refresh();
            return (int)(process.WorkingSet64 >> 20);
        }
    }

    public bool Runs => !process.HasExited;

    /// <summary>As if the machine had lost its power. Then no file is held by it any more.</summary>
    public void Kill()
    {
        process.Kill();
        process.WaitForExit();
    }

    public void Dispose()
    {
        if (!process.HasExited) process.Kill();
        process.Dispose();
    }

    // ---- in the other process ----

    public static bool Obeys => Switches.Has("-obey");

    public static void Obey() => new Node("obedience").Keep().Add<Obedience>();
}
