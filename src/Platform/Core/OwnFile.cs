namespace Lorvex.Platform;

/// <summary>Files that nobody but their owner reads, and that several programs of his may share.</summary>
public static class OwnFile
{
    /// <summary>Seconds for which one program waits until another has written.</summary>
    const double Patience = 2;

    public static FileStream Open(string path, FileMode mode, FileAccess access = FileAccess.Write, FileShare share = FileShare.Read)
    {
        var options = new FileStreamOptions { Mode = mode, Access = access, Share = share };
        if (!OperatingSystem.IsWindows()) options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        return new FileStream(path, options);
    }

    /// <summary>Whoever reads it finds the old text or the new one, never a part.</summary>
    /// <param name="lasting">Also when the machine loses its power meanwhile; that may take the disk a tenth of a second.</param>
    public static void Write(string path, string text, bool lasting = true)
    {
        var draft = $"{path}.{Environment.ProcessId}.tmp";
        using (var file = new StreamWriter(Open(draft, FileMode.Create)))
        {
            file.Write(text);
            file.Flush();
            if (lasting) ((FileStream)file.BaseStream).Flush(flushToDisk: true);
        }
        File.Move(draft, path, overwrite: true);
    }

    /// <summary>Who reads, changes and writes a file holds this until he is done: no other program does so meanwhile.</summary>
    public static IDisposable Turn(string path)
    {
        for (var until = Time.Real + Patience; ; Thread.Sleep(5))
            try
            {
                return Open(path + ".lock", FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
            }
            catch (IOException) when (Time.Real < until)
            {
                // another one has his turn
            }
    }
}
