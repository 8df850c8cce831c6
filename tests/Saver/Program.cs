// a small program that tests start and kill: saver <data folder> save | read | name [value]
using System.Text;

Console.OutputEncoding = Encoding.UTF8;
Engine.Open("-headless", "-lxdata", args[0]);
switch (args[1])
{
    case "save":
        for (var i = 0; i < 1_000_000; i++)
        {
            for (var key = 0; key < 300; key++) Prefs.SetInt($"count.{key}", i);
            Prefs.Save();
            Prefs.Flush();
            if (i == 0) Console.WriteLine("saving");
        }
        break;
    case "read":
        var first = Prefs.GetInt("count.0", -1);
        var whole = first >= 0 && Enumerable.Range(0, 300).All(key => Prefs.GetInt($"count.{key}", -2) == first);
        Console.WriteLine(whole ? "whole" : "torn");
        break;
    case "name" when args.Length > 2:
        Prefs.SetString("name", args[2]);
        Prefs.Save();
        Engine.Close();
        break;
    case "name":
        Console.WriteLine(Prefs.GetString("name").Replace("\n", "\\n"));
        break;
}
