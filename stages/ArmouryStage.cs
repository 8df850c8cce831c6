using System.Collections;

namespace Lorvex.Stages;

/// <summary>
/// Every weapon from the side at one scale. <c>-lxshow akm</c>: that one alone, from the side, from a corner, and over its sights.
/// </summary>
public sealed class ArmouryStage : Stage
{
    const string Weapons = "Lorvex/Weapons";

    readonly List<(Model Model, Node Node)> shown = [];
    Camera eye = null!;

    public override string Shows => "all weapons at one scale; -lxshow akm,m4a1: those close up";

    public override void Build()
    {
        eye = new Node("eye").Add<Camera>();
        (eye.Clear, eye.Background, eye.Near) = (CameraClear.Color, new Color(0.46f, 0.47f, 0.46f), 0.01f);

        var sun = new Node("sun").Add<Light>();
        (sun.Kind, sun.Color, sun.Intensity, sun.Shadows) = (LightKind.Sun, new Color(1, 0.9f, 0.78f), 1.7f, true);
        sun.Node.Rotation = Rotations.Euler(42, -58, 0);

        var asked = Switches.Text("-lxshow")?.Split(',');
        foreach (var model in asked?.Select(name => Resources.Get<Model>(name.Contains('/') ? name : $"{Weapons}/{name}")).OfType<Model>() ?? Resources.All<Model>(Weapons))
            shown.Add((model, model.Spawn()));
    }

    public override IEnumerator Play()
    {
        if (Switches.Text("-lxshow") != null)
        {
            foreach (var (model, node) in shown) yield return Closely(model, node);
            yield break;
        }
        yield break;
    }

    IEnumerator Closely(Model model, Node node)
    {
        foreach (var (_, other) in shown) other.Active = other == node;
        var bounds = Bounds.None;
        foreach (var renderer in node.GetAllBelow<MeshRenderer>()) bounds.Add(renderer.WorldBounds);
        var (middle, length) = (bounds.Centre, bounds.Size.Z);

        Look(middle + new Vector3(2, 0, 0), middle, length * 0.6f);
        yield return Picture(model.Name + "-right");
        Look(middle + new Vector3(-1.2f, 0.7f, 0.9f) * 2, middle, length * 0.55f);
        yield return Picture(model.Name + "-left");

        Look(new Vector3(0.3f, 0.17f, 0.24f), new Vector3(0, 0.04f, 0.07f), 0, 50);
        yield return Picture(model.Name + "-close");

        // as the shooter sees it
        if (!model.Points.TryGetValue("RearSight", out var rear) || !model.Points.TryGetValue("FrontSight", out var front)) yield break;
        var back = rear - Vector3.Normalize(front - rear) * 0.08f;
        Look(back, front, 0, 45);
        yield return Picture(model.Name + "-sights");
        Look(new Vector3(-0.12f, 0.24f, -0.22f), new Vector3(0.02f, 0.04f, 0.5f), 0, 60);
        yield return Picture(model.Name + "-hip");
    }

    /// <summary>From afar with parallel lines, or through a lens of so many degrees.</summary>
    void Look(Vector3 from, Vector3 at, float width, float lens = 0)
    {
        eye.Orthographic = lens == 0;
        eye.OrthographicSize = width / 16 * 9;
        eye.FieldOfView = lens;
        eye.Node.SetPose(from, Rotations.Look(at - from));
    }
}
