using System.Diagnostics;

namespace Lorvex.Bench;

/// <summary>
/// The stage "field" with 60 soldiers in it: the whole frame beside its bare calls to the driver, and the engine's own work.
/// </summary>
public sealed class FieldBench : Bench
{
    const int Soldiers = 60;

    public override void Run()
    {
        Open("-offscreen", "-lxsize", "640x360");
        var stage = new FieldStage();
        Scenes.Add("field", stage.Build);
        Scenes.Load("field");
        while (Scenes.Loading || Scenes.Current.Name != "field") Engine.RunFrame();
        var walk = Recruits.Move("walk_forward", onTheSpot: true);
        var eye = Camera.Main!.Node;
        for (var i = 0; i < Soldiers; i++)
        {
            var soldier = LXWardrobe.Make(i % 2);
            soldier.Position = eye.Position + eye.Forward.Flat * (6 + i * 0.9f)
                + eye.Right * (i % 9 * 1.6f - 6.4f) - new Vector3(0, 1.9f, 0);
            new Rig(soldier).Pose(walk, i * 0.13f);
        }
        for (var i = 0; i < 3; i++) Engine.RunFrame();

        void Frame()
        {
            Renderer.DrawFrame();
            Window.GL.Finish();
        }

        var tape = new DriverTape();
        tape.Record(Frame);
        // or needless calls would count on both sides
        var needless = tape.Lean();
        Console.WriteLine($"  {needless} of {tape.Calls + needless} calls to the driver set what was set already");
        Compare($"a frame of field with {Soldiers} soldiers, {Counters.Draws} draws, {Counters.Triangles / 1000:n0},000 triangles",
            Frame, $"the {tape.Calls} calls that it needs", () =>
        {
            tape.Repeat();
            Window.GL.Finish();
        }, rounds: 5);

        var (from, to) = (Matrix4x4.CreateRotationX(0.5f), new Matrix4x4[10_000]);
        Compare("the engine's own part of it", () => tape.Silently(Renderer.DrawFrame), "10,000 matrix products", () =>
        {
            for (var i = 0; i < to.Length; i++) to[i] = from * to[i];
        }, rounds: 60);

        // back and forth, because a busy machine disturbs single frames
        var down = double.MaxValue;
        var up = double.MaxValue;
        var (low, high) = (double.MaxValue, double.MaxValue);
        for (var i = 0; i < 4; i++)
        {
            Quality.Shadows = ShadowQuality.Hard;
            Quality.ShadowSize = 1024;
            Quality.Cascades = 1;
            Quality.Samples = 1;
            Quality.TextureHalvings = 2;
            Quality.SoftParticles = false;
            down = Math.Min(down, Timed(Frame));
            low = Math.Min(low, Math.Min(Timed(Frame), Timed(Frame)));
            Quality.Shadows = ShadowQuality.Soft;
            Quality.ShadowSize = 2048;
            Quality.Cascades = 4;
            Quality.Samples = 4;
            Quality.TextureHalvings = 0;
            Quality.SoftParticles = true;
            up = Math.Min(up, Timed(Frame));
            high = Math.Min(high, Math.Min(Timed(Frame), Timed(Frame)));
        }
        Console.WriteLine($"  lowest quality: the first frame takes {down - low:0} ms longer than the next ones ({low:0} ms); highest: "
            + $"{up - high:0} ms longer ({high:0} ms)");

        static double Timed(Action run)
        {
            var watch = Stopwatch.StartNew();
            run();
            return watch.Elapsed.TotalMilliseconds;
        }
    }
}
