namespace Lorvex.Art;

/// <summary>
/// Takes triangles away, the least visible edges first. Each corner knows the planes that it lay in from the beginning: how far it gets
/// from them is what one would see.
/// </summary>
sealed class Thinning
{
    /// <summary>The squared distance to many planes at once.</summary>
    struct Planes
    {
        public double XX, XY, XZ, XW, YY, YZ, YW, ZZ, ZW, WW;

        public static Planes Of(Vector3 n, Vector3 p, double weight)
        {
            double w = -Vector3.Dot(n, p);
            return new Planes
            {
                XX = n.X * n.X * weight, XY = n.X * n.Y * weight, XZ = n.X * n.Z * weight, XW = n.X * w * weight, YY = n.Y * n.Y * weight,
                YZ = n.Y * n.Z * weight, YW = n.Y * w * weight, ZZ = n.Z * n.Z * weight, ZW = n.Z * w * weight, WW = w * w * weight,
            };
        }

        public static Planes operator +(in Planes a, in Planes b) => new()
        {
            XX = a.XX + b.XX, XY = a.XY + b.XY, XZ = a.XZ + b.XZ, XW = a.XW + b.XW, YY = a.YY + b.YY,
            YZ = a.YZ + b.YZ, YW = a.YW + b.YW, ZZ = a.ZZ + b.ZZ, ZW = a.ZW + b.ZW, WW = a.WW + b.WW,
        };

        public readonly double Error(Vector3 p) =>
            p.X * (XX * p.X + 2 * (XY * p.Y + XZ * p.Z + XW)) + p.Y * (YY * p.Y + 2 * (YZ * p.Z + YW)) + p.Z * (ZZ * p.Z + 2 * ZW) + WW;

        /// <summary>The point nearest to all of them; none when they are nearly parallel.</summary>
        public readonly Vector3? Nearest()
        {
            double a = YY * ZZ - YZ * YZ, b = XZ * YZ - XY * ZZ, c = XY * YZ - XZ * YY, whole = XX * a + XY * b + XZ * c;
            var sum = XX + YY + ZZ;
            if (Math.Abs(whole) < sum * sum * sum * 1e-5) return null;
            double d = XX * ZZ - XZ * XZ, e = XZ * XY - XX * YZ, f = XX * YY - XY * XY;
            return new Vector3((float)(-(a * XW + b * YW + c * ZW) / whole), (float)(-(b * XW + d * YW + e * ZW) / whole),
                (float)(-(c * XW + e * YW + f * ZW) / whole));
        }
    }

    /// <summary>A triangle; its part is a material.</summary>
    readonly record struct Face(int A, int B, int C, int Part)
    {
        public bool Has(int corner) => A == corner || B == corner || C == corner;

        public Face Moved(int from, int to) => new(A == from ? to : A, B == from ? to : B, C == from ? to : C, Part);
    }

    /// <summary>Q may go into P, which then lies there. It is void when either has changed since.</summary>
    readonly record struct Edge(int P, int Q, Vector3 To, int Age);

    /// <summary>Corners are reckoned in centimetres: in metres, what is to be seen of a small thing would be lost in rounding.</summary>
    const float Fine = 100;

    /// <summary>A mark beside those of scored lines: here the surface ends.</summary>
    const int Border = 1 << 31;

    /// <summary>Of a wall that holds a line in place, beside a surface as large.</summary>
    const double WallWeight = 2;

    /// <summary>For the length of an edge, squared: a little, so that flat areas don't become fans.</summary>
    const double LengthWeight = 1e-5;

    /// <summary>In lengths of the edge: a corner that would go farther away goes to the edge's middle.</summary>
    const float Farthest = 1.5f;

    /// <summary>Cosine of the angle by which a triangle may turn.</summary>
    const float MostTurn = 0.25f;

    // Smaller areas, in square centimetres, have no direction.
    const float NoArea = 1e-9f;
    const float NoAreaLeft = 1e-7f;

    readonly Shape shape;
    readonly string[] materials;
    readonly List<Face> faces = [];

    // Of each face: is it still there?
    readonly bool[] alive;

    // Of each corner. Its age counts the changes; less than 0: it has gone into another.
    readonly Vector3[] points;
    readonly int[] marks, ages;
    readonly Planes[] planes;
    readonly List<int>[] around;

    /// <summary>The edges, each with the first face that has it, and whether another one of the same material does.</summary>
    readonly Dictionary<(int, int), (int Face, bool Twice)> sides = [];

    /// <summary>The least visible first.</summary>
    readonly PriorityQueue<Edge, double> queue = new();

    // Whose number is the latest look's was found by it.
    readonly int[] seen;
    int looks;

    readonly List<int> beside = [], beyond = [];

    /// <param name="care">Places where an error counts more than elsewhere, which is 1.</param>
    public Thinning(Shape shape, Func<Vector3, float>? care)
    {
        this.shape = shape;
        materials = [.. shape.Parts.Keys];
        for (var part = 0; part < materials.Length; part++)
            foreach (var t in shape.Parts[materials[part]].Chunk(3)) faces.Add(new(t[0], t[1], t[2], part));
        alive = new bool[faces.Count];
        Array.Fill(alive, true);

        points = [.. shape.Corners.Select(static corner => corner.Position * Fine)];
        marks = [.. shape.Corners.Select(static corner => corner.Marks)];
        ages = new int[points.Length];
        seen = new int[points.Length];
        planes = new Planes[points.Length];
        around = new List<int>[points.Length];
        for (var i = 0; i < around.Length; i++) around[i] = [];

        for (var i = 0; i < faces.Count; i++) Lay(i, care);
        foreach (var ((p, q), (face, twice)) in sides) Hold(p, q, faces[face], twice);
        foreach (var (p, q) in sides.Keys) Offer(p, q);
    }

    /// <summary>How far its corners may move without being seen.</summary>
    void Lay(int face, Func<Vector3, float>? care)
    {
        var (a, b, c, part) = faces[face];
        var cross = Across(faces[face]);
        var area = cross.Length();
        var plane = area > NoArea ? Planes.Of(cross / area, points[a], area * (care?.Invoke(points[a] / Fine) ?? 1)) : default;
        foreach (var corner in (ReadOnlySpan<int>)[a, b, c])
        {
            planes[corner] += plane;
            around[corner].Add(face);
        }
        foreach (var (p, q) in (ReadOnlySpan<(int, int)>)[(a, b), (b, c), (c, a)])
        {
            var key = p < q ? (p, q) : (q, p);
            if (sides.TryGetValue(key, out var other)) sides[key] = (other.Face, faces[other.Face].Part == part);
            else sides[key] = (face, false);
        }
    }

    /// <summary>Where the surface or its material ends, and along scored lines, a wall keeps corners from leaving the line.</summary>
    void Hold(int p, int q, Face face, bool twice)
    {
        var line = (marks[p] & marks[q]) != 0;
        if (twice && !line) return;
        if (!twice)
        {
            marks[p] |= Border;
            marks[q] |= Border;
        }
        var wall = Vector3.Cross(points[q] - points[p], Across(face));
        if (wall.Length() < NoArea) return;
        var plane = Planes.Of(wall / wall.Length(), points[p], (points[q] - points[p]).LengthSquared() * WallWeight);
        planes[p] += plane;
        planes[q] += plane;
    }

    /// <summary>Where its front looks, as long as twice its area.</summary>
    Vector3 Across(Face face) => Vector3.Cross(points[face.B] - points[face.A], points[face.C] - points[face.A]);

    /// <summary>Until so many triangles are left.</summary>
    public void Reduce(int triangles)
    {
        var left = faces.Count;
        while (left > triangles && queue.TryDequeue(out var edge, out _))
        {
            var (p, q, to, age) = edge;
            if (ages[p] < 0 || ages[q] < 0 || ages[p] + ages[q] != age || Flips(p, q, to) || Flips(q, p, to) || Pinches(p, q)) continue;

            points[p] = to;
            planes[p] += planes[q];
            marks[p] |= marks[q];
            left -= Join(p, q);
            ages[q] = -1;
            ages[p] = age + 1;
            foreach (var neighbour in Neighbours(p, beside)) Offer(p, neighbour);
        }
    }

    /// <summary>The faces around q are p's now, but for those between them. How many those were.</summary>
    int Join(int p, int q)
    {
        var gone = 0;
        foreach (var i in around[q])
        {
            if (!alive[i]) continue;
            if (faces[i].Has(p))
            {
                alive[i] = false;
                gone++;
                continue;
            }
            faces[i] = faces[i].Moved(q, p);
            around[p].Add(i);
        }
        around[p].RemoveAll(i => !alive[i]);
        return gone;
    }

    /// <summary>Puts the edge into the queue, unless it has to stay.</summary>
    void Offer(int p, int q)
    {
        // along a line only, and never off it; where lines cross, the corner stays
        var pGoes = (marks[p] & ~marks[q]) == 0;
        var qGoes = (marks[q] & ~marks[p]) == 0;
        if (!pGoes && !qGoes) return;
        // from one border across to another
        if ((marks[p] & marks[q] & Border) != 0 && around[p].Count(i => alive[i] && faces[i].Has(q)) > 1) return;
        var sum = planes[p] + planes[q];
        var to = pGoes && qGoes && marks[p] == 0 ? Between(p, q, sum)
            : !pGoes ? points[p]
            : !qGoes || sum.Error(points[q]) < sum.Error(points[p]) ? points[q] : points[p];
        queue.Enqueue(new(p, q, to, ages[p] + ages[q]), sum.Error(to) + (points[q] - points[p]).LengthSquared() * LengthWeight);
    }

    Vector3 Between(int p, int q, in Planes sum) =>
        sum.Nearest() is { } best && (best - points[p]).Length() < (points[q] - points[p]).Length() * Farthest
            ? best : (points[p] + points[q]) / 2;

    /// <summary>Would a face around p, but for those that go, show its back there?</summary>
    bool Flips(int p, int q, Vector3 to)
    {
        foreach (var i in around[p])
        {
            if (!alive[i] || faces[i].Has(q)) continue;
            var (a, b, c, _) = faces[i];
            var before = Across(faces[i]);
            var after = Vector3.Cross((b == p ? to : points[b]) - (a == p ? to : points[a]),
                (c == p ? to : points[c]) - (a == p ? to : points[a]));
            if (Vector3.Dot(before, after) < MostTurn * before.Length() * after.Length() || after.Length() < NoAreaLeft) return true;
        }
        return false;
    }

    /// <summary>Would two surfaces be sewn together?</summary>
    bool Pinches(int p, int q)
    {
        var shared = 0;
        Neighbours(q, beyond);
        Neighbours(p, beside);
        foreach (var other in beyond)
            if (other != p && seen[other] == looks)
                shared++;
        return shared > 2;
    }

    /// <summary>Each of them once; all of them bear the latest look's number.</summary>
    List<int> Neighbours(int p, List<int> found)
    {
        found.Clear();
        seen[p] = ++looks;
        foreach (var i in around[p])
        {
            if (!alive[i]) continue;
            var (a, b, c, _) = faces[i];
            foreach (var corner in (ReadOnlySpan<int>)[a, b, c])
            {
                if (seen[corner] == looks) continue;
                seen[corner] = looks;
                found.Add(corner);
            }
        }
        return found;
    }

    /// <summary>The shape has what is left, and no corner that nobody needs.</summary>
    public void Write()
    {
        foreach (var part in shape.Parts.Values) part.Clear();
        var kept = new List<Corner>();
        var places = new int[points.Length];
        for (var i = 0; i < faces.Count; i++)
            if (alive[i])
                shape.Parts[materials[faces[i].Part]].AddRange([Place(faces[i].A), Place(faces[i].B), Place(faces[i].C)]);
        shape.Corners.Clear();
        shape.Corners.AddRange(kept);

        int Place(int corner)
        {
            if (places[corner] == 0)
            {
                kept.Add(shape.Corners[corner] with { Position = points[corner] / Fine });
                places[corner] = kept.Count;
            }
            return places[corner] - 1;
        }
    }
}
