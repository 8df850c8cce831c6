using System.Runtime.InteropServices;

namespace Lorvex.Art;

/// <summary>Fewer triangles for the same form: from sculpted surfaces to game meshes, and from those to their far levels.</summary>
public static class Simplifying
{
    /// <summary>
    /// Cuts the triangles where <paramref name="side"/> changes its sign and marks the new line (<paramref name="mark"/> 0..30), so that it
    /// outlasts <see cref="Simplify"/>: for uv seams, and where limbs come off.
    /// </summary>
    public static Shape Score(this Shape shape, int mark, Func<Vector3, float> side)
    {
        var sides = shape.Corners.Select(corner => side(corner.Position)).ToList();
        // a corner close to the line is moved onto it: slivers help nobody
        var between = new Dictionary<(int, int), int>();
        foreach (var part in shape.Parts.Values)
        {
            var cut = new List<int>(part.Count);
            for (var i = 0; i < part.Count; i += 3)
            {
                var (a, b, c) = (part[i], part[i + 1], part[i + 2]);
                if (sides[a] < 0 == sides[b] < 0 && sides[b] < 0 == sides[c] < 0)
                {
                    cut.AddRange([a, b, c]);
                    continue;
                }
                // turn it so that a stands alone
                if (sides[a] < 0 == sides[b] < 0) (a, b, c) = (c, a, b);
                else if (sides[a] < 0 == sides[c] < 0) (a, b, c) = (b, c, a);
                var ab = Between(a, b);
                var ac = Between(a, c);
                cut.AddRange([a, ab, ac, ab, b, c, ab, c, ac]);
            }
            part.Clear();
            part.AddRange(cut);
        }
        return shape;

        int Between(int a, int b)
        {
            if (a > b) (a, b) = (b, a);
            ref var place = ref CollectionsMarshal.GetValueRefOrAddDefault(between, (a, b), out var known);
            if (known) return place;
            var (from, to) = (shape.Corners[a], shape.Corners[b]);
            var t = sides[a] / (sides[a] - sides[b]);
            place = shape.Corners.Count;
            shape.Corners.Add(new Corner(Vector3.Lerp(from.Position, to.Position, t), Vector3.Lerp(from.Normal, to.Normal, t).Normalised,
                Vector2.Lerp(from.Uv, to.Uv, t))
            {
                Marks = from.Marks & to.Marks | 1 << mark,
                Weight = from.Weight,
                Color = Vector4.Lerp(from.Color, to.Color, t),
            });
            sides.Add(0);
            return place;
        }
    }

    /// <summary>
    /// Down to so many triangles, the least visible edges first. Borders, changes of material and scored lines stay where they
    /// are. <paramref name="care"/>: places where an error counts more than elsewhere (1), a face for instance.
    /// Corners must be shared: <see cref="Finish.Weld"/> first, <see cref="Finish.Smooth"/> afterwards.
    /// </summary>
    public static Shape Simplify(this Shape shape, int triangles, Func<Vector3, float>? care = null)
    {
        var thinning = new Thinning(shape, care);
        thinning.Reduce(triangles);
        thinning.Write();
        return shape;
    }
}
