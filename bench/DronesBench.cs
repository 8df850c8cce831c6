namespace Lorvex.Bench;

/// <summary>Ten drones that players fly; and what goggles and tablet write over their pictures.</summary>
public sealed class DronesBench : Bench
{
    const int Count = 10;

    sealed class Display : Component
    {
        readonly LXDroneHud hud = new Node("hud", active: false).Add<LXDroneHud>();

        public LXDrone? Drone;

        protected override void DrawGui()
        {
            if (Gui.Pass == GuiPass.Repaint && Drone is { } shown) hud.Draw(shown, Gui.ScaleTo(100));
        }
    }

    public override void Run()
    {
        Open("-offscreen", "-lxsize", "1920x1080");
        new Node("eye").Add<Camera>().Enabled = false;
        var display = new Node("display").Add<Display>();
        var numbers = new float[Painter.Count + 4096];
        void Reference() => numbers.AsSpan().Sort();
        void Frame() => Engine.RunFrame();
        Compare("a frame without drones", Frame, "sorting 4096 numbers", Reference);

        var drones = Enumerable.Range(0, Count).Select(static i =>
        {
            var drone = LXDrone.Launch(null, LXDroneKind.Get(i % 2 == 0 ? 0 : 3), new(i * 10, 60, 0), 0, player: true, default);
            drone.Link.Free = true;
            drone.Stick = new(0.2f, 0, 0.1f);
            return drone;
        }).ToList();
        Compare($"with {Count} drones", Frame, "sorting 4096 numbers", Reference);
        foreach (var (drone, name) in drones.Take(2).Zip(["goggles", "tablet"]))
        {
            display.Drone = drone;
            Engine.RunFrame();
            Compare($"{name}: {Painter.Count} pieces", static () => Gui.RunScreens(drawing: true), "sorting 4096 numbers", Reference);
        }
    }
}
