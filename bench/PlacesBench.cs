namespace Lorvex.Bench;

/// <summary>What a frame costs the engine where people fight: along the runway, between flats, on a village street.</summary>
public sealed class PlacesBench : Bench
{
    static readonly (string Map, string View, float U, float V, float Heading)[] views =
    [
        ("Hostomel", "along the runway", 600, -62, 3), ("Hostomel", "from the apron to the military town", 625, 30, 118),
        ("Bakhmut", "along a street of flats", 10, -40, 0), ("Andriivka", "along the village street", 120, 94, 170),
    ];

    public override void Run()
    {
        Open("-offscreen", "-lxsize", "640x360");
        LXScene.Add();
        LXTrenchField.Boot();
        LXNet.Session = new(LXSessionKind.Guest) { InBattle = true };
        var turn = Matrix4x4.CreateRotationX(0.5f);
        var products = new Matrix4x4[10_000];
        foreach (var (map, view, u, v, heading) in views)
        {
            if (LXScenes.CurrentMap != map || Scenes.Current.Name != LXScenes.BattleScene)
            {
                LXScenes.CurrentMap = map;
                var began = Time.Real;
                Scenes.Load(LXScenes.BattleScene);
                do Engine.RunFrame();
                while (Scenes.Loading);
                Engine.RunFrame();
                Console.WriteLine($"  {map}: {Time.Real - began:0.0} s from the request to the first frame, without ways for bots");
            }
            var ahead = LXTrenchField.Now.World(1, 0, 0) - LXTrenchField.Now.World(0, 0, 0);
            Camera.Main!.Node.SetPose(LXTrenchField.Now.OnGround(u, v) + Vector3.UnitY * 1.7f,
                Rotations.Look(ahead) * Rotations.Euler(0, heading, 0));
            for (var i = 0; i < 3; i++) Engine.RunFrame();
            Camera.Main.Node.SetPose(LXTrenchField.Now.OnGround(u, v) + Vector3.UnitY * 1.7f,
                Rotations.Look(ahead) * Rotations.Euler(0, heading, 0));

            var tape = new DriverTape();
            tape.Record(Renderer.DrawFrame);
            Compare($"{view}: {Counters.Draws} draws, {Counters.Triangles / 1000:n0},000 triangles; the engine's part of a frame",
                () => tape.Silently(Renderer.DrawFrame), "10,000 matrix products", () =>
            {
                for (var i = 0; i < products.Length; i++) products[i] = turn * products[i];
            }, rounds: 20);
        }
    }
}
