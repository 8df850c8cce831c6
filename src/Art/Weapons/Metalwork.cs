/*
 * Makes the basic solids from which the weapons are put together. Outline, Sharp, Hole, Slot and
 * Curved give closed rings of points; Plate gives such a ring a width, bevels it and cuts holes,
 * and Block, Upright and Rail build on it. Beam and Column join slices by way of Solids.Loft,
 * while rods, pipes and pins come from Solids.Lathe. Plate has the longest path: it orders the
 * direction of its rings, narrows them for the bevel, bridges the holes into one line,
 * triangulates that, and then welds and smooths. No state is kept between calls.
 */
namespace Lorvex.Art;

/// <summary>
/// One slice through a body: its width, lower and upper edge, and how round its lower and upper corners are; it may lean
/// to one side.
/// </summary>
public readonly record struct Slice(float At, float Width, float Low, float High, float RoundLow, float RoundHigh, float Side = 0)
{
    /// <summary>
    /// One radius for all four corners; slices with a flat foot pass RoundLow = 0 to the long form
    /// instead.
    /// </summary>
    public Slice(float at, float width, float low, float high, float round) : this(at, width, low, high, round, round) { }
}

/// <summary>
/// What lathe, press and mill turn out. Millimetres; z runs along the bore to the muzzle, y up, x to the right. Side views
/// are drawn as (z, y).
/// </summary>
public static class Metalwork
{
    /// <summary>Bevels stay smooth, corners don't.</summary>
    const float Crease = 52;

    // ---- outlines ----

    /// <summary>Corners with a radius each.</summary>
    public static Vector2[] Outline(params ReadOnlySpan<(float Z, float Y, float Round)> corners)
    {
        var outline = new List<Vector2>();
        for (var i = 0; i < corners.Length; i++)
        {
            var (z, y, round) = corners[i];
            var here = new Vector2(z, y);
            if (round <= 0)
            {
                outline.Add(here);
                continue;
            }
            var back = corners[(i + corners.Length - 1) % corners.Length];
            var ahead = corners[(i + 1) % corners.Length];
            // Unit vectors from the corner to its neighbours. Neighbouring corners must differ, or
            // there is no direction to normalise.
            var (from, to) = (Vector2.Normalize(new Vector2(back.Z, back.Y) - here),
                Vector2.Normalize(new Vector2(ahead.Z, ahead.Y) - here));
            var open = MathF.Acos(Math.Clamp(Vector2.Dot(from, to), -1, 1));
            var turn = MathF.PI - open;
            // Below about 3 degrees of turn the corner is as good as straight. The two directions
            // then nearly cancel out, and their sum could not be normalised for the middle of the
            // arc.
            if (turn < 0.05f)
            {
                outline.Add(here);
                continue;
            }
            // Distance from the corner to where the arc touches the edges. At a right angle with
            // round = 4 it is 4, and the middle lies 5.66 from the corner. The two reaches on one
            // edge must fit its length, otherwise the arcs overlap.
            var reach = round / MathF.Tan(open / 2);
            var middle = here + Vector2.Normalize(from + to) * (round / MathF.Sin(open / 2));
            var (start, end) = (here + from * reach - middle, here + to * reach - middle);
            // Larger arcs get finer steps. A right angle takes 6 steps at radius 14, 4 at radius 4
            // and 2 at radius 2, and one point more than steps.
            var steps = Math.Max(1, (int)MathF.Round(turn / (round > 12 ? 0.25f : round > 3 ? 0.4f : 0.8f)));
            var angle = MathF.Atan2(start.Y, start.X);
            // The sweep has a sign, so inward corners and outlines drawn in either direction are
            // rounded correctly.
            var sweep = MathF.Atan2(start.X * end.Y - start.Y * end.X, Vector2.Dot(start, end));
            for (var k = 0; k <= steps; k++)
            {
                var (sin, cos) = MathF.SinCos(angle + sweep * k / steps);
                outline.Add(middle + new Vector2(cos, sin) * round);
            }
        }
        return [.. outline];
    }

    public static Vector2[] Sharp(params ReadOnlySpan<(float Z, float Y)> corners)
    {
        var outline = new Vector2[corners.Length];
        for (var i = 0; i < outline.Length; i++) outline[i] = new(corners[i].Z, corners[i].Y);
        return outline;
    }

    /// <summary>
    /// The direction of the ring doesn't matter, since Plate turns holes the way it needs them.
    /// </summary>
    public static Vector2[] Hole(float z, float y, float radius, int sides = 10) =>
        [.. Solids.Circle(radius, sides).Select(point => point + new Vector2(z, y))];

    /// <summary>A hole with round ends.</summary>
    public static Vector2[] Slot(float from, float to, float y, float height) =>
        Outline((from, y - height / 2, height * 0.45f), (to, y - height / 2, height * 0.45f), (to, y + height / 2, height * 0.45f),
            (from, y + height / 2, height * 0.45f));

    /// <summary>
    /// A band along a curve that bends as magazines do: from top to bottom, the angle grows
    /// evenly to <paramref name="bend"/> degrees.
    /// </summary>
    public static Vector2[] Curved(float z, float y, float depth, float length, float bend, float lean = 0, float grow = 0, int steps = 9)
    {
        var front = new List<Vector2>();
        var rear = new List<Vector2>();
        var at = new Vector2(z, y);
        for (var i = 0; i <= steps; i++)
        {
            // The angle grows from lean to lean + bend. With bend = 27 and 9 steps, each step adds
            // 3 degrees; positive angles carry the lower end towards the muzzle.
            var angle = (lean + bend * i / steps) * Angles.ToRadians;
            var down = new Vector2(MathF.Sin(angle), -MathF.Cos(angle));
            var across = new Vector2(MathF.Cos(angle), MathF.Sin(angle));
            var half = (depth + grow * i / steps) / 2;
            front.Add(at + across * half);
            rear.Add(at - across * half);
            // Moved on only after both edge points are set, so the first pair lies at the start,
            // and the middle line measures length down to the last pair.
            at += down * length / steps;
        }
        // Down the front and back up the rear makes one closed ring that doesn't cross itself.
        rear.Reverse();
        return [.. front, .. rear];
    }

    // ---- bodies ----

    /// <summary>Cut from a side view: as wide as said, edges broken, with holes through it.</summary>
    public static Shape Plate(Vector2[] outline, float width, float bevel = 0.8f, params Vector2[][] holes)
    {
        // The outline runs counter-clockwise and holes clockwise, so the body is to the left of
        // every edge. Narrowed and the walls below rely on that.
        Vector2[][] rings = [Turned(outline, 1), .. holes.Select(hole => Turned(hole, -1))];
        var shape = new Shape().Use("");
        // holes have fine edges even in rounded bodies
        var bevels = rings.Select((_, r) => r == 0 ? bevel : MathF.Min(bevel, 0.8f)).ToArray();
        var insets = rings.Select((ring, r) => bevel > 0 ? Narrowed(ring, bevels[r]) : ring).ToArray();
        var half = width / 2;
        for (var r = 0; r < rings.Length; r++)
        {
            var inner = half - bevels[r];
            // Rings from right to left: with width 10 and bevel 1 they stand at x = 5, 4, -4 and
            // -5. The bevel has to stay below half of the width, or the inner rings change places.
            var levels = bevel > 0 ? new[] { (insets[r], half), (rings[r], inner), (rings[r], -inner), (insets[r], -half) }
                : [(rings[r], half), (rings[r], -half)];
            var first = shape.Corners.Count;
            var count = rings[r].Length;
            foreach (var (ring, x) in levels)
                foreach (var point in ring) shape.Corner(new Vector3(x, point.Y, point.X));
            for (var level = 0; level < levels.Length - 1; level++)
                for (var i = 0; i < count; i++)
                {
                    // A level holds count corners, so adding count gives the same point one level
                    // on. This works only because Narrowed returns as many points as it was given.
                    var (a, b) = (first + level * count + i, first + level * count + (i + 1) % count);
                    shape.Quad(a, b, b + count, a + count);
                }
        }
        var face = Bridged(insets);
        var start = shape.Corners.Count;
        foreach (var point in face) shape.Corner(new Vector3(half, point.Y, point.X));
        foreach (var point in face) shape.Corner(new Vector3(-half, point.Y, point.X));
        // Both faces share one triangulation; the right one swaps b and c so that each of them
        // faces outward.
        foreach (var (a, b, c) in Solids.Triangulate(face))
        {
            shape.Triangle(start + a, start + c, start + b);
            shape.Triangle(start + face.Length + a, start + face.Length + b, start + face.Length + c);
        }
        // Walls and faces were added with corners of their own. They are welded first, so that
        // smoothing finds the surfaces that meet at an edge.
        return shape.Weld().Smooth(Crease);
    }

    /// <summary>Every edge moved inward. Edges too short for that vanish: their corners fall together.</summary>
    static Vector2[] Narrowed(Vector2[] ring, float by)
    {
        var count = ring.Length;
        var ways = ring.Select((point, i) => Vector2.Normalize(ring[(i + 1) % count] - point)).ToArray();
        var alive = Enumerable.Range(0, count).ToList();
        while (true)
        {
            // Corner i is where the moved edge i meets the living edge before it. It is worked out
            // anew after each removal, because the neighbours have changed.
            var corners = alive.Select((edge, i) => Meet(alive[(i + alive.Count - 1) % alive.Count], edge)).ToArray();
            var shortest = Enumerable.Range(0, alive.Count).MinBy(Length);
            // A negative length means that the edge has turned round. Only the worst goes in each
            // pass, and three edges are always kept. In the result a dropped edge takes the corner
            // of the next living one: without edge 2, points 2 and 3 coincide, and past the last
            // edge it wraps to corner 0.
            if (alive.Count > 3 && Length(shortest) < -1e-4f) alive.RemoveAt(shortest);
            else return [.. Enumerable.Range(0, count).Select(i => corners[Math.Max(0, alive.FindIndex(edge => edge >= i))])];

            float Length(int i) => Vector2.Dot(corners[(i + 1) % corners.Length] - corners[i], ways[alive[i]]);
        }

        Vector2 Meet(int a, int b)
        {
            // (-Y, X) points to the left of an edge. That shrinks the outline but widens a hole,
            // as a bevel on its rim should.
            var (from, to) = (ring[a] + new Vector2(-ways[a].Y, ways[a].X) * by, ring[b] + new Vector2(-ways[b].Y, ways[b].X) * by);
            var turn = ways[a].X * ways[b].Y - ways[a].Y * ways[b].X;
            // Nearly parallel edges have no usable crossing, so the moved start of the second one
            // is taken.
            if (MathF.Abs(turn) < 1e-3f) return to;
            var way = to - from;
            return from + ways[a] * ((way.X * ways[b].Y - way.Y * ways[b].X) / turn);
        }
    }

    static Vector2[] Turned(Vector2[] ring, int way)
    {
        // Twice the signed area, positive for counter-clockwise. The ring is reversed when its
        // sign disagrees with way.
        var area = 0f;
        for (var i = 0; i < ring.Length; i++) area += ring[i].X * ring[(i + 1) % ring.Length].Y - ring[i].Y * ring[(i + 1) % ring.Length].X;
        return area * way < 0 ? [.. ring.Reverse()] : ring;
    }

    /// <summary>Holes are joined to the outline by a cut, so that one line runs round everything.</summary>
    static Vector2[] Bridged(Vector2[][] rings)
    {
        var line = rings[0].ToList();
        // The hole that reaches furthest along X goes first; later ones may then be joined to it,
        // as its points are already in the line.
        foreach (var hole in rings[1..].OrderByDescending(ring => ring.Max(point => point.X)))
        {
            var start = Array.IndexOf(hole, hole.MaxBy(point => point.X));
            var from = hole[start];
            // The nearest point of the line that can be reached without crossing a ring; -1 stands
            // for none.
            var to = Enumerable.Range(0, line.Count).OrderBy(i => Vector2.DistanceSquared(line[i], from))
                .FirstOrDefault(i => !Crosses(from, line[i]), -1);
            if (to < 0) throw new ArgumentException($"the hole at {from} reaches the edge");
            // Goes round the hole back to its start and returns to the point it left from. A hole
            // of 4 corners therefore adds 6 points, and the cut is walked once each way.
            line.InsertRange(to + 1, [.. hole[start..], .. hole[..(start + 1)], line[to]]);
        }
        return [.. line];

        bool Crosses(Vector2 a, Vector2 b)
        {
            foreach (var ring in rings)
                for (var i = 0; i < ring.Length; i++)
                {
                    var (c, d) = (ring[i], ring[(i + 1) % ring.Length]);
                    // Edges that end where the cut ends merely touch it and would otherwise count
                    // as crossings.
                    if (c == a || d == a || c == b || d == b) continue;
                    if (Side(a, b, c) != Side(a, b, d) && Side(c, d, a) != Side(c, d, b)) return true;
                }
            return false;
        }

        static bool Side(Vector2 a, Vector2 b, Vector2 p) => (b.X - a.X) * (p.Y - a.Y) - (b.Y - a.Y) * (p.X - a.X) > 0;
    }

    /// <summary>Drawn out along the bore through slices.</summary>
    public static Shape Beam(int steps, params Slice[] slices) =>
        Solids.Loft([.. slices.OrderBy(slice => slice.At)
            .Select(slice => Ring(slice, steps).Select(point => new Vector3(point.X, point.Y, slice.At)).ToArray())], crease: Crease);

    /// <summary>
    /// Stands upright: slices from below, <see cref="Slice.Low"/> is the rear edge and <see cref="Slice.High"/> the front one.
    /// </summary>
    public static Shape Column(params Slice[] slices) =>
        Solids.Loft([.. slices.OrderBy(slice => slice.At)
            .Select(slice => Ring(slice, 3).Select(point => new Vector3(point.X, slice.At, point.Y)).Reverse().ToArray())], crease: Crease);

    /// <summary>
    /// Gives 4 * (steps + 1) points whatever the radii are, so that slices of one body can be
    /// joined point by point. A radius of 0 just repeats its corner.
    /// </summary>
    static IEnumerable<Vector2> Ring(Slice slice, int steps)
    {
        var half = slice.Width / 2;
        // Radii are held to half of the width, but not to the height: both together should fit
        // between Low and High.
        var (low, high) = (MathF.Min(slice.RoundLow, half), MathF.Min(slice.RoundHigh, half));
        // The order follows the quarter turns: upper right, upper left, lower left, lower right.
        // For width 41, High 38 and RoundHigh 9 the first middle is (11.5, 29) and the first point
        // (20.5, 29).
        var middles = new[] { (half - high, slice.High - high, high), (high - half, slice.High - high, high),
            (low - half, slice.Low + low, low), (half - low, slice.Low + low, low) };
        for (var corner = 0; corner < 4; corner++)
            for (var k = 0; k <= steps; k++)
            {
                var (sin, cos) = MathF.SinCos((corner + (float)k / steps) * MathF.PI / 2);
                var (x, y, round) = middles[corner];
                yield return new Vector2(slice.Side + x + cos * round, y + sin * round);
            }
    }

    /// <summary>Turned about an axis along the bore: radius and place along z.</summary>
    public static Shape Turned(float y, int sides, params (float Radius, float Z)[] profile) =>
        Solids.Lathe(sides, profile).Smooth(Crease).Move(0, y, 0);

    /// <summary>A rod or tube's outside along z.</summary>
    public static Shape Rod(float y, float from, float to, float radius, int sides = 12, float bevel = 0.6f) =>
        Turned(y, sides, (0, from), (radius - bevel, from), (radius, from + bevel), (radius, to - bevel), (radius - bevel, to), (0, to));

    /// <summary>A tube that one can look into.</summary>
    public static Shape Pipe(float y, float from, float to, float radius, float bore, int sides = 16,
        float deep = 12, float bevel = 0.6f) =>
        Turned(y, sides, (0, from), (radius - bevel, from), (radius, from + bevel), (radius, to - bevel), (radius - bevel, to), (bore, to),
            (bore, MathF.Max(to - deep, from + 0.1f)), (0, MathF.Max(to - deep, from + 0.1f)));

    /// <summary>A pin, screw or rivet head that goes right through.</summary>
    public static Shape Pin(float z, float y, float radius, float width, int sides = 8, float bevel = 0.5f)
    {
        (float, float)[] profile = radius < 3.5f
            ? [(0, -width / 2), (radius, -width / 2 + 0.3f), (radius, width / 2 - 0.3f), (0, width / 2)]
            : [(0, -width / 2), (radius - bevel, -width / 2), (radius, -width / 2 + bevel), (radius, width / 2 - bevel),
                (radius - bevel, width / 2), (0, width / 2)];
        // Turned about z with its middle at 0, then laid across, so the pin reaches width / 2 to
        // either side of the bore plane.
        return Solids.Lathe(sides, profile).Smooth(Crease).Turn(0, 90, 0).Move(0, y, z);
    }

    /// <summary>A block with all edges broken.</summary>
    public static Shape Block(float x, float y, float z, float width, float height, float length, float bevel = 0.8f)
    {
        var half = new Vector2(length, height) / 2;
        // The bevel also rounds the corners of the side view. Across the width it is capped at
        // 0.4, which keeps a fifth of it flat: width 4 with bevel 2 gets 1.6 and keeps 0.8.
        return Plate(Outline((z - half.X, y - half.Y, bevel), (z + half.X, y - half.Y, bevel), (z + half.X, y + half.Y, bevel),
            (z - half.X, y + half.Y, bevel)), width,
            MathF.Min(bevel, width * 0.4f)).Move(x, 0, 0);
    }

    /// <summary>Cut from a front view, drawn as (x, y): rings, ears, notches.</summary>
    public static Shape Upright(Vector2[] outline, float z, float thick, float bevel = 0.4f, params Vector2[][] holes) =>
        Plate(outline, thick, bevel, holes).Turn(0, 90, 0).Move(0, 0, z);

    /// <summary>
    /// The rail that sights clamp onto, 21.2 mm wide, a slot every 10 mm. It stands on
    /// <paramref name="foot"/>, its top is at <paramref name="top"/>.
    /// </summary>
    public static Shape Rail(float from, float to, float top, float foot)
    {
        const float Pitch = 10;
        const float Tooth = 5;
        const float Deep = 3;
        // A plain spine that ends 3 mm below the top; it is the floor of the slots between the
        // teeth.
        var shape = new Shape().Add(Plate(Sharp((from, foot), (to, foot), (to, top - Deep), (from, top - Deep)), 15.6f, 0));
        var rim = new Vector2[] { new(7.8f, top - 5.4f), new(10.6f, top - 2.6f), new(8.4f, top), new(-8.4f, top), new(-10.6f, top - 2.6f),
            new(-7.8f, top - 5.4f) };
        // Only whole teeth are set, and the 0.01 forgives rounding. From 300 to 480 there are 18,
        // the last at 470.
        for (var z = from; z + Tooth <= to + 0.01f; z += Pitch)
        {
            var first = shape.Corners.Count;
            foreach (var at in new[] { z, z + Tooth })
                foreach (var point in rim) shape.Corner(new Vector3(point, at));
            // underneath nobody looks
            for (var i = 0; i < rim.Length - 1; i++) shape.Quad(first + i, first + i + 1, first + i + 7, first + i + 6);
            // The ends are six-sided and split into two quads, wound in opposite directions
            // because they face opposite ways.
            foreach (var (a, b, c, d) in new[] { (0, 1, 4, 5), (1, 2, 3, 4) })
            {
                shape.Quad(first + d, first + c, first + b, first + a);
                shape.Quad(first + 6 + a, first + 6 + b, first + 6 + c, first + 6 + d);
            }
        }
        // Tighter than Crease: the upper edges of a tooth turn by about 50 degrees, which 52 would
        // smooth away.
        return shape.Smooth(20);
    }

    /// <summary>To the left side too.</summary>
    public static Shape Both(Shape right) => new Shape().AddBoth(right);
}
