namespace Lorvex.Bench;

/// <summary>A game master over a full battlefield: every soldier in his frame, with his name.</summary>
public sealed class MasterBench : Bench
{
    const int Soldiers = 160;

    public override void Run()
    {
        Open("-offscreen", "-lxsize", "1920x1080");
        var view = new Node("view") { Position = new(0, 12, -30), Rotation = Rotations.Euler(15, 0, 0) }.Add<Camera>();
        for (var i = 0; i < Soldiers; i++) LXSoldierTemplate.Spawn(new Vector3(i % 16 * 3 - 24, 0, i / 16 * 6), 0, $"SOLDIER {i:000}");
        Engine.RunFrame();
        var frames = new Node("frames").Add<Frames>();
        var (from, to) = (new byte[1 << 20], new byte[1 << 20]);
        Engine.RunFrame();
        // another distance in each run, as if he flew
        Compare($"frames and names of {Soldiers} soldiers", () =>
        {
            view.Node.Position += new Vector3(0, 0, 0.02f);
            Gui.RunScreens(drawing: true);
        }, "copying a megabyte", () => from.CopyTo(to, 0));
        frames.Node.Destroy();
    }

    [NoLayoutPass]
    sealed class Frames : Component
    {
        protected override void DrawGui() => LXGameMaster.DrawFrames(Camera.Main!, null);
    }
}
