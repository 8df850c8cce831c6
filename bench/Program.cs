using Lorvex.Bench;

// dotnet run --project bench -c Release -- [name]
var known = typeof(Bench).Assembly.GetTypes().Where(type => type.IsSubclassOf(typeof(Bench)))
    .ToDictionary(type => type.Name.Replace("Bench", "").ToLowerInvariant());
foreach (var (name, type) in known.OrderBy(pair => pair.Key))
{
    if (args.Length > 0 && args[0] != name) continue;
    Console.WriteLine(name);
    ((Bench)Activator.CreateInstance(type)!).Run();
}
