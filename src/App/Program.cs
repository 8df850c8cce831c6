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

return Engine.Run(args, new StartUp("Boot", [("first scene", FirstScene.Add)], []));
