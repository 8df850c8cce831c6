using System.Collections;
using Lorvex;
using Lorvex.Stages;

// dotnet run --project stages -c Release -- [name] [--shots folder] [--seconds n] [any switch of the game]
// dotnet run --project stages -c Release -- --all --shots folder [-rough]
// SEED=7 in the environment gives a stage other luck

// those that are measured as well stand backstage
var known = new[] { typeof(AllStages), typeof(Stage) }.SelectMany(static type => type.Assembly.GetTypes())
    .Where(static type => type.IsSubclassOf(typeof(Stage)) && !type.IsAbstract)
    .ToDictionary(static type => type.Name.Replace("Stage", "").ToLowerInvariant());

if (args.Length > 0 && args[0] == "--all")
    return AllStages.Play(known.OrderByDescending(static pair => pair.Value.IsDefined(typeof(LongAttribute), false))
        .ThenBy(static pair => pair.Key).Select(static pair => pair.Key), After("--shots") ?? "shots");

if (args.Length == 0 || !known.TryGetValue(args[0], out var wanted))
{
    foreach (var (name, type) in known.OrderBy(pair => pair.Key))
        Console.WriteLine($"{name,-12} {((Stage)Activator.CreateInstance(type)!).Shows}");
    return args.Length == 0 ? 0 : 1;
}

var stage = (Stage)Activator.CreateInstance(wanted)!;
var shots = After("--shots");
var seconds = After("--seconds") is { } text ? double.Parse(text) : double.MaxValue;
Log.Written += (level, line, _) =>
{
    if (level != LogLevel.Information && !stage.Provokes.Any(line.Contains)) stage.Faults.Add(line);
};

args = [.. args, .. stage.PlayedWith];
// another screen may be wanted, a telephone's for example
string[] size = args.Contains("-lxsize") ? [] : ["-lxsize", stage.Size];
Trial.Open(shots != null && !args.Contains("-headless") ? [.. args, .. size, "-offscreen"] : args);
// whoever leaves a battle of a stage sees the menu
if (!stage.HasBunker) Prefs.Overlay("lx.bunker", 0);
// whoever opens a stage wants to see what it shows
LXOverrides.Now.Greeted = false;
Scenes.Add("stage", stage.Build);
Scenes.Load("stage");

if (shots == null)
{
    // somebody watches
    while (Time.Real < seconds && !Engine.Ended) Engine.RunFrame();
    return Engine.Close();
}

stage.Folder = shots;
Directory.CreateDirectory(shots);
Pictures.DrawOnlyAsked = LXOverrides.Now.ForPictures = true;
Pictures.Rough = args.Contains(AllStages.Rough);
Time.LockedRate = 50;
// chance as well: what fails, fails again
Rand.Repeat(int.TryParse(Environment.GetEnvironmentVariable("SEED"), out var seed) ? seed : 1);
while (Scenes.Loading) RunFrame();
var play = Routines.Run(Played());
while (!play.Done && Time.Now < seconds && !Engine.Ended) RunFrame();
if (Engine.Ended && !play.Done) stage.Faults.Add("the game ended in the middle of it");
Engine.Close();

Console.WriteLine(stage.Faults.Count == 0 ? $"ok: {args[0]} {stage.Result}"
    : $"fail: {args[0]}: {string.Join("; ", stage.Faults.Distinct().Take(5))}");
return stage.Faults.Count == 0 ? 0 : 1;

// while other threads build a scene, frames that nobody sees would only take the cores from them
static void RunFrame()
{
    Engine.RunFrame();
    if (Scenes.Loading) Thread.Sleep(4);
}

IEnumerator Played()
{
    yield return stage.Play();
}

string? After(string name)
{
    var at = Array.IndexOf(args, name);
    return at >= 0 && at + 1 < args.Length ? args[at + 1] : null;
}
