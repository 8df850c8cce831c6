using System.Collections;

namespace Lorvex.Stages;

/// <summary>Soldiers as players meet them: at arm's length, across a trench, over a field.</summary>
public sealed class PortraitStage : Stage
{
    readonly List<Node> row = [];
    readonly List<Camera> eyes = [];

    public override string Shows => "soldiers of both sides at 2, 10 and 50 m";

    public override void Build()
    {
        Daylight.Make();
        for (var i = 0; i < 8; i++)
        {
            var soldier = Recruits.Make(i / 4, bare: Switches.Has("-lxbare"));
            soldier.Position = new Vector3((i - 3.5f) * 0.95f, 0, 0);
            soldier.Rotation = Rotations.Euler(0, 180 + i % 4 * 90, 0);
            new Rig(soldier).Pose(Recruits.Move("idle"), i * 0.7f);
            row.Add(soldier);
        }
        See((0, 0, 1, 1), new Vector3(0, 1.5f, -10), new Vector3(0, 0.95f, 0), 22);
    }

    Camera See((float X, float Y, float W, float H) part, Vector3 from, Vector3 at, float lens)
    {
        var eye = new Node("eye").Add<Camera>();
        (eye.Viewport, eye.FieldOfView, eye.Depth) = (new(part.X, part.Y, part.W, part.H), lens, eyes.Count);
        eye.Node.SetPose(from, Rotations.Look(at - from));
        eyes.Add(eye);
        return eye;
    }

    void Clear()
    {
        foreach (var eye in eyes) eye.Node.Destroy();
        eyes.Clear();
    }

    public override IEnumerator Play()
    {
        yield return Picture("sides");

        Clear();
        // chest up, and the hands, from 2 m
        foreach (var (i, x) in new[] { (0, 0f), (4, 0.5f) })
        {
            var at = row[i].Position;
            See((x, 0, 0.5f, 1), at + new Vector3(-0.5f, 1.62f, -1.95f), at + new Vector3(0, 1.48f, 0), 24);
        }
        yield return Picture("faces");

        Clear();
        foreach (var (i, x) in new[] { (1, 0f), (5, 0.5f) })
        {
            var at = row[i].Position;
            See((x, 0, 0.5f, 1), at + new Vector3(0.3f, 1.3f, -1.95f), at + new Vector3(0, 0.95f, 0), 24);
        }
        yield return Picture("hands");
    }
}
