using System.Collections;

namespace Lorvex.Stages;

/// <summary>
/// A house on a meadow, as a soldier sees it: from the street, from across the field, from inside. <c>-lxshow Lorvex/Models/City/</c>: all
/// whose names begin so, one after another; <c>-lxfrom "2 1.7 0 90 5"</c>: from one more place (x y z, heading, pitch).
/// </summary>
public sealed class HousesStage : Stage
{
    static readonly string[] usual = ["Lorvex/Models/Village/house_brick_b", "Lorvex/Models/City/Building03",
        "Lorvex/Models/City/Building01RuinedV01"];

    readonly record struct View(string Name, Vector3 At, float Heading, float Pitch);

    Camera eye = null!;

    public override string Shows => "houses of villages and towns from the street, from afar and from inside, and a fence lengthwise";

    public override string Size => "960x540";

    public override void Build()
    {
        eye = new Node("eye").Add<Camera>();
        var sun = Hour.Sky();
        Hour.All[1].Comes(sun);
        // on the front, from the left
        sun.Node.Rotation = Rotations.Euler(38, 215, 0);
        var floor = new Node("ground") { LocalScale = new Vector3(400, 1, 400), Position = new Vector3(0, -0.5f, 0) }.Add<MeshRenderer>();
        var soil = new Material("Standard") { Texture = Resources.Get<Texture>("Lorvex/Ground/ground_b"), TextureScale = new Vector2(100) };
        soil.Set("_Glossiness", 0.1f);
        floor.Mesh = Shapes.Cube;
        floor.Material = soil;
        floor.Node.Add(new BoxCollider { Size = Vector3.One });
    }

    public override IEnumerator Play()
    {
        var only = Switches.Text("-lxshow");
        var names = only == null ? usual : Directory.EnumerateFiles(Folders.Resources, "*.glb", SearchOption.AllDirectories)
            .Select(file => Path.ChangeExtension(Path.GetRelativePath(Folders.Resources, file), null).Replace('\\', '/'))
            .Where(name => name.StartsWith(only)).Order(StringComparer.Ordinal).ToArray();
        foreach (var name in names)
        {
            var model = Resources.Get<Model>(name);
            Check(model != null, $"{name} is missing");
            if (model == null) continue;
            var house = model.Spawn();
            // village houses have their floor at the origin, and stand three hands above the ground
            if (name.Contains("/Village/")) house.Position = new Vector3(0, 0.3f, 0);
            yield return null;
            var room = Bounds.None;
            foreach (var piece in house.GetAllBelow<VisibleComponent>()) room.Add(piece.WorldBounds);
            foreach (var (view, at, heading, pitch) in Views(room))
            {
                eye.Node.SetPose(at, Rotations.Euler(pitch, heading, 0));
                yield return Picture($"{Path.GetFileName(name)}-{view}");
            }
            var corners = house.GetAllBelow<VisibleComponent>().OfType<MeshRenderer>()
                .Sum(piece => piece.Mesh!.Parts.Sum(part => part.Length));
            Result += $"{Path.GetFileName(name)} {corners / 3} triangles, {house.GetAllBelow<Collider>().Count()} walls; ";
            house.Destroy();
            yield return null;
        }
        if (only == null) yield return AlongFence();
    }

    /// <summary>Of 255, on average; it is twice as much where pickets are now light, now dark.</summary>
    const float MostFlicker = 4;

    /// <summary>Who walks along a fence sees its pickets thinner than a pixel: they must not flicker.</summary>
    IEnumerator AlongFence()
    {
        const int pieces = 6;
        const int steps = 8;
        for (var i = 0; i < pieces; i++)
            Resources.Get<Model>("Lorvex/Private/fence_old_module")!.Spawn()
                .SetPose(new Vector3(0, 0, i * LXMeasures.FenceLong), Rotations.Euler(0, 90, 0));
        yield return null;
        // without smooth edges, as where a processor plays GPU
        Quality.Samples = 1;
        eye.FieldOfView = 10;
        var change = 0f;
        byte[]? before = null;
        for (var i = 0; i <= steps; i++)
        {
            eye.Node.SetPose(new Vector3(2, 1.65f, -10 + 0.04f * i), Rotations.Euler(4, -8, 0));
            var now = BrightnessOf(eye);
            if (before != null) change += now.Zip(before, static (a, b) => MathF.Abs(a - b)).Average() / steps;
            before = now;
        }
        yield return Picture("fence");
        Check(change < MostFlicker, $"a fence flickers by {change:0.0}");
        Result += $"a fence flickers by {change:0.0}";
    }

    static IEnumerable<View> Views(Bounds room)
    {
        if (Switches.Text("-lxfrom") is { } from)
        {
            foreach (var (place, i) in from.Split(';').Select((place, i) => (place, i)))
            {
                var v = place.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(float.Parse).ToArray();
                yield return new($"from{i}", new(v[0], v[1], v[2]), v[3], v[4]);
            }
            yield break;
        }
        var front = room.Max.Z;
        var tall = room.Max.Y;
        if (room.Size.Length() < 12)
        {
            // small things: around them
            foreach (var heading in new[] { 200f, 310, 60 })
            {
                var back = Rotations.Euler(8, heading, 0) * Vector3.UnitZ * (room.Size.Length() * 0.9f + 0.6f);
                yield return new($"at {heading}", room.Centre - back, heading, 8);
            }
            yield return new("far", new(14, 1.7f, 25), 209, 1);
            yield break;
        }
        yield return new("near", new(room.Max.X * 0.3f, 1.7f, front + 5), 205, tall > 8 ? -18 : -4);
        var away = MathF.Max(room.Size.X, tall * 1.3f) * 0.75f + 3;
        yield return new("corner", new(away * 0.75f, 1.7f, front + away * 0.7f), 222, tall > 8 ? -10 : -3);
        yield return new("back", new(-away * 0.7f, 1.7f, -front - away * 0.7f), 42, tall > 8 ? -10 : -3);
        yield return new("inside", new(room.Min.X + 1.2f, 2.1f, room.Centre.Z + room.Size.Z * 0.1f), 70, 8);
    }
}
