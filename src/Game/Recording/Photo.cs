namespace Lorvex;

/// <summary>Photographs of a battle, without its screens: they lie among the user's pictures.</summary>
public static class Photo
{
    const int Widest = 1920;

    /// <summary>What this camera sees at the end of the frame; the player is told where it lies, or why there is none.</summary>
    public static string Take(Camera eye)
    {
        var width = Math.Min(Window.Width, Widest);
        try
        {
            string path;
            using (var file = LXVideo.NewFile(Folders.Pictures, "", ".jpg")) path = file.Name;
            Pictures.Save(eye, path, width, (int)MathF.Round((float)Window.Height * width / Math.Max(Window.Width, 1)), Failed);
            Log.Info($"[LX] photo : {path}");
            return LXLang.T("Photo saved: {0}", path);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            return Failure(error.Message);
        }
    }

    /// <summary>The disk was full.</summary>
    static void Failed(string why) => LXNotice.Show(Failure(why));

    static string Failure(string why)
    {
        Log.Warn($"[LX] photo : {why}");
        return LXLang.T("Photo failed: {0}", why);
    }
}
