using System.ComponentModel;
using System.Diagnostics;
using Lorvex.Art;

namespace Lorvex.Bench;

/// <summary>
/// The first start on an empty machine: when its first room is there, when everything is, what it costs, and how much of the disk it takes.
/// Others who use the machine meanwhile make it longer, but not the work of its cores.
/// </summary>
public sealed class ArtBench : Bench
{
    const int RoomGoal = 30;
    const int WholeGoal = 45;
    const int MemoryGoal = 3;
    const int DiskGoal = 340;

    public override void Run()
    {
        if (!IsPlayed)
        {
            // as ./play does the first time
            Environment.SetEnvironmentVariable("DOTNET_gcServer", "1");
            Play();
            return;
        }
        var folder = Directory.CreateTempSubdirectory("lorvex-art").FullName;
        try
        {
            Open("-headless", "-lxresources", folder);
            var time = Stopwatch.StartNew();
            var process = Process.GetCurrentProcess();
            string? room = null;
            Workshop.Update(() => room = Say(), static (_, _) => { });
            Console.WriteLine($"  the first room after {room} (goal {RoomGoal}), all of it after {Say()} (goal {WholeGoal}); "
                + $"{process.PeakWorkingSet64 / 1e9:0.0} GB of memory at the peak (goal {MemoryGoal})");

            var kinds = new DirectoryInfo(folder).GetFiles("*", SearchOption.AllDirectories).GroupBy(static file => file.Extension)
                .Select(static kind => (Ending: kind.Key, Size: kind.Sum(static file => file.Length) / 1e6))
                .OrderByDescending(static kind => kind.Size).ToList();
            Console.WriteLine($"  its files take {kinds.Sum(static kind => kind.Size):0} MB (goal {DiskGoal}: "
                + "a clone with all that is built then takes 450): "
                + string.Join(", ", kinds.Take(5).Select(static kind => $"{kind.Ending} {kind.Size:0}")));
            Console.WriteLine($"  {Faulty(folder)}");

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

    const string Validator = "gltf-validator";

    /// <summary>Others that read a model must find in it what we do: the standard's own program looks at each.</summary>
    const string Look = """
        const { readdirSync, readFileSync } = require("fs"), { dirname, join } = require("path");
        const { validateBytes } = require("gltf-validator");
        const read = path => new Uint8Array(readFileSync(path));
        (async () => {
            const models = readdirSync(process.argv[1], { recursive: true }).filter(name => name.endsWith(".glb"));
            const faulty = [];
            for (const name of models) {
                const path = join(process.argv[1], name);
                const beside = async file => read(join(dirname(path), decodeURIComponent(file)));
                const { issues } = await validateBytes(read(path), { externalResourceFunction: beside });
                if (issues.numErrors > 0) faulty.push(`${name}: ${issues.messages.find(issue => issue.severity === 0).message}`);
            }
            const some = faulty.slice(0, 9);
            console.log([`${faulty.length} of ${models.length} models break the glTF standard (goal 0)`, ...some].join("\n    "));
        })();
        """;

    static string Faulty(string folder)
    {
        var tools = Directory.CreateTempSubdirectory("lorvex-validator").FullName;
        try
        {
            Run("npm", "install", "--silent", "--prefix", tools, Validator);
            return Run("node", "-e", Look, folder);
        }
        catch (Win32Exception)
        {
            return "whether models keep to the glTF standard is seen where node and npm are installed";
        }
        finally
        {
            Directory.Delete(tools, recursive: true);
        }

        string Run(string program, params string[] arguments)
        {
            var start = new ProcessStartInfo(program, arguments) { RedirectStandardOutput = true, WorkingDirectory = tools };
            using var process = Process.Start(start)!;
            var said = process.StandardOutput.ReadToEnd().Trim();
            process.WaitForExit();
            return process.ExitCode == 0 ? said : $"{program} failed";
        }
    }
}
