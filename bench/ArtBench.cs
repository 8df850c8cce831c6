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
            var (time, process) = (Stopwatch.StartNew(), Process.GetCurrentProcess());
            string? room = null;
            Workshop.Update(() => room = Say(), static (_, _) => { });
            Console.WriteLine($"  the first room after {room} (goal {RoomGoal}), all of it after {Say()} (goal {WholeGoal}); "
                + $"{process.PeakWorkingSet64 / 1e9:0.0} GB of memory at the peak (goal {MemoryGoal})");

            var kinds = new DirectoryInfo(folder).GetFiles("*", SearchOption.AllDirectories).GroupBy(static file => file.Extension)
                .Select(static kind => (Ending: kind.Key, Size: kind.Sum(static file => file.Length) / 1e6))
                .OrderByDescending(static kind => kind.Size).ToList();
            Console.WriteLine($"  its files take {kinds.Sum(static kind => kind.Size):0} MB (goal {DiskGoal}): "
                + string.Join(", ", kinds.Take(5).Select(static kind => $"{kind.Ending} {kind.Size:0}")));

            string Say()
            {
                process.Refresh();
                return $"{time.Elapsed.TotalSeconds:0} s, {process.TotalProcessorTime.TotalSeconds:0} of one core";
            }
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }
    }
}
