/*
 * Describes convex shapes and the poses they are placed with. A Solid is made by one of its
 * factories, which keep sizes above zero, and then answers in its own space, around its centre at
 * zero; a Pose takes the answers into the world. Farthest is the heart of it: Jitter2's narrow
 * phase reaches it through SupportMap, and AddTriangles samples it to build faces. Boxes, mass
 * values and most rays are worked out by formula for each kind, while a hull often stands in as
 * the box around its points.
 */
using System.Runtime.CompilerServices;
using Jitter2.Collision;
using Jitter2.LinearMath;

namespace Lorvex.Platform;

/// <summary>A place and a turn.</summary>
readonly record struct Pose(Vector3 Position, Quaternion Rotation)
{
    /// <summary>
    /// Leaves points where they are. A default Pose isn't the same: its rotation is all zeros and
    /// no unit quaternion.
    /// </summary>
    public static readonly Pose None = new(Vector3.Zero, Quaternion.Identity);

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public Vector3 ToWorld(Vector3 point) => Position + Vector3.Transform(point, Rotation);

    /// <summary>
    /// Undoes ToWorld in reverse order, first the place, then the turn. The conjugate is the
    /// inverse only while Rotation has length 1.
    /// </summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public Vector3 ToLocal(Vector3 point) => Vector3.Transform(point - Position, Quaternion.Conjugate(Rotation));

    /// <summary>A pose inside this one, seen from the world.</summary>
    public static Pose operator *(Pose outer, Pose inner) => new(outer.ToWorld(inner.Position), outer.Rotation * inner.Rotation);
}

enum SolidKind { Sphere, Capsule, Box, Cylinder, Hull }

/// <summary>
/// A convex shape around its own centre. Capsules and cylinders stand along y. One struct for all kinds, so that every
/// pair of them runs through the same compiled code without a virtual call.
/// </summary>
readonly struct Solid : ISupportMappable
{
    public readonly SolidKind Kind;

    /// <summary>Half the size; of a capsule half its straight part.</summary>
    public readonly Vector3 Half;

    /// <summary>
    /// Zero for boxes and hulls, which have no round part.
    /// </summary>
    public readonly float Radius;
    /// <summary>
    /// Filled for hulls only. The caller's array is kept, not copied, so it mustn't change
    /// afterwards.
    /// </summary>
    public readonly Vector3[] Points;

    Solid(SolidKind kind, Vector3 half, float radius, Vector3[]? points = null)
    {
        Kind = kind;
        Half = half;
        Radius = radius;
        Points = points ?? [];
    }

    /// <summary>
    /// The least radius keeps the divisions by Radius in the ray code away from zero.
    /// </summary>
    public static Solid Sphere(float radius) => new(SolidKind.Sphere, Vector3.Zero, MathF.Max(radius, 1e-4f));
    /// <summary>
    /// A size of (2, -4, 0) becomes halves of (1, 2, 0.0001): signs don't matter, and no side is
    /// quite flat.
    /// </summary>
    public static Solid Box(Vector3 size) => new(SolidKind.Box, Vector3.Max(Vector3.Abs(size) / 2, new Vector3(1e-4f)), 0);
    /// <summary>
    /// Height counts the round ends: radius 0.5 and height 2 leave Half.Y at 0.5. A height below
    /// the diameter leaves 0, which makes a ball.
    /// </summary>
    public static Solid Capsule(float radius, float height) => new(SolidKind.Capsule,
        new Vector3(0, MathF.Max(height / 2 - radius, 0), 0), MathF.Max(radius, 1e-4f));
    public static Solid Cylinder(float radius, float height) => new(SolidKind.Cylinder, new Vector3(0, MathF.Max(height / 2, 1e-4f), 0),
        MathF.Max(radius, 1e-4f));
    /// <summary>
    /// Needs at least one point, since Farthest always returns one. The points should lie around
    /// zero: Half keeps only the size of their box, not where its middle is.
    /// </summary>
    public static Solid Hull(Vector3[] points) => new(SolidKind.Hull, Bounds.Of(points).Size / 2, 0, points);

    public void SupportMap(in JVector direction, out JVector result)
    {
        Vector3 toward = direction;
        result = Farthest(toward);
    }

    public void GetCenter(out JVector point) => point = JVector.Zero;

    /// <summary>
    /// The support point: what of the shape lies farthest in a direction, which needn't have length
    /// 1.
    /// </summary>
    public Vector3 Farthest(Vector3 toward)
    {
        switch (Kind)
        {
            case SolidKind.Box:
                // The corner with the signs of the direction: (1, -2, 0) gives (Half.X, -Half.Y,
                // Half.Z).
                return Vector3.CopySign(Half, toward);
            case SolidKind.Sphere:
            case SolidKind.Capsule:
                var length = toward.Length();
                // The end of the straight part on the direction's side; a sphere has Half.Y 0, so
                // both ends are its centre.
                var end = new Vector3(0, toward.Y < 0 ? -Half.Y : Half.Y, 0);
                // With radius 0.5 and Half.Y 0.5, straight up gives 0.5 + 0.5 = 1. A direction of
                // almost no length would divide by zero, so it gets the end itself.
                return length > 1e-12f ? end + toward * (Radius / length) : end;
            case SolidKind.Cylinder:
                var across = MathF.Sqrt(toward.X * toward.X + toward.Z * toward.Z);
                // The flat part of the direction is stretched to the rim. Straight up or down
                // there is none, and the middle of the cap is returned.
                var scale = across > 1e-9f ? Radius / across : 0;
                return new Vector3(toward.X * scale, toward.Y < 0 ? -Half.Y : Half.Y, toward.Z * scale);
            default:
                // Of points equally far, the first one wins.
                var best = 0;
                var farthest = float.MinValue;
                for (var i = 0; i < Points.Length; i++)
                    if (Vector3.Dot(Points[i], toward) is var reach && reach > farthest)
                    {
                        best = i;
                        farthest = reach;
                    }
                return Points[best];
        }
    }

    /// <summary>The box around it in the world.</summary>
    public Bounds Box(in Pose pose)
    {
        if (Kind == SolidKind.Sphere) return new Bounds(pose.Position - new Vector3(Radius), pose.Position + new Vector3(Radius));
        // The shape's own axes as they lie in the world; how far each kind reaches is put together
        // from them.
        var (x, y, z) = (Vector3.Transform(Vector3.UnitX, pose.Rotation), Vector3.Transform(Vector3.UnitY, pose.Rotation),
            Vector3.Transform(Vector3.UnitZ, pose.Rotation));
        Vector3 reach;
        switch (Kind)
        {
            case SolidKind.Capsule:
                reach = Vector3.Abs(y) * Half.Y + new Vector3(Radius);
                break;
            case SolidKind.Cylinder:
                // A disc reaches Radius * sqrt(1 - y²) along a world axis, where y is that axis's
                // part of the cylinder's direction. Upright, this gives (Radius, Half.Y, Radius).
                // Rounding can push y² just over 1, and the root of a negative number would be no
                // number.
                reach = Vector3.Abs(y) * Half.Y + Radius * Vector3.SquareRoot(Vector3.Max(Vector3.One - y * y, Vector3.Zero));
                break;
            case SolidKind.Box:
                // A cube with halves of 0.5, turned 45 degrees about y, reaches 0.5 * 0.707 * 2 =
                // 0.707 along x and z.
                reach = Vector3.Abs(x) * Half.X + Vector3.Abs(y) * Half.Y + Vector3.Abs(z) * Half.Z;
                break;
            default:
                var bounds = Bounds.None;
                // Points needn't lie evenly around zero, so a hull takes its true least and
                // greatest values instead of one reach for both sides.
                foreach (var point in Points) bounds.Add(Vector3.Transform(point, pose.Rotation));
                return new Bounds(bounds.Min + pose.Position, bounds.Max + pose.Position);
        }
        return new Bounds(pose.Position - reach, pose.Position + reach);
    }

    /// <summary>Half of the thinnest way through: what is faster than this in one step could pass a wall.</summary>
    public float Thinnest => Kind switch
    {
        SolidKind.Box or SolidKind.Hull => MathF.Min(Half.X, MathF.Min(Half.Y, Half.Z)),
        SolidKind.Cylinder => MathF.Min(Radius, Half.Y),
        _ => Radius,
    };

    /// <summary>
    /// A hull counts as the whole box around its points, so its volume comes out no smaller than it
    /// is. A capsule is a ball plus a cylinder: radius 0.5 and Half.Y 0.5 give about 1.31.
    /// </summary>
    public float Volume => Kind switch
    {
        SolidKind.Sphere => MathF.PI * 4 / 3 * Radius * Radius * Radius,
        SolidKind.Capsule => MathF.PI * Radius * Radius * (Radius * 4 / 3 + Half.Y * 2),
        SolidKind.Cylinder => MathF.PI * Radius * Radius * Half.Y * 2,
        _ => Half.X * Half.Y * Half.Z * 8,
    };

    /// <summary>How hard one kilogram of it is to spin about its own axes.</summary>
    public Vector3 Inertia
    {
        get
        {
            switch (Kind)
            {
                case SolidKind.Sphere:
                    return new Vector3(0.4f * Radius * Radius);
                case SolidKind.Cylinder:
                case SolidKind.Capsule:
                    // A capsule is reckoned as a cylinder that is a little shorter than itself:
                    // radius 0.5 and Half.Y 0.5 give 2 * (0.5 + 0.35) = 1.7 instead of 2.
                    var height = 2 * (Half.Y + (Kind == SolidKind.Capsule ? Radius * 0.7f : 0));
                    var across = (3 * Radius * Radius + height * height) / 12;
                    return new Vector3(across, Radius * Radius / 2, across);
                default:
                    // Written with half sizes, the usual twelfth becomes a third: a cube with
                    // sides of 2 gives (1 + 1) / 3 about each axis. Hulls use their box here too.
                    var square = Half * Half;
                    return new Vector3(square.Y + square.Z, square.X + square.Z, square.X + square.Y) / 3;
            }
        }
    }

    /// <summary>Its faces in the world: a sphere's net, pulled out to the shape's farthest points.</summary>
    public void AddTriangles(in Pose pose, List<Vector3> into)
    {
        if (Kind == SolidKind.Box)
        {
            for (var axis = 0; axis < 3; axis++)
                for (var side = -1; side <= 1; side += 2)
                {
                    // Corners are built from ones and minus ones and then scaled by Half, two
                    // triangles for each of the six faces.
                    var outward = new Vector3 { [axis] = side };
                    var right = new Vector3 { [(axis + 1) % 3] = 1 };
                    // Taken from outward, so that it flips along with the side and a, b, c run
                    // counterclockwise seen from outside on all faces.
                    var up = Vector3.Cross(outward, right);
                    var (a, b) = (pose.ToWorld((outward - right - up) * Half), pose.ToWorld((outward + right - up) * Half));
                    var (c, d) = (pose.ToWorld((outward + right + up) * Half), pose.ToWorld((outward - right + up) * Half));
                    into.AddRange(a, b, c, a, c, d);
                }
            return;
        }

        const int Around = 12;
        const int Rings = 6;
        // Six rings of twelve cells with two triangles each: at most 144, less those that Add
        // drops.
        for (var ring = 0; ring < Rings; ring++)
            for (var step = 0; step < Around; step++)
            {
                // Many directions may meet in one point, such as a hull's corner or a cylinder's
                // cap; the triangles between them then shrink to nothing.
                var (a, b) = (Farthest(Toward(ring, step)), Farthest(Toward(ring, step + 1)));
                var (c, d) = (Farthest(Toward(ring + 1, step + 1)), Farthest(Toward(ring + 1, step)));
                Add(a, b, c, pose, into);
                Add(a, c, d, pose, into);
            }

        static Vector3 Toward(int ring, int step)
        {
            // Ring 0 looks straight up, ring 3 level and ring 6 straight down.
            var (high, flat) = MathF.SinCos(MathF.PI / 2 - MathF.PI * ring / Rings);
            // The remainder makes step 12 the same as step 0, so the net closes on exactly the
            // same points.
            var (sin, cos) = MathF.SinCos(MathF.Tau * (step % Around) / Around);
            return new Vector3(sin * flat, high, cos * flat);
        }

        static void Add(Vector3 a, Vector3 b, Vector3 c, in Pose pose, List<Vector3> into)
        {
            var normal = Vector3.Cross(b - a, c - a);
            // Drops triangles with hardly any area, whose normal says nothing about which side is
            // out.
            if (normal.LengthSquared() < 1e-14f) return;
            // The centre is at zero, so a normal that points away from the corners' sum looks
            // inwards: swapping two corners turns it round.
            if (Vector3.Dot(normal, a + b + c) < 0) (b, c) = (c, b);
            into.AddRange(pose.ToWorld(a), pose.ToWorld(b), pose.ToWorld(c));
        }
    }

    /// <summary>Where a ray in the shape's own space enters it. One that starts inside doesn't.</summary>
    public bool Ray(Vector3 from, Vector3 direction, float length, out float distance, out Vector3 normal)
    {
        // Direction must have length 1, as the ball's formula counts on it. Distance and normal
        // mean something only when true is returned.
        distance = 0;
        normal = default;
        switch (Kind)
        {
            case SolidKind.Sphere:
                if (!RayBall(from, direction, Radius, out distance) || distance > length) return false;
                normal = (from + direction * distance) / Radius;
                return true;
            case SolidKind.Box:
                return RayBox(from, direction, length, out distance, out normal);
            case SolidKind.Capsule:
                return RayCapsule(from, direction, length, out distance, out normal);
            default:
                JVector slope = default;
                // Cylinders and hulls go through Jitter2's general search. A distance of zero or
                // less is refused, so that a start inside is no hit, as with the other kinds.
                if (!NarrowPhase.RayCast(this, from, direction, out distance, out slope) || distance <= 0
                    || distance > length) return false;
                normal = slope;
                return true;
        }
    }

    static bool RayBall(Vector3 from, Vector3 direction, float radius, out float distance)
    {
        // Negative while the ray comes nearer to the centre; its nearest point lies at -along.
        var along = Vector3.Dot(from, direction);
        var outside = from.LengthSquared() - radius * radius;
        distance = 0;
        // No hit from inside or from the surface, nor when the ball lies behind.
        if (outside <= 0 || along >= 0) return false;
        // measured from the nearest point of the ray: exact also for balls far away
        var beside = (from - direction * along).LengthSquared();
        if (beside > radius * radius) return false;
        // Back from the nearest point by half the chord: from 10 away, straight at a ball of
        // radius 1, this is 10 - 1 = 9.
        distance = -along - MathF.Sqrt(radius * radius - beside);
        return true;
    }

    bool RayBox(Vector3 from, Vector3 direction, float length, out float distance, out Vector3 normal)
    {
        distance = 0;
        normal = default;
        var inverse = Vector3.One / direction;
        // For each axis, the distance at which the ray crosses the middle plane; reach is how far
        // before and after that it crosses the two faces. From x = -5 along x with halves of 1:
        // middle 5, reach 1, so in at 4 and out at 6.
        var middle = -from * inverse;
        var reach = Vector3.Abs(inverse) * Half;
        // along a side, or off it by less than can be divided by: only what lies between the two faces can be met
        const float Level = 1e-20f;
        // Dividing by zero may have left infinity or no number in middle and reach. Both are
        // replaced, so that this axis no longer limits the way.
        if (MathF.Abs(direction.X) < Level) { if (MathF.Abs(from.X) > Half.X) return false; middle.X = 0; reach.X = float.MaxValue; }
        if (MathF.Abs(direction.Y) < Level) { if (MathF.Abs(from.Y) > Half.Y) return false; middle.Y = 0; reach.Y = float.MaxValue; }
        if (MathF.Abs(direction.Z) < Level) { if (MathF.Abs(from.Z) > Half.Z) return false; middle.Z = 0; reach.Z = float.MaxValue; }
        var enter = middle - reach;
        var leave = middle + reach;
        // The ray is inside once it has passed the last of the three entries, and only if that
        // comes before the first exit. An entry at or below zero means that it starts inside or
        // that the box lies behind.
        distance = MathF.Max(enter.X, MathF.Max(enter.Y, enter.Z));
        if (distance <= 0 || distance > length || distance > MathF.Min(leave.X, MathF.Min(leave.Y, leave.Z))) return false;
        // Distance is one of the three entries unchanged, so the comparison is exact. On an edge x
        // goes before y, and y before z.
        if (distance == enter.X) normal = new Vector3(-MathF.Sign(direction.X), 0, 0);
        else if (distance == enter.Y) normal = new Vector3(0, -MathF.Sign(direction.Y), 0);
        else normal = new Vector3(0, 0, -MathF.Sign(direction.Z));
        return true;
    }

    bool RayCapsule(Vector3 from, Vector3 direction, float length, out float distance, out Vector3 normal)
    {
        distance = 0;
        normal = default;
        // The nearest point of the middle line: a start within Radius of it is inside, and inside
        // is no hit.
        var core = new Vector3(0, Math.Clamp(from.Y, -Half.Y, Half.Y), 0);
        if ((from - core).LengthSquared() <= Radius * Radius) return false;

        // the straight part, seen from above a circle
        var a = direction.X * direction.X + direction.Z * direction.Z;
        // A ray that runs almost straight up or down can't enter through the side, and dividing by
        // a would blow up; only the ends are left.
        if (a > 1e-12f)
        {
            var b = from.X * direction.X + from.Z * direction.Z;
            var nearest = new Vector2(from.X - direction.X * b / a, from.Z - direction.Z * b / a);
            var inside = Radius * Radius - nearest.LengthSquared();
            // It passes the endless cylinder, and the round ends lie within that, so they can't be
            // met either.
            if (inside < 0) return false;
            // From x = -5 along x with radius 1: a is 1, b is -5, inside is 1, so the side is met
            // at 5 - 1 = 4.
            distance = -b / a - MathF.Sqrt(inside / a);
            var height = from.Y + direction.Y * distance;
            if (distance > 0 && MathF.Abs(height) <= Half.Y)
            {
                // The side is where the ray enters first, so beyond length there is nothing nearer
                // at the ends.
                if (distance > length) return false;
                var point = from + direction * distance;
                normal = new Vector3(point.X, 0, point.Z) / Radius;
                return true;
            }
        }

        // the two round ends
        var found = false;
        // Starts as the limit and shrinks with each hit, so the nearer of the two ends wins.
        distance = length;
        for (var side = -1; side <= 1; side += 2)
        {
            var end = new Vector3(0, side * Half.Y, 0);
            if (!RayBall(from - end, direction, Radius, out var met) || met > distance) continue;
            found = true;
            distance = met;
            normal = (from - end + direction * met) / Radius;
        }
        return found;
    }
}
