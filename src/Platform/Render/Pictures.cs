using System.Collections.Concurrent;

namespace Lorvex.Platform;

/// <summary>
/// Pictures as files: the finished screen with all that stands on it, or what one camera sees. Taken at the end of the frame
/// they were asked in, written by other threads.
/// </summary>
public static class Pictures
{
    /// <summary>So many may wait to be written; then the next one has to.</summary>
    const int MostWaiting = 6;

    static readonly List<(string File, Camera? Camera, int Width, int Height)> asked = [];
    static readonly ConcurrentBag<byte[]> spare = [];
    static readonly SemaphoreSlim room = new(MostWaiting);

    /// <summary>Only frames with a picture are drawn: unattended runs are faster so.</summary>
    public static bool DrawOnlyAsked { get; set; }

    public static bool DrawThisFrame => !DrawOnlyAsked || Asked;

    internal static bool Asked => asked.Count > 0;

    /// <summary>PNG or JPEG, by the file's ending.</summary>
    public static void SaveScreen(string file) => asked.Add((file, null, 0, 0));

    /// <summary>Without screens, at any size; the camera may be off.</summary>
    public static void Save(Camera camera, string file, int width, int height) => asked.Add((file, camera, width, height));

    internal static void TakeAsked()
    {
        try
        {
            foreach (var (file, camera, width, height) in asked)
            {
                if (camera == null) Write(file, 0, Window.Width, Window.Height, 3);
                else if (camera)
                {
                    var picture = Picture.Borrow(width, height);
                    camera.Draw(picture);
                    Write(file, picture.Frame, width, height, 4);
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

    static void Write(string file, uint frame, int width, int height, int channels) =>
        ReadBack.Ask(frame, width, height, channels, arrived =>
    {
        room.Wait();
        if (!spare.TryTake(out var pixels) || pixels.Length != arrived.Length) pixels = new byte[arrived.Length];
        arrived.CopyTo(pixels);
        Task.Run(() =>
        {
            try
            {
                Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(file))!);
                File.WriteAllBytes(file, TextureFile.Encode(pixels, width, height, jpeg: Path.GetExtension(file) is ".jpg" or ".jpeg"));
            }
            catch (Exception error)
            {
                Log.Warn($"{file} can't be written: {error.Message}");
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
