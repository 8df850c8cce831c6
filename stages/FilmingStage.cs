using System.Collections;
using System.Text;

namespace Lorvex.Stages;

/// <summary>A player films his battle with the camera on his helmet; four frames of the file are shown again.</summary>
public sealed class FilmingStage : PlayerStage
{
    public override string Shows => "F10 films a battle from the helmet, with sound; four frames of the file are shown again";

    protected override IEnumerator Live()
    {
        yield return PadsStage.OpenGround();
        var before = Films();
        yield return Tap(Key.F10);
        Check(LXHelmetCam.Recording, "F10 doesn't film");
        Inject.Hold(Key.W, true);
        yield return Wait.Seconds(0.6f);
        yield return Picture("screen");
        Inject.Hold(Key.W, false);
        Inject.Hold(Key.Mouse0, true);
        yield return Wait.Seconds(0.5f);
        Inject.Hold(Key.Mouse0, false);
        yield return Tap(Key.F10);
        Check(!LXHelmetCam.Recording, "F10 doesn't end the film");
        for (var i = 0; i < 100; i++)
        {
            Thread.Sleep(10);
            yield return null;
        }
        yield return Picture("notice");

        if (Films().Except(before).FirstOrDefault() is not { } path) Check(false, "there is no film");
        else ShowAgain(File.ReadAllBytes(path));
        LXNet.Leave();
    }

    static string[] Films() => Directory.GetFiles(Folders.Videos, "Lorvex_helmetcam_*.avi");

    static IEnumerator Tap(Key key)
    {
        Inject.Hold(key, true);
        yield return null;
        Inject.Hold(key, false);
        yield return Wait.Frames(2);
    }

    void ShowAgain(byte[] film)
    {
        var index = film.AsSpan().LastIndexOf("idx1"u8);
        var words = film.AsSpan().IndexOf("movi"u8);
        var frames = new List<(int At, int Length)>();
        for (var entry = index + 8; entry < film.Length; entry += 16)
            if (Encoding.ASCII.GetString(film, entry, 4) == "00dc")
                frames.Add((words + BitConverter.ToInt32(film, entry + 8) + 8, BitConverter.ToInt32(film, entry + 12)));
        Check(frames.Count > 30, $"the film has {frames.Count} frames");
        for (var i = 0; i < 4 && frames.Count > 3; i++)
        {
            var (at, length) = frames[(frames.Count - 1) * i / 3];
            File.WriteAllBytes(Path.Combine(Folder, $"film-{i + 1}.jpg"), film[at..(at + length)]);
        }
        Result = $"{frames.Count} frames, {film.Length >> 10} KB";
    }
}
