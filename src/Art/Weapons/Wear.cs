using System.Runtime.InteropServices;

namespace Lorvex.Art;

/// <summary>
/// The map of a thing's own wear: red where an edge sticks out and gets rubbed, green how much sky a place sees, blue how
/// much dirt stays there.
/// </summary>
public static class Wear
{
    // Metres: how far from an edge the finish suffers, how far things shade each other, and from one sample to the next.
    public const float EdgeReach = 0.0026f;
    public const float ShadeReach = 0.05f;
    public const float SampleStep = 0.0013f;

    /// <summary>Gives each surface its place in <see cref="Corner.Uv2"/> and paints the map for it.</summary>
    public static Texture Bake(Shape shape, Rays rays, int size, float dust = 0.5f)
    {
        shape.Unwrap(size, gap: 2);
        var edges = Edges(shape, rays);

        // light changes slowly: a quarter of the pixels will do
        var light = new Painting(size / 2).Bake(shape, (at, _) => new Vector4(rays.Openness(at.Position, at.Normal, ShadeReach, 20)), 4);
        var map = new Painting(size).Bake(shape, (at, _) =>
        {
            var open = light.Sample(at.Uv.X, at.Uv.Y).X;
            var patch = Noise.Rough(at.Position * 55, 3);
            var rubbed = Rubbed(edges, at.Position) * (0.75f + patch * 0.9f) + patch * 0.25f * open;
            var settled = (1 - open) * 0.75f + MathF.Max(at.Normal.Y, 0) * 0.12f * dust
                + Noise.Rough(at.Position * 23 + new Vector3(9), 3) * 0.45f * dust;
            return new Vector4(rubbed, Math.Clamp(open * 1.25f, 0, 1), settled, 1);
        }, 3);
        // corners without a place of their own look here: clean, in full light
        map.Pixels[0] = new Vector4(0.1f, 1, 0.3f, 1);
        shape.Change(corner => corner with { Uv2 = corner.Uv });
        return map.ToTexture("wear", linear: true);
    }

    /// <summary>What the map would do to the colour of a place, for meshes without one.</summary>
    public static float Shade(float openness) => 0.55f + 0.45f * Math.Clamp(openness * 1.25f, 0, 1);

    /// <summary>Cells are twice as wide as an edge reaches: a place sees into eight at most.</summary>
    static (int X, int Y, int Z) Cell(Vector3 at)
    {
        at /= 2 * EdgeReach;
        return ((int)MathF.Floor(at.X), (int)MathF.Floor(at.Y), (int)MathF.Floor(at.Z));
    }

    static float Rubbed(Dictionary<(int, int, int), List<Vector4>> edges, Vector3 at)
    {
        var (x, y, z) = Cell(at - new Vector3(EdgeReach));
        var most = 0f;
        for (var i = 0; i <= 1; i++)
            for (var j = 0; j <= 1; j++)
                for (var k = 0; k <= 1; k++)
                    if (edges.TryGetValue((x + i, y + j, z + k), out var here))
                        foreach (var edge in here)
                            most = MathF.Max(most, edge.W * (1 - Vector3.Distance(at, new(edge.X, edge.Y, edge.Z)) / EdgeReach));
        return most;
    }

    /// <summary>Points along all edges that stick out and can be touched, with how sharp they are.</summary>
    static Dictionary<(int, int, int), List<Vector4>> Edges(Shape shape, Rays rays)
    {
        var meeting = new Dictionary<(Vector3, Vector3), (Vector3 Normal, Vector3 Third)>();
        var points = new Dictionary<(int, int, int), List<Vector4>>();
        foreach (var part in shape.Parts.Values)
            for (var i = 0; i < part.Count; i += 3)
            {
                var (a, b, c) = (At(part[i]), At(part[i + 1]), At(part[i + 2]));
                var normal = Vector3.Cross((b - a) * 1000, (c - a) * 1000).Normalised;
                foreach (var (from, to, third) in (ReadOnlySpan<(Vector3, Vector3, Vector3)>)[(a, b, c), (b, c, a), (c, a, b)])
                {
                    if (!meeting.Remove((to, from), out var other))
                    {
                        meeting[(from, to)] = (normal, third);
                        continue;
                    }
                    var sharp = Paints.Smooth(0.9f, 0.45f, Vector3.Dot(normal, other.Normal));
                    if (sharp <= 0 || Vector3.Dot(normal, other.Third - from) > -1e-6f) continue;
                    var outward = (normal + other.Normal).Normalised;
                    var length = Vector3.Distance(from, to);
                    var steps = 1 + (int)(Vector3.Distance(from, to) / SampleStep);
                    var free = 0f;
                    for (var step = 0; step < steps; step++)
                    {
                        var point = Vector3.Lerp(from, to, (step + 0.5f) / steps);
                        // less where it is buried in another part, or deep in a slot
                        if (step % 6 == 0) free = Paints.Smooth(0.3f, 0.5f, rays.Openness(point + outward * 0.0002f, outward, 0.008f, 16));
                        if (free > 0) (CollectionsMarshal.GetValueRefOrAddDefault(points, Cell(point), out _) ??= [])
                            .Add(new Vector4(point, sharp * free));
                    }
                }
            }
        return points;

        // corners are doubled where normals part: the place is what counts
        Vector3 At(int corner)
        {
            var p = shape.Corners[corner].Position;
            return new Vector3(MathF.Round(p.X * 20000), MathF.Round(p.Y * 20000), MathF.Round(p.Z * 20000)) / 20000;
        }
    }
}
