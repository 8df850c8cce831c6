using Lorvex;
using Lorvex.App;
using Lorvex.Art;

// -lxart [start of a path]: makes models, textures, moves and sounds, and ends
if (args.Contains("-lxart"))
{
    Engine.Open([.. args, "-headless"]);
    var only = Switches.Text("-lxart") is { } path && !path.StartsWith('-') ? path : "";
    var fine = Workshop.Update(only, (share, made) => Console.WriteLine($"{share,4:0%} {made}"));
    Engine.Quit(fine ? 0 : 1);
    return Engine.Close();
}

Engine.Open(args);
return Preparation.Run() ? Engine.Run(args, LXStartUp.Table) : Engine.Close();
