using System.Collections.Concurrent;
using System.Diagnostics;

namespace Lorvex.Tests;

/// <summary>The program itself, as an operator starts it.</summary>
public sealed class ServerProgramTests : InWorld
{
    /// <param name="home">Services are often given none that they can write to.</param>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void AServerPlaysWithWhoeverComesUntilItIsToldToEnd(bool home)
    {
        // the other systems know no such signal, or no such home
        if (!OperatingSystem.IsLinux()) return;
        var port = Ports.Free();
        var start = new ProcessStartInfo("dotnet", [Path.Combine(AppContext.BaseDirectory, "Lorvex.dll"),
            "-headless", "-lxserver", "-bots", "4", "-port", $"{port}"]) { RedirectStandardOutput = true };
        start.Environment["XDG_DATA_HOME"] = home ? Path.Combine(Folders.Data, "server") : "/dev/null/home";
        using var server = Process.Start(start)!;
        try
        {
            var said = new ConcurrentQueue<string?>();
            server.OutputDataReceived += (_, line) => said.Enqueue(line.Data);
            server.BeginOutputReadLine();
            Until(() => server.HasExited || said.Any(static line => line?.Contains("listening on port") == true));
            Assert.False(server.HasExited, string.Join('\n', said));

            // as a list of servers asks
            var fights = false;
            var next = 0.0;
            Until(() => fights, () =>
            {
                if (Time.Real < next) return;
                next = Time.Real + 0.5;
                LXNet.Query("127.0.0.1", port, info => fights |= info.InBattle);
            });
            using var anna = new ScriptedClient(port);
            anna.Do("hello Anna; squad Foxes; deploy");
            Until(() => anna.Last(LXTell.Snapshot) != null);

            using (var kill = Process.Start("kill", $"{server.Id}")) kill.WaitForExit();
            Until(() => server.HasExited && anna.Closed);
            Assert.Equal(0, server.ExitCode);
        }
        finally
        {
            if (!server.HasExited) server.Kill();
        }
    }
}
