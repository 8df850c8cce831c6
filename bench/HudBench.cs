namespace Lorvex.Bench;

/// <summary>The battle display of the "hud" stage: what the screens cost the processor in each frame.</summary>
public sealed class HudBench : Bench
{
    public override void Run()
    {
        Open("-offscreen", "-lxsize", "1920x1080");
        new Node("readouts").Add<BattleReadouts>();
        Engine.RunFrame();
        var (from, to) = (new (Vector4, Vector4, Vector4, long)[Painter.Count], new (Vector4, Vector4, Vector4, long)[Painter.Count]);
        void Reference() => from.CopyTo(to, 0);
        Compare($"run the screens, note {Painter.Count} pieces", () => Gui.RunScreens(drawing: true), "copying as much memory", Reference);
        Compare("and hand them to the driver, which may itself be software", Gui.DrawFrame, "copying as much memory", Reference);
    }
}
