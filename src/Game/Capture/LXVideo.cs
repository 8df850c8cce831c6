namespace Lorvex;

/// <summary>A film while it is taken: pictures at an even beat, and all that is heard meanwhile.</summary>
public sealed class LXVideo
{
    // The longest one, and how long one waits for a slow disk when the game ends, in seconds.
    const double MaxSeconds = 180;
    const double LastPatience = 5;

    // For how long whoever films reads why there is no film, and where it lies.
    const float WhyNotSeconds = 3;
    const float WhereSeconds = 4;

    /// <summary>Pictures on their way from the graphics card.</summary>
    const int MostUnderWay = 3;

    static readonly List<LXVideo> unfinished = [];

    readonly LXAvi avi;
    readonly string path;
    readonly Action<string, float> say;
    readonly bool heard;
    readonly int fps;
    readonly double since = Clock;
    double next;
    int underWay;
    bool ended;

    /// <summary>Whoever films draws into it.</summary>
    public Picture Picture { get; }

    /// <summary>Sound has a thread of its own: it can't go by the time of frames, unless those are even.</summary>
    static double Clock => Time.LockedRate > 0 ? Time.Unscaled : Time.Real;

    public double Elapsed => Clock - since;

    /// <summary>Its clock: 01:07. Written anew once a second.</summary>
    public string Length
    {
        get
        {
            if ((int)Elapsed != told)
            {
                told = (int)Elapsed;
                length = $"{TimeSpan.FromSeconds(Elapsed):mm\\:ss}";
            }
            return length;
        }
    }

    int told = -1;
    string length = "";

    /// <summary>Seconds from picture to picture.</summary>
    public double Beat => (double)avi.Apart / fps;

    public bool Due => Time.Unscaled >= next && underWay < MostUnderWay;

    /// <summary>Too long, or the disk is full.</summary>
    public bool Over => Elapsed > MaxSeconds || avi.Ended.IsCompleted;

    static LXVideo() => Engine.Quitting += static () =>
    {
        foreach (var film in unfinished) film.Close();
        Task.WaitAll([.. unfinished.Select(static film => film.avi.Ended)], TimeSpan.FromSeconds(LastPatience));
    };

    /// <summary>None when no file can be made: the player reads why.</summary>
    /// <param name="say">Shows him a text for so many seconds; else it is a notice.</param>
    public static LXVideo? Begin(string tag, int width, int height, int fps, bool sound = false, Action<string, float>? say = null)
    {
        say ??= static (text, _) => LXNotice.Show(text);
        try
        {
            return new LXVideo(NewFile(Folders.Videos, tag + "_", ".avi"), width, height, Math.Clamp(fps, 10, 60), sound, say);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            say(LXLang.T("Video failed: {0}", error.Message), WhyNotSeconds);
            return null;
        }
    }

    LXVideo(FileStream file, int width, int height, int fps, bool sound, Action<string, float> say)
    {
        this.say = say;
        path = file.Name;
        heard = sound;
        this.fps = fps;
        Picture = Picture.Borrow(width, height);
        avi = new LXAvi(file, width, height, fps, sound);
        if (sound) Sound.Mixed += PushAudio;
        unfinished.Add(this);
    }

    /// <summary>As wide as what is filmed; packers want whole blocks of pixels.</summary>
    public static int WidthFor(float wide, float high, int lines, int narrowest, int widest)
    {
        const int Block = 16;
        return Math.Clamp((int)MathF.Round(wide * lines / MathF.Max(high, 1) / Block) * Block, narrowest, widest);
    }

    /// <summary>Named by the second; two of the same second have different names.</summary>
    internal static FileStream NewFile(string folder, string tag, string ending)
    {
        var name = Path.Combine(folder, $"Lorvex_{tag}{DateTime.Now:yyyyMMdd_HHmmss}");
        for (var number = 1; ; number++)
        {
            var path = number == 1 ? name + ending : $"{name}_{number}{ending}";
            // unbuffered: what the disk refuses is known at once
            if (!File.Exists(path)) return new FileStream(path, FileMode.CreateNew, FileAccess.Write, FileShare.Read, bufferSize: 0);
        }
    }

    /// <summary>Takes the picture as it is now; it may be drawn into again at once.</summary>
    public void Frame()
    {
        if (!Due) return;
        // after a pause no pictures are made up for
        next = Math.Max(next + Beat, Time.Unscaled + Beat / 2);
        var time = Elapsed;
        underWay++;
        ReadBack.Ask(Picture, pixels =>
        {
            underWay--;
            avi.AddFrame(pixels, time);
            if (ended && underWay == 0) avi.Close();
        });
    }

    void PushAudio(ReadOnlySpan<float> mix) => avi.AddAudio(mix, Elapsed);

    /// <summary>The file is whole a little later: then the player reads where it lies.</summary>
    public void End()
    {
        ended = true;
        if (heard) Sound.Mixed -= PushAudio;
        Picture.Return();
        avi.Ended.ContinueWith(done => Loop.Post(() => Tell(done.Result)));
        if (underWay == 0) avi.Close();
    }

    void Close()
    {
        if (heard) Sound.Mixed -= PushAudio;
        avi.Close();
    }

    void Tell(LXAvi.Ending ending)
    {
        unfinished.Remove(this);
        var seconds = Math.Round(ending.Seconds);
        if (ending.Trouble != "") Log.Warn($"[LX] vidéo : {ending.Trouble}");
        say(ending.Seconds == 0 ? LXLang.T("Video failed: {0}", ending.Trouble)
            : ending.Trouble == "" ? LXLang.T("Video saved: {0} ({1} s)", path, seconds)
            : LXLang.T("The recording broke off. Video saved: {0} ({1} s)", path, seconds), WhereSeconds);
    }
}
