using System.Collections.Concurrent;
using Silk.NET.OpenGL;

namespace Lorvex.Platform;

/// <summary>
/// Pictures as files: the finished screen with all that stands on it, or what one camera sees. Taken at the end of the frame
/// they were asked in, written by other threads.
/// </summary>
public static class Pictures
{
    /// <summary>So many may wait to be written; then the next one has to.</summary>
    const int MostWaiting = 6;

    readonly record struct Wanted(string File, Camera? Camera, int Width, int Height, int Quality, Action<string>? Failed);

    static readonly List<Wanted> asked = [];
    static readonly ConcurrentBag<byte[]> spare = [];
    static readonly SemaphoreSlim room = new(MostWaiting);

    /// <summary>Only frames with a picture are drawn: unattended runs are faster so.</summary>
    public static bool DrawOnlyAsked { get; set; }

    /// <summary>
    /// Nobody will look closely at them: the screen's are drawn with a quarter of the pixels, and so are shadows; none has smooth edges.
    /// Where a processor plays GPU that takes half as long.
    /// </summary>
    public static bool Rough { get; set; }

    /// <summary>One couldn't be written, and nobody but the log was told.</summary>
    public static bool Lost { get; private set; }

    public static bool DrawThisFrame => !DrawOnlyAsked || Asked;

    internal static bool Asked => asked.Count > 0;

    /// <summary>Nobody will see the screen of this frame.</summary>
    internal static bool OfCamerasOnly => DrawOnlyAsked && Asked && asked.TrueForAll(static wanted => wanted.Camera != null);

    /// <summary>PNG or JPEG, by the file's ending.</summary>
    public static void SaveScreen(string file, int quality = TextureFile.UsualQuality) => asked.Add(new(file, null, 0, 0, quality, null));

    /// <summary>Without screens, at any size; the camera may be off.</summary>
    /// <param name="failed">Hears why it can't be written; else the log does.</param>
    public static void Save(Camera camera, string file, int width, int height, Action<string>? failed = null,
        int quality = TextureFile.UsualQuality) => asked.Add(new(file, camera, width, height, quality, failed));

    /// <summary>
    /// A part of the screen as it is now, as large as it fits into the picture, between black edges if their shapes differ: while screens
    /// are drawn, what cameras saw; at the end of a frame, all of it.
    /// </summary>
    /// <param name="part">In pixels from the top left.</param>
    public static void CopyScreen(Rect part, Picture into)
    {
        if (Engine.Headless) return;
        var gl = Window.GL;
        var frame = into.Frame;
        gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, 0);
        gl.BindFramebuffer(FramebufferTarget.DrawFramebuffer, frame);
        var fits = MathF.Min(into.Width / part.Width, into.Height / part.Height);
        var left = (int)MathF.Round((into.Width - fits * part.Width) / 2);
        var low = (int)MathF.Round((into.Height - fits * part.Height) / 2);
        if (left > 0 || low > 0)
        {
            gl.ClearColor(0, 0, 0, 1);
            gl.Clear(ClearBufferMask.ColorBufferBit);
        }
        gl.BlitFramebuffer((int)part.X, (int)(Window.Height - part.Bottom), (int)part.Right, (int)(Window.Height - part.Y), left, low,
            into.Width - left, into.Height - low, ClearBufferMask.ColorBufferBit, BlitFramebufferFilter.Linear);
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, 0);
    }

    internal static void TakeAsked()
    {
        try
        {
            foreach (var wanted in asked)
            {
                var camera = wanted.Camera;
                var width = wanted.Width;
                var height = wanted.Height;
                if (camera == null) Write(wanted, 0, Window.Width, Window.Height, 3);
                else if (camera)
                {
                    var picture = Picture.Borrow(width, height);
                    camera.Draw(picture);
                    Write(wanted, picture.Frame, width, height, 4);
                    picture.Return();
                }
            }
        }
        finally
        {
            // what failed once isn't tried again in every frame
            asked.Clear();
        }
    }

    static void Write(Wanted wanted, uint frame, int width, int height, int channels) =>
        ReadBack.Ask(frame, width, height, channels, arrived =>
    {
        room.Wait();
        if (!spare.TryTake(out var pixels) || pixels.Length != arrived.Length) pixels = new byte[arrived.Length];
        arrived.CopyTo(pixels);
        Task.Run(() =>
        {
            var file = wanted.File;
            try
            {
                Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(file))!);
                File.WriteAllBytes(file, TextureFile.Encode(pixels, width, height, jpeg: Path.GetExtension(file) is ".jpg" or ".jpeg",
                    wanted.Quality));
            }
            catch (Exception error)
            {
                if (wanted.Failed is { } failed) Loop.Post(() => failed(error.Message));
                else
                {
                    Lost = true;
                    Log.Warn($"{file} can't be written: {error.Message}");
                }
            }
            finally
            {
                spare.Add(pixels);
                room.Release();
            }
        });
    });

    /// <summary>Until the last one is written.</summary>
    internal static void Finish()
    {
        ReadBack.Await();
        for (var i = 0; i < MostWaiting; i++) room.Wait();
        room.Release(MostWaiting);
    }
}
