namespace Lorvex;

/// <summary>A film while it is taken: pictures at an even beat, and all that is heard meanwhile.</summary>
public sealed class LXVideo
{
    /// <summary>Of the longest one.</summary>
    const double MaxSeconds = 180;

    // For how long whoever films reads why there is no film, and where it lies.
    const float WhyNotSeconds = 3;
    const float WhereSeconds = 4;

    /// <summary>Pictures on their way from the graphics card.</summary>
    const int MostUnderWay = 3;

    // Bits: for each pixel of a picture, and at least and at most for a second of them.
    const double BitsPerPixel = 0.2;
    const double LeastBits = 3_000_000;
    const double MostBits = 14_000_000;

    static readonly List<LXVideo> unfinished = [];

    LXAvi avi;
    readonly string tag;
    readonly Action<string, float> say;
    readonly bool heard;
    readonly int fps;
    readonly double since = Clock;

    /// <summary>When its file was begun: another one goes on where ffmpeg broke off.</summary>
    double opened;

    double next;
    int underWay;
    bool ended, over;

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
    public bool Over => Elapsed > MaxSeconds || over;

    static LXVideo()
    {
        Engine.Quitting += static () => unfinished.ForEach(static film => film.Close());
        Engine.Closing += static () => Task.WaitAll([.. unfinished.Select(static film => film.avi.Ended)]);
    }

    /// <summary>None when no file can be made: the player reads why.</summary>
    /// <param name="say">Shows him a text for so many seconds; else it is a notice.</param>
    public static LXVideo? Begin(string tag, int width, int height, int fps, bool sound = false, Action<string, float>? say = null)
    {
        say ??= static (text, _) => LXNotice.Show(text);
        try
        {
            return new LXVideo(tag + "_", width, height, Math.Clamp(fps, 10, 60), sound, say);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            say(LXLang.T("Video failed: {0}", error.Message), WhyNotSeconds);
            return null;
        }
    }

    LXVideo(string tag, int width, int height, int fps, bool sound, Action<string, float> say)
    {
        this.tag = tag;
        this.say = say;
        heard = sound;
        this.fps = fps;
        avi = Open(width, height, LXFfmpeg.Program);
        Picture = Picture.Borrow(width, height);
        if (sound) Sound.Mixed += PushAudio;
        unfinished.Add(this);
    }

    /// <summary>Begins a file: an MP4 where there is ffmpeg.</summary>
    LXAvi Open(int width, int height, string? ffmpeg)
    {
        var file = NewFile(Folders.Videos, tag, ffmpeg == null ? ".avi" : ".mp4");
        var path = file.Name;
        opened = Elapsed;
        if (ffmpeg != null) file.Dispose();
        var film = new LXAvi(ffmpeg == null ? file : new LXFfmpeg(ffmpeg, path, width, height, fps), width, height, fps, heard);
        film.Ended.ContinueWith(done => Loop.Post(() => Tell(path, done.Result, ffmpeg != null)));
        return film;
    }

    /// <summary>What a film may take.</summary>
    public static double BitsPerSecond(int width, int height, int fps) =>
        Math.Clamp(width * height * fps * BitsPerPixel, LeastBits, MostBits);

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
            avi.AddFrame(pixels, time - opened);
            if (ended && underWay == 0) avi.Close();
        });
    }

    void PushAudio(ReadOnlySpan<float> mix) => avi.AddAudio(mix, Elapsed - opened);

    /// <summary>The file is whole a little later: then the player reads where it lies.</summary>
    public void End()
    {
        ended = true;
        if (heard) Sound.Mixed -= PushAudio;
        Picture.Return();
        if (underWay == 0) avi.Close();
    }

    void Close()
    {
        if (heard) Sound.Mixed -= PushAudio;
        avi.Close();
    }

    /// <param name="packed">By ffmpeg: when that breaks off, the film goes on without.</param>
    void Tell(string path, LXAvi.Ending ending, bool packed)
    {
        if (ending.Trouble != "") Log.Warn($"[LX] vidéo : {ending.Trouble}");
        if (packed && ending.Trouble != "" && new FileInfo(path) is { Exists: true, Length: 0 })
        {
            File.Delete(path);
            ending = ending with { Seconds = 0 };
        }
        over = ended || !packed || !GoesOn();
        if (over) unfinished.Remove(this);
        else if (ending.Seconds == 0) return;
        var seconds = Math.Round(ending.Seconds);
        say(ending.Seconds == 0 ? LXLang.T("Video failed: {0}", ending.Trouble)
            : ending.Trouble == "" ? LXLang.T("Video saved: {0} ({1} s)", path, seconds)
            : LXLang.T("The recording broke off. Video saved: {0} ({1} s)", path, seconds), WhereSeconds);
    }

    bool GoesOn()
    {
        try
        {
            avi = Open(Picture.Width, Picture.Height, null);
            return true;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            return false;
        }
    }
}
