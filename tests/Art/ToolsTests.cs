using Lorvex.Art;

namespace Lorvex.Tests.Art;

public class ToolsTests
{
    /// <summary>How much a shape holds; negative when it is inside out, wrong when it has holes.</summary>
    static float Volume(Shape shape) => shape.Parts.Values.SelectMany(part => part.Chunk(3))
        .Sum(t => Vector3.Dot(shape.Corners[t[0]].Position, Vector3.Cross(shape.Corners[t[1]].Position, shape.Corners[t[2]].Position))) / 6;

    public static TheoryData<string, float, float> Bodies => new()
    {
        { "box", 0.2f * 0.1f * 0.3f, 0.02f },
        { "angle", 0.03f * 0.1f, 0.03f },
        { "cylinder", MathF.PI * 0.01f * 0.5f, 0.03f },
        { "pipe", MathF.PI * 0.0001f * 0.5f, 0.12f },
        { "mirrored", 0.006f, 0.02f },
        // its broken edge is wider than its corners are round, and one looks through it
        { "frame", (200 * 80 - 120 * 30) * 40 - 560 * 8 * 8, 0.02f },
        { "with a shaft", 0.2f * 0.1f * 0.3f - 0.06f * 0.08f * 0.05f, 0.01f },
        { "ball", MathF.PI * 4 / 3 * 0.001f, 0.02f },
    };

    static Shape Make(string name) => name switch
    {
        "box" => Solids.Box(0.2f, 0.1f, 0.3f),
        "angle" => Solids.Extrude([new(0, 0), new(0.2f, 0), new(0.2f, 0.1f), new(0.1f, 0.1f), new(0.1f, 0.2f), new(0, 0.2f)], 0.1f, 0.001f),
        "cylinder" => Solids.Cylinder(0.1f, 0.5f, 32),
        "pipe" => Solids.Tube([new(0, 0, 0), new(0, 0.25f, 0), new(0, 0.5f, 0)], 0.01f),
        "frame" => Metalwork.Plate(Metalwork.Outline((0, 0, 2), (200, 0, 2), (200, 80, 2), (0, 80, 2)), 40, 8,
            Metalwork.Outline((40, 25, 1), (160, 25, 1), (160, 55, 1), (40, 55, 1))),
        "mirrored" => Solids.Box(0.2f, 0.1f, 0.3f).Move(1, 0, 0).Mirror(),
        "with a shaft" => Shafted(Solids.Box(0.2f, 0.1f, 0.3f)),
        _ => Surface.Of(p => Fields.Ball(p, default, 0.1f), new Bounds(new(-0.1f), new(0.1f)), 0.01f),
    };

    static Shape Shafted(Shape body)
    {
        new Shaft(default, Quaternion.Identity, 0.06f, 0.08f).CutInto(body, "");
        return body;
    }

    [Theory, MemberData(nameof(Bodies))]
    public void BodiesAreClosedAndRightWayRound(string name, float volume, float share) =>
        Assert.InRange(Volume(Make(name)) / volume, 1 - share, 1 + share);

    [Fact]
    public void SimplerMeshesKeepFormAndScoredLines()
    {
        var ball = Make("ball").Score(2, p => p.Y - 0.03f);
        ball.Simplify(300);
        Assert.InRange(ball.TriangleCount, 200, 300);
        Assert.InRange(Volume(ball) / (MathF.PI * 4 / 3 * 0.001f), 0.93f, 1.02f);

        // no triangle lies across the line
        foreach (var t in ball.Parts.Values.SelectMany(part => part.Chunk(3)))
        {
            var heights = t.Select(corner => ball.Corners[corner].Position.Y - 0.03f).ToArray();
            Assert.True(heights.Max() < 0.0002f || heights.Min() > -0.0002f);
        }
    }

    [Fact]
    public void NothingOverlapsOnAnAtlas()
    {
        var shape = Make("angle").Add(Make("cylinder"), new(0.5f, 0, 0)).Add(Make("ball"), new(1, 0, 0));
        shape.Unwrap(512);
        foreach (var t in shape.Parts.Values.SelectMany(part => part.Chunk(3)))
        {
            var middle = (shape.Corners[t[0]].Uv + shape.Corners[t[1]].Uv + shape.Corners[t[2]].Uv) / 3;
            Assert.True(middle.X is > 0 and < 1 && middle.Y is > 0 and < 1);
        }
        // every pixel is painted from one place only: what was painted there reads back
        var places = new Painting(512).Bake(shape, (corner, _) => new Vector4(corner.Position, 1), spread: 0);
        var wrong = 0;
        foreach (var t in shape.Parts.Values.SelectMany(part => part.Chunk(3)))
        {
            var (a, b, c) = (shape.Corners[t[0]], shape.Corners[t[1]], shape.Corners[t[2]]);
            var uv = (a.Uv + b.Uv + c.Uv) / 3;
            var place = (a.Position + b.Position + c.Position) / 3;
            var read = places[(int)(uv.X * 512), (int)(uv.Y * 512)];
            // slivers thinner than a pixel may have none
            if (read != Vector4.UnitW && Vector3.Distance(new(read.X, read.Y, read.Z), place) > 0.01f) wrong++;
        }
        Assert.Equal(0, wrong);
    }

    [Theory]
    [InlineData(1, 0), InlineData(3, 7), InlineData(4, 0), InlineData(5, 6)]
    public void RoughNoiseIsHillsOnHills(int layers, int period)
    {
        var random = new Random(3);
        for (var i = 0; i < 2000; i++)
        {
            var place = new Vector3(random.Next(-90, 90) / 4f, (random.NextSingle() - 0.5f) * 40, random.NextSingle() * 9);
            var p = place;
            var sum = 0f;
            var heights = 0f;
            for (var layer = 0; layer < layers; layer++)
            {
                var height = 1f / (1 << layer);
                sum += Noise.Hills(p, period << layer) * height;
                heights += height;
                p = new Vector3(p.X * 2, p.Y * 2, p.Z * 2 + 17);
            }
            Assert.Equal(sum / heights, Noise.Rough(place, layers, period), 1e-5f);
        }
    }

    [Fact]
    public void RaysFindWhatIsNearest()
    {
        var random = new Random(5);
        Vector3 Anywhere(float reach) =>
            (new Vector3(random.NextSingle(), random.NextSingle(), random.NextSingle()) * 2 - Vector3.One) * reach;
        var triangles = Enumerable.Range(0, 600).Select(_ => Anywhere(5)).Select(at => (at, at + Anywhere(1), at + Anywhere(1))).ToArray();
        var all = new Rays(triangles);
        var each = triangles.Select(one => new Rays([one])).ToArray();
        for (var i = 0; i < 300; i++)
        {
            // along an axis, too
            var from = Anywhere(6);
            var way = i % 4 == 0 ? Vector3.UnitY : Vector3.Normalize(Anywhere(1));
            var nearest = each.Select(one => one.Hit(from, way)).ToArray();
            Assert.Equal(nearest.Min(), all.Find(from, way, out var found, out _));
            Assert.Equal(float.IsFinite(nearest.Min()) ? Array.IndexOf(nearest, nearest.Min()) : -1, found);
        }
    }
}
