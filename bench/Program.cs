using System.Diagnostics;
using Lorvex.Bench;

// dotnet run --project bench -c Release -- [name, or "all"]
var known = typeof(Bench).Assembly.GetTypes().Where(type => type.IsSubclassOf(typeof(Bench)))
    .ToDictionary(type => type.Name.Replace("Bench", "").ToLowerInvariant());
if (args.Length == 0)
{
    foreach (var names in known.Keys.Order().Chunk(8)) Console.WriteLine(string.Concat(names.Select(static name => $"{name,-12}")));
    Console.WriteLine("all: one after the other");
    return;
}
if (args[0] != "all")
{
    if (!known.TryGetValue(args[0], out var type))
        throw new ArgumentException($"no bench is called {args[0]}: {string.Join(", ", known.Keys.Order())}");
    Console.WriteLine(args[0]);
    ((Bench)Activator.CreateInstance(type)!).Run();
    return;
}
// each in a process of its own: some need a window, some none
foreach (var name in known.Keys.Order())
{
    using var process = Process.Start("dotnet", [typeof(Bench).Assembly.Location, name]);
    process.WaitForExit();
    if (process.ExitCode != 0) Environment.ExitCode = 1;
}
