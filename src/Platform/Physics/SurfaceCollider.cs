/*
 * Answers sweeps, overlaps, ways out and nearest points for colliders made of triangles. A
 * subclass supplies the triangles through Gather; the queries here collect those near the shape
 * into this thread's list and test them one by one. Corners are stored relative to the list's
 * Middle, so the tests run around the origin and results that are places get the middle added
 * again. A thread has just one list, so a query must be done with it before the next one starts.
 */
namespace Lorvex.Platform;

/// <summary>Triangles that a query gathered, relative to <see cref="Middle"/>: far from the origin small shapes need that.</summary>
sealed class Triangles
{
    /// <summary>
    /// One list for each thread needs no lock and keeps its grown array for later queries. Calling
    /// Around again on the same thread empties the list that an earlier caller still holds.
    /// </summary>
    [ThreadStatic] static Triangles? own;

    Triangle[] all = new Triangle[256];

    public int Count { get; private set; }
    public Vector3 Middle { get; private set; }

    /// <summary>This thread's list, emptied.</summary>
    public static Triangles Around(Vector3 middle)
    {
        own ??= new Triangles();
        own.Count = 0;
        own.Middle = middle;
        return own;
    }

    /// <summary>
    /// Refers into the array without checking Count: an index past it can show leftovers of an
    /// earlier query, and a reference kept across Add may point into the array from before it grew.
    /// </summary>
    public ref readonly Triangle this[int index] => ref all[index];

    public void Add(Vector3 a, Vector3 b, Vector3 c, byte sharp)
    {
        if (Count == all.Length) Array.Resize(ref all, Count * 2);
        all[Count++] = new Triangle(a - Middle, b - Middle, c - Middle, sharp);
    }
}

/// <summary>A shape made of triangles: hollow, solid only from the side they face.</summary>
public abstract class SurfaceCollider : Collider
{
    /// <summary>All triangles that a box touches.</summary>
    internal abstract void Gather(in Bounds box, Triangles into);

    /// <summary>Each time a ray passes the surface, nearest first; as many as there is room for.</summary>
    internal abstract int MeetAll(Vector3 from, Vector3 direction, float length, Also also, Span<Hit> hits);

    public override void AddTriangles(in Bounds box, List<Vector3> into)
    {
        // With a middle of zero the corners stay as Gather gives them, ready to hand out.
        var triangles = Triangles.Around(Vector3.Zero);
        Gather(box, triangles);
        for (var i = 0; i < triangles.Count; i++) into.AddRange(triangles[i].A, triangles[i].B, triangles[i].C);
    }

    internal override bool Meet(in Solid moving, in Pose start, Vector3 direction, float length, Also also, out Hit hit, out bool inside)
    {
        hit = default;
        inside = false;
        // only where the way passes the surface, and not right at its edge, where both touch already
        const float Before = 0.1f;
        var box = moving.Box(start);
        var around = Around.Grown(Before);
        // Growing the bounds by half the moving box lets a single ray from its centre stand for
        // the whole box.
        var first = new BoxRay(box.Centre, direction).Enter(around.Min - box.Size / 2, around.Max + box.Size / 2, length);
        // Beyond the distance of the centres plus this diagonal the two boxes can't touch any
        // more, so even an endless length ends the loop.
        length = MathF.Min(length, Vector3.Distance(box.Centre, around.Centre) + (around.Size + box.Size).Length());

        // piece by piece: the box around a long way across a field would hold half of the field
        var piece = MathF.Max(3, (box.Size.X + box.Size.Y + box.Size.Z) * 2);
        // A box of 1 x 2 x 1 gives pieces of 8: from 0 to a length of 20 they start at 0, 8 and
        // 16, the last only 4 long. They run in order, so the first hit found ends the search.
        for (var passed = first; passed <= length; passed += piece)
        {
            if (MeetNear(moving, start with { Position = start.Position + direction * passed }, direction,
                MathF.Min(piece, length - passed), also, out hit, out var within))
            {
                hit = hit with { Distance = hit.Distance + passed };
                return true;
            }
            // Only the piece at 0 begins where the shape really starts; later ones begin on its
            // way and say nothing about that.
            if (passed == 0) inside = within;
        }
        return false;
    }

    bool MeetNear(in Solid moving, in Pose start, Vector3 direction, float length, Also also, out Hit hit, out bool inside)
    {
        hit = default;
        inside = false;
        var box = moving.Box(start);
        var way = direction * length;
        var triangles = Triangles.Around(start.Position);
        // Covers the shape at both ends of the piece, and so everything between.
        Gather(new Bounds(Vector3.Min(box.Min, box.Min + way), Vector3.Max(box.Max, box.Max + way)), triangles);

        var here = start with { Position = Vector3.Zero };
        for (var i = 0; i < triangles.Count; i++)
        {
            ref readonly var triangle = ref triangles[i];
            // Faces that look along the way, or lie parallel to it, are skipped unless back faces
            // are wanted. Only the sign matters, so the normal stays unscaled.
            if ((also & Also.BackFaces) == 0
                && Vector3.Dot(Vector3.Cross(triangle.B - triangle.A, triangle.C - triangle.A), direction) >= 0) continue;
            Vector3 point, normal;
            float distance;
            bool met, within;
            if (moving.Kind == SolidKind.Sphere) met = triangle.MeetBall(moving.Radius, direction, length, out point, out normal,
                out distance, out within);
            else if (triangle.IsBeyond(moving, here.Rotation, direction, length)) continue;
            else met = Closeness.Sweep(triangle, Pose.None, moving, here, direction, length, out point, out normal, out distance,
                out within);
            // Must come before the check of met, as a triangle the shape starts in can report
            // within without a hit.
            inside |= within;
            if (!met) continue;
            // Shortening the way leaves later triangles only nearer hits, so the last one stored
            // is the nearest.
            length = distance;
            hit = new Hit(this, point + start.Position, normal, distance);
        }
        return hit.Collider != null;
    }

    internal override bool Overlaps(in Solid other, in Pose place)
    {
        var triangles = Triangles.Around(place.Position);
        Gather(other.Box(place), triangles);
        var here = place with { Position = Vector3.Zero };
        // A ball needs only the triangle's nearest point to its middle, the origin here; exactly
        // touching counts as overlap. Facing isn't asked, so both sides count.
        for (var i = 0; i < triangles.Count; i++)
            if (other.Kind == SolidKind.Sphere ? triangles[i].Nearest.LengthSquared() <= other.Radius * other.Radius
                : Closeness.Overlap(triangles[i], Pose.None, other, here))
                return true;
        return false;
    }

    internal override bool WayOut(in Solid other, in Pose place, out Vector3 direction, out float depth)
    {
        direction = default;
        depth = 0;
        var triangles = Triangles.Around(place.Position);
        Gather(other.Box(place), triangles);
        var here = place with { Position = Vector3.Zero };
        for (var i = 0; i < triangles.Count; i++)
        {
            ref readonly var triangle = ref triangles[i];
            // The shape's middle is the origin: with a normal of (0, 1, 0), A at height 0.2 puts
            // the middle behind the face, A at -0.2 in front.
            var normal = triangle.Normal;
            // from behind it is no obstacle
            if (Vector3.Dot(normal, triangle.A) > 0) continue;
            if (!Closeness.WayOut(triangle, Pose.None, other, here, out var way, out var deep) || deep <= depth) continue;
            // A way that leads through to the back is replaced by the normal, so the push goes to
            // the front. The deepest triangle alone decides.
            direction = Vector3.Dot(way, normal) < 0 ? normal : way;
            depth = deep;
        }
        return depth > 0;
    }

    public override Vector3 NearestPoint(Vector3 point)
    {
        Physics.Synchronise();
        // look further and further around
        for (var reach = 1f; reach < 5000; reach *= 4)
        {
            var triangles = Triangles.Around(point);
            Gather(Bounds.Around(point, new Vector3(reach * 2)), triangles);
            var best = Vector3.Zero;
            // The box's corners lie farther out than reach, where a nearer triangle outside the
            // box could be missed. So a find at 1.2 is refused at reach 1 and accepted at reach 4.
            var nearest = reach * reach;
            for (var i = 0; i < triangles.Count; i++)
            {
                var on = triangles[i].Nearest;
                if (on.LengthSquared() < nearest)
                {
                    best = on;
                    nearest = on.LengthSquared();
                }
            }
            if (nearest < reach * reach) return point + best;
        }
        // With nothing found up to a reach of 4096 the answer falls back to the bounds, which
        // needn't be on the surface.
        return Vector3.Clamp(point, Around.Min, Around.Max);
    }
}
