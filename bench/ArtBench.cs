using System.Diagnostics;
using Lorvex.Art;

namespace Lorvex.Bench;

/// <summary>
/// The first start on an empty machine: when its first room is there, when everything is, what it costs, and how much of the disk it takes.
/// Others who use the machine meanwhile make it longer, but not the work of its cores.
/// </summary>
public sealed class ArtBench : Bench
{
    const int RoomGoal = 30, WholeGoal = 45, MemoryGoal = 3, DiskGoal = 340;

    public override void Run()
    {
        var folder = Directory.CreateTempSubdirectory("lorvex-art").FullName;
        try
        {
            Open("-headless", "-lxresources", folder);
            var (time, process, room) = (Stopwatch.StartNew(), Process.GetCurrentProcess(), 0.0);
            Workshop.Update(() => room = time.Elapsed.TotalSeconds, static (_, _) => { });
            process.Refresh();
            var worked = process.TotalProcessorTime.TotalSeconds;
            Console.WriteLine($"  the first room after {room:0} s (goal {RoomGoal}), all of it after {time.Elapsed.TotalSeconds:0} s (goal "
                + $"{WholeGoal}); {worked:0} s of one core, {worked / time.Elapsed.TotalSeconds:0.0} of {Environment.ProcessorCount} at work");
            var files = new DirectoryInfo(folder).GetFiles("*", SearchOption.AllDirectories);
            Console.WriteLine($"  {process.PeakWorkingSet64 / 1e9:0.0} GB of memory at the peak (goal {MemoryGoal}); {files.Length} files take "
                + $"{files.Sum(static file => file.Length) / 1e6:0} MB (goal {DiskGoal}): " + string.Join(", ", files.GroupBy(static file =>
                file.Extension).Select(static kind => (Ending: kind.Key, Size: kind.Sum(static file => file.Length) / 1e6))
                .OrderByDescending(static kind => kind.Size).Take(5).Select(static kind => $"{kind.Ending} {kind.Size:0}")));
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }
    }
}
