namespace Lorvex.Art;

/// <summary>Plain bodies, with bevels, because no real edge is sharp. Centred on the origin unless said otherwise.</summary>
public static class Solids
{
    /// <summary>A box whose edges are cut off by <paramref name="bevel"/>.</summary>
    public static Shape Box(Vector3 size, float bevel = 0.002f)
    {
        var (x, y) = (size.X / 2, size.Y / 2);
        return Extrude([new(-x, -y), new(x, -y), new(x, y), new(-x, y)], size.Z, bevel);
    }

    public static Shape Box(float x, float y, float z, float bevel = 0.002f) => Box(new Vector3(x, y, z), bevel);

    /// <summary>A box of loose stuff: round edges and full sides, like a pouch or a sandbag.</summary>
    public static Shape Cushion(Vector3 size, float round, float bulge = 0, int steps = 2)
    {
        var shape = new Shape();
        var half = size / 2;
        var inner = half - new Vector3(round);
        // a cube's six sides as grids, with lines where the rounding begins, pushed onto the rounded box
        // 1 is where the rounding begins, 2 the edge of the cube
        float[] rounding = [.. Enumerable.Range(0, steps).Select(i => 1 + (i + 1f) / steps)];
        float[] marks = [.. rounding.Reverse().Select(mark => -mark), -1, 0, 1, .. rounding];
        for (var side = 0; side < 6; side++)
        {
            var axis = side % 3;
            var sign = side < 3 ? 1f : -1f;
            var first = shape.Corners.Count;
            foreach (var v in marks)
                foreach (var u in marks)
                {
                    Span<float> place = [0, 0, 0];
                    place[axis] = 2 * sign;
                    place[(axis + 1) % 3] = u;
                    place[(axis + 2) % 3] = v;
                    var at = new Vector3(place[0], place[1], place[2]);
                    var core = Vector3.Clamp(at, -Vector3.One, Vector3.One);
                    var outward = (at - core).Normalised;
                    // fullest in the middle of a side
                    var full = 1f;
                    for (var i = 0; i < 3; i++)
                        if (i != axis)
                            full *= 1 - core[i] * core[i];
                    shape.Corner(core * inner + outward * (round + bulge * full));
                }
            for (var row = 0; row < marks.Length - 1; row++)
                for (var column = 0; column < marks.Length - 1; column++)
                {
                    var a = first + row * marks.Length + column;
                    if (sign > 0) shape.Quad(a, a + 1, a + marks.Length + 1, a + marks.Length);
                    else shape.Quad(a, a + marks.Length, a + marks.Length + 1, a + 1);
                }
        }
        return shape.Weld().Smooth(180);
    }

    /// <summary>An outline in x and y, counter-clockwise as seen from +z with x to the right, given thickness along z.</summary>
    public static Shape Extrude(Vector2[] outline, float depth, float bevel = 0.002f)
    {
        var count = outline.Length;
        var area = 0f;
        for (var i = 0; i < count; i++) area += Cross(outline[i], outline[(i + 1) % count]);
        if (area < 0) outline = [.. outline.Reverse()];
        var inset = bevel > 0 ? Inset(outline, bevel) : outline;
        var shape = new Shape();
        var z = depth / 2;
        var rings = bevel > 0 ? new[] { (inset, -z), (outline, -z + bevel), (outline, z - bevel), (inset, z) }
            : [(outline, -z), (outline, z)];
        foreach (var (ring, height) in rings)
            foreach (var point in ring) shape.Corner(new Vector3(point, height));
        for (var ring = 0; ring < rings.Length - 1; ring++)
            for (var i = 0; i < count; i++)
            {
                var (a, b) = (ring * count + i, ring * count + (i + 1) % count);
                shape.Quad(a, b, b + count, a + count);
            }
        var last = (rings.Length - 1) * count;
        foreach (var (a, b, c) in Triangulate(inset))
        {
            shape.Triangle(a, c, b);
            shape.Triangle(last + a, last + b, last + c);
        }
        return shape.Smooth();
    }

    /// <summary>Turned on a lathe about z: radius and place along z, from -z to +z; a radius of 0 closes the end.</summary>
    public static Shape Lathe(int sides, params (float Radius, float Z)[] profile)
    {
        var shape = new Shape();
        foreach (var (radius, z) in profile)
            for (var i = 0; i < sides; i++)
            {
                var (sin, cos) = MathF.SinCos(i * MathF.Tau / sides);
                shape.Corner(new Vector3(cos * radius, sin * radius, z));
            }
        for (var ring = 0; ring < profile.Length - 1; ring++)
            for (var i = 0; i < sides; i++)
            {
                var (a, b) = (ring * sides + i, ring * sides + (i + 1) % sides);
                shape.Quad(a, b, b + sides, a + sides);
            }
        return shape.Weld().Smooth();
    }

    /// <summary>A rod along z.</summary>
    public static Shape Cylinder(float radius, float length, int sides = 16, float bevel = 0.001f)
    {
        var z = length / 2;
        return Lathe(sides, (0, -z), (radius - bevel, -z), (radius, -z + bevel), (radius, z - bevel), (radius - bevel, z), (0, z));
    }

    /// <summary>
    /// Skin over closed rings of equally many points each, counter-clockwise as seen from the
    /// last one; open at the ends unless capped.
    /// </summary>
    public static Shape Loft(IReadOnlyList<Vector3[]> rings, bool caps = true, float crease = 60)
    {
        var shape = new Shape();
        var sides = rings[0].Length;
        foreach (var ring in rings)
            foreach (var point in ring) shape.Corner(point);
        for (var ring = 0; ring < rings.Count - 1; ring++)
            for (var i = 0; i < sides; i++)
            {
                var (a, b) = (ring * sides + i, ring * sides + (i + 1) % sides);
                shape.Quad(a, b, b + sides, a + sides);
            }
        if (caps)
        {
            Cap(0, rings[0], true);
            Cap((rings.Count - 1) * sides, rings[^1], false);
        }
        return shape.Weld().Smooth(crease);

        void Cap(int first, Vector3[] ring, bool back)
        {
            var middle = shape.Corner(ring.Aggregate(Vector3.Add) / sides);
            for (var i = 0; i < sides; i++)
            {
                var (a, b) = (first + i, first + (i + 1) % sides);
                if (back) shape.Triangle(middle, b, a);
                else shape.Triangle(middle, a, b);
            }
        }
    }

    /// <summary>Skin through rows of equally many points each, which don't close; its outside looks up when rows run ahead.</summary>
    public static Shape Sheet(IReadOnlyList<Vector3[]> rows, float crease = 60)
    {
        var shape = new Shape().Use("");
        var across = rows[0].Length;
        foreach (var row in rows)
            foreach (var point in row) shape.Corner(point);
        for (var i = 0; i + 1 < rows.Count; i++)
            for (var k = 0; k + 1 < across; k++)
            {
                var a = i * across + k;
                shape.Quad(a, a + 1, a + across + 1, a + across);
            }
        return shape.Smooth(crease);
    }

    /// <summary>A profile (x right, y up) drawn along a path; <paramref name="scale"/> by the share of the way gone.</summary>
    public static Shape Sweep(IReadOnlyList<Vector3> path, Vector2[] profile, Func<float, float>? scale = null,
        bool caps = true, Vector3? up = null)
    {
        var rings = new List<Vector3[]>();
        var above = up ?? (MathF.Abs((path[^1] - path[0]).Normalised.Y) > 0.9f ? Vector3.UnitZ : Vector3.UnitY);
        for (var i = 0; i < path.Count; i++)
        {
            var ahead = (path[Math.Min(i + 1, path.Count - 1)] - path[Math.Max(i - 1, 0)]).Normalised;
            var turn = Rotations.Look(ahead, above);
            // carried along, so that the profile doesn't spin where the path turns steep
            above = turn.Up;
            var size = scale?.Invoke(i / (path.Count - 1f)) ?? 1;
            rings.Add([.. profile.Select(point => path[i] + turn * new Vector3(point * size, 0))]);
        }
        return Loft(rings, caps);
    }

    /// <summary>A hose, cable or bent pipe.</summary>
    public static Shape Tube(IReadOnlyList<Vector3> path, float radius, int sides = 8, bool caps = true) =>
        Sweep(path, Circle(radius, sides), null, caps);

    /// <summary>Flat band along a path: straps, slings, tape.</summary>
    public static Shape Strap(IReadOnlyList<Vector3> path, float width, float thickness, Vector3? up = null) =>
        Sweep(path, [new(-width / 2, -thickness / 2), new(width / 2, -thickness / 2), new(width / 2, thickness / 2),
            new(-width / 2, thickness / 2)], up: up);

    public static Vector2[] Circle(float radius, int sides, float squash = 1) =>
        [.. Enumerable.Range(0, sides)
            .Select(i => new Vector2(MathF.Cos(i * MathF.Tau / sides) * radius, MathF.Sin(i * MathF.Tau / sides) * radius * squash))];

    /// <summary>A smooth curve through points (Catmull-Rom), ends included.</summary>
    public static Vector3[] Curve(int steps, params Vector3[] through)
    {
        var curve = new List<Vector3>();
        for (var i = 0; i < through.Length - 1; i++)
        {
            var (a, b) = (through[Math.Max(i - 1, 0)], through[i]);
            var (c, d) = (through[i + 1], through[Math.Min(i + 2, through.Length - 1)]);
            for (var step = 0; step < steps; step++)
            {
                var t = (float)step / steps;
                curve.Add(0.5f * (2 * b + (c - a) * t + (2 * a - 5 * b + 4 * c - d) * t * t + (3 * b - a - 3 * c + d) * t * t * t));
            }
        }
        curve.Add(through[^1]);
        return [.. curve];
    }

    // ---- flat outlines ----

    static float Cross(Vector2 a, Vector2 b) => a.X * b.Y - a.Y * b.X;

    /// <summary>The outline made narrower all round, corners mitred. Counter-clockwise.</summary>
    public static Vector2[] Inset(Vector2[] outline, float by)
    {
        var count = outline.Length;
        return [.. outline.Select((point, i) =>
        {
            var before = Vector2.Normalize(point - outline[(i + count - 1) % count]);
            var after = Vector2.Normalize(outline[(i + 1) % count] - point);
            var inward = new Vector2(-before.Y, before.X) + new Vector2(-after.Y, after.X);
            // sharp corners would run away
            return point + inward * (by * 2 / MathF.Max(inward.LengthSquared(), 0.6f));
        })];
    }

    /// <summary>Cuts ears off until nothing is left. Counter-clockwise, without holes.</summary>
    public static List<(int A, int B, int C)> Triangulate(Vector2[] outline)
    {
        var triangles = new List<(int, int, int)>();
        // corners that fell together would never become an ear
        var left = Enumerable.Range(0, outline.Length).Where(i => outline[i] != outline[(i + outline.Length - 1) % outline.Length])
            .ToList();
        while (left.Count > 2)
        {
            var best = -1;
            for (var i = 0; i < left.Count && best < 0; i++)
            {
                var (a, b, c) = (left[(i + left.Count - 1) % left.Count], left[i], left[(i + 1) % left.Count]);
                if (Cross(outline[b] - outline[a], outline[c] - outline[b]) <= 1e-12f) continue;
                if (!left.Exists(p => outline[p] != outline[a] && outline[p] != outline[b] && outline[p] != outline[c]
                    && Inside(outline[p], outline[a], outline[b], outline[c]))) best = i;
            }
            // only degenerate rests come here
            if (best < 0) best = 0;
            triangles.Add((left[(best + left.Count - 1) % left.Count], left[best], left[(best + 1) % left.Count]));
            left.RemoveAt(best);
        }
        return triangles;

        static bool Inside(Vector2 p, Vector2 a, Vector2 b, Vector2 c) => Cross(b - a, p - a) >= 0 && Cross(c - b, p - b) >= 0
            && Cross(a - c, p - c) >= 0;
    }
}
