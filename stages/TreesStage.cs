using System.Collections;

namespace Lorvex.Stages;

/// <summary>
/// Every tree where its picture takes over from its model, as a row of models above a row of pictures in each light: nobody should
/// see which is which. What is left of a difference is measured.
/// </summary>
public sealed class TreesStage : Stage
{
    const int Wide = 1920;
    const int High = 1080;
    const int Strip = 300;
    const float Overlap = 1.1f;

    readonly record struct Light(string Name, int Hour, float SunFrom, float Pitch, float Snow = 0);

    static readonly Light[] lights =
    [
        new("noon", 1, 50, 2), new("low sun from behind", 0, 160, 2), new("low sun from the side", 0, 80, 2),
        new("against low sun", 0, 15, 2), new("rain", 2, 50, 2), new("fog", 3, 50, 2),
        new("snow", 1, 50, 2, 1), new("snow, from above", 1, 50, 35, 1),
        new("noon, from above", 1, 50, 35), new("low sun, from above", 0, 80, 35), new("low sun, steeply from above", 0, 80, 65),
    ];

    readonly List<(LXMeasures.Plant Plant, Scattered Tree, Node Floor, float Angle, float Away)> trees = [];

    /// <summary>Height of a thing of 1 metre, 1 metre away, as a share of the picture.</summary>
    readonly float zoom = 0.5f / MathF.Tan(30 * Angles.ToRadians);

    Camera eye = null!;
    Platform.Light sun = null!;

    public override string Shows => "trees just before and just after a picture takes their place, in every light and from above";

    public override void Build()
    {
        eye = new Node("eye").Add<Camera>();
        sun = Hour.Sky();
        var soil = new Material("Standard") { Texture = Resources.Get<Texture>("Lorvex/Ground/ground_b"), TextureScale = new Vector2(4) };
        soil.Set("_Glossiness", 0.1f);
        var angle = 0f;
        foreach (var plant in LXMeasures.Nature.Where(plant => plant.Name.StartsWith("lx_tree")))
        {
            var away = LXMeasures.ModelOf(plant).Parts[0].Mesh!.Bounds.Size.Length() * zoom / 0.2f;
            var half = (MathF.Max(plant.Size.X, plant.Size.Z) / 2 + 0.5f) / away;
            var floor = new Node("floor") { LocalScale = new Vector3(14, 0.1f, 14) }.Add(new MeshRenderer
            {
                Mesh = Shapes.Cube,
                Material = soil,
            });
            trees.Add((plant, new Node(plant.Name).Add<Scattered>(), floor.Node, angle + half, away));
            angle += half * 2;
        }
        for (var i = 0; i < trees.Count; i++) trees[i] = trees[i] with { Angle = trees[i].Angle - angle / 2 };
        Stand(lights[0], 10);
    }

    void Stand(Light light, float turn)
    {
        Hour.All[light.Hour].Comes(sun);
        Surroundings.Scene.Set("_LXWinter", light.Snow);
        Surroundings.Scene.Set("_LXSnow", light.Snow);
        sun.Node.Rotation = Rotations.Euler(Hour.All[light.Hour].Height, light.SunFrom + 180, 0);
        eye.Node.SetPose(new Vector3(0, 60, 0), Rotations.Euler(light.Pitch, 0, 0));
        foreach (var (plant, tree, floor, angle, away) in trees)
        {
            var (sin, cos) = MathF.SinCos(angle);
            var foot = eye.Node.Position + eye.Node.DirectionToWorld(new Vector3(sin, 0, cos)) * away - new Vector3(0, plant.Size.Y / 2, 0);
            tree.Set(LXMeasures.ModelOf(plant),
                [Matrix4x4.CreateRotationY(turn * Angles.ToRadians + angle) * Matrix4x4.CreateTranslation(foot)]);
            floor.Position = foot;
        }
    }

    /// <summary>The strip of the picture in which they stand.</summary>
    byte[] Seen(float detail)
    {
        var strip = new byte[Wide * Strip * 4];
        var picture = Platform.Picture.Borrow(Wide, High);
        eye.Detail = detail;
        eye.Draw(picture);
        ReadBack.Ask(picture, pixels => pixels.Slice((High - Strip) / 2 * Wide * 4, strip.Length).CopyTo(strip));
        ReadBack.Await();
        picture.Return();
        return strip;
    }

    /// <summary>
    /// Mean colour of the place where a tree stands, sky between the twigs included: what is left of it for half-closed eyes.
    /// </summary>
    static Vector3 Mean(byte[] seen, int left, int right)
    {
        var sum = Vector3.Zero;
        for (var y = 0; y < Strip; y++)
            for (var at = (y * Wide + left) * 4; at < (y * Wide + right) * 4; at += 4)
                sum += new Vector3(seen[at], seen[at + 1], seen[at + 2]);
        return sum / ((right - left) * Strip);
    }

    static float Change(byte[] from, byte[] to)
    {
        var sum = 0L;
        for (var i = 0; i < to.Length; i++) sum += Math.Abs(to[i] - from[i]);
        return (float)sum / to.Length;
    }

    public override IEnumerator Play()
    {
        var worst = 0f;
        foreach (var light in lights)
        {
            Stand(light, 10);
            yield return Wait.Seconds(0.04);
            var (near, far) = (Seen(Overlap), Seen(1 / Overlap));
            var both = new Texture(Wide, Strip * 2);
            far.CopyTo(both.Pixels, 0);
            near.CopyTo(both.Pixels, near.Length);
            TextureFile.Write(Path.Combine(Folder, light.Name + ".png"), both);
            foreach (var (plant, _, _, angle, away) in trees)
            {
                var half = (MathF.Max(plant.Size.X, plant.Size.Z) / 2 + 0.5f) / away;
                var (left, right) = (At(angle - half), At(angle + half));
                var other = Vector3.Abs(Mean(far, left, right) - Mean(near, left, right));
                var most = MathF.Max(other.X, MathF.Max(other.Y, other.Z));
                worst = MathF.Max(worst, most);
                Check(most < 4, $"{light.Name}: the picture of {plant.Name} differs by {other:0.0} from its model");
            }
        }

        // a walk around them, from the middle of one picture to the next
        var steps = new List<(float Near, float Far)>();
        var lastNear = Array.Empty<byte>();
        var lastFar = Array.Empty<byte>();
        for (var turn = 0; turn < 46; turn += 3)
        {
            Stand(lights[1], turn);
            var (near, far) = (Seen(Overlap), Seen(1 / Overlap));
            if (turn > 0) steps.Add((Change(lastNear, near), Change(lastFar, far)));
            lastNear = near;
            lastFar = far;
        }
        var model = steps.Max(step => step.Near);
        var picture = steps.Max(step => step.Far);
        Check(picture < model * 1.2f, $"pictures are seen to change: {picture:0.00} in 3 degrees, models {model:0.00}");
        Result = $"mean colours differ by {worst:0.0} of 255 at most; 3 degrees around them change {picture:0.00}, models {model:0.00}";

        int At(float angle) => Math.Clamp((int)(Wide / 2 + MathF.Tan(angle) * zoom * High), 0, Wide);
    }
}
