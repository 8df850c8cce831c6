using System.Text.RegularExpressions;

namespace Lorvex;

/// <summary>What class a machine belongs to, before its player has chosen anything.</summary>
public sealed partial class LXPerfMode
{
    /// <param name="Megahertz">Of the fastest core; 0: unknown.</param>
    /// <param name="Api">Of the phone's system; 0: unknown.</param>
    /// <param name="Modern">The GPU can compute, not only draw.</param>
    public readonly record struct Machine(int Megabytes, int Cores, int Megahertz, string Gpu, int Api, bool Modern)
    {
        public static Machine This => new(Device.MemoryMegabytes, Environment.ProcessorCount, Device.ClockMegahertz, Window.GpuName,
            Device.AndroidApi, Window.ComputeShaders);
    }

    static int detected = -1;

    public static int DetectCached => detected >= 0 ? detected : detected = Device.Mobile ? Detect(Machine.This)
        : StrongPc(Window.GpuName, Window.GpuMegabytes) ? 3 : 2;

    /// <summary>One line about a phone; empty on a PC.</summary>
    public static string DetectInfo { get; private set; } = "";

    // ---- phones ----

    static readonly int[] memories = [3700, 5500, 7500, 11000], clocks = [2000, 2350, 2750, 3000], apiWithout = [1, 27];
    static readonly float[] marks = [1.4f, 2.4f, 3.4f];

    static int Score(int value, int[] from) => from.Count(least => value >= least);

    /// <summary>Memory, processor and GPU are marked 0 to 4; a phone is no better than its memory and its GPU allow.</summary>
    public static int Detect(in Machine machine)
    {
        var memory = Score(machine.Megabytes, memories);
        var gpu = GpuScore(machine.Gpu);
        var cpu = machine.Megahertz > 0 ? Score(machine.Megahertz, clocks) : machine.Cores >= 8 ? 1 : 0;
        if (machine.Cores is >= 1 and <= 5) cpu = 0;
        var mark = gpu >= 0 ? (2 * gpu + cpu + memory) * 0.25f : (cpu + memory) * 0.5f;

        var found = marks.Count(least => mark >= least);
        if (machine.Megabytes >= 1) found = Math.Min(found, Math.Min(memory, 3));
        if (gpu >= 0) found = Math.Min(found, Math.Min(gpu, 3));
        if (!machine.Modern) found = 0;
        else if (machine.Api >= apiWithout[0] && machine.Api <= apiWithout[1]) found = Math.Min(found, 1);

        DetectInfo = $"GPU {machine.Gpu} ({(gpu < 0 ? "?" : gpu)}) | {machine.Megabytes} MB ({memory}) | {machine.Cores} cores "
            + $"{machine.Megahertz} MHz ({cpu}) | API {machine.Api} | OpenGL -> {TierNames[found]}";
        Log.Info($"[LX] performance : score matériel {mark:0.00} : {DetectInfo}");
        return found;
    }

    /// <summary>Families of GPUs: how they call themselves, and from which number on each score begins.</summary>
    static readonly (Regex Name, (int From, int Score)[] Scores)[] families =
    [
        (new(@"adreno[^0-9]*(\d{3})"), [(740, 4), (730, 3), (700, 2), (660, 3), (640, 2), (616, 1), (600, 0), (540, 1), (0, 0)]),
        (new("immortalis()"), [(0, 4)]),
        (new(@"mali-?\s*g(\d+)"), [(725, 4), (715, 3), (710, 2), (610, 1), (100, 0), (77, 2), (76, 1), (69, 0), (68, 1), (0, 0)]),
        (new("mali()"), [(0, 0)]),
        (new(@"xclipse\s*(\d+)"), [(940, 4), (900, 3), (0, 1)]),
        (new("powervr.*(?:bxm|dxt)()"), [(0, 1)]),
        (new("powervr()"), [(0, 0)]),
        (new("maleoon()|nvidia()|tegra()"), [(0, 2)]),
    ];

    /// <summary>0..4, -1 for a name that says nothing.</summary>
    public static int GpuScore(string name)
    {
        name = name.ToLowerInvariant();
        foreach (var (family, scores) in families)
        {
            if (family.Match(name) is not { Success: true } match) continue;
            _ = int.TryParse(match.Groups[1].ValueSpan, out var number);
            var score = scores.First(row => number >= row.From).Score;
            // of these the number of cores says more than the name
            var manyCores = name.Contains("mali") && number is >= 610 and < 710
                && int.TryParse(Regex.Match(name, @"m[cp]\s*(\d+)").Groups[1].ValueSpan, out var cores) && cores >= 6;
            return manyCores ? 2 : score;
        }
        return -1;
    }

    // ---- PCs ----

    /// <summary>GPUs that share the processor's memory, and drivers without a GPU.</summary>
    static readonly string[] weak = ["intel", "uhd", "iris", "vega", "radeon(tm) graphics", "llvmpipe", "microsoft basic"];

    const int StrongMegabytes = 3500;

    public static bool StrongPc(string gpu, int megabytes)
    {
        var strong = megabytes >= StrongMegabytes && !weak.Any(name => gpu.Contains(name, StringComparison.OrdinalIgnoreCase));
        Log.Info($"[LX] performance : PC {gpu} {megabytes} Mo -> {(strong ? "réglages poussés" : "réglages 3.2")}");
        return strong;
    }
}
