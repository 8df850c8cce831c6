using System.Collections;

namespace Lorvex.Stages;

/// <summary>Soldiers as players meet them: face to face, across a trench, over a field. <c>-lxbare</c>: without their gear;
/// <c>-lxshow Head,ShirtA,HelmetB/RU_Head,RU_Jacket_01</c>: each side in that; <c>-lxarms
/// akm,g18,rpg7</c>: only how those are carried.</summary>
public sealed partial class PortraitStage : Stage
{
    const int FewestTriangles = 6_000;
    const int MostTriangles = 14_000;

    sealed class Marcher : Component
    {
        public Rig Rig = null!;
        public Clip Move = null!;

        protected override void Frame() => Rig.Pose(Move, Time.Now + Node.Position.X);
    }

    /// <summary>The people themselves.</summary>
    static readonly string[][] bare = [["Head", "ShirtA", "PantsA", "BootsA", "Hands"],
        ["RU_Head", "RU_Jacket_01", "RU_Pants_01", "RU_Boots_03", "RU_Hands"]];

    readonly List<Node> row = [];
    readonly List<Camera> eyes = [];
    Camera main = null!;

    public override string Shows => "soldiers of both sides at 2, 10 and 50 m, standing and walking";

    public override void Build()
    {
        var ground = new Playground(160, 2, (_, _) => 0);
        main = ground.Eye.Camera;
        // four of each side, turned a quarter each; behind them some who walk, and some far off
        for (var i = 0; i < 8; i++) row.Add(Place(i / 4, new Vector3((i - 3.5f) * 0.9f, 0, 0), 180 + i % 4 * 90, "idle"));
        for (var i = 0; i < 4; i++)
            Place(i / 2, new Vector3(9 + i * 1.3f, 0, 0), 130 + i * 25, i % 2 == 0 ? "walk_forward" : "run_forward");
        for (var i = 0; i < 6; i++)
            Place(i / 3, new Vector3(-24 + i * 1.5f, 0, 0), 180 + i * 70, i % 3 == 0 ? "walk_crouching_forward" : "idle");
        ground.Eye.Look(new Vector3(0, 1.5f, -10), new Vector3(0, 0.95f, 0), 25);
    }

    static Node Place(int side, Vector3 at, float heading, string move)
    {
        var asked = Switches.Text("-lxshow")?.Split('/').ElementAtOrDefault(side)?.Split(',')
            ?? (Switches.Has("-lxbare") ? bare[side] : null);
        var soldier = LXWardrobe.Make(side);
        if (asked != null) LXWardrobe.Now.Wear(soldier, new LatestAttire(side, asked));
        soldier.SetPose(at, Rotations.Euler(0, heading, 0));
        soldier.Add(new Marcher { Rig = new Rig(soldier), Move = Recruits.Move(move, onTheSpot: true) });
        return soldier;
    }

    /// <summary>Fills a part of the picture, from left to right.</summary>
    void See(float left, float wide, Vector3 from, Vector3 at, float lens, float low = 0, float high = 1)
    {
        var eye = new Node("eye").Add(new Camera
        {
            Viewport = new(left, low, wide, high),
            FieldOfView = lens,
            Depth = eyes.Count,
        });
        eye.Node.SetPose(from, Rotations.Look(at - from));
        eyes.Add(eye);
    }

    void Shut()
    {
        main.Enabled = false;
        foreach (var eye in eyes) eye.Node.Destroy();
        eyes.Clear();
    }

    public override IEnumerator Play()
    {
        if (Switches.Text("-lxarms") is { } asked)
        {
            foreach (var id in asked.Split(',')) yield return Carries(id, whole: true);
            yield break;
        }
        foreach (var soldier in Switches.Has("-lxshow") ? [] : new[] { row[0], row[4] })
        {
            var triangles = soldier.GetAllBelow<SkinnedRenderer>().Where(piece => piece.Enabled)
                .Sum(piece => piece.Mesh!.Parts.Sum(part => part.Length / 3));
            Check(triangles is >= FewestTriangles and <= MostTriangles, $"a soldier near has {triangles} triangles");
            Result += $"{triangles} triangles; ";
        }
        yield return Picture("sides");

        // from 2 m: faces, then hands and belts
        foreach (var (name, high, turned) in new[] { ("face", 1.52f, 0), ("hands", 0.98f, 1) })
        {
            Shut();
            for (var side = 0; side < 2; side++)
            {
                var at = row[side * 4 + turned].Position;
                See(side * 0.5f, 0.5f, at + new Vector3(0.35f, high + 0.12f, -1.95f), at + new Vector3(0, high, 0), 25);
            }
            yield return Picture("2m-" + name);
        }

        Shut();
        See(0, 1, new Vector3(11, 1.6f, -10), new Vector3(11, 1, 0), 24);
        yield return Picture("10m");

        // as the eye sees it, and through glasses
        Shut();
        See(0, 0.5f, new Vector3(-20, 1.6f, -50), new Vector3(-20, 1, 0), 45);
        See(0.5f, 0.5f, new Vector3(-20, 1.6f, -50), new Vector3(-20, 1, 0), 6);
        yield return Picture("50m");
        yield return Carries("akm", whole: false);
        yield return Acts();
    }
}
