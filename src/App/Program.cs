using Lorvex;
using Lorvex.App;
using Lorvex.Art;

if (CommandLine.Answer(args) is { } answered) return answered;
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
if (!Preparation.Run()) return Engine.Close();
var code = Engine.Run(args, LXStartUp.Table);
return code == 0 && Pictures.Lost ? 1 : code;
