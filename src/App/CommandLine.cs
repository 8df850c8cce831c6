namespace Lorvex.App;

/// <summary>The switches that players and hosts may use. A new one is a row: what isn't here is refused with this list.</summary>
static class CommandLine
{
    static readonly (string Name, string About)[] switches =
    [
        ("-headless", "no window, picture or sound"),
        ("-offscreen", "draws without a display"),
        ("-hidden", "draws into a window that isn't shown"),
        ("-lxsize", "1920x1080: size of the window"),
        ("-lxdata", "folder: keeps settings and everything else below it"),
        ("-lxresources", "folder: models, pictures and sounds"),
        ("-lxart", "[start of a path]: makes models, pictures and sounds, and ends"),
        ("-lxlog", "prints what else only servers print"),
        ("-lxoldgpu", "draws as old drivers need it"),
        ("-lxtouch", "the mouse is a finger"),
        ("-lxmobile", "as on a phone"),
        ("-lxpotato", "for the weakest machines"),
        ("-lxyards", "with the fences of yards, also on a weak machine"),
        ("-lxcompress", "smaller textures"),
        ("-lxserver", "with -headless: hosts a war that others join"),
        ("-port", "number: where the server listens, 7777"),
        ("-soldiers", "number: most soldiers alive at once on the server, 20"),
        ("-bots", "two digits: bots of Ukraine and of Russia on the server"),
        ("-capture", "the server's rounds are for points"),
        ("-frontline", "the server's rounds are for tickets"),
        ("-onelife", "nobody comes back in the server's rounds"),
        ("-lobby", "the server waits for its players to choose and start"),
        ("-aitest", "the server's bots play short rounds, and it tries every weapon and two vehicles"),
        ("-shotlog", "the server writes down who hits whom"),
        ("-lxaddr", "address: battles there earn money, and groups and friends' bunkers are reached over it"),
        ("-lxlanport", "number: the port for others in the house"),
        ("-lxsite", "address: where accounts and news come from"),
        ("-lxrelay", "number: the port of the way into friends' bunkers, 7900"),
        ("-offlinetest", "[map]: begins an offline battle and plays it by itself, until Ctrl+C; with -frontline for tickets"),
        ("-testclient", "plays by itself on the server of this machine, at -port, until Ctrl+C"),
        ("-weapon", "name: what it plays with, akm"),
        ("-lxnobots", "it plays alone"),
        ("-lxshots", "folder: pictures of everything: menu, weapons, soldiers, vehicles, a battle * and its map; or, with one of these,"),
        ("-lxsightshots", "  of each sight, from the hip and aimed"),
        ("-lxleadtest", "  of how a weapon leads the view, with a table of every frame"),
        ("-lxflick", "    as a film of some quick looks"),
        ("-lxtune", "    yaw=32,roll=0.4: how it leads the view in that film"),
        ("-lxreadyonly", "    without aiming"),
        ("-lxyardtest", "  of fenced yards, and of smoke"),
        ("-lxhold", "0.1,-0.2,0.15,5,3: how the player holds his weapon: metres to the right, up and ahead, and degrees"),
        ("-lxready", "0.1,-0.2,0.15,5,3: the same with the weapon ready"),
        ("-lxholdtest", "  of ways to hold a weapon"),
        ("-lxholdvars", "    hold|ready;hold: other ways"),
        ("-goretest", "  of weapons in the player's hands, and of what blasts do to people"),
        ("-trenchaudit", "  of all that was dug"),
        ("-lxdoorsonly", "    only of entrances"),
        ("-lxfriendtest", "host|guest folder: two of these meet in a bunker; LX_TEST_DEVICE names their devices"),
        ("-lxgerberatest", "folder: pictures of a drone that strikes a vehicle, in a battle *"),
        ("-lxbunker", "folder: pictures of the bunker; then it quits"),
        ("-lxweathershots", "folder: a picture of each weather in a battle *"),
        ("-lxcine", "a film set: stages battles for videos"),
        ("-lxcinetest", "folder: pictures of a staged scene; then it quits"),
        ("-lxcinetap", "folder: pictures of the set used by fingers; then it quits"),
        ("-exportmap", "folder: the field of a battle * as models and a table for map makers; then it quits"),
    ];

    static readonly string[] questions = ["-h", "-help", "--help"];

    /// <summary>Who asks gets the list, and who asks for what we don't know as well. None: the game begins. Else the exit code.</summary>
    public static int? Answer(string[] arguments)
    {
        // "-0.2,0.1" is a value
        var unknown = arguments.Where(static argument => argument is ['-', not ('.' or (>= '0' and <= '9')), ..]
            && !switches.Any(known => known.Name == argument)).ToList();
        if (unknown.Count == 0) return null;
        var wrong = unknown.Except(questions).ToList();
        if (wrong.Count > 0) Console.Error.WriteLine($"Unknown: {string.Join(' ', wrong)}");
        foreach (var (name, about) in switches) Console.WriteLine($"  {name,-16} {about}");
        Console.WriteLine("  * waits until you begin one, or -offlinetest does");
        return wrong.Count > 0 ? 2 : 0;
    }
}
