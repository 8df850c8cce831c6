using Lorvex;
using Lorvex.App;
using Lorvex.Art;

if (!CommandLine.Fits(args)) return 2;
try
{
    Engine.Open(args.Contains("-lxart") ? [.. args, "-headless"] : args);
}
catch (InvalidOperationException error)
{
    // no display, no OpenGL: a sentence says more than a stack
    Console.Error.WriteLine(error.Message);
    return 1;
}

// makes models, textures, moves and sounds, and ends
if (args.Contains("-lxart"))
{
    var only = Switches.Text("-lxart") is { } path && !path.StartsWith('-') ? path : "";
    var fine = Workshop.Update(only, (share, made) => Console.WriteLine($"{share,4:0%} {made}"));
    Engine.Quit(fine ? 0 : 1);
    return Engine.Close();
}
return Preparation.Run() ? Engine.Run(args, LXStartUp.Table) : Engine.Close();
