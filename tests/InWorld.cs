using System.Diagnostics;
using System.Runtime.CompilerServices;

namespace Lorvex.Tests;

/// <summary>For tests that need a living world: headless, an empty scene for each test, 50 even frames a second.</summary>
public abstract class InWorld : IDisposable
{
    /// <summary>Before any test, also one that needs no world: what it saves must not reach a player's profile.</summary>
    [ModuleInitializer]
    internal static void Open()
    {
        Trial.Open("-headless");
        Resources.OwnFolder = Path.Combine(Folders.Data, "resources");
    }

    /// <summary>Where a file of the test's own lies among the resources. What others play with stays as it is.</summary>
    protected static string OwnResource(string path)
    {
        var file = Path.Combine(Resources.OwnFolder!, path);
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        return file;
    }

    protected InWorld()
    {
        // after a test that waited for the web the next one has another thread
        Physics.MainThread = Environment.CurrentManagedThreadId;
        Time.LockedRate = 50;
        Time.Scale = 1;
        Rand.Repeat(Turns.Seed);
        // everybody is new here, and nobody plays on in a battle of the test before
        foreach (var key in Prefs.Keys) Prefs.Delete(key);
        if (Directory.Exists(Resources.OwnFolder))
        {
            Directory.Delete(Resources.OwnFolder, recursive: true);
            Resources.Forget();
        }
        if (LXNet.Active) LXNet.Leave("");
        LXNet.Session = new();
        LXMatch.Settings = new();
        LXMatch.Bots = [0, 0];
        Scenes.Clear();
    }

    protected static void Frames(int count = 1)
    {
        for (var i = 0; i < count; i++) Engine.RunFrame();
    }

    /// <summary>So long a busy machine may take for anything that a test waits for, in seconds.</summary>
    const double Patience = 60;

    /// <summary>Frames go on until it is so. Who waits in vain says for what.</summary>
    /// <param name="first">Done before each of them.</param>
    /// <param name="frames">False: time stands still meanwhile.</param>
    protected static void Until(Func<bool> so, Action? first = null, bool frames = true,
        [CallerArgumentExpression(nameof(so))] string what = "")
    {
        for (var began = Stopwatch.GetTimestamp(); !so(); Thread.Sleep(1))
        {
            if (Stopwatch.GetElapsedTime(began).TotalSeconds > Patience) Assert.Fail($"it waited {Patience} s for this: {what}");
            first?.Invoke();
            if (frames) Frames();
        }
    }

    /// <summary>Those of earlier tests: a server plays another round than its neighbours.</summary>
    protected static void ForgetOtherServers()
    {
        foreach (var status in Directory.CreateDirectory(Folders.Data).GetFiles("status-*.json")) status.Delete();
    }

    /// <summary>The host has done all that somebody asked for, and he has heard of it: the answer to a ping comes behind it.</summary>
    protected static void Serve(ScriptedClient client)
    {
        var answers = Answers();
        client.Send(LXAsk.Ping, static body => body.Write(new byte[9]));
        Until(() => Answers() > answers);

        int Answers() => client.Heard.Count(static message => message.Type == LXTell.Pong);
    }

    protected static void Seconds(float seconds) => Frames((int)MathF.Round(seconds * 50));

    /// <summary>A soldier who does what the test orders, not what he would like to.</summary>
    protected static LXBrain Obedient(Vector3 at, float heading = 0, string name = "Soldier")
    {
        var soldier = LXSoldierTemplate.Spawn(at, heading, name);
        soldier.Enabled = false;
        return soldier;
    }

    public void Dispose()
    {
        Scenes.Clear();
        GC.SuppressFinalize(this);
    }
}
