namespace Lorvex.Art;

/// <summary>What goes through a wall: its middle along the wall, the height of its lower edge, its size.</summary>
/// <param name="Panes">How many lights lie side by side; 0: a door or a bare gap.</param>
/// <param name="Shot">Not built but blown: the edge is torn.</param>
sealed record Opening(float Middle, float Sill, float Wide, float Tall, int Panes = 0, bool Shot = false)
{
    public float Left => Middle - Wide / 2;
    public float Right => Middle + Wide / 2;
    public float Top => Sill + Tall;
}

/// <summary>
/// A house on the bench, or whatever else is put together from walls, boards and sheets: a fence, a car, a hangar. In metres; the front
/// looks
/// to +z, and a metre of foundation goes into the ground. Every face belongs to a stuff and a finish, "roof slate|slate": by the first a
/// bullet
/// knows what it hits, by the second one sees what it is painted with.
/// </summary>
sealed partial class House(int seed)
{
    public const float Foundation = LXMeasures.Foundation;

    public readonly Shape Whole = new();
    public readonly List<(string Part, Model.Solid Solid)> Solids = [];
    public readonly Random Random = new(seed);

    /// <summary>How black a fire left each place, 0..1, beyond what came out of the openings.</summary>
    public Func<Vector3, float>? Soot;

    /// <summary>Metres up to the first floor, and from one floor to the next.</summary>
    public (float First, float High) Floors = (0, 2.8f);

    /// <summary>Where shells went through, and how wide: plaster is gone around them.</summary>
    public readonly List<Vector4> Wounds = [];

    /// <summary>Upper edges of openings that flames came out of: the middle, and half the width.</summary>
    public readonly List<Vector4> Smoked = [];

    /// <summary>Where things are built just now: added to all their places. For storeys above the first.</summary>
    public Vector3 Origin;

    public float Chance(float from = 0, float to = 1) => from + Random.NextSingle() * (to - from);

    // ---- faces ----

    /// <summary>Marks corners of beams, bricks and furniture: from afar small ones can be left out, walls can't.</summary>
    const int Loose = 1;

    /// <summary>Marks what nobody sees from afar, because walls stand around it.</summary>
    const int Hidden = 2;

    int marks;

    /// <summary>What is built now stands in rooms.</summary>
    public bool Inside;

    int Marks => marks | (Inside ? Hidden : 0);

    readonly Dictionary<(string, Vector3, Vector3), int> corners = [];

    /// <summary>
    /// Laid out in metres, level with the ground where it can be, so that bricks and boards run on from face to face. Neighbours in one
    /// plane share their corners.
    /// </summary>
    int Corner(string finish, Vector3 at, Vector3 normal)
    {
        at += Origin;
        static Vector3 Rounded(Vector3 v) => new(MathF.Round(v.X * 1000), MathF.Round(v.Y * 1000), MathF.Round(v.Z * 1000));
        if (corners.TryGetValue((finish, Rounded(at), Rounded(normal)), out var known)) return known;
        var across = MathF.Abs(normal.Y) > 0.99f ? Vector3.UnitX : Vector3.Cross(Vector3.UnitY, normal).Normalised;
        Whole.Corners.Add(new Corner(at, normal) { Marks = Marks,
            Uv2 = new Vector2(Vector3.Dot(at, across), Vector3.Dot(at, Vector3.Cross(normal, across))) });
        return corners[(finish, Rounded(at), Rounded(normal))] = Whole.Corners.Count - 1;
    }

    /// <summary>Seen from where <paramref name="facing"/> points to.</summary>
    public void Quad(string finish, Vector3 a, Vector3 b, Vector3 c, Vector3 d, Vector3 facing)
    {
        var normal = (Vector3.Cross(b - a, c - a) + Vector3.Cross(c - a, d - a)).Normalised;
        if (normal == Vector3.Zero) return;
        if (Vector3.Dot(normal, facing) < 0) (b, d, normal) = (d, b, -normal);
        Whole.Use(finish);
        var (i, j, k) = (Corner(finish, a, normal), Corner(finish, b, normal), Corner(finish, c, normal));
        Whole.Triangle(i, j, k);
        if (d != a) Whole.Triangle(i, k, Corner(finish, d, normal));
    }

    /// <summary>A box between two corners.</summary>
    public void Block(string finish, Vector3 min, Vector3 max, bool solid = false)
    {
        Beam(finish, new((min.X + max.X) / 2, (min.Y + max.Y) / 2, min.Z), new((min.X + max.X) / 2, (min.Y + max.Y) / 2, max.Z),
            max.X - min.X, max.Y - min.Y);
        if (solid) Stop(finish, (min + max) / 2, max - min);
    }

    public void Stop(string finish, Vector3 middle, Vector3 size, Quaternion? turn = null) =>
        Solids.Add((finish.Split('|')[0], new(Model.SolidShape.Box, Origin + middle, turn ?? Quaternion.Identity, size)));

    /// <summary>
    /// Sawn timber from end to end; its grain runs along it. <paramref name="ends"/>: whether one sees where it was sawn off.
    /// </summary>
    public void Beam(string finish, Vector3 from, Vector3 to, float wide, float tall, Vector3? up = null, bool ends = true)
    {
        var along = (to - from).Normalised;
        var above = (up ?? (MathF.Abs(along.Y) > 0.9f ? Vector3.UnitZ : Vector3.UnitY)).OnPlane(along).Normalised;
        var side = Vector3.Cross(above, along);
        var length = Vector3.Distance(from, to);
        var start = Chance(0, 5);
        marks = Loose;
        Whole.Use(finish);
        ReadOnlySpan<(Vector3 Out, Vector3 Across, float Away, float Half)> sides = [(above, side, tall / 2, wide / 2),
            (-above, -side, tall / 2, wide / 2), (side, -above, wide / 2, tall / 2), (-side, above, wide / 2, tall / 2)];
        foreach (var (out_, across, away, half) in sides)
        {
            var first = Whole.Corners.Count;
            foreach (var (end, edge) in new[] { (0, -1), (1, -1), (1, 1), (0, 1) })
                Whole.Corners.Add(new Corner(Origin + (end == 0 ? from : to) + out_ * away + across * half * edge, out_) { Marks = Marks,
                    Uv2 = new Vector2(start + across.X + half * edge, end * length + start) });
            Whole.Quad(first, first + 1, first + 2, first + 3);
        }
        if (!ends)
        {
            marks = 0;
            return;
        }
        Quad(finish, from + above * tall / 2 + side * wide / 2, from + above * tall / 2 - side * wide / 2,
            from - above * tall / 2 - side * wide / 2, from - above * tall / 2 + side * wide / 2, -along);
        Quad(finish, to + above * tall / 2 + side * wide / 2, to + above * tall / 2 - side * wide / 2,
            to - above * tall / 2 - side * wide / 2, to - above * tall / 2 + side * wide / 2, along);
        marks = 0;
    }

    /// <summary>A body made elsewhere; its picture is laid on from the side it faces.</summary>
    public void Put(string finish, Shape shape, bool loose = true) => Whole.Use(finish).AddSides(shape, (corner, side) =>
    {
        var p = corner.Position;
        return corner with { Position = p + Origin, Marks = (loose ? Loose : 0) | (Inside ? Hidden : 0),
            Uv2 = side switch { 0 => new(p.Z, p.Y), 1 => new(p.X, p.Z), _ => new(p.X, p.Y) } };
    });

    /// <summary>A pipe or a post.</summary>
    public void Rod(string finish, Vector3 from, Vector3 to, float radius, int sides = 8) =>
        Put(finish, Art.Solids.Cylinder(radius, Vector3.Distance(from, to), sides, 0.002f)
            .Turn(Rotations.Look(to - from, MathF.Abs((to - from).Normalised.Y) > 0.9f ? Vector3.UnitZ : Vector3.UnitY))
            .Move((from + to) / 2));

    // ---- walls ----

    /// <summary>
    /// Upright, from one place to another as seen on the plan; outside is to the right of that way. <paramref name="top"/>: how high it
    /// still
    /// stands at each metre.
    /// </summary>
    public void Wall(Vector2 from, Vector2 to, float low, float high, float thick, string outside, string inside, string core,
        Opening[] openings, Func<float, float>? top = null)
    {
        var length = Vector2.Distance(from, to);
        var along = new Vector3((to - from).X, 0, (to - from).Y) / length;
        var outward = Vector3.Cross(Vector3.UnitY, along);
        Vector3 At(float u, float v, float deep) => new Vector3(from.X, 0, from.Y) + along * u + new Vector3(0, v, 0) - outward * deep;

        // a grid along all edges, so that no corner meets the middle of a side
        var us = openings.SelectMany(one => new[] { one.Left, one.Right }).Append(0).Append(length).ToList();
        var vs = openings.SelectMany(one => new[] { one.Sill, one.Top }).Append(low).Append(high).Where(v => v >= low && v <= high)
            .Distinct().Order().ToArray();
        if (top != null)
            for (var u = 0.35f; u < length; u += 0.35f) us.Add(u);
        var columns = us.Distinct().Order().ToArray();
        float Top(float u) => Math.Clamp(top?.Invoke(u) ?? high, low, high);
        bool Open(float u, float v) => Array.Exists(openings, one => u > one.Left && u < one.Right && v > one.Sill && v < one.Top);

        for (var i = 0; i + 1 < columns.Length; i++)
        {
            var (left, right) = (columns[i], columns[i + 1]);
            if (right - left < 0.001f) continue;
            for (var j = 0; j + 1 < vs.Length; j++)
            {
                if (Open((left + right) / 2, (vs[j] + vs[j + 1]) / 2)) continue;
                var (a, b) = (MathF.Min(vs[j + 1], Top(left)), MathF.Min(vs[j + 1], Top(right)));
                if (a <= vs[j] && b <= vs[j]) continue;
                (a, b) = (MathF.Max(a, vs[j]), MathF.Max(b, vs[j]));
                Quad(outside, At(left, vs[j], 0), At(right, vs[j], 0), At(right, b, 0), At(left, a, 0), outward);
                Quad(inside, At(left, vs[j], thick), At(right, vs[j], thick), At(right, b, thick), At(left, a, thick), -outward);
            }
            if (!Open((left + right) / 2, Top((left + right) / 2) - 0.01f))
                Quad(core, At(left, Top(left), 0), At(right, Top(right), 0), At(right, Top(right), thick), At(left, Top(left), thick),
                    Vector3.UnitY);
        }
        Quad(outside, At(0, low, 0), At(0, Top(0), 0), At(0, Top(0), thick), At(0, low, thick), -along);
        Quad(outside, At(length, low, 0), At(length, Top(length), 0), At(length, Top(length), thick), At(length, low, thick), along);

        foreach (var one in openings)
            if (one.Shot) Torn(one, At, outward, thick, outside, inside, core);
            else
            {
                Quad(inside, At(one.Left, one.Sill, 0), At(one.Left, one.Top, 0), At(one.Left, one.Top, thick),
                    At(one.Left, one.Sill, thick), along);
                Quad(inside, At(one.Right, one.Sill, 0), At(one.Right, one.Top, 0), At(one.Right, one.Top, thick),
                    At(one.Right, one.Sill, thick), -along);
                Quad(inside, At(one.Left, one.Top, 0), At(one.Right, one.Top, 0), At(one.Right, one.Top, thick),
                    At(one.Left, one.Top, thick), -Vector3.UnitY);
                Quad(inside, At(one.Left, one.Sill, 0), At(one.Right, one.Sill, 0), At(one.Right, one.Sill, thick),
                    At(one.Left, one.Sill, thick), Vector3.UnitY);
            }

        // solid between the openings, below and above them
        var posts = openings.SelectMany(one => new[] { one.Left, one.Right }).Append(0).Append(length).Distinct().Order().ToArray();
        for (var i = 0; i + 1 < posts.Length; i++)
        {
            var middle = (posts[i] + posts[i + 1]) / 2;
            var wide = posts[i + 1] - posts[i];
            var floor = low;
            foreach (var one in openings.Where(one => middle > one.Left && middle < one.Right).OrderBy(one => one.Sill)
                .Append(new Opening(0, Top(middle), 0, 0)))
            {
                var upTo = MathF.Min(one.Sill, Top(middle));
                if (upTo - floor > 0.05f && wide > 0.05f)
                    Stop(outside, At(middle, (floor + upTo) / 2, thick / 2),
                        new Vector3(MathF.Abs(along.X) > 0.5f ? wide : thick, upTo - floor, MathF.Abs(along.X) > 0.5f ? thick : wide));
                floor = one.Top;
            }
        }
    }

    /// <summary>A rougher mesh that still has more of the triangles only takes memory.</summary>
    const float Worthwhile = 0.85f;

    /// <summary>
    /// A mesh of some of its faces with two rougher ones: first rooms, bricks and table legs go, then bars of windows and railings.
    /// </summary>
    public static Mesh ToMesh(Shape shape, string name)
    {
        var mesh = shape.Copy().Compact().ToMesh(name);
        var finer = mesh;
        // a bench has smaller things that matter than a house
        var scale = MathF.Min(1, mesh.Bounds.Size.LengthSquared() / 150);
        foreach (var smallest in new[] { 0.03f * scale, 0.15f * scale })
        {
            foreach (var triangles in shape.Parts.Values)
            {
                var kept = triangles.Chunk(3).Where(t => shape.Corners[t[0]].Marks is var marks && (marks & Hidden) == 0
                    && ((marks & Loose) == 0 || Area(t) > smallest)).SelectMany(t => t).ToArray();
                triangles.Clear();
                triangles.AddRange(kept);
            }
            if (shape.TriangleCount == 0) break;
            // sandbags have nothing small to leave out; and what goes last is still seen from where the first goes
            if (shape.TriangleCount > Worthwhile * finer.Parts.Sum(static part => part.Length) / 3) break;
            finer = finer.Rougher = shape.Copy().Compact().ToMesh(name);
        }
        return mesh;

        float Area(int[] t) => Vector3.Cross(shape.Corners[t[1]].Position - shape.Corners[t[0]].Position,
            shape.Corners[t[2]].Position - shape.Corners[t[0]].Position).Length() / 2;
    }
}
