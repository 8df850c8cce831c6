using System.Diagnostics;

namespace Lorvex.Tests;

/// <summary>The program itself, as an operator starts it.</summary>
public sealed class ServerProgramTests : InWorld
{
    [Fact]
    public void AServerPlaysWithWhoeverComesUntilItIsToldToEnd()
    {
        // the other systems know no such signal
        if (OperatingSystem.IsWindows()) return;
        var port = Ports.Free();
        var data = Path.Combine(Folders.Data, "server");
        using var server = Process.Start(new ProcessStartInfo("dotnet", [Path.Combine(AppContext.BaseDirectory, "Lorvex.dll"),
            "-headless", "-lxserver", "-bots", "4", "-port", $"{port}", "-lxdata", data]) { RedirectStandardOutput = true })!;
        try
        {
            var said = new List<string?>();
            do said.Add(server.StandardOutput.ReadLine());
            while (said[^1]?.Contains("listening on port") == false);
            Assert.True(said[^1] != null, string.Join('\n', said));
            _ = server.StandardOutput.ReadToEndAsync();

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
