using System.Runtime.InteropServices;

namespace Lorvex.Art;

/// <summary>Fewer triangles for the same form: from sculpted surfaces to game meshes, and from those to their far levels.</summary>
public static class Simplifying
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
        const int Border = 1 << 31;
        var names = shape.Parts.Keys.ToArray();
        var faces = new List<(int A, int B, int C, int Part)>();
        for (var part = 0; part < names.Length; part++)
            foreach (var t in shape.Parts[names[part]].Chunk(3)) faces.Add((t[0], t[1], t[2], part));

        var count = shape.Corners.Count;
        var points = shape.Corners.Select(corner => corner.Position * 100).ToArray();
        var marks = shape.Corners.Select(corner => corner.Marks).ToArray();
        var planes = new Planes[count];
        var around = new List<int>[count];
        for (var i = 0; i < count; i++) around[i] = [];

        // how far each corner may move without being seen
        var sides = new Dictionary<(int, int), (int Face, bool Twice)>();
        for (var i = 0; i < faces.Count; i++)
        {
            var (a, b, c, part) = faces[i];
            var cross = Vector3.Cross(points[b] - points[a], points[c] - points[a]);
            var area = cross.Length();
            var plane = area > 1e-9f ? Planes.Of(cross / area, points[a], area * (care?.Invoke(points[a] / 100) ?? 1)) : default;
            foreach (var corner in (ReadOnlySpan<int>)[a, b, c])
            {
                planes[corner] += plane;
                around[corner].Add(i);
            }
            foreach (var (p, q) in (ReadOnlySpan<(int, int)>)[(a, b), (b, c), (c, a)])
            {
                var key = p < q ? (p, q) : (q, p);
                if (sides.TryGetValue(key, out var other)) sides[key] = (other.Face, faces[other.Face].Part == part);
                else sides[key] = (i, false);
            }
        }
        foreach (var ((p, q), (face, twice)) in sides)
        {
            var line = (marks[p] & marks[q]) != 0;
            if (twice && !line) continue;
            if (!twice)
            {
                marks[p] |= Border;
                marks[q] |= Border;
            }
            // a wall along the line holds it in place
            var (a, b, c, _) = faces[face];
            var wall = Vector3.Cross(points[q] - points[p], Vector3.Cross(points[b] - points[a], points[c] - points[a]));
            if (wall.Length() < 1e-9f) continue;
            var plane = Planes.Of(wall / wall.Length(), points[p], (points[q] - points[p]).LengthSquared() * 2);
            planes[p] += plane;
            planes[q] += plane;
        }

        var queue = new PriorityQueue<(int P, int Q, Vector3 To, int Age), double>();
        var ages = new int[count];
        var alive = new bool[faces.Count];
        Array.Fill(alive, true);
        foreach (var (p, q) in sides.Keys) Offer(p, q);
        var seen = new int[count];
        var looks = 0;
        var beside = new List<int>();
        var beyond = new List<int>();
        var left = faces.Count;
        while (left > triangles && queue.TryDequeue(out var edge, out _))
        {
            var (p, q, to, age) = edge;
            if (ages[p] < 0 || ages[q] < 0 || ages[p] + ages[q] != age || Flips(p, q, to) || Flips(q, p, to) || Pinches(p, q)) continue;

            // q goes into p
            points[p] = to;
            planes[p] += planes[q];
            marks[p] |= marks[q];
            ages[q] = -1;
            foreach (var i in around[q])
            {
                if (!alive[i]) continue;
                var (a, b, c, part) = faces[i];
                if (a == p || b == p || c == p)
                {
                    alive[i] = false;
                    left--;
                    continue;
                }
                faces[i] = (a == q ? p : a, b == q ? p : b, c == q ? p : c, part);
                around[p].Add(i);
            }
            around[p].RemoveAll(i => !alive[i]);
            ages[p] = age + 1;
            foreach (var neighbour in Neighbours(p, beside)) Offer(p, neighbour);
        }

        foreach (var part in shape.Parts.Values) part.Clear();
        var kept = new List<Corner>();
        var places = new int[count];
        for (var i = 0; i < faces.Count; i++)
        {
            if (!alive[i]) continue;
            var (a, b, c, part) = faces[i];
            shape.Parts[names[part]].AddRange([Place(a), Place(b), Place(c)]);
        }
        shape.Corners.Clear();
        shape.Corners.AddRange(kept);
        return shape;

        int Place(int corner)
        {
            if (places[corner] == 0)
            {
                kept.Add(shape.Corners[corner] with { Position = points[corner] / 100 });
                places[corner] = kept.Count;
            }
            return places[corner] - 1;
        }

        // each of them once; all of them bear the latest look's number in "seen"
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

        void Offer(int p, int q)
        {
            var mp = marks[p];
            var mq = marks[q];
            // along a line only, and never off it; where lines cross, the corner stays
            var pGoes = (mp & ~mq) == 0;
            var qGoes = (mq & ~mp) == 0;
            if (!pGoes && !qGoes) return;
            // from one border across to another
            if ((mp & mq & Border) != 0 && around[p].Count(i => alive[i] && (faces[i].A == q || faces[i].B == q || faces[i].C == q)) > 1)
                return;
            var sum = planes[p] + planes[q];
            var to = pGoes && qGoes && mp == 0
                ? sum.Nearest() is { } best && (best - points[p]).Length() < (points[q] - points[p]).Length() * 1.5f
                ? best : (points[p] + points[q]) / 2
                : !pGoes ? points[p] : !qGoes || sum.Error(points[q]) < sum.Error(points[p]) ? points[q] : points[p];
            // a little for length, so that flat areas don't become fans
            queue.Enqueue((p, q, to, ages[p] + ages[q]), sum.Error(to) + (points[q] - points[p]).LengthSquared() * 1e-5);
        }

        bool Flips(int p, int q, Vector3 to)
        {
            foreach (var i in around[p])
            {
                if (!alive[i]) continue;
                var (a, b, c, _) = faces[i];
                if (a == q || b == q || c == q) continue;
                var before = Vector3.Cross(points[b] - points[a], points[c] - points[a]);
                var after = Vector3.Cross((b == p ? to : points[b]) - (a == p ? to : points[a]),
                    (c == p ? to : points[c]) - (a == p ? to : points[a]));
                if (Vector3.Dot(before, after) < 0.25f * before.Length() * after.Length() || after.Length() < 1e-7f) return true;
            }
            return false;
        }

        // two surfaces must not be sewn together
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
    }
}
