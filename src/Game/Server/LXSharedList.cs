namespace Lorvex;

/// <summary>
/// A list in a text file of the data folder, a line for each, that several servers change and people edit. Who changes it reads it
/// first, and nobody else writes meanwhile. What can't be written yet counts all the same, and is written as soon as it can be.
/// </summary>
/// <param name="remark">The first line of the file.</param>
/// <param name="read">None for what is no entry.</param>
sealed class LXSharedList<T>(string name, string remark, Func<string, T?> read, Func<T, string> write) where T : class
{
    readonly List<Action<List<T>>> unwritten = [];

    /// <summary>The last complete reading, and of which file it was.</summary>
    List<T> known = [];

    (DateTime Written, long Length) knownFile;

    string File => Path.Combine(Folders.Data, name);

    /// <summary>As it is by now.</summary>
    public List<T> Now
    {
        get
        {
            try
            {
                // newcomers ask all the time, and it seldom changes
                var file = new FileInfo(File);
                var there = file.Exists ? (file.LastWriteTimeUtc, file.Length) : default;
                if (there != knownFile) known = Read();
                knownFile = there;
            }
            catch (Exception error) when (error is IOException or UnauthorizedAccessException)
            {
                Log.Warn($"[LX] {name} : {error.Message}");
            }
            List<T> now = [.. known];
            foreach (var change in unwritten) change(now);
            return now;
        }
    }

    List<T> Read()
    {
        try
        {
            return [.. System.IO.File.ReadAllLines(File).Select(read).OfType<T>()];
        }
        catch (FileNotFoundException)
        {
            // what is there but can't be read is something else
            return [];
        }
    }

    public void Change(Action<List<T>> change)
    {
        unwritten.Add(change);
        Write();
    }

    /// <summary>Now and then: what couldn't be written before.</summary>
    public void Write()
    {
        if (unwritten.Count == 0) return;
        try
        {
            using var turn = OwnFile.Turn(File);
            var list = Read();
            foreach (var change in unwritten) change(list);
            var lines = list.Select(write).Prepend(remark).Where(static line => line != "");
            OwnFile.Write(File, string.Concat(lines.Select(static line => line + "\n")));
            known = list;
            unwritten.Clear();
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warn($"[LX] {name} : {error.Message}");
        }
    }
}
