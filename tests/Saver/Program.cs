// a small program that tests start and kill: saver <data folder> save | crowd | read | name [value]
using System.Text;

// The test reads what is printed here, and names may hold any letters.
Console.OutputEncoding = Encoding.UTF8;
Engine.Open("-headless", "-lxdata", args[0]);
switch (args[1])
{
    case "save":
        // All 300 keys get the number of the round, so a file that mixes two rounds can be
        // recognised after a kill.
        for (var i = 0; i < 1_000_000; i++)
        {
            for (var key = 0; key < 300; key++) Prefs.SetInt($"count.{key}", i);
            Prefs.Save();
            Prefs.Flush();
            // Printed after the first flush: from now on there is a complete state to find.
            if (i == 0) Console.WriteLine("saving");
        }
        break;
    case "crowd":
        var done = false;
        for (var key = 0; key < 1000; key++) Prefs.SetInt($"count.{key}", key);
        var other = new Thread(() =>
        {
            for (var i = 0; !Volatile.Read(ref done); i++)
            {
                Prefs.SetInt($"other.{i % 100}", i);
                // Sets one key and deletes the one 50 further on, so the set of keys changes while
                // the main thread flushes.
                Prefs.Delete($"other.{(i + 50) % 100}");
            }
        });
        other.Start();
        for (var i = 0; i < 1000; i++)
        {
            Prefs.SetInt("round", i);
            Prefs.Flush();
        }
        done = true;
        other.Join();
        Console.WriteLine("saved");
        break;
    case "read":
        var first = Prefs.GetInt("count.0", -1);
        // A missing key gives -2, which never equals first, so a lost key counts as torn too.
        var whole = first >= 0 && Enumerable.Range(0, 300).All(key => Prefs.GetInt($"count.{key}", -2) == first);
        Console.WriteLine(whole ? "whole" : "torn");
        break;
    case "name" when args.Length > 2:
        Prefs.SetString("name", args[2]);
        Prefs.Save();
        Engine.Close();
        break;
    case "name":
        // Keeps the answer on one line.
        Console.WriteLine(Prefs.GetString("name").Replace("\n", "\\n"));
        break;
}
