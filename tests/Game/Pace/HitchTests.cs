namespace Lorvex.Tests;

public sealed class HitchTests : InWorld
{
    [Fact]
    public void SlowFramesAreToldWhileTheGameIsYoungAndNotForEver()
    {
        var lines = new List<string>();
        void Hear(LogLevel level, string text, string stack) => lines.Add(text);
        var watcher = new Node().Add<LXHitch>();
        Log.Written += Hear;
        try
        {
            watcher.Note(0.2, 10);
            watcher.Note(0.21, 200);
            Assert.Empty(lines);
            watcher.Note(0.21, 10);
            Assert.Equal($"[LX] GEL 210 ms (étape « {LXHitch.Stage} », 10.0 s)", Assert.Single(lines));
            for (var i = 0; i < 300; i++) watcher.Note(1, 20);
            Assert.Equal(200, lines.Count);
        }
        finally
        {
            Log.Written -= Hear;
        }
    }
}
