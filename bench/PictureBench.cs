using System.Diagnostics;

namespace Lorvex.Bench;

/// <summary>
/// What a picture of a battle costs whoever draws it: a player's own view at his base, over the trenches and along them, with his weapon in
/// his hands. With a software driver the work of its threads is the fairest figure, because a busy machine hardly changes it: one of them
/// places all corners, then the others share the pixels.
/// </summary>
public sealed class PictureBench : Bench
{
    // Metres above the ground.
    const float Standing = 1.7f;
    const float OnParapet = 3;

    const int Soldiers = 12;
    const int Rounds = 12;

    public override void Run()
    {
        Open(["-offscreen", .. Environment.GetCommandLineArgs(), "-lxsize", "640x360"]);
        foreach (var (_, begin) in LXStartUp.Table.Before) begin();
        foreach (var (_, begin) in LXStartUp.Table.After) begin();
        foreach (var map in Switches.Text("-map") is { } wanted ? wanted.Split(',') : new[] { "Reviruro", "Andriivka", "Hostomel" })
        {
            Rand.Repeat(1);
            LXNet.HostOffline("Marko", map, capture: false, 0, Soldiers / 2, Soldiers / 2);
            do Engine.RunFrame();
            while (LXNet.MySoldier is not { Alive: true } || LXLoader.Busy);
            LXOverrides.Now.TestTime = 0.3f;
            LXOverrides.Now.TestSky = (int)LXWeather.Sky.Cloudy;
            Pictures.DrawOnlyAsked = true;
            for (var i = 0; i < 100; i++) Engine.RunFrame();
            Pictures.DrawOnlyAsked = false;
            Measure($"{map}, at the base", null);
            var field = LXTrenchField.Now;
            var front = LXTrenchField.Now.OnGround(field.F0 - 34, -50) + Vector3.UnitY * OnParapet;
            Measure($"{map}, over the trenches", (front, LXTrenchField.Now.OnGround(field.F0, 0)));
            if (field.Trenches.dugLines.Count == 0) continue;
            var way = field.Trenches.dugLines.OrderByDescending(LXField.LengthOf).First();
            var at = LXField.Along(way, LXField.LengthOf(way) * 0.7f, out var toward);
            var here = LXTrenchField.Now.OnGround(at.X, at.Y) + Vector3.UnitY * Standing;
            Measure($"{map}, in a trench",
                (here, here + LXTrenchField.Now.World(toward.X, toward.Y, 0) - LXTrenchField.Now.World(0, 0, 0)));
        }
    }

    static void Measure(string view, (Vector3 Eye, Vector3 At)? from)
    {
        void Stand()
        {
            if (from is var (eye, at)) Camera.Main!.Node.SetPose(eye, Rotations.Look(at - eye));
        }
        for (var i = 0; i < 3; i++)
        {
            Stand();
            Engine.RunFrame();
        }
        Stand();
        for (var i = 0; i < 2; i++) Draw();
        var times = new double[Rounds];
        var before = Work();
        for (var i = 0; i < Rounds; i++) times[i] = Draw();
        var after = Work();
        var own = (after.Own - before.Own) / Rounds;
        var others = (after.Others - before.Others) / Rounds;
        Console.WriteLine($"  {view}: {times.Order().ElementAt(Rounds / 2):0} ms; work of the thread that draws {own:0} ms, of the others "
            + $"{others:0}; {Counters.Draws} draws, {Counters.Triangles / 1000:n0},000 triangles");
        if (Switches.Text("-shots") is not { } folder) return;
        Pictures.SaveScreen(Path.Combine(folder, $"{view.Replace(", ", "-").Replace(' ', '-')}.png"));
        Pictures.TakeAsked();
        Pictures.Finish();
    }

    /// <summary>Processor time in milliseconds: of the thread that draws, and of all others.</summary>
    static (double Own, double Others) Work()
    {
        const string spent = "/proc/thread-self/schedstat";
        using var process = Process.GetCurrentProcess();
        var own = File.Exists(spent) ? double.Parse(File.ReadAllText(spent).Split(' ')[0]) / 1e6 : 0;
        return (own, process.TotalProcessorTime.TotalMilliseconds - own);
    }

    static double Draw()
    {
        var start = Stopwatch.GetTimestamp();
        Renderer.DrawFrame();
        Window.GL.Finish();
        return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
    }
}
