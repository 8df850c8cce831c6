namespace Lorvex.Tests;

public sealed class FilmTests
{
    const int Width = 64;
    const int Height = 48;
    const int Fps = 10;

    /// <summary>A disk with so much room, that may stand still for a while.</summary>
    sealed class Disk(int room = int.MaxValue) : MemoryStream
    {
        public readonly ManualResetEventSlim Turns = new(true);
        public volatile int Writes;

        public override void Write(byte[] buffer, int offset, int count)
        {
            Turns.Wait(TimeSpan.FromSeconds(20));
            if (Position + count > room) throw new IOException("No space left on device");
            base.Write(buffer, offset, count);
            Writes++;
        }

        public override void Write(ReadOnlySpan<byte> buffer) => Write(buffer.ToArray(), 0, buffer.Length);
        public override void WriteByte(byte value) => Write([value]);
    }

    /// <summary>Bright above, dark below; rows from the bottom, as they come from the graphics card.</summary>
    static byte[] Picture(byte top)
    {
        var pixels = new byte[Width * Height * 4];
        pixels.AsSpan(pixels.Length / 2).Fill(top);
        return pixels;
    }

    static async Task Shown(LXAvi film, Disk disk, int top, double time)
    {
        var before = disk.Writes;
        film.AddFrame(Picture((byte)top), time);
        while (disk.Writes == before && !film.Ended.IsCompleted) await Task.Delay(2);
    }

    [Fact]
    public async Task AStrangersPlayerShowsWhatWasSeen()
    {
        var disk = new Disk();
        var film = new LXAvi(disk, Width, Height, Fps);
        await Shown(film, disk, 250, 0);
        await Shown(film, disk, 150, 0.1);
        await Shown(film, disk, 80, 0.5);
        Assert.Equal(new LXAvi.Ending(0.6, ""), await film.Close());

        var seen = new AviFile(disk.ToArray());
        Assert.Equal(6, seen.Pictures.Count);
        foreach (var (picture, top) in new[] { 250, 150, 150, 150, 150, 80 }.Index())
        {
            var (above, below) = seen.Colors(picture);
            Assert.InRange(above.Red, top - 8, top + 8);
            Assert.InRange(below.Red, 0, 8);
        }
    }

    /// <summary>The thread that mixes is late now and then and makes up for it; twice it stands still and doesn't.</summary>
    [Fact]
    public async Task SoundIsInStepAfterAMinute()
    {
        const int Samples = 512;
        const double Click = 60;
        var disk = new Disk();
        var film = new LXAvi(disk, Width, Height, Fps);
        var mix = new float[Samples * 2];
        var random = new Random(3);
        var clicked = false;
        for (var (time, late) = (0.0, 0.0); time < 61; time += (double)Samples / Sound.Rate)
        {
            late = random.Next(40) == 0 ? 0.07 : Math.Max(0, late - 0.01);
            if (time is > 20 and < 20.9 or > 40 and < 40.06) continue;
            var clicks = !clicked && time >= Click;
            clicked |= clicks;
            Array.Fill(mix, clicks ? 0.9f : 0);
            film.AddAudio(mix, time + late);
        }
        await film.Close();
        var heard = new AviFile(disk.ToArray()).Samples.FindIndex(static sample => sample > 20_000) / 2.0 / Sound.Rate;
        Assert.InRange(heard, Click - 0.05, Click + 0.05);
    }

    [Fact]
    public async Task AFullDiskKeepsWhatWasFilmed()
    {
        const int Room = 30_000;
        var disk = new Disk(Room);
        var film = new LXAvi(disk, Width, Height, Fps);
        for (var i = 0; i < 500 && !film.Ended.IsCompleted; i++) await Shown(film, disk, 200, i / (double)Fps);
        var ending = await film.Close();
        Assert.Contains("No space", ending.Trouble);
        Assert.InRange(disk.ToArray().Length, Room / 2, Room);
        Assert.Equal(ending.Seconds, new AviFile(disk.ToArray()).Pictures.Count / (double)Fps);
    }

    [Fact]
    public async Task ASlowDiskCostsPicturesAndNobodyWaitsForIt()
    {
        var disk = new Disk();
        disk.Turns.Reset();
        var film = new LXAvi(disk, Width, Height, Fps);
        for (var i = 0; i < 20; i++) film.AddFrame(Picture(100), i / (double)Fps);
        var ended = film.Close();
        Assert.False(ended.IsCompleted);
        disk.Turns.Set();
        await ended;
        Assert.Equal(3, new AviFile(disk.ToArray()).Pictures.Count);
    }

    /// <summary>
    /// A program in place of ffmpeg: it takes a film and writes it down, at once or when it has time, dies early, or takes nothing.
    /// Nobody waits for it forever, and the folder's name is never read as a command.
    /// </summary>
    [Theory]
    [InlineData("for last; do :; done; case $last in *.part) exit 1 ;; esac; cat >\"${last#file:}\"", "")]
    [InlineData("for last; do :; done; case $last in *.part) exit 1 ;; esac; "
        + "end=$(($(date +%s) + 7)); while [ $(date +%s) -lt $end ]; do :; done; cat >\"${last#file:}\"", "")]
    [InlineData("exit 1", "ffmpeg broke off")]
    [InlineData("for last; do :; done; echo ftyp moov >\"${last#file:}\"; exit 1", "ffmpeg broke off")]
    [InlineData("exec sleep 600", "ffmpeg broke off")]
    public async Task APipeIntoAnotherProgramEndsWithIt(string does, string trouble)
    {
        const int Wide = 640;
        if (OperatingSystem.IsWindows()) return;
        var folder = Directory.CreateTempSubdirectory("lorvex films $(touch owned) ; ").FullName;
        var program = Path.Combine(folder, "ffmpeg");
        File.WriteAllText(program, $"#!/bin/sh\n{does}\n");
        File.SetUnixFileMode(program, UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute);
        var path = Path.Combine(folder, "film.mp4");

        var film = new LXAvi(new LXFfmpeg(program, path, Wide, Height, Fps), Wide, Height, Fps);
        for (var i = 0; i < 3; i++) film.AddFrame(new byte[Wide * Height * 4], i / (double)Fps);
        var ending = await film.Close();
        Assert.Equal(trouble, ending.Trouble);
        if (trouble == "") Assert.InRange(new FileInfo(path).Length, 3 * Wide * Height * 4, 4 * Wide * Height * 4);
        else Assert.True(!File.Exists(path) || new FileInfo(path).Length == 0, "a film without a picture stays");
        Assert.False(File.Exists("owned"));
        Directory.Delete(folder, true);
    }

    [Fact]
    public void TwoFilmsOfOneSecondAreTwoFiles()
    {
        var folder = Directory.CreateTempSubdirectory("lorvex-films").FullName;
        for (var i = 0; i < 3; i++) LXVideo.NewFile(folder, "helmetcam_", ".avi").Dispose();
        Assert.Equal(3, Directory.GetFiles(folder).Length);
        Directory.Delete(folder, true);
    }
}
