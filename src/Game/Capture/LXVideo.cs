namespace Lorvex;

/// <summary>A film while it is taken: pictures at an even beat, and all that is heard meanwhile.</summary>
public sealed class LXVideo
{
    /// <summary>The longest one, in seconds.</summary>
    public const double MaxSeconds = 180;

    /// <summary>Pictures on their way from the graphics card.</summary>
    const int MostUnderWay = 3;

    readonly LXAvi avi;
    readonly double since = Clock;
    readonly int fps;
    double next;
    int underWay;

    public string Path { get; }

    /// <summary>Sound has a thread of its own: it can't go by the time of frames, unless those are even.</summary>
    static double Clock => Time.LockedRate > 0 ? Time.Unscaled : Time.Real;

    public double Elapsed => Clock - since;

    public bool Due => Time.Unscaled >= next && underWay < MostUnderWay;

    /// <summary>Too long, or the disk is full.</summary>
    public bool Over => Elapsed > MaxSeconds || avi.Ended.IsCompleted;

    /// <summary>Throws when no file can be made.</summary>
    public LXVideo(string tag, int width, int height, int fps)
    {
        this.fps = Math.Clamp(fps, 10, 60);
        var file = NewFile(Folders.Videos, tag, ".avi");
        Path = file.Name;
        avi = new LXAvi(file, width, height, this.fps);
        Sound.Mixed += Hear;
    }

    /// <summary>Named by the second; two of the same second have different names.</summary>
    internal static FileStream NewFile(string folder, string tag, string ending)
    {
        var name = System.IO.Path.Combine(folder, $"Lorvex_{tag}_{DateTime.Now:yyyyMMdd_HHmmss}");
        for (var number = 1; ; number++)
        {
            var path = number == 1 ? name + ending : $"{name}_{number}{ending}";
            // unbuffered: what the disk refuses is known at once
            if (!File.Exists(path)) return new FileStream(path, FileMode.CreateNew, FileAccess.Write, FileShare.Read, bufferSize: 0);
        }
    }

    /// <summary>As it is now; it may be drawn into again at once.</summary>
    public void Frame(Picture seen)
    {
        if (!Due) return;
        // after a pause no pictures are made up for
        next = Math.Max(next + 1.0 / fps, Time.Unscaled + 0.5 / fps);
        var time = Elapsed;
        underWay++;
        ReadBack.Ask(seen, pixels =>
        {
            underWay--;
            avi.AddFrame(pixels, time);
        });
    }

    void Hear(ReadOnlySpan<float> mix) => avi.AddAudio(mix, Elapsed);

    /// <summary>The file is whole a little later.</summary>
    public Task<LXAvi.Ending> End()
    {
        Sound.Mixed -= Hear;
        return avi.Close();
    }
}
