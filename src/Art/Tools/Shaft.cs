namespace Lorvex.Art;

/// <summary>
/// A shaft that something is pushed into from below: open downwards from its roof, with walls as deep as what it is cut into.
/// </summary>
/// <param name="Roof">The middle of its upper end.</param>
/// <param name="Turn">Which way it leans: its own up is the way in.</param>
public readonly record struct Shaft(Vector3 Roof, Quaternion Turn, float Width, float Depth)
{
    /// <summary>Metres below the roof where nothing is cut any more.</summary>
    const float Reach = 0.16f;

    const int Columns = 5;

    /// <summary>Cuts it into the parts whose names begin so. What lies around is dark inside.</summary>
    public void CutInto(Shape shape, string parts)
    {
        var cut = shape.Parts.Where(part => part.Key.StartsWith(parts, StringComparison.Ordinal))
            .Select(part => (part.Key, Triangles: part.Value)).ToList();
        var rays = new Rays(cut.SelectMany(part => part.Triangles.Chunk(3))
            .Select(t => (shape.Corners[t[0]].Position, shape.Corners[t[1]].Position, shape.Corners[t[2]].Position)));
        var right = Turn * Vector3.UnitX;
        var up = Turn * Vector3.UnitY;
        var ahead = Turn * Vector3.UnitZ;

        var roof = Roof;

        // what is inside falls out; triangles that reach into it lose that share
        (Vector3 Out, float At)[] sides = [(up, 0), (right, Width / 2), (-right, Width / 2), (ahead, Depth / 2),
            (-ahead, Depth / 2), (-up, Reach)];
        foreach (var (_, triangles) in cut)
        {
            var old = triangles.ToArray();
            triangles.Clear();
            foreach (var triangle in old.Chunk(3))
            {
                var inside = new List<int>(triangle);
                var left = new List<int>();
                foreach (var (away, at) in sides)
                {
                    var keep = new List<int>();
                    var rest = new List<int>();
                    for (var i = 0; i < inside.Count; i++)
                    {
                        var (a, b) = (inside[i], inside[(i + 1) % inside.Count]);
                        var da = Off(a, away, at);
                        var db = Off(b, away, at);
                        if (da >= 0) rest.Add(a);
                        if (da <= 0) keep.Add(a);
                        if (da * db >= 0) continue;
                        var between = Between(shape, a, b, da / (da - db));
                        rest.Add(between);
                        keep.Add(between);
                    }
                    for (var i = 2; i < rest.Count; i++) left.AddRange([rest[0], rest[i - 1], rest[i]]);
                    inside = keep;
                    if (inside.Count < 3) break;
                }
                triangles.AddRange(inside.Count < 3 ? triangle : left);
            }
        }

        // roof and walls, down to where the metal ends beside them
        var walls = new Shape().Use(cut.MaxBy(part => part.Triangles.Count).Key);
        int At(float x, float y, float z) => walls.Corner(roof + right * x + up * y + ahead * z);
        var (w, d) = (Width / 2, Depth / 2);
        walls.Quad(At(-w, 0, -d), At(w, 0, -d), At(w, 0, d), At(-w, 0, d));
        foreach (var (from, to) in new[] { (new Vector2(-w, -d), new Vector2(-w, d)), (new(-w, d), new(w, d)), (new(w, d), new(w, -d)),
            (new(w, -d), new(-w, -d)) })
        {
            var behind = Vector2.Normalize(new Vector2(from.Y - to.Y, to.X - from.X)) * 0.0004f;
            var above = -1;
            var below = -1;
            for (var i = 0; i <= Columns; i++)
            {
                var place = Vector2.Lerp(from, to, (float)i / Columns);
                var beside = Vector2.Lerp(from, to, Math.Clamp((float)i / Columns, 0.03f, 0.97f)) + behind;
                var metal = rays.Hit(roof + right * beside.X + ahead * beside.Y - up * Reach, up, Reach);
                var (high, low) = (At(place.X, 0, place.Y), At(place.X, MathF.Min(0, metal - Reach), place.Y));
                if (i > 0) walls.Quad(above, high, low, below);
                above = high;
                below = low;
            }
        }
        shape.Add(walls.Smooth(20).Tint(new Vector4(0.3f, 0.3f, 0.3f, 1)));

        float Off(int corner, Vector3 away, float at)
        {
            var off = Vector3.Dot(shape.Corners[corner].Position - roof, away) - at;
            return MathF.Abs(off) < 1e-6f ? 0 : off;
        }
    }

    static int Between(Shape shape, int a, int b, float share)
    {
        var (start, end) = (shape.Corners[a], shape.Corners[b]);
        shape.Corners.Add(start with { Position = Vector3.Lerp(start.Position, end.Position, share),
            Normal = Vector3.Lerp(start.Normal, end.Normal, share).Normalised });
        return shape.Corners.Count - 1;
    }
}
