namespace Lorvex.Bench;

/// <summary>One picture of a film: what other threads do with it, beside the copy that is all the game waits for.</summary>
public sealed class FilmBench : Bench
{
    const int Width = 1280;
    const int Height = 720;

    /// <summary>As fast as none; it counts what is as large as a picture.</summary>
    sealed class Disk : MemoryStream
    {
        public volatile int Pictures;

        public override void Write(ReadOnlySpan<byte> buffer)
        {
            if (buffer.Length > 10_000) Pictures++;
        }
    }

    public override void Run()
    {
        // a plain sky, and below it ground as rough as a film of the game has it
        var pixels = new byte[Width * Height * 4];
        var copy = new byte[Width * Height * 4];
        var random = new Random(1);
        for (var i = 0; i < pixels.Length; i += 4)
            pixels.AsSpan(i, 4).Fill((byte)(i < pixels.Length / 2 ? 90 + random.Next(24) : 150 + i / Width / 400));
        var disk = new Disk();
        var time = 0.0;
        var film = new LXAvi(disk, Width, Height, 60);
        Compare("pack and write a picture", () =>
        {
            var written = disk.Pictures;
            film.AddFrame(pixels, time += 1 / 60.0);
            while (disk.Pictures == written) Thread.Yield();
        }, "copying it", () => pixels.CopyTo(copy.AsSpan()));
        film.Close().Wait();
    }
}
